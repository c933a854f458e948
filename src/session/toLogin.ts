import { isOpen, openPage, opening, topPage } from '@/host'
import { cache } from './cache'
import { holdSession } from './heldSession'
import { runningLogin } from './ownLogin'

const loginPage = '/pages/login/index'

/** Whether the login page lies above the others, or is about to. */
export const isLoginOpen = () => isOpen(loginPage) || opening() === loginPage

/**
 * Opens the login page above what is there, once, however many requests are refused. The workbench has a login form of
 * its own, so a user there is left alone. Nor does anything lead there while a login is on its way.
 */
export function toLogin() {
  if (isLoginOpen() || runningLogin()) return
  if ((opening() ?? topPage()?.path) === '/pages/work/work') return
  holdSession()
  void openPage(loginPage).then((shown) => shown && cache.set('nowPage', loginPage))
}

/** The user went back from the login page, and has tapped nothing since. */
let isLeft = false

/** For the login page that is left: what the pages below ask by themselves doesn't lead back to it, only a tap does. */
export function leaveLogin() {
  isLeft = true
  addEventListener('click', () => (isLeft = false), { capture: true, once: true })
}

/**
 * To be called when a request is sent; what it returns is called when the request was refused. A refusal that
 * arrives after a new login says nothing about the new session, so it leads nowhere.
 */
export function watchSession(key: 'uToken' | 'loginToken' = 'uToken') {
  const token = cache.get(key)
  const isUnasked = isLeft && !token
  return () => {
    if (!isUnasked && cache.get(key) === token) toLogin()
  }
}
