/*
 * Handles login, registration, passwords and the choice of a company for the user center and the
 * ERP. A visitor proves who he is by password, SMS code or WeChat profile and gets a token;
 * `GetUserInfo` then ties that token to an account book. Captchas, SMS codes and one-time
 * passwords are held in shared maps, filled by one request and checked by a later one. The
 * handlers in `open` work from what the request says, those in `functions` from the user already
 * known to it.
 */
import {
  account,
  accountOf,
  accounts,
  apps,
  endToken,
  isPassword,
  newToken,
  switchBook,
  tokenRecord,
  type Account,
} from '../accounts'
import { find, id, kept, newId, refuse, type Ask, type Functions } from '../engine'

/** The last captcha and SMS code of each telephone number, and the one-time passwords of WeChat logins. */
const codes = kept(() => ({ captcha: new Map(), sms: new Map(), casual: new Map<string, string>() }))

/**
 * Skips the leading "0." of the random number: 0.482137 with a count of 4 gives "4821".
 */
const digits = (count: number) => String(Math.random()).slice(2, 2 + count)

/** The pages look for the user center's words in `Data` as often as in `Message`. */
const say = (message: string): never => refuse(message, message)

/**
 * Asking again replaces the earlier captcha of that number.
 */
function captcha(ask: Ask): string {
  const code = digits(4)
  codes().captcha.set(ask.param('phonenumber'), code)
  return code
}

/** "Sends" a code: it can be read on the console and in the request log. A captcha serves once. */
function sendCode(ask: Ask, phone: string): boolean {
  const { captcha, sms } = codes()
  // The test for a missing code comes first, because an absent code could otherwise equal an
  // absent map entry. A wrong code is refused before the delete, so the captcha stays valid for
  // another try.
  if (!ask.param('checkCode') || captcha.get(phone) !== ask.param('checkCode')) say('图形验证码错误')
  captcha.delete(phone)
  sms.set(phone, digits(6))
  ask.note(`短信验证码 ${phone}: ${sms.get(phone)}`)
  return true
}

/**
 * Without `!!code`, a request lacking a code would match a number to which none was sent, as both
 * sides are undefined. A match doesn't remove the code.
 */
const isCode = (phone: string, code: unknown) => !!code && codes().sms.get(phone) === code

/**
 * `id` has to give the same result for the same name on each call, since a chosen `Host_Id` is
 * saved on the account and compared later.
 */
const hosts = (origin: string) =>
  [
    ['user', '华东数据中心', '/dc/user'],
    ['www1', '华南数据中心 & 香港节点', '/dc/www1'],
  ].map(([name, nick, path]) => ({
    Host_Id: id('host', name!),
    Host_Name: name,
    Host_Nick: nick,
    Host_Url: origin + path,
  }))

/**
 * An account without a chosen host, or with one that isn't listed, gets the first.
 */
const hostOf = (user: Account, origin: string) =>
  hosts(origin).find((host) => host.Host_Id === user.host) ?? hosts(origin)[0]!

/** The account that a request of the user center is about; nobody may ask for another's. */
function own(ask: Ask, userId: unknown): Account {
  return userId === ask.user ? account(ask.user)! : say('无权操作其他用户')
}

/** A WeChat user is told by his profile: the text in `encryptedData` is taken for his union id. */
function weChatLogin(ask: Ask) {
  const unionid: string = ask.param('encryptedData')
  if (!unionid || !ask.param('code')) refuse('微信授权失败')
  const user = accounts().find((one) => one.User_WeChat === unionid)
  // The refusal hands back both ids, which the client needs to bind the profile through
  // `PhoneToken`.
  if (!user) refuse('404：当前用户未绑定微信！', { unionid, openid: `open-${unionid}` }, { Status: 404 })
  const User_Casual = newId()
  // Remembers whom the one-time password is for; `LoginCasualXiao` exchanges it for a full token
  // record.
  codes().casual.set(User_Casual, user.User_Id)
  return {
    Token: newToken('center', user),
    UserId: user.User_Id,
    Private: { ...hostOf(user, ask.origin), User_Casual },
  }
}

