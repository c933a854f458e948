// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { prefixed, type Row } from '@/utils/records'
import type { MaterialUnit } from '@/utils/units'
import { editLine } from './editLine'
import { purchaseInstore } from './kinds/purchaseInstore'
import { salesOutstore, salesReturn } from './kinds/salesOutstore'
import { lineFault } from './lineFault'
import { rowsOf, type LineKind } from './lineKind'
import { afterTyping } from './pricing'
import { repriceLines } from './repriceLines'
import { chosenMaterial, stockEdit, substituted } from './stockEdit'
import { stockLine, withSign, type LineSource } from './stockLine'

/**
 * One unit for each way to reach main units: a box by a fixed number, a bar by a formula that
 * needs the attribute in its braces, a roll by nothing at all, so its weight has to be typed or
 * come with the row. Tests below pick units out of this list by index, so the order of the first
 * two matters.
 */
const units = [
  { Id: 'piece', Nick: '件', IsMain: true, Conversion: 1 },
  { Id: 'box', Nick: '箱', Conversion: 12 },
  { Id: 'bar', Nick: '根', Formula: '{{COMMON_MQuantity}} = {{COMMON_Quantity}} * {{长度★length}}' },
  // its goods are weighed
  { Id: 'roll', Nick: '卷' },
]
/**
 * `stockLine` spreads this last, so the units and the main unit given here win over whatever the
 * row says.
 */
const adds = () => ({ units, StockBillEntry_MUnit: 'piece' })
/**
 * `open` makes `stockLine` take what an order still waits for, not all that was ordered, and
 * derive the cost from the agreed price.
 */
const ordered: LineSource = {
  prefix: 'SalesOrderEntry',
  open: ['WaitOutPutQuantity', 'WaitOutPutMQuantity'],
  adds,
}
/**
 * Differs from `ordered` in its prefix and in the fields that say what is open. One row of values
 * can therefore serve both: `boxes` gives 8 boxes to ship but 3 to receive.
 */
const bought: LineSource = {
  prefix: 'PurchaseOrderEntry',
  open: ['WaitInPutQuantity', 'WaitInPutMQuantity'],
  adds,
}
/**
 * Without `open` the whole row is taken, with its signs dropped, and a cost price of its own goes
 * before the agreed one: -5 pieces costing 7 become 5 pieces with a cost of 35.
 */
const shipped: LineSource = { prefix: 'StockBillEntry', adds }

/** A row with these ends of its fields' names. */
const row = ({ prefix }: LineSource, values: Row) =>
  Object.fromEntries(Object.entries(values).map(([ending, value]) => [prefix + ending, value]))

/**
 * A box holds 120 / 10 = 12 pieces, and 100 with 20 % tax is 120. What is to be received has no
 * main quantity, so it follows in proportion: 3 * 120 / 10 = 36.
 */
const boxes = {
  MaterialUnit: 'box',
  Quantity: 10,
  MQuantity: 120,
  WaitOutPutQuantity: 8,
  WaitOutPutMQuantity: 96,
  WaitInPutQuantity: 3,
  TaxRate: 20,
  Price: 100,
  TaxPrice: 120,
  OriPrice: 100,
}

/** 12 rolls of 30 kg each. */
const rolls = { MaterialUnit: 'roll', Quantity: 12, MQuantity: 360, TaxPrice: 360 }

