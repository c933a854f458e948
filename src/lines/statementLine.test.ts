// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { Row } from '@/utils/records'
import { salesStatement } from './kinds/statement'
import { statementLine, withOwnUnit } from './statementLine'

/**
 * The dollar's 7 differs from the 8 on the bill below, which shows that the bill's own rate is
 * used to convert and this one is merely a fallback.
 */
const currencies = [
  { value: 'cny', label: '人民币', ExRate: 1, DecimalDigits: 2, StandardCoin: true, Symbol: '¥' },
  { value: 'usd', label: '美元', ExRate: 7, DecimalDigits: 2, StandardCoin: false, Symbol: '$' },
]
/**
 * The prefix is joined as it stands: fields of a row have no underscore after `StockBillEntry`,
 * those of a line need one in the prefix.
 */
const named = (prefix: string, fields: Row) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [prefix + name, value]))

/** 100 pieces for 11.30 with 13 % tax. */
const delivered = {
  Quantity: 100,
  MQuantity: 100,
  InvoiceQuantity: 0,
  Price: 10,
  TaxPrice: 11.3,
  TaxRate: 13,
  OriPrice: 10,
  OriTaxPrice: 11.3,
  OriAmount: 1000,
  OriTotalAmount: 1130,
  Currency: 'cny',
  ExRate: 1,
  MaterialPriceScale: 2,
  MaterialUnit: 'box',
  MaterialMUnit: 'piece',
}
/**
 * Base values are 8 times the dollar prices. `OriTotalAmount` is still the 1130 of `delivered`, so
 * a case has to set 9040 itself.
 */
const inDollars = {
  ...delivered,
  Currency: 'usd',
  ExRate: 8,
  OriPrice: 80,
  OriTaxPrice: 90.4,
  OriAmount: 8000,
}
const whole = { Quantity: 100, Price: 10, TaxPrice: 11.3, Amount: 1000, Total: 1130, Tax: 130 }

// What is open is the quantity less what is billed: 100 - 60 = 40, at 11.30 makes 452; for returns
// -3 + 1 = -2. Main units shrink in proportion: 3 of 5 boxes are 36 of 60 pieces. For the small
// parts 0.0065 / 1.13 is about 0.00575, within 0.001 of the bill's 0.006, so the exact price is
// used: 8000 pieces come to 46.02, where 0.006 would give 48. On a statement in dollars at 7 the
// price stays 11.30 and its base value becomes 79.10.
test.each<[name: string, row: Row, line: Row, conversion?: number, statement?: Row]>([
  ['nothing billed', {}, { ...whole, InvoiceAmount: 1130, OriAmount: 1000, OriTotal: 1130, OriTax: 130 }],
  [
    'billed in part',
    { InvoiceQuantity: 60 },
    { Quantity: 40, MQuantity: 40, ShowQuantity: 100, Total: 452, Tax: 52, OriAmount: 400, OriTotal: 452 },
  ],
  [
    'goods that came back, one of them credited',
    { Quantity: -3, MQuantity: -3, InvoiceQuantity: -1 },
    { Quantity: -2, MQuantity: -2, Price: 10, Amount: -20, Total: -22.6, Tax: -2.6, OriTotal: -22.6 },
  ],
  [
    'boxes of 12',
    { Quantity: 5, MQuantity: 60, InvoiceQuantity: 2 },
    { Quantity: 3, MQuantity: 36, Unit: 'box', Total: 33.9 },
    12,
  ],
  [
    'thousands of small parts, whose bill rounds the price without tax',
    {
      Quantity: 9000,
      MQuantity: 9000,
      InvoiceQuantity: 1000,
      Price: 0.006,
      TaxPrice: 0.0065,
      OriPrice: 0.006,
      OriTaxPrice: 0.0065,
    },
    { Quantity: 8000, Amount: 46.02, Total: 52, Tax: 5.98, OriAmount: 46.02, OriTotal: 52, OriTax: 5.98 },
  ],
  [
    'a price without decimals, which money has',
    { Quantity: 1, MQuantity: 1, TaxPrice: 45.254, MaterialPriceScale: 1 },
    { TaxPrice: 45.254, Total: 45.25, InvoiceAmount: 45.25 },
  ],
  [
    'fractions of a cent',
    {
      Quantity: 7,
      MQuantity: 7,
      Price: 1,
      TaxPrice: 1.0007,
      TaxRate: 0,
      OriPrice: 1.0007,
      OriTaxPrice: 1.0007,
    },
    { TaxPrice: 1.0007, Amount: 7, Total: 7, Tax: 0, InvoiceAmount: 7 },
  ],
  [
    'no prices: a save asks for one',
    { Price: null, TaxPrice: null, OriAmount: null, OriTotalAmount: null },
    { Price: '', TaxPrice: '', Total: 0, InvoiceAmount: 0, OriTotal: 0 },
  ],
  [
    'what is open, where nobody says what is billed',
    { InvoiceQuantity: undefined, UnInvoiceQuantity: 40 },
    { Quantity: 40, MQuantity: 40, ShowQuantity: 100, Total: 452, OriTotal: 452 },
  ],
  [
    'dollars, on a statement in yuan',
    { ...inDollars, OriTotalAmount: 9040 },
    {
      ...whole,
      Currency: 'cny',
      ExRate: 1,
      Price: 80,
      TaxPrice: 90.4,
      Amount: 8000,
      Total: 9040,
      Tax: 1040,
      InvoiceAmount: 9040,
    },
  ],
  [
    'dollars, on a statement in dollars at another rate',
    { ...inDollars, OriTotalAmount: 9040 },
    { ...whole, Currency: 'usd', ExRate: 7, OriTaxPrice: 79.1, OriTotal: 7910 },
    1,
    { Currency: 'usd', ExRate: 7 },
  ],
])('a line for %s', (_name, row, expected, conversion = 1, header = { Currency: 'cny', ExRate: 1 }) => {
  // A case names just what differs from `delivered`. An `undefined` overwrites too, which is how
  // `InvoiceQuantity` goes missing and `UnInvoiceQuantity` gets its turn.
  const source = named('StockBillEntry', { ...delivered, ...row })
  // The header brings no tax rate, so `repriceLines` leaves that of the line.
  const statement = named('SalesInvoice_', { DecimalDigits: 2, ...header })
  const line = statementLine({ ...source, rowId: 'b1' }, salesStatement, statement, currencies)
  // Numbers may be off by floating point, while an emptied price must be exactly '' and not 0.
  const close = (value: unknown) => (typeof value === 'number' ? expect.closeTo(value, 8) : value)
  // `rowId` must come back as the link to the bill's line, and `F_Id` is empty as the line is new.
  // `units` must hold a single entry, whose conversion is the bill's own ratio, such as 60 / 5 =
  // 12.
  expect(line).toMatchObject({
    F_Id: '',
    SalesInvoiceEntry_StockBillEntry: 'b1',
    ...named(
      'SalesInvoiceEntry_',
      Object.fromEntries(Object.entries(expected).map(([name, value]) => [name, close(value)])),
    ),
    units: [{ Conversion: conversion }],
  })
  // it says the same when it comes back from the server
  expect(withOwnUnit(salesStatement, { ...line, units: undefined }).units).toEqual(line.units)
})
