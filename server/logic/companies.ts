/*
 * Tells users which companies they can work in and takes their requests to join another. An
 * account's books hold the names of apps, and these link the two in each answer. A request is
 * remembered by user and app, so that a second one is refused; it changes no books.
 */
import { account, accountOf, apps } from '../accounts'
import { kept, refuse, type Functions } from '../engine'
import { addMessage } from './messages'

const applications = kept(() => new Set<string>())

export const functions: Functions = {
  'server/api/User/GetApps': ({ user }) =>
    apps().filter((app) => account(user)!.books.includes(app.App_Name)),
  'server/api/User/GetDefault': ({ user }) => ({
    BookId: apps().find((app) => app.App_Name === account(user)!.books[0])?.App_Id ?? '',
  }),
  // companies are found by their full name only, so that nobody can browse them
  'server/api/App/GetList': (ask) => apps().filter((app) => app.App_Nick === ask.param('keyword').trim()),
  'server/api/Res/Join'(ask) {
    const app = apps().find((one) => one.App_Id === ask.body.Res_Res) ?? refuse('账套不存在')
    const applicant = account(ask.user)!
    if (applicant.books.includes(app.App_Name)) refuse('您已加入该账套')
    const application = `${ask.user} ${app.App_Id}`
    if (applications().has(application)) refuse('您已提交申请,请耐心等待管理员审核')
    applications().add(application)
    const administrator = accountOf('13800000002')!
    // The request stands even if this administrator doesn't belong to the company; then just the
    // message is left out.
    if (administrator.books.includes(app.App_Name))
      addMessage(administrator.User_Id, 100, [applicant.User_Nick, app.App_Nick])
    return true
  },
  'api/PSIBase/CorporateInformation/GetEntity': ({ book }) => ({
    CorporateInformation_Name:
      apps().find((app) => app.App_Name === book)?.App_Nick ?? refuse('请先选择企业'),
  }),
}