// Each case makes a line of a row, applies the edits in order and names only the fields it cares
// about. The price of a piece comes from what is open, not from the unit's own conversion: 5 boxes
// at 120 that stand for 96 pieces give 600 / 96 = 6.25 each. A main quantity that was typed
// doesn't shift it: with 95 typed for 8 boxes a piece still costs 120 / 12 = 10. Totals come from
// the unrounded price: 3 * 10.12345 = 30.37035, though the price itself is rounded to 10.123.
test.each<[string, LineKind, LineSource, Row, [field: string, value: unknown][], Row]>([
  [
    'what an order waits for',
    salesOutstore,
    ordered,
    boxes,
    [],
    {
      Unit: 'box',
      Quantity: 8,
      MQuantity: 96,
      Total: 960,
      Amount: 800,
      Tax: 160,
      MPrice: 8.3333333333,
      BatchNo: '无',
    },
  ],
  [
    'a part of a box',
    salesOutstore,
    ordered,
    boxes,
    [['Quantity', 0.5]],
    { MQuantity: 6, Total: 60, MTaxPrice: 10 },
  ],
  [
    'single pieces instead, chosen while there was no quantity',
    salesOutstore,
    ordered,
    boxes,
    [
      ['Quantity', undefined],
      ['Unit', 'piece'],
      ['Quantity', 60],
    ],
    { Unit: 'piece', MQuantity: 60, TaxPrice: 10, Total: 600, CostAmount: 500 },
  ],
  [
    'single pieces, after bars whose length nobody can tell',
    salesOutstore,
    ordered,
    boxes,
    [
      ['Unit', 'bar'],
      ['Quantity', 60],
      ['Unit', 'piece'],
    ],
    { MQuantity: 60, TaxPrice: 10, Total: 600 },
  ],
  [
    'weighed pieces, and then another quantity',
    salesOutstore,
    ordered,
    boxes,
    [
      ['MQuantity', 95],
      ['Quantity', 4],
    ],
    { MQuantity: 48, TaxPrice: 120, Total: 480 },
  ],
  [
    'boxes that held more when they were ordered, by the piece',
    salesOutstore,
    ordered,
    { ...boxes, WaitOutPutQuantity: 5 },
    [
      ['Unit', 'piece'],
      ['Quantity', 96],
    ],
    { MQuantity: 96, TaxPrice: 6.25, Total: 600 },
  ],
  [
    'boxes of which one wasn’t full, by the piece',
    salesOutstore,
    ordered,
    boxes,
    [
      ['MQuantity', 95],
      ['Unit', 'piece'],
      ['Quantity', 95],
    ],
    { TaxPrice: 10, Total: 950 },
  ],
  [
    'fewer rolls, by their weight',
    purchaseInstore,
    bought,
    { ...rolls, WaitInPutQuantity: 12, WaitInPutMQuantity: 360 },
    [
      ['Quantity', 6],
      ['Unit', 'piece'],
      ['Quantity', 180],
    ],
    { MQuantity: 180, TaxPrice: 12, Total: 2160 },
  ],
  [
    'the last rolls, which are heavier, by their weight and then one by one',
    purchaseInstore,
    bought,
    { ...rolls, WaitInPutQuantity: 7, WaitInPutMQuantity: 280 },
    [
      ['Unit', 'piece'],
      ['Quantity', 280],
      ['Unit', 'roll'],
      ['Quantity', 7],
      ['MQuantity', 280],
    ],
    { MQuantity: 280, TaxPrice: 360, Total: 2520 },
  ],
  [
    'goods that were ordered by weight, in bars whose length comes last, and is corrected',
    purchaseInstore,
    bought,
    { MaterialUnit: 'piece', Quantity: 400, MQuantity: 400, WaitInPutQuantity: 400, TaxPrice: 24.6 },
    [
      ['Unit', 'bar'],
      ['Quantity', 50],
      ['length', 9],
      ['length', 8.1],
    ],
    { MQuantity: 405, MTaxPrice: 24.6, Total: 9963 },
  ],
  [
    'a price with more decimals than are sent',
    salesOutstore,
    ordered,
    { WaitOutPutQuantity: 3, WaitOutPutMQuantity: 3, Price: 10.12345, OriPrice: 10.12345 },
    [],
    { Price: 10.123, TaxPrice: 10.12345, Amount: 30.37, Total: 30.37035, CostPrice: 10.12345 },
  ],
  [
    'an order in dollars',
    salesOutstore,
    ordered,
    { ...boxes, Currency: 'usd', ExRate: 7, OriPrice: 700 },
    [['Quantity', 2]],
    { Total: 240, OriTaxPrice: 840, OriTotal: 1680, OriAmount: 1400, OriTax: 280, CostAmount: 1400 },
  ],
  [
    'a part of what a supplier owes',
    purchaseInstore,
    bought,
    boxes,
    [],
    { Quantity: 3, MQuantity: 36, MPricel: 8.3333333333, Total: 360 },
  ],
  [
    'boxes of which single pieces have come',
    purchaseInstore,
    bought,
    { ...boxes, WaitInPutQuantity: 9.1667, WaitInPutMQuantity: 110 },
    [],
    { Quantity: 9.1667, MQuantity: 110 },
  ],
  ['of an order without a quantity', purchaseInstore, bought, { WaitInPutQuantity: 5 }, [], { MQuantity: 0 }],
  [
    'goods that come back, whose list knows the amounts by other names',
    salesReturn,
    shipped,
    {
      Id: 'line',
      Material: '法兰',
      MaterialId: 'm1',
      MaterialBatchNo: 'P24',
      MaterialUnit: 'piece',
      Quantity: -5,
      MQuantity: -5,
      TotalAmount: 50,
      InvoiceQuantity: 5,
      CostPrice: 7,
    },
    [],
    {
      Material: 'm1',
      BatchNo: 'P24',
      Quantity: 5,
      TaxPrice: 10,
      Total: 50,
      CostAmount: 35,
      InvoiceQuantity: undefined,
      Id: undefined,
    },
  ],
])('%s', async (_, kind, source, values, edits, expected) => {
  // `stockLine` sets quantities and the price with tax but leaves the amounts to the kind's
  // `follows`, whose result must be laid over the line before editing starts.
  const made = stockLine(row(source, values), source)
  const edited = editLine({ ...made, ...kind.follows!(made) }, { kind: { ...kind, asks: undefined } })
  // The form is built once, from the line before its edits; each edit below looks up its field in
  // these rows.
  const form = rowsOf(kind, edited.line, 'page', true)
  for (const [ending, value] of edits) {
    // The length is an attribute, not a field with the line's prefix, so it takes another way in
    // than the rows of the form.
    if (ending === 'length') {
      edited.editAttributes({ length: value })
      // Skips the wait below, so two lengths follow each other at once and the later one has to
      // win: 50 bars of 8.1 are 405, where 9 would have left 450.
      continue
    }
    const fieldName = `StockBillEntry_${ending}`
    // A field without a row of its own, as the unit may be, is edited through what the first row
    // holds in `canChange`.
    const own = form.find((row) => row.fieldName === fieldName) ?? form[0]!.inputProps!.canChange!
    edited.edit({ [fieldName]: value }, own as (typeof form)[0])
    // The next edit starts from the result of this one: 60 means pieces only once the change of
    // unit is through.
    await edited.settled()
  }
  // Lengths were not waited for in the loop, so the line may still be changing here.
  await edited.settled()
  const line = edited.finished()
  // Picks just the expected endings. A field that the line lacks comes out as `undefined`, which
  // is how a case demands that `Id` or `InvoiceQuantity` stayed behind.
  expect(
    Object.fromEntries(Object.keys(expected).map((ending) => [ending, line[`StockBillEntry_${ending}`]])),
  ).toEqual(expected)
})

