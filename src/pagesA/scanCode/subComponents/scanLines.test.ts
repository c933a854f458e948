// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { changeVuex } from '@/store'
import type { Row } from '@/utils/records'
import { materialOut, salesOut } from './issuedLines'
import { productIn, purchaseIn, scanned, type ScanRules } from './scanLines'

/**
 * The piece is the main unit, so a box is worth 12 and a sheet 49.06. `Quantity` is left out on
 * purpose: a label without one takes what is ordered. With `Unit_Id: 'box'` added, an order for 25
 * that names no unit gives 25 boxes, or 300 pieces.
 */
const goods: Row = {
  Material_Id: 'ring',
  Material: 'FL-0006',
  Material_MeasureId: 'piece',
  MaterialUnitList: [
    { Id: 'piece', Nick: '个', Conversion: 1 },
    { Id: 'box', Nick: '箱', Conversion: 12 },
    { Id: 'sheet', Nick: '张', Conversion: 49.06 },
  ],
  BatchNo: 'R1',
}
const pieces = { ...goods, Unit_Id: 'piece', Quantity: 10 }
/**
 * Worth 12 pieces. Merged into a line of `pieces` its unit differs, so `grown` adds up main
 * quantities: 10 + 12 = 22 pieces, even where the order waits for 15, since growing a line doesn't
 * ask for the rest.
 */
const box = { ...goods, Unit_Id: 'box', Quantity: 1 }

/** 20 boxes are ordered, at 8.8 dollars each. */
const ordered = {
  PurchaseOrder_Supplier: 'Wang',
  PurchaseOrderEntry_Id: 'line',
  PurchaseOrderEntry_Quantity: 20,
  PurchaseOrderEntry_Unit: 'box',
  PurchaseOrderEntry_Price: 8,
  PurchaseOrderEntry_TaxPrice: 8.8,
  PurchaseOrderEntry_OriPrice: 56,
  PurchaseOrderEntry_ExRate: 7,
}
/**
 * `productIn` merges only labels whose `AssignProduct_SalesOrderEntry` is filled. Another
 * `AssignProduct_Id` still starts a line of its own, and the department ends up in the head as
 * `StockBill_Sender`.
 */
const made = { Assign_Department: 'shop 1', AssignProduct_Id: 'order', AssignProduct_SalesOrderEntry: 'sold' }

/** What an order waits for. */
const sold = (id: string, quantity: number, unit: string, more: Row = {}): Row => ({
  SalesOrder_Id: 'order',
  SalesOrderEntry_Id: id,
  SalesOrderEntry_Material: 'ring',
  SalesOrderEntry_Quantity: quantity,
  SalesOrderEntry_Unit: unit,
  ...more,
})
/**
 * Spread over a sold line, the notice takes precedence: `soldRest` gives 9 - 4 = 5 pieces,
 * whatever the sales order has. Its batch only demands that a label names some batch, so R1 is
 * taken and an empty one refused. R9 itself is then refused as scanned, because the line made for
 * R1 has kept the notice's batch.
 */
const noticed = {
  StockNoticeEntry_Id: 'announced',
  StockNoticeEntry_Quantity: 9,
  StockNoticeEntry_StockBillQuantity: 4,
  StockNoticeEntry_Unit: 'piece',
  StockNoticeEntry_BatchNo: 'R9',
}
/**
 * Names no unit unless `more` does, so the quantity counts in the unit of the label, or else in
 * the main one. What is still needed is granted plus overuse less issued: 100 + 10 - 85 = 25. The
 * id tells the rows apart when a line takes one.
 */
const needed = (id: string, quantity: number, more: Row = {}): Row => ({
  Assign_Id: 'order',
  AssignProduct_Id: 'product',
  AssignEntry_Id: id,
  AssignEntry_Quantity: quantity,
  Material_Id: 'ring',
  ...more,
})

/**
 * One bill, scanned from empty: the rules and waiting lines it starts with, the labels, and what
 * must have come of them.
 */
