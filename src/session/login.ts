import { centerHeaders } from '@/api/operations'
import { failureText, send, type Outcome, type Question } from '@/api/send'
import { openPage, showLoading, switchTab, toast, topPage } from '@/host'
import { weChat } from '@/platform'
import { encryptPassword } from '@/utils/password'
import type { Row } from '@/utils/records'
import { getStorageData, storeBookData } from './bookData'
import { cache } from './cache'
import { emptyStorage, runLogin } from './ownLogin'
import type { ErpUserInfo, HostRecord, MenuNode, SessionUser } from './records'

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
    const host = cache.get('chooseHost')
    const uncover = showLoading('登录中', { mask: true })
    try {
      return await steps()
    } catch (failure) {
      // half a login is none
      if (!cache.get('userInfo')) cache.remove('uToken')
      // whoever tries next may belong to another data centre
      if (cache.get('chooseHost')) cache.set('chooseHost', host ?? {})
      // where the network was lost, the request has said so already
      const isTold = failure === '' || (failure as { errMsg?: string } | undefined)?.errMsg
      if (!isTold) toast(failureText(failure, '登录失败'))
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
  cache.set('chooseHost', pickHost(cache.get('chooseHost'), ownHost, hosts))
  const user = sessionUser(await erpLogin(), entity)
  cache.set('uToken', user.Token)
  const book = user.UserBook ? await getStorageData(user.UserBook, user.UserId) : undefined
  // stored only now: whoever has a session user counts as logged in
  storeBookData(user, book)
  await enter(user)
  return user
}

async function enter({ UserBook }: SessionUser) {
  if (!UserBook) return switchTab('/pages/userCenter/index')
  cache.set('nowPage', '/pages/work/work')
  if (topPage()?.path === '/pages/work/work') return
  await new Promise((resolve) => setTimeout(resolve, 100))
  await switchTab('/pages/work/work')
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
    const ask = async <T>(question: Question) => {
      const outcome = await send<T>(question)
      if (outcome.end === 'answered' && outcome.data) return outcome.data
      if (outcome.end === 'unreachable') throw failureText(outcome)
      emptyStorage()
      throw ''
    }
    const askErp = <T>(path: string, query: Row) => ask<T>({ base: 'erp', path, query })
    const bookData = async (UserBook: string) => {
      const erpUserInfo = await askErp<ErpUserInfo>('Api/SystemManager/User/GetUserInfo', { UserBook })
      const { UserId } = erpUserInfo.UserInfo
      const [menu] = await askErp<MenuNode[]>('api/SystemManager/User/GetUserMenus', { UserId })
      return { erpUserInfo, views: null, menu }
    }

    const data = { User_WeChat, User_RequestOrigin: 2 }
    const user = sessionUser(
      withToken(await ask<TokenRecord>({ ...post('server', 'api/User/GetToken'), data })),
    )
    cache.set('uToken', user.Token)
    storeBookData(user, user.UserBook ? await bookData(user.UserBook) : undefined)
    return user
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