// Three ways to lose the main quantity: a unit whose formula lacks its length, another number of
// bars that were weighed together, and a weight that is cleared.
test.each([
  ['pieces, in bars', 'piece', 'Unit', 'bar'],
  ['fewer of the bars that were weighed', 'bar', 'Quantity', 5],
  ['bars without their weight', 'bar', 'MQuantity', ''],
])('what nobody can convert does not go back: %s', async (_, unit, ending, value) => {
  // The link to the source entry is what makes `isReturned` true. 10 units hold 80 main units
  // here, which no conversion in `units` explains.
  const line = {
    units,
    StockBillEntry_SourceStockBillEntry: 'line',
    StockBillEntry_Unit: unit,
    StockBillEntry_MUnit: 'piece',
    StockBillEntry_Quantity: 10,
    StockBillEntry_MQuantity: 80,
  }
  const edited = editLine(line, { kind: { ...salesReturn, asks: undefined } })
  const fieldName = `StockBillEntry_${ending}`
  // A bare field name with `prices` stands in for a row of the form.
  edited.edit({ [fieldName]: value }, { fieldName, prices: true })
  await edited.settled()
  // The message asks for another unit, because this one can't be converted. It is the same for all
  // three edits.
  expect(lineFault(edited.line, salesReturn)).toBe('该单位无法换算，请选择其他单位')
})

