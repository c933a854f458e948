import {
  account,
  accountOf,
  apps,
  endToken,
  isPassword,
  newToken,
  switchBook,
  tokenRecord,
} from '../accounts'
import { find, refuse, type Ask, type Functions } from '../engine'

export const open: Functions = {
  async 'uCenter/api/User/Login'({ body }) {
    const user = accountOf(body.UserName ?? body.UserPhone)
    if (!user || !(await isPassword(user, body.Private?.Password))) refuse('用户名不存在或密码错误！')
    return { Token: newToken('center', user), UserId: user.User_Id, Message: '' }
  },
  async 'server/api/User/GetToken'({ body }) {
    const user = accountOf(body.User_Name)
    if (!user || !(await isPassword(user, body.User_Password))) refuse('用户名不存在或密码错误！')
    return tokenRecord(user)
  },
}

export const functions: Functions = {
  'server/api/User/Logout': (ask) => {
    endToken(ask.param('token') || ask.token)
    return true
  },
  'api/SystemManager/User/GetUserInfo': (ask) => {
    const book = ask.param('UserBook')
    if (!apps().some((app) => app.App_Name === book) || !account(ask.user)?.books.includes(book))
      refuse('您不属于该账套或账套不存在')
    switchBook(ask.token, book)
    return userInfo({ ...ask, book })
  },
}

/** What the pages know of the user who is logged in, from his record in the account book. */
function userInfo({ user, book }: Ask) {
  const record = find(book, 'User', user) ?? refuse('用户不存在')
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
