// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { askErp } from '@/api/askErp'
import { storage, type HttpRequest } from '@/platform'
import type { Row } from '@/utils/records'
import { books } from '../../server/accounts'
import { ask, erp, login } from '../../server/testing'
import type { AccountBook, SessionUser } from './records'
import { switchBook } from './switchBook'

/**
 * Hoisted code runs ahead of the imports, so `window.platform` is there before an imported module
 * can look for it. For the same reason the server's helper is imported only inside `request`.
 */
const { fault, switchTab } = vi.hoisted(() => {
  /** The next request of that action is refused, or its answer gets lost on the way, and further requests, too. */
  const fault = { action: '', answer: {} as object, lost: 0 }
  const request = async (question: HttpRequest) => {
    const { answerApp } = await import('../../server/testing')
    // Losses count only once the fault has struck: while `action` is set, requests pass and `lost`
    // stays as it is.
    if (!fault.action && fault.lost && fault.lost--) return { errMsg: 'offline' }
    const isFaulty = fault.action && question.url.includes(fault.action)
    if (isFaulty) fault.action = ''
    // An answer with data is a refusal and never reaches the server. One without data comes after
    // the server has done its work, so the server may have changed although the app hears nothing.
    if (isFaulty && 'data' in fault.answer) return fault.answer
    const answer = await answerApp(question)
    return isFaulty ? fault.answer : answer
  }
  window.platform = { http: { request: request as never } }
  return { fault, switchTab: vi.fn() }
})
vi.mock('@/host', () => ({
  switchTab,
  whileCovered: (_: string, work: () => unknown) => work(),
  removeBadge() {},
}))

const user = { UserId: 'u', UserBook: books.parts, UserBookNick: '宁波恒拓' } as SessionUser
const other = { App_Id: 'a', App_Name: books.trade, App_Nick: '深圳市蓝岸' } as AccountBook
const stored = () => Object.fromEntries(storage.keys().map((key) => [key, storage.get(key)]))
/** The company that the server writes to. */
const company = async () =>
  (await erp('PSIBase/CorporateInformation/GetEntity', storage.get('uToken'))).Data.CorporateInformation_Name

// `fault` isn't reset here, so each test has to use up what it sets, or the next one inherits it.
beforeEach(async () => {
  await ask('/stand-in/reset', { body: {} })
  storage.clear()
  storage.set('uToken', await login())
  storage.set('userInfo', JSON.stringify(user))
  storage.set('permissionIds', '["/old"]')
  switchTab.mockReset()
})

const refused = { statusCode: 200, data: { Succeed: false, Message: '账套已过期' } }
const unanswered = { errMsg: 'timeout' }

test.each([
  ['GetUserInfo', refused],
  ['GetUserInfo', unanswered],
  ['GetUserMenus', refused],
  ['GetUserMenus', unanswered],
  ['UserView/GetAll', refused],
  ['UserView/GetAll', unanswered],
])('when %s fails, everything stays as it was, on the server too', async (action, answer) => {
  const before = stored()
  Object.assign(fault, { action, answer })
  expect(await switchBook(other)).toBe(false)
  // An emptied action proves that the request was really made and the fault struck.
  expect(fault.action).toBe('')
  expect(stored()).toEqual(before)
  // The server is asked too, as unchanged storage doesn't show which account book the token works
  // on.
  expect(await company()).toContain('宁波恒拓')
  expect(switchTab).not.toHaveBeenCalled()
})

test('while the server may be in the other account book, it is asked for nothing but the way back', async () => {
  const askCompany = () => askErp<Row>({ path: 'api/PSIBase/CorporateInformation/GetEntity' })
  // The server changes over, but the answer is lost. Of the two further losses the first hits the
  // way back within `switchBook`, the second the next attempt, made before `askCompany` may ask
  // its own question; the third attempt gets through.
  Object.assign(fault, { action: 'GetUserInfo', answer: unanswered, lost: 2 })
  expect(await switchBook(other)).toBe(false)
  // `company` asks the server directly, past `request`, so it uses up no loss and sets off no way
  // back.
  expect(await company()).toContain('深圳市蓝岸')
  expect((await askCompany()).end).toBe('unreachable')
  expect(await askCompany()).toMatchObject({
    data: { CorporateInformation_Name: expect.stringContaining('宁波恒拓') },
  })
})

test('the other account book comes with its user, menu and views', async () => {
  expect(await switchBook(other)).toBe(true)
  expect(JSON.parse(storage.get('userInfo'))).toEqual({
    ...user,
    UserBook: books.trade,
    UserBookNick: '深圳市蓝岸',
  })
  expect(JSON.parse(storage.get('erpUserInfo')).UserInfo.UserBook).toBe(books.trade)
  // The path from `beforeEach` must be gone: the permissions are replaced, not added to.
  expect(JSON.parse(storage.get('permissionIds'))).not.toContain('/old')
  expect(storage.get('userSearchSettings')).toBe('{}')
  expect([storage.get('switchAccount'), storage.get('nowPage')]).toEqual([1, '/pages/work/work'])
  expect(await company()).toContain('深圳市蓝岸')
  expect(switchTab.mock.calls).toEqual([['/pages/work/work']])
})
