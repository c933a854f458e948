/*
 * Turns a scanned label into the material, batch, unit and warehouse that it stands for. The label
 * is split and its code looked up among the materials; an unknown code gives null. Then the Type
 * parameter picks an entry of the sources, which adds what that kind of bill needs: an order line,
 * a finished product or the lot in stock. Those fields are spread last and win over general ones
 * of the same name. A Type without an entry, or a search without a result, adds nothing.
 */
import { find, rows, type Functions, type Row } from '../engine'
import { waitingProducts } from '../entities/closures'
import { materialOption } from '../entities/materials'
import { openNotices } from '../entities/notices'
import { purchaseLines } from '../entities/purchaseOrders'
import { lots } from './lots'
import { isApproved } from './links'

/** So many pieces are in a package without a box of its own. */
const packed = 10

/** What a label adds to its material, by the kind of bill that it is scanned for. */
const sources: Record<string, (book: string, material: Row, batch: string) => Row | undefined> = {
  PurchaseInStock: orderedLine,
  AssignInStock: madeProduct,
  // Goods without a batch are looked up under "无", while the answer repeats the label's empty
  // batch. If there is no such lot, the warehouse stays empty.
  SalesOutStock(book, material, batch) {
    const lot = lots(book).find((one) => one.material === material.F_Id && one.batch === (batch || '无'))
    return {
      Inventory_Material: material.F_Id,
      Inventory_BatchNo: batch,
      Inventory_Stock: lot?.stock ?? '',
      Inventory_ExtendAttrSKU: '',
    }
  },
}

/** The oldest line of a purchase order that waits for the material, and its notice. */
function orderedLine(book: string, material: Row): Row | undefined {
  // findLast gives the oldest line because the list has the newest first; sorted the other way, it
  // would pick the latest order.
  const line = purchaseLines(book).findLast(
    (row) =>
      row.PurchaseOrderEntry_Material === material.F_Id &&
      isApproved(row, 'PurchaseOrder') &&
      !row.IsClosed &&
      row.PurchaseOrderEntry_WaitInPutQuantity > 0,
  )
  // The prefix also lets the fields of the order's lines through. The quantities are then repeated
  // under further names, one of which differs from its source by a missing underscore alone.
  return (
    line && {
      ...Object.fromEntries(Object.entries(line).filter(([name]) => name.startsWith('PurchaseOrder'))),
      Order: line.PurchaseOrder_Name,
      PurchaseOrderEntry_StockBillQuantity: line.PurchaseOrderEntry_AlreadyInPutQuantity,
      PurchaseOrderEntryWaitInPutQuantity: line.PurchaseOrderEntry_WaitInPutQuantity,
      ...openNotices(book).get(line.PurchaseOrderEntry_Id),
    }
  )
}

/** The product of a production order that waits for the warehouse. */
function madeProduct(book: string, material: Row, batch: string): Row | undefined {
  const waiting = waitingProducts(book).filter((row) => row.AssignProductMaterialId === material.F_Id)
  // A batch that matches no closure is no obstacle: the last product waiting is taken instead.
  const row = waiting.find((one) => one.Closure_BatchNo === batch) ?? waiting.at(-1)
  return (
    row && {
      Assign_Id: row.AssignId,
      Assign_Name: row.AssignName,
      Assign_Department: row.AssignProductDepartment,
      AssignProduct_Id: row.AssignProductId,
      AssignProduct_Assign: row.AssignId,
      AssignProduct_Name: row.AssignProductName,
      AssignProduct_Department: row.AssignProductDepartment,
      AssignProduct_SalesOrder: row.AssignProductSalesOrder,
      AssignProduct_SalesOrderEntry: row.AssignProductSalesOrderEntry,
      AssignProduct_Unit: row.AssignProductMaterialUnit,
      AssignProduct_MUnit: row.AssignProductMaterialMUnit,
      AssignProduct_AllExtendAttr: row.AssignProduct_AllExtendAttr,
      Closure_Id: row.Closure_Id,
      Closure_Name: row.AssignProductClosureName,
      Closure_Stock: row.Closure_Stock,
    }
  )
}

/**
 * A label is a material's code, "+" and the batch. A third part behind another "+" is the number of a box, which holds
 * one of the material's larger unit.
 */
export function readLabel(text: unknown) {
  // "M1+B7+3" gives code M1, batch B7 and box 3, and "M1" alone leaves the other two empty.
  // "M1++3" is a box without a batch.
  const [code, batch = '', box = ''] = String(text).trim().split('+')
  return { code, batch, box }
}

export const functions: Functions = {
  'api/PSIBase/Decode/DecodeSource'(ask) {
    const { code, batch, box } = readLabel(ask.param('barcode'))
    const material = rows(ask.book, 'Material').find((row) => row.Material_Name === code)
    if (!material) return null
    const lot = lots(ask.book).find((one) => one.material === material.F_Id && one.batch === (batch || '无'))
    // The main unit comes first in the list, which must not be empty, as the answer reads its
    // names.
    const [main, ...larger] = material.MaterialUnits
    // The larger unit needs both a box number and a unit with a conversion above 1. It then counts
    // as 1; in all other cases the answer is 10 main units.
    const unit = (box && larger.find((one: { Unit_Conversion: number }) => one.Unit_Conversion > 1)) || main
    const { MaterialUnitList } = materialOption(material, ask.book)
    const stock = lot?.stock ?? material.Material_Stock
    return {
      Material_Id: material.F_Id,
      Material: code,
      Material_Name: code,
      Material_Nick: material.Material_Nick,
      Material_Specifications: material.Material_Specifications,
      Material_MeasureId: material.Material_MeasureId,
      Material_Stock: material.Material_Stock,
      MaterialUnit: MaterialUnitList,
      MaterialUnitList,
      BatchNo: batch,
      BoxNum: box,
      SKU: '',
      Serial: box,
      InDate: '',
      Stock: stock,
      Stock_Name: find(ask.book, 'Stock', stock)?.Stock_Nick ?? '',
      Quantity: unit === main ? packed : 1,
      Unit: unit.Unit_Nick,
      Unit_Id: unit.Unit_Id,
      Unit_Name: unit.Unit_Nick,
      Unit_Nick: unit.Unit_Nick,
      ...sources[ask.param('Type')]?.(ask.book, material, batch),
    }
  },
}
