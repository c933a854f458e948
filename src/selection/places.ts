import type { Query } from '@/host'
import { storage } from '@/platform'
import { write as keep } from '@/session/cache'
import { changeVuex, store } from '@/store'
import { initialFields } from '@/store/fields'
import type { Row } from '@/utils/records'
import type { Picker, Place } from './picker'

/** What lies in a place; nothing in an empty key. */
export function read(place: Place): unknown {
  if ('store' in place) return store[place.store]
  const value = storage.get(place.storage)
  if (value === '') return undefined
  const read = place.text ? JSON.parse(value) : value
  return place.text === 'rows' ? read.arr : read
}

export function write(place: Place, value: unknown) {
  if ('store' in place) changeVuex({ name: place.store, data: value as never })
  else if (!place.text || value === '') keep(place.storage, value)
  else keep(place.storage, JSON.stringify(place.text === 'rows' ? { arr: value } : value))
}

export function empty(place: Place) {
  if ('storage' in place) storage.remove(place.storage)
  else write(place, initialFields()[place.store])
}

const waysOf = ({ takes = {} }: Picker) => Object.entries(takes)

/** Every place from which a picker takes something. */
export const inputPlaces = (row: Picker): Place[] => [
  ...waysOf(row).flatMap(([, way]) => ('query' in way ? [] : way)),
  ...(row.takesAll ? [row.takesAll.in] : []),
]

/** Puts a caller's input where the picker looks for it, and gives the query to open its page with. */
export function giveInput(row: Picker, input: Row): Query {
  const query: Query = { ...row.query }
  if (row.takesAll) write(row.takesAll.in, { ...row.takesAll.always, ...input })
  for (const [name, way] of waysOf(row)) {
    const value = input[name]
    if (value === undefined || value === null) continue
    if (!('query' in way)) write(way, value)
    else query[way.query] = way.text ? JSON.stringify(value) : String(value)
  }
  return query
}

/** Reads, on the picker's page, what `giveInput` has put there. */
export const readInput = (row: Picker, query: Query): Row =>
  row.takesAll
    ? (read(row.takesAll.in) as Row)
    : Object.fromEntries(
        waysOf(row).map(([name, way]) => [name, 'query' in way ? readQuery(way, query) : read(way)]),
      )

function readQuery(way: { query: string; text?: true }, query: Query) {
  const text = query[way.query]
  return way.text && text ? JSON.parse(text) : text
}
