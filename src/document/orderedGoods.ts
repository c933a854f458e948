import { askEither } from '@/host'
import type { LineKind } from '@/lines/lineKind'
import type { HandOff } from '@/selection/handOff'
import { newPrices, ordersOf } from './agreedPrices'
import { isMeantFor } from './isMeantFor'
import { kinds } from './kinds'
import type { BillSource } from './stockBill'
import type { Confirmed, DocumentRecord } from './useDocumentPage'

/** Lines of purchase and outsourcing orders, of which a receipt is made with what each still waits for. */
export const orderedGoods = (handOff: HandOff): BillSource => ({
  handOff,
  prefix: 'PurchaseOrderEntry',
  open: ['WaitInPutQuantity', 'WaitInPutMQuantity'],
  link: 'StockBillEntry_TrackPurchaseOrderEntry',
  head: (row) => ({
    StockBill_Sender: row.PurchaseOrderSupplier,
    SenderNick: row.PurchaseOrderSupplierNick,
    StockBill_Department: row.PurchaseOrderDepartmentId,
  }),
  adds: (row) => ({
    StockBillEntry_TrackPurchaseOrder: row.PurchaseOrderId,
    StockBillEntry_TrackPurchaseOrderEntry: row.PurchaseOrderEntryId,
    SourceOrderName: row.PurchaseOrderName,
    PurchaseOrderEntryQuantity: row.PurchaseOrderEntryQuantity,
    PurchaseOrderEntryMQuantity: row.PurchaseOrderEntryMQuantity,
    PurchaseOrderEntryUnit: row.PurchaseOrderEntryMaterialUnit,
    PurchaseOrderEntryWaitStockIn: row.PurchaseOrderEntryWaitInPutQuantity,
  }),
  confirm: confirmReceipt,
})

/**
 * What is owed follows from the orders as they are now. Whoever delivers the goods is owed for them: when they were
 * ordered of somebody else, the user is asked. Prices follow the orders, but where they can be typed he is asked, too.
 */
async function confirmReceipt(bill: DocumentRecord, line: LineKind): Promise<Confirmed> {
  const { StockBill_Sender, SenderNick, StockBill_Type } = bill
  const orders = await ordersOf(kinds.purchaseOrder, bill)
  const others = orders.filter(({ PurchaseOrder_Supplier: id }) => id && id !== StockBill_Sender)
  if (others.length && !StockBill_Sender) throw '请选择供应商'

  const changed = await newPrices(kinds.purchaseOrder, line, bill, orders)
  // on the bills of outside work
  const isTyped = String(StockBill_Type).startsWith('500')
  if (changed && !isTyped) {
    changed.take()
    return `订单已更改：${changed.text}，请核对后再次提交`
  }

  const owners = others.map((order) => order.SupplierNick)
  if (owners.length && !(await isMeantFor(SenderNick, owners, '确定要提交吗？'))) return false
  if (!changed) return undefined
  const { text, take } = changed
  const takes = await askEither({ title: '按订单更改价格吗？', text, ok: '更改并提交', cancel: '原价提交' })
  if (takes) take()
  return takes === undefined ? false : undefined
}
