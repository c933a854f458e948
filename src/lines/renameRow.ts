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

/** Fields of the line itself, though they lack its prefix: what it is made of, and what it shows. */
const common = new Set([
  'MaterialDataStr',
  'MaterialName',
  'MaterialNick',
  'MaterialSpecifications',
  'MaterialUnit',
  'MaterialQuantity',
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

/** What a new document keeps of such a row. Id, number, state and dates of the one that it comes from stay behind. */
export const ownFields = (line: Row, prefix: string): Row =>
  Object.fromEntries(
    Object.entries(line).filter(
      ([name]) => common.has(name) || (name.startsWith(`${prefix}_`) && name !== `${prefix}_Id`),
    ),
  )
