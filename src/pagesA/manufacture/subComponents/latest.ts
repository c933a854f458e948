import { readList } from '@/api/askErp'
import { $api } from '@/api/modules'
import { ifPermitted } from '@/api/part'
import { attributeValues } from '@/lines/attributes'
import { unitWorth } from '@/lines/unitValues'
import type { ChoiceOf } from '@/selection'
import { lastDays } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { findMainUnit, type MaterialUnit } from '@/utils/units'
import { fallenBelow } from './lessLeft'
import { limitsOf, renew, takenBy, type Kind } from './reportLeft'
import { joinProcesses, startFault, type Place, type Process } from './process'
import type { Earlier, WorkReport } from './workReport'

// Processes, reports and products as the server has them now, each by the request that listed it.

/** Those that a shop-floor tablet shows. */
export const runningProcesses = 'api/Manufacture/AssignCraft/GetAssignCraft11300'

const all = { 'pagi.pageSize': 9999, 'pagi.pageIndex': 1 }
const filter = (values: Row) => JSON.stringify(values)

/** The steps of a product, with what has come to each and gone on. */
const readSteps = (product: unknown) =>
  readList('api/Manufacture/AssignCraft/GetList', { keyword: filter({ AssignProductId: product }) })

/** Both lists that tell of the processes of a product. */
export const readRoute = (product: unknown) =>
  Promise.all([
    readSteps(product),
    readList('api/Manufacture/AssignCraft/GetAssignCraftList', {
      keyword: filter({ AssignProductId: product }),
      'pagi.pageSize': 9999,
    }),
  ])

/** The processes of a product, as the phone shows them. */
export const processesNow = async (product: Row) =>
  joinProcesses(product, ...(await readRoute(product.AssignProductId)), true)

/** A process as the shop-floor tablet lists it, or the phone; nothing when it is no longer there. */
export async function processNow(process: Process, isTablet: boolean): Promise<Process | undefined> {
  const { AssignName } = process
  const list = isTablet
    ? await readList<Process>(runningProcesses, { keyword: filter({ AssignName }), ...all })
    : await processesNow(process)
  return list.find(({ rowId }) => rowId === process.rowId)
}

/** Earlier reports, with how many good pieces each has left. */
export const reportsNow = (
  of: { AssignProductCraftId: unknown } | { Assign_Name: unknown } | { Report_DateTime: unknown },
) => readList<Earlier>('api/Manufacture/ReportEntry/GetList', { keyword: filter(of), ...all })

/**
 * What tells of the hours at a process: its start, which another device may have told since it was listed, the reports of
 * today, and all of the process, since the date of a report can be changed. Nothing where the server refuses them.
 */
export async function hoursNow(process: Process): Promise<Pick<Place, 'started' | 'reports'>> {
  const { AssignProductCraftId } = process
  const asked = Promise.all([
    processNow(process, true),
    reportsNow({ Report_DateTime: lastDays(0) }),
    reportsNow({ AssignProductCraftId }),
  ])
  const read = await ifPermitted(asked, undefined)
  if (!read) return {}
  const [now, ...reports] = read
  return { started: now?.AssignProductCraftActualStartTime, reports: reports.flat() }
}

async function holdNow(earlier: Earlier): Promise<number> {
  const list = await reportsNow({ AssignProductCraftId: earlier.ReportEntry_AssignCraft })
  return list.find(({ ReportEntry_Id: id }) => id === earlier.ReportEntry_Id)?.ReportEntry_Hold ?? 0
}

/**
 * A report or a transfer with what there is for it now, and its process; `left` where that is less than was shown, and than
 * it takes. Nothing where the process isn't worked at any more. `isSum`: see `balance`.
 */
export async function whatIsLeft(
  kind: Kind,
  record: Row,
  process: Process,
  { isTablet = false, isSum = false },
) {
  const { earlier } = record as Partial<WorkReport>
  const [now, hold] = await Promise.all([processNow(process, isTablet), earlier && holdNow(earlier)])
  if (!now || startFault(now)) return
  const renewed = (left?: number) => renew(kind, record, { process: now, hold }, left, isSum)
  const [before, after] = [limitsOf(kind, record, process), limitsOf(kind, renewed(), now)]
  const left = fallenBelow(before, after, takenBy(kind, record))
  return { process: now, record: renewed(left), left }
}

/**
 * A product by the number and the id of its order's row, as the list of orders has it, or the one from which completion
 * reports are made; nothing when it is gone.
 */
export async function productNow(from: 'orders' | 'sources', name: unknown, id: unknown) {
  const list =
    from === 'orders'
      ? await readList('api/Manufacture/Assign/GetListContainsMaterial', {
          keyword: filter({ CurrentTab: 'All', AssignName: name }),
          ...all,
        })
      : await readList('api/Manufacture/Assign/GetAssignOrderByKeyWord', {
          SearchKey: filter({ AssignName: name }),
          ...all,
        })
  return list.find(({ AssignProductId }) => AssignProductId === id)
}

/** How many of the unit in which a process counts another one of its product holds; 0 where nobody can tell. */
export async function worthAt(process: Process, { Id }: Pick<ChoiceOf<'unit'>, 'Id'>): Promise<number> {
  const { AssignProductMaterialId, AssignProductMaterialUnit, AssignCraft_Unit } = process
  const answer = await $api.material.getMaterialByKeyword({
    Materials: [AssignProductMaterialId],
    NeedProperties: false,
  })
  const units = (answer.list[0]?.MaterialUnitList ?? []) as MaterialUnit[]
  const line = {
    units,
    unit: AssignCraft_Unit || AssignProductMaterialUnit,
    mUnit: findMainUnit({ MaterialUnitList: units }).mainUnit.Id,
  }
  const names = { unit: 'unit', mUnit: 'mUnit', quantity: 'quantity', mQuantity: 'mQuantity' }
  return unitWorth(line, Id, names, attributeValues(process, 'AssignProduct'), 0)
}
