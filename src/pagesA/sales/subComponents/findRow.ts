import { readErp } from '@/api/askErp'
import type { PagedList } from '@/api/send'
import type { Row } from '@/utils/records'

/** All rows of a list at once. */
export async function allRows(entity: string, keyword: Row = {}): Promise<Row[]> {
  const query = { keyword, 'pagi.pageSize': 10000, 'pagi.pageIndex': 1 }
  return (await readErp<PagedList<Row>>(`${entity}/GetList`, query)).list ?? []
}

/** One of them, where the server gives none by its id. */
export async function findRow(entity: string, id: string): Promise<Row> {
  const row = (await allRows(entity)).find(({ rowId }) => rowId === id)
  if (!row) throw '数据不存在或已被删除'
  return row
}
