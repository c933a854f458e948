import type { ErpUserInfo } from '@/session/records'
import { floatSub, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/**
 * What a process is, for the phone and for the tablet of a workshop, and what it offers:
 *
 *   joinProcesses                     the processes of a product, as both hosts know them
 *   buttonsOf, startFault, runFault   what can be done at one
 *   lackOf, sendable, outOf           how many pieces it still lacks, can send to a supplier, and has there
 *
 * `workReport.ts` has the reports of what was made at one, `transfer.ts` those of what goes to a supplier and back.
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
  /** When work at the process began. */
  started?: unknown
  /** The reports that may tell of today's hours; missing where nobody can tell, and on the phone. */
  reports?: Row[]
  /** Since when each user has been at the tablet. */
  present?: Record<string, string>
}

/** The machine beside which a tablet is: without a running process its `AssignCraft_Station` is empty. */
export const machineOf = (station: Row) => station.AssignCraft_Station || station.Station_Id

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

/** What a process still lacks of its plan. More may have come than was planned. */
export function lackOf(process: Row) {
  const planned = readNumber(process.AssignCraft_PlanQuantity) || process.AssignProductCraftPlanQuantity
  const received = readNumber(process.AssignCraft_Receive) || process.AssignCraft_Quantity
  return Math.max(floatSub(planned, received), 0)
}

/** How many pieces of a process are with its supplier. */
export const outOf = (process: Row) => floatSub(process.AssignCraft_Receive, process.AssignCraft_Send)

/** How many pieces can be sent to a supplier. */
export function sendable(line: Row) {
  if (line.ReportEntry_ParentId) return readNumber(line.ReportEntry_ParenHold)
  const isFirst = line.earlierGood === undefined && !line.AssignProductCraftPrevProcessNick
  return isFirst ? lackOf(line) : readNumber(line.AssignProductCraftHold)
}
