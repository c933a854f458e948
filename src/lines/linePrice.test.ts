/*
 * Checks what `linePrice` makes of a single edit to a line. A table gives the numbers of the line,
 * the edited field with its new value, and the fields expected afterwards, written as text. The
 * same numbers can come out differently under other rules: 3 pieces at 33.333 give an amount of
 * 100 on an ordinary line, but 99.999 with `invoiced`. The last test covers edits from which
 * nothing follows.
 */
import { expect, test } from 'vitest'
import { linePrice, type PriceRules } from './linePrice'

/**
 * The order of the numbers in each row of the table, so a name put in between would shift all that
 * come after it. Rows may stop early, and the fields left over are then missing from the line, not
 * 0. Only "total of small parts" goes as far as `PriceDigits`: its 6 goes with an expected quote
 * of 0.006.
 */
const names = 'Quantity TaxRate DctTaxPrice DctRate Price TaxPrice Amount Total Tax PriceDigits'.split(' ')
/**
 * Turns "Price 50, TaxPrice 56.5" into `L_Price` 50 and `L_TaxPrice` 56.5. Parts must be separated
 * by a comma and one space, and a name from its number by one space, or the number is lost.
 */
const read = (text: string) =>
  Object.fromEntries(text.split(', ').map((part) => [`L_${part.split(' ')[0]}`, Number(part.split(' ')[1])]))

/** The quote of the line includes the tax. */
const taxed = { taxed: true }

// the line's quantity, tax rate, quote, discount, price, price with tax, amount, total and tax; the edit; what follows
test.each<
  [
    name: string,
    line: (number | string)[],
    edit: [string, unknown],
    result: string,
    more?: Partial<PriceRules> & { taxed?: boolean },
  ]
