import dayjs from 'dayjs'
import { find, id, keptPerBook, listed, page, rows, textIn, type Functions, type Row } from '../engine'
import { nickOf as nick, rounded } from '../logic/lines'
import { staff } from './staff'

// The money side of sales: what has been reconciled with customers, and what they have paid.

const sum = (lines: Row[], field: string) =>
  rounded(lines.reduce((total, line) => total + (line[field] ?? 0), 0))
const after = (date: string, days: number) => dayjs(date).add(days, 'day').format('YYYY-MM-DD 00:00:00')
const number = (prefix: string, date: string, i: number) =>
  `${prefix}${dayjs(date).format('YYMMDD')}${String(i + 1).padStart(4, '0')}`

/** A statement for each delivery that has been reconciled, with its order. */
const statements = keptPerBook((book) =>
  rows(book, 'StockBill')
    .filter(
      (bill) =>
        bill.StockBill_Type === '100100' &&
        !bill.StockBill_Returns &&
        bill.Details.every(
          (line: Row) => line.StockBillEntry_InvoiceQuantity === line.StockBillEntry_Quantity,
        ),
    )
    .map((bill, i) => {
      const order = find(book, 'SalesOrder', bill.Details[0].StockBillEntry_Order)!
      const total = sum(bill.Details, 'StockBillEntry_Total')
      const date = after(bill.StockBill_DateTime, 3)
      const paid = Math.min(total, order.SalesOrder_Receipt)
      const department = order.SalesOrder_Department
      const row: Row = {
        rowId: id('SalesInvoice', bill.F_Id),
        InvoiceId: id('SalesInvoice', bill.F_Id),
        InvoiceName: number('DZ', date, i),
        InvoiceCustomerNick: nick(book, 'Customer', order.SalesOrder_Customer),
        InvoiceDate: date,
        InvoiceDeadline: after(date, 30),
        InvoiceDepartment: department,
        InvoiceDepartmentNick: nick(book, 'Department', department),
        InvoiceEmployee: order.SalesOrder_Employee,
        InvoiceBiller: staff('林海燕'),
        InvoiceTotalAmount: total,
        InvoiceActAmount: i % 3 ? total : 0,
        ReceiptTotalAmount: paid,
        InvoiceSumAmount: i % 4 ? 0 : sum(bill.Details, 'StockBillEntry_Amount'),
        InvoiceSumTax: i % 4 ? 0 : sum(bill.Details, 'StockBillEntry_Tax'),
        InvoiceStatus: i === 1 ? '11100' : i === 4 ? '10000' : '11500',
        HasVoucher: i % 2 === 0,
        HasReceipt: i % 3 > 0,
      }
      return { row, bill, order, total, paid, date }
    }),
)

/** What is still to be paid of approved statements. */
const vouchers = (book: string): Row[] =>
  statements(book)
    .filter(({ row, total, paid }) => row.InvoiceStatus === '11500' && paid < total)
    .map(({ row, bill, order, total, paid, date }) => ({
      rowId: row.InvoiceId,
      OrderId: row.InvoiceId,
      OrderName: row.InvoiceName,
      OrderType: '销售对账单',
      OrderPartnerId: order.SalesOrder_Customer,
      OrderPartnerName: find(book, 'Customer', order.SalesOrder_Customer)?.Customer_Name,
      OrderPartnerNick: row.InvoiceCustomerNick,
      OrderPartnerNature: '客户',
      OrderTotal: total,
      OrderReceiptTotal: paid,
      OrderDecimalDigits: order.SalesOrder_DecimalDigits,
      OrderCurrency: order.SalesOrder_Currency,
      OrderExRate: order.SalesOrder_ExRate,
      OrderDate: date,
      OrderDeadline: row.InvoiceDeadline,
      OrderStatus: row.InvoiceStatus,
      OrderRemark: order.Remark,
      InvoiceActAmount: row.InvoiceActAmount,
      ExpenseDepartment: row.InvoiceDepartment,
      CorrelationSalesOrderId: order.F_Id,
      CorrelationSalesOrderName: order.SalesOrder_Name,
      CorrelationStockBillId: bill.F_Id,
      CorrelationStockBillName: bill.StockBill_Name,
    }))

/** A line of a receipt for each statement that was paid, if only in part. */
const receipts = (book: string): Row[] =>
  statements(book)
    .filter(({ paid }) => paid)
    .map(({ row, order, paid, date }, i) => {
      const account = rows(book, 'PayType')[i % 3]!
      return {
        rowId: id('ReceiptEntry', row.InvoiceId),
        ReceiptId: id('Receipt', row.InvoiceId),
        ReceiptName: number('SK', after(date, 12), i),
        ReceiptDate: after(date, 12),
        ReceiptCustomer: row.InvoiceCustomerNick,
        ReceiptEmployee: order.SalesOrder_Employee,
        ReceiptBiller: staff('林海燕'),
        ReceiptEntryOrderName: row.InvoiceName,
        ReceiptEntryOrderDate: date,
        ReceiptEntryAmount: paid,
        ReceiptEntryReceiveAmount: paid,
        ReceiptEntryVerifyAmount: paid,
        ReceiptEntryDctAmount: 0,
        ReceiptEntryExRate: order.SalesOrder_ExRate,
        ReceiptEntryCurrency: nick(book, 'Currency', order.SalesOrder_Currency),
        ReceiptPayTypeNick: account.PayType_Nick,
        ReceiptAccount: nick(book, 'InoutType', account.PayType_Account),
        ReceiptInoutName: i % 2 ? '' : `记-${120 + i}`,
        ReceiptStatus: i === 1 ? '11100' : '11500',
        ReceiptType: i % 5 === 3 ? -1 : 1,
        HasVoucher: i % 2 === 0,
        SalesOrderCustomerOrder: order.SalesOrder_CustomerOrder,
      }
    })

/** Approved orders that aren't wholly paid, with what has been delivered and reconciled of them. */
function unpaidOrders(book: string): Row[] {
  const bills = rows(book, 'StockBill').filter(({ StockBill_Type }) => StockBill_Type === '100100')
  return listed(book, 'SalesOrder')
    .filter((row) => String(row.SalesOrder_Status) === '11500' && row.SalesOrder_SumTotal > row.ReceiveAmount)
    .map((row) => {
      const lines = bills.flatMap(({ Details }) =>
        Details.filter((line: Row) => line.StockBillEntry_Order === row.F_Id),
      )
      const reconciled = lines.filter((line) => line.StockBillEntry_InvoiceQuantity)
      return {
        ...row,
        SalesOrder_TypeNick: '销售订单',
        Currency_ExRate: row.SalesOrder_ExRate,
        SalesOrderReceiptDemand: rounded(row.SalesOrder_SumTotal - row.ReceiveAmount),
        SalesOrderStockBillTotal: sum(lines, 'StockBillEntry_Total'),
        SalesOrderInvoiceTotal: sum(reconciled, 'StockBillEntry_Total'),
        SalesOrderReceiptAmount: row.ReceiveAmount,
        StockBillStatus: row.SalesOrder_Status,
      }
    })
}

const search = (...fields: string[]) => ({ search: fields })

export const functions: Functions = {
  'api/PSISales/SalesInvoice/GetInvoiceList': (ask) =>
    page(
      ask,
      statements(ask.book).map(({ row }) => row),
      {
        ...search('InvoiceName', 'InvoiceCustomerNick'),
        filters: { InvoiceCustomer: textIn('InvoiceCustomerNick') },
      },
    ),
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
