import { askErp, sessionRefused } from '@/api/askErp'
import { centerHeaders } from '@/api/operations'
import { failureText, send, wordsOf, type Headers, type Outcome, type Question } from '@/api/send'
import { closeFrom, emit, openPage, relaunch, showLoading, toast, type Path } from '@/host'
import { weChat } from '@/platform'
import { encryptPassword } from '@/utils/password'
import type { Row } from '@/utils/records'
import { actionsEnded } from './actionsEnded'
import { readBook, storeBookData } from './bookData'
import { cache } from './cache'
import { dropSession, heldUser, resumeSession } from './heldSession'
import { emptyStorage, runLogin, takeLogin } from './ownLogin'
import type { ErpUserInfo, HostRecord, SessionUser } from './records'

export interface LoginForm {
  /** Or the telephone number. */
  User_Name: string
  User_Password: string
  User_SecurityCode: string
}

/** The answer to a login at the user center. */
interface CenterLogin {
  Token?: string
  UserId: string
}
/** The answer to a login at the ERP server; the rest of the record belongs to the session too. */
type TokenRecord = Partial<SessionUser>

/** The user center's own record of a user. */
interface UserEntity {
  User_Name?: string
  User_Nick?: string
  User_Icon?: string
  User_Phone?: string
}

/** Runs one login at a time. Its steps end it by throwing the words to show, or '' when there is nothing to say. */
const logIn = (steps: () => Promise<SessionUser | undefined>) =>
  runLogin(async () => {
    const uncover = showLoading('登录中', { mask: true })
    await actionsEnded()
    const host = cache.get('chooseHost')
    try {
      return await steps()
    } catch (failure) {
      // half a login is none
      if (!cache.get('userInfo')) cache.remove('uToken')
      // whoever tries next may belong to another data centre
      if (cache.get('chooseHost')) cache.set('chooseHost', host ?? {})
      if (failure !== '') toast(failureText(failure, '登录失败'))
      if (failure instanceof Error) console.error(failure)
    } finally {
      uncover()
    }
  })

/** Logs in by name: with the password, or with an SMS code. */
export const getLogin = ({ User_Name, User_Password, User_SecurityCode }: LoginForm, byPassword: boolean) =>
  logIn(async () => {
    const proof = byPassword
      ? { Password: await encryptPassword(User_Password) }
      : { SecurityCode: User_SecurityCode }
    const data = { [byPassword ? 'UserName' : 'UserPhone']: User_Name, Private: proof }
    const outcome = await send<CenterLogin | null>({ ...post('center', 'uCenter/api/User/Login'), data })
    const login = dataOf(outcome, '登录失败')
    cache.set('loginPayload', { User_Name })
    keepCenterToken(login)
    return loginAfter(login.UserId, () => getToken(User_Name, proof))
  })

async function getToken(User_Name: string, proof: { Password?: string; SecurityCode?: string }) {
  const { Password: User_Password, SecurityCode } = proof
  const data = { User_Name, User_Password, SecurityCode, User_RequestOrigin: 2 }
  const outcome = await send<TokenRecord>({ ...post('center', 'server/api/User/GetToken'), data })
  return withToken(dataOf(outcome, '网络超时'))
}

/** Logs in through WeChat, on the host that the user center names, or on the one that the user has just chosen. */
export const getuserinfo = (isChangeHost: boolean) =>
  logIn(async () => {
    await weChat.login()
    const profile = await weChat.profile()
    const { code } = await weChat.login()
    const outcome = await send<CenterLogin & { Private?: HostRecord & { User_Casual?: string } }>({
      base: 'uCenter',
      path: 'api/WxLogin/GetXiaoToken',
      query: { ...profile, code },
      headers: {},
    })
    if (isUnbound(outcome)) return bindPhone(outcome.envelope?.Data)
    if (outcome.end !== 'answered') throw '登录失败'
    const { UserId, Private: { User_Casual = '', ...host } = {} } = outcome.data
    if (!isChangeHost) cache.set('chooseHost', host)
    keepCenterToken(outcome.data)
    return loginAfter(UserId, () => getCasual(User_Casual, UserId))
  })

const isUnbound = (outcome: Outcome<unknown>): outcome is Extract<typeof outcome, { end: 'refused' }> =>
  outcome.end === 'refused' &&
  outcome.envelope?.Message === '404：当前用户未绑定微信！' &&
  Number(outcome.envelope.Status) === 404

/** Nobody is logged in yet: the user has to name the account that is his. */
async function bindPhone(data: unknown) {
  const { unionid, openid } = data as { unionid: string; openid: string }
  cache.set('unionid', unionid)
  cache.set('openid', openid)
  await openPage('/pages/user/bindPhone/bindPhone')
  return undefined
}

async function getCasual(User_Password: string, User_Id = '') {
  const data = { User_Password, User_Id }
  const outcome = await send<TokenRecord>({ ...post('server', 'api/User/LoginCasualXiao'), data })
  return { ...withToken(dataOf(outcome, '登录失败')), UserId: User_Id }
}

/** From the user center's login to the page that the user lands on. */
async function loginAfter(userId: string, erpLogin: () => Promise<TokenRecord>) {
  const [hosts, entity, ownHost] = await Promise.all([
    getHostList(userId),
    getEntity(userId),
    getDefault(userId),
  ])
  const host = heldUser(userId)?.host ?? cache.get('chooseHost')
  cache.set('chooseHost', pickHost(host, ownHost, hosts))
  return begin(sessionUser(await erpLogin(), entity))
}

