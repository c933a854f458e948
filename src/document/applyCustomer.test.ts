// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { salesOrder } from '@/lines/kinds/salesOrder'
import { storage } from '@/platform'
import { changeVuex } from '@/store'
import { prefixed } from '@/utils/records'
import { applyCustomer } from './applyCustomer'

test.each([
  ['Customer', { SalesOrderEntry_TaxRate: 6, SalesOrderEntry_TaxPrice: 106, SalesOrderEntry_Price: 100 }],
  ['13', { SalesOrderEntry_TaxRate: 13, SalesOrderEntry_TaxPrice: 106 }],
])('a customer without a currency, where lines take the tax rate of: %s', async (SalesTaxRate, line) => {
  // With "Customer" the lines take the rate of the customer: the price with tax stays 106 and the
  // one without becomes 106 / 1.06 = 100.
  storage.set('paramMap', { SalesTaxRate })
  // No customer is set yet, so none can have brought the dollars, and they stay.
  const order = {
    SalesOrder_TaxRate: 13,
    SalesOrder_Currency: 'usd',
    SalesOrder_ExRate: 8,
    Details: [{ SalesOrderEntry_TaxRate: 13, SalesOrderEntry_TaxPrice: 106 }],
  }
  await applyCustomer(order, { F_Id: 'c1', Customer_TaxRate: 6 }, 'SalesOrder', salesOrder)
  expect(order).toMatchObject({ SalesOrder_Customer: 'c1', SalesOrder_Currency: 'usd', SalesOrder_ExRate: 8 })
  // The fixed rate asks for exact equality: such lines must not even gain a derived field.
  expect(order.Details).toEqual([SalesTaxRate === 'Customer' ? expect.objectContaining(line) : line])
})

// `last` is the currency of the customer before. Only where it equals the present one does the
// base currency replace it, and 11 dollars at 8 become 88 yuan.
test.each([
  ['in dollars', 'usd', 'cny', 88],
  ['in dollars, where euros were chosen by hand', 'eur', 'eur', 11],
  ['without a currency, where dollars were chosen by hand', 'usd', 'usd', 11, ''],
])('a customer without a currency after one %s', async (_, present, currency, price, last = 'usd') => {
  // Clears the tax rule that the test above has stored.
  storage.set('paramMap', {})
  changeVuex({ name: 'customerList', data: [{ F_Id: 'c1', Customer_Currency: last }] })
  changeVuex({ name: 'currencyList', data: [{ value: 'cny', ExRate: 1, StandardCoin: true }] })
  const line = { Quantity: 1, TaxPrice: 11, OriTaxPrice: 88, ExRate: 8 }
  const order = {
    ...prefixed('SalesOrder', { Customer: 'c1', Currency: present, ExRate: 8 }),
    Details: [prefixed('SalesOrderEntry', line)],
  }
  await applyCustomer(order, { F_Id: 'c2' }, 'SalesOrder', salesOrder)
  expect(order).toMatchObject({
    ...prefixed('SalesOrder', { Customer: 'c2', Currency: currency }),
    Details: [{ SalesOrderEntry_TaxPrice: price }],
  })
})
