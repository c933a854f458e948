/*
 * Builds the starting value of each field that the pages share, and derives from that one object
 * the types by which the store is read and written. The store takes its field names from the keys
 * of one call and calls again at each reset, so a reset gets new arrays and objects, and what was
 * pushed into an old list doesn't come back. A field added to the object thereby exists in the
 * store, in its types and in the reset at once.
 */
import type { AccountBook } from '@/session/records'
import type { Row } from '@/utils/records'
import type { MessageGroup } from '@/utils/talks'
import type * as Base from './baseData'
import type { SelectItem } from './baseData'

/**
 * Gives the empty array an element type, which a bare `[]` can't supply; without a type argument
 * the elements are plain `Row`s.
 */
const list = <T = Row>(): T[] => []
/**
 * Starts a field as an empty record rather than null, so that reading a property before anything
 * was chosen gives undefined instead of throwing.
 */
const record = (): Row => ({})

/** The shared fields with fresh initial values. */
export const initialFields = () => ({
  // base data, fetched when a page first needs it
  processList: list<SelectItem>(),
  projectList: list<Base.Project>(),
  craftList: list(),
  supplierList: list<Base.Supplier>(),
  reportCraftTypeList: list<SelectItem>(),
  assignTypeList: list<SelectItem>(),
  customerList: list<Base.Customer>(),
  departmentList: list<Base.Department>(),
  roleList: list<Base.Role>(),
  currencyList: list<Base.Currency>(),
  userListToSelectList: list<Base.Employee>(),
  feeTypeList: list<Base.FeeType>(),
  stockList: list<Base.Warehouse>(),
  stockDetailList: list(),
  workshopList: list<SelectItem>(),
  materialTypeList: list<Base.MaterialCategory>(),
  sipList: list<Base.InspectionPlan>(),
  stationList: list<Base.Station>(),

  // dictionaries, cached by the pages that use them
  InpectionTypeList: list(),
  CRMSalesStageList: list<SelectItem>(),
  CRMOpportunityTypeList: list<SelectItem>(),
  CRMSource: list<SelectItem>(),
  clueSourceList: list<SelectItem>(),
  followStatusList: list<SelectItem>(),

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
  appList: list<AccountBook>(),
  chooseNewsRole: {} as Partial<MessageGroup>,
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

/**
 * Inferred from the values above, so the casts there decide what `changeVuex` accepts:
 * `chooseRadio` may be set to null only because of its `as Row | null`.
 */
export type Fields = ReturnType<typeof initialFields>
/**
 * A union of the literal keys, so a misspelt name fails to compile, where at run time there would
 * be no ref to write to.
 */
export type FieldName = keyof Fields
