import type { ChoiceOf } from '@/selection'
import type { ErpUserInfo } from '@/session/records'
import { getDiffSeconds, getShijian, today } from '@/utils/dates'
import { floatAdd, floatSub, formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { leftTo } from './lessLeft'
import { ownShare, sentShares, sharesFault, wholeShares, withTimes, type Share } from './reportShares'

/**
 * All rules of reporting what was made at a process, for the phone and for the tablet of a workshop:
 *
 *   joinProcesses                                the processes of a product, as both hosts know them
 *   buttonsOf, startFault, runFault              what can be done at one
 *   beginReport, editReport, continueReport, …   报工: opened, changed, made from an earlier report, left, sent
 *   beginTransfer, continueTransfer, …           转出 and 转入: to a supplier and back
 *   reportFault, transferFault, …                why something can't be sent
 *
 * `reportShares.ts` has those of the workers who share a report, `reportLeft.ts` those of what is left for one.
 */

/** A process of a product in production, with its order. */
export interface Process extends Row {
  rowId: string
  /** The user who asks may work at it. */
  CanOperate?: boolean
  /** The state of the product. */
  AssignProductRun?: string
  /** 1: somebody works at it; 2: paused; 3: done. */
  AssignCraft_Busy?: number
  /** How many good pieces the process before has made; missing for the first one. */
  earlierGood?: number
}

/** Where and by whom work is reported. */
export interface Place {
  user: Partial<ErpUserInfo['UserInfo']>
  /** The station of the shop-floor tablet, as the list of station states has it; the phone has none. */
  station?: Row
}

/** The machine beside which a tablet is: without a running process its `AssignCraft_Station` is empty. */
export const machineOf = (station: Row) => station.AssignCraft_Station || station.Station_Id

/** A report in work: what will be sent, and the names that its form shows. */
export interface WorkReport extends Row {
  ReportEntry_Users: Share[]
  Faults?: Row[]
  /** When its form was opened: that is its start and its end until the user chooses others. */
  openedAt: string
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
  /** Its process as it was sent: the server may have it. */
  sentAs?: string
}

type Earlier = ChoiceOf<'reportEntry'>

const isRunning = (process?: Process) => String(process?.AssignProductRun) === '11300'

/** What an order's row tells of its product. */
const productFields = [
  'AssignId',
  'AssignName',
  'AssignProductId',
  'AssignProductName',
  'AssignProductRun',
  'AssignProductQuantity',
  ...['Id', 'Name', 'Nick', 'Specifications', 'Unit'].map((end) => `AssignProductMaterial${end}`),
]

/**
 * The processes of a product from its order's row and both lists of its processes. After a report their state follows
 * from their quantities.
 */
export function joinProcesses(product: Row, steps: Row[], route: Row[], isReported: boolean): Process[] {
  const order = Object.fromEntries(productFields.map((field) => [field, product[field]]))
  return steps.map(({ F_Id, ...step }) => {
    const place = route.findIndex(({ rowId }) => rowId === F_Id)
    const own = route[place] ?? {}
    const [made, planned, received] = ['Quantity', 'PlanQuantity', 'Receive'].map((end) =>
      readNumber(step[`AssignCraft_${end}`]),
    ) as [number, number, number]
    const run = made / planned >= 1 ? '11500' : made || received ? '11300' : '10000'
    return {
      ...order,
      ...own,
      ...step,
      rowId: String(F_Id),
      CanOperate: !!own.CanOperate,
      AssignCraft_Qualified: own.AssignCraft_Qualified ?? 0,
      AssignCraft_Scrap: own.AssignCraft_Scrap ?? 0,
      AssignCraft_Run: isReported ? run : (step.AssignCraft_Run ?? '10000'),
      AssignProductCraftHold: step.AssignCraft_Hold ?? 0,
      ...(place > 0 && { earlierGood: readNumber(route[place - 1]!.AssignCraft_Qualified) }),
    }
  })
}

/** Whoever asks may work at it, and not all is made. */
const goesOn = ({ CanOperate, AssignCraft_Quantity, AssignProductCraftPlanQuantity }: Process) =>
  !!CanOperate && readNumber(AssignCraft_Quantity) < readNumber(AssignProductCraftPlanQuantity)

/** Which buttons of a process look as if they could be tapped, and which do something. */
export function buttonsOf(process: Process, host: 'phone' | 'tablet') {
  const [made, planned, received, stepPlanned, stepReceived, held, sent] = [
    'AssignCraft_Quantity',
    'AssignProductCraftPlanQuantity',
    'AssignProductCraftReceive',
    'AssignCraft_PlanQuantity',
    'AssignCraft_Receive',
    'AssignProductCraftHold',
    'AssignProductCraftSend',
  ].map((field) => readNumber(process[field])) as [number, number, number, number, number, number, number]
  const can = !!process.CanOperate
  const isOpen = can && received < planned && isRunning(process)
  const isUnfinished = goesOn(process)
  const { earlierGood = Infinity } = process
  const [out, back] =
    host === 'tablet'
      ? [held > 0, received > sent]
      : [
          isRunning(process) && stepReceived < stepPlanned && earlierGood > stepReceived,
          isRunning(process) && stepReceived > made,
        ]
  const same = (is: boolean) => ({ looksActive: can && is, acts: can && is })
  return {
    report: { looksActive: isOpen, acts: host === 'tablet' ? isOpen : isUnfinished },
    run: { looksActive: isOpen, acts: isUnfinished },
    transferOut: same(out),
    transferIn: same(back),
  }
}

/** Why no report can be begun. */
export const startFault = (process?: Process) => (isRunning(process) ? undefined : '已开工的工单才可以汇报')

/** Somebody works at it. */
export const isBusy = (process: Row) => Number(process.AssignCraft_Busy) === 1

/** Why the work at a process can't be paused, or started, as it is now. */
export function runFault(isPause: boolean, now?: Process): string | undefined {
  if (!now || !goesOn(now)) return '工序已完成，或不能操作'
  if (isPause !== isBusy(now)) return isPause ? '工序当前未在运行，无需暂停' : '工序已在运行，无需再次开始'
}

// the quantities and the times of a report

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

// 报工

/** What a process still lacks of its plan. More may have come than was planned. */
export function lackOf(process: Row) {
  const planned = readNumber(process.AssignCraft_PlanQuantity) || process.AssignProductCraftPlanQuantity
  const received = readNumber(process.AssignCraft_Receive) || process.AssignCraft_Quantity
  return Math.max(floatSub(planned, received), 0)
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

/**
 * The report of a process, with what is left of its plan or, while it names an earlier report, of that one. What the user
 * had entered when he closed it stays; of one that was closed at another process there is nothing.
 */
export function beginReport(closed: Partial<WorkReport>, process: Process, place: Place): WorkReport {
  const last = closed.ReportEntry_AssignCraft === process.AssignProductCraftId ? closed : {}
  const now = getShijian()
  const { station } = place
  const report: WorkReport = {
    ...last,
    ...(station && { ReportEntry_Station: machineOf(station), Station_Nick: station.Station_Nick }),
    openedAt: now,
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
  const times = ['ReportEntry_StartTime', 'ReportEntry_Deadline'].filter(
    (field) => !last[field] || last[field] === last.openedAt,
  )
  const timed = {
    ...withTimes(report, Object.fromEntries(times.map((field) => [field, now]))),
    // nobody has told any hours yet
    ...(times.length > 1 && { ReportEntry_Stime: report.ReportEntry_Stime }),
  }
  return propose({ ...timed, typed: [] }, left)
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
const earlierFields = (earlier: Earlier) => ({
  ...parentFields(earlier),
  earlier,
  ReportEntry_BatchNo: earlier.ReportEntry_BatchNo,
  ReportEntry_Receive: earlier.ReportEntry_Hold,
})

/** A report that takes on the pieces of an earlier one. */
export const continueReport = (report: WorkReport, earlier: Earlier): WorkReport =>
  propose({ ...report, ...earlierFields(earlier), typed: [] }, earlier.ReportEntry_Hold)

/** What stays of a report that was left by a tap beside it. */
export const leaveReport = (report: WorkReport, place: Place): WorkReport =>
  !place.station
    ? { ...report, ReportEntry_Users: [ownShare(place)], sharedOut: undefined }
    : {
        ...report,
        ReportEntry_Quantity: '',
        ReportEntry_Qualified: '',
        ReportEntry_Scrap: '',
        ReportEntry_Fault: '',
        Fault_Nick: '',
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

// 转出 and 转入

/** The line of a transfer, with all that can go out or come back. */
export function beginTransfer(
  kind: 'out' | 'in',
  process: Process,
  { user }: Place,
  batch: unknown = '',
): Row {
  const back = outOf(process)
  const { AssignProductMaterialName, AssignProductMaterialNick, AssignProductMaterialSpecifications } =
    process
  return {
    ...process,
    // the line gets an id of its own
    F_Id: undefined,
    Process_Nick: process.AssignProductCraftProcessNick,
    ReportEntryDeadline: process.AssignDate,
    ReportEntry_Deadline: process.AssignDate,
    ReportEntryPlanQuantity: process.AssignProductCraftPlanQuantity,
    ReportEntry_PlanQuantity: process.AssignProductCraftPlanQuantity,
    ReportEntry_Assign: process.AssignId,
    ReportEntry_AssignCraft: process.AssignProductCraftId,
    ReportEntry_AssignName: process.AssignName,
    ReportEntry_AssignProduct: process.AssignProductId,
    ReportEntry_AssignProductMaterialName: AssignProductMaterialName,
    ReportEntry_AssignProductName: AssignProductMaterialName,
    ReportEntry_AssignProductMaterialNick: AssignProductMaterialNick,
    ReportEntry_AssignProductNick: AssignProductMaterialNick,
    ReportEntry_AssignProductMaterialSpecifications: AssignProductMaterialSpecifications,
    ReportEntry_AssignProductSpecifications: AssignProductMaterialSpecifications,
    ReportEntry_Biller: process.AssignBiller,
    ReportEntry_Employee: user.UserId,
    ReportEntry_IsOts: true,
    ReportEntry_Material: process.AssignProductMaterialId,
    ReportEntry_Process: process.AssignProductCraftProcess,
    ReportEntry_ProcessName: process.AssignProductCraftProcessName,
    ReportEntry_ProcessNick: process.AssignProductCraftProcessNick,
    ReportEntry_Supplier: process.AssignProductCraftSupplier,
    Supplier_Nick: process.AssignProductCraftSupplierNick,
    SalesOrder_Name: null,
    Sort: 0,
    ...(kind === 'out'
      ? {
          ReportEntry_Quantity: 0,
          ReportEntry_Qualified: 0,
          ReportEntry_Receive: process.AssignProductCraftHold,
          ReportEntry_BatchNo: '',
          ReportEntry_Unit: process.AssignCraft_Unit,
          ReportEntry_UnitNick: process.AssignCraft_UnitNick,
        }
      : {
          ReportEntry_Quantity: back,
          ReportEntry_Qualified: back,
          ReportEntry_Scrap: 0,
          ReportEntry_Receive: 0,
          ReportEntry_BatchNo: batch,
        }),
  }
}

/** A transfer that sends on the pieces of an earlier report. */
export const continueTransfer = (line: Row, earlier: Earlier): Row => ({ ...line, ...earlierFields(earlier) })

/**
 * A line that comes back: defective pieces are taken off the good ones where both would be more than is out. A smaller
 * number stays, and the rest is still with the supplier.
 */
export function editTransfer(line: Row, changes: Row): Row {
  const typed = [...((line.typed as string[] | undefined) ?? []), ...Object.keys(changes)]
  const next: Row = { ...line, ...changes, typed }
  if (!('ReportEntry_Qualified' in changes || 'ReportEntry_Scrap' in changes)) return next
  const goodAtMost =
    'ReportEntry_Qualified' in changes || line.goodAtMost === undefined
      ? Math.max(readNumber(next.ReportEntry_Qualified), 0)
      : readNumber(line.goodAtMost)
  const defective = Math.max(readNumber(next.ReportEntry_Scrap), 0)
  const out = outOf(line)
  const good = goodAtMost > out ? goodAtMost : Math.min(goodAtMost, Math.max(floatSub(out, defective), 0))
  return {
    ...next,
    // fewer defective ones may be typed next
    goodAtMost,
    ReportEntry_Quantity: floatAdd(good, defective),
    ReportEntry_Qualified: good,
    ReportEntry_Scrap: defective,
  }
}

/** How many pieces of a process are with its supplier. */
export const outOf = (process: Row) => floatSub(process.AssignCraft_Receive, process.AssignCraft_Send)

/** How many pieces can be sent to a supplier. */
export function sendable(line: Row) {
  if (line.ReportEntry_ParentId) return readNumber(line.ReportEntry_ParenHold)
  const isFirst = line.earlierGood === undefined && !line.AssignProductCraftPrevProcessNick
  return isFirst ? lackOf(line) : readNumber(line.AssignProductCraftHold)
}

/** Why pieces can't be sent out, or taken back. */
export function transferFault(kind: 'out' | 'in', line: Row): string | undefined {
  if (kind === 'out') {
    const [quantity, most] = [readNumber(line.ReportEntry_Receive), sendable(line)]
    if (quantity <= 0) return '请填写数量'
    return quantity > most ? `最多可转出${most}` : undefined
  }
  const [quantity, most] = [readNumber(line.ReportEntry_Quantity), outOf(line)]
  if (!quantity) return '请填写实做数'
  if (quantity > most) return `最多可转入${most}`
  if (!line.Supplier_Nick) return '请填写委外供应商'
}

/** The record of a transfer. */
export const transferRecord = (kind: 'out' | 'in', line: Row, { station }: Place): Row => ({
  Details: [
    {
      ...line,
      goodAtMost: undefined,
      typed: undefined,
      earlier: undefined,
      ...(kind === 'in' && station && { ReportEntry_UserNumber: 1 }),
    },
  ],
  Report_Status: '11500',
  Report_Type: kind === 'out' ? 2 : 3,
})
