import { baseCurrency } from '@/config/currencies'
import type { Currency } from '@/store/baseData'
import { floatAdd, formatNum, readNumber } from '@/utils/numbers'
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
  /** The amount in a currency that was just chosen is a text with its two decimals. */
  amountIsText?: true
}
const amounts = ['Amount', 'OriAmount', 'VerifyAmount', 'OriVerifyAmount', 'ReceiveAmount']

const named = ({ entry }: LineSide, fields: Row): Row => prefixed(entry, fields)
const all = (endings: readonly string[], value: unknown): Row =>
  Object.fromEntries(endings.map((ending) => [ending, value]))

type Currencies = readonly Currency[]
const entryOf = (currencies: Currencies, id: unknown) => currencies.find(({ value }) => value === id)

/** The line that pays all that is open of a source. */
export function lineOf(side: LineSide, source: Source, row: Row, currencies: Currencies): Row {
  // some documents say the decimals of the base currency, whatever they are in
  const digits = entryOf(currencies, row[source.currency])?.DecimalDigits ?? row[source.digits] ?? 2
  const open = formatNum(readNumber(row[source.total]) - readNumber(row[source.paid]), readNumber(digits))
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
export function newLines(
  side: LineSide,
  source: Source,
  rows: readonly Row[],
  lines: readonly Row[],
  currencies: Currencies,
): Row[] {
  const number = `${side.entry}_OrderName`
  const known = new Set(lines.map((line) => line[number]))
  return rows
    .map((row) => lineOf(side, source, row, currencies))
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

/** How much of the debt one of the currency settles in which a line is paid. */
export function rateOf({ entry }: LineSide, line: Row): number {
  const of = (ending: string) => line[`${entry}_${ending}`]
  if (of('Currency') === of('OriCurrency')) return 1
  const [settled, paid] = [readNumber(of('ReceiveAmount')), readNumber(of('Amount'))]
  const rate = readNumber(of('OriExRate')) || 1
  // where it is the rate of the amounts it is more exact than they are
  return !settled || !paid || formatNum(settled / rate, 2) === paid ? rate : settled / paid
}

/** What follows from the amount that is settled and the discount, at the `rate` that the line has had. */
export function settled(side: LineSide, line: Row, rate: number): Row {
  const of = (ending: string) => line[`${side.entry}_${ending}`]
  const amount = readNumber(of('ReceiveAmount'))
  return named(side, {
    ReceiveAmount: amount,
    ...all(['VerifyAmount', 'OriVerifyAmount', 'OriAmount'], floatAdd(amount, readNumber(of('DctAmount')))),
    Amount: of('Currency') === of('OriCurrency') ? amount : formatNum(amount / rate, 2),
  })
}

/** The line paid in another currency, at the present rate between that and the one that it is owed in. */
export function paidIn(side: LineSide, line: Row, currency: Currency, currencies: Currencies): Row {
  const { [`${side.entry}_OriCurrency`]: owed, [`${side.entry}_ReceiveAmount`]: amount } = line
  const exRate = (id: unknown) => readNumber(entryOf(currencies, id)?.ExRate) || 1
  const rate = exRate(currency.value) / exRate(owed)
  const paid = formatNum(readNumber(amount) / rate, 2)
  return named(side, {
    Currency: currency.value,
    CurrencyNick: currency.label,
    ExRate: formatNum(1 / rate, 4, 'round', false),
    OriExRate: rate,
    Amount: currency.value === owed ? amount : side.amountIsText ? paid.toFixed(2) : paid,
  })
}

/**
 * What a line pays in the base currency, as soon as the currencies are known: at the rate at which it is owed, or at the
 * present one where the line doesn't say that.
 */
export function paidInBase({ entry }: LineSide, line: Row, currencies: Currencies): number | undefined {
  const of = (ending: string) => line[`${entry}_${ending}`]
  const [owed, paid] = [of('OriCurrency'), of('Currency')]
  const base = currencies.find(({ StandardCoin }) => StandardCoin)
  if (!base) return
  const amount = readNumber(of('ReceiveAmount'))
  if (owed === base.value) return amount
  if (paid === base.value) return readNumber(of('Amount'))
  // 1 between a currency and itself
  const own = paid === owed && Number(of('OriExRate')) !== 1 && readNumber(of('OriExRate'))
  return formatNum(
    amount * (own || readNumber(entryOf(currencies, owed)?.ExRate) || 1),
    base.DecimalDigits ?? 2,
  )
}
