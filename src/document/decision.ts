import { failureText, mayBeDone } from '@/api/send'
import { tellOutcome } from '@/api/tellOutcome'
import { askText, type HostPage } from '@/host'
import { currentUser } from '@/session/currentUser'
import { audit, findEntity } from './approval'
import type { AuditEntity } from './progress'

/** What is decided on, as its page reads and shows it. */
export interface Signed {
  /** The approval that is shown with it. */
  entity?: AuditEntity
  /** Reads it, and gives whether it says what the page shows. Fails where it can't be read. */
  isUnchanged(): Promise<boolean>
  /** Reads it with its approval, shows both, and tells the text; without one that somebody else has changed it. */
  showAnew(text?: string): Promise<unknown>
  /** Stores what the user has entered himself; gives whether it is. */
  saveOwn?(): Promise<boolean>
}

/** Why there is nothing to decide any more on what was read: first, and once it is shown anew. */
interface News {
  told: string
  shown?: string
}
const noneWaits: News = { told: '此单据没有等待您处理的审批', shown: '' }
const resubmitted: News = {
  told: '单据已重新提交，审批未提交',
  shown: '单据已重新提交，现已刷新，请核对后再审批',
}
const changed: News = { told: '他人已更改，审批未提交' }

const isSame = (found: AuditEntity | null, sent: AuditEntity) =>
  found?.F_Id === sent.F_Id && found?.OrderAudit_ApproverResult === sent.OrderAudit_ApproverResult

/** One that is decided already isn't waiting, whoever decided it; what was sent back to the user is. */
const isOpen = (found: AuditEntity | null): found is AuditEntity =>
  !!found?.F_Id && [0, 4].includes(Number(found.OrderAudit_ApproverResult ?? 0))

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

  /**
   * Sends the user's decision on what he has read. Where that has changed since, nothing is sent: it is shown anew, and
   * only a new decision counts.
   */
  async function decide(
    { entity, isUnchanged, showAnew, saveOwn }: Signed,
    decision: { OrderAudit_ApproverResult: number; OrderAudit_OrderStatus?: string },
    done: string,
  ) {
    const { F_Id, OrderAudit_OrderId: orderId } = entity ?? {}
    let news: News | undefined
    if (await askForText('审批意见', send, async () => !news)) return true
    if (news && !page.closed) await showAnew(news.shown)
    return false

    async function send(text: string) {
      try {
        news = await findNews()
      } catch (failure) {
        tellFault(failureText(failure))
        return false
      }
      if (news) tellFault(news.told)
      if (news || (saveOwn && !(await saveOwn()))) return false
      const values = { F_Id, OrderAudit_ApproverRemark: text, ...decision }
      const sent = await audit('Edit', values)
      if (isDone(sent, done, '提交失败')) return true
      if (mayBeDone(sent)) {
        // the answer alone may have been lost
        const found = await findEntity(orderId!)
        if (found.end === 'answered' && isSame(found.data, values)) return isDone(found, done)
      }
      // without an answer nobody knows better
      news = await findNews().catch(() => undefined)
      return false
    }

    async function findNews(): Promise<News | undefined> {
      if (!orderId || !currentUser().UserId) return noneWaits
      const found = await findEntity(orderId)
      if (found.end !== 'answered') throw found
      if (!isOpen(found.data)) return noneWaits
      // withdrawn and submitted again, though it may look the same
      if (found.data.F_Id !== F_Id) return resubmitted
      // the last thing that is asked: another approver of the same step may be at work
      return (await isUnchanged()) ? undefined : changed
    }
  }
}
