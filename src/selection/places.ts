import type { Query } from '@/host'
import { storage } from '@/platform'
import { changeVuex, store, type Row } from '@/store'
import { initialFields } from '@/store/fields'
import type { Picker, Place } from './pickers'

export const read = (place: Place): unknown =>
  'storage' in place ? storage.get(place.storage) : store[place.store]

export function write(place: Place, value: unknown) {
  if ('storage' in place) storage.set(place.storage, value)
  else changeVuex({ name: place.store, data: value as never })
}

export function empty(place: Place) {
  if ('storage' in place) storage.remove(place.storage)
  else write(place, initialFields()[place.store])
}

const ways = ({ takes = {} }: Picker) =>
  Object.entries(takes).map(([name, way]) => ({
    name,
    place: way === 'query' ? undefined : ({ [way]: name } as unknown as Place),
  }))

/** Every place from which a picker takes something. */
export const inputPlaces = (row: Picker): Place[] => [
  ...ways(row).flatMap(({ place }) => place ?? []),
  ...(row.takesAll ? [row.takesAll.in] : []),
]

/** Puts a caller's input where the picker looks for it, and gives the query to open its page with. */
export function giveInput(row: Picker, input: Row): Query {
  const query = { ...row.query }
  if (row.takesAll) write(row.takesAll.in, { ...row.takesAll.always, ...input })
  for (const { name, place } of ways(row))
    if (input[name] === undefined) continue
    else if (place) write(place, input[name])
    else query[name] = String(input[name])
  return query
}

/** The reverse, for the picker's page. */
export const readInput = (row: Picker, query: Query) =>
  row.takesAll
    ? (read(row.takesAll.in) as Row)
    : Object.fromEntries(ways(row).map(({ name, place }) => [name, place ? read(place) : query[name]]))
