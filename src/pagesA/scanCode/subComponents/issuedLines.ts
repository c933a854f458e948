import { unpriced } from '@/document/stockFields'
import { store } from '@/store'
import { floatSub, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import {
  labelBatch,
  links,
  materialOf,
  skuOf,
  type Amount,
  type ScannedBill,
  type ScanRules,
} from './scanLines'

// What labels do to a bill by which goods leave for an order: each takes a line of the order that no other has taken.

export const nothingWaits = '暂无待出库数据'

/** How many of a waiting line are still to be sent, or to be issued. */
export function soldRest(row: Row): Amount {
  const field = row.StockNoticeEntry_Id ? 'StockNoticeEntry' : 'SalesOrderEntry'
  return {
    quantity: floatSub(row[`${field}_Quantity`], row[`${field}_StockBillQuantity`]),
    unit: row[`${field}_Unit`],
  }
}
/** `issued` is the field of what has left: a line of a bill has its own quantity in the usual one. */
export const neededRest = (row: Row, issued = 'StockBillEntry_Quantity'): Amount => ({
  quantity: floatSub(
    readNumber(row.AssignEntry_Quantity) + readNumber(row.OveruseEntry_Quantity),
    row[issued],
  ),
  unit: row.AssignEntry_Unit,
})

export const isAnyBatch = (batch: unknown) => !batch || batch === '无'

/** A missing value is like another missing one alone, and not like an empty text. */
const agree = (one: Row, other: Row, fields: readonly string[]) =>
  fields.every((field) => (one[field] ?? null) === (other[field] ?? null))

const warehouseNamed = (label: Row) => label.Inventory_Stock || label.Stock

/**
 * Labels of the same goods become one line: those of one batch, that lie in one warehouse as far as they say. A corrected
 * line also takes those that name the warehouse of its first one.
 */
const joins: ScanRules['joins'] = (line, label) => {
  const [batch, warehouse] = [labelBatch(label), warehouseNamed(label)]
  return (
    line.StockBillEntry_Material === materialOf(label) &&
    line.StockBillEntry_SKU === skuOf(label) &&
    (line.StockBillEntry_BatchNo === batch ||
      (isAnyBatch(line.StockBillEntry_BatchNo) && isAnyBatch(batch))) &&
    (!warehouse || [line.StockBillEntry_Stock, warehouseNamed(line)].includes(warehouse))
  )
}

/** The first waiting line that fits and that no line of the bill is made for. */
function firstFree(
  { lines, sources }: ScannedBill,
  takes: NonNullable<ScanRules['takes']>,
  fits: (source: Row) => boolean,
  none: string,
) {
  const free = sources.filter((source) => !lines.some((line) => takes(line, source)))
  return free.find(fits) ?? { refusal: sources.length ? none : nothingWaits }
}

const isScanned = { refusal: '该物料已扫过' }

/** Goods that a customer waits for. */
export const salesOut: ScanRules = {
  again: (merges) => (merges ? undefined : '该数据已扫码'),
  joins,
  warehouse: ['Inventory_Stock', 'Stock', 'StockNoticeEntry_Stock', 'Material_Stock'],
  takes: (line, source) => agree(line, source, ['StockNoticeEntry_Id', 'SalesOrderEntry_Id']),
  source(label, bill) {
    const batch = label.BatchNo || label.Inventory_BatchNo
    const scanned: Row = {
      StockBillEntry_Material: materialOf(label),
      StockNoticeEntry_BatchNo: batch,
      SalesOrderEntry_SKU: label.Inventory_ExtendAttrSKU,
    }
    const known = bill.lines.map((line) => ({
      ...line,
      SalesOrderEntry_SKU: line.SalesOrderEntry_SKU ?? line.StockNoticeEntry_SKU,
    }))
    if (known.some((line) => agree(line, scanned, Object.keys(scanned)))) return isScanned
    const sku = (row: Row) => row.StockNoticeEntry_SKU || row.SalesOrderEntry_SKU
    return firstFree(
      bill,
      salesOut.takes!,
      (row) =>
        [label.Inventory_Material, label.Material_Id].includes(row.SalesOrderEntry_Material) &&
        (!sku(row) || sku(row) === skuOf(label)) &&
        (isAnyBatch(row.StockNoticeEntry_BatchNo) || !!batch),
      '该物料无法出库',
    )
  },
  ordered: (row) => ({
    quantity: readNumber(row.StockNoticeEntry_Quantity) || readNumber(row.SalesOrderEntry_Quantity),
    unit: soldRest(row).unit,
  }),
  rest: soldRest,
  line: (row) => ({
    ...links(
      row.SalesOrder_Id,
      row.SalesOrderEntry_Id,
      'TrackAssign TrackPurchaseIn TrackPurchaseOrder TrackPurchaseReturn TrackSalesOrder TrackSalesOut TrackSalesReturn',
    ),
    ...links(row.StockNotice_Id, row.StockNoticeEntry_Id, 'StockNotice'),
    StockBillEntry_Order: row.SalesOrder_Id,
    StockBillEntry_OrderEntry: row.SalesOrderEntry_Id,
    StockBillEntry_StockNoticeName: row.StockNotice_Name,
    StockBillEntry_Closure: row.Closure_Id || '',
    StockBillEntry_BatchNo: labelBatch(row) || row.StockNoticeEntry_BatchNo || '',
    StockBillEntry_Currency: unpriced.StockBillEntry_Currency,
    SourceOrderName: row.StockNotice_Name || row.SalesOrder_Name,
    SalesOrderEntry_AllExtendAttr: row.SalesOrderEntry_AllExtendAttr || JSON.stringify(row.ExtendAttr ?? []),
    lastKeyWord: row.keyWord,
  }),
}

/** Materials that a production order waits for. */
export const materialOut: ScanRules = {
  again: () => '该数据已入库',
  joins,
  warehouse: ['Inventory_Stock', 'Stock', 'Material_Stock'],
  takes: (line, source) => agree(line, source, ['AssignEntry_Id', 'Assign_Id', 'AssignProduct_Id']),
  head({ Assign_Department: id }) {
    const isKnown = store.departmentList.some(({ DepartmentId }) => DepartmentId === id)
    return isKnown ? { StockBill_Department: id } : undefined
  },
  source(label, bill) {
    const [batch, sku] = [labelBatch(label), skuOf(label)]
    const scanned: Row = {
      Material_Id: label.Material_Id,
      StockBillEntry_BatchNo: batch,
      AssignEntry_SKU: label.SKU || label.Inventory_ExtendAttrSKU,
    }
    // without a batch it may be for another line of the same material
    if (batch && bill.lines.some((line) => agree(line, scanned, Object.keys(scanned)))) return isScanned
    return firstFree(
      bill,
      materialOut.takes!,
      (row) =>
        row.Material_Id === materialOf(label) &&
        (isAnyBatch(row.AssignEntry_BatchNo) || row.AssignEntry_BatchNo === batch) &&
        (!row.AssignEntry_SKU || row.AssignEntry_SKU === sku),
      '该物料不在单据中',
    )
  },
  ordered: (row) => materialOut.rest!(row),
  rest: (row) => neededRest(row),
  line(row) {
    const attributes = row.ExtendAttr || row.BaseExtendAttr || []
    const product = ['Name', 'Nick', 'Specifications'].map((end) => row[`AssignProduct_Material${end}`] ?? '')
    return {
      ...links(row.Assign_Id, row.AssignEntry_Id, 'TrackAssign'),
      StockBillEntry_AlreadyQuantity: row.StockBillEntry_Quantity,
      StockBillEntry_InspectionEntry: row.InspectionEntry_Id || '',
      StockBillEntry_Process: row.AssignEntry_Process,
      StockBillEntry_Project: row.AssignEntry_Project,
      StockBillEntry_SalesOrderName: row.AssignProduct_SalesOrderName,
      StockBillEntry_Product: product.join(' '),
      PurchaseOrderName: row.Order || '',
      SourceOrderName: row.Assign_Name,
      ExtendAttr: attributes,
      SalesOrderEntry_AllExtendAttr: JSON.stringify(attributes),
    }
  },
}
