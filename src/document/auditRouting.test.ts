// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/platform'
import { store } from '@/store'
import { openAuditDocument, toFormEntry } from './auditRouting'

const open = vi.fn(async () => true)
beforeEach(() => {
  storage.clear()
  open.mockClear()
})

const purchase = { PurchaseOrderId: 'd1', PurchaseOrderStatus: '11100' }
const apply = { PurchaseApplyId: 'd1', PurchaseApplyStatus: '11100' }
const byId = { id: 'd1' }

test.each<[type: string, page: string, query?: object, key?: string, handOff?: unknown]>([
  ['销售订单', '/pagesA/sales/manage/detail', byId, 'dingdan', { SalesOrderId: 'd1' }],
  [
    '销售出库',
    '/pagesA/sales/manage/outstore',
    { StockBillId: 'd1' },
    'dingdan',
    { arr: [{ SalesOrderId: 'd1', StockBillId: 'd1' }] },
  ],
  ['销售发票', '/pagesA/sales/orderreport/detail', byId, 'invoice', { arr: [{ InvoiceId: 'd1' }] }],
  ['采购申请', '/pagesA/purchase/apply/detail', byId, 'dingdan', apply],
  ['采购申请单', '/pagesA/purchase/apply/detail', byId, 'dingdan', apply],
  ['采购订单', '/pagesA/purchase/manage/detail', byId, 'dingdan', purchase],
  ['委外订单', '/pagesA/outsourcing/manage/detail', byId, 'dingdan', purchase],
  ['采购发票', '/pagesA/purchase/orderreport/detail', byId],
  ['生产工单', '/pagesA/manufacture/manage/detail', byId, 'manageOrder', 'the record'],
  ['生产订单', '/pagesA/manufacture/manage/detail', byId, 'manageOrder', 'the record'],
  ['产品', '/pagesA/manufacture/manage/detail', byId, 'manageOrder', 'the record'],
  ['产品入库', '/pagesA/manufacture/productIn/detail', byId, 'manageOrder', { StockBillId: 'd1' }],
  [
    '领料单',
    '/pagesA/inventory/materialOut/materialrequisition',
    { StockBillId: 'd1' },
    'manageOrder',
    { StockBillId: 'd1' },
  ],
  ['委外发料单', '/pagesA/inventory/outsourcingStoreIssue/detail', { StockBillId: 'd1' }],
  ['超领申请单', '/pagesA/manufacture/overuse/detail', byId],
  ['其他入库', '/pagesA/inventory/otherin/detail', { StockBillId: 'd1' }],
  ['其他出库', '/pagesA/inventory/otherout/detail', { StockBillId: 'd1' }],
  ['委外入库单', '/pagesA/inventory/outsourcingIn/detail', { StockBillId: 'd1' }],
  ['调拨单', '/pagesA/inventory/transFer/detail', { StockBillId: 'd1' }],
  ['库存盘点', '/pagesA/inventory/stocktaking/details', { StockBillId: 'd1' }],
  ['其他应收单', '/pagesA/arap/otherreceipt/detail', { ExpenseId: 'd1' }],
  ['其他应付单', '/pagesA/arap/otherpayment/detail', { ExpenseId: 'd1' }],
  ['付款单', '/pagesA/finance/payment/detail', byId],
  ['收款单', '/pagesA/finance/receipt/detail', byId],
  ['出库通知单', '/pagesA/sales/issuePlan/detail', byId],
])('%s opens its page once, by either set of names', async (type, page, query, key, handOff) => {
  for (const prefix of ['OrderAudit_Order', 'OrderAuditOrder']) {
    const record = {
      F_Id: 'audit',
      [`${prefix}Id`]: 'd1',
      [`${prefix}Type`]: type,
      [`${prefix}Status`]: '11100',
      [`${prefix}Category`]: 1,
    }
    storage.clear()
    open.mockClear()
    expect(await openAuditDocument(record, open)).toBe(true)
    expect(open.mock.calls).toEqual([[page, query]])
    expect(storage.keys()).toEqual(key ? [key] : [])
    if (key)
      expect(JSON.parse(storage.get(key))).toEqual(
        handOff === 'the record' ? { ...record, AssignId: 'd1' } : handOff,
      )
  }
})

test('a custom form opens the form page, whatever its type, with the names that this page reads', async () => {
  const message = {
    F_Id: 'audit',
    OrderAudit_OrderId: 'f1',
    OrderAudit_OrderType: '销售订单',
    OrderAudit_OrderCategory: 2,
    OrderAudit_OrderStatus: '11100',
    OrderAudit_Approver: 'u2',
    OrderAudit_ApproverResult: 0,
    OrderAudit_FlowNick: '请假',
  }
  const row = {
    OrderAuditId: 'audit',
    OrderAuditOrderId: 'f1',
    OrderAuditOrderType: '销售订单',
    OrderAuditOrderCategory: 2,
    OrderAuditStatus: '11100',
    OrderAuditApproval: 'u2',
    OrderAuditApprovalResult: 0,
    OrderAuditFlowNick: '请假',
  }
  expect(toFormEntry(row)).toBe(row)
  for (const record of [message, row]) {
    open.mockClear()
    expect(await openAuditDocument(record, open)).toBe(true)
    expect(open.mock.calls).toEqual([['/pagesA/flowcenter/design/detail', { id: 'f1', mode: 'use' }]])
    expect(store.OrderAuditOrder).toEqual(row)
  }
  expect(storage.keys()).toEqual([])
})

test.each([
  ['without a type', { OrderAudit_OrderId: 'd1' }],
  ['of an unknown type', { OrderAudit_OrderId: 'd1', OrderAudit_OrderType: '调拨' }],
  ['without a document', { F_Id: 'audit', OrderAudit_OrderType: '生产工单' }],
])('a record %s opens nothing', async (_name, record) => {
  expect(await openAuditDocument(record, open)).toBeUndefined()
  expect(open).not.toHaveBeenCalled()
  expect(storage.keys()).toEqual([])
})
