import {
  changed,
  find,
  id,
  keptPerBook,
  newId,
  now,
  page,
  refuse,
  rows,
  type Ask,
  type Entity,
  type Functions,
  type Row,
} from '../engine'
import { staff } from '../entities/staff'
import { keepColumns } from './columns'
import { addMessage, settleRequests } from './messages'
import { nextNumber, series } from './numbers'

// Flows by form, the decisions on each document, and the log of who did what.

interface Step {
  StepId: string
  StepNick: string
  StepIsStart: boolean
  StepIsEnd: boolean
  StepAuthUser: { UserId: string; UserNick: string }[]
  /** the fields of a designed form that the step opens and asks for, as JSON text */
  StepFieldPowers?: string
}

const flow = (FormId: string, FlowNick: string, ...steps: [nick: string, ...people: string[]][]): Row => ({
  F_Id: id('DesignFlow', FormId),
  FormId,
  FlowNick,
  FlowSteps: steps.map(([StepNick, ...people], i): Step => ({
    StepId: id('step', FormId, i),
    StepNick,
    StepIsStart: !i,
    StepIsEnd: i === steps.length - 1,
    StepAuthUser: people.map((nick) => ({ UserId: staff(nick), UserNick: nick })),
  })),
})

/** What each step of a designed form's flow opens and what it marks as required: names of fields. */
function withPowers(flow: Row, ...powers: [open: string, required?: string][]): Row {
  const fields = (names = '') => names.split(' ').flatMap((FieldName) => (FieldName ? { FieldName } : []))
  const steps: Step[] = flow.FlowSteps
  powers.forEach(([open, required], i) => {
    const fieldPowers = { AllowWriteField: fields(open), RequiredField: fields(required) }
    steps[i]!.StepFieldPowers = JSON.stringify(fieldPowers)
  })
  return flow
}

/** The designed form that comes with the server; its fields are in entities/designForms.ts. */
export const travelForm = id('DesignForm', 'travel')

/** By their forms. */
const flows = new Map([
  [
    travelForm,
    withPowers(
      flow(travelForm, '出差审批', ['填写申请'], ['部门审批', '周伟'], ['财务审批', '林海燕']),
      [
        'reason transport partner workshop month leave period days amount urgent notes costs costDate costKind costAmount files',
        'reason period amount',
      ],
      ['opinion standard', 'opinion'],
      ['paid account receipts', 'paid'],
    ),
  ],
])

/** The id of a form whose documents pass these steps, each with who decides. Other forms have no flow. */
export function formWithFlow(id: string, title: string, ...steps: [nick: string, ...people: string[]][]) {
  flows.set(id, flow(id, title, ['提交'], ...steps))
  return id
}

/** A test gives a form another flow, or one without steps, by `Edit`. */
export const entities: Entity[] = [
  { name: 'DesignFlow', modules: ['Audit'], seed: () => [...flows.values()] },
]

/** One approver in one step; those of steps to come neither wait nor are done. */
interface Decision extends Row {
  F_Id: string
  order: Order
  step: Step
  approver: string
  /** 1: the cycle that runs now */
  version: number
  progress: 0 | 1 | 2
  status: 0 | 1 | 2
  result: number
  remark: string
  begun: string
  decided: string
}

/** What an approval is about, as pages name it. */
export interface Order {
  FormId?: string
  FlowId?: string
  OrderId: string
  OrderName?: string
  OrderBiller?: string
  OrderType?: string
  OrderCategory?: number
}

const kept = keptPerBook(() => ({ decisions: [] as Decision[], isSeeded: false, isReady: false }))

function decisions(book: string) {
  const own = kept(book)
  if (!own.isSeeded) {
    own.isSeeded = true
    // documents that were in approval from the start
    for (const [name, { entity, setting }] of documents)
      for (const row of rows(book, name)) {
        const order = orderOf(row, entity, setting)
        const status = String(row[statusField(entity)])
        if (status !== '11100' && (status === '11500' || !isForm(order))) continue
        if (!stepsOf(book, order).length) continue
        startApproval(book, order, row[`${entity.prefix ?? name}_Biller`])
        const since = row.Create_Time ?? row[`${entity.prefix ?? name}_DateTime`]
        for (const one of own.decisions) if (one.order === order && one.begun) one.begun = since ?? one.begun
      }
    own.isReady = true
  }
  return own.decisions
}

