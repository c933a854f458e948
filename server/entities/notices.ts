/*
 * Keeps the StockNotice document, fills its sample rows from approved orders, and lists both the
 * announced lines and the order lines still waiting to be announced. A Side record holds what
 * differs between goods going out and goods coming in, so seed, unannounced and the save check
 * each run one path for both. What has moved or been announced isn't read from a field of the
 * line: taken gives a map of amounts by line id for a named link, and progress turns such an
 * amount into done and waiting. Order lines and notice lines are tied by
 * StockNoticeEntry_OrderEntry, which is also the key of openNotices.
 */
import dayjs from 'dayjs'
import { books } from '../accounts'
import { day, derived, find, id, listed, page, plainNames, rows, textIn } from '../engine'
import type { Entity, Functions, Row, Search } from '../engine'
import { asDocument, formWithFlow } from '../logic/approval'
import { materialNames, nickOf, rounded } from '../logic/lines'
import { isApproved, progress, refuseExcess, refuseFollowed, taken, type LinkName } from '../logic/links'
import { nextNumber } from '../logic/numbers'
import { outsourcing, purchaseLines } from './purchaseOrders'
import { soldLines } from './sales'
import { staff } from './staff'

// Notices announce to the warehouse what is to be delivered to a customer, or to come from a supplier.

interface Side {
  /**
   * Compared as text in sideOf, so a type that arrives as a number still matches.
   */
  type: '100100' | '200200'
  /**
   * Serves as entity name and as prefix of field names, such as SalesOrder_DateTime or
   * SalesOrderEntry_Quantity, so it must match both exactly.
   */
  order: 'SalesOrder' | 'PurchaseOrder'
  partner: 'Customer' | 'Supplier'
  /**
   * The notice field that holds the customer or supplier; seed copies the partner of the order
   * into it.
   */
  party: 'StockNotice_Receiver' | 'StockNotice_Sender'
  /** the links by which lines of its orders are announced, and by which they move without a notice */
  announced: LinkName
  atOnce: LinkName
  /**
   * Start of the notice number, for sample rows as well as for new ones.
   */
  letters: string
}
const issue: Side = {
  type: '100100',
  order: 'SalesOrder',
  partner: 'Customer',
  party: 'StockNotice_Receiver',
  announced: 'toIssue',
  atOnce: 'deliveredAtOnce',
  letters: 'FT',
}
const receive: Side = {
  type: '200200',
  order: 'PurchaseOrder',
  partner: 'Supplier',
  party: 'StockNotice_Sender',
  announced: 'toReceive',
  atOnce: 'receivedAtOnce',
  letters: 'ST',
}
/**
 * Whatever isn't a receipt counts as an issue, a notice without a type included.
 */
const sideOf = (notice: Row) => (String(notice.StockNotice_Type) === receive.type ? receive : issue)

/** Orders of that day have moved since, if only in part. */
export const isOld = (date: string) => date < day(-16)

/**
 * Used in turn by the position of the order, for recent orders only; notices of older ones get
 * 11500.
 */
const statuses = '11500 10000 11500 11100 11500 11400 11500 11300'.split(' ')

