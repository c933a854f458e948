// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { rowOf } from '@/component/data-form/rows'
import { toastState } from '@/host/messages'
import type { Row } from '@/utils/records'
import { editLine } from './editLine'
import { purchaseApply } from './kinds/purchaseApply'
import { purchaseOrder } from './kinds/purchaseOrder'
import { quotation } from './kinds/quotation'
import { salesOrder } from './kinds/salesOrder'
import { purchaseStatement, salesStatement } from './kinds/statement'
import { rowsOf, type LineKind } from './lineKind'
import { byProposal } from './pricing'

/**
 * Unit formulas carry this id in their text, and editAttributes finds the units to recount by
 * searching for it there.
 */
const length = '11111111-aaaa-bbbb-cccc-000000000001'
const attribute = (id: string, value: unknown, more = {}) => ({
  OrderExtendAttr_PId: id,
  OrderExtendAttr_Name: id,
  OrderExtendAttr_Format: 'Decimal',
  OrderExtendAttr_Type: 2,
  OrderExtendAttr_Value: value,
  ...more,
})
// as a document brings them: without captions
const units = [
  { Id: 'piece', Nick: '件', IsMain: true, Conversion: 1 },
  { Id: 'box', Nick: '箱', Conversion: 12 },
  { Id: 'bar', Nick: '根', Formula: `{{COMMON_MQuantity}} = {{COMMON_Quantity}} * {{长度★${length}}}` },
  { Id: 'bad', Nick: '坏', Formula: '{{COMMON_MQuantity}} = {{COMMON_Quantity}} / 0' },
]

/**
 * Opens a line of any kind with fields written without their prefix: a leading underscore stands
 * for it, so _Quantity becomes SalesOrderEntry_Quantity for a sales order, while names such as
 * MaterialSalesPriceHasTax stay as they are.
 */
function open(kind: LineKind, values: Row = {}) {
  const whole = (fields: Row) =>
    Object.fromEntries(
      Object.entries(fields).map(([name, value]) => [name.replace(/^_/, `${kind.prefix}_`), value]),
    )
  // Two pieces at 100, or 113 with 13 % tax, unless a test gives other values; those are spread
  // last and win.
  const given = whole({
    units,
    _Unit: 'piece',
    _MUnit: 'piece',
    _Quantity: 2,
    _MQuantity: 2,
    _TaxRate: 13,
    _Price: 100,
    _TaxPrice: 113,
    _AllExtendAttr: JSON.stringify([attribute(length, 3)]),
    ...values,
  })
  const reached: Row[] = []
  const edited = editLine(given, { kind, reach: (changes) => reached.push(changes) })
  return {
    ...edited,
    reached,
    // The row comes from the kind itself, since its flags decide whether prices, counts or stock
    // are followed. A field that the kind has no row for makes the edit throw instead of passing
    // unnoticed.
    edit(field: string, value: unknown) {
      const name = field.replace(/^_/, `${kind.prefix}_`)
      const row = rowsOf(kind, edited.line, 'page', true).find((row) => row.fieldName === name)!
      edited.edit({ [name]: value }, row)
    },
    // What follows from an edit arrives later, so the line is compared only once the queue has
    // settled.
    async expect(fields: Row) {
      await edited.settled()
      expect(edited.line).toMatchObject(whole(fields))
    },
  }
}
// The toast is shared by all tests here, and the first table also checks that no message appeared.
beforeEach(() => void (toastState.text = ''))

