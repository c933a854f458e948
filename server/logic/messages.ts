import dayjs from 'dayjs'
import { accounts, books } from '../accounts'
import {
  id,
  isEntity,
  listed,
  newId,
  now,
  day,
  refuse,
  rows,
  type Ask,
  type Entity,
  type Functions,
  type Row,
} from '../engine'

/** A message as the server keeps it; its text follows from the code and the context on the phone. */
const talk = (user: string, code: number, context: string[], interactiveData?: Row): Row => {
  return {
    F_Id: newId(),
    Talk_ToUser: user,
    Talk_Done: false,
    Talk_Context: JSON.stringify({ code, context, interactiveData }),
    CreateTime: now(),
  }
}

/**
 * Sends a user a message, such as 101 "needs your approval": `addMessage(userId, 101, [maker, type, number], audit)`.
 * The audit record (`OrderAudit_OrderId`, `OrderAudit_OrderType` …) is what a tap on the message opens.
 */
export function addMessage(...message: Parameters<typeof talk>): void {
  rows('', 'Talk').unshift(talk(...message))
}

/** What asked a user to approve a document is settled, as if he had read it. */
export function settleRequests(user: string, orderId: string): void {
  for (const row of rows('', 'Talk')) {
    if (row.Talk_Done || row.Talk_ToUser !== user || !row.Talk_Context.startsWith('{')) continue
    const { code, interactiveData } = JSON.parse(row.Talk_Context)
    if ([101, 102].includes(code) && interactiveData?.OrderAudit_OrderId === orderId) row.Talk_Done = true
  }
}

/** The audit record of somebody's latest document with that status, or of one that is gone where there is none. */
function audit(OrderAudit_OrderType: string, entity: string, status: string, by?: string, place = 0) {
  const document = (isEntity(entity) ? rows(books.parts, entity) : []).filter(
    (row) => row[`${entity}_Status`] === status && (!by || row[`${entity}_Biller`] === by),
  )[place]
  return {
    number: String(document?.[`${entity}_Name`] ?? 'DH240601'),
    record: {
      F_Id: id('audit', entity, status, by ?? '', place),
      OrderAudit_OrderId: document?.F_Id ?? id(entity, status),
      OrderAudit_OrderType,
      OrderAudit_OrderCategory: 1,
      OrderAudit_OrderStatus: status,
    } as Row,
  }
}

function seed(): Row[] {
  const [maker, approver, last] = accounts().map((user) => user.User_Id) as [string, string, string]
  const company = '宁波恒拓精密五金有限公司'
  const sale = (...which: [status: string, by: string, place?: number]) =>
    audit('销售订单', 'SalesOrder', ...which)
  const waiting = sale('11100', maker)
  const returned = sale('11100', maker, 1)
  const approved = sale('11500', maker)
  const ofApprover = sale('11100', approver)
  const purchase = audit('采购订单', 'PurchaseOrder', '11100')
  const refused = audit('采购订单', 'PurchaseOrder', '11400')
  const payment = audit('付款单', 'Payment', '11100')
  const receipt = audit('收款单', 'Receipt', '10000')
  const work = audit('生产工单', 'Assign', '11500')
  const form = audit('出差申请 & 费用预支单（2024 版）', 'FormData', '11400')
  form.record.OrderAudit_OrderCategory = 2
  const call = ['数控车床 2#', '缺料', '机加工车间', '孙大勇', '主轴异响，已停机 20 分钟']

  // to whom, days ago, read, code, context, audit record
  const messages: [string, number, boolean, number, string[], Row?][] = [
    [maker, 0, false, 11, ['销售订单', approved.number], approved.record],
    [maker, 0, false, 200, call],
    [maker, 0, true, 12, ['销售订单', waiting.number], waiting.record],
    [maker, 1, false, 16, ['采购订单', refused.number, '周伟'], refused.record],
    [maker, 1, true, 15, ['销售订单', returned.number], returned.record],
    [maker, 2, true, 103, ['出差申请 & 费用预支单（2024 版）', '', '林海燕'], form.record],
    [maker, 3, true, 20, ['生产工单', work.number, '王强', '开工'], work.record],
    [maker, 5, false, 2, ['张离职', company]],
    [maker, 9, true, 5, ['恒拓五金', company]],
    [maker, 30, true, 0, [company]],
    [maker, 31, true, 7, ['深圳市蓝岸电子贸易有限公司', '周伟']],
    [approver, 0, false, 101, ['陈雨', '销售订单', waiting.number], waiting.record],
    [approver, 0, false, 101, ['陈雨', '采购订单', purchase.number], purchase.record],
    [approver, 0, false, 13, ['林海燕', '付款单', payment.number], payment.record],
    [approver, 1, true, 18, ['林海燕', '收款单', receipt.number], receipt.record],
    [approver, 2, false, 102, ['陈雨', '销售订单', returned.number, '林海燕'], returned.record],
    [approver, 4, true, 17, ['陈雨', '采购订单', refused.number, '林海燕'], refused.record],
    [approver, 6, false, 200, call.slice(0, 2)],
    [approver, 8, true, 100, ['吴昊', company]],
    [approver, 40, true, 6, [company]],
    [last, 0, false, 13, ['周伟', '销售订单', ofApprover.number], ofApprover.record],
    [last, 12, true, 1, ['苏州新程包装材料有限公司']],
  ]
  return [
    ...messages.map(([user, days, Talk_Done, code, context, record], i) => ({
      ...talk(user, code, context, record),
      Talk_Done,
      CreateTime: dayjs()
        .subtract(days, 'day')
        .subtract(i * 17, 'minute')
        .format('YYYY-MM-DD HH:mm:ss'),
    })),
    // a notice of an older version, which has no content record
    { ...talk(maker, 0, []), Talk_Context: '系统将于周六 22:00 升级', Talk_Done: true, CreateTime: day(-60) },
  ]
}

export const entities: Entity[] = [{ name: 'Talk', modules: [], shared: true, seed }]

/** One of the user's own messages. */
const own = (ask: Ask, talkId: unknown): Row =>
  rows('', 'Talk').find((row) => row.F_Id === talkId && row.Talk_ToUser === ask.user) ?? refuse('消息不存在')

function remove(ask: Ask, talks: Row[]) {
  const gone = talks.map((one) => own(ask, one.Talk_Id))
  const all = rows('', 'Talk')
  for (const row of gone) all.splice(all.indexOf(row), 1)
}

export const functions: Functions = {
  'server/api/Talk/GetAll': (ask) => listed('', 'Talk').filter((row) => row.Talk_ToUser === ask.user),
  'server/api/Talk/Remove'(ask) {
    remove(ask, [ask.body])
    return 1
  },
  'server/api/Talk/RemoveBatch'(ask) {
    remove(ask, ask.body as Row[])
    return true
  },
  'server/api/Receipt/Add'(ask) {
    own(ask, ask.body.Receipt_Talk).Talk_Done = true
    return true
  },
}
