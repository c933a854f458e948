// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { changeVuex } from '@/store'
import type { Currency } from '@/store/baseData'
import { prefixed } from '@/utils/records'
import { payment, receipt, takeSources } from './writeOff'
import { emptyLine, lineOf, newLines, paidIn, paidInBase, rateOf, settled } from './writeOffLine'

/**
 * Without `DecimalDigits` a currency leaves them undefined, so lineOf goes on to the decimals of
 * the document and then to 2.
 */
const currency = (value: string, ExRate: number, DecimalDigits?: number) =>
  ({ value, label: value, ExRate, DecimalDigits }) as Currency
const [yuan, dollar] = [currency('CNY', 1), currency('USD', 7.1385)]
const currencies = [yuan, dollar, currency('KWD', 23.2915, 3)]

test('a line asks for what earlier documents have left, in the decimals of its currency', () => {
  // 10 less 2.5 is 7.5 and becomes 8 at 0 decimals. 100 less 33.335 is 66.66 at the 2 decimals of
  // the document, but 66.665 in KWD, because the 3 of the currency go first. A row that says no
  // decimals gets 2, which leaves 99.6 as it is.
  const open = (side: typeof payment, total: number, paid: number, digits?: number, currency = 'CNY') => {
    const row = { OrderTotal: total, [side.voucher.paid]: paid, OrderDecimalDigits: digits }
    const line = lineOf(side, side.voucher, { ...row, OrderCurrency: currency }, currencies)
    return line[`${side.entry}_VerifyAmount`]
  }
  expect([
    open(payment, 100.005, 0, 2),
    open(payment, 10, 2.5, 0),
    open(payment, 99.6, 0),
    open(receipt, 100, 33.335, 2),
    open(receipt, 100, 33.335, 3),
    // whatever its document says
    open(receipt, 100, 33.335, 2, 'KWD'),
  ]).toEqual([100, 8, 99.6, 66.66, 66.665, 66.665])
})

test('a source comes in once, whichever way it is chosen again', () => {
  const [a, b] = [{ SalesOrder_Name: 'A' }, { SalesOrder_Name: 'B' }]
  // The names known at the start are '' from the empty line and A. The first B passes and is added
  // to them at once, which is what stops the second B of the same choice.
  const lines = [emptyLine(receipt), ...newLines(receipt, receipt.order, [a], [], [])]
  const added = newLines(receipt, receipt.order, [a, b, b], lines, [])
  expect(added.map((line) => line.ReceiptEntry_OrderName)).toEqual(['B'])
})

test('sources come in behind the lines that are there, but for those of another partner', async () => {
  const voucher = (id: string, partner: string) => ({
    OrderId: id,
    OrderName: id,
    OrderPartnerId: partner,
    OrderPartnerNick: partner,
  })
  // B has no currency of his own, so the one marked `StandardCoin` must step in. C is found among
  // the customers, although the record is a payment.
  changeVuex({ name: 'customerList', data: [{ F_Id: 'C', Customer_Currency: 'USD' }] })
  changeVuex({ name: 'supplierList', data: [{ F_Id: 'B' }] })
  changeVuex({ name: 'currencyList', data: [{ ...yuan, StandardCoin: true }, dollar] })
  const record = {
    ...{ F_Id: 'stored', Payment_Supplier: 'A', Payment_Currency: 'USD' },
    Details: [{ PaymentEntry_OrderName: '1' }],
  }
  const take = (...rows: ReturnType<typeof voucher>[]) => takeSources(payment, record, 'voucher', rows)
  expect(await take(voucher('2', 'B'))).toBe('不能同时选择不同供应商的对账单')
  expect(await take(voucher('1', 'A'), voucher('3', 'A'))).toBeUndefined()
  expect(record.Details.map((line) => line.PaymentEntry_OrderName)).toEqual(['1', '3'])
  expect(record).not.toHaveProperty('Create_Time')
  // his currency comes with him, or else the base currency
  for (const [partner, currency] of [
    ['B', 'CNY'],
    ['C', 'USD'],
    ['B', 'CNY'],
  ] as const) {
    // With no lines left nothing ties the record to its partner, so another may replace him. B
    // comes round twice, to see the USD of C give way to the base currency and rate 1 again.
    record.Details = []
    await take(voucher('2', partner))
    const Payment_ExRate = currency === 'USD' ? 7.1385 : 1
    expect(record).toMatchObject({
      ...{ Payment_Supplier: partner, SupplierNick: partner },
      ...{ Payment_Currency: currency, Payment_ExRate },
    })
  }
})

