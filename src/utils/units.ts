import { toast } from '@/host'
import { runCode, type FormulaResult } from './formula'
import { floatMul, formatNum, readNumber, showNumber } from './numbers'
import { deepCopy, type Row } from './records'
import { isId } from './text'

/** A unit of a material, as the material's `MaterialUnitList` holds it. */
export interface MaterialUnit {
  Id: string
  Nick: string
  IsMain?: boolean
  InventoryDefault?: boolean
  SalesDefault?: boolean
  PurchaseDefault?: boolean
  /** Main units per one of this unit. */
  Conversion?: number | string | null
  /** Computes the main quantity where the conversion floats. */
  Formula?: string | null
}
/** A unit among the `units` of a line; `suffix` tells what the line's quantity would be in main units. */
export interface UnitOption extends MaterialUnit {
  value: string
  label: string
  suffix?: string
  suffixNum?: number
}
/** What the fields of a line are called. */
export interface UnitFields {
  unit: string
  mUnit: string
  quantity: string
  mQuantity: string
}
type WithUnits<Line> = Omit<Line, 'units'> & { units: UnitOption[] }
type Material = { MaterialUnitList?: MaterialUnit[] | null }

/** The main unit of a material, and the unit that a new line starts with: the stock default before that of its kind. */
export function findMainUnit(material: Material, kind = 'Inventory') {
  const units = material.MaterialUnitList ?? []
  const first = units[0] ?? ({} as Partial<MaterialUnit>)
  if (units.length < 2) return { mainUnit: first, defaultUnit: first }
  const mainUnit = units.find((unit) => unit.IsMain) ?? first
  const defaultUnit =
    units.find((unit) => unit.InventoryDefault) ??
    units.find((unit) => (unit as unknown as Row)[`${kind}Default`]) ??
    mainUnit
  return { mainUnit, defaultUnit }
}

/**
 * The line's quantity in main units. A unit that is missing or given by its name is settled in the caller's line.
 * Fails with the message, which has been shown, when the unit's formula does or gives no finite number.
 */
export async function calcMainUnitQuantity(line: object, names: UnitFields): Promise<number> {
  try {
    return mainUnitQuantity(line, names)
  } catch (error) {
    toast(`公式计算出错! ${(error as Error).message}`)
    throw error
  }
}

/** The same at once; throws a formula's fault without a message. */
export function mainUnitQuantity(line: object, names: UnitFields): number {
  const row: Row = { ...line }
  const options = unitsOf(row)
  const quantity = formatNum(row[names.quantity])
  const mainQuantity = formatNum(row[names.mQuantity])

  const { unit, repaired } = findUnit(options, row[names.unit], row[names.mUnit])
  if (repaired !== undefined) {
    row[names.unit] = repaired
    Object.assign(line, { [names.unit]: repaired, [names.mQuantity]: quantity })
  }
  if (!unit || !quantity || unit.value === row[names.mUnit]) return quantity
  if (unit.Formula) return unrounded(calculate(unit.Formula, row, names.mQuantity), quantity)
  const conversion = readNumber(unit.Conversion)
  return conversion ? unrounded(floatMul(conversion, quantity), quantity) : mainQuantity
}

/**
 * The whole pieces that a quantity stands for, where it was rounded to four decimals or more: 2.4167 boxes of twelve are
 * 29 pieces, not 29.0004. Others stay as they are in `main` units.
 */
export function unrounded(main: number, quantity: number): number {
  const decimals = String(quantity).split('.')[1]?.length ?? 0
  const half = decimals < 4 ? 0 : Math.abs(main / quantity) / 10 ** decimals / 2
  const pieces = Math.round(main)
  return half && Math.abs(pieces - main) <= half + 1e-9 ? pieces : main
}

/**
 * A copy of the line whose unit options tell what its quantity would be in main units. Its own unit tells what the line
 * says, which was agreed, whatever that unit holds by now. With `repair`, its unit is settled instead, and its main
 * quantity follows. A unit whose formula fails has no such text.
 */
export async function updateUnitDropdownList<Line extends object>(
  line: Line,
  names: UnitFields,
  repair = false,
): Promise<WithUnits<Line>> {
  const result = deepCopy(line) as Row
  const options = unitsOf(result)
  const main = mainOf(options, result[names.mUnit])
  const digits = result[`${names.quantity}Digits`] as string | number | null | undefined
  const agreed = repair ? 0 : readNumber(result[names.mQuantity])

  const units = options.map((option): UnitOption => {
    try {
      const number =
        (option.value === result[names.unit] && agreed) ||
        mainUnitQuantity({ ...result, [names.unit]: option.value, [names.mQuantity]: 0 }, names)
      const text =
        option.value !== main?.value
          ? `(=${showNumber(formatNum(number, digits), 10, 'plain')} ${main?.label ?? ''})`
          : ''
      return { ...option, suffix: text, suffixNum: number }
    } catch {
      return { ...option, suffix: undefined, suffixNum: undefined }
    }
  })
  result.units = units
  if (repair) {
    const { unit, repaired } = findUnit(units, result[names.unit], result[names.mUnit])
    if (repaired !== undefined) result[names.unit] = repaired
    result[names.mQuantity] = unit ? unit.suffixNum : result[names.quantity] || 0
  }
  return result as WithUnits<Line>
}

