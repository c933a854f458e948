// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { salesOutstore } from '@/lines/kinds/salesOutstore'
import { salesStatement } from '@/lines/kinds/statement'
import { gapIn } from './gaps'

test.each([
  ['shipped', salesOutstore, { StockBillEntry_Quantity: 2 }, undefined],
  ['emptied', salesOutstore, { StockBillEntry_Quantity: 0 }, 'M 的数量为空'],
  ['left in the editor below 0', salesOutstore, { StockBillEntry_Quantity: -3 }, 'M 请填写有效的数量'],
  [
    'charged for goods that came back',
    salesStatement,
    { SalesInvoiceEntry_Quantity: -3, StockBillEntryQuantity: -5 },
    undefined,
  ],
])('a line %s', (_, kind, line, gap) => {
  // With no needed fields there is no name to look up, so the head can't give the message and
  // gapIn goes on to Details, which isn't empty here.
  expect(gapIn({ Details: [{ MaterialDataStr: 'M', ...line }] }, {}, kind)).toBe(gap)
})
