// @vitest-environment happy-dom
import { needed } from '@/api/part'
import { expect, test, vi } from 'vitest'
import { stockBill, type StockBillKind } from '@/document/stockBill'
import { moreLines } from '@/document/stockBillLines'
import type { DocumentRecord } from '@/document/useDocumentPage'
import { matchedRows } from '@/document/useStockMatching'
import { handOver, type HandOff } from '@/selection/handOff'
import { productIn } from '@/pagesA/manufacture/subComponents/productIn'
import { salesOutstore } from '@/pagesA/sales/subComponents/salesOutstore'
import { changeVuex } from '@/store'
import type { Row } from '@/utils/records'
import { outsourcingIssue } from './outsourcingIssue'
import { requisition } from './requisition'

/**
 * One box is 12 pieces, and the piece is the main unit. The expected main quantities in the tests
 * below follow from this.
 */
const MaterialUnitList = [
  { Id: 'piece', Nick: '件', IsMain: true, Conversion: 1 },
  { Id: 'box', Nick: '箱', Conversion: 12 },
]
/**
 * Calls of `vi.mock` are moved above the imports, so what their factories use must be hoisted as
 * well. The object stays the same and its `rows` are replaced by a test.
 */
const picker = vi.hoisted(() => ({ rows: [] as object[] }))
vi.mock('@/selection/pick', () => ({ choose: async () => picker.rows }))
// who may not see a bill returns its goods by their row in the list
vi.mock('@/document/readDocument', () => ({
  // Only the order `o2` can be read. `sold` is declared further down, which works because it is
  // touched when the function is called and not when the mock is set up.
  readSource: async (_kind: object, id: unknown) =>
    id === 'o2' ? { SalesOrder_Department: 'd1', Details: [sold] } : undefined,
}))
vi.mock('@/api/lists', () => ({
  // The result can be awaited like a promise and also read through `value` like a ref.
  baseList: () => Object.assign(Promise.resolve([]), { value: [] }),
  // `pallet` isn't among the units of the material, so its name 托 can only come from here.
  dictionary: async () => [{ value: 'pallet', label: '托' }],
  listFetchers: {},
}))
// A request with ids gets each material with both units and the default warehouse `usual`. One
// without ids gets two materials, with YL-10 before YL-1, so code that takes the first hit for
// YL-1 would book the wrong one.
vi.mock('@/api/client', () => ({
  erp: {
    // by their ids, or all whose code has a part of a text
    post: async (_: string, { Materials }: { Materials?: string[] }) => ({
      list: Materials?.map((value) => ({ value, MaterialUnitList, MaterialDefaultStock: 'usual' })) ?? [
        { value: 'm10', MaterialName: 'YL-10' },
        { value: 'm1', MaterialName: 'YL-1' },
      ],
    }),
  },
  $get: undefined,
}))

// Lets a warehouse that a row gives only by its name, 原材料仓, be found as `usual`.
changeVuex({ name: 'stockList', data: [{ value: 'usual', label: '原材料仓' }] as never })
changeVuex({ name: 'departmentList', data: [{ DepartmentId: 'd1', DepartmentNick: '机加工' }] as never })

/** The new bill that these rows become, and what is sent of it. */
async function made(own: StockBillKind, rows: Row[], key = own.from!.handOff) {
  // The rows must be handed over before the bill is opened and created, since they reach it only
  // through this key. Returns pass a key of their own in place of the kind's default.
  handOver(key, rows as never)
  const bill = stockBill(own)
  bill.opened!({})
  const record = await bill.create!({}, {})
  return { bill, record, sent: bill.body!(record) as DocumentRecord }
}
/**
 * Puts the prefix before each name: `AssignEntry` with `Id` gives `AssignEntryId`.
 */
const field = (prefix: string, values: Row) =>
  Object.fromEntries(Object.entries(values).map(([ending, value]) => [prefix + ending, value]))

