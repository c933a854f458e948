import { failureText, type Outcome } from '@/api/send'
import { askText, type HostPage } from '@/host'
import { storage } from '@/platform'
import { approvalUser, audit, findEntity } from './approval'

/** How the actions of a document end, and what a user says in its approval. */
export function decisions(page: HostPage) {
  /** What was typed last and not sent. */
  let opinion = ''
  return { isDone, askForText, decide }

  /** Shows how an action ended, and lets the lists know of a change. */
  function isDone<T>(
    outcome: Outcome<T>,
    text = '',
    failure = '',
  ): outcome is Extract<Outcome<T>, { end: 'answered' }> {
    if (outcome.end !== 'answered') page.showMsg(failureText(outcome, failure))
    else {
      storage.set('changeOrder', true)
      page.showMsg(text, 'success')
    }
    return outcome.end === 'answered'
  }

  /** Gives whether `send` succeeded; else the dialog stays open with what was typed. */
  async function askForText(title: string, send: (text: string) => Promise<boolean>) {
    let sending = Promise.resolve(false)
    await askText({
      title,
      placeholder: '请输入意见(非必填)',
      text: opinion,
      onOk(text) {
        opinion = text
        return (sending = send(text))
      },
    })
    // it may have been cancelled with the request on its way
    const isSent = await sending
    if (isSent) opinion = ''
    return isSent
  }

  /** Sends the user's decision on a document. `before` may still stop it. */
  function decide(
    orderId: string,
    decision: { OrderAudit_ApproverResult: number; OrderAudit_OrderStatus?: string },
    done: string,
    before?: () => Promise<boolean>,
  ) {
    return askForText('审批意见', async (text) => {
      const found = approvalUser().UserId ? await findEntity(orderId) : undefined
      if (found && found.end !== 'answered') return isDone(found)
      const entity = found?.data
      // one that is decided already isn't waiting, whoever decided it
      if (!entity?.F_Id || entity.OrderAudit_ApproverResult) {
        page.showMsg('此单据没有等待您处理的审批')
        return false
      }
      if (before && !(await before())) return false
      const values = { F_Id: entity.F_Id, OrderAudit_ApproverRemark: text, ...decision }
      return isDone(await audit('Edit', values), done, '提交失败')
    })
  }
}
