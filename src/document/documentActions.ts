import { askErp } from '@/api/askErp'
import { saveTwice } from '@/api/saveTwice'
import { failureText, type Outcome } from '@/api/send'
import { maybeSaved, tellOutcome } from '@/api/tellOutcome'
import { ask, setQuery, toast, type HostPage } from '@/host'
import { linesFault } from '@/lines/lineFault'
import type { Row } from '@/utils/records'
import { toldJustNow } from '@/utils/taps'
import { askFlow, audit, type Approval } from './approval'
import { decisions } from './decision'
import { addressOf, type Action, type DocumentKind } from './kinds'
import type { Confirmed, DocumentOptions, DocumentRecord } from './useDocumentPage'

interface Place {
  page: HostPage
  doc: {
    record: DocumentRecord
    /** "failed": the document is gone. */
    state: string
    /** The kind whose approval it goes through. */
    approvedAs: DocumentKind
    approval: Approval
    isInDoubt: boolean
    read(id: string): Promise<unknown>
  }
  /** Covers the page with a text until the action ends. */
  cover(text?: string): void
  leave(ms?: number): void
  /** Whether a stored document may be saved as this body; the page tells why not. */
  maySave(body: Row): Promise<boolean>
  /** Hears of each body before it is sent. */
  sent(body: Row): void
  /** After a change that wasn't made for sure: shows what is there, and gives whether the action is still offered. */
  lookAgain(action: Action): Promise<boolean>
  /** Whether the server has the document as the page shows it. */
  isUnchanged(): Promise<boolean>
  /** Reads the document with its approval, and tells the text, or that somebody else has changed it. */
  showAnew(text?: string): Promise<unknown>
}

/** What an action of the page's own can use. */
export interface ActionTools {
  /** Covers the page with a text until the action ends. */
  cover(text: string): void
  /** Asks the server for an action of the document's entity. */
  post<T>(action: string, data: unknown): Promise<Outcome<T>>
  /** Tells the user and the lists how a change ended; `ownText` where a refusal has no words. */
  isDone(outcome: Outcome<unknown>, text?: string, ownText?: string): boolean
  readAgain(): Promise<void>
}

