// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { makePage, type HostPage } from '@/host/page'
import { storage } from '@/platform'
import { routes } from '@/routes'
import { request } from './client'
import { operations } from './operations'
import { getBatchNumber } from './proposals'
import { failureText } from './send'

/**
 * Hoisted because the imports and the mock below run before the rest of the module:
 * `window.platform` has to be there by then, and the mock's functions need `host`. `answer` stands
 * in for the platform's `http.request`, so a test decides there what the network gives.
 */
const { answer, host } = vi.hoisted(() => {
  const answer = vi.fn()
  window.platform = { http: { request: answer } }
  const host = { top: '', page: {}, redirects: [] as string[], texts: [] as string[] }
  return { answer, host }
})
// The functions read `host` when they are called, so a test can change it at any time. `openPage`
// notes the path and also makes it the top page, after which `isOpen` finds the login page open.
// `topPage` writes the path into `host.page` itself, which lets a test put a real page there.
vi.mock('@/host', () => ({
  topPage: () => Object.assign(host.page, { path: host.top }),
  isOpen: (path: string) => host.top === path,
  opening: () => undefined,
  openPage: async (path: string) => {
    host.redirects.push((host.top = path))
    return true
  },
  toast: (text: string) => host.texts.push(text),
}))

// Starts with a token for both sessions and an ordinary page on top. `host` is filled anew rather
// than replaced, since the mock holds on to this very object. `answer` isn't reset here: a test
// that asks sets its own.
beforeEach(() => {
  vi.useFakeTimers()
  storage.clear()
  storage.set('uToken', 'erp')
  storage.set('loginToken', 'center')
  Object.assign(host, { top: '/pages/a', page: {}, redirects: [], texts: [] })
})
afterEach(() => vi.useRealTimers())

type Sides = [(data: unknown) => void, (...failure: unknown[]) => void]
/**
 * Turns a pair of callbacks into a promise that ends with whichever is called first. All arguments
 * of the failure are kept, and `toEqual` compares the length of lists, so `['failed', '不行']`
 * differs from `['failed', '不行', refusal]`. If neither callback is called, the promise stays open
 * and the test times out.
 */
const heard = (ask: (...sides: Sides) => unknown) =>
  new Promise((end) =>
    ask(
      (data) => end(['ok', data]),
      (...failure) => end(['failed', ...failure]),
    ),
  )
/**
 * The same form for promises: a rejection becomes `['failed', reason]`, so one table can compare
 * both kinds of operation.
 */
const settled = (ask: () => Promise<unknown>) => heard((ok, failed) => ask().then(ok, failed))

/**
 * They can be taken off `operations` because none of them reads `this`.
 */
const { getd, postApi, getServer, post, getNew, getCenter, loginOut } = operations
const { getdAsync, getduHost, postAsync, getuCenter, postuCenter, serverRequest } = operations

/**
 * `Data` is null on purpose for two rows of logic: `getd` passes on `Data || envelope` and so
 * falls back to the envelope, and promises that don't reject give `['ok', null]`.
 */
const refusal = { Succeed: false, Data: null, Message: '不行' }
/**
 * With status 200 it is `Succeed` that makes this a refusal. `getCenter` and `serverRequest` hand
 * on status and envelope together, which is this same record again.
 */
const whole = { statusCode: 200, data: refusal }
const timeout = { message: '网络超时' }
/**
 * The platform doesn't reject without a network: it resolves with a record that has `errMsg` and
 * no `statusCode`.
 */
const reason = { errMsg: '断网' }

// the operation; what its caller gets when refused, and without an answer; whether a refused session leads to the login
// page, by its status or by its words
test.each([
  ['getd', () => heard((...to) => getd('x', {}, ...to)), ['failed', refusal], ['failed', undefined], 'both'],
  [
    'postApi',
    () => heard((...to) => postApi('x', {}, ...to)),
    ['failed', '不行', refusal],
    ['failed', undefined],
    'both',
  ],
  [
    'getServer',
    () => heard((...to) => getServer('x', {}, ...to)),
    ['failed', '不行', refusal],
    ['failed', undefined],
    'both',
  ],
  ['post', () => heard((...to) => post('x', {}, ...to)), ['failed', '不行'], ['failed', undefined], 'both'],
  [
    'getNew',
    () => heard((...to) => getNew('x', {}, ...to)),
    ['failed', refusal],
    ['failed', undefined],
    'both',
  ],
  [
    'getCenter',
    () => heard((...to) => getCenter('x', {}, ...to)),
    ['failed', whole],
    ['failed', reason],
    'both',
  ],
  ['loginOut', () => heard((...to) => loginOut(...to)), ['failed', refusal], ['failed', undefined], ''],
  ['getdAsync', () => settled(() => getdAsync('x')), ['ok', null], ['failed', timeout], 'both'],
  ['getduHost', () => settled(() => getduHost('x')), ['ok', null], ['failed', timeout], ''],
  ['postAsync', () => settled(() => postAsync('x')), ['ok', null], ['failed', timeout], 'both'],
  ['getuCenter', () => settled(() => getuCenter('x')), ['ok', null], ['failed', timeout], 'words'],
  ['postuCenter', () => settled(() => postuCenter('x')), ['failed', refusal], ['failed', timeout], 'words'],
  [
    'serverRequest',
    () => settled(() => serverRequest('x')),
    ['ok', [undefined, whole]],
    ['ok', [reason, undefined]],
    '',
  ],
  ['request', () => settled(() => request({ url: 'x' })), ['failed', '不行'], ['failed', reason], 'both'],
  [
    'getBatchNumber',
    () => settled(() => getBatchNumber('Cash')),
    ['failed', '不行'],
    ['failed', timeout],
    'both',
  ],
])('%s', async (_name, ask, refused, unreachable, endsSession) => {
  answer.mockResolvedValue(whole)
  expect(await ask()).toEqual(refused)
  answer.mockResolvedValue(reason)
  expect(await ask()).toEqual(unreachable)
  // Neither a plain refusal nor a lost network may end the session, not even by something put off
  // with a timer, so the timers run out before the check.
  vi.runAllTimers()
  expect([host.redirects, storage.get('uToken')]).toEqual([[], 'erp'])

  // Six cases for an operation: two pages on top, with three signs of a refused session. The signs
  // are a bare 401, and the words in `Data` with 200 or in `Message` with 500. On the work page no
  // redirect is expected for any of them.
  for (const top of ['/pages/a', '/pages/work/work'])
    for (const [sign, data] of [
      ['status', { statusCode: 401, data: '' }],
      ['words', { statusCode: 200, data: { Succeed: false, Data: 'Token过期！' } }],
      ['words', { statusCode: 500, data: { Succeed: false, Message: 'Token过期！' } }],
    ] as const) {
      // A redirect in the case before has left the login page on top, so the page has to be put
      // back.
      Object.assign(host, { top, redirects: [] })
      answer.mockResolvedValue(data)
      // Two requests refused at the same time must lead to the login page once, hence the single
      // entry expected below.
      await Promise.all([ask(), ask()])
      // For example, `getuCenter` has "words": from "/pages/a" the 401 leads nowhere, but both
      // answers with words do. `loginOut` has an empty text and leads nowhere in any case.
      const leads = top === '/pages/a' && (endsSession === 'both' || endsSession === sign)
      // `top` and `data` stand on both sides just to show in a failure which case it was.
      expect([top, data, host.redirects]).toEqual([top, data, leads ? ['/pages/login/index'] : []])
    }
})

