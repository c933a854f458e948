import { find, refuse, rows, type Row } from '../engine'
import { neededMaterials } from '../entities/assignLines'
import { waitingProducts } from '../entities/closures'
import { neededOutside } from '../entities/outsourcingIssues'
import { purchaseLines } from '../entities/purchaseOrders'
import { soldLines } from '../entities/sales'
import { rounded } from './lines'
import { inOwnUnit, isApproved, mainQuantity, rounding } from './links'

interface Source {
  /** what a bill's line names the earlier line by */
  link: string
  lines: (book: string) => Row[]
  id: string
  /** the orders that the lines belong to, where some of them may not be approved */
  order?: 'SalesOrder' | 'PurchaseOrder'
  /** how much of it no approved bill has taken, in main units */
  open: string
}

const bought: Source = {
  link: 'StockBillEntry_TrackPurchaseOrderEntry',
  lines: purchaseLines,
  id: 'PurchaseOrderEntry_Id',
  order: 'PurchaseOrder',
  open: 'PurchaseOrderEntry_WaitInPutMQuantity',
}

/** What the bills of a type take their goods of. */
const sources: Record<string, Source> = {
  100100: {
    link: 'StockBillEntry_TrackSalesOrderEntry',
    lines: soldLines,
    id: 'SalesOrderEntry_Id',
    order: 'SalesOrder',
    open: 'SalesOrderEntry_WaitOutPutMQuantity',
  },
  200100: {
    link: 'StockBillEntry_OutSourceRaw',
    lines: neededOutside,
    id: 'rowId',
    open: 'OutSourceRawWaitOutPutMQuantity',
  },
  200200: bought,
  500200: bought,
  400100: {
    link: 'StockBillEntry_TrackAssignEntry',
    lines: neededMaterials,
    id: 'rowId',
    open: 'AssignEntryWaitPickingMQuantity',
  },
  400200: {
    link: 'StockBillEntry_Closure',
    lines: waitingProducts,
    id: 'rowId',
    open: 'AssignMaterialWaitInPutMQuantity',
  },
}

const statusOf = (bill: Row) => String(bill.StockBill_Status)

/**
 * Refuses a submitted bill that takes more than still waits, or than others leave that are being approved, and one for
 * an order that isn't approved.
 */
export function refuseTwice(book: string, bill: Row) {
  const source = sources[bill.StockBill_Type]
  if (!source || bill.StockBill_Returns || !['11100', '11500'].includes(statusOf(bill))) return
  const takes = (one: Row, id: unknown) =>
    (one.Details as Row[])
      .filter((line) => line[source.link] === id)
      .reduce((sum, line) => sum + mainQuantity(line, 'StockBillEntry'), 0)
  const rivals = rows(book, 'StockBill').filter(
    (one) =>
      one.F_Id !== bill.F_Id &&
      sources[one.StockBill_Type] === source &&
      !one.StockBill_Returns &&
      statusOf(one) === '11100',
  )
  for (const line of bill.Details ?? []) {
    const id = line[source.link]
    if (!id) continue
    const row = source.lines(book).find((row) => row[source.id] === id)
    const { order } = source
    if (order && row && !isApproved(row, order)) refuse(`源单 ${row[`${order}_Name`]} 未审核，不能引用`)
    // closed orders wait for nothing
    const open = (!row?.IsClosed && row?.[source.open]) || 0
    const others = rivals.filter((one) => takes(one, id) > 0)
    const left = rounded(open - others.reduce((sum, one) => sum + takes(one, id), 0), 4)
    if (takes(bill, id) <= left + rounding(line, 'StockBillEntry')) continue
    const material = find(book, 'Material', line.StockBillEntry_Material)
    const inApproval = others.length ? `（${others.map((one) => one.StockBill_Name).join('、')} 审核中）` : ''
    const rest = inOwnUnit(book, line, 'StockBillEntry', Math.max(left, 0))
    refuse(`${material?.Material_Nick ?? '物料'} 只剩 ${rest}${inApproval}，不能超出`)
  }
}
