import { failureText } from '@/api/send'
import { isBlank } from '@/component/data-select/choice'
import { agreedUnit, agreedUnits } from '@/lines/agreedUnits'
import { attributeValues } from '@/lines/attributes'
import { titleOf } from '@/lines/lineFault'
import { unitFields, type LineKind } from '@/lines/lineKind'
import { formatNum, neededDigits, readNumber, showNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import type { DocumentKind } from './kinds'
import { readSource } from './readDocument'
import type { DocumentRecord } from './useDocumentPage'

// Goods are billed at what was agreed. An order may have changed since a bill was made of it, so it is read again as
// that is submitted.

/** The orders behind the lines of a bill as they are now, without those that the server refuses to show. */
export async function ordersOf(kind: DocumentKind, { Details }: DocumentRecord): Promise<DocumentRecord[]> {
  const ids = new Set(Details?.map((line) => line[`StockBillEntry_Track${kind.prefix}`]).filter(Boolean))
  try {
    const orders = await Promise.all([...ids].map((id) => readSource(kind, id)))
    return orders.filter((order) => !!order)
  } catch (failure) {
    throw `订单读取失败，单据未提交：${failureText(failure)}`
  }
}

/** What has to change on a bill. */
interface NewPrices {
  /** Names the orders with both prices, and which goods where several have changed: of many lines the first ones. */
  text: string
  /** Gives the lines their new prices. */
  take(): void
}

/** Where lines of a bill cost something else than their orders say by now. */
export async function newPrices(
  { prefix }: DocumentKind,
  kind: LineKind,
  bill: DocumentRecord,
  orders: readonly DocumentRecord[],
): Promise<NewPrices | undefined> {
  const ordered = orders.flatMap((order) => (order.Details ?? []).map((line) => ({ order, line })))
  const changes: { order: unknown; goods: string; text: string; take(): void }[] = []
  for (const line of bill.Details ?? []) {
    const id = line[`StockBillEntry_Track${prefix}Entry`]
    const source = id ? ordered.find((one) => one.line.F_Id === id) : undefined
    if (!source || !hasPrice(source.line, prefix)) continue
    const old = termsOf(line, bill, 'StockBill')
    const own = termsOf(source.line, source.order, prefix)
    const price =
      own.price *
      (own.currency === old.currency ? 1 : own.rate / old.rate) *
      (await unitsIn(line, source.line, prefix))
    const differences = [
      priceChange(old.price, price, readNumber(line.StockBillEntry_Quantity)),
      formatNum(own.taxRate, 2) !== formatNum(old.taxRate, 2) &&
        `税率 ${formatNum(old.taxRate, 2)}% → ${formatNum(own.taxRate, 2)}%`,
    ].filter(Boolean)
    if (!differences.length) continue
    changes.push({
      order: source.order[`${prefix}_Name`],
      goods: titleOf(line),
      text: differences.join(' '),
      take: () => void Object.assign(line, pricedAt(price, own.taxRate, old.rate, line, kind)),
    })
  }
  if (!changes.length) return undefined
  const texts = changes.map(({ order, goods, text }) => {
    const isAlone = changes.filter((change) => change.order === order).length === 1
    return [order, !isAlone && goods, text].filter(Boolean).join(' ')
  })
  const all = new Set(texts)
  return {
    text: [...all].slice(0, 3).join('；') + (all.size > 3 ? ` 等 ${all.size} 处` : ''),
    take: () => changes.forEach(({ take }) => take()),
  }
}

/**
 * Tells a price that has changed. Less than is shown differs by rounding, unless it makes a cent on the line: then the
 * totals tell more than two prices that read alike.
 */
function priceChange(old: number, price: number, quantity: number) {
  const difference = Math.abs(price - old)
  // what arithmetic leaves makes no cent, nor does it take one
  if (difference < 10 ** -neededDigits(price) && formatNum(difference * quantity, 6) < 0.01) return undefined
  const texts = [old, price].map((one) => showNumber(one, neededDigits(one), 'plain'))
  if (texts[0] !== texts[1]) return `含税单价 ${texts.join(' → ')}`
  return `税价合计 ${[old, price].map((one) => showNumber(one * quantity, 2, 'plain')).join(' → ')}`
}

const hasPrice = (line: Row, prefix: string) =>
  !isBlank(line[`${prefix}Entry_TaxPrice`]) || !isBlank(line[`${prefix}Entry_Price`])

/** What a line costs with tax, and on which terms: where it doesn't name its currency itself, its document does. */
function termsOf(line: Row, document: Row, prefix: string) {
  const read = (ending: string) => readNumber(line[`${prefix}Entry_${ending}`])
  const taxRate = read('TaxRate')
  return {
    // the price without tax may be all that is known
    price: read('TaxPrice') || read('Price') * (1 + taxRate / 100),
    taxRate,
    currency: line[`${prefix}Entry_Currency`] || document[`${prefix}_Currency`],
    rate: read('ExRate') || readNumber(document[`${prefix}_ExRate`]) || 1,
  }
}

/** How many units of its order's line the unit of a bill's line holds. */
async function unitsIn(line: Row, ordered: Row, prefix: string): Promise<number> {
  const attributes = attributeValues(line, 'StockBillEntry')
  const source = { ...ordered, units: line.units }
  const agreed = await agreedUnit(source, unitFields({ prefix: `${prefix}Entry` }), attributes)
  return agreedUnits(line, agreed, unitFields({ prefix: 'StockBillEntry' }), attributes)
}

/** What a line says at a price with tax. */
function pricedAt(taxPrice: number, taxRate: number, rate: number, line: Row, kind: LineKind): Row {
  const price = taxPrice / (1 + taxRate / 100)
  const values = {
    StockBillEntry_TaxRate: taxRate,
    StockBillEntry_TaxPrice: taxPrice,
    StockBillEntry_Price: price,
    StockBillEntry_CostPrice: formatNum(price * rate),
  }
  return { ...values, ...kind.follows?.({ ...line, ...values }) }
}
