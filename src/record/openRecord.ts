import Tool from '@/common/tool'
import { usePage, type Path, type Query } from '@/host'
import { handOver, takeHandOff, type HandOff } from '@/selection/handOff'
import type { Row } from '@/utils/records'

interface RecordPlace {
  page: Path
  query?: Query
  /** Where the page finds the row that the list has of the record. */
  row: HandOff
  /** The field of the id by which its query names the record, so that it can be read. */
  id?: 'F_Id' | 'rowId'
}

/** The pages of master records. */
const places = {
  customer: { page: '/pagesA/sales/customer/detail', row: 'shuju', id: 'F_Id' },
  supplier: { page: '/pagesA/purchase/supplier/detail', row: 'shuju', id: 'F_Id' },
  period: { page: '/pagesA/select/addPeriod/addPeriod', row: 'selectPeriod', id: 'F_Id' },
  feeType: { page: '/pagesA/select/addFeeType/addFeeType', row: 'selectFeeType', id: 'rowId' },
  payType: {
    page: '/pagesA/select/addFeeType/addFeeType',
    row: 'selectFeeType',
    id: 'rowId',
    query: { PayType: 'true' },
  },
  contact: { page: '/pagesA/sales/customer/contactDetail', row: 'chooseCustomer' },
  opportunity: { page: '/pagesA/sales/crm/opportunity/detail', row: 'opportunityDetail', id: 'rowId' },
  clue: { page: '/pagesA/sales/crm/clue/detail', row: 'clueDetail', id: 'rowId' },
  project: { page: '/pagesA/sales/crm/project/detail', row: 'crmProjectDetail', id: 'rowId' },
  transport: { page: '/pagesA/basicdata/transport/detail', row: 'transportData', id: 'F_Id' },
  file: { page: '/pagesA/basicdata/imganddocmgt/detail', row: 'imgData' },
} satisfies Record<string, RecordPlace>
export type RecordKind = keyof typeof places

/**
 * Opens a master record by the row that a list has of it; without one the page makes a new record. `more` joins the
 * query.
 */
export async function openRecord(kind: RecordKind, row?: Row, more?: Query) {
  const place: RecordPlace = places[kind]
  if (row) handOver(place.row, row)
  const query = { ...place.query, ...more, ...(row && place.id && { id: row[place.id] ?? row.rowId }) }
  const opened = await Tool.toPage(place.page, query)
  // what nobody took would be the beginning of the next new record
  if (row && !opened) takeHandOff(place.row)
  return opened
}

/** For the setup() of a record's page: the row by which it was opened, and not one that another page has left. */
export function openedRow(kind: RecordKind) {
  const place: RecordPlace = places[kind]
  const row = takeHandOff(place.row) as Row | undefined
  return !place.id || row?.[place.id] === usePage().query.id ? row : undefined
}
