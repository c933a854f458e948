/*
 * Computes a profit table for one month and for the year up to it. Approved receivables and
 * payables and the lines of cash documents are first brought into one common shape; the handler
 * then filters that list by month, side and item. The rows are total income with its items, total
 * spending with its items, and the difference.
 */
import { rows, type Functions, type Row } from '../engine'
import { charged } from './balances'
import { rounded } from './lines'

// What was earned in a month and since January. Receipts and payments settle it and don't count again.

interface Amount {
  isIncome: boolean
  item: string
  /**
   * Year and month as text, such as "2024-05", so comparing strings also compares time.
   */
  month: string
  amount: number
}

/**
 * A cash line pointing the same way as its document is left out; the others take their side from
 * the document's direction.
 */
const amounts = (book: string): Amount[] => [
  ...(['Receipt', 'Payment'] as const).flatMap((money) =>
    charged(book, money)
      .filter((one) => one.isApproved)
      .map((one) => ({
        isIncome: money === 'Receipt',
        item: one.kind,
        month: one.date.slice(0, 7),
        amount: one.amount[1],
      })),
  ),
  ...rows(book, 'Cash')
    .filter((row) => String(row.Cash_Status) === '11500')
    .flatMap((row) =>
      (row.Details as Row[])
        .filter((line) => line.CashEntry_Direction !== row.Cash_Direction)
        .map((line) => ({
          isIncome: row.Cash_Direction > 0,
          item: line.CashEntry_Nick,
          month: row.Cash_DateTime.slice(0, 7),
          amount: Number(line.CashEntry_Amount) || 0,
        })),
    ),
]

const income = (some: Amount[]) => some.filter((one) => one.isIncome)
const spending = (some: Amount[]) => some.filter((one) => !one.isIncome)
const sum = (some: Amount[]) => rounded(some.reduce((total, one) => total + one.amount, 0))

export const functions: Functions = {
  'api/SystemManager/Print/GetProfit'({ book, param }) {
    // A full date works too: "2024-05-31" is cut to "2024-05", and the months from "2024-01" to
    // "2024-05" are kept.
    const month = String(param('keyValue')).slice(0, 7)
    const year = amounts(book).filter((one) => one.month <= month && one.month >= `${month.slice(0, 4)}-01`)
    // The same calculation runs twice, on the month's amounts and on the year's.
    const row = (项目: string, worth: (some: Amount[]) => number): Row => ({
      项目,
      本月金额: worth(year.filter((one) => one.month === month)),
      本年累计: worth(year),
    })
    // Items are collected from the whole year, so one without an amount this month still gets a
    // row, with 0 for the month.
    const group = (title: string, side: typeof income) => [
      row(title, (some) => sum(side(some))),
      ...[...new Set(side(year).map((one) => one.item))].map((item) =>
        row(item, (some) => sum(side(some).filter((one) => one.item === item))),
      ),
    ]
    return [
      ...group('收入', income),
      ...group('支出', spending),
      row('利润', (some) => rounded(sum(income(some)) - sum(spending(some)))),
    ]
  },
}
