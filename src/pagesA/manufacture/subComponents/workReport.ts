import type { ChoiceOf } from '@/selection'
import { getDiffSeconds, getShijian, today } from '@/utils/dates'
import { floatSub, formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { leftTo } from './lessLeft'
import { lackOf, machineOf, type Place, type Process } from './process'
import { ownShare, sentShares, sharesFault, wholeShares, withTimes, type Share } from './reportShares'

/**
 * 报工: what was made at a process is reported.
 *
 *   beginReport, editReport, continueReport   opened, changed, made from an earlier report
 *   countIn, propose, balance                 its quantities: in another unit, as proposed, and adding up
 *   proposeTimes                              since when it was worked at
 *   reportFault, reportRecord                 why one can't be sent, and what is sent
 *
 * `reportShares.ts` has the workers who share a report, `reportLeft.ts` what is left for one.
 */

/** A report in work: what will be sent, and the names that its form shows. */
export interface WorkReport extends Row {
  ReportEntry_Users: Share[]
  Faults?: Row[]
  /** Its start and its end as they were proposed, until the user chooses others. */
  proposed: Row
  /** Its hours, unless they follow from the times. */
  typedHours?: unknown
  /** What it counted when its pieces were last shared out. */
  sharedOut?: Row
  /** The quantities that were typed; the others are proposed, or follow. */
  typed?: readonly Quantity[]
  /** How many pieces were proposed, in the unit of its process. */
  left?: number
  /** How many of those its own unit is; 0 where nobody can tell. Missing: it is the same one. */
  unitWorth?: number
  /** The earlier report whose pieces it takes. */
  earlier?: Earlier
  /** When the user changed it last. */
  changedAt?: string
  /** Its process as it was sent: the server may have it. */
  sentAs?: string
}

export type Earlier = ChoiceOf<'reportEntry'>

const quantityFields = ['ReportEntry_Quantity', 'ReportEntry_Qualified', 'ReportEntry_Scrap'] as const
type Quantity = (typeof quantityFields)[number]

/** The quantities after some of them were typed. One that was typed before gives way only where no other can. */
function balanced(changes: Row, { typed = [], ...line }: WorkReport, isSum: boolean): Row {
  const [isGood, isDefective] = [typed.includes('ReportEntry_Qualified'), typed.includes('ReportEntry_Scrap')]
  const { ReportEntry_Qualified: good } = line
  const keepsGood = isGood && !isDefective && readNumber(good) <= readNumber(changes.ReportEntry_Quantity)
  const counts: Row = keepsGood ? { ReportEntry_Qualified: good, ...changes } : changes
  const areBoth = isGood && isDefective && !typed.includes('ReportEntry_Quantity')
  return quantityFields
    .filter((field) => field in counts)
    .reduce<Row>((after, field) => balance(field, counts[field], { ...line, ...after }, isSum || areBoth), {})
}

/**
 * The quantities after one of them was typed: what was made is what is good and what is defective. `isSum`: what was
 * made can't be typed, and always follows.
 */
export function balance(
  typed: Quantity,
  value: unknown,
  line: Row,
  isSum: boolean,
): Record<Quantity, number> {
  const number = Math.max(readNumber(value), 0)
  const made = readNumber(line.ReportEntry_Quantity)
  const good = readNumber(line.ReportEntry_Qualified)
  const defective = readNumber(line.ReportEntry_Scrap)
  const quantities = (made: number, good: number, defective: number) => ({
    ReportEntry_Quantity: made,
    ReportEntry_Qualified: good,
    ReportEntry_Scrap: defective,
  })
  if (typed === 'ReportEntry_Quantity')
    return number > defective
      ? quantities(number, floatSub(number, defective), defective)
      : quantities(number, number, 0)
  const isKept = !isSum && made >= number
  if (typed === 'ReportEntry_Scrap')
    return isKept
      ? quantities(made, floatSub(made, number), number)
      : quantities(floatSub(good, -number), good, number)
  return isKept
    ? quantities(made, number, floatSub(made, number))
    : quantities(floatSub(number, -defective), number, defective)
}
export const counts = {
  made: 'ReportEntry_Quantity',
  good: 'ReportEntry_Qualified',
  defective: 'ReportEntry_Scrap',
} as const

/** Pieces as a report counts them; "" where nobody can tell. */
const inOwnUnit = ({ unitWorth = 1 }: WorkReport, pieces: unknown) =>
  unitWorth ? formatNum(readNumber(pieces) / unitWorth) : ''

/** So many pieces are proposed, as far as nobody has typed a quantity. `isSum`: see `balance`. */
export function propose(report: WorkReport, left: unknown, isSum = false): WorkReport {
  const next = { ...report, left: readNumber(left) }
  // they add up to what was typed
  if (isSum && report.typed?.includes(counts.good)) return next
  return { ...next, ...leftTo(report, inOwnUnit(report, left), counts) }
}

/** A report that counts in another unit, which holds so many of that of its process. */
export const countIn = (
  report: WorkReport,
  unit: Pick<ChoiceOf<'unit'>, 'Id' | 'Nick'>,
  unitWorth: number,
  isSum?: boolean,
) =>
  propose(
    { ...report, ReportEntry_Unit: unit.Id, ReportEntry_UnitNick: unit.Nick, unitWorth },
    report.left,
    isSum,
  )

/** Until when somebody worked at the process, or the worker anywhere, by a stored report. Suppliers don't count. */
function endsIn({ Users, ...line }: Row, process: Process, worker: unknown) {
  const users = Users as Row[] | undefined
  const workers = users?.length ? users : [{ ReportEntryUser_Employee: line.ReportEntry_Employee }]
  const isHere = line.ReportEntry_AssignCraft === process.AssignProductCraftId
  return workers
    .filter((one: Row) => !line.ReportEntry_IsOts && (isHere || one.ReportEntryUser_Employee === worker))
    .map((one: Row) => one.ReportEntryUser_Deadline || line.ReportEntry_Deadline)
}

/**
 * Since when a worker has been at what he reports `now`. No hour that was reported before is paid once more, neither at
 * the process nor to him, nor is the time before he came.
 */
function beganAt(process: Process, { started, reports, present }: Place, worker: unknown, now: string) {
  if (!reports) return now
  const came = present?.[String(worker)] ?? ''
  const began = [
    started,
    ...reports.flatMap((line) => endsIn(line, process, worker)),
    // nobody logs in later than now: the clock was wrong then
    came <= now ? came : '',
  ]
    .filter(Boolean)
    // servers write them with a T or a space
    .map((moment) => String(moment).replace('T', ' ').slice(0, 19))
    .filter((moment) => moment >= now.slice(0, 10))
    .sort()
    .at(-1)
  return began && began < now ? began : now
}

/** The report with the times that are proposed to its first worker, as far as nobody has chosen others. */
export function proposeTimes(
  report: WorkReport,
  process: Process,
  place: Place,
  now = String(report.proposed.ReportEntry_Deadline),
): WorkReport {
  const worker = report.ReportEntry_Users[0]?.ReportEntryUser_Employee
  const proposed: Row = {
    ReportEntry_StartTime: beganAt(process, place, worker, now),
    ReportEntry_Deadline: now,
  }
  const times = Object.entries(proposed).filter(
    ([field]) => !report[field] || report[field] === report.proposed[field],
  )
  const timed = withTimes({ ...report, proposed }, Object.fromEntries(times))
  // nobody has told any hours yet
  if (times.length > 1 && timed.ReportEntry_StartTime === now) timed.ReportEntry_Stime = report.typedHours
  return timed
}

/** Whether a report was changed so long ago that it is of another shift, though somebody has looked at it since. */
const isOver = ({ changedAt, proposed }: Partial<WorkReport>) =>
  getDiffSeconds(changedAt ?? proposed?.ReportEntry_Deadline, getShijian()) > 8 * 3600

/**
 * The report of a process, with what is left of its plan or, while it names an earlier report, of that one. What the user
 * had entered when he closed it stays for his shift; of one that was closed at another process there is nothing.
 */
export function beginReport(closed: Partial<WorkReport>, process: Process, place: Place): WorkReport {
  const isSame = closed.ReportEntry_AssignCraft === process.AssignProductCraftId
  const last = isSame && !isOver(closed) ? closed : {}
  const { station } = place
  const report: WorkReport = {
    ...last,
    ...(station && { ReportEntry_Station: machineOf(station), Station_Nick: station.Station_Nick }),
    proposed: last.proposed ?? {},
    ReportEntry_Assign: process.AssignId,
    ReportEntry_AssignProduct: process.AssignProductId,
    ReportEntry_AssignCraft: process.AssignProductCraftId,
    ReportEntry_Process: process.AssignProductCraftProcess,
    ReportEntry_Unit: process.AssignCraft_Unit,
    ReportEntry_UnitNick: process.AssignCraft_UnitNick,
    unitWorth: undefined,
    ReportEntry_IsEnd: !!process.AssignCraft_IsLast,
    ReportEntry_Users: last.ReportEntry_Users ?? [ownShare(place)],
  }
  const left = report.ReportEntry_ParentId ? report.ReportEntry_ParenHold : lackOf(process)
  return propose({ ...proposeTimes(report, process, place, getShijian()), typed: [] }, left)
}

/** A report with what was typed or chosen, and what follows from it. `isSum`: see `balance`. */
export function editReport(report: WorkReport, changes: Row, isSum = false): WorkReport {
  const typed = quantityFields.filter((field) => field in changes || report.typed?.includes(field))
  const next = { ...report, ...changes, ...balanced(changes, { ...report, typed }, isSum), typed }
  const isTimed = ['ReportEntry_StartTime', 'ReportEntry_Deadline', 'ReportEntry_Stime'].some(
    (field) => field in changes,
  )
  return isTimed ? withTimes(next, changes) : next
}

/** How a report names the one whose pieces it takes. */
export const parentFields = (earlier: Earlier) => ({
  ReportEntry_ParentId: earlier.ReportEntry_Id,
  ReportEntry_ParentName: earlier.Process_Name,
  ReportEntry_ParentNick: earlier.Process_Nick,
  ReportEntry_ParentBatchNo: earlier.ReportEntry_BatchNo,
  ReportEntry_ParenHold: earlier.ReportEntry_Hold,
})
export const earlierFields = (earlier: Earlier) => ({
  ...parentFields(earlier),
  earlier,
  ReportEntry_BatchNo: earlier.ReportEntry_BatchNo,
  ReportEntry_Receive: earlier.ReportEntry_Hold,
})

/** A report that takes on the pieces of an earlier one. */
export const continueReport = (report: WorkReport, earlier: Earlier): WorkReport =>
  propose({ ...report, ...earlierFields(earlier), typed: [] }, earlier.ReportEntry_Hold)

/** What stays of a report that was left by a tap beside it. The hours of others go with them. */
export function leaveReport(report: WorkReport, place: Place): WorkReport {
  if (!place.station) {
    const isOwn = report.ReportEntry_Users.every(
      ({ ReportEntryUser_Employee: worker }) => !worker || worker === place.user.UserId,
    )
    return {
      ...report,
      ...(!isOwn && { ...report.proposed, ReportEntry_Stime: undefined, typedHours: undefined }),
      ReportEntry_Users: [ownShare(place)],
      sharedOut: undefined,
    }
  }
  return {
    ...report,
    ReportEntry_Quantity: '',
    ReportEntry_Qualified: '',
    ReportEntry_Scrap: '',
    ReportEntry_Fault: '',
    Fault_Nick: '',
  }
}

/** The record of a report, counted at once. `normalType` is what the phone sends when no type was chosen. */
export function reportRecord(
  report: WorkReport,
  process: Process,
  { station, user }: Place,
  normalType?: unknown,
): Row {
  const isPhone = !station
  const entered = (name: string) => report[`ReportEntry_${name}`] ?? ''
  const users = sentShares(report)
  const made = report.ReportEntry_Quantity
  const received =
    report.ReportEntry_Receive === undefined ? '' : inOwnUnit(report, report.ReportEntry_Receive)
  const line = {
    ...(isPhone && { rowId: process.AssignProductCraftId, ReportEntry_Stime: report.ReportEntry_Stime }),
    ReportEntry_Assign: process.AssignId,
    ReportEntry_AssignProduct: process.AssignProductId,
    ReportEntry_AssignCraft: process.AssignProductCraftId,
    ReportEntry_AssignName: process.AssignName,
    ReportEntry_Material: process.AssignProductMaterialId,
    ReportEntry_Specifications: process.AssignProductMaterialSpecifications,
    ReportEntry_Unit: report.ReportEntry_Unit || process.AssignProductMaterialUnit,
    ReportEntry_Process: process.AssignProductCraftProcess,
    ReportEntry_ProcessName: process.AssignProductCraftProcessName,
    ReportEntry_ProcessNick: process.AssignProductCraftProcessNick,
    ReportEntry_Quantity: made,
    ReportEntry_Qualified: report.ReportEntry_Qualified,
    ReportEntry_Scrap: report.ReportEntry_Scrap,
    ReportEntry_Receive: received === '' ? made : received,
    ReportEntry_StartTime: report.ReportEntry_StartTime,
    ReportEntry_Deadline: report.ReportEntry_Deadline,
    ReportEntry_Employee: user.UserId,
    ReportEntry_Biller: user.UserId,
    ReportEntry_BatchNo: entered('BatchNo'),
    ReportEntry_ParentId: entered('ParentId'),
    ReportEntry_ParentName: entered('ParentName'),
    ReportEntry_ParentNick: entered('ParentNick'),
    ReportEntry_ParentBatchNo: entered('ParentBatchNo'),
    ReportEntry_ParenHold: report.ReportEntry_ParenHold,
    ReportEntry_Stock: entered('Stock'),
    ReportEntry_Station: entered('Station'),
    ReportEntry_IsEnd: !!report.ReportEntry_IsEnd,
    ReportEntry_Type: report.ReportEntry_Type || (isPhone ? normalType : undefined),
    ReportEntry_Fault: isPhone ? '' : entered('Fault'),
    ...(isPhone && { Faults: chosenFaults(report) }),
    Remark: report.Remark ?? '',
    Users: users,
    ReportEntry_Users: users,
    ReportEntry_UserNumber: users.length,
  }
  return {
    Report_Assign: process.AssignId,
    Report_AssignProduct: process.AssignProductId,
    Report_Material: process.AssignProductMaterialId,
    Report_Specifications: process.AssignProductMaterialSpecifications,
    Report_Unit: process.AssignProductMaterialUnit,
    Report_Quantity: process.AssignProductQuantity,
    Report_Status: '11500',
    Details: [line],
  }
}

export const newFault = (): Row => ({ F_Id: Math.random() })

export const chosenFaults = ({ Faults = [] }: Pick<WorkReport, 'Faults'>) =>
  Faults.filter(({ InspectionDetail_Fault: fault }) => fault)

/** Why the faults of a report aren't complete. */
export const faultsFault = (report: Pick<WorkReport, 'Faults'>) =>
  chosenFaults(report).every((fault) => readNumber(fault.InspectionDetail_Quantity) > 0)
    ? undefined
    : '请填写缺陷数量'

/** Why a report can't be sent. */
export function reportFault(report: WorkReport, { user }: Place): string | undefined {
  const { ReportEntry_StartTime: start, ReportEntry_Deadline: end } = report
  const made = readNumber(report.ReportEntry_Quantity)
  if (!operators(report, user)) return '请选择操作人！'
  if (!made) return '请填写实做数量！'
  if (readNumber(report.ReportEntry_Qualified) > made) return '良品数量不能大于实做数量'
  if (getDiffSeconds(start || today(), end || today()) < 0) return '开工时间不能大于完工时间'
  return sharesFault(wholeShares(report), report) ?? faultsFault(report)
}

/** The names of those who have made it. */
export const operators = ({ ReportEntry_Users: users = [] }: Partial<WorkReport>, user: Place['user']) =>
  users.length ? users.map(({ ReportEntryUser_Nick: nick }) => nick || '').join(',') : (user.UserNick ?? '')
