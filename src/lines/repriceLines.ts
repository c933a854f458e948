import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import type { LineKind } from './lineKind'
import { partnerTaxRate } from './newLine'

/**
 * The lines of a document whose currency, exchange rate or partner's tax rate has `changed`. What a line costs with
 * tax in the base currency stays, its other prices follow from that, unrounded; the quote is converted.
 */
export function repriceLines(kind: LineKind, document: Row, changed: Row): Row[] {
  const { prefix, header } = kind
  const terms = { ...document, ...changed }
  const rate = readNumber(terms[`${header}_ExRate`]) || 1
  const partnerTax = partnerTaxRate(kind, terms)

  return ((document.Details ?? []) as Row[]).map((line) => {
    const read = (ending: string) => readNumber(line[`${prefix}_${ending}`])
    const oldRate = read('ExRate') || readNumber(document[`${header}_ExRate`]) || 1
    const converted = (ending: string) => (read(ending) * oldRate) / rate
    const quantity = read('Quantity')
    const taxRate = partnerTax ?? read('TaxRate')

    const taxPrice = read('OriTaxPrice') || read('TaxPrice') * oldRate
    const price = taxPrice / ((100 + taxRate) / 100)
    const [amount, total] = [price * quantity, taxPrice * quantity]
    const inBaseCurrency = {
      Price: price,
      TaxPrice: taxPrice,
      Amount: amount,
      Total: total,
      Tax: total - amount,
    }

    const values = {
      Currency: terms[`${header}_Currency`],
      ExRate: rate,
      TaxRate: taxRate,
      DctTaxPrice: converted('DctTaxPrice'),
      DctTotal: converted('DctTotal'),
      DctAmount: converted('DctAmount'),
      ...Object.fromEntries(
        Object.entries(inBaseCurrency).flatMap(([ending, value]) => [
          [ending, value / rate],
          [`Ori${ending}`, value],
        ]),
      ),
    }
    const priced = {
      ...line,
      ...Object.fromEntries(Object.entries(values).map(([ending, value]) => [`${prefix}_${ending}`, value])),
    }
    return { ...priced, ...kind.follows?.(priced) }
  })
}
