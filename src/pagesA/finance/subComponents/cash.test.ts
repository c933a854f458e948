// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { Row } from '@/utils/records'
import { cashBody, documentIn, faultIn, newLines, totalOf, withItem } from './cash'

const item = (amount: unknown, nick = '差旅费', direction: unknown = -1): Row => ({
  CashEntry_Amount: amount,
  CashEntry_Nick: nick,
  CashEntry_FeeType: 'F01',
  CashEntry_Direction: direction,
})
/**
 * It has no amount of its own, since `faultIn` and `cashBody` use the total of the items instead.
 */
const account = (nick = '现金', direction: unknown = 1): Row => ({
  CashEntry_Nick: nick,
  CashEntry_PayType: 'A01',
  CashEntry_Direction: direction,
})
const income = (...Details: Row[]) => ({ Cash_Direction: 1, Details })

test('a new item stands in front of the account, also where directions were chosen', () => {
  const places = (direction: unknown, lines: Row[]) => {
    const added = withItem({ Cash_Direction: direction, Details: lines })
    // Old lines stay the same objects, so each shows its former index.
    return added.map((line) => (lines.includes(line) ? lines.indexOf(line) : 'new'))
  }
  expect(places(1, [item(1), item(2), account()])).toEqual([0, 1, 'new', 2])
  expect(places(1, [account(), item(1)])).toEqual(['new', 0, 1])
  // A chosen direction is a text; were it not compared as a number, the account wouldn't be found
  // and the new item would land at 0.
  expect(places('-1', newLines('-1'))).toEqual([0, 'new', 1])
})

test('the account has the exact total of the items, whatever it had before', () => {
  // Plain addition of 0.1 and 0.2 would give 0.30000000000000004; null counts as 0, and the
  // account's 99 is left out.
  const document = income(item('0.10'), item(0.2), item(null), { ...account(), CashEntry_Amount: 99 })
  expect(totalOf(document)).toBe(0.3)
  expect(cashBody(document).Details!.map((line) => [line.CashEntry_Amount, line.CashEntry_Type])).toEqual([
    [0.1, 'F01'],
    [0.2, 'F01'],
    [0, 'F01'],
    [0.3, 'A01'],
  ])
})

// Faults are gathered in the order of the lines, so swapping two faulty items swaps the message.
// The text '0.00' isn't empty and passes on its own line; alone it makes a total of 0, which fails
// at the account.
test.each([
  [income(item('12.50'), account()), undefined],
  [income(item(''), item(5, ''), account()), '请选择项目和账户'],
  [income(item(5, ''), item(null), account()), '请输入金额'],
  // an emptied amount passes, as long as the others come to something
  [income(item('0.00'), item(5), account()), undefined],
  [income(item('0.00'), account()), '请输入金额'],
  [income(item(5), account('')), '请选择项目和账户'],
])('the last faulty line tells what is missing: %#', (document, fault) => {
  expect(faultIn(document)).toBe(fault)
})

test('what was added is found by its number alone', () => {
  const row = (Cash_Id: string, Cash_Name?: string, BillType = '日常收支') => ({
    Cash_Id,
    Cash_Name,
    BillType,
  })
  // Repeated rows of one document count once, as their ids go into a set.
  expect(documentIn([row('b', 'SZ12'), row('a', 'SZ1'), row('a', 'SZ1')], 'SZ1')).toBe('a')
  expect(documentIn([row('p', 'SZ1', '付款单')], 'SZ1')).toBe(undefined)
  // A row without a number is taken as a match, so only a single id among such rows is trusted.
  expect(documentIn([row('a'), row('a')], 'SZ1')).toBe('a')
  expect(documentIn([row('a'), row('b')], 'SZ1')).toBe(undefined)
})