export const open: Functions = {
  async 'uCenter/api/User/Login'({ body: { UserName, UserPhone, Private = {} } }) {
    const user = accountOf(UserName || UserPhone)
    // The SMS code is compared with the phone of the account that was found, so it also works when
    // the user typed his login name. The password is checked if the code doesn't fit.
    const isKnown =
      user && (isCode(user.User_Phone, Private.SecurityCode) || (await isPassword(user, Private.Password)))
    // An unknown user and a wrong password get the same answer.
    if (!isKnown) refuse('用户名不存在或密码错误！')
    return { Token: newToken('center', user), UserId: user.User_Id, Message: '' }
  },
  async 'server/api/User/GetToken'({ body }) {
    const user = body.User_WeChat
      ? accounts().find((one) => one.User_WeChat === body.User_WeChat)
      : accountOf(body.User_Name)
    const isKnown =
      user &&
      (body.User_WeChat ||
        isCode(user.User_Phone, body.SecurityCode) ||
        (await isPassword(user, body.User_Password)))
    if (!isKnown) refuse('用户名不存在或密码错误！')
    return tokenRecord(user)
  },

  'uCenter/api/WxLogin/GetXiaoToken': weChatLogin,
  'server/api/User/LoginCasualXiao'({ body: { User_Password, User_Id } }) {
    const { casual } = codes()
    // An empty user id is refused first, since it could equal the undefined result for an unknown
    // password.
    if (!User_Id || casual.get(User_Password) !== User_Id) refuse('登录已失效，请重新授权')
    casual.delete(User_Password)
    return tokenRecord(account(User_Id)!)
  },
  'uCenter/api/User/PhoneToken'({ body: { UserPhone, Private = {} } }) {
    const user = accountOf(UserPhone) ?? say('该手机号未注册')
    if (!isCode(user.User_Phone, Private.SecurityCode)) say('验证码错误或已过期')
    if (!Private.User_WeChat) say('微信授权失败')
    // From here on `weChatLogin` finds the account by this union id.
    Object.assign(user, { User_WeChat: Private.User_WeChat, User_WeOpen: Private.User_WeOpen })
    return true
  },

  'uCenter/api/User/GetCheckCode': captcha,
  'server/api/User/GetCheckCode': captcha,
  'uCenter/api/User/SendSecurityCode'(ask) {
    const phone = ask.param('Account')
    // `accountOf` accepts login names as well, so comparing the phone makes sure that a number was
    // entered. An unknown account fails the same test.
    if (accountOf(phone)?.User_Phone !== phone) say('该手机号未注册')
    return sendCode(ask, phone)
  },
  'server/api/User/GetCode'(ask) {
    const phone = ask.param('RegisterPhone')
    // The reverse of `SendSecurityCode`: this code is for registering, so the number must still be
    // free.
    if (accountOf(phone)) say('此手机号已经被注册，请更换手机号注册')
    return sendCode(ask, phone)
  },

  'uCenter/api/User/HasUserKey': ({ body }) => !!accountOf(body.UserPhone || body.UserName),
  'uCenter/api/User/Register'({ body: { UserPhone, Private = {} } }) {
    if (accountOf(UserPhone) || accountOf(Private.User_Name)) say('此手机号已经被注册，请更换手机号注册')
    if (!isCode(UserPhone, Private.SecurityCode)) say('验证码错误或已过期')
    if (!Private.User_Password) say('密码不能为空')
    // A new account starts without companies and without a host, so `hostOf` gives it the first
    // one.
    accounts().push({
      User_Id: newId(),
      User_Name: Private.User_Name || UserPhone,
      User_Nick: Private.User_Nick || UserPhone,
      User_Phone: UserPhone,
      User_Icon: '',
      password: Private.User_Password,
      books: [],
    })
    return true
  },
  'uCenter/api/User/ResetPasswordWithSecurityCode'({ body: { UserPhone, Private = {} } }) {
    const user = accountOf(UserPhone) ?? say('该手机号未注册')
    if (!isCode(user.User_Phone, Private.SecurityCode)) say('验证码错误或已过期')
    // `say` throws before the assignment happens, so an empty new password leaves the old one in
    // place.
    user.password = Private.User_Password || say('密码不能为空')
    return true
  },
}

