// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { differenceOf, takeBatch, takeWarehouse, type CountLine } from './countLine'

/**
 * The warehouses differ in whether they hold the batch "无": w2 does, w1 doesn't, and w3, which a
 * case names, isn't in the list at all.
 */
const stock = [
  { value: 'w1', Propertys: [{ BatchNo: 'P1', Quantity: 5 }] },
  {
    value: 'w2',
    Propertys: [
      { BatchNo: 'P1', Quantity: 7 },
      { BatchNo: '无', Quantity: 2.1 },
    ],
  },
]
const inW2 = (line: CountLine) => takeWarehouse(line, { value: 'w2', label: '成品仓' }, '成品仓')
/** Stored when there were more, and corrected since. */
function recounted(line: CountLine) {
  // Both warehouse and batch have to match for these 12 to replace the 7 in stock, which gives 10
  // - 12 = -2.
  line.stored = { StockBillEntry_Stock: 'w2', StockBillEntry_BatchNo: 'P1', StockBillEntry_Inventory: 12 }
  // This leaves the line at batch "无", so the case still has to take P1 itself.
  inW2(line)
  return line
}

// An unlisted warehouse empties the batch, while a missing one keeps the "无" taken before.
it.each<[string, (line: CountLine) => void, batch: string, books: number, difference: number]>([
  ['a warehouse that holds some without a number', inW2, '无', 2.1, 7.9],
  ['one that holds only numbered ones', (line) => takeWarehouse(line, { StockId: 'w1' }), '无', 0, 10],
  ['one that holds none', (line) => takeWarehouse(line, { StockId: 'w3' }), '', 0, 10],
  ['one that was not found', (line) => (inW2(line), takeWarehouse(line)), '无', 0, 10],
  ['another batch', (line) => (inW2(line), takeBatch(line, 'P1')), 'P1', 7, 3],
  ['an unknown batch', (line) => (inW2(line), takeBatch(line, 'P9')), 'P9', 0, 10],
  ['no batch', (line) => (inW2(line), takeBatch(line)), '', 0, 10],
  ['the one with which it was stored', (line) => takeBatch(recounted(line), 'P1'), 'P1', 12, -2],
  ['nothing counted yet', (line) => (inW2(line), (line.num = '')), '无', 2.1, 0],
])('compares what was counted with the books: %s', (_, change, batch, books, difference) => {
  // Made anew for each case, since the changes write into the line; `stock` is shared and only
  // read.
  const line: CountLine = { value: 'm1', StockArr: stock, num: '10' }
  change(line)
  expect([line.StockBillEntry_BatchNo, line.MaterialQuantity1, differenceOf(line)]).toEqual([
    batch,
    books,
    difference,
  ])
})
