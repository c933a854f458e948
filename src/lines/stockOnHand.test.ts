// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { Row } from '@/utils/records'
import { inBooks } from './stockOnHand'

const readList = vi.hoisted(() => vi.fn())
vi.mock('@/api/askErp', () => ({ readList }))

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
const right = [lot('right', 'P', 600), lot('right', '', 10)]

test.each<[what: string, wrong: Row[], books: number, expected: number]>([
  ['what lies in places', [lot('wrong', 'P', 630)], 630, 610],
  ['what lies in none', [lot('wrong', '', 40)], 40, 10],
  ['all of what lies in both', [lot('wrong', 'P', 610), lot('wrong', '', 5)], 615, 610],
  ['what lies in none beside others', [lot('wrong', 'P', 610), lot('wrong', '', 40)], 40, 10],
  ['what was put into a place since', [lot('wrong', 'P', 650), lot('wrong', '', 0)], 40, 10],
  ['what there is none of', [], 0, 610],
])('a count of %s is compared with the same of another batch', async (_, wrong, books, expected) => {
  readList.mockResolvedValue([...wrong, ...right])
  expect(await inBooks(line('right'), line('wrong', { StockBillEntry_Inventory: books }))).toBe(expected)
})

test('rows that lack the id of their material are found by its whole code', async () => {
  const row = { ...lot('right', 'P', 5), MaterialId: undefined }
  readList.mockResolvedValue([
    { ...row, MaterialName: 'AB-1' },
    { ...row, MaterialName: 'AB-10' },
  ])
  const counted = line('right', { MaterialName: 'AB-1' })
  expect(await inBooks(counted, line('wrong'))).toBe(5)
})
