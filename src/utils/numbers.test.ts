/*
 * Checks the number helpers against tables of inputs and expected results. Text as people type it
 * goes through `plainDigits` and then `readNumber`, while the other tables start from raw values,
 * so that missing, malformed and negative input is covered along with rounding and grouping. The
 * cases are independent of each other and share no state.
 */
import { expect, test } from 'vitest'
import {
  digitUppercase,
  floatMul,
  floatSub,
  formatNum,
  formatThousands,
  plainDigits,
  readNumber,
  showNumber,
  signed,
} from './numbers'

// Without a mode that rounds one way, the binary value decides: 1.45 is held slightly below and
// gives 1.4, while 0.125 is an exact tie and gives 0.13. For "floor", 1.26 is first rounded to
// 1.3, which is too large, so one step is taken off: (13 - 1) / 10 is 1.2.
test.each([
  [['12.5kg'], 12.5],
  [['kg'], 0],
  [[null], 0],
  [[NaN], 0],
  [[2.5, 0], 3],
  [[-2.5, 0], -3],
  [[1.005, 2], 1],
  [[1.45, 1], 1.4],
  [[0.125, 2], 0.13],
  [[1.5, null], 1.5],
  [[0.1 + 0.2], 0.3],
  [[2.345, 2, 'round', false], '2.35'],
  [[1.5, 2, '', false], '1.50'],
  [[-0.001, 2, 'round', false], '0.00'],
  [[1.26, 1, 'floor'], 1.2],
  [[1.24, 1, 'floor'], 1.2],
  [[-1.26, 1, 'ceil'], -1.2],
  [[1.21, 1, 'ceil'], 1.3],
] as [Parameters<typeof formatNum>, number | string][])('formatNum%j is %j', (args, result) => {
  expect(formatNum(...args)).toBe(result)
})

test.each([
  ['1,234,567.5', 1234567.5],
  ['１２，３４５．６', 12345.6],
  ['1。5', 1.5],
  ['￥1,234.50', 1234.5],
])('%s, as typed, is %d', (text, number) => {
  expect(readNumber(plainDigits(text))).toBe(number)
})

// Given 4 decimals, "short" still stops at 3 (1,234.568); given null, it shows up to 4
// (1,234.5679).
test.each([
  ['full', 1234.5, 2, '1,234.5'],
  ['full', -1234, 2, '-1,234'],
  ['full', '12,000', 0, '12,000'],
  ['full', 999.999, 2, '1,000'],
  ['full', -0.5, 0, '-1'],
  ['full', -0.001, 2, '0'],
  ['full', 1200, undefined, '1,200'],
  ['full', 1234567.12345, 5, '1,234,567.12345'],
  ['full', '', 2, '0'],
  ['short', 2.34567, '4', '2.346'],
  ['short', 1234.5678, 4, '1,234.568'],
  ['short', 1234.56789, null, '1,234.5679'],
  ['plain', 4.27, '', '4.27'],
  ['short', -0.001, 2, '0'],
  ['plain', 1230.3, 2, '1230.3'],
  ['plain', 1200, 0, '1200'],
  ['plain', 12.3456, 2, '12.35'],
  ['plain', 71375008.43, 8, '71375008.43'],
  ['full', -671375008.43, 8, '-671,375,008.43'],
  ['plain', 0.00000012, 8, '0.00000012'],
  ['plain', 0.1 + 0.2, 8, '0.3'],
] as const)('%s: %j with %j decimals is %s', (style, value, digits, text) => {
  expect(showNumber(value, digits, style)).toBe(text)
  if (style === 'full') expect(formatThousands(value, digits)).toBe(text)
})

test.each([
  ['+', 5, '+5'],
  ['+', '-1,055.1', '-1,055.1'],
  ['-', '2.50', '-2.50'],
  ['-', -3, '+3'],
] as const)('%s of %j is written %s', (sign, amount, text) => expect(signed(sign, amount)).toBe(text))

// Subtraction takes only text that is wholly a number, so "7 pcs" counts as 0 and 0 - 1 is -1.
test.each([
  [floatSub, 0.3, 0.1, 0.2],
  [floatSub, 1.1, 0.22, 0.88],
  [floatSub, '5.25', '', 5.25],
  [floatSub, '7 pcs', 1, -1],
  [floatSub, undefined, NaN, 0],
  [floatMul, 1.25, '0.4', 0.5],
  [floatMul, 1.1, 3, 3.3],
])('%o of %j and %j is %d', (operation, a, b, result) => {
  expect(operation(a, b)).toBe(result)
})

test.each([
  ['1234.565', '壹仟贰佰叁拾肆元伍角柒分'],
  ['12,000', '壹万贰仟元整'],
  [10.999, '壹拾壹元整'],
  [100.05, '壹佰元零伍分'],
  ['', '零元整'],
])('%j in capital numerals', (amount, text) => {
  expect(digitUppercase(amount, { outSymbol: false })).toBe(text)
})
