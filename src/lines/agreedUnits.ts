import { formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import type { UnitFields } from '@/utils/units'
import { agreedFor, orderedWeight, pricedFor, pricedWorth, type AgreedUnit } from './pricing'
import { inMainUnits } from './unitValues'

// Prices are agreed for a unit. Goods that are received or sent may be counted in another one, or weighed, and cost the
// same then.

/** How many main units one of the line's unit is by itself; 0 where nobody can tell. */
async function heldByUnit(line: Row, names: UnitFields, attributes: Row): Promise<number> {
  // with few decimals, or it would be taken for a rounded part, and count in whole pieces
  const quantity = formatNum(line[names.quantity], 2) || 1
  const inMain = await inMainUnits({ ...line, [names.quantity]: quantity }, names, attributes)
  return Number((inMain(line[names.unit]) / quantity).toPrecision(12))
}

/** The same by what the line says of its goods. */
function heldByGoods(line: Row, names: UnitFields): number {
  const held = readNumber(line[names.mQuantity]) / readNumber(line[names.quantity])
  return Number.isFinite(held) ? held : 0
}

/**
 * The unit for which the prices of a line were agreed: what it remembers, or else its own one. That held as much as the line
 * says, though it may have been corrected since; nothing where nobody can tell how much that is.
 */
export async function agreedUnit(
  line: Row,
  names: UnitFields,
  attributes: Row,
): Promise<AgreedUnit | undefined> {
  const known = agreedFor(line)
  if (known) return known
  const own = await heldByUnit(line, names, attributes)
  const now = own && (await inMainUnits(line, names, attributes))(line[names.unit])
  const said = readNumber(line[names.mQuantity])
  // both quantities may be rounded to four decimals
  const isCorrected = !!now && !!said && Math.abs(said - now) > 0.00005 * (own + 1) + 1e-9
  const main = isCorrected ? (own * said) / now : own || orderedWeight(line) || heldByGoods(line, names)
  return main ? { unit: line[names.unit], main } : undefined
}

/**
 * How many of the agreed unit one of the line's unit is: by that unit itself, else by what the goods weigh, else as many as
 * before, until somebody can tell.
 */
export async function agreedUnits(
  line: Row,
  agreed: AgreedUnit | undefined,
  names: UnitFields,
  attributes: Row,
): Promise<number> {
  if (line[names.unit] === agreed?.unit) return 1
  const held = agreed && ((await heldByUnit(line, names, attributes)) || heldByGoods(line, names))
  return held ? held / agreed!.main : pricedWorth(line)
}

/**
 * How the prices of a line, which are for the `agreed` unit, follow an edit that has made `edited` of it: they change by
 * `worth`, and the line remembers what they are for.
 */
export async function followUnits(
  line: Row,
  edited: Row,
  agreed: AgreedUnit | undefined,
  names: UnitFields,
  attributes: Row,
) {
  const worth = await agreedUnits(edited, agreed, names, attributes)
  return { worth: worth / pricedWorth(line), ...pricedFor(line, agreed, worth) }
}
