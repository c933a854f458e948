import type { table as cards } from './cardTable'
import type { table as conditions } from './conditionTable'

/** One list for the whole page, or a list for each tab, or for a tab a list for each of its modes. */
export type PerTab<Entry> = Entry[] | PerTab<Entry>[]

/** An entry as the tables write it: a tuple that begins with a text. */
type Written = readonly [string, ...unknown[]]

/** The name of a list page in the tables of filters and cards. Where one of them lacks it, the page brings its own. */
export type ListKey = keyof typeof conditions | keyof typeof cards

/** What a table holds under a key, made anew for the caller; an empty list when it lacks the key. */
export function lookup<From extends Written, Entry>(
  table: Record<string, PerTab<From>>,
  key: string | undefined,
  make: (from: From) => Entry,
): PerTab<Entry> {
  const expand = (lists: PerTab<From>): PerTab<Entry> =>
    holdsEntries(lists) ? lists.map((from) => structuredClone(make(from))) : lists.map(expand)
  return expand((key && table[key]) || [])
}

const holdsEntries = <From extends Written>(lists: PerTab<From>): lists is From[] =>
  typeof lists[0]?.[0] === 'string'

/** The list that serves a tab, and on it a mode; empty when there is none. */
export const listOfTab = <Entry extends object>(lists: PerTab<Entry>, tab: number, mode = 0): Entry[] =>
  Array.isArray(lists[0]) ? listOfTab((lists as PerTab<Entry>[])[tab] ?? [], mode) : (lists as Entry[])
