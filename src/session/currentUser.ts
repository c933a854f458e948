import { cache } from './cache'
import type { ErpUserInfo } from './records'

/**
 * The one way to ask who works here: his id, name, department and company, as documents and approvals know them. All
 * are missing while nobody is logged in, or the user belongs to no company. `userInfo` is for pages about his account.
 */
export function currentUser(): Partial<ErpUserInfo['UserInfo']> {
  const stored = cache.get('erpUserInfo')
  // some servers answer without the outer record
  return stored?.UserInfo ?? (stored as Partial<ErpUserInfo['UserInfo']> | undefined) ?? {}
}
