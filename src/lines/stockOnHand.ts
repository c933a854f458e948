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
  const rows = await inventory([{ Inventory_Stock: warehouse, Material_Id: material }])
  return rows && formatNum(rows.reduce((sum, row) => sum + readNumber(row.Inventory_Quantity), 0))
}

/** How much there is of some materials in all warehouses, in main units; of none where that can't be had. */
export async function inStock(materials: readonly unknown[]): Promise<Map<unknown, number>> {
  const rows = materials.length && (await inventory(materials.map((id) => ({ Material_Id: id }))))
  return new Map((rows || []).map((row) => [row.Inventory_Material, readNumber(row.Inventory_Quantity)]))
}

const inventory = (wanted: Row[]) =>
  erp.post<Row[] | null>('api/PSIInventory/Inventory/GetInventory', wanted).catch(() => undefined)
