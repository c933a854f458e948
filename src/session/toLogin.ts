import { opening, redirectPage, topPage } from '@/host'
import { cache } from './cache'
import { emptyStorage, runningLogin } from './ownLogin'

const loginPage = '/pages/login/index'

/**
 * Leads to the login page, once, however many requests are refused. The workbench has a login form of its own,
 * so a user there is left alone, unless the session has to end: then the storage is emptied too. Nor does anything
 * lead there while a login is on its way.
 */
export function toLogin({ endSession = false } = {}) {
  const here = opening() ?? topPage()?.path
  if (here === loginPage || runningLogin()) return
  if (endSession) emptyStorage()
  else if (here === '/pages/work/work') return
  void redirectPage(loginPage).then((shown) => shown && cache.set('nowPage', loginPage))
}

/**
 * To be called when a request is sent; what it returns is called when the request was refused. A refusal that
 * arrives after a new login says nothing about the new session, so it leads nowhere.
 */
export function watchSession(key: 'uToken' | 'loginToken' = 'uToken') {
  const token = cache.get(key)
  return (options?: { endSession: boolean }) => {
    if (cache.get(key) === token) toLogin(options)
  }
}
