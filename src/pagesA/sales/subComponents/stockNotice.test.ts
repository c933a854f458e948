// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { Row } from '@/utils/records'
import { moreLines } from './stockNotice'

// Lines come back as they were given, so what the cases see is the work of `moreLines` and its
// helpers alone.
vi.mock('@/lines/attachUnits', () => ({ attachUnits: async (_: unknown, lines: Row[]) => lines }))

/** Of ten boxes six were announced before. */
const announced = {
  StockNoticeEntry_Quantity: 6,
  StockNoticeEntry_MQuantity: 72,
  StockNoticeEntry_QuantityDemand: 4,
  StockNoticeEntry_MQuantityDemand: 48,
  Material_Name: 'CP-1',
  Material_Nick: '法兰',
}
/**
 * Twelve pieces make a box: 10 and 120 here agree with 6 and 72 announced, and with 4 and 48 left.
 */
const line = { Id: 'e1', Material: 'm1', Unit: 'box', MUnit: 'piece', Quantity: 10, MQuantity: 120 }
/**
 * Puts the word of the order before each ending, so `Id` becomes `SalesOrder_Id` in the head and
 * `SalesOrderEntry_Id` in the line. `own` comes after the defaults and can replace them.
 */
const row = (order: string, head: Row, own: Row) => ({
  ...announced,
  ...Object.fromEntries(
    Object.entries({ Id: 'o1', ...head }).map(([end, value]) => [`${order}_${end}`, value]),
  ),
  ...Object.fromEntries(
    Object.entries({ ...line, ...own }).map(([end, value]) => [`${order}Entry_${end}`, value]),
  ),
})
const sold = (own: Row = {}, Customer = 'c1') =>
  row('SalesOrder', { Name: 'XS1', Customer, Department: 'd1', Project: 'p1' }, own)
const bought = (own: Row = {}, Supplier = 's1') =>
  row('PurchaseOrder', { Name: 'CG1', Supplier, Department: 'd1', DecimalDigits: 3 }, own)

/**
 * The type is text here and a number in `receive`, since a notice must be recognised by either.
 */
const issue = { StockNotice_Type: '100100', StockNotice_Receiver: 'c1' }
/**
 * A purchase row has department d1, yet these values must survive: the head of a purchase brings
 * only the supplier.
 */
const own = { StockNotice_Receiver: 'me', StockNotice_Department: 'd2' }
const receive = { StockNotice_Type: 200200, StockNotice_Sender: 's1', ...own }
/**
 * Has order line e1 already, so of e1 and e2 only e2 may be added.
 */
const stored = { Details: [{ F_Id: 'l1', StockNoticeEntry_OrderEntry: 'e1', StockNoticeEntry_Quantity: 1 }] }
/**
 * What is left, 4 boxes or 48 pieces, and neither the 10 ordered nor the 6 announced, which the
 * row has under the notice's own names.
 */
const rest = { Material: 'm1', Unit: 'box', MUnit: 'piece', Quantity: 4, MQuantity: 48, OrderEntry: 'e1' }

test.each<[string, notice: Row, rows: Row[], lines: Row[], head?: Row]>([
  [
    'the rest of an order line, due with it',
    issue,
    [sold({ Deadline: '2027-02-01', Remark: '易碎' })],
    [{ ...rest, SalesOrderName: 'XS1', PlanIn: '2027-02-01', Project: 'p1', Remark: '易碎' }],
    { StockNotice_Department: 'd1' },
  ],
  [
    'without a deadline, due since it was written',
    issue,
    [{ ...sold(), Create_Time: '2027-01-05 08:00:00' }],
    [{ ...rest, PlanIn: '2027-01-05 08:00:00' }],
  ],
  [
    'the rest of a purchase, with the sales order behind it',
    receive,
    [
      {
        ...bought({ SalesOrderName: 'XS1', SalesOrderId: 'x1', BatchNo: 'R1' }),
        PurchaseOrderEntryRemark: '急',
      },
    ],
    [
      {
        ...rest,
        PurchaseOrderName: 'CG1',
        SalesOrderName: 'XS1',
        SalesOrderId: 'x1',
        BatchNo: 'R1',
        DecimalDigits: 3,
        PlanIn: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
        Remark: '急',
      },
    ],
    own,
  ],
  [
    'what a stored notice has already',
    { ...issue, ...stored },
    [sold(), sold({ Id: 'e2' })],
    [{ OrderEntry: 'e2' }],
  ],
  ['nothing of another customer', issue, [sold(), sold({ Id: 'e2' }, 'c2')], []],
  ['nothing of another supplier', receive, [bought({}, 's2')], []],
  [
    'the partner of the first rows',
    { StockNotice_Type: '100100' },
    [sold()],
    [rest],
    { StockNotice_Receiver: 'c1' },
  ],
])('a notice gets %s', async (_, notice, rows, lines, head = {}) => {
  // The refusal is a plain string, not an Error. It becomes an empty list after its text is
  // checked, so one row of a strange partner is seen to refuse them all, even beside a fitting
  // one.
  const made = await moreLines(notice, rows).catch((fault: string): Row[] => {
    expect(fault).toMatch(/^不能同时选择不同(客户|供应商)的订单$/)
    return []
  })
  // `Remark` is taken out because a notice line has it without the prefix that the other endings
  // get. The rate is 120 / 10 = 12.
  expect(made).toEqual(
    lines.map(({ Remark, ...fields }) =>
      expect.objectContaining({
        ...Object.fromEntries(
          Object.entries(fields).map(([end, value]) => [`StockNoticeEntry_${end}`, value]),
        ),
        ...(Remark !== undefined && { Remark }),
        Material_FullName: 'CP-1 法兰',
        conversionRate: 12,
      }),
    ),
  )
  // `moreLines` writes the head into the notice it was given, so that same object is looked at.
  expect(notice).toMatchObject(head)
  // Fields under the order's head names, or the demands of the row, must not slip into a line.
  const strange = made.flatMap((line) => Object.keys(line)).filter((name) => /Demand$|Order_/.test(name))
  expect(strange).toEqual([])
})
