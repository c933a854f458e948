// @vitest-environment node
import { beforeEach, expect, it, vi } from 'vitest'
import { passwordEncryption } from '../../src/utils/password'
import { ask, erp, login } from '../testing'

// Accounts, codes and messages live on in the server between calls, so each test starts from a
// reset. The console is muted because sent codes are written to it.
beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  await ask('/stand-in/reset', { body: {} })
})

/**
 * Calls without a token stand for a visitor who hasn't logged in yet.
 */
const center = (path: string, body?: unknown, token?: string) => ask(`/dc/user/${path}`, { body, token })

/** The code that was "sent" last, as a test finds it. */
const smsCode = async () =>
  /(\d{6})$/.exec(
    JSON.parse((await ask('/stand-in/log')).text).findLast((one: { notes?: string[] }) => one.notes).notes[0],
  )![1]

const encrypted = (password: string) => passwordEncryption(password, password)

it('registers, logs in and resets the password of a new user', async () => {
  // The number must not belong to a seeded account, as `GetCode` refuses numbers that are already
  // registered.
  const phone = '13911112222'
  // The path is in lower case while the handler is registered as `GetCheckCode`, so this also
  // relies on paths being matched regardless of case.
  const { Data: captcha } = await center(`server/api/user/getcheckcode?phonenumber=${phone}`)
  const getCode = (checkCode: string) =>
    center(`server/api/User/GetCode?RegisterPhone=${phone}&checkCode=${checkCode}`)
  // The wrong captcha comes first on purpose: a failed try leaves the stored one in place, so the
  // next call can still succeed with it.
  expect(await getCode(`${captcha}1`)).toMatchObject({ Succeed: false })
  expect(await getCode(captcha)).toMatchObject({ Succeed: true })
  expect(await getCode(captcha), 'a captcha serves once').toMatchObject({ Succeed: false })

  const register = async (SecurityCode: string) =>
    center('uCenter/api/User/Register', {
      UserPhone: phone,
      Private: {
        User_Password: await encrypted('geheim1'),
        SecurityCode,
        User_Nick: phone,
        User_Name: phone,
      },
    })
  // A code with a letter can't equal the six digits that were sent. The failure doesn't use up the
  // real code, which the next line needs.
  expect(await register('000000x')).toMatchObject({ Succeed: false })
  expect(await register((await smsCode())!)).toMatchObject({ Succeed: true, Data: true })
  expect(await center('uCenter/api/User/HasUserKey', { UserPhone: phone })).toMatchObject({ Data: true })

  const token = async (password: string) =>
    center('server/api/User/GetToken', { User_Name: phone, User_Password: await encrypted(password) })
  const { Data: session } = await token('geheim1')
  // A new account belongs to no company, so its session has no book, and the ERP call below is
  // refused until one is chosen.
  expect(session).toMatchObject({ UserBook: null, UserPhone: phone })
  expect(await erp('PSIBase/Customer/GetList', session.Token)).toMatchObject({ Message: '请先选择企业' })

  // No second SMS is requested: the server keeps the last code of a number, so the one from the
  // registration still fits.
  await center('uCenter/api/User/ResetPasswordWithSecurityCode', {
    UserPhone: phone,
    Private: { User_Password: await encrypted('geheim2'), SecurityCode: await smsCode() },
  })
  // Both passwords are tried, to show that the new one replaces the old instead of being added to
  // it.
  expect(await token('geheim1')).toMatchObject({ Succeed: false })
  expect(await token('geheim2')).toMatchObject({ Succeed: true })
})

