// @vitest-environment node
import { expect, it } from 'vitest'
import { prefixed } from '../../src/utils/records'
import type { Row } from '../engine'
import { currencies } from '../entities/finance'
import { beginAfresh, erp, list, token } from '../testing'
import { settle, type Voucher } from './settlement'

/**
 * Takes orders as separate arguments, each a tuple of id, charge and, where currencies differ,
 * what one unit of the voucher's money is in the order's. The sequence of the list below matters:
 * settle hands an advance out from the top, so 'first' is served before 'second'.
 */
const voucher = (id: string, total: number, ...orders: Voucher['orders']) => ({ id, total, orders })
// two statements of one order, one of two orders, one of returned goods, and one in yuan of an order in dollars
const vouchers = [
  voucher('first', 600, ['order', 600]),
  voucher('second', 400, ['order', 400]),
  voucher('both', 150, ['A', 100], ['B', 50]),
  voucher('back', -50, ['C', -50]),
  voucher('yuan', 700, ['dollars', 700, 1 / 7]),
]

// The left side is what receipts name directly, the right side what settle makes of it. In the
// last row 70 yuan are paid on the voucher, which leaves 630 open; the advance of 40 dollars is
// worth 280 yuan, so the voucher comes to 350. Its own 70 yuan add 10 dollars to the order, which
// comes to 50.
it.each<[written: Record<string, number>, paid: Record<string, number>]>([
  [{}, {}],
  [{ order: 300 }, { order: 300, first: 300 }],
  [{ order: 700 }, { order: 700, first: 600, second: 100 }],
  [
    { order: 300, first: 300 },
    { order: 600, first: 600 },
  ],
  [
    { order: 300, first: 500 },
    { order: 800, first: 600, second: 200 },
  ],
  [{ second: 400 }, { order: 400, second: 400 }],
  [{ both: 120 }, { both: 120, A: 100, B: 20 }],
  [
    { B: 30, both: 120 },
    { both: 150, A: 100, B: 50 },
  ],
  [
    { C: 80, back: -50 },
    { C: 30, back: -50 },
  ],
  [
    { dollars: 40, yuan: 70 },
    { dollars: 50, yuan: 350 },
  ],
])('%j written off means %j paid', (written, paid) => {
  // settle also enters vouchers and orders for which nothing was paid, with an amount of 0. They
  // are dropped here so that the table needs to name just what has an amount.
  const found = [...settle(vouchers, new Map(Object.entries(written)))].filter(([, amount]) => amount)
  expect(Object.fromEntries(found)).toEqual(paid)
})

beginAfresh()

const receivables = 'PSISales/Receipt/GetReceivableVouchersList'
const payables = 'PSIPurchase/Payment/GetVouchersPayableList'

it.each([
  ['Receipt', '销售对账单', 'PSISales/SalesInvoice', receivables],
  ['Receipt', '其他应收单', 'PSIBase/Expense', receivables],
  ['Payment', '采购对账单', 'PSIPurchase/PurchaseInvoice', payables],
  ['Payment', '其他应付单', 'PSIBase/Expense', payables],
])('a %s writes off what is open of a %s, once, until it is deleted', async (name, type, voucher, path) => {
  const open = () => list(path)
  // Payments are posted under PSISales as well, though their open vouchers are listed under
  // PSIPurchase.
  const post = (action: string, body: Row) => erp(`PSISales/${name}/${action}`, token, body)
  const waiting = (await open()).filter((row) => row.OrderType === type && row.OrderUnpayTotal > 100)
  const [source, other] = waiting as [Row, Row]
  // A source that is settled in full drops out of the list, so a missing row is read as 0.
  const left = async () => (await open()).find((row) => row.OrderId === source.OrderId)?.OrderUnpayTotal ?? 0
  // What is written off is the money received plus the discount: 60 with a discount of 1.5 is
  // posted as 58.5 received and 60 verified.
  const line = (of: Row, amount: number, discount = 0) => ({
    [`${name}Entry_Invoice`]: of.OrderId,
    [`${name}Entry_ReceiveAmount`]: amount - discount,
    [`${name}Entry_DctAmount`]: discount,
    [`${name}Entry_VerifyAmount`]: amount,
  })
  const draft = (...Details: Row[]) => ({ [`${name}_Status`]: '10000', Details })
  const whole = source.OrderUnpayTotal

  const { Data: first } = await post('Add', draft(line(source, 60, 1.5), line(source, 40)))
  expect(await left()).toBeCloseTo(whole - 100, 2)
  const excess = { Succeed: false, Message: expect.stringContaining(source.OrderName) }
  // One more than the remaining whole - 100. The line for the other voucher comes first and fits,
  // so the message has to name the source of the second line.
  expect(await post('Add', draft(line(other, 1), line(source, whole - 99)))).toMatchObject(excess)
  expect(await post('Add', draft(line(source, -1)))).toMatchObject(excess)
  // An edit isn't measured against its own stored lines: the 100 they held are free again, so the
  // whole amount fits.
  expect(await post('Edit', { ...first, ...draft(line(source, whole)) })).toMatchObject({ Succeed: true })
  expect(await left()).toBe(0)
  // The receipt is still a draft, yet the voucher it names can't be reversed.
  expect(await erp(`${voucher}/RollbackAudit`, token, { F_Id: source.OrderId })).toMatchObject({
    Succeed: false,
    Message: expect.stringContaining(first[`${name}_Name`]),
  })
  await post('Remove', { F_Id: first.F_Id })
  expect(await left()).toBe(whole)
})