/** Every third approved order was announced: the latest ones in part, in whatever status, the older ones wholly. */
function seed({ type, order, party, partner, letters }: Side, book: string): Row[] {
  const entry = `${order}Entry`
  return rows(book, order)
    .filter((row) => isApproved(row, order) && !row.IsClosed)
    .flatMap((row, i) => {
      // The third of every three orders stays unannounced, and of older ones the second too. At
      // positions 0 to 5, recent orders yield notices at 0, 1, 3 and 4, older ones at 0 and 3.
      if (i % 3 === 2) return []
      const isNew = !isOld(row[`${order}_DateTime`])
      if (!isNew && i % 3) return []
      const date = dayjs(row[`${order}_DateTime`])
      const status = isNew ? statuses[i % statuses.length]! : '11500'
      // The number carries the position of the order, so two orders of one day get different
      // numbers, with gaps where orders were skipped: position 3 on 6 May 2024 gives FT2405060004
      // for an issue.
      return {
        F_Id: id('StockNotice', row.F_Id),
        StockNotice_Name: `${letters}${date.format('YYMMDD')}${String(i + 1).padStart(4, '0')}`,
        StockNotice_Type: type,
        StockNotice_Direction: type === issue.type ? -1 : 1,
        StockNotice_DateTime: date.format('YYYY-MM-DD 00:00:00'),
        StockNotice_Status: status,
        [party]: row[`${order}_${partner}`],
        ...(type === receive.type && { StockNotice_Receiver: staff('叶青') }),
        StockNotice_Biller: staff(i % 2 ? '陈雨' : '董建军'),
        StockNotice_Department: row[`${order}_Department`],
        IsClosed: isNew && i === 4,
        Create_Time: date.format('YYYY-MM-DD 08:50:00'),
        Remark: i % 5 ? '' : '上午 10 点前备好货',
        Details: row.Details.map((line: Row, k: number) => {
          // Reads a field of the order line under whichever prefix the side has, so one mapping
          // serves sales and purchase lines.
          const of = (field: string) => line[`${entry}_${field}`]
          // Recent lines are announced at 60 percent, rounded up: 10 becomes 6, and 2 stays 2
          // because 1.2 is rounded up. The main quantity below shrinks in the same proportion, so
          // 10 boxes of 240 pieces become 6 boxes of 144.
          const quantity = isNew && of('Quantity') > 1 ? Math.ceil(of('Quantity') * 0.6) : of('Quantity')
          return {
            StockNoticeEntry_Material: of('Material'),
            StockNoticeEntry_Specifications: of('Specifications'),
            StockNoticeEntry_Unit: of('Unit'),
            StockNoticeEntry_MUnit: of('MUnit'),
            StockNoticeEntry_Quantity: quantity,
            StockNoticeEntry_MQuantity: rounded((quantity * of('MQuantity')) / of('Quantity'), 4),
            StockNoticeEntry_QuantityDigits: of('QuantityDigits'),
            StockNoticeEntry_PriceDigits: of('PriceDigits'),
            StockNoticeEntry_Currency: of('Currency'),
            StockNoticeEntry_Order: row.F_Id,
            StockNoticeEntry_OrderEntry: line.F_Id,
            [`StockNoticeEntry_${order}Name`]: row[`${order}_Name`],
            StockNoticeEntry_PlanIn: of('Deadline'),
            StockNoticeEntry_Stock: of('Stock'),
            StockNoticeEntry_BatchNo: of('BatchNo') ?? '',
            Remark: '',
            Sort: k,
          }
        }),
      }
    })
}

/** Nothing moves any more for an announced line whose notice or order is closed. */
export const isEnded = (book: string, notice: Row, line: Row): boolean =>
  !!(notice.IsClosed || find(book, sideOf(notice).order, line.StockNoticeEntry_Order)?.IsClosed)

/** The oldest approved notice that is open for an order line, as lists of waiting lines name it. */
export const openNotices = derived((book) => {
  const handled = taken(book, 'handled')
  // A later set replaces an earlier one, so with the newest notices first the oldest is what
  // remains for an order line. Checking has before set would turn this round. Order lines without
  // an open notice have no entry.
  const open = new Map<string, Row>()
  // the newest stand first
  for (const notice of rows(book, 'StockNotice'))
    if (isApproved(notice, 'StockNotice'))
      for (const line of notice.Details)
        if (
          !isEnded(book, notice, line) &&
          progress(line, 'StockNoticeEntry', handled.get(line.F_Id)).waiting
        )
          open.set(line.StockNoticeEntry_OrderEntry, {
            StockNotice_Id: notice.F_Id,
            StockNotice_Name: notice.StockNotice_Name,
            StockNoticeEntry_Id: line.F_Id,
            StockNoticeEntry_Quantity: line.StockNoticeEntry_Quantity,
          })
  return open
})

