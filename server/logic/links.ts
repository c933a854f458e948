import { derived, find, linesOf, refuse, rows, type Row } from '../engine'
import { conversionOf, rounded } from './lines'

/**
 * Lines of later documents name the line that they come from. What is ordered, delivered or billed of a line is
 * never kept beside it: it is the sum of the stored lines that name it.
 */
export interface Link {
  /** the earlier documents, the later ones, and the field of their lines that names the earlier line */
  of: string
  by: string
  field: string
  /** the later documents have no lines, and name the earlier line themselves */
  itself?: true
  /** only stock bills of these types */
  types?: readonly string[]
  /** which of the later documents count; missing: those that are approved */
  counts?: (document: Row) => boolean
  /** how much an earlier line has; missing: its quantity in main units */
  whole?: (line: Row, book: string) => number
  /** how much a line takes; missing: its quantity in main units, which is negative on returns */
  amount?: (line: Row, document: Row, book: string) => number
}

const all = () => true
export const goodPieces = (report: Row) => Number(report.Closure_MQualified) || 0
const notices = (type: string) => (notice: Row) => String(notice.StockNotice_Type) === type
/** An announced line takes what it names; once its notice is closed, what has moved against it. */
const announced = (line: Row, notice: Row, book: string): number =>
  notice.IsClosed ? (taken(book, 'handled').get(line.F_Id) ?? 0) : mainQuantity(line, 'StockNoticeEntry')
const withoutNotice = (line: Row) =>
  line.StockBillEntry_StockNoticeEntry ? 0 : mainQuantity(line, 'StockBillEntry')

/** How much more a line of an over-use request grants, in main units. */
export const grantedBy = (line: Row, book: string): number =>
  (Number(line.OveruseEntry_Quantity) || 0) *
  conversionOf(book, line.OveruseEntry_Material, line.OveruseEntry_Unit)

/** A quantity of a work report's line in main units. */
export const piecesOf = (line: Row, quantity: unknown, book: string): number =>
  (Number(quantity) || 0) * conversionOf(book, line.ReportEntry_Material, line.ReportEntry_Unit)

/** Work reports are made in-house, or send pieces to a supplier (2) and take them back (3). */
const step = (quantity: (line: Row, kind: number) => unknown): Link => ({
  of: 'Assign',
  by: 'Report',
  field: 'ReportEntry_AssignCraft',
  amount: (line, report, book) => piecesOf(line, quantity(line, Number(report.Report_Type)), book),
})