test.each<[name: string, kind: LineKind, before: Row, edits: [string, unknown][], after: Row]>([
  ['a quantity', salesOrder, { _Unit: 'box' }, [['_Quantity', 5]], { _MQuantity: 60, _Total: 565, _Tax: 65 }],
  [
    'a unit',
    salesOrder,
    { _Total: 226 },
    [['_Unit', 'box']],
    { _MQuantity: 24, _Total: 226, _Price: 100, _TaxPrice: 113 },
  ],
  ['a unit whose formula asks for an attribute', salesOrder, {}, [['_Unit', 'bar']], { _MQuantity: 6 }],
  [
    'a unit whose formula fails',
    salesOrder,
    {},
    [
      ['_Unit', 'bad'],
      ['_Quantity', 5],
    ],
    { _MQuantity: 0, _Total: 565 },
  ],
  ['no quantity', salesOrder, { _Unit: 'box' }, [['_Quantity', undefined]], { _MQuantity: 0, _Total: 0 }],
  ['no unit', salesOrder, { _Unit: '' }, [['_Quantity', 5]], { _MQuantity: 2, _Total: 565 }],
  [
    'two edits at once',
    salesOrder,
    {},
    [
      ['_Quantity', 5],
      ['_TaxPrice', 226],
    ],
    { _Quantity: 5, _Price: 200, _Total: 1130 },
  ],
  ['the quote', quotation, {}, [['_DctTaxPrice', 226]], { _DctTaxPrice: 226, _Price: 100 }],
  [
    'a discount of a quote with tax',
    quotation,
    { _DctTaxPrice: 113, _DctRate: 100, MaterialSalesPriceHasTax: true },
    [
      ['_DctTaxPrice', 226],
      ['_DctRate', 90],
    ],
    { _Price: 180, _TaxPrice: 203.4 },
  ],
  [
    'a main quantity that was typed',
    purchaseApply,
    {},
    [['_MQuantity', 7]],
    { _MQuantity: 7, _Quantity: 2, _Price: 100 },
  ],
  [
    'a quantity after that',
    purchaseApply,
    {},
    [
      ['_MQuantity', 7],
      ['_Quantity', 3],
    ],
    { _MQuantity: 3, _Price: 100 },
  ],
  [
    'a charged price, which leaves no fractions of a cent',
    purchaseStatement,
    { _Quantity: 7, _MQuantity: 7 },
    [['_Price', 3.3331]],
    { _Price: 3.3331, _Amount: 23.33, _Total: 26.36, _Tax: 3.03, _InvoiceAmount: 26.36, _OriTotal: 26.36 },
  ],
  [
    'a charged price of 0',
    salesStatement,
    { _DctTaxPrice: 113, _DctRate: 100 },
    [['_Price', 0]],
    { _Price: 0, _TaxPrice: 0, _Total: 0 },
  ],
  [
    'a charged price that was emptied before the quantity',
    salesStatement,
    {},
    [
      ['_TaxPrice', ''],
      ['_Quantity', 5],
    ],
    { _Price: '', _TaxPrice: '', _Total: 0 },
  ],
  [
    'a charged total before the quantity',
    salesStatement,
    {},
    [
      ['_Quantity', ''],
      ['_Total', 565],
      ['_Quantity', 5],
    ],
    { _Price: 100, _Total: 565 },
  ],
  [
    'a tax that the invoice rounds in another way',
    salesStatement,
    { _Amount: 200, _Total: 226, _Tax: 26, _OriAmount: 1400, _OriTotal: 1582, _ExRate: 7 },
    [['_Tax', 25.99]],
    { _Price: 100, _Amount: 200, _Total: 225.99, _Tax: 25.99, _OriTotal: 1581.93, _OriTax: 181.93 },
  ],
  [
    'a total in a currency of thousandths',
    salesStatement,
    { _DecimalDigits: 3 },
    [['_Total', 1.2346]],
    { _Amount: 1.093, _Total: 1.235, _Tax: 0.142 },
  ],
])('an edit: %s', async (name, kind, before, edits, after) => {
  // Nothing is awaited between the edits, so each must build on what the earlier ones in the queue
  // have left.
  const line = open(kind, before)
  for (const [field, value] of edits) line.edit(field, value)
  await line.expect(after)
  // The wording of a row's name counts: only one that contains "fails" expects the message.
  expect(toastState.text).toBe(name.includes('fails') ? '公式计算出错! 结果不是有效的数字' : '')
})

/** All orders of some things. */
const orders = <Thing>(things: Thing[]): Thing[][] =>
  things.length < 2
    ? [things]
    : things.flatMap((first, i) => orders(things.toSpliced(i, 1)).map((others) => [first, ...others]))