/** 3 of 5 boxes are still to be issued. */
const planned: Row = {
  rowId: 'r1',
  AssignId: 'o1',
  AssignProductDepartmentId: 'd1',
  ...field('AssignEntry', { Id: 'e1', MaterialId: 'm1', MaterialUnit: 'box', MaterialMUnit: 'piece' }),
  ...field('AssignEntry', { MaterialUnitNick: '箱', Quantity: 5, MQuantity: 60, ResidueQuantity: 3 }),
  ...field('AssignEntry', { MaterialName: 'YL-1', MaterialNick: '圆钢' }),
  MaterialNick: '叶轮',
}
/**
 * The first row matches two batches and becomes two rows, the second matches none and stays one,
 * and the match for `nobody` adds nothing. 30 pieces and half a box, which is 6 more, together
 * make the 36 pieces still needed.
 */
const [first, second, none] = matchedRows(
  [planned, { ...planned, rowId: 'r2' }],
  [
    { F_Id: 'nobody', Details: [{ Inventory_Quantity: 9 }] },
    {
      F_Id: 'r1',
      Details: [
        { Inventory_BatchNo: 'A', Inventory_Stock: 'w1', Inventory_Unit: 'piece', Inventory_Quantity: 30 },
        { Inventory_BatchNo: 'B', Inventory_Stock: 'w2', Inventory_Unit: 'box', Inventory_Quantity: 0.5 },
      ],
    },
    { F_Id: 'r2', Details: [] },
  ],
) as [Row, Row, Row]

/**
 * Names two materials, the product that is ordered and the raw material for it. 2 of the 5 boxes
 * are still open, which is 24 pieces. The price of 7 belongs to the product and counts only where
 * the raw material can't be found.
 */
const raw: Row = {
  rowId: 'r3',
  OutSourceSupplier: 's1',
  ...field('OutSourceEntry', { Material: 'product', MaterialUnit: 'piece', MaterialMUnit: 'piece' }),
  OutSourceEntryTaxPrice: 7,
  ...field('OutSourceRaw', { Material: 'm1', MaterialUnit: 'box', Quantity: 5, MQuantity: 60, Total: 60 }),
  ...field('OutSourceRaw', { WaitOutPutQuantity: 2, WaitOutPutMQuantity: 24, Stock: 'w1' }),
}

/** 8 of 10 boxes were made and wait for the warehouse; the row names the main unit. */
const produced: Row = {
  rowId: 'c1',
  Closure_Id: 'c1',
  AssignName: 'SC1',
  ...field('AssignProduct', { Id: 'p1', MaterialId: 'm1', MaterialUnit: 'box', MaterialUnitNick: '件' }),
  ...field('AssignProduct', { Quantity: 10, MQuantity: 120, Stock: 'planned' }),
  ...field('AssignMaterialWaitInPut', { Quantity: 8, MQuantity: 96 }),
}

/** 10 boxes as their order has them, and the row by which 4 of them are still to leave. */
const sold: Row = {
  F_Id: 'l1',
  Remark: '防潮',
  ...field('SalesOrderEntry_', { Quantity: 10, MQuantity: 120, MUnit: 'piece', TaxPrice: 7, Stock: 'w1' }),
  SalesOrderEntry_BatchNo: 'P24',
  PlaceDetails: ['p1', 'p2'].map((PlaceId) =>
    field('StockBillEntryPlaceDetail_', { StockBillEntry: 'l1', PlaceId, Quantity: 5 }),
  ),
}
/**
 * Differs from `sold` on purpose: the expected total of 32 is 4 boxes at this row's 8, not at the
 * order's 7. The batch and the remark are expected from the order. Each of its two places held 5
 * of the 10 boxes, so each gives 2 of the 4, or 24 pieces.
 */
const leaving: Row = {
  rowId: 'r4',
  SalesOrderId: 'o2',
  Remark: '急单',
  ...field('SalesOrderEntry', { Id: 'l1', MaterialId: 'm1', MaterialUnit: 'box', Quantity: 10 }),
  ...field('SalesOrderEntry', { WaitOutPutQuantity: 4, WaitOutPutMQuantity: 48, TaxPrice: 8, BatchNo: null }),
}

