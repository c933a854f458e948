import type { TalkContent } from '@/utils/talks'

/** What a message says, by its code. {n} is element n of its context; the first one names its group. */
const texts: Record<number, string> = {
  0: '您已成功加入账套 {0},请刷新页面查看',
  1: '{0} 的管理员拒绝了您的加入申请',
  2: '{0}退出了账套 {1}',
  3: '您已被移出账套 {0}',
  4: '账套 {0} 已解散',
  5: '管理员已将账套{0} 更名为 {1}',
  6: '您已成为账套 {0} 的管理员',
  7: '{0} 的管理员已变更为 {1}',
  11: '您的表单{0}({1})已审核完成',
  12: '您的表单{0}({1})已提交成功,请等待审核',
  13: '{0}提交的{1}({2})已进入审核流程,请留意审批进度变化',
  14: '{0}提交的{1}({2})审批进度已更新,请留意',
  15: '您提交的{0}({1})审批进度已更新,请留意',
  16: '您提交的{0}({1})已被{2}拒绝',
  17: '{0}提交的{1}({2})已被{3}拒绝',
  18: '{0}撤回了{1}({2})',
  19: '{0}提交的{1}({2})已被{3}退回',
  20: '与您相关的{0}({1}){2}已{3},请留意',
  100: '{0}申请加入账套 {1}',
  101: '{1}({2})需要您的审批',
  102: '{1}({2})被{3}退回,需要您重新审批',
  103: '您的{0}已被{2}退回',
  200: '{0}{4}，请尽快处理',
}
/** They begin with whoever acted, who stands in the title of a row of the messages tab. */
const titled = [2, 13, 14, 17, 18, 19, 100]

/** The text of a message, in its conversation or in the messages tab; '' for an unknown code. */
export function messageText({ code, context }: TalkContent, inTab = false): string {
  const known = Number.parseInt(String(code))
  const text = texts[known] ?? ''
  const shown = inTab && titled.includes(known) ? text.replace('{0}', '') : text
  return shown.replace(/\{(\d)\}/g, (_, n) => String(context[n] ?? ''))
}