const chain = {
  /** quoted lines, by sales orders */
  ordered: { of: 'QuoteOrder', by: 'SalesOrder', field: 'SalesOrderEntry_QuoteOrderEntry' },
  /** lines of sales orders, by deliveries */
  delivered: {
    of: 'SalesOrder',
    by: 'StockBill',
    field: 'StockBillEntry_TrackSalesOrderEntry',
    types: ['100100'],
  },
  /** applied lines, by purchase orders, also by those that others are to approve */
  bought: {
    of: 'PurchaseApply',
    by: 'PurchaseOrder',
    field: 'PurchaseOrderEntry_PurchaseApplyEntry',
    counts: (order) => isSubmitted(order, 'PurchaseOrder'),
  },
  /** lines of purchase and outsourcing orders, by receipts */
  received: {
    of: 'PurchaseOrder',
    by: 'StockBill',
    field: 'StockBillEntry_TrackPurchaseOrderEntry',
    types: ['200200', '500200', '500300'],
  },
  /** lines of sales orders, by issue notices, drafts included; and by deliveries that nobody announced */
  toIssue: {
    of: 'SalesOrder',
    by: 'StockNotice',
    field: 'StockNoticeEntry_OrderEntry',
    counts: notices('100100'),
    amount: announced,
  },
  deliveredAtOnce: {
    of: 'SalesOrder',
    by: 'StockBill',
    field: 'StockBillEntry_TrackSalesOrderEntry',
    types: ['100100'],
    amount: withoutNotice,
  },
  /** lines of purchase orders, by receive notices and by receipts, the same way */
  toReceive: {
    of: 'PurchaseOrder',
    by: 'StockNotice',
    field: 'StockNoticeEntry_OrderEntry',
    counts: notices('200200'),
    amount: announced,
  },
  receivedAtOnce: {
    of: 'PurchaseOrder',
    by: 'StockBill',
    field: 'StockBillEntry_TrackPurchaseOrderEntry',
    types: ['200200', '500200', '500300'],
    amount: withoutNotice,
  },
  /** announced lines, by deliveries and receipts */
  handled: { of: 'StockNotice', by: 'StockBill', field: 'StockBillEntry_StockNoticeEntry' },
  /** materials of production orders, by requisitions */
  issued: {
    of: 'Assign',
    by: 'StockBill',
    field: 'StockBillEntry_TrackAssignEntry',
    types: ['400100'],
  },
  /** the same, also by those that others are to approve */
  claimed: {
    of: 'Assign',
    by: 'StockBill',
    field: 'StockBillEntry_TrackAssignEntry',
    types: ['400100'],
    counts: (bill) => (bill.StockBill_Returns ? isApproved : isSubmitted)(bill, 'StockBill'),
  },
  /** the same materials, by purchase applications and orders that were made for them, drafts included */
  appliedFor: {
    of: 'Assign',
    by: 'PurchaseApply',
    field: 'PurchaseApplyEntry_AssignEntry',
    counts: all,
  },
  orderedFor: {
    of: 'Assign',
    by: 'PurchaseOrder',
    field: 'PurchaseOrderEntry_AssignEntry',
    counts: all,
  },
  /** how much more of them was granted, by over-use requests in any unit */
  granted: {
    of: 'Assign',
    by: 'Overuse',
    field: 'OveruseEntry_AssignEntry',
    amount: (line, _request, book) => grantedBy(line, book),
  },
  /** what came back of them, as positive numbers */
  takenBack: {
    of: 'Assign',
    by: 'StockBill',
    field: 'StockBillEntry_TrackAssignEntry',
    types: ['400100'],
    amount: (line: Row) => Math.max(0, -mainQuantity(line, 'StockBillEntry')),
  },
  /** steps of their products, by work reports: what came in, and what was made of it */
  stepReceived: step((line, kind) => (kind === 3 ? 0 : line.ReportEntry_Receive)),
  stepDone: step((line, kind) => (kind === 2 ? 0 : line.ReportEntry_Quantity)),
  stepGood: step((line, kind) => (kind === 2 ? 0 : line.ReportEntry_Qualified)),
  stepScrap: step((line, kind) => (kind === 2 ? 0 : line.ReportEntry_Scrap)),
  /** the good pieces of a work report, by those of the next step */
  passedOn: {
    of: 'Report',
    by: 'Report',
    field: 'ReportEntry_ParentId',
    whole: (line, book) => piecesOf(line, line.ReportEntry_Qualified, book),
    amount: (line, _report, book) => piecesOf(line, line.ReportEntry_Receive, book),
  },
  /** products of production orders, by completion reports: all pieces, and the good ones */
  made: {
    of: 'Assign',
    by: 'Closure',
    field: 'Closure_AssignProduct',
    itself: true,
    amount: (report: Row) => Number(report.Closure_MQuantity) || 0,
  },
  good: {
    of: 'Assign',
    by: 'Closure',
    field: 'Closure_AssignProduct',
    itself: true,
    amount: goodPieces,
  },
  /** the same products, by what was put into stock */
  stored: {
    of: 'Assign',
    by: 'StockBill',
    field: 'StockBillEntry_TrackAssignEntry',
    types: ['400200'],
  },
  /** completion reports, the same way */
  storedReport: {
    of: 'Closure',
    by: 'StockBill',
    field: 'StockBillEntry_Closure',
    types: ['400200'],
  },
  /** materials of outsourcing orders, by what was sent out; these have ids of their own */
  sentOut: {
    of: 'PurchaseOrder',
    by: 'StockBill',
    field: 'StockBillEntry_OutSourceRaw',
    types: ['200100'],
  },
  /** whatever waits for an inspection: announced lines, reports and calls */
  inspected: { of: 'StockNotice', by: 'Inspection', field: 'InspectionEntry_ApplyEntryId' },
  /** what was no good of it */
  rejected: {
    of: 'StockNotice',
    by: 'Inspection',
    field: 'InspectionEntry_ApplyEntryId',
    amount: (line) => (Number(line.InspectionEntry_Unqualified) || 0) * perUnit(line, 'InspectionEntry'),
  },
  /** lines of stock bills, by what returned of them, drafts included */
  returned: {
    of: 'StockBill',
    by: 'StockBill',
    field: 'StockBillEntry_SourceStockBillEntry',
    counts: all,
    amount: (line: Row) => -mainQuantity(line, 'StockBillEntry'),
  },
  /** lines of deliveries, by statements of customers, drafts and refused ones included */
  charged: {
    of: 'StockBill',
    by: 'SalesInvoice',
    field: 'SalesInvoiceEntry_StockBillEntry',
    counts: all,
  },
  /** lines of receipts, by statements of suppliers, the same way */
  owed: {
    of: 'StockBill',
    by: 'PurchaseInvoice',
    field: 'PurchaseInvoiceEntry_StockBillEntry',
    counts: all,
  },
  /** lines of orders, by statements */
  soldAndCharged: { of: 'SalesOrder', by: 'SalesInvoice', field: 'SalesInvoiceEntry_OrderEntry' },
  boughtAndOwed: { of: 'PurchaseOrder', by: 'PurchaseInvoice', field: 'PurchaseInvoiceEntry_OrderEntry' },
} satisfies Record<string, Link>

