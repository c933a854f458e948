import { isBlank } from '@/component/data-select/choice'
import { store, type Currency } from '@/store'
import { floatSub, formatNum, readNumber } from '@/utils/numbers'
import { prefixed, type Row } from '@/utils/records'
import type { LineKind } from './lineKind'

type Decimals = readonly [own: number, base: number]

/** The decimals of a currency, or else those that are `noted`, and of the one in which the books are kept. */
export const decimalsOf = (currencies: readonly Currency[], id: unknown, noted: unknown): Decimals => [
  currencies.find(({ value }) => value === id)?.DecimalDigits ?? (isBlank(noted) ? 2 : readNumber(noted)),
  currencies.find(({ StandardCoin }) => StandardCoin)?.DecimalDigits ?? 2,
]

/**
 * What a line comes to in whole cents, or what its currency has for them. The tax is what lies between amount and total;
 * where it was typed, the total follows.
 */
export function wholeCents(prefix: string, line: Row, [own, base]: Decimals, tax?: number): Row {
  const read = (ending: string) => readNumber(line[`${prefix}_${ending}`])
  const rate = read('ExRate')
  const sums = (of: '' | 'Ori', digits: number, tax?: number) => {
    // in the currency of the books both are one sum, whatever they were worked out from
    const from = rate === 1 ? '' : of
    const amount = formatNum(read(`${from}Amount`), digits)
    const total = formatNum(tax === undefined ? read(`${from}Total`) : amount + tax, digits)
    return { [`${of}Amount`]: amount, [`${of}Total`]: total, [`${of}Tax`]: floatSub(total, amount) }
  }
  return prefixed(prefix, {
    ...sums('', own, tax),
    ...sums('Ori', base, tax && tax * (rate || 1)),
  })
}

/** An order or a quotation as it is sent: nobody pays fractions of a cent. */
export function orderInCents({ prefix, header }: LineKind, order: Row) {
  const { [`${header}_Currency`]: currency, [`${header}_DecimalDigits`]: digits } = order
  const decimals = decimalsOf(store.currencyList, currency, digits)
  const lines = (order.Details ?? []) as Row[]
  return { ...order, Details: lines.map((line) => ({ ...line, ...wholeCents(prefix, line, decimals) })) }
}
