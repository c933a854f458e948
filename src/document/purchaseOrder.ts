import { departmentOf } from '@/api/names'
import { failureText } from '@/api/send'
import { attachUnits, materialsOf } from '@/lines/attachUnits'
import { attributeValues } from '@/lines/attributes'
import { leftInMainUnit, leftToBuy, purchaseApply } from '@/lines/kinds/purchaseApply'
import { purchaseOrder as line } from '@/lines/kinds/purchaseOrder'
import { unitFields } from '@/lines/lineKind'
import { proposePrices } from '@/lines/proposedPrices'
import { filled, ownFields, renameRow } from '@/lines/renameRow'
import { inNamedUnit, withMainQuantity } from '@/lines/unitValues'
import { orderInCents } from '@/lines/wholeCents'
import { currentUser } from '@/session/currentUser'
import { today } from '@/utils/dates'
import { floatSub, readNumber, valueText } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { findMainUnit, type MaterialUnit } from '@/utils/units'
import { ownCurrencyTerms } from './currencyTerms'
import { gapIn } from './gaps'
import { kinds, type DocumentKind } from './kinds'
import { readSource } from './readDocument'
import { storedLines } from './storedLines'
import type { DocumentOptions, DocumentRecord } from './useDocumentPage'

/** What is bought, and what is worked on outside, is ordered by one record: its type tells which. */
export const orderTypes = {
  purchase: '586B22C1-24DF-4557-BD4E-31AC6A7C0C44',
  outsourcing: '08186ED5-95A1-4F69-991D-6CAF82E63D86',
}

/** The kind of order behind a row, which has its page and its approval. Some rows name the type in words alone. */
export function purchaseKind(row: Row): DocumentKind {
  const type = row.PurchaseOrder_Type ?? row.PurchaseOrderType
  const isOutsourcing = type
    ? type === orderTypes.outsourcing
    : row.PurchaseOrder_TypeNick === kinds.outsourcingOrder.title
  return isOutsourcing ? kinds.outsourcingOrder : kinds.purchaseOrder
}

/** What an order of either kind says to `useDocumentPage`. */
export const purchaseOrder = (kind: DocumentKind): DocumentOptions => ({
  kind,
  // rows that lack the type of an outsourcing order open it here, too; older ones on their own page have the other type
  approvedAs: kind === kinds.purchaseOrder ? purchaseKind : undefined,
  lists: ['userListToSelectList', 'currencyList'],
  create: (_query, { applyOrder }) => create(kind, applyOrder),
  loaded: async (record, _before, part) => ({
    ...record,
    Details: await attachUnits(line, record.Details ?? [], { part }),
  }),
  line,
  check: (record) =>
    gapIn(record, { PurchaseOrder_Supplier: '请选择供应商', PurchaseOrder_Employee: '请选择业务员' }),
  overtaken,
  body(record) {
    const order = orderInCents(line, record)
    // the server knows the batch to come by two names
    return {
      ...order,
      Details: order.Details.map((own) => ({ ...own, preBatchNo: own.PurchaseOrderEntry_BatchNo })),
    }
  },
})

/** Colleagues order, too: of an application less may be left than an order, or its draft, takes. */
async function overtaken(record: DocumentRecord, submit: boolean) {
  if (record.F_Id && !submit) return undefined
  const less = await lessLeft(record.Details!).catch((failure) => {
    throw `采购申请读取失败，单据未保存：${failureText(failure)}`
  })
  return less.length ? `采购申请已有变化：${less.join('；')}，请核对后再次保存` : undefined
}

