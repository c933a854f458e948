import dayjs from 'dayjs'
import type { Page } from 'playwright-core'
import { passwordEncryption } from '../src/utils/password'
import { base } from './app'
import { delayed } from './rest'

/** Asks the stand-in server as the app would: "dc/user/…" or "erp/main/api/api/…". */
export async function ask(path: string, { token = '', body }: { token?: string; body?: unknown } = {}) {
  const response = await fetch(base + path, {
    method: body ? 'POST' : 'GET',
    headers: { Authorization: token, 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })
  return response.json()
}

/** Tells the next requests of a path to fail or to wait; taps don't wait for those. */
export function next(
  path: string,
  outcome: string,
  more: { ms?: number; times?: number; message?: string } = {},
) {
  if (more.ms) delayed.push({ path, times: more.times ?? 1 })
  return ask('stand-in/next', { body: { path, outcome, ...more } })
}

/** The server does what the phone's next request to that path asks for, and the phone never learns it. */
export const loseAnswer = (page: Page, path: string) =>
  page.route(
    `**/${path}`,
    async (route) => {
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )

/** The number of a document that the server starts with: its letters, its day and its place in the series. */
export const numberOf = (letters: string, daysAgo: number, place: number) =>
  `${letters}${dayjs().subtract(daysAgo, 'day').format('YYMMDD')}${String(place).padStart(4, '0')}`

/** What the app's storage holds after a login: `openApp({ storage: await loggedIn() })`. */
export async function loggedIn(name = '13800000001') {
  const password = await passwordEncryption('abc123', 'abc123')
  const center = await ask('dc/user/uCenter/api/User/Login', {
    body: { UserName: name, Private: { Password: password } },
  })
  const { Data: user } = await ask('dc/user/server/api/User/GetToken', {
    body: { User_Name: name, User_Password: password, User_RequestOrigin: 2 },
  })
  const token = user.Token
  const [info, menus] = await Promise.all([
    ask(`erp/main/api/api/SystemManager/User/GetUserInfo?UserBook=${user.UserBook}`, { token }),
    ask(`erp/main/api/api/SystemManager/User/GetUserMenus?UserId=${user.UserId}`, { token }),
  ])
  return {
    uToken: token,
    loginToken: center.Data.Token,
    loginUserId: center.Data.UserId,
    userInfo: JSON.stringify(user),
    erpUserInfo: JSON.stringify(info.Data),
    userMenus: menus.Data[0],
  }
}

export const loginForm = (page: Page) => ({
  name: page.getByPlaceholder('请输入手机号码'),
  password: page.getByPlaceholder('请输入密码'),
  submit: page.getByRole('button', { name: '账号密码登录' }),
})

/** Logs in on the login page. */
export async function logIn(page: Page, user = '13800000001') {
  const { name, password, submit } = loginForm(page)
  await name.fill(user)
  await password.fill('abc123')
  await submit.click()
}

/** What the server has, by a filter. */
export async function rows(path: string, keyword: object, token: string): Promise<Record<string, unknown>[]> {
  const query = new URLSearchParams({ keyword: JSON.stringify(keyword), 'pagi.pageSize': '500' })
  return (await ask(`erp/main/api/api/${path}?${query}`, { token })).Data.list
}
