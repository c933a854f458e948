/*
 * Turns listed lines of purchase applications into lines for a purchase order. Each row is first
 * renamed to the order's fields, and what is still to be bought is then worked out on the renamed
 * line, in its own unit and in the main one. Ids and names of the application are kept as the link
 * back.
 */
import { departmentOf } from '@/api/names'
import { leftInMainUnit, leftToBuy, purchaseApply } from '@/lines/kinds/purchaseApply'
import { purchaseOrder } from '@/lines/kinds/purchaseOrder'
import { renameRow } from '@/lines/renameRow'
import type { Row } from '@/utils/records'

/** Rows of the list of applied lines as the page of a purchase order takes them: what of each is still to be bought. */
export const applyOrder = (rows: readonly Row[]): Row[] =>
  rows.map((row) => {
    const line = renameRow(row, purchaseApply.prefix, purchaseOrder.prefix)
    const open = leftToBuy(line, purchaseOrder.prefix)
    // The renamed fields are spread first so that those below replace them: 20 applied for with 5
    // bought goes on as 15.
    return {
      ...line,
      MaterialDataStr: ['MaterialName', 'MaterialNick', 'Specifications']
        .map((ending) => line[`PurchaseOrderEntry_${ending}`])
        .filter(Boolean)
        .join(' '),
      MaterialUnit: line.PurchaseOrderEntry_UnitNick ?? '',
      MaterialMUnit: line.PurchaseOrderEntry_MUnitNick ?? '',
      PurchaseOrderEntry_Quantity: open,
      PurchaseOrderEntry_MQuantity: leftInMainUnit(line, purchaseOrder.prefix),
      PurchaseOrderEntry_Department:
        departmentOf(line.PurchaseOrderEntry_Department, line.PurchaseOrderEntry_DepartmentNick) ?? '',
      PurchaseOrderEntry_PurchaseApply: row.PurchaseApplyId ?? '',
      PurchaseOrderEntry_PurchaseApplyEntry: line.PurchaseOrderEntry_Id,
      PurchaseOrderEntry_PurchaseApplyEntryUnPurchaseQuantity: open,
      PurchaseOrderEntry_PurchaseApplyName: row.PurchaseApplyName,
    }
  })
