import { reactive, shallowReactive } from 'vue'
import { isOver } from '@/api/askErp'
import { othersChanges } from '@/api/othersChanges'
import { pendingWork } from '@/api/pendingWork'
import { failureText, mayBeDone } from '@/api/send'
import { maybeSaved, tellOutcome } from '@/api/tellOutcome'
import { audit, loadApproval, nextApproval, noApproval, type Approval } from '@/document/approval'
import { toFormEntry } from '@/document/auditRouting'
import { buttonsOf, type DocumentButton } from '@/document/buttons'
import { decisions } from '@/document/decision'
import type { Action } from '@/document/kinds'
import { absence } from '@/document/openDocument'
import { pageActions } from '@/document/pageActions'
import { isWaiting, type AuditRecordRow, type OwnPermission } from '@/document/progress'
import { ask, setQuery, shownAgain, usePage, whileCovered } from '@/host'
import { tellChange } from '@/session/changes'
import { currentUser } from '@/session/currentUser'
import { isLoginOpen } from '@/session/toLogin'
import { changeVuex, store } from '@/store'
import type { Row } from '@/utils/records'
import { dataparse } from '@/utils/text'
import { formContext, type FieldPowers } from './formContext'
import { newId, post, readDesign, readRecord, saveRecord, type FormRecord } from './formRecord'
import { adoptFiles, entriesOf, filesOf, readForm, type FormDesignNode } from './formTree'
import { openForm } from './openForm'
import { optionLists } from './optionLists'

/** The buttons from left to right, each with the permission that it needs. */
const bar: [Action, keyof OwnPermission][] = [
  ['draft', 'Save'],
  ['refuse', 'Rejected'],
  ['agree', 'Agreed'],
  ['withdraw', 'Withdraw'],
  ['submit', 'SaveAndSubmit'],
  ['remove', 'SaveAndSubmit'],
]

const flowMade = '审批流创建成功'

/**
 * The life of a designed form on its page: a new one made from its design, or a filled one on its way through its
 * flow. One tree of controls is drawn, edited and saved.
 */
