/*
 * Describes, as plain data, the tabs of the sales list: each joins a query (path, first filter,
 * view) to the kind of document that it makes and, for some, the kind that a card opens. Where
 * rows can be ticked, `ofOneCustomer` holds the selection to a single customer, and `next.gives`
 * then wraps the ticked rows under the key by which the new document finds them. A tab with
 * `modes` holds several lists, and a mode can bring its own ticks, button and kind to open.
 */
import { kinds, type DocumentKind } from '@/document/kinds'
import type { Found } from '@/document/openDocument'
import type { ListOptions, TickRules } from '@/list'
import { lastDays } from '@/utils/dates'
import type { Row } from '@/utils/records'

/** What a tab adds to its list. */
export interface HubTab {
  /** 新增 makes one of these. */
  makes: DocumentKind
  /** What the icon for more opens. */
  opens?: DocumentKind
  /** A tap anywhere on the card does, too. */
  opensByTap?: true
  /** Rows can be ticked. */
  ticks?: TickRules<Row>
  /** The button for ticked rows, and what the document made from them finds; without that it opens none. */
  next?: { text: string; gives?: (rows: Row[]) => Found }
}

/** All ticked rows are of one customer: told by his id, or by his name where rows have no id. */
const ofOneCustomer = (...fields: string[]): TickRules<Row> => ({
  // The first field with a value decides, so the id has to be named before the name. A row with
  // the id c1 shares c1 whatever its name is; one with an empty id shares its name. A row with an
  // id and one without therefore count as different customers, even under the same name.
  share: (row) => fields.map((field) => row[field]).find(Boolean),
  message: '不能同时选择不同客户的订单',
})

/** The way of an order, from the first draft to the money. */
export const hubTabs: ListOptions<Row, HubTab>['tabs'] = [
  {
    title: '全部订单',
    makes: kinds.salesOrder,
    opens: kinds.salesOrder,
    opensByTap: true,
    modes: [
      {
        text: '订单',
        path: 'api/PSISales/SalesOrder/QryList',
        // A function, so that the 30 days are worked out when the filter is asked for and not once
        // when the module loads.
        preset: () => ({ SalesOrder_DateTime: lastDays(30) }),
        drop: [[]],
        view: 'AllSalesOrders_notDetail',
        id: 'SalesOrder_Id',
      },
      {
        text: '产品',
        path: 'api/PSISales/SalesOrder/GetListContainsMaterial',
        // The filter for the date is spelled without an underscore here, unlike in the mode above,
        // so the two presets can't be shared.
        preset: () => ({ SalesOrderDateTime: lastDays(30), CurrentTab: 'All' }),
        view: 'AllSalesOrders',
      },
    ],
  },
  {
    title: '待出库',
    path: 'api/PSISales/SalesOrder/GetWaitOutPut',
    // The rows are lines of orders, so a card opens the order, while the button makes an outstore
    // document from the ticked ones, handed over as `dingdan.arr`.
    preset: () => ({ HasInventory: false, CurrentTab: 'WaitOutPut' }),
    view: 'WaitOutPut',
    sort: { identity: 'SalesManage,salesOrder,salesOrderList,WaitOutPut' },
    makes: kinds.salesOutstore,
    opens: kinds.salesOrder,
    ticks: ofOneCustomer('SalesOrderCustomer', 'SalesOrderCustomerNick'),
    next: { text: '出库', gives: (arr) => ({ dingdan: { arr } }) },
  },
  {
    title: '已出库',
    path: 'api/PSIInventory/StockBill/GetListContainsMaterial',
    // Narrowed by date, where 未对账 below narrows the same bill type by status. Its button hands the
    // rows over under `dingdan.arr`, as 待出库 does; `current: 2` is what sets a return apart.
    preset: () => ({ StockBill_Type: '100100', StockBill_DateTime: lastDays(30), hideServiceOriented: true }),
    view: 'InventorySalesOutAlreadyOutPut',
    makes: kinds.salesOutstore,
    opens: kinds.salesOutstore,
    ticks: ofOneCustomer('StockBillReceiver', 'StockBill_ReceiverNick'),
    next: { text: '退货', gives: (arr) => ({ current: 2, dingdan: { arr } }) },
  },
  {
    title: '未对账',
    path: 'api/PSIInventory/StockBill/GetUnInvoiceListContainsMaterial',
    post: true,
    // No range of dates is preset, so bills older than 30 days that still wait to be reconciled
    // are not cut off.
    preset: () => ({ StockBill_Type: '100100', StockBill_Status: 11500 }),
    view: 'SaleUnInvoiced',
    sort: { identity: 'SalesManage,salesInvoice,salesInvoiceDetail,salesInvoiceDetailChooseOrderList' },
    makes: kinds.salesInvoice,
    opens: kinds.salesOutstore,
    ticks: ofOneCustomer('StockBillReceiver', 'StockBillReceiverNick'),
    next: { text: '对账', gives: (unInvoiceList) => ({ unInvoiceList }) },
  },
  {
    title: '已对账',
    path: 'api/PSISales/SalesInvoice/GetInvoiceList',
    view: 'SalesInvoiceInvoiced_notDetail',
    id: 'InvoiceId',
    makes: kinds.salesInvoice,
    opens: kinds.salesInvoice,
    ticks: ofOneCustomer('InvoiceCustomerNick'),
    next: { text: '录入实际开票' },
  },
  {
    title: '待收款',
    makes: kinds.receipt,
    modes: [
      {
        text: '按对账',
        path: 'api/PSIfinance/receipt/GetReceivableVouchersList',
        parameter: 'keyWord',
        // Each mode of this tab has its own `next`, because the receipt finds vouchers under
        // `receiptDataList` but orders under `orderData`.
        preset: () => ({ OrderName: '', PartnerNick: '' }),
        view: 'SaleReceivableVouchers',
        sort: { identity: 'ArapManage,arapReceipt,arapReceiptDetail,ReceivableVouchersList', save: false },
        id: 'OrderId',
        ticks: ofOneCustomer('OrderPartnerId', 'OrderPartnerNick'),
        next: { text: '收款', gives: (receiptDataList) => ({ receiptDataList }) },
      },
      {
        text: '按订单',
        path: 'api/PSISales/SalesOrder/QryReceipt',
        drop: [[]],
        id: 'SalesOrder_Id',
        opens: kinds.salesOrder,
        ticks: ofOneCustomer('SalesOrder_Customer', 'Customer_Nick'),
        next: { text: '收款', gives: (orderData) => ({ orderData }) },
      },
    ],
  },
  {
    title: '已收款',
    path: 'api/PSISales/Receipt/GetReceiptListContainsDetails',
    // `opens` below is a copy of the receipt kind with another `handOff`; the shared kind stays as
    // it is, and `makes` goes on using it unchanged.
    preset: () => ({ ReceiptName: '', ReceiptEntryOrderName: '', ReceiptCustomer: '' }),
    makes: kinds.receipt,
    opens: { ...kinds.receipt, handOff: { key: 'receipt', list: true } },
  },
]
