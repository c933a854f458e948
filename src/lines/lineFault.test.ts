// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { requisition } from './kinds/otherBill'
import { purchaseOrder } from './kinds/purchaseOrder'
import { quotation } from './kinds/quotation'
import { salesOrder } from './kinds/salesOrder'
import { salesOutstore } from './kinds/salesOutstore'
import { salesStatement } from './kinds/statement'
import { lineFault, type LineNumbers } from './lineFault'

/** A kind without any rule of its own. */
const plain: LineNumbers = { prefix: 'OveruseEntry' }
const returned = { StockBillEntryQuantity: -5 }

test.each<[string, LineNumbers, object, string | undefined]>([
  ['below 0', plain, { Quantity: -5 }, 'M 数量不能小于0'],
  ['none', plain, { Quantity: 0 }, 'M 的数量为空'],
  ['emptied', plain, { Quantity: '' }, 'M 的数量为空'],
  ['free goods', plain, { Quantity: 5, Price: 0 }, undefined],
  ['paid for by the seller', plain, { Quantity: 5, Price: -2 }, 'M 单价不能小于0'],
  ['money alone', plain, { Amount: -5 }, undefined],
  ['in main units', requisition, { Quantity: 1, MQuantity: -5 }, 'M 主单位数量不能小于0'],
  ['none in stock', requisition, { Quantity: 0 }, undefined],
  ['below none', requisition, { Quantity: -5 }, 'M 数量不能小于0'],
  ['a price for any quantity', quotation, { Quantity: '' }, undefined],
  ['a quotation below 0', quotation, { Quantity: -5 }, 'M 数量不能小于0'],
  ['by the rule of its kind', salesOutstore, { Quantity: -5 }, 'M 请填写有效的数量'],
  ['a sale at less than nothing', salesOrder, { Quantity: 5, Price: -2 }, 'M 单价不能小于0'],
  ['free, which its kind refuses', purchaseOrder, { Quantity: 5, Price: 0 }, 'M 请填写有效的单价'],
  ['charged for what came back', salesStatement, { Quantity: -3, MQuantity: -36, ...returned }, undefined],
  ['charged for more of it', salesStatement, { Quantity: 3, ...returned }, 'M 请填写有效的数量'],
])('a line: %s', (_, kind, values, fault) => {
  const fields = Object.entries(values).map(([name, value]) => [
    name.startsWith('StockBill') ? name : `${kind.prefix}_${name}`,
    value,
  ])
  expect(lineFault({ MaterialDataStr: 'M', ...Object.fromEntries(fields) }, kind)).toBe(fault)
})