export const entities: Entity[] = [
  asDocument(
    {
      name: 'StockNotice',
      modules: ['PSIInventory'],
      // Both sides are merged and sorted with the newest first, since openNotices relies on that
      // order. Other books start without notices.
      seed: (book) =>
        book === books.parts
          ? [...seed(issue, book), ...seed(receive, book)].sort((a, b) =>
              b.StockNotice_DateTime.localeCompare(a.StockNotice_DateTime),
            )
          : [],
      // On a receipt the receiver is one of the staff and the partner is the sender, so
      // Supplier_Nick is the name that matters there, and Customer_Nick on an issue.
      view: (row, book) => ({
        Customer_Nick: nickOf(book, 'Customer', row.StockNotice_Receiver),
        Supplier_Nick: nickOf(book, 'Supplier', row.StockNotice_Sender),
        Department_Nick: nickOf(book, 'Department', row.StockNotice_Department),
      }),
      before(action, row, stored, ask) {
        // The incoming row is laid over the stored one, so fields it leaves out, the type among
        // them, are still there when the side is chosen.
        const notice = { ...stored, ...row }
        const { announced, atOnce } = sideOf(notice)
        // Looks at the stored notice, which has to exist for this action, and at both links that
        // can follow it.
        if (action === 'RollbackAudit') refuseFollowed(ask.book, stored!, 'handled', 'inspected')
        // Reopening is checked like saving. Amounts that moved without a notice are passed along
        // because they use up the same order line as announced ones.
        if (['Add', 'Edit', 'RollbackClose'].includes(action))
          refuseExcess(ask.book, announced, notice, atOnce)
      },
    },
    {
      title: '出库通知单',
      // One document covers both directions, so the letters have to be chosen for each row.
      letters: (row) => sideOf(row).letters,
      form: formWithFlow('93d199b2-7d64-4676-8ed6-0e23374d400d', '出入库通知单', ['仓库主管审批', '周伟']),
      madeByClient: () => true,
    },
  ),
]

/** One row for each announced line, with what has moved against it. */
const noticeLines = derived((book): Row[] => {
  const [handled, inspected] = [taken(book, 'handled'), taken(book, 'inspected')]
  return listed(book, 'StockNotice', { lines: true }).map((row) => {
    const { done, waiting } = progress(row, 'StockNoticeEntry', handled.get(row.StockNoticeEntry_Id))
    // Rows listed with lines carry the fields of the notice and of the line together, so the same
    // row stands for both. An ended line waits for 0, while what was done is still shown.
    const ended = isEnded(book, row, row)
    // Fields inside plainNames lose their underscores, so StockNotice_Biller is found as
    // StockNoticeBiller afterwards. Those added after it keep their names as written,
    // Customer_Nick for one.
    return {
      ...plainNames({
        ...row,
        ...materialNames(book, 'StockNoticeEntry', row),
        StockNotice_BillerNick: nickOf(book, 'User', row.StockNotice_Biller),
        StockNoticeEntry_MaterialBatchNo: row.StockNoticeEntry_BatchNo ?? '',
        StockNoticeEntry_WaitQuantity: ended ? 0 : waiting,
        StockNoticeEntry_InspectionQuantity: progress(
          row,
          'StockNoticeEntry',
          inspected.get(row.StockNoticeEntry_Id),
        ).done,
      }),
      IsEnded: ended,
      StockBillEntryQuantity: done,
      Customer_Nick: row.Customer_Nick,
      Supplier_Nick: row.Supplier_Nick,
      Stock_Nick: nickOf(book, 'Stock', row.StockNoticeEntry_Stock),
      SalesOrderName: row.StockNoticeEntry_SalesOrderName ?? '',
      PurchaseOrderName: row.StockNoticeEntry_PurchaseOrderName ?? '',
    }
  })
})

/**
 * The keys are the names a request uses, the texts are fields of noticeLines after plainNames, so
 * renaming a field there has to be followed here. For StockNotice_Inspection, false keeps open
 * lines in status 11500 with less inspected than announced; true keeps all the others, ended lines
 * included.
 */
const noticeSearch: Search = {
  filters: {
    // either side is looked for by this name
    StockNotice_Sender: textIn('Customer_Nick', 'Supplier_Nick'),
    SalesOrder_BillerNick: textIn('StockNoticeBiller', 'StockNoticeBillerNick'),
    StockNoticeEntry_Material: textIn(
      'StockNoticeEntryMaterialName',
      'StockNoticeEntryMaterialNick',
      'StockNoticeEntryMaterialSpecifications',
    ),
    MaterialBatchNo: textIn('StockNoticeEntryMaterialBatchNo'),
    // false: what is still to be inspected
    StockNotice_Inspection: (row, isDone) =>
      !isDone ===
      (String(row.StockNoticeStatus) === '11500' &&
        !row.IsEnded &&
        row.StockNoticeEntryInspectionQuantity < row.StockNoticeEntryQuantity),
  },
}

