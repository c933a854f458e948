import { refuse, type Answer, type Ask } from './ask'
import { filterRows, readFilter, sortRows, type OwnFilter } from './filter'
import { changed, id, keptPerBook, newId, now, type Row } from './state'

/** What a plain text is looked for in, and filter names with a meaning of their own. */
export interface Search {
  search?: string[]
  filters?: Record<string, OwnFilter>
  /** fields of a list by which its rows are found, though its answer leaves them out */
  omits?: Fields
}

/** Fields by their names, or whatever tells them by these. */
type Fields = (string | ((name: string) => boolean))[]

/** How an action answers. */
export interface Reading {
  /** one record by id; {list, pagination}; a plain list; options {value, label, …} */
  as: 'one' | 'page' | 'all' | 'options'
  /** a row for each line of the documents instead of one for each document */
  lines?: boolean
  /** names without the underscore (`CustomerNick`), those of `view` in both ways; `rowId` stands in every list */
  plain?: boolean
  /** what this answer leaves out, a list besides what all lists of its entity do */
  omits?: Fields
}

/** Lines of a record: what their fields start with, and lines of their own. */
export interface Lines {
  prefix: string
  /** further fields that are stored though they start otherwise */
  keeps?: string[]
  lines?: Record<string, Lines>
}

export interface Entity extends Search {
  name: string
  /** the modules under which it is served, such as PSIBase */
  modules: string[]
  /** what its field names start with; missing: the name */
  prefix?: string
  /** its lines by the field that holds them, where these aren't in `Details` alone */
  lines?: Record<string, Lines>
  /** a document's further fields, and its lines', that are stored though they start otherwise */
  keeps?: string[]
  /** the rows it starts with; `book` is the account book's code */
  seed?: Row[] | ((book: string) => Row[])
  /** one set of rows for all account books */
  shared?: boolean
  /** actions of its own, or answering in another way than the usual ones */
  actions?: Record<string, Reading>
  /** what pages call the fields that no record may lack or share with another one */
  unique?: Record<string, string>
  /** name of the id parameter, where it is none of keyValue, F_Id, key and the name with "Id" */
  idParam?: string
  /** fields computed for each answered row, such as names of records that it refers to by id */
  view?: (row: Row, book: string) => Row
  /** further fields of an option */
  option?: (row: Row) => Row
  /** runs before each change; may fill in fields or refuse. `stored` is missing for a new record */
  before?: (action: string, row: Row, stored: Row | undefined, ask: Ask) => void
}

const registry = new Map<string, Entity>()

export function register(entities: Entity[]) {
  for (const entity of entities) registry.set(entity.name.toLowerCase(), entity)
}

/** The names of all that an account book has of its own. */
export const ownEntities = () =>
  [...registry.values()].filter(({ shared }) => !shared).map(({ name }) => name)

export const isEntity = (name: string) => registry.has(name.toLowerCase())

export function entityOf(name: string): Entity {
  return registry.get(name.toLowerCase()) ?? refuse(`no entity ${name}`)
}

/** Each line of a record, and the lines within it. */
export function linesOf(record: Row, name: string): [line: Row, kind: Lines][] {
  const { prefix = name, keeps, lines } = entityOf(name)
  return linesIn(record, lines ?? { Details: { prefix: `${prefix}Entry`, keeps } })
}

const linesIn = (record: Row, kinds: Record<string, Lines>): [Row, Lines][] =>
  Object.entries(kinds).flatMap(([field, kind]) =>
    (Array.isArray(record[field]) ? (record[field] as Row[]) : []).flatMap((line): [Row, Lines][] => [
      [line, kind],
      ...linesIn(line, kind.lines ?? {}),
    ]),
  )

const tables = keptPerBook(() => new Map<string, Row[]>())

