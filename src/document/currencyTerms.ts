import { baseList } from '@/api/lists'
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

/**
 * The currency of an `id`, or without one the base currency. Exchange rates that are read again are waited for, but where
 * nobody needs them: the base currency's is always 1, and a document may have one of its own.
 */
export async function findCurrency(id?: unknown, hasRate = false): Promise<Currency | undefined> {
  const currencies = baseList('currencyList')
  const isOwn = ({ value, StandardCoin }: Currency) => (id ? value === id : !!StandardCoin)
  const known = currencies.value.find((one) => isOwn(one) && (hasRate || one.StandardCoin))
  return known ?? (await currencies).find(isOwn)
}

/** The currency that a partner brings by its `id`, or the base currency, which a document has until then. */
export const ownCurrencyTerms = async (prefix: string, id?: unknown, keepsDigits?: boolean): Promise<Row> =>
  currencyTerms(prefix, await findCurrency(id), keepsDigits)

/** Why a partner isn't taken whose prices can't be read. */
export const refusePrices = (partner: string) => (error: unknown) => {
  throw `价格读取失败，未更换${partner}：${failureText(error)}`
}
