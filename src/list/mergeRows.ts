export type IdOf<Row> = (row: Row) => unknown

/**
 * Lays a page over the rows that are shown: known rows are renewed where they stand, new ones come in from `start`
 * on, each behind the row that it follows, and no row is there twice.
 */
export function mergeRows<Row>(
  shown: readonly Row[],
  fresh: readonly Row[],
  idOf: IdOf<Row>,
  start = shown.length,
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

/**
 * Of the rows that were on a page and aren't any more, those that have gone: so many as the list is shorter. The
 * others have moved elsewhere. Whether the rows above all that stayed have gone or moved up, only the page above
 * can tell, but for the one that the user had opened.
 */
export function goneRows<Row>(
  before: readonly Row[],
  fresh: readonly Row[],
  idOf: IdOf<Row>,
  { fell, opened, isFirst }: { fell: number; opened: unknown; isFirst: boolean },
) {
  const ids = new Set(fresh.map(idOf))
  const firstKept = isFirst ? -1 : before.findIndex((row) => ids.has(idOf(row)))
  const lost = before.filter((row) => !ids.has(idOf(row)))
  const isSure = (row: Row) => idOf(row) === opened || before.indexOf(row) > firstKept
  const gone = lost
    .filter(isSure)
    .sort((row) => (idOf(row) === opened ? -1 : 0))
    .slice(0, Math.max(fell, 0))
  return { gone, doubtful: gone.length < fell ? lost.filter((row) => !isSure(row)) : [] }
}
