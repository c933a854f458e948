/*
 * Sets a fake clock before each test and gives the real one back afterwards, so that the shortcuts
 * and waiting times, which read the time at the call, can be compared with fixed texts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getBaseTime, getDiffDay, getDiffSeconds, lastDays, today, waitingText } from './dates'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('the shortcuts are those of the moment they are asked for', () => {
  // Months count from 0, so this is 7 March of a leap year, and seven days back is 29 February.
  vi.setSystemTime(new Date(2024, 2, 7, 9, 5, 3))
  expect([today(), today('miao'), today('week')]).toEqual(['2024-03-07', '2024-03-07 09:05:03', ''])
  expect(getBaseTime()).toEqual({
    nowDate: '2024-03-07',
    s3: '2024-03-07',
    last: '2024-03-06',
    seven: '2024-02-29',
    thirty: '2024-02-06',
    sixty: '2024-01-07',
    beignmonth: '2024-03-01',
    lastmonthend: '2024-02-29',
    lastmonth: '2024-02-01',
    curYear: '2024-01-01',
    todayyear: 2024,
    todaymonth: '03',
    todayday: '07',
  })
  expect(lastDays(30)).toEqual(['2024-02-06', '2024-03-07'])
})

// Covers days that the month before lacks and the turn of the year. From 2024-05-31 the code goes
// to 1 May first, then one day back to 2024-04-30.
test.each([
  ['2024-05-31', '2024-04-01', '2024-04-30'],
  ['2023-03-30', '2023-02-01', '2023-02-28'],
  ['2024-01-15', '2023-12-01', '2023-12-31'],
])('last month on %s', (date, first, last) => {
  vi.setSystemTime(new Date(`${date}T23:30:00`))
  expect(getBaseTime()).toMatchObject({ nowDate: date, lastmonth: first, lastmonthend: last })
})

// From noon to 11:00 two days later is 47 hours, which is floored to 1 day.
test.each([
  [getDiffDay, '2024-02-28', '2024-03-01', 2],
  [getDiffDay, '2024-03-01', '2024-02-28', -2],
  // the clocks went forward between these two
  [getDiffDay, '1986-05-03', '1986-05-05', 2],
  [getDiffDay, '2024-03-01 12:00:00', '2024-03-03 11:00:00', 1],
  [getDiffDay, '2024-03-01', undefined, NaN],
  [getDiffDay, '', '2024-03-01', NaN],
  [getDiffSeconds, '2024-03-01 23:59:58', '2024-03-02 00:00:03', 5],
])('%o from %j to %j is %d', (difference, from, to, result) => {
  // `toBe` compares as `Object.is` does, so an expected NaN matches.
  expect(difference(from, to)).toBe(result)
})

// The first wait is 1445 whole minutes: 1 day, 0 hours, which are left out, and 5 minutes.
test.each([
  ['2024-03-06 11:54:30', '1天5分钟'],
  ['2024-03-07 10:00:00', '2小时'],
  ['2024-03-07 11:59:20', ''],
  // a server whose clock is ahead
  ['2024-03-07 12:03:00', ''],
  [undefined, ''],
])('somebody who came at %j waits %j', (since, text) => {
  vi.setSystemTime(new Date('2024-03-07T12:00:00'))
  expect(waitingText(since)).toBe(text)
})
