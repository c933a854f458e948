export type IdOf<Row> = (row: Row) => unknown

/**
 * Lays a page over the rows that are shown: known rows are renewed where they stand, new ones come in from `start`
 * on, each behind the row that it follows, and no row is there twice.
 */
export function mergeRows<Row>(
  shown: readonly Row[],
  fresh: readonly Row[],
  idOf: IdOf<Row>,
  start: number,
): Row[] {
  const renewed = new Map(fresh.map((row) => [idOf(row), row]))
  const rows = shown.map((row) => renewed.get(idOf(row)) ?? row)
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