/** What is left for lines that began with more, and take more. */
async function lessLeft(lines: readonly Row[]): Promise<string[]> {
  const began = 'PurchaseOrderEntry_PurchaseApplyEntryUnPurchaseQuantity'
  const ids = new Set(lines.map((row) => row.PurchaseOrderEntry_PurchaseApply).filter(Boolean))
  const applications = await Promise.all([...ids].map((id) => readSource(kinds.purchaseApply, id)))
  const applied = applications.flatMap((application) => (application?.Details ?? []) as Row[])
  return lines.flatMap((row) => {
    const own = applied.find(({ F_Id }) => F_Id === row.PurchaseOrderEntry_PurchaseApplyEntry)
    if (!own || leftToBuy(own) >= readNumber(row[began])) return []
    if (leftInMainUnit(own) >= readNumber(row.PurchaseOrderEntry_MQuantity)) return []
    const units = (row.units ?? []) as MaterialUnit[]
    const unit = units.find(({ Id }) => Id === own.PurchaseApplyEntry_Unit)?.Nick ?? ''
    return `${String(row.MaterialDataStr ?? '')} 只剩 ${valueText(leftToBuy(own))} ${unit}`.trim()
  })
}

async function create(kind: DocumentKind, applied: readonly Row[] = []): Promise<DocumentRecord> {
  const { UserId = '', UserNick = '' } = currentUser()
  const order = {
    F_Id: '',
    PurchaseOrder_Name: '',
    PurchaseOrder_DateTime: today(),
    PurchaseOrder_Type: kind === kinds.outsourcingOrder ? orderTypes.outsourcing : orderTypes.purchase,
    PurchaseOrder_Supplier: '',
    ...(await ownCurrencyTerms(kind.prefix)),
    PurchaseOrder_TaxRate: 0,
    PurchaseOrder_Department: '',
    PurchaseOrder_Employee: '',
    PurchaseOrder_Biller: UserId,
    BillderUserNick: UserNick,
    Remark: '',
    Attachment: [],
  }
  return { ...order, Details: await appliedLines(applied, order) }
}

/** Lines of applications as an order takes them, at the prices that their materials are proposed at. */
async function appliedLines(applied: readonly Row[], order: Row): Promise<Row[]> {
  const asked = materialsOf(line, applied)
  const [materials, stored] = await Promise.all([
    asked,
    storedLines(kinds.purchaseApply, applied, 'PurchaseOrderEntry_PurchaseApplyEntry'),
  ])
  const counted = applied.map((row, i) =>
    inUnits(
      wholeLine(row, stored[i]!.line),
      materials.find(({ value }) => value === row.PurchaseOrderEntry_Material),
    ),
  )
  const attached = await attachUnits(line, await Promise.all(counted), { asked })
  const lines = attached.map((row) => ({ ...ownFields(row, line.prefix), F_Id: '' }))
  return proposePrices(line, lines, order, asked)
}

/** An applied line with what its row leaves out. What is left follows from the row: others may have ordered since. */
function wholeLine(row: Row, stored?: Row): Row {
  if (!stored) return row
  const whole = renameRow(filled(row, stored), purchaseApply.prefix, line.prefix)
  const bought = floatSub(stored.PurchaseApplyEntry_Quantity, row.PurchaseOrderEntry_Quantity)
  const known = { ...stored, PurchaseApplyEntry_Purchase: bought }
  return {
    ...whole,
    PurchaseOrderEntry_MQuantity: readNumber(row.PurchaseOrderEntry_MQuantity) || leftInMainUnit(known),
    PurchaseOrderEntry_Department:
      departmentOf(whole.PurchaseOrderEntry_Department, whole.PurchaseOrderEntry_DepartmentNick) ?? '',
  }
}

/** An applied line may have no more of its unit than the name. What it says in main units stays: it may be weighed. */
function inUnits(row: Row, material: Row = {}): Promise<Row> {
  const units = (material.MaterialUnitList ?? []) as MaterialUnit[]
  const names = unitFields(line)
  const main = row[names.mUnit] || findMainUnit(material).mainUnit.Id
  const whole = inNamedUnit({ ...row, units, [names.mUnit]: main }, names)
  const isOther = row[names.unit] && row[names.unit] !== whole[names.unit]
  const counted = isOther ? { ...whole, [names.mQuantity]: 0 } : whole
  return withMainQuantity(counted, names, attributeValues(row, line.prefix))
}
