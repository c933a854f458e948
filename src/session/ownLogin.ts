import { relaunch, tell } from '@/host'
import { storage } from '@/platform'
import { getShijian } from '@/utils/dates'
import { cache, write } from './cache'
import { currentUser } from './currentUser'
import type { SessionUser } from './records'

// The windows of a browser share one storage: another one may log somebody else in, or change the company, while this
// one still shows, and would save, what belonged to the last login.

let running: Promise<SessionUser | undefined> | undefined

/** The login that is on its way, whoever began it; it gives the user, or nobody when it fails. */
export const runningLogin = () => running

/** Runs a login, unless one is on its way. */
export function runLogin(steps: () => Promise<SessionUser | undefined>) {
  if (running) return Promise.resolve(undefined)
  return (running = steps().finally(() => (running = undefined)))
}

/** For what is shown of a user: who is logged in, once a login on its way has ended. */
export async function loggedIn() {
  await running
  return cache.get('userInfo')
}

/** What outlasts a login: that an offer was declined for today, and who has been there today. */
const lasting = ['updateTime', 'present'] as const

/** Empties the storage for the next login. */
export function emptyStorage() {
  const kept = lasting.map((name) => [name, storage.get(name)] as const)
  storage.clear()
  for (const [name, value] of kept) if (value) write(name, value)
}

function stored() {
  const { UserId, UserBook = '' } = cache.get('userInfo') ?? {}
  return UserId && `${UserId} ${UserBook}`
}
/** The user and the company whose pages this window shows; also when he has been logged out since. */
let own = stored()

/** From now on the window belongs to the login that the storage holds. */
export function takeLogin() {
  own = stored()
  const { UserId } = currentUser()
  const now = getShijian()
  // what is later than now was written while the clock was wrong
  const today = Object.entries(cache.get('present') ?? {}).filter(
    ([, since]) => since.startsWith(now.slice(0, 10)) && since <= now,
  )
  if (UserId) cache.set('present', { [UserId]: now, ...Object.fromEntries(today) })
}

/** Whether what this window sends would be sent for somebody else, or into another company. */
export function isForeign() {
  if (running) return false
  own ??= stored()
  return !!own && !!cache.get('uToken') && own !== stored()
}

export const foreignText = '其他窗口已更换登录账号或企业，请在工作台重新开始'

/** Has the window begin afresh once its login isn't its own any more. */
export function watchLogin() {
  let isTold = false
  const look = async () => {
    if (isTold || !stored() || !isForeign()) return
    isTold = true
    await tell(foreignText)
    // loaded anew, since what the old pages are still at would go on for the new login
    if (await relaunch('/pages/work/work')) location.reload()
    isTold = false
  }
  // a page that the browser had put aside has missed what happened meanwhile
  for (const event of ['storage', 'pageshow']) addEventListener(event, look)
}
