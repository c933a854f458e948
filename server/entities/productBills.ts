/*
 * Makes stock bills out of approved completion reports, and one more bill that returns part of the
 * first. `productBills` finds the production order's product behind each report, and `storedLine`
 * converts the finished pieces into the unit of that product. The rows of 'Closure', 'Assign' and
 * 'Material' have to be available by then.
 */
import dayjs from 'dayjs'
import { find, id, rows, type Row } from '../engine'
import { priced } from '../logic/lines'
import { isApproved } from '../logic/links'
import { currencies } from './finance'
import { department, staff } from './staff'

/** Those of the latest; the others are approved. */
const statuses = '11500 11500 10000 11100 11400'.split(' ')

/** The products of the older completion reports have been put into stock: all or half, and some came back. */
export function productBills(book: string): Row[] {
  // The first two approved reports get no bill, which counts on the order in which `rows` gives
  // them. At least three are needed, as the return is copied from the first bill.
  const reports = rows(book, 'Closure')
    .filter((report) => isApproved(report, 'Closure'))
    .slice(2)
  const bills = reports.map((report, i): Row => {
    // A report must name a product of some production order; without a match, reading its
    // department below throws.
    const product = rows(book, 'Assign')
      .flatMap((assign) => assign.Children as Row[])
      .find((one) => one.F_Id === report.Closure_AssignProduct)!
    const date = dayjs(report.Closure_DateTime)
    // Half is taken at i = 1, 4, 7 and so on, rounded down to whole pieces: 25 qualified give 12.
    const pieces = Math.floor(report.Closure_MQualified * (i % 3 === 1 ? 0.5 : 1))
    // The number in the name runs through all bills rather than starting anew each day, so the
    // third ends in 0003 whatever its date. From the sixth on, the status is '11500'.
    return {
      F_Id: id('productBill', i),
      StockBill_Name: `CR${date.format('YYMMDD')}${String(i + 1).padStart(4, '0')}`,
      StockBill_Type: '400200',
      StockBill_Status: statuses[i] ?? '11500',
      StockBill_Returns: false,
      StockBill_DateTime: date.format('YYYY-MM-DD 00:00:00'),
      StockBill_Direction: 1,
      StockBill_Sender: product.AssignProduct_Department,
      StockBill_Receiver: staff('董建军'),
      StockBill_Employee: staff('孙大勇'),
      StockBill_Biller: staff('陈雨'),
      StockBill_Department: department('生产中心'),
      SenderType: 'Department',
      IsClosed: false,
      Create_Time: date.format('YYYY-MM-DD 15:20:00'),
      Details: [storedLine(book, report, product, pieces)],
    }
  })
  // The return copies this bill and then overrides what differs, so the spreads have to come
  // first. Its line keeps the links to the report and the production order. The source line has no
  // `F_Id` here, which is why its key is derived from the bill's id and position 0.
  const source = bills[0]!
  const [line] = source.Details
  return [
    ...bills,
    {
      ...source,
      F_Id: id('productBill', 'back'),
      StockBill_Name: `${source.StockBill_Name}T`,
      StockBill_Returns: true,
      StockBill_Deficit: 1,
      Remark: '键槽超差，返修',
      Details: [
        {
          ...line,
          StockBillEntry_Quantity: -2,
          StockBillEntry_MQuantity: -2,
          StockBillEntry_SourceStockBill: source.F_Id,
          StockBillEntry_SourceStockBillEntry: id(source.F_Id, 0),
        },
      ],
    },
  ]
}

/** So many pieces of a report, in the unit in which the product was planned. */
function storedLine(book: string, report: Row, product: Row, pieces: number): Row {
  // Scales by the ratio of the planned quantities: with 10 boxes planned as 120 pieces, 60 pieces
  // give 60 × 10 / 120 = 5 boxes. The planned pieces must not be 0.
  const quantity = (pieces * product.AssignProduct_Quantity) / product.AssignProduct_MQuantity
  const own = find(book, 'Material', product.AssignProduct_Material)!
  return {
    StockBillEntry_Material: own.F_Id,
    StockBillEntry_Specifications: own.Material_Specifications,
    StockBillEntry_Unit: product.AssignProduct_Unit,
    StockBillEntry_MUnit: product.AssignProduct_MUnit,
    StockBillEntry_Quantity: quantity,
    StockBillEntry_MQuantity: pieces,
    ...priced('StockBillEntry', 0, quantity, 0),
    StockBillEntry_TaxRate: 0,
    StockBillEntry_Currency: currencies.cny,
    StockBillEntry_ExRate: 1,
    StockBillEntry_Stock: product.AssignProduct_Stock,
    StockBillEntry_BatchNo: report.Closure_BatchNo,
    StockBillEntry_AllExtendAttr: product.AssignProduct_AllExtendAttr,
    StockBillEntry_TrackAssign: report.Closure_Assign,
    StockBillEntry_TrackAssignEntry: product.F_Id,
    StockBillEntry_Closure: report.F_Id,
    StockBillEntry_SalesOrderEntryId: report.Closure_Assign,
    Remark: '',
    Sort: 0,
  }
}
