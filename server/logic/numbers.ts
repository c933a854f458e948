import { now, keptPerBook, refuse, rows, type Functions } from '../engine'
import { entityOf, ownEntities } from '../engine/entity'

/** The letters of each series, by the name that pages ask for. Those of documents and stock bills join by themselves. */
export const series = new Map([
  ['OtherPayment', 'QF'],
  ['OtherReceipt', 'QS'],
  ['PurchaseOrderInvoice', 'CD'],
  ['SalesOrderInvoice', 'XD'],
  ['WorkingOrderClosure', 'WG'],
])

const last = keptPerBook(() => new Map<string, number>())

/** The highest count among stored records whose number begins so. */
const highest = (book: string, start: string) =>
  Math.max(
    0,
    ...ownEntities().flatMap((name) => {
      const field = `${entityOf(name).prefix ?? name}_Name`
      const numbers = rows(book, name).map((row) => String(row[field] ?? ''))
      return numbers.flatMap((text) => (text.startsWith(start) ? Number(text.slice(start.length)) || 0 : []))
    }),
  )

/** A count after the highest one that is stored, never given twice, behind what its codes begin with. */
function next(book: string, start: string, stored: number, digits: number): string {
  const count = Math.max(last(book).get(start) ?? 0, stored) + 1
  last(book).set(start, count)
  return `${start}${String(count).padStart(digits, '0')}`
}

/** The next number of a series: its letters, the day and a count. */
export function nextNumber(book: string, letters: string): string {
  const start = `${letters}${now().slice(2, 10).replaceAll('-', '')}`
  return next(book, start, highest(book, start), 4)
}

/** The next code of an entity: its letters and a count. */
export function nextCode(book: string, entity: string, letters: string, digits: number): string {
  const codes = rows(book, entity).map((row) => String(row[`${entity}_Name`] ?? ''))
  const counts = codes.map((code) => Number(code.startsWith(letters) ? code.slice(letters.length) : 0) || 0)
  return next(book, letters, Math.max(0, ...counts), digits)
}

export const functions: Functions = {
  'api/PSIBase/BatchNo/GetNext': (ask) =>
    nextNumber(
      ask.book,
      series.get(ask.param('BatchNoType')) ?? refuse(`编号规则 ${ask.param('BatchNoType')} 不存在`),
    ),
}