// With tax in the quote, 281.6 * 0.9 * 10 = 2534.4; without it the 13 % come on top, which makes
// 2863.872.
test.each([
  ['quote with tax', true, 2534.4],
  ['quote without tax', false, 2863.872],
])('a %s, quantity, discount and tax rate come to one total in any order', async (_, hasTax, total) => {
  const edits: [string, unknown][] = [
    ['_DctTaxPrice', 281.6],
    ['_Quantity', 10],
    ['_DctRate', 90],
    ['_TaxRate', 13],
  ]
  // Each value differs from the one that is typed later, so an edit that got lost would show in
  // the total.
  const before = { _DctTaxPrice: 100, _DctRate: 100, _TaxRate: 6, MaterialSalesPriceHasTax: hasTax }
  for (const kind of [salesOrder, quotation])
    // of a new line, and of a stored one
    for (const pricing of [byProposal({ quote: 100, unit: 'piece' }), {}])
      for (const order of orders(edits)) {
        const line = open(kind, { ...before, ...pricing })
        for (const [field, value] of order) line.edit(field, value)
        // The amount is a division by 1.13 and is compared to two decimals only. No exchange rate
        // is passed, so _OriTotal has to equal _Total.
        await line.expect({
          _DctTaxPrice: 281.6,
          _DctRate: 90,
          _Total: expect.closeTo(total, 8),
          _Amount: expect.closeTo(total / 1.13, 2),
          _OriTotal: expect.closeTo(total, 8),
        })
      }
})

test.each([
  ['a quote with tax', true],
  ['a quote without tax', false],
])(
  'of price, total and discount the one typed last counts, whenever the quantity comes: %s',
  async (_, hasTax) => {
    // The quantity starts empty, so a price, total or discount may be typed before there is
    // anything to multiply. Both quotes mean 100 before tax at 13 %. The tax flag is set for sales
    // and for purchases, so one line serves all three kinds.
    const before = {
      ...byProposal({ quote: 100, unit: 'piece' }),
      MaterialSalesPriceHasTax: hasTax,
      MaterialPurchasePriceHasTax: hasTax,
      _Quantity: '',
      _DctTaxPrice: hasTax ? 113 : 100,
      _DctRate: 100,
    }
    // Five fields make 120 orders for each sales kind; the purchase order goes without the
    // discount and has 24.
    const edits = { _Price: 80, _Total: 600, _DctRate: 90, _TaxRate: 6, _Quantity: 5 }
    const fields = Object.keys(edits) as (keyof typeof edits)[]
    for (const [kind, typed] of [
      [salesOrder, fields],
      [quotation, fields],
      [purchaseOrder, fields.filter((field) => field !== '_DctRate')],
    ] as const)
      for (const order of orders([...typed])) {
        const line = open(kind, before)
        for (const field of order) line.edit(field, edits[field])
        await line.settled()

        // An earlier one of the three is overruled by the later, so the expected total depends on
        // the last alone.
        const last = order.findLast((field) => ['_Price', '_Total', '_DctRate'].includes(field))!
        // A total gives a price only once the quantity is known, so both must come before the tax
        // rate for the price to be the older one.
        const since = last === '_Total' ? [last, '_Quantity' as const] : [last]
        /** The tax rate when the price was given; a later one leaves the price that is quoted. */
        const isOlder = since.every((field) => order.indexOf(field) < order.indexOf('_TaxRate'))
        // The line opens with 13 % and ends with 6 %. A price of 80 typed before that change makes
        // 5 * 80 * 1.13 = 452 where quotes include tax, and stays so; where they don't, it becomes
        // 5 * 80 * 1.06 = 424.
        const [taxed, old] = [1.06, isOlder ? 1.13 : 1.06]
        // Taken from the edited line, as a price or total typed before the discount may have
        // changed the quote.
        const quote = line.line[`${kind.prefix}_DctTaxPrice`] as number
        // All three totals are worked out, and the last typed field picks one. A total of 600
        // typed under 13 % stays 600 if quotes include tax; otherwise it is taxed anew: 600 / 1.13
        // * 1.06, about 562.83.
        const total = {
          _Price: 5 * 80 * (hasTax ? old : taxed),
          _Total: hasTax ? 600 : (600 / old) * taxed,
          _DctRate: 5 * 0.9 * quote * (hasTax ? 1 : taxed),
        }[last as '_Price']
        const values = ['Total', 'TaxPrice', 'Amount'].map((ending) => line.line[`${kind.prefix}_${ending}`])
        // The order stands on both sides only so that a failure shows which one it was.
        expect([order, ...values]).toEqual([
          order,
          expect.closeTo(total, 6),
          expect.closeTo(total / 5, 6),
          expect.closeTo(total / taxed, 2),
        ])
      }
  },
)

