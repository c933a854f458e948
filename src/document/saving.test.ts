// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { baseList } from '@/api/lists'
import { storage, type HttpRequest } from '@/platform'
import { otherBill } from '@/lines/kinds/otherBill'
import type { Row } from '@/utils/records'
import { handOver, takeHandOff } from '@/selection/handOff'
import { resetState } from '@/store'
import { erp, login } from '../../server/testing'
import { applySupplier } from './applySupplier'
import { ownCurrencyTerms } from './currencyTerms'
import { addressOf, kinds, type Action, type DocumentKind } from './kinds'
import { orderedGoods } from './orderedGoods'
import { orderTypes, purchaseOrder } from './purchaseOrder'
import { stockBill } from './stockBill'
import { currencyOf } from './stockBillLines'
import { useDocumentPage, type DocumentOptions } from './useDocumentPage'

/**
 * What the page's HTTP layer gets back: a status with a body, where a string body stands for a
 * page that isn't the expected object, or a bare `errMsg`, which means that no HTTP answer came at
 * all.
 */
type Answer = { statusCode: number; data: unknown } | { errMsg: string }
/**
 * Vitest lifts `vi.mock` above the imports, so whatever its factory closes over has to be created
 * in `vi.hoisted`. Both objects are shared by all tests and by the mocked host. Change them in
 * place and never replace them, or the host and the request function would go on using the old
 * ones.
 */
const { net, page } = vi.hoisted(() => {
  const net = {
    /** Answers in place of the server, by the end of the path. */
    faults: {} as Record<string, Answer | Promise<Answer>>,
    asked: [] as string[],
    /** The user leaves the page as this is on its way. */
    leavesAt: '',
    sent: [] as { action: string; data: Record<string, unknown> }[],
    /** The answer to so many requests of an action from now on is lost: the last of them. */
    lost: ['', 0] as [action: string, place: number],
  }
  // The order matters. A POST is noted in `net.sent` before a fault is looked up, so a request
  // whose answer is faked still counts as sent although it never reaches the server and changes
  // nothing there. The page is closed before the answer comes, as if the user had left while
  // waiting.
  const request = async (question: HttpRequest) => {
    const { pathname } = new URL(question.url)
    const action = pathname.split('/').at(-1)!
    net.asked.push(action)
    if (net.leavesAt === action) page.closed = true
    if (question.method === 'POST') net.sent.push({ action, data: question.data as Record<string, unknown> })
    if (net.faults[action]) return net.faults[action]
    // Counts down and fails at 0. With `['GetSalesOrderData', 2]` the first request makes it 1 and
    // passes, the second makes it 0 and is lost, and from then on the 0 lets the rest through.
    if (net.lost[0] === action && net.lost[1] && !--net.lost[1]) return { errMsg: '断网' }
    // Imported at the time of the call, because this block runs before the static imports of the
    // file are there to be used.
    return (await import('../../server/testing')).answerApp(question)
  }
  // Set inside the hoisted block, so the platform is in place before the imported modules are
  // evaluated.
  window.platform = { http: { request } }
  const page = {
    query: {} as Record<string, string>,
    msgs: [] as string[],
    /** What the user answers to questions, if anything, and their titles. */
    agrees: true as boolean | undefined,
    asked: [] as string[],
    /** Happens while he writes. */
    writes: undefined as (() => Promise<void>) | undefined,
    showMsg: (text: string) => void page.msgs.push(text),
    title: '调拨单',
    closed: false,
    toasts: [] as string[],
  }
  return { net, page }
})
vi.mock('@/host', () => ({
  usePage: () => page,
  topPage: () => page,
  opening: () => undefined,
  openPage: async () => true,
  isOpen: () => false,
  redirectPage: async () => true,
  onPageShow() {},
  onPageUnload() {},
  showLoading: () => () => {},
  setQuery() {},
  toast: (text: string) => page.toasts.push(text),
  goBack: vi.fn(),
  // `push` returns the new length, which is above 0, so the comparison merely lets the title be
  // recorded within the expression. A plain question turns an undecided `undefined` into false,
  // while `askEither` below passes it on as a third answer.
  ask: async ({ title }: { title: string }) => page.asked.push(title) > 0 && !!page.agrees,
  askEither: async ({ title }: { title: string }) => (page.asked.push(title) > 0 ? page.agrees : undefined),
  // `page.writes` runs between the opening of the dialog and its confirmation, which lets a test
  // change the document on the server while the user is still typing.
  async askText({ onOk }: { onOk(text: string): unknown }) {
    await page.writes?.()
    await onOk('好')
  },
}))

/**
 * Taken once for the whole file. It has to outlive the server reset before each test, since
 * `signIn` uses it again right after.
 */
const token = await login()
const approver = '13800000002'
const list = 'PSIInventory/StockBill/GetListContainsMaterial'
/** One whose approval the server begins by itself. */
const bill = async (status: string) =>
  (await erp(`${list}?keyword={"StockBill_Status":${status},"StockBill_Type":400100}`, token)).Data.list[0]
    .StockBillId as string
const work = 'Audit/OrderAudit/GetList?keyWord={"AuditStatus":"TodoWork"}&pagi.pageSize=100'
/**
 * `erp` goes to the server past `net`: its calls are neither recorded in `net.sent` nor caught by
 * `net.faults`. Tests rely on this to see what is really stored and to act as somebody else while
 * a fault is still set.
 */
const stored = async (id: string) =>
  (await erp(`PSIInventory/StockBill/GetStockBillOrderData?StockBillId=${id}`, token)).Data

// Puts back the server's data, the signed-in user and the shared objects. `net.lost` and
// `page.writes` aren't reset here: the test that uses them checks that the count has run down to 0
// and has the writer remove itself.
beforeEach(async () => {
  await (
    await import('../../server')
  ).handle(new Request('http://stand.in/stand-in/reset', { method: 'POST' }))
  await signIn(token)
  Object.assign(net, { faults: {}, asked: [], leavesAt: '', sent: [] })
  Object.assign(page, { query: {}, msgs: [], agrees: true, asked: [], closed: false, toasts: [] })
})

