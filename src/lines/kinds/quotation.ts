import type { TradeKind } from '../lineKind'
import { full, mainQuantity, number, salesTerms, soldQuantity, unit } from '../rows'

/** Its page asks for nothing: a price can be quoted for any quantity. */
export const quotation: TradeKind = {
  comp: 'quotation',
  prefix: 'QuoteOrderEntry',
  header: 'QuoteOrder',
  trade: 'Sales',
  hasUnits: true,
  rows: [
    ...soldQuantity.filter(({ at }) => at !== 'page').map((row) => ({ ...row, at: 'picker' as const })),
    number('数量', '_Quantity', { type: 'units', at: 'page', prices: true, beside: unit }),
    ...full({ ...mainQuantity, at: 'page' }),
    ...salesTerms({ withQuote: true, dated: 'picker' }),
  ],
  last: true,
  mayBeNone: true,
}