// 100 for a piece makes 1200 for a box of 12, and changing back must return to exactly 100. A
// price that was typed is no proposal any more, so 90 stays 90 in boxes.
test.each<[name: string, edits: [string, unknown][], price: number]>([
  ['a unit', [['_Unit', 'box']], 1200],
  [
    'a unit and back',
    [
      ['_Unit', 'box'],
      ['_Unit', 'piece'],
    ],
    100,
  ],
  [
    'a unit after a price',
    [
      ['_Price', 90],
      ['_Unit', 'box'],
    ],
    90,
  ],
])('a proposed price follows %s', async (_, edits, price) => {
  const before = { _DctTaxPrice: 100, _DctRate: 100, ...byProposal({ quote: 100, unit: 'piece' }) }
  const line = open(salesOrder, before)
  for (const [field, value] of edits) line.edit(field, value)
  await line.expect({ _Price: price })
})

test('the price of a bar follows its length, whatever is chosen first', async () => {
  // The length starts empty, so a bar chosen first has nothing to count by; the length typed
  // afterwards must bring both count and price, 6 * 100 = 600.
  const before = { _DctRate: 100, _AllExtendAttr: JSON.stringify([attribute(length, '')]) }
  for (const order of orders(['unit', 'length'])) {
    const line = open(salesOrder, { ...before, ...byProposal({ quote: 100, unit: 'piece' }) })
    for (const step of order)
      if (step === 'unit') line.edit('_Unit', 'bar')
      else line.editAttributes({ [length]: 6 })
    await line.expect({ _Price: 600 })
    // however the line is left
    expect(Object.assign({}, ...line.reached).ExtendAttr).toMatchObject([{ OrderExtendAttr_Value: 6 }])
  }
})

test('captions and storage places follow quantity and attributes', async () => {
  const line = open(salesOrder, { PlaceDetails: [{ StockBillEntryPlaceDetail_Quantity: 2 }] })
  const captions = async () => {
    await line.settled()
    return (line.line.units as { suffix?: string }[]).map((unit) => unit.suffix)
  }
  // Captions tell what the line's quantity would be in main units: 2 * 12 = 24 and 2 * 3 = 6. The
  // main unit needs none, and a failing formula gives undefined.
  expect(await captions()).toEqual(['', '(=24 件)', '(=6 件)', undefined])
  line.edit('_Unit', 'bar')
  line.edit('_Quantity', 4)
  line.editAttributes({ [length]: 5 })
  expect(await captions()).toEqual(['', '(=48 件)', '(=20 件)', undefined])
  // The one storage place takes over the whole new quantity, 4 bars of 5.
  await line.expect({ _MQuantity: 20, PlaceDetails: [{ StockBillEntryPlaceDetail_MQuantity: 20 }] })
})

test('boxes that held more when they were ordered are as many pieces until another quantity is typed', async () => {
  // By the unit, 5 boxes are 60 pieces, but the line says 120. What it says, or what is typed as
  // main quantity, holds through an edit of the attributes; only a new quantity counts by the unit
  // again, 6 * 12 = 72.
  const line = open(purchaseApply, { _Unit: 'box', _Quantity: 5, _MQuantity: 120 })
  const caption = async () => {
    await line.settled()
    return (line.line.units as { suffix?: string }[])[1]!.suffix
  }
  expect(await caption()).toBe('(=120 件)')
  line.edit('_MQuantity', 119)
  line.editAttributes({ [length]: 5 })
  expect(await caption()).toBe('(=119 件)')
  line.edit('_Quantity', 6)
  expect(await caption()).toBe('(=72 件)')
  await line.expect({ _MQuantity: 72 })
})