/**
 * Makes the client act as the owner of this token. The storage is cleared first, so flags and data
 * kept for the former user don't carry over when a test changes from maker to approver and back.
 */
async function signIn(token: string) {
  const { Data } = await erp('SystemManager/User/GetUserInfo?UserBook=HT2103', token)
  storage.clear()
  storage.set('uToken', token)
  storage.set('erpUserInfo', JSON.stringify(Data))
}

/** The page of a count bill; without an id it makes a new one. */
async function open(id = '', options: Partial<DocumentOptions> = {}) {
  // The id is passed by the name that stock bills use in the query. Tests of other kinds leave it
  // empty and name their document through `opened`.
  page.query = { StockBillId: id }
  // The line carries `units` and `pricing`, which belong to the page alone, so the submit test can
  // check that they are stripped from what is sent.
  const create = () => ({
    StockBill_Type: options.kind?.type ?? '600200',
    Details: [{ StockBillEntry_Quantity: 1, units: [{}], pricing: { typed: [] } }],
  })
  // The options come last, so a test can replace the kind or `create`.
  const doc = useDocumentPage({ kind: kinds.countBill, create, ...options })
  // Waits for the end of loading, not for success: the state may be 'failed' as well, which some
  // tests look for.
  await vi.waitFor(() => expect(doc.state).not.toBe('loading'))
  return doc
}

/**
 * A successful answer with one flow step per name. The step called 'start' is the one marked as
 * the start, so `flow('start')` is a flow in which nobody is left to approve.
 */
const flow = (...steps: string[]): Answer => ({
  statusCode: 200,
  data: {
    Succeed: true,
    Data: {
      FlowSteps: steps.map((StepId) => ({ StepId, StepNick: StepId, StepIsStart: StepId === 'start' })),
    },
  },
})
// The last column is the status that the save must carry, or undefined where nothing may be saved.
// A flow with a step besides the start gives 11100; an empty one, none, or a plain refusal gives
// 11500. A lost answer, an error status or a refused session says nothing about the flow, so it
// must not be taken for 'no flow' and let the document through without approval.
test.each<[string, Answer | undefined, string | undefined]>([
  ['a flow', undefined, '11100'],
  ['a lone approver', flow('approval'), '11100'],
  ['a lone start step', flow('start'), '11500'],
  ['no steps', flow(), '11500'],
  ['no flow', { statusCode: 200, data: { Succeed: true, Data: null } }, '11500'],
  ['a refusal', { statusCode: 200, data: { Succeed: false, Message: '没有流程' } }, '11500'],
  ['an error page', { statusCode: 502, data: 'Bad Gateway' }, undefined],
  ['a page of something else', { statusCode: 200, data: '<html>' }, undefined],
  ['an error status', { statusCode: 500, data: { Succeed: false, Message: '内部错误' } }, undefined],
  ['a refused session', { statusCode: 200, data: { Succeed: false, Message: '授权失败！' } }, undefined],
  ['an expired token', { statusCode: 200, data: { Succeed: false, Data: 'Token过期！' } }, undefined],
  ['no answer', { errMsg: '断网' }, undefined],
])('a submit after %s', async (_name, answer, status) => {
  for (const id of ['', await bill('10000')]) {
    // The faults are cleared before the page opens and set only afterwards, so they hit the submit
    // and not the loading.
    Object.assign(net, { faults: {}, sent: [] })
    const doc = await open(id)
    if (answer) net.faults.GetFlowEntityBySearchKey = answer
    await doc.act('submit')

    const saves = net.sent.filter(({ action }) => /Add|Edit/.test(action))
    expect(saves.map(({ action, data }) => [action, data.StockBill_Status])).toEqual(
      status ? [[id ? 'Edit' : 'Add', status]] : [],
    )
    if (status) {
      expect(page.msgs.at(-1)).toBe('订单保存成功')
      expect((await stored(doc.record.F_Id!)).StockBill_Status).toBe(status)
      expect(JSON.stringify(saves[0]!.data)).not.toMatch(/units|pricing/)
    } else {
      expect(page.msgs.at(-1)).toMatch(/^审批流程读取失败，单据未提交：./)
      // A submit that failed must leave its button, so the user can try again.
      expect(doc.buttons.map((button) => button.action)).toContain('submit')
    }
  }
})

test.each([
  ['otherOut', 'otherIn', 'transfer', 'outsourcingIn', 'outsourcingIssue', 'productIn'],
  ['salesOutstore', 'purchaseInstore', 'materialRequisition', 'overuse', 'issueNotice'],
] as const)('a line below 0 is neither saved nor submitted: %s, %s, %s, %s, %s', async (...names) => {
  // The name of the quantity field is built from the prefix of the kind, so the check is proved on
  // the field that each kind really uses.
  for (const kind of names.map((name) => kinds[name])) {
    const line = { MaterialDataStr: 'M', [`${kind.prefix}Entry_Quantity`]: -5 }
    const doc = await open('', { kind, create: () => ({ Details: [line] }) })
    for (const action of ['draft', 'submit'] as const) await doc.act(action)
    // `splice(0)` empties the list as it reads it, so each kind starts with no messages and has to
    // give exactly two, one for the draft and one for the submit.
    expect(page.msgs.splice(0)).toEqual(Array(2).fill('M 数量不能小于0'))
    expect(net.sent.filter(({ action }) => /Add|Edit/.test(action))).toEqual([])
  }
})

