import { floatAdd, floatSub, formatNum, readNumber } from './numbers'
import type { Row } from './records'
import { unrounded } from './units'

/** The names of a line's storage places. */
export const placeNames = (places: readonly Row[]) =>
  places.map(({ label, StockBillEntryPlaceDetail_Nick: nick }) => label ?? nick).join(',')

/** Fields of a line's storage places begin with this word. */
export const placePrefix = 'StockBillEntryPlaceDetail'

/** How much lies in all places of a line. */
export const placedSum = (places: readonly Row[], prefix = placePrefix) =>
  places.reduce((sum, place) => floatAdd(sum, readNumber(place[`${prefix}_Quantity`])), 0)

/** Whether parts come to a quantity: people type two decimals of 1.3333 boxes. */
export const addsUp = (sum: number, quantity: number) =>
  Math.abs(sum - quantity) <= Math.min(0.005, quantity / 100)

/** The places of a line whose page has no field for them: they follow its quantity in proportion. */
export function spread(places: readonly Row[], quantity: number, prefix = placePrefix): Row[] {
  const parts = places.map((place) => readNumber(place[`${prefix}_Quantity`]))
  const sum = placedSum(places, prefix)
  if (!quantity || quantity === sum) return [...places]
  // pieces stay whole
  const digits = Math.max(...[quantity, ...parts].map((part) => String(part).split('.')[1]?.length ?? 0))
  const upTo = (end: number) => {
    const part = sum ? parts.slice(0, end).reduce((sum, part) => sum + part, 0) / sum : Math.min(end, 1)
    return formatNum(part * quantity, digits)
  }
  return places.map((place, i) => ({ ...place, [`${prefix}_Quantity`]: floatSub(upTo(i + 1), upTo(i)) }))
}

/**
 * The places of goods of which only a part is meant, `main` main units: those that still hold some. Where the quantity is
 * rounded, main units stay whole: of 7.5833 boxes, which are 91 pieces, 46 lie in one place and 45 in the other.
 */
export function partOf(places: readonly Row[], quantity: number, main: number): Row[] {
  const name = `${placePrefix}_Quantity`
  const pieces = unrounded(main, quantity)
  const parts =
    pieces && pieces !== main
      ? spread(places, pieces).map((place) => ({
          ...place,
          [name]: formatNum((readNumber(place[name]) * quantity) / pieces, 4),
        }))
      : spread(places, quantity)
  return parts.length > 1 && quantity ? parts.filter((place) => readNumber(place[name])) : parts
}
