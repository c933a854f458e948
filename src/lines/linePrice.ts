import { isBlank } from '@/component/data-select/choice'
import { formatNum, readNumber } from '@/utils/numbers'
import { prefixed, type Row } from '@/utils/records'
import { keepsPrice, lastTyped, proposalOf } from './pricing'

/** What the prices of a line depend on. A `LineKind` has most of it. */
export interface PriceRules {
  /** Fields of the line begin with this word and an underscore. */
  prefix: string
  /** What the line's material says of this trade tells whether its quote includes the tax. */
  trade?: 'Sales' | 'Purchase'
  /** The document's exchange rate; none counts as 1. */
  rate?: unknown
  /**
   * The line says what is invoiced of it, which is its total. A line without a quote gets one, and no value is
   * corrected or rounded to the cent.
   */
  invoiced?: boolean
}

const prices = ['Price', 'TaxPrice']
const sums = ['Amount', 'Total']

/** The fields in which a material says whether its price, and so the quote of its lines, includes the tax. */
export const quotesOf = ({ MaterialSalesPriceHasTax, MaterialPurchasePriceHasTax }: Row): Row => ({
  MaterialSalesPriceHasTax,
  MaterialPurchasePriceHasTax,
})

/** The same of a line whose material is left out: its quote less the discount is one of its prices. */
export function quotedIn(line: Row, prefix: string): Row {
  const read = (ending: string) => readNumber(line[`${prefix}_${ending}`])
  const quoted = 0.01 * (read('DctRate') || 100) * read('DctTaxPrice')
  const hasTax = Math.abs(quoted - read('TaxPrice')) < Math.abs(quoted - read('Price'))
  return { MaterialSalesPriceHasTax: hasTax, MaterialPurchasePriceHasTax: hasTax }
}

/**
 * The sum that was typed while a line had no quantity. It stays until a price or a discount is typed, and gives the
 * price once the quantity comes. Who reads the line from the server sees both sums, of which the total counts.
 */
function waitingSum(line: Row, prefix: string, edited: string, value: unknown): string | undefined {
  const has = (ending: string) => !!readNumber(line[`${prefix}_${ending}`])
  const isReplaced = edited === 'DctRate' || (prices.includes(edited) && !isBlank(value))
  const sum = lastTyped(line, sums) ?? 'Total'
  return isReplaced || proposalOf(line) || has('Quantity') || !has(sum) ? undefined : sum
}

/**
 * What an edit of one field makes of a line's prices: the edited field decides which values stay and which follow.
 * The discounted quote is the price with tax where it includes that, else the price without. Gives the changed fields
 * and touches nothing. Plain numbers, from left to right, rounded only where it says so: another order gives other last
 * digits.
 */
