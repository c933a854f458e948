import { $api } from '@/api/modules'
import { failureText } from '@/api/send'
import type { LineKind } from '@/lines/lineKind'
import { partnerTaxRate } from '@/lines/newLine'
import { repriceLines } from '@/lines/repriceLines'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/**
 * Takes a customer into a document whose fields begin with `prefix`: its terms, and its currency at the present rate,
 * by which `lines` are priced anew. Rejects when that can't be read: nothing changes then. A customer without a
 * currency changes no price, but for the tax where the lines take his rate.
 */
export async function applyCustomer(document: Row, customer: Row, prefix: string, lines?: LineKind) {
  const { Customer_Currency: id } = customer
  const currency = id ? await readCurrency(String(id)) : undefined
  const oldTaxRate = readNumber(document[`${prefix}_TaxRate`])
  Object.assign(document, customerTerms(customer, prefix))
  if (!currency) {
    const taxRate = lines && partnerTaxRate(lines, document)
    if (taxRate !== undefined && taxRate !== oldTaxRate) document.Details = repriceLines(lines!, document, {})
    return
  }
  const terms = {
    [`${prefix}_Currency`]: currency.F_Id,
    CurrencyNick: currency.Currency_Nick,
    [`${prefix}_ExRate`]: currency.Currency_ExRate,
    [`${prefix}_DecimalDigits`]: currency.Currency_DecimalDigits,
  }
  Object.assign(document, terms, lines && { Details: repriceLines(lines, document, terms) })
}

const readCurrency = (id: string) =>
  $api.currency.getDetail(id).catch((error: unknown) => {
    throw `客户的币别读取失败，未更换客户：${failureText(error)}`
  })

/** What a customer says about a document but for its currency. A term that it lacks empties the field. */
export const customerTerms = (customer: Row, prefix: string): Row => ({
  CustomerNick: customer.Customer_Nick ?? '',
  CustomerLevel: customer.Customer_Level ?? '',
  [`${prefix}_Customer`]: customer.F_Id,
  [`${prefix}_SettlementPeriod`]: customer.Customer_Interval ?? '',
  [`${prefix}_Payment`]: customer.Finance_Payment ?? '',
  [`${prefix}_TaxRate`]: customer.Customer_TaxRate ?? 0,
  [`${prefix}_Delivery`]: customer.Customer_Address ?? '',
  [`${prefix}_Phone`]: customer.Customer_Phone ?? '',
  [`${prefix}_Contact`]: customer.Customer_Contact ?? '',
  // but the salesman stays
  ...(customer.Customer_Employee ? { [`${prefix}_Employee`]: customer.Customer_Employee } : {}),
})
