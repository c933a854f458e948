import { derived, find, refuse, rows, type Row } from '../engine'
import { rounded } from './lines'
import { isApproved, progress, taken as takenOf } from './links'

// What is paid of statements and orders follows from the stored receipts and payments that name them.

export type MoneyDocument = 'Receipt' | 'Payment'

/** What each of them settles; other receivables and payables are told apart by their type. */
export const kinds = {
  Receipt: { statement: 'SalesInvoice', order: 'SalesOrder', billed: 'soldAndCharged', expense: 0 },
  Payment: { statement: 'PurchaseInvoice', order: 'PurchaseOrder', billed: 'boughtAndOwed', expense: 1 },
} as const

const moneyDocuments = Object.keys(kinds) as MoneyDocument[]

/** Something that is owed, with what it charges of each order, and how much one of that is in the order's currency. */
export interface Voucher {
  id: string
  total: number
  orders: [order: string, total: number, rate?: number][]
}

const sum = (lines: Row[], field: string) =>
  rounded(lines.reduce((total, line) => total + (Number(line[field]) || 0), 0))

export const totalOf = (row: Row, name: string) =>
  Number(row[`${name}_Total`]) || sum(row.Details ?? [], `${name}Entry_Total`)

/** The decimals of a document's currency. */
export const digitsOf = (book: string, row: Row, name: string): number =>
  find(book, 'Currency', row[`${name}_Currency`])?.Currency_DecimalDigits ?? 2

/** How much one of a document's currency is in that of its order, by the rates of both. */
export function rateFor(book: string, order: string, id: unknown, document: Row, name: string): number {
  const source = find(book, order, id)
  const [own, other] = [document[`${name}_Currency`], source?.[`${order}_Currency`]]
  if (!own || !other || own === other) return 1
  return (Number(document[`${name}_ExRate`]) || 1) / (Number(source![`${order}_ExRate`]) || 1)
}

/** All that can be written off, statements from the oldest on. */
function vouchers(book: string, name: MoneyDocument): Voucher[] {
  const { statement, order, expense } = kinds[name]
  const others = rows(book, 'Expense')
    .filter((row) => isApproved(row, 'Expense') && Number(row.Expense_Type) === expense)
    .map((row): Voucher => ({
      id: row.F_Id,
      total: totalOf(row, 'Expense'),
      orders: [],
    }))
  const statements = rows(book, statement)
    .filter((row) => isApproved(row, statement))
    .map((row): Voucher => {
      const orders = new Map<string, number>()
      for (const line of row.Details as Row[]) {
        const source = line[`${statement}Entry_Order`]
        if (source)
          orders.set(source, (orders.get(source) ?? 0) + (Number(line[`${statement}Entry_Total`]) || 0))
      }
      return {
        id: row.F_Id,
        total: totalOf(row, statement),
        orders: [...orders].map(([id, total]) => [id, total, rateFor(book, order, id, row, statement)]),
      }
    })
    .reverse()
  return [...statements, ...others]
}

/** The document that a line writes off; lines of vouchers name the order behind it as well. */
export const sourceOf = (name: MoneyDocument, line: Row): string =>
  line[`${name}Entry_Invoice`] || line[`${name}Entry_Expense`] || line[`${name}Entry_Order`] || ''

/** What the lines of documents write off of each source, drafts and refused ones included. */
function named(name: MoneyDocument, documents: Row[]): Map<string, number> {
  const sums = new Map<string, number>()
  for (const line of documents.flatMap((row) => (row.Details ?? []) as Row[])) {
    const source = sourceOf(name, line)
    if (source) sums.set(source, (sums.get(source) ?? 0) + (Number(line[`${name}Entry_VerifyAmount`]) || 0))
  }
  return sums
}

/**
 * What is paid of each voucher and order. An advance on an order counts for the vouchers that charge it, oldest first,
 * and what was paid of a voucher for the orders behind it: so nothing is asked for twice.
 */
export function settle(all: Voucher[], direct: Map<string, number>): Map<string, number> {
  const paid = new Map(direct)
  const advances = new Map(direct)
  const add = (key: string, amount: number) => paid.set(key, rounded((paid.get(key) ?? 0) + amount, 4))
  for (const { id, total, orders } of all) {
    let rest = direct.get(id) ?? 0
    let open = total - rest
    for (const [i, [order, charged, rate = 1]] of orders.entries()) {
      const advance = Math.max(0, Math.min(charged, open, (advances.get(order) ?? 0) / rate))
      advances.set(order, (advances.get(order) ?? 0) - advance * rate)
      open -= advance
      add(id, advance)
      const isLast = i === orders.length - 1
      const part = isLast ? rest : within(rest, charged - advance)
      rest -= part
      add(order, part * rate)
    }
  }
  return paid
}

