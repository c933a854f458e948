import type { Part } from '@/api/part'
import type { FieldItem } from '@/component/field-row/fieldItem'
import type { DetailKey } from '@/config/details'
import { gapIn } from '@/document/gaps'
import { kinds } from '@/document/kinds'
import type { Found } from '@/document/openDocument'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import { ask, type Query } from '@/host'
import { attachUnits } from '@/lines/attachUnits'
import { attributesOf } from '@/lines/attributes'
import type { LineNumbers } from '@/lines/lineFault'
import { renameRow } from '@/lines/renameRow'
import { warehouseName } from '@/record/storeFields'
import { choose, pick } from '@/selection/pick'
import { currentUser } from '@/session/currentUser'
import { store } from '@/store'
import { getShijian } from '@/utils/dates'
import { formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

// Notices announce to the warehouse what is to be delivered to a customer, or to come from a supplier.

/** What tells one kind of notice from the other. */
interface NoticeSide {
  title: string
  type: string
  direction: 1 | -1
  cards: DetailKey
  partner: FieldItem
  /** Fields of a new notice beside those that both have. */
  create?(): Row
  /** Lets the user choose rows of orders; what the page says of those of another partner. */
  choose(notice: DocumentRecord): Promise<Row[] | undefined>
  fault: string
  /** What such a row says about the notice. */
  head(row: Row): Row
  /** Its fields begin with this word, those of its line with "Entry" after it. */
  order: 'SalesOrder' | 'PurchaseOrder'
  /** What a line has besides: by the ends of the row's fields, and by other rules. */
  keeps: readonly string[]
  adds(row: Row): Row
}

/** The partner brings nothing but his id and name. Lines stay as they are, so the user is asked before another one. */
const partnerField = (
  kind: 'customer' | 'supplier',
  label: string,
  fieldName: string,
  nick: string,
): FieldItem => ({
  label,
  fieldName,
  required: true,
  placeholder: '请选择',
  type: 'choose',
  text: ({ [nick]: name }) => String(name ?? ''),
  async choose({ [fieldName]: id, [nick]: name, Details }) {
    const picked = await pick(kind)
    if (picked.outcome !== 'chosen') return undefined
    const text = `${label}由「${String(name ?? '')}」改为「${picked.text}」，明细不变`
    const isOther = id && id !== picked.value && (Details as Row[] | null)?.length
    if (isOther && !(await ask({ title: '确定更换吗？', text }))) return undefined
    return { [fieldName]: picked.value, [nick]: picked.text }
  },
})

const issue: NoticeSide = {
  title: kinds.issueNotice.title,
  type: '100100',
  direction: -1,
  cards: 'sales/issuePlan/detail',
  partner: partnerField('customer', '客户名称', 'StockNotice_Receiver', 'Customer_Nick'),
  choose: ({ Customer_Nick }) => choose('salesPlanLines', { customer: String(Customer_Nick ?? '') }),
  fault: '不能同时选择不同客户的订单',
  head: (row) => ({
    StockNotice_Receiver: row.SalesOrder_Customer,
    Customer_Nick: row.Customer_Nick,
    StockNotice_Department: row.SalesOrder_Department,
    Department_Nick: row.SalesOrder_DepartmentNick,
  }),
  order: 'SalesOrder',
  keeps: [],
  adds: (row) => ({
    StockNoticeEntry_SalesOrderName: row.SalesOrder_Name,
    StockNoticeEntry_DecimalDigits: 2,
    StockNoticeEntry_PlanIn: row.SalesOrderEntry_Deadline || row.Create_Time || getShijian(),
  }),
}

const receive: NoticeSide = {
  title: kinds.receiveNotice.title,
  type: '200200',
  direction: 1,
  cards: 'purchase/receivePlan/detail',
  partner: partnerField('supplier', '供应商名称', 'StockNotice_Sender', 'Supplier_Nick'),
  create() {
    const { UserId } = currentUser()
    return { StockNotice_Receiver: UserId, StockNotice_Biller: UserId }
  },
  choose: ({ Supplier_Nick }) => choose('purchasePlanLines', { supplier: String(Supplier_Nick ?? '') }),
  fault: '不能同时选择不同供应商的订单',
  head: (row) => ({ StockNotice_Sender: row.PurchaseOrder_Supplier, Supplier_Nick: row.Supplier_Nick }),
  order: 'PurchaseOrder',
  keeps: ['BatchNo', 'SalesOrderId', 'SalesOrderName', 'SalesOrderEntryId'],
  adds: (row) => ({
    StockNoticeEntry_PurchaseOrderName: row.PurchaseOrder_Name,
    StockNoticeEntry_DecimalDigits: row.PurchaseOrder_DecimalDigits,
    StockNoticeEntry_PlanIn: getShijian(),
    PurchaseOrderEntryQuantity: row.PurchaseOrderEntry_Quantity,
    PurchaseOrderEntryMQuantity: row.PurchaseOrderEntry_MQuantity,
    PurchaseOrderEntryUnit: row.PurchaseOrderEntry_Unit,
    SourceOrderName: row.PurchaseOrder_Name,
  }),
}

/** The type of a notice tells which it is: approvals and messages open both by the same address. */
export const sideOf = ({ StockNotice_Type }: Row) =>
  String(StockNotice_Type) === receive.type ? receive : issue

/** What may be typed into its lines. */
export const noticeNumbers: LineNumbers = { prefix: 'StockNoticeEntry', isPlaced: true }

/** What a notice of either kind says to `useDocumentPage`. */
export const stockNotice: DocumentOptions = {
  kind: kinds.issueNotice,
  create,
  numberFor: ({ StockNotice_Type, StockNotice_Sender }) => ({
    StockNotice_Type,
    StockNotice_Supplier: StockNotice_Sender,
  }),
  loaded: async (notice, _before, part) => ({
    ...notice,
    Details: await nameLines(notice.Details ?? [], part),
  }),
  line: noticeNumbers,
  check: (notice) => gapIn(notice, {}),
  reversal: () => ({ StockBill_Type: '400100' }),
  title: (notice) => sideOf(notice).title,
}

async function create({ index }: Query, { noticeData: rows = [] }: Found): Promise<DocumentRecord> {
  const side = index === '1' ? receive : issue
  return {
    F_Id: '',
    StockNotice_Name: '',
    StockNotice_Type: side.type,
    StockNotice_Direction: side.direction,
    StockNotice_DateTime: getShijian(),
    StockNotice_Status: '',
    Remark: '',
    ...side.create?.(),
    ...(rows[0] && side.head(rows[0])),
    Details: await nameLines(rows.map((row) => noticeLine(row, side))),
  }
}

/** More lines for a notice, of such rows: those that it lacks. All of them must be of its own partner. */
export async function moreLines(notice: DocumentRecord, rows: readonly Row[]): Promise<Row[]> {
  const side = sideOf(notice)
  const partner = notice[side.partner.fieldName]
  if (partner && rows.some((row) => side.head(row)[side.partner.fieldName] !== partner)) throw side.fault

  const known = notice.Details?.map((line) => line.StockNoticeEntry_OrderEntry) ?? []
  const lines = rows
    .map((row) => noticeLine(row, side))
    .filter((line) => !known.includes(line.StockNoticeEntry_OrderEntry))
  const named = await nameLines(lines)
  Object.assign(notice, side.head(rows[0]!))
  return named
}

const ofRow =
  'Material Specifications Unit UnitNick MUnit MUnitNick QuantityDigits PriceDigits Currency'.split(' ')

/** The line that the row of an order becomes: all of it that isn't announced yet. */
function noticeLine(row: Row, { order, keeps, adds }: NoticeSide): Row {
  const entry = `${order}Entry`
  const renamed = renameRow(row, entry, 'StockNoticeEntry')
  const kept = [...ofRow, ...keeps].map((ending) => `StockNoticeEntry_${ending}`)
  // the row's own quantities under these names are what was announced before
  const { StockNoticeEntry_QuantityDemand: quantity, StockNoticeEntry_MQuantityDemand: mainQuantity } = row
  const [ordered, orderedMain] = ['Quantity', 'MQuantity'].map((ending) =>
    readNumber(row[`${entry}_${ending}`]),
  )

  return {
    ...Object.fromEntries(kept.map((name) => [name, renamed[name]])),
    F_Id: Math.random(),
    StockNoticeEntry_Quantity: quantity,
    StockNoticeEntry_MQuantity: mainQuantity,
    StockNoticeEntry_Order: row[`${order}_Id`],
    StockNoticeEntry_OrderEntry: row[`${entry}_Id`],
    StockNoticeEntry_Project: row[`${order}_Project`] || renamed.StockNoticeEntry_Project,
    Remark: renamed.StockNoticeEntry_Remark,
    PlaceDetails: [],
    MaterialName: row.Material_Name,
    MaterialNick: row.Material_Nick,
    Material_FullName: [row.Material_Name, row.Material_Nick, row.Material_Specifications]
      .filter(Boolean)
      .join(' '),
    ExtendAttr: attributesOf(row, entry),
    tempExtendAttr: row.ExtendAttr ?? [],
    toBeLoaded: true,
    conversionRate: ordered ? formatNum(orderedMain! / ordered, 20) : 0,
    [`${entry}_Id`]: row[`${entry}_Id`],
    [`${entry}WaitStockIn`]: quantity,
    ...adds(row),
  }
}

/** Gives lines the names that their cards show, where they lack them. */
async function nameLines(lines: readonly Row[], part?: Part): Promise<Row[]> {
  const attached = await attachUnits({ prefix: 'StockNoticeEntry' }, lines, { part })
  return attached.map((line) => {
    const warehouse = store.stockList.find(({ value }) => value === line.StockNoticeEntry_Stock)
    return {
      ...line,
      Material_FullName: line.Material_FullName || line.MaterialDataStr,
      Stock_FullName: warehouse ? warehouseName(warehouse) : line.Stock_FullName,
    }
  })
}
