// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { changeVuex } from '@/store'
import type { Currency } from '@/store/baseData'
import { payment, receipt, takeSources } from './writeOff'
import { emptyLine, lineOf, newLines, paidIn, settled } from './writeOffLine'

const currency = (value: string, ExRate: number) => ({ value, label: value, ExRate }) as Currency
const [yuan, dollar] = [currency('CNY', 1), currency('USD', 7.1)]
const currencies = [yuan, dollar]

test('a line asks for what earlier documents have left, in the decimals of its source', () => {
  const open = (side: typeof payment, total: number, paid: number, digits?: number) => {
    const row = { OrderTotal: total, [side.voucher.paid]: paid, OrderDecimalDigits: digits }
    return lineOf(side, side.voucher, row)[`${side.entry}_VerifyAmount`]
  }
  expect([
    open(payment, 100.005, 0, 2),
    open(payment, 10, 2.5, 0),
    open(payment, 99.6, 0),
    open(receipt, 50, 4.105, 0),
    open(receipt, 100, 33.335, 3),
  ]).toEqual([100, 8, 99.6, 45.89, 66.66])
})

test('a source comes in once, whichever way it is chosen again', () => {
  const [a, b] = [{ SalesOrder_Name: 'A' }, { SalesOrder_Name: 'B' }]
  const lines = [emptyLine(receipt), ...newLines(receipt, receipt.order, [a], [])]
  const added = newLines(receipt, receipt.order, [a, b, b], lines)
  expect(added.map((line) => line.ReceiptEntry_OrderName)).toEqual(['B'])
})

test('sources come in behind the lines that are there, but for those of another partner', async () => {
  const voucher = (id: string, partner: string) => ({
    OrderId: id,
    OrderName: id,
    OrderPartnerId: partner,
    OrderPartnerNick: partner,
  })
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
    record.Details = []
    await take(voucher('2', partner))
    const Payment_ExRate = currency === 'USD' ? 7.1 : 1
    expect(record).toMatchObject({
      ...{ Payment_Supplier: partner, SupplierNick: partner },
      ...{ Payment_Currency: currency, Payment_ExRate },
    })
  }
})

test('what is paid settles the debt at the rates of both currencies', () => {
  const line = (owed: string, paid: string, amount: unknown, discount: unknown) => ({
    PaymentEntry_OriCurrency: owed,
    PaymentEntry_Currency: paid,
    PaymentEntry_ReceiveAmount: amount,
    PaymentEntry_DctAmount: discount,
  })
  const cases: [ReturnType<typeof line>, written: number, amount: number][] = [
    [line('CNY', 'CNY', 100, 5), 105, 100],
    [line('CNY', 'CNY', 33.3, '0.05'), 33.35, 33.3],
    [line('CNY', 'USD', 100, 0), 100, 14.08],
    [line('USD', 'USD', 1000, 0), 1000, 1000],
    [line('USD', 'CNY', 1000, 0), 1000, 7100],
    [line('CNY', 'CNY', '', 5), 5, 0],
  ]
  for (const [before, written, amount] of cases)
    expect(settled(payment, before, currencies)).toMatchObject({
      PaymentEntry_VerifyAmount: written,
      PaymentEntry_OriVerifyAmount: written,
      PaymentEntry_OriAmount: written,
      PaymentEntry_Amount: amount,
    })
})

test('a currency that is chosen for a line brings its rate; one without a rate counts as the base currency', () => {
  const line = { ReceiptEntry_OriCurrency: 'CNY', ReceiptEntry_ReceiveAmount: 100 }
  expect(paidIn(receipt, line, dollar, currencies)).toEqual({
    ReceiptEntry_Currency: 'USD',
    ReceiptEntry_CurrencyNick: 'USD',
    ReceiptEntry_ExRate: '0.1408',
    ReceiptEntry_OriExRate: 7.1,
    ReceiptEntry_Amount: '14.08',
  })
  const unrated = paidIn(payment, { PaymentEntry_ReceiveAmount: 100 }, currency('X', 0), [])
  expect([unrated.PaymentEntry_Amount, unrated.PaymentEntry_OriExRate]).toEqual([100, 1])
})
