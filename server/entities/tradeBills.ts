/*
 * Derives seeded stock bills from the orders of a book, so that quantities, prices and partners
 * agree with them. Approved older orders are picked by position and each becomes a delivery or a
 * receipt, some with a second bill for goods that went back. Both kinds share the conversion of an
 * order line, which also scales amounts and assigns storage places. Ids are computed from the
 * order's id, which lets a return name its source bill without searching for it.
 */
import dayjs from 'dayjs'
import { find, id, rows, type Row } from '../engine'
import { priced, rounded } from '../logic/lines'
import { isApproved } from '../logic/links'
import { isOld } from './notices'
import { outsourcing } from './purchaseOrders'
import { staff } from './staff'

// The stock bills that follow from trade: what was delivered to customers, and what suppliers have sent.

/** Older approved orders have gone out, some of them in part; now and then something came back. */
export const salesOutBills = (book: string): Row[] =>
  rows(book, 'SalesOrder')
    .filter((order, i) => isApproved(order, 'SalesOrder') && isOld(order.SalesOrder_DateTime) && i % 5)
    .flatMap((order, i) =>
      i % 9 === 4 ? [delivery(book, order, i), delivery(book, order, i, true)] : delivery(book, order, i),
    )

/** Every other line says where its goods lie, if its warehouse has storage places. */
function placed(book: string, line: Row, k: number): Row {
  // A warehouse that isn't found gives no place, and neither does a position past the end of its
  // list. A warehouse that is found must have a PlaceList.
  const place = find(book, 'Stock', line.StockBillEntry_Stock)?.PlaceList[k % 6]
  if (k % 2 || !place) return line
  // The whole line lies in one place, so the place repeats both quantities of the line and their
  // sums agree.
  const detail = {
    F_Id: '',
    StockBillEntryPlaceDetail_PlaceId: place.value,
    StockBillEntryPlaceDetail_Quantity: line.StockBillEntry_Quantity,
    StockBillEntryPlaceDetail_MQuantity: line.StockBillEntry_MQuantity,
    Sort: 0,
  }
  return { ...line, PlaceDetails: [detail] }
}

/** So much of an order's line on a bill; what comes back is negative. */
function billLine(book: string, from: string, line: Row, share: number, k: number): Row {
  // Sales and purchase lines differ only in the prefix of these fields, so one reader serves both.
  const of = (name: string) => line[`${from}_${name}`]
  // Half of 5 pieces is 2.5 and becomes 3. A tenth of 3 sent back is -0.3, which rounds to zero,
  // so the sign is used instead and -1 piece comes back. A broken quantity such as 12.5 is merely
  // rounded as a number.
  const exact = of('Quantity') * share
  // whole pieces stay whole
  const quantity = Number.isInteger(of('Quantity')) ? Math.round(exact) || Math.sign(exact) : rounded(exact)
  // The main quantity follows from the rounded quantity, not from the share, which keeps the
  // order's ratio of units: 3 of 5 pieces that weigh 10 make 6. The order's quantity must not be
  // zero, as it is the divisor.
  const own = {
    StockBillEntry_Material: of('Material'),
    StockBillEntry_Specifications: of('Specifications'),
    StockBillEntry_Unit: of('Unit'),
    StockBillEntry_Quantity: quantity,
    StockBillEntry_MUnit: of('MUnit'),
    StockBillEntry_MQuantity: rounded((quantity * of('MQuantity')) / of('Quantity'), 4),
    ...priced('StockBillEntry', of('TaxPrice'), quantity, of('TaxRate'), of('ExRate')),
    StockBillEntry_TaxRate: of('TaxRate'),
    StockBillEntry_Currency: of('Currency'),
    StockBillEntry_ExRate: of('ExRate'),
    StockBillEntry_PriceDigits: of('PriceDigits'),
    StockBillEntry_QuantityDigits: of('QuantityDigits'),
    StockBillEntry_Stock: of('Stock'),
    StockBillEntry_AllExtendAttr: of('AllExtendAttr'),
    Remark: '',
    Sort: k,
  }
  // Places are added last because they copy the final quantities.
  return placed(book, own, k)
}

/** The approved notice that announced an order's line. */
function noticeOf(book: string, orderLine: Row): Row {
  // The first approved notice with a matching line wins, even if later ones announce the same
  // line.
  for (const notice of rows(book, 'StockNotice').filter((row) => isApproved(row, 'StockNotice')))
    for (const line of notice.Details)
      if (line.StockNoticeEntry_OrderEntry === orderLine.F_Id)
        return {
          StockBillEntry_StockNotice: notice.F_Id,
          StockBillEntry_StockNoticeName: notice.StockNotice_Name,
          StockBillEntry_StockNoticeEntry: line.F_Id,
        }
  // Spreading this adds no fields, so lines without a notice need no special case.
  return {}
}

/**
 * Builds the delivery of an order or, with isReturn, the bill for what came back from it. A return
 * keeps type, direction and parties; it differs by its flag, its T at the end of the name, its
 * later date and its negative quantities. The position i is counted after filtering, so a change
 * to the filter renumbers the bills and shifts which are partial.
 */
