import { derived, find, id, keptPerBook, page, rows, type Functions, type Row } from '../engine'
import { billType } from './billTypes'
import { rounded } from './lines'
import { isApproved, mainQuantity } from './links'

/** Goods of one batch in one place, in main units. Coloured parts are kept apart by colour. */
interface Lot {
  material: string
  stock: string
  place: string
  /** "无" when there is none */
  batch: string
  quantity: number
  attribute?: string
}

const colours = ['本色', '黑色']

/** What lay where at first: a material's first batch has most of it; what remains has no batch number. */
export function opening(book: string): Lot[] {
  return rows(book, 'Material').flatMap((material, i) => {
    const total = material.MaterialInventoryQuantity || 0
    const stock = find(book, 'Stock', material.Material_Stock)
    if (!total || !stock) return []
    const shares = total < 50 ? [1] : i % 3 ? [0.6, 0.3, 0.1] : [0.5, 0.2, 0.2, 0.1]
    let left = total
    return shares.map((share, k) => {
      const isLast = k === shares.length - 1
      const quantity = isLast ? left : Math.floor(total * share)
      left = rounded(left - quantity, 3)
      return {
        material: material.F_Id,
        stock: stock.F_Id,
        place: stock.PlaceList[(i + k) % 6]?.value ?? '',
        batch: isLast ? '无' : `P24${String(100 + i * 3 + k)}${k ? '' : '-A'}`,
        quantity,
        attribute: material.Material_Family ? colours[k % 2] : '',
      }
    })
  })
}

type Moves = Map<string, Lot>

/** Sums up what approved bills have moved; `sign` -1 takes it back. Goods that return move the other way. */
function move(moves: Moves, book: string, bills: Row[], sign: 1 | -1): Moves {
  for (const bill of bills.filter((one) => isApproved(one, 'StockBill')))
    for (const line of bill.Details ?? [])
      for (const { place, quantity } of split(line)) {
        const material = line.StockBillEntry_Material
        const stock = line.StockBillEntry_Stock || find(book, 'Material', material)?.Material_Stock
        const batch = line.StockBillEntry_BatchNo || '无'
        const key = [material, stock, place, batch].join()
        const lot = moves.get(key) ?? { material, stock, place, batch, quantity: 0 }
        moves.set(key, lot)
        lot.quantity += quantity * sign * (billType(bill).moves === 'in' ? 1 : -1)
      }
  return moves
}

/** A line's quantity by storage places, and what lies in none. */
function split(line: Row): { place: string; quantity: number }[] {
  const places = (line.PlaceDetails ?? []).map((row: Row) => ({
    place: row.StockBillEntryPlaceDetail_PlaceId,
    quantity: mainQuantity(row, 'StockBillEntryPlaceDetail'),
  }))
  const placed = places.reduce((sum: number, { quantity }: Lot) => sum + quantity, 0)
  return [...places, { place: '', quantity: mainQuantity(line, 'StockBillEntry') - placed }]
}

const counted = keptPerBook((): Moves => new Map())

/**
 * The bills of the seeds: what those moved that are approved is in the materials' figures already. Those figures tell
 * nothing of warehouses, so transfers still move their goods.
 */
export function countIn(book: string, bills: Row[]): Row[] {
  const booked = bills.filter((bill) => bill.StockBill_Type !== '700100')
  move(counted(book), book, booked, -1)
  return bills
}

/** What lies where now. */
export const lots = derived((book): Lot[] => {
  const all = opening(book)
  const bills = rows(book, 'StockBill')
  const since: Moves = new Map([...counted(book)].map(([key, lot]) => [key, { ...lot }]))
  for (const change of move(since, book, bills, 1).values()) {
    if (!rounded(change.quantity, 4)) continue
    const same = (lot: Lot) =>
      lot.material === change.material && lot.stock === change.stock && lot.batch === change.batch
    // goods without a place are taken from where their batch lies
    const lot =
      all.find((one) => same(one) && one.place === change.place) ??
      (change.place ? undefined : all.find(same))
    if (lot) lot.quantity = rounded(lot.quantity + change.quantity, 4)
    else all.push({ ...change, quantity: rounded(change.quantity, 4) })
  }
  return all.filter(({ quantity }) => quantity)
})

/** How much there is of each material, by its id; also by material and warehouse, joined by a comma. */
export const onHand = derived((book) => {
  const sums = new Map<string, number>()
  for (const { material, stock, quantity } of lots(book))
    for (const key of [material, `${material},${stock}`])
      sums.set(key, rounded((sums.get(key) ?? 0) + quantity, 4))
  return sums
})

/** The stock by material, warehouse, place and batch, as lists answer it. */
export function inventory(book: string): Row[] {
  const seen = new Set<string>()
  return lots(book).map(
    ({ material: materialId, stock: stockId, place: placeId, batch, quantity, attribute }) => {
      const material = find(book, 'Material', materialId)
      const stock = find(book, 'Stock', stockId)
      const place = stock?.PlaceList.find(({ value }: Row) => value === placeId)
      // a part of each material's first lot is promised to somebody
      const free = seen.has(materialId) || quantity < 0 ? quantity : Math.floor(quantity * 0.8)
      seen.add(materialId)
      return {
        rowId: id('Inventory', book, materialId, stockId, placeId, batch),
        Inventory_Material: materialId,
        MaterialName: material?.Material_Name,
        MaterialNick: material?.Material_Nick,
        MaterialSpecifications: material?.Material_Specifications,
        InventoryBatchNo: batch,
        InventoryStockId: stockId,
        InventoryStockName: stock?.Stock_Name,
        InventoryStockNick: stock?.Stock_Nick,
        InventoryPlaceId: placeId,
        InventoryPlaceName: place?.label ?? '',
        InventoryPlaceNick: place ? '货架' : '',
        InventoryQuantity: quantity,
        InventoryUnitNick: material?.MaterialUnits[0].Unit_Nick,
        MaterialUnit: material?.MaterialUnits[0].Unit_Nick,
        InventoryAvailable: free,
        InventoryOccupy: rounded(quantity - free, 4) || null,
        InventoryPrice: material?.Material_PurchasePrice ?? material?.Material_SalesPrice ?? 0,
        OrderExtendAttr: attribute ?? '',
      }
    },
  )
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
