import type { Query } from '@/host'
import type { Path } from '@/routes'
import type { HandOff } from '@/selection/handOff'

export type Module =
  'PSIBase' | 'PSISales' | 'PSIPurchase' | 'PSIInventory' | 'PSIFinance' | 'Manufacture' | 'SystemManager'

/** What a button of a document does; its look stands in `buttons.ts`. */
export type Action =
  | 'remove'
  | 'draft'
  | 'submit'
  | 'agree'
  | 'refuse'
  | 'withdraw'
  | 'reverse'
  | 'close'
  | 'reopen'
  | 'print'
  | 'release'
  | 'start'
  | 'withdrawLines'

/** The buttons of a bar from left to right, and which of them stand on the bar instead of in its menu. */
interface Bar {
  order: Action[]
  main: Action[]
}

/** What an approval hands over beside the id: the status, its whole record, or the id under one more name. */
type Audited = 'status' | 'record' | `${string}Id`

/** How the next number of a new document is asked for; a bare word is a number series. */
type NumberSource = string | { action: string; module?: Module; post?: object; field?: string }

export interface DocumentKind {
  /** Name of the document and, unless `audit` has another, of its type in approvals. */
  title: string
  /** Further names of that type. */
  approvedAs?: readonly string[]
  page: Path
  /**
   * How an existing document reaches its page: the query that names its id, and the hand-off of its row, which may
   * name it by either of its names.
   */
  idIn?: 'id' | 'StockBillId' | 'ExpenseId'
  /** Fixed parts of its address, by which a page of several kinds knows this one. */
  query?: Query
  handOff?: { key: HandOff; list?: true; eitherName?: true; audited?: Audited }
  /** Further hand-offs of which its page makes a new one. */
  madeFrom?: readonly HandOff[]
  /** The page where new ones are made, if that isn't its own. */
  madeAt?: Path

  /** Fields of the record begin with this word and an underscore. */
  prefix: string
  /** What further fields begin with that can be edited. */
  parts?: string[]
  /** The field that holds its lines, where it isn't `Details`. */
  lines?: 'Children'
  /** The field that names it in rows; the prefix and "Id" when missing. */
  namedBy?: string
  /** The field that tells that it is closed; `IsClosed` when missing. */
  closedBy?: string
  /** Stock bills share one entity and differ by this code. */
  type?: string
  entity: string
  module: Module
  /** Actions of the entity that are served under another module. */
  under?: Partial<Record<string, Module>>
  /** Action and parameter that read one document. */
  read: [action: string, parameter: string]
  add?: string
  edit?: string
  /** Its records have no status: they can always be changed. */
  noStatus?: true
  number?: NumberSource

  /** Approval form. Without one the server knows no flow, and a submit approves at once. */
  formId?: string
  /** Steps that the form's flow needs before anybody is asked: a lone start step asks nobody. */
  steps: 1 | 2
  /** A new one shows who will have to approve it. */
  showsSteps?: true
  /** What the audit service is told about the document, where the client asks it to make the records. */
  audit?: {
    type: string
    page: string
    afterSubmit?: true
    atReload?: true
    /** The message once they are made after a submit. */
    made?: string
  }

  bar: Bar
  /** Its path in the user's menu. Of several kinds with the same one, the first is meant by it. */
  menu: string
  /** The buttons there say who may delete, submit and reverse it. */
  asksMenu?: true
  closable?: true
  /** Actions that a status offers beside the usual ones. */
  also?: Partial<Record<string, Action[]>>
  /** Statuses that are read-only here and editable elsewhere. */
  locked?: string[]
  /** 反审核 saves the whole record as a draft, and doesn't ask. */
  reversedAsDraft?: true
  /** Sent with every decision. */
  decision?: object
  /** The page stays when the document was closed or reopened; others go back. */
  staysClosed?: true

  /** Messages after 提交 and 暂存, after 反审核, after a decision and after 删除, and the question before it. */
  saved: [submitted: string, draft: string]
  reversed: string
  decided: string
  removed: string
  removeQuestion: string
}

