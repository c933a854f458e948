import { askErp, sessionRefused } from '@/api/askErp'
import { failureText, type Outcome } from '@/api/send'
import { currentUser } from '@/session/currentUser'
import type { DocumentKind } from './kinds'
import {
  buildProgress,
  type AuditEntity,
  type AuditRecordRow,
  type FlowStep,
  type Progress,
} from './progress'

/**
 * The calls of the audit service by name: their entity, where it isn't `OrderAudit`, and the query parameter that
 * takes the values as one JSON text. Without such a parameter each value has its own.
 */
const calls = {
  GetOrderAuditEntity: { json: 'KeyWord' },
  GetOrderAuditRecordByOrderId: {},
  GetFlowEntityBySearchKey: { entity: 'DesignFlow', json: 'SearchKey' },
  GetCurrentStepData: { entity: 'DesignFlowStep' },
  VerifyExsitAuditRecord: {},
  GenerateOrderAuditRecord: { json: 'GenerateOrderEntity', post: true },
  NeedAgainGenerate: {},
  Edit: { post: true, body: true },
  WithdrawOrder: { json: 'WithdrawOrderEntity', post: true },
  GetList: { json: 'keyWord' },
  GetWorkCount: {},
} satisfies Record<string, { entity?: string; json?: string; post?: true; body?: true }>
type AuditCall = keyof typeof calls

export const auditPath = (name: AuditCall) => {
  const { entity = 'OrderAudit' } = calls[name] as { entity?: string }
  return `api/Audit/${entity}/${name}`
}

export function audit<T = unknown>(name: AuditCall, values: object = {}): Promise<Outcome<T>> {
  const { json, post, body } = calls[name] as { json?: string; post?: true; body?: true }
  return askErp<T>({
    path: auditPath(name),
    query: body ? {} : json ? { [json]: JSON.stringify(values) } : { ...values },
    ...(post && { method: 'POST', data: body ? values : {} }),
  })
}

interface FlowEntity {
  FlowId?: string
  FlowNick?: string
  FlowSteps?: {
    StepId: string
    StepNick: string
    StepIsStart?: boolean
    StepIsEnd?: boolean
    StepCountersignatureMode?: number
    StepAuthUser?: FlowStep['AuthUser']
    StepFieldPowers?: string | null
  }[]
}

/** Steps, none, or "unknown" when it could not be asked: that must never pass for a form without approval. */
export type Flow =
  { end: 'known'; id?: string; nick?: string; steps: FlowStep[] } | { end: 'unknown'; message: string }

/** Asks for the flow by `FormId`, or by `FlowId` where a form is on its way already. */
export async function askFlow(key: { FormId?: string; FlowId?: string }): Promise<Flow> {
  if (!key.FormId && !key.FlowId) return { end: 'known', steps: [] }
  const outcome = await audit<FlowEntity | null>('GetFlowEntityBySearchKey', key)
  if (outcome.end === 'unreachable') return { end: 'unknown', message: failureText() }
  // some servers refuse the question for a form that has no flow
  const told = outcome.status === 200 && typeof outcome.envelope?.Succeed === 'boolean'
  if (!told || sessionRefused(outcome))
    return { end: 'unknown', message: failureText(outcome.envelope, '服务器没有正常答复') }
  const flow = outcome.end === 'answered' ? outcome.data : undefined
  return {
    end: 'known',
    id: flow?.FlowId,
    nick: flow?.FlowNick,
    steps: (flow?.FlowSteps ?? []).map((step) => ({
      Key: step.StepId,
      Title: step.StepNick,
      StepIsStart: step.StepIsStart,
      StepIsEnd: step.StepIsEnd,
      CountersignatureMode: step.StepCountersignatureMode,
      AuthUser: step.StepAuthUser,
      FieldPowers: step.StepFieldPowers,
    })),
  }
}

/** Lets the server make the records of a document in approval that lacks them. */
export const makeRecordsAgain = ({ formId, audit: named }: DocumentKind, orderId: string) =>
  audit('NeedAgainGenerate', {
    routerId: formId,
    orderId,
    orderType: named?.type,
    orderCategory: 1,
    jumpPage: named?.page,
  })

interface ApprovalKey {
  formId?: string
  /** In place of the form's id, where a custom form is on its way already; the audit entity knows it, too. */
  flowId?: string
  /** Missing for a document that was never saved. */
  orderId?: string
  customForm?: boolean
}

export interface Approval extends Progress {
  entity?: AuditEntity
  records: AuditRecordRow[]
  flow: Flow
  /** Why the user's part in it isn't known. */
  failure?: string
}

export const noApproval: Approval = {
  ownPermission: {},
  progress: [],
  backSteps: [],
  records: [],
  flow: { end: 'known', steps: [] },
}

/**
 * Everything about a document's approval in two exchanges: what the user may do and how far it has come. An answer
 * that fails only leaves its part out.
 */
export async function loadApproval({ formId, flowId, orderId, customForm }: ApprovalKey): Promise<Approval> {
  const user = currentUser()
  let failure: string | undefined
  const entity = orderId ? await answerOf<AuditEntity>(findEntity(orderId)) : undefined
  const mayWithdraw =
    entity?.OrderAudit_ApproverResult === 1 &&
    (entity.OrderAudit_FlowStepIsFirst || entity.OrderAudit_Approver === user.UserId)
  const stepId = entity?.OrderAudit_FlowStepId
  const [flow, records, decided, currentStep] = await Promise.all([
    askFlow(customForm && !formId ? { FlowId: flowId || entity?.OrderAudit_FlowId } : { FormId: formId }),
    orderId && answerOf<AuditRecordRow[]>(audit('GetOrderAuditRecordByOrderId', { OrderId: orderId })),
    mayWithdraw && answerOf<boolean>(audit('VerifyExsitAuditRecord', { OrderId: orderId }), 'optional'),
    stepId &&
      answerOf<{ CurrentStepBackMode?: number }>(audit('GetCurrentStepData', { StepId: stepId }), 'optional'),
  ])
  const rows = Array.isArray(records) ? records : []
  const progress = buildProgress({
    user,
    entity,
    steps: flow.end === 'known' ? flow.steps : [],
    records: rows,
    currentStep: currentStep || undefined,
    withdraw: mayWithdraw && !decided,
    customForm,
  })
  return { ...progress, entity, records: rows, flow, failure }

  async function answerOf<T>(asked: Promise<Outcome<unknown>>, need?: 'optional'): Promise<T | undefined> {
    const outcome = await asked
    if (outcome.end === 'answered') return (outcome.data ?? undefined) as T | undefined
    if (!need) failure ??= failureText(outcome)
  }
}

/**
 * Which approval a page goes on with after a reading. A new one belongs to the document as it is now: where that isn't
 * read, nobody has seen it, so the approval before stays, and the next decision finds out.
 */
export function nextApproval(read: Approval, before: Approval, isRead: boolean): Approval {
  const isKnown = read.failure ? !before.entity : isRead || read.entity?.F_Id === before.entity?.F_Id
  return isKnown ? read : before
}

/** The document's approval as this user sees it: the decision that waits for the user, else the last one. */
export const findEntity = (orderId: string) =>
  audit<AuditEntity | null>('GetOrderAuditEntity', {
    OrderAudit_OrderId: orderId,
    OrderAudit_Approver: currentUser().UserId,
  })
