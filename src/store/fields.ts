/** A record of the server; readers name the fields they need by a type of their own. */
export type Row = Record<string, unknown>
export interface SelectItem extends Row {
  value: string
  label: string
}

const list = <T = Row>(): T[] => []
const record = (): Row => ({})

/** The shared fields with fresh initial values. */
export const initialFields = () => ({
  // base data, fetched when a page first needs it
  processList: list<SelectItem>(),
  projectList: list(),
  craftList: list(),
  supplierList: list(),
  reportCraftTypeList: list<SelectItem>(),
  assignTypeList: list<SelectItem>(),
  customerList: list(),
  departmentList: list(),
  roleList: list(),
  currencyList: list<SelectItem>(),
  userListToSelectList: list<SelectItem>(),
  feeTypeList: list(),
  stockList: list<SelectItem>(),
  stockDetailList: list(),
  workshopList: list(),
  materialTypeList: list(),
  sipList: list(),
  stationList: list(),

  // dictionaries, cached by the pages that use them
  InpectionTypeList: list(),
  CRMSalesStageList: list(),
  CRMOpportunityTypeList: list(),
  CRMSource: list(),
  clueSourceList: list(),
  followStatusList: list(),

  // questions to the pickers
  selectGeneric: record(),
  selectTable: record(),
  radioList: list(),
  craftSortList: list(),
  attachmentList: list(),

  // answers of the pickers
  chooseMaterial: record(),
  chooseUnit: record(),
  chooseProcess: list() as Row[] | null,
  chooseCraft: record(),
  chooseCraftSort: list(),
  choosePhrase: record(),
  chooseProcessFault: record(),
  chooseReportCraftType: record(),
  chooseRadio: record() as Row | null,
  chooseAssignType: record(),

  // records handed from one page to the next
  chooseBaseDetail: record(),
  chooseOutSourceInList: list(),
  chooseOutStoreIssueList: record() as Row | Row[],
  InspectionList: list(),
  processreportItem: record(),
  manufactureChildren: record(),
  receiptDataList: list(),
  payDataList: list(),
  orderPayDataList: list(),
  chooseReceiptOrder: record(),
  editData: record(),
  transportData: record(),
  sipData: record(),
  customerData: record(),
  chooseCustomer: record(),
  clueDetail: record(),
  opportunityDetail: record(),
  crmProjectDetail: record(),
  appList: list(),
  chooseNewsRole: record(),
  OrderAuditOrder: record(),

  // custom forms
  selectPageItem: record(),
  selectPageData: list(),
  changeFormData: record(),
  changeDataSource: record(),
  editTableSource: record() as Row | Row[],
  AnyControlList: record(),
  Attachment: list(),
  FieldPowers: null as Row | null,
  isChangeOrderStatus: false,

  isCloseModal: null as boolean | null,
  imganddocmgtList: list(),
})

export type Fields = ReturnType<typeof initialFields>
export type FieldName = keyof Fields
