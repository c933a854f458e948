import { kinds } from '@/document/kinds'
import type { StockBillKind } from '@/document/stockBill'
import { unpriced } from '@/document/stockFields'
import { otherBill as line } from '@/lines/kinds/otherBill'
import { choose } from '@/selection/pick'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'

/** Some rows don't say which material they are for: then the product of the order is booked. */
const product = (row: Row): Row => ({
  StockBillEntry_Material: row.OutSourceEntryMaterial,
  StockBillEntry_Unit: row.OutSourceEntryMaterialUnit,
  StockBillEntry_MUnit: row.OutSourceEntryMaterialMUnit,
  StockBillEntry_MQuantity: row.OutSourceRawWaitOutPutQuantity,
  StockBillEntry_TaxPrice: row.OutSourceEntryTaxPrice,
  StockBillEntry_PriceDigits: row.OutSourceEntryPriceDigits,
})

/** What a bill for materials that a supplier needs for outsourcing orders says to `stockBill`. */
export const outsourcingIssue: StockBillKind = {
  kind: kinds.outsourcingIssue,
  direction: 1,
  partner: ['StockBill_Receiver', '不能同时选择不同供应商的订单'],
  returnTitle: '委外退料单',
  line,
  // by the row the server knows what its order still waits for
  keeps: ['isPick', 'rowId'],
  create: () => ({ StockBill_DateTime: getShijian(), SenderType: 'Department' }),
  from: {
    handOff: 'chooseOutStoreIssueList',
    prefix: 'OutSourceRaw',
    open: ['WaitOutPutQuantity', 'WaitOutPutMQuantity'],
    link: 'rowId',
    head: (row) => ({ StockBill_Receiver: row.OutSourceSupplier, ReceiverNick: row.OutSourceSupplierNick }),
    adds: (row) => ({
      ...unpriced,
      ...(!row.OutSourceRawMaterial && product(row)),
      StockBillEntry_AllExtendAttr: row.OutSourceRawAllExtendAttr || '[]',
      StockBillEntry_Project: '',
      Remark: '',
      rowId: row.rowId,
      SourceOrderName: row.OutSourceName,
      PurchaseOrderEntryQuantity: row.OutSourceEntryQuantity,
      PurchaseOrderEntryMQuantity: row.OutSourceEntryMQuantity,
      PurchaseOrderEntryUnit: row.OutSourceEntryMaterialUnit,
      OutSourceEntryRawTotal: row.OutSourceRawQuantity,
      OutSourceEntryRawMTotal: row.OutSourceRawMQuantity,
      OutSourceEntryRawUnit: row.OutSourceRawMaterialUnit,
      OutsourcingEntry_Total: row.OutSourceRawTotal,
      OutsourcingEntryWaitPLQuantity: row.OutSourceRawWaitOutPutQuantity,
      toBeLoaded: true,
    }),
    choose: ({ StockBill_Receiver: id }) =>
      choose('outsourcingMaterials', { supplier: String(id || 'false') }),
  },
}