const current = (book: string, orderId: string) =>
  decisions(book).filter((one) => one.order.OrderId === orderId && one.version === 1)

const flowOf = (book: string, { FormId, FlowId }: Partial<Order>) =>
  rows(book, 'DesignFlow').find((row) => (FlowId ? row.F_Id === FlowId : row.FormId === FormId))

const stepsOf = (book: string, order: Order): Step[] => flowOf(book, order)?.FlowSteps ?? []

const nick = (book: string, user: unknown): string => find(book, 'User', user)?.User_Nick ?? ''

const isForm = ({ OrderCategory }: Order) => OrderCategory === 2

/**
 * A submit: the start step counts as decided by the maker, and the next one begins to wait. While a designed form
 * isn't submitted its start step waits for the maker: so he finds it among his work.
 */
export function startApproval(book: string, order: Order, maker: string) {
  const steps = stepsOf(book, order)
  if (!steps.length) refuse('该表单没有审批流')
  endCycle(book, order.OrderId)
  for (const step of steps)
    for (const approver of step.StepIsStart ? [maker] : step.StepAuthUser.map((user) => user.UserId))
      decisions(book).push({
        F_Id: newId(),
        order,
        step,
        approver,
        version: 1,
        progress: 0,
        status: 0,
        result: 0,
        remark: '',
        begun: '',
        decided: '',
      })
  begin(book, order.OrderId, steps[0]!)
  if (!isForm(order) || statusOf(book, order.OrderId) === '11100')
    decide(book, current(book, order.OrderId)[0]!, 1, '')
}

/** What was decided stays as an earlier cycle; what nobody got to is forgotten. */
function endCycle(book: string, orderId: string) {
  forgetOpen(book, orderId)
  for (const one of decisions(book)) if (one.order.OrderId === orderId) one.version++
}

const forgetOpen = (book: string, orderId: string) =>
  forget(book, ({ order, version, status }) => order.OrderId === orderId && version === 1 && status !== 2)

function forget(book: string, isGone: (one: Decision) => boolean) {
  for (const one of decisions(book))
    if (one.status === 1 && isGone(one)) settleRequests(one.approver, one.order.OrderId)
  decisions(book).splice(0, Infinity, ...decisions(book).filter((one) => !isGone(one)))
}

function begin(book: string, orderId: string, step: Step) {
  for (const one of current(book, orderId)) {
    if (one.step.StepId !== step.StepId) continue
    Object.assign(one, { progress: 1, status: 1, begun: now() })
    if (!kept(book).isReady || step.StepIsStart) continue
    const { OrderBiller, OrderType = '', OrderName = '' } = one.order
    // the document itself gets its new status only after this
    const record = { ...entityOf(book, one), OrderAudit_OrderStatus: '11100' }
    addMessage(one.approver, 101, [nick(book, OrderBiller), OrderType, OrderName], record)
  }
}

function decide(book: string, decision: Decision, result: number, remark: string) {
  const { order, step } = decision
  Object.assign(decision, { status: 2, result, remark, decided: now() })
  if (!step.StepIsStart) settleRequests(decision.approver, order.OrderId)
  const all = current(book, order.OrderId)
  const ofStep = all.filter((one) => one.step.StepId === step.StepId)
  if (result === 1 && ofStep.some((one) => one.status === 1)) return
  for (const one of ofStep) one.progress = 2
  const next = all.find((one) => one.progress === 0)
  const isEnd = result !== 1 || !next
  if (isEnd) setStatus(book, order.OrderId, result === 1 ? '11500' : '11400')
  if (!step.StepIsStart) tellMaker(book, decision, all[0]!.approver, result !== 1 ? 16 : isEnd ? 11 : 15)
  if (!isEnd) return begin(book, order.OrderId, next.step)
  forgetOpen(book, order.OrderId)
  if (result !== 1 && isForm(order)) startApproval(book, order, all[0]!.approver)
}