// `line` holds the expected fields without their `StockBillEntry_` prefix, and `more` those with
// their full names. In the matched cases the open quantity is expected in the unit of the batch:
// 36 for pieces, 3 for boxes.
test.each<[string, StockBillKind, row: Row, line: Row, more?: Row]>([
  [
    'what an order still needs',
    requisition,
    planned,
    { Unit: 'box', Quantity: 3, MQuantity: 36, Stock: 'usual', BatchNo: '无', TrackAssignEntry: 'e1' },
    { MaterialName: 'YL-1', MaterialNick: '圆钢' },
  ],
  [
    'in a unit that its material lacks',
    requisition,
    { ...planned, AssignEntryMaterialUnit: 'pallet' },
    { Unit: 'pallet', UnitNick: '托', Quantity: 3, MQuantity: 36 },
  ],
  [
    'matched with a batch that is counted in pieces',
    requisition,
    first,
    { Unit: 'piece', UnitNick: '件', Quantity: 30, MQuantity: 30, Stock: 'w1', BatchNo: 'A' },
    { AssignProductEntryWaitStockOut: 36 },
  ],
  [
    'and with half a box',
    requisition,
    second,
    { Unit: 'box', Quantity: 0.5, MQuantity: 6, Stock: 'w2', BatchNo: 'B' },
    { AssignProductEntryWaitStockOut: 3 },
  ],
  ['without any stock', requisition, none, { Unit: 'box', Quantity: 0, MQuantity: 0, Stock: 'usual' }],
  [
    'a raw material',
    outsourcingIssue,
    raw,
    { Material: 'm1', Unit: 'box', MUnit: 'piece', Quantity: 2, MQuantity: 24, Stock: 'w1', Total: 0 },
    { rowId: 'r3' },
  ],
  [
    'one that the row names by its code',
    outsourcingIssue,
    { ...raw, OutSourceRawMaterial: undefined, OutSourceRawMaterialName: 'YL-1' },
    { Material: 'm1', Unit: 'box', MUnit: 'piece', Quantity: 2, MQuantity: 24, Total: 0 },
  ],
  [
    'one that nobody finds',
    outsourcingIssue,
    { ...raw, OutSourceRawMaterial: undefined, OutSourceRawMaterialName: 'YL' },
    { Material: 'product', Unit: 'piece', Quantity: 2, MQuantity: 2, Total: 14 },
    { rowId: 'r3' },
  ],
  [
    'products in boxes, for a warehouse that is known by its name',
    productIn,
    { ...produced, Closure_StockFullName: '原材料仓' },
    {
      Unit: 'box',
      UnitNick: '箱',
      MUnit: 'piece',
      Quantity: 8,
      MQuantity: 96,
      Stock: 'usual',
      Closure: 'c1',
    },
    { SourceOrderName: 'SC1', AssignName: 'SC1' },
  ],
  [
    'ordered goods, which leave from where their order says',
    salesOutstore,
    leaving,
    { Unit: 'box', MUnit: 'piece', Quantity: 4, MQuantity: 48, Total: 32, Stock: 'w1', BatchNo: 'P24' },
    {
      F_Id: '',
      Remark: '防潮',
      PlaceDetails: ['p1', 'p2'].map((PlaceId) =>
        expect.objectContaining(
          field('StockBillEntryPlaceDetail_', { StockBillEntry: '', PlaceId, Quantity: 2, MQuantity: 24 }),
        ),
      ),
    },
  ],
  ['products for no warehouse', productIn, produced, { Stock: '', TrackAssignEntry: 'p1' }],
])('from the row to the line that is sent: %s', async (_, own, row, line, more) => {
  const { sent } = await made(own, [row])
  // The array must have exactly one line, but of that line only the named fields are compared.
  expect(sent.Details).toEqual([expect.objectContaining({ ...field('StockBillEntry_', line), ...more })])
})

