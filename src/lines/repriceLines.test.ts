// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/platform'
import { prefixed, type Row } from '@/utils/records'
import { salesOrder } from './kinds/salesOrder'
import { salesStatement } from './kinds/statement'
import { afterTyping } from './pricing'
import { repriceLines } from './repriceLines'

// The tax rule that one case stores under `paramMap` would otherwise still hold in the next.
beforeEach(() => storage.clear())

/**
 * The header's 6 % differs from the line's 13 %, so a result shows whose rate was taken.
 */
const yuan = { Currency: 'cny', ExRate: 1, TaxRate: 6 }
const dollar = { Currency: 'usd', ExRate: 8 }
/** 3 pieces for 113 with 13 % tax, quoted at 125, in the base currency. */
const line = { Quantity: 3, TaxRate: 13, TaxPrice: 113, OriTaxPrice: 113, DctTaxPrice: 125, DctTotal: 36 }
/**
 * With tax 113 / 8 = 14.125, without it 14.125 / 1.13 = 12.5; 3 pieces make 42.375 and 37.5. The
 * quote is converted as 125 / 8. The `Ori` fields hold the same line in the base currency.
 */
const inDollars = {
  Currency: 'usd',
  ExRate: 8,
  TaxRate: 13,
  Price: 12.5,
  TaxPrice: 14.125,
  Amount: 37.5,
  Total: 42.375,
  Tax: 4.875,
  DctTaxPrice: 15.625,
  DctTotal: 4.5,
  OriPrice: 100,
  OriTaxPrice: 113,
  OriAmount: 300,
  OriTotal: 339,
  OriTax: 39,
}

// `changed` is laid over `header`, and of a result just the named fields are checked. When the
// dollar goes from 8 to 10, the 14.125 stays and its base value becomes 141.25. Without
// `OriTaxPrice` the base value comes from the old rate: 113 * 8 = 904. Without a quantity the
// total can't follow from the price, so the stored one is converted: 904 / 8 = 113.
test.each<[name: string, header: Row, line: Row, changed: Row, result: Row, taxRate?: string]>([
  ['another currency', yuan, line, dollar, inDollars],
  ['back again', dollar, { Quantity: 3, ...inDollars }, yuan, { ...line, Price: 100, Total: 339, ExRate: 1 }],
  [
    'the same currency at another rate',
    dollar,
    { Quantity: 3, ...inDollars },
    { ...dollar, ExRate: 10 },
    { ExRate: 10, Price: 12.5, TaxPrice: 14.125, Total: 42.375, DctTaxPrice: 15.625, OriTaxPrice: 141.25 },
  ],
  ['the rate of the line, not that of the header', dollar, { ...line, ExRate: 1 }, dollar, inDollars],
  ['a line that knows no base currency', dollar, { ...line, OriTaxPrice: null }, yuan, { TaxPrice: 904 }],
  [
    "the customer's tax rate for all",
    yuan,
    line,
    { ...dollar, TaxRate: 6 },
    { TaxRate: 6, TaxPrice: 14.125, Price: 13.325471698, Tax: 2.398584906, OriTax: 19.188679245 },
    'Customer',
  ],
  [
    'a total that waits for its quantity',
    yuan,
    { ...line, Quantity: '', Total: 904, OriTotal: 904 },
    dollar,
    { TaxPrice: 14.125, Total: 113, Amount: 100, Tax: 13, OriTotal: 904 },
  ],
  ['a line without quantity and prices', yuan, {}, dollar, { Price: 0, Total: 0, DctTaxPrice: 0, OriTax: 0 }],
  ['a currency without a rate', yuan, line, { Currency: 'x', ExRate: 0 }, { ExRate: 1, TaxPrice: 113 }],
])('%s', (_name, header, line, changed, result, taxRate = '') => {
  storage.set('paramMap', { SalesTaxRate: taxRate })
  const own = { F_Id: 'l1', Remark: '急' }
  const document = {
    ...prefixed('SalesOrder', header),
    Details: [{ ...own, ...prefixed('SalesOrderEntry', line) }, {}],
  }
  // The freeze makes an assignment to the document throw; it is shallow, so its lines aren't
  // covered.
  const [first, ...others] = repriceLines(
    salesOrder,
    Object.freeze(document),
    prefixed('SalesOrder', changed),
  )
  expect(first).toMatchObject(own)
  expect(others).toHaveLength(1)
  // The ending is compared along with the value so that a failure names its field. Prices are left
  // unrounded, hence `closeTo`.
  for (const [ending, value] of Object.entries(result))
    expect([ending, first![`SalesOrderEntry_${ending}`]]).toEqual([
      ending,
      typeof value === 'number' ? expect.closeTo(value, 8) : value,
    ])
})

test('a typed tax rate stays, whatever tax the customer pays', () => {
  storage.set('paramMap', { SalesTaxRate: 'Customer' })
  // `afterTyping` adds the mark that `hasTyped` looks for. Without it the line would take the
  // customer's 6 %.
  const typed = { ...prefixed('SalesOrderEntry', line), ...afterTyping({}, 'TaxRate') }
  const document = { ...prefixed('SalesOrder', yuan), Details: [typed] }
  const [priced] = repriceLines(salesOrder, document, prefixed('SalesOrder', { ...dollar, TaxRate: 6 }))
  expect(priced).toMatchObject({ SalesOrderEntry_TaxRate: 13, SalesOrderEntry_TaxPrice: 14.125 })
})

test('goods whose price was emptied have none in another currency either', () => {
  // Blank differs from 0 here: a computed price would come out as 0, so `repriceLines` returns
  // such an invoiced line early, with just currency, rate and tax rate renewed.
  const emptied = prefixed('SalesInvoiceEntry', { Quantity: 3, Price: '', TaxPrice: '', Currency: 'cny' })
  const [priced] = repriceLines(salesStatement, { Details: [emptied] }, prefixed('SalesInvoice', dollar))
  expect(priced).toMatchObject(prefixed('SalesInvoiceEntry', { ...dollar, Price: '', TaxPrice: '' }))
})
