import { baseList } from '@/api/lists'
import { $api } from '@/api/modules'
import { failureText } from '@/api/send'
import type { LineKind } from '@/lines/lineKind'
import { partnerPrices } from '@/lines/proposedPrices'
import { partnerTaxRate, taxRuleKnown } from '@/lines/repriceLines'
import { periodTerms } from '@/record/fields'
import type { ChoiceOf } from '@/selection/pickers'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { currencyTerms, refusePrices, type Takes } from './currencyTerms'

/**
 * Takes a supplier into a document whose fields begin with `prefix`: his currency at the rate of the currency list, or
 * the base currency, his tax rate where all lines have that of the supplier, and what the materials of `lines` cost at
 * him. Rejects when something can't be read: nothing changes then.
 */
export async function applySupplier(
  document: Row,
  supplier: ChoiceOf<'supplier'>,
  prefix: string,
  lines?: LineKind,
  takes: Takes = 'terms',
) {
  const [currencies, own] = await Promise.all([
    baseList('currencyList'),
    takes === 'period'
      ? periodAfterLast(document, supplier.rowId, prefix)
      : takes === 'terms' && lines && supplierTaxRate(supplier.rowId, prefix, lines),
  ]).catch((error: unknown) => {
    throw `供应商资料读取失败，未更换供应商：${failureText(error)}`
  })
  const { Currency: id } = supplier
  const currency = currencies.find(({ value, StandardCoin }) => (id ? value === id : StandardCoin))
  const terms = {
    SupplierNick: supplier.Nick,
    [`${prefix}_Supplier`]: supplier.rowId,
    ...currencyTerms(prefix, currency, takes !== 'terms'),
    ...own,
  }
  const Details = lines && (await partnerPrices(lines, document, terms).catch(refusePrices('供应商')))
  Object.assign(document, terms, Details && { Details })
}

/** The tax rate of a supplier, where all lines have that. */
async function supplierTaxRate(id: string, prefix: string, lines: LineKind): Promise<Row> {
  await taxRuleKnown(lines)
  if (partnerTaxRate(lines, {}) === undefined) return {}
  const supplier = await $api.supplier.getEntity(id)
  return { [`${prefix}_TaxRate`]: readNumber(supplier?.Supplier_TaxRate) }
}

/** The term of a supplier in place of the one that the last supplier has brought; one that was chosen by hand stays. */
async function periodAfterLast(document: Row, id: string, prefix: string): Promise<Row> {
  const field = `${prefix}_SettlementPeriod`
  const { [field]: present, [`${prefix}_Supplier`]: last } = document
  const own = await supplierPeriod(id, prefix)
  if (own[field] || !present || !last) return own
  const brought = (await $api.supplier.getEntity(String(last)))?.Supplier_Interval
  return brought === present ? { [field]: '', IntervalName: '', IntervalNick: '' } : {}
}

/** The term by which a supplier is paid, where he has one. */
export async function supplierPeriod(id: string, prefix: string): Promise<Row> {
  const [supplier, periods] = await Promise.all([$api.supplier.getEntity(id), $api.period.getAll()])
  const period = periods.find(({ F_Id }) => F_Id === supplier?.Supplier_Interval)
  return period ? periodTerms(`${prefix}_SettlementPeriod`, period) : {}
}
