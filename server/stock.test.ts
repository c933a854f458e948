// @vitest-environment node
import { expect, test } from 'vitest'
import type { Row } from './engine'
import { beginAfresh, erp, token } from './testing'

// Books stock bills through the ERP interface and compares what the stock summary then reports per
// colour, warehouse and place. A row read by `stock` is turned into a bill line by `lineOf`, given
// quantities and places by `lies` or `move`, posted as a bill, and the batch is read again.
// Bookings change the server's state, so `beginAfresh` has to be registered before the tests: it
// resets the server and renews `token` ahead of each one. `token` is a live import and must be
// read inside tests or helpers, not copied when the module loads.
beginAfresh()

const summary = async (keyword: Row) => {
  // `ExpandId` comes before the spread, so a keyword may override it. The large page size keeps
  // the list from being cut at a page's end, which would look like missing stock.
  const path = `PSIInventory/Inventory/GetSummary?keyword=${encodeURIComponent(JSON.stringify({ ExpandId: true, ...keyword }))}`
  return (await erp(`${path}&pagi.pageSize=999`, token)).Data
}
const stock = async (keyword: Row): Promise<Row[]> => (await summary(keyword)).list

/**
 * Absent parts are dropped, so a row without colour or place is keyed by its warehouse alone, as
 * in "不良品仓". The keys of `changed` in the table below must be spelt this way.
 */
const named = (row: Row) =>
  [row.OrderExtendAttr, row.InventoryStockNick, row.InventoryPlaceName].filter(Boolean).join(' ')

/** What lies where of a batch: "黑色 成品仓 B-01" and how much. */
const lying = async (row: Row) =>
  Object.fromEntries(
    (await stock({ MaterialName: row.MaterialName, Inventory_BatchNo: row.InventoryBatchNo })).map((one) => [
      named(one),
      one.InventoryQuantity,
    ]),
  )

/** What a page makes of a row of the stock: a line of a bill, with its attributes. */
async function lineOf(row: Row): Promise<Row> {
  const path = `PSIBase/FamilyEntry/GetFamilyEntryListByFamilyId?FamilyId=${row.MaterialFamily}`
  // The row holds its attribute values under the ids of the family's entries, so
  // `row[entry.rowId]` picks, say, the colour.
  const attributes = (await erp(path, token)).Data.map((entry: Row) => ({
    OrderExtendAttr_PId: entry.rowId,
    OrderExtendAttr_CalcInventory: entry.FamilyEntryPropertyIsInventory,
    OrderExtendAttr_Value: row[entry.rowId],
  }))
  return {
    ...row,
    StockBillEntry_Material: row.MaterialId,
    StockBillEntry_Stock: row.InventoryStockId,
    StockBillEntry_BatchNo: row.InventoryBatchNo,
    StockBillEntry_AllExtendAttr: JSON.stringify(attributes),
  }
}

/**
 * Both quantities get the same number, so this suits lines counted in the main unit. An empty
 * place gives an empty list of places, not an entry with an empty id.
 */
const lies = (place: string, quantity: number) => ({
  StockBillEntry_Quantity: quantity,
  StockBillEntry_MQuantity: quantity,
  PlaceDetails: place
    ? [{ StockBillEntryPlaceDetail_PlaceId: place, StockBillEntryPlaceDetail_MQuantity: quantity }]
    : [],
})

/** The two lines of a move. */
function move(row: Row, quantity: number, warehouse: string, place: string): Row[] {
  // Both lines carry the same row id and the same destination; they differ in mode, sign and the
  // warehouse they book.
  const both = {
    StockBillEntry_TransferRowId: 0.25,
    StockBillEntryPlaceDetail_PlaceId: place,
    TransferInStock: warehouse,
    TransferInPlaceDetails: place
      ? [{ TransferInPlaceDetail_PlaceId: place, TransferInPlaceDetail_MQuantity: quantity }]
      : [],
  }
  // The leaving line names no warehouse, because the one from `lineOf` stays in force when the
  // test merges the two. The arriving line must override it, and its quantity is negative: a move
  // of 40 gives 40 on OUT and -40 on IN.
  return [
    { ...both, ...lies(row.InventoryPlaceId, quantity), StockBillEntry_TransferMode: 'OUT' },
    {
      ...both,
      ...lies(place, -quantity),
      StockBillEntry_TransferMode: 'IN',
      StockBillEntry_Stock: warehouse,
    },
  ]
}

