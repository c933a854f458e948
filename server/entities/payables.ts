/*
 * Computes a list of supplier statements from stock bills on each request and stores nothing.
 * Bills of two types that aren't returns are taken, the last twelve in stored order, and turned
 * into statements whose paid state and status follow from their position. Paging, search and
 * filters then work on the computed rows.
 */
import dayjs from 'dayjs'
import { id, page, rows, textIn, type Functions, type Row } from '../engine'
import { nickOf, rounded } from '../logic/lines'

/** What has been reconciled with suppliers: a statement for each of the oldest receipts. */
const statements = (book: string): Row[] =>
  rows(book, 'StockBill')
    .filter((bill) => /^(200200|500200)$/.test(bill.StockBill_Type) && !bill.StockBill_Returns)
    .slice(-12)
    .map((bill, i) => {
      // Received on 1 March means a statement of 6 March, due on 5 April; add returns a new date,
      // so this one stays unchanged.
      const date = dayjs(bill.StockBill_DateTime).add(5, 'day')
      const total = rounded(
        bill.Details.reduce((sum: number, line: Row) => sum + line.StockBillEntry_Total, 0),
      )
      // Positions 0, 3, 6 and 9 are wholly unpaid, the others settled in full.
      const paid = i % 3 ? total : 0
      return {
        rowId: id('PurchaseInvoice', bill.F_Id),
        InvoiceId: id('PurchaseInvoice', bill.F_Id),
        InvoiceName: `CD${date.format('YYMMDD')}0001`,
        InvoiceSupplier: nickOf(book, 'Supplier', bill.StockBill_Sender),
        InvoiceDate: date.format('YYYY-MM-DD 00:00:00'),
        InvoiceDeadline: date.add(30, 'day').format('YYYY-MM-DD 00:00:00'),
        InvoiceStatus: i % 5 ? '11500' : '10000',
        InvoiceTotal: total,
        InvoicePaymentAmount: paid,
        InvoiceWaitPaymentAmount: rounded(total - paid),
        InvoiceBillerNick: '林海燕',
        InvoiceHasVoucher: i % 2 === 0,
        InvoiceRemark: '',
        InvoiceActAmount: 0,
        InvoiceActDate: null,
        InvoiceActNumber: '',
      }
    })

export const functions: Functions = {
  'api/PSIPurchase/PurchaseInvoice/GetInvoiceList': (ask) =>
    page(ask, statements(ask.book), {
      search: ['InvoiceName', 'InvoiceSupplier'],
      filters: {
        // Without the flag every row passes; with it, those with something still to pay.
        hideSettledRows: (row, only) => !only || row.InvoiceWaitPaymentAmount > 0,
        HasVoucher: (row, wanted) => row.InvoiceHasVoucher === wanted,
        InvoiceSupplier: textIn('InvoiceSupplier'),
      },
    }),
}