/** As much of an amount as a limit of the same sign allows. */
const within = (amount: number, limit: number) =>
  amount * limit > 0 ? Math.sign(amount) * Math.min(Math.abs(amount), Math.abs(limit)) : 0

const current = (name: MoneyDocument, counts: (row: Row) => boolean) =>
  derived((book) => settle(vouchers(book, name), named(name, rows(book, name).filter(counts))))
const both = (counts: (row: Row, name: MoneyDocument) => boolean) => ({
  Receipt: current('Receipt', (row) => counts(row, 'Receipt')),
  Payment: current('Payment', (row) => counts(row, 'Payment')),
})
const taken = both(() => true)
const approved = both(isApproved)

/**
 * What is written off of a statement, an order or another voucher, in its own currency: drafts hold their part, too,
 * so that nobody else asks for it.
 */
export const paidOf = (book: string, name: MoneyDocument, source: string) =>
  taken[name](book).get(source) ?? 0

/** How much of that was approved, as the reports count it. */
export const settledOf = (book: string, name: MoneyDocument, source: string) =>
  approved[name](book).get(source) ?? 0

const billed = (name: MoneyDocument) =>
  derived((book) => {
    const sums = new Map<string, number>()
    for (const [order, total, rate = 1] of vouchers(book, name).flatMap(({ orders }) => orders))
      sums.set(order, (sums.get(order) ?? 0) + total * rate)
    return sums
  })
const billedOf = { Receipt: billed('Receipt'), Payment: billed('Payment') }

/** What is owed for a document, in its own currency: for an order, once all of it is billed, what its statements say. */
export function dueOf(book: string, row: Row, name: string): number {
  const money = moneyDocuments.find((money) => kinds[money].order === name)
  const isOpen = (line: Row) =>
    progress(line, `${name}Entry`, takenOf(book, kinds[money!].billed).get(line.F_Id)).waiting
  const lines: Row[] = row.Details ?? []
  const billed = money && !lines.some(isOpen) ? billedOf[money](book).get(row.F_Id) : undefined
  return billed === undefined ? totalOf(row, name) : rounded(billed, digitsOf(book, row, name))
}

export const leftOf = (book: string, row: Row, name: string, paid: number) =>
  rounded(dueOf(book, row, name) - paid, digitsOf(book, row, name))

/** Refuses to take back what a receipt or payment names, be it a draft. Advances on its orders don't count. */
export function refusePaid(book: string, name: MoneyDocument, source: Row) {
  const payer = rows(book, name).find((row) =>
    row.Details.some((line: Row) => sourceOf(name, line) === source.F_Id),
  )
  if (payer) refuse(`已有收付款 ${payer[`${name}_Name`]}，不能反审核`)
}

/** Refuses a document that writes off more of a source than the others, and its own earlier lines, have left. */
export function refuseOverpaid(book: string, name: MoneyDocument, document: Row) {
  const { order, statement, expense } = kinds[name]
  const all = vouchers(book, name)
  const sources = new Map(
    [order, statement, 'Expense'].flatMap((kind) =>
      rows(book, kind)
        .filter((row) => isApproved(row, kind) && Number(row.Expense_Type ?? expense) === expense)
        .map((row) => [row.F_Id, [row, kind]] as const),
    ),
  )
  const others = rows(book, name).filter((row) => row.F_Id !== document.F_Id)
  const lines: Row[] = document.Details ?? []
  lines.forEach((line, i) => {
    const key = sourceOf(name, line)
    if (!key) return
    const [source, kind] =
      sources.get(key) ?? refuse(`源单 ${line[`${name}Entry_OrderName`] ?? ''} 未审核或已被删除`)
    const before = settle(all, named(name, [...others, { Details: lines.slice(0, i) }]))
    const left = leftOf(book, source, kind, before.get(key) ?? 0)
    const wanted = Number(line[`${name}Entry_VerifyAmount`]) || 0
    // returned goods are owed the other way round
    if (wanted * left < 0 || Math.abs(wanted) > Math.abs(left))
      refuse(`${source[`${kind}_Name`]} 只剩 ${left} 未核销，不能超出`)
  })
}