>([
  [
    'price',
    [2, 13, 100, 100],
    ['Price', 50],
    'Price 50, TaxPrice 56.5, DctRate 50, DctTaxPrice 100, Total 113, Amount 100, Tax 13, DctTotal 100, ' +
      'DctAmount 100, OriPrice 50, OriAmount 100, OriTaxPrice 56.5, OriTotal 113, OriTax 13',
  ],
  [
    'price that is no round number',
    [3, 13],
    ['Price', 33.333],
    'TaxPrice 37.66629, Total 112.99887, Amount 100, Tax 13',
  ],
  [
    'price without a quote',
    [2, 13, 0, 90],
    ['Price', 50],
    'DctRate 90, DctTaxPrice 0, Total 113, DctTotal 0, DctAmount 0',
  ],
  [
    'total',
    [4, 13, 50, 90],
    ['Total', 200],
    'TaxPrice 50, Price 44.24778761061947, Amount 176.9911504425, Total 200, Tax 23.01, DctTaxPrice 55.56, ' +
      'DctRate 90, DctTotal 22.2222222222, DctAmount 19.6656833825',
    taxed,
  ],
  [
    'total of a quote without tax',
    [4, 13, 50, 90],
    ['Total', 200],
    'Price 44.24778761061947, DctTaxPrice 49.16, DctRate 90, DctTotal 19.6656833825, DctAmount 19.6656833825',
  ],
  [
    'total of small parts',
    [10000, 0, 0.0065, 100, 0.0065, 0.0065, 65, 65, 0, 6],
    ['Total', 60],
    'TaxPrice 0.006, DctTaxPrice 0.006, DctRate 100',
  ],
  ['total without tax', [4, 0, 50, 90], ['Total', 200], 'TaxPrice 50, Price 50, Amount 200, Tax 0'],
  [
    'amount',
    [4, 13, 50, 90],
    ['Amount', 160],
    'Price 40, TaxPrice 45.2, Amount 160, Total 180.8, Tax 20.8, DctTaxPrice 50.22, DctRate 90',
    taxed,
  ],
  [
    'amount without a quantity',
    ['', 13, 50, 90],
    ['Amount', 160],
    'Price 0, TaxPrice 0, Amount 160, Total 180.8, Tax 20.8, DctTotal 0, OriTotal 180.8',
  ],
  [
    'total without a quantity',
    [0, 13, 100, 90, 90, 101.7],
    ['Total', 226],
    'Price 90, TaxPrice 101.7, Amount 200, Total 226, Tax 26, DctTaxPrice 100, DctRate 90, DctTotal 0',
  ],
  [
    'total of a line whose price was emptied',
    [2, 13, 100, 0],
    ['Total', 180.8],
    'Price 80, DctRate 80, DctTaxPrice 100, DctTotal 40',
  ],
  [
    'quantity',
    [1, 13, 100, 100, 100, 113],
    ['Quantity', 3],
    'Quantity 3, Price 100, TaxPrice 113, Amount 300, Total 339, Tax 39, DctRate 100, DctTotal 0',
  ],
  ['quantity as text', [1, 13, 0, 100, 100, 113], ['Quantity', '2.5'], 'Amount 250, Total 282.5'],
  [
    'discount',
    [2, 13, 100, 100, 100, 113],
    ['DctRate', 90],
    'Price 90, TaxPrice 101.7, Amount 180, Total 203.4, Tax 23.4, DctTotal 20',
  ],
  [
    'no discount',
    [2, 13, 100, 90, 90, 101.7],
    ['DctRate', ''],
    'DctRate 100, Price 100, Total 226, DctTotal 0',
  ],
  [
    'discount of a price with tax',
    [2, 13, 113, 100, 100, 113],
    ['DctRate', 90],
    'Price 90, TaxPrice 101.7, Total 203.4, DctTotal 22.6, DctAmount 20',
    taxed,
  ],
  [
    'tax rate',
    [2, 13, 100, 100, 100, 113],
    ['TaxRate', 6],
    'TaxRate 6, Price 100, TaxPrice 106, Total 212, DctRate 100, DctTotal 0',
  ],
  [
    'tax rate of a price with tax',
    [2, 13, 113, 100, 100, 113],
    ['TaxRate', 0],
    'TaxRate 0, Price 113, TaxPrice 113, Total 226, Amount 226, Tax 0, DctRate 100',
    taxed,
  ],
  [
    'price with tax',
    [2, 13, 113, 100],
    ['TaxPrice', 56.5],
    'Price 50, TaxPrice 56.5, DctRate 50, Total 113, Amount 100, Tax 13',
    taxed,
  ],
  [
    'quote of a stored line',
    [2, 13, 100, 90, 90, 101.7],
    ['DctTaxPrice', 120],
    'DctTaxPrice 120, DctRate 90, Price 108, Total 244.08, DctTotal 24',
  ],
  [
    'quote of a stored line without a discount, whose price stays',
    [2, 13, 0, 0, 90, 101.7],
    ['DctTaxPrice', 120],
    'DctTaxPrice 120, DctRate 75, Price 90, Total 203.4, DctTotal 60',
  ],
  [
    'another currency',
    [2, 13, 0, 100],
    ['Price', 50],
    'Price 50, Total 113, OriPrice 350, OriTaxPrice 395.5, OriAmount 700, OriTotal 791, OriTax 91',
    { rate: '7' },
  ],
  [
    'price of what is invoiced, without a quote',
    [3, 13],
    ['Price', 33.333],
    'TaxPrice 37.66629, Total 112.99887, InvoiceAmount 112.99887, Amount 99.999, Tax 12.99987, DctRate 100, ' +
      'DctTaxPrice 37.66629',
    { invoiced: true },
  ],
  [
    'total of what is invoiced, without a discount',
    [4, 0, 60, 0],
    ['Total', 180],
    'TaxPrice 45, DctRate 75, DctTaxPrice 60, InvoiceAmount 180',
    { invoiced: true },
  ],
  [
    'quantity of goods that came back',
    [-2, 13, 0, 0, 10, 11.3],
    ['Quantity', -4],
    'Amount -40, Total -45.2, Tax -5.2, InvoiceAmount -45.2, DctTaxPrice 0',
    { invoiced: true },
  ],
  [
    'what is invoiced of a total',
    [4, 13, 0, 0, 10, 11.3, 40, 45.2],
    ['InvoiceAmount', 30],
    'InvoiceAmount 45.2',
    { invoiced: true },
  ],
])('%s', (_name, values, [field, value], result, { taxed, ...rules } = {}) => {
  // The values [2, 13, 100, 100] become quantity 2, tax rate 13, quote 100 and discount 100.
  const line = Object.fromEntries(values.map((value, i) => [`L_${names[i]}`, value]))
  // Modules run in strict mode, so a write to the frozen line would throw and fail the test: the
  // changes have to come back as the result. Whether the quote includes tax is a field of the
  // line, not a rule, which is why `taxed` is taken out of the rules above.
  const quoted = Object.freeze({ ...line, MaterialSalesPriceHasTax: taxed })
  // The rules of a row come last and so can replace the prefix and the trade.
  const changed = linePrice(quoted, `L_${field}`, value, { prefix: 'L', trade: 'Sales', ...rules })
  // Only the fields that a row names are compared; another one that changes goes unnoticed. The
  // name stands beside the number so that a failure tells which field is wrong. Six digits allow a
  // difference below 0.0000005, enough for the noise of floating point.
  for (const [name, number] of Object.entries(read(result)))
    expect([name, changed[name]]).toEqual([name, expect.closeTo(number, 6)])
})

// Here the whole result is compared, so a further field with a value would fail the test.
test('a discount without a quote, an emptied quote and the tax change nothing else', () => {
  // The quote is 0, so a discount of 80 has nothing to work on and the price of 5 stays.
  const line = { L_Quantity: 2, L_Price: 5, L_DctTaxPrice: 0 }
  // Every edit starts from the same line, not from the result of the one before. The quote is
  // emptied with '', which differs from the 0 that the line already holds.
  for (const [field, value] of [
    ['L_DctRate', 80],
    ['L_DctTaxPrice', ''],
    ['L_Tax', 80],
  ] as const)
    expect(linePrice(line, field, value, { prefix: 'L' })).toEqual({ [field]: value })
})
