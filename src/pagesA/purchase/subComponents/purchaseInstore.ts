import { kinds } from '@/document/kinds'
import { orderedGoods } from '@/document/orderedGoods'
import type { TradeBillKind } from '@/document/stockBill'
import { purchaseInstore as line, purchaseReturn } from '@/lines/kinds/purchaseInstore'

/** What a bill for goods that a supplier has sent, or gets back, says to `stockBill`. */
export const purchaseInstore: TradeBillKind = {
  kind: kinds.purchaseInstore,
  direction: 1,
  needed: { StockBill_Sender: '请选择供应商' },
  line,
  // what is left of the order is told in this unit, whatever the line is counted in later
  shows: (line) => ({ PurchaseOrderEntryUnitNick: line.MaterialUnit }),
  cards: { made: 'purchase/manage/instore/creat', stored: 'purchase/manage/instore' },
  create: ({ UserId }) => ({ StockBill_Receiver: UserId, StockBill_Employee: UserId }),
  // receipts of work done outside open here, too, and have their own way through approval
  approvedAs: ({ StockBill_Type }) =>
    String(StockBill_Type).startsWith('500') ? kinds.outsourcingIn : kinds.purchaseInstore,
  from: orderedGoods('dingdan'),
  returns: {
    title: '采购退货单',
    line: purchaseReturn,
    cards: 'purchase/manage/instore',
    handOff: 'dingdan',
    prefix: 'StockBillEntry',
    link: 'StockBillEntry_SourceStockBillEntry',
    head: (row) => ({
      StockBill_Sender: row.StockBillSender,
      SenderNick: row.Supplier_Nick || row.StockBill_SenderNick,
      StockBill_Department: row.StockBillDepartment,
    }),
    adds: (row) => ({
      StockBillEntry_SourceStockBill: row.StockBillId,
      StockBillEntry_SourceStockBillEntry: row.StockBillEntryId,
      StockBillName: row.StockBillName,
      StockBillOrderName: row.StockBillName,
    }),
  },
}
