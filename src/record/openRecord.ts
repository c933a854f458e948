import Tool from '@/common/tool'
import { handOver } from '@/selection/handOff'
import type { Path } from '@/routes'
import type { Row } from '@/store'

/** The pages of master records. */
const pages = {
  customer: '/pagesA/sales/customer/detail',
  supplier: '/pagesA/purchase/supplier/detail',
} satisfies Record<string, Path>

/** Opens a master record by the row that a list has of it; without one the page makes a new record. */
export function openRecord(kind: keyof typeof pages, row?: Row) {
  if (!row) return Tool.toPage(pages[kind])
  handOver('shuju', row)
  return Tool.toPage(pages[kind], { id: row.F_Id ?? row.rowId })
}