// A price of 0 counts as not known yet: a draft may have it, a submit may not. One below 0 is
// wrong in either case, so -2 already stops the draft. The three messages come in the order of the
// three rounds.
test('an order is kept while a price is unknown, but neither submitted nor kept at one below 0', async () => {
  const order = { PurchaseOrder_Supplier: 'S', PurchaseOrder_Employee: 'E' }
  for (const [price, action] of [
    [-2, 'draft'],
    [0, 'submit'],
    [0, 'draft'],
  ] as const) {
    const prices = { PurchaseOrderEntry_Price: price, PurchaseOrderEntry_TaxPrice: price }
    const Details = [{ MaterialDataStr: 'M', PurchaseOrderEntry_Quantity: 5, ...prices }]
    const doc = await open('', {
      ...purchaseOrder(kinds.purchaseOrder),
      // After the spread, so this `create` wins over one that the options of the purchase order
      // may bring.
      create: () => ({ ...order, Details }),
    })
    await doc.act(action)
  }
  expect(page.msgs).toEqual(['M 单价不能小于0', 'M 请填写有效的单价', '订单暂存成功'])
})

/** The page of a new receipt of ordered goods. */
async function openReceipt(own: Row = {}) {
  const orders = 'PSIPurchase/PurchaseOrder/GetListContainsMaterial?keyword={"CurrentTab":"UnReceived"}'
  const [row] = (await erp(orders, token)).Data.list
  // Has to come before `open`: the new receipt takes its lines from what was handed over under
  // this name.
  handOver('dingdan', { arr: [row] })
  return open(
    '',
    stockBill({
      kind: kinds.purchaseInstore,
      direction: 1,
      line: otherBill,
      create: () => own,
      from: orderedGoods('dingdan'),
    }),
  )
}

// Only a submit to another supplier than the order's asks. An order that can't be read for want of
// an answer stops the submit, since the comparison is still owed; one that the server refuses to
// show lets it pass without a question.
test.each<
  [supplier: string, agrees: boolean, order: Answer | undefined, action: Action, result: object, line?: Row]
>([
  ['own', false, undefined, 'submit', { asked: [], sent: ['Add'] }],
  ['other', false, undefined, 'submit', { asked: ['确定要提交吗？'], sent: [] }],
  ['other', true, undefined, 'submit', { asked: ['确定要提交吗？'], sent: ['Add'] }],
  ['other', false, undefined, 'draft', { asked: [], sent: ['Add'] }],
  ['own', false, { errMsg: '断网' }, 'submit', { asked: [], sent: [] }],
  ['other', false, { statusCode: 200, data: { Succeed: false } }, 'submit', { asked: [], sent: ['Add'] }],
  // nobody is asked about what can't be sent anyway
  ['other', true, undefined, 'submit', { asked: [], sent: [] }, { StockBillEntry_Quantity: 0 }],
])('ordered goods of the %s supplier, agreed: %s', async (supplier, agrees, order, action, result, line) => {
  const doc = await openReceipt()
  if (supplier === 'other') doc.record.StockBill_Sender = 'other'
  // Assigning undefined changes nothing, so rows without a `line` keep the goods as they were
  // ordered.
  Object.assign(doc.record.Details![0]!, line)
  page.agrees = agrees
  // Set after the receipt has opened, so just the reading of the order at the time of the action
  // fails.
  if (order) net.faults.GetPurchaseOrderData = order
  await doc.act(action)
  const sent = net.sent.map(({ action }) => action).filter((action) => action === 'Add')
  expect({ asked: page.asked, sent }).toEqual(result)
})

const outside = { StockBill_Type: '500200' }
// `sent` is the taxed price that went out: 40.8 is the one the receipt was opened with, 1 the one
// the order has by now. Bought goods are told and take the new price. Outside work asks: yes takes
// 1, no keeps 40.8, and closing the question sends nothing, so all three tries ask again.
test.each<[what: string, own: Row, agrees: boolean | undefined, action: Action, result: object]>([
  // a second tap at once is no answer to what the first one has brought
  ['bought goods', {}, false, 'submit', { told: 2, asked: 0, sent: [1] }],
  ['a draft', {}, false, 'draft', { told: 0, asked: 0, sent: [40.8] }],
  ['goods that go back', { StockBill_Returns: true }, false, 'submit', { told: 0, asked: 0, sent: [40.8] }],
  ['outside work', outside, true, 'submit', { told: 0, asked: 1, sent: [1] }],
  ['outside work at a typed price', outside, false, 'submit', { told: 0, asked: 1, sent: [40.8] }],
  ['outside work, undecided', outside, undefined, 'submit', { told: 0, asked: 3, sent: [] }],
])('an order that has become cheaper: %s', async (_what, own, agrees, action, result) => {
  const doc = await openReceipt(own)
  const id = doc.record.Details![0]!.StockBillEntry_TrackPurchaseOrder as string
  const read = `PSIPurchase/PurchaseOrder/GetPurchaseOrderData?PurchaseOrderId=${id}`
  const { Data } = await erp(read, token)
  // Only the answer to the page is changed. The receipt already holds 40.8, so the difference
  // first shows when the order is read again.
  for (const line of Data.Details) line.PurchaseOrderEntry_TaxPrice = 1
  net.faults.GetPurchaseOrderData = { statusCode: 200, data: { Succeed: true, Data } }
  page.agrees = agrees
  // The second try follows at once and must be told again; the third, a second later, counts as an
  // answer to the message. Hence bought goods are told twice and then sent.
  for (const ms of [0, 0, 1000]) {
    // An id means that the bill was saved, and a further action would be an edit of it.
    if (doc.record.F_Id) break
    await new Promise((resolve) => setTimeout(resolve, ms))
    await doc.act(action)
  }
  const bills = net.sent.filter(({ action }) => action === 'Add')
  expect({
    told: page.msgs.filter((text) => text.endsWith('含税单价 40.8 → 1，请核对后再次提交')).length,
    asked: page.asked.length,
    sent: bills.map(({ data }) => (data.Details as Row[])[0]!.StockBillEntry_TaxPrice),
  }).toEqual(result)
})

