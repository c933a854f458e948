import type { LineKind } from '../lineKind'
import { stockValues } from '../stockLine'
import { purchaseInstore } from './purchaseInstore'

/** A line that is edited on a page of its own, which shows no storage places. */
export const otherBill: LineKind = {
  ...purchaseInstore,
  rows: [],
  follows: stockValues('MPrice', 6),
  isPlaced: undefined,
}

/** Materials that a workshop gets, or gives back: of some there may be none in stock. */
export const requisition: LineKind = { ...otherBill, isPlaced: true, mayBeNone: true, hasUnits: undefined }

/** Products lie where their report says, and nowhere else unasked. */
export const product: LineKind = { ...otherBill, isPlaced: true, made: undefined, hasUnits: undefined }
