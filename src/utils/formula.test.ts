/*
 * Runs formulas on a sample row and checks the whole answer: message, success flag and calculated
 * row.
 */
import { expect, test } from 'vitest'
import { runCode, type FormulaResult } from './formula'

/**
 * `COMMON_` becomes `SalesOrderEntry_` here, with two fields against one of `StockBillEntry`;
 * `F_Id` and the lower-case names don't count.
 */
const line = {
  F_Id: 'line',
  SalesOrderEntry_Quantity: '3',
  SalesOrderEntry_MQuantity: 0,
  StockBillEntry_Unit: 'unit',
  '1f-length': ' 2.5 ',
  empty: null,
  checked: true,
  name: '长',
}
const run = (formula: string, row: object = line) => {
  let result: FormulaResult | undefined
  runCode(formula, row, (answer) => (result = answer))
  // The callback has run by now, which the compiler can't tell, hence the `!`.
  return result!
}

// Equal operators go from left to right: 2 - 3 - 4 / 2 * 3 is -1 - 6, so x is -7, and y then reads
// that new x. The brackets around '__proto__' make it an own field instead of setting the
// prototype.
test.each([
  ['{{COMMON_MQuantity}} = {{COMMON_Quantity}} * 12', { SalesOrderEntry_MQuantity: 36 }],
  ['{{x}} = ({{COMMON_Quantity}} + 1) * -{{长度★1f-length}} / .5', { x: -20 }],
  ['{{x}} = 2 - 3 - 4 / 2 * 3;\n{{y}} = {{x}} + 5. + 1e2', { x: -7, y: 98 }],
  ['{{x}} = {{empty}} + {{checked}}; {{x}} + 1;;', { x: 1 }],
  ['{{x}} = {{name}} * 2; {{y}} = {{missing}}; {{z}} = 1 / 0', { x: NaN, y: NaN, z: Infinity }],
  ['{{x}} = {{constructor}}; {{__proto__}} = 7; {{y}} = {{__proto__}}', { x: NaN, ['__proto__']: 7, y: 7 }],
  ['', {}],
])('%s', (formula, change) => {
  expect(run(formula)).toEqual({ errMsg: '', succeed: true, calculatedRow: { ...line, ...change } })
})

// Parsing ends before the first statement runs, so `{{x}} = 1` assigns nothing when the statement
// after it is faulty.
test.each([
  ['{{x}} = Quantity * 2', '引用错误: Quantity 未定义'],
  ['{{x}} = 1; {{y}} = {{x}} × 2', '语法错误: 非法或意外的字符'],
  ['{{x}} = "2"', '语法错误: 非法或意外的字符'],
  ['{{x}} = {{y', '语法错误: 非法或意外的字符'],
  ['{{x}} = * 2', '语法错误: 意外的字符 *'],
  ['{{x}} = 2 (3)', '语法错误: 意外的字符 ('],
  ['{{x}} = 2)', '语法错误: 意外的字符 )'],
  ['{{x}} = 2 kg', '语法错误: 意外的标识符'],
  ['{{x}} = (2 +\n3)', '语法错误: 公式不完整'],
  ['{{x}} = 2 {{y}}', '语法错误: 缺少运算符'],
  ['{{x}} + 1 = 2', '语法错误: 等号左边只能是一个字段'],
])('%s fails and changes nothing', (formula, errMsg) => {
  expect(run(formula)).toEqual({ errMsg, succeed: false, calculatedRow: line })
})

// `A1` and `B1` have two fields each and `A1` comes first; `B_Quantity` doesn't count, as a prefix
// needs two characters. In the second row no name qualifies, so the prefix is empty.
test.each([
  [{ rowId: 1, B_Quantity: 2, A1_Quantity: 3, A1_Unit: '', B1_Unit: '', B1_Price: 1 }, 'A1_x'],
  [{ a_b: 1, AB_c: 2 }, '_x'],
])('COMMON_ stands for the prefix of most fields, the first of equals: %o', (row, name) => {
  expect(run('{{COMMON_x}} = 1', row).calculatedRow).toEqual({ ...row, [name]: 1 })
})
