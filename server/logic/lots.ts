import { day, derived, find, keptPerBook, rows, type Row } from '../engine'
import { setApart } from './attributes'
import { billType } from './billTypes'
import { rounded } from './lines'
import { isApproved, mainQuantity } from './links'

/** Goods of one batch in one place, in main units. */
export interface Lot {
  material: string
  stock: string
  place: string
  /** "无" when there is none */
  batch: string
  /** what else sets goods of one material apart, such as their colour, by the id of the attribute */
  attributes: Record<string, string>
  quantity: number
  /** days, as far as they are known */
  made?: string
  expires?: string
}

const variants: Record<string, [string, string]> = { 颜色: ['本色', '黑色'], '长度(mm)': ['3000', '6000'] }

/** Dates of the first batches of what doesn't keep for ever: one is almost over, and nobody knows when it was made. */
function dates(life: number | undefined, k: number): Partial<Lot> {
  if (!life) return {}
  const age = Math.round(life * [0.3, 0.95, 0.5][k]!)
  return { expires: day(life - age), ...(k !== 1 && { made: day(-age) }) }
}

/**
 * What lay where at first: a material's first batch has most of it; what remains has no batch number. Where colours or
 * lengths are told apart, a batch has two of them. Later changes of materials move nothing.
 */
export const opening = keptPerBook((book): Lot[] =>
  rows(book, 'Material').flatMap((material, i) => {
    const total = material.MaterialInventoryQuantity || 0
    const stock = find(book, 'Stock', material.Material_Stock)
    if (!total || !stock) return []
    const attribute = rows(book, 'FamilyEntry').find(
      (row) => row.FamilyId === material.Material_Family && variants[row.FamilyEntry_Nick],
    )
    const shares = total < 50 ? [1] : i % 3 ? [0.6, 0.3, 0.1] : [0.5, 0.2, 0.2, 0.1]
    let left = total
    return shares.map((share, k) => {
      const isLast = k === shares.length - 1
      const quantity = isLast ? left : Math.floor(total * share)
      left = rounded(left - quantity, 3)
      const batch = attribute ? Math.floor(k / 2) : k
      return {
        material: material.F_Id,
        stock: stock.F_Id,
        place: stock.PlaceList[(i + batch) % 6]?.value ?? '',
        batch: isLast ? '无' : `P24${String(100 + i * 3 + batch)}${batch ? '' : '-A'}`,
        attributes: attribute
          ? { [attribute.F_Id]: variants[attribute.FamilyEntry_Nick]![isLast || k % 2 ? 1 : 0] }
          : {},
        quantity,
        ...(!isLast && dates(material.Material_Expiration, k)),
      }
    })
  }),
)

type Moves = Map<string, Lot>

/** Sums up what approved bills have moved; `sign` -1 takes it back. Goods that return move the other way. */
function move(moves: Moves, book: string, bills: Row[], sign: 1 | -1): Moves {
  for (const bill of bills.filter((one) => isApproved(one, 'StockBill')))
    for (const line of bill.Details ?? [])
      for (const { place, quantity } of split(line)) {
        const material = line.StockBillEntry_Material
        const stock = line.StockBillEntry_Stock || find(book, 'Material', material)?.Material_Stock
        const batch = line.StockBillEntry_BatchNo || '无'
        const attributes = setApart(line, 'StockBillEntry')
        const key = [material, stock, place, batch, ...Object.values(attributes)].join()
        const lot = moves.get(key) ?? {
          ...{ material, stock, place, batch, attributes, quantity: 0 },
          made: line.StockBillEntry_InDate,
          expires: line.StockBillEntry_Expiration,
        }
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

/** Whether a lot has what a bill moves. Goods without a place or a colour are taken from where their batch lies. */
const has = (lot: Lot, moved: Lot) =>
  lot.material === moved.material &&
  lot.stock === moved.stock &&
  lot.batch === moved.batch &&
  (!moved.place || lot.place === moved.place) &&
  Object.entries(moved.attributes).every(([name, text]) => lot.attributes[name] === text)

/** What has come lies where its bill says, be it in no place. */
function put(all: Lot[], moved: Lot) {
  const lot = all.find((lot) => has(lot, moved) && lot.place === moved.place)
  if (lot) lot.quantity = rounded(lot.quantity + moved.quantity, 4)
  else all.push({ ...moved, quantity: rounded(moved.quantity, 4) })
}

/** Takes what leaves from no place first, then from one place after the other; answers what isn't there. */
function take(all: Lot[], moved: Lot): Lot[] {
  let left = moved.quantity
  const found = all.filter((lot) => has(lot, moved) && lot.quantity > 0)
  for (const lot of found.sort((a, b) => Number(!!a.place) - Number(!!b.place))) {
    const taken = Math.min(lot.quantity, -left)
    lot.quantity = rounded(lot.quantity - taken, 4)
    left = rounded(left + taken, 4)
  }
  return left ? [{ ...moved, quantity: left }] : []
}

/** What lies where now, and where nothing is left. */
export const allLots = derived((book): Lot[] => {
  const all = opening(book).map((lot) => ({ ...lot }))
  const bills = rows(book, 'StockBill').toReversed()
  // those of the seeds together, then what users have written, the oldest first
  const first: Moves = new Map([...counted(book)].map(([key, lot]) => [key, { ...lot }]))
  const isSeed = (bill: Row) => !bill.Create_User
  const changes = [
    move(first, book, bills.filter(isSeed), 1),
    ...bills.filter((bill) => !isSeed(bill)).map((bill) => move(new Map(), book, [bill], 1)),
  ].flatMap((moves) => [...moves.values()].filter(({ quantity }) => rounded(quantity, 4)))
  const missing = changes.flatMap((moved) => {
    if (moved.quantity < 0) return take(all, moved)
    put(all, moved)
    return []
  })
  // it may have come after it left
  for (const moved of missing.flatMap((moved) => take(all, moved))) put(all, moved)
  return all
})

/** What lies where now. */
export const lots = derived((book) => allLots(book).filter(({ quantity }) => quantity))

/** How much there is of each material, by its id; also by material and warehouse, joined by a comma. */
export const onHand = derived((book) => {
  const sums = new Map<string, number>()
  for (const { material, stock, quantity } of lots(book))
    for (const key of [material, `${material},${stock}`])
      sums.set(key, rounded((sums.get(key) ?? 0) + quantity, 4))
  return sums
})
