import { floatMul, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { unrounded } from '@/utils/units'
import { leftTo } from './lessLeft'
import { lackOf, outOf, sendable, type Process } from './process'
import { counts, propose, type WorkReport } from './workReport'

// What is left for a report or a transfer, as it was shown and as it is now: others report, too.

export type Kind = 'report' | 'out' | 'in'

/** What a report or a transfer can take at most, by each rule that holds for it, in the unit of its process. */
export function limitsOf(kind: Kind, record: Row, process: Process): number[] {
  if (kind === 'in') return [outOf(process)]
  const named = record.ReportEntry_ParentId ? [readNumber(record.ReportEntry_ParenHold)] : []
  if (kind === 'report') return [lackOf(process), ...named]
  return [sendable({ ...process, ReportEntry_ParentId: '' }), ...named]
}

/** How much a report or a transfer takes, in the same unit; where nobody can tell, more than there is. */
export function takenBy(kind: Kind, record: Row): number {
  const { unitWorth = 1 } = record as WorkReport
  const own = readNumber(kind === 'out' ? record.ReportEntry_Receive : record.ReportEntry_Quantity)
  return unitWorth ? unrounded(floatMul(own, unitWorth), own) : Infinity
}

const processCounts = [
  ...['PlanQuantity', 'Quantity', 'Receive', 'Send'].map((end) => `AssignCraft_${end}`),
  ...['PlanQuantity', 'Receive', 'Send', 'Hold'].map((end) => `AssignProductCraft${end}`),
]

/**
 * The record with what its process has now, and the earlier report that it names. Where it took more than is `left`, that
 * is proposed in place of what nobody typed.
 */
export function renew(
  kind: Kind,
  record: Row,
  now: { process: Process; hold?: number },
  left?: number,
  isSum?: boolean,
): Row {
  const { process, hold } = now
  const next = { ...record, ...(!!record.ReportEntry_ParentId && { ReportEntry_ParenHold: hold }) }
  if (kind === 'report') {
    const report = left === undefined ? (next as WorkReport) : propose(next as WorkReport, left, isSum)
    if (!record.ReportEntry_ParentId) return report
    // the server has the last word on what was typed beyond that
    const taken = Math.min(readNumber(record.ReportEntry_Receive), takenBy(kind, report))
    return { ...report, ReportEntry_Receive: Math.max(readNumber(hold), taken) }
  }
  const line: Row = { ...next, ...Object.fromEntries(processCounts.map((field) => [field, process[field]])) }
  const typed = (line.typed ?? []) as string[]
  if (left === undefined) return line
  if (kind === 'out')
    return typed.includes('ReportEntry_Receive') ? line : { ...line, ReportEntry_Receive: left }
  const goodAtMost = typed.includes(counts.good) ? line.goodAtMost : left
  return { ...line, ...leftTo(line, left, counts), goodAtMost }
}
