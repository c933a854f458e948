import { findCurrency } from '@/api/currencies'
import { findListed } from '@/api/lists'
import { $api } from '@/api/modules'
import { ifPermitted } from '@/api/part'
import { readNumber } from '@/utils/numbers'
import { prefixed, type Row } from '@/utils/records'
import { findMainUnit } from '@/utils/units'
import { materialsOf } from './attachUnits'
import { attributeValues } from './attributes'
import { isTraded, unitFields, type LineKind, type TradeKind } from './lineKind'
import { linePrice, quotesOf } from './linePrice'
import { byProposal, proposalOf, type Proposal } from './pricing'
import { partners, partnerTaxRate, repriceLines, taxRuleKnown } from './repriceLines'
import { inMainUnits } from './unitValues'

// What the app proposes for the prices of lines. Every function rejects when the server fails to tell what it needs.

const trades = {
  Sales: { prices: $api.material.getSalesPrice, read: $api.customer.getEntity },
  Purchase: { prices: $api.material.getPurchasePrice, read: $api.supplier.getEntity },
}

/** Lines at what their materials cost the document's partner, each in its own unit. */
export async function proposePrices(
  kind: TradeKind,
  lines: readonly Row[],
  header: Row,
  asked = materialsOf(kind, lines),
): Promise<Row[]> {
  const idOf = (line: Row) => String(line[`${kind.prefix}_Material`])
  const ids = [...new Set(lines.map(idOf))]
  if (!ids.length) return []
  const [materials, propose] = await Promise.all([asked, proposals(kind, ids, header)])
  return Promise.all(
    lines.map(async (line) => {
      const material = materials.find(({ value }) => value === idOf(line))
      return material ? { ...line, ...(await propose(line, material)) } : line
    }),
  )
}

/** The lines of a document whose partner, and with him the terms, have `changed`. What was typed is only converted. */
export async function partnerPrices(kind: LineKind, document: Row, changed: Row): Promise<Row[]> {
  await taxRuleKnown(kind)
  const lines = repriceLines(kind, document, changed)
  if (!isTraded(kind)) return lines
  const proposed = await proposePrices(kind, lines.filter(proposalOf), { ...document, ...changed })
  return lines.map((line) => (proposalOf(line) ? proposed.shift()! : line))
}

/** Asks what the partner of a document pays for materials: gives what prices a line of one of them. */
export async function proposals(kind: TradeKind, materials: string[], header: Row) {
  const { trade, prefix } = kind
  const rate = readNumber(header[`${kind.header}_ExRate`]) || 1
  const currency = header[`${kind.header}_Currency`] || ''
  const [{ prices, discount, worth }] = await Promise.all([
    partnerTerms(kind, materials, header, rate),
    taxRuleKnown(kind),
  ])

  return (line: Row, material: Row): Promise<Row> => {
    const agreed = readNumber(prices[String(line[`${prefix}_Material`])]) * worth
    const own = {
      ...quotesOf(material),
      ...prefixed(prefix, {
        Currency: currency,
        ExRate: rate,
        TaxRate: partnerTaxRate(kind, header) ?? readNumber(material.MaterialTaxRate),
        DctRate: discount,
      }),
    }
    const proposal = {
      // a material's own price is in the base currency
      quote: agreed || readNumber(material[`MaterialDefault${trade}Price`]) / rate,
      unit: findMainUnit(material, trade).defaultUnit.Id,
    }
    return proposedPrices(kind, { ...line, ...own }, proposal, rate).then((prices) => ({ ...own, ...prices }))
  }
}

/**
 * What was agreed with a document's partner: prices in his own currency, what one of that is `worth` in the document's,
 * and a discount.
 */
async function partnerTerms(
  { header: prefix, trade }: TradeKind,
  materials: string[],
  header: Row,
  rate: number,
) {
  const id = header[`${prefix}_${partners[trade]}`]
  if (!id) return { prices: {}, discount: 100, worth: 1 }
  const asked = trades[trade].read(String(id))
  const [prices, terms, partner] = await Promise.all([
    trades[trade].prices(materials, String(id)),
    trade === 'Sales' ? levelOf(id, header.CustomerLevel, asked) : undefined,
    asked,
  ])
  const present = header[`${prefix}_Currency`]
  const own = partner ? partner[`${partners[trade]}_Currency`] : present
  const ownRate = own && own !== present ? (await findCurrency(own))?.ExRate : 1
  return {
    prices: prices ?? {},
    discount: readNumber(terms?.Level_Discount) || 100,
    worth: own === present ? 1 : (ownRate ?? rate) / rate,
  }
}

/** The level of a customer, which has his discount. Stored documents don't name it, and not everybody sees the list. */
async function levelOf(customer: unknown, known: unknown, record: Promise<Row | null>) {
  const listed = () => findListed('customerList', ({ F_Id }) => F_Id === customer)
  const level = known ?? (await ifPermitted(listed(), undefined))?.Customer_Level
  if (level) return $api.level.getEntity(String(level))
  const own = (await record)?.Customer_Level
  return own ? ifPermitted($api.level.getEntity(String(own)), undefined) : undefined
}

/** The prices of a line by a proposal; none where nobody can tell what its unit holds of the proposed one. */
export async function proposedPrices(
  kind: LineKind,
  line: Row,
  proposal: Proposal,
  rate: unknown,
  attributes = attributeValues(line, kind.prefix),
): Promise<Row> {
  const names = unitFields(kind)
  const inMain = await inMainUnits({ ...line, [names.quantity]: 1 }, names, attributes)
  const unit = line[names.unit]
  const converted = (proposal.quote * inMain(unit)) / inMain(proposal.unit)
  const quote = unit === proposal.unit ? proposal.quote : Number.isFinite(converted) ? converted : 0
  const field = `${kind.prefix}_DctTaxPrice`
  const whole = { ...line, ...byProposal(proposal), [field]: quote }
  const prices = linePrice(whole, quote ? field : `${kind.prefix}_Price`, quote, { ...kind, rate })
  return { ...prices, ...byProposal(proposal) }
}
