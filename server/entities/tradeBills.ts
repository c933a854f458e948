import dayjs from 'dayjs'
import { books } from '../accounts'
import { day, find, id, listed, page, rows, textIn, type Functions, type Row } from '../engine'
import { materialNames, priced, rounded } from '../logic/lines'
import { orderLines } from './sales'
import { staff } from './staff'
import { stock } from './production'

// The stock bills that follow from trade: what was delivered to customers, and what suppliers have sent.

/** Older approved orders have gone out, some of them in part; now and then something came back. */
export const salesOutBills = (book: string): Row[] =>
  rows(book, 'SalesOrder')
    .filter((order, i) => String(order.SalesOrder_Status) === '11500' && i >= 12 && i % 5)
    .flatMap((order, i) =>
      i % 9 === 4 ? [delivery(book, order, i), delivery(book, order, i, true)] : delivery(book, order, i),
    )

function delivery(book: string, order: Row, i: number, isReturn = false): Row {
  const date = dayjs(order.SalesOrder_DateTime).add(isReturn ? 9 : 5, 'day')
  const lines: Row[] = order.Details
  const share = isReturn ? -0.1 : i % 3 ? 1 : 0.5
  return {
    F_Id: id(isReturn ? 'return' : 'delivery', order.F_Id),
    StockBill_Name: `CK${date.format('YYMMDD')}${String(i + 1).padStart(4, '0')}${isReturn ? 'T' : ''}`,
    StockBill_Type: '100100',
    StockBill_Status: i % 11 === 3 ? '10000' : '11500',
    StockBill_Returns: isReturn,
    StockBill_DateTime: date.format('YYYY-MM-DD 00:00:00'),
    StockBill_Direction: isReturn ? 1 : -1,
    StockBill_Receiver: order.SalesOrder_Customer,
    StockBill_Sender: staff('董建军'),
    StockBill_Employee: order.SalesOrder_Employee,
    StockBill_Biller: order.SalesOrder_Biller,
    StockBill_Express: i % 4 ? '' : 'SFEXPRESS  顺丰',
    IsClosed: false,
    Details: (isReturn ? lines.slice(0, 1) : lines).map((line, k) => {
      const quantity = rounded(line.SalesOrderEntry_Quantity * share, 2)
      return {
        StockBillEntry_Material: line.SalesOrderEntry_Material,
        StockBillEntry_Unit: line.SalesOrderEntry_Unit,
        StockBillEntry_MUnit: line.SalesOrderEntry_MUnit,
        StockBillEntry_Quantity: quantity,
        StockBillEntry_MQuantity: rounded(line.SalesOrderEntry_MQuantity * share, 2),
        ...priced('StockBillEntry', line.SalesOrderEntry_TaxPrice, quantity, line.SalesOrderEntry_TaxRate),
        StockBillEntry_TaxRate: line.SalesOrderEntry_TaxRate,
        StockBillEntry_Stock: line.SalesOrderEntry_Stock,
        StockBillEntry_BatchNo: (i + k) % 3 ? `P24${String(210 + k)}` : '',
        StockBillEntry_Order: order.F_Id,
        StockBillEntry_OrderEntry: line.F_Id,
        StockBillEntry_TrackSalesOrder: order.F_Id,
        StockBillEntry_TrackSalesOrderEntry: line.F_Id,
        StockBillEntry_AllExtendAttr: line.SalesOrderEntry_AllExtendAttr,
        // the older ones have been reconciled, and of the others every fourth by half
        StockBillEntry_InvoiceQuantity: i >= 10 ? quantity : i % 4 === 1 ? rounded(quantity / 2, 2) : 0,
        Remark: '',
        Sort: k,
      }
    }),
  }
}

/** What suppliers have sent: bought goods, and goods that were worked on outside. */
export function purchaseInBills(book: string): Row[] {
  const suppliers = rows(book, 'Supplier').filter((row) => row.IsEnabled)
  const bought = rows(book, 'Material').filter((row) => row.Material_PurchasePrice && row.IsEnabled)
  return Array.from({ length: book === books.parts ? 26 : 8 }, (_, i) => {
    const supplier = suppliers[(i % 2 ? i % 3 : i) % suppliers.length]!
    const date = day(-2 - i * 2)
    return {
      F_Id: id('purchaseIn', book, i),
      StockBill_Name: `RK${date.slice(2, 10).replaceAll('-', '')}${String(i + 1).padStart(4, '0')}`,
      StockBill_Type: /委外/.test(supplier.Remark) ? '500200' : '200200',
      StockBill_Status: i % 7 === 2 ? '10000' : '11500',
      StockBill_Returns: false,
      StockBill_DateTime: date,
      StockBill_Direction: 1,
      StockBill_Sender: supplier.F_Id,
      StockBill_Receiver: staff('叶青'),
      StockBill_Employee: staff('何志强'),
      StockBill_Biller: staff('陈雨'),
      IsClosed: false,
      Details: Array.from({ length: 1 + (i % 3) }, (_, k) => {
        const material = bought[(i + k * 4) % bought.length]!
        const quantity = [250, 1200, 36.5, 800][(i + k) % 4]!
        return {
          StockBillEntry_Material: material.F_Id,
          StockBillEntry_Unit: material.Material_MeasureId,
          StockBillEntry_MUnit: material.Material_MeasureId,
          StockBillEntry_Quantity: quantity,
          StockBillEntry_MQuantity: quantity,
          ...priced('StockBillEntry', material.Material_PurchasePrice, quantity, 13),
          StockBillEntry_TaxRate: 13,
          StockBillEntry_Stock: book === books.parts ? stock('原材料仓') : material.Material_Stock,
          StockBillEntry_BatchNo: `R24${String(300 + i)}`,
          StockBillEntry_InvoiceQuantity: 0,
          Remark: '',
          Sort: k,
        }
      }),
    }
  })
}