/** Of a debt: what is chosen and typed for its line one after the other. */
test.each<[owed: string, steps: (Currency | number)[], paid: number, rate?: number, inverse?: string]>([
  ['CNY', [100], 100],
  ['KWD', [33.335], 33.335],
  ['USD', [yuan, 1000], 7138.5, 0.140085, '7.1385'],
  ['USD', [1000, yuan], 7138.5, 0.140085, '7.1385'],
  ['USD', [60, yuan, 0, 0.01, 1000], 7138.5, 0.140085, '7.1385'],
  ['CNY', [100, dollar, 300], 42.03, 7.1385, '0.1401'],
  ['KWD', [100, dollar], 326.28, 0.306487, '3.2628'],
  ['USD', [60, yuan, dollar], 60, 1, '1.0000'],
  ['USD', [60, yuan, dollar, 70], 70, 1, '1.0000'],
])('a line that owes %s after %j is paid with %d', (owed, steps, paid, rate, inverse) => {
  const line = lineOf(payment, payment.voucher, { OrderCurrency: owed }, currencies)
  for (const step of steps) {
    // Only the copy has the new amount, as rateOf must still see the old pair in `line`. Once 0.01
    // dollars stand for 0.07 yuan it keeps 0.140085, since 0.01 / 0.140085 rounds to 0.07, and
    // 1000 gives 7138.5; the bare quotient 0.01 / 0.07 would give 7000.
    const typed = { ...line, PaymentEntry_ReceiveAmount: step }
    const isAmount = typeof step === 'number'
    const changes = isAmount
      ? settled(payment, typed, rateOf(payment, line))
      : paidIn(payment, line, step, currencies)
    Object.assign(line, changes)
  }
  expect(line.PaymentEntry_Amount).toBe(paid)
  if (rate) expect(line.PaymentEntry_OriExRate).toBeCloseTo(rate, 5)
  expect(line.PaymentEntry_ExRate).toBe(inverse)
})

test('a line that says another rate than its amounts keeps that of the amounts', () => {
  const line = {
    ReceiptEntry_OriCurrency: 'USD',
    ReceiptEntry_Currency: 'CNY',
    ReceiptEntry_OriExRate: 7,
    ReceiptEntry_ReceiveAmount: 100,
    ReceiptEntry_Amount: '720.00',
  }
  // 100 / 7 isn't 720, so rateOf takes 100 / 720 from the amounts and 50 comes to 360; the stored
  // 7 would make 7.14 of it. The discount goes into the amounts written off, 50.05, but not into
  // what is paid.
  const typed = { ...line, ReceiptEntry_ReceiveAmount: 50, ReceiptEntry_DctAmount: '0.05' }
  expect(settled(receipt, typed, rateOf(receipt, line))).toMatchObject({
    ReceiptEntry_Amount: 360,
    ReceiptEntry_VerifyAmount: 50.05,
    ReceiptEntry_OriVerifyAmount: 50.05,
    ReceiptEntry_OriAmount: 50.05,
  })
})

test.each<[name: string, line: object, paid?: number, list?: Currency[]]>([
  ['dollars for dollars, at the rate of the debt', { Currency: 'USD', OriExRate: 7 }, 700],
  ['dollars for dollars, where yuan were chosen in between', { Currency: 'USD', OriExRate: 1 }, 713.85],
  ['yuan for dollars', { Currency: 'CNY', OriExRate: 0.14, Amount: 714 }, 714],
  ['dollars for yuan', { OriCurrency: 'CNY', Currency: 'USD', OriExRate: 7, Amount: 14.29 }, 100],
  ['before the currencies are known', { Currency: 'USD', OriExRate: 7 }, undefined, []],
])('in the base currency: %s', (_name, line, paid, list = [{ ...yuan, StandardCoin: true }, dollar]) => {
  // `OriAmount` differs from the 100 that are settled, so a result taken from it would show: 735
  // instead of 700 at rate 7. `line` is spread last and may replace the currencies.
  const whole = prefixed('PaymentEntry', { OriCurrency: 'USD', ReceiveAmount: 100, OriAmount: 105, ...line })
  expect(paidInBase(payment, whole, list)).toBe(paid)
})
