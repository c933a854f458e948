import { attributesOf, attributeValues } from '@/lines/attributes'
import type { LineNumbers } from '@/lines/lineFault'
import { unitValues } from '@/lines/unitValues'
import { unitsPerMain } from '@/record/storeFields'
import type { ChoiceOf } from '@/selection/pickers'
import type { SelectItem } from '@/store'
import { getShijian } from '@/utils/dates'
import { floatMul, formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { findMainUnit, type UnitFields } from '@/utils/units'

// A product of a production order: how it comes from its material, and what follows from its numbers.

export interface Bill extends Row {
  BillOfMaterial_Name?: string
  /** The bill is written for so many pieces. */
  BillOfMaterial_Dosage?: number
  Details?: Row[] | null
}
type Route = Partial<ChoiceOf<'craft'>>

/** What may be typed of a product, and of its materials: of some none is needed. */
export const productNumbers: LineNumbers = { prefix: 'AssignProduct' }
export const materialNumbers: LineNumbers = { prefix: 'AssignEntry', mayBeNone: true, hasUnits: true }

/** Until the server gives a new row its own id. */
const newId = () => Math.random()

/** The product that a chosen material becomes, with the steps of a route and the materials of a bill. */
export function productOf(
  material: ChoiceOf<'material'>,
  route: Route | undefined,
  bill: Bill | undefined,
  processes: readonly SelectItem[],
): Row {
  const { Id: unit = '', Nick: unitNick = '' } = findMainUnit(material).mainUnit
  const now = getShijian()
  const { MaterialName, MaterialNick, MaterialSpecifications } = material
  const product: Row = {
    F_Id: newId(),
    AssignProduct_Material: material.MaterialId,
    AssignProduct_Specifications: MaterialSpecifications,
    Material_Icon: material.MaterialIcon,
    // its label may be the name alone, which other sizes have, too
    MaterialDataStr: [MaterialName, MaterialNick, MaterialSpecifications].filter(Boolean).join(' '),
    AssignProduct_StartTime: now,
    AssignProduct_Deadline: now,
    AssignProduct_Unit: unit,
    AssignProductUnitNick: unitNick,
    AssignProduct_MUnit: unit,
    AssignProductMUnitNick: unitNick,
    AssignProduct_Quantity: 0,
    AssignProduct_MQuantity: 0,
    AssignProduct_BatchNo: '',
    AssignProduct_Customer: '',
    units: material.MaterialUnitList ?? [],
    BomNick: bill?.BillOfMaterial_Name,
    Children: bill?.Details?.map((row) => materialOf(row, bill)),
  }
  return { ...product, ...(route && routed(product, route, processes)) }
}

/** What a route gives to a product: its name and its steps. */
export const routed = (product: Row, route: Route, processes: readonly SelectItem[]): Row => ({
  CraftNick: route.Craft_Nick || route.Craft_Name,
  Crafts: route.Details?.map((step): Row => {
    const { CraftEntry_Process: process, CraftEntry_Stime: time = 0 } = step
    const nick = step.CraftEntry_Nick
    return {
      ...step,
      F_Id: newId(),
      AssignCraft_AssignProduct: product.AssignProduct_Material,
      AssignCraft_SourceEntry: step.F_Id,
      AssignCraft_CraftEntry: step.AssignCraft_CraftEntry ?? '',
      AssignCraft_Craft: step.AssignCraft_Craft ?? '',
      AssignCraft_Process: process,
      AssignCraft_Name: step.CraftEntry_Name,
      AssignCraft_Nick: nick,
      label: nick,
      ProcessNick: processes.find(({ value }) => value === process)?.label ?? nick,
      AssignCraft_IsLast: step.CraftEntry_IsLast ?? false,
      AssignCraft_IsOts: step.CraftEntry_Ots ?? false,
      AssignCraft_Supplier: step.CraftEntry_Supplier,
      Process_Supplier: step.CraftEntry_Supplier,
      AssignCraft_Unit: product.AssignProduct_MUnit,
      units: product.units,
      AssignCraft_Dosage: step.CraftEntry_Dosage,
      AssignCraft_Stime: time,
      Capacity: readNumber(time) ? (1 / readNumber(time)).toFixed(6) : 0,
      AssignCraft_PlanQuantity: 0,
      AssignCraft_Bypcs: step.CraftEntry_Bypcs,
      AssignCraft_Bytime: step.CraftEntry_Bytime,
    }
  }),
})

/** A material as a bill names it. How much is needed follows once somebody says how many are to be made. */
function materialOf(row: Row, { BillOfMaterial_Dosage: pieces }: Bill): Row {
  const attributes = attributesOf(row, 'BillOfMaterialEntry').map((one) => ({ ...one, F_Id: '' }))
  return {
    ...attributeValues(row, 'BillOfMaterialEntry'),
    F_Id: newId(),
    MaterialDataStr: row.Material_FullName,
    AssignEntry_Material: row.BillOfMaterialEntry_Material,
    AssignEntry_Unit: row.BillOfMaterialEntry_Unit,
    AssignEntry_IsMain: row.BillOfMaterialEntry_IsMain,
    AssignEntry_Auto: row.BillOfMaterialEntry_Auto || false,
    // exact, since a stored order no longer knows its bill
    AssignEntry_Dosage: readNumber(row.BillOfMaterialEntry_Dosage) / (readNumber(pieces) || 1),
    AssignEntry_ScrapRate: row.BillOfMaterialEntry_ScrapRate,
    AssignEntry_QuantityDigits: 6,
    AssignEntry_Quantity: 0,
    AssignEntry_MQuantity: 0,
    AssignEntry_Total: 0,
    AssignEntry_MTotal: 0,
    AssignEntry_Process: row.BillOfMaterialEntry_Process,
    AssignEntry_AllExtendAttr: row.BillOfMaterialEntry_AllExtendAttr,
    ExtendAttr: attributes,
    Remark: row.Remark,
  }
}

/** What changes with the planned quantity of a product: all that it needs. */
export async function planProduct(product: Row, quantity: number): Promise<Row> {
  const materials = (product.Children ?? []) as Row[]
  const planned = readNumber(product.AssignProduct_MQuantity)
  /** How much one product needs. Where none is told: one when the first are planned, later as much as before. */
  const dosageOf = ({ AssignEntry_Dosage: dosage, AssignEntry_Quantity: needed }: Row) =>
    readNumber(dosage) || (planned ? readNumber(needed) / planned : 1)
  return {
    AssignProduct_MQuantity: quantity,
    AssignProduct_Quantity: floatMul(unitsPerMain(product, 'AssignProduct'), quantity),
    Children: await Promise.all(
      materials.map(async (line) => {
        const needed = floatMul(dosageOf(line), quantity)
        return { ...line, ...(await counted(line, { AssignEntry_Quantity: needed })) }
      }),
    ),
  }
}

/**
 * What changes with a material's dosage, quantity, scrap rate or unit, where so many of the product are planned. In
 * another unit it is as many.
 */
export async function editMaterial(line: Row, changes: Row, planned: number): Promise<Row> {
  const { AssignEntry_Dosage: dosage, AssignEntry_Quantity: quantity } = changes
  const values = await counted(line, {
    ...changes,
    ...(dosage !== undefined && { AssignEntry_Quantity: floatMul(planned, dosage) }),
    ...(quantity !== undefined && planned && { AssignEntry_Dosage: readNumber(quantity) / planned }),
  })
  // what was typed stays
  return { ...values, ...changes }
}

/** A material's quantity with the scrap on top, and both in main units. Only what comes out is rounded. */
async function counted(line: Row, changes: Row): Promise<Row> {
  const { AssignEntry_Quantity: quantity, AssignEntry_ScrapRate: scrap } = { ...line, ...changes }
  const isSameTotal = 'AssignEntry_Unit' in changes
  const total = floatMul(quantity, floatMul(100 + readNumber(scrap), 0.01))
  const whole = { ...changes, ...(!isSameTotal && { AssignEntry_Total: total }) }
  const attributes = attributeValues(line, 'AssignEntry')
  const [needed, withScrap] = await Promise.all(
    [fields('Quantity', 'MQuantity'), fields('Total', 'MTotal')].map((names) =>
      unitValues({ ...line, ...whole }, names, attributes),
    ),
  )
  const values: Row = { ...whole, ...withScrap, ...needed }
  for (const ending of ['Quantity', 'MQuantity', 'Total', 'MTotal']) {
    const field = `AssignEntry_${ending}`
    if (field in values) values[field] = formatNum(values[field], 6)
  }
  return values
}

const fields = (quantity: string, mQuantity: string): UnitFields => ({
  unit: 'AssignEntry_Unit',
  mUnit: 'AssignEntry_MUnit',
  quantity: `AssignEntry_${quantity}`,
  mQuantity: `AssignEntry_${mQuantity}`,
})
