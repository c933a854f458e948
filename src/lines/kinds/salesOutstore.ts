import type { LineKind } from '../lineKind'
import { leavingBatch, storedBatch, stockRows } from '../rows'
import { setAttributes, stockValues } from '../stockLine'
import { stockOnHand } from '../stockOnHand'

/** What is shipped to a customer. */
export const salesOutstore: LineKind = {
  prefix: 'StockBillEntry',
  header: 'StockBill',
  rows: stockRows('实发数量', { ...storedBatch, ...leavingBatch }),
  follows: stockValues('MPrice'),
  asks: stockOnHand,
  confirmed: setAttributes,
  isPlaced: true,
  hasUnits: true,
}

/** What a customer gives back. */
export const salesReturn: LineKind = { ...salesOutstore, rows: stockRows('实退数量', storedBatch) }
