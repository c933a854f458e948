// @vitest-environment happy-dom
import { shallowReactive } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import type { HostPage, Path, Query } from '@/host'
import { storage } from '@/platform'
import { changeVuex, store } from '@/store'
import { answer, pick, usePickerInput } from './pick'

// a stack of pages that opens and closes them at once
const stack = vi.hoisted(() => [] as { path: string; query: object; active: boolean; closed: boolean }[])
/**
 * Marks the page below as inactive before the new one goes on top. The entries are
 * shallowReactive, so code that watches `active` or `closed` notices when a test flips them.
 */
const push = (path: Path, query: Query = {}) => {
  if (stack.length) stack.at(-1)!.active = false
  stack.push(shallowReactive({ path, query, active: true, closed: false }))
}
const back = () => {
  Object.assign(stack.pop()!, { active: false, closed: true })
  if (stack.length) stack.at(-1)!.active = true
}
// `shownAgain` stays the real one, so the waiting inside `pick` is exercised; the other functions
// work on the stack above.
vi.mock('@/host', async () => ({
  shownAgain: (await import('@/host/page')).shownAgain,
  topPage: () => stack.at(-1),
  usePage: () => stack.at(-1),
  openPage: async (path: Path, query?: Query) => {
    push(path, query)
    return true
  },
  // The page closes in a later task, not during `answer`, so a second `answer` in the same tick
  // still finds the picker on top.
  goBack: async () => setTimeout(back),
}))
const top = () => stack.at(-1) as unknown as HostPage
const settled = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  while (stack.length) back()
  storage.clear()
  push('/pagesA/sales/manage/detail')
})

const radio = { radioList: [{ value: null, label: '全部' }] }
// The expected objects are partial. `answer()` writes '', which is falsy and so counts as left; a
// station without `F_Id` gives "none"; '' and null are still values, since only undefined counts
// as missing; and `processes` has no `emptyIsLeft`, so [] is a choice.
it.each([
  ['system back', () => pick('warehouse'), back, { outcome: 'left', opened: true }],
  ['"无"', () => pick('employee'), () => answer(), { outcome: 'left' }],
  ['"请选择"', () => pick('station'), () => answer({ Station_Nick: '请选择机台' }), { outcome: 'none' }],
  [
    'a record',
    () => pick('warehouse'),
    () => answer({ StockId: 'w1', StockNick: '成品仓' }),
    { outcome: 'chosen', kind: 'warehouse', value: 'w1', text: '成品仓', choice: { StockId: 'w1' } },
  ],
  [
    'all categories, which have an empty id',
    () => pick('materialCategory'),
    () => answer({ Id: '', name: '全部分类' }),
    { outcome: 'chosen', value: '' },
  ],
  [
    'an option without a value',
    () => pick('radio', radio),
    () => answer(usePickerInput('radio').radioList![0]),
    { outcome: 'chosen', value: null, text: '全部' },
  ],
  ['several, none ticked', () => pick('processes'), () => answer([]), { outcome: 'chosen', choice: [] }],
])('tells apart how a picker was left: %s', async (_, open, leave, outcome) => {
  const picked = open()
  await settled()
  leave()
  expect(await picked).toMatchObject(outcome)
})

it('brings each answer to the page that asked, also through the same picker twice', async () => {
  // Lies under the key that customer answers use, so `pick` has to empty it before the picker
  // opens.
  storage.set('fromDingdanCustomerObj', { F_Id: 'left by another page' })
  const outer = pick('customer')
  await settled()
  push('/pagesA/sales/customer/detail')
  const inner = pick('customer')
  await settled()
  answer({ F_Id: 'inner' })
  // Ignored, because the page is already in `answering`; otherwise it would overwrite 'inner'
  // before `pick` reads it.
  answer({ F_Id: 'second tap' })
  expect(await inner).toMatchObject({ value: 'inner' })
  expect(top().path).toBe('/pagesA/sales/customer/detail')
  // Closes the detail page, which brings the outer picker back to the top. The inner trip is gone
  // by then, so the next answer finds the outer one.
  back()

  answer({ F_Id: 'outer', Customer_Nick: 'A&B' })
  expect(storage.get('fromDingdanCustomerObj')).toEqual({ F_Id: 'outer', Customer_Nick: 'A&B' })
  expect(await outer).toMatchObject({ value: 'outer', text: 'A&B' })
  expect(storage.keys()).toEqual([])
})

it('says which of two kinds answered after the picker was replaced by its twin', async () => {
  const picked = pick(['customer', 'supplier'])
  await settled()
  expect(top().query).toEqual({ type: 'both' })
  // Takes the customer picker out without reactivating the caller, so `pick` goes on waiting. The
  // answer is then matched by the supplier page's path.
  stack.splice(1, 1)
  push('/pagesA/select/selectSupplier/selectSupplier', { type: 'both' })
  answer({ rowId: 's1', Nick: '供应商' })
  expect(await picked).toMatchObject({ kind: 'supplier', value: 's1' })
})

it('gives a picker what it takes and nothing of the one before', async () => {
  // Stale input in the same store field; `backName` and `showList` must both come from the new
  // call.
  changeVuex({ name: 'selectGeneric', data: { backName: 'old', showList: [1] } })
  const picked = pick('workshop', { showList: [{ value: '1', label: '一车间' }] })
  await settled()
  const input = usePickerInput('generic')
  expect(input).toEqual({
    backName: 'inputWorkshop',
    showLabel: 'label',
    showList: [{ value: '1', label: '一车间' }],
  })
  answer(input.showList![0])
  expect(await picked).toMatchObject({ kind: 'workshop', value: '1', text: '一车间' })
  expect(store.selectGeneric).toEqual({})
})

it('drops an answer that comes when its page or the caller is gone', async () => {
  const picked = pick('warehouse')
  await settled()
  const picker = top()
  back()
  expect(await picked).toMatchObject({ outcome: 'left' })
  // The picker is no longer the top page, so `handIn` refuses: nothing is written and no further
  // page closes.
  answer({ StockId: 'late' }, picker)
  expect(stack).toHaveLength(1)
  expect(storage.get('cangkuObj')).toBe('')

  const orphan = pick('warehouse')
  await settled()
  // The caller closes while the picker is still on top; the promise has to settle even so.
  stack[0]!.closed = true
  expect(await orphan).toMatchObject({ outcome: 'left' })
})
