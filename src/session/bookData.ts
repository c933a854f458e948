import { readErp } from '@/api/askErp'
import type { Headers } from '@/api/send'
import { removeBadge } from '@/host'
import { resetState, storeEpoch } from '@/store'
import { cache, viewKeys, viewTypes, type ViewKey } from './cache'
import { isForeign, takeLogin } from './ownLogin'
import type { ErpUserInfo, MenuNode, SessionUser, UserViewEntry, UserViews } from './records'

/** What the ERP server says of a user in an account book. */
interface BookData {
  erpUserInfo: ErpUserInfo
  /** Null when there are none. */
  views: UserViewEntry[] | null
  /** The root of the menu; missing when the user has none. */
  menu?: MenuNode
}

/** Reads the rest of what `storeBookData` stores, once the account book is entered. Throws what kept it from that. */
export async function readBook(
  erpUserInfo: ErpUserInfo,
  UserId: string,
  headers?: Headers,
): Promise<BookData> {
  const [menus, views] = await Promise.all([
    readErp<MenuNode[] | null>('api/SystemManager/User/GetUserMenus', { UserId }, headers),
    readErp<UserViewEntry[] | null>('api/SystemManager/UserView/GetAll', { keyword: UserId }, headers),
  ])
  return { erpUserInfo, views, menu: menus?.[0] }
}

/**
 * The end of every login and of a switch of account book: in one go, what belonged to the last user or account
 * book is gone and the new one's data stand in the storage. Without book data the user belongs to no company yet.
 */
export function storeBookData(userInfo: SessionUser, book?: BookData) {
  resetState()
  removeBadge(0)
  for (const key of ['paramList', 'paramMap'] as const) cache.remove(key)
  cache.set('userInfo', userInfo)
  if (book) {
    cache.set('erpUserInfo', book.erpUserInfo)
    const maps = splitViews(book.views ?? [])
    for (const key of viewKeys) cache.set(key, maps[key])
    storeMenu(book.menu)
  } else {
    for (const key of ['erpUserInfo', 'userMenus', 'permissionIds', ...viewKeys] as const) cache.remove(key)
  }
  cache.set('switchAccount', 1)
  takeLogin()
}

/** Stores a menu and the paths that it permits. */
export function storeMenu(root?: MenuNode) {
  if (root) cache.set('userMenus', root)
  else cache.remove('userMenus')
  cache.set('permissionIds', collectAppPaths(root))
}

/** The paths of the app's entries below the root: depth first, each before those below it. */
export function collectAppPaths(root?: MenuNode): string[] {
  return (root?.routes ?? []).flatMap((node) => [
    ...(node.isApp ? [node.path] : []),
    ...collectAppPaths(node),
  ])
}

/** Saved views by the key that holds them, in records by their identity; a later one replaces an earlier one. */
export function splitViews(list: UserViewEntry[]): Record<ViewKey, UserViews> {
  const maps = Object.fromEntries(viewKeys.map((key) => [key, {}])) as Record<ViewKey, UserViews>
  for (const { UserView_Type: type, UserView_Identity, F_Id, UserView_Config } of list) {
    const key = viewKeys.find((key) => viewTypes[key] === type) ?? 'userColumnSettings'
    maps[key][UserView_Identity] = { id: F_Id, config: UserView_Config }
  }
  return maps
}

/** To be called when something is asked for; what it returns tells whether user and account book are still the same. */
export function sameSession() {
  const [token, epoch] = [cache.get('uToken'), storeEpoch()]
  return () => token === cache.get('uToken') && epoch === storeEpoch() && !isForeign()
}
