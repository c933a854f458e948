import { askErp } from '@/api/askErp'
import { leaveBook, type Headers } from '@/api/send'
import { switchTab, whileCovered } from '@/host'
import { actionsEnded } from './actionsEnded'
import { readBook, storeBookData } from './bookData'
import { cache } from './cache'
import type { AccountBook, ErpUserInfo } from './records'

/**
 * Changes to another account book and its workbench. When one request fails everything stays as it was, on the
 * server too; gives whether it has changed.
 */
export async function switchBook(book: AccountBook): Promise<boolean> {
  if (!(await actionsEnded())) return false
  return whileCovered('加载中', async () => {
    const done = await leaveBook((headers) => enter(book, headers))
    if (done) await switchTab('/pages/work/work')
    return done
  })
}

async function enter({ App_Name, App_Nick }: AccountBook, headers: Headers) {
  const user = cache.get('userInfo')
  // this question alone tells the server which account book the token works on from now on
  const entered = await askErp<ErpUserInfo>({
    path: 'api/SystemManager/User/GetUserInfo',
    query: { UserBook: App_Name },
    headers,
  })
  const erpUserInfo = entered.end === 'answered' ? entered.data : undefined
  const UserId = erpUserInfo?.UserInfo?.UserId
  if (!user || !UserId) return false
  const book = await readBook(erpUserInfo, UserId, headers).catch(() => undefined)
  if (!book) return false
  storeBookData({ ...user, UserBook: App_Name, UserBookNick: App_Nick }, book)
  cache.set('nowPage', '/pages/work/work')
  return true
}
