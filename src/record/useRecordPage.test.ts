// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import type { Question } from '@/api/send'
import { useRecordPage, type MasterRecord, type RecordOptions } from './useRecordPage'

const { server, page } = vi.hoisted(() => ({
  server: { asked: [] as unknown[][], answers: [] as unknown[] },
  page: { query: {}, msgs: [] as string[], showMsg: (text: string) => void page.msgs.push(text) },
}))
vi.mock('@/api/send', async (original) => ({
  ...(await original<object>()),
  async send({ path, query, data }: Question) {
    server.asked.push([path.replace('api/PSIBase/Customer/', ''), { ...(query ?? (data as object)) }])
    const answer = await server.answers.shift()
    return typeof answer === 'string'
      ? { end: 'refused', status: 200, envelope: { Message: answer } }
      : { end: 'answered', data: answer }
  },
}))
const goBack = vi.hoisted(() => vi.fn())
vi.mock('@/host', () => ({
  usePage: () => page,
  topPage: () => page,
  setQuery: (_page: unknown, query: object) => (page.query = query),
  goBack,
  ask: async ({ onOk }: { onOk(): unknown }) => void (await onOk()),
}))

beforeEach(() => {
  Object.assign(server, { asked: [], answers: [] })
  page.msgs = []
  goBack.mockClear()
})

const open = (id?: string, options: Partial<RecordOptions> = {}) =>
  useRecordPage<MasterRecord & { Customer_Nick?: string }>({
    ...options,
    entity: 'api/PSIBase/Customer',
    id,
    cards: [[{ label: '客户名称', fieldName: 'Customer_Nick', required: '客户名称不能为空' }]],
    create: () => ({}),
    reading: true,
  })

test('a stored record is read, changed and removed; a refusal leaves it as it was', async () => {
  server.answers = [
    '读取失败',
    { F_Id: 'c1', Customer_Nick: '旧名', Contact: [] },
    '重名',
    {},
    '已被引用',
    {},
  ]
  const form = open('c1')
  await vi.waitFor(() => expect(form.state).toBe('failed'))
  expect(form.failure).toBe('读取失败')
  form.edit()
  await form.save()
  expect(server.asked).toEqual([['GetEntity', { keyValue: 'c1' }]])

  await form.load()
  form.record.Customer_Nick = 'A & B'
  const saved = { F_Id: 'c1', Customer_Nick: 'A & B', Contact: [] }
  await form.save()
  expect(form.editable).toBe(true)
  await Promise.all([form.save(), form.save()])
  expect(form.editable).toBe(false)

  await form.remove()
  expect(goBack).not.toHaveBeenCalled()
  await form.remove()
  expect(goBack).toHaveBeenCalledOnce()
  expect(server.asked.slice(2)).toEqual([
    ['Edit', saved],
    ['Edit', saved],
    ['Remove', { F_Id: 'c1' }],
    ['Remove', { F_Id: 'c1' }],
  ])
  expect(page.msgs).toEqual(['重名', '已被引用'])
})

test('a new record is added once it is complete, and changed from then on', async () => {
  server.answers = [{ F_Id: 'new' }, {}]
  const form = open()
  await vi.waitFor(() => expect(form.editable).toBe(true))
  await form.save()
  expect(form.faults).toEqual({ Customer_Nick: '客户名称不能为空' })
  form.record.Customer_Nick = '新客户'
  expect(form.faults).toEqual({})
  await form.save()
  form.edit()
  await form.save()
  expect(server.asked).toEqual([
    ['Add', { Customer_Nick: '新客户' }],
    ['Edit', { F_Id: 'new', Customer_Nick: '新客户' }],
  ])
})

test('a save that the page itself starts waits for files, and its values are taken once the server has them', async () => {
  server.answers = [{ F_Id: 'new', Total: 5 }, '客户已锁定', {}]
  const form = open(undefined, { completed: 'answer' })
  await vi.waitFor(() => expect(form.editable).toBe(true))
  let arrive = () => {}
  form.hold(new Promise<void>((resolve) => (arrive = resolve)))
  const saving = form.save({ unchecked: true })
  await new Promise((resolve) => setTimeout(resolve))
  expect(server.asked).toEqual([])
  arrive()
  expect(await saving).toBe(true)
  expect([form.editable, form.record, page.query]).toEqual([true, { F_Id: 'new', Total: 5 }, { id: 'new' }])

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
  const saves = [1, 2].map(() => form.save({ unchecked: true }))
  await vi.waitFor(() => expect(server.asked).toHaveLength(1))
  form.record.Customer_Nick = '乙'
  answer({ F_Id: 'new', Customer_Nick: '甲' })
  expect(await Promise.all(saves)).toEqual([true, true])
  expect(server.asked).toEqual([
    ['Add', { Customer_Nick: '甲' }],
    ['Edit', { F_Id: 'new', Customer_Nick: '乙' }],
  ])
})