test.each<[what: string, overtaken: () => Promise<string>, tries: (string | undefined)[]]>([
  ['is told once', async () => '只剩 5', ['只剩 5', '只剩 5', undefined]],
  ['holds while it can’t be read', () => Promise.reject('断网'), ['断网', '断网', '断网']],
])('what others have changed %s, and not answered by a second tap', async (_what, overtaken, tries) => {
  const doc = await open('', { overtaken })
  const now = vi.spyOn(performance, 'now')
  // Gives undefined when something was saved, otherwise the last message. The clock is mocked, so
  // the time between two taps is exact: 300 ms after the message is too soon, 2000 ms is enough.
  const submit = async (time: number) => {
    now.mockReturnValue(time)
    await doc.act('submit')
    return net.sent.splice(0).some(({ action }) => /Add|Edit/.test(action)) ? undefined : page.msgs.at(-1)
  }
  expect([await submit(5000), await submit(5300), await submit(7000)]).toEqual(tries)
  // taken back, and submitted once more
  if (doc.record.F_Id) {
    await vi.waitFor(() => expect(doc.buttons.map(({ action }) => action)).toContain('withdraw'))
    await doc.act('withdraw')
  }
  // Having been told counts for one submit only. After the withdrawal the same news is told anew,
  // although the user has seen it before.
  expect(await submit(9000)).toBe(tries[0])
  now.mockRestore()
})

// `asked` is the request during which the user leaves. `own` is given where the supplier is
// changed too, so that a question would come up, and may put the page in doubt about an earlier
// save. The doubt outweighs the rest in what he is told, because a bill may exist that he doesn't
// know of.
test.each<[what: string, answer: Answer | undefined, text: string, asked?: string, own?: object]>([
  ['a save', undefined, '订单暂存成功'],
  ['a refusal', { statusCode: 200, data: { Succeed: false, Message: '库存不足' } }, '库存不足'],
  ['a lost answer', { errMsg: '断网' }, '可能已经保存，请到列表中核对'],
  ['an ended session', { statusCode: 401, data: '' }, '登录已失效，操作未完成'],
  [
    'a bill that was not sent',
    { errMsg: '断网' },
    '订单读取失败，单据未提交：网络超时',
    'GetPurchaseOrderData',
  ],
  ['a question that he has closed', undefined, '单据未提交', 'GetPurchaseOrderData', {}],
  [
    'a question after a lost answer',
    undefined,
    '可能已经保存，请到列表中核对',
    'GetPurchaseOrderData',
    { isInDoubt: true },
  ],
])('who has left the page is told of %s', async (_what, answer, text, asked = 'Add', own = undefined) => {
  const doc = await (asked === 'Add' ? open() : openReceipt())
  // An empty `own` is still truthy, so the row with `{}` changes the supplier without setting a
  // doubt. `Object.assign` returns the page itself, hence the `.record` behind it.
  if (own) Object.assign(doc, own).record.StockBill_Sender = 'other'
  page.agrees = false
  if (answer) net.faults[asked] = answer
  // From this request on the page is closed, so the outcome has to reach the user as a toast that
  // names the document and not as a message on the page.
  net.leavesAt = asked
  await doc.act(asked === 'Add' ? 'draft' : 'submit')
  expect(page.toasts).toEqual([`调拨单：${text}`])
})

test.each<[Action, isInDoubt: boolean, text: string]>([
  ['submit', false, '单据未提交：只剩 5'],
  ['draft', false, '单据未保存：只剩 5'],
  ['draft', true, '可能已经保存，请到列表中核对：只剩 5'],
])('who has left the page as something speaks against a %s hears first what came of it', async (...row) => {
  const [action, isInDoubt, text] = row
  for (const answer of [async () => '只剩 5', () => Promise.reject('只剩 5')]) {
    Object.assign(page, { closed: false, toasts: [] })
    // Closes the page first and then gives the answer, so the objection arrives when nobody is
    // there to read it on the page.
    const overtaken = () => ((page.closed = true), answer())
    await Object.assign(await open('', { overtaken }), { isInDoubt }).act(action)
    // The toast begins with what became of the bill and gives the reason after it. Nothing is sent
    // in any of the cases; a doubt from before changes just the wording.
    expect([page.toasts, net.sent]).toEqual([[`调拨单：${text}`], []])
  }
})

test('the client has the records made where its kind says so, and once more when there are none', async () => {
  const doc = await open('', { kind: kinds.otherIn })
  await doc.act('submit')
  expect(net.sent.map(({ action }) => action)).toEqual(['Add', 'GenerateOrderAuditRecord'])
  await vi.waitFor(() => expect(doc.approval.records).toHaveLength(2))
  // Where the records were made at the first request, the server isn't asked whether they have to
  // be made again.
  expect([page.msgs.at(-1), net.asked.includes('NeedAgainGenerate')]).toEqual(['订单保存成功', false])

  const other = await open('', { kind: kinds.otherIn })
  // The bill is saved by now and only its approval records are refused, so the message must speak
  // of the records and not of a failed save.
  net.faults.GenerateOrderAuditRecord = { statusCode: 200, data: { Succeed: false, Message: '服务忙' } }
  await other.act('submit')
  expect(page.msgs.at(-1)).toBe('审批记录生成失败：服务忙')
  // Lifted as soon as the submit has returned, so the page's second attempt at the records gets
  // through.
  net.faults = {}
  await vi.waitFor(() => expect(other.approval.records).toHaveLength(2))
  expect(net.asked).toContain('NeedAgainGenerate')
})