/** The stored rows of an entity, newest first. Change them in place. */
export function rows(book: string, name: string): Row[] {
  const entity = entityOf(name)
  if (!book && !entity.shared) refuse('请先选择企业')
  const table = tables(entity.shared ? '' : book)
  const known = table.get(entity.name)
  if (known) return known
  // there before its seeds are made: these may look into other entities, which may look back
  const made: Row[] = []
  table.set(entity.name, made)
  const seed = typeof entity.seed === 'function' ? entity.seed(book) : (entity.seed ?? [])
  // what was written today was written by now, also early in the morning
  const latest = now()
  for (const [i, row] of structuredClone(seed).entries()) {
    if (row.Create_Time > latest) row.Create_Time = latest
    made.push(withIds(name, row, () => id(book, entity.name, i)))
  }
  return made
}

/** The stored row with that id. */
export const find = (book: string, name: string, rowId: unknown): Row | undefined =>
  rowId ? rows(book, name).find((row) => row.F_Id === rowId) : undefined

/** Rows as a list shows them: with computed fields, one for each document or line, in either way of naming. */
export function listed(book: string, name: string, { lines, plain }: Partial<Reading> = {}): Row[] {
  const entity = entityOf(name)
  const { prefix = entity.name, view } = entity
  const documents: Row[] = lines
    ? rows(book, name).flatMap(({ Details, ...row }) =>
        (Details ?? []).map((line: Row) => ({
          ...row,
          ...line,
          [`${prefix}_Id`]: row.F_Id,
          [`${prefix}Entry_Id`]: line.F_Id,
          // fields that both have
          [`${prefix}_Remark`]: row.Remark ?? '',
          [`${prefix}Entry_Remark`]: line.Remark ?? '',
          [`${prefix}Entry_Sort`]: line.Sort,
        })),
      )
    : rows(book, name).map((row) => ({ ...row, [`${prefix}_Id`]: row.F_Id }))
  return documents.map((row) => {
    const computed = view?.(row, book)
    const whole = { rowId: row.F_Id, ...row, ...computed }
    return plain ? { ...plainNames(whole), ...computed } : whole
  })
}

const plain = new Map<string, string>()

/** A row as lists answer it: no underscore after the prefix, its id as `rowId`. */
export function plainNames(row: Row): Row {
  const named: Row = {}
  for (const name in row) {
    if (!plain.has(name))
      plain.set(name, name === 'F_Id' ? 'rowId' : name.replace(/^([A-Za-z]+)_(?=[A-Za-z])/, '$1'))
    named[plain.get(name)!] = row[name]
  }
  return named
}

/** The page of these rows that the request asks for, after its filter and sort order. */
export const page = (ask: Ask, all: Row[], how: Search = {}) =>
  cut(ask, query(ask, all, how), ['Details', ...(how.omits ?? [])])

/** The page that the request asks for of rows that are chosen already, without their `lines`. */
export function cut(ask: Ask, found: Row[], lines: Fields = ['Details']) {
  const paging: Row = Object.fromEntries(
    Object.entries((ask.param('pagi') || {}) as Row).map(([name, value]) => [name.toLowerCase(), value]),
  )
  const index = Number(ask.param('pagi.pageIndex') || paging.pageindex || 0)
  const size = Number(ask.param('pagi.pageSize') || paging.pagesize || (index ? 10 : found.length)) || 1
  const start = (Math.max(index, 1) - 1) * size
  return {
    list: found.slice(start, start + size).map((row) => without(row, ...lines)),
    pagination: {
      PageIndex: Math.max(index, 1),
      PageSize: size,
      Total: found.length,
      PageCount: Math.ceil(found.length / size),
    },
  }
}

const without = (row: Row, ...fields: Fields): Row =>
  Object.fromEntries(
    Object.entries(row).filter(
      ([own]) => !fields.some((field) => (typeof field === 'string' ? field === own : field(own))),
    ),
  )

/** All rows that the request's filter selects, in its sort order. */
export function query(ask: Ask, all: Row[], { search = [], filters }: Search): Row[] {
  const keyValue = ask.param('keyValue')
  const filter: Row = {
    ...ask.body,
    // it may be an id, too
    ...(String(keyValue).startsWith('{') && readFilter(keyValue)),
    ...readFilter(ask.param('SearchKey')),
    ...readFilter(ask.param('keyword')),
  }
  for (const name in filter) if (filter[name] === 'currentLoginPerson') filter[name] = ask.user
  const fields = search.flatMap((field) => [field, field.replace('_', '')])
  const found = filterRows(all, filter, fields, filters)
  return sortRows(found, readFilter(ask.param('SortKey') || filter.SortKey))
}

