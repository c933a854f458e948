/*
 * Takes one new phone number through registration, login and a change of password. The two windows
 * share nothing but the server, so the second relies on the account that the first has made.
 * Captcha answers and SMS codes are read from the server's answer and its log, because no person
 * is there to read them.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { ask, next } from './session'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
// a page below may have the same ones
const field = (page: Page, hint: string) => page.getByPlaceholder(hint).filter({ visible: true })
const agree = (page: Page) => page.getByRole('checkbox', { name: '已阅读并同意' }).click()
const title = (page: Page, name: string) => page.locator('.host-title h1', { hasText: name }).waitFor()

/** Copies the captcha that opens after `act`, and gives the SMS code that was sent. */
async function smsCode(page: Page, act: () => Promise<unknown>) {
  // The wait is set up before `act` runs, so even a quick answer is caught.
  const [answer] = await Promise.all([page.waitForResponse(/getcheckcode/i), act()])
  await field(page, '请输入数字验证码').fill((await answer.json()).Data)
  await button(page, '确定').click()
  await page.getByText(/验证码(已经)?发送成功/).waitFor()
  const log: { notes?: string[] }[] = await ask('stand-in/log')
  // The newest entry with notes belongs to the code just sent; a text that ends in 123456 gives
  // 123456.
  return log.findLast(({ notes }) => notes)!.notes![0]!.slice(-6)
}

async function logIn(page: Page, phone: string, password: string) {
  await field(page, '请输入手机号码').fill(phone)
  await field(page, '请输入密码').fill(password)
  await button(page, '账号密码登录').click()
}

test('a newcomer registers, and later sets a new password', async () => {
  const phone = '16600000001'
  const page = await openApp({ address: '/pages/user/reg/reg' })
  const number = field(page, '请输入手机号码')

  await number.fill('13800000001')
  await button(page, '下一步').click()
  await page.getByText('服务协议及隐私保护').waitFor()
  // Closing this notice doesn't count as consent; the box still has to be ticked.
  await button(page, '确定').click()
  await agree(page)
  await button(page, '下一步').click()
  await page.getByText('此手机号已经被注册，请更换手机号注册').waitFor()
  expect(await number.inputValue()).toBe('13800000001')

  await number.fill(phone)
  const code = await smsCode(page, () => button(page, '下一步').click())
  await page.getByLabel('验证码', { exact: true }).fill(code)
  await button(page, '下一步').click()

  const password = field(page, '这是一个密码输入框')
  await password.fill('first-1')
  // After a refusal the password must still be there, so that a second tap is enough.
  await next('User/Register', 'refuse', { message: '系统维护中' })
  await button(page, '下一步').click()
  await page.getByText('系统维护中').waitFor()
  expect(await password.inputValue()).toBe('first-1')
  await button(page, '下一步').click()
  await title(page, '登录')
  await agree(page)
  await logIn(page, phone, 'first-1')
  // without a company
  await page.waitForURL(/userCenter/)

  const forgot = await openApp({ address: '/pages/user/forget/forget' })
  await field(forgot, '请输入账号').fill(phone)
  const proof = await smsCode(forgot, () => button(forgot, '获取验证码').click())
  await field(forgot, '请输入验证码').fill(proof)
  // Both the new password and its repetition have this hint, so they are told apart by position.
  const fields = field(forgot, '请输入密码')
  await fields.nth(0).fill('second-2')
  await fields.nth(1).fill('second-2')
  // The second click must not send a second reset, which the log confirms at the end.
  await button(forgot, '重置密码').dblclick()
  await title(forgot, '登录')
  await agree(forgot)
  // The old password has to fail before the new one is tried.
  await logIn(forgot, phone, 'first-1')
  await forgot.getByText('用户名不存在或密码错误！').waitFor()
  await logIn(forgot, phone, 'second-2')
  await forgot.waitForURL(/userCenter/)
  const log: { address: string }[] = await ask('stand-in/log')
  expect(log.filter(({ address }) => address.endsWith('ResetPasswordWithSecurityCode'))).toHaveLength(1)
})
