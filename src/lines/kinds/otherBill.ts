import type { LineKind } from '../lineKind'
import { stockValues } from '../stockLine'
import { purchaseInstore } from './purchaseInstore'

/** A line that is edited on a page of its own. */
export const otherBill: LineKind = { ...purchaseInstore, rows: [], follows: stockValues('MPrice', 6) }

/** Materials that a workshop gets, or gives back: of some there may be none in stock. */
export const requisition: LineKind = { ...otherBill, mayBeNone: true }
