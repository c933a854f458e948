import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/**
 * Where the prices of a line come from. Each cause has a file of its own:
 *
 *   linePrice        one value of the line was edited: the others follow
 *   repriceLines     the document's terms have changed: its currency, exchange rate or tax rate
 *   stockEdit        the same for lines of stock whose price is typed without the tax
 *   proposedPrices   what the material costs the partner: of a new line, or when he or the unit has changed
 *   agreedUnits      on a stock bill anything was edited: its prices stay those of the unit for which they were agreed
 *   pricing          what the line remembers, and the others ask: the prices that were typed, or the proposal
 */

/** What a material costs on a document, for one of a unit. */
export interface Proposal {
  quote: number
  unit: unknown
}

/** The unit for which prices were agreed, and how many main units one of it was then. */
export interface AgreedUnit {
  unit: unknown
  main: number
}

/** What a line remembers of its prices. Only the phone knows it: those of a stored line are proposed no more. */
interface Pricing {
  /** There until the user types a price: the prices follow it when partner, currency or unit change. */
  proposal?: Proposal
  /** The ends of the price fields that were typed since, the last one at the end; on stock bills its quantities, too. */
  typed: readonly string[]
  /** On stock bills: what the prices are for, whatever the line is counted in since. */
  agreed?: AgreedUnit
  /** For how many of it they are by now. */
  worth?: number
  /** Until then: what one of the ordered goods weighs in the whole order, of which the rest may be heavier. */
  ordered?: number
  /** They were priced in a unit that nobody could convert: their amount stays until a price is typed. */
  keepsAmount?: boolean
  /** How many main units the goods of a stock bill are was known before an edit. */
  isWeighed?: boolean
}
const pricingOf = (line: Row) => (line.pricing ?? { typed: [] }) as Pricing

export const proposalOf = (line: Row) => pricingOf(line).proposal
export const byProposal = (proposal: Proposal): { pricing: Pricing } => ({ pricing: { proposal, typed: [] } })

export const hasTyped = (line: Row, ending: string) => pricingOf(line).typed.includes(ending)

/** Which one of these prices was typed last. */
export const lastTyped = (line: Row, endings: readonly string[]) =>
  pricingOf(line).typed.findLast((ending) => endings.includes(ending))

/** Its price came with the stored document: nothing proposes it, and nobody has typed one since. */
export const hasStoredPrice = (line: Row) =>
  !proposalOf(line) && pricingOf(line).typed.every((ending) => ending === 'TaxRate')

/** What the line remembers once one more price was typed. */
export const afterTyping = (line: Row, ending: string): { pricing: Pricing } => ({
  pricing: {
    ...pricingOf(line),
    proposal: undefined,
    typed: [...pricingOf(line).typed.filter((one) => one !== ending), ending],
    isWeighed: isWeighed(line),
  },
})

export const orderedAs = (ordered: number): { pricing: Pricing } => ({ pricing: { typed: [], ordered } })
export const orderedWeight = (line: Row) => pricingOf(line).ordered
export const keepsAmount = (line: Row) => !!pricingOf(line).keepsAmount
export const withAmount = (line: Row, keepsAmount: boolean): { pricing: Pricing } => ({
  pricing: { ...pricingOf(line), keepsAmount },
})
export const agreedFor = (line: Row) => pricingOf(line).agreed
/** For how many of the agreed unit the prices are; 1 as long as the line knows of no other. */
export const pricedWorth = (line: Row) => pricingOf(line).worth ?? 1
/** Without an agreed unit it is forgotten. */
export const pricedFor = (line: Row, agreed?: AgreedUnit, worth?: number): { pricing: Pricing } => ({
  pricing: { ...pricingOf(line), ordered: undefined, agreed, worth, isWeighed: isWeighed(line) },
})

/** Whether anybody has ever known how many main units its goods are. */
export const isWeighed = (line: Row) =>
  !!pricingOf(line).isWeighed || !!readNumber(line.StockBillEntry_MQuantity)

/** Price and discount hang together by the quote: where that changes, the one of them that was typed last stays. */
export function keepsPrice(line: Row) {
  const last = pricingOf(line).typed.findLast((ending) => !['DctTaxPrice', 'TaxRate'].includes(ending))
  return !!last && last !== 'DctRate'
}