/** The same, after the line has been given the units of its material. */
export const addUnitDropdownList = <Line extends object>(
  material: Material,
  line: Line,
  names: UnitFields,
  repair = false,
) => updateUnitDropdownList({ ...line, units: material.MaterialUnitList }, names, repair)

/** The row of a line's form in which its unit is chosen. */
export const genUnitRow = unitRow('单位', '_Unit')
/** The row of a line's form in which its main unit is chosen. */
export const genMUnitRow = unitRow('基本单位', '_MUnit')

const placeFields: UnitFields = {
  unit: 'StockBillEntryPlaceDetail_Unit',
  mUnit: 'StockBillEntryPlaceDetail_MUnit',
  quantity: 'StockBillEntryPlaceDetail_Quantity',
  mQuantity: 'StockBillEntryPlaceDetail_MQuantity',
}

/** The line's storage-place details with their main quantities, by the line's unit and attribute values. */
export function updatePlaceDetailsMQuantity(line: object, names = placeFields): Promise<Row[]> {
  const { PlaceDetails, ExtendAttr, StockBillEntry_Unit, StockBillEntry_MUnit, units } = line as Row
  const attributes = ((ExtendAttr ?? []) as Row[]).map((attribute) => [
    attribute.OrderExtendAttr_PId,
    attribute.OrderExtendAttr_Value,
  ])
  return Promise.all(
    ((PlaceDetails ?? []) as Row[]).map(async (detail) => {
      const quantity = detail[names.quantity] || 0
      const row = {
        units,
        [names.quantity]: quantity,
        [names.mQuantity]: quantity,
        [names.unit]: StockBillEntry_Unit,
        [names.mUnit]: StockBillEntry_MUnit,
        ...Object.fromEntries(attributes),
      }
      return { ...detail, [names.mQuantity]: await calcMainUnitQuantity(row, names) }
    }),
  )
}

/** The units of a line as options: materials name them by `Id` and `Nick`, and some documents by `value` and `label`. */
export const unitsOf = ({ units }: Row): UnitOption[] =>
  ((units ?? []) as Partial<UnitOption>[]).map((unit) => {
    const [id, name] = [unit.Id ?? unit.value, unit.Nick ?? unit.label]
    return { ...unit, Id: id!, Nick: name!, value: unit.value ?? id!, label: unit.label ?? name! }
  })
const mainOf = (options: UnitOption[], id: unknown) =>
  options.find((option) => option.value === id) ?? options[0]

/** The option of a line's unit. `repaired` is what the line's field must become when it is empty or a name. */
function findUnit(
  options: UnitOption[],
  unit: unknown,
  mainUnit: unknown,
): { unit?: UnitOption; repaired?: string } {
  const main = mainOf(options, mainUnit)
  const known = options.find((option) => option.value === unit)
  if (known || !main || isId(unit)) return { unit: known }
  if (!unit) return { unit: main, repaired: main.value }
  const name = String(unit).toLowerCase()
  const named = options.find((option) => option.label?.toLowerCase() === name)
  return { unit: named, repaired: (named ?? main).value }
}

function calculate(formula: string, row: Row, name: string): number {
  let result!: FormulaResult
  runCode(formula, row, (answer) => (result = answer))
  const calculated = result.calculatedRow[name]
  const quantity = typeof calculated === 'number' ? calculated : formatNum(calculated)
  const fault = result.errMsg || (Number.isFinite(quantity) ? '' : '结果不是有效的数字')
  if (fault) throw new Error(fault)
  return formatNum(quantity)
}

function unitRow(label: string, ending: string) {
  return <Props, Change>(
    prefix: string,
    units: Partial<UnitOption>[],
    inputProps: Props,
    change: Change,
    fieldName = prefix + ending,
  ) => ({
    label,
    type: 'select' as const,
    fieldName,
    options: units.map((unit) => ({
      ...unit,
      label: (unit.label ?? '') + (unit.suffix ?? '') || unit.Nick,
      value: unit.Id || unit.value,
    })),
    inputProps,
    inputEvents: { change },
  })
}
