/*
 * Checks the bills that stock rows become, from one sample row with a price, a place and one
 * attribute. Each case overrides a few fields of that row, builds a line or an entry, puts it into
 * a bill and compares the result. Counting is checked for its signed difference and amount, moving
 * for the pair of lines that one entry yields.
 */
import { expect, it } from 'vitest'
import type { Row } from '@/utils/records'
import { countBill, countLine, moveEntry, transferBill, type StockRow } from './stocktaking'

/**
 * `colour` is the column of the attribute below: its key has to equal the `rowId` there, or no
 * value would be found.
 */
const row: StockRow = {
  rowId: 'r1',
  MaterialId: 'm1',
  MaterialExpiration: null,
  InventoryStockId: 'w1',
  InventoryPlaceId: 'P',
  InventoryBatchNo: 'B1',
  InventoryQuantity: 10,
  InventoryPrice: 2.5,
  colour: '黑色',
}
const attributes = [
  {
    rowId: 'colour',
    FamilyId: 'f1',
    FamilyEntryId: 'colour',
    FamilyEntryNick: '颜色',
    FamilyEntryDataType: 'DropDown',
    FamilyEntryPropertyType: 2,
    FamilyEntryPropertyIsInventory: true,
    FamilyEntrySort: 1,
  },
] as const
const head = { number: 'PD1', time: '2027-01-01 08:00:00', user: { UserId: 'u1' } }

/** The places of a line with what it moves there. */
const places = (line: Row) =>
  (line.PlaceDetails as Row[]).map((place) => [
    place.StockBillEntryPlaceDetail_PlaceId,
    place.StockBillEntryPlaceDetail_Quantity,
    place.StockBillEntryPlaceDetail_MQuantity,
  ])

// Differences are counted minus booked: 12 - 10 = 2, and 2 * 2.5 = 5. The decimal case needs exact
// arithmetic, since plain 10 - 10.3 gives -0.3000000000000007. A missing price has to give null as
// the amount, not 0.
it.each<[string, counted: number, own: Partial<StockRow>, difference: number, amount: number | null]>([
  ['more than the books have', 12, {}, 2, 5],
  ['less, in decimals', 10, { InventoryQuantity: 10.3 }, -0.3, -0.75],
  ['nothing', 0, {}, -10, -25],
  ['what has no price', 8, { InventoryPrice: null }, -2, null],
  ['where there are no places', 8, { InventoryPlaceId: null }, -2, -5],
])('books what was counted: %s', (_, counted, own, difference, amount) => {
  const bill = countBill(head, [countLine({ ...row, ...own }, attributes, counted)])
  const line: Row = bill.Details[0]!
  expect(bill).toMatchObject({ StockBill_Type: '600200', StockBill_Direction: 1, StockBill_Status: '11500' })
  // The row is spread into the expectation, so its own fields must reach the line unchanged beside
  // the new ones.
  expect(line).toMatchObject({
    ...{ ...row, ...own },
    StockBillEntry_Stock: 'w1',
    StockBillEntry_BatchNo: 'B1',
    StockBillEntry_NowQuantity: counted,
    StockBillEntry_Quantity: difference,
    StockBillEntry_MQuantity: difference,
    StockBillEntry_Amount: amount,
  })
  // A row without a place must give an empty list, not an entry with an empty place.
  expect(places(line)).toEqual(own.InventoryPlaceId === null ? [] : [['P', difference, difference]])
  // The attributes travel as JSON text. For a count the category is the family of the attribute.
  expect(JSON.parse(line.StockBillEntry_AllExtendAttr as string)).toMatchObject([
    { OrderExtendAttr_PId: 'colour', OrderExtendAttr_Value: '黑色', OrderExtendAttr_Category: 'f1' },
  ])
})

const Q = { value: 'Q', label: 'Q-01 货架' }
/**
 * January has 31 days, so 30 days after the 10th is 9 February. An `Exp` on the row wins over this
 * and keeps its own format.
 */
const made = { MFG: '2024/1/10 00:00:00', MaterialExpiration: 30 }
it.each<[string, own: Partial<StockRow>, place: typeof Q | undefined, expires: string]>([
  ['from place to place', {}, Q, ''],
  ['from no place', { InventoryPlaceId: '' }, Q, ''],
  ['to a warehouse without places', {}, undefined, ''],
  ['what keeps for 30 days', made, Q, '2024-02-09'],
  ['what says itself when it expires', { ...made, Exp: '2024/3/1 00:00:00' }, Q, '2024/3/1 00:00:00'],
])('books a move by two lines: %s', (_, own, place, expires) => {
  const warehouse = { value: 'w2', label: '原料仓', StockId: 'w2', StockNick: '原料仓' }
  const entry = moveEntry({ ...row, ...own }, attributes, { quantity: 5, warehouse, place })
  // The same entry goes in twice, to show that what is numbered or drawn at random differs between
  // entries and not between the lines of one.
  const { Details, ...bill } = transferBill(head, [entry, entry])
  const [out, arriving, ...second] = Details as [Row, Row, Row, Row]
  expect(bill).toMatchObject({ StockBill_Type: '700100', StockBill_Direction: -1, StockBill_Status: '11500' })

  // What both lines must have in common. The id is random, so it is read from the first line and
  // then required of the second as well.
  const shared = {
    StockBillEntry_TransferRowId: out.StockBillEntry_TransferRowId,
    TransferInStock: 'w2',
    TransferInPlaceDetails: place
      ? [
          {
            TransferInPlaceDetail_PlaceId: 'Q',
            TransferInPlaceDetail_Quantity: 5,
            TransferInPlaceDetail_MQuantity: 5,
          },
        ]
      : [],
    StockBillEntry_Expiration: expires,
    StockBillEntry_Price: 0,
    // a null would be kept as one
    MaterialExpiration: own.MaterialExpiration ?? '',
    Sort: 0,
    index: 1,
  }
  expect([out, arriving]).toMatchObject([
    { ...shared, StockBillEntry_TransferMode: 'OUT', StockBillEntry_Stock: 'w1', StockBillEntry_Quantity: 5 },
    { ...shared, StockBillEntry_TransferMode: 'IN', StockBillEntry_Stock: 'w2', StockBillEntry_Quantity: -5 },
  ])
  // Each line lists its own place: the source with 5, the target with -5. A side without a place
  // has an empty list.
  expect([places(out), places(arriving)]).toEqual([
    own.InventoryPlaceId === '' ? [] : [['P', 5, 5]],
    place ? [['Q', -5, -5]] : [],
  ])
  // Both lines of the second entry carry its position, Sort from 0 and index from 1.
  expect(second.map(({ Sort, index }) => [Sort, index])).toEqual([
    [1, 2],
    [1, 2],
  ])
  // Equal ids would tie the lines of two separate moves together.
  expect(second[0]!.StockBillEntry_TransferRowId).not.toBe(out.StockBillEntry_TransferRowId)
})