// Either the page or the type is enough to make an order one of outsourcing: the first row has
// only the type, the last only the page. It is purchase only where both say so.
test.each([
  ['purchaseOrder', 'outsourcing', '委外订单'],
  ['purchaseOrder', 'purchase', '采购订单'],
  // older ones have the type of what is bought
  ['outsourcingOrder', 'purchase', '委外订单'],
] as const)('on the page of %s, one of type %s is approved as %s', async (page, type, expected) => {
  const { formId: FormId } = kinds.outsourcingOrder
  const { Data: flow } = await erp(
    `Audit/DesignFlow/GetFlowEntityBySearchKey?SearchKey={"FormId":"${kinds.purchaseOrder.formId}"}`,
    token,
  )
  // A copy of the purchase flow under the form of outsourcing. The empty id makes it a new flow
  // instead of a change to the one it was copied from.
  await erp('Audit/DesignFlow/Add', token, { ...flow, F_Id: '', FormId, FlowNick: '委外订单' })
  const drafts = 'PSIPurchase/PurchaseOrder/GetList?keyword={"PurchaseOrder_Status":"10000"}'
  const [{ rowId: F_Id }] = (await erp(drafts, token)).Data.list
  await erp('PSIPurchase/PurchaseOrder/Edit', token, { F_Id, PurchaseOrder_Type: orderTypes[type] })

  const doc = await open('', { ...purchaseOrder(kinds[page]), opened: () => F_Id })
  await doc.act('submit')
  // Looked up in the approver's own work list, which shows what the server has recorded and not
  // what the page believes.
  const { list } = (await erp(work, await login(approver))).Data
  expect(list.find((row: Row) => row.OrderAuditOrderId === F_Id)).toMatchObject({
    OrderAuditOrderType: expected,
    OrderAuditFlowNick: expected,
  })
})

test.each(['refused', 'withdrawn'])(
  'one that was %s is submitted again, and somebody is asked',
  async (how) => {
    const doc = await open('', { kind: kinds.otherIn })
    await doc.act('submit')
    const id = doc.record.F_Id!
    if (how === 'withdrawn') await doc.act('withdraw')
    else {
      await signIn(await login(approver))
      const his = await open(id)
      await vi.waitFor(() => expect(his.buttons.map((button) => button.text)).toContain('拒绝'))
      await his.act('refuse')
      await signIn(token)
    }
    const again = await open(id, { kind: kinds.otherIn })
    // The request for new records fails without reaching the server, and the fault stays to the
    // end. The maker must still see the bill as submitted, and the approver must still find it
    // waiting for him.
    net.faults.GenerateOrderAuditRecord = { errMsg: '断网' }
    await again.act('submit')
    await vi.waitFor(() => expect(again.buttons.map((button) => button.text)).toEqual(['撤回']))

    await signIn(await login(approver))
    const his = await open(id)
    await vi.waitFor(() => expect(his.buttons.map((button) => button.text)).toContain('同意'))
  },
)

test('one action at a time; a refusal and a lost network leave the page as it was', async () => {
  const doc = await open(await bill('10000'))
  doc.record.Remark = '改过'
  for (const [fault, text] of [
    [{ statusCode: 200, data: { Succeed: false, Message: '库存不足' } }, '库存不足'],
    [{ errMsg: '断网' }, '网络超时'],
  ] as [Answer, string][]) {
    // The flag is removed in each round, so finding it afterwards proves that this very failure
    // has set it.
    storage.remove('changeOrder')
    net.faults.Edit = fault
    // The three start together and the first one wins; the other two are dropped, not queued. Two
    // rounds therefore send 2 requests, and the pair of drafts further down adds one to make 3.
    await Promise.all([doc.act('submit'), doc.act('submit'), doc.act('draft')])
    expect([page.msgs.at(-1), doc.record.Remark, doc.facts.status]).toEqual([text, '改过', '10000'])
    expect(doc.buttons.map((button) => button.text)).toEqual(['删除', '暂存', '提交'])
    // what the list below shows may be the reason
    expect(storage.get('changeOrder')).toBe(true)
  }
  expect(net.sent).toHaveLength(2)

  net.faults = {}
  await Promise.all([doc.act('draft'), doc.act('draft')])
  expect([net.sent.length, page.msgs.at(-1), doc.record.Remark]).toEqual([3, '订单暂存成功', '改过'])
  expect(storage.get('changeOrder')).toBe(true)
})

test('an action waits for files on their way, and stays undone without them', async () => {
  const doc = await open(await bill('10000'))
  for (const arrived of [false, true]) {
    let end!: () => void
    // The executor of a promise runs at once, so `end` is set before it is called below. The
    // reason it rejects with becomes the first part of the message.
    doc.hold(new Promise<void>((resolve, reject) => (end = () => (arrived ? resolve() : reject('文件太大')))))
    const saving = doc.act('draft')
    // Gives the save time to go out in case it doesn't wait. Without this pause the empty list
    // below would prove nothing.
    await new Promise((resolve) => setTimeout(resolve, 20))
    expect([doc.running, net.sent]).toEqual(['draft', []])
    end()
    await saving
    expect([doc.running, net.sent.length]).toEqual([undefined, arrived ? 1 : 0])
    expect(page.msgs.at(-1)).toBe(arrived ? '订单暂存成功' : '文件太大，单据未保存')
  }
})

test.each([
  ['was taken', '11100', null, []],
  ["wasn't taken", '10000', '改过', ['Edit', 'GenerateOrderAuditRecord']],
])('after a submit without an answer, which %s, the document is looked at first', async (_name, ...row) => {
  const [StockBill_Status, Remark, sent] = row
  const id = await bill('10000')
  // A count bill with the audit of another kind, so the request for the approval records shows up
  // in `net.sent` after the edit.
  const doc = await open(id, { kind: { ...kinds.countBill, audit: kinds.otherIn.audit } })
  doc.record.Remark = '改过'
  net.faults.Edit = { errMsg: '断网' }
  await doc.act('submit')
  // Plays the server's side of the lost submit: 11100 as if it had been taken, 10000 as if it had
  // not. In the first case the page must show the stored bill, whose remark is null, and send
  // nothing; in the second it keeps the user's remark and sends the whole submit again.
  await erp('PSIInventory/StockBill/Edit', token, { F_Id: id, StockBill_Status })
  Object.assign(net, { faults: {}, sent: [] })
  await doc.act('submit')
  expect(net.sent.map(({ action }) => action)).toEqual(sent)
  expect([doc.facts.status, doc.record.Remark]).toEqual(['11100', Remark])
})