it('lets a WeChat user in once a telephone number is bound', async () => {
  // The server takes `encryptedData` as the union id, so "union-new" acts as a profile that no
  // account is bound to.
  const weChat = () => center('uCenter/api/WxLogin/GetXiaoToken?iv=i&encryptedData=union-new&code=c1')
  const unbound = await weChat()
  // The refusal also carries the union and open ids in `Data`; the binding further down sends them
  // back.
  expect(unbound).toMatchObject({ Succeed: false, Status: 404, Message: '404：当前用户未绑定微信！' })

  // This one has to be a registered number, since `SendSecurityCode` refuses others.
  const phone = '13800000001'
  const { Data: checkCode } = await center(`uCenter/api/user/getcheckcode?phonenumber=${phone}`)
  await ask(`/dc/user/uCenter/api/User/SendSecurityCode?Account=${phone}&checkCode=${checkCode}`, {
    body: null,
  })
  await center('uCenter/api/User/PhoneToken', {
    UserPhone: phone,
    Private: {
      SecurityCode: await smsCode(),
      User_WeChat: unbound.Data.unionid,
      User_WeOpen: unbound.Data.openid,
    },
  })
  // The same call as before now finds the account through the union id that was just bound.
  const { Data } = await weChat()
  expect(Data.Private).toMatchObject({ Host_Name: 'user', Host_Url: 'http://stand.in/dc/user' })
  // The one-time password counts only together with the id of the user it was made for.
  const casual = { User_Password: Data.Private.User_Casual, User_Id: Data.UserId }
  expect(await center('server/api/User/LoginCasualXiao', casual)).toMatchObject({
    Data: { UserPhone: phone },
  })
  // The first login removed the password, so an identical second request fails.
  expect(await center('server/api/User/LoginCasualXiao', casual), 'once only').toMatchObject({
    Succeed: false,
  })
})

it('keeps messages and applications to their own users', async () => {
  const maker = await login()
  const approver = await login('13800000002')
  const talks = async (token: string) => (await center('server/api/Talk/GetAll', undefined, token)).Data
  const [first] = await talks(maker)
  const remove = (token: string) => center('server/api/Talk/Remove', { Talk_Id: first.Talk_Id }, token)
  // The stranger tries while the message still exists, so the refusal is due to ownership and not
  // to a missing message.
  expect(await remove(approver)).toMatchObject({ Succeed: false })
  expect(await remove(maker)).toMatchObject({ Data: 1 })
  expect((await talks(maker)).map((talk: { Talk_Id: string }) => talk.Talk_Id)).not.toContain(first.Talk_Id)

  const newcomer = await login('13800000004')
  const { Data: found } = await center(
    `server/api/App/GetList?keyword=${encodeURIComponent('深圳市蓝岸电子贸易有限公司')}`,
    undefined,
    newcomer,
  )
  // Applying twice for the same company must not succeed twice: the second try is told that the
  // first is still waiting.
  const join = () => center('server/api/Res/Join', { Res_Res: found[0].App_Id }, newcomer)
  expect(await join()).toMatchObject({ Succeed: true })
  expect(await join()).toMatchObject({ Message: '您已提交申请,请耐心等待管理员审核' })
})

it('a user who has changed his name still enters his other company', async () => {
  const password = await encrypted('abc123')
  const user = { UserName: 'chenyu', Private: { Password: password } }
  const { Token: own, UserId } = (await center('uCenter/api/User/Login', user)).Data
  const Private = { User_Name: 'chenyu', User_Nick: '小陈' }
  // The change is made on the user center's account, while `GetUserInfo` below reads the record in
  // the company's book. They are matched by user id, so differing names must not matter.
  await center('uCenter/api/User/Update', { UserId, Private }, own)
  const entered = await erp('SystemManager/User/GetUserInfo?UserBook=LA2207', await login())
  expect(entered).toMatchObject({ Succeed: true, Data: { UserInfo: { UserId } } })
})

it('a disabled user stays out of that company alone, and who lacks the menu entry changes no users', async () => {
  const manager = await login('13800000002')
  const { list } = (await erp('SystemManager/User/GetList', manager)).Data
  // The list calls the key `UserId`, but `Edit` expects it as `F_Id`.
  const { UserId: F_Id } = list.find((row: { UserNick: string }) => row.UserNick === '陈雨')
  const disable = () => erp('SystemManager/User/Edit', manager, { F_Id, IsEnabled: false })
  expect(await disable()).toMatchObject({ Succeed: true })
  const token = await login()
  const enter = (book: string, own = token) => erp(`SystemManager/User/GetUserInfo?UserBook=${book}`, own)
  // Disabling marks the record in one company's book. The account itself stays usable, as entering
  // the second company shows.
  expect(await enter('HT2103')).toMatchObject({ Succeed: false, Message: '您在该企业的账号已被禁用' })
  expect(await enter('LA2207')).toMatchObject({ Succeed: true })
  // Entering moves the manager's token to the other company, where his rights differ. The very
  // edit that worked before is now refused.
  await enter('LA2207', manager)
  expect(await disable()).toMatchObject({ Succeed: false, Message: '您没有维护用户的权限' })
})