const sales: Bar = {
  order: ['remove', 'refuse', 'close', 'reopen', 'withdraw', 'draft', 'agree', 'reverse', 'submit', 'print'],
  main: ['agree', 'submit', 'print'],
}
const purchase: Bar = {
  order: ['remove', 'draft', 'refuse', 'close', 'reopen', 'withdraw', 'submit', 'agree', 'reverse'],
  main: ['withdraw', 'submit', 'agree'],
}
const stock: Bar = { ...purchase, main: ['reopen', ...purchase.main] }
const plain: Bar = {
  order: ['remove', 'draft', 'submit', 'reverse', 'agree', 'refuse'],
  main: ['submit', 'agree'],
}
const report: Bar = { order: ['submit', 'draft', 'reverse', 'remove'], main: ['submit'] }
const count: Bar = { order: ['draft', 'submit'], main: ['submit'] }
const link: Bar = { order: ['draft', 'remove', 'submit', 'reverse'], main: ['submit'] }
const production: Bar = {
  order: [
    'remove',
    'draft',
    'refuse',
    'withdraw',
    'withdrawLines',
    'reverse',
    'submit',
    'agree',
    'release',
    'start',
  ],
  main: ['submit', 'agree', 'release', 'start'],
}

const orderSaved: [string, string] = ['订单保存成功', '订单保存成功']
const savedOrDrafted: [string, string] = ['订单保存成功', '订单暂存成功']
const done: [string, string] = ['操作成功', '操作成功']
const submittedOrDrafted: [string, string] = ['提交成功', '暂存成功']

const usual = {
  steps: 2,
  reversed: '反审核成功',
  decided: '订单保存成功',
  removed: '订单已删除',
  removeQuestion: '您确定要删除该单据吗',
} as const
const auditCancelled = { reversed: '取消审核成功' }
const flowCreated = { decided: '创建审批流成功' }
const shortRemoval = { removed: '已删除', removeQuestion: '您确定要删除吗?' }

const entity = { read: ['GetEntity', 'keyValue'] as [string, string] }
const writtenUnderBase = { Add: 'PSIBase', Edit: 'PSIBase', Remove: 'PSIBase' } as const
const stockBill = {
  prefix: 'StockBill',
  entity: 'StockBill',
  module: 'PSIInventory',
  read: ['GetStockBillOrderData', 'StockBillId'] as [string, string],
  idIn: 'StockBillId',
} as const

const purchaseOrder = {
  idIn: 'id',
  handOff: { key: 'dingdan', audited: 'status' },
  madeFrom: ['applyOrder'],
  prefix: 'PurchaseOrder',
  entity: 'PurchaseOrder',
  module: 'PSIPurchase',
  under: writtenUnderBase,
  read: ['GetPurchaseOrderData', 'PurchaseOrderId'] as [string, string],
  number: { action: 'GetOrderName?OrderType=PurchaseOrder', field: 'PurchaseOrder_Name' },
  steps: 1,
  bar: purchase,
  closable: true,
  saved: savedOrDrafted,
} as const

const stockNotice = {
  ...usual,
  ...entity,
  page: '/pagesA/sales/issuePlan/detail',
  idIn: 'id',
  madeFrom: ['noticeData'],
  prefix: 'StockNotice',
  entity: 'StockNotice',
  module: 'PSIInventory',
  number: { action: 'GetOrderNumber', post: {} },
  formId: '93d199b2-7d64-4676-8ed6-0e23374d400d',
  steps: 1,
  showsSteps: true,
  audit: { type: '出库通知单', page: '/sales/issuePlan/detail', afterSubmit: true },
  bar: sales,
  closable: true,
  saved: done,
} as const

const expense = {
  idIn: 'ExpenseId',
  prefix: 'Expense',
  entity: 'Expense',
  module: 'PSISales',
  under: { ...writtenUnderBase, GetExpenseData: 'PSIBase' },
  read: ['GetExpenseData', 'ExpenseId'] as [string, string],
  bar: sales,
  closable: true,
  saved: orderSaved,
} as const