const asked = ['已有新的修改']
// The question is asked only if the other change differs from the user's own and the document can
// still be saved. One that is in approval or deleted by now is shown as it is, even to a user who
// would insist.
test.each<[string, object | undefined, boolean, object]>([
  ['leaves it to the user', { Remark: '他改的' }, false, { asked, there: '他改的', here: '我改的' }],
  ['saves where he insists', { Remark: '他改的' }, true, { asked, sent: 1, there: '我改的' }],
  ['asks nothing of the same change', { Remark: '我改的' }, false, { sent: 1 }],
  [
    'shows what is in approval by now',
    { StockBill_Status: '11100', Remark: '他改的' },
    true,
    { there: '他改的' },
  ],
  ['shows what was deleted', undefined, true, { there: undefined, here: '我改的', state: 'failed' }],
])('a save after somebody else has changed the document %s', async (_, change, agrees, result) => {
  const id = await bill('10000')
  const doc = await open(id)
  doc.record.Remark = '我改的'
  page.agrees = agrees
  await erp(`PSIInventory/StockBill/${change ? 'Edit' : 'Remove'}`, token, { F_Id: id, ...change })
  await doc.act('draft')
  const there = (await stored(id))?.Remark
  // Each row names just what differs from the defaults: no question, nothing sent, and the page
  // showing what is stored. `here: there` ties the two together unless a row says that the user's
  // own text stays.
  expect({
    asked: page.asked,
    sent: net.sent.length,
    there,
    here: doc.record.Remark,
    state: doc.state,
  }).toEqual({
    asked: [],
    sent: 0,
    there: '我改的',
    here: there,
    state: 'ready',
    ...result,
  })
  // the answer counts until there is another change
  if (agrees) await doc.act('draft')
  expect(page.asked).toHaveLength('asked' in result ? 1 : 0)
})

test('what was saved without an answer is nobody else’s change', async () => {
  const reports = 'Manufacture/Closure/GetList?keyword={"Closure_Status":"10000"}'
  const id: string = (await erp(reports, token)).Data.list[0].rowId
  const doc = await open('', { kind: kinds.completionReport, opened: () => id })
  doc.record.Remark = '我改的'
  net.faults.MultiEdit = { errMsg: '断网' }
  await doc.act('draft')
  // Sends the very data of the lost request past the fault, so it is stored while the page still
  // doesn't know. At the next draft the stored document differs from the one first read, but by
  // the user's own change, so no question may come.
  const { Succeed } = await erp('Manufacture/Closure/MultiEdit', token, net.sent[0]!.data)
  net.faults = {}
  doc.record.Remark = '又改了'
  await doc.act('draft')
  expect([Succeed, page.asked, page.msgs.at(-1)]).toEqual([true, [], '暂存成功'])
})

test.each<[Action, status: string, action: string, Answer, object]>([
  ['close', '11500', 'Close', { errMsg: '断网' }, { status: '11500', closed: true }],
  ['reverse', '11500', 'RollbackAudit', { errMsg: '断网' }, { status: '10000', closed: false }],
  [
    'remove',
    '10000',
    'Remove',
    { statusCode: 200, data: { Succeed: false, Message: '请稍后' } },
    { state: 'left' },
  ],
])(
  'what the server has done already is offered no more: %s',
  async (name, status, action, answer, result) => {
    const id = await bill(status)
    const doc = await open(id, { kind: kinds.materialRequisition })
    // Done on the server behind the page's back. The page's own attempt then fails, and it has to
    // find out from the server that the wish is already fulfilled instead of offering the same
    // action again.
    await erp(`PSIInventory/StockBill/${action}`, token, { F_Id: id })
    net.faults[action] = answer
    await doc.act(name)
    expect({ ...doc.facts, state: doc.state }).toMatchObject(result)
    if (doc.state === 'ready') expect(doc.buttons.map((button) => button.action)).not.toContain(name)
  },
)

test('a new document that was saved and could not be read again goes on as the same one', async () => {
  const doc = await open()
  // The add succeeds and only the reading after it fails. The id from the answer to the add has to
  // be kept, or the next draft would create a second bill; it must go out as an edit, and without
  // a question about somebody else's change.
  net.faults.GetStockBillOrderData = { errMsg: '断网' }
  await doc.act('draft')
  net.faults = {}
  await doc.act('draft')
  expect([net.sent.map(({ action }) => action), page.asked]).toEqual([['Add', 'Edit'], []])
  expect((await erp(`${list}?keyword={"StockBill_Id":"${doc.record.F_Id}"}`, token)).Data.list).toHaveLength(
    1,
  )
})

test('a new document that was submitted is read again where a part of it is missing, and not begun anew', async () => {
  const doc = await open()
  net.faults.GetOrderAuditEntity = { errMsg: '断网' }
  await doc.act('submit')
  await vi.waitFor(() => expect(doc.missing).toEqual({ 审批状态: '网络超时' }))
  net.faults = {}
  const { F_Id } = doc.record
  // The query still has an empty id, as the mocked `setQuery` does nothing. Starting again must
  // therefore go by the id of the saved record, or it would run `create` and begin a new document.
  await doc.start()
  expect([doc.record.F_Id, doc.missing]).toEqual([F_Id, {}])
})