interface Case {
  of: ScanRules
  merges?: true
  /**
   * Left out for goods that come in. Rules that look for a waiting line refuse with `nothingWaits`
   * when there is none.
   */
  sources?: Row[]
  /**
   * The order matters, as a label meets the bill that the earlier ones have left.
   */
  labels: Row[]
  /** What the user changes of the line that the first label has made. */
  corrected?: Row
  /** Quantity, unit and main quantity of each line, or why there is none. */
  gives: string[]
  /** Fields of the last line. */
  line?: Row
  /**
   * Compared in part: fields of the head that aren't named here may have any value.
   */
  head?: Row
}
/**
 * The rests are chosen for their rounding. Of 1 box with 0.8333 sent, 0.1667 is left, or 2.0004
 * pieces; that is within 0.00005 * 12 = 0.0006 of 2, so the line gets 2 pieces. A rest of 0.004
 * pieces would round to 0 at two decimals, which is too far off, so it stays as the order has it.
 * Where the unit's formula needs an attribute that the label lacks, the comparison fails and the
 * label's 10 pieces stand, though the order waits for 2.
 */
const cases: Record<string, Case> = {
  'ordered by the box, and delivered by the piece': {
    of: purchaseIn,
    labels: [{ ...pieces, ...ordered }],
    gives: ['10 个 = 10'],
    line: {
      StockBillEntry_TaxPrice: 8.8 / 12,
      StockBillEntry_Total: 88 / 12,
      StockBillEntry_OriTotal: 616 / 12,
    },
  },
  'a label without a quantity stands for what is ordered': {
    of: purchaseIn,
    labels: [{ ...pieces, ...ordered, Quantity: '' }],
    gives: ['20 箱 = 240'],
    line: { StockBillEntry_Amount: 160, StockBillEntry_Tax: 16, StockBillEntry_CostAmount: 1120 },
  },
  'an order that knows no price with tax': {
    of: purchaseIn,
    labels: [
      {
        ...box,
        ...ordered,
        PurchaseOrderEntry_TaxPrice: undefined,
        PurchaseOrderEntry_TaxRate: 13,
      },
    ],
    gives: ['1 箱 = 12'],
    line: { StockBillEntry_Amount: 8, StockBillEntry_Total: 9.04, StockBillEntry_OriTax: 7.28 },
  },
  'no box comes twice, and nothing of another supplier': {
    of: purchaseIn,
    labels: [
      { ...box, ...ordered, BoxNum: 7 },
      { ...box, ...ordered, BoxNum: 7 },
      { ...box, ...ordered, PurchaseOrder_Supplier: 'Li', PurchaseOrder_Department: 'x' },
      { ...box, ...ordered, BoxNum: 8 },
    ],
    gives: ['1 箱 = 12', '1 箱 = 12', '已有相同箱号7,不可重复扫码', '请入库相同供应商的物料'],
  },
  'merged by the line of the order, but no box twice, nor another batch or notice': {
    of: purchaseIn,
    merges: true,
    labels: [
      { ...box, ...ordered, BoxNum: 7 },
      { ...box, ...ordered, BoxNum: 8 },
      { ...box, ...ordered, BoxNum: 8 },
      { ...box, ...ordered, BatchNo: 'R2' },
      { ...box, ...ordered, StockNoticeEntry_Id: 'announced' },
      { ...pieces, ...ordered, BatchNo: 'R2' },
    ],
    gives: ['2 箱 = 24', '22 个 = 22', '1 箱 = 12', '已有相同箱号8,不可重复扫码'],
  },
  'products are counted as their label says, whatever the order counts in': {
    of: productIn,
    labels: [
      { ...box, ...made, Quantity: 3, AssignProduct_Unit: 'piece', Closure_Stock: 'east', Stock: 'west' },
    ],
    gives: ['3 箱 = 36'],
    line: { StockBillEntry_Stock: 'east', StockBillEntry_TrackAssignEntry: 'order' },
  },
  'merged products are of one production order; a refused label names its department all the same': {
    of: productIn,
    merges: true,
    labels: [
      { ...pieces, ...made },
      { ...pieces, ...made },
      { ...pieces, ...made, AssignProduct_Id: 'other', BoxNum: 7 },
      { ...pieces, BoxNum: 7, Assign_Department: 'shop 2' },
    ],
    gives: ['20 个 = 20', '10 个 = 10', '已有相同箱号7,不可重复扫码'],
    head: { StockBill_Sender: 'shop 2' },
  },
  'each label takes a line of the order, and no more than that waits for': {
    of: salesOut,
    sources: [
      sold('a', 20, 'box', { SalesOrderEntry_StockBillQuantity: 19.5 }),
      sold('b', 5, 'piece'),
      sold('c', 2, 'box'),
      sold('d', 1, 'box', { SalesOrderEntry_StockBillQuantity: 0.8333 }),
    ],
    labels: [
      pieces,
      { ...box, BatchNo: 'R2' },
      { ...pieces, BatchNo: 'R3', Quantity: '' },
      { ...box, BatchNo: 'R4' },
      { ...box, BatchNo: 'R5' },
    ],
    gives: ['6 个 = 6', '5 个 = 5', '2 箱 = 24', '2 个 = 2', '该物料无法出库'],
    line: {
      StockBillEntry_OrderEntry: 'd',
      StockBillEntry_TrackSalesOrder: 'order',
      StockBillEntry_BatchNo: 'R4',
    },
  },
  'what is left of an order goes to the last gram': {
    of: salesOut,
    sources: [
      sold('a', 500, 'piece', { SalesOrderEntry_StockBillQuantity: 326.343 }),
      sold('b', 1, 'piece', { SalesOrderEntry_StockBillQuantity: 0.996 }),
      sold('c', 1, 'box', { SalesOrderEntry_StockBillQuantity: 0.6667 }),
      sold('d', 4.325, 'sheet'),
    ],
    labels: ['R1', 'R2', 'R3', 'R4'].map((BatchNo) => ({ ...pieces, BatchNo, Quantity: 1000 })),
    gives: ['173.657 个 = 173.657', '0.004 个 = 0.004', '4 个 = 4', '4.325 张 = 212.1845'],
  },
  'announced goods wait by their notice, which may want a batch': {
    of: salesOut,
    sources: [sold('a', 20, 'box', noticed)],
    labels: [{ ...pieces, BatchNo: '' }, pieces, { ...pieces, BatchNo: 'R9' }],
    gives: ['5 个 = 5', '该物料无法出库', '该物料已扫过'],
    line: { StockBillEntry_StockNoticeEntry: 'announced', StockBillEntry_BatchNo: 'R1' },
  },
  'merged labels go beyond the rest, but not into another batch': {
    of: salesOut,
    merges: true,
    sources: [sold('a', 15, 'piece'), sold('b', 15, 'piece')],
    labels: [pieces, box, { ...pieces, BatchNo: 'R2' }, { ...pieces, Material_Id: 'other' }],
    gives: ['22 个 = 22', '10 个 = 10', '该物料无法出库'],
  },
  'nor onto a line that has none, or that lies in another warehouse': {
    of: salesOut,
    merges: true,
    sources: ['a', 'b', 'c'].map((id) => sold(id, 15, 'piece')),
    labels: [
      { ...pieces, BatchNo: '' },
      { ...pieces, BatchNo: '无' },
      { ...pieces, Stock: 'east' },
      { ...pieces, Stock: 'west' },
      { ...pieces, Stock: 'east' },
    ],
    gives: ['20 个 = 20', '20 个 = 20', '10 个 = 10'],
  },
  'a line whose warehouse was corrected takes what lies in either': {
    of: salesOut,
    merges: true,
    sources: [sold('a', 50, 'piece')],
    labels: ['east', 'east', 'west'].map((Stock) => ({ ...pieces, Stock })),
    corrected: { StockBillEntry_Stock: 'west' },
    gives: ['30 个 = 30'],
  },
  'a production order gets what was granted besides, of the batch that it wants': {
    of: materialOut,
    sources: [
      needed('a', 100, { OveruseEntry_Quantity: 10, StockBillEntry_Quantity: 85, AssignEntry_BatchNo: '无' }),
      needed('b', 3, { AssignEntry_Unit: 'box', AssignEntry_BatchNo: 'R2' }),
    ],
    labels: [
      { ...pieces, Quantity: 30 },
      pieces,
      { ...pieces, BatchNo: 'R3', Assign_Department: 'shop 2' },
      { ...pieces, BatchNo: 'R2', Quantity: '' },
    ],
    gives: ['25 个 = 25', '3 箱 = 36', '该物料已扫过', '该物料不在单据中'],
    line: { StockBillEntry_TrackAssignEntry: 'b', StockBillEntry_AlreadyQuantity: undefined },
    head: { StockBill_Department: 'shop 2' },
  },
  'an order that names no unit counts in that of the label, or else in the main one': {
    of: materialOut,
    sources: [25, 3, 4].map((quantity, i) =>
      needed(`${i}`, quantity, i > 1 ? { MaterialUnitList: goods.MaterialUnitList } : {}),
    ),
    labels: [
      { ...goods, Unit_Id: 'box' },
      { ...box, BatchNo: 'R2', Quantity: 5 },
      { Inventory_Material: 'ring', Quantity: 10 },
    ],
    gives: ['25 箱 = 300', '3 箱 = 36', '4 个 = 4'],
  },
  'an order counts by an attribute that the label lacks': {
    of: materialOut,
    sources: [
      needed('a', 2, {
        AssignEntry_Unit: 'bar',
        MaterialUnitList: [
          ...(goods.MaterialUnitList as Row[]),
          { Id: 'bar', Nick: '根', Formula: '{{COMMON_MQuantity}} = {{COMMON_Quantity}} * {{长度★length}}' },
        ],
      }),
    ],
    labels: [pieces],
    gives: ['10 个 = 10'],
  },
  'a label in boxes, and the next in pieces, which are the main unit of the order': {
    of: salesOut,
    merges: true,
    sources: [sold('a', 20, 'box', { SalesOrderEntry_MUnit: 'piece' })],
    labels: [{ ...goods, Material_MeasureId: 'box', Quantity: 1 }, pieces],
    gives: ['22 个 = 22'],
  },
  'rows of the stock are told apart, named and measured by the order': {
    of: salesOut,
    sources: ['bolt', 'ring'].map((id) =>
      sold(id, 1, 'box', {
        SalesOrderEntry_Material: id,
        SalesOrderEntry_MUnit: 'piece',
        MaterialUnitList: goods.MaterialUnitList,
        Material_Name: `FL-${id}`,
      }),
    ),
    labels: ['bolt', 'ring'].map((id) => ({ Inventory_Material: id, Quantity: 10 })),
    gives: ['10 个 = 10', '10 个 = 10'],
    line: { StockBillEntry_Unit: 'piece', MaterialName: 'FL-ring' },
  },
  'an order that waits for nothing': { of: salesOut, labels: [pieces], gives: ['暂无待出库数据'] },
}

