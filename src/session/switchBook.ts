import { askErp } from '@/api/askErp'
import { hideLoading, showLoading, switchTab, tell } from '@/host'
import { storeBookData } from './bookData'
import { cache } from './cache'
import type { AccountBook, ErpUserInfo, MenuNode, UserViewEntry } from './records'
import { toLogin } from './toLogin'

/**
 * Changes to another account book and its workbench. When one request fails everything stays as it was; gives
 * whether it has changed.
 */
export async function switchBook({ App_Name, App_Nick }: AccountBook): Promise<boolean> {
  const user = cache.get('userInfo')
  if (!user) return false
  cover()
  try {
    const entered = await enter(App_Name)
    if (entered.end === 'refused') return false
    const erpUserInfo = entered.end === 'answered' ? entered.data : undefined
    const UserId = erpUserInfo?.UserInfo?.UserId
    if (UserId) {
      const [menus, views] = await Promise.all([
        askErp<MenuNode[] | null>({ path: 'api/SystemManager/User/GetUserMenus', query: { UserId } }),
        askErp<UserViewEntry[] | null>({
          path: 'api/SystemManager/UserView/GetAll',
          query: { keyword: UserId },
        }),
      ])
      if (menus.end === 'answered' && views.end === 'answered') {
        storeBookData(
          { ...user, UserBook: App_Name, UserBookNick: App_Nick },
          { erpUserInfo, views: views.data, menu: menus.data?.[0] },
        )
        cache.set('nowPage', '/pages/work/work')
        await switchTab('/pages/work/work')
        return true
      }
    }
    if (user.UserBook) await enterAgain(user.UserBook, entered.end === 'answered')
    return false
  } finally {
    hideLoading()
  }
}

const cover = () => showLoading('加载中', { mask: true })

/** This question alone tells the server which account book the token works on from now on. */
const enter = (UserBook: string) =>
  askErp<ErpUserInfo>({ path: 'api/SystemManager/User/GetUserInfo', query: { UserBook } })

/**
 * Goes back to the user's account book on the server. Where the other one is known to have been entered nothing
 * else may happen before: the next document would land in the wrong company.
 */
async function enterAgain(book: string, isLeft: boolean) {
  for (;;) {
    const { end } = await enter(book)
    if (end === 'answered' || !isLeft) return
    if (end === 'refused') return toLogin({ endSession: true })
    hideLoading()
    await tell('网络超时，请重试以回到当前企业')
    cover()
  }
}
