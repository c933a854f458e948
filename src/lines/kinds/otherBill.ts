import type { LineKind } from '../lineKind'
import { stockValues } from '../stockLine'
import { purchaseInstore } from './purchaseInstore'

/** A line that is edited on a page of its own. */
export const otherBill: LineKind = { ...purchaseInstore, rows: [], follows: stockValues('MPrice', 6) }
