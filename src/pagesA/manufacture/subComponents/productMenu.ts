/*
 * Decides which actions a list offers for a product in production, from the status of its order
 * and the run of the product itself. `productMenu` is given the caller's way to the report form
 * and returns a function that turns one row into its `HubAction`s. Those that change something
 * send the chosen rows to the server through `post`.
 */
import { askErp } from '@/api/askErp'
import type { HubAction } from '@/document/hub'
import { kinds } from '@/document/kinds'
import { openDocument } from '@/document/openDocument'
import type { Row } from '@/utils/records'
import { mayRun, movedTo, nextRun, previousRun, type RunRow } from './runSteps'

const post = (action: string, data: unknown) =>
  askErp({ path: `api/Manufacture/Assign/${action}`, method: 'POST', data })

const look: HubAction = {
  text: '查看',
  does: ([product]) => void openDocument(kinds.productionOrder, product),
}
const remove: HubAction = {
  text: '删除',
  question: { title: '确定要删除吗？', text: '工单的所有产品都会一起删除。' },
  does: ([product]) => post('Remove', { F_Id: product!.AssignId }),
  done: '删除成功',
  refused: '删除失败',
}
const withdraw: HubAction = {
  text: '撤回',
  question: '确定要撤回吗？',
  // This endpoint gets a single product, hence the first of what `movedTo` returns.
  does: (rows) =>
    post('EditProductRun', movedTo(previousRun(rows[0]!.AssignProductRun), rows as unknown as RunRow[])[0]),
}
const forward = (text: string, question?: string): HubAction => ({
  text,
  question,
  // The target follows from the first row and goes for all of them, so the rows must share one
  // run.
  does: (rows) =>
    post('EditProductRunBatch', movedTo(nextRun(rows[0]!.AssignProductRun), rows as unknown as RunRow[])),
})

/** What the user may do with a product on a list; `report` opens the form for what was made of it. */
export const productMenu = (report: (product: Row) => void) => {
  // These rights are read once, when the menu is built.
  const steps: Record<string, HubAction[]> = {
    10000: mayRun('下达') ? [forward('下达')] : [],
    11200: mayRun('开工') ? [forward('开工')] : [],
    11300: mayRun('完工')
      ? [
          forward('完工结案', '确定要完工结案吗？'),
          { text: '完工汇报', does: ([product]) => void report(product!) },
        ]
      : [],
  }
  return ({ AssignProductRun, AssignStatus, IsClosed }: Row): HubAction[] => {
    const [run, status] = [String(AssignProductRun), String(AssignStatus)]
    if (status === '10000') return mayRun('删除') ? [look, remove] : [look]
    if (status !== '11500' || IsClosed) return [look]
    // With all rights, run 11200 gives 查看, 开工 and, if `previousRun` finds a state before it, 撤回.
    return [look, ...(steps[run] ?? []), ...(previousRun(run) && mayRun('撤回') ? [withdraw] : [])]
  }
}
