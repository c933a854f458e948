// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { otherBill, product, requisition } from './kinds/otherBill'
import { purchaseApply } from './kinds/purchaseApply'
import { purchaseReturn } from './kinds/purchaseInstore'
import { purchaseOrder } from './kinds/purchaseOrder'
import { quotation } from './kinds/quotation'
import { salesOrder } from './kinds/salesOrder'
import { salesOutstore, salesReturn } from './kinds/salesOutstore'
import { salesStatement } from './kinds/statement'
import { lineFault, linesFault, type LineNumbers } from './lineFault'

/** A kind without any rule of its own. */
const plain: LineNumbers = { prefix: 'OveruseEntry' }
/**
 * The source is below 0, so the sign rule wants a negative charge: -3 * -1 is above 0 and passes,
 * 3 * -1 is not.
 */
const returned = { StockBillEntryQuantity: -5, Price: 2 }
/**
 * Three ways to reach main units: kg has a fixed factor, a bar needs the weight that its formula
 * names, and a roll has neither, so only a main quantity entered by hand can save it.
 */
const units = [
  { Id: 'kg', Nick: '千克', IsMain: true, Conversion: 1 },
  { Id: 'bar', Nick: '根', Formula: '{{COMMON_MQuantity}} = {{COMMON_Quantity}} * {{米重★weight}}' },
  { Id: 'roll', Nick: '卷' },
]
/**
 * The id repeats the one in the formula of the bar. An empty value leaves the formula without a
 * weight, while 8 lets 10 bars come to 80.
 */
const weighed = (value: unknown) =>
  JSON.stringify([{ OrderExtendAttr_PId: 'weight', OrderExtendAttr_Value: value }])
/**
 * The M in front is the title of the line, which `lineFault` puts before each fault.
 */
const unknown = 'M 该单位无法换算，请选择其他单位'

// Each row gives a name, a kind, the values of a line and the message, where undefined means that
// the line may be saved. The order of the checks decides which message wins: an empty quantity
// first, then the unit, the rules of the kind, the shared limits and last the places. So -5 in
// `salesOutstore` gets the message of its kind, not the shared one. A quantity that is null counts
// as empty only for kinds with `hasUnits`; one that is missing altogether passes, as in "money
// alone".
test.each<[string, LineNumbers, { places?: unknown[]; [ending: string]: unknown }, string | undefined]>([
  ['below 0', plain, { Quantity: -5 }, 'M 数量不能小于0'],
  ['none', plain, { Quantity: 0 }, 'M 的数量为空'],
  ['emptied', plain, { Quantity: '' }, 'M 的数量为空'],
  ['ordered as often as nobody has planned', salesOrder, { Quantity: null }, 'M 的数量为空'],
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
  ['given away, and charged as that', salesStatement, { Quantity: 3, Price: 0, TaxPrice: 0 }, undefined],
  ['charged for an emptied price', salesStatement, { Quantity: 3, Price: '' }, 'M 请填写有效的单价'],
  ['in a single place', salesOutstore, { Quantity: 3, places: [6] }, undefined],
  ['in two places', salesOutstore, { Quantity: 6, places: [4, 2] }, undefined],
  [
    'more than lies in its places',
    requisition,
    { Quantity: 7, places: [4, 2] },
    'M 的仓位数量合计 6，与数量 7 不符',
  ],
  ['a return of a part', salesReturn, { Quantity: 1, places: [4, 6] }, 'M 的仓位数量合计 10，与数量 1 不符'],
  ['a place without a quantity', product, { Quantity: 6, places: [6, ''] }, 'M 有仓位的数量为空'],
  ['more in one place than there is', product, { Quantity: 6, places: [8, -2] }, 'M 有仓位的数量为空'],
  ['a third of a box, typed', product, { Quantity: 1.3333333333, places: [1, 0.33] }, undefined],
  [
    'grams',
    product,
    { Quantity: 0.004, places: [0.004, 0.002] },
    'M 的仓位数量合计 0.006，与数量 0.004 不符',
  ],
  ['without a field for places', otherBill, { Quantity: 3, places: [4, 2] }, undefined],
  [
    'bars whose weight nobody has entered',
    salesOrder,
    { units, Unit: 'bar', Quantity: 10, MQuantity: 0, AllExtendAttr: weighed('') },
    unknown,
  ],
  [
    'rolls, whose price waits for their weight',
    purchaseOrder,
    { units, Unit: 'roll', Quantity: 10, MQuantity: 0, Price: 0 },
    unknown,
  ],
  ['rolls that were weighed', salesOrder, { units, Unit: 'roll', Quantity: 10, MQuantity: 80 }, undefined],
  [
    'an older line, whose main quantity was never filled in',
    purchaseApply,
    { units, Unit: 'bar', Quantity: 10, MQuantity: 0, AllExtendAttr: weighed(8) },
    undefined,
  ],
  ['without a list of units', salesOrder, { units: [], Unit: 'roll', Quantity: 1, MQuantity: 0 }, undefined],
  ['in a unit that stays', requisition, { units, Unit: 'roll', Quantity: 1, MQuantity: 0 }, undefined],
  [
    'rolls that go back as they were booked',
    purchaseReturn,
    { units, Unit: 'roll', Quantity: 10, MQuantity: 0, SourceStockBillEntry: 'l1' },
    undefined,
  ],
])('a line: %s', (_, kind, { places = [], ...values }, fault) => {
  // Rows leave out the prefix, so that one table serves kinds with different ones. Names in lower
  // case, such as `units`, and those that begin with StockBill are read from the line as they are
  // and must stay whole.
  const fields = Object.entries(values).map(([name, value]) => [
    /^(StockBill|[a-z])/.test(name) ? name : `${kind.prefix}_${name}`,
    value,
  ])
  // Rows without places get an empty list, and fewer than two places are not compared with the
  // quantity. With 4 and 2 the sum is 6, which a quantity of 7 contradicts.
  const PlaceDetails = places.map((quantity) => ({ StockBillEntryPlaceDetail_Quantity: quantity }))
  // The title is the same for all rows, hence the M in every expected message.
  const line = { MaterialDataStr: 'M', PlaceDetails, ...Object.fromEntries(fields) }
  expect(lineFault(line, kind)).toBe(fault)
})

// A title alone can't point to a line when two share it, so `linesFault` adds the position,
// counted from 1.
test('of two lines that are called the same the message says which it means', () => {
  const [good, bad] = [5, -5].map((quantity) => ({ MaterialDataStr: 'M', OveruseEntry_Quantity: quantity }))
  // The faulty line has index 1, which is shown as 2.
  expect(linesFault([good!, bad!], plain)).toBe('第2行 M 数量不能小于0')
  // Once the good line is called N, the title M is unique and the position is left out.
  expect(linesFault([{ ...good!, MaterialDataStr: 'N' }, bad!], plain)).toBe('M 数量不能小于0')
})
