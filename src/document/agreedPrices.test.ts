// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { salesOutstore } from '@/lines/kinds/salesOutstore'
import { prefixed, type Row } from '@/utils/records'
import { newPrices } from './agreedPrices'
import { kinds } from './kinds'

/**
 * A box has a fixed conversion of 12 pieces. A roll has none, so what it holds follows from the
 * quantities of a line: 12 rolls of 360 make 30 each.
 */
const units = [
  { Id: 'piece', Nick: '件', IsMain: true, Conversion: 1 },
  { Id: 'box', Nick: '箱', Conversion: 12 },
  { Id: 'roll', Nick: '卷' },
]
/** 2 boxes for 113 each, of which 100 are without tax. */
const agreed = { Unit: 'box', MUnit: 'piece', Quantity: 2, MQuantity: 24, TaxPrice: 113, TaxRate: 13 }
const yuan = { Currency: 'cny', ExRate: 1 }
/**
 * Laid over `agreed` to turn a line from boxes into pieces; the price is given by each case.
 */
const pieces = { Unit: 'piece', Quantity: 6, MQuantity: 6 }

// `billed` and `ordered` change the agreed terms on either side, `text` is the difference told and
// `result` what the bill's line says after taking it. In "less yuan in dollars" the order now asks
// 90.4 yuan; at a rate of 8 that is 11.3 dollars, or 10 without tax, and 2 boxes make 22.6 dollars
// or 180.8 yuan. The bill keeps its own currency.
test.each<[what: string, billed: Row, ordered: Row, text: string | undefined, result?: Row]>([
  ['the same', {}, {}, undefined],
  ['a correction', {}, { TaxPrice: 56.5 }, '含税单价 113 → 56.5', { Price: 50, Total: 113, CostPrice: 50 }],
  ['another tax rate', {}, { TaxRate: 0 }, '税率 13% → 0%', { Price: 113, Total: 226, Tax: 0 }],
  ['a gift', {}, { TaxPrice: 0, Price: 0 }, '含税单价 113 → 0', { Price: 0, Total: 0 }],
  ['pieces of a box', { ...pieces, TaxPrice: 113 / 12 }, {}, undefined],
  [
    'the weight of rolls',
    { ...pieces, TaxPrice: 12 },
    { Unit: 'roll', Quantity: 12, MQuantity: 360, TaxPrice: 360 },
    undefined,
  ],
  ['rolls by weight', { Unit: 'roll', MQuantity: 60, TaxPrice: 120 }, { ...pieces, TaxPrice: 4 }, undefined],
  ['a price that is rounded', { ...pieces, TaxPrice: 9.41667 }, {}, undefined],
  ['a small part, dearer', { TaxPrice: 0.00065 }, { TaxPrice: 0.00067 }, '含税单价 0.00065 → 0.00067'],
  [
    'a total that was corrected by less than a price shows',
    { ...pieces, Quantity: 100000, MQuantity: 100000, TaxPrice: 0.1 },
    { ...pieces, Quantity: 100000, MQuantity: 100000, TaxPrice: 0.10004 },
    '税价合计 10000 → 10004',
    { TaxPrice: 0.10004, Total: 10004 },
  ],
  [
    'pieces of a cheaper box',
    { ...pieces, TaxPrice: 113 / 12 },
    { TaxPrice: 60 },
    '含税单价 9.4167 → 5',
    { Total: 30 },
  ],
  ['dollars', { Currency: 'usd', ExRate: 8, TaxPrice: 14.125 }, {}, undefined],
  ['the same currency at another rate', { Currency: 'cny', ExRate: 2 }, {}, undefined],
  [
    'less yuan in dollars',
    { Currency: 'usd', ExRate: 8, TaxPrice: 14.125 },
    { TaxPrice: 90.4 },
    '含税单价 14.125 → 11.3',
    { Price: 10, Total: 22.6, OriTotal: 180.8, Currency: 'usd' },
  ],
  ['only the price without tax', { TaxPrice: null, Price: 100 }, { TaxPrice: '', Price: 100 }, undefined],
  ['no price', {}, { TaxPrice: null, Price: '' }, undefined],
  ['another line', {}, { TaxPrice: 50, F_Id: 'other' }, undefined],
])('%s', async (_what, billed, ordered, text, result = {}) => {
  const line: Row = {
    units,
    StockBillEntry_TrackSalesOrderEntry: 'line',
    ...prefixed('StockBillEntry', { ...agreed, ...yuan, ...billed }),
  }
  // The id ties the order's line to the tracked one and is read without a prefix, so it is kept
  // out of the prefixed values. With the id "other" no source is found and nothing is compared.
  const { F_Id = 'line', ...values } = ordered
  const order = {
    SalesOrder_Name: 'XS1',
    Details: [{ F_Id, ...prefixed('SalesOrderEntry', { ...agreed, ...yuan, ...values }) }],
  }
  // The bill names no currency of its own, so the terms come from its line.
  const compare = () => newPrices(kinds.salesOrder, salesOutstore, { Details: [line] }, [order])
  const changed = await compare()
  // Without a text the expected value stays undefined, as does the result when no price has
  // changed.
  expect(changed?.text).toBe(text && `XS1 ${text}`)
  changed?.take()
  expect(line).toMatchObject(prefixed('StockBillEntry', result))
  // Taking the prices must settle the matter: a second comparison finds no difference, not even
  // one from rounding.
  expect(await compare()).toBe(undefined)
})