it('a debt is owed, and paid in parts, to the last decimal of its currency', async () => {
  const { Data: dinar } = await erp('PSIBase/Currency/Add', token, { Currency_DecimalDigits: 3 })
  const { Data: debt } = await erp('PSISales/SalesInvoice/Add', token, {
    SalesInvoice_Status: '11500',
    SalesInvoice_Currency: dinar.F_Id,
    SalesInvoice_Total: 10.004,
    SalesInvoice_DateTime: '2027-01-01',
    Details: [],
  })
  // Rounded to two decimals, the rest after 4.001 would be 6.00, and the second part of 6.003
  // would be refused as too much.
  for (const part of [4.001, 6.003]) {
    const Details = [{ ReceiptEntry_Invoice: debt.F_Id, ReceiptEntry_VerifyAmount: part }]
    expect(await erp('PSISales/Receipt/Add', token, { Details })).toMatchObject({ Succeed: true })
    const open = (await list(receivables)).find((row) => row.OrderId === debt.F_Id)
    expect(open?.OrderUnpayTotal).toBe(part === 4.001 ? 6.003 : undefined)
  }
})

it.each([
  ['Receipt', 'SalesOrder', 'SalesInvoice', 'PSISales/SalesOrder/QryReceipt', {}, 'SalesOrderReceiptDemand'],
  [
    'Payment',
    'PurchaseOrder',
    'PurchaseInvoice',
    'PSIPurchase/PurchaseOrder/GetListContainsMaterial',
    { CurrentTab: 'UnPaymentForOrder' },
    'PurchaseOrderWaitPaymentTotalAmount',
  ],
])(
  'a %s settles a whole %s for what is billed of it',
  async (money, order, statement, path, filter, open) => {
    const module = order === 'SalesOrder' ? 'PSISales' : 'PSIPurchase'
    const add = async (name: string, currency: string, rate: number, line: Row): Promise<Row> => {
      const own = { Status: '11500', Currency: currency, ExRate: rate }
      const { Data } = await erp(`${module}/${name}/Add`, token, {
        ...prefixed(name, own),
        Details: [prefixed(`${name}Entry`, line)],
      })
      return Data
    }
    // The order is 1000 dollars at a rate of 7, while statements and payments below are in yuan at
    // a rate of 1, so 7 yuan settle one dollar.
    const { F_Id, Details } = await add(order, currencies.usd, 7, { Quantity: 10, Total: 1000 })
    const left = async () => (await list(path, filter)).find((row) => row.rowId === F_Id)?.[open]
    const bill = (Quantity: number, Total: number) => {
      const line = { Order: F_Id, OrderEntry: Details[0].F_Id, Quantity, Total }
      return add(statement, currencies.cny, 1, line)
    }
    const pay = ({ F_Id: Invoice }: Row, VerifyAmount: number) =>
      add(money, currencies.cny, 1, { Invoice, VerifyAmount })

    const first = await bill(4, 2800)
    await pay(first, 2100)
    // Only 4 of 10 pieces are billed, so the order's own total still counts: 1000 less 2100 / 7 =
    // 300 leaves 700.
    expect(await left()).toBe(700)
    // the rest is cheaper
    const second = await bill(6, 3500)
    // Now the whole quantity is billed, and the statements replace the order's total: 400 + 500 =
    // 900 dollars, less the 300 paid.
    expect(await left()).toBe(600)
    await pay(first, 700)
    await pay(second, 3500)
    expect(await left()).toBeUndefined()
  },
)
