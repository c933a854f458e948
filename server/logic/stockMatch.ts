import { find, type Functions, type Row } from '../engine'
import { neededMaterials } from '../entities/assignLines'
import { lots } from './lots'
import { rounded } from './lines'

/** What is free of each material, by warehouse and batch; goods under complaint aren't. */
function freeStock(book: string): Map<string, Row[]> {
  const free = new Map<string, Row[]>()
  for (const { material, stock, batch, quantity } of lots(book)) {
    if (find(book, 'Stock', stock)?.Remark?.includes('不参与可用库存')) continue
    const own = free.get(material) ?? []
    free.set(material, own)
    const same = own.find((row) => row.stock === stock && row.batch === batch)
    if (same) same.quantity = rounded(same.quantity + quantity, 4)
    else own.push({ stock, batch, quantity })
  }
  return free
}

export const functions: Functions = {
  // batch by batch: what one row gets is gone for the next
  'api/PSIInventory/Inventory/GetListByMaterial'(ask) {
    const free = freeStock(ask.book)
    return (ask.body as unknown as Row[]).map(({ F_Id, Material, Quantity, SKU }) => {
      const needed = neededMaterials(ask.book).find((row) => row.rowId === F_Id)
      // asked for in the unit of the order, shared out in the main one
      let left = rounded(
        Quantity * (needed ? needed.AssignEntryMQuantity / needed.AssignEntryQuantity : 1),
        4,
      )
      const Details = (free.get(Material) ?? []).flatMap((lot) => {
        const quantity = Math.min(left, lot.quantity)
        if (quantity <= 0) return []
        left = rounded(left - quantity, 4)
        lot.quantity = rounded(lot.quantity - quantity, 4)
        return {
          Inventory_BatchNo: lot.batch,
          Inventory_Stock: lot.stock,
          Inventory_Unit: find(ask.book, 'Material', Material)!.MaterialUnits[0].Unit_Id,
          Inventory_Quantity: quantity,
        }
      })
      return { F_Id, SKU, Details }
    })
  },
}
