/*
 * Works out what is still open on statements, other expenses, sales orders and purchase orders,
 * afresh from the stored rows at each request. Statements and expenses are brought to one shape
 * with `Order…` fields, so that they can be merged, sorted by date and searched as one list. Sales
 * and purchase orders keep shapes of their own. All four take the remainder from `leftOf` and skip
 * documents that aren't approved.
 */
import { find, listed, page, rows, textIn, type Ask, type Functions, type Row } from '../engine'
import { nickOf, partnerNick, rounded } from '../logic/lines'
import { isApproved } from '../logic/links'
import { digitsOf, dueOf, leftOf, paidOf, rateFor, totalOf } from '../logic/settlement'
import { ordinary } from './purchaseOrders'

// What is still to be paid of statements and orders, by customers and to suppliers.

/** Approved statements that aren't wholly paid, with the order and the stock bill of their first line. */
function openStatements(book: string, isSale: boolean): Row[] {
  // The document name is also the prefix of its fields: `of('Name')` reads SalesInvoice_Name on
  // the sales side and PurchaseInvoice_Name on the other.
  const name = isSale ? 'SalesInvoice' : 'PurchaseInvoice'
  const partner = isSale ? 'Customer' : 'Supplier'
  return rows(book, name).flatMap((row) => {
    const of = (field: string) => row[`${name}_${field}`]
    const total = totalOf(row, name)
    const paid = paidOf(book, isSale ? 'Receipt' : 'Payment', row.F_Id)
    const open = leftOf(book, row, name, paid)
    // Only a remainder of exactly 0 drops out. A negative one stays in the list, whereas the order
    // lists further down leave it out with `open <= 0`.
    if (!isApproved(row, name) || !open) return []
    const owner = find(book, partner, of(partner))
    // The default keeps a statement without lines from throwing when the fields of its first line
    // are read.
    const [first = {}]: Row[] = row.Details
    const order = isSale ? find(book, 'SalesOrder', first.SalesInvoiceEntry_Order) : undefined
    const bill = find(book, 'StockBill', first[`${name}Entry_StockBill`])
    // The paid sum goes under a different field on each side, and purchase statements leave the
    // sales order fields undefined. `flatMap` takes this object as one row and the empty arrays
    // above as none.
    return {
      rowId: row.F_Id,
      OrderId: row.F_Id,
      OrderName: of('Name'),
      OrderType: isSale ? '销售对账单' : '采购对账单',
      OrderPartnerId: of(partner),
      OrderPartnerName: owner?.[`${partner}_Name`],
      OrderPartnerNick: owner?.[`${partner}_Nick`],
      OrderPartnerNature: isSale ? '客户' : '供应商',
      OrderTotal: total,
      [isSale ? 'OrderReceiptTotal' : 'OrderPaymentTotal']: paid,
      OrderUnpayTotal: open,
      OrderDecimalDigits: digitsOf(book, row, name),
      OrderCurrency: of('Currency'),
      OrderExRate: of('ExRate'),
      OrderDate: of('DateTime'),
      OrderDeadline: of('Deadline'),
      OrderStatus: of('Status'),
      OrderRemark: row.Remark ?? '',
      InvoiceActAmount: Number(of('ActAmount')) || 0,
      ExpenseDepartment: of('Department'),
      CorrelationSalesOrderId: order?.F_Id,
      CorrelationSalesOrderName: order?.SalesOrder_Name,
      CorrelationStockBillId: bill?.F_Id,
      CorrelationStockBillName: bill?.StockBill_Name,
    }
  })
}