test('a refusal from the last session leaves the new one alone', async () => {
  // The executor runs at once, so `arrive` is set before it is used. Both requests wait for this
  // one promise and get the same answer.
  let arrive!: (answer: unknown) => void
  answer.mockReturnValue(new Promise((resolve) => (arrive = resolve)))
  // Both have to be asked before the token changes: they belong to the old session, and their 401
  // arrives when the new one has begun.
  const asked = [settled(() => request({ url: 'x' })), settled(() => postAsync('x'))]
  storage.set('uToken', 'new')
  arrive({ statusCode: 401, data: { Succeed: false, Data: '授权失败！', Message: '授权失败！' } })
  await Promise.all(asked)
  vi.runAllTimers()
  expect([host.redirects, storage.get('uToken')]).toEqual([[], 'new'])
})

test('only a request of the request layer needs a token', async () => {
  answer.mockResolvedValue({ statusCode: 200, data: { Succeed: true, Data: 1 } })
  storage.clear()
  // Goes first, because the request after it leaves a redirect in the list. Logging in to the user
  // center happens without a token, so that must not lead to the login page.
  expect(await settled(() => postuCenter('uCenter/api/User/Login'))).toEqual(['ok', 1])
  expect(host.redirects).toEqual([])
  // The missing token leads to the login page, yet the caller still gets its answer.
  expect(await settled(() => request({ url: 'x' }))).toEqual(['ok', 1])
  expect(host.redirects).toEqual(['/pages/login/index'])
})

test.each([
  ['不行', '不行'],
  [refusal, '不行'],
  [whole, '不行'],
  [{ Succeed: false, Data: 'Token过期！' }, 'Token过期！'],
  [{ Succeed: false, Data: { list: [] } }, '保存失败'],
  [timeout, '保存失败'],
  [undefined, '保存失败'],
])('the failure %j reads %s', (failure, text) => {
  // Words come from a text, a `Message`, a whole answer or a `Data` that is a text. A `Data` that
  // is a record gives none, and the caller's own text goes before the message of `timeout`.
  expect(failureText(failure, '保存失败')).toBe(text)
  if (text === '保存失败') expect(failureText(failure)).toBe('网络超时')
})

const [done, failed, hint] = ['保存成功', '列表读取失败', '暂无图纸']
/**
 * The fixed words, followed by the `errMsg` of `reason`.
 */
const lost = '请求接口失败! 断网'
// `told` has the arguments of each `showMsg` call, in order. Once a success is on the page, the
// lost network is added below it, so that the user still sees what was done. A hint or a fault
// alone keeps its line, and the lost network becomes a toast.
test.each<[string, told: Parameters<HostPage['showMsg']>[], line: string, toasts: string[]]>([
  ['what has been done', [[done, 'success']], `${done}\n${lost}`, []],
  ['the same with a fault below it', [[done, 'success'], [failed]], `${done}\n${failed}\n${lost}`, []],
  ['a hint', [[hint, 'warn']], hint, [lost]],
  ['a fault', [[failed]], failed, [lost]],
])('a lost network leaves %s on the page', async (_, told, line, toasts) => {
  const path = '/pages/work/work'
  const page = makePage(1, path, {}, routes[path], {})
  // A real page takes the place of the empty record, so what the request tells the top page ends
  // up in its `msg`.
  host.page = page
  for (const message of told) page.showMsg(...message)
  answer.mockResolvedValue(reason)
  // The rejection is expected here; what counts is what the page and the toasts say afterwards.
  await request({ url: 'x' }).catch(() => {})
  expect([page.msg, host.texts]).toEqual([line, toasts])
})