// `materialOut.head` passes on only a department that the store knows; without this entry 'shop 2'
// would never reach the head.
changeVuex({ name: 'departmentList', data: [{ DepartmentId: 'shop 2' }] })

test.each(Object.entries(cases))('%s', (_, { of, merges = false, sources = [], labels, gives, ...told }) => {
  const { line, head = {}, corrected } = told
  // `sources` never shrinks: a waiting line counts as taken once a line of the bill agrees with
  // its ids. So `lines` has to be kept up to date between labels.
  const bill = { lines: [] as Row[], sources, merges, head: {} as Row }
  // `scanned` changes nothing in the bill, so its effect is applied here before the next label is
  // tried.
  const refusals = labels.flatMap((label, i) => {
    const effect = scanned(of, label, bill)
    // Comes before the refusal is returned, because a refused label may still name a department.
    // `purchaseIn` also compares the supplier of the next label with the one stored here.
    Object.assign(bill.head, effect.head)
    if ('refusal' in effect) return effect.refusal
    // `at` is the length of the list for a new line, which appends it, or the index of a line that
    // has grown, which replaces it. The correction follows the first label alone: a line moved
    // from east to west then takes a label of either, 3 * 10 = 30 pieces.
    bill.lines[effect.at] = { ...effect.line, ...(!i && corrected) }
    return []
  })
  // Numbers are compared as text, with no tolerance: 500 - 326.343 has to read 173.657, without a
  // tail of binary digits.
  const counted = bill.lines.map(
    (row) => `${row.StockBillEntry_Quantity} ${row.Unit} = ${row.StockBillEntry_MQuantity}`,
  )
  // Lines come first, in the order of the bill, then the refusals in the order of the labels. A
  // label that was merged shows only in the quantity of its line, so `gives` can be shorter than
  // `labels`.
  expect([...counted, ...refusals]).toEqual(gives)
  for (const [name, value] of Object.entries(line ?? {})) {
    // A case that names fields in `line` needs at least one line in the bill, or this throws. A
    // field expected as `undefined` is checked too, and passes when it is missing.
    const found = bill.lines.at(-1)![name]
    // Prices for a part of a box don't come out even: 8.8 / 12 is 0.7333…, so numbers need only
    // agree to six decimals.
    if (typeof value === 'number') expect(found, name).toBeCloseTo(value, 6)
    else expect(found, name).toBe(value)
  }
  expect(bill.head).toMatchObject(head)
})