/** The same for what is owed outside of sales and purchases. */
const openExpenses = (book: string, isSale: boolean): Row[] =>
  rows(book, 'Expense').flatMap((row) => {
    const total = totalOf(row, 'Expense')
    const paid = paidOf(book, isSale ? 'Receipt' : 'Payment', row.F_Id)
    const open = leftOf(book, row, 'Expense', paid)
    // Type 0 is owed to us and 1 is owed by us. The comparison is numeric, so '1' and 1 are the
    // same; a blank text turns into 0 and lands among the receivables.
    if (!isApproved(row, 'Expense') || Number(row.Expense_Type) !== (isSale ? 0 : 1) || !open) return []
    // The partner's id alone doesn't tell which table it is from, so customers are tried first and
    // then suppliers.
    return {
      rowId: row.F_Id,
      OrderId: row.F_Id,
      OrderName: row.Expense_Name,
      OrderType: isSale ? '其他应收单' : '其他应付单',
      OrderPartnerId: row.Expense_Partner,
      OrderPartnerName:
        find(book, 'Customer', row.Expense_Partner)?.Customer_Name ??
        find(book, 'Supplier', row.Expense_Partner)?.Supplier_Name,
      OrderPartnerNick: partnerNick(book, row.Expense_Partner),
      OrderPartnerNature: row.Expense_PartnerNature,
      OrderTotal: total,
      [isSale ? 'OrderReceiptTotal' : 'OrderPaymentTotal']: paid,
      OrderUnpayTotal: open,
      OrderDecimalDigits: digitsOf(book, row, 'Expense'),
      OrderCurrency: row.Expense_Currency,
      OrderExRate: row.Expense_ExRate,
      OrderDate: row.Expense_Date,
      OrderDeadline: row.Expense_ArrivalDate,
      OrderStatus: row.Expense_Status,
      OrderRemark: row.Remark ?? '',
      ExpenseDepartment: row.Expense_Department,
    }
  })

/** All that waits for money on one side, newest first. */
const owed = (isSale: boolean) => (book: string) =>
  [...openStatements(book, isSale), ...openExpenses(book, isSale)].sort((a, b) =>
    b.OrderDate.localeCompare(a.OrderDate),
  )
/**
 * Dates are compared as text, which gives the order of time only while they all share one format
 * with the year first. A row without an OrderDate would make the sort throw, so both sources must
 * fill it.
 */
const receivables = owed(true)
const payables = owed(false)

/** What the lines of these documents say for each sales order, in its currency. */
function byOrder(book: string, name: string, order: string, isCounted: (row: Row) => boolean) {
  // `order` is the line field that holds the sales order's id. The documents are walked once and
  // the sums kept by that id, so each later question is a mere lookup.
  const sums = new Map<string, number>()
  for (const row of rows(book, name).filter(isCounted))
    for (const { [order]: id, [`${name}Entry_Total`]: total } of row.Details as Row[]) {
      // each line to the cent, as it is billed
      const own = rounded(total || 0) * rateFor(book, 'SalesOrder', id, row, name)
      // Rounding comes before adding: two lines of 10.004 at rate 1 give 10 + 10 = 20, where
      // rounding their sum would give 20.01. The rate then brings the line into the order's
      // currency.
      sums.set(id, (sums.get(id) ?? 0) + own)
    }
  // An order that no line names gives 0, not undefined. Here `order` is an order's id and hides
  // the field name of the outer function.
  return (order: string) => rounded(sums.get(order) ?? 0)
}

/** Approved, open sales orders that aren't wholly paid, with what has been delivered and reconciled of them. */
function openSalesOrders(book: string): Row[] {
  // Both sums are prepared before the loop; inside it, all documents would be walked again for
  // every order.
  const delivered = byOrder(book, 'StockBill', 'StockBillEntry_TrackSalesOrder', (row) =>
    isApproved(row, 'StockBill'),
  )
  // Statements count in whatever state they are, while deliveries count only once approved.
  const charged = byOrder(book, 'SalesInvoice', 'SalesInvoiceEntry_Order', () => true)
  return listed(book, 'SalesOrder').flatMap((row) => {
    // The paid sum comes with the listed row here; the purchase side below gets its own from
    // `paidOf`.
    const open = leftOf(book, row, 'SalesOrder', row.SalesOrder_Receipt)
    if (!isApproved(row, 'SalesOrder') || row.IsClosed || open <= 0) return []
    // The stored and listed fields come first so that those below win. Customer_Nick, which the
    // search uses, isn't set here and has to come with the row.
    return {
      ...row,
      SalesOrder_TypeNick: '销售订单',
      // like everything that is paid, in the order's currency
      SalesOrder_OriTotalAmount: dueOf(book, row, 'SalesOrder'),
      Currency_ExRate: row.SalesOrder_ExRate,
      SalesOrderReceiptDemand: open,
      SalesOrderStockBillTotal: delivered(row.F_Id),
      SalesOrderInvoiceTotal: charged(row.F_Id),
      SalesOrderReceiptAmount: row.ReceiveAmount,
      StockBillStatus: row.SalesOrder_Status,
    }
  })
}

