import { floatMul } from '../../src/utils/numbers'
import { derived, find, rows, type Row } from '../engine'
import { billLines } from '../entities/billLines'
import { outsourcing } from '../entities/purchaseOrders'
import { nickOf, rounded } from './lines'
import { isApproved } from './links'
import { dueOf, kinds, leftOf, paidOf, sourceOf, totalOf, type MoneyDocument } from './settlement'

// What customers owe and what suppliers are owed, movement by movement. All reports on it are made of these.

/** An amount in the document's currency, and the same in the base currency. */
export type Money = readonly [own: number, base: number]

export const plus = (...all: Money[]): Money => [
  rounded(all.reduce((sum, [own]) => sum + own, 0)),
  rounded(all.reduce((sum, [, base]) => sum + base, 0)),
]
export const minus = ([own, base]: Money): Money => [-own, -base]

/** To the cent what pages show for it: half a cent counts. */
const inBoth = (amount: unknown, rate: number): Money => [
  Number(amount) || 0,
  rounded(floatMul(amount, rate)),
]

export interface Movement {
  document: Row
  /** the name of its entity */
  name: string
  /** what users call it */
  kind: string
  partner: string
  currency: string
  date: string
  isApproved: boolean
  amount: Money
}

const of = (row: Row, name: string, ...fields: string[]) =>
  fields.map((field) => row[`${name}_${field}`]).find(Boolean) ?? ''

const rateOf = (row: Row, name: string) => Number(row[`${name}_ExRate`]) || 1

const movement = (row: Row, name: string, kind: string, total = totalOf(row, name)): Movement => ({
  document: row,
  name,
  kind,
  partner: of(row, name, 'Partner', 'Customer', 'Supplier'),
  currency: of(row, name, 'Currency'),
  date: of(row, name, 'DateTime', 'Date').slice(0, 10),
  isApproved: isApproved(row, name),
  amount: inBoth(total, rateOf(row, name)),
})

const titles: Record<string, string> = {
  SalesInvoice: '销售对账单',
  SalesOrder: '销售订单',
  PurchaseInvoice: '采购对账单',
  PurchaseOrder: '采购订单',
}
const titleOf = (row: Row, name: string) =>
  row.PurchaseOrder_Type === outsourcing ? '委外订单' : titles[name]!

/** What statements, or orders in their place, and other receivables or payables have charged. */
export function charged(book: string, money: MoneyDocument, byOrder = false): Movement[] {
  const { statement, order, expense } = kinds[money]
  const name = byOrder ? order : statement
  return [
    ...rows(book, name).map((row) => movement(row, name, titleOf(row, name), dueOf(book, row, name))),
    ...rows(book, 'Expense')
      .filter((row) => Number(row.Expense_Type) === expense)
      .map((row) => movement(row, 'Expense', expense ? '其他应付单' : '其他应收单')),
  ]
}

/** Deliveries as far as no statement has them yet. */
export const unbilled = (book: string): Movement[] =>
  billLines(book)
    .filter((line) => String(line.StockBillType) === '100100' && String(line.StockBillStatus) === '11500')
    .filter((line) => line.StockBillEntryUnInvoiceTotal)
    .map((line) => {
      const bill = find(book, 'StockBill', line.StockBillId)!
      const row = { ...bill, StockBill_Customer: bill.StockBill_Receiver }
      return movement(row, 'StockBill', '销售出库单', line.StockBillEntryUnInvoiceTotal)
    })

/** A line of a receipt or payment: what it writes off, discount included, and the money alone. */
export interface Settled extends Movement {
  line: Row
  money: Money
  /** it is paid for an order, or for nothing in particular */
  isAdvance: boolean
}

/** An order is one debt with its statements: deposits on it are paid for them. */
function debtOf({ document, name }: Movement): string {
  const orders = ((document.Details ?? []) as Row[]).map((line) => line[`${name}Entry_Order`])
  return orders.find(Boolean) ?? document.F_Id
}

/** Pays debts in the base currency, of which rounding leaves a cent now and then: the last payment takes that, too. */
function payer(vouchers: Movement[]) {
  const debts = new Map<string, { cents: number; exact: number }>()
  function owe(source: Movement, [own, base]: Money): number {
    const debt = debts.get(debtOf(source)) ?? { cents: 0, exact: 0 }
    debts.set(debtOf(source), debt)
    debt.cents += base
    debt.exact += own * rateOf(source.document, source.name)
    return rounded(debt.cents - rounded(debt.exact))
  }
  for (const one of vouchers) owe(one, one.amount)
  return (source: Movement, amount: Money, isLast: boolean): Money => {
    const rest = owe(source, minus(amount))
    if (!isLast || !rest) return amount
    owe(source, [0, -rest])
    return plus(amount, [0, rest])
  }
}

const settledBy = (money: MoneyDocument) =>
  derived((book): Settled[] => {
    const { statement, order } = kinds[money]
    const sources = new Map(
      [statement, 'Expense', order].flatMap((name) =>
        rows(book, name).map((row) => [row.F_Id, movement(row, name, '')] as const),
      ),
    )
    const pay = payer([...sources.values()].filter((one) => one.isApproved && one.name !== order))
    // the oldest first
    const lines = rows(book, money)
      .flatMap((row) =>
        ((row.Details ?? []) as Row[]).map((line) => ({
          row,
          line,
          source: sources.get(sourceOf(money, line)),
        })),
      )
      .reverse()
    const last = new Map(
      lines.flatMap(({ line, source }) =>
        source ? [source.document.F_Id, debtOf(source)].map((key) => [key, line] as const) : [],
      ),
    )
    const isPaidBy = (line: Row, { document, name }: Movement) =>
      last.get(document.F_Id) === line && !leftOf(book, document, name, paidOf(book, money, document.F_Id))
    return lines
      .map(({ row, line, source }) => {
        const own = (field: string) => line[`${money}Entry_${field}`]
        const head = movement(row, money, money === 'Receipt' ? '收款单' : '付款单', 0)
        const currency = source?.currency || own('OriCurrency') || own('Currency') || head.currency
        // at the rate at which it is owed: so nothing is left of what was paid
        const rate = source
          ? rateOf(source.document, source.name)
          : Number(find(book, 'Currency', currency)?.Currency_ExRate) || 1
        const amount = inBoth(own('VerifyAmount'), rate)
        return {
          ...head,
          partner: source?.partner || head.partner,
          currency,
          line,
          amount: source ? pay(source, amount, isPaidBy(line, source)) : amount,
          money: inBoth(own('ReceiveAmount'), rate),
          isAdvance: !source || source.name === order,
        }
      })
      .reverse()
  })

/** The lines of all receipts or payments. */
export const settled = { Receipt: settledBy('Receipt'), Payment: settledBy('Payment') }

/** The names that a report shows beside a movement. */
export function headOf(book: string, { document, name }: Movement) {
  const biller = find(book, 'User', of(document, name, 'Biller'))
  return {
    Organization_Nick: nickOf(book, 'Department', biller?.User_Department),
    Department_Nick: nickOf(book, 'Department', of(document, name, 'Department')),
    Biller: biller?.User_Nick ?? '',
  }
}
