import { sessionRefused } from '@/api/askErp'
import { failureText } from '@/api/send'
import type { HandOff } from '@/selection/handOff'
import type { Row } from '@/utils/records'
import { isMeantFor } from './isMeantFor'
import { kinds } from './kinds'
import { readDocument } from './readDocument'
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
  confirm: confirmSupplier,
})

/** Whoever delivers the goods is owed for them: when they were ordered of somebody else, the user is asked. */
async function confirmSupplier(bill: DocumentRecord): Promise<Confirmed> {
  const { StockBill_Sender, SenderNick, Details } = bill
  const ids = new Set(Details?.map((line) => line.StockBillEntry_TrackPurchaseOrder).filter(Boolean))
  try {
    const orders = await Promise.all([...ids].map(readOrder))
    const others = orders.filter((order) => order && order.PurchaseOrder_Supplier !== StockBill_Sender)
    if (!others.length) return undefined
    if (!StockBill_Sender) return '请选择供应商'
    const owners = others.map((order) => order!.SupplierNick)
    return (await isMeantFor(SenderNick, owners, '确定要提交吗？')) ? undefined : false
  } catch (failure) {
    return `采购订单读取失败，单据未提交：${failureText(failure)}`
  }
}

/** Nothing where the server refuses to show it. */
async function readOrder(id: unknown): Promise<Row | null | undefined> {
  const outcome = await readDocument(kinds.purchaseOrder, id)
  if (outcome.end === 'answered') return outcome.data
  if (outcome.end === 'refused' && outcome.envelope && !sessionRefused(outcome)) return undefined
  throw outcome
}
