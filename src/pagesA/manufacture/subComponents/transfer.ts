import { floatAdd, floatSub, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { outOf, sendable, type Place, type Process } from './process'
import { earlierFields, type Earlier } from './workReport'

/**
 * 转出 and 转入: pieces go to a supplier, and come back.
 *
 *   beginTransfer, continueTransfer, editTransfer   opened, made from an earlier report, changed
 *   transferFault, transferRecord                   why one can't be sent, and what is sent
 */

/** The line of a transfer, with all that can go out or come back. */
export function beginTransfer(
  kind: 'out' | 'in',
  process: Process,
  { user }: Place,
  batch: unknown = '',
): Row {
  const back = outOf(process)
  const { AssignProductMaterialName, AssignProductMaterialNick, AssignProductMaterialSpecifications } =
    process
  return {
    ...process,
    // the line gets an id of its own
    F_Id: undefined,
    Process_Nick: process.AssignProductCraftProcessNick,
    ReportEntryDeadline: process.AssignDate,
    ReportEntry_Deadline: process.AssignDate,
    ReportEntryPlanQuantity: process.AssignProductCraftPlanQuantity,
    ReportEntry_PlanQuantity: process.AssignProductCraftPlanQuantity,
    ReportEntry_Assign: process.AssignId,
    ReportEntry_AssignCraft: process.AssignProductCraftId,
    ReportEntry_AssignName: process.AssignName,
    ReportEntry_AssignProduct: process.AssignProductId,
    ReportEntry_AssignProductMaterialName: AssignProductMaterialName,
    ReportEntry_AssignProductName: AssignProductMaterialName,
    ReportEntry_AssignProductMaterialNick: AssignProductMaterialNick,
    ReportEntry_AssignProductNick: AssignProductMaterialNick,
    ReportEntry_AssignProductMaterialSpecifications: AssignProductMaterialSpecifications,
    ReportEntry_AssignProductSpecifications: AssignProductMaterialSpecifications,
    ReportEntry_Biller: process.AssignBiller,
    ReportEntry_Employee: user.UserId,
    ReportEntry_IsOts: true,
    ReportEntry_Material: process.AssignProductMaterialId,
    ReportEntry_Process: process.AssignProductCraftProcess,
    ReportEntry_ProcessName: process.AssignProductCraftProcessName,
    ReportEntry_ProcessNick: process.AssignProductCraftProcessNick,
    ReportEntry_Supplier: process.AssignProductCraftSupplier,
    Supplier_Nick: process.AssignProductCraftSupplierNick,
    SalesOrder_Name: null,
    Sort: 0,
    ...(kind === 'out'
      ? {
          ReportEntry_Quantity: 0,
          ReportEntry_Qualified: 0,
          ReportEntry_Receive: process.AssignProductCraftHold,
          ReportEntry_BatchNo: '',
          ReportEntry_Unit: process.AssignCraft_Unit,
          ReportEntry_UnitNick: process.AssignCraft_UnitNick,
        }
      : {
          ReportEntry_Quantity: back,
          ReportEntry_Qualified: back,
          ReportEntry_Scrap: 0,
          ReportEntry_Receive: 0,
          ReportEntry_BatchNo: batch,
        }),
  }
}

/** A transfer that sends on the pieces of an earlier report. */
export const continueTransfer = (line: Row, earlier: Earlier): Row => ({ ...line, ...earlierFields(earlier) })

/**
 * A line that comes back: defective pieces are taken off the good ones where both would be more than is out. A smaller
 * number stays, and the rest is still with the supplier.
 */
export function editTransfer(line: Row, changes: Row): Row {
  const typed = [...((line.typed as string[] | undefined) ?? []), ...Object.keys(changes)]
  const next: Row = { ...line, ...changes, typed }
  if (!('ReportEntry_Qualified' in changes || 'ReportEntry_Scrap' in changes)) return next
  const goodAtMost =
    'ReportEntry_Qualified' in changes || line.goodAtMost === undefined
      ? Math.max(readNumber(next.ReportEntry_Qualified), 0)
      : readNumber(line.goodAtMost)
  const defective = Math.max(readNumber(next.ReportEntry_Scrap), 0)
  const out = outOf(line)
  const good = goodAtMost > out ? goodAtMost : Math.min(goodAtMost, Math.max(floatSub(out, defective), 0))
  return {
    ...next,
    // fewer defective ones may be typed next
    goodAtMost,
    ReportEntry_Quantity: floatAdd(good, defective),
    ReportEntry_Qualified: good,
    ReportEntry_Scrap: defective,
  }
}
/** Why pieces can't be sent out, or taken back. */
export function transferFault(kind: 'out' | 'in', line: Row): string | undefined {
  if (kind === 'out') {
    const [quantity, most] = [readNumber(line.ReportEntry_Receive), sendable(line)]
    if (quantity <= 0) return '请填写数量'
    return quantity > most ? `最多可转出${most}` : undefined
  }
  const [quantity, most] = [readNumber(line.ReportEntry_Quantity), outOf(line)]
  if (!quantity) return '请填写实做数'
  if (quantity > most) return `最多可转入${most}`
  if (!line.Supplier_Nick) return '请填写委外供应商'
}

/** The record of a transfer. */
export const transferRecord = (kind: 'out' | 'in', line: Row, { station }: Place): Row => ({
  Details: [
    {
      ...line,
      goodAtMost: undefined,
      typed: undefined,
      earlier: undefined,
      ...(kind === 'in' && station && { ReportEntry_UserNumber: 1 }),
    },
  ],
  Report_Status: '11500',
  Report_Type: kind === 'out' ? 2 : 3,
})
