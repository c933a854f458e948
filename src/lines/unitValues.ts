import { formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import {
  calcMainUnitQuantity,
  updatePlaceDetailsMQuantity,
  updateUnitDropdownList,
  type MaterialUnit,
  type UnitFields,
  type UnitOption,
} from '@/utils/units'

/**
 * What follows from a line's quantity and unit: the quantity in main units, the captions of the units, the storage
 * places. Formulas find the values of attributes under their ids. Where one fails, which it tells itself, or the unit
 * says nothing of the main one, there are 0 main units.
 */
export async function unitValues(line: Row, names: UnitFields, attributes: Row): Promise<Row> {
  const values: Row = {}
  if (line[names.unit])
    values[names.mQuantity] = await calcMainUnitQuantity(
      { ...line, ...attributes, [names.mQuantity]: 0 },
      names,
    ).catch(() => 0)
  values.units = await unitCaptions({ ...line, ...values }, names, attributes)
  if (Array.isArray(line.PlaceDetails) && line.PlaceDetails.length)
    await updatePlaceDetailsMQuantity({
      ...line,
      ExtendAttr: Object.entries(attributes).map(([id, value]) => ({
        OrderExtendAttr_PId: id,
        OrderExtendAttr_Value: value,
      })),
      StockBillEntry_Unit: line[names.unit],
      StockBillEntry_MUnit: line[names.mUnit],
    }).then(
      (places) => (values.PlaceDetails = places),
      () => {},
    )
  return values
}

/** The line's units, each with what its quantity would be in main units; its own with what the line says. */
export async function unitCaptions(line: Row, names: UnitFields, attributes: Row): Promise<UnitOption[]> {
  return (await updateUnitDropdownList({ ...line, ...attributes }, names)).units
}

/** The unit of a line as the line itself knows it: how many main units it holds follows from the quantities. */
export function ownUnit(line: Row, names: UnitFields): MaterialUnit {
  const { [names.unit]: Id, [`${names.unit}Nick`]: Nick } = line as Record<string, string>
  const Conversion = readNumber(line[names.mQuantity]) / readNumber(line[names.quantity]) || 1
  return { Id: Id!, Nick: Nick!, Conversion }
}

/**
 * A row of a list names the unit of its quantities. It is that of the line, also where its document says none, or has got
 * another one since.
 */
export function inNamedUnit(line: Row, names: UnitFields): Row {
  const { [`${names.unit}Nick`]: nick, [names.unit]: unit } = line
  const units = (line.units ?? []) as MaterialUnit[]
  const [own, named] = [units.find(({ Id }) => Id === unit), units.find(({ Nick }) => Nick === nick)]
  return nick && own !== named ? { ...line, [names.unit]: named?.Id ?? '', MaterialUnit: nick } : line
}

/** A line whose main quantity is what its unit tells, where nobody has said any. */
export async function withMainQuantity(line: Row, names: UnitFields, attributes: Row): Promise<Row> {
  if (readNumber(line[names.mQuantity]) || !readNumber(line[names.quantity])) return line
  const inMain = await inMainUnits(line, names, attributes)
  return { ...line, [names.mQuantity]: inMain(line[names.unit]) }
}

/** Tells what the line's quantity would be in main units, by the id of its unit; 0 where nobody can tell. */
export async function inMainUnits(line: Row, names: UnitFields, attributes: Row) {
  const units = await unitCaptions({ ...line, [names.mQuantity]: 0 }, names, attributes)
  return (unit: unknown) => units.find(({ value }) => value === unit)?.suffixNum ?? 0
}

/** How many of another unit the line's goods are; '' where nobody can tell. */
export async function countedIn(
  unit: unknown,
  line: Row,
  names: UnitFields,
  attributes: Row,
): Promise<number | ''> {
  const inMain = await inMainUnits({ ...line, [names.quantity]: 1 }, names, attributes)
  return formatNum(readNumber(line[names.mQuantity]) / inMain(unit)) || ''
}

/** How many of the line's present unit another one holds, 12 from pieces to boxes; `unknown` where nobody can tell. */
export async function unitWorth(
  line: Row,
  unit: unknown,
  names: UnitFields,
  attributes: Row,
  unknown = 1,
): Promise<number> {
  // with few decimals, or it would be taken for a rounded part, and count in whole pieces
  const some = { ...line, [names.quantity]: formatNum(line[names.quantity], 2) || 1 }
  const inMain = await inMainUnits(some, names, attributes)
  const worth = inMain(unit) / inMain(line[names.unit])
  return Number.isFinite(worth) && worth ? worth : unknown
}