/** Lines of stock bills with the names, the order and the open amounts that belong to them. */
export function billLines(book: string): Row[] {
  const orders = new Map(orderLines(book).map((line) => [line.SalesOrderEntryId, line]))
  return listed(book, 'StockBill', { lines: true, plain: true }).map((row) => {
    const order = orders.get(row.StockBillEntryTrackSalesOrderEntry)
    const names = materialNames(book, 'StockBillEntry', {
      StockBillEntry_Material: row.StockBillEntryMaterial,
      StockBillEntry_Unit: row.StockBillEntryUnit,
      StockBillEntry_MUnit: row.StockBillEntryMUnit,
    })
    const plain = Object.fromEntries(
      Object.entries(names).map(([name, value]) => [name.replace('_', ''), value]),
    )
    const material = find(book, 'Material', row.StockBillEntryMaterial)
    const open = rounded((row.StockBillEntryQuantity ?? 0) - (row.StockBillEntryInvoiceQuantity ?? 0), 4)
    return {
      ...row,
      ...plain,
      StockBillEntryMaterial: [
        plain.StockBillEntryMaterialName,
        plain.StockBillEntryMaterialNick,
        plain.StockBillEntryMaterialSpecifications,
      ].join(' '),
      StockBillEntryMaterialBatchNo: row.StockBillEntryBatchNo ?? '',
      StockBillEntryRemark: row.Remark,
      StockBillEntry_AllExtendAttr: row.StockBillEntryAllExtendAttr,
      StockBillOrganization: find(book, 'User', row.StockBillBiller)?.User_Department,
      StockBillEntryUnitNick: plain.StockBillEntryMaterialUnitNick,
      StockBillEntryUnInvoiceQuantity: open,
      StockBillEntryUnInvoiceAmount: rounded(open * (row.StockBillEntryPrice ?? 0)),
      StockBillEntryUnInvoiceTotal: rounded(open * (row.StockBillEntryTaxPrice ?? 0)),
      MaterialType: material?.Material_FullCategory,
      Stock_Nick: find(book, 'Stock', row.StockBillEntryStock)?.Stock_Nick ?? '',
      ...(order && {
        StockBillEntryTrackName: order.SalesOrderName,
        SalesOrderId: order.SalesOrderId,
        SalesOrderName: order.SalesOrderName,
        SalesOrderCustomer: order.SalesOrderCustomer,
        SalesOrderCustomerNick: order.SalesOrderCustomerNick,
        SalesOrderDateTime: order.SalesOrderDateTime,
        SalesOrderBillerNick: order.SalesOrderBillerNick,
        SalesOrderEntryQuantity: order.SalesOrderEntryQuantity,
        SalesOrderEntryDeadline: order.SalesOrderEntryDeadline,
        SalesOrderEntry_Deadline: order.SalesOrderEntryDeadline,
        SalesOrderEntryExceedDays: order.SalesOrderEntryExceedDays,
        SalesOrder_DateTime: order.SalesOrderDateTime,
        SalesOrder_CustomerOrder: order.SalesOrderCustomerOrder,
      }),
    }
  })
}

export const lineSearch = {
  search: [
    'StockBillName',
    'StockBillEntryTrackName',
    'StockBillEntryMaterial',
    'StockBillReceiverNick',
    'StockBillSenderNick',
    'StockBillEntryRemark',
  ],
  filters: {
    SalesOrderCustomer: textIn('StockBill_ReceiverNick'),
    StockBillEntryNotIn_Id: (row: Row, ids: unknown) => !(ids as unknown[]).includes(row.StockBillEntryId),
    hideServiceOriented: () => true,
    CustomerOrderName: textIn('SalesOrder_CustomerOrder'),
    StockBillAttr: textIn('StockBillEntryAllExtendAttr'),
    MaterialBatchNo: textIn('StockBillEntryMaterialBatchNo'),
    StockBiller_Returns: (row: Row, isReturn: unknown) => row.StockBillReturns === isReturn,
    StockBillHasTruck: (row: Row, hasTruck: unknown) => !!row.StockBillExpress === hasTruck,
  },
}

export const functions: Functions = {
  'api/PSIInventory/StockBill/GetListContainsMaterial': (ask) => page(ask, billLines(ask.book), lineSearch),
  'api/PSIInventory/StockBill/GetUnInvoiceListContainsMaterial': (ask) =>
    page(
      ask,
      billLines(ask.book).filter((row) => row.StockBillEntryUnInvoiceQuantity),
      lineSearch,
    ),
}
