/** An attribute of a family of materials. */
export interface FamilyEntry {
  /** The field of a stock row that has its value. */
  rowId: string
  FamilyId: string
  FamilyEntryId: string
  FamilyEntryNick: string
  FamilyEntryDataType: 'NVarChar' | 'Decimal' | 'INT' | 'Bit' | 'DropDown'
  /** Where the options of a "DropDown" come from. */
  FamilyEntryDataSourceUrlPath?: string | null
  /** 1: each material has its own fixed value; 2: entered on each document line. */
  FamilyEntryPropertyType: 1 | 2
  /** Counts in stock accounting, so a line must have a value. */
  FamilyEntryPropertyIsInventory: boolean
  FamilyEntrySort: number
}
/** The value that a material has for a basic attribute. */
export interface MaterialProperty {
  MaterialId: string
  /** A `FamilyEntryId`. */
  PropertyId: string
  PropertyValue: string
}
/** What the attributes need of a material. */
export interface AttrMaterial {
  value: string
  MaterialFamily?: string | null
}
export type ExtendAttr = ReturnType<typeof genExtendAttrs>[number]

/** The extended-attribute rows of a new document line: one for each attribute of the material's family. */
export function genExtendAttrs(
  material: AttrMaterial,
  entries: FamilyEntry[] | null | undefined,
  properties: MaterialProperty[] | null | undefined,
) {
  const own = (properties ?? []).filter((property) => property.MaterialId === material.value)
  const value = ({ FamilyEntryPropertyType: type, FamilyEntryId: id }: FamilyEntry) =>
    type === 1 ? (own.find((property) => property.PropertyId === id)?.PropertyValue ?? '') : ''
  return (entries ?? [])
    .filter((entry) => entry.FamilyId === material.MaterialFamily)
    .map((entry) => ({
      F_Id: '',
      OrderExtendAttr_Order: '',
      OrderExtendAttr_Material: material.value,
      OrderExtendAttr_PId: entry.FamilyEntryId,
      OrderExtendAttr_Category: entry.FamilyId,
      OrderExtendAttr_Name: entry.FamilyEntryNick,
      OrderExtendAttr_Format: entry.FamilyEntryDataType,
      OrderExtendAttr_Type: entry.FamilyEntryPropertyType,
      OrderExtendAttr_Value: value(entry),
      OrderExtendAttr_CalcInventory: entry.FamilyEntryPropertyIsInventory,
      Sort: entry.FamilyEntrySort,
      displayFormat: entry.FamilyEntryDataType,
      source: entry.FamilyEntryDataSourceUrlPath,
      ...(entry.FamilyEntryDataType === 'DropDown' && { labelInValue: true, allowClear: true }),
    }))
}