/** What the buttons of a document do. A refusal shows its message and leaves the page as it was. */
export function documentActions(
  { kind, waiting = {}, more = {}, ...options }: DocumentOptions,
  { page, doc, cover, leave, maySave, sent, lookAgain, isUnchanged, showAnew }: Place,
): Partial<Record<Action, () => Promise<void>>> {
  const field = (name: string) => `${kind.prefix}_${name}`
  const { lines: linesField = 'Details' } = kind
  const { line = { prefix: `${kind.prefix}Entry` } } = options
  const tell = tellOutcome(page, (isSure) => (doc.isInDoubt ||= !isSure))
  const { isDone, tellFault } = tell
  const { askForText, decide: sendDecision } = decisions(page, tell)
  const sendNew = saveTwice(page)
  /** What the user was told since the last submit; the next try is his answer to it. */
  let told: string[] = []
  const { justTold, tell: tellNow } = toldJustNow()
  const tools: ActionTools = { cover, post, isDone, readAgain }
  const own = Object.entries(more).map(([action, { run }]) => [action, async () => run(doc.record, tools)])

  return {
    draft: () => save(false),
    submit: () => save(true),
    agree: () => decide(1),
    refuse: () => decide(3),
    withdraw,
    reverse,
    close,
    reopen,
    remove,
    ...Object.fromEntries(own),
  }

  async function save(submit: boolean) {
    const { record } = doc
    const fault =
      (await options.check?.(record, submit)) ??
      linesFault(record[linesField] ?? [], { ...line, isDraft: !submit })
    if (fault) return tellFault(fault)
    if (submit && !(await goesOn(submit, () => options.confirm?.(record)))) return
    if (!(await maySave(bodyOf(record)))) return
    let status = submit ? undefined : '10000'
    const send = async () => {
      cover(waiting.save)
      status ??= await submittedStatus()
      if (!status || !(await goesOn(submit, () => options.overtaken?.(record, submit)))) return undefined
      return sendRecord(record, status)
    }
    const isNew = !record.F_Id
    const outcome = await (isNew ? sendNew(send) : send())
    const [done, failed] = submit ? [kind.saved[0], '提交失败'] : [kind.saved[1], '暂存失败']
    if (!outcome || !status || !isDone(outcome, done, failed)) return
    if (submit) told = []
    if (options.leavesAfter) return leave(options.leavesAfter)

    const saved = { ...outcome.data }
    if (isNew && options.findAdded) saved.F_Id ||= await options.findAdded(record)
    // as long as nobody knows which one it is, it stays a new one, and the next save asks first
    if (isNew && options.findAdded && !saved.F_Id) return
    takeSaved(record, saved, status)
    // without a name nothing more can be asked about it
    if (!record.F_Id) return
    if (isNew && kind.idIn) setQuery(page, { ...page.query, [kind.idIn]: record.F_Id })
    if (status === '11100' && doc.approvedAs.audit?.afterSubmit) await makeRecords(record)
    await readAgain()
  }

  /**
   * Whether nothing speaks against a save. What does is told once, and the next try sends, but not the second of two taps.
   * What is thrown holds for every try.
   */
  async function goesOn(submit: boolean, ask: () => Promise<Confirmed> | undefined) {
    try {
      const again = justTold()
      const answer = again ?? (await ask())
      // a question that came up over another page is easily closed unread
      if (answer === false && page.closed) tellUnsent(submit)
      if (!answer) return answer !== false
      // along with something else, maybe
      if (!again && told.some((text) => text.includes(answer))) return true
      told.push(answer)
      tellUnsent(submit, again ?? tellNow(answer))
    } catch (reason) {
      tellUnsent(submit, failureText(reason))
    }
    return false
  }

  /** Who has left the page learns first that nothing was sent, unless the text says so itself. */
  function tellUnsent(submit: boolean, text = '') {
    if (!page.closed || text.includes('单据未')) return tellFault(text)
    const result = doc.isInDoubt ? maybeSaved : submit ? '单据未提交' : '单据未保存'
    tellFault(text ? `${result}：${text}` : result)
  }

  function sendRecord(record: DocumentRecord, status: string) {
    const body = bodyOf({ ...record, ...(!kind.noStatus && { [field('Status')]: status }) })
    const action = record.F_Id ? (kind.edit ?? 'Edit') : (kind.add ?? 'Add')
    sent(body)
    // these take several at once
    const data = action.startsWith('Multi') ? [body] : body
    return post<DocumentRecord | null>(action, data)
  }

  /** What is sent of it. The choices of an open line and what was typed there are no data. */
  function bodyOf(record: DocumentRecord) {
    const lines = record[linesField]?.map((line) => ({ ...line, units: undefined, pricing: undefined }))
    const whole: DocumentRecord = { ...record, [linesField]: lines }
    return (options.body?.(whole) ?? whole) as Row
  }

  /** The form's flow alone decides whether somebody has to approve; nothing when it could not be asked. */
  async function submittedStatus() {
    const flow = await askFlow({ FormId: doc.approvedAs.formId })
    if (flow.end === 'unknown') return void tellFault(`审批流程读取失败，单据未提交：${flow.message}`)
    const { steps } = flow
    return steps.length >= kind.steps || steps.some((step) => step.StepIsStart === false) ? '11100' : '11500'
  }

  /** The page's own record learns what the server gave it, in case it can't be read again. */
  function takeSaved(record: DocumentRecord, saved: DocumentRecord, status: string) {
    record.F_Id ||= saved.F_Id
    for (const name of [field('Name'), field('Biller')]) if (saved[name]) record[name] = saved[name]
    if (!kind.noStatus) record[field('Status')] = status
    const [lines, stored] = [record[linesField] ?? [], saved[linesField] ?? []]
    if (lines.length === stored.length) lines.forEach((line, i) => (line.F_Id = stored[i]!.F_Id || line.F_Id))
  }

  async function makeRecords(record: Row) {
    const { formId, audit: named } = doc.approvedAs
    const outcome = await audit('GenerateOrderAuditRecord', {
      FormId: formId,
      OrderId: record.F_Id,
      OrderName: record[field('Name')],
      OrderBiller: record[field('Biller')],
      OrderType: named!.type,
      JumpPage: named!.page,
    })
    // opening it has them made
    const remedy = page.closed ? '，请重新打开单据' : ''
    if (outcome.end !== 'answered') tellFault(`审批记录生成失败${remedy}：${failureText(outcome)}`)
    else if (named!.made) page.showMsg(named!.made, 'success')
  }

  async function decide(result: 1 | 3) {
    const decision = { OrderAudit_ApproverResult: result, ...kind.decision }
    const signed = { entity: doc.approval.entity, isUnchanged, showAnew }
    if (await sendDecision(signed, decision, kind.decided)) await readAgain()
  }

  async function withdraw() {
    const { entity } = doc.approval
    const outcome = await audit('WithdrawOrder', {
      OrderId: entity?.OrderAudit_OrderId,
      OrderType: entity?.OrderAudit_OrderType,
      OrderCategory: entity?.OrderAudit_OrderCategory,
    })
    if (isDone(outcome, '撤回成功')) await readAgain()
    else await lookAgain('withdraw')
  }

  async function reverse() {
    if (kind.reversedAsDraft) return save(false)
    if (!(await ask({ title: '确定要反审核吗？' }))) return
    cover(waiting.save)
    const { record } = doc
    const values = {
      ...(kind.type && {
        StockBill_Returns: !!record.StockBill_Returns,
        StockBill_Type: record.StockBill_Type || kind.type,
      }),
      ...options.reversal?.(record),
      F_Id: record.F_Id,
      [field('Status')]: '10000',
    }
    if (isDone(await post('RollbackAudit', values), kind.reversed)) await readAgain()
    else await lookAgain('reverse')
  }

  async function close() {
    const send = async (text: string) =>
      isDone(await post('Close', { CloseRemark: text, F_Id: doc.record.F_Id }), '订单关闭成功')
    if (await askForText('关闭原因', send, () => lookAgain('close'))) await goOn('订单关闭成功')
  }

  async function reopen() {
    if (isDone(await post('RollbackClose', { F_Id: doc.record.F_Id }), '反关闭成功')) await goOn('反关闭成功')
    else await lookAgain('reopen')
  }

  async function remove() {
    if (!(await ask({ title: kind.removeQuestion }))) return
    if (!isDone(await post('Remove', { F_Id: doc.record.F_Id }), kind.removed)) {
      await lookAgain('remove')
      if (doc.state !== 'failed') return
      page.showMsg(kind.removed, 'success')
    }
    leave(2000)
  }

  /** After closing and reopening most pages go back, and their message line with them. */
  async function goOn(text: string) {
    if (kind.staysClosed) return readAgain()
    toast(text, { icon: 'success' })
    leave()
  }

  function post<T>(action: string, data: unknown) {
    return askErp<T>({ path: addressOf(kind, action), method: 'POST', data })
  }

  async function readAgain() {
    if (!page.closed) await doc.read(doc.record.F_Id!)
  }
}
