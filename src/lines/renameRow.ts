import { isBlank } from '@/component/data-select/choice'
import type { Row } from '@/utils/records'

// Documents are made of rows that a list of other documents has.

/**
 * A row under the field names of a line: from "QuoteOrderEntry" to "SalesOrderEntry", `QuoteOrderEntryPrice` and
 * `QuoteOrderEntry_Price` become `SalesOrderEntry_Price`. Of several the first one with a value holds.
 */
export function renameRow(row: Row, from: string, to: string): Row {
  const renamed: Row = {}
  for (const [name, value] of Object.entries(row)) {
    const ending = name.startsWith(from) && name.slice(from.length).replace(/^_/, '')
    const field = ending ? `${to}_${ending}` : name
    if (isBlank(renamed[field])) renamed[field] = value
  }
  return renamed
}

/** A row with what its stored line says besides, for `renameRow`: what the row says comes first, and stays. */
export function filled(row: Row, stored?: Row): Row {
  if (!stored) return row
  // an empty list says nothing either
  const gaps = Object.entries(stored).filter(([name]) => !String(row[name] ?? ''))
  // that of a row may be the whole document's
  return { ...row, ...Object.fromEntries(gaps), Remark: stored.Remark }
}

/** Fields of the line itself, though they lack its prefix: what it is made of, and what it shows. */
const common = new Set([
  'MaterialDataStr',
  'MaterialName',
  'MaterialNick',
  'MaterialSpecifications',
  'MaterialUnit',
  'MaterialSalesPriceHasTax',
  'MaterialPurchasePriceHasTax',
  'Material_Icon',
  'Stock_Nick',
  'Remark',
  'PlaceDetails',
  'ExtendAttr',
  'OrderExtendAttr',
  'attrs',
  'basicAttrs',
  'yewulist',
  'units',
])

const ofSource = /^_(Id|Status|IsClosed|CloseRemark)$/

/**
 * What a new document keeps of such a row. Id, number, state and dates of the one that it comes from stay behind, and so
 * do the ids of its storage places.
 */
export function ownFields(line: Row, prefix: string): Row {
  const isOwn = (name: string) => name.startsWith(`${prefix}_`) && !ofSource.test(name.slice(prefix.length))
  const own = Object.fromEntries(Object.entries(line).filter(([name]) => common.has(name) || isOwn(name)))
  const places = own.PlaceDetails as Row[] | null | undefined
  const apart = { F_Id: '', StockBillEntryPlaceDetail_StockBillEntry: '' }
  return places ? { ...own, PlaceDetails: places.map((place) => ({ ...place, ...apart })) } : own
}
