import { findCurrency, orYuan, yuan } from '@/api/currencies'
import { findListed } from '@/api/lists'
import { $api } from '@/api/modules'
import { failureText } from '@/api/send'
import type { LineKind } from '@/lines/lineKind'
import { partnerPrices } from '@/lines/proposedPrices'
import type { Currency } from '@/store/baseData'
import type { Row } from '@/utils/records'
import { currencyTerms, refusePrices, type Takes } from './currencyTerms'

/**
 * Takes a customer into a document whose fields begin with `prefix`: its terms, its currency at the present rate, and
 * what the materials of `lines` cost him. Rejects when any of it can't be read: nothing changes then. A customer
 * without a currency changes no typed price, but for the tax where the lines take his rate, and for what the last one
 * has brought.
 */
export async function applyCustomer(
  document: Row,
  customer: Row,
  prefix: string,
  lines?: LineKind,
  takes: Exclude<Takes, 'period'> = 'terms',
) {
  const { Customer_Currency: id } = customer
  const currency = await (id ? readCurrency(String(id), takes) : afterLast(document, prefix)).catch(refuse)
  const terms = {
    ...(takes === 'terms' ? customerTerms(customer, prefix) : customerName(customer, prefix)),
    ...(currency && currencyTerms(prefix, currency, takes !== 'terms')),
  }
  const Details = lines && (await partnerPrices(lines, document, terms).catch(refusePrices('客户')))
  Object.assign(document, terms, Details && { Details })
}

async function readCurrency(id: string, takes: Takes): Promise<Partial<Currency> | undefined> {
  if (takes !== 'terms') return (await findCurrency(id)) ?? {}
  const asked = $api.currency.getDetail(id).then(
    (found) =>
      found && {
        value: found.F_Id,
        label: found.Currency_Nick,
        ExRate: found.Currency_ExRate,
        DecimalDigits: found.Currency_DecimalDigits,
      },
  )
  return orYuan<Partial<Currency>>(asked, yuan, id)
}

/** The base currency in place of the one that the last customer has brought; one that was chosen by hand stays. */
async function afterLast(document: Row, prefix: string): Promise<Currency | undefined> {
  const { [`${prefix}_Customer`]: last, [`${prefix}_Currency`]: present } = document
  if (!last) return
  const standard = await findCurrency()
  if (present === standard?.value) return
  const customer = await findListed('customerList', ({ F_Id }) => F_Id === last)
  return customer?.Customer_Currency === present ? standard : undefined
}

function refuse(error: unknown): never {
  throw `客户的币别读取失败，未更换客户：${failureText(error)}`
}

/** What a customer says about a document but for its currency. A term that it lacks empties the field. */
export const customerTerms = (customer: Row, prefix: string): Row => ({
  ...customerName(customer, prefix),
  CustomerLevel: customer.Customer_Level ?? '',
  [`${prefix}_SettlementPeriod`]: customer.Customer_Interval ?? '',
  [`${prefix}_Payment`]: customer.Finance_Payment ?? '',
  [`${prefix}_TaxRate`]: customer.Customer_TaxRate ?? 0,
  [`${prefix}_Delivery`]: customer.Customer_Address ?? '',
  [`${prefix}_Phone`]: customer.Customer_Phone ?? '',
  [`${prefix}_Contact`]: customer.Customer_Contact ?? '',
  // but the salesman stays
  ...(customer.Customer_Employee ? { [`${prefix}_Employee`]: customer.Customer_Employee } : {}),
})

const customerName = (customer: Row, prefix: string): Row => ({
  CustomerNick: customer.Customer_Nick ?? '',
  [`${prefix}_Customer`]: customer.F_Id,
})
