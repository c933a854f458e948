/*
 * Builds eighteen sample stock bills, nine receipts and then nine issues. The index of a bill
 * picks its date, partner, status, remark and materials by going round short lists, so changing
 * the length or order of a list shifts many bills at once.
 */
import { day, id, rows, type Row } from '../engine'
import { materialLine, priced, rounded } from '../logic/lines'
import { boughtMaterials } from './purchaseApplies'
import { department, staff } from './staff'

// Goods that came or went for other reasons than a purchase or a sale.

type Party = [kind: 'Department' | 'Supplier' | 'Customer' | 'User', who: (book: string) => string]

/**
 * The order matters: the single person stands last, so that issues, which use only the first
 * three, leave him out. The book needs at least five suppliers and three customers.
 */
const parties: Party[] = [
  ['Department', () => department('冲压车间')],
  ['Supplier', (book) => rows(book, 'Supplier')[4]!.F_Id],
  ['Customer', (book) => rows(book, 'Customer')[2]!.F_Id],
  ['User', () => staff('孙大勇')],
]
const statuses = '11500 10000 11100 11500 11500 11400 11500 11300 11500'.split(' ')
const remarks = ['期初补录', '客户退回样品', '', '报废处理 & 变卖', '', '车间退回余料']
const quantities = [12, 3, 250, 40]

/**
 * Index 0 is dated yesterday and index 8 lies 41 days back. As bills of one direction are five
 * days apart, the fixed ending 0001 can't repeat a number.
 */
function bill(book: string, isReceipt: boolean, i: number): Row {
  // the last ones are older than a month
  const date = day(-1 - i * 5)
  // nobody sends goods to a single person
  const [kind, who] = parties[i % (isReceipt ? 4 : 3)]!
  const materials = [...boughtMaterials(book), ...rows(book, 'Material').slice(0, 6)]
  return {
    F_Id: id(isReceipt ? 'otherIn' : 'otherOut', book, i),
    StockBill_Name: `${isReceipt ? 'QR' : 'QC'}${date.slice(2, 10).replaceAll('-', '')}0001`,
    StockBill_Type: isReceipt ? '300200' : '300100',
    StockBill_Status: isReceipt || statuses[i] !== '11100' ? statuses[i % statuses.length] : '11500',
    StockBill_Returns: false,
    StockBill_DateTime: date,
    StockBill_Direction: isReceipt ? 1 : -1,
    [isReceipt ? 'SenderType' : 'ReceiverType']: kind,
    [isReceipt ? 'StockBill_Sender' : 'StockBill_Receiver']: who(book),
    [isReceipt ? 'StockBill_Receiver' : 'StockBill_Sender']: staff('董建军'),
    StockBill_Employee: staff('叶青'),
    StockBill_Biller: staff(i % 2 ? '陈雨' : '董建军'),
    StockBill_Department: department('仓储部'),
    ...(!isReceipt && {
      StockBill_Else: id('PSIStockBill_OutType', ['样品领用', '报废', '研发试制'][i % 3]!),
    }),
    IsClosed: false,
    Create_Time: date.replace('00:00:00', '13:30:00'),
    Remark: remarks[i % remarks.length],
    Details: Array.from({ length: 1 + (i % 3) }, (_, k) => {
      // The steps of 3 and 5 spread the lines over the list and the remainder keeps them inside
      // it: bill 2 asks for positions 6, 11 and 16.
      const material = materials[(i * 3 + k * 5) % materials.length]!
      const line = materialLine('StockBillEntry', material, quantities[(i + k) % 4]!, 'Unit_StockBill')
      // Without a purchase price, 60 percent of the sales price is taken. It is meant per main
      // unit and converted below: at 2 a piece, 3 boxes of 30 pieces in total cost 20 a box.
      // Receipts 1, 4 and 7 cost 0.
      const price = material.Material_PurchasePrice ?? rounded(material.Material_SalesPrice * 0.6)
      // what nobody has paid for costs nothing
      const perUnit =
        isReceipt && i % 3 === 1 ? 0 : (price * line.StockBillEntry_MQuantity) / line.StockBillEntry_Quantity
      // The rate given to priced and the one stored as StockBillEntry_TaxRate have to stay equal,
      // or amounts and rate disagree.
      return {
        ...line,
        ...priced('StockBillEntry', rounded(perUnit, 4), line.StockBillEntry_Quantity, 13),
        StockBillEntry_TaxRate: 13,
        StockBillEntry_BatchNo: k % 2 ? '' : `Q24${120 + i}`,
        Remark: '',
        Sort: k,
      }
    }),
  }
}

export const otherBills = (book: string): Row[] =>
  [true, false].flatMap((isReceipt) => Array.from({ length: 9 }, (_, i) => bill(book, isReceipt, i)))
