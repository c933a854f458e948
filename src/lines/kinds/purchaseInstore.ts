import { store } from '@/store'
import type { LineKind } from '../lineKind'
import { leavingBatch, stockRows } from '../rows'
import { setAttributes, stockValues } from '../stockLine'
import { stockOnHand } from '../stockOnHand'

/** What a supplier has sent: a new batch, which is typed. */
export const purchaseInstore: LineKind = {
  prefix: 'StockBillEntry',
  header: 'StockBill',
  rows: stockRows('实入数量'),
  follows: stockValues('MPricel'),
  asks: stockOnHand,
  // goods without a place of their own go where the material usually lies
  made: ({ MaterialDefaultStock: id }) => ({
    StockBillEntry_Stock: store.stockList.some(({ value }) => value === id) ? id : '',
  }),
  confirmed: setAttributes,
  isPlaced: true,
  hasUnits: true,
}

/** What goes back to a supplier. */
export const purchaseReturn: LineKind = { ...purchaseInstore, rows: stockRows('实退数量', leavingBatch) }
