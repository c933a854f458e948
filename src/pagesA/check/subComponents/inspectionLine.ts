import { isBlank } from '@/component/data-select/choice'
import type { ChoiceOf } from '@/selection'
import { floatSub, formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { findMainUnit, mainUnitQuantity, unrounded, type MaterialUnit } from '@/utils/units'

/**
 * A line of an inspection: from what waits, and its quantities.
 *
 *   inspectionOf(rows)             the document that is made of waiting rows
 *   countedLine(line)              a line of it, once it has the units of its material
 *   divided(typed, value, line)    the four quantities, once one of them was typed
 *   slipIn(line, before)           the slip that can still be corrected once a draft is saved
 *   inUnit(unit, line)             the line in another unit
 *   drawingsOf(row)                whose drawings show what is to be inspected
 */

/** The kind of an inspection by where its first row comes from. */
const types: Record<string, [id: string, name: string]> = {
  Report: ['E76619E7-4F2C-4481-A9C4-DFA37E409B82', '工序汇报检验'],
  StockNotice: ['684AF88C-9D1B-4AB1-BB90-622FA1A82BEA', '来料检验'],
  Closure: ['5989DCF7-987B-480E-8EE4-3B78F82751D8', '完工入库'],
  Call_1: ['94F97E84-48BA-48C6-AACC-B3D02C17CA5C', '首检'],
  Call_2: ['37184ceb-0d12-4214-845b-ab1b3f8c4c6a', '巡检'],
  Call_3: ['996E1A72-158A-4DDD-8F70-5430DF1EC2A1', '末检'],
  SaleOut: ['66D60ECB-8B7D-4DDA-B98D-DC5E1000A40D', '销售出库检验'],
}

/** Everything is inspected: 全检. */
const fullMethod = '93D59F71-A066-4D74-87AD-C56F32F12D40'

export function inspectionOf(rows: readonly Row[]): Row & { Details: Row[] } {
  const [type, name] = types[String(rows[0]?.StockNotice_Source)] ?? []
  const kind = { InspectionEntry_ApplyType: type, InspectionEntry_ApplyTypeNick: name }
  return {
    Inspection_ApplyType: type,
    Inspection_ApplyTypeNick: name,
    InspectionEntry_ApplyType: type,
    Details: rows.map((row) => ({ ...inspectionLine(row), ...kind })),
  }
}

/** All that waits was inspected, and is good. The whole row travels with the line; rows come in two forms. */
function inspectionLine(row: Row): Row {
  const first = (...fields: string[]) =>
    fields.map((field) => row[field]).find((value) => !isBlank(value)) ?? ''
  const [code, name, specifications] = ['Name', 'Nick', 'Specifications'].map((end) =>
    first(`Material_${end}`, `StockNoticeEntryMaterial${end}`),
  )
  const waiting = first('StockNoticeEntry_InspectionLeft', 'StockNoticeEntryQuantity') || 0
  const inMainUnits = row.StockNoticeEntry_MQuantity || shareOfNotice(row, readNumber(waiting))
  return {
    ...row,
    F_Id: Math.random(),
    Material_Name: code,
    Material_Nick: name,
    Material_Specifications: specifications,
    Material_FullName: [code, name, specifications].join(' '),
    InspectionEntry_Material: first('StockNoticeEntry_Material', 'StockNoticeEntryMaterialId'),
    InspectionEntry_ApplyName: first('StockNotice_Name', 'StockNoticeName'),
    InspectionEntry_ApplyId: first('StockNotice_Id', 'StockNoticeId'),
    InspectionEntry_ApplyEntryId: first('StockNoticeEntry_Id', 'StockNoticeEntryId'),
    InspectionEntry_Unit: first('StockNoticeEntry_Unit', 'StockNoticeEntryMaterialUnit'),
    InspectionEntry_UnitNick: first('StockNoticeEntry_UnitNick', 'StockNoticeEntryMaterialUnitNick'),
    InspectionEntry_MUnitNick: first('StockNoticeEntry_MUnitNick', 'StockNoticeEntryMaterialMUnitNick'),
    InspectionEntry_WaitQuantity: waiting,
    InspectionEntry_Quantity: waiting,
    InspectionEntry_MQuantity: inMainUnits,
    ...shares(waiting, 0, 0),
    InspectionEntry_Method: fullMethod,
    InspectionEntry_MethodNick: '全检',
    InspectionEntry_Result: 1,
    conversionRate: rateOf(inMainUnits, waiting),
    toBeLoaded: true,
  }
}

/** The line's part of a quantity in main units, which rows in the flat form tell of the whole notice. */
function shareOfNotice(row: Row, quantity: number) {
  const { StockNoticeEntryQuantity: whole, StockNoticeEntryMQuantity: inMainUnits } = row
  return quantity === readNumber(whole)
    ? readNumber(inMainUnits)
    : formatNum(unrounded(quantity * rateOf(inMainUnits, whole), quantity))
}

/**
 * What waits of a new line, in main units. A row tells that exactly, where the quantity beside it is rounded: 67 pieces
 * of 5.5833 boxes. Where it belongs to the whole notice instead, the rest is counted.
 */
export function countedLine(line: Row): Row {
  const [waiting = 0, told = 0, done] = [
    line.InspectionEntry_WaitQuantity,
    line.InspectionEntry_MQuantity,
    line.StockNoticeEntry_InspectionQuantity,
  ].map(readNumber)
  const counted = inMain(waiting, line)
  const isRest = !done || Math.abs((told / counted - 1) * waiting) < 0.005
  const restInMain = isRest ? told : counted
  return { ...line, restInMain, InspectionEntry_MQuantity: restInMain }
}

const shares = (good: unknown, bad: number, accepted: number): Row => ({
  InspectionEntry_Qualified: good,
  InspectionEntry_Unqualified: bad,
  InspectionEntry_Reluctant: accepted,
})

/** How many main units one unit of a line is, as its quantities say; without any they are the same. */
export const rateOf = (inMainUnits: unknown, quantity: unknown) =>
  readNumber(inMainUnits) / readNumber(quantity) || 1

export type Quantity = 'Quantity' | 'Qualified' | 'Unqualified' | 'Reluctant'

/**
 * What is good, what isn't, and what is accepted all the same make up what was sent: the good ones are the rest. More
 * good pieces than that were sent, too; more of the others aren't taken: then all is good. That may come of a slip, so
 * `slip` keeps the numbers from before, which count again as soon as the same one is corrected. Where all were good
 * before, some more good pieces are no slip: they have come.
 */
export function divided(typed: Quantity, value: unknown, line: Row): Row {
  const now = numbersOf(line)
  const before = (line.slip as Slip | undefined)?.[typed] ?? now
  const numbers = { ...before, [typed]: readNumber(value) }
  const { Quantity: sent, Qualified: good, Unqualified: bad, Reluctant: accepted } = numbers

  const isGood = typed === 'Qualified'
  const rest = floatSub(floatSub(sent, isGood ? good : bad), accepted)
  if (rest < 0) {
    const all = isGood ? good : sent
    const haveCome = isGood && !before.Unqualified && !before.Reluctant && good <= 2 * before.Quantity
    const slip = haveCome ? undefined : ({ [typed]: before } satisfies Slip)
    return { ...sentOf(all, line), ...shares(all, 0, 0), slip }
  }
  return {
    ...((typed === 'Quantity' || sent !== now.Quantity) && sentOf(sent, line)),
    ...(isGood ? shares(good, rest, accepted) : shares(rest, bad, accepted)),
    slip: undefined,
  }
}

type Numbers = Record<Quantity, number>
type Slip = Partial<Record<Quantity, Numbers>>

const numbersOf = (line: Row): Numbers => ({
  Quantity: readNumber(line.InspectionEntry_Quantity),
  Qualified: readNumber(line.InspectionEntry_Qualified),
  Unqualified: readNumber(line.InspectionEntry_Unqualified),
  Reluctant: readNumber(line.InspectionEntry_Reluctant),
})

/** The slip of a line that was stored with the numbers that it had here before: it can be corrected still. */
export const slipIn = (line: Row, before: Row) =>
  JSON.stringify(numbersOf(line)) === JSON.stringify(numbersOf(before)) ? before.slip : undefined

const sentOf = (quantity: number, line: Row): Row => ({
  InspectionEntry_Quantity: quantity,
  InspectionEntry_MQuantity:
    quantity === readNumber(line.InspectionEntry_WaitQuantity) ? restOf(line) : inMain(quantity, line),
})

/** What waits, in main units. */
const restOf = (line: Row) =>
  Number(line.restInMain ?? inMain(readNumber(line.InspectionEntry_WaitQuantity), line))

/** What is typed stays, and counts in the new unit. */
export function inUnit({ Id, Nick }: Pick<ChoiceOf<'unit'>, 'Id' | 'Nick'>, line: Row): Row {
  const unit = { InspectionEntry_Unit: Id, InspectionEntry_UnitNick: Nick }
  const next = { ...line, ...unit }
  const waiting = { InspectionEntry_WaitQuantity: formatNum(restOf(line) / inMain(1, next)) }
  return {
    ...unit,
    ...waiting,
    ...sentOf(readNumber(line.InspectionEntry_Quantity), { ...next, ...waiting }),
  }
}

/** A quantity in main units: by the units of the line's material, or else in proportion to what it came with. */
function inMain(quantity: number, { InspectionEntry_Unit: unit, conversionRate, ...line }: Row): number {
  const inProportion = formatNum(unrounded(quantity * readNumber(conversionRate), quantity))
  const units = (line.units ?? []) as MaterialUnit[]
  if (!units.some(({ Id }) => Id === unit)) return inProportion
  const names = {
    unit: 'Entry_Unit',
    mUnit: 'Entry_MUnit',
    quantity: 'Entry_Quantity',
    mQuantity: 'Entry_MQuantity',
  }
  const counted = {
    units,
    Entry_Unit: unit,
    Entry_MUnit: findMainUnit({ MaterialUnitList: units }).mainUnit.Id,
    Entry_Quantity: quantity,
    Entry_MQuantity: inProportion,
  }
  try {
    return formatNum(mainUnitQuantity(counted, names))
  } catch {
    // its formula asks for attributes that these lines don't have
    return inProportion
  }
}

export const drawingsOf = (row: Row) => ({
  material: row.ReportEntry_Material || row.InspectionEntry_Material || row.StockNoticeEntry_Material,
  process: row.ReportEntry_Process || row.InspectionEntry_Process || row.Process_Id,
  product: row.AssignProductId || row.StockNoticeEntry_AssignProduct,
})