/** The same on the other side: one row for each purchase order. */
export const openPurchaseOrders = (book: string): Row[] =>
  rows(book, 'PurchaseOrder').flatMap((row) => {
    const paid = paidOf(book, 'Payment', row.F_Id)
    const open = leftOf(book, row, 'PurchaseOrder', paid)
    if (!isApproved(row, 'PurchaseOrder') || row.IsClosed || open <= 0) return []
    // The materials of all lines end up in one text, so an order is found by any of its lines and
    // still appears once.
    const materials = (row.Details as Row[]).map((line) =>
      find(book, 'Material', line.PurchaseOrderEntry_Material),
    )
    return {
      rowId: row.F_Id,
      PurchaseOrderId: row.F_Id,
      PurchaseOrderName: row.PurchaseOrder_Name,
      PurchaseOrderType: row.PurchaseOrder_Type,
      PurchaseOrderTypeNick: row.PurchaseOrder_Type === ordinary ? '采购订单' : '委外订单',
      PurchaseOrderSupplier: row.PurchaseOrder_Supplier,
      PurchaseOrderSupplierNick: nickOf(book, 'Supplier', row.PurchaseOrder_Supplier),
      PurchaseOrderEmployee: row.PurchaseOrder_Employee,
      PurchaseOrderEmployeeNick: nickOf(book, 'User', row.PurchaseOrder_Employee),
      PurchaseOrderTotalAmount: dueOf(book, row, 'PurchaseOrder'),
      PurchaseOrderAlreadyPaymentTotalAmount: rounded(paid, digitsOf(book, row, 'PurchaseOrder')),
      PurchaseOrderWaitPaymentTotalAmount: open,
      PurchaseOrderDecimalDigits: row.PurchaseOrder_DecimalDigits,
      PurchaseOrderCurrency: row.PurchaseOrder_Currency,
      PurchaseOrderExRate: row.PurchaseOrder_ExRate,
      PurchaseOrderDateTime: row.PurchaseOrder_DateTime,
      PurchaseOrderStatus: row.PurchaseOrder_Status,
      PurchaseOrderRemark: row.Remark ?? '',
      ExpenseDepartment: row.PurchaseOrder_Department,
      // what they are looked for by
      PurchaseOrderEntryMaterialNick: materials
        .map((one) => `${one?.Material_Name} ${one?.Material_Nick}`)
        .join(' '),
    }
  })

const search = (...fields: string[]) => ({ search: fields })
/**
 * Makes a handler that builds the rows anew for each request and then has them paged. Pages filter
 * by PartnerNick, which the rows hold as OrderPartnerNick.
 */
const list = (of: (book: string) => Row[], omits?: string[]) => (ask: Ask) =>
  page(ask, of(ask.book), {
    omits,
    ...search('OrderName', 'OrderPartnerNick'),
    filters: { PartnerNick: textIn('OrderPartnerNick') },
  })

export const functions: Functions = {
  'api/PSIFinance/Receipt/GetReceivableVouchersList': list(receivables, ['rowId']),
  'api/PSISales/Receipt/GetReceivableVouchersList': list(receivables, ['rowId']),
  'api/PSIPurchase/Payment/GetVouchersPayableList': list(payables),
  'api/PSISales/SalesOrder/QryReceipt': (ask) =>
    page(ask, openSalesOrders(ask.book), search('SalesOrder_Name', 'Customer_Nick')),
}