test.each<[string, Answer]>([
  ['whose answer was lost', { statusCode: 504, data: 'Gateway Time-out' }],
  ['that was accepted without a name', { statusCode: 200, data: { Succeed: true, Data: null } }],
])('a new document %s is sent again only when the user insists', async (_name, answer) => {
  // `confirm` is a step of the submit and not of the drafts, so it is the submit below during
  // which the page closes. The question that would follow is then skipped, and with no answer to
  // it nothing is sent, although `agrees` is true.
  const doc = await open('', { confirm: async () => void (page.closed = true) })
  net.faults.Add = answer
  await doc.act('draft')
  net.faults = {}
  page.agrees = false
  await doc.act('draft')
  expect([net.sent.length, doc.buttons.length]).toEqual([1, 2])
  page.agrees = true
  // nobody asks him once he has left
  await doc.act('submit')
  expect([net.sent.length, page.toasts]).toEqual([1, ['调拨单：可能已经保存，请到列表中核对']])
  page.closed = false
  await doc.act('draft')
  // The repeated add has brought an id, which ends the doubt: this draft is an edit and asks
  // nothing.
  await doc.act('draft')
  expect(net.sent.map(({ action }) => action)).toEqual(['Add', 'Add', 'Edit'])
})

test('a number that got no answer is asked for once more, and no document is saved without it', async () => {
  net.faults.GetNext = { errMsg: '断网' }
  const doc = await open('', { kind: kinds.otherIn })
  await doc.act('draft')
  expect([net.sent, page.msgs]).toEqual([[], ['单据编号读取失败：网络超时', '网络超时，单据未保存']])
  net.faults = {}
  await doc.act('draft')
  // One request as the page opened and one for each of the two drafts. A draft without a number
  // asks again before it saves.
  expect(net.asked.filter((action) => action === 'GetNext')).toHaveLength(3)
  expect(net.sent[0]!.data.StockBill_Name).toMatch(/^QR\d{10}$/)
})

test('a document that a message names and that is not there may be one of another company', async () => {
  handOver('fromMessage', true)
  // The two pages open one after the other, and the first takes the hand-off. The hint about
  // another company therefore belongs to the page that the message opened and not to the next one.
  const [named, other] = [await open('gone'), await open('gone')]
  expect([named.failure, other.failure]).toEqual(['单据不存在，可能属于您的其他企业', '单据不存在'])
})

test('a document that fails to load offers nothing', async () => {
  net.faults.GetStockBillOrderData = { statusCode: 200, data: { Succeed: false, Message: '无权查看' } }
  const doc = await open(await bill('10000'))
  expect([doc.state, doc.failure, doc.editable, doc.buttons]).toEqual(['failed', '无权查看', false, []])
  // The action is called although no button offers it: a failed page has to refuse by itself.
  await doc.act('submit')
  expect(net.sent).toEqual([])
})

test('what nobody can save opens without the files that were refused, and says so', async () => {
  net.faults.GetListByObject = { statusCode: 200, data: { Succeed: false, Message: '服务忙' } }
  const found = []
  // The first bill can't be saved, so it opens and names the files as missing. The second is a
  // draft that could be saved, so the same refusal keeps it from opening at all.
  for (const status of ['11100', '10000']) {
    const doc = await open(await bill(status), { filesApart: 'SystemManager' })
    found.push([doc.state, doc.failure, doc.missing])
  }
  expect(found).toEqual([
    ['ready', '', { 附件: '服务忙' }],
    ['failed', '服务忙', {}],
  ])
})

test('an approver whose part could not be read is told, and finds his buttons at the next try', async () => {
  const id = await bill('11100')
  await signIn(await login(approver))
  net.faults.GetOrderAuditEntity = { errMsg: '断网' }
  const doc = await open(id)
  const agree = () => doc.buttons.some(({ action }) => action === 'agree')
  await vi.waitFor(() => expect([doc.missing, agree()]).toEqual([{ 审批状态: '网络超时' }, false]))
  net.faults = {}
  // Not awaited, since the wait below covers both the reload and the approval part that arrives
  // with it.
  void doc.start()
  await vi.waitFor(() => expect([doc.missing, agree()]).toEqual([{}, true]))
})

test('what a new document is made from is taken at once, and is there for another try', async () => {
  handOver('applyOrder', [{ rowId: 'a' }])
  const tries: unknown[] = []
  // By the time `create` runs, the page has taken the hand-off out of the store, which is why
  // `takeHandOff` finds undefined. The page keeps its own copy and gives it to each run, so the
  // second try gets the same rows although the first one threw.
  const create: DocumentOptions['create'] = async (_query, { applyOrder }) => {
    tries.push(takeHandOff('applyOrder'), applyOrder)
    throw '服务忙'
  }
  const doc = await open('', { kind: kinds.purchaseOrder, create })
  await doc.start()
  expect(tries).toEqual([undefined, [{ rowId: 'a' }], undefined, [{ rowId: 'a' }]])
})

test('nobody decides without a decision that waits', async () => {
  const doc = await open(await bill('11100'))
  // the maker has no say, whatever a page may offer
  await doc.act('agree')
  expect([net.sent, page.msgs.at(-1)]).toEqual([[], '此单据没有等待您处理的审批'])
})

test('who was sent work back decides on it', async () => {
  const id = await bill('11100')
  await signIn(await login(approver))
  const doc = await open(id)
  await vi.waitFor(() => expect(doc.buttons.map(({ action }) => action)).toContain('agree'))
  // The real entity with just the result changed, so the approver's other data stays valid for the
  // decision that follows.
  const Data = { ...doc.approval.entity, OrderAudit_ApproverResult: 4 }
  net.faults.GetOrderAuditEntity = { statusCode: 200, data: { Succeed: true, Data } }
  await doc.act('agree')
  expect([net.sent.length, (await stored(id)).StockBill_Status]).toEqual([1, '11500'])
})

