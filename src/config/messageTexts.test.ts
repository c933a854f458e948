/*
 * Checks that messageText fills a code's template from the context, and that the messages tab
 * drops the leading name for some codes only.
 */
import { expect, test } from 'vitest'
import { messageText } from './messageTexts'

const context = ['甲', '乙', '丙', '丁', '戊']

// Without a third text, a row expects the same wording in both places.
test.each([
  [2, '甲退出了账套 乙', '退出了账套 乙'],
  [5, '管理员已将账套甲 更名为 乙'],
  [13, '甲提交的乙(丙)已进入审核流程,请留意审批进度变化', '提交的乙(丙)已进入审核流程,请留意审批进度变化'],
  [14, '甲提交的乙(丙)审批进度已更新,请留意', '提交的乙(丙)审批进度已更新,请留意'],
  [17, '甲提交的乙(丙)已被丁拒绝', '提交的乙(丙)已被丁拒绝'],
  [18, '甲撤回了乙(丙)', '撤回了乙(丙)'],
  [19, '甲提交的乙(丙)已被丁退回', '提交的乙(丙)已被丁退回'],
  [100, '甲申请加入账套 乙', '申请加入账套 乙'],
  [102, '乙(丙)被丁退回,需要您重新审批'],
  [103, '您的甲已被丙退回'],
  [200, '甲戊，请尽快处理'],
  ['16', '您提交的甲(乙)已被丙拒绝'],
  [99, ''],
  [null as never, ''],
])('a message of code %s', (code, text, inTab = text) => {
  expect([messageText({ code, context }), messageText({ code, context }, true)]).toEqual([text, inTab])
})

test('a missing element is left out, and what a text contains is no placeholder', () => {
  expect(messageText({ code: 200, context: ['缺料'] })).toBe('缺料，请尽快处理')
  // The replacer function inserts "$&" literally, and its single pass leaves the inserted {1}
  // alone; the absent element 2 gives "()".
  expect(messageText({ code: 18, context: ['$&{1}', '订单'] })).toBe('$&{1}撤回了订单()')
})
