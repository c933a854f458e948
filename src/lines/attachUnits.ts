import { baseList, dictionary } from '@/api/lists'
import { $api } from '@/api/modules'
import { ifPermitted, needed, type Part } from '@/api/part'
import { isBlank } from '@/component/data-select/choice'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import type { MaterialUnit, UnitFields } from '@/utils/units'
import { unitFields, type LineKind } from './lineKind'
import { quotedIn, quotesOf } from './linePrice'
import { ownUnit } from './unitValues'

/** The materials of lines with their units, by one request. */
export async function materialsOf(
  { prefix }: Pick<LineKind, 'prefix'>,
  lines: readonly Row[],
): Promise<Row[]> {
  const Materials = [...new Set(lines.map((line) => line[`${prefix}_Material`]).filter(Boolean))]
  if (!Materials.length) return []
  return (await $api.material.getMaterialByKeyword({ NeedProperties: true, Materials })).list
}

/**
 * Gives the lines of a document what their cards and their editor need: the units of their materials, whether their
 * quotes include the tax, and the names that they lack.
 */
export async function attachUnits(
  kind: Pick<LineKind, 'prefix'>,
  lines: readonly Row[],
  {
    made,
    part = needed,
    asked = materialsOf(kind, lines),
    mayLack = false,
  }: {
    /** Further fields that a line may lack, by its material. */
    made?: LineKind['made']
    part?: Part
    /** The materials, where others need them, too. */
    asked?: Promise<Row[]>
    /**
     * Who may not read materials does without their units. Not where these say how much a typed quantity is: 3 boxes of
     * 12 would count as 3 pieces.
     */
    mayLack?: boolean
  } = {},
): Promise<Row[]> {
  const { prefix } = kind
  if (!lines.some((line) => line[`${prefix}_Material`])) return [...lines]
  const [found, warehouses] = await Promise.all([
    part('物料资料', mayLack ? ifPermitted(asked, []) : asked, []),
    // for a name alone
    baseList('stockList').then(undefined, () => []),
  ])
  const materials = new Map(found.map((material) => [material.value, material]))
  const attached = lines.map((line): Row => {
    const known = materials.get(line[`${prefix}_Material`])
    const material = known ?? {}
    const { MaterialName = '', MaterialNick = '', MaterialSpecifications = '' } = material
    const units = unitsOf(material, line, unitFields(kind))
    const nickOf = (unit: string) => units.find(({ Id }) => Id === line[`${prefix}_${unit}`])?.Nick ?? ''
    const names = {
      MaterialDataStr: [MaterialName, MaterialNick, MaterialSpecifications].filter(Boolean).join(' '),
      MaterialName,
      MaterialNick,
      [`${prefix}_UnitNick`]: nickOf('Unit'),
      [`${prefix}_MUnitNick`]: nickOf('MUnit'),
      ...made?.(material),
    }
    const lacking = Object.entries(names).filter(([name]) => isBlank(line[name]))
    const whole: Row = { ...line, ...Object.fromEntries(lacking) }
    const { [`${prefix}_Stock`]: stock, Stock_Nick } = whole
    return {
      ...whole,
      ...(known ? quotesOf(known) : quotedIn(line, prefix)),
      units,
      MaterialUnit: nickOf('Unit') || whole[`${prefix}_UnitNick`],
      Stock_Nick: warehouses.find(({ value }) => value === stock)?.label ?? ((stock && Stock_Nick) || ''),
    }
  })
  return withUnitNames(kind, attached, part)
}

/** The names of units that neither the line nor its material has. */
async function withUnitNames(kind: Pick<LineKind, 'prefix'>, lines: Row[], part: Part): Promise<Row[]> {
  const { unit, mUnit } = unitFields(kind)
  if (lines.every((line) => line[`${unit}Nick`] || !line[unit])) return lines
  const entries = await part('计量单位', ifPermitted(dictionary('PSIMaterial_Unit'), []), [])
  const nameOf = (nick: unknown, id: unknown) => nick || entries.find(({ value }) => value === id)?.label
  return lines.map((line) => ({
    ...line,
    [`${unit}Nick`]: nameOf(line[`${unit}Nick`], line[unit]),
    [`${mUnit}Nick`]: nameOf(line[`${mUnit}Nick`], line[mUnit]),
    units: (line.units as MaterialUnit[]).map((own) => ({ ...own, Nick: nameOf(own.Nick, own.Id) })),
  }))
}

/**
 * The units of a material. Where it is left out, or has that of a stored line no more, the line tells what it was counted
 * in.
 */
function unitsOf({ MaterialUnitList }: Row, line: Row, names: UnitFields): MaterialUnit[] {
  const units = (MaterialUnitList ?? []) as MaterialUnit[]
  const { F_Id, [names.unit]: unit, [names.mUnit]: main, [`${names.mUnit}Nick`]: nick } = line
  const isKnown = (id: unknown) => units.some(({ Id }) => Id === id)
  const isStored = typeof F_Id === 'string' && !!F_Id
  const isTold = isStored && !!unit && !!main && !!readNumber(line[names.mQuantity])
  if (isKnown(unit) || !isTold) return units
  const mainUnit = { Id: String(main), Nick: String(nick ?? ''), IsMain: true, Conversion: 1 }
  return [...units, ...(isKnown(main) ? [] : [mainUnit]), ...(unit === main ? [] : [ownUnit(line, names)])]
}
