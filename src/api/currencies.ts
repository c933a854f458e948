import { baseCurrency } from '@/config/currencies'
import type { Currency } from '@/store'
import { baseList } from './lists'
import { ifPermitted } from './part'

/** The currency of the books, as their list has it. */
export const yuan: Currency = {
  value: baseCurrency,
  label: '人民币',
  Symbol: '￥',
  ExRate: 1,
  DecimalDigits: 2,
  StandardCoin: true,
}

/**
 * What was `asked` about the currencies by somebody who needs these. Who may not see them does with `own`, which tells of
 * yuan alone; he gets no other one, since nobody can guess its rate.
 */
export const orYuan = async <T>(asked: PromiseLike<T>, own: T, ...needed: unknown[]): Promise<T> =>
  needed.every((id) => !id || id === yuan.value) ? ifPermitted(asked, own) : asked

/** All that are to be had, among them these. */
export const currenciesWith = (...needed: unknown[]): Promise<Currency[]> =>
  orYuan(baseList('currencyList'), [yuan], ...needed)

/**
 * The currency of an `id`, or without one the base currency. Exchange rates that are read again are waited for, but where
 * nobody needs them: the base currency's is always 1, and a document may have one of its own.
 */
export async function findCurrency(id?: unknown, hasRate = false): Promise<Currency | undefined> {
  const isOwn = ({ value, StandardCoin }: Currency) => (id ? value === id : !!StandardCoin)
  const known = baseList('currencyList').value.find((one) => isOwn(one) && (hasRate || one.StandardCoin))
  return known ?? (await currenciesWith(id)).find(isOwn)
}
