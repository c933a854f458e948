// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import type { Question } from '@/api/send'
import { useRecordPage, type MasterRecord, type RecordOptions } from './useRecordPage'

const { server, page } = vi.hoisted(() => ({
  server: {
    /** What it has, and the changes that it got. */
    stored: null as object | null,
    asked: [] as unknown[][],
    /** How it answers them; a text refuses. */
    answers: [] as unknown[],
    /** What the user was asked, and what he says. */
    questions: [] as string[],
    agrees: false,
  },
  page: { query: {}, msgs: [] as string[], showMsg: (text: string) => void page.msgs.push(text) },
}))
vi.mock('@/api/send', async (original) => ({
  ...(await original<object>()),
  // Reads give `stored` and aren't noted. A change takes the next of `answers`, which may be a
  // promise that the test holds back. Once accepted it is merged into `stored`, with the answer
  // over what was sent, so the next read finds it.
  async send({ path, data }: Question) {
    const action = path.replace('api/PSIBase/Customer/', '')
    if (action !== 'GetEntity') server.asked.push([action, { ...(data as object) }])
    const answer = action === 'GetEntity' ? server.stored : await server.answers.shift()
    if (typeof answer === 'string') return { end: 'refused', status: 200, envelope: { Message: answer } }
    if (action !== 'GetEntity')
      server.stored = { ...server.stored, ...(data as object), ...(answer as object) }
    return { end: 'answered', data: answer }
  },
}))
const goBack = vi.hoisted(() => vi.fn())
vi.mock('@/host', () => ({
  usePage: () => page,
  // The page counts as the top one, so leaving it calls `goBack`.
  topPage: () => page,
  isOpen: () => false,
  opening: () => undefined,
  setQuery: (_page: unknown, query: object) => (page.query = query),
  goBack,
  toast() {},
  // A question with `onOk` is agreed to at once. One without is noted and answered by `agrees`, as
  // the length that `push` gives is above zero.
  ask: async ({ title, onOk }: { title: string; onOk?(): unknown }) =>
    onOk ? onOk() : server.questions.push(title) > 0 && server.agrees,
}))

beforeEach(() => {
  Object.assign(server, { stored: null, asked: [], answers: [], questions: [] })
  page.msgs = []
  goBack.mockClear()
})

/**
 * What follows `options` can't be replaced by a test. Stored records open for reading, so the
 * user's saves need `edit` first.
 */
const open = (id?: string, options: Partial<RecordOptions> = {}) =>
  useRecordPage<MasterRecord & { Customer_Nick?: string }>({
    ...options,
    entity: 'api/PSIBase/Customer',
    id,
    cards: [
      [{ label: '客户名称', fieldName: 'Customer_Nick', required: '客户名称不能为空' }],
      [{ label: '税率', fieldName: 'Rate', fault: (rate) => (Number(rate) > 100 ? '税率过高' : undefined) }],
    ],
    create: () => ({}),
    reading: true,
  })

test('a stored record is read, changed and removed; a refusal leaves it as it was', async () => {
  Object.assign(server, { stored: '读取失败', answers: ['重名', {}, '已被引用', {}] })
  const form = open('c1')
  await vi.waitFor(() => expect(form.state).toBe('failed'))
  expect(form.failure).toBe('读取失败')
  // A record that couldn't be read isn't "ready", so even in editing mode nothing may go out.
  form.edit()
  await form.save()
  expect(server.asked).toEqual([])

  server.stored = { F_Id: 'c1', Customer_Nick: '旧名', Contact: [] }
  await form.load()
  form.record.Customer_Nick = 'A & B'
  const saved = { F_Id: 'c1', Customer_Nick: 'A & B', Contact: [] }
  await form.save()
  expect(form.editable).toBe(true)
  // The second save finds the first one running and gives false, so only one `Edit` is sent.
  await Promise.all([form.save(), form.save()])
  expect(form.editable).toBe(false)

  // After the refusal the record is read again; it is still there, so the page stays.
  await form.remove()
  expect(goBack).not.toHaveBeenCalled()
  await form.remove()
  expect(goBack).toHaveBeenCalledOnce()
  expect(server.asked).toEqual([
    ['Edit', saved],
    ['Edit', saved],
    ['Remove', { F_Id: 'c1' }],
    ['Remove', { F_Id: 'c1' }],
  ])
  expect(page.msgs).toEqual(['重名', '已被引用'])
})

