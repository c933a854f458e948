import Tool from '@/common/tool'
import { changeVuex } from '@/store'
import type { Row } from '@/utils/records'
import { kinds, type DocumentKind } from './kinds'
import { idField, openDocument, type OpenPage } from './openDocument'

/** What an audit record says of its document. */
interface Facts {
  id: unknown
  status: unknown
  record: Row
}

const withStatus =
  (field: string) =>
  ({ status }: Facts) => ({ [field]: status })
const withRecord = ({ record }: Facts) => record

/** The documents behind the types of audit records, and what their pages are handed beside the id. */
export const AuditDocumentRouting: Record<string, [kind: DocumentKind, more?: (facts: Facts) => Row]> = {
  销售订单: [kinds.salesOrder],
  销售出库: [kinds.salesOutstore, ({ id }) => ({ SalesOrderId: id })],
  销售发票: [kinds.salesInvoice],
  采购申请: [kinds.purchaseApply, withStatus('PurchaseApplyStatus')],
  采购申请单: [kinds.purchaseApply, withStatus('PurchaseApplyStatus')],
  采购订单: [kinds.purchaseOrder, withStatus('PurchaseOrderStatus')],
  委外订单: [kinds.outsourcingOrder, withStatus('PurchaseOrderStatus')],
  采购发票: [kinds.purchaseInvoice],
  生产工单: [kinds.productionOrder, withRecord],
  生产订单: [kinds.productionOrder, withRecord],
  产品: [kinds.productionOrder, withRecord],
  产品入库: [kinds.productIn],
  领料单: [kinds.materialRequisition],
  委外发料单: [kinds.outsourcingIssue],
  超领申请单: [kinds.overuse],
  其他入库: [kinds.otherIn],
  其他出库: [kinds.otherOut],
  委外入库单: [kinds.outsourcingIn],
  调拨单: [kinds.transfer],
  库存盘点: [kinds.countBill],
  其他应收单: [kinds.otherReceivable],
  其他应付单: [kinds.otherPayable],
  付款单: [kinds.payment],
  收款单: [kinds.receipt],
  出库通知单: [kinds.issueNotice],
}

/**
 * Opens the document of an audit record, a custom form by its category, any other by its type. Gives whether a
 * page has opened. Messages and notifications name the fields `OrderAudit_OrderId` …, rows of the approval center
 * `OrderAuditOrderId` ….
 */
export async function openAuditDocument(record: Row, open: OpenPage = Tool.toPage): Promise<boolean> {
  const [id, type, category, status] = ['OrderId', 'OrderType', 'OrderCategory', 'OrderStatus'].map(
    (name) => record[`OrderAudit_${name}`] ?? record[`OrderAudit${name}`],
  )
  // without an id the page would make a new document
  if (!id) return false
  if (Number(category) === 2) {
    changeVuex({ name: 'OrderAuditOrder', data: toFormEntry(record) })
    return open('/pagesA/flowcenter/design/detail', { id: String(id), mode: 'use' })
  }
  const [kind, more] = AuditDocumentRouting[String(type)] ?? []
  if (!kind) return false
  return openDocument(kind, { ...more?.({ id, status, record }), [idField(kind)]: id }, open)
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
