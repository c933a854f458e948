import type { ChoiceOf } from '@/selection'
import type { ErpUserInfo } from '@/session/records'
import { getDiffSeconds, getShijian, today } from '@/utils/dates'
import { floatMul, floatSub, formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/**
 * All rules of reporting what was made at a process, for the phone and for the tablet of a workshop:
 *
 *   joinProcesses                                the processes of a product, as both hosts know them
 *   buttonsOf, startFault                        what can be done at one
 *   beginReport, editReport, continueReport, …   报工: opened, changed, made from an earlier report, left, sent
 *   openShares, splitEvenly, editShare, …        the workers who share it
 *   beginTransfer, continueTransfer, …           转出 and 转入: to a supplier and back
 *   reportFault, transferFault, …                why something can't be sent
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
  /** That of the shop-floor tablet, as the list of station states has it; the phone has none. */
  station?: Row
}

/** One worker's part of a report. */
export interface Share extends Row {
  ReportEntryUser_Employee?: string
  ReportEntryUser_Nick?: string
}

/** A report in work: what will be sent, and the names that its form shows. */
export interface WorkReport extends Row {
  ReportEntry_Users: Share[]
  Faults?: Row[]
  /** Its times are this one until the user chooses others. */
  openedAt: string
}

type Earlier = ChoiceOf<'reportEntry'>

const isRunning = ({ AssignProductRun: run }: Process) => String(run) === '11300'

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
  const isUnfinished = can && made < planned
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
export const startFault = (process: Process) => (isRunning(process) ? undefined : '已开工的工单才可以汇报')

// the quantities and the times of a report

type Quantity = 'ReportEntry_Quantity' | 'ReportEntry_Qualified' | 'ReportEntry_Scrap'
const isQuantity = (field: string): field is Quantity =>
  ['ReportEntry_Quantity', 'ReportEntry_Qualified', 'ReportEntry_Scrap'].includes(field)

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

/** Shares that were worked out once follow the quantities; those of a user who was never asked stay 0. */
function withQuantities(report: WorkReport, quantities: Record<Quantity, number>): WorkReport {
  const line = { ...report, ...quantities }
  const users = report.ReportEntry_Users
  const isShared = users.length > 1 || users.some((share) => readNumber(share.ReportEntryUser_Quantity))
  const shared = (share: Share) => ({ ...share, ...portions(line, share.ReportEntryUser_Proportion) })
  return { ...line, ReportEntry_Users: isShared ? users.map(shared) : users }
}

const hoursBetween = (start: unknown, end: unknown) =>
  Math.max(formatNum(getDiffSeconds(start, end) / 3600, 4), 0)
const hoursOf = (report: Row) => hoursBetween(report.ReportEntry_StartTime, report.ReportEntry_Deadline)

/** The hours follow unless they were typed, and so does the time of a user who works alone. */
function withTimes(report: WorkReport, times: Row): WorkReport {
  const next = { ...report, ...times }
  const hours = report.ReportEntry_Stime ?? ''
  const follows = hours === '' || hours === hoursOf(report)
  const [own, ...others] = report.ReportEntry_Users
  return {
    ...next,
    ReportEntry_Stime: follows ? hoursOf(next) : hours,
    ReportEntry_Users:
      own?.ReportEntryUser_StartTime && !others.length
        ? [{ ...own, ...timesOf(next) }]
        : report.ReportEntry_Users,
  }
}

const timesOf = ({ ReportEntry_StartTime: start, ReportEntry_Deadline: end }: Row) => ({
  ReportEntryUser_StartTime: start,
  ReportEntryUser_Deadline: end,
  ReportEntryUser_Hours: hoursBetween(start, end).toFixed(2),
})

// 报工

const noEarlier = {
  ReportEntry_ParentId: '',
  ReportEntry_ParentName: '',
  ReportEntry_ParentNick: '',
  ReportEntry_ParentBatchNo: '',
  ReportEntry_ParenHold: undefined,
  ReportEntry_Receive: undefined,
}
const noFaults = { Faults: [], ReportEntry_Fault: '', Fault_Nick: '' }

/**
 * The report of a process, with what is left of its plan. What the user has entered since the last one was sent stays,
 * except what belongs to another process or product.
 */