test.each<[keyof typeof kinds, amount: string, lost: string, place: number, maker?: string]>([
  ['salesOrder', 'SalesOrderEntry_Quantity', 'GetSalesOrderData', 2, approver],
  ['purchaseOrder', 'PurchaseOrderEntry_Quantity', 'GetPurchaseOrderData', 1],
  ['purchaseApply', 'PurchaseApplyEntry_Quantity', 'GetOrderAuditEntity', 1],
  ['payment', 'PaymentEntry_ReceiveAmount', 'GetOrderAuditEntity', 2, '13800000003'],
  ['transfer', 'StockBillEntry_Quantity', 'GetOrderAuditRecordByOrderId', 1],
])(
  'nobody agrees to what he has not seen, whichever answer is lost: %s, %s, %s %i',
  async (name, amount, lost, place, maker) => {
    const kind: DocumentKind = kinds[name]
    const type = kind.audit?.type ?? kind.title
    await signIn(await login(approver))
    const { list } = (await erp(work, await login(approver))).Data
    const row = list.find((one: Record<string, string>) => one.OrderAuditOrderType === type)
    const OrderId: string = row.OrderAuditOrderId
    const doc = await open('', { kind, opened: () => OrderId })
    const [line] = doc.record.Details!
    // Gives 0 when nothing was sent, otherwise the amount that was on the page before the tap. It
    // is read first because the action itself may refresh the page.
    const agree = async () => {
      await vi.waitFor(() => expect(doc.buttons.map(({ action }) => action)).toContain('agree'))
      const shown = doc.record.Details![0]![amount]
      await doc.act('agree')
      return net.sent.splice(0).length && shown
    }

    // its maker takes it back while the dialog is open, and asks for more
    const changed = Number(line![amount]) + 7
    page.writes = async () => {
      // Removes itself, so the document changes during the first try only and the later ones meet
      // a settled state.
      page.writes = undefined
      const ask = async (action: string, name: string, values: object) =>
        erp(`Audit/OrderAudit/${action}?${name}=${JSON.stringify(values)}`, await login(maker), {})
      await ask('WithdrawOrder', 'WithdrawOrderEntity', { OrderId })
      const Details = [{ ...line, [amount]: changed }, ...doc.record.Details!.slice(1)]
      const body = { F_Id: OrderId, [`${kind.prefix}_Status`]: '11100', Details }
      // `addressOf` gives the path with its leading 'api/', which `erp` does without; these are
      // the four characters cut off.
      await erp(addressOf(kind, 'Edit').slice(4), await login(maker), body)
      const order = { FormId: kind.formId, OrderId, OrderType: type }
      await ask('GenerateOrderAuditRecord', 'GenerateOrderEntity', order)
      // Set last, so the count starts with the page's own requests after the change. `place`
      // chooses which of them fails, and with it the part of the refresh that goes missing.
      net.lost = [lost, place]
    }
    const tries = [await agree(), await agree()]
    if (!tries[1]) tries.push(await agree())
    // With 10 on the page at first, `changed` is 17, and the tries must be 0 and 17, or 0, 0 and
    // 17 where the lost answer costs one more. An agreement while 10 was still shown would put 10
    // into the list and fail here.
    expect(tries).toEqual([...Array(tries.length - 1).fill(0), changed])
    // A count of 0 proves that the chosen answer was really lost; otherwise the case would pass
    // without having tested it.
    expect([net.lost[1], page.msgs.join()]).toEqual([0, expect.stringContaining('单据已重新提交，现已刷新')])
  },
)

test.each([
  ['read', 8, undefined],
  ['kept when it cannot be read', 7.1385, { errMsg: '断网' }],
])('the exchange rate is %s as a document opens', async (_, rate, fault) => {
  resetState()
  // Loads the list with the old rate before the server's rate is changed to 8. The page must
  // therefore read it again to get 8, and falls back on the 7.1385 loaded here when that reading
  // fails.
  const dollar = (await baseList('currencyList')).find(({ label }) => label === '美元')!
  await erp('PSIBase/Currency/Edit', token, { F_Id: dollar.value, Currency_ExRate: 8 })
  if (fault) net.faults.GetCurrencyListToSelectList = fault
  const doc = await open('', { kind: kinds.purchaseOrder, lists: ['currencyList'] })
  const supplier = { rowId: 's1', Name: '', Nick: 'KORVEK', Currency: dollar.value }
  await applySupplier(doc.record, supplier, 'PurchaseOrder')
  expect(doc.record.PurchaseOrder_ExRate).toBe(rate)
})

test('a new document opens while the exchange rates are on their way', async () => {
  const dollar = (await baseList('currencyList')).find(({ label }) => label === '美元')!.value
  // A promise that never settles: if the page waited for the rates, it would stay in 'loading' and
  // `open` would time out.
  net.faults.GetCurrencyListToSelectList = new Promise(() => {})
  const create = () => ownCurrencyTerms('PurchaseOrder')
  const doc = await open('', { kind: kinds.purchaseOrder, lists: ['currencyList'], create })
  expect(doc.record.CurrencyNick).toBe('人民币')
  // so does a bill at the rate of its order
  const ordered = { StockBillEntry_Currency: dollar, StockBillEntry_ExRate: 7.5 }
  expect(await currencyOf([ordered])).toMatchObject({ CurrencyNick: '美元', StockBill_ExRate: 7.5 })
})

test('a bill stays in the currency of its order for who may not see the others', async () => {
  // Drops the lists that earlier tests have loaded, so the refusal below is really met and not
  // hidden by a kept list.
  resetState()
  net.faults.GetCurrencyListToSelectList = {
    statusCode: 200,
    data: { Succeed: false, Message: '您没有查看权限' },
  }
  // The line brings both currency and rate, so the refused list isn't needed. Without the rate the
  // list is the one source left, and its refusal has to come through instead of an invented rate.
  const terms = await currencyOf([{ StockBillEntry_Currency: 'usd', StockBillEntry_ExRate: 7.5 }])
  expect(terms).toMatchObject({ StockBill_Currency: 'usd', StockBill_ExRate: 7.5 })
  // nobody can guess a rate
  await expect(currencyOf([{ StockBillEntry_Currency: 'usd' }])).rejects.toBe('您没有查看权限')
})
