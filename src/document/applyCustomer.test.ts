// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { salesOrder } from '@/lines/kinds/salesOrder'
import { storage } from '@/platform'
import { applyCustomer } from './applyCustomer'

test.each([
  ['Customer', { SalesOrderEntry_TaxRate: 6, SalesOrderEntry_TaxPrice: 106, SalesOrderEntry_Price: 100 }],
  ['13', { SalesOrderEntry_TaxRate: 13, SalesOrderEntry_TaxPrice: 106 }],
])('a customer without a currency, where lines take the tax rate of: %s', async (SalesTaxRate, line) => {
  storage.set('paramMap', { SalesTaxRate })
  const order = {
    SalesOrder_TaxRate: 13,
    SalesOrder_Currency: 'usd',
    SalesOrder_ExRate: 8,
    Details: [{ SalesOrderEntry_TaxRate: 13, SalesOrderEntry_TaxPrice: 106 }],
  }
  await applyCustomer(order, { F_Id: 'c1', Customer_TaxRate: 6 }, 'SalesOrder', salesOrder)
  expect(order).toMatchObject({ SalesOrder_Customer: 'c1', SalesOrder_Currency: 'usd', SalesOrder_ExRate: 8 })
  expect(order.Details).toEqual([SalesTaxRate === 'Customer' ? expect.objectContaining(line) : line])
})
