// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { Row } from '@/utils/records'
import { batchFinder, inBooks, lotInOnePlace } from './stockOnHand'

/**
 * The factory below is hoisted above the imports, so the mock it uses must be hoisted with it. Its
 * answer is all the stock a test sees, and each test sets its own because an earlier one would
 * otherwise stay in force.
 */
const readList = vi.hoisted(() => vi.fn())
vi.mock('@/api/askErp', async (original) => ({ ...(await original<object>()), readList }))
// Running the work at once and handing back its promise lets `settled` still wait for the search.
vi.mock('@/host', () => ({ toast: vi.fn(), whileCovered: (_: string, work: () => unknown) => work() }))

const lot = (InventoryBatchNo: string, InventoryPlaceId: string, InventoryQuantity: number): Row => ({
  MaterialId: 'm1',
  ...{ InventoryBatchNo, InventoryPlaceId, InventoryQuantity },
})
const line = (StockBillEntry_BatchNo: string, more?: Row): Row => ({
  StockBillEntry_Material: 'm1',
  StockBillEntry_BatchNo,
  PlaceDetails: [],
  ...more,
})
/**
 * The sums tell which rows were counted: 610 is the whole warehouse, 10 only what has no place.
 */
const right = [lot('right', 'P', 600), lot('right', '', 10)]

// With 610 in P, 40 unplaced and books of 40, the unplaced sum is off by 0 and the whole by 610,
// so only unplaced goods of the other batch count: 10. Where both sums are equal, only a positive
// one counts as unplaced, hence 610 for -5.
test.each<[what: string, wrong: Row[], books: number, expected: number]>([
  ['what lies in places', [lot('wrong', 'P', 630)], 630, 610],
  ['what lies in none', [lot('wrong', '', 40)], 40, 10],
  ['all of what lies in both', [lot('wrong', 'P', 610), lot('wrong', '', 5)], 615, 610],
  ['what lies in none beside others', [lot('wrong', 'P', 610), lot('wrong', '', 40)], 40, 10],
  ['what was put into a place since', [lot('wrong', 'P', 650), lot('wrong', '', 0)], 40, 10],
  ['what there is none of', [], 0, 610],
  ['what was taken without having come', [lot('wrong', '', -5)], -5, 610],
])('a count of %s is compared with the same of another batch', async (_, wrong, books, expected) => {
  readList.mockResolvedValue([...wrong, ...right])
  expect(await inBooks(line('right'), line('wrong', { StockBillEntry_Inventory: books }))).toBe(expected)
})

test('rows that lack the id of their material are found by its whole code', async () => {
  const row = { ...lot('right', 'P', 5), MaterialId: undefined }
  // AB-10 contains AB-1, so matching by part would give 10.
  readList.mockResolvedValue([
    { ...row, MaterialName: 'AB-1' },
    { ...row, MaterialName: 'AB-10' },
  ])
  const counted = line('right', { MaterialName: 'AB-1' })
  expect(await inBooks(counted, line('wrong'))).toBe(5)
})

test.each([
  ['goods without a batch, of which the stock says nothing', '', [lot('', 'P', 5), lot('B1', 'Q', 5)], 'P'],
  ['those that it calls "无"', '无', [lot('无', 'P', 5), lot('B1', 'Q', 5)], 'P'],
  ['a batch in two places', 'B1', [lot('B1', 'P', 5), lot('B1', 'Q', 5)], undefined],
])('the place of %s is known', async (_, batch, stock, place) => {
  // as servers look for it: by a part of the number
  readList.mockImplementation(async (_path, { keyword }) =>
    stock.filter((row) => String(row.InventoryBatchNo).includes(keyword.Inventory_BatchNo)),
  )
  // Without a warehouse the search would end before reading any stock.
  const found = await lotInOnePlace(line(batch, { StockBillEntry_Stock: 'w1' }))
  expect(found?.InventoryPlaceId).toBe(place)
})

test.each([
  [
    'may not see the stock: the place stays open',
    { end: 'refused', envelope: { Message: '您没有查看权限' } },
    true,
  ],
  ['has no network: the line waits', { end: 'unreachable' }, false],
])('goods leave another warehouse, and who books them %s', async (_, outcome, isDone) => {
  readList.mockRejectedValue(outcome)
  const leaving: Row = line('right', { StockBillEntry_Stock: 'w2' })
  const finder = batchFinder(leaving)
  // `follow` empties the place at once and delays the search by 500 ms; `settled` starts it
  // without that wait.
  finder.follow((lot) => (leaving.PlaceDetails = lot ? [lot] : []))
  expect(await finder.settled()).toBe(isDone)
  expect(leaving.PlaceDetails).toEqual([])
})
