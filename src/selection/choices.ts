import type { SelectItem } from '@/store'
import type { Row } from '@/utils/records'

// What the pickers hand over, by the fields that their callers read.

export interface Supplier extends Row {
  rowId: string
  /** Its code. */
  Name: string
  Nick: string
}
export interface DictionaryItem extends Row {
  F_Id: string
  Dictionary_Nick: string
}
export interface Material extends Row {
  MaterialId: string
  MaterialName: string
  MaterialNick: string
  MaterialSpecifications: string
  MaterialUnitList: Unit[] | null
}
export interface Unit extends SelectItem {
  Id: string
  Nick: string
  Conversion: number
  IsMain: boolean
}
/** Stock of one batch at one place. */
export interface Batch extends Row {
  InventoryBatchNo: string
  InventoryStockId: string
  InventoryStockName: string
  InventoryStockNick: string
  InventoryPlaceId: string
  InventoryPlaceName: string
  InventoryPlaceNick: string
  InventoryQuantity: number
  InventoryUnitNick: string
  InventoryAvailable: number | null
  InventoryOccupy: number | null
}
/** A storage place of a document's line. */
export interface PlaceRow extends Row {
  value?: string
  label?: string
  StockBillEntryPlaceDetail_PlaceId: string
  /** A number as it was typed. */
  StockBillEntryPlaceDetail_Quantity: string | number
  StockBillEntryPlaceDetail_Nick?: string
}
export interface Substitute extends Row {
  Material_Id: string
  Material_Name: string
  Material_Nick: string
  Material_Specifications: string
  Material_Rate: number
  Inventory_Quantity?: number
}
/** A process route; the steps come with the whole record. */
export interface Craft extends Row {
  Craft_Id: string
  Craft_Name: string
  Craft_Nick?: string
  Details?: CraftStep[]
}
interface CraftStep extends Row {
  CraftEntry_Process: string
  CraftEntry_StationPCSPrice?: number
  CraftEntry_StationTimePrice?: number
  CraftEntry_Stime?: number
  Remark?: string
}
/** A line of a work report. */
export interface ReportEntry extends Row {
  F_Id: string
  ReportEntry_Id: string
  ReportEntry_Hold: number
  ReportEntry_Quantity: number
  ReportEntry_BatchNo?: string
  ParentReportEntry_BatchNo?: string
  Process_Name: string
  Process_Nick: string
}
export interface StationType extends SelectItem {
  F_Id: string
  StationType_Nick: string
}
export interface InspectionPlan extends Row {
  Plan_Id: string
  Plan_Name: string
  Plan_Version?: string
  Plan_Product?: string
  Material_Name?: string
  Material_Nick?: string
  Material_Specifications?: string
}
export interface Phrase {
  /** The field that it is for. */
  name: string
  value: string
}
