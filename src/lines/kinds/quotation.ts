import type { LineKind } from '../lineKind'
import { salesRows } from '../rows'

export const quotation: LineKind = {
  comp: 'quotation',
  prefix: 'QuoteOrderEntry',
  header: 'QuoteOrder',
  trade: 'Sales',
  rows: salesRows({ withQuote: true }),
  last: true,
}
