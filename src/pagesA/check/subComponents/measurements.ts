import { isBlank } from '@/component/data-select/choice'
import { getDiffSeconds } from '@/utils/dates'
import { plainDigits, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/**
 * What is measured of a line of an inspection. Its plan's items lie in `ActualsTemplate`; each item of each sample is a
 * row of `Actuals`. The rows of a sample are made when it is first shown, so that a number of samples typed by mistake
 * costs nothing; nor does one that is too small: the rows beyond it wait in `ActualsAside`.
 *
 *   planned(plan, line)       what changes in a line that a plan is chosen for; nothing where it was measured by it
 *   isReplaced(plan, line)    whether that deletes something measured
 *   restored(line, before)    a line as the server stored it, ready to be measured further; `before` is what it was here
 *   resampled(count, line)    what changes in the rows with the number of samples
 *   lastUnjudged(line)        the place of the last measurement without a result, from 1; 0 when there is none
 *
 *   rowsUntil(line, sample)   the rows, with those of all samples until that one
 *   measured, judged          what changes in a row as its value is typed, or its result chosen
 *   withCopies(rows)          the rows as they are handed on
 */

/** 1: within its limits, 2: not. */
export type Result = 1 | 2

const fields = 'Step Tool Item Standard Upper Lower Times Process Sort Remark'.split(' ')
const unmeasured = {
  PlanActual_Value: '',
  PlanActual_Result: '',
  PlanActual_DateTime: '',
  PlanActual_Duration: '',
}

const rowsOf = ({ Actuals }: Row) => (Actuals ?? []) as readonly Row[]
/** With those of the samples beyond the number. */
const allRowsOf = (line: Row) => [...rowsOf(line), ...((line.ActualsAside ?? []) as readonly Row[])]
const itemsOf = ({ ActualsTemplate }: Row) => (ActualsTemplate ?? []) as readonly Row[]
const serialOf = ({ PlanActual_Serial: serial }: Row) => readNumber(serial)
export const samplesOf = ({ InspectionEntry_SerialCount: count }: Row) => Math.trunc(readNumber(count))

/** What a row measures, the same in every sample. A row's id is its sample, an underscore and this. */
function itemOf(row: Row) {
  const id = String(row.PlanActual_Id ?? row.F_Id ?? '')
  const sample = `${serialOf(row)}_`
  return id.startsWith(sample) ? id.slice(sample.length) : id
}
const idIn = (sample: number, item: unknown) => `${sample}_${String(item)}`

const isMeasured = (line: Row) =>
  allRowsOf(line).some((row) => !isBlank(row.PlanActual_Value) || resultOf(row))
const isPlanOf = ({ InspectionEntry_Plan: plan }: Row, { Plan_Name: name }: Row) => plan === name

export const isReplaced = (plan: Row, line: Row) => isMeasured(line) && !isPlanOf(line, plan)

export function planned(plan: Row, line: Row): Row | undefined {
  if (isMeasured(line) && isPlanOf(line, plan)) return undefined
  const { InspectionEntry_SerialCount: count } = line
  return {
    InspectionEntry_Plan: plan.Plan_Name,
    InspectionEntry_SerialCount: isBlank(count) ? 1 : count,
    ActualsTemplate: ((plan.Details ?? []) as Row[]).map((entry) => ({
      ...entry,
      ...Object.fromEntries(fields.map((field) => [`PlanActual_${field}`, entry[`PlanEntry_${field}`]])),
      ...unmeasured,
      PlanActual_Id: entry.F_Id,
      rowId: entry.F_Id,
    })),
    Actuals: [],
    ActualsAside: [],
  }
}

export function restored(line: Row, before: Row = {}): Row {
  const stored = rowsOf(line)
  // a draft may have been saved before a slip in the number of samples was seen
  const isSamePlan = before.InspectionEntry_Plan === line.InspectionEntry_Plan
  const aside = isSamePlan ? allRowsOf(before).filter((row) => serialOf(row) > samplesOf(line)) : []
  const all = [...stored, ...aside]
  if (!all.length) return line
  const items = all
    .filter((row) => serialOf(row) === 1)
    .map((row) => ({
      ...withoutCopies(row),
      ...unmeasured,
      PlanActual_Id: itemOf(row),
      rowId: itemOf(row),
    }))
  // items can be alike: then the first of a sample belongs to the first of them
  const words = ({ PlanActual_Step, PlanActual_Item }: Row) =>
    JSON.stringify([PlanActual_Step, PlanActual_Item])
  const taken = new Map<string, number>()
  const rows = all.map((row, at) => {
    const place = `${serialOf(row)} ${words(row)}`
    const nth = taken.get(place) ?? 0
    taken.set(place, nth + 1)
    const item = items.filter((other) => words(other) === words(row))[nth]
    const id = idIn(serialOf(row), item?.PlanActual_Id ?? itemOf(row))
    // the server no longer has those set aside
    return { ...row, ...(at >= stored.length && { F_Id: id }), PlanActual_Id: id, rowId: id } as Row
  })
  const name = ({ PlanActual_Name: name }: Row) => String(name ?? '')
  return {
    ...line,
    ActualsTemplate: items,
    Actuals: rows.slice(0, stored.length).sort((a, b) => name(a).localeCompare(name(b))),
    ActualsAside: rows.slice(stored.length),
  }
}

export function resampled(count: unknown, line: Row): Row {
  if (!line.ActualsTemplate) return {}
  const samples = samplesOf({ InspectionEntry_SerialCount: count })
  const isWithin = (row: Row) => serialOf(row) <= samples
  const rows = allRowsOf(line).filter(isWithin)
  return {
    Actuals: withCopies(withRows(rows, itemsOf(line), new Set(rows.map(serialOf)))),
    ActualsAside: allRowsOf(line).filter((row) => !isWithin(row)),
  }
}

export function lastUnjudged(line: Row): number {
  const rows = rowsOf(line)
  const begun = new Set(rows.map(serialOf)).size
  const missing = Math.max(samplesOf(line) - begun, 0) * itemsOf(line).length
  return missing ? rows.length + missing : rows.findLastIndex((row) => !resultOf(row)) + 1
}

export function rowsUntil(line: Row, sample = Infinity): readonly Row[] {
  const rows = rowsOf(line)
  const begun = new Set(rows.map(serialOf))
  const last = Math.min(sample, samplesOf(line))
  const others: number[] = []
  for (let serial = 1; serial <= last; serial++) if (!begun.has(serial)) others.push(serial)
  return withRows(rows, itemsOf(line), others)
}

/** Adds to the samples what they lack. */
function withRows(rows: readonly Row[], items: readonly Row[], samples: Iterable<number>): readonly Row[] {
  const ids = new Set(rows.map(({ PlanActual_Id: id }) => id))
  const added: Row[] = []
  for (const sample of samples)
    for (const item of items) {
      const id = idIn(sample, item.PlanActual_Id)
      if (!ids.has(id)) added.push({ ...item, PlanActual_Serial: sample, PlanActual_Id: id, F_Id: id })
    }
  return added.length ? [...rows, ...added] : rows
}

/** The rows of one sample; those of the first stand for the items. */
export const sampleOf = (rows: readonly Row[], sample: number) =>
  rows.filter((row) => serialOf(row) === sample)

/** Finds the row of an item, which a row of any sample stands for, in a sample. */
export function finder(rows: readonly Row[]) {
  const places = new Map(rows.map((row) => [row.PlanActual_Id, row]))
  return (item: Row, sample: number) => places.get(idIn(sample, itemOf(item)))
}

export const resultOf = ({ PlanActual_Result: result }: Row) =>
  ([1, 2] as const).find((known) => known === Number(result))

const limitsOf = ({ PlanActual_Lower, PlanActual_Upper }: Row) =>
  [PlanActual_Lower, PlanActual_Upper].map(numberIn) as [number, number]
const numberIn = (text: unknown) => parseFloat(plainDigits(String(text ?? '')))

/** What has limits is measured in numbers; of the rest, such as a surface, a word may tell how it is. */
export const isBounded = (row: Row) => !limitsOf(row).every(Number.isNaN)

/** How a value is judged by the limits of its row; nothing where there is none of either. */
export function verdict(value: unknown, row: Row): Result | undefined {
  if (isBlank(value) || !isBounded(row)) return undefined
  const [lower, upper] = limitsOf(row)
  const number = numberIn(value)
  return Number.isNaN(number) || number < lower || number > upper ? 2 : 1
}

/** `before` is the row that precedes it: its time is when this measurement began. */
export const judged = (result: Result, before: Row | undefined, now: string): Row => ({
  PlanActual_Result: result,
  PlanActual_DateTime: now,
  PlanActual_Duration: before?.PlanActual_DateTime ? getDiffSeconds(before.PlanActual_DateTime, now) : '',
})

export function measured(value: string, row: Row, before: Row | undefined, now: string): Row {
  if (!value) return isBlank(row.PlanActual_Value) ? {} : unmeasured
  const result = verdict(value, row)
  return { PlanActual_Value: value, ...(result && judged(result, before, now)) }
}

/** The first sample's row of an item also has the values of all samples, by their numbers. */
export function withCopies(rows: readonly Row[]): Row[] {
  const copies = new Map<string, Row>()
  for (const row of rows) {
    const values = copies.get(itemOf(row)) ?? {}
    values[`PlanActual_Value${serialOf(row)}`] = row.PlanActual_Value
    copies.set(itemOf(row), values)
  }
  return rows.map((row) =>
    serialOf(row) === 1 ? { ...withoutCopies(row), ...copies.get(itemOf(row)) } : row,
  )
}

const withoutCopies = (row: Row): Row =>
  Object.fromEntries(Object.entries(row).filter(([field]) => !/^PlanActual_Value\d+$/.test(field)))