export type LinkName = keyof typeof chain
const links: Record<LinkName, Link> = chain

export const isApproved = (document: Row, name: string) => String(document[`${name}_Status`]) === '11500'

/** It is approved, or waits for that. */
export const isSubmitted = (document: Row, name: string) =>
  ['11100', '11500'].includes(String(document[`${name}_Status`]))

/** A line's quantity in the main unit of its material. */
export const mainQuantity = (line: Row, prefix: string) =>
  Number(line[`${prefix}_MQuantity`]) || Number(line[`${prefix}_Quantity`]) || 0

/** Adds up what a document's lines take, by the id of the earlier line. */
function add(sums: Map<string, number>, book: string, link: Link, document: Row) {
  const { by, field, itself, amount } = link
  for (const line of (itself ? [document] : (document.Details ?? [])) as Row[])
    if (line[field]) {
      const own = amount ? amount(line, document, book) : mainQuantity(line, `${by}Entry`)
      sums.set(line[field], rounded((sums.get(line[field]) ?? 0) + own, 6))
    }
  return sums
}

const followers = (book: string, { by, types, counts }: Link, isBooked = isApproved) =>
  rows(book, by).filter(
    (row) => (!types || types.includes(String(row.StockBill_Type))) && (counts?.(row) ?? isBooked(row, by)),
  )

const known = derived(() => new Map<LinkName, Map<string, number>>())

/** How much is taken of each line, by its id. */
export function taken(book: string, name: LinkName): Map<string, number> {
  const found = known(book).get(name)
  if (found) return found
  const sums = new Map<string, number>()
  for (const document of followers(book, links[name])) add(sums, book, links[name], document)
  known(book).set(name, sums)
  return sums
}

