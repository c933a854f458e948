import type { Account, Subject } from '@/api/lists'
import type { Attachment } from '@/component/upload-file/attachment'
import type { SelectItem } from '@/store'
import type {
  Currency,
  Customer,
  Department,
  Employee,
  FeeType,
  Period,
  Station,
  Warehouse,
} from '@/store/baseData'
import type { Row } from '@/utils/records'
import type * as Choice from './choices'
import { genericPage, listed, picker, type List, type Picker } from './picker'

interface Generic extends List<Row> {
  /** The storage key of the answer. */
  backName: string
  /** The field that is shown and searched. */
  showLabel: string
}

export interface TableColumn {
  title: string
  dataIndex: string
  /** In pixels; 60 when missing. */
  width?: number
  /** "choose" puts the tick box into this column. */
  type?: string
  align?: 'left' | 'center' | 'right'
  render?: (cell: { text: unknown; record: Row }) => unknown
}
interface Table {
  /** The path on the ERP server, up to "keyword=". */
  searchUrl: string
  /** Goes with every request. Numbers and records aren't sent. */
  keywordMap?: Row
  showCol: readonly TableColumn[]
}

type Option = { value: unknown; label: string }
type FormOption = { key?: unknown; value?: unknown; label?: string; title?: string }

/** Every picker: its page, what it takes, and where its answer lies. No page names these keys itself. */
export const pickers = {
  // people, partners, places
  employee: picker<Employee, { slot?: string }>({
    page: '/pagesA/select/selectUserList/selectUserList',
    takes: { slot: { storage: 'userType' } },
    answer: { storage: 'SelectUserNick' },
    also: ({ slot }: { slot?: string }) => (slot ? { storage: `select${slot}Obj`, text: true } : undefined),
    value: 'value',
    text: 'label',
  }),
  department: picker<Department>({
    page: '/pagesA/select/selectDepartment/selectDepartment',
    answer: { storage: 'fromDepartmentObj' },
    value: 'DepartmentId',
    text: 'DepartmentNick',
  }),
  warehouse: picker<Warehouse>({
    page: '/pagesA/select/selectCangku/selectCangku',
    answer: { storage: 'cangkuObj' },
    value: 'StockId',
    text: 'StockNick',
  }),
  customer: picker<Customer>({
    page: '/pagesA/select/selectCustomer/selectCustomer',
    answer: { storage: 'fromDingdanCustomerObj' },
    value: 'F_Id',
    text: 'Customer_Nick',
  }),
  supplier: picker<Choice.Supplier>({
    page: '/pagesA/select/selectSupplier/selectSupplier',
    answer: { storage: 'selectSupplierObj' },
    value: 'rowId',
    text: 'Nick',
  }),
  customerLevel: picker<SelectItem>({
    page: '/pagesA/select/selectCustomerLevel/selectCustomerLevel',
    answer: { storage: 'chooseCustomerLevel' },
    value: 'value',
    text: 'label',
  }),
  /** A courier, who is kept by his text, which begins with his code. */
  express: picker<SelectItem>({
    page: '/pagesA/select/selectExpress/selectExpress',
    answer: { storage: 'chooseExpress' },
    value: 'label',
    text: 'label',
  }),

  // materials and their stock
  material: picker<Choice.Material>({
    page: '/pagesA/select/selectMaterial/selectMaterial',
    answer: { store: 'chooseMaterial' },
    value: 'MaterialId',
    text: 'MaterialNick',
  }),
  materialCategory: picker<{ Id: string; name: string }>({
    page: '/pagesA/select/selectMaterialCategory/selectMaterialCategory',
    answer: { storage: 'SelectMaterialCategory' },
    value: 'Id',
    text: 'name',
  }),
  unit: picker<Choice.Unit, { material: string }>({
    page: '/pagesA/select/selectUnits/selectUnits',
    takes: { material: { query: 'MaterialsId' } },
    answer: { store: 'chooseUnit' },
    value: 'Id',
    text: 'Nick',
  }),
  /** The material by its code; the line's business attribute narrows the stock. */
  batch: picker<Choice.Batch, { material: string; line?: Row }>({
    page: '/pagesA/select/selectBatchNo/selectBatchNo',
    takes: { material: { query: 'id' }, line: { storage: 'BatchItem' } },
    answer: { storage: 'batchNo' },
    value: 'InventoryBatchNo',
    text: 'InventoryBatchNo',
  }),
  /** The same for a line that was scanned: the batch and the warehouse in which it lies. */
  scannedBatch: picker<Choice.Batch, { material: string; attribute: string }>({
    page: '/pagesA/scanCode/sale/selectBatchNo',
    takes: { material: { query: 'Material' }, attribute: { query: 'OrderExtendAttr' } },
    answer: { storage: 'scanBatchNo' },
    value: 'rowId',
    text: 'InventoryBatchNo',
  }),
  /** The places of a line, all at once: those that it has go in, and the whole list comes back. */
  places: picker<Choice.PlaceRow[], { warehouse: string; places?: readonly Choice.PlaceRow[] | null }>({
    page: '/pagesA/select/selectStorePlace/selectStorePlace',
    takes: { warehouse: { query: 'id' }, places: { storage: 'PlaceDetails' } },
    answer: { storage: 'PlaceDetails' },
    value: 'StockBillEntryPlaceDetail_PlaceId',
    text: 'label',
    edits: true,
  }),
  substitute: picker<Choice.Substitute, { material: string }>({
    page: '/pagesA/select/selectSubMaterial/selectSubMaterial',
    takes: { material: { query: 'id' } },
    answer: { storage: 'selectSubMaterial' },
    value: 'Material_Id',
    text: 'Material_Nick',
  }),
  /** Materials with what was counted of them. */
  countedMaterials: picker<Row[], { warehouse?: string }>({
    page: '/pagesA/select/selectProducts/selectProducts',
    query: { id: 'kucunpandian' },
    takes: { warehouse: { query: 'StockId' } },
    answer: { storage: 'kucunpandian', text: true },
    value: 'value',
    text: 'label',
  }),
  materials: picker<Row[]>({
    page: '/pagesA/select/selectProducts/selectProducts',
    query: { id: '' },
    answer: { storage: 'selectProducts', text: true },
    value: 'value',
    text: 'label',
  }),
  /** Drawings and other files. Also an emptied list is an answer. */
  attachments: picker<Attachment[], { attachments?: readonly Attachment[] | null; canEdit?: '1' }>({
    page: '/pagesA/select/selectAttachment/selectAttachment',
    takes: { attachments: { store: 'attachmentList' }, canEdit: { query: 'canEdit' } },
    answer: { store: 'attachmentList' },
    value: 'F_Id',
    text: 'FileInput_Name',
    edits: true,
  }),

  // lines of earlier documents, by the partner's name; "rows" and "lines" are on the document already
  salesOrderLines: picker<
    Row[],
    { customer?: string; lines?: readonly unknown[]; rows?: readonly unknown[] }
  >({
    page: '/pagesA/select/selectSalesOrder/selectSalesOrder',
    takes: {
      customer: { storage: 'SalesOrderCustomer' },
      lines: { storage: 'StockBillEntryNotIn_Id' },
      rows: { storage: 'rowId' },
    },
    answer: { storage: 'salesOrder', text: 'rows' },
    value: 'rowId',
    text: 'SalesOrderName',
  }),
  salesOutLines: picker<Row[], { customer?: string }>({
    page: '/pagesA/select/selectSalesOutOrder/selectSalesOutOrder',
    takes: { customer: { storage: 'SalesOrderCustomer' } },
    answer: { storage: 'salesOrder', text: 'rows' },
    value: 'rowId',
    text: 'StockBillName',
  }),
  unInvoicedLines: picker<Row[], { customer?: string; supplier?: string }>({
    page: '/pagesA/select/selectUnInvoiceOrder/selectUnInvoiceOrder',
    takes: {
      customer: { storage: 'SalesOrderCustomer' },
      supplier: { storage: 'StockBill_SenderNick' },
    },
    answer: { storage: 'salesOrder', text: 'rows' },
    value: 'rowId',
    text: 'StockBillName',
  }),

  /** Ordered lines that are to be announced to the warehouse; the name may be empty, and isn't missing. */
  salesPlanLines: picker<Row[], { customer: string }>({
    page: '/pagesA/sales/issuePlan/list',
    takes: { customer: { query: 'Customer_Nick' } },
    answer: { storage: 'noticeData' },
    value: 'rowId',
    text: 'SalesOrder_Name',
    emptyIsLeft: true,
  }),
  purchasePlanLines: picker<Row[], { supplier: string }>({
    page: '/pagesA/purchase/receivePlan/list',
    takes: { supplier: { query: 'Supplier_Nick' } },
    answer: { storage: 'noticeData' },
    value: 'rowId',
    text: 'PurchaseOrder_Name',
    emptyIsLeft: true,
  }),

  // materials that orders wait for
  /** The lines that the bill has already can't be chosen. */
  productionMaterials: picker<Row[], { lines: readonly Row[] }>({
    page: '/pagesA/manufacture/manage/list',
    query: { waitOut: '1' },
    takes: { lines: { storage: 'filterArr' } },
    answer: { storage: 'reqData' },
    value: 'rowId',
    text: 'AssignName',
    emptyIsLeft: true,
  }),
  /** What was made and waits for the warehouse, likewise. */
  productionProducts: picker<Row[], { lines: readonly Row[] }>({
    page: '/pagesA/manufacture/manage/list',
    query: { waitIn: '1' },
    takes: { lines: { storage: 'filterArr' } },
    answer: { storage: 'productInStock', text: true },
    value: 'rowId',
    text: 'AssignName',
    emptyIsLeft: true,
  }),
  /** The product of an order that a completion report is about. */
  completionSource: picker<Row>({
    page: '/pagesA/manufacture/assignclosure/sourcelist',
    answer: { storage: 'chooseSource' },
    value: 'AssignProductId',
    text: 'AssignName',
  }),
  /** Materials that one supplier is to get, by his id, or all of them for "false". */
  outsourcingMaterials: picker<Row[], { supplier: string }>({
    page: '/pagesA/inventory/outsourcingStoreIssue/list',
    takes: { supplier: { query: 'id' } },
    answer: { store: 'chooseOutStoreIssueList' },
    value: 'rowId',
    text: 'OutSourceName',
    emptyIsLeft: true,
  }),

  // what a payment or a receipt writes off, by the partner's name, which may be empty
  payableVouchers: picker<Row[], { partner: string }>({
    page: '/pagesA/finance/payment/list',
    query: { HasVoucher: 'false' },
    takes: { partner: { query: 'PartnerNick' } },
    answer: { store: 'payDataList' },
    value: 'OrderId',
    text: 'OrderName',
    emptyIsLeft: true,
  }),
  payableOrders: picker<Row[], { partner: string }>({
    page: '/pagesA/finance/payment/list',
    query: { HasVoucher: 'true' },
    takes: { partner: { query: 'PartnerNick' } },
    answer: { store: 'orderPayDataList' },
    value: 'PurchaseOrderId',
    text: 'PurchaseOrderName',
    emptyIsLeft: true,
  }),
  receivableVouchers: picker<Row[], { partner: string }>({
    page: '/pagesA/finance/receipt/list',
    query: { Receipt_Type: '1' },
    takes: { partner: { query: 'CustomerNick' } },
    answer: { store: 'receiptDataList' },
    value: 'OrderId',
    text: 'OrderName',
    emptyIsLeft: true,
  }),
  receivableOrders: picker<Row[], { partner: string }>({
    page: '/pagesA/finance/receipt/salelist',
    query: { Receipt_Type: '-1' },
    takes: { partner: { query: 'CustomerNick' } },
    answer: { storage: 'orderData', text: true },
    value: 'SalesOrder_Id',
    text: 'SalesOrder_Name',
    emptyIsLeft: true,
  }),

  // lines that are edited on a page of their own
  /** What was spent or earned outside of trade. */
  feeLine: picker<Row, { line?: Row }>({
    page: '/pagesA/arap/otherreceipt/project',
    takes: { line: { store: 'chooseReceiptOrder' } },
    answer: { store: 'chooseReceiptOrder' },
    value: 'ExpenseEntry_FeeType',
    text: 'projectName',
    edits: true,
  }),
  paymentLine: picker<Row, { line: Row }>({
    page: '/pagesA/finance/payment/detail-edit',
    takes: { line: { store: 'editData' } },
    answer: { store: 'editData' },
    value: 'PaymentEntry_ReceiveAmount',
    text: 'PaymentEntry_OrderName',
    edits: true,
  }),
  receiptLine: picker<Row, { line: Row }>({
    page: '/pagesA/finance/receipt/detail-edit',
    takes: { line: { store: 'editData' } },
    answer: { store: 'editData' },
    value: 'ReceiptEntry_ReceiveAmount',
    text: 'ReceiptEntry_OrderName',
    edits: true,
  }),
  noticeLine: picker<Row, { line: Row; canEdit?: '1'; leaves?: '1' }>({
    page: '/pagesA/sales/issuePlan/detail-edit',
    takes: { line: { storage: 'editData' }, canEdit: { query: 'canEdit' }, leaves: { query: 'leaves' } },
    answer: { storage: 'editFormData' },
    value: 'StockNoticeEntry_Material',
    text: 'Material_FullName',
    edits: true,
  }),
  /** A line of a stock bill, with its prices or without. */
  stockLine: picker<Row, { line?: Row; noMoney?: 'true'; leaves?: '1' }>({
    page: '/pagesA/inventory/otherin/project',
    takes: {
      line: { store: 'chooseBaseDetail' },
      noMoney: { query: 'noMoney' },
      leaves: { query: 'leaves' },
    },
    answer: { store: 'chooseBaseDetail' },
    value: 'StockBillEntry_Material',
    text: 'MaterialDataStr',
    edits: true,
  }),
  requisitionLine: picker<Row, { line: Row }>({
    page: '/pagesA/inventory/materialOut/detail-edit',
    takes: { line: { storage: 'editData' } },
    answer: { storage: 'editFormData' },
    value: 'StockBillEntry_Material',
    text: 'MaterialDataStr',
    edits: true,
  }),
  productInLine: picker<Row, { line: Row; canEdit?: '1'; leaves?: '1' }>({
    page: '/pagesA/manufacture/productIn/detail-edit',
    takes: { line: { storage: 'editData' }, canEdit: { query: 'canEdit' }, leaves: { query: 'leaves' } },
    answer: { storage: 'editFormData' },
    value: 'StockBillEntry_Material',
    text: 'MaterialDataStr',
    edits: true,
  }),
  /** A product of a production order with its steps and materials; `auto` "1" opens its form at once. */
  productLine: picker<Row, { line: Row; canEdit?: '1'; auto?: '1' | '0' }>({
    page: '/pagesA/manufacture/manage/product-detail',
    takes: {
      line: { store: 'manufactureChildren' },
      canEdit: { query: 'canEdit' },
      auto: { query: 'auto' },
    },
    answer: { store: 'manufactureChildren' },
    value: 'AssignProduct_Material',
    text: 'MaterialDataStr',
    edits: true,
  }),
  /** What is measured of a line of an inspection; `chooseSerial` is the sample to begin with. */
  measurements: picker<Row, { line: Row & { chooseSerial: number }; canEdit: `${boolean}` }>({
    page: '/pagesA/check/checklist/SIPTable',
    takes: { line: { store: 'sipData' }, canEdit: { query: 'canEdit' } },
    answer: { store: 'sipData' },
    value: 'F_Id',
    text: 'InspectionEntry_Plan',
    edits: true,
  }),

  // production and quality
  process: picker<SelectItem>({
    page: '/pagesA/select/selectProcess/selectProcess',
    query: { type: '2' },
    answer: { store: 'chooseProcess' },
    value: 'value',
    text: 'label',
  }),
  /** Several processes, in the order in which they were ticked. */
  processes: picker<SelectItem[]>({
    page: '/pagesA/select/selectProcess/selectProcess',
    answer: { store: 'chooseProcess' },
    value: 'value',
    text: 'label',
  }),
  /** One process, in a list. */
  processList: picker<[SelectItem]>({
    page: '/pagesA/select/selectProcess/selectProcess',
    query: { type: '1' },
    answer: { store: 'chooseProcess' },
    value: 'value',
    text: 'label',
  }),
  craft: picker<Choice.Craft>({
    page: '/pagesA/select/selectCraft/selectCraft',
    answer: { store: 'chooseCraft' },
    value: 'Craft_Id',
    text: 'Craft_Name',
  }),
  /** The processes of a line in a new order. */
  craftOrder: picker<Row[], { rows: readonly Row[] }>({
    page: '/pagesA/select/selectCraftSort/selectCraftSort',
    takes: { rows: { store: 'craftSortList' } },
    answer: { store: 'chooseCraftSort' },
    value: 'AssignCraft_Process',
    text: 'ProcessNick',
    emptyIsLeft: true,
  }),
  /** The report that a new one continues: looked for by a text, or by a whole filter. */
  reportEntry: picker<Choice.ReportEntry, { search?: string; filter?: Row }>({
    page: '/pagesA/select/selectProductProcess/selectProductProcess',
    takes: { search: { query: 'id' }, filter: { query: 'keyword', text: true } },
    answer: { storage: 'selectReportEntry' },
    value: 'F_Id',
    text: 'Process_Nick',
  }),
  processFault: picker<SelectItem, { process: string }>({
    page: '/pagesA/select/selectFailReason/selectFailReason',
    takes: { process: { query: 'id' } },
    answer: { store: 'chooseProcessFault' },
    value: 'value',
    text: 'label',
  }),
  reportCraftType: picker<SelectItem>({
    page: '/pagesA/select/selectReportCraftType/selectReportCraftType',
    answer: { store: 'chooseReportCraftType' },
    value: 'value',
    text: 'label',
  }),
  station: picker<Station>({
    page: '/pagesA/select/selectStation/selectStation',
    answer: { storage: 'selectStation' },
    value: 'F_Id',
    text: 'Station_Nick',
  }),
  stationType: picker<Choice.StationType>({
    page: '/pagesA/select/selectStationType/selectStationType',
    answer: { storage: 'selectStationType' },
    value: 'value',
    text: 'label',
  }),
  inspectionPlan: picker<Choice.InspectionPlan, { applyType?: string }>({
    page: '/pagesA/select/selectInspectionPlan/selectInspectionPlan',
    takes: { applyType: { query: 'id' } },
    answer: { storage: 'inspectPlan' },
    value: 'Plan_Id',
    text: 'Plan_Name',
  }),

  // money
  currency: picker<Currency>({
    page: '/pagesA/select/selectCurrency/selectCurrency',
    answer: { storage: 'selectCurrency' },
    value: 'value',
    text: 'label',
  }),
  period: picker<Period>({
    page: '/pagesA/select/selectPeriod/selectPeriod',
    answer: { storage: 'selectPeriod' },
    value: 'F_Id',
    text: 'Interval_Nick',
  }),
  feeType: picker<FeeType>({
    page: '/pagesA/select/selectExpenseProject/selectExpenseProject',
    answer: { storage: 'selectFeeType' },
    value: 'rowId',
    text: 'FeeType_Nick',
  }),
  payType: picker<Account>({
    page: '/pagesA/select/selectAccount/selectAccount',
    answer: { storage: 'selectPayType' },
    value: 'rowId',
    text: 'PayType_Nick',
  }),
  ledger: picker<Subject>({
    page: '/pagesA/select/selectLedger/selectLedger',
    answer: { storage: 'selectLedger' },
    value: 'rowId',
    text: 'InoutTypeNick',
  }),
  /** A text that is often typed into that field. */
  phrase: picker<Choice.Phrase, { field: string }>({
    page: '/pagesA/select/addPhrase/addPhrase',
    takes: { field: { query: 'name' } },
    answer: { store: 'choosePhrase' },
    value: 'value',
    text: 'value',
  }),

  // whatever the caller offers
  radio: picker<Option, { radioList: readonly Option[] }>({
    page: '/pagesA/select/selectRadio/selectRadio',
    takes: { radioList: { store: 'radioList' } },
    answer: { store: 'chooseRadio' },
    value: 'value',
    text: 'label',
  }),
  /** An entry of a designed form's select or tree; `key` names its control, and every entry has it in the answer. */
  formOption: picker<FormOption, { key: string; options: readonly FormOption[] }>({
    page: '/pagesA/flowcenter/design/selectPage',
    takes: { key: { query: 'key' }, options: { store: 'selectPageData' } },
    answer: { store: 'selectPageItem' },
    value: 'key',
    text: 'label',
  }),
  /** Rows of any list of the server, in the order in which they were ticked. */
  table: picker<Row[], Table>({
    page: '/pagesA/select/selectTable/selectTable',
    takesAll: { in: { store: 'selectTable' } },
    answer: { storage: 'selectSource' },
    value: 'rowId',
    text: 'rowId',
  }),
  /** Any list of the caller's; it stands before those with a key of their own, since it reads them all. */
  generic: picker<Row, Generic>({
    page: genericPage,
    takesAll: { in: { store: 'selectGeneric' } },
    answer: ({ backName }: Generic) => ({ storage: backName }),
    value: 'value',
    text: 'label',
  }),
  workshop: listed('inputWorkshop'),
  place: listed('inputPlace'),
  dictionaryItem: listed('inputDictionary'),
  outBoundType: listed<Choice.DictionaryItem>('inputOutBoundType', 'F_Id', 'Dictionary_Nick'),
  inBoundType: listed<Choice.DictionaryItem>('inputInBoundType', 'F_Id', 'Dictionary_Nick'),
  salesOrderType: listed('SaleOrderType'),
  salesOrderPayment: listed('SaleOrderPayment'),
  processItem: listed('processItem'),
  fileType: listed('fileType'),
  role: listed('chooseRole'),
  mold: listed<Row>('moldItem', 'Mold_Id', 'Mold_Nick'),
  project: listed<Row>('chooseProject', 'value', 'Project_Nick'),
  assignType: listed('chooseAssignType'),
  lineUnit: listed<Choice.Unit>('selectUnit', 'Id', 'Nick'),
  inspectionApplyType: listed('InspectionApplyType'),
  inspectionType: listed('InspectionType'),
  inspectionResult: listed('InspectionResult'),
  inspectionStep: listed<Row>('InspectionSteps', 'F_Id', 'Dictionary_Tip'),
  inspectionTool: listed<Row>('InspectionType', 'F_Id', 'Dictionary_Tip'),
  followItem: listed('followItem'),
  source: listed('sourceItem'),
  opportunityType: listed('opportunityTypeItem'),
  salesStage: listed('salesStageItem'),
  followStatus: listed('FollowStatusItem'),
  followType: listed('FollowTypeItem'),
} satisfies Record<string, Picker>

export type Kind = keyof typeof pickers
export type ChoiceOf<K extends Kind> = NonNullable<(typeof pickers)[K]['choice']>
export type InputOf<K extends Kind> = NonNullable<(typeof pickers)[K]['input']>
/** The pickers that offer entries of the caller's, by value and label. */
export type ListedKind = {
  [K in Kind]: [List<SelectItem>, InputOf<K>] extends [InputOf<K>, List<SelectItem>] ? K : never
}[Kind]