/** Where a document stands: approved (11), one step further (15) or refused (16). */
function tellMaker(book: string, decision: Decision, maker: string, code: 11 | 15 | 16) {
  const { OrderType = '', OrderName = '' } = decision.order
  addMessage(maker, code, [OrderType, OrderName, nick(book, decision.approver)], entityOf(book, decision))
}

const documents = new Map<string, { entity: Entity; setting: DocumentSetting }>()
const statusField = ({ name, prefix = name }: Entity) => `${prefix}_Status`

/** The stored document with that id. */
function documentOf(book: string, orderId: string) {
  for (const [name, kind] of documents) {
    const row = find(book, name, orderId)
    if (row) return { row, ...kind }
  }
}

function statusOf(book: string, orderId: string): string {
  const found = documentOf(book, orderId)
  return String(found?.row[statusField(found.entity)] ?? '')
}

function setStatus(book: string, orderId: string, status: string) {
  const found = documentOf(book, orderId)
  if (found) found.row[statusField(found.entity)] = status
  changed()
}

const invocations = keptPerBook<Row[]>(() => [])

function note(ask: Ask, { OrderId, OrderType = '', OrderName = '' }: Order, action: string, remark = '') {
  invocations(ask.book).unshift({
    order: OrderId,
    Invoke_Menu: OrderType,
    Invoke_BillerNick: nick(ask.book, ask.user),
    Invoke_DateTime: now(),
    Invoke_Action: action,
    Remark: remark || `${OrderType} ${OrderName}`,
  })
}

/** What holds for all documents of an entity, or follows from each. */
type Said<T> = T | ((row: Row) => T)
const saidOf = <T extends string | undefined>(said: Said<T>, row: Row): T =>
  typeof said === 'function' ? said(row) : said

export interface DocumentSetting {
  /** what approvals, messages and the log call it */
  title: Said<string>
  /** what its numbers begin with; pages ask for the next one by the entity's name */
  letters?: Said<string>
  /** its approval form, which `formWithFlow` gives a flow; without one a submit approves at once */
  form?: Said<string | undefined>
  /** the client asks for the records of a submitted one; else they are made when it is saved */
  madeByClient?: (row: Row) => boolean
  /** may be removed while it is in approval */
  removable?: true
  /** a designed form: approvers fill in fields of their own */
  designed?: true
}

/** An entity whose records are drafts, in approval or approved, and change only as their state allows. */
export function asDocument(entity: Entity, setting: DocumentSetting): Entity {
  const { name, prefix = name } = entity
  const { letters, form } = setting
  const field = statusField(entity)
  documents.set(name, { entity, setting })
  if (typeof letters === 'string') series.set(name, letters)
  return {
    ...entity,
    before(action, row, stored, ask) {
      decisions(ask.book) // before a change, those of the seeds
      const status = String(stored?.[field] ?? '')
      const isOpen = status === '11500' && !stored?.IsClosed
      const isTurn = () => {
        const open = current(ask.book, stored!.F_Id)
        return !open.length || open.some((one) => one.status === 1 && one.approver === ask.user)
      }
      const allowed: Record<string, boolean> = {
        // without a form nobody is to approve it
        Edit:
          status === '11100'
            ? !saidOf(form, stored!) || (!!setting.designed && isTurn())
            : status !== '11500',
        Remove: status !== '11500' && (status !== '11100' || !!setting.removable),
        RollbackAudit: isOpen,
        Close: isOpen,
        RollbackClose: !!stored?.IsClosed,
      }
      if (allowed[action] === false) refuse('单据当前状态不允许此操作')
      if (!setting.designed && (action === 'Add' || action === 'Edit')) keepColumns(row, entity)
      if (action === 'Add' && letters) {
        row[`${prefix}_Name`] ||= nextNumber(ask.book, saidOf(letters, row))
        row[`${prefix}_Biller`] ||= ask.user
      }
      entity.before?.(action, row, stored, ask)

      if (action === 'Add') Object.assign(row, { F_Id: row.F_Id || newId(), IsClosed: false })
      const whole: Row = { ...stored, ...row }
      const order = orderOf(whole, entity, setting)
      if (action === 'RollbackAudit') endCycle(ask.book, order.OrderId)
      if (action === 'Remove') forget(ask.book, (one) => one.order.OrderId === order.OrderId)
      const isSubmitted = (action === 'Add' || action === 'Edit') && String(whole[field]) === '11100'
      if (isSubmitted && !setting.madeByClient?.(whole)) startApproval(ask.book, order, ask.user)
      note(ask, order, actions[action] ?? action)
    },
  }
}