// `head` and `line` are what is expected beyond the common part, while `more` changes the stored
// row. The amount of -40 is -4 boxes at 10. The department `d2` isn't in the store, so its name
// has to come from the row.
test.each<[string, StockBillKind, HandOff, head: Row, line: Row, more?: Row]>([
  ['materials', requisition, 'outData', { StockBill_TrackAssign: 'o1' }, { Amount: -40 }],
  // what they cost the server knows; the report isn't theirs
  ['products', productIn, 'productOutStock', { StockBill_Sender: 'd1' }, { Amount: 0, Closure: undefined }],
  [
    'products of a department that the user may not see',
    productIn,
    'productOutStock',
    { StockBill_Sender: 'd2', SenderNick: '装配' },
    {},
    { StockBillSender: 'd2', StockBill_SenderNick: '装配' },
  ],
])(
  '%s: a return is sent twice with the same numbers, and is one after it was read again, too',
  async (_, own, key, head, line, more) => {
    // A stored line of 4 boxes, or 48 pieces, that is given back whole.
    const stored = {
      StockBillId: 'b1',
      StockBillDepartment: 'd1',
      StockBill_SenderNick: '机加工',
      ...field('StockBillEntry', {
        Id: 'l1',
        MaterialId: 'm1',
        MaterialUnit: 'box',
        Order: 'o1',
        Quantity: 4,
      }),
      ...field('StockBillEntry', { MQuantity: 48, Price: 10, OrderEntry: 'e1', Closure: 'c1' }),
      PlaceDetails: [field('StockBillEntryPlaceDetail_', { PlaceId: 'p1', Quantity: 4, MQuantity: 48 })],
      ...more,
    }
    const { bill, record, sent } = await made(own, [stored], key)
    // The record keeps the quantity positive for editing. It becomes negative only in what `body`
    // makes of it.
    expect(record.Details).toEqual([expect.objectContaining({ StockBillEntry_Quantity: 4 })])
    // What was sent stands in for what the server gives back. Its quantity is -4, so `loaded` has
    // to turn the sign, or the next `body` would send 4.
    const read = await bill.loaded!(sent, record, needed)
    // The first body, a second one from the same record, and one from the record read again. The
    // second would differ if `body` changed the record it is given.
    for (const body of [sent, bill.body!(record), bill.body!(read)])
      expect(body).toMatchObject({
        StockBill_Returns: true,
        StockBill_Deficit: 1,
        ...head,
        Details: [
          {
            ...field('StockBillEntry_', {
              Quantity: -4,
              MQuantity: -48,
              TrackAssignEntry: 'e1',
              SourceStockBillEntry: 'l1',
              ...line,
            }),
            // the goods come from where they lie
            PlaceDetails: [field('StockBillEntryPlaceDetail_', { PlaceId: 'p1', Quantity: -4 })],
          },
        ],
      })
  },
)

test('more materials join a requisition once; those of one match stay together, and the department follows', async () => {
  const { record } = await made(requisition, [planned])
  // Another entry of the same order, for another department than the one the bill was made with.
  const other = { ...planned, AssignEntryId: 'e2', AssignProductDepartmentId: 'd2' }
  // Two rows of one entry, as a match with several batches gives them, and the row that is already
  // on the bill.
  picker.rows = [{ ...other, AssignEntryInventoryQuantity: 1 }, other, planned]
  const lines = await moreLines(requisition, record)
  // Only the new lines are returned, and `planned` isn't among them. The first has the 1 that its
  // match found, the second the 3 that are still open.
  expect(lines!.map((line) => [line.StockBillEntry_TrackAssignEntry, line.StockBillEntry_Quantity])).toEqual([
    ['e2', 1],
    ['e2', 3],
  ])
  // `moreLines` changes the record itself, so this holds only after it was awaited.
  expect(record.StockBill_Department).toBe('d2')
})