test.each<[what: string, from: Row, quantity: number, to: string | undefined, changed: Row]>([
  ['parts of one colour are missing', { Material: 'CP-2002', OrderExtendAttr: '黑色' }, -30, undefined, {}],
  ['more is found than the books have', { Material: 'BC-0101' }, 12, undefined, {}],
  [
    'to another place',
    { Material: 'CP-2002', OrderExtendAttr: '本色' },
    40,
    '成品仓 B-02',
    { '本色 成品仓 B-02': 40 },
  ],
  ['to a warehouse without places', { Material: 'CP-1010' }, 25, '不良品仓', { 不良品仓: 25 }],
  [
    'out of a warehouse without places',
    { Inventory_Stock: '五金辅料仓' },
    1,
    '原材料仓 B-02',
    { '原材料仓 B-02': 1 },
  ],
])(
  '%s: the stock changes there alone, until the bill is reversed',
  async (_what, from, quantity, to, changed) => {
    const warehouses: Row[] = (await erp('PSIBase/Stock/GetList?pagi.pageSize=99', token)).Data.list
    const warehouse = (nick = '') => warehouses.find((row) => row.StockNick === nick)
    // The table names a warehouse by its nick, while the filter needs its id.
    const keyword = {
      ...from,
      ...(from.Inventory_Stock && { Inventory_Stock: warehouse(from.Inventory_Stock)!.rowId }),
    }
    const row = (await stock(keyword)).find((one) => one.InventoryQuantity > 0)!
    const before = await lying(row)
    const line = await lineOf(row)
    // "成品仓 B-02" splits into nick and place label, and "不良品仓" leaves the place undefined. Without
    // `to` there is no target, and the bill becomes a plain correction with one line.
    const [nick, place] = to?.split(' ') ?? []
    const target = warehouse(nick)
    const lines = target
      ? move(
          row,
          quantity,
          target.rowId,
          target.PlaceList.find((one: Row) => one.label === place)?.value ?? '',
        )
      : [lies(row.InventoryPlaceId, quantity)]
    const { Data: bill } = await erp('PSIInventory/StockBill/Add', token, {
      StockBill_Type: target ? '700100' : '600200',
      StockBill_Status: '11500',
      Details: lines.map((own) => ({ ...line, ...own })),
    })
    // `changed` is spread last and holds absolute amounts, so the batch must end with exactly 40
    // at the new place. A move lowers the source by the quantity, while a correction adds it with
    // its own sign, such as -30.
    expect(await lying(row)).toEqual({
      ...before,
      [named(row)]: row.InventoryQuantity + (target ? -quantity : quantity),
      ...changed,
    })
    await erp('PSIInventory/StockBill/RollbackAudit', token, { F_Id: bill.F_Id })
    // A place the batch first reached through the bill must vanish from the summary again: a row
    // left there with zero would add a key and fail the comparison.
    expect(await lying(row)).toEqual(before)
  },
)

test.each<[keyword: Row, materials: string[]]>([
  [{ Material: 'CP-100' }, ['CP-1001', 'CP-1002', 'CP-1003']],
  [{ Material: '密封圈' }, ['FL-0006']],
  [{ Material: 'P24181' }, ['FL-0006']],
  [{ Material: '不良品' }, ['CP-1011', 'CP-2001', 'CP-2005']],
  [{ Barcode: 'CP-1010+P24109-A+3' }, ['CP-1010']],
])('%o is found', async (keyword, materials) => {
  // A material may have several rows, one per batch or place, hence the set; sorting makes the
  // order of the list irrelevant.
  expect([...new Set((await stock(keyword)).map((row) => row.MaterialName))].sort()).toEqual(materials)
})

