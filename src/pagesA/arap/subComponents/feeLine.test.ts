/*
 * Types numbers into a fresh fee line one after another and compares what `feeNumbers` leaves in
 * it.
 */
import { expect, test } from 'vitest'
import { feeNumbers, newFeeLine, type FeeNumber } from './feeLine'

test('tax, rate and total of a fee line follow what was typed', () => {
  const typed = (...steps: [FeeNumber, unknown][]) => {
    const line = steps.reduce(
      (line, [name, value]) => ({ ...line, ...feeNumbers(line, name, value) }),
      newFeeLine(),
    )
    // Expected arrays read rate, amount, tax, total.
    return ['TaxRate', 'Amount', 'Tax', 'Total'].map((name) => line[`ExpenseEntry_${name}` as never])
  }
  expect(typed(['Amount', 100], ['TaxRate', 13])).toEqual([13, 100, 13, 113])
  expect(typed(['Amount', 100], ['TaxRate', 13], ['Tax', 12.5])).toEqual([12.5, 100, 12.5, 112.5])
  expect(typed(['TaxRate', 6], ['Amount', 33.33])).toEqual([6, 33.33, 2, 35.33])
  // 0.2 on 0.1 is a rate of 200, and the total must be 0.3 without a floating-point tail.
  expect(typed(['Amount', 0.1], ['Tax', 0.2])).toEqual([200, 0.1, 0.2, 0.3])
  expect(typed(['Amount', 100], ['Total', 120])).toEqual([0, 120, 0, 120])
  // 100 / 1.13 rounds to 88.5, and the tax is the remainder, 11.5.
  expect(typed(['TaxRate', 13], ['Total', 100])).toEqual([13, 88.5, 11.5, 100])
  // Without an amount the typed rate stays.
  expect(typed(['TaxRate', 13], ['Tax', 5])).toEqual([13, 0, 5, 5])
  expect(typed(['TaxRate', 13], ['Amount', 100], ['Amount', ''])).toEqual([13, 0, 0, 0])
})
