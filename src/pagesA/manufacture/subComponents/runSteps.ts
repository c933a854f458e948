import { kinds } from '@/document/kinds'
import type { DocumentRecord } from '@/document/useDocumentPage'
import { findNode } from '@/session/permissions'
import type { Row } from '@/utils/records'

// How the products of approved orders go through production: released, started, finished, and back. Lists and the
// page of an order use the same steps.

/** A product with its order, as lists have it. The server takes the same, with the state that it is to have. */
export interface RunRow {
  AssignId: unknown
  AssignName: unknown
  AssignProductId: unknown
  AssignProductRun: unknown
}

/** Released, started, finished: from one state to the next. */
const steps = [
  ['10000', '11200'],
  ['11200', '11300'],
  ['11300', '11500'],
]

/** The state one step on, or one step back; none beyond the ends. Codes arrive as text or number. */
export const nextRun = (run: unknown) => steps.find(([from]) => from === String(run))?.[1]
export const previousRun = (run: unknown) => steps.find(([, to]) => to === String(run))?.[0]

/** Whether the user's menu grants a step; 完工 stands for reports, too. */
export const mayRun = (step: '下达' | '开工' | '完工' | '撤回' | '删除') =>
  !!findNode(({ id }) => id === kinds.productionOrder.formId)?.btns?.some(({ nick }) => nick === step)

/** The products of an order as such rows. */
export const productsOf = ({ F_Id, Assign_Name, Children }: DocumentRecord): RunRow[] =>
  (Children ?? []).map((product: Row) => ({
    AssignId: F_Id,
    AssignName: Assign_Name,
    AssignProductId: product.F_Id,
    AssignProductRun: product.AssignProduct_Run,
  }))

export const rowsIn = <R extends RunRow>(rows: readonly R[], run: string) =>
  rows.filter((row) => String(row.AssignProductRun) === run)

/** The rows that a withdrawal to this state takes back. */
export const rowsBeyond = <R extends RunRow>(rows: readonly R[], run: string) =>
  rows.filter((row) => Number(row.AssignProductRun) > Number(run))

/** What is sent to bring rows into a state. */
export const movedTo = (run: string | undefined, rows: readonly RunRow[]): RunRow[] =>
  rows.map(({ AssignId, AssignName, AssignProductId }) => ({
    AssignId,
    AssignName,
    AssignProductId,
    AssignProductRun: run,
  }))
