import { baseList } from '@/api/lists'
import { $api } from '@/api/modules'
import { failureText } from '@/api/send'
import type { LineKind } from '@/lines/lineKind'
import { partnerTaxRate } from '@/lines/newLine'
import { repriceLines } from '@/lines/repriceLines'
import { periodTerms } from '@/record/fields'
import type { ChoiceOf } from '@/selection/pickers'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { currencyTerms, type Takes } from './currencyTerms'

/**
 * Takes a supplier into a document whose fields begin with `prefix`: his currency at the rate of the currency list, or
 * the base currency, and his tax rate where all lines have that of the supplier; the prices of `lines` follow. Rejects
 * when something can't be read: nothing changes then.
 */
export async function applySupplier(
  document: Row,
  supplier: ChoiceOf<'supplier'>,
  prefix: string,
  lines?: LineKind,
  takes: Takes = 'terms',
) {
  const takesTax = takes === 'terms' && !!lines && partnerTaxRate(lines, document) !== undefined
  const [currencies, record, periods] = await Promise.all([
    baseList('currencyList'),
    takesTax || takes === 'period' ? $api.supplier.getEntity(supplier.rowId) : undefined,
    takes === 'period' ? $api.period.getAll() : [],
  ]).catch((error: unknown) => {
    throw `供应商资料读取失败，未更换供应商：${failureText(error)}`
  })
  const { Currency: id } = supplier
  const currency = currencies.find(({ value, StandardCoin }) => (id ? value === id : StandardCoin))
  const period = periods.find(({ F_Id }) => F_Id === record?.Supplier_Interval)
  const terms = {
    SupplierNick: supplier.Nick,
    [`${prefix}_Supplier`]: supplier.rowId,
    ...currencyTerms(prefix, currency, takes !== 'terms'),
    ...(takesTax && { [`${prefix}_TaxRate`]: readNumber(record?.Supplier_TaxRate) }),
    ...(period && periodTerms(`${prefix}_SettlementPeriod`, period)),
  }
  Object.assign(document, lines && { Details: repriceLines(lines, document, terms) }, terms)
}