/**
 * In `GetHost`, `own` is called for its check: it throws for another user's id, and otherwise its
 * truthy account lets the host list through.
 */
export const functions: Functions = {
  'uCenter/api/User/GetHost': (ask) => own(ask, ask.param('userId')) && hosts(ask.origin),
  'uCenter/api/User/GetDefault': (ask) => hostOf(own(ask, ask.param('user')), ask.origin),
  'uCenter/api/User/SetDefault'(ask) {
    // The host is looked up before anything is written, so an unknown id leaves the earlier choice
    // as it was.
    const host =
      hosts(ask.origin).find(({ Host_Id }) => Host_Id === ask.body.UserHost) ?? say('数据中心不存在')
    own(ask, ask.body.UserId).host = host.Host_Id
    return 1
  },
  'uCenter/api/User/GetEntity'(ask) {
    // Fields are picked by name so that the password and the list of books stay out of the answer.
    const { User_Id, User_Name, User_Nick, User_Icon, User_Phone } = own(ask, ask.param('keyvalue'))
    return { User_Id, User_Name, User_Nick, User_Icon, User_Phone }
  },
  'uCenter/api/User/Update'(ask) {
    const user = own(ask, ask.body.UserId)
    const { User_Name, User_Nick, User_Icon } = ask.body.Private ?? {}
    // A free name falls back to the user himself and passes, as does keeping his present name. A
    // name that leads to another account is refused.
    if ((accountOf(User_Name) ?? user) !== user) say('登录名已存在请更换')
    Object.assign(user, { User_Name, User_Nick, User_Icon })
    return 1
  },
  'uCenter/api/User/ClearWe'(ask) {
    Object.assign(own(ask, ask.param('userId')), { User_WeChat: undefined, User_WeOpen: undefined })
    return true
  },
  async 'uCenter/api/User/ResetPassword'(ask) {
    const user = own(ask, ask.body.UserId)
    const { Password, NewPassword } = ask.body.Private ?? {}
    if (!(await isPassword(user, Password))) say('原密码错误')
    user.password = NewPassword || say('新密码不能为空')
    return 1
  },

  'server/api/User/Logout'(ask) {
    // A token named in the request is ended in preference to the one the request was made with.
    endToken(ask.param('token') || ask.token)
    return true
  },
  'api/SystemManager/User/GetUserInfo'(ask) {
    const book = ask.param('UserBook')
    // The book must exist and also be listed on the account.
    if (!apps().some((app) => app.App_Name === book) || !account(ask.user)!.books.includes(book))
      refuse('您不属于该账套或账套不存在')
    // Runs before the switch because it throws for a missing or disabled record; the token then
    // stays with its former book. The new book is passed in explicitly, as `ask` still carries the
    // old one.
    const info = userInfo({ ...ask, book })
    switchBook(ask.token, book)
    return info
  },
}

/** What the pages know of the user who is logged in, from his record in the account book. */
function userInfo({ user, book }: Ask) {
  // Looked up by the account's id, so the name in this book may differ from the one in the user
  // center. `IsEnabled` belongs to this record and so applies to this company alone.
  const record = find(book, 'User', user) ?? refuse('用户不存在')
  if (!record.IsEnabled) refuse('您在该企业的账号已被禁用')
  const department = find(book, 'Department', record.User_Department)
  return {
    UserInfo: {
      UserId: user,
      UserName: record.User_Name,
      UserNick: record.User_Nick,
      UserPhone: record.User_Phone,
      UserDepartmentId: record.User_Department,
      UserDepartment: department?.Department_Nick ?? '',
      UserBook: book,
    },
  }
}
