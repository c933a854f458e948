import { baseList } from '@/api/lists'
import { askEither } from '@/host'
import { isTraded, type LineKind } from '@/lines/lineKind'
import { hasStoredPrice } from '@/lines/pricing'
import { repriceLines } from '@/lines/repriceLines'
import { neededDigits, readNumber, showNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/**
 * The lines of a document that is to have the currency of these `terms`. Where a kind keeps prices, nobody but the user
 * knows whether those that came with a stored order hold in the old currency or in the new one: he is asked. Gives
 * nothing when he goes back instead.
 */
export async function storedPrices(kind: LineKind, document: Row, terms: Row): Promise<Row[] | undefined> {
  const lines = (document.Details ?? []) as Row[]
  const [currency, rate] = [`${kind.header}_Currency`, `${kind.header}_ExRate`]
  const { [currency]: old } = document
  const { [currency]: own, [rate]: ownRate } = terms
  if (!isTraded(kind) || !kind.keepsPrices || !document.F_Id || !old || !own || old === own) return lines

  const { prefix, trade } = kind
  // the one of both prices that no tax rate changes
  const priceOf = (line: Row) =>
    readNumber(line[`${prefix}_${line[`Material${trade}PriceHasTax`] ? 'TaxPrice' : 'Price'}`])
  const at = lines.findIndex((line) => hasStoredPrice(line) && priceOf(line))
  if (at < 0) return lines

  const converted = repriceLines({ ...kind, keepsPrices: false }, document, {
    [currency]: own,
    [rate]: ownRate,
  })
  // the names alone: nobody waits for rates that are read again
  const currencies = baseList('currencyList').value
  const shown = (line: Row, id: unknown) => {
    const price = priceOf(line)
    const nick = currencies.find(({ value }) => value === id)?.label ?? ''
    return `${showNumber(price, price < 1 ? neededDigits(price) : 2, 'plain')} ${nick}`
  }
  const converts = await askEither({
    title: '已保存的价格要换算吗？',
    text: `${shown(lines[at]!, old)} → ${shown(converted[at]!, own)}`,
    ok: '换算',
    cancel: '保留数字',
  })
  if (converts === undefined) return
  return converts ? lines.map((line, i) => (hasStoredPrice(line) ? converted[i]! : line)) : lines
}