export function beginReport(last: Partial<WorkReport>, process: Process, place: Place): WorkReport {
  const now = getShijian()
  const { station } = place
  const planned = readNumber(process.AssignCraft_PlanQuantity) || process.AssignProductCraftPlanQuantity
  const received = readNumber(process.AssignCraft_Receive) || process.AssignCraft_Quantity
  // more may have come than was planned
  const left = Math.max(floatSub(planned, received), 0)
  const report: WorkReport = {
    ...last,
    ...(last.ReportEntry_AssignCraft !== process.AssignProductCraftId && { ...noEarlier, ...noFaults }),
    ...(last.ReportEntry_AssignProduct !== process.AssignProductId && { ReportEntry_BatchNo: '' }),
    ...(station && {
      // a station without a running process doesn't name itself there
      ReportEntry_Station: station.AssignCraft_Station || station.Station_Id,
      Station_Nick: station.Station_Nick,
    }),
    openedAt: now,
    ReportEntry_Assign: process.AssignId,
    ReportEntry_AssignProduct: process.AssignProductId,
    ReportEntry_AssignCraft: process.AssignProductCraftId,
    ReportEntry_Process: process.AssignProductCraftProcess,
    ReportEntry_Unit: process.AssignCraft_Unit,
    ReportEntry_UnitNick: process.AssignCraft_UnitNick,
    ReportEntry_IsEnd: !!process.AssignCraft_IsLast,
    ReportEntry_Users: last.ReportEntry_Users ?? [ownShare(place, now)],
  }
  const times = ['ReportEntry_StartTime', 'ReportEntry_Deadline'].filter(
    (field) => !last[field] || last[field] === last.openedAt,
  )
  const timed = withTimes(report, Object.fromEntries(times.map((field) => [field, now])))
  return {
    ...withQuantities(timed, {
      ReportEntry_Quantity: left,
      ReportEntry_Qualified: left,
      ReportEntry_Scrap: 0,
    }),
    // nobody has told any hours yet
    ReportEntry_Stime: times.length > 1 ? report.ReportEntry_Stime : timed.ReportEntry_Stime,
  }
}

/** A report with what was typed or chosen, and what follows from it. `isSum`: see `balance`. */
export function editReport(report: WorkReport, changes: Row, isSum = false): WorkReport {
  const [field = '', value] = Object.entries(changes)[0] ?? []
  if (isQuantity(field)) return withQuantities(report, balance(field, value, report, isSum))
  const isTime = field === 'ReportEntry_StartTime' || field === 'ReportEntry_Deadline'
  return isTime ? withTimes(report, changes) : { ...report, ...changes }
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
  ReportEntry_BatchNo: earlier.ReportEntry_BatchNo,
  ReportEntry_Receive: earlier.ReportEntry_Hold,
})

/** A report that takes on the pieces of an earlier one. */
export const continueReport = (report: WorkReport, earlier: Earlier): WorkReport =>
  withQuantities(
    { ...report, ...earlierFields(earlier) },
    {
      ReportEntry_Quantity: earlier.ReportEntry_Hold,
      ReportEntry_Qualified: earlier.ReportEntry_Hold,
      ReportEntry_Scrap: 0,
    },
  )

/** What stays of a report that was left by a tap beside it. */
export const leaveReport = (report: WorkReport, { station }: Place): WorkReport =>
  !station
    ? { ...report, ReportEntry_Users: [] }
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
  const users = report.ReportEntry_Users
  const made = report.ReportEntry_Quantity
  const alone = {
    ReportEntryUser_Employee: user.UserId,
    ReportEntryUser_Proportion: 100,
    ReportEntryUser_Quantity: made,
    ReportEntryUser_Qualified: report.ReportEntry_Qualified,
    ReportEntryUser_Scrap: report.ReportEntry_Scrap,
    ReportEntryUser_StartTime: report.ReportEntry_StartTime,
    ReportEntryUser_Deadline: report.ReportEntry_Deadline,
    ReportEntryUser_Hours: report.ReportEntry_Stime,
  }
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
    ReportEntry_Receive: report.ReportEntry_Receive ?? made,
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
    Users: users.length ? users : [alone],
    ReportEntry_Users: users,
    ReportEntry_UserNumber: users.length || 1,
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
  return sharesFault(report.ReportEntry_Users) ?? faultsFault(report)
}

// the workers who share a report

const ownShare = ({ station, user }: Place, time: string): Share => ({
  ReportEntryUser_Employee: user.UserId,
  ReportEntryUser_Name: user.UserName,
  ReportEntryUser_Nick: user.UserNick,
  ReportEntryUser_Proportion: 100,
  ReportEntryUser_Quantity: 0,
  ReportEntryUser_Qualified: 0,
  ReportEntryUser_Scrap: 0,
  ...(station && timesOf({ ReportEntry_StartTime: time, ReportEntry_Deadline: time })),
})

/** The names of those who have made it. */
export const operators = ({ ReportEntry_Users: users = [] }: Partial<WorkReport>, user: Place['user']) =>
  users.length ? users.map(({ ReportEntryUser_Nick: nick }) => nick || '').join(',') : (user.UserNick ?? '')

const portions = (line: Row, percent: unknown) => {
  const part = (end: string) => formatNum(floatMul(line[`ReportEntry_${end}`], percent) / 100, 2)
  return {
    ReportEntryUser_Quantity: part('Quantity'),
    ReportEntryUser_Qualified: part('Qualified'),
    ReportEntryUser_Scrap: part('Scrap'),
  }
}

/** The shares as their popup begins: who works alone has made all. */
export function openShares(report: WorkReport, place: Place): Share[] {
  const [own = ownShare(place, ''), ...others] = report.ReportEntry_Users
  if (others.length || readNumber(own.ReportEntryUser_Quantity)) return report.ReportEntry_Users
  return [{ ...own, ...timesOf(report), ...portions(report, 100), ReportEntryUser_Proportion: 100 }]
}

