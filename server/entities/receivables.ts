/*
 * Works out three lists from stored documents and keeps nothing of its own: open statements,
 * receipts and unpaid orders. The first two start from statements, which ties a sales statement to
 * its order, its delivery and the amount paid. Receipts are not stored documents here but are made
 * up from that paid amount. Unpaid orders start from the orders themselves and add up the lines of
 * deliveries and statements for each.
 */
import dayjs from 'dayjs'
import { find, id, listed, page, rows, textIn, type Functions, type Row } from '../engine'
import { nickOf, rounded } from '../logic/lines'
import { isApproved } from '../logic/links'
import { staff } from './staff'

// The money side of sales: what is still to be paid of statements and orders, and what was paid.

const after = (date: string, days: number) => dayjs(date).add(days, 'day').format('YYYY-MM-DD 00:00:00')

/** Statements with the order and the delivery of their first line. */
const statements = (book: string) =>
  rows(book, 'SalesInvoice').map((row) => {
    const [first = {}]: Row[] = row.Details
    const order = find(book, 'SalesOrder', first.SalesInvoiceEntry_Order)
    const bill = find(book, 'StockBill', first.SalesInvoiceEntry_StockBill)
    return { row, order, bill, paid: row.SalesInvoice_Paid || 0 }
  })

/** What is still to be paid of approved statements. */
const vouchers = (book: string): Row[] =>
  statements(book)
    .filter(({ row, paid }) => isApproved(row, 'SalesInvoice') && paid !== row.SalesInvoice_Total)
    .map(({ row, order, bill, paid }) => {
      // May be missing, in which case the partner's names stay undefined and the row is still
      // listed.
      const customer = find(book, 'Customer', row.SalesInvoice_Customer)
      return {
        rowId: row.F_Id,
        OrderId: row.F_Id,
        OrderName: row.SalesInvoice_Name,
        OrderType: '销售对账单',
        OrderPartnerId: row.SalesInvoice_Customer,
        OrderPartnerName: customer?.Customer_Name,
        OrderPartnerNick: customer?.Customer_Nick,
        OrderPartnerNature: '客户',
        OrderTotal: row.SalesInvoice_Total,
        OrderReceiptTotal: paid,
        OrderDecimalDigits: row.SalesInvoice_DecimalDigits,
        OrderCurrency: row.SalesInvoice_Currency,
        OrderExRate: row.SalesInvoice_ExRate,
        OrderDate: row.SalesInvoice_DateTime,
        OrderDeadline: row.SalesInvoice_Deadline,
        OrderStatus: row.SalesInvoice_Status,
        OrderRemark: row.Remark,
        InvoiceActAmount: Number(row.SalesInvoice_ActAmount) || 0,
        ExpenseDepartment: row.SalesInvoice_Department,
        CorrelationSalesOrderId: order?.F_Id,
        CorrelationSalesOrderName: order?.SalesOrder_Name,
        CorrelationStockBillId: bill?.F_Id,
        CorrelationStockBillName: bill?.StockBill_Name,
      }
    })

