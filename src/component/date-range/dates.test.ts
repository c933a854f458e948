/*
 * Checks the date logic behind the pickers without mounting a component. The shortcut ranges are
 * read under a faked clock, because they depend on today, while the wheels are a pure function of
 * a date, its fields and its limits. Each wheel case compares both the offered texts and the date
 * that remains once an impossible one is corrected.
 */
import { expect, it, vi } from 'vitest'
import { shortcutRanges } from './shortcuts'
import { wheelsAt, type Fields } from './wheels'

it('works the shortcuts out for today', () => {
  // Months count from 0, so this is 30 March, one minute before midnight in local time.
  vi.useFakeTimers({ now: new Date(2024, 2, 30, 23, 59) })
  // A function, so that every call reads the clock anew; the empty range of 全部 joins to ''.
  const ranges = () => Object.fromEntries(shortcutRanges().map(({ value, date }) => [value, date.join(' ')]))
  expect(ranges()).toEqual({
    全部: '',
    今日: '2024-03-30 2024-03-30',
    本月: '2024-03-01 2024-03-30',
    上月: '2024-02-01 2024-02-29',
    最近7天: '2024-03-23 2024-03-30',
    最近30天: '2024-02-29 2024-03-30',
    最近60天: '2024-01-30 2024-03-30',
    本年: '2024-01-01 2024-03-30',
  })
  // On 1 January the last month lies in the year before.
  vi.setSystemTime(new Date(2025, 0, 1))
  expect(ranges()).toMatchObject({ 今日: '2025-01-01 2025-01-01', 上月: '2024-12-01 2024-12-31' })
  vi.useRealTimers()
})

const bounds = { start: '2023-01-01', end: '2024-08-20' }
// Wheels settle from left to right, each narrowing the next. With 2024-08-25 and a `to` of
// 2024-05-20, month 08 falls back to 05, then day 25 to 20.
it.each<[string, string, Fields, Parameters<typeof wheelsAt>[2], string, string]>([
  // what, date, fields, limits, first and last text of each wheel, date shown
  ['bounds in two years', '2024-08-31', 'day', bounds, '2023-2024 01-12 01-31', '2024-08-31'],
  [
    'bounds in one year',
    '2024-05-31',
    'day',
    { start: '2024-03-10', end: '2024-08-20' },
    '2024-2024 03-08 01-31',
    '2024-05-31',
  ],
  [
    '31 January turned to a leap February',
    '2024-02-31',
    'day',
    bounds,
    '2023-2024 01-12 01-29',
    '2024-02-29',
  ],
  ['and to another', '2023-02-31', 'day', bounds, '2023-2024 01-12 01-28', '2023-02-28'],
  [
    'a start in the month of the end',
    '2024-05-10',
    'day',
    { ...bounds, to: '2024-05-20' },
    '2023-2024 01-05 01-20',
    '2024-05-10',
  ],
  [
    'a start in the month before',
    '2024-04-30',
    'day',
    { ...bounds, to: '2024-05-20' },
    '2023-2024 01-05 01-30',
    '2024-04-30',
  ],
  [
    'a start turned past the end',
    '2024-08-25',
    'day',
    { ...bounds, to: '2024-05-20' },
    '2023-2024 01-05 01-20',
    '2024-05-20',
  ],
  [
    'an end in the month of the start',
    '2024-05-31',
    'day',
    { ...bounds, from: '2024-05-20' },
    '2024-2024 05-12 20-31',
    '2024-05-31',
  ],
  [
    'an end turned before the start',
    '2024-01-01',
    'day',
    { ...bounds, from: '2024-05-20' },
    '2024-2024 05-12 20-31',
    '2024-05-20',
  ],
  [
    'months',
    '2024-06',
    'month',
    { start: '2023-11', end: '2024-08', from: '2024-02' },
    '2024-2024 02-12',
    '2024-06',
  ],
])('offers on the wheels: %s', (_, date, fields, limits, offered, shown) => {
  const { columns, date: at } = wheelsAt(date, fields, limits)
  expect(columns.map((column) => `${column[0]}-${column.at(-1)}`).join(' ')).toBe(offered)
  expect(at).toBe(shown)
})