/** Why a worker can't be chosen. */
export const workerFault = (users: readonly Share[], id: unknown) =>
  users.some((share) => share.ReportEntryUser_Employee === id) ? '该人员已存在，请勿重复选择' : undefined

/** One more worker; who it is, and his share, is still to be told. */
export const newShare = (): Share => {
  const now = getShijian()
  return {
    rowid: Math.random(),
    ...timesOf({ ReportEntry_StartTime: now, ReportEntry_Deadline: now }),
  }
}

/** Percentages with two decimals that are 100 in all: each part of the sum, and what is left for the last one. */
function percentages(parts: number[]) {
  const sum = parts.reduce((sum, part) => sum + part, 0)
  let left = 100
  return parts.map((part, place) => {
    const percent = place === parts.length - 1 ? formatNum(left, 2) : formatNum((part / sum) * 100, 2)
    left -= percent
    return percent
  })
}

export function splitEvenly(users: Share[], line: Row): Share[] {
  const percents = percentages(users.map(() => 1))
  return users.map((share, place) => ({
    ...share,
    ReportEntryUser_Proportion: percents[place],
    ...portions(line, percents[place]),
  }))
}

/** What stored shares show: their part of what was made. */
export function storedShares(users: Share[]): Share[] {
  const made = users.map(({ ReportEntryUser_Quantity: quantity }) => readNumber(quantity))
  if (!users[0]?.F_Id || made.reduce((sum, quantity) => sum + quantity, 0) <= 0) return users
  const percents = percentages(made)
  return users.map((share, place) => ({ ...share, ReportEntryUser_Proportion: percents[place] }))
}

/** Stored shares keep their parts of a line that was corrected; those that were never counted stand for theirs. */
export function correctedShares(users: Share[], line: Row): Share[] {
  const sum = (end: string) =>
    users.reduce((sum, share) => sum + readNumber(share[`ReportEntryUser_${end}`]), 0)
  const isTrue = ['Qualified', 'Scrap'].every((end) => sum(end) === readNumber(line[`ReportEntry_${end}`]))
  if (isTrue || !sum('Quantity')) return users
  return storedShares(users).map((share) => ({
    ...share,
    ...portions(line, share.ReportEntryUser_Proportion),
  }))
}

/** What changes with a field of a share that was typed or chosen; a text tells why it can't be. */
export function editShare(share: Share, changes: Row, line: Row): Row | string {
  const [field = '', value] = Object.entries(changes)[0] ?? []
  if (field === 'ReportEntryUser_Proportion') return { ...changes, ...portions(line, value) }
  if (field === 'ReportEntryUser_Qualified' || field === 'ReportEntryUser_Scrap')
    return { [field]: value || 0 }
  if (field !== 'ReportEntryUser_StartTime' && field !== 'ReportEntryUser_Deadline') return changes
  const { ReportEntryUser_StartTime: start, ReportEntryUser_Deadline: end } = { ...share, ...changes }
  if (getDiffSeconds(start, end) < 0)
    return field === 'ReportEntryUser_StartTime' ? '开始时间不能大于结束时间' : '结束时间不能小于开始时间'
  return { ...changes, ReportEntryUser_Hours: hoursBetween(start, end).toFixed(2) }
}

export const badTotal = '分配比例合计应为100%'

/** Why a report can't be shared like this. */
export function sharesFault(users: Share[]): string | undefined {
  const missing = users.findIndex(({ ReportEntryUser_Employee: worker }) => !worker)
  if (missing >= 0) return `请选择第${missing + 1}个操作人`
  const total = users.reduce((sum, share) => sum + readNumber(share.ReportEntryUser_Proportion), 0)
  if (users.length && formatNum(total, 0) !== 100) return badTotal
}

// 转出 and 转入

/** The line of a transfer, with all that can go out or come back. */
export function beginTransfer(
  kind: 'out' | 'in',
  process: Process,
  { user }: Place,
  batch: unknown = '',
): Row {
  const back = floatSub(process.AssignCraft_Receive, process.AssignCraft_Send)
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

export function editTransfer(line: Row, changes: Row): Row {
  const [field = '', value] = Object.entries(changes)[0] ?? []
  return { ...line, ...(isQuantity(field) ? balance(field, value, line, true) : changes) }
}

/** Why pieces can't be sent out, or taken back. */
export function transferFault(kind: 'out' | 'in', line: Row): string | undefined {
  if (kind === 'out') return readNumber(line.ReportEntry_Receive) > 0 ? undefined : '请填写数量'
  if (!readNumber(line.ReportEntry_Quantity)) return '请填写实做数'
  if (!line.Supplier_Nick) return '请填写委外供应商'
}

/** The record of a transfer. `workers`: how many share the report that the tablet has in work. */
export const transferRecord = (kind: 'out' | 'in', line: Row, { station }: Place, workers = 1): Row => ({
  Details: [{ ...line, ...(kind === 'in' && station && { ReportEntry_UserNumber: workers || 1 }) }],
  Report_Status: '11500',
  Report_Type: kind === 'out' ? 2 : 3,
})
