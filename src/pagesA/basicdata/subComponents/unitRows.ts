import type { Option } from '@/component/field-row/fieldItem'
import type { MasterRecord } from '@/record/useRecordPage'
import type { Row } from '@/utils/records'

/** A unit in which a material is counted; the first row has the main one, and the others say how many of it they make. */
export interface MaterialUnit extends Row {
  F_Id?: string
  Material_Id?: string
  Unit_Id?: string
  Unit_Nick?: string
  /** The main unit. */
  Unit_ToUnit?: string
  /** 1: always the same rate, 2: by a formula. */
  Unit_ConvertType?: 1 | 2
  Unit_Conversion?: number | ''
  Unit_Formula?: string | null
  Sort?: number
}

/** What a unit is proposed for. Each has one unit at most. */
const usages = [
  'Unit_Sales',
  'Unit_Purchase',
  'Unit_Manufacture',
  'Unit_StockBill',
  'Unit_Inventory',
] as const

export const isMain = ({ Unit_Id, Unit_ToUnit }: MaterialUnit) => !!Unit_ToUnit && Unit_ToUnit === Unit_Id

/** The row of a material's main unit. */
export const mainRow = ({ F_Id }: MasterRecord, { value, label }: Option): MaterialUnit => ({
  F_Id: '',
  Material_Id: F_Id,
  Unit_Id: String(value),
  Unit_ToUnit: String(value),
  Unit_Nick: label,
  Unit_ConvertType: 1,
  Unit_Conversion: 1,
  Unit_Formula: null,
  Unit_Barcode: '',
  ...Object.fromEntries(usages.map((usage) => [usage, false])),
  Unit_IsDefault: false,
  Sort: 0,
})

/** The rows with one that was edited, or with a new one at the end. What it is used for now, no other unit is. */
export function withUnit(
  rows: readonly MaterialUnit[],
  unit: MaterialUnit,
  at = rows.length,
): MaterialUnit[] {
  const taken = Object.fromEntries(usages.filter((usage) => unit[usage]).map((usage) => [usage, false]))
  const others = rows.map((row, i) => (i === at ? { ...row, ...unit } : { ...row, ...taken }))
  return [...others, ...(at < rows.length ? [] : [unit])].map((row, Sort) => ({ ...row, Sort }))
}

/** What is wrong with a unit, in the words of the page. Without a rate, ten boxes would be no pieces. */
export function faultOfUnit({ Unit_Id, Unit_ConvertType, Unit_Conversion, Unit_Formula }: MaterialUnit) {
  if (!Unit_Id) return '请选择单位'
  if (!Unit_ConvertType) return '请选择换算类型'
  if (Number(Unit_Conversion) > 0 || (Unit_ConvertType === 2 && Unit_Formula)) return
  return '请输入换算率'
}
