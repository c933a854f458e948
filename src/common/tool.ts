import { baseAddress, fileAddress, previewAddress } from '@/api/addresses'
import { operations } from '@/api/operations'
import {
  goBack,
  openPage,
  parseRoute,
  redirectPage,
  shownAgain,
  toast,
  topPage,
  type HostPage,
  type Path,
} from '@/host'
import { clipboard, sound, storage, withQuery } from '@/platform'
import { cache, write } from '@/session/cache'
import { getPermissionbutton, getRouteBtns } from '@/session/permissions'
import { toLogin } from '@/session/toLogin'
import { cleanSortList, editUserView, ishasTemplate } from '@/session/userViews'
import { settings } from '@/settings'
import { getBaseTime, getShijian, today } from '@/utils/dates'
import { formatNum, formatNumber, type Rounding } from '@/utils/numbers'
import { passwordEncryption } from '@/utils/password'
import { deepCopy } from '@/utils/records'
import { encodeToBase64, isJsonStr, transUrl, verifyPhone } from '@/utils/text'

/** A page of the table, perhaps with a query whose values are encoded. */
type RouteText = Path | `${Path}?${string}`

/** The common tools of pages. They keep no state but what lies in the storage. */
const Tool = {
  // addresses, for the host that is chosen now
  api: () => baseAddress('server'),
  apiu: () => baseAddress('center'),
  apidErp: () => baseAddress('erp'),
  apiduHost: () => baseAddress('uHost'),

  ...operations,
  toLogin: () => toLogin(),

  // pages: the query is a record, whose values are encoded once
  toPage: moveBy(openPage),
  redirecToPage: moveBy(redirectPage),
  back: (pages = 1) => void goBack(pages),
  /** The picker of warehouses; the query begins with "?". */
  toCangku: (query = '') => Tool.toPage(`/pagesA/select/selectCangku/selectCangku${query as `?${string}`}`),

  // storage
  getCacheData: (key: string) => storage.get(key),
  setCacheDataSync: write,
  /** Calls back after the write, and not when it failed. */
  setCacheData(key: string, value: unknown, done?: () => void) {
    try {
      storage.setLater(key, value, done)
    } catch {
      // the page goes on without it
    }
  },
  removeCacheData: (key: string) => storage.remove(key),
  getUserInfo: () => cache.get('userInfo') ?? null,
  getErpUserInfo: () => cache.get('erpUserInfo') ?? null,
  getStockListInfo: () => storage.get('stockList'),

  // messages; what is to follow one doesn't when its page has been left by then
  msg(page: HostPage, kind: HostPage['msgType'] = 'error', text = '', next?: () => void, delay = 2000) {
    page.showMsg(text, kind)
    follow(page, next, delay)
  },
  info(text: string, next?: () => void, delay = 2000) {
    toast(text)
    follow(topPage(), next, delay)
  },
  async copyText(text: string) {
    Tool.info((await clipboard.write(text)) ? '复制成功' : '复制失败')
  },

  // dates, numbers, texts
  today,
  getShijian,
  getBaseTime,
  formatNumber,
  formatNum: (value: unknown, digits = 17, mode?: Rounding, asNumber?: boolean) =>
    formatNum(value, digits, mode, asNumber),
  verifyPhone,
  isJsonStr,
  deepCopy,
  encodeToBase64,
  passwordEncryption,

  // permissions and saved views
  getPermissionbutton,
  getRouteBtns,
  editUserView,
  cleanSortList,
  ishasTemplate,

  // files and sound
  nopic: () => settings.noPicture,
  zhuanPic: transUrl,
  dopic: (path?: string | null) => (path?.trim() ? transUrl(path) : settings.noPicture),
  transImgUrl: (path?: string | null) => (path ? fileAddress(path) : settings.noPicture),
  /** Shows a stored file in the web view. */
  openImg(file: { FileInput_Path?: string }) {
    const address = previewAddress(file.FileInput_Path ?? '')
    cache.set('openUrl', address)
    return Tool.toPage('/pagesA/systemsettings/webview/webview', { name: address })
  },
  playErrorSound: () =>
    sound.play(
      settings.errorSound,
      () => console.log('错误提示音播放完成'),
      (error) => console.log('错误提示音播放失败', error),
    ),
}

function moveBy(open: typeof redirectPage) {
  return async (route: RouteText, query?: Record<string, unknown>) => {
    const address = withQuery(route, query)
    const to = parseRoute(address)
    const shown = !!to && (await open(to.path, to.query))
    // only now: the login page empties the storage as it shows
    if (shown) cache.set('nowPage', address)
    return shown
  }
}

function follow(page: HostPage | undefined, next: (() => void) | undefined, delay: number) {
  if (!next) return
  setTimeout(async () => {
    // most go back, and would close the page that lies above by now
    if (page) await shownAgain(page)
    if (!page?.closed) next()
  }, delay)
}

export default Tool
