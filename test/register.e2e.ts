import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { ask, next } from './session'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const title = (page: Page, name: string) => page.locator('.host-title h1', { hasText: name }).waitFor()

/** Copies the captcha that opens after `act`, and gives the SMS code that was sent. */
async function smsCode(page: Page, act: () => Promise<unknown>) {
  const [answer] = await Promise.all([page.waitForResponse(/getcheckcode/i), act()])
  await page.getByPlaceholder('请输入数字验证码').fill((await answer.json()).Data)
  await button(page, '确定').click()
  await page.getByText(/验证码(已经)?发送成功/).waitFor()
  const log: { notes?: string[] }[] = await ask('stand-in/log')
  return log.findLast(({ notes }) => notes)!.notes![0]!.slice(-6)
}

async function canLogIn(phone: string, password: string) {
  const { passwordEncryption } = await import('../src/utils/password')
  const Private = { Password: await passwordEncryption(password, password) }
  const answer = await ask('dc/user/uCenter/api/User/Login', { body: { UserName: phone, Private } })
  return answer.Succeed
}

test('a newcomer registers, and later sets a new password', async () => {
  const phone = '16600000001'
  const page = await openApp({ address: '/pages/user/reg/reg' })
  const number = page.getByPlaceholder('请输入手机号码')

  await number.fill('13800000001')
  await button(page, '下一步').click()
  await page.getByText('服务协议及隐私保护').waitFor()
  await button(page, '确定').click()
  await page.getByText('已阅读并同意').click()
  await button(page, '下一步').click()
  await page.getByText('此手机号已经被注册，请更换手机号注册').waitFor()
  expect(await number.inputValue()).toBe('13800000001')

  await number.fill(phone)
  const code = await smsCode(page, () => button(page, '下一步').click())
  await page.getByLabel('验证码', { exact: true }).fill(code)
  await button(page, '下一步').click()

  const password = page.getByPlaceholder('这是一个密码输入框')
  await password.fill('first-1')
  await next('User/Register', 'refuse', { message: '系统维护中' })
  await button(page, '下一步').click()
  await page.getByText('系统维护中').waitFor()
  expect([await password.inputValue(), await canLogIn(phone, 'first-1')]).toEqual(['first-1', false])
  await button(page, '下一步').click()
  await title(page, '登录')
  expect(await canLogIn(phone, 'first-1')).toBe(true)

  const forgot = await openApp({ address: '/pages/user/forget/forget' })
  await forgot.getByPlaceholder('请输入账号').fill(phone)
  const proof = await smsCode(forgot, () => button(forgot, '获取验证码').click())
  await forgot.getByPlaceholder('请输入验证码').fill(proof)
  const fields = forgot.getByPlaceholder('请输入密码')
  await fields.nth(0).fill('second-2')
  await fields.nth(1).fill('second-2')
  await button(forgot, '重置密码').dblclick()
  await title(forgot, '登录')
  expect([await canLogIn(phone, 'first-1'), await canLogIn(phone, 'second-2')]).toEqual([false, true])
  const log: { address: string }[] = await ask('stand-in/log')
  expect(log.filter(({ address }) => address.endsWith('ResetPasswordWithSecurityCode'))).toHaveLength(1)
})
