import type { LineKind } from '../lineKind'
import { salesTerms, soldQuantity } from '../rows'

export const salesOrder: LineKind = {
  comp: 'salesOrder',
  prefix: 'SalesOrderEntry',
  header: 'SalesOrder',
  trade: 'Sales',
  rows: [...soldQuantity, ...salesTerms()],
  live: 'followed',
}
