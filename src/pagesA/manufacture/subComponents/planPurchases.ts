/*
 * Turns ticked plan rows into one POST that has the server generate a purchase document. `entity`
 * selects the endpoint, and `entry` copies the values of each row to the names the request uses,
 * numbering the rows from 1.
 */
import { askErp } from '@/api/askErp'
import { saveTwice } from '@/api/saveTwice'
import type { HubAction } from '@/document/hub'
import type { Row } from '@/utils/records'

/** A purchase document that the server makes of ticked rows of the material plan. */
export function planPurchase(title: string, entity: 'PurchaseApply' | 'PurchaseOrder'): HubAction {
  // Kept outside `does`, so that it outlives a single try: one that follows a try without an
  // answer goes through the same sender.
  let sendNew = saveTwice()
  return {
    text: `生成${title}`,
    question: `确定要生成${title}吗？`,
    async does(rows) {
      // 'PurchaseApply' gives api/PSIPurchase/PurchaseApply/GeneratePurchaseApply.
      const path = `api/PSIPurchase/${entity}/Generate${entity}`
      const outcome = await sendNew(() => askErp({ path, method: 'POST', data: rows.map(entry) }))
      // After an answer the next document needs a sender of its own; with any other outcome the
      // old one stays.
      if (outcome?.end === 'answered') sendNew = saveTwice()
      return outcome
    },
    done: (number) => `生单成功! 单号为 ${String(number ?? '')}`,
    refused: '生单失败!',
  }
}

/** Names that the server gives a row of the plan are others than those that it takes it by. */
const entry = (row: Row, i: number): Row => ({
  ...row,
  index: i + 1,
  AssignProductEntryId: row.AssignEntryId,
  DataType: 4,
  ApplySourceId: row.AssignId,
  ApplySourceName: row.AssignName,
  ApplySourceEntryId: row.AssignEntryId,
  MaterialId: row.AssignEntryMaterialId,
  MaterialUnitNick: row.AssignEntryMaterialUnitNick,
  MaterialUnitId: row.AssignEntryMaterialUnit,
  MaterialNick: row.AssignEntryMaterialNick,
  MaterialName: row.AssignEntryMaterialName,
  MaterialSpecifications: row.AssignEntryMaterialSpecifications,
  SalesOrderEntryQuantity: row.AssignOrderQuantity,
  MaterialDemand: row.Demand,
  MaterialQuantity: row.Demand,
  OrderEntryDeadline: row.AssignDateTime,
  SetApplyUser: true,
  CustomerId: row.AssignProductCustomerId,
  Remark: row.AssignProductRemark,
  MaterialSupplier: row.AssignEntryMaterialSupplier ?? '',
  PurchaseOrderEntry_AllExtendAttr: row.AssignProductAllExtendAttr,
})
