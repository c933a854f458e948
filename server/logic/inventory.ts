import { find, id, page, rows, type Functions, type Row } from '../engine'

const attributeValues = ['本色', '黑色']

/**
 * The stock by material, warehouse, place and batch. A material's first batch has most of it; what remains has no
 * batch number. Coloured parts are kept apart by colour.
 */
export function inventory(book: string): Row[] {
  return rows(book, 'Material').flatMap((material, i) => {
    const total = material.MaterialInventoryQuantity || 0
    const stock = find(book, 'Stock', material.Material_Stock)
    if (!total || !stock) return []
    const isSmall = total < 50
    const shares = isSmall ? [1] : i % 3 ? [0.6, 0.3, 0.1] : [0.5, 0.2, 0.2, 0.1]
    let left = total
    return shares.map((share, k) => {
      const isLast = k === shares.length - 1
      const quantity = isLast ? left : Math.floor(total * share)
      left = Number((left - quantity).toFixed(3))
      const place = stock.PlaceList?.[(i + k) % 6]
      const unit = material.MaterialUnits[0]
      return {
        rowId: id('Inventory', book, material.F_Id, k),
        Inventory_Material: material.F_Id,
        MaterialName: material.Material_Name,
        MaterialNick: material.Material_Nick,
        MaterialSpecifications: material.Material_Specifications,
        InventoryBatchNo: isLast ? '无' : `P24${String(100 + i * 3 + k)}${k ? '' : '-A'}`,
        InventoryStockId: stock.F_Id,
        InventoryStockName: stock.Stock_Name,
        InventoryStockNick: stock.Stock_Nick,
        InventoryPlaceId: place?.value ?? '',
        InventoryPlaceName: place?.label ?? '',
        InventoryPlaceNick: place ? '货架' : '',
        InventoryQuantity: quantity,
        InventoryUnitNick: unit.Unit_Nick,
        InventoryAvailable: k ? quantity : Math.floor(quantity * 0.8),
        InventoryOccupy: k ? null : quantity - Math.floor(quantity * 0.8),
        InventoryPrice: material.Material_PurchasePrice ?? material.Material_SalesPrice ?? 0,
        OrderExtendAttr: material.Material_Family ? attributeValues[k % 2] : '',
      }
    })
  })
}

const is = (field: string) => (row: Row, value: unknown) => row[field] === value

/** What may be taken in place of a material: others of the same name, else of the same category. */
function substitutes(book: string, materialId: unknown): Row[] {
  const material = find(book, 'Material', materialId)
  const others = rows(book, 'Material').filter((row) => row !== material && row.IsEnabled)
  const named = others.filter((row) => row.Material_Nick === material?.Material_Nick)
  const found = named.length
    ? named
    : others.filter(
        (row) => material?.Material_PurchasePrice && row.Material_Category === material.Material_Category,
      )
  return found.map((row, i) => ({
    Material_Id: row.F_Id,
    Material_Name: row.Material_Name,
    Material_Nick: row.Material_Nick,
    Material_Specifications: row.Material_Specifications,
    Material_Rate: i ? 1.2 : 1,
  }))
}

export const functions: Functions = {
  'api/PSIInventory/Inventory/GetSummary': (ask) =>
    page(ask, inventory(ask.book), {
      search: ['MaterialName', 'MaterialNick', 'MaterialSpecifications', 'InventoryBatchNo'],
      filters: {
        Material: (row, text) => row.MaterialName === text || row.Inventory_Material === text,
        Material_Name: is('MaterialName'),
        Inventory_Stock: is('InventoryStockId'),
        Inventory_Place: is('InventoryPlaceId'),
      },
    }),
  'api/PSIInventory/Inventory/GetInventory': (ask) => {
    const wanted = new Set((ask.body as unknown as Row[]).map((row) => row.Material_Id))
    return rows(ask.book, 'Material')
      .filter((row) => wanted.has(row.F_Id))
      .map((row) => ({
        Inventory_Material: row.F_Id,
        Inventory_Quantity: row.MaterialInventoryQuantity,
      }))
  },
  'api/PSIBase/Substitution/GetSub': (ask) => ({ list: substitutes(ask.book, ask.param('Material_Id')) }),
}
