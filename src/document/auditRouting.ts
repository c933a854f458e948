import Tool from '@/common/tool'
import { handOver } from '@/selection/handOff'
import { changeVuex } from '@/store'
import type { Row } from '@/utils/records'
import { kinds, type DocumentKind } from './kinds'
import { idField, openDocument, type OpenPage } from './openDocument'

/** The kind of document behind a type of audit records. Where several share one, the first has the page. */
const kindOf = (type: string) =>
  Object.values<DocumentKind>(kinds).find(
    ({ formId, audit, title, approvedAs = [] }) =>
      formId && [audit?.type ?? title, ...approvedAs].includes(type),
  )

/**
 * Opens the document of an audit record, a custom form by its category, any other by its type. Gives whether a
 * page has opened; nothing where the app has no page for it. Messages and notifications name the fields
 * `OrderAudit_OrderId` …, rows of the approval center `OrderAuditOrderId` ….
 */
export async function openAuditDocument(
  record: Row,
  open: OpenPage = Tool.toPage,
): Promise<boolean | undefined> {
  const [id, type, category, status] = ['OrderId', 'OrderType', 'OrderCategory', 'OrderStatus'].map(
    (name) => record[`OrderAudit_${name}`] ?? record[`OrderAudit${name}`],
  )
  // without an id the page would make a new document
  if (!id) return
  if (Number(category) === 2) {
    changeVuex({ name: 'OrderAuditOrder', data: toFormEntry(record) })
    return open('/pagesA/flowcenter/design/detail', { id: String(id), mode: 'use' })
  }
  const kind = kindOf(String(type))
  if (!kind) return
  return openDocument(kind, { ...beside(kind, { id, status, record }), [idField(kind)]: id }, open)
}

/** The same for the record of a message: those come from all companies of the user, and the page says so. */
export const openFromMessage = (record: Row, open: OpenPage = Tool.toPage) =>
  openAuditDocument(record, (page, query) => {
    handOver('fromMessage', true)
    return open(page, query)
  })

function beside(
  { prefix, handOff }: DocumentKind,
  { id, status, record }: Record<'id' | 'status', unknown> & { record: Row },
) {
  const { audited } = handOff ?? {}
  if (audited === 'record') return record
  if (audited === 'status') return { [`${prefix}Status`]: status }
  return audited && { [audited]: id }
}

/** What the form page calls the fields of the audit entity. */
const formEntry = {
  OrderAuditId: 'F_Id',
  OrderAuditOrderType: 'OrderAudit_OrderType',
  OrderAuditStatus: 'OrderAudit_OrderStatus',
  OrderAuditOrderBiller: 'OrderAudit_OrderBiller',
  OrderAuditApproval: 'OrderAudit_Approver',
  OrderAuditApprovalResult: 'OrderAudit_ApproverResult',
  OrderAuditOrderId: 'OrderAudit_OrderId',
  OrderAuditFlowId: 'OrderAudit_FlowId',
  OrderAuditFlowStepId: 'OrderAudit_FlowStepId',
  OrderAuditOrderCategory: 'OrderAudit_OrderCategory',
  OrderAuditFlowNick: 'OrderAudit_FlowNick',
}

/** An audit record under the names of the form page, which a row of the approval center has already. */
export const toFormEntry = (record: Row): Row =>
  'OrderAudit_OrderId' in record
    ? Object.fromEntries(Object.entries(formEntry).map(([name, source]) => [name, record[source]]))
    : record
