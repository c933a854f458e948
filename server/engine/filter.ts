import type { Row } from './state'

/** Field names are compared without underscores and case: `DepartmentNick` finds `Department_Nick`. */
const bare = (name: string) => name.replaceAll('_', '').toLowerCase()

/** JSON as pages write it: names may stand without quotes, texts in single ones. Undefined when it is none. */
function looseJson(text: string): unknown {
  const strict = text.replace(
    /"(?:[^"\\]|\\.)*"|'((?:[^'\\]|\\.)*)'|([A-Za-z_$][\w$.]*)(?=\s*:)/g,
    (all, single?: string, name?: string) =>
      name ? JSON.stringify(name) : single === undefined ? all : JSON.stringify(single.replace(/\\'/g, "'")),
  )
  try {
    return JSON.parse(strict)
  } catch {
    return undefined
  }
}

/** A filter from a parameter: a record of conditions, or a text for the search fields as {Fuzzy}. */
export function readFilter(value: unknown): Row {
  if (typeof value !== 'string') return value && typeof value === 'object' ? (value as Row) : {}
  const parsed = value.trim().startsWith('{') ? looseJson(value) : undefined
  return parsed && typeof parsed === 'object' ? (parsed as Row) : value.trim() ? { Fuzzy: value } : {}
}

const isDate = (value: unknown) => typeof value === 'string' && /^\d{4}-\d\d-\d\d/.test(value)
const has = (value: unknown, text: string) =>
  String(value ?? '')
    .toLowerCase()
    .includes(text.toLowerCase())

/** Whether a field's value meets a condition that is neither empty nor null. */
function meets(value: unknown, wanted: unknown): boolean {
  if (Array.isArray(wanted)) {
    const isRange = wanted.length === 2 && wanted.every((end) => isDate(end) || end === '') && isDate(value)
    if (!isRange) return wanted.some((one) => String(one) === String(value))
    const date = String(value).slice(0, 10)
    const [from, to] = wanted.map((end) => String(end).slice(0, 10))
    return date >= from! && (!to || date <= to)
  }
  if (typeof wanted === 'boolean') return !!value === wanted
  if (typeof wanted === 'number' || typeof value === 'number') return String(value) === String(wanted)
  if (typeof value === 'boolean') return String(value) === String(wanted)
  return has(value, String(wanted))
}

const isEmpty = (wanted: unknown) =>
  wanted == null ||
  wanted === '' ||
  (Array.isArray(wanted) && wanted.every((one) => one == null || one === ''))

/** The real name of each field, whichever way it is asked for; a document's lines are looked into as well. */
function fieldNames(rows: Row[]) {
  const names = { row: new Map<string, string>(), line: new Map<string, string>() }
  for (const row of rows) {
    for (const name in row) names.row.set(bare(name), name)
    for (const line of Array.isArray(row.Details) ? row.Details : [])
      for (const name in line) names.line.set(bare(name), name)
  }
  return names
}

export type OwnFilter = (row: Row, value: unknown) => boolean

/** A filter that looks for its text in these fields, whatever its own name is. */
export const textIn =
  (...fields: string[]): OwnFilter =>
  (row, value) =>
    has(fields.map((field) => row[field] ?? '').join(' '), String(value))

/** The rows that meet all conditions; names that neither the rows nor `own` know are ignored. */
export function filterRows(
  rows: Row[],
  filter: Row,
  search: string[],
  own: Record<string, OwnFilter> = {},
): Row[] {
  const wanted = Object.entries(filter).filter(([, value]) => !isEmpty(value))
  if (!wanted.length) return rows
  const names = fieldNames(rows)
  const tests = wanted.flatMap(([name, value]): ((row: Row) => boolean)[] => {
    if (own[name]) return [(row) => own[name]!(row, value)]
    if (/fuzzy$/i.test(name) && !names.row.has(bare(name)))
      return [(row) => search.some((field) => has(row[field], String(value)))]
    const field = names.row.get(bare(name))
    if (field) return [(row) => meets(row[field], value)]
    const lineField = names.line.get(bare(name))
    return lineField ? [(row) => (row.Details ?? []).some((line: Row) => meets(line[lineField], value))] : []
  })
  return rows.filter((row) => tests.every((test) => test(row)))
}

/** Sorted by {field: "ASC" or "DESC"}; the first field counts most. */
export function sortRows(rows: Row[], order: Row): Row[] {
  const fields = Object.entries(order).filter(([, mode]) => /^(asc|desc)$/i.test(String(mode)))
  if (!fields.length) return rows
  const names = fieldNames(rows).row
  const keys = fields.map(
    ([name, mode]) => [names.get(bare(name)) ?? name, /^d/i.test(mode) ? -1 : 1] as const,
  )
  const compare = (a: unknown, b: unknown) =>
    typeof a === 'number' && typeof b === 'number'
      ? a - b
      : String(a ?? '').localeCompare(String(b ?? ''), 'zh')
  return [...rows].sort((a, b) =>
    keys.reduce((found, [key, sign]) => found || sign * compare(a[key], b[key]), 0),
  )
}
