import Tool from '@/common/tool'
import type { Path, Query } from '@/host'
import { handOver, takeHandOff, type HandOff } from '@/selection/handOff'
import type { Row } from '@/utils/records'

interface RecordPlace {
  page: Path
  query?: Query
  /** Where the page finds the row that the list has of the record. */
  row: HandOff
  /** It reads the record whole, by the id in its query. */
  byId?: true
}

/** The pages of master records. */
const places = {
  customer: { page: '/pagesA/sales/customer/detail', row: 'shuju', byId: true },
  supplier: { page: '/pagesA/purchase/supplier/detail', row: 'shuju', byId: true },
  period: { page: '/pagesA/select/addPeriod/addPeriod', row: 'selectPeriod' },
  feeType: { page: '/pagesA/select/addFeeType/addFeeType', row: 'selectFeeType' },
  payType: { page: '/pagesA/select/addFeeType/addFeeType', row: 'selectFeeType', query: { PayType: 'true' } },
  transport: { page: '/pagesA/basicdata/transport/detail', row: 'transportData', byId: true },
} satisfies Record<string, RecordPlace>
export type RecordKind = keyof typeof places

/**
 * Opens a master record by the row that a list has of it; without one the page makes a new record. `more` joins the
 * query.
 */
export async function openRecord(kind: RecordKind, row?: Row, more?: Query) {
  const place: RecordPlace = places[kind]
  if (row) handOver(place.row, row)
  const query = { ...place.query, ...more, ...(row && place.byId && { id: row.F_Id ?? row.rowId }) }
  const opened = await Tool.toPage(place.page, query)
  // what nobody took would be the beginning of the next new record
  if (row && !opened) takeHandOff(place.row)
  return opened
}