// Open boxes are rounded to four decimals: 7.5833 * 12 is 90.9996, which has to count as 91.
// Shared evenly by two places that would be 45.5 each, so one gets 46 and the other 45. A single
// piece can't be split, and the second place drops out.
test.each([
  ['a part of them', 7.5833, 91, [46, 45]],
  ['a single piece', 0.0833, 1, [1]],
])('what is left of boxes in two places is whole pieces: %s', (_, quantity, pieces, places) => {
  const boxesIn = (PlaceId: string) => prefixed('StockBillEntryPlaceDetail', { PlaceId, Quantity: 5 })
  // Replaces only what is open; the whole stays 10 boxes of 120 pieces, from which the 12 per box
  // is taken.
  const rest = { WaitOutPutQuantity: quantity, WaitOutPutMQuantity: pieces }
  // `PlaceDetails` is added outside `row`, as its name bears no prefix.
  const line = stockLine(
    { ...row(ordered, { ...boxes, ...rest }), PlaceDetails: ['a', 'b'].map(boxesIn) },
    ordered,
  )
  // `follows` works out the main quantities of the places anew, so whole pieces have to survive
  // this second step as well.
  const { PlaceDetails } = salesOutstore.follows!(line)
  expect((PlaceDetails as Row[]).map((place) => place.StockBillEntryPlaceDetail_MQuantity)).toEqual(places)
})

// `withSign` takes the absolute value before it applies the sign. Merely multiplying by -1 would
// turn a return positive again when it is sent twice.
test('a return is sent with negative numbers, however often, and shown with positive ones', () => {
  // The place has no main quantity; `follows` adds it, which is why the sent place is expected to
  // have -5 of both.
  const place = { StockBillEntryPlaceDetail_PlaceId: 'a', StockBillEntryPlaceDetail_Quantity: 5 }
  const made = stockLine(
    { ...row(shipped, { Quantity: 5, MQuantity: 5, Price: 2 }), PlaceDetails: [place] },
    shipped,
  )
  // `stockLine` sets this cost to 0, so it gets a value here to show that its sign turns too.
  const line: Row = {
    ...made,
    ...salesReturn.follows!(made),
    StockBillEntry_ActualWarehousCostAmount: 8,
  }
  const sent = withSign(line, -1)
  // The price keeps its sign, since quantity and amount already carry it. The tax must be a plain
  // 0: -1 * 0 is -0, which the matcher tells apart from 0.
  expect(sent).toMatchObject({
    StockBillEntry_Quantity: -5,
    StockBillEntry_Total: -10,
    StockBillEntry_Tax: 0,
    StockBillEntry_Price: 2,
    StockBillEntry_ActualWarehousCostAmount: -8,
    PlaceDetails: [{ StockBillEntryPlaceDetail_Quantity: -5, StockBillEntryPlaceDetail_MQuantity: -5 }],
  })
  expect(withSign(sent, -1)).toEqual(sent)
  // Nothing but signs may have changed on the way there and back.
  expect(withSign(sent, 1)).toEqual(line)
})

// The rate goes from 1 to 8, so the price with tax falls from 120 to 15. 8 boxes then make 120 in
// dollars, and 120 * 8 = 960 is what they were worth before.
test('in another currency a bill is worth the same, at the tax rate of each line', () => {
  const made = stockLine(row(ordered, boxes), ordered)
  const line = { ...made, ...salesOutstore.follows!(made) }
  const bill = { StockBill_ExRate: 1, Details: [line] }
  // Takes the bill as it was and the changed fields of its head apart from each other: the old
  // rate is needed to convert the prices.
  const [priced] = repriceLines(salesOutstore, bill, { StockBill_Currency: 'usd', StockBill_ExRate: 8 })
  expect(priced).toMatchObject({
    StockBillEntry_Currency: 'usd',
    StockBillEntry_TaxRate: 20,
    StockBillEntry_TaxPrice: 15,
    StockBillEntry_Total: 120,
    StockBillEntry_OriTotal: 960,
  })
})

