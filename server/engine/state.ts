import dayjs from 'dayjs'

/** A record as the pages send and read it: every kind of document passes through here. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type Row = Record<string, any>

let age = 0

/** Back to the seeds: everything that `kept` and `keptPerBook` hold is made anew at its next use. */
export function reset() {
  age++
  changed()
}

/** A value that lives until the next reset: `const talks = kept(() => new Map())`, then `talks()`. */
export function kept<T>(make: () => T): () => T {
  let made = -1
  let value: T
  return () => {
    if (made !== age) {
      made = age
      value = make()
    }
    return value
  }
}

/** The same for each account book: `const numbers = keptPerBook((book) => …)`, then `numbers(ask.book)`. */
export function keptPerBook<T>(make: (book: string) => T): (book: string) => T {
  const books = kept(() => new Map<string, T>())
  return (book) => {
    if (!books().has(book)) books().set(book, make(book))
    return books().get(book)!
  }
}

let change = 0

/** Stored rows have changed, or may have: what `derived` holds is worked out anew. */
export const changed = () => void change++

/** What follows from the stored rows of an account book, worked out once between two changes. */
export function derived<T>(make: (book: string) => T): (book: string) => T {
  const known = new Map<string, { at: number; value: T }>()
  return (book) => {
    const found = known.get(book)
    if (found?.at === change) return found.value
    const value = make(book)
    known.set(book, { at: change, value })
    return value
  }
}

/** The id that belongs to a name: always the same one, so that seeds can refer to each other. */
export function id(...name: (string | number)[]): string {
  let text = ''
  for (let part = 0; part < 4; part++) {
    let hash = 0x811c9dc5 ^ part
    for (const char of name.join('/')) hash = Math.imul(hash ^ char.codePointAt(0)!, 0x01000193)
    hash = Math.imul(hash ^ (hash >>> 15), 0x2c1b3c6d)
    text += ((hash ^ (hash >>> 12)) >>> 0).toString(16).padStart(8, '0')
  }
  return text.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

export const newId = () => crypto.randomUUID()

/** Now, as the servers write times. */
export const now = () => dayjs().format('YYYY-MM-DD HH:mm:ss')

/** A day before or after today: `day(-3)`, `day(-3, '14:20:00')`. */
export const day = (offset: number, time = '00:00:00') =>
  `${dayjs().add(offset, 'day').format('YYYY-MM-DD')} ${time}`

/**
 * Seed rows from a table: `table('Stock', '_Name _Nick Remark', [['01', '成品仓', '…']])`. A column that starts
 * with "_" gets the prefix; a value left out or undefined leaves the field out.
 */
export function table(prefix: string, columns: string, values: unknown[][]): Row[] {
  const names = columns.split(' ').map((name) => (name.startsWith('_') ? prefix + name : name))
  return values.map((row) =>
    Object.fromEntries(names.map((name, i) => [name, row[i]]).filter(([, value]) => value !== undefined)),
  )
}
