import { rows, type Row } from '../engine'
import { rounded } from './lines'

/**
 * Lines of later documents name the line that they come from. What is ordered, delivered or billed of a line is
 * never kept beside it: it is the sum of the stored lines that name it.
 */
export interface Link {
  /** the later documents, and the field of their lines that names the earlier line */
  by: string
  field: string
  /** which of these documents count; missing: those that are approved */
  counts?: (document: Row) => boolean
}

const approvedBills =
  (...types: string[]) =>
  (bill: Row) =>
    isApproved(bill, 'StockBill') && types.includes(String(bill.StockBill_Type))

export const links = {
  /** quoted lines by sales orders */
  ordered: { by: 'SalesOrder', field: 'SalesOrderEntry_QuoteOrderEntry' },
  /** lines of sales orders by deliveries */
  delivered: {
    by: 'StockBill',
    field: 'StockBillEntry_TrackSalesOrderEntry',
    counts: approvedBills('100100'),
  },
  /** applied lines by purchase orders */
  bought: { by: 'PurchaseOrder', field: 'PurchaseOrderEntry_PurchaseApplyEntry' },
  /** lines of purchase and outsourcing orders by receipts */
  received: {
    by: 'StockBill',
    field: 'StockBillEntry_TrackPurchaseOrderEntry',
    counts: approvedBills('200200', '500200', '500300'),
  },
} satisfies Record<string, Link>

export const isApproved = (document: Row, name: string) => String(document[`${name}_Status`]) === '11500'

/** A line's quantity in the main unit of its material. */
export const mainQuantity = (line: Row, prefix: string) =>
  Number(line[`${prefix}_MQuantity`]) || Number(line[`${prefix}_Quantity`]) || 0

/** How much is taken of each line, by its id, in main units. Returned goods count against it. */
export function taken(book: string, link: keyof typeof links): Map<string, number> {
  const { by, field, counts }: Link = links[link]
  const sums = new Map<string, number>()
  for (const document of rows(book, by))
    if (counts ? counts(document) : isApproved(document, by))
      for (const line of document.Details ?? [])
        if (line[field])
          sums.set(line[field], (sums.get(line[field]) ?? 0) + mainQuantity(line, `${by}Entry`))
  return sums
}

/** What is done of a line, and what still waits: in its own unit, and in the main unit. */
export function progress(line: Row, prefix: string, taken = 0) {
  const whole = mainQuantity(line, prefix)
  const factor = whole / (Number(line[`${prefix}_Quantity`]) || whole) || 1
  const left = Math.max(whole - taken, 0)
  return {
    done: rounded(taken / factor, 4),
    doneMain: rounded(taken, 4),
    waiting: rounded(left / factor, 4),
    waitingMain: rounded(left, 4),
  }
}
