import { failureText } from '@/api/send'
import { tellOutcome } from '@/api/tellOutcome'
import { askText, type HostPage } from '@/host'
import { currentUser } from '@/session/currentUser'
import { audit, findEntity } from './approval'
import type { AuditEntity } from './progress'

/** What a user says in the approval of a document. */
export function decisions(page: HostPage, { isDone, tellFault } = tellOutcome(page)) {
  /** What was typed last and not sent. */
  let opinion = ''
  return { askForText, decide }

  /**
   * Gives whether `send` succeeded; else the dialog stays open with what was typed, unless `isOffered` finds that there
   * is nothing left to say.
   */
  async function askForText(
    title: string,
    send: (text: string) => Promise<boolean>,
    isOffered = async () => true,
  ) {
    let isSent = false
    await askText({
      title,
      placeholder: '请输入意见(非必填)',
      text: opinion,
      typed: (text) => (opinion = text),
      onOk: async (text) => (isSent = await send(text)) || !(await isOffered()),
    })
    if (isSent) opinion = ''
    return isSent
  }

  /** Sends the user's decision on a document as it was when `seen` was read. `before` may still stop it. */
  function decide(
    seen: AuditEntity | undefined,
    decision: { OrderAudit_ApproverResult: number; OrderAudit_OrderStatus?: string },
    done: string,
    isOffered?: () => Promise<boolean>,
    before?: () => Promise<boolean>,
  ) {
    const send = async (text: string) => {
      const orderId = seen?.OrderAudit_OrderId
      const found = orderId && currentUser().UserId ? await findEntity(orderId) : undefined
      if (found && found.end !== 'answered') {
        tellFault(failureText(found))
        return false
      }
      const entity = found?.data
      // one that is decided already isn't waiting, whoever decided it
      if (!entity?.F_Id || entity.OrderAudit_ApproverResult) {
        page.showMsg('此单据没有等待您处理的审批')
        return false
      }
      // withdrawn, changed and submitted again since: nobody agrees to what he hasn't read
      if (entity.F_Id !== seen?.F_Id) {
        page.showMsg('单据已重新提交，请重新打开查看后再审批')
        return false
      }
      if (before && !(await before())) return false
      const values = { F_Id: entity.F_Id, OrderAudit_ApproverRemark: text, ...decision }
      return isDone(await audit('Edit', values), done, '提交失败')
    }
    return askForText('审批意见', send, isOffered)
  }
}
