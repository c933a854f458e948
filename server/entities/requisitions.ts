/*
 * Makes twenty sample bills for materials issued to production, and one that returns half of an
 * issue. The needs of products under way are flattened into one list, which the bills go through
 * in turn, while issuedLine converts units and sets prices. The return is made last, as a copy of
 * a finished bill with its signs turned.
 */
import { day, id, rows, type Row } from '../engine'
import { rounded } from '../logic/lines'
import { staff } from './staff'

const statuses = '11500 11500 11500 10000 11500 11500 11100 11500 11500 11400'.split(' ')
const remarks = ['', '补领：首件报废 2 件 & 试切 1 件', '', '', '']

/** What workshops have got for their orders: each bill some of the materials, and one has taken half of it back. */
export function requisitions(book: string): Row[] {
  // Keeps order and product with each material line, because a bill needs fields of all three.
  const needs = rows(book, 'Assign').flatMap((assign) =>
    assign.Children.filter((product: Row) => product.AssignProduct_Run >= '11300').flatMap((product: Row) =>
      product.Children.map((line: Row): Row => ({ assign, product, line })),
    ),
  )
  const bills = Array.from({ length: 20 }, (_, i): Row => {
    const date = day(-i)
    const { assign, product, line } = needs[i % needs.length]!
    // Takes 30, 50, 20 or 100 percent in turn, rounded down. Where this gives 0, the whole need is
    // issued: 30 percent of 2 is 0.6, so 2 are taken.
    const quantity =
      Math.floor(line.AssignEntry_Quantity * [0.3, 0.5, 0.2, 1][i % 4]!) || line.AssignEntry_Quantity
    // Numbers fall as the dates go back, from LL-040 today to LL-021 nineteen days ago.
    return {
      F_Id: id('requisition', i),
      StockBill_Name: `LL-${String(40 - i).padStart(3, '0')}`,
      StockBill_Type: '400100',
      StockBill_Status: statuses[i % statuses.length],
      StockBill_Returns: false,
      StockBill_DateTime: date,
      StockBill_Direction: -1,
      StockBill_Department: product.AssignProduct_Department,
      StockBill_TrackAssign: assign.F_Id,
      StockBill_Receiver: staff('孙大勇'),
      StockBill_Sender: staff('董建军'),
      StockBill_Biller: staff('陈雨'),
      IsClosed: false,
      Create_Time: date.replace('00:00:00', '09:05:00'),
      Remark: remarks[i % remarks.length],
      Details: [issuedLine(book, assign, line, quantity, i)],
    }
  })
  const [, first] = bills
  // A deep copy, as halving the lines of a shallow one would change the original bill too.
  const back = structuredClone(first!)
  const [line] = back.Details
  // Dividing by -2 halves and turns the sign: 50 becomes -25. Prices aren't in the list and stay
  // positive.
  for (const field of ['Quantity', 'MQuantity', 'Amount', 'OriAmount', 'Total', 'OriTotal'])
    line[`StockBillEntry_${field}`] = rounded(line[`StockBillEntry_${field}`] / -2, 4)
  // The lines made here have no id of their own, so the source line is named by the bill's id and
  // its position, 0.
  return [
    {
      ...back,
      F_Id: id('requisition', 'back'),
      StockBill_Name: `${back.StockBill_Name}T`,
      StockBill_Returns: true,
      StockBill_Deficit: 1,
      Details: [
        {
          ...line,
          StockBillEntry_SourceStockBill: first!.F_Id,
          StockBillEntry_SourceStockBillEntry: id(first!.F_Id, 0),
        },
      ],
    },
    ...bills,
  ]
}

function issuedLine(book: string, assign: Row, line: Row, quantity: number, i: number): Row {
  const own = rows(book, 'Material').find((row) => row.F_Id === line.AssignEntry_Material)!
  // Uses the ratio of the need: if 100 units make 200 main units, 50 make 100. At a purchase price
  // of 12 per main unit that is 1200, and divided by 50 the price is 24 per issued unit. Both
  // quantities must not be 0, as they are divisors.
  const main = rounded((quantity * line.AssignEntry_MQuantity) / line.AssignEntry_Quantity, 4)
  const amount = rounded(main * (own.Material_PurchasePrice ?? 12))
  const price = rounded(amount / quantity, 4)
  return {
    StockBillEntry_Material: own.F_Id,
    StockBillEntry_Specifications: own.Material_Specifications,
    StockBillEntry_Unit: line.AssignEntry_Unit,
    StockBillEntry_MUnit: line.AssignEntry_MUnit,
    StockBillEntry_Quantity: quantity,
    StockBillEntry_MQuantity: main,
    StockBillEntry_Price: price,
    StockBillEntry_OriPrice: price,
    StockBillEntry_Amount: amount,
    StockBillEntry_OriAmount: amount,
    StockBillEntry_Total: amount,
    StockBillEntry_OriTotal: amount,
    StockBillEntry_Stock: own.Material_Stock,
    StockBillEntry_BatchNo: i % 3 ? `Y24${i}` : '',
    StockBillEntry_AllExtendAttr: line.AssignEntry_AllExtendAttr,
    StockBillEntry_TrackAssign: assign.F_Id,
    StockBillEntry_TrackAssignEntry: line.F_Id,
    Remark: '',
    Sort: 0,
  }
}
