import type { Row } from '@/utils/records'

export interface SelectItem extends Row {
  value: string
  label: string
}

// The lists of base data, by the fields that pages read.

export interface Department extends Row {
  DepartmentId: string
  DepartmentNick: string
  DepartmentIsWorkshop?: boolean
}
export interface Currency extends SelectItem {
  ExRate: number
  /** The base currency. */
  StandardCoin: boolean
  Symbol: string
  DecimalDigits?: number
}
export interface Warehouse extends SelectItem {
  StockId: string
  StockNick: string
  EnablePlace?: boolean
  PlaceList?: SelectItem[]
}
/** A member of the staff. */
export interface Employee extends SelectItem {
  IsEnabled?: boolean
}
export interface Supplier extends Row {
  F_Id: string
  Supplier_Nick: string
}
export interface Customer extends Row {
  F_Id: string
  Customer_Nick: string
}
/** A settlement term. */
export interface Period extends Row {
  F_Id: string
  Interval_Name: string
  Interval_Nick: string
}
export interface Project extends Row {
  F_Id: string
  Project_Nick: string
}
export interface Station extends Row {
  F_Id: string
  Station_Name: string
  Station_Nick: string
}
export interface Role extends Row {
  RoleId: string
  RoleNick: string
}
/** An item of income or expense. */
export interface FeeType extends Row {
  rowId: string
  FeeType_Name: string
  FeeType_Nick: string
  /** The subject that it belongs to. */
  FeeType_Account?: string
  AccountName?: string
  AccountNick?: string
}
export interface MaterialCategory extends Row {
  CategoryId: string
  /** Its code. */
  CategoryName: string
  CategoryNick: string
  /** The ids of those above it, joined by ","; the last one is its parent. */
  CategoryParent: string
  /** The first of those ids; empty at the top level. */
  CategoryRoot: string
  CategoryFamily: string
}
export interface InspectionPlan extends Row {
  Plan_Id: string
  Plan_Name: string
}
