import { ifPermitted } from '@/api/part'
import { kinds } from '@/document/kinds'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import { attachUnits } from '@/lines/attachUnits'
import { getDiffSeconds } from '@/utils/dates'
import { floatAdd, floatSub } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { processesNow, reportsNow, worthAt } from './latest'
import { leftText } from './lessLeft'
import { outOf, type Process } from './process'
import { limitsOf, takenBy } from './reportLeft'
import { hoursFor, inProportion, retimed, type Share } from './reportShares'

// A stored report, whose quantities are corrected.

/** Pieces that went to a supplier: nothing was made yet. */
export const isSentOut = ({ Report_Type }: Row) => Number(Report_Type) === 2

/** What was made, from what is good and what is defective; pieces of a supplier were received before. */
export function madeOf(line: Row): Row {
  const made = floatAdd(line.ReportEntry_Qualified, line.ReportEntry_Scrap)
  return { ReportEntry_Quantity: made, ...(!line.ReportEntry_IsOts && { ReportEntry_Receive: made }) }
}

const storedLine = (line: Row) => (line.stored ?? line) as Row

/** The workers of a line are paid for what it says now; each keeps his part of what it said when it was `stored`. */
export function workersOf(line: Row): Share[] {
  const before = storedLine(line)
  return retimed(inProportion((line.Users ?? []) as Share[], before, line), before, line)
}

/** Goods that a supplier has worked on come back. */
const comesBack = ({ Report_Type }: Row) => Number(Report_Type) === 3

/** Of each value once, all that is asked for and that the user may read. */
const ofEach = async <T>(values: unknown[], ask: (value: unknown) => Promise<T[]>) =>
  (await Promise.all([...new Set(values)].map((value) => ifPermitted(ask(value), [])))).flat()

/**
 * While a report was taken back others may have reported its pieces: what is left, where it takes more. A supplier gives no
 * more back than he has, unless the report said so before.
 */
async function overtaken(report: DocumentRecord) {
  const lines = report.Details ?? []
  const kind = isSentOut(report) ? 'out' : comesBack(report) ? 'in' : 'report'
  const continued = lines.filter((line) => line.ReportEntry_ParentId)
  const [processes, reports] = await Promise.all([
    ofEach(
      lines.map((line) => line.ReportEntry_AssignProduct),
      (AssignProductId) => processesNow({ AssignProductId, AssignProductMaterialUnit: report.Report_Unit }),
    ),
    ofEach(
      continued.map((line) => line.ReportEntry_AssignName),
      (Assign_Name) => reportsNow({ Assign_Name }),
    ),
  ])
  /** What the lines above take of each process, and of each earlier report. */
  const taken = new Map<unknown, number>()
  const texts: string[] = []
  for (const line of lines) {
    const process = processes.find(({ rowId }) => rowId === line.ReportEntry_AssignCraft)
    const worth = process && (await ifPermitted(worthOf(line, process), undefined))
    // of one that is gone, or that he may not read, the server knows more
    if (!process || worth === undefined) continue
    const earlier = reports.find(({ ReportEntry_Id: id }) => id === line.ReportEntry_ParentId)
    const sources = [process, earlier]
    const now = {
      ...line,
      ...(kind !== 'out' && madeOf(line)),
      ReportEntry_ParentId: earlier?.ReportEntry_Id,
      ReportEntry_ParenHold: earlier?.ReportEntry_Hold,
      unitWorth: worth,
    }
    const own = takenBy(kind, now)
    const limits = limitsOf(kind, now, process).map((limit, i) => floatSub(limit, taken.get(sources[i])))
    const left = Math.min(...limits)
    for (const source of sources) taken.set(source, floatAdd(taken.get(source), own))
    if (own <= left) continue
    if (kind === 'in' && own > takenBy(kind, { ...now, ...storedLine(line) }))
      throw `最多可转入${outOf(process)}`
    const name = lines.length > 1 ? `${String(line.ReportEntry_ProcessNick ?? '')}：` : ''
    texts.push(name + leftText(Math.max(left, 0), process.AssignCraft_UnitNick))
  }
  return texts.join('；') || undefined
}

/** How many of the unit of its process that of a line holds. */
async function worthOf({ ReportEntry_Unit: unit, ReportEntry_Material: material }: Row, process: Process) {
  if (!unit || unit === (process.AssignCraft_Unit || process.AssignProductMaterialUnit)) return 1
  return worthAt({ ...process, AssignProductMaterialId: material }, { Id: String(unit) })
}

/** What follows from the quantities and times of a line. */
function followsFrom(line: Row): Row {
  const users = workersOf(line)
  return {
    ...madeOf(line),
    Users: users,
    ReportEntry_Users: users,
    ReportEntry_Stime: hoursFor(line.ReportEntry_Stime, storedLine(line), line),
  }
}

export const storedReport: DocumentOptions = {
  kind: kinds.processReport,
  lists: ['userListToSelectList', 'stationList', 'stockList'],
  messageTime: 2000,
  line: { prefix: 'ReportEntry', mayBeNone: true },
  async loaded(report, _before, part) {
    const lines = await attachUnits({ prefix: 'ReportEntry' }, report.Details ?? [], { part, mayLack: true })
    return { ...report, Details: lines.map((line) => ({ ...line, stored: line })) }
  },
  check({ Details, ...report }) {
    const lines = Details ?? []
    if (!isSentOut(report) && lines.some((line) => !madeOf(line).ReportEntry_Quantity))
      return '请输入合格数或报废数'
    if (lines.some((line) => getDiffSeconds(line.ReportEntry_StartTime, line.ReportEntry_Deadline) < 0))
      return '开工时间不能大于完工时间'
  },
  async overtaken(report, submit) {
    // a draft is what the report says next
    const told = submit || comesBack(report) ? await overtaken(report) : undefined
    return submit ? told : undefined
  },
  body: ({ Details, ...report }) => ({
    ...report,
    Details: Details?.map((line) => ({
      ...line,
      stored: undefined,
      ...(!isSentOut(report) && followsFrom(line)),
    })),
  }),
}
