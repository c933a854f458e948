import { floatAdd, floatSub, formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/** The numbers of a fee line. What is typed into one of them, others follow. */
export type FeeNumber = 'TaxRate' | 'Amount' | 'Tax' | 'Total'

const numbers = (values: Partial<Record<FeeNumber, number>>): Row =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [`ExpenseEntry_${name}`, value]))

/** A line without an item yet. */
export const newFeeLine = () => numbers({ TaxRate: 0, Amount: 0, Tax: 0, Total: 0 })

/** The changes that a typed number makes; an emptied one is 0. Amount and tax always add up to the total. */
export function feeNumbers(line: Row, name: FeeNumber, typed: unknown): Row {
  const value = readNumber(typed)
  const of = (name: FeeNumber) => readNumber(line[`ExpenseEntry_${name}`])
  if (name === 'Total') {
    const amount = formatNum(value / (1 + of('TaxRate') / 100), 2)
    return numbers({ Total: value, Amount: amount, Tax: floatSub(value, amount) })
  }
  if (name === 'Tax') {
    const amount = of('Amount')
    // without an amount there is no rate to it
    const rate = amount ? formatNum((value / amount) * 100, 2) : of('TaxRate')
    return numbers({ Tax: value, TaxRate: rate, Total: floatAdd(amount, value) })
  }
  const Amount = name === 'Amount' ? value : of('Amount')
  const TaxRate = name === 'TaxRate' ? value : of('TaxRate')
  const Tax = formatNum((Amount * TaxRate) / 100, 2)
  return numbers({ Amount, TaxRate, Tax, Total: floatAdd(Amount, Tax) })
}
