import { baseCurrency } from '@/config/currencies'
import { kinds } from '@/document/kinds'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { resultOf, rowsUntil, withCopies } from './measurements'

/** The type of inspections that workers make themselves, by which their plans are offered, too. */
export const selfInspected = '89475305-3471-4E28-A203-0C5EB5E159D0'

/** A worker inspects one piece of what he makes. It is submitted at once, and nothing of it has to be filled in. */
export const selfInspection = (process: Row): DocumentOptions => ({
  kind: kinds.inspection,
  opened: () => undefined,
  create: () => ({
    F_Id: '',
    Inspection_Name: '',
    Inspection_Type: '200200',
    Inspection_Direction: 1,
    Inspection_ExRate: 1,
    DecimalDigits: 2,
    Inspection_ApplyType: selfInspected,
    InspectionEntry_ApplyType: selfInspected,
    Inspection_DateTime: getShijian(),
    Inspection_Biller: '',
    Inspection_Receiver: '',
    Remark: '',
    Inspection_Currency: baseCurrency,
    Attachment: [],
    Details: [inspectedPiece(process)],
  }),
  body: (record: DocumentRecord) => ({ ...record, Details: record.Details!.map(judgedPiece) }),
  leavesAfter: 1000,
})

const inspectedPiece = (process: Row): Row => ({
  InspectionEntry_ApplyName: process.AssignCraft_Name,
  InspectionEntry_ApplyType: selfInspected,
  Inspection_ApplyType: selfInspected,
  InspectionEntry_Material: process.AssignProductMaterialId,
  MaterialName: process.AssignProductMaterialName,
  MaterialNick: process.AssignProductMaterialNick,
  InspectionEntry_Specifications: process.AssignProductMaterialSpecifications,
  InspectionEntry_Unit: process.AssignProduct_Unit,
  InspectionEntry_Process: process.AssignProductCraftProcess,
  InspectionEntry_ProcessName: process.AssignProductCraftProcessName,
  InspectionEntry_ProcessNick: process.AssignProductCraftProcessNick,
  InspectionEntry_WaitQuantity: process.AssignProductCraftPlanQuantity,
  InspectionEntry_Quantity: 1,
  InspectionEntry_MQuantity: 1,
  InspectionEntry_Reluctant: 0,
  InspectionEntry_SerialCount: 1,
  InspectionEntry_Plan: '',
})

/** A single measurement out of its limits makes it a bad piece. */
function judgedPiece(line: Row): Row {
  const Actuals = withCopies(rowsUntil(line))
  const isBad = Actuals.some((row) => resultOf(row) === 2)
  return {
    ...line,
    Actuals,
    InspectionEntry_Result: isBad ? '2' : '1',
    InspectionEntry_Qualified: isBad ? 0 : 1,
    InspectionEntry_Unqualified: isBad ? 1 : 0,
  }
}
