import { readList } from '@/api/askErp'
import { gone } from '@/api/othersChanges'
import type { Row } from '@/utils/records'

/** All rows of a list at once. */
export const allRows = (entity: string, keyword: Row = {}, action = 'GetList') =>
  readList(`${entity}/${action}`, { keyword, 'pagi.pageSize': 10000, 'pagi.pageIndex': 1 })

/** One row of a list, where the server gives none by its id. */
export async function findRow(entity: string, id: string): Promise<Row> {
  const row = (await allRows(entity)).find(({ rowId, F_Id }) => (rowId ?? F_Id) === id)
  if (!row) throw gone
  return row
}