const mine = { F_Id: 'c1', Customer_Nick: '我改的', Credit: 5 }
// Each row names only what differs from the usual result: no question, nothing sent, still
// "ready". The user is asked only about a field that both have changed. `Credit` can't be edited
// here, so the colleague's 9 goes along with the save.
test.each<[string, object | null, Partial<typeof server>, object]>([
  ['in the same field', { Customer_Nick: '他改的' }, { agrees: false }, { asked: 1 }],
  [
    'in the same field, and the user insists',
    { Customer_Nick: '他改的' },
    { agrees: true },
    { asked: 1, sent: mine },
  ],
  ['where this page has no field', { Credit: 9 }, {}, { sent: { ...mine, Credit: 9 } }],
  ['by removing it', null, {}, { state: 'failed' }],
])('a colleague has changed the record %s', async (_, change, user, result) => {
  const stored = { F_Id: 'c1', Customer_Nick: '旧名', Credit: 5 }
  Object.assign(server, { stored, answers: [{}], ...user })
  // the list still has an older row
  const form = open(undefined, { row: { ...stored, Customer_Nick: '更旧的' }, after: { Edit: 'editing' } })
  expect([form.state, form.record.Customer_Nick]).toEqual(['loading', '更旧的'])
  await vi.waitFor(() => expect(form.record.Customer_Nick).toBe('旧名'))
  form.edit()
  form.record.Customer_Nick = '我改的'
  server.stored = change && { ...stored, ...change }
  await form.save()
  expect({ asked: server.questions.length, sent: server.asked[0]?.[1], state: form.state }).toEqual({
    asked: 0,
    sent: undefined,
    state: 'ready',
    ...result,
  })
  expect(form.record.Customer_Nick).toBe('我改的')
})

test('what a save has filled in itself is no change of a colleague', async () => {
  const stored = { F_Id: 'c1', Customer_Nick: '甲' }
  Object.assign(server, { stored, answers: ['网络超时', {}] })
  const form = open('c1', {
    edits: ['Date'],
    fills: ({ Date }) => (Date ? {} : { Date: '2027-01-05' }),
    body: ({ F_Id, Date }) => ({ F_Id, Customer_Date: Date }),
    after: { Edit: 'editing' },
  })
  await vi.waitFor(() => expect(form.state).toBe('ready'))
  form.edit()
  await form.save()
  // The first save did arrive, though it was answered by a refusal. The date now differs from what
  // was read at first, but it was sent from here, so nobody is asked about it.
  server.stored = { ...stored, Date: '2027-01-05' }
  await form.save()
  expect(server.asked).toEqual(Array(2).fill(['Edit', { F_Id: 'c1', Customer_Date: '2027-01-05' }]))
  expect(server.questions).toEqual([])
})

test('a line that was stored though its answer was lost is not added again', async () => {
  Object.assign(server, { stored: { F_Id: 'c1', Customer_Nick: '甲' }, answers: ['网络超时', {}] })
  const form = open('c1', { lists: { Units: 'Unit_Id' } })
  await vi.waitFor(() => expect(form.state).toBe('ready'))
  form.edit()
  form.record.Units = [{ Unit_Id: 'box', Rate: 12 }]
  await form.save()
  server.stored = { ...server.stored, Units: [{ F_Id: 'u1', Unit_Id: 'box', Rate: 12 }] }
  form.record.Units = [{ Unit_Id: 'box', Rate: 10 }, { Unit_Id: 'bag' }]
  // The stored box is found by its `Unit_Id` and lends its id u1 to the line here, which keeps the
  // new rate of 10. The bag has no match and goes out without an id.
  await form.save()
  const Units = [{ F_Id: 'u1', Unit_Id: 'box', Rate: 10 }, { Unit_Id: 'bag' }]
  expect(server.asked.at(-1)).toEqual(['Edit', { F_Id: 'c1', Customer_Nick: '甲', Units }])
  expect(server.questions).toEqual([])
})

test('files that several people add are joined, whoever saves last, and what either has taken off is gone', async () => {
  const files = (ids: string) => ({ Files: [...ids].map((F_Id) => ({ F_Id })) })
  server.stored = { F_Id: 'c1', Customer_Nick: '甲', ...files('abc') }
  const form = open('c1', { joined: ['Files'] })
  await vi.waitFor(() => expect(form.state).toBe('ready'))
  form.edit()
  Object.assign(form.record, files('ac1'))
  // Against the abc that both began with, b was taken off and 1 added here, while the colleague
  // took off c and added 2: a12 is left.
  server.stored = { ...server.stored, ...files('ab2') }
  // a save that didn't arrive, and one that a colleague overwrote who hadn't seen it
  server.answers = ['网络超时', files('a23'), {}]
  await form.save()
  // The answer puts a23 on the server, so file 1 is missing when the record is read after the
  // save. It is joined and sent once more, now with the colleague's 3.
  await form.save()
  const sent = (server.asked as [string, ReturnType<typeof files>][]).map(([, { Files }]) =>
    Files.map(({ F_Id }) => F_Id).join(''),
  )
  expect([sent, server.questions]).toEqual([['a12', 'a12', 'a123'], []])
})

