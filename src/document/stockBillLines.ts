import { findCurrency } from '@/api/currencies'
import { ifPermitted } from '@/api/part'
import { attachUnits } from '@/lines/attachUnits'
import { filled } from '@/lines/renameRow'
import { namedPlaces, placesText, stockLine } from '@/lines/stockLine'
import { store, type Currency } from '@/store'
import type { Row } from '@/utils/records'
import { findMainUnit, type MaterialUnit } from '@/utils/units'
import { currencyTerms } from './currencyTerms'
import type { BillSource, StockBillKind } from './stockBill'
import { storedLines } from './storedLines'
import type { DocumentRecord } from './useDocumentPage'

/** A bill has the currency of its first line at the rate of that, or else the standard one. */
export async function currencyOf([line = {}]: readonly Row[]): Promise<Row> {
  const { StockBillEntry_Currency: value, StockBillEntry_ExRate: ExRate } = line
  if (!value || !ExRate)
    return currencyTerms('StockBill', (await findCurrency(value)) ?? (await findCurrency()))
  const named = await ifPermitted(findCurrency(value, true), undefined)
  return currencyTerms('StockBill', { ...named, value, ExRate } as Currency)
}

/** Rows with all that a bill is made of. Of goods that come back lists say little: the bill that booked them has it. */
export async function wholeRows(
  own: StockBillKind,
  source: BillSource,
  rows: readonly Row[],
): Promise<readonly Row[]> {
  if (source !== own.returns) return (await source.completes?.(rows)) ?? rows
  const stored = await storedLines(own.kind, rows)
  return rows.map((row, i) => {
    const { document: bill, line } = stored[i]!
    if (!bill) return row
    const { StockBill_Sender: StockBillSender, StockBill_Department: StockBillDepartment } = bill
    return { ...filled(row, line), StockBillSender, StockBillDepartment }
  })
}

/** The lines that rows become, with their prices and amounts. */
export async function newLines(own: StockBillKind, source: BillSource, rows: readonly Row[]) {
  const kind = source === own.returns ? own.returns.line : own.line
  const lines = await completeLines(
    own,
    rows.map((row) => stockLine(row, source)),
    { made: kind.made },
  )
  return Promise.all(
    lines.map(async (line): Promise<Row> => {
      const counted = { ...line, ...(await source.counts?.(line)) }
      return { ...counted, ...kind.follows?.(counted) }
    }),
  )
}

/** Gives lines their units, and the names that cards and editor know them by: units by three, warehouses by two. */
export async function completeLines(
  own: StockBillKind,
  lines: readonly Row[],
  more?: Parameters<typeof attachUnits>[2],
) {
  const attached = await attachUnits(own.line, lines, more)
  return attached.map((found): Row => {
    const warehouse = store.stockList.find(({ value }) => value === found.StockBillEntry_Stock)
    const PlaceDetails = namedPlaces((found.PlaceDetails ?? []) as Row[], warehouse)
    const line: Row = { ...found, PlaceDetails }
    const { StockBillEntry_UnitNick: unit, StockBillEntry_MUnitNick: mainUnit, Stock_Nick } = line
    const units = (line.units ?? []) as MaterialUnit[]
    const main =
      units.find(({ Nick }) => Nick === mainUnit) ?? findMainUnit({ MaterialUnitList: units }).mainUnit
    return {
      ...line,
      StockBillEntry_MUnit: line.StockBillEntry_MUnit || main.Id,
      StockBillEntry_MUnitNick: mainUnit || main.Nick,
      StockBillEntry_MaterialName: line.StockBillEntry_MaterialName || line.MaterialName,
      StockBillEntry_MaterialUnitNick: unit,
      StockBillEntry_StockNick: Stock_Nick,
      StockPlaceCategoryNick: placesText(PlaceDetails, warehouse),
      ...own.shows?.(line),
    }
  })
}

/**
 * More lines for a bill, from rows that the user chooses: those that it lacks, of its own partner. What the bill didn't
 * know yet the first of them says.
 */
export async function moreLines(own: StockBillKind, bill: DocumentRecord): Promise<Row[] | undefined> {
  const source = bill.StockBill_Returns ? own.returns : own.from
  const chosen = await source?.choose?.(bill)
  if (!source || !chosen?.length) return
  const rows = await wholeRows(own, source, chosen)
  const head = source.head(rows[0]!)
  const [field, fault] = own.partner ?? []
  const partner = field && (bill[field] || head[field])
  if (field && rows.some((row) => source.head(row)[field] !== partner)) throw fault

  const known = bill.Details?.map((line) => line[source.link]) ?? []
  const lines = (await newLines(own, source, rows)).filter((line) => !known.includes(line[source.link]))
  if (!known.length) Object.assign(bill, await currencyOf(lines))
  for (const [name, value] of Object.entries(head))
    if (value && (!bill[name] || source.leads?.includes(name))) bill[name] = value
  return lines
}
