/*
 * Delivery records for the parts book are seeded from its first 17 approved stock bills of type
 * 100100 without returns, so stock bills, customers and files have to be readable before the seed
 * runs. Attachment count and settlement are worked out from the stored row when it is viewed. The
 * carrier lookup is separate from the records: it answers from the number alone and reads no row.
 */
import { books } from '../accounts'
import { day, find, id, refuse, rows, type Entity, type Functions, type Row } from '../engine'
import { seededFiles } from '../logic/files'
import { nickOf, rounded } from '../logic/lines'
import { isApproved } from '../logic/links'
import { staff } from './staff'

// Transport records: one delivery each, with photos of the signed receipts.

/** The carrier has never heard of this number. */
const lost = 'SF1440000000'

/**
 * The order matters: the seed picks by `i % 3`, and the blank third entry falls on just those rows
 * that go by carrier and carry a tracking number instead.
 */
const vehicles = [
  ['苏E·8K216', '王师傅 138 0000 1234', '4.2 米厢式货车'],
  ['浙B·3Q907', '李军', '6.8 米高栏'],
  ['', '', ''],
]

/** The latest deliveries went by our own trucks or by a carrier; of most the signed receipt has come back. */
const seed = (book: string): Row[] =>
  book === books.parts
    ? rows(book, 'StockBill')
        .filter(
          (bill) =>
            bill.StockBill_Type === '100100' && isApproved(bill, 'StockBill') && !bill.StockBill_Returns,
        )
        .slice(0, 17)
        .map((bill, i) => {
          // For i = 2 the row is sent with number SF1440071985 (71203 + 2 × 391); i = 5 is sent
          // too, but gets `lost`.
          const [Truck_Plate, Truck_Driver, Truck_Type] = vehicles[i % 3]!
          const isSent = i % 3 === 2
          return {
            F_Id: id('Truck', bill.F_Id),
            Truck_Date: bill.StockBill_DateTime,
            Truck_Plate,
            Truck_Driver,
            Truck_Type,
            Truck_Source: '宁波市鄞州区启明路 818 号 2 号库',
            Truck_Target: find(book, 'Customer', bill.StockBill_Receiver)?.Customer_Address ?? '',
            Truck_Number: isSent ? (i === 5 ? lost : `SF14400${71_203 + i * 391}`) : '',
            Truck_Express: isSent ? 'SFEXPRESS  顺丰' : '',
            Truck_Weight: String(120 + i * 35),
            Truck_Amount: 180 + i * 22.5,
            Truck_StockBill: bill.StockBill_Name,
            Truck_Customer: nickOf(book, 'Customer', bill.StockBill_Receiver),
            Truck_Biller: staff(i % 2 ? '董建军' : '陈雨'),
            Truck_Remark: i % 5 ? '' : '卸货需提前 30 分钟电话',
            Truck_Attchs:
              i % 3 === 1 ? seededFiles(book, id('Truck', bill.F_Id), ['回单 1', '回单 2'].slice(i % 2)) : [],
            Create_Time: bill.StockBill_DateTime.replace('00:00:00', '17:10:00'),
          }
        })
    : []

export const entities: Entity[] = [
  {
    name: 'Truck',
    modules: ['PSISales'],
    seed,
    // A blank weight or amount counts as 0. Weight 120 and amount 180 settle at 180 + 120 × 0.12 =
    // 194.4.
    view(row, book) {
      // Attachments whose file is no longer found are left out here, so list, count and flag
      // agree; the stored row keeps its entries.
      const Truck_Attchs = (row.Truck_Attchs ?? []).filter((file: Row) => find(book, 'FileInput', file.F_Id))
      return {
        Truck_Attchs,
        Truck_AttchCount: Truck_Attchs.length,
        Truck_HasAttch: Truck_Attchs.length > 0,
        // freight by weight, and the receipt's fee
        Truck_Settle: rounded(Number(row.Truck_Amount || 0) + Number(row.Truck_Weight || 0) * 0.12),
        Truck_BillerNick: nickOf(book, 'User', row.Truck_Biller),
      }
    },
    // Only a record without a stored predecessor gets the asking user as biller, and only if none
    // was sent.
    before(_action, row, stored, ask) {
      if (!stored) row.Truck_Biller ||= ask.user
    },
  },
]

const events = (number: string) => [
  { time: day(-1, '18:42:10'), status: `快件 ${number} 已签收，签收人：门卫代收` },
  { time: day(-1, '08:15:33'), status: '正在派送，快递员 张强 13900001111' },
  { time: day(-2, '22:03:08'), status: '已到达【上海松江集散中心】' },
  { time: day(-2, '16:20:00'), status: '已揽收，宁波鄞州启明营业点' },
]

export const functions: Functions = {
  // the carrier answers with JSON as a text
  'api/PSIInventory/StockBill/GetExpress'(ask) {
    // A missing parameter reads as empty text, which is falsy and so ends in the refusal.
    const number = String(ask.param('no')) || refuse('缺少物流单号')
    return JSON.stringify(
      number === lost
        ? { msg: '没有查到该单号的物流信息', result: {} }
        : { msg: 'ok', result: { list: events(number) } },
    )
  },
}
