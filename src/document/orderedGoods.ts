import type { HandOff } from '@/selection/handOff'
import type { BillSource } from './stockBill'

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
})