/** A line of a receipt for each statement that was paid, if only in part. */
const receipts = (book: string): Row[] =>
  statements(book)
    .filter(({ paid }) => paid)
    .map(({ row, order, paid }, i) => {
      // Takes turns among the first three payment types, so the book needs at least three of them.
      const account = rows(book, 'PayType')[i % 3]!
      const date = after(row.SalesInvoice_DateTime, 12)
      // Both ids derive from the statement's id and so stay the same from one request to the next.
      // If the third paid statement is dated 2024-03-01, its receipt is dated 2024-03-13 and named
      // SK2403130003. ReceiptInoutName and HasVoucher both go by whether i is even and have to
      // agree: i = 2 has 记-122 and true, i = 3 an empty text and false.
      return {
        rowId: id('ReceiptEntry', row.F_Id),
        ReceiptId: id('Receipt', row.F_Id),
        ReceiptName: `SK${date.slice(2, 10).replaceAll('-', '')}${String(i + 1).padStart(4, '0')}`,
        ReceiptDate: date,
        ReceiptCustomer: nickOf(book, 'Customer', row.SalesInvoice_Customer),
        ReceiptEmployee: order?.SalesOrder_Employee,
        ReceiptBiller: staff('林海燕'),
        ReceiptEntryOrderName: row.SalesInvoice_Name,
        ReceiptEntryOrderDate: row.SalesInvoice_DateTime,
        ReceiptEntryAmount: paid,
        ReceiptEntryReceiveAmount: paid,
        ReceiptEntryVerifyAmount: paid,
        ReceiptEntryDctAmount: 0,
        ReceiptEntryExRate: row.SalesInvoice_ExRate,
        ReceiptEntryCurrency: nickOf(book, 'Currency', row.SalesInvoice_Currency),
        ReceiptPayTypeNick: account.PayType_Nick,
        ReceiptAccount: nickOf(book, 'InoutType', account.PayType_Account),
        ReceiptInoutName: i % 2 ? '' : `记-${120 + i}`,
        ReceiptStatus: i === 1 ? '11100' : '11500',
        ReceiptType: i % 5 === 3 ? -1 : 1,
        HasVoucher: i % 2 === 0,
        SalesOrderCustomerOrder: order?.SalesOrder_CustomerOrder,
      }
    })

/** Approved orders that aren't wholly paid, with what has been delivered and reconciled of them. */
function unpaidOrders(book: string): Row[] {
  /** What lines of these documents say for each order. */
  const byOrder = (name: string, order: string, isCounted: (row: Row) => boolean) => {
    // Keyed by the order id that the line carries in the given field. Rounding after each addition
    // keeps small binary fractions from piling up, and a line without a total adds 0.
    const sums = new Map<string, number>()
    for (const line of rows(book, name)
      .filter(isCounted)
      .flatMap((row) => row.Details as Row[]))
      sums.set(line[order], rounded((sums.get(line[order]) ?? 0) + (line[`${name}Entry_Total`] || 0)))
    return sums
  }
  // Deliveries count once they are approved, whereas statements below count in any status.
  const delivered = byOrder('StockBill', 'StockBillEntry_TrackSalesOrder', (row) =>
    isApproved(row, 'StockBill'),
  )
  const charged = byOrder('SalesInvoice', 'SalesInvoiceEntry_Order', () => true)
  // An undefined ReceiveAmount would make the comparison false and drop the order. With 1000
  // ordered and 300 received, the demand is 700. An order without deliveries or statements shows 0
  // for them.
  return listed(book, 'SalesOrder')
    .filter((row) => isApproved(row, 'SalesOrder') && row.SalesOrder_SumTotal > row.ReceiveAmount)
    .map((row) => ({
      ...row,
      SalesOrder_TypeNick: '销售订单',
      Currency_ExRate: row.SalesOrder_ExRate,
      SalesOrderReceiptDemand: rounded(row.SalesOrder_SumTotal - row.ReceiveAmount),
      SalesOrderStockBillTotal: delivered.get(row.F_Id) ?? 0,
      SalesOrderInvoiceTotal: charged.get(row.F_Id) ?? 0,
      SalesOrderReceiptAmount: row.ReceiveAmount,
      StockBillStatus: row.SalesOrder_Status,
    }))
}

/**
 * Wraps the names as an option object, which can be passed alone or spread next to filters.
 */
const search = (...fields: string[]) => ({ search: fields })

/**
 * The filter is called PartnerNick in the request but looks at the column OrderPartnerNick, so the
 * two names are mapped here.
 */
export const functions: Functions = {
  'api/PSIFinance/Receipt/GetReceivableVouchersList': (ask) =>
    page(ask, vouchers(ask.book), {
      ...search('OrderName', 'OrderPartnerNick'),
      filters: { PartnerNick: textIn('OrderPartnerNick') },
    }),
  'api/PSISales/SalesOrder/QryReceipt': (ask) =>
    page(ask, unpaidOrders(ask.book), search('SalesOrder_Name', 'Customer_Nick')),
  'api/PSISales/Receipt/GetReceiptListContainsDetails': (ask) =>
    page(ask, receipts(ask.book), search('ReceiptName', 'ReceiptCustomer')),
}
