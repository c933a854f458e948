import type { Values } from './source'

type Range = [from: string, until: string]
const isRange = (value: unknown): value is Range =>
  Array.isArray(value) && value.length === 2 && value.every((day) => /^\d{4}-\d\d-\d\d/.test(String(day)))
const keyOf = (name: string, range: unknown) =>
  isRange(range) ? [name, ...range.map((date) => date.slice(0, 10))].join() : ''

/**
 * The ranges of document dates that a list begins with. Until the user changes one it moves on with the days, and has no
 * end in the request: documents dated ahead, or by a clock before this one, are among the newest.
 */
export function presetRanges(preset: () => Values) {
  /** All that they have been, since a list may go back to what it began with. */
  const known = new Set<string>()

  function present() {
    const ranges = Object.entries(preset()).filter((entry): entry is [string, Range] => isRange(entry[1]))
    for (const [name, range] of ranges) known.add(keyOf(name, range))
    return ranges
  }
  present()

  return {
    /** What changes in the values that are shown, and what differs in the request. */
    renew(values: Values) {
      const untouched = present().filter(([name]) => known.has(keyOf(name, values[name])))
      const moved = untouched.filter(([name, range]) => keyOf(name, range) !== keyOf(name, values[name]))
      const sent = untouched.map(([name, [from]]) => [name, [from, '2099-12-31']])
      return { moved: Object.fromEntries(moved), sent: Object.fromEntries(sent) as Values }
    },
    /** The values but for the ranges that nobody has changed. */
    chosen: (values: Values) =>
      Object.fromEntries(Object.entries(values).filter(([name, value]) => !known.has(keyOf(name, value)))),
  }
}
