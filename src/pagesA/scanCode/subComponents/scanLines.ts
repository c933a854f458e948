import { departmentOf } from '@/api/names'
import { attributesOf } from '@/lines/attributes'
import { otherBill } from '@/lines/kinds/otherBill'
import { unitFields } from '@/lines/lineKind'
import { stockValues } from '@/lines/stockLine'
import { formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { mainUnitQuantity, type MaterialUnit } from '@/utils/units'

// What a scanned label does to a stock bill. A page has its rules, and `scanned` applies them; nothing here asks a
// server or knows a page.

/** The bill as a label finds it. */
export interface ScannedBill {
  lines: readonly Row[]
  /** What waits to be booked, where the bill is made for an order. */
  sources: readonly Row[]
  /** Labels of one thing become one line. */
  merges: boolean
  head: Row
}

/** A quantity with its unit. */
export interface Amount {
  quantity: number
  unit: unknown
}

export interface Refusal {
  refusal: string
  /** Told by a sound, too. */
  beeps?: boolean
}

/** A line takes its place in the bill, which is a new one or that of the line which has grown; or there is none. */
export type Effect = ({ at: number; line: Row } | Refusal) & {
  /** What the label says of the bill. */
  head?: Row
}

export interface ScanRules {
  /** What is said of a label whose line is there already. */
  again?: (merges: boolean) => string | undefined
  /** Whether a label belongs to a line, where lines are merged. */
  joins(line: Row, label: Row): boolean
  /** The first that is filled says where the goods lie. */
  warehouse: readonly string[]
  /** What a label says of the bill. */
  head?: (label: Row, isRefused: boolean) => Row | undefined
  /** The waiting line that a label is for, or why it makes none. */
  source?: (label: Row, bill: ScannedBill) => Row | Refusal | undefined
  /** Whether a line is made for a waiting one, which is no other's then. */
  takes?: (line: Row, source: Row) => boolean
  /** How many are ordered, for a label that doesn't say how many it stands for. */
  ordered?: (row: Row) => Amount
  /** How many the waiting line still takes. */
  rest?: (source: Row) => Amount
  /** Fields of a new line beside those that all have. `row` is the label with its source. */
  line(row: Row): Row
  /** What follows from the quantity of a line. */
  values?: (line: Row) => Row
}

const names = unitFields(otherBill)
const mainUnits = [
  // labels of goods that are sold have their own unit in the next field
  'SalesOrderEntry_MUnit',
  'StockNoticeEntry_MUnit',
  'Material_MeasureId',
  'PurchaseOrderEntry_MUnit',
  'AssignProduct_MUnit',
]

/** What a label does to the bill. */
export function scanned(rules: ScanRules, label: Row, bill: ScannedBill): Effect {
  const { lines, merges } = bill
  const repeated = sameBox(label, lines)
  const joined = merges && !repeated ? lines.findIndex((line) => rules.joins(line, label)) : -1
  if (joined >= 0) return { at: joined, line: grown(rules, lines[joined]!, label) }

  const source = repeated ?? rules.source?.(label, bill) ?? {}
  const head = rules.head?.(label, isRefusal(source))
  if (isRefusal(source)) return { ...source, head }
  const row = { ...label, ...source }
  const line: Row = {
    ...row,
    F_Id: '',
    StockBillEntry_Material: materialOf(label),
    boxes: boxesOf(label),
    [names.mUnit]: mainUnit(row),
    StockBillEntry_Stock: firstOf(row, rules.warehouse),
    StockBillEntry_BatchNo: labelBatch(label),
    StockBillEntry_SKU: skuOf(label),
    StockBillEntry_Specifications: row.Material_Specifications,
    StockBillEntryPlaceDetail_PlaceId: '',
    StockBillEntryPlaceDetail_Name: '',
    MaterialName: label.Material || row.Material_Name || '',
    MaterialNick: row.Material_Nick || '',
    PlaceDetails: [],
    ...rules.line(row),
  }
  const { quantity, unit } = amountOf(rules, label, source)
  return { at: lines.length, line: counted(rules, line, quantity, unit), head }
}

const isRefusal = (found: object): found is Refusal => 'refusal' in found

export const materialOf = (label: Row) => label.Inventory_Material || label.Material_Id
export const labelBatch = (label: Row) => label.BatchNo || label.Inventory_BatchNo || ''
export const skuOf = (label: Row) => label.SKU || label.Inventory_ExtendAttrSKU || ''
const firstOf = (row: Row, fields: readonly string[]) =>
  fields.map((field) => row[field]).find((value) => !!value) ?? ''

/**
 * How many a label stands for, and no more than its source still takes. A source that names no unit counts in that of the
 * label, or else in the main one.
 */
function amountOf({ ordered, rest }: ScanRules, label: Row, source: Row): Amount {
  const row = { ...label, ...source }
  const main = mainUnit(row)
  const own = { quantity: readNumber(label.Quantity), unit: labelUnit(label) }
  const named = ({ quantity, unit }: Amount) => ({ quantity, unit: unit || own.unit || main })
  const amount = named(own.quantity || !ordered ? own : ordered(row))
  if (!rest) return amount
  const most = named(rest(source))
  const isMore = () => inMain(row, amount) > inMain(row, most)
  try {
    return isMore() ? evenly(row, most, [amount.unit, most.unit, main]) : amount
  } catch {
    // a label doesn't know the attributes by which the order counts: the server tells whether it is too much
    return amount
  }
}

/**
 * What is left of an order, which knows it to four decimals of its own unit: 10 pieces of a box of 12 leave 0.1667
 * boxes. So it is counted in the first unit in which it comes out even, or else just as the order has it.
 */
function evenly(row: Row, rest: Amount, units: readonly unknown[]): Amount {
  const worth = (unit: unknown) => inMain(row, { quantity: 1, unit })
  const left = inMain(row, rest)
  const slack = 0.00005 * worth(rest.unit)
  const amounts = units.map((unit) => {
    const one = worth(unit)
    // with more of them any number would come out even
    const digits = Math.min(2, Math.floor(Math.log10(one / slack)) - 1)
    return { unit, one, quantity: formatNum(left / one, digits) }
  })
  const even = amounts.find(({ one, quantity }) => Math.abs(quantity * one - left) <= slack + 1e-9)
  return even && even.unit !== rest.unit ? even : rest
}

const mainUnit = (row: Row) => firstOf(row, mainUnits) || unitsOf(row)[0]?.Id
/** The unit of a label, also by the line that was made of it. */
export const labelUnit = (label: Row) => label.Unit_Id || label.Material_MeasureId || unitsOf(label)[0]?.Id

const unitsOf = (row: Row) =>
  [row.MaterialUnit, row.MaterialUnitList].flatMap((units) =>
    Array.isArray(units) ? (units as MaterialUnit[]) : [],
  )

/** The name of a unit, by the units of the row's material, which a label brings. */
export const unitName = (row: Row, unit: unknown) => unitsOf(row).find(({ Id }) => Id === unit)?.Nick

function inMain(row: Row, { quantity, unit }: Amount): number {
  const attributes = attributesOf(row, otherBill.prefix).map((one) => [
    one.OrderExtendAttr_PId,
    one.OrderExtendAttr_Value,
  ])
  const counted = {
    ...Object.fromEntries(attributes),
    units: unitsOf(row),
    [names.unit]: unit,
    [names.quantity]: quantity,
    [names.mQuantity]: quantity,
  }
  try {
    return formatNum(mainUnitQuantity(counted, names))
  } catch (fault) {
    throw `公式计算出错! ${(fault as Error).message}`
  }
}

/** A line with another quantity, and all that follows from it. */
export function counted(rules: ScanRules, line: Row, quantity: number, unit = line[names.unit]): Row {
  const whole = {
    ...line,
    Unit: unitName(line, unit) ?? line.Unit,
    [names.unit]: unit,
    [names.quantity]: formatNum(quantity),
    [names.mQuantity]: inMain(line, { quantity, unit }),
  }
  return { ...whole, ...rules.values?.(whole) }
}

/** A line with the quantity of a further label. Where that has another unit, both are counted in main units. */
function grown(rules: ScanRules, line: Row, label: Row): Row {
  const added = { quantity: readNumber(label.Quantity), unit: labelUnit(label) }
  const more = { ...line, boxes: [...keptBoxes(line), ...boxesOf(label)] }
  return added.unit === line[names.unit]
    ? counted(rules, more, readNumber(line[names.quantity]) + added.quantity)
    : counted(rules, more, readNumber(line[names.mQuantity]) + inMain(line, added), line[names.mUnit])
}

/** Whether a label names the same goods as a line, of the same origin by all these fields. */
const agree = (line: Row, label: Row, origin: readonly string[]) =>
  line.StockBillEntry_Material === label.Material_Id &&
  line.StockBillEntry_BatchNo === labelBatch(label) &&
  line.StockBillEntry_SKU === skuOf(label) &&
  origin.every((field) => (line[field] || '') === (label[field] || ''))

/** The number of a label's box, which names one only together with a material. */
const boxesOf = ({ Material, BoxNum }: Row) => (Material && BoxNum ? [BoxNum] : [])
/** The boxes of all labels that a line has taken. */
const keptBoxes = ({ boxes }: Row) => boxes as unknown[]

/** No box is booked twice. */
function sameBox(label: Row, lines: readonly Row[]): Refusal | undefined {
  const [box] = boxesOf(label)
  const isThere = lines.some(
    (line) => line.StockBillEntry_Material === materialOf(label) && keptBoxes(line).includes(box),
  )
  return box && isThere ? { refusal: `已有相同箱号${box as string},不可重复扫码`, beeps: true } : undefined
}

/** The attributes of an order's line, in all fields that have them. */
const attributes = (text: unknown, label: Row): Row => {
  const rows = attributesOf(
    { StockBillEntry_AllExtendAttr: text, ExtendAttr: label.ExtendAttr },
    'StockBillEntry',
  )
  return {
    StockBillEntry_AllExtendAttr: text || JSON.stringify(rows),
    PurchaseOrderEntry_AllExtendAttr: label.PurchaseOrderEntry_AllExtendAttr || JSON.stringify(rows),
    ExtendAttr: rows,
  }
}

/** Prices and amounts of a delivery: those of its order, for the unit that was scanned. */
function orderedValues(line: Row): Row {
  const { PurchaseOrderEntry_Price, PurchaseOrderEntry_TaxPrice, PurchaseOrderEntry_PriceDigits } = line
  const price = readNumber(PurchaseOrderEntry_Price)
  const taxPrice =
    readNumber(PurchaseOrderEntry_TaxPrice) || price * (1 + readNumber(line.PurchaseOrderEntry_TaxRate) / 100)
  const ofOne = (unit: unknown) => inMain(line, { quantity: 1, unit })
  const worth = ofOne(line[names.unit]) / ofOne(line.PurchaseOrderEntry_Unit || line[names.unit]) || 1
  const digits = PurchaseOrderEntry_PriceDigits ?? 2
  const priced = {
    ...line,
    StockBillEntry_TaxPrice: taxPrice,
    StockBillEntry_TaxRate: price ? (taxPrice / price - 1) * 100 : line.PurchaseOrderEntry_TaxRate,
    StockBillEntry_CostPrice:
      line.PurchaseOrderEntry_OriPrice || price * (readNumber(line.PurchaseOrderEntry_ExRate) || 1),
  }
  return {
    ...stockValues('MPricel', readNumber(digits))(priced, worth),
    StockBillEntry_Price: formatNum(price * worth),
    StockBillEntry_PriceDigits: digits,
    StockBillEntry_DecimalDigits: digits,
  }
}

/** Goods that a supplier delivers. */
export const purchaseIn: ScanRules = {
  joins: (line, label) =>
    !!label.PurchaseOrderEntry_Id &&
    agree(line, label, ['PurchaseOrderEntry_Id', 'StockNoticeEntry_Id', 'InspectionEntry_Id']),
  warehouse: ['StockNoticeEntry_Stock', 'Material_Stock', 'Stock'],
  source: (label, bill) =>
    bill.head.StockBill_Sender && bill.head.StockBill_Sender !== label.PurchaseOrder_Supplier
      ? { refusal: '请入库相同供应商的物料' }
      : undefined,
  head: (label, isRefused) =>
    isRefused
      ? undefined
      : {
          StockBill_Sender: label.PurchaseOrder_Supplier || '',
          StockBill_Department: departmentOf('', label.PurchaseOrder_Department) ?? '',
        },
  ordered: (row) => ({
    quantity: readNumber(row.PurchaseOrderEntry_Quantity),
    unit: row.PurchaseOrderEntry_Unit,
  }),
  line: (label) => ({
    ...attributes(label.PurchaseOrderEntry_AllExtendAttr, label),
    StockBillEntry_Currency: label.PurchaseOrderEntry_Currency || '',
    StockBillEntry_ExRate: label.PurchaseOrderEntry_ExRate,
    StockBillEntry_TaxRate: label.PurchaseOrderEntry_TaxRate,
    StockBillEntry_StockNotice: label.StockNotice_Id,
    StockBillEntry_StockNoticeEntry: label.StockNoticeEntry_Id,
    StockBillEntry_StockNoticeName: label.StockNotice_Name,
    StockBillEntry_InspectionEntry: label.InspectionEntry_Id || '',
    StockBillEntry_TrackPurchaseOrder: label.PurchaseOrder_Id,
    StockBillEntry_TrackPurchaseOrderEntry: label.PurchaseOrderEntry_Id,
    StockBillEntry_SalesOrderId: label.PurchaseOrderEntry_SalesOrderId,
    StockBillEntry_SalesOrderName: label.PurchaseOrderEntry_SalesOrderName,
    StockBillEntry_SalesOrderEntryId: label.PurchaseOrderEntry_SalesOrderEntryId,
    StockBill_Supplier: label.PurchaseOrder_Supplier,
    PurchaseOrderEntryWaitStockIn: label.PurchaseOrderEntryWaitInPutQuantity,
    PurchaseOrderName: label.Order || '',
    SourceOrderName: label.Order,
    SupplierMaterial_Name: '',
    SupplierMaterial_Nick: '',
  }),
  values: orderedValues,
}

/** Products that the workshop delivers. */
export const productIn: ScanRules = {
  again: () => '该数据已入库',
  joins: (line, label) =>
    !!label.AssignProduct_SalesOrderEntry &&
    agree(line, label, ['AssignProduct_SalesOrderEntry', 'AssignProduct_Id', 'Closure_Id']),
  warehouse: ['Closure_Stock', 'Stock', 'Material_Stock'],
  head(label) {
    const department = label.Assign_Department || label.AssignProduct_Department
    return department ? { StockBill_Sender: department } : undefined
  },
  line(label) {
    const order = label.Assign_Id || label.AssignProduct_Assign
    return {
      ...attributes(label.AssignProduct_AllExtendAttr, label),
      ...(label.BaseExtendAttr ? { ExtendAttr: label.BaseExtendAttr } : {}),
      StockBillEntry_SalesOrderId: label.AssignProduct_SalesOrder,
      StockBillEntry_SalesOrderEntryId: label.AssignProduct_SalesOrderEntry,
      StockBillEntry_Closure: label.Closure_Id,
      SourceOrderName: label.Assign_Name,
      ...links(order, label.AssignProduct_Id, 'TrackAssign TrackSalesOrder TrackSalesOut TrackSalesReturn'),
      StockBillEntry_Order: order,
      StockBillEntry_OrderEntry: label.AssignProduct_Id,
    }
  },
}

/** A line follows from an order and its line in several ways. */
export const links = (order: unknown, entry: unknown, ways: string): Row =>
  Object.fromEntries(
    ways.split(' ').flatMap((way) => [
      [`StockBillEntry_${way}`, order],
      [`StockBillEntry_${way}Entry`, entry],
    ]),
  )
