import { baseCurrency } from '@/config/currencies'
import type { Currency } from '@/store/baseData'
import { floatAdd, floatMul, formatNum, readNumber } from '@/utils/numbers'
import { prefixed, type Row } from '@/utils/records'

// A line of a payment or a receipt writes off one source: a voucher, or an order that is paid in advance.

/** The fields by which rows of one kind of source say the same. */
export interface Source {
  id: string
  name: string
  type: string
  total: string
  /** What earlier documents have written off of it. */
  paid: string
  digits: string
  currency: string
  rate: string
  /** The rate of the currency that is paid, where it isn't that of the source. */
  paidRate?: string
  remark?: string
  partner: [id: string, nick: string]
  /** Endings of the line's fields that get the id. */
  links: readonly string[]
  /** Further endings, by the field of the row; '' where a row lacks it, or none has it. */
  more?: Readonly<Record<string, string>>
  /** What is said of the rows of another partner. */
  fault: string
}

/** How the lines of one side differ from the other's. */
export interface LineSide {
  /** Their fields begin with it. */
  entry: 'PaymentEntry' | 'ReceiptEntry'
  /** The ending of the field that has what was open of the source. */
  wait: 'OrderWaitPaymentAmount' | 'OrderWaitReceiptAmount'
  /** The decimals of open amounts, whatever those of the source. */
  openDigits?: number
  /** The amount in a currency that was just chosen is a text with its two decimals. */
  amountIsText?: true
}
const amounts = ['Amount', 'OriAmount', 'VerifyAmount', 'OriVerifyAmount', 'ReceiveAmount']

const named = ({ entry }: LineSide, fields: Row): Row => prefixed(entry, fields)
const all = (endings: readonly string[], value: unknown): Row =>
  Object.fromEntries(endings.map((ending) => [ending, value]))

/** The line that pays all that is open of a source. */
export function lineOf(side: LineSide, source: Source, row: Row): Row {
  // a source without decimals has those of money
  const digits = row[source.digits] ?? 2
  const open = formatNum(
    readNumber(row[source.total]) - readNumber(row[source.paid]),
    side.openDigits ?? readNumber(digits),
  )
  const more = Object.entries(source.more ?? {}).map(([ending, field]) => [ending, row[field] || ''])
  return {
    ...named(side, {
      OrderName: row[source.name],
      OrderType: row[source.type],
      OrderTotal: row[source.total],
      [side.wait]: open,
      ...all(amounts, open),
      DctAmount: 0,
      ...all(['DecimalDigits', 'AmountDecimalDigits', 'OrderCurrencyDecimalDigits'], digits),
      ...all(['Currency', 'OriCurrency'], row[source.currency]),
      OriExRate: row[source.rate],
      ExRate: row[source.paidRate ?? source.rate],
      OriExRateDisabled: true,
      ...all(source.links, row[source.id]),
      ...Object.fromEntries(more),
    }),
    Remark: source.remark ? row[source.remark] : '',
    Sort: 0,
    rowId: '',
  }
}

/** The lines of those sources that the document hasn't written off yet: each one once. */
export function newLines(side: LineSide, source: Source, rows: readonly Row[], lines: readonly Row[]): Row[] {
  const number = `${side.entry}_OrderName`
  const known = new Set(lines.map((line) => line[number]))
  return rows
    .map((row) => lineOf(side, source, row))
    .filter((line) => !known.has(line[number]) && known.add(line[number]))
}

/** A line that no source stands behind. */
export const emptyLine = (side: LineSide): Row => ({
  ...named(side, {
    ...all(['Currency', 'OriCurrency'], baseCurrency),
    CurrencyNick: '人民币',
    ...all(['ExRate', 'OriExRate'], 1),
    OriExRateDisabled: true,
    ...all(['DecimalDigits', 'AmountDecimalDigits', 'OrderCurrencyDecimalDigits'], 2),
    ...all([...amounts, 'DctAmount', 'OrderTotal', side.wait], 0),
    ...all(['AllExtendAttr', 'Order', 'OrderName', 'OrderType'], ''),
  }),
  Remark: null,
  Sort: 0,
  rowId: '',
})

/** What follows from the amount that is paid and the discount. */
export function settled(side: LineSide, line: Row, currencies: readonly Currency[]): Row {
  const of = (ending: string) => line[`${side.entry}_${ending}`]
  const paid = readNumber(of('ReceiveAmount'))
  return named(side, {
    ReceiveAmount: paid,
    ...all(['VerifyAmount', 'OriVerifyAmount', 'OriAmount'], floatAdd(paid, readNumber(of('DctAmount')))),
    Amount: exchanged(paid, of('OriCurrency'), of('Currency'), currencies, of('OriExRate')),
  })
}

/** The line in another currency than its source is owed in. */
export function paidIn(side: LineSide, line: Row, currency: Currency, currencies: readonly Currency[]): Row {
  const rate = readNumber(currency.ExRate) || 1
  const from = line[`${side.entry}_OriCurrency`]
  const amount = exchanged(line[`${side.entry}_ReceiveAmount`], from, currency.value, currencies, rate)
  return named(side, {
    Currency: currency.value,
    CurrencyNick: currency.label,
    ExRate: formatNum(1 / rate, 4, 'round', false),
    OriExRate: rate,
    Amount: side.amountIsText ? amount.toFixed(2) : amount,
  })
}

/** An amount in another currency, by the list of currencies; `rate` is what the line says of the other one. */
function exchanged(
  amount: unknown,
  from: unknown,
  to: unknown,
  currencies: readonly Currency[],
  rate: unknown,
) {
  if (from === to) return formatNum(amount, 2)
  const rateOf = (id: unknown) => readNumber(currencies.find(({ value }) => value === id)?.ExRate)
  return formatNum(floatMul(amount, rateOf(from) || 1) / (rateOf(to) || readNumber(rate) || 1), 2)
}
