// Texts and colours by status code. A page whose table has one more code, or a word of its own, spreads them.

/** Approval status of documents. */
export const documentStatus: Record<string, string> = {
  10000: '已暂存',
  11100: '审核中',
  11400: '已拒绝',
  11500: '已审核',
}

/** Colours of the approval status: lists use either of the two; a refused document has none of its own. */
export const statusColors = {
  red: { 10000: '#86bf86', 11100: '#ff8318', 11500: '#f18080' } as Record<string, string>,
  green: { 10000: '#a5a5a5', 11100: '#ff8318', 11500: '#45c755' } as Record<string, string>,
}

/** Run state of production order lines. */
export const runState: Record<string, string> = {
  10000: '未下达',
  11200: '已下达未开工',
  11300: '生产中',
  11500: '已完结',
}

/** The same, as the lines of an order say it. */
export const lineRunState: Record<string, string> = { ...runState, 11200: '未开工' }

interface StationRow {
  Call_Status?: unknown
  Call_Nature?: unknown
  AssignCraft_Busy?: unknown
  AssignCraft_PlanQuantity?: unknown
}
/** How a machine is doing. `busy` is 1 while it runs and 2 while it is paused; lists name that field differently. */
export function stationState(station: StationRow, busy = station.AssignCraft_Busy) {
  const { Call_Status: call, Call_Nature: nature, AssignCraft_PlanQuantity: planned } = station
  if (call && String(call) !== '11500' && Number(nature) === 3) return { text: '异常', color: '#ee0a24' }
  if (Number(busy) === 2) return { text: '暂停', color: '#ff8318' }
  if (Number(busy) === 1 && Number(planned)) return { text: '运行', color: '#37f137' }
  return { text: '空闲', color: '#8f959e' }
}
