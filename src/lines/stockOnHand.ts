import { erp } from '@/api/client'
import type { PagedList } from '@/api/send'
import { formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/** How much of a stock line's material lies in its warehouse, of its batch. */
export async function stockOnHand(line: Row): Promise<Row> {
  const read = (ending: string) => line[`StockBillEntry_${ending}`] ?? ''
  const keyword = {
    ExpandBatchNo: true,
    ExpandStock: true,
    ExpandPlace: true,
    ExpandSKU: true,
    Material_Name: read('MaterialName') || line.MaterialName,
    Material_Nick: read('MaterialNick') || line.MaterialNick,
    Material_Specifications: read('MaterialSpecifications') || read('Specifications'),
    Inventory_BatchNo: read('BatchNo'),
    Inventory_Stock: read('Stock'),
    Inventory_Place: '',
    OrderExtendAttr: '',
  }
  const { list } = await erp.get<PagedList<Row>>('api/PSIInventory/Inventory/GetSummary', {
    keyword,
    'pagi.pageSize': 1000,
    'pagi.pageIndex': 1,
  })
  return {
    MaterialQuantity: formatNum(list.reduce((sum, row) => sum + readNumber(row.InventoryQuantity), 0)),
  }
}

/** How much of a material lies in a warehouse, of any batch; nothing where that can't be had. */
export async function inWarehouse(warehouse: unknown, material: unknown) {
  const rows = await erp
    .post<Row[] | null>('api/PSIInventory/Inventory/GetInventory', [
      { Inventory_Stock: warehouse, Material_Id: material },
    ])
    .catch(() => undefined)
  return rows && formatNum(rows.reduce((sum, row) => sum + readNumber(row.Inventory_Quantity), 0))
}
