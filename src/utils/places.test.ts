/*
 * Checks how a line's new quantity is shared among its places.
 */
import { expect, test } from 'vitest'
import { spread } from './places'

// Differences of rounded running totals keep the sum: five equal parts of 3 reach 1, 1, 2, 2, 3.
test.each([
  [[4, 2], 3, [2, 1]],
  [[5, 2], 3, [2, 1]],
  [[2.5, 2.5], 1, [0.5, 0.5]],
  [[1, 1, 1, 1, 1], 3, [1, 0, 1, 0, 1]],
  [[200], 5, [5]],
  [['', ''], 5, [5, 0]],
  [[4, 2], 0, [4, 2]],
])('a line that lay as %j is %d now', (before, quantity, after) => {
  const name = 'StockBillEntryPlaceDetail_Quantity'
  const places = before.map((part) => ({ [name]: part }))
  expect(spread(places, quantity).map((place) => place[name])).toEqual(after)
})