/** Lines of approved, open orders of which something is left to announce. */
function unannounced({ order, partner, announced, atOnce }: Side, book: string): Row[] {
  const entry = `${order}Entry`
  const lines = order === 'SalesOrder' ? soldLines(book) : purchaseLines(book)
  // Both names end in MQuantity: the last part of each row shows movements in main units.
  const waits = order === 'SalesOrder' ? 'WaitOutPutMQuantity' : 'WaitInPutMQuantity'
  const moved = order === 'SalesOrder' ? 'AlreadyOutPutMQuantity' : 'AlreadyInPutMQuantity'
  const [named, gone] = [taken(book, announced), taken(book, atOnce)]
  return lines
    .filter((row) => isApproved(row, order) && !row.IsClosed)
    .map((row) => {
      // A line that no notice names has no entry in the map and counts as 0.
      const noticed = named.get(row[`${entry}_Id`]) ?? 0
      // What is left to announce is reduced by notices and by direct movements, whereas known
      // counts notices alone. With 100 ordered in the main unit, 60 announced and 10 moved at
      // once, 30 are left and 60 are shown as announced.
      const left = progress(row, entry, noticed + (gone.get(row[`${entry}_Id`]) ?? 0))
      const known = progress(row, entry, noticed)
      // The Material fields repeat those of the line under the names that orderSearch looks in.
      // StockNoticeEntry_MQuantityDemand decides in the last filter whether the row stays, so
      // wholly announced lines drop out.
      return {
        ...row,
        [`${entry}_${order}`]: row[`${order}_Id`],
        [`${entry}_IsClosed`]: false,
        [`${partner}_Nick`]: nickOf(book, partner, row[`${order}_${partner}`]),
        [`${order}_BillerNick`]: nickOf(book, 'User', row[`${order}_Biller`]),
        [`${order}_DepartmentNick`]: nickOf(book, 'Department', row[`${order}_Department`]),
        PurchaseOrder_TypeNick: row.PurchaseOrder_Type === outsourcing ? '委外订单' : '采购订单',
        Customer_Prepay: row.SalesOrder_Payment === id('PSIFinance_Payment', '款到发货'),
        Material_Name: row[`${entry}_MaterialName`],
        Material_Nick: row[`${entry}_MaterialNick`],
        Material_Specifications: row[`${entry}_MaterialSpecifications`],
        StockNoticeEntry_QuantityDemand: left.waiting,
        StockNoticeEntry_MQuantityDemand: left.waitingMain,
        StockNoticeEntry_Quantity: known.done,
        StockNoticeEntry_MQuantity: known.doneMain,
        StockBillEntry_MQuantityDemand: row[`${entry}_${waits}`],
        StockBillEntry_MQuantity: row[`${entry}_${moved}`],
        AssignEntryMaterialUnitNick: row[`${entry}_MUnitNick`],
      }
    })
    .filter((row) => row.StockNoticeEntry_MQuantityDemand > 0)
}

/** The lines of sales orders that can be delivered without a notice. */
export const ordersToAnnounce = (book: string) => unannounced(issue, book)

const orderSearch: Search = {
  search: ['Material_Name', 'Material_Nick', 'Material_Specifications'],
  filters: { SalesOrder_BillerNick: textIn('SalesOrder_Biller', 'SalesOrder_BillerNick') },
}

/**
 * The number follows the type in the request body, and without one it gets the letters of an
 * issue. Both QryDetail lists come from unannounced, each with its own side.
 */
export const functions: Functions = {
  'api/PSIInventory/StockNotice/GetOrderNumber': (ask) => nextNumber(ask.book, sideOf(ask.body).letters),
  'api/PSIInventory/StockNotice/GetList': (ask) => page(ask, noticeLines(ask.book), noticeSearch),
  'api/PSISales/SalesOrder/QryDetail': (ask) => page(ask, unannounced(issue, ask.book), orderSearch),
  'api/PSIPurchase/PurchaseOrder/QryDetail': (ask) =>
    page(ask, unannounced(receive, ask.book), { ...orderSearch, omits: ['rowId', 'F_Id'] }),
}