test('a record that is gone is left, whatever the server says of its removal', async () => {
  Object.assign(server, { stored: { F_Id: 'c1' }, answers: ['请稍后再试'] })
  const form = open('c1')
  await vi.waitFor(() => expect(form.state).toBe('ready'))
  // The removal is refused, but the read that follows finds no record, and that counts as removed.
  server.stored = null
  await form.remove()
  expect(goBack).toHaveBeenCalledOnce()
})

test('a new record is added once it is complete, and changed from then on', async () => {
  server.answers = [{ F_Id: 'new' }, {}]
  const form = open()
  await vi.waitFor(() => expect(form.editable).toBe(true))
  await form.save()
  expect(form.faults).toEqual({ Customer_Nick: '客户名称不能为空' })
  Object.assign(form.record, { Customer_Nick: '新客户', Rate: 1300 })
  await form.save()
  expect(form.faults).toEqual({ Rate: '税率过高' })
  // The faults are worked out from the record whenever they are asked for, so a corrected value
  // clears its own without another save.
  form.record.Rate = 13
  expect(form.faults).toEqual({})
  await form.save()
  form.edit()
  // The first answer gave the record its id, so this save is an `Edit` and no second `Add`.
  await form.save()
  expect(server.asked).toEqual([
    ['Add', { Customer_Nick: '新客户', Rate: 13 }],
    ['Edit', { F_Id: 'new', Customer_Nick: '新客户', Rate: 13 }],
  ])
})

test('a save that the page itself starts waits for files, and its values are taken once the server has them', async () => {
  server.answers = [{ F_Id: 'new', Total: 5 }, '客户已锁定', {}]
  const form = open(undefined, { completed: 'answer' })
  await vi.waitFor(() => expect(form.editable).toBe(true))
  let arrive = () => {}
  form.hold(new Promise<void>((resolve) => (arrive = resolve)))
  // `unchecked` lets the empty record through, although its name is required.
  const saving = form.save({ unchecked: true })
  // A timer fires only after all promise steps that are ready have run, so an empty list here
  // shows that the save really waits for the file.
  await new Promise((resolve) => setTimeout(resolve))
  expect(server.asked).toEqual([])
  arrive()
  expect(await saving).toBe(true)
  expect([form.editable, form.record, page.query]).toEqual([true, { F_Id: 'new', Total: 5 }, { id: 'new' }])

  // The first round is refused and the second accepted. Both send `IsClosed`, but the record has
  // it only after the second.
  for (const [taken, shown] of [
    [false, undefined],
    [true, true],
  ]) {
    expect(await form.save({ values: { IsClosed: true }, unchecked: true })).toBe(taken)
    expect(form.record.IsClosed).toBe(shown)
  }
  expect(server.asked.slice(1)).toEqual(Array(2).fill(['Edit', { F_Id: 'new', Total: 5, IsClosed: true }]))
})

test('saves of the page itself come one after the other, and what is changed meanwhile stays', async () => {
  let answer: (data: object) => void = () => {}
  server.answers = [new Promise((resolve) => (answer = resolve)), {}]
  const form = open(undefined, { completed: 'answer' })
  await vi.waitFor(() => expect(form.editable).toBe(true))
  form.record.Customer_Nick = '甲'
  // The second save waits for the first rather than giving up, as one of the user would. By its
  // turn the record has an id, so it goes out as `Edit`.
  const saves = [1, 2].map(() => form.save({ unchecked: true }))
  await vi.waitFor(() => expect(server.asked).toHaveLength(1))
  form.record.Customer_Nick = '乙'
  // The answer still has the older name. It must not replace the one typed since, which the second
  // save then sends.
  answer({ F_Id: 'new', Customer_Nick: '甲' })
  expect(await Promise.all(saves)).toEqual([true, true])
  expect(server.asked).toEqual([
    ['Add', { Customer_Nick: '甲' }],
    ['Edit', { F_Id: 'new', Customer_Nick: '乙' }],
  ])
})