// What a change of unit does depends on where the quantity came from. A typed one stays: 3 pieces
// become 3 boxes, or 36 pieces. A proposed one is converted: 2.4167 boxes become 29 pieces, and
// the price falls from 120 to 10. A stored line, known by its `F_Id`, keeps its number as well, so
// 3 boxes become 3 pieces. A typed amount holds until a price other than 0 is typed: 10 for a
// quantity of 4 gives 2.5, but a price of 3 makes it 12.
test.each<[string, line: Row, edits: [ending: string, value: unknown][], expected: Row]>([
  [
    'boxes, counted in pieces',
    {},
    [
      ['Quantity', 3],
      ['Unit', 'box'],
    ],
    { Quantity: 3, MQuantity: 36 },
  ],
  [
    'typed bars, whose length nobody can tell',
    {},
    [
      ['Quantity', 3],
      ['Unit', 'bar'],
    ],
    { Quantity: 3, MQuantity: 0 },
  ],
  [
    'proposed boxes, counted in pieces',
    { Unit: 'box', Quantity: 2.4167, MQuantity: 29, TaxPrice: 120 },
    [['Unit', 'piece']],
    { Quantity: 29, MQuantity: 29, TaxPrice: 10, Total: 290 },
  ],
  [
    'boxes that held 24 pieces when they were ordered, counted in pieces',
    { Unit: 'box', Quantity: 5, MQuantity: 120, TaxPrice: 240 },
    [['Unit', 'piece']],
    { Quantity: 120, MQuantity: 120, TaxPrice: 10, Total: 1200 },
  ],
  [
    'proposed pieces, counted in bars and then in boxes',
    { Quantity: 30, MQuantity: 30, TaxPrice: 10 },
    [
      ['Unit', 'bar'],
      ['Unit', 'box'],
    ],
    { Quantity: 2.5, MQuantity: 30, TaxPrice: 120 },
  ],
  [
    'stored boxes, which were pieces',
    { F_Id: 'l1', Unit: 'box', Quantity: 3, MQuantity: 36 },
    [['Unit', 'piece']],
    { Quantity: 3, MQuantity: 3 },
  ],
  [
    'a typed price, and then an amount that it gives in no even way',
    { Quantity: 3 },
    [
      ['Price', 2.5],
      ['Amount', 10],
    ],
    { Price: 3.333333, Amount: 10, Total: 10, TaxPrice: 10 / 3 },
  ],
  [
    'rolls whose price was typed, by the weight that nobody knew',
    {},
    [
      ['Unit', 'roll'],
      ['Quantity', 10],
      ['Price', 360],
      ['Unit', 'piece'],
      ['Quantity', 30],
      ['Quantity', 300],
    ],
    { Quantity: 300, Price: 12, Amount: 3600, Total: 3600 },
  ],
  [
    'ordered rolls, by weight and back',
    { Unit: 'roll', Quantity: 12, MQuantity: 360, TaxPrice: 360 },
    [
      ['Unit', 'piece'],
      ['Unit', 'roll'],
    ],
    { Quantity: 12, MQuantity: 360, TaxPrice: 360, Total: 4320 },
  ],
  [
    'a price that was typed for rolls, which are weighed last',
    { Quantity: 300, MQuantity: 300, Price: 12, TaxPrice: 12 },
    [
      ['Unit', 'roll'],
      ['Quantity', 10],
      ['Price', 360],
      ['MQuantity', 300],
      ['Unit', 'piece'],
    ],
    { Price: 12, Total: 120 },
  ],
  [
    'more of what the server has priced',
    { Quantity: 2, Price: 5 },
    [['Quantity', 4]],
    { Price: 5, Total: 20 },
  ],
  [
    'more of what has no price any more',
    { TaxRate: 13, TaxPrice: 11.3, Price: 0, CostPrice: 10 },
    [['Quantity', 5]],
    { Price: 0, Amount: 0, Total: 0, CostAmount: 0 },
  ],
  [
    'an amount before the quantity, of goods that had a price',
    { Price: 3, TaxPrice: 3 },
    [
      ['Amount', 10],
      ['Unit', 'box'],
      ['Price', 0],
      ['Quantity', 4],
    ],
    { Price: 2.5, Amount: 10, Total: 10 },
  ],
  [
    'a price in its place',
    {},
    [
      ['Amount', 10],
      ['Price', 3],
      ['Quantity', 4],
    ],
    { Price: 3, Amount: 12 },
  ],
  [
    'more of what a supplier charges in dollars, with tax',
    {
      Quantity: 2,
      MQuantity: 24,
      Unit: 'box',
      TaxRate: 13,
      TaxPrice: 11.3,
      Price: 10,
      ExRate: 7,
      CostPrice: 70,
    },
    [['Quantity', 5]],
    {
      MQuantity: 60,
      Price: 10,
      Amount: 50,
      Tax: 6.5,
      Total: 56.5,
      OriTotal: 395.5,
      MPrice: 0.8333333333,
      CostAmount: 350,
    },
  ],
  [
    'at another price',
    {
      Quantity: 2,
      MQuantity: 2,
      Unit: 'piece',
      TaxRate: 20,
      TaxPrice: 12,
      Price: 10,
      ExRate: 7,
      CostPrice: 70,
    },
    [['Price', 20]],
    { TaxPrice: 24, Total: 48, OriAmount: 280, CostPrice: 140 },
  ],
  [
    'fewer from two places, which the page doesn’t show',
    {
      Quantity: 6,
      PlaceDetails: [{ StockBillEntryPlaceDetail_Quantity: 4 }, { StockBillEntryPlaceDetail_Quantity: 2 }],
    },
    [['Quantity', 3]],
    { PlaceDetails: [{ StockBillEntryPlaceDetail_Quantity: 2 }, { StockBillEntryPlaceDetail_Quantity: 1 }] },
  ],
  [
    'goods that move: one place on either side holds all of them',
    {
      PlaceDetails: [{ StockBillEntryPlaceDetail_Quantity: 2 }],
      TransferInPlaceDetails: [{ TransferInPlaceDetail_PlaceId: 'a' }],
    },
    [
      ['Unit', 'box'],
      ['Quantity', 4],
    ],
    {
      PlaceDetails: [{ StockBillEntryPlaceDetail_Quantity: 4, StockBillEntryPlaceDetail_MQuantity: 48 }],
      TransferInPlaceDetails: [
        {
          TransferInPlaceDetail_PlaceId: 'a',
          TransferInPlaceDetail_Quantity: 4,
          TransferInPlaceDetail_MQuantity: 48,
        },
      ],
    },
  ],
])('on the page of a line: %s', async (_, values, edits, expected) => {
  // Lists of places and the line's own id are named without the prefix; a prefix there would hide
  // them from the code under test.
  const named = (row: Row) =>
    Object.fromEntries(
      Object.entries(row).map(([name, value]) => [
        /PlaceDetails$|^F_Id$/.test(name) ? name : `StockBillEntry_${name}`,
        value,
      ]),
    )
  // The values come last, so a case may start in another unit than pieces.
  let line: Row = { units, StockBillEntry_Unit: 'piece', StockBillEntry_MUnit: 'piece', ...named(values) }
  for (const [ending, value] of edits) {
    // `afterTyping` has to come before `stockEdit`, which then sees its result in the line. A unit
    // is chosen, not typed, and skips this step.
    if (ending !== 'Unit') line = { ...line, ...afterTyping(line, ending) }
    // `stockEdit` returns changes alone; they are merged so that the next edit builds on them.
    line = { ...line, ...(await stockEdit(line, named({ [ending]: value }))) }
  }
  expect(line).toMatchObject(named(expected))
})

