import { isBlank } from '@/component/data-select/choice'
import type { Currency } from '@/store'
import { floatAdd, formatNum, readNumber } from '@/utils/numbers'
import { prefixed, type Row } from '@/utils/records'
import { unrounded } from '@/utils/units'
import { unitFields, type LineKind } from './lineKind'
import { repriceLines } from './repriceLines'
import { ownUnit } from './unitValues'
import { decimalsOf, wholeCents } from './wholeCents'

// Lines of statements, which charge what was delivered or received. They are made of rows of stock bills; no page is
// needed for it.

const same = 'TaxRate Currency ExRate QuantityDigits DecimalDigits Order OrderEntry'.split(' ')
const ownColumns = Array.from({ length: 10 }, (_, i) => `Ext${i + 1}`)
/** The fields of a line, by those of its row. */
const fields = {
  ...Object.fromEntries([...same, ...ownColumns].map((ending) => [ending, ending])),
  Material: 'MaterialId',
  Unit: 'MaterialUnit',
  UnitNick: 'MaterialUnitNick',
  MUnit: 'MaterialMUnit',
  MUnitNick: 'MaterialMUnitNick',
  ShowQuantity: 'Quantity',
  AllExtendAttr: '_AllExtendAttr',
}

/**
 * The line that charges what is still open of a row, at the prices of its bill. On a `statement` in another currency
 * it is converted; in the same one it keeps its prices, whatever the rate of the bill.
 */
export function statementLine(
  row: Row,
  kind: LineKind,
  statement: Row,
  currencies: readonly Currency[],
): Row {
  const { prefix, header } = kind
  const currency = row.StockBillEntryCurrency || statement[`${header}_Currency`]
  const known = currencies.find(({ value }) => value === currency)
  const rate = readNumber(row.StockBillEntryExRate) || known?.ExRate
  const names = ['Name', 'Nick', 'Specifications'].map((part) => row[`StockBillEntryMaterial${part}`] ?? '')
  const [MaterialName, MaterialNick, MaterialSpecifications] = names
  const texts = {
    MaterialName,
    MaterialNick,
    MaterialSpecifications,
    TrackName: row.StockBillName,
    TrackEntryTrackName: row.StockBillEntryTrackName,
  }
  const values = {
    ...Object.fromEntries(Object.entries(fields).map(([own, of]) => [own, row[`StockBillEntry${of}`]])),
    ...openValues(row),
    Currency: currency,
    ExRate: rate,
    StockBill: row.StockBillId,
    StockBillEntry: row.rowId,
  }
  const line = withOwnUnit(kind, {
    F_Id: '',
    Sort: 0,
    MaterialDataStr: names.join(' '),
    StockBillName: row.StockBillName,
    StockBillDateTime: row.StockBillDateTime,
    StockBillEntryQuantity: row.StockBillEntryQuantity,
    StockBillTotalInvoiceQuantity: row.StockBillEntryUnInvoiceTotal,
    StockBillTotalOutQuantity: row.StockBillEntryUnInvoiceQuantity,
    ...Object.fromEntries(Object.entries(texts).map(([ending, text]) => [prefix + ending, text])),
    ...prefixed(prefix, values),
  })

  const [made = line] = repriceLines(kind, { Details: [line] }, statement)
  return { ...made, ...owed(prefix, made, currencies) }
}

/** Quantity and prices of what is still open. Prices stay as they are on the bill; without one the user has to say it. */
function openValues(row: Row): Row {
  const read = (ending: string) => readNumber(row[`StockBillEntry${ending}`])
  const isNone = (ending: string) => isBlank(row[`StockBillEntry${ending}`])
  const whole = read('Quantity')
  // some rows only tell what is left
  const tellsRest = isNone('InvoiceQuantity') && !isNone('UnInvoiceQuantity')
  const billed = tellsRest ? whole - read('UnInvoiceQuantity') : read('InvoiceQuantity')
  const quantity = formatNum(whole - billed)
  /** Bills round the price without tax, which shows in the tax of many pieces: there the price with tax leads. */
  const untaxed = (ending: string, taxed: string) => {
    const exact = formatNum(read(taxed) / (1 + read('TaxRate') / 100))
    return Math.abs(exact - read(ending)) < 0.001 ? exact : read(ending)
  }
  const [price, taxPrice] = [untaxed('Price', 'TaxPrice'), read('TaxPrice')]
  // what nobody has charged yet is worth what the bill says in all
  const base = (price: number, all: string) => (billed || !whole ? price : read(all) / whole)
  const oriPrice = base(untaxed('OriPrice', 'OriTaxPrice'), 'OriAmount')
  const oriTaxPrice = base(read('OriTaxPrice'), 'OriTotalAmount')
  return {
    Quantity: quantity,
    MQuantity: whole && formatNum(unrounded((quantity * read('MQuantity')) / whole, quantity)),
    Price: price,
    TaxPrice: taxPrice,
    Amount: price * quantity,
    Total: taxPrice * quantity,
    OriPrice: oriPrice,
    OriTaxPrice: oriTaxPrice,
    OriAmount: oriPrice * quantity,
    OriTotal: oriTaxPrice * quantity,
    ...(isNone('Price') && isNone('TaxPrice') && { Price: '', TaxPrice: '' }),
  }
}

/** What a line charges. Where its tax was `typed`, the total follows. */
export function owed(prefix: string, line: Row, currencies: readonly Currency[], typed?: string): Row {
  const {
    [`${prefix}_Currency`]: currency,
    [`${prefix}_DecimalDigits`]: digits,
    [`${prefix}_Tax`]: tax,
  } = line
  const decimals = decimalsOf(currencies, currency, digits)
  const sums = wholeCents(prefix, line, decimals, typed === `${prefix}_Tax` ? readNumber(tax) : undefined)
  return {
    ...sums,
    [`${prefix}_DecimalDigits`]: decimals[0],
    [`${prefix}_InvoiceAmount`]: sums[`${prefix}_Total`],
  }
}

/** The unit of a line stays as it is on the bill. */
export const withOwnUnit = (kind: LineKind, line: Row): Row => ({
  ...line,
  units: [ownUnit(line, unitFields(kind))],
})

/** What the lines of a statement come to, as its header says it. */
export function statementTotals({ prefix, header }: LineKind, lines: readonly Row[]): Row {
  const sum = (ending: string) =>
    lines.reduce((total, line) => floatAdd(total, line[`${prefix}_${ending}`]), 0)
  return {
    [`${header}_Total`]: sum('Total'),
    [`${header}_OriTotal`]: sum('OriTotal'),
    [`${header}_TaxRate`]: lines.at(-1)?.[`${prefix}_TaxRate`],
  }
}
