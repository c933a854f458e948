import { isBlank } from '@/component/data-select/choice'
import { sysParam } from '@/session/cache'
import { sysParamsKnown } from '@/session/sysParams'
import { readNumber } from '@/utils/numbers'
import { prefixed, type Row } from '@/utils/records'
import { isTraded, type LineKind } from './lineKind'
import { linePrice } from './linePrice'
import { byProposal, hasTyped, proposalOf } from './pricing'

/** With whom goods are traded, as the fields of documents and records call him. */
export const partners = { Sales: 'Customer', Purchase: 'Supplier' } as const

/** To be waited for before `partnerTaxRate`. Rejects when the account book doesn't tell whose tax rate lines take. */
export const taxRuleKnown = async (kind: LineKind) => {
  if (isTraded(kind)) await sysParamsKnown()
}

/** The tax rate of a document's partner, where the account book takes that for all its lines. */
export const partnerTaxRate = (kind: LineKind, header: Row) =>
  isTraded(kind) && sysParam(`${kind.trade}TaxRate`) === partners[kind.trade]
    ? readNumber(header[`${kind.header}_TaxRate`])
    : undefined

/**
 * The lines of a document whose currency, exchange rate or partner's tax rate has `changed`. In another currency a line
 * costs, with tax, what it did in the base currency; its other prices follow from that, unrounded; the quote is
 * converted. Where the kind keeps typed prices, only their values in the base currency follow. A typed tax rate stays.
 */
export function repriceLines(kind: LineKind, document: Row, changed: Row): Row[] {
  const { prefix, header } = kind
  const terms = { ...document, ...changed }
  const currency = terms[`${header}_Currency`]
  const rate = readNumber(terms[`${header}_ExRate`]) || 1
  const partnerTax = `${header}_TaxRate` in changed ? partnerTaxRate(kind, changed) : undefined

  const lines = (document.Details ?? []) as Row[]
  return lines.map((line) => {
    const read = (ending: string) => readNumber(line[`${prefix}_${ending}`])
    const proposal = proposalOf(line)
    const lineRate = read('ExRate') || readNumber(document[`${header}_ExRate`]) || 1
    const oldCurrency = line[`${prefix}_Currency`] ?? document[`${header}_Currency`]
    const taxRate = (hasTyped(line, 'TaxRate') ? undefined : partnerTax) ?? read('TaxRate')
    if (currency === oldCurrency && rate === lineRate && taxRate === read('TaxRate')) return line
    if (kind.keepsPrices && !proposal)
      return {
        ...line,
        ...keptPrices(line, kind, rate, taxRate),
        [`${prefix}_Currency`]: currency,
        [`${prefix}_ExRate`]: rate,
      }

    const own = { Currency: currency, ExRate: rate, TaxRate: taxRate }
    // a price that was emptied stays so
    if (kind.invoiced && isBlank(line[`${prefix}_Price`])) return { ...line, ...prefixed(prefix, own) }

    // dollars stay as many, whatever they are worth by now
    const isSame = currency === line[`${prefix}_Currency`]
    const oldRate = isSame ? rate : lineRate
    const converted = (ending: string) => (read(ending) * oldRate) / rate
    const quantity = read('Quantity')
    const inBase = (ending: string) => (!isSame && read(`Ori${ending}`)) || read(ending) * oldRate
    const withoutTax = (taxed: number) => taxed / ((100 + taxRate) / 100)
    const taxPrice = inBase('TaxPrice')
    const price = withoutTax(taxPrice)
    // a total that was typed before the quantity waits for it here, too
    const total = quantity ? taxPrice * quantity : inBase('Total')
    const amount = quantity ? price * quantity : withoutTax(total)
    const inBaseCurrency = {
      Price: price,
      TaxPrice: taxPrice,
      Amount: amount,
      Total: total,
      Tax: total - amount,
    }

    const values = {
      ...own,
      DctTaxPrice: converted('DctTaxPrice'),
      DctTotal: converted('DctTotal'),
      DctAmount: converted('DctAmount'),
      ...(`${prefix}_BeforeDiscount` in line && { BeforeDiscount: converted('BeforeDiscount') }),
      ...Object.fromEntries(
        Object.entries(inBaseCurrency).flatMap(([ending, value]) => [
          [ending, value / rate],
          [`Ori${ending}`, value],
        ]),
      ),
      ...(kind.invoiced && { InvoiceAmount: total / rate }),
    }
    const priced = {
      ...line,
      ...prefixed(prefix, values),
      ...(proposal && byProposal({ ...proposal, quote: (proposal.quote * oldRate) / rate })),
    }
    return { ...priced, ...kind.follows?.(priced), ...kind.settles?.(priced) }
  })
}

/** Prices stay as typed, and follow a new tax rate as if that had been typed into the line. */
function keptPrices(line: Row, kind: LineKind, rate: number, taxRate: number): Row {
  const { prefix } = kind
  const follow = (ending: string, value: unknown) =>
    linePrice(line, `${prefix}_${ending}`, value, { ...kind, rate })
  if (taxRate !== readNumber(line[`${prefix}_TaxRate`])) return follow('TaxRate', taxRate)
  // of the others some may have been typed, such as the tax
  const values = Object.entries(follow('Quantity', line[`${prefix}_Quantity`]))
  return Object.fromEntries(values.filter(([field]) => field.startsWith(`${prefix}_Ori`)))
}
