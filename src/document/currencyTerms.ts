import { findCurrency } from '@/api/currencies'
import { failureText } from '@/api/send'
import type { Currency } from '@/store/baseData'
import type { Row } from '@/utils/records'

/** What a document takes of its partner beside his name and currency: all terms, the period of payment, or nothing. */
export type Takes = 'terms' | 'period' | 'currency'

/**
 * A currency as a document has it whose fields begin with `prefix`; one that nobody knows leaves the choice open.
 * Documents that keep the decimals of the base currency say so.
 */
export const currencyTerms = (
  prefix: string,
  { value = '', label = '', ExRate, DecimalDigits }: Partial<Currency> = {},
  keepsDigits = false,
): Row => ({
  [`${prefix}_Currency`]: value,
  CurrencyNick: label,
  [`${prefix}_ExRate`]: ExRate ?? '',
  ...(!keepsDigits && DecimalDigits !== undefined && { [`${prefix}_DecimalDigits`]: DecimalDigits }),
})

/** The currency that a partner brings by its `id`, or the base currency, which a document has until then. */
export const ownCurrencyTerms = async (prefix: string, id?: unknown, keepsDigits?: boolean): Promise<Row> =>
  currencyTerms(prefix, await findCurrency(id), keepsDigits)

/** Why a partner isn't taken whose prices can't be read. */
export const refusePrices = (partner: string) => (error: unknown) => {
  throw `价格读取失败，未更换${partner}：${failureText(error)}`
}
