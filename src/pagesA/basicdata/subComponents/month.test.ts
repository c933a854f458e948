/*
 * Checks calendar cells, steps by months and ranges of times, mostly at their edges.
 */
import { expect, test } from 'vitest'
import { monthCells, monthsLater, timesOf } from './month'

test.each([
  [2024, 2, 4, 29],
  [2000, 2, 2, 29],
  [2100, 2, 1, 28],
  [2026, 3, 0, 31],
  [2026, 8, 6, 31],
])('%i-%i begins after %i empty cells and has %i days', (year, month, empty, days) => {
  // The index of day 1 is the number of empty cells before it: 0 for March 2026, which begins on a
  // Sunday.
  const cells = monthCells(year, month)
  expect([cells.indexOf(1), cells.at(-1)]).toEqual([empty, days])
})

// One month before 2000-01-15 lies in 1999, so there is no day to give.
test.each([
  ['2027-01-31', 1, '2027-02-28'],
  ['2027-12-05', 1, '2028-01-05'],
  ['2000-01-15', -1, undefined],
  ['2000-02-15', -1, '2000-01-15'],
])('%s and %i months', (day, months, later) => expect(monthsLater(day, months)).toBe(later))

test.each([
  ['08:30 - 17:00', ['08:30', '17:00']],
  ['08:30-17:00', ['08:30', '17:00']],
  ['00:00:00-00:00:00', ['00:00', '00:00']],
  ['全天', undefined],
  ['', undefined],
  ['09:00', undefined],
  ['25:00 - 26:00', undefined],
])('the times of "%s"', (text, times) => expect(timesOf(text)).toEqual(times))
