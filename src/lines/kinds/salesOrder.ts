import type { LineKind } from '../lineKind'
import { salesRows } from '../rows'

export const salesOrder: LineKind = {
  comp: 'salesOrder',
  prefix: 'SalesOrderEntry',
  header: 'SalesOrder',
  trade: 'Sales',
  rows: salesRows(),
  live: 'followed',
}
