export type Fields = 'year' | 'month' | 'day'

/** How long a date is at each granularity: "2024", "2024-05", "2024-05-20". */
export const lengthOf = { year: 4, month: 7, day: 10 }

export interface Limits {
  /** The bounds of the picker. They limit years, and months when both lie in one year, but never days. */
  start: string
  end: string
  /** The other end of the range, which the date must not pass; none while it isn't set. */
  from?: string
  to?: string
}

/** The texts on each wheel while they show a date, and the date that they can show: the nearest one. */
export function wheelsAt(date: string, fields: Fields, { start, end, from = '', to = '' }: Limits) {
  const oneYear = start.length > 4 && end.length > 4 && start.slice(0, 4) === end.slice(0, 4)
  const offered = [
    () => numbers(start.slice(0, 4), end.slice(0, 4)),
    () => (oneYear ? numbers(start.slice(5, 7), end.slice(5, 7)) : numbers('01', '12')),
    (month: string) => numbers('01', daysOf(month)),
  ]
  const wanted = date.split('-')
  const columns: string[][] = []
  let shown = ''
  for (const texts of offered.slice(0, { year: 1, month: 2, day: 3 }[fields])) {
    const under = shown && `${shown}-`
    const fits = (text: string) =>
      under + text >= from.slice(0, under.length + text.length) &&
      (!to || under + text <= to.slice(0, under.length + text.length))
    const column = texts(shown).filter(fits)
    const want = wanted[columns.length] ?? ''
    shown = under + (column.findLast((text) => text <= want) ?? column[0] ?? want)
    columns.push(column)
  }
  return { columns, date: shown }
}

/** "01" to "12", or "2023" to "2025". */
const numbers = (first: string, last: string) =>
  Array.from({ length: Math.max(0, +last - +first + 1) }, (_, index) =>
    String(+first + index).padStart(first.length, '0'),
  )

const daysOf = (month: string) => String(new Date(+month.slice(0, 4), +month.slice(5, 7), 0).getDate())