export function useDesignedForm() {
  const page = usePage()
  page.msgTime = 2000
  const { id = '', mode } = page.query
  const isNew = mode !== 'use'
  const entry = toFormEntry(store.OrderAuditOrder) as Record<string, string | undefined>
  // taken out at once: another form may be opened over this one
  changeVuex({ name: 'OrderAuditOrder', data: {} })
  const absent = absence('暂无数据')

  const form = shallowReactive({
    /** "none": there is no such record. */
    state: 'loading' as 'loading' | 'ready' | 'none' | 'failed' | 'left',
    failure: '',
    tree: [] as FormDesignNode[],
    record: {} as FormRecord,
    approval: noApproval,
    running: undefined as Action | undefined,
    /** The rows of tables that were opened: the sheet of each stays, so that its files arrive. */
    rows: [] as { table: FormDesignNode; row: Row }[],
    /** The one whose sheet shows. */
    row: undefined as Row | undefined,
    /** Rows of a filled form are as wide as designed; in a new one their parts stand one below the other. */
    sized: !isNew,

    get permission(): OwnPermission {
      const own = this.approval.ownPermission
      if (this.approval.entity || !isNew)
        return { ...own, Withdraw: own.Withdraw && String(this.record.FormData_Status) === '11100' }
      return { Save: true, SaveAndSubmit: true }
    },
    get buttons(): DocumentButton[] {
      const offered = bar.flatMap(([action, needed]) => (this.permission[needed] ? action : []))
      // of a form that couldn't be read only those that say why they do nothing
      const shown = { ready: offered, failed: offered.filter((one) => one === 'draft' || one === 'submit') }
      const actions = shown[this.state as 'ready' | 'failed'] ?? []
      return buttonsOf(
        actions.filter((one) => one !== 'remove' || this.record.F_Id),
        ['agree', 'submit'],
      ).map((button) => ({ ...button, loading: button.action === this.running }))
    },
    load,
    act: (action: Action) => actAlone(action, () => actions[action]?.()),
  })
  const { act: actAlone, leave } = pageActions(page, form)

  const lists = optionLists()
  const { hold } = pendingWork(page)
  let edits = 0
  let savedEdits = 0
  const context = formContext({
    lists,
    powers,
    isClosed: () =>
      String(form.record.FormData_Status) === '11500' || !(form.permission.Save || form.permission.Agreed),
    edited: () => edits++,
    hold,
    showRow,
  })

  const tell = tellOutcome(page, () => changeVuex({ name: 'isChangeOrderStatus', data: true }))
  const { isDone, tellFault } = tell
  const { askForText, decide: sendDecision } = decisions(page, tell)
  const others = othersChanges(page, () => true)
  const actions: Partial<Record<Action, () => Promise<void>>> = {
    draft: () => save('10000'),
    submit: () => save('11100'),
    agree: () => decide(1),
    refuse: () => decide(2),
    withdraw,
    remove,
  }
  /** The id of a new form, and whether it was sent already. */
  const own = { id: newId(), isRepeated: false }

  void load()
  return { form, context }

  async function load() {
    form.state = 'loading'
    try {
      const approvalRead = readApproval().then((read) => (form.approval = read))
      const [json, { flow, failure }] = await Promise.all([isNew ? newForm() : filledForm(), approvalRead])
      if (json === undefined) {
        form.failure = absent
        return void (form.state = 'none')
      }
      show(json)
      form.state = 'ready'
      if (!isNew && failure) {
        // for reading alone: nobody knows what the user may do
        form.approval = { ...form.approval, ownPermission: {} }
        page.showMsg(`审批状态读取失败：${failure}`)
      } else if (flow.end === 'unknown') page.showMsg(`审批流程读取失败：${flow.message}`)
    } catch (error) {
      form.failure = failureText(error, '表单读取失败')
      form.state = 'failed'
    }
  }

  /** What was typed and not saved is gone then. */
  function show(json?: string | null) {
    form.tree = reactive<object>(readForm(json)) as FormDesignNode[]
    form.rows = []
    openForm(form.tree, lists)
    adoptFiles(form.tree, form.record.Attachment)
    savedEdits = edits
  }

  function showRow(table: FormDesignNode, place: number) {
    const row = table.props!.dataSource![place]!
    if (!form.rows.some((opened) => opened.row === row)) form.rows = [...form.rows, { table, row }]
    form.row = row
  }

  /** Takes over what the server has. */
  function take(record: FormRecord) {
    form.record = record
    others.read(entriesIn(record))()
  }

  function entriesIn({ FormData_Json, Attachment }: FormRecord) {
    return entriesOf(readForm(FormData_Json), Attachment)
  }

  async function newForm() {
    const outcome = await readDesign(id)
    if (outcome.end !== 'answered' || !outcome.data) throw outcome
    form.record = {
      FormData_Nick: entry.DesignForm_Nick ?? outcome.data.DesignForm_Nick,
      FormData_Biller: currentUser().UserId ?? '',
    }
    return outcome.data.DesignForm_Json ?? ''
  }

  async function filledForm() {
    const outcome = await readRecord(id)
    if (outcome.end !== 'answered') throw outcome
    if (!outcome.data) return
    take(outcome.data)
    return outcome.data.FormData_Json ?? ''
  }

  function readApproval() {
    return loadApproval({
      formId: isNew ? id : undefined,
      flowId: entry.OrderAuditFlowId,
      orderId: isNew ? form.record.F_Id : id,
      customForm: true,
    })
  }

  /** Gives why it couldn't be read; then the user goes on with what was known. */
  async function renewApproval(): Promise<string | undefined> {
    return takeApproval(await readApproval())
  }

  function takeApproval(approval: Approval) {
    const { flow, failure = flow.end === 'unknown' ? flow.message : undefined } = approval
    if (!failure) form.approval = approval
    return failure && `审批状态读取失败：${failure}`
  }

  /** Without the flow nobody knows which fields the user has to fill in. */
  async function isFlowKnown(): Promise<boolean> {
    const { flow } = form.approval
    if (flow.end === 'known' && flow.steps.length) return true
    page.showMsg(`审批流程读取失败，操作未执行${flow.end === 'unknown' ? `：${flow.message}` : ''}`)
    await renewApproval()
    return false
  }

  /** What the user's step opens and asks for. */
  function powers(): FieldPowers {
    const { flow, entity } = form.approval
    const stepId = entity?.OrderAudit_FlowStepId || entry.OrderAuditFlowStepId
    const steps = flow.end === 'known' ? flow.steps : []
    const step = steps.find((step) => (stepId ? step.Key === stepId : step.StepIsStart))
    return (dataparse(step?.FieldPowers) || {}) as FieldPowers
  }

  async function save(status: string) {
    if (form.state !== 'ready') return page.showMsg(form.failure)
    if (!(await isFlowKnown())) return
    if (!form.tree.length) return page.showMsg('表单没有内容')
    if (!(await maySave())) return
    await whileCovered('提交中', () => begin(status), page)
  }

  /** Stores the form and starts its flow. */
  async function begin(status: string) {
    if (!(await send(status, '单据保存成功'))) return
    await startFlow()
    // the records aren't always there at once
    await new Promise((resolve) => setTimeout(resolve, 200))
    const failure = await readAgain()
    if (failure) page.showMsg(failure)
  }

  /**
   * Has the approval records of the stored form made. Without them nobody finds it again, so its user is asked until they
   * are there, also where he has left the page meanwhile.
   */
  async function startFlow() {
    const made = await makeRecords()
    if (made.end === 'answered') return void isDone(made, flowMade)
    const reason = failureText(made)
    const question = {
      title: '审批流创建失败',
      text:
        `“${form.record.FormData_Nick || '表单'}”已保存，但审批流${mayBeDone(made) ? '可能' : ''}没有创建：` +
        `${isOver(reason) ? '登录已失效' : reason}。没有审批流，在审批中心就找不到它。`,
      ok: '重试',
      cancel: page.closed ? '取消' : '留在本页',
      onOk: makeUp,
    }
    let isMade = await ask(question)
    while (!isMade && isLoginOpen() && !page.closed) {
      // that came over the question
      await shownAgain(page)
      // somebody else has logged in
      if (page.closed) return
      isMade = await ask(question)
    }
    // whatever covers a question closes it, too
    if (!isMade && page.closed) tellFault(question.text)
  }

  /** A second request would begin an approval that is under way from the start. */
  async function makeUp() {
    const { F_Id: OrderId, FormData_Status } = form.record
    const found = await audit<AuditRecordRow[] | null>('GetOrderAuditRecordByOrderId', { OrderId })
    const rows = (found.end === 'answered' && found.data) || []
    // those of a draft wait for its maker, those of a submitted form no longer
    const isMade =
      rows.some(({ Version }) => Version === 1) &&
      (FormData_Status === '10000' || !rows.some((row) => row.StepIsFirst && isWaiting(row)))
    const outcome = found.end !== 'answered' || isMade ? found : await makeRecords()
    if (outcome.end === 'answered') return isDone(outcome, flowMade)
    tellFault(failureText(outcome))
    return false
  }

  function makeRecords() {
    const { F_Id, FormData_Name, FormData_Biller } = form.record
    const flowId = form.approval.entity?.OrderAudit_FlowId || entry.OrderAuditFlowId || ''
    return audit('GenerateOrderAuditRecord', {
      FormId: isNew && !flowId ? id : '',
      FlowId: flowId,
      OrderId: F_Id,
      OrderName: FormData_Name,
      OrderBiller: FormData_Biller,
      OrderType: flowNick(),
      OrderCategory: 2,
      JumpPage: 'url',
    })
  }

  /**
   * A stored form is read again before it is saved: what somebody else has written isn't taken back unasked, and one that
   * is on its way already is shown as it is now.
   */
  async function maySave() {
    const { F_Id = own.isRepeated ? own.id : undefined } = form.record
    if (!F_Id) return true
    const stored = await readRecord(F_Id)
    if (stored.end !== 'answered') {
      tellFault(failureText(stored))
      return false
    }
    if (!stored.data) {
      if (!form.record.F_Id) return true
      lose()
      if (page.closed) tellFault('表单已删除，您的修改未保存')
      return false
    }
    // one that was submitted may lack its flow still
    const isSubmitted = ['11100', '11500'].includes(String(stored.data.FormData_Status))
    const failure = isSubmitted && (await renewApproval())
    if (failure) {
      tellFault(failure)
      return false
    }
    if (!isSubmitted || form.permission.SaveAndSubmit) {
      if (!(await others.mayOverwrite(entriesIn(stored.data), ownEntries()))) return false
      // a new one whose answer was lost is changed, and not made twice
      if (!form.record.F_Id) form.record = stored.data
      return true
    }
    if (page.closed) {
      tellFault(own.isRepeated ? maybeSaved : '表单已提交，您的修改未保存')
      return false
    }
    take(stored.data)
    show(stored.data.FormData_Json)
    page.showMsg('表单已提交，现已刷新，请核对')
    return false
  }

  /** There is no such form any more. */
  function lose() {
    form.failure = '暂无数据'
    form.state = 'none'
    tellChange()
  }

  /** Gives whether the server has the form as it is here. */
  async function send(status = form.record.FormData_Status, text = ''): Promise<boolean> {
    const sent = edits
    const entries = ownEntries()
    others.sent(entries)
    const outcome = await saveRecord({ ...form.record, FormData_Status: status }, form.tree, own.id)
    if (mayBeDone(outcome)) own.isRepeated = true
    if (!isDone(outcome, text)) return false
    own.isRepeated = false
    form.record = { F_Id: own.id, ...form.record, ...outcome.data, FormData_Status: status }
    if (page.query.mode !== 'use') setQuery(page, { ...page.query, id: form.record.F_Id!, mode: 'use' })
    others.read(entries)()
    savedEdits = sent
    return true
  }

  /** The fields of the form as they are sent. */
  function ownEntries() {
    return entriesOf(form.tree, filesOf(form.tree, form.record.Attachment))
  }

  function flowNick() {
    const { flow } = form.approval
    return (
      entry.DesignFlow_Nick ||
      entry.OrderAuditFlowNick ||
      (flow.end === 'known' && flow.nick) ||
      form.record.FormData_Nick
    )
  }

  async function decide(result: 1 | 2) {
    if (result === 1 && form.approval.flow.end === 'unknown') return void (await isFlowKnown())
    const signed = {
      entity: form.approval.entity,
      isUnchanged,
      showAnew: readAgain,
      // an approver's own entries belong to his decision
      saveOwn: async () => edits === savedEdits || send(),
    }
    if (!(await sendDecision(signed, { OrderAudit_ApproverResult: result }, '您已审批成功'))) return
    const failure = await readAgain()
    if (failure) page.showMsg(failure)
  }

  /** Others may decide in the same step, and enter something, too. */
  async function isUnchanged() {
    const stored = await readRecord(form.record.F_Id!)
    if (stored.end !== 'answered') throw stored
    return !!stored.data && !others.hasChanged(entriesIn(stored.data))
  }

  /**
   * Reads the form with its approval, from which its status follows, and shows both. What somebody else has entered is
   * told, and takes the place of what was typed here. Gives why either couldn't be read.
   */
  async function readAgain(news = ''): Promise<string | undefined> {
    const [outcome, approval] = await Promise.all([readRecord(form.record.F_Id!), readApproval()])
    if (outcome.end !== 'answered') {
      takeApproval(nextApproval(approval, form.approval, false))
      return `表单读取失败：${failureText(outcome)}`
    }
    const failure = takeApproval(approval)
    if (!outcome.data) {
      lose()
      return failure
    }
    const isChanged = others.hasChanged(entriesIn(outcome.data))
    const isLost = isChanged && edits !== savedEdits
    take(outcome.data)
    if (isChanged) {
      show(outcome.data.FormData_Json)
      news ||= '表单已被他人修改，现已刷新，请核对'
    }
    if (news) page.showMsg(isLost ? `${news}。您填写的内容未保留` : news)
    return failure
  }

  /** After a change that wasn't made for sure: gives whether it is still offered. What was typed stays. */
  async function lookAgain(action: Action) {
    const failure = await readAgain()
    return failure !== undefined || form.buttons.some((button) => button.action === action)
  }

  async function withdraw() {
    const send = async (text: string) => {
      const values = {
        OrderId: form.record.F_Id,
        OrderType: flowNick(),
        OrderCategory: 2,
        WithdrawReason: text,
      }
      return isDone(await audit('WithdrawOrder', values), '单据撤回成功')
    }
    if (await askForText('撤回原因', send, () => lookAgain('withdraw'))) leave(2000)
  }

  async function remove() {
    if (!(await ask({ title: '确定要删除吗？' }))) return
    if (!isDone(await post('Remove', { F_Id: form.record.F_Id }), '删除成功', '删除失败')) {
      await lookAgain('remove')
      if (form.state !== 'none') return
      page.showMsg('删除成功', 'success')
    }
    leave(1000)
  }
}
