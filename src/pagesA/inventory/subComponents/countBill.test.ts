// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import type { Row } from '@/utils/records'
import { countBill, countedTwice } from './countBill'

const place = (id: string) => ({ PlaceDetails: [{ StockBillEntryPlaceDetail_PlaceId: id }] })
const coloured = (OrderExtendAttr_Value: string) => ({
  ExtendAttr: [{ OrderExtendAttr_PId: 'colour', OrderExtendAttr_Value, OrderExtendAttr_CalcInventory: true }],
})
const line = {
  MaterialDataStr: 'CP-1 法兰',
  StockBillEntry_Material: 'm1',
  StockBillEntry_Stock: 'w1',
  StockBillEntry_BatchNo: '无',
  ...coloured('red'),
}

// `other` is laid over a copy of `line`, so a row shows what one difference does. 无 and an empty
// batch count as equal, and a value stored as JSON matches by its label: red equals
// {"value":"1","label":"red"}.
it.each<[string, other: Row, isTold: boolean]>([
  ['the same goods', {}, true],
  ['no batch, either', { StockBillEntry_BatchNo: '' }, true],
  ['another batch', { StockBillEntry_BatchNo: 'P1' }, false],
  ['another warehouse', { StockBillEntry_Stock: 'w2' }, false],
  ['another place', place('P'), false],
  ['another kind', coloured('blue'), false],
  ['the same kind, as it was chosen', coloured('{"value":"1","label":"red"}'), true],
])('a count whose second line has %s', (_, other, isTold) => {
  const told = countedTwice([line, { ...line, ...other }])
  expect(told).toBe(isTold ? 'CP-1 法兰 同一批号有多行，请合并为一行，或删除后重新盘点' : undefined)
})

it('lines that were counted apart stay so, unless another batch was typed in one of them', () => {
  // The first and third lines are duplicates, but each still equals its `stored` copy, so the
  // check lets them pass.
  const lines = [line, { ...line, StockBillEntry_BatchNo: 'P1' }, line].map((stored) => ({
    ...stored,
    stored,
  }))
  const told = () => countBill.check!({ Details: lines }, true)
  expect(told()).toBeUndefined()
  // Emptying P1 makes the second line match the other two, and it now differs from what was
  // stored, so the check reports it.
  lines[1]!.StockBillEntry_BatchNo = ''
  expect(told()).toContain('同一批号有多行')
})
