/*
 * Describes to `stockBill` how rows of outsourcing orders become a bill that issues their raw
 * materials to one supplier. `withMaterials` first looks up ids for rows that have only a code.
 * `adds` then relies on its result: a row that still has no raw material is booked as the product
 * of its order.
 */
import { $api } from '@/api/modules'
import { kinds } from '@/document/kinds'
import type { StockBillKind } from '@/document/stockBill'
import { unpriced } from '@/document/stockFields'
import { otherBill as line } from '@/lines/kinds/otherBill'
import { choose } from '@/selection/pick'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'

/** Rows may have their material by its code alone. */
async function withMaterials(rows: readonly Row[]): Promise<Row[]> {
  const unknown = rows.filter((row) => !row.OutSourceRawMaterial).map((row) => row.OutSourceRawMaterialName)
  // Each code is asked for once, and rows with neither an id nor a code are left out.
  const codes = [...new Set(unknown.filter(Boolean))]
  // `found` keeps the order of `codes`, which lets the index of a code find its id below.
  const found = await Promise.all(
    codes.map(async (code) => {
      const { list } = await $api.material.getMaterialByKeyword({ Material: code, NeedProperties: false })
      // the server looks for parts of codes
      return list.find(({ MaterialName }) => MaterialName === code)?.value
    }),
  )
  // Copies the rows and leaves those given unchanged. A row without a code has the index -1, and
  // like one whose code wasn't found it stays without a material.
  return rows.map((row) => ({
    ...row,
    OutSourceRawMaterial: row.OutSourceRawMaterial || found[codes.indexOf(row.OutSourceRawMaterialName)],
  }))
}

/** Where nobody knows which material a row is for, the product of the order is booked. */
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
    completes: withMaterials,
    head: (row) => ({ StockBill_Receiver: row.OutSourceSupplier, ReceiverNick: row.OutSourceSupplierNick }),
    // `product` must come after `unpriced`, so that its price wins: 2 open at 7 make a total of
    // 14, while a known raw material has a total of 0. Where the material is known, the spread of
    // `false` adds nothing.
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
    // While no receiver is chosen, the supplier is passed as the text 'false', not as an empty
    // string or 'undefined'.
    choose: ({ StockBill_Receiver: id }) =>
      choose('outsourcingMaterials', { supplier: String(id || 'false') }),
  },
}
