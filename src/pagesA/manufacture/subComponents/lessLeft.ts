import { floatSub, readNumber, showNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/**
 * Others report, too: what is left as a report is sent may be less than what was shown as it was begun. Whoever sends one
 * reads that again, and holds what the report takes against it:
 *
 *   const { justTold, tell } = toldJustNow()
 *
 *   if (justTold()) return                                 // the second of two taps is no next try
 *   const left = fallenBelow([60], [20], 30)
 *   if (left !== undefined) {
 *     Object.assign(report, leftTo(report, left, counts))  // what nobody typed follows
 *     return page.showMsg(tell(leftText(left, '件')))       // the next try sends what stands there
 *   }
 */

/** The least of the limits that are lower than they were, and too low for what is taken. */
export function fallenBelow(shown: readonly number[], now: readonly number[], taken: number) {
  const low = now.filter((left, i) => left < shown[i]! && taken > left)
  return low.length ? Math.min(...low) : undefined
}

export function leftText(left: number, unit: unknown = '') {
  const amount = `${showNumber(left, 4, 'plain')} ${String(unit ?? '')}`.trim()
  return `当前只剩 ${amount}，请核对后再次提交`
}

/** The fields of a report that count its pieces: what was made is what is good and what is defective. */
export interface Counts {
  made: string
  good: string
  defective: string
}

/**
 * The quantities of a report to which so much is left, "" where nobody can tell: those that were typed stay, and the
 * others make it up.
 */
export function leftTo(report: Row, left: number | '', { made, good, defective }: Counts): Row {
  const typed = (report.typed ?? []) as readonly string[]
  const isGood = typed.includes(good)
  if (typed.includes(made) || (isGood && typed.includes(defective))) return {}
  const [own, other] = isGood ? [good, defective] : [defective, good]
  const kept = typed.includes(own) ? readNumber(report[own]) : 0
  if (left === '') return { [made]: '', [other]: '', [own]: kept }
  const all = Math.max(left, kept)
  return { [made]: all, [other]: floatSub(all, kept), [own]: kept }
}
