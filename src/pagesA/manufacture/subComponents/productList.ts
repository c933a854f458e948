import Tool from '@/common/tool'
import { getSortConfig } from '@/config/sortFields'
import type { ListTab } from '@/list'
import { changeVuex } from '@/store'
import type { Row } from '@/utils/records'
import { scannedId } from '@/utils/text'

// What the lists of products in production share: their order, which the user chooses for all of them, and the way to
// the report of a process.

export const productSort: ListTab['sort'] = {
  fields: getSortConfig('QueryScheme-AllManufactureOrders').map((field) =>
    ['Assign_DateTime', 'Assign_Name'].includes(field.fieldValue) ? { ...field, sortMode: 'DESC' } : field,
  ),
  identity: 'ManufactureManage,ManufactureProduct,manufactureProductList,All',
  stays: true,
  all: true,
}

const reportPage = '/pagesA/manufacture/processreport/detail'

/** Opens the page that reports work at one of the processes of a product. */
export function reportProcess(product: Row) {
  changeVuex({ name: 'processreportItem', data: product })
  return Tool.toPage(reportPage)
}

/** Opens that page for the process whose code was scanned; false for any other text. */
export function reportScanned(text: string) {
  const id = scannedId(text)
  if (id) void Tool.toPage(reportPage, { id })
  return !!id
}