const actions: Record<string, string> = {
  Add: '新增',
  Edit: '修改',
  Remove: '删除',
  RollbackAudit: '反审核',
  Close: '关闭',
  RollbackClose: '反关闭',
}

function orderOf(
  row: Row,
  { name, prefix = name }: Entity,
  { form, title, designed }: DocumentSetting,
): Order {
  return {
    FormId: saidOf(form, row),
    OrderId: row.F_Id,
    OrderName: row[`${prefix}_Name`],
    OrderBiller: row[`${prefix}_Biller`],
    OrderType: saidOf(title, row),
    OrderCategory: designed ? 2 : 1,
  }
}

const json = (ask: Ask, name: string): Row => JSON.parse(ask.param(name) || '{}')

function entityOf(book: string, one: Decision) {
  const { order, step } = one
  const flow = flowOf(book, order)
  return {
    F_Id: one.F_Id,
    OrderAudit_OrderId: order.OrderId,
    OrderAudit_OrderName: order.OrderName,
    OrderAudit_OrderType: order.OrderType,
    OrderAudit_OrderCategory: order.OrderCategory ?? 1,
    OrderAudit_OrderBiller: order.OrderBiller,
    OrderAudit_OrderStatus: statusOf(book, order.OrderId),
    OrderAudit_Approver: one.approver,
    OrderAudit_ApproverResult: one.result,
    OrderAudit_ApproverRemark: one.remark,
    OrderAudit_FlowId: flow?.F_Id,
    OrderAudit_FlowNick: flow?.FlowNick,
    OrderAudit_FlowStepId: step.StepId,
    OrderAudit_FlowStepIsFirst: step.StepIsStart,
  }
}

const results = ['', '同意', '拒绝', '拒绝', '退回']

/** Somebody is asked for a decision. */
const isWaiting = (book: string, orderId: string) => current(book, orderId).some((one) => one.status === 1)

const hasDecided = (book: string, orderId: string) =>
  current(book, orderId).some((one) => !one.step.StepIsStart && one.status === 2)

/** One row for each document that the user has or had to decide on: "TodoWork", "FinishedWork" or "AllWork". */
function work({ book, user }: Ask, wanted: string): Row[] {
  const latest = new Map<string, Decision>()
  for (const one of decisions(book))
    if (one.approver === user && one.status && latest.get(one.order.OrderId)?.status !== 1)
      latest.set(one.order.OrderId, one)
  return [...latest.values()]
    .reverse()
    .filter(({ status }) => wanted === 'AllWork' || (status === 1) === (wanted !== 'FinishedWork'))
    .sort((a, b) => b.begun.localeCompare(a.begun))
    .map((one) => {
      const { F_Id, ...entity } = entityOf(book, one)
      const plain = Object.entries(entity).map(([name, value]) => [name.replace('_', ''), value])
      const biller = nick(book, one.order.OrderBiller)
      return {
        ...Object.fromEntries(plain),
        rowId: F_Id,
        OrderAuditId: F_Id,
        OrderAuditOrderBillerNick: biller,
        OrderAuditApproval: one.approver,
        OrderAuditApprovalResult: one.result,
        OrderAuditApprovalStartTime: one.begun,
        OrderAuditFlowStepNick: one.step.StepNick,
        // what it is searched by
        OrderName: one.order.OrderName,
        CreateTime: one.begun,
        OrderBiller: biller,
      }
    })
}