const lot = { SalesOrderEntry_BatchNo: 'B7', MaterialQuantity: 40, PlaceDetails: [{}] }
// Batch, quantity on hand and places belong to the warehouse they were chosen in: choosing the
// same one again keeps them, another one empties them.
test.each([
  ['the same', 'w1', lot],
  ['another', 'w2', { SalesOrderEntry_BatchNo: '', MaterialQuantity: undefined, PlaceDetails: [] }],
])('the batch of an ordered stock row after %s warehouse was chosen', async (_, id, after) => {
  const { line } = open(salesOrder, { _Stock: 'w1', Stock_Nick: 'w1', ...lot })
  const item = rowsOf(salesOrder, line, 'picker', true).find(({ label }) => label === '仓库')!
  // Answers in place of the picker, as if the user had chosen the warehouse at once.
  const pick = async () => ({ outcome: 'chosen' as const, choice: { StockId: id }, value: id, text: id })
  const row = rowOf(item, { pick, onPages: true, change() {} })
  expect({ ...line, ...(await row.choose!(line)) }).toMatchObject({ SalesOrderEntry_Stock: id, ...after })
})

test('what reaches the line of the document before it is done', async () => {
  for (const [kind, typed] of [
    [salesOrder, 0],
    [quotation, 1],
  ] as const) {
    const line = open(kind)
    line.edit('Remark', '加急')
    // A typed text is taken without the queue, so this can be checked right away. The sales order
    // holds it back until the line is done, while the quotation passes it on.
    expect(line.reached).toHaveLength(typed)
    line.edit('_Department', 'd1')
    line.edit('_Price', 50)
    await line.settled()
    // A chosen department and whatever follows from a price reach the document for both kinds: 2 *
    // 50 * 1.13 = 113.
    expect(Object.assign({}, ...line.reached)).toMatchObject({
      [`${kind.prefix}_Department`]: 'd1',
      [`${kind.prefix}_Total`]: 113,
    })
  }
})

test('a finished line carries its own attributes', () => {
  const colour = JSON.stringify({ value: 'c1', label: '红' })
  // The third attribute belongs to the material, and its '{}' counts as blank. It still keeps its
  // position, which is why the joined text ends in a semicolon.
  const rows = [attribute('a', 'A'), attribute('b', ''), attribute('c', '{}', { OrderExtendAttr_Type: 1 })]
  const line = open(salesOrder, { _AllExtendAttr: JSON.stringify(rows), _Deadline: '' })
  line.editAttributes({ b: 3 })
  const done = line.finished() as Row
  expect([done.OrderExtendAttr, done.SalesOrderEntry_AllExtendAttr]).toEqual([
    'A;3;',
    JSON.stringify(done.ExtendAttr),
  ])
  // An empty deadline becomes the current day when the line is opened, so only the form of the
  // date can be checked.
  expect(done.SalesOrderEntry_Deadline).toMatch(/^\d{4}-/)
  line.editAttributes({ c: colour })
  expect((line.finished() as Row).OrderExtendAttr).toBe(`A;3;${colour}`)

  // Without attributes the line gets an empty list as text. The empty MaterialName must not
  // replace the name that the line has, and a main unit that isn't among the units shows its id
  // for want of a name.
  const before = { _AllExtendAttr: '', _Unit: 'box', _MUnit: 'old', _MaterialName: 'CP-1', MaterialName: '' }
  const plain = open(purchaseApply, before).finished() as Row
  expect(plain).toMatchObject({
    PurchaseApplyEntry_MaterialName: 'CP-1',
    OrderExtendAttr: '',
    PurchaseApplyEntry_AllExtendAttr: '[]',
    PurchaseApplyEntry_UnitNick: '箱',
    PurchaseApplyEntry_MUnitNick: 'old',
  })
})