/** What serves `Module/Entity/Action`; nothing when the table has no such action. */
export function entityAction(module: string, name: string, action: string): Answer | undefined {
  const entity = registry.get(name.toLowerCase())
  if (!entity?.modules.some((own) => own.toLowerCase() === module.toLowerCase())) return
  const wanted = action.toLowerCase()
  const readings: Record<string, Reading> = {
    GetEntity: { as: 'one' },
    [`Get${name}Data`]: { as: 'one' },
    GetList: { as: 'page' },
    [`Get${name}List`]: { as: 'page' },
    GetAll: { as: 'all' },
    [`Get${name}ListToSelectList`]: { as: 'options' },
    [`Get${name}ToSelectList`]: { as: 'options' },
    GetListToSelectedItem: { as: 'options' },
    ...entity.actions,
  }
  const reading = Object.entries(readings).findLast(([own]) => own.toLowerCase() === wanted)?.[1]
  if (reading) return (ask) => read(entity, reading, ask)
  const change = Object.entries(changes).find(([own]) => own.toLowerCase() === wanted)
  if (change)
    return (ask) => {
      if (ask.method !== 'POST') refuse(`${action} takes a POST`)
      seeded(ask.book)
      return change[1](entity, ask)
    }
}

function read(entity: Entity, reading: Reading, ask: Ask) {
  const { name, prefix = name } = entity
  if (reading.as === 'one') {
    const found = find(ask.book, name, idOf(entity, ask))
    return found ? without(whole(entity, found, ask), ...(reading.omits ?? [])) : null
  }
  const all = listed(ask.book, name, reading)
  // without fields of its own, code and name
  const how = { search: [`${prefix}_Name`, `${prefix}_Nick`], ...entity }
  const found = query(ask, all, how)
  const omits = [...(entity.omits ?? []), ...(reading.omits ?? [])]
  if (reading.as === 'page') return cut(ask, found, ['Details', ...Object.keys(entity.lines ?? {}), ...omits])
  if (reading.as === 'all') return omits.length ? found.map((row) => without(row, ...omits)) : found
  return found.map((row) => ({
    value: row.F_Id,
    label: row[`${prefix}_Nick`] ?? row[`${prefix}_Name`] ?? '',
    ...entity.option?.(row),
  }))
}

const idOf = ({ name, idParam }: Entity, ask: Ask): string =>
  ask.param(idParam ?? 'keyValue') || ask.param('F_Id') || ask.param(`${name}Id`) || ask.param('key')

/** Seeds follow from each other, and not from what users have added: all are there before the first change. */
const seeded = keptPerBook((book) => {
  for (const { name } of registry.values()) rows(book, name)
  return true
})

const changes: Record<string, (entity: Entity, ask: Ask) => Row> = {
  Add(entity, ask) {
    if (find(ask.book, entity.name, ask.body.F_Id)) refuse('数据已存在，不能重复新增')
    const row = withOwnLines(entity.name, clean(ask.body))
    refuseTaken(entity, row, undefined, ask)
    entity.before?.('Add', row, undefined, ask)
    withIds(entity.name, row, newId)
    const { Create_Time = now() } = entity.keeps?.includes('Create_Time') ? row : {}
    Object.assign(row, { Create_Time, Create_User: ask.user, Modify_Time: now() })
    rows(ask.book, entity.name).unshift(row)
    return saved(entity, row, ask)
  },
  Edit: (entity, ask) => change('Edit', entity, ask, clean(ask.body)),
  Remove(entity, ask) {
    const row = stored(entity, ask)
    entity.before?.('Remove', ask.body, row, ask)
    const table = rows(ask.book, entity.name)
    table.splice(table.indexOf(row), 1)
    changed()
    return row
  },
  Close: (entity, ask) =>
    change('Close', entity, ask, { IsClosed: true, CloseRemark: ask.body.CloseRemark ?? '' }),
  RollbackClose: (entity, ask) => change('RollbackClose', entity, ask, { IsClosed: false }),
  RollbackAudit: (entity, ask) =>
    change('RollbackAudit', entity, ask, { [`${entity.prefix ?? entity.name}_Status`]: '10000' }),
}

