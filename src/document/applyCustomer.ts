import { baseList, findListed } from '@/api/lists'
import { $api } from '@/api/modules'
import { failureText } from '@/api/send'
import type { LineKind } from '@/lines/lineKind'
import { partnerTaxRate, repriceLines } from '@/lines/repriceLines'
import type { Currency } from '@/store/baseData'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { currencyTerms, type Takes } from './currencyTerms'

/**
 * Takes a customer into a document whose fields begin with `prefix`: its terms, and its currency at the present rate,
 * by which `lines` are priced anew. Rejects when that can't be read: nothing changes then. A customer without a
 * currency changes no price, but for the tax where the lines take his rate, and for what the last one has brought.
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
  const oldTaxRate = readNumber(document[`${prefix}_TaxRate`])
  Object.assign(
    document,
    takes === 'terms' ? customerTerms(customer, prefix) : customerName(customer, prefix),
  )
  if (!currency) {
    const taxRate = lines && partnerTaxRate(lines, document)
    if (taxRate !== undefined && taxRate !== oldTaxRate) document.Details = repriceLines(lines!, document, {})
    return
  }
  const terms = currencyTerms(prefix, currency, takes !== 'terms')
  Object.assign(document, terms, lines && { Details: repriceLines(lines, document, terms) })
}

async function readCurrency(id: string, takes: Takes): Promise<Partial<Currency> | undefined> {
  if (takes !== 'terms') return (await baseList('currencyList')).find(({ value }) => value === id) ?? {}
  const found = await $api.currency.getDetail(id)
  return (
    found && {
      value: found.F_Id,
      label: found.Currency_Nick,
      ExRate: found.Currency_ExRate,
      DecimalDigits: found.Currency_DecimalDigits,
    }
  )
}

/** The base currency in place of the one that the last customer has brought; one that was chosen by hand stays. */
async function afterLast(document: Row, prefix: string): Promise<Currency | undefined> {
  const { [`${prefix}_Customer`]: last, [`${prefix}_Currency`]: present } = document
  if (!last) return
  const standard = (await baseList('currencyList')).find(({ StandardCoin }) => StandardCoin)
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
