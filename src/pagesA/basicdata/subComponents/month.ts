import dayjs from 'dayjs'

/** The cells of a month, Sunday first: nothing before its first day, then its days. */
export function monthCells(year: number, month: number): (number | undefined)[] {
  const first = dayjs(new Date(year, month - 1))
  return [
    ...Array.from({ length: first.day() }, () => undefined),
    ...Array.from({ length: first.daysInMonth() }, (_, day) => day + 1),
  ]
}

/** The same day so many months later, or the last one of a shorter month; nothing before the year 2000. */
export function monthsLater(day: string, months: number): string | undefined {
  const later = dayjs(day).add(months, 'month')
  return later.year() < 2000 ? undefined : later.format('YYYY-MM-DD')
}

/** A day, or the month of one, as the server takes it: without zeros. */
export const plainDate = (date: string) => date.split('-').map(Number).join('-')

const time = '(?:[01]\\d|2[0-3]):[0-5]\\d'
const range = new RegExp(`^\\s*(${time})(?::\\d\\d)?\\s*-\\s*(${time})(?::\\d\\d)?\\s*(?:-|$)`)
/** Start and end of "08:30 - 17:00"; nothing where a text is no range of times. */
export const timesOf = (text: string): string[] | undefined => range.exec(text)?.slice(1)
