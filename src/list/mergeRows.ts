export type IdOf<Row> = (row: Row) => unknown

interface Place {
  /** Where the page lies among the rows shown, and how many of them it should hold; of a further page none. */
  start: number
  size?: number
  /** By how many rows the list is shorter than before. */
  fell?: number
  /** The id of the row that the user had opened. */
  opened?: unknown
}

/**
 * Lays a page over the rows that are shown: known rows are renewed where they stand, new ones come in behind the
 * row that they follow, and no row is there twice. Rows that the page lost have moved elsewhere and stay, unless
 * the list is shorter: then so many have gone.
 */
export function mergeRows<Row>(
  shown: readonly Row[],
  fresh: readonly Row[],
  idOf: IdOf<Row>,
  { start, size = 0, fell = 0, opened }: Place,
): Row[] {
  const renewed = new Map(fresh.map((row) => [idOf(row), row]))
  const place = shown.slice(start, start + size)
  const firstKept = place.findIndex((row) => renewed.has(idOf(row)))
  // the opened row goes first; one before those that stayed may only have moved to the page above
  const doubt = (row: Row) => (idOf(row) === opened ? 0 : place.indexOf(row) > firstKept ? 1 : 2)
  const lost = place.filter((row) => !renewed.has(idOf(row))).sort((a, b) => doubt(a) - doubt(b))
  const gone = new Set(lost.slice(0, Math.max(fell, 0)))

  const rows = shown.filter((row) => !gone.has(row)).map((row) => renewed.get(idOf(row)) ?? row)
  const known = new Map(rows.map((row, i) => [row, i]))
  let next = Math.min(start, rows.length)
  let added = 0
  for (const row of renewed.values()) {
    const at = known.get(row)
    if (at !== undefined) next = Math.max(next, at + added + 1)
    else {
      rows.splice(next++, 0, row)
      added++
    }
  }
  return rows
}
