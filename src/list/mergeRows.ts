export type IdOf<Row> = (row: Row) => unknown

/** Adds the rows of a further page. Those already shown are renewed where they stand. */
export function appendRows<Row>(shown: readonly Row[], fresh: readonly Row[], idOf: IdOf<Row>): Row[] {
  const waiting = new Map(fresh.map((row) => [idOf(row), row]))
  const rows = shown.map((row) => take(waiting, idOf(row)) ?? row)
  return [...rows, ...waiting.values()]
}

function take<Row>(rows: Map<unknown, Row>, id: unknown) {
  const row = rows.get(id)
  rows.delete(id)
  return row
}

/**
 * Lays the rows of a page that was read again over those shown: known rows are renewed where they stand, new ones
 * come in behind the row that they follow. Rows that the page lost moved elsewhere, unless the total fell: then
 * so many have gone, first the one that the user had opened.
 */
export function mergeRows<Row>(
  shown: readonly Row[],
  fresh: readonly Row[],
  {
    start,
    size,
    fell,
    opened,
    idOf,
  }: { start: number; size: number; fell: number; opened: unknown; idOf: IdOf<Row> },
): Row[] {
  const ids = new Set(fresh.map(idOf))
  const lost = shown.slice(start, start + size).filter((row) => !ids.has(idOf(row)))
  // rows before the first that stayed may only have moved up a page
  const firstKept = shown.findIndex((row, i) => i >= start && ids.has(idOf(row)))
  const doubt = (row: Row) => (idOf(row) === opened ? 0 : shown.indexOf(row) > firstKept ? 1 : 2)
  const gone = new Set(lost.sort((a, b) => doubt(a) - doubt(b)).slice(0, Math.max(fell, 0)))

  const renewed = new Map(fresh.map((row) => [idOf(row), row]))
  const rows = shown.filter((row) => !gone.has(row)).map((row) => renewed.get(idOf(row)) ?? row)
  let place = Math.min(start, rows.length)
  for (const row of fresh) {
    const known = rows.indexOf(row)
    if (known >= 0) place = known + 1
    else rows.splice(place++, 0, row)
  }
  return rows
}
