/*
 * Turns lots into stock rows with the names of material, warehouse and place joined in, and
 * answers requests for stock lists, plain quantities and substitutes. The summary builds its rows
 * from all lots before it filters and pages them. Plain quantities skip those rows and are looked
 * up in the sums of `onHand`.
 */
import { find, id, page, readFilter, rows, textIn, type Functions, type Row } from '../engine'
import { readLabel } from './decode'
import { rounded } from './lines'
import { allLots, lots, onHand } from './lots'

/** The stock by material, warehouse, place, batch and what else sets goods apart, as lists answer it. */
export function inventory(book: string, from = lots(book)): Row[] {
  // Holds the materials that have had a lot already, so the order of `from` decides which lot
  // carries the promised part.
  const seen = new Set<string>()
  return from.map((lot) => {
    const { quantity, batch } = lot
    const material = find(book, 'Material', lot.material)
    const stock = find(book, 'Stock', lot.stock)
    const place = stock?.PlaceList.find(({ value }: Row) => value === lot.place)
    // The quantity is shown under the first unit without any conversion. A lot whose material
    // isn't found still gives a row, with its names undefined.
    const unit = material?.MaterialUnits[0]
    // a part of each material's first lot is promised to somebody
    const free = seen.has(lot.material) || quantity < 0 ? quantity : Math.floor(quantity * 0.8)
    // Marked only after `free` is worked out, or no lot would count as the first. A first lot of
    // 10 has 8 free and 2 occupied; a second lot of 10 is wholly free, and its occupied 0 becomes
    // null. A negative first lot is marked too, so later lots of that material aren't reduced.
    seen.add(lot.material)
    const attributes = Object.values(lot.attributes)
    // The attributes come last, so one with the key of a field above replaces it. A lot made on
    // "2024-05-07" shows "2024/5/7 00:00:00", and one without a date shows an empty text.
    return {
      rowId: id('Inventory', book, lot.material, lot.stock, lot.place, batch, ...attributes),
      Inventory_Material: lot.material,
      MaterialId: lot.material,
      MaterialName: material?.Material_Name,
      MaterialNick: material?.Material_Nick,
      MaterialSpecifications: material?.Material_Specifications,
      MaterialFamily: material?.Material_Family ?? '',
      MaterialPriceScale: material?.Material_PriceScale,
      MaterialExpiration: material?.Material_Expiration ?? null,
      MaterialUnit: unit?.Unit_Nick,
      InventoryBatchNo: batch,
      InventoryStockId: lot.stock,
      InventoryStockName: stock?.Stock_Name,
      InventoryStockNick: stock?.Stock_Nick,
      InventoryPlaceId: lot.place,
      InventoryPlaceName: place?.label ?? '',
      InventoryPlaceNick: '',
      InventoryQuantity: quantity,
      InventoryUnit: unit?.Unit_Id,
      InventoryUnitNick: unit?.Unit_Nick,
      InventoryAvailable: free,
      InventoryOccupy: rounded(quantity - free, 4) || null,
      InventoryPrice: material?.Material_PurchasePrice ?? material?.Material_SalesPrice ?? null,
      MFG: slashed(lot.made),
      Exp: slashed(lot.expires),
      OrderExtendAttr: attributes.join(';'),
      ...lot.attributes,
    }
  })
}

/** A day as the stock lists write it: "2024/5/7 00:00:00". */
const slashed = (date = '') => date && `${date.split(' ')[0]!.replace(/-0?/g, '/')} 00:00:00`

/**
 * Compares strictly, so a number doesn't match the same digits as text.
 */
const is = (field: string) => (row: Row, value: unknown) => row[field] === value

/** People type parts of what they look for; a whole code finds its material alone. */
const materialBy =
  (book: string, ...fields: string[]) =>
  (row: Row, text: unknown) =>
    rows(book, 'Material').some((one) => one.Material_Name === text)
      ? row.MaterialName === text
      : textIn(...fields)(row, text)

/** What may be taken in place of a material: others of the same name, else of the same category. */
function substitutes(book: string, materialId: unknown): Row[] {
  const material = find(book, 'Material', materialId)
  const others = rows(book, 'Material').filter((row) => row !== material && row.IsEnabled)
  const named = others.filter((row) => row.Material_Nick === material?.Material_Nick)
  // The category counts only when no other enabled material shares the name, and only for a
  // material with a purchase price; an unknown id therefore finds nothing by category.
  const found = named.length
    ? named
    : others.filter(
        (row) => material?.Material_PurchasePrice && row.Material_Category === material.Material_Category,
      )
  // The first one found is exchanged one to one, each later one at 1.2, so the order of the stored
  // materials matters.
  return found.map((row, i) => ({
    Material_Id: row.F_Id,
    Material_Name: row.Material_Name,
    Material_Nick: row.Material_Nick,
    Material_Specifications: row.Material_Specifications,
    Material_Rate: i ? 1.2 : 1,
  }))
}

/**
 * `onHand` is read with two kinds of keys: "M1" for a material in all warehouses, "M1,S2" for it
 * in one. A missing key counts as 0.
 */
export const functions: Functions = {
  'api/PSIInventory/Inventory/GetSummary'(ask) {
    // "无" is a batch only where batches are listed by their warehouse
    const stock = inventory(ask.book, allLots(ask.book)).map((row) => ({
      ...row,
      InventoryBatchNo: row.InventoryBatchNo === '无' ? '' : row.InventoryBatchNo,
    }))
    // The filters see the rows as mapped above, with "无" already blank.
    const answer = page(ask, stock, {
      search: ['MaterialName', 'MaterialNick', 'MaterialSpecifications', 'InventoryBatchNo'],
      filters: {
        Barcode(row, text) {
          const { code, batch } = readLabel(text)
          return row.MaterialName === code && row.InventoryBatchNo === batch
        },
        // Negative stock stays in the list; just an exact 0 is dropped.
        HideZeroQuantityRow: (row) => row.InventoryQuantity !== 0,
        Material: materialBy(
          ask.book,
          ...['MaterialId', 'MaterialName', 'MaterialNick', 'MaterialSpecifications'],
          ...['InventoryBatchNo', 'InventoryStockName', 'InventoryStockNick'],
        ),
        Material_Name: materialBy(ask.book, 'MaterialName'),
        Inventory_Stock: is('InventoryStockId'),
        Inventory_Place: is('InventoryPlaceId'),
      },
      omits: readFilter(ask.param('keyword')).ExpandId ? [] : ['MaterialId'],
    })
    // An extra column appears only if a row of this answer has a non-empty value under the entry's
    // id, so the columns can differ between answers.
    const told = rows(ask.book, 'FamilyEntry').filter(({ F_Id }) => answer.list.some((row) => row[F_Id]))
    return {
      ...answer,
      asyncColumns: told.map((row) => ({ title: row.FamilyEntry_Nick, dataIndex: row.F_Id })),
    }
  },
  // one row for each that is asked for, in its warehouse or in all
  'api/PSIInventory/Inventory/GetInventory': (ask) =>
    (ask.body as unknown as Row[]).map(({ Material_Id, Inventory_Stock }) => ({
      Inventory_Material: Material_Id,
      Inventory_Stock: Inventory_Stock ?? '',
      Inventory_Quantity:
        onHand(ask.book).get(Inventory_Stock ? `${Material_Id},${Inventory_Stock}` : Material_Id) ?? 0,
    })),
  'api/PSIBase/Substitution/GetSub': (ask) => ({ list: substitutes(ask.book, ask.param('Material_Id')) }),
}
