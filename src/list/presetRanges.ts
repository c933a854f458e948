import type { Values } from './source'

type Range = [from: string, until: string]
const isRange = (value: unknown): value is Range =>
  Array.isArray(value) && value.length === 2 && value.every((day) => /^\d{4}-\d\d-\d\d/.test(String(day)))
const daysOf = (range: unknown) => (range as Range).map((date) => date.slice(0, 10)).join()

/**
 * The ranges of document dates that a list begins with. Until the user has chosen one it moves on with the days, and has
 * no end in the request: documents dated ahead, or by a clock before this one, are among the newest.
 */
export function presetRanges(preset: () => Values, isChosen: (name: string) => boolean) {
  /** The preset ranges as they are today, but for those that the user has chosen or emptied. */
  const present = (values: Values) =>
    Object.entries(preset()).filter(
      (entry): entry is [string, Range] =>
        isRange(entry[1]) && isRange(values[entry[0]]) && !isChosen(entry[0]),
    )

  return {
    /** What changes in the values that are shown, and what differs in the request. */
    renew(values: Values) {
      const ranges = present(values)
      const moved = ranges.filter(([name, range]) => daysOf(range) !== daysOf(values[name]))
      const sent = ranges.map(([name, [from]]) => [name, [from, '2099-12-31']])
      return { moved: Object.fromEntries(moved), sent: Object.fromEntries(sent) as Values }
    },
    /** The values but for the ranges that nobody has chosen. */
    chosen(values: Values) {
      const ranges = Object.fromEntries(present(values))
      return Object.fromEntries(Object.entries(values).filter(([name]) => !(name in ranges)))
    },
  }
}