export function linePrice(line: Row, field: string, value: unknown, rules: PriceRules): Row {
  const { prefix, trade, invoiced } = rules
  const name = (ending: string) => `${prefix}_${ending}`
  const edited = field.slice(prefix.length + 1)
  const read = (ending: string) => readNumber(ending === edited ? value : line[name(ending)])

  const quantity = formatNum(read('Quantity'))
  const taxRate = read('TaxRate')
  const rate = readNumber(rules.rate) || 1
  /** In percent of the quote: 100 is no discount, and so is an emptied field. */
  let discount = edited === 'DctRate' && value === '' ? 100 : read('DctRate')
  let quote = read('DctTaxPrice')
  let price = read('Price')
  let taxPrice = read('TaxPrice')
  let amount = read('Amount')
  let total = read('Total')

  /** The sum that was typed, now or before the quantity. */
  const sum = sums.includes(edited) ? edited : waitingSum(line, prefix, edited, value)

  const includesTax = !!line[`Material${trade}PriceHasTax`]
  /** What the quote is compared with is the price with tax. */
  const isTaxed = includesTax || invoiced
  const withTax = (price: number) => price * (100 + taxRate) * 0.01
  const withoutTax = (taxPrice: number) => (taxPrice / (100 + taxRate)) * 100
  const quoted = () => (isTaxed ? taxPrice : price)
  const multiply = () => {
    const isWaiting = sum && !quantity
    if (sum !== 'Amount') amount = isWaiting ? withoutTax(total) : quantity * price
    if (sum !== 'Total') total = isWaiting ? withTax(amount) : quantity * taxPrice
  }
  const settleDiscount = () => {
    if (quote) discount = (100 * quoted()) / quote
    else if (invoiced) {
      discount ||= 100
      quote = (100 * taxPrice) / discount
    }
  }
  const followPrice = () => {
    settleDiscount()
    multiply()
  }
  const followDiscount = () => {
    const discounted = 0.01 * discount * quote
    price = includesTax ? withoutTax(discounted) : discounted
    taxPrice = includesTax ? discounted : withTax(price)
    multiply()
  }
  const followSum = () => {
    if (sum === 'Amount') {
      price = amount / quantity
      taxPrice = withTax(price)
    } else {
      taxPrice = total / quantity
      price = taxRate ? withoutTax(taxPrice) : taxPrice
    }
    // a quote that was typed while the sum waited stays
    const keepsQuote = edited === 'Quantity' && lastTyped(line, [...sums, 'DctTaxPrice']) === 'DctTaxPrice'
    if (discount && !keepsQuote) quote = (100 * quoted()) / discount
    else settleDiscount()
  }

  switch (edited) {
    case 'Quantity':
    case 'Amount':
    case 'Total':
      if (sum && quantity) followSum()
      multiply()
      break
    case 'DctTaxPrice':
      if (!quote) return { [field]: value }
      if (keepsPrice(line) || !discount) followPrice()
      else followDiscount()
      break
    case 'DctRate':
      if (!quote) return { [field]: value }
      followDiscount()
      break
    case 'Price':
      taxPrice = withTax(price)
      followPrice()
      break
    case 'TaxRate':
      if (includesTax) price = withoutTax(taxPrice)
      else taxPrice = withTax(price)
      if (invoiced) followPrice()
      else multiply()
      break
    case 'TaxPrice':
      price = withoutTax(taxPrice)
      followPrice()
      break
    case 'InvoiceAmount':
      return { [field]: invoiced ? total : value }
    default:
      return { [field]: value }
  }

  const digits = invoiced ? undefined : 2
  const priceDigits = Math.max(2, read('PriceDigits'))
  let shownAmount = formatNum(amount)
  let tax = formatNum(amount * taxRate * 0.01, digits)
  if (!invoiced && sum !== 'Total') {
    const roundTotal = formatNum(total, 2)
    if (sum !== 'Amount') shownAmount = roundTotal / (1 + taxRate / 100)
    tax = roundTotal - formatNum(shownAmount, 2)
  }

  // without a quote or a quantity there is nothing to take off
  const taken = (quote: number, paid: number) => quote && quantity && formatNum(quote * quantity - paid)
  const off = taken(quote, isTaxed ? total : amount)
  // of goods that are charged a price of 0 is one; where it was emptied, there is none
  const isGiven = prices.includes(edited) || (sum && quantity)
  const isNone = isBlank(isGiven ? value : line[name('Price')])
  const oriPrice = price * rate
  const oriTaxPrice = taxPrice * rate
  const oriAmount = quantity ? quantity * oriPrice : amount * rate
  const oriTotal = quantity ? quantity * oriTaxPrice : total * rate
  const values = {
    TaxRate: taxRate,
    DctRate: formatNum(discount, 2),
    Price: price,
    Amount: shownAmount,
    TaxPrice: taxPrice,
    Total: total,
    Tax: tax,
    // small parts cost less than a cent
    DctTaxPrice: quote === read('DctTaxPrice') ? quote : formatNum(quote, digits && priceDigits),
    DctTotal: off,
    DctAmount: taken(isTaxed ? withoutTax(quote) : quote, amount),
    OriPrice: oriPrice,
    OriAmount: oriAmount,
    OriTaxPrice: oriTaxPrice,
    OriTotal: oriTotal,
    OriTax: oriTotal - oriAmount,
    ...(invoiced && { InvoiceAmount: total }),
    ...(invoiced && isNone && { Price: '', TaxPrice: '' }),
    ...(name('BeforeDiscount') in line && { BeforeDiscount: formatNum(total + off, 2) }),
  }
  return {
    ...(edited === 'Quantity' && { [field]: value }),
    ...prefixed(prefix, values),
  }
}