/**
 * The end of every login. A user whose session had ended goes on where he was. Whoever else it is finds nothing of him:
 * all pages close before anything is stored by which they could go on, and he begins on the first page, or where he can
 * choose a company.
 */
async function begin(user: SessionUser, withoutBook: Path = '/pages/userCenter/index') {
  const headers = { Authorization: user.Token, Requestorigin: 2 }
  const before = heldUser(user.UserId)?.user
  if (before && (before.UserBook ? await enterBook(before.UserBook, headers) : !user.UserBook)) {
    resumeSession()
    cache.set('uToken', user.Token)
    cache.set('userInfo', { ...before, Token: user.Token })
    takeLogin()
    await closeFrom('/pages/login/index')
    // what could not be read meanwhile is read now
    emit('resumed')
    return user
  }
  const info = user.UserBook ? await enterBook(user.UserBook, headers) : undefined
  const book = info && (await readBook(info, user.UserId, headers))
  const own = book ? user : { ...user, UserBook: '', UserBookNick: '' }
  const isOpen = await relaunch(book ? '/pages/work/work' : withoutBook, undefined, () => {
    dropSession()
    cache.set('uToken', user.Token)
    storeBookData(own, book)
  })
  // the host has said why not
  if (!isOpen) throw ''
  return own
}

/** Nothing when the server refuses the user this company, which he is told: there may be others for him. */
async function enterBook(UserBook: string, headers: Headers) {
  const path = 'api/SystemManager/User/GetUserInfo'
  const outcome = await askErp<ErpUserInfo>({ path, query: { UserBook }, headers })
  if (outcome.end === 'answered') return outcome.data
  const words = outcome.end === 'refused' && !sessionRefused(outcome) && wordsOf(outcome.envelope)
  if (!words) throw outcome
  toast(words)
}

/** The data centres of a user. A login goes on without them. */
async function getHostList(userId: string) {
  const hosts = await askCenter('GetHost', { userId })
  if (!Array.isArray(hosts)) return
  cache.set('hostList', hosts)
  return hosts as HostRecord[]
}

async function getDefault(user: string) {
  const host = await askCenter('GetDefault', { user })
  if (!isRecord(host)) return
  cache.set('defaultHost', host as unknown as HostRecord)
  return host as unknown as HostRecord
}

async function getEntity(keyvalue: string) {
  const entity = await askCenter('GetEntity', { keyvalue })
  return isRecord(entity) ? (entity as UserEntity) : undefined
}

async function askCenter(action: string, query: Row) {
  const path = `uCenter/api/User/${action}`
  const outcome = await send({ base: 'center', path, query, headers: centerHeaders() })
  return outcome.end === 'answered' ? outcome.data : undefined
}

const isRecord = (value: unknown): value is Row =>
  typeof value === 'object' && !!value && !Array.isArray(value)

/** The host to log in on: the first of these that has an address, else none. */
export const pickHost = (
  stored?: Partial<HostRecord>,
  ownDefault?: Partial<HostRecord>,
  list: Partial<HostRecord>[] = [],
): Partial<HostRecord> => [stored, ownDefault, ...list].find((host) => host?.Host_Url) ?? {}

/** What the session keeps of its user. */
export const sessionUser = (token: TokenRecord, entity: UserEntity = {}) =>
  ({
    ...token,
    UserName: entity.User_Name || token.UserName || '',
    UserNick: entity.User_Nick || token.UserNick || '',
    UserIcon: entity.User_Icon || token.UserIcon || '',
    UserPhone: entity.User_Phone || token.UserPhone || '',
  }) as SessionUser

/**
 * Logs in the linked WeChat user, without a form. Only a refusal ends the session that the storage holds: a lost
 * network says nothing about it.
 */
export const autoLogin = (User_WeChat: string) =>
  logIn(async () => {
    const data = { User_WeChat, User_RequestOrigin: 2 }
    try {
      const outcome = await send<TokenRecord | null>({ ...post('server', 'api/User/GetToken'), data })
      if (outcome.end !== 'answered' || !outcome.data) throw outcome
      return await begin(sessionUser(withToken(outcome.data)), '/pages/work/work')
    } catch (failure) {
      if (failure === '' || (failure as Outcome<unknown>).end === 'unreachable') throw failure
      emptyStorage()
      throw ''
    }
  })

const post = (base: Question['base'], path: string): Question => ({
  base,
  path,
  method: 'POST',
  headers: { Requestorigin: 2 },
})

function dataOf<T>(outcome: Outcome<T>, ownText: string): NonNullable<T> {
  if (outcome.end === 'answered' && outcome.data) return outcome.data
  throw failureText(outcome, ownText)
}

function withToken<T extends { Token?: string }>(login: T) {
  if (!login.Token) throw failureText(login, '登录失败')
  return login as T & { Token: string }
}

/** The token of the user center is the session's until the ERP server has given its own. */
function keepCenterToken(login: CenterLogin) {
  const { Token, UserId } = withToken(login)
  cache.set('uToken', Token)
  cache.set('loginToken', Token)
  cache.set('loginUserId', UserId)
}