/** Every kind of document, as data: where it is kept, who approves it, what it offers and says. */
export const kinds = {
  salesOrder: {
    ...usual,
    ...auditCancelled,
    title: '销售订单',
    page: '/pagesA/sales/manage/detail',
    menu: '/sales/manage',
    idIn: 'id',
    handOff: { key: 'dingdan', eitherName: true },
    madeFrom: ['quotationData'],
    prefix: 'SalesOrder',
    entity: 'SalesOrder',
    module: 'PSISales',
    under: writtenUnderBase,
    read: ['GetSalesOrderData', 'SalesOrderId'],
    number: { action: 'GetOrderNumber', post: {} },
    formId: '32fd0b12-85e0-4f63-999e-2f00884c1f2c',
    showsSteps: true,
    steps: 1,
    audit: { type: '销售订单', page: '/sales/manage/detail', afterSubmit: true, atReload: true },
    bar: sales,
    closable: true,
    staysClosed: true,
    decision: { OrderAudit_OrderStatus: '11500' },
    saved: orderSaved,
  },
  salesOutstore: {
    ...usual,
    ...auditCancelled,
    ...stockBill,
    title: '销售出库单',
    approvedAs: ['销售出库'],
    page: '/pagesA/sales/manage/outstore',
    menu: '/sales/manage',
    handOff: { key: 'dingdan', list: true, audited: 'SalesOrderId' },
    madeFrom: ['current'],
    type: '100100',
    number: 'SalesOutStockBill',
    formId: '6ba40be7-d6a2-4381-9c6b-86545e4eede3',
    bar: sales,
    closable: true,
    saved: done,
  },
  issueNotice: { ...stockNotice, title: '出库通知单', menu: '/sales/sendnotice' },
  receiveNotice: {
    ...stockNotice,
    title: '入库通知单',
    menu: '/purchase/receipt-notice',
    query: { index: '1' },
  },
  salesInvoice: {
    ...usual,
    title: '对账结算单',
    page: '/pagesA/sales/orderreport/detail',
    menu: '/sales/invoice',
    idIn: 'id',
    handOff: { key: 'invoice', list: true },
    madeFrom: ['unInvoiceList'],
    prefix: 'SalesInvoice',
    namedBy: 'InvoiceId',
    entity: 'SalesInvoice',
    module: 'PSISales',
    read: ['GetSalesInvoiceData', 'InvoiceId'],
    number: 'SalesOrderInvoice',
    formId: '2ddaa04d-a907-42aa-b231-5a3c31b8857e',
    audit: { type: '销售发票', page: '/sales/invoice/detail', afterSubmit: true },
    bar: sales,
    closable: true,
    saved: done,
  },
  purchaseOrder: {
    ...usual,
    ...auditCancelled,
    ...purchaseOrder,
    title: '采购订单',
    page: '/pagesA/purchase/manage/detail',
    menu: '/purchase/manage',
    formId: '930436aa-7eed-4905-bba4-e8b34589fff5',
    audit: { type: '采购订单', page: '/purchase/manage/detail', afterSubmit: true, atReload: true },
  },
  outsourcingOrder: {
    ...usual,
    ...auditCancelled,
    ...purchaseOrder,
    title: '委外订单',
    page: '/pagesA/outsourcing/manage/detail',
    menu: '/outsourcing/manage',
    formId: '663c8ec6-6f07-46e8-81cf-a77fc8eb3a31',
    audit: { type: '委外订单', page: '/outsourcing/manage/detail', afterSubmit: true, atReload: true },
  },
  purchaseApply: {
    ...usual,
    ...entity,
    title: '采购申请单',
    approvedAs: ['采购申请'],
    page: '/pagesA/purchase/apply/detail',
    menu: '/purchase/apply',
    idIn: 'id',
    handOff: { key: 'dingdan', audited: 'status' },
    prefix: 'PurchaseApply',
    entity: 'PurchaseApply',
    module: 'PSIPurchase',
    number: { action: 'GetPurchaseApplyName', field: 'PurchaseApply_Name' },
    formId: 'aaa86a1d-e85a-4c52-9ca4-6bba80be9923',
    audit: { type: '采购申请单', page: '/purchase/apply/detail', afterSubmit: true },
    bar: purchase,
    closable: true,
    saved: savedOrDrafted,
  },
  purchaseInvoice: {
    ...usual,
    title: '采购对账单',
    page: '/pagesA/purchase/orderreport/detail',
    menu: '/purchase/invoice',
    idIn: 'id',
    madeFrom: ['unInvoiceList'],
    prefix: 'PurchaseInvoice',
    entity: 'PurchaseInvoice',
    module: 'PSIPurchase',
    read: ['GetPurchaseInvoiceData', 'InvoiceId'],
    number: 'PurchaseOrderInvoice',
    formId: 'e632b463-f3d5-4b38-84a4-1e69993b3336',
    audit: { type: '采购发票', page: '/purchase/invoice/detail', afterSubmit: true },
    bar: sales,
    closable: true,
    saved: done,
  },
  otherIn: {
    ...usual,
    ...flowCreated,
    ...stockBill,
    title: '其他入库',
    page: '/pagesA/inventory/otherin/detail',
    menu: '/inventory/otherin',
    type: '300200',
    number: 'OtherInStockBill',
    formId: '2bbccf64-0f0c-439a-b25c-265911a8c296',
    audit: { type: '其他入库', page: '/inventory/otherin/detail', afterSubmit: true },
    bar: sales,
    saved: savedOrDrafted,
  },
  otherOut: {
    ...usual,
    ...flowCreated,
    ...stockBill,
    title: '其他出库',
    page: '/pagesA/inventory/otherout/detail',
    menu: '/inventory/otherout',
    type: '300100',
    number: 'OtherInStockBill',
    formId: '92da10e1-bddd-4560-93c4-843961e3946d',
    audit: { type: '其他出库', page: '/inventory/otherout/detail', afterSubmit: true },
    bar: plain,
    saved: savedOrDrafted,
  },
  materialRequisition: {
    ...usual,
    ...stockBill,
    title: '领料单',
    page: '/pagesA/inventory/materialOut/materialrequisition',
    menu: '/inventory/materialrequisition',
    handOff: { key: 'manageOrder' },
    madeFrom: ['reqData', 'outData'],
    type: '400100',
    number: 'StoreMaterialRequisition',
    formId: '8ceda7b4-4e93-4f96-8fea-c2d2f9ac87c5',
    bar: sales,
    closable: true,
    saved: done,
  },
  outsourcingIn: {
    ...usual,
    ...flowCreated,
    ...stockBill,
    title: '委外入库单',
    page: '/pagesA/inventory/outsourcingIn/detail',
    menu: '/inventory/outsourcingin',
    madeFrom: ['chooseOutSourceInList'],
    type: '500200',
    number: 'OutSourcingInStockBill',
    formId: '1149edc9-f51c-4359-8657-82c7923b40a3',
    showsSteps: true,
    bar: stock,
    closable: true,
    saved: savedOrDrafted,
  },
  outsourcingIssue: {
    ...usual,
    ...flowCreated,
    ...stockBill,
    title: '委外发料单',
    page: '/pagesA/inventory/outsourcingStoreIssue/detail',
    menu: '/inventory/outsourcingin',
    madeFrom: ['chooseOutStoreIssueList'],
    type: '200100',
    number: 'OutSourcingOutStockBill',
    formId: '92da10e1-bddd-4560-93c4-843961e3946d',
    showsSteps: true,
    bar: stock,
    closable: true,
    saved: savedOrDrafted,
  },
  transfer: {
    ...usual,
    ...flowCreated,
    ...stockBill,
    title: '调拨单',
    page: '/pagesA/inventory/transFer/detail',
    menu: '/inventory/transfer',
    madeAt: '/pagesA/inventory/stocktaking/operation',
    namedBy: 'TransferId',
    type: '700100',
    read: ['GetTransferOrderData', 'TransferId'],
    formId: '1149edc9-f51c-4359-8657-82c7923b40a3',
    bar: stock,
    saved: savedOrDrafted,
  },
  countBill: {
    ...usual,
    ...flowCreated,
    ...stockBill,
    title: '库存盘点',
    page: '/pagesA/inventory/stocktaking/details',
    menu: '/inventory/stocktaking',
    madeAt: '/pagesA/inventory/stocktaking/operation',
    type: '600200',
    formId: '1149edc9-f51c-4359-8657-82c7923b40a3',
    bar: stock,
    saved: savedOrDrafted,
  },
  productIn: {
    ...usual,
    ...auditCancelled,
    ...stockBill,
    title: '产品入库单',
    page: '/pagesA/manufacture/productIn/detail',
    menu: '/inventory/productin',
    idIn: 'id',
    handOff: { key: 'manageOrder' },
    madeFrom: ['productInStock', 'productOutStock'],
    type: '400200',
    number: 'ProductInStockBill',
    formId: '10ddfc1c-8001-4e1d-8a18-5722828bebbe',
    showsSteps: true,
    steps: 1,
    audit: { type: '产品入库', page: '/manufacture/productIn/detail', afterSubmit: true, atReload: true },
    bar: sales,
    locked: ['11400'],
    saved: savedOrDrafted,
  },
  productionOrder: {
    ...usual,
    ...auditCancelled,
    title: '生产订单',
    approvedAs: ['生产订单', '产品'],
    page: '/pagesA/manufacture/manage/detail',
    menu: '/manufacture/manage',
    idIn: 'id',
    handOff: { key: 'manageOrder', audited: 'record' },
    prefix: 'Assign',
    lines: 'Children',
    entity: 'Assign',
    module: 'Manufacture',
    read: ['GetAssignData', 'AssignId'],
    number: { action: 'GetAssignOrderNumber', field: 'AssignOrderName' },
    formId: 'f3bd678b-f569-4923-ac8e-0be291660602',
    audit: { type: '生产工单', page: '/manufacture/manage/detail', atReload: true },
    bar: production,
    saved: savedOrDrafted,
    removeQuestion: '确定要删除吗？',
  },
  overuse: {
    ...usual,
    ...shortRemoval,
    ...entity,
    title: '超领申请单',
    page: '/pagesA/manufacture/overuse/detail',
    menu: '/manufacture/overuse',
    idIn: 'id',
    prefix: 'Overuse',
    entity: 'Overuse',
    module: 'Manufacture',
    number: { action: 'GetOveruseName', field: 'OveruseName' },
    formId: '9c698f9e-c522-4a73-9c46-91989eb0eac4',
    bar: plain,
    also: { 11100: ['remove'], 11300: ['remove'], 11400: ['remove'] },
    saved: submittedOrDrafted,
  },
  payment: {
    ...usual,
    title: '付款单',
    page: '/pagesA/finance/payment/detail',
    menu: '/arap/payment',
    idIn: 'id',
    madeFrom: ['payDataList', 'orderPayDataList'],
    prefix: 'Payment',
    entity: 'Payment',
    module: 'PSISales',
    read: ['GetPaymentData', 'PaymentId'],
    number: 'Payment',
    formId: '35604467-e362-423d-8a17-6e20f59afffe',
    bar: sales,
    closable: true,
    saved: done,
  },
  receipt: {
    ...usual,
    title: '收款单',
    page: '/pagesA/finance/receipt/detail',
    menu: '/arap/receipt',
    idIn: 'id',
    madeFrom: ['receipt', 'orderData', 'receiptDataList'],
    prefix: 'Receipt',
    entity: 'Receipt',
    module: 'PSISales',
    read: ['GetReceiptData', 'ReceiptId'],
    number: 'Receipt',
    formId: '2375a8ae-e330-48ab-a695-d2f2c393a562',
    bar: sales,
    closable: true,
    saved: done,
  },
  otherReceivable: {
    ...usual,
    ...auditCancelled,
    ...expense,
    title: '其他应收单',
    page: '/pagesA/arap/otherreceipt/detail',
    menu: '/arap/otherreceipt',
    number: 'OtherReceipt',
    formId: 'd0b23d5c-cfb0-4873-9731-71412f282c8b',
    audit: { type: '其他应收单', page: '/arap/otherreceipt/detail', afterSubmit: true },
  },
  otherPayable: {
    ...usual,
    ...expense,
    title: '其他应付单',
    page: '/pagesA/arap/otherpayment/detail',
    menu: '/arap/otherpayment',
    number: 'OtherPayment',
    formId: '4dbb6f10-36ee-499d-979c-c76731a32ab7',
    audit: { type: '其他应付单', page: '/arap/otherpayment/detail', afterSubmit: true },
  },
  /** The older editor of count bills, which also makes new ones. */
  count: {
    ...usual,
    ...stockBill,
    title: '盘点',
    page: '/pagesA/inventory/count',
    menu: '/inventory/stocktaking',
    idIn: 'id',
    type: '600200',
    read: ['GetEntity', 'key'],
    number: 'Stocktaking',
    formId: '5d45e5b0-8524-413a-b2c4-fc7577d50c36',
    audit: {
      type: '其他入库',
      page: '/inventory/stocktaking/detail',
      afterSubmit: true,
      made: '添加审核成功',
    },
    bar: count,
    saved: ['修改成功', '修改成功'],
  },
  quotation: {
    ...usual,
    ...auditCancelled,
    title: '报价单',
    page: '/pagesA/sales/quotation/detail',
    menu: '/sales/quotation',
    idIn: 'id',
    handOff: { key: 'QuoteOrder' },
    prefix: 'QuoteOrder',
    entity: 'QuoteOrder',
    module: 'PSISales',
    read: ['GetQuoteOrderData', 'QuoteId'],
    number: 'QuoteOrder',
    bar: sales,
    closable: true,
    saved: orderSaved,
  },
  purchaseInstore: {
    ...usual,
    ...stockBill,
    title: '采购入库单',
    page: '/pagesA/purchase/manage/instore',
    menu: '/scaninventorry/purchasein',
    handOff: { key: 'dingdan', list: true },
    madeFrom: ['current'],
    type: '200200',
    number: 'PurchaseInStockBill',
    // receipts of outsourced work can be withdrawn
    bar: purchase,
    saved: ['订单入库成功', '订单暂存成功'],
    reversed: '订单反审核成功',
  },
  completionReport: {
    ...usual,
    ...shortRemoval,
    ...entity,
    title: '完工汇报',
    page: '/pagesA/manufacture/assignclosure/detail',
    menu: '/manufacture/assignclosure',
    idIn: 'id',
    prefix: 'Closure',
    entity: 'Closure',
    module: 'Manufacture',
    add: 'MultiAdd',
    edit: 'MultiEdit',
    number: 'WorkingOrderClosure',
    bar: plain,
    also: { 11100: ['remove', 'draft', 'submit'], 11300: ['remove'], 11400: ['remove'] },
    saved: submittedOrDrafted,
  },
  processReport: {
    ...usual,
    title: '工序汇报单',
    page: '/pagesA/manufacture/processreportbatch/detail',
    menu: '/manufacture/processreportbatch',
    idIn: 'id',
    prefix: 'Report',
    parts: ['InspectionDetail'],
    // rows of its list stand for lines
    namedBy: 'ReportEntry_Report',
    closedBy: 'IsDelete',
    entity: 'Report',
    module: 'Manufacture',
    read: ['GetEntity', 'keyvalue'],
    bar: report,
    saved: submittedOrDrafted,
    removed: '删除成功',
  },
  inspection: {
    ...usual,
    ...entity,
    title: '检验单',
    page: '/pagesA/check/checklist/detail',
    menu: '/quality/qualitygroup/checklist',
    idIn: 'id',
    madeFrom: ['InspectionList'],
    prefix: 'Inspection',
    parts: ['PlanActual'],
    // rows of its list stand for lines
    namedBy: 'InspectionEntry_Inspection',
    entity: 'Inspection',
    module: 'PSIInventory',
    number: { action: 'GetOrderNumber', post: {} },
    bar: sales,
    saved: submittedOrDrafted,
    reversed: '检验单反审核成功',
  },
  inspectionPlan: {
    ...usual,
    ...shortRemoval,
    ...entity,
    title: 'SIP检验方案',
    page: '/pagesA/check/sipcheck/detail',
    menu: '/quality/qualitygroup/sipcheck',
    idIn: 'id',
    prefix: 'Plan',
    entity: 'Plan',
    module: 'PSIInventory',
    noStatus: true,
    number: { action: 'GetPlanName' },
    bar: plain,
    saved: submittedOrDrafted,
  },
  checkPlan: {
    ...usual,
    ...entity,
    title: '点检计划',
    page: '/pagesA/check/spotcheck/plandetail',
    menu: '/internetofthings/reportgroup/spotcheck/list',
    idIn: 'id',
    prefix: 'CheckPlan',
    parts: ['Create'],
    entity: 'CheckPlan',
    module: 'PSIBase',
    under: { Add: 'Manufacture', Edit: 'Manufacture' },
    bar: sales,
    also: { 11100: ['draft', 'submit'] },
    locked: ['11100'],
    saved: submittedOrDrafted,
    reversed: '检验单反审核成功',
  },
  spotCheck: {
    ...usual,
    ...entity,
    title: '点检单',
    page: '/pagesA/check/spotcheck/detail',
    menu: '/internetofthings/reportgroup/spotcheck/list',
    idIn: 'id',
    prefix: 'Check',
    entity: 'Check',
    module: 'Manufacture',
    number: { action: 'GetCheckName', module: 'PSIBase' },
    bar: sales,
    also: { 11100: ['draft', 'submit'] },
    saved: submittedOrDrafted,
    reversed: '检验单反审核成功',
  },
  cash: {
    ...usual,
    ...entity,
    title: '日常收支',
    page: '/pagesA/finance/expenses/detail',
    menu: 'finance/voucher',
    idIn: 'id',
    prefix: 'Cash',
    entity: 'Cash',
    module: 'PSIFinance',
    under: { Add: 'PSIBase', Edit: 'PSIBase' },
    number: 'Cash',
    bar: report,
    saved: submittedOrDrafted,
    removed: '删除成功',
  },
  /** A drawing's or another file's, to a material and a process. */
  fileLink: {
    ...usual,
    ...shortRemoval,
    title: '文档关联',
    page: '/pagesA/basicdata/imganddocmgt/materialdetail',
    idIn: 'id',
    handOff: { key: 'imgData' },
    prefix: 'FileInputObject',
    parts: ['MaterialHasFile'],
    // `F_Id` may be that of its file
    namedBy: 'FileInputObject_Id',
    entity: 'FileInputObject',
    module: 'SystemManager',
    read: ['QryEntity', 'keyValue'],
    bar: link,
    menu: '/basicdata/productdata/imganddocmgtlist',
    asksMenu: true,
    also: { '': ['remove'], 11100: ['draft', 'submit', 'remove'], 11300: ['remove'], 11400: ['remove'] },
    reversedAsDraft: true,
    saved: ['提交成功', '修改成功'],
  },
} satisfies Record<string, DocumentKind>

/** Address of an action on a document of this kind. */
export const addressOf = (kind: DocumentKind, action: string) =>
  `api/${kind.under?.[action] ?? kind.module}/${kind.entity}/${action}`