function delivery(book: string, order: Row, i: number, isReturn = false): Row {
  // The return is dated four days after its delivery.
  const date = dayjs(order.SalesOrder_DateTime).add(isReturn ? 9 : 5, 'day')
  const lines: Row[] = order.Details
  return {
    F_Id: id(isReturn ? 'return' : 'delivery', order.F_Id),
    StockBill_Name: `CK${date.format('YYMMDD')}${String(i + 1).padStart(4, '0')}${isReturn ? 'T' : ''}`,
    StockBill_Type: '100100',
    StockBill_Status: i % 11 === 3 ? '10000' : '11500',
    StockBill_Returns: isReturn,
    StockBill_DateTime: date.format('YYYY-MM-DD 00:00:00'),
    StockBill_Direction: -1,
    StockBill_Receiver: order.SalesOrder_Customer,
    StockBill_Sender: staff('董建军'),
    StockBill_Employee: order.SalesOrder_Employee,
    StockBill_Department: order.SalesOrder_Department,
    StockBill_Biller: order.SalesOrder_Biller,
    StockBill_Currency: order.SalesOrder_Currency,
    StockBill_ExRate: order.SalesOrder_ExRate,
    StockBill_Express: i % 4 ? '' : 'SFEXPRESS  顺丰',
    IsClosed: false,
    Create_Time: date.format('YYYY-MM-DD 16:05:00'),
    Details: (isReturn ? lines.slice(0, 1) : lines).map((line, k) => {
      // Every third order goes out by half. Orders with a return have i % 9 equal to 4, hence i %
      // 3 equal to 1, so theirs was a full delivery and a tenth of its first line comes back.
      const own = billLine(book, 'SalesOrderEntry', line, isReturn ? -0.1 : i % 3 ? 1 : 0.5, k)
      // The source ids are rebuilt just as the delivery makes its own, so both must use the same
      // prefix. A return holds the first line only, so k is 0 in both bills, and with the same i
      // the batch number agrees as well.
      return {
        ...own,
        StockBillEntry_BatchNo: (i + k) % 3 ? `P24${String(210 + k)}` : '',
        StockBillEntry_Order: order.F_Id,
        StockBillEntry_OrderEntry: line.F_Id,
        StockBillEntry_TrackSalesOrder: order.F_Id,
        StockBillEntry_TrackSalesOrderEntry: line.F_Id,
        ...noticeOf(book, line),
        ...(isReturn && {
          StockBillEntry_SourceStockBill: id('delivery', order.F_Id),
          StockBillEntry_SourceStockBillEntry: id(id('delivery', order.F_Id), k),
        }),
      }
    }),
  }
}

/** What suppliers have sent for the older orders, bought or worked on outside: all of it or a part. */
export const purchaseInBills = (book: string): Row[] =>
  rows(book, 'PurchaseOrder')
    .filter((order, i) => isApproved(order, 'PurchaseOrder') && isOld(order.PurchaseOrder_DateTime) && i % 6)
    .flatMap((order, i) =>
      i % 9 === 4 ? [receipt(book, order, i, true), receipt(book, order, i)] : receipt(book, order, i),
    )

/**
 * The counterpart of delivery for purchase orders. A position divisible by three receives 0.4 of
 * the order, the others all of it. Without a batch on the order line, one made from i serves the
 * whole bill: i = 4 gives R24304, on the receipt and on its return alike.
 */
function receipt(book: string, order: Row, i: number, isReturn = false): Row {
  const date = dayjs(order.PurchaseOrder_DateTime).add(isReturn ? 8 : 4, 'day')
  // Work done outside gets its own bill type and name letters; all else is built as for bought
  // goods.
  const isOutside = order.PurchaseOrder_Type === outsourcing
  const lines: Row[] = order.Details
  return {
    F_Id: id(isReturn ? 'sentBack' : 'receipt', order.F_Id),
    StockBill_Name: `${isOutside ? 'WR' : 'RK'}${date.format('YYMMDD')}${String(i + 1).padStart(4, '0')}${isReturn ? 'T' : ''}`,
    StockBill_Type: isOutside ? '500200' : '200200',
    StockBill_Status: i % 7 === 2 ? '10000' : '11500',
    StockBill_Returns: isReturn,
    StockBill_DateTime: date.format('YYYY-MM-DD 00:00:00'),
    StockBill_Direction: 1,
    StockBill_Sender: order.PurchaseOrder_Supplier,
    StockBill_Receiver: staff('叶青'),
    StockBill_Employee: order.PurchaseOrder_Employee,
    StockBill_Department: order.PurchaseOrder_Department,
    StockBill_Biller: staff('陈雨'),
    StockBill_Currency: order.PurchaseOrder_Currency,
    StockBill_ExRate: order.PurchaseOrder_ExRate,
    IsClosed: false,
    Create_Time: date.format('YYYY-MM-DD 09:35:00'),
    Details: (isReturn ? lines.slice(0, 1) : lines).map((line, k) => ({
      ...billLine(book, 'PurchaseOrderEntry', line, isReturn ? -0.1 : i % 3 ? 1 : 0.4, k),
      StockBillEntry_BatchNo: line.PurchaseOrderEntry_BatchNo || `R24${String(300 + i)}`,
      StockBillEntry_TrackPurchaseOrder: order.F_Id,
      StockBillEntry_TrackPurchaseOrderEntry: line.F_Id,
      StockBillEntry_SalesOrderId: line.PurchaseOrderEntry_SalesOrderId,
      StockBillEntry_SalesOrderName: line.PurchaseOrderEntry_SalesOrderName,
      StockBillEntry_SalesOrderEntryId: line.PurchaseOrderEntry_SalesOrderEntryId,
      ...noticeOf(book, line),
      ...(isReturn && {
        StockBillEntry_SourceStockBill: id('receipt', order.F_Id),
        StockBillEntry_SourceStockBillEntry: id(id('receipt', order.F_Id), k),
      }),
    })),
  }
}
