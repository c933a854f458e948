/*
 * Builds the options of a list page with three tabs: order lines still to be announced, the
 * notices made of them, and received goods waiting for inspection. What differs between issuing
 * and receiving stands in two plans, and `noticePlan` picks one by name and merges it into the
 * shared tabs. Ticked order lines are handed to a new notice, ticked notice lines to a new
 * inspection. A query that names the plan's partner cuts the page down to the first tab.
 */
import { baseList } from '@/api/lists'
import type { ListKey } from '@/config/lookup'
import { usePage } from '@/host'
import { statusTag, type Card, type Cell, type TickRules } from '@/list'
import { floatSub, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { ofOne, type HubOptions } from './hub'
import { kinds, type DocumentKind } from './kinds'
import { purchaseKind } from './purchaseOrder'

/**
 * One element of the optional `tabs` array. `Plan` adds `ticks` to it as required, because
 * `noticePlan` wraps the rules of `orders` and needs them to be there.
 */
type Tab = NonNullable<HubOptions['tabs']>[number]

/** What one of the plans says; all else is the same for both. */
interface Plan {
  pageKey: ListKey
  /** The name of the partner in all rows. A query that has it, if only empty, makes the page a picker. */
  partner: 'Customer_Nick' | 'Supplier_Nick'
  /** Lines of orders that are still to be announced, and what makes a notice of them. */
  orders: Tab & { ticks: TickRules<Row> }
  /**
   * Serves twice: as what the button of the first tab makes, and as what a row of the second tab
   * opens.
   */
  makes: DocumentKind
  makeText: string
  /** Its own notices: the title of their tab, and their type. */
  notices: [title: string, type: string]
  /** Whence an inspection has its lines. */
  source: string
}

const blue = '#1890ff'
/**
 * Returns `title` and `lines` only, so spreading it into a card leaves the card's own `head` field
 * alone. All material fields go into a single title entry, not one entry each.
 */
const head = (partner: string, date: string, ...materials: string[]): Pick<Card, 'title' | 'lines'> => ({
  title: [{ field: materials }],
  lines: [[{ icon: 'calendar-o', field: date, day: true, ifFilled: true }, partner]],
})
const material = ['Material_Name', 'Material_Nick', 'Material_Specifications']

/**
 * Ordered and announced quantities carry the first unit, those of stock bills the second. The two
 * come from separate fields and may differ, so don't mix figures of both groups in one
 * calculation.
 */
const mainUnit = 'SalesOrderEntry_MUnitNick'
const stockUnit = 'AssignEntryMaterialUnitNick'
/**
 * The type in `notices` is the same code that `kinds.salesOutstore` has as its `type`; for
 * `receive` it is that of `kinds.purchaseInstore`.
 */
const issue: Plan = {
  pageKey: 'sales/issuePlan/list',
  partner: 'Customer_Nick',
  orders: {
    title: '待通知发货',
    path: 'api/PSISales/SalesOrder/QryDetail',
    opens: kinds.salesOrder,
    ticks: ofOne('客户的订单', 'SalesOrder_Customer', 'Customer_Nick'),
    card: {
      head: 'SalesOrder_Name',
      ...head('Customer_Nick', 'Create_Time', ...material),
      cells: [
        { caption: '未通知', field: 'StockNoticeEntry_MQuantityDemand', unit: mainUnit, color: blue },
        { caption: '订单数量', field: 'SalesOrderEntry_MQuantity', unit: mainUnit },
        { caption: '已通知', field: 'StockNoticeEntry_MQuantity', unit: mainUnit, empty: '0' },
        { caption: '待出库', field: 'StockBillEntry_MQuantityDemand', unit: stockUnit, empty: '0' },
        { caption: '已出库', field: 'StockBillEntry_MQuantity', unit: stockUnit, empty: '0' },
        { caption: '款到发货', field: 'Customer_Prepay', yesNo: true },
        { caption: '交货日期', field: 'SalesOrderEntry_Deadline', day: true },
        { caption: '客户订单号', field: 'SalesOrder_CustomerOrder' },
        { caption: '制单人', field: 'SalesOrder_BillerNick' },
      ],
    },
  },
  makes: kinds.issueNotice,
  makeText: '新增出库通知',
  notices: ['已通知发货', '100100'],
  source: 'SaleOut',
}

const orderUnit = 'PurchaseOrderEntry_UnitNick'
/**
 * Unlike `issue`, this plan narrows its orders with `fixed`: one order status, and both closed
 * flags false.
 */
const receive: Plan = {
  pageKey: 'purchase/receivePlan/list',
  partner: 'Supplier_Nick',
  orders: {
    title: '待通知收料',
    path: 'api/PSIPurchase/PurchaseOrder/QryDetail',
    id: 'PurchaseOrderEntry_Id',
    fixed: { PurchaseOrderEntry_IsClosed: false, PurchaseOrder_Status: '11500', IsClosed: false },
    opens: purchaseKind,
    ticks: ofOne('供应商的订单', 'PurchaseOrder_Supplier', 'Supplier_Nick'),
    card: {
      head: ['PurchaseOrder_Name', { field: 'PurchaseOrder_TypeNick', tag: true, color: blue }],
      ...head('Supplier_Nick', 'PurchaseOrder_DateTime', ...material),
      cells: [
        { caption: '未通知', field: 'StockNoticeEntry_QuantityDemand', unit: orderUnit, color: blue },
        { caption: '订单数量', field: 'PurchaseOrderEntry_Quantity', unit: orderUnit },
        { caption: '已通知', field: 'StockNoticeEntry_Quantity', unit: orderUnit, empty: '0' },
        { caption: '交货日期', field: 'PurchaseOrderEntry_Deadline', day: true },
        { caption: '客户订单号', field: 'PurchaseOrderEntry_SalesOrderName' },
        { caption: '制单人', field: 'PurchaseOrder_BillerNick' },
      ],
    },
  },
  makes: kinds.receiveNotice,
  makeText: '新增入库通知',
  notices: ['已通知收料', '200200'],
  source: 'StockNotice',
}

/**
 * The keys are the names that `noticePlan` accepts, so a plan added here can be asked for at once.
 */
const plans = { issue, receive }

/**
 * Rows of notices name their fields without the underscore that rows of orders have, so `material`
 * can't be reused here.
 */
const noticed = (partner: string) =>
  head(
    partner,
    'StockNoticeDateTime',
    'StockNoticeEntryMaterialName',
    'StockNoticeEntryMaterialNick',
    'StockNoticeEntryMaterialSpecifications',
  )
/**
 * `more` is spread last and can therefore replace the unit or the '0' for empty values as well as
 * add to them.
 */
const counted = (caption: string, field: string, more?: Partial<Cell>): Cell => ({
  caption,
  field,
  unit: 'StockNoticeEntryMaterialUnitNick',
  empty: '0',
  ...more,
})
const announced = counted('通知数量', 'StockNoticeEntryQuantity', { color: blue })
const batch = { caption: '批号', field: 'StockNoticeEntryMaterialBatchNo' }
/**
 * `nameIn` is the key of the list that `noticePlan` requests; change both together.
 */
const biller: Cell = { caption: '制单人', field: 'StockNoticeBiller', nameIn: 'userListToSelectList' }

const announcedCard = (partner: string): Card => ({
  head: ['StockNoticeName', statusTag('StockNoticeStatus')],
  ...noticed(partner),
  cells: [
    announced,
    { caption: '通知发货日期', field: 'StockNoticeEntryPlanIn', day: true },
    counted('已发货', 'StockBillEntryQuantity'),
    counted('待出库', 'StockNoticeEntryWaitQuantity'),
    { caption: '发货仓库', field: 'Stock_Nick' },
    batch,
    biller,
  ],
})
/**
 * Takes no partner, unlike `announcedCard`: the inspection tab reads notices of the receiving type
 * in both plans, so its partner is always the supplier.
 */
const inspectionCard: Card = {
  head: 'StockNoticeName',
  ...noticed('Supplier_Nick'),
  cells: [
    announced,
    counted('待检验', 'StockNoticeEntryQuantity', { minus: 'StockNoticeEntryInspectionQuantity' }),
    counted('已检验', 'StockNoticeEntryInspectionQuantity'),
    counted('已入库', 'StockBillEntryQuantity'),
    counted('待入库', 'StockNoticeEntryWaitQuantity'),
    { caption: '收货仓库', field: 'Stock_Nick' },
    batch,
    biller,
    { caption: '备注', field: 'StockNoticeEntryRemark' },
  ],
}

/** Goods that were taken back aren't announced or inspected. */
const ticked = (rules: TickRules<Row>): TickRules<Row> => ({
  ...rules,
  // Stands after the spread so that it wins over a `refuse` in the given rules. A quantity of -2
  // is refused, 0 is not.
  refuse: ({ StockBillEntryQuantity }) => readNumber(StockBillEntryQuantity) < 0,
  all: 'untick all',
})

/**
 * For setup(): the list of ordered lines that are still to be announced to the warehouse, and of those that are; it
 * makes their notices. On the page of a notice it is the picker of further lines.
 */
export function noticePlan(name: keyof typeof plans): HubOptions {
  const { pageKey, partner, orders, makes, makeText, notices, source } = plans[name]
  const { query } = usePage()
  // Either true or undefined, never false, so `only` and `preset` below vanish when the page isn't
  // a picker. The test is for the key: `Customer_Nick` with an empty value still makes the `issue`
  // plan a picker, while `Supplier_Nick` alone doesn't.
  const isPicker = partner in query || undefined
  // for the names of those who made the notices
  void baseList('userListToSelectList')

  return {
    pageKey,
    isPicker,
    only: isPicker && { tabs: [0] },
    // that of the notices
    path: 'api/PSIInventory/StockNotice/GetList',
    drop: [null, []],
    overlay: 'always',
    reload: 'page 1',
    linked: true,
    tellsEmpty: true,
    messageTime: 1000,
    tabs: [
      {
        ...orders,
        preset: isPicker && (() => ({ [partner]: query[partner] })),
        tap: 'ticks',
        ticks: ticked(orders.ticks),
        actions: [
          {
            text: isPicker ? '确定' : makeText,
            always: true,
            makes,
            // The parameter's name is also the key of the hand-off and has to match `madeFrom` of
            // the notice kinds; renaming it breaks the transfer.
            gives: (noticeData) => ({ noticeData }),
          },
        ],
      },
      {
        title: notices[0],
        fixed: { StockNotice_Type: notices[1] },
        opens: makes,
        tap: 'ticks',
        card: announcedCard(partner),
      },
      {
        title: '待检验品质',
        fixed: { StockNotice_Inspection: false, StockNotice_Type: receive.notices[1] },
        opens: kinds.receiveNotice,
        tap: 'ticks',
        ticks: ticked(ofOne('供应商的入库单', 'Supplier_Nick')),
        card: inspectionCard,
        actions: [
          {
            text: '检验',
            makes: kinds.inspection,
            // The key matches `madeFrom` of `kinds.inspection`. A line with 10 announced and 4
            // inspected goes over with 6 left, unless the row already has its own
            // `StockNoticeEntry_InspectionLeft`; a 0 there is kept, since only null and undefined
            // fall through. Just the first row carries the source.
            gives: (rows) => ({ InspectionList: toInspect(rows, source) }),
          },
        ],
      },
    ],
  }
}

/** Lines of notices as a new inspection takes them, with what is left to inspect of each. */
const toInspect = (rows: readonly Row[], source: string): Row[] =>
  rows.map((row, i) => ({
    ...row,
    StockNoticeEntry_InspectionLeft:
      row.StockNoticeEntry_InspectionLeft ??
      floatSub(row.StockNoticeEntryQuantity, row.StockNoticeEntryInspectionQuantity),
    ...(!i && { StockNotice_Source: source }),
  }))
