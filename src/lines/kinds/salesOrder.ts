/*
 * Describes a sales order line as data, joining its quantity rows with the sales terms.
 */
import type { TradeKind } from '../lineKind'
import { salesTerms, soldQuantity } from '../rows'

export const salesOrder: TradeKind = {
  comp: 'salesOrder',
  prefix: 'SalesOrderEntry',
  header: 'SalesOrder',
  trade: 'Sales',
  hasUnits: true,
  rows: [...soldQuantity, ...salesTerms()],
  live: 'followed',
}
