import { toast, type HostPage } from '@/host'
import { tellChange } from '@/session/changes'
import { isLoginOpen } from '@/session/toLogin'
import { isOver, sessionRefused } from './askErp'
import { failureText, mayBeDone, type Outcome } from './send'

const lapsed = '登录已失效，操作未完成'
/** For who has left the page after a lost answer. */
export const maybeSaved = '可能已经保存，请到列表中核对'

/**
 * Tells on a page how its changes end, and lets the lists know; a user who has left the page learns of it where he is.
 * `changed` hears of each change first, and whether it is sure: after a lost answer it isn't.
 */
export function tellOutcome(page: HostPage, changed?: (isSure: boolean) => void) {
  return { isDone, tellFault }

  function isDone<T>(
    outcome: Outcome<T>,
    text = '',
    ownText = '',
  ): outcome is Extract<Outcome<T>, { end: 'answered' }> {
    const isAnswered = outcome.end === 'answered'
    if (mayBeDone(outcome)) changed?.(isAnswered)
    // what a refusal is about, the lists may still show otherwise; a refused session is about nothing that they show
    if (!sessionRefused(outcome)) tellChange()
    if (!isAnswered) {
      // the success that may still show is that of another change
      page.msg = ''
      tellFault(faultOf(outcome, ownText))
    } else if (page.closed) toast(`${page.title}：${text || '操作成功'}`, { isOutcome: true })
    else if (text) page.showMsg(text, 'success')
    return isAnswered
  }

  function faultOf(outcome: Outcome<unknown>, ownText: string) {
    if (sessionRefused(outcome)) return lapsed
    if (page.closed && mayBeDone(outcome)) return maybeSaved
    // without an answer nobody knows that it failed
    return failureText(outcome, outcome.end === 'refused' ? ownText : '')
  }

  function tellFault(fault: string) {
    const text = isOver(fault) ? lapsed : fault
    if (page.closed || isLoginOpen()) toast(`${page.title}：${text}`, { isOutcome: true })
    else page.showMsg(text)
  }
}