export const functions: Functions = {
  'api/Audit/DesignFlow/GetFlowEntityBySearchKey': (ask) => {
    const found = flowOf(ask.book, json(ask, 'SearchKey'))
    return found ? { ...found, FlowId: found.F_Id } : null
  },
  'api/Audit/DesignFlowStep/GetCurrentStepData': () => ({ CurrentStepBackMode: 1 }),

  'api/Audit/OrderAudit/GetOrderAuditEntity': (ask) => {
    const { OrderAudit_OrderId, OrderAudit_Approver } = json(ask, 'KeyWord')
    const own = current(ask.book, OrderAudit_OrderId).filter(
      (one) => one.approver === OrderAudit_Approver && one.status,
    )
    const found = own.find((one) => one.status === 1) ?? own.at(-1)
    return found ? entityOf(ask.book, found) : null
  },
  'api/Audit/OrderAudit/GetOrderAuditRecordByOrderId': (ask) =>
    decisions(ask.book)
      .filter((one) => one.order.OrderId === ask.param('OrderId'))
      .map((one) => ({
        AuditRecordId: one.F_Id,
        StepId: one.step.StepId,
        StepNick: one.step.StepNick,
        StepIsFirst: one.step.StepIsStart,
        StepIsLast: one.step.StepIsEnd,
        StepReviewProgress: one.progress,
        Version: one.version,
        ApproverId: one.approver,
        ApproverNick: nick(ask.book, one.approver),
        ApproverStatus: one.status,
        ApproverResult: one.result,
        ApproverResultNick: results[one.result],
        ApproverRemark: one.remark,
        ApproverTime: one.begun,
        StayTime: one.decided && '1分钟',
      })),
  'api/Audit/OrderAudit/VerifyExsitAuditRecord': (ask) => hasDecided(ask.book, ask.param('OrderId')),

  'api/Audit/OrderAudit/GenerateOrderAuditRecord': (ask) => {
    const order = json(ask, 'GenerateOrderEntity') as Order
    if (!isForm(order)) {
      if (statusOf(ask.book, order.OrderId) !== '11100') refuse('单据不在审批中')
      if (isWaiting(ask.book, order.OrderId)) return true
    }
    startApproval(ask.book, order, ask.user)
    return true
  },
  'api/Audit/OrderAudit/NeedAgainGenerate': (ask) => {
    const { row, entity, setting } = documentOf(ask.book, ask.param('orderId')) ?? refuse('单据不存在')
    if (String(row[statusField(entity)]) !== '11100' || isWaiting(ask.book, row.F_Id)) return false
    const order = orderOf(row, entity, setting)
    startApproval(ask.book, order, order.OrderBiller || ask.user)
    return true
  },

  'api/Audit/OrderAudit/Edit': (ask) => {
    const { F_Id, OrderAudit_ApproverResult: result, OrderAudit_ApproverRemark: remark } = ask.body
    const found = decisions(ask.book).find((one) => one.F_Id === F_Id)
    if (found?.version !== 1 || found.status !== 1 || found.approver !== ask.user)
      return refuse('该审批步骤不在等待您处理')
    if (![1, 2, 3].includes(result)) refuse('审批结果无效')
    decide(ask.book, found, result, remark ?? '')
    note(ask, found.order, results[result]!, remark)
    return true
  },
  'api/Audit/OrderAudit/WithdrawOrder': (ask) => {
    const { OrderId } = json(ask, 'WithdrawOrderEntity')
    if (statusOf(ask.book, OrderId) !== '11100') refuse('单据不在审批中，不能撤回')
    const start = current(ask.book, OrderId).find((one) => one.step.StepIsStart)
    if (start?.approver !== ask.user) refuse('只有提交人可以撤回')
    if (hasDecided(ask.book, OrderId)) refuse('单据已有人审批，不能撤回')
    const asked = current(ask.book, OrderId).filter((one) => one.status === 1)
    endCycle(ask.book, OrderId)
    setStatus(ask.book, OrderId, '10000')
    const { OrderType = '', OrderName = '' } = start!.order
    for (const { approver } of asked)
      addMessage(approver, 18, [nick(ask.book, ask.user), OrderType, OrderName], entityOf(ask.book, start!))
    if (isForm(start!.order)) startApproval(ask.book, start!.order, ask.user)
    note(ask, start!.order, '撤回')
    return true
  },
  'api/Audit/OrderAudit/GetList': (ask) => page(ask, work(ask, json(ask, 'keyWord').AuditStatus)),
  'api/Audit/OrderAudit/GetWorkCount': (ask) => work(ask, 'TodoWork').length,

  'api/SystemManager/Invoke/getList': (ask) =>
    invocations(ask.book).filter((row) => row.order === ask.param('keyValue')),
}
