// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { Row } from '@/utils/records'
import { productIn, purchaseIn, scanned, type ScanRules } from './scanLines'

const goods: Row = {
  Material_Id: 'ring',
  Material: 'FL-0006',
  Material_MeasureId: 'piece',
  MaterialUnitList: [
    { Id: 'piece', Nick: '个', Conversion: 1 },
    { Id: 'box', Nick: '箱', Conversion: 12 },
  ],
  BatchNo: 'R1',
}
const pieces = { ...goods, Unit_Id: 'piece', Quantity: 10 }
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
const made = { Assign_Department: 'shop 1', AssignProduct_Id: 'order', AssignProduct_SalesOrderEntry: 'sold' }

interface Case {
  of: ScanRules
  merges?: true
  labels: Row[]
  /** Quantity, unit and main quantity of each line, or why there is none. */
  gives: string[]
  /** Fields of the last line. */
  line?: Row
  head?: Row
}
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
  'merged by the line of the order, but no other batch or notice': {
    of: purchaseIn,
    merges: true,
    labels: [
      { ...box, ...ordered, BoxNum: 7 },
      { ...box, ...ordered, BoxNum: 7 },
      { ...box, ...ordered, BatchNo: 'R2' },
      { ...box, ...ordered, StockNoticeEntry_Id: 'announced' },
      { ...pieces, ...ordered, BatchNo: 'R2' },
    ],
    gives: ['2 箱 = 24', '22 个 = 22', '1 箱 = 12'],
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
}

test.each(Object.entries(cases))('%s', (_, { of, merges = false, labels, gives, line, head = {} }) => {
  const bill = { lines: [] as Row[], sources: [], merges, head: {} as Row }
  const refusals = labels.flatMap((label) => {
    const effect = scanned(of, label, bill)
    Object.assign(bill.head, effect.head)
    if ('refusal' in effect) return effect.refusal
    bill.lines[effect.at] = effect.line
    return []
  })
  const counted = bill.lines.map(
    (row) => `${row.StockBillEntry_Quantity} ${row.Unit} = ${row.StockBillEntry_MQuantity}`,
  )
  expect([...counted, ...refusals]).toEqual(gives)
  for (const [name, value] of Object.entries(line ?? {})) {
    const found = bill.lines.at(-1)![name]
    if (typeof value === 'number') expect(found, name).toBeCloseTo(value, 6)
    else expect(found, name).toBe(value)
  }
  expect(bill.head).toMatchObject(head)
})
