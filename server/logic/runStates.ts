import { find, refuse, type Ask, type Functions, type Row } from '../engine'
import { isApproved } from './links'

/** Not released, released, in production, finished. */
const states = ['10000', '11200', '11300', '11500']

/** Forward a product goes one step at a time, back as far as somebody wants; either all of them move or none. */
function move(ask: Ask, entries: Row[]) {
  const moves = entries.map(({ AssignId, AssignProductId, AssignProductRun }) => {
    const order = find(ask.book, 'Assign', AssignId) ?? refuse('工单不存在或已被删除')
    const product = order.Children.find((one: Row) => one.F_Id === AssignProductId) as Row | undefined
    if (!product) return refuse('工单产品不存在或已被删除')
    if (!isApproved(order, 'Assign') || order.IsClosed) refuse(`工单 ${order.Assign_Name} 未审核或已关闭`)
    const [from, to] = [product.AssignProduct_Run, AssignProductRun].map((run) => states.indexOf(String(run)))
    if (to! < 0 || to! > from! + 1) refuse(`${product.AssignProduct_Name} 当前状态不允许此操作`)
    return () => (product.AssignProduct_Run = String(AssignProductRun))
  })
  if (!moves.length) refuse('没有选择工单产品')
  for (const go of moves) go()
  return true
}

export const functions: Functions = {
  'api/Manufacture/Assign/EditProductRunBatch': (ask) => move(ask, Array.isArray(ask.body) ? ask.body : []),
  'api/Manufacture/Assign/EditProductRun': (ask) => move(ask, [ask.body]),
}
