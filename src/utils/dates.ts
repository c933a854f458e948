import dayjs from 'dayjs'

const day = 'YYYY-MM-DD'
const moment = 'YYYY-MM-DD HH:mm:ss'

/** Today, or for "miao" this second, as text; '' for any other kind. */
export const today = (kind = 'day'): string =>
  kind === 'day' ? dayjs().format(day) : kind === 'miao' ? getShijian() : ''

export const getShijian = (): string => dayjs().format(moment)

/** The dates from which shortcuts such as "this month" are made, as they are at the time of the call. */
export function getBaseTime() {
  const now = dayjs()
  return {
    nowDate: now.format(day),
    s3: now.format(day),
    last: daysBack(1),
    seven: daysBack(7),
    thirty: daysBack(30),
    sixty: daysBack(60),
    beignmonth: now.startOf('month').format(day),
    lastmonthend: now.startOf('month').subtract(1, 'day').format(day),
    lastmonth: now.startOf('month').subtract(1, 'month').format(day),
    curYear: now.startOf('year').format(day),
    todayyear: now.year(),
    todaymonth: now.format('MM'),
    todayday: now.format('DD'),
  }
}

/** From so many days ago until today, as the date filters of lists take it. */
export const lastDays = (days: number): [from: string, until: string] => [daysBack(days), daysBack(0)]

const daysBack = (days: number) => dayjs().subtract(days, 'day').format(day)

/** The day so many days after a date; '' when that is none. */
export function addDays(date: unknown, days: number): string {
  const found = dayjs(String(date || ''))
  return found.isValid() ? found.add(days, 'day').format(day) : ''
}

/** Whole days from a to b, also across a change of the clocks; NaN when one of them is no date. */
export const getDiffDay = (a: unknown, b: unknown): number => between(a, b, 'day')

/** Whole seconds from a to b; NaN when one of them is no date. */
export const getDiffSeconds = (a: unknown, b: unknown): number => between(a, b, 'second')

/** How long ago a moment is, in whole minutes, such as "1天5分钟"; '' below one, and for a moment to come. */
export function waitingText(since: unknown): string {
  const minutes = Math.floor(getDiffSeconds(since, getShijian()) / 60)
  if (!(minutes > 0)) return ''
  const parts: [number, string][] = [
    [Math.floor(minutes / 1440), '天'],
    [Math.floor(minutes / 60) % 24, '小时'],
    [minutes % 60, '分钟'],
  ]
  return parts.map(([count, unit]) => (count ? count + unit : '')).join('')
}

// as text, since the library takes an absent date for now
const between = (a: unknown, b: unknown, unit: 'day' | 'second') =>
  Math.floor(dayjs(String(b)).diff(String(a), unit, true))