function change(action: string, entity: Entity, ask: Ask, values: Row): Row {
  const row = stored(entity, ask)
  withOwnLines(entity.name, values, row)
  refuseTaken(entity, { ...row, ...values }, row, ask)
  entity.before?.(action, values, row, ask)
  Object.assign(row, withIds(entity.name, { ...values, F_Id: row.F_Id }, newId), { Modify_Time: now() })
  return saved(entity, row, ask)
}

/** Changes a record as a request of its own would. */
export function act(ask: Ask, name: string, action: 'Add' | 'Edit', body: Row): Row {
  seeded(ask.book)
  return changes[action]!(entityOf(name), { ...ask, body, param: (field) => body[field] ?? '' })
}

const stored = (entity: Entity, ask: Ask): Row =>
  find(ask.book, entity.name, idOf(entity, ask) || refuse('缺少数据主键')) ?? refuse('数据不存在或已被删除')

function refuseTaken({ name, unique = {} }: Entity, row: Row, stored: Row | undefined, { book }: Ask) {
  for (const [field, label] of Object.entries(unique)) {
    const value = String(row[field] ?? '').trim()
    if (!value) refuse(`请填写${label}`)
    const isTaken = (other: Row) => other !== stored && String(other[field] ?? '').trim() === value
    if (rows(book, name).some(isTaken)) refuse(`${label} ${value} 已存在`)
  }
}

/** A copy of what a page sent, its dates as the servers write them. */
function clean(body: Row): Row {
  return JSON.parse(JSON.stringify(body), (name, value) =>
    /(Date|Time|Deadline)$/i.test(name) && /^\d{4}-\d\d-\d\d$/.test(value) ? `${value} 00:00:00` : value,
  )
}

/** Lines keep the ids that they have had here. What else a page sends as one is made up, or another line's. */
function withOwnLines(name: string, row: Row, stored: Row = {}): Row {
  const known = new Set(linesOf(stored, name).map(([line]) => line.F_Id))
  for (const [line] of linesOf(row, name)) if (!known.delete(line.F_Id)) delete line.F_Id
  return row
}

/** Gives the row and each of its lines the id that it lacks. */
function withIds(name: string, row: Row, make: () => string): Row {
  row.F_Id ||= make()
  linesOf(row, name).forEach(([line], i) => (line.F_Id ||= make === newId ? newId() : id(row.F_Id, i)))
  return row
}

/** Files that came with a record belong to it from now on. */
function saved(entity: Entity, row: Row, ask: Ask): Row {
  changed()
  for (const owner of [row, ...linesOf(row, entity.name).map(([line]) => line)])
    for (const { F_Id } of Array.isArray(owner.Attachment) ? owner.Attachment : []) {
      const file = find(ask.book, 'FileInput', F_Id)
      if (file) file.Object_Id = owner.F_Id
    }
  return whole(entity, row, ask)
}

const whole = ({ view }: Entity, row: Row, { book }: Ask): Row =>
  view ? { ...row, ...view(row, book) } : row

/** Made-up rows: a number copies the seeds that often, a list is laid over copies of them. */
export function fill(book: string, name: string, wanted: number | Row[]): number {
  const { prefix = name, shared } = entityOf(name)
  const table = rows(shared ? '' : book, name)
  const models = table.length ? [...table] : [{ [`${prefix}_Name`]: name, [`${prefix}_Nick`]: name }]
  const made = Array.from({ length: typeof wanted === 'number' ? wanted : wanted.length }, (_, i) => {
    const row = without(structuredClone(models[i % models.length]!), 'F_Id')
    for (const part of ['Name', 'Nick']) if (row[`${prefix}_${part}`]) row[`${prefix}_${part}`] += ` ${i + 1}`
    for (const [line] of linesOf(row, name)) delete line.F_Id
    return withIds(name, { ...row, ...(typeof wanted === 'number' ? {} : wanted[i]) }, newId)
  })
  table.push(...made)
  changed()
  return made.length
}
