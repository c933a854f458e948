import { readErp } from '@/api/askErp'
import { gone } from '@/api/othersChanges'
import type { PagedList } from '@/api/send'
import type { Row } from '@/utils/records'

/** All rows of a list at once. */
export async function allRows(entity: string, keyword: Row = {}, action = 'GetList'): Promise<Row[]> {
  const query = { keyword, 'pagi.pageSize': 10000, 'pagi.pageIndex': 1 }
  return (await readErp<PagedList<Row>>(`${entity}/${action}`, query)).list ?? []
}

/** One of them, where the server gives none by its id. */
export async function findRow(entity: string, id: string): Promise<Row> {
  const row = (await allRows(entity)).find(({ rowId, F_Id }) => (rowId ?? F_Id) === id)
  if (!row) throw gone
  return row
}
