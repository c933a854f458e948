import { isBlank } from '@/component/data-select/choice'
import { readNumber, valueText } from '@/utils/numbers'
import { addsUp, placedSum, placePrefix } from '@/utils/places'
import type { Row } from '@/utils/records'
import { mainUnitQuantity, type UnitOption } from '@/utils/units'
import { attributeValues } from './attributes'
import { unitFields, type LineRow } from './lineKind'
import { isWeighed } from './pricing'
import { isReturned } from './stockLine'

/** What the numbers of a line may be. Each `LineKind` tells it, and so do documents whose lines have none. */
export interface LineNumbers {
  /** Fields of the line begin with this word and an underscore. */
  prefix: string
  /** Rules of these hold at a save, too, and so does the `errorMessage` of one that is empty. */
  rows?: readonly LineRow[]
  /** A quantity of 0 means something. */
  mayBeNone?: true
  /** So does one below 0: it is a difference, or goods that came back. */
  isSigned?: true
  /** The user says how much of it lies in which storage place. */
  isPlaced?: true
  /** They are kept for now, perhaps until a price is known: it may be 0. */
  isDraft?: boolean
  /** The user chooses in which unit it is counted. */
  hasUnits?: true
}

const quantities = { Quantity: '数量', MQuantity: '主单位数量', Qualified: '合格数', Scrap: '报废数' }
const prices = { Price: '单价', TaxPrice: '含税单价', DctTaxPrice: '报价' }

/** What is wrong with a number that is never below 0. */
export const belowZero = (value: unknown, label = '') =>
  readNumber(value) < 0 ? `${label}不能小于0` : undefined

/**
 * Why a line can't be confirmed or saved, whatever its kind: nobody moves less than nothing, or pays less for it. Pages
 * show returns with positive numbers, too.
 */
export function lineFault(line: Row, kind: LineNumbers): string | undefined {
  const fault = numberFault(line, kind)
  return fault && `${titleOf(line)} ${fault}`.trim()
}

/** The first fault of a document's lines. Of some that are called the same it says which. */
export function linesFault(lines: readonly Row[], kind: LineNumbers): string | undefined {
  const at = lines.findIndex((line) => lineFault(line, kind))
  if (at < 0) return
  const isAlone = lines.filter((line) => titleOf(line) === titleOf(lines[at]!)).length === 1
  return `${isAlone ? '' : `第${at + 1}行 `}${lineFault(lines[at]!, kind)}`
}

function numberFault(line: Row, kind: LineNumbers) {
  const { prefix, rows = [], mayBeNone, isSigned, isPlaced, isDraft, hasUnits } = kind
  const read = (ending: string) => line[`${prefix}_${ending}`]
  // lines without goods have none, others may lack it
  const none = hasUnits && read('Quantity') === null ? 0 : 1
  if (!mayBeNone && !readNumber(read('Quantity') ?? none)) return '的数量为空'

  const own = rows
    .filter(({ at }) => at !== 'picker')
    .flatMap(({ fieldName, rules = [], errorMessage }) => {
      const value = read(fieldName.slice(1))
      if (isDraft && !isBlank(value) && fieldName.slice(1) in prices) return
      return isBlank(value) ? errorMessage : rules.map((rule) => rule(value, line))
    })
  const shared = Object.entries({ ...(!isSigned && quantities), ...prices }).map(([ending, label]) =>
    belowZero(read(ending), label),
  )
  const places = isPlaced ? ((line.PlaceDetails ?? []) as Row[]) : []
  return (
    unitFault(line, kind) ??
    [...own, ...shared].find(Boolean) ??
    placesFault(places, readNumber(read('Quantity')))
  )
}

/** Why the unit of a line can't stay: nobody can tell how much its goods are in main units. */
export function unitFault(line: Row, { prefix, hasUnits }: LineNumbers) {
  const names = unitFields({ prefix })
  const { [names.quantity]: quantity, [names.mQuantity]: main } = line
  const units = (line.units ?? []) as UnitOption[]
  if (!hasUnits || !units.length || !readNumber(quantity) || isBlank(main) || readNumber(main)) return
  // goods that were booked so go back so
  if (isReturned(line) && !isWeighed(line)) return
  const own = units.filter(({ Id }) => Id === line[names.unit])
  try {
    // older lines may lack what their unit can tell
    const row = { ...line, ...attributeValues(line, prefix), units: own }
    if (own.length && mainUnitQuantity(row, names)) return
  } catch {
    // its formula fails
  }
  return '该单位无法换算，请选择其他单位'
}

/** Why the quantities of several places don't fit; a single place has the whole line. */
function placesFault(places: readonly Row[], quantity: number) {
  if (places.length < 2) return
  const sum = placedSum(places)
  if (!addsUp(sum, quantity)) return `的仓位数量合计 ${valueText(sum)}，与数量 ${valueText(quantity)} 不符`
  const isEmpty = (place: Row) => quantity > 0 && readNumber(place[`${placePrefix}_Quantity`]) <= 0
  if (places.some(isEmpty)) return '有仓位的数量为空'
}

/** What a message calls a line. */
export const titleOf = ({ MaterialDataStr, MaterialNick, Material_Nick }: Row) =>
  String(MaterialDataStr || MaterialNick || Material_Nick || '')
