import { ref, shallowRef } from 'vue'
import { baseList } from '@/api/lists'
import { $api } from '@/api/modules'
import Tool from '@/common/tool'
import { removeBadge, setBadge } from '@/host'
import { sameSession, storeMenu } from '@/session/bookData'
import { cache } from '@/session/cache'
import { currentUser } from '@/session/currentUser'
import { permittedMenu } from '@/session/routerMap'
import { readSysParams, renewSysParams } from '@/session/sysParams'
import { unreadBadge } from '@/utils/text'

/** What most pages need sooner or later. */
const baseFields = [
  'processList',
  'stockList',
  'projectList',
  'supplierList',
  'customerList',
  'departmentList',
  'currencyList',
  'userListToSelectList',
  'stationList',
] as const

/** The menu of whoever is logged in, and the data that the app starts with. Late answers to a former user are dropped. */
export function useWorkbench() {
  const menu = shallowRef(permittedMenu(permittedPaths()))
  const workCount = ref(0)
  const hasCommon = () => menu.value.some(({ key }) => key === 'commonlyUsed')

  function doNav() {
    menu.value = permittedMenu(permittedPaths())
  }

  // what the server didn't answer is asked for on the next show
  let talksKnown = false
  /** The stored menu may be older than the user's rights. */
  let menuIsOld = true

  /** On each show of the workbench, while somebody is logged in. */
  function refresh() {
    const isNew = Number(cache.get('switchAccount')) === 1
    if (isNew) {
      doNav()
      workCount.value = 0
      cache.remove('switchAccount')
      talksKnown = false
      // a login has just brought one
      menuIsOld = false
    }
    if (!talksKnown) getAllTalk()

    // the rest belongs to a company
    if (!cache.get('erpUserInfo')) return
    if (hasCommon()) getWorkCount()
    else void readSysParams()
    renewSysParams()
    baseFields.forEach(baseList)
    if (menuIsOld || !permittedPaths().length) void fetchMenu()
  }

  function getAllTalk() {
    const isSame = sameSession()
    void Tool.getNew<{ Talk_Done?: boolean }[]>('api/Talk/GetAll', undefined, (messages) => {
      if (!isSame()) return
      talksKnown = true
      const badge = unreadBadge(messages)
      if (badge) setBadge(0, badge)
      else removeBadge(0)
    })
  }

  function getWorkCount() {
    const isSame = sameSession()
    void Tool.getd<number>('api/Audit/OrderAudit/GetWorkCount', undefined, (count) => {
      if (isSame()) workCount.value = count
    })
  }

  async function fetchMenu() {
    const isSame = sameSession()
    const answer = await $api.user.getUserMenus(currentUser().UserId ?? '').catch(() => undefined)
    const root = answer?.UserMenus?.[0]
    if (!root || !isSame()) return
    menuIsOld = false
    const hadCommon = hasCommon()
    storeMenu(root)
    doNav()
    if (!hadCommon && hasCommon()) getWorkCount()
  }

  return { menu, workCount, refresh }
}

/** An unreadable list permits nothing, and is fetched anew like a missing one. */
function permittedPaths(): string[] {
  try {
    const paths = cache.get('permissionIds')
    return Array.isArray(paths) ? paths : []
  } catch {
    return []
  }
}
