/** What the audit service knows of a document as one user sees it. */
export interface AuditEntity {
  F_Id?: string
  OrderAudit_OrderId?: string
  OrderAudit_OrderType?: string
  OrderAudit_OrderCategory?: number
  OrderAudit_OrderStatus?: string | number
  OrderAudit_Approver?: string
  OrderAudit_ApproverResult?: number
  OrderAudit_FlowId?: string
  OrderAudit_FlowNick?: string
  OrderAudit_FlowStepId?: string
  OrderAudit_FlowStepIsFirst?: boolean
}

/** One approver in one step of one approval cycle. */
export interface AuditRecordRow {
  AuditRecordId: string
  StepId: string
  StepNick: string
  StepIsFirst?: boolean
  StepIsLast?: boolean
  /** 1: the step is running, 2: it is done. */
  StepReviewProgress: number
  /** 1: the cycle that runs now. */
  Version: number
  ApproverId?: string
  ApproverNick?: string
  /** 1: it waits for this approver, 2: decided. */
  ApproverStatus: number
  /** 0 open, 1 agreed, 2 and 3 refused, 4 sent back. */
  ApproverResult: number
  ApproverResultNick?: string
  ApproverRemark?: string
  ApproverTime?: string
  StayTime?: string
}

export interface FlowStep {
  Key: string
  Title: string
  StepIsStart?: boolean
  StepIsEnd?: boolean
  CountersignatureMode?: number
  AuthUser?: { UserId?: string; UserNick?: string; ApproverNick?: string }[]
  /** Which fields of a designed form the step opens and asks for, as JSON text. */
  FieldPowers?: string | null
}

export interface User {
  UserId?: string
  UserNick?: string
}

/** What the user may do in the approval of a document. */
export interface OwnPermission {
  Agreed?: boolean
  Rejected?: boolean
  Back?: boolean
  Withdraw?: boolean
  Save?: boolean
  SaveAndSubmit?: boolean
}

export interface AuditProgressItem {
  ProgressKey: string
  ProgressTitle: string
  ProgressStatus: 'finish' | 'error' | 'wait'
  ApproverNick: string
  ApproverTime?: string
  StayTime?: string
  ApproverResult?: number
  ApproverResultNick?: string
  ApproverRemark?: string
  IsFirst?: boolean
}

export interface ProgressInput {
  user: User
  entity?: AuditEntity
  steps?: FlowStep[]
  records?: AuditRecordRow[]
  currentStep?: { CurrentStepBackMode?: number }
  /** The user may withdraw the document. */
  withdraw?: boolean
  /**
   * Forms that a company designed itself keep all rows of earlier cycles and their titles, name only those whose
   * decision is open, and can't be sent back.
   */
  customForm?: boolean
}

export interface Progress {
  ownPermission: OwnPermission
  progress: AuditProgressItem[]
  /** Steps to which the current one may send the document back. */
  backSteps: string[]
}

/** Somebody is asked for this decision, in the cycle that runs now. */
export const isWaiting = (row: AuditRecordRow) => row.Version === 1 && row.ApproverStatus === 1

/** Who has decided what, who is expected next, and what this user may do. */
export function buildProgress(input: ProgressInput): Progress {
  const { user, entity = {}, steps = [], records = [], currentStep, customForm } = input
  const ownPermission: OwnPermission = input.withdraw ? { Withdraw: true } : {}
  if (
    entity.OrderAudit_FlowStepIsFirst &&
    entity.OrderAudit_Approver === user.UserId &&
    [0, 4].includes(Number(entity.OrderAudit_ApproverResult ?? NaN)) &&
    (customForm || String(entity.OrderAudit_OrderStatus) !== '10000')
  ) {
    ownPermission.Save = ownPermission.SaveAndSubmit = true
  }

  if (
    entity.F_Id &&
    records.some((row) => row.AuditRecordId === entity.F_Id && row.ApproverStatus === 1 && !row.StepIsFirst)
  ) {
    ownPermission.Agreed = ownPermission.Rejected = true
    if (!customForm && currentStep?.CurrentStepBackMode !== 1) ownPermission.Back = true
  }

  const openRows = records.filter((row) => row.Version === 1 && row.StepReviewProgress !== 2)
  const openSteps = new Set(openRows.map((row) => row.StepId))
  const shown = records.filter((row) =>
    row.Version === 1 ? row.ApproverStatus === 2 : customForm || row.ApproverStatus !== 1,
  )
  const finishedSteps: string[] = []
  const handled = new Set<string>()
  for (const row of shown) {
    if (row.StepReviewProgress === 2 && !openSteps.has(row.StepId)) finishedSteps.push(row.StepId)
    else if (row.StepReviewProgress === 1 && row.Version === 1) handled.add(`${row.StepId} ${row.ApproverId}`)
  }

  const progress = shown.map((row) => decidedLine(row, customForm))
  if (!isComplete(shown.at(-1))) {
    const hasRecords = records.length > 0
    const first = progress.find((line) => line.IsFirst)?.ApproverNick
    for (const step of steps) {
      if (openSteps.size ? !openSteps.has(step.Key) : customForm && hasRecords) continue
      const isOpen = (id?: string) => !!id && !handled.has(`${step.Key} ${id}`)
      const waiting = openRows.filter((row) => row.StepId === step.Key && isOpen(row.ApproverId))
      const allowed = customForm && hasRecords ? [] : (step.AuthUser ?? [])
      const expected = waiting.length ? waiting : allowed.filter((one) => isOpen(one.UserId))
      progress.push({
        ProgressKey: step.Key,
        ProgressTitle: step.Title,
        ProgressStatus: 'wait',
        ApproverNick:
          step.StepIsStart && !customForm ? first || user.UserNick || '' : expected.map(nick).join('，'),
      })
    }
  }
  return { ownPermission, progress, backSteps: currentStep?.CurrentStepBackMode === 3 ? finishedSteps : [] }
}

const nick = (one: { ApproverNick?: string; UserNick?: string }) => one.ApproverNick || one.UserNick || ''

/** The last decision ended the flow: nobody is expected any more. */
const isComplete = (last?: AuditRecordRow) =>
  !!last?.StepIsLast && last.Version === 1 && last.StepReviewProgress === 2 && last.ApproverResult !== 3

function decidedLine(row: AuditRecordRow, keepTitle?: boolean): AuditProgressItem {
  const { ApproverTime, StayTime, ApproverResult, ApproverResultNick, ApproverRemark } = row
  return {
    ProgressKey: row.AuditRecordId,
    ProgressTitle: ApproverResult === 4 && !keepTitle ? '' : row.StepNick,
    ProgressStatus: ApproverResult === 1 ? 'finish' : [2, 3, 4].includes(ApproverResult) ? 'error' : 'wait',
    ApproverNick: row.ApproverNick ?? '',
    ApproverTime,
    StayTime,
    ApproverResult,
    ApproverResultNick,
    ApproverRemark,
    IsFirst: row.StepIsFirst,
  }
}