test('what is gone shows as nothing until empty rows are left out; colours have a column', async () => {
  const [row] = await stock({ Barcode: 'CP-2002+P24127-A' })
  await erp('PSIInventory/StockBill/Add', token, {
    StockBill_Type: '600200',
    StockBill_Status: '11500',
    Details: [{ ...(await lineOf(row!)), ...lies(row!.InventoryPlaceId, -row!.InventoryQuantity) }],
  })
  const { list, asyncColumns } = await summary({ Barcode: 'CP-2002+P24127-A' })
  // Rows hold the colour under the column's `dataIndex`, so it has to be read from the answer.
  const colour = asyncColumns[0].dataIndex
  expect(list.map((one: Row) => [one[colour], one.InventoryQuantity > 0])).toEqual([
    ['本色', false],
    ['黑色', true],
  ])
  expect(await stock({ Barcode: 'CP-2002+P24127-A', HideZeroQuantityRow: true })).toHaveLength(1)
})

test('what comes without naming a place lies in none, and what leaves so is taken from there first', async () => {
  const [row] = await stock({ Barcode: 'FL-0006+P24181-A' })
  // A batch number of its own keeps other stock of the material out of the sums.
  const line = { ...(await lineOf(row!)), StockBillEntry_BatchNo: 'N-1' }
  const warehouses: Row[] = (await erp('PSIBase/Stock/GetList?pagi.pageSize=99', token)).Data.list
  const places = warehouses.find((one) => one.rowId === row!.InventoryStockId)!.PlaceList as Row[]
  const place = (label: string) => places.find((one) => one.label === label)!.value
  const book = (StockBill_Type: string, ...lines: Row[]) =>
    erp('PSIInventory/StockBill/Add', token, {
      StockBill_Type,
      StockBill_Status: '11500',
      Details: lines.map((own) => ({ ...line, ...own })),
    })
  await book('300200', lies(place('B-01'), 5), lies(place('B-02'), 8))
  // The steps build on one another, starting from 5 in B-01 and 8 in B-02. Taking 10 empties B-01
  // and leaves 3. Of the later 5, 4 come from the goods without a place and 1 from B-02. Taking 6
  // finds 2, so -4 stays without a place until 4 arrive.
  const steps: [type: string, quantity: number, after: Row][] = [
    ['300100', 10, { 'B-01': 0, 'B-02': 3 }],
    ['300200', 4, { '': 4, 'B-01': 0, 'B-02': 3 }],
    ['300100', 5, { '': 0, 'B-01': 0, 'B-02': 2 }],
    // more than there is, until it comes
    ['300100', 6, { '': -4, 'B-01': 0, 'B-02': 0 }],
    ['300200', 4, { '': 0, 'B-01': 0, 'B-02': 0 }],
  ]
  for (const [type, quantity, after] of steps) {
    await book(type, lies('', quantity))
    const left = await stock({ Barcode: 'FL-0006+N-1' })
    const lie = left.map(({ InventoryPlaceName: name, InventoryQuantity }) => [name ?? '', InventoryQuantity])
    expect(Object.fromEntries(lie)).toEqual(after)
  }
})

test('no two bills have the same number', async () => {
  const { Data: number } = await erp('PSIBase/BatchNo/GetNext?BatchNoType=Stocktaking', token)
  const { Data } = await erp('PSIInventory/StockBill/GetList?pagi.pageSize=999', token)
  const today = (Data.list as Row[])
    .map((row) => String(row.StockBill_Name))
    .filter((name) => name.startsWith(number.slice(0, 8)))
  // Without this, an empty list would let the next check pass without comparing anything.
  expect(today).not.toEqual([])
  expect(today).not.toContain(number)
})
