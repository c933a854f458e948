import { $api } from '@/api/modules'
import { ifPermitted } from '@/api/part'
import { failureText } from '@/api/send'
import type { LineKind } from '@/lines/lineKind'
import { partnerPrices } from '@/lines/proposedPrices'
import { partnerTaxRate, taxRuleKnown } from '@/lines/repriceLines'
import { periodTerms } from '@/record/fields'
import type { ChoiceOf } from '@/selection/pickers'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { ownCurrencyTerms, refusePrices, type Takes } from './currencyTerms'
import { storedPrices } from './storedPrices'

/**
 * Takes a supplier into a document whose fields begin with `prefix`: his currency at the rate of the currency list, or
 * the base currency, his tax rate where all lines have that of the supplier, and what the materials of `lines` cost at
 * him. Rejects when something can't be read: nothing changes then, nor when the user goes back where he is asked.
 */
export async function applySupplier(
  document: Row,
  supplier: ChoiceOf<'supplier'>,
  prefix: string,
  lines?: LineKind,
  takes: Takes = 'terms',
) {
  const currency = await ownCurrencyTerms(prefix, supplier.Currency, takes !== 'terms').catch(refuse)
  // asked at once: later the user may have left
  const priced = lines && (await storedPrices(lines, document, currency))
  if (lines && !priced) return

  const own = await Promise.resolve(
    takes === 'period'
      ? periodAfterLast(document, supplier.rowId, prefix)
      : takes === 'terms' && lines && supplierTaxRate(supplier.rowId, prefix, lines),
  ).catch(refuse)
  const terms = {
    SupplierNick: supplier.Nick,
    [`${prefix}_Supplier`]: supplier.rowId,
    ...currency,
    ...own,
  }
  const Details =
    lines &&
    (await partnerPrices(lines, { ...document, Details: priced }, terms).catch(refusePrices('供应商')))
  Object.assign(document, terms, Details && { Details })
}

function refuse(error: unknown): never {
  throw `供应商资料读取失败，未更换供应商：${failureText(error)}`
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
  const brought = await ownPeriod(String(last))
  return brought === present ? { [field]: '', IntervalName: '', IntervalNick: '' } : {}
}

/**
 * The term by which a supplier is paid, where he has one. It is only proposed: who may not see him does without, and who
 * may not see the terms has its id alone.
 */
export async function supplierPeriod(id: string, prefix: string): Promise<Row> {
  const [own, periods] = await Promise.all([ownPeriod(id), ifPermitted($api.period.getAll(), undefined)])
  const unnamed = own && { F_Id: own, Interval_Name: '', Interval_Nick: '' }
  const period = periods ? periods.find(({ F_Id }) => F_Id === own) : unnamed
  return period ? periodTerms(`${prefix}_SettlementPeriod`, period) : {}
}

const ownPeriod = async (id: string) =>
  (await ifPermitted($api.supplier.getEntity(id), undefined))?.Supplier_Interval as string | undefined