// The line holds 3 boxes of 12. If the new material has boxes too, their number stays and the
// pieces follow, 3 * 8 = 24. If it has none, the line falls back to main units and the 36 pieces
// stay.
test.each([
  [
    'the same unit, which holds fewer',
    { Id: 'box', Conversion: 8 },
    { Unit: 'box', Quantity: 3, MQuantity: 24 },
  ],
  ['units of its own', { Id: 'roll', Conversion: 50 }, { Unit: 'piece', Quantity: 36, MQuantity: 36 }],
])('a substitute with %s is as much, of no batch yet', async (_, unit, expected) => {
  const line = {
    units,
    StockBillEntry_Unit: 'box',
    StockBillEntry_MUnit: 'piece',
    StockBillEntry_Quantity: 3,
    StockBillEntry_MQuantity: 36,
    StockBillEntry_Stock: 'w1',
    StockBillEntry_BatchNo: 'A',
    PlaceDetails: [{ StockBillEntryPlaceDetail_PlaceId: 'p' }],
  }
  // The new material usually lies in `w2`, yet the line is expected to stay in `w1`: a substitute
  // doesn't move it.
  const changes = await substituted(line, {
    value: 'm2',
    MaterialUnitList: [units[0]!, { Nick: '', ...unit }],
    MaterialDefaultStock: 'w2',
  })
  // Batch and places belonged to the old goods, so the batch is reset and the places are emptied.
  const kept = { Material: 'm2', Stock: 'w1', BatchNo: '无', ...expected }
  expect(changes).toMatchObject({
    ...Object.fromEntries(Object.entries(kept).map(([ending, value]) => [`StockBillEntry_${ending}`, value])),
    PlaceDetails: [],
  })
})

