import Big from 'big.js'
import nzh from 'nzh/cn'

export type Rounding = 'round' | 'floor' | 'ceil' | ''
type Digits = number | string | null

/** The decimal number at the start of a value's text ("12.5kg" is 12.5); 0 when there is none. */
export function readNumber(value: unknown): number {
  const number = parseFloat(String(value ?? ''))
  return Number.isFinite(number) ? number : 0
}

/**
 * A number as people type or paste it, in digits that `readNumber` reads: "￥1,234.5" is 1234.5, "１２。５" is 12.5, and
 * "12.." is 12, where a finger has slipped. The comma of "0,125" groups nothing, and stays.
 */
export const plainDigits = (text: string): string =>
  text
    .normalize('NFKC')
    .replace('−', '-')
    .replace(/(\d)[.,。]+\s*$/, '$1')
    .replace('。', '.')
    .replace(/\p{Sc}\s*/u, '')
    .replace(/^\s*[+-]?[1-9]\d{0,2}([,\s]\d{3})+(?!\d)/, (groups) => groups.replace(/[,\s]/g, ''))

/** Whether a text is a number and nothing else. */
export const isNumeric = (text: string) => /^[+-]?(\d+\.?\d*|\.\d+)$/.test(plainDigits(text).trim())

/** Whether a text can only be the beginning of a number: "-" or ".". */
export const isHalfNumber = (text: string) => /^[+-]?\.?$/.test(plainDigits(text).trim())

/**
 * A value rounded to so many decimals (10 when none are given), as a number or as fixed-point text. What counts
 * is the exact value that the number holds: 1.005 lies just below and gives 1; a tie goes away from zero.
 */
export function formatNum(value: unknown, digits?: Digits, mode?: Rounding, asNumber?: true): number
export function formatNum(
  value: unknown,
  digits: Digits | undefined,
  mode: 'round' | '',
  asNumber: false,
): string
export function formatNum(
  value: unknown,
  digits?: Digits,
  mode?: Rounding,
  asNumber?: boolean,
): number | string
export function formatNum(value: unknown, digits?: Digits, mode: Rounding = 'round', asNumber = true) {
  const exact = readNumber(value)
  const decimals = isMissing(digits) ? 10 : readNumber(digits)
  const text = fixed(exact, decimals)
  const rounded = Number(text)
  const scale = 10 ** decimals
  if (mode === 'floor' && rounded > exact) return (rounded * scale - 1) / scale
  if (mode === 'ceil' && rounded < exact) return (rounded * scale + 1) / scale
  return asNumber ? rounded : text
}

/** 1234.50 as "1,234.5": at most so many decimals (none when they are absent), grouped by thousands. */
export const formatThousands = (value: unknown, digits?: unknown): string => grouped(plain(value, digits))

/** An amount with exactly so many decimals, grouped by thousands: 1234.5 as "1,234.50". */
export const formatMoney = (value: unknown, digits: Digits = 2): string =>
  grouped(formatNum(value, digits, 'round', false))

function grouped(number: string) {
  const [whole = '', ...fraction] = number.split('.')
  return [whole.replace(/\B(?=(\d{3})+$)/g, ','), ...fraction].join('.')
}

/**
 * The ways in which cards and document lines write a number, rounded to the row's decimals and without trailing
 * zeros: "short" grouped with at most 3 decimals, "plain" without groups, "full" grouped with all decimals. Where the
 * row doesn't say how many there are, it has up to 4.
 */
export type NumberStyle = 'short' | 'plain' | 'full'

export function showNumber(value: unknown, digits: unknown, style: NumberStyle): string {
  if (isMissing(digits)) return showNumber(value, 4, style === 'short' ? 'full' : style)
  if (style === 'plain') return plain(value, digits)
  if (style === 'full') return formatThousands(value, digits)
  return threeDecimals.format(Number(plain(value, digits)))
}
const threeDecimals = new Intl.NumberFormat('en-US', { maximumFractionDigits: 3 })

/** The decimals that a price needs: four, and below 1, where a part may cost 0.00065, four digits that count. */
export function neededDigits(price: unknown): number {
  const size = Math.abs(readNumber(price))
  return size && size < 1 ? Math.min(3 - Math.floor(Math.log10(size)), 8) : 4
}

/** The decimals with which a field shows its value. A price isn't cut short: 100,000 pieces for 0.085 cost 8,500. */
export const shownDigits = (field: unknown, value: unknown, digits: unknown): unknown =>
  String(field).endsWith('Price') ? Math.max(readNumber(digits), neededDigits(value)) : digits

/** A value as text, a number without the digits that arithmetic leaves: 0.30000000000000004 is 0.3. */
export const valueText = (value: unknown): string =>
  typeof value === 'number' ? showNumber(value, 8, 'plain') : String(value ?? '')

/** a - b in exact decimals; what isn't wholly a number counts as 0. */
export const floatSub = (a: unknown, b: unknown): number => Big(whole(a)).minus(whole(b)).toNumber()

/** a + b, likewise: 33.3 and 0.05 are 33.35. */
export const floatAdd = (a: unknown, b: unknown): number => Big(whole(a)).plus(whole(b)).toNumber()

/** x * y in exact decimals. */
export const floatMul = (x: unknown, y: unknown): number => Big(readNumber(x)).times(readNumber(y)).toNumber()

/** A written amount with the sign of what it does: -5 that come in are "-5", -5 that go out "+5". */
export function signed(sign: '+' | '-', amount: unknown): string {
  const text = String(amount)
  if (!text.startsWith('-')) return sign + text
  return (sign === '+' ? '-' : '+') + text.slice(1)
}

/** An amount in Chinese capital numerals, rounded to the cent; `outSymbol: false` leaves the currency out. */
export const digitUppercase = (amount: unknown, options: { outSymbol?: boolean } = {}): string =>
  nzh.toMoney(formatNum(ungrouped(amount), 2), options)

/** A whole number with at least two digits: 9 as "09". */
export const formatNumber = (number: number): string => (number > 9 ? `${number}` : `0${number}`)

const isMissing = (digits: unknown) => digits == null || digits === ''

const fixed = (number: number, digits: number) =>
  number.toFixed(Math.min(Math.max(digits, 0), 100)).replace(/^-(?=[0.]+$)/, '')

const plain = (value: unknown, digits: unknown) => {
  const number = readNumber(ungrouped(value))
  const text = fixed(number, readNumber(digits))
  // of large numbers that has digits nobody has typed: 71375008.43 would end in 43000001
  const own = String(number)
  if (Number(text) === number && !own.includes('e')) return own
  return text.includes('.') ? text.replace(/\.?0+$/, '') : text
}

function whole(value: unknown) {
  const number = Number(ungrouped(value))
  return Number.isFinite(number) ? number : 0
}

/** Some servers send "12,000". */
const ungrouped = (value: unknown) => (typeof value === 'string' ? plainDigits(value) : value)
