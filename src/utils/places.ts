import type { Row } from './records'

/** The names of a line's storage places. */
export const placeNames = (places: readonly Row[]) =>
  places.map(({ label, StockBillEntryPlaceDetail_Nick: nick }) => label ?? nick).join(',')