// `leaves` decides where the goods lie: if true, warehouse, place and batch come from the tapped
// stock row; if false, the material's default warehouse counts, without a batch. Replacing `m1`
// drops the price, while choosing `m2` again keeps 5. A line that had no material yet keeps the
// warehouse, batch and amounts typed before.
test.each<[string, line: Row, leaves: boolean, expected: Row]>([
  [
    'received for an order, instead of another one',
    { Material: 'm1', Quantity: 3, Price: 5, TaxPrice: 5, Amount: 15, TrackPurchaseOrderEntry: 'l1' },
    false,
    { Stock: 'w0', BatchNo: '', Quantity: 3, Amount: 0, TaxPrice: 0, TrackPurchaseOrderEntry: '', Place: '' },
  ],
  [
    'issued for an order, instead of another one',
    { Material: 'm1', Quantity: 3, Price: 5, OutSourceRaw: 'l1' },
    true,
    { Stock: 'w1', BatchNo: 'B_7', Quantity: 3, Price: 0, OutSourceRaw: 'l1', Place: 'p1' },
  ],
  [
    'the same in another place',
    { Material: 'm2', Quantity: 3, Price: 5 },
    true,
    { Stock: 'w1', BatchNo: 'B_7', Price: 5, Place: 'p1' },
  ],
  [
    'chosen after all else was typed',
    { Quantity: 3, Price: 5, Amount: 15 },
    false,
    { Stock: 'w9', BatchNo: 'A', Quantity: 3, Amount: 15, Place: '' },
  ],
])('a material %s', async (_, values, leaves, expected) => {
  const named = (row: Row) => prefixed('StockBillEntry', row)
  // The name stands in the line twice, with and without the prefix, and both have to be replaced.
  const line = { ...named({ Stock: 'w9', BatchNo: 'A', MaterialNick: '旧', ...values }), MaterialNick: '旧' }
  // The batch `B_7` has an underscore itself, so the value can't simply be cut at each one.
  const material = { value: 'm2_w1_p1_B_7_黑', MaterialNick: '新', MaterialDefaultStock: 'w0' }
  const changed: Row = { ...line, ...(await chosenMaterial(line, material, leaves)) }
  // The changes need not name any places, as when the line had no material before.
  const [place] = (changed.PlaceDetails ?? []) as Row[]
  // The first place is flattened into a field of its own, so that the table can expect `''` where
  // there is none.
  expect({ ...changed, StockBillEntry_Place: place?.StockBillEntryPlaceDetail_PlaceId ?? '' }).toMatchObject(
    named({ Material: 'm2', ...expected }),
  )
  expect(changed.StockBillEntry_MaterialNick).toBe(changed.MaterialNick)
})

// The units of the old material must not linger in the line: a box at 80 is 10 a piece with the
// new 8, but would be 6.67 with the old 12.
test('another material has boxes of its own', async () => {
  const named = (row: Row) => prefixed('StockBillEntry', row)
  // Copies the box instead of changing it, as `units` is shared by the other tests.
  const smaller = [units[0]!, { ...units[1]!, Conversion: 8 }]
  let line: Row = {
    units,
    ...named({ Material: 'm1', Unit: 'box', MUnit: 'piece', Quantity: 1, TaxPrice: 9 }),
  }
  // Reassigns `line`, so each call below has to be awaited and taken before the next one reads it.
  const take = (changes: Row) => (line = { ...line, ...changes })
  take(await stockEdit(line, named({ Quantity: 2 })))
  take(await chosenMaterial(line, { value: 'm2', MaterialUnitList: smaller as MaterialUnit[] }, false))
  // The order matters: the price is given for a box, and only the change to pieces afterwards
  // divides it.
  for (const edit of [{ Unit: 'box' }, { Price: 80 }, { Unit: 'piece' }])
    take(await stockEdit(line, named(edit)))
  // The quantity stays 2 through both changes of unit, now as 2 pieces.
  expect(line).toMatchObject(named({ Quantity: 2, MQuantity: 2, Price: 10 }))
})