/** Main units as a document's line counts them, with the name of its unit: "2.5 箱". */
export function inOwnUnit(book: string, line: Row, prefix: string, main: number): string {
  const units: Row[] = find(book, 'Material', line[`${prefix}_Material`])?.MaterialUnits ?? []
  const unit = units.find(({ Unit_Id }) => Unit_Id === line[`${prefix}_Unit`])
  return `${rounded(main / perUnit(line, prefix), 4)} ${unit?.Unit_Nick ?? ''}`.trim()
}

/** How many main units a line's own unit is; one, where the line doesn't tell. */
export function perUnit(line: Row, prefix: string): number {
  const main = mainQuantity(line, prefix)
  return main / (Number(line[`${prefix}_Quantity`]) || main) || 1
}

/** What is proposed in a line's own unit has 3 decimals: so much more than is left may come of it. */
export const rounding = (line: Row, prefix: string) => 0.0005 * Math.abs(perUnit(line, prefix))

/**
 * Refuses a document that takes more of a line than the others have left of it, and these `rivals`, or something of one
 * that isn't approved.
 */
export function refuseExcess(book: string, name: LinkName, document: Row, ...rivals: LinkName[]) {
  const link = links[name]
  const others = followers(book, link).filter((row) => row.F_Id !== document.F_Id)
  const sums = new Map<string, number>()
  for (const other of others) add(sums, book, link, other)
  for (const [lineId, wanted] of add(new Map(), book, link, document)) {
    const [source, line] = lineOf(book, link.of, lineId) ?? refuse('源单明细不存在或已被删除')
    if (!isApproved(source, link.of)) refuse(`源单 ${source[`${link.of}_Name`]} 未审核，不能引用`)
    const gone = rivals.reduce((sum, rival) => sum + (taken(book, rival).get(lineId) ?? 0), 0)
    const whole = link.whole?.(line, book) ?? mainQuantity(line, `${link.of}Entry`)
    const left = rounded(whole - gone - (sums.get(lineId) ?? 0), 6)
    const prefix = `${link.by}Entry`
    const own: Row = (document.Details ?? []).find((one: Row) => one[link.field] === lineId)
    // lines of returned goods are negative, and so is what is left of them
    if (wanted * left >= 0 && Math.abs(wanted) <= Math.abs(left) + rounding(own, prefix)) continue
    const material = find(book, 'Material', line[`${link.of}Entry_Material`])
    const rest = inOwnUnit(book, own, prefix, left)
    refuse(`${source[`${link.of}_Name`]} 的 ${material?.Material_Nick ?? '物料'} 只剩 ${rest}，不能超出`)
  }
}

/** The stored line with that id, and its document. */
export function lineOf(book: string, name: string, lineId: unknown): [document: Row, line: Row] | undefined {
  if (!lineId) return
  for (const document of rows(book, name))
    for (const [line] of linesOf(document, name)) if (line.F_Id === lineId) return [document, line]
}

/** Refuses to take a document back of which later ones take something, also in approval, and names the first. */
export function refuseFollowed(book: string, document: Row, ...names: LinkName[]) {
  for (const link of names.map((name) => links[name])) {
    const own = new Set([document.F_Id, ...linesOf(document, link.of).map(([line]) => line.F_Id)])
    const found = followers(book, link, isSubmitted).find(
      (row) =>
        row.F_Id !== document.F_Id &&
        (link.itself ? [row] : (row.Details ?? [])).some((line: Row) => own.has(line[link.field])),
    )
    if (found) refuse(`已被单据 ${found[`${link.by}_Name`]} 引用，不能反审核`)
  }
}

/** What is done of a line, and what still waits: in its own unit, and in the main unit. */
export function progress(line: Row, prefix: string, taken = 0) {
  const whole = mainQuantity(line, prefix)
  const factor = perUnit(line, prefix)
  // less than what is proposed is rounded by is nothing
  const left = whole - taken > rounding(line, prefix) ? whole - taken : 0
  return {
    done: rounded(taken / factor, 4),
    doneMain: rounded(taken, 4),
    waiting: rounded(left / factor, 4),
    waitingMain: rounded(left, 4),
  }
}
