// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { toastState } from '@/host/messages'
import { storage, type HttpRequest } from '@/platform'
import { ask, erp, login } from '../../../../server/testing'
import { ConvertControlDataToPrint } from './ControlEventTable'
import { controlsOf, type FormDesignNode } from './formTree'
import { useDesignedForm } from './useDesignedForm'

type Fault = 'lost' | { statusCode: number; data: unknown } | { errMsg: string }
/**
 * Hoisted above the imports, because the mock of '@/host' uses `page` and `window.platform` has to
 * be there before the modules load. For the same reason `request` imports the server only when it
 * is called.
 */
const { net, page } = vi.hoisted(() => {
  const net = {
    /** By the end of the path; what is "lost" has reached the server. */
    faults: {} as Record<string, Fault>,
    sent: [] as { action: string; data: Record<string, string> }[],
    /** The answer to so many requests of an action from now on is lost: the last of them. */
    lost: ['', 0] as [action: string, place: number],
  }
  // A POST is noted first, even one that then fails. After that a request can fail in three ways:
  // cut off by `net.lost` before the server sees it, answered by a fault object in the server's
  // place, or, with 'lost', carried out by the server while the caller gets only an error.
  const request = async (question: HttpRequest) => {
    const { answerApp } = await import('../../../../server/testing')
    const action = new URL(question.url).pathname.split('/').at(-1)!
    if (question.method === 'POST') net.sent.push({ action, data: question.data as Record<string, string> })
    // Counts down on its own action alone and rests at 0: with ['GetEntity', 2] the first
    // GetEntity passes, the second fails and the third passes again.
    if (net.lost[0] === action && net.lost[1] && !--net.lost[1]) return { errMsg: '断网' }
    const fault = net.faults[action]
    if (fault && fault !== 'lost') return fault
    const answer = await answerApp(question)
    return fault ? { errMsg: '超时' } : answer
  }
  window.platform = { http: { request } }
  const page = {
    query: {} as Record<string, string>,
    msgs: [] as string[],
    /** What the user answers to questions, and what they say. */
    agrees: true,
    asked: '',
    /** Happens while he writes. */
    writes: undefined as (() => Promise<unknown>) | undefined,
    showMsg: (text: string) => void page.msgs.push(text),
    title: '表单',
    closed: false,
    /** His session is over: the login page lies above. */
    isLoginOpen: false,
  }
  return { net, page }
})
vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  usePage: () => page,
  whileCovered: (_: string, work: () => unknown) => work(),
  setQuery() {},
  onPageShow() {},
  onPageUnload() {},
  goBack: vi.fn(),
  isOpen: () => page.isLoginOpen,
  /** Somebody else logs in there. */
  shownAgain: async () => void (page.closed = true),
  async ask({ text = '', onOk }: { text?: string; onOk?(): unknown }) {
    page.asked = text
    return page.agrees && (await onOk?.()) !== false
  },
  // `page.writes` is done before the text is handed over, so what it changes on the server falls
  // between the opening of the question and the decision.
  async askText({ onOk }: { onOk(text: string): unknown }) {
    await page.writes?.()
    await onOk('好')
  },
}))

const design = 'design-1'
const approver = '13800000002'
const token = await login()
const steps = [
  { StepId: 's1', StepNick: '申请', StepIsStart: true, StepAuthUser: [], StepFieldPowers: '{}' },
  { StepId: 's2', StepNick: '审批', StepIsEnd: true, StepAuthUser: [] as object[] },
]

/**
 * Makes somebody the current user of the app, without a name the maker of the forms, and gives his
 * id. The storage is emptied before the new token and user go in, so nothing of the last user
 * stays.
 */
async function be(name?: string) {
  const token = await login(name)
  const { Data } = await erp('SystemManager/User/GetUserInfo?UserBook=HT2103', token)
  storage.clear()
  storage.set('uToken', token)
  storage.set('erpUserInfo', JSON.stringify(Data))
  return Data.UserInfo.UserId as string
}

// The approver logs in first because his id belongs in the flow; the second login leaves the maker
// as the current user. `net.lost` and `page.writes` are not reset, so a test that sets them has to
// use them up.
beforeEach(async () => {
  steps[1]!.StepAuthUser = [{ UserId: await be(approver), UserNick: '周伟' }]
  await be()
  Object.assign(net, { faults: {}, sent: [] })
  Object.assign(page, { closed: false, isLoginOpen: false, msgs: [], agrees: true })
  await haveFlow(steps)
})

/**
 * The reset comes first, so a test with a flow of its own calls this before `open`, which adds the
 * design.
 */
async function haveFlow(FlowSteps: object[]) {
  await ask('/stand-in/reset', { body: {} })
  const rows = [{ FormId: design, FlowNick: '用车', FlowSteps }]
  await ask('/stand-in/fill', { body: { entity: 'DesignFlow', rows } })
}

/** The page of a form with this design, or with that id. */
async function open(what: FormDesignNode[] | string) {
  // An array is a new design, which is put on the server and opened by its id; a text is the id of
  // a stored form. The query must be set before useDesignedForm is called. Waiting for any state
  // but 'loading' lets the tests of failed loading go on as well.
  const isNew = typeof what !== 'string'
  const row = { F_Id: design, DesignForm_Nick: '用车单', DesignForm_Json: JSON.stringify(what) }
  if (isNew) await ask('/stand-in/fill', { body: { entity: 'DesignForm', rows: [row] } })
  page.query = isNew ? { id: design, mode: 'view' } : { id: what, mode: 'use' }
  const { form, context } = useDesignedForm()
  await vi.waitFor(() => expect(form.state).not.toBe('loading'))
  // Searches the tree anew at each call, so it finds the present node even after the form was
  // refreshed.
  const at = (id: unknown) => [...controlsOf(form.tree)].find((node) => node.id === id)!
  return { form, context, at, set: (id: unknown, value: unknown) => context.write(at(id), value) }
}

const stored = async (id: string) => (await erp(`OA/FormData/GetEntity?keyValue=${id}`, token)).Data
const count = async () => (await erp('Audit/FormData/GetList', token)).Data.pagination.Total
const refused = (Message: string) => ({ statusCode: 200, data: { Succeed: false, Message } })

test('a stored form comes out as it went in, but for the values', async () => {
  const source = '/api/SystemManager/Department/GetWorkshopToSelectedItem'
  const cell = { type: 'Input', props: { name: 'goods' }, dataIndex: 'goods' }
  const placeholder = { type: 'relative', target: 'disabled', true: '', false: '请输入' } as never
  const old = { name: '旧.pdf', type: '.pdf', uid: 'f1', url: '/f1', F_Id: 'f1' }
  const added = { name: '新.png', type: '.png', uid: 'f2', url: '/f2', F_Id: 'f2' }
  const before: FormDesignNode[] = [
    { id: 'f', pId: 'root', type: 'Form', props: { theme: { dark: null } }, printSetting: { type: 'form' } },
    {
      id: 1,
      pId: 'f',
      type: 'Input',
      props: { placeholder },
      FieldDecoratorOptions: { rules: [{ max: 9 }] } as object,
    },
    { pId: 'f', type: 'Switch', props: {} },
    {
      id: 2,
      pId: 'f',
      type: 'InputNumber',
      EventType: 'InputAmount',
      needFieldDecorator: true,
      props: { afterNodeVisible: true },
      afterNode: [{ id: 3, type: 'pre', props: { content: '大写' } }],
    },
    {
      id: 4,
      pId: 'f',
      type: 'RJSelect',
      EventType: 'RJSelect',
      dynamicData: { initDynamicDataPath: source, InitStart: true },
    },
    { id: 5, pId: 'f', type: 'RJImgUploader', props: { value: [old] } },
    { id: 6, pId: 'f', type: 'RJImgUploader' },
    { id: 7, pId: 'f', type: 'Input', hasDelete: true, props: { value: '删' } },
    {
      id: 8,
      pId: 'f',
      type: 'Table',
      props: { columns: [{ title: '货物', childrens: [{ childrens: [cell] }] }] },
    },
  ]
  const { form, context, at, set } = await open(before)
  // The Switch came without an id, so the one it was given is read from the tree, to write to it
  // and to find it in what is stored.
  const unnamed = form.tree[0]!.childrens![1]!.id
  const choices = (await context.lists.load(source)) as { value: string }[]
  set(1, '第一次')
  set(1, '"引号" & 100%')
  set(unnamed, true)
  set(2, '1050.2')
  set(4, choices[0]!.value)
  set(6, [added])
  // A new row gets the number of rows as its key: 0, 1 and 2, then, with the middle one gone, 2
  // for the row that follows. The stored rows therefore have the keys 0, 2 and 2.
  context.addRow(at(8))
  context.addRow(at(8))
  context.addRow(at(8))
  at(8).props!.dataSource!.forEach((row, place) => (row.goods = `货 ${place}`))
  context.removeRow(at(8), 1)
  context.addRow(at(8))
  await form.act('draft')

  const { FormData_Json, FormData_Data, Attachment } = await stored(form.record.F_Id!)
  // A written value is stored in two places, in the props and as the initial value.
  const entered = (value: unknown) => ({ props: { value }, FieldDecoratorOptions: { initialValue: value } })
  const rows = [{ key: 0, goods: '货 0' }, { key: 2, goods: '货 2' }, { key: 2 }]
  const workshop = entered(choices[0]!.value)
  const kept: FormDesignNode[] = JSON.parse(JSON.stringify(before), (name, part) =>
    name === 'pId' ? undefined : part,
  )
  const [top, input, , amount, , , , gone, table] = kept
  // What nobody touched stays as designed: the control marked `hasDelete` is still there, and the
  // uploader with the old file gets no initial value. The loaded list is stored with the select,
  // whose `InitStart` is turned off, and the text behind the amount has followed 1050.2 into
  // capitals.
  expect(JSON.parse(FormData_Json)).toEqual([
    {
      ...top,
      childrens: [
        {
          ...input,
          props: { placeholder, value: '"引号" & 100%' },
          FieldDecoratorOptions: { rules: [{ max: 9 }], initialValue: '"引号" & 100%' },
        },
        { id: unnamed, type: 'Switch', ...entered(true) },
        {
          ...amount,
          ...entered('1050.2'),
          props: { afterNodeVisible: true, value: '1050.2' },
          afterNode: [{ id: 3, type: 'pre', props: { content: '大写壹仟零伍拾元贰角' } }],
        },
        {
          id: 4,
          type: 'RJSelect',
          EventType: 'RJSelect',
          dynamicData: { initDynamicDataPath: source, InitStart: false },
          ...workshop,
          props: { ...workshop.props, initDynamicDataPath: source, selectData: choices },
        },
        { id: 5, type: 'RJImgUploader', props: { value: [old] } },
        {
          id: 6,
          type: 'RJImgUploader',
          props: { value: [added] },
          FieldDecoratorOptions: { initialValue: [added], valuePropName: 'defaultValue' },
        },
        gone,
        { ...table, props: { ...table!.props, dataSource: rows } },
      ],
    },
  ])
  // Of the controls only the table has its rows here, while the attachments take in the files of
  // both uploaders, that of the design too.
  expect(JSON.parse(FormData_Data)).toEqual([{ id: 8, value: rows }])
  expect(Attachment).toEqual([old, added])

  const again = await open(form.record.F_Id!)
  // Compared as text, so opening a stored form may not even change the order of its properties.
  expect(JSON.stringify(again.form.tree)).toBe(FormData_Json)
})

const plain = (): FormDesignNode[] => [
  { id: 'f', type: 'Form', childrens: [{ id: 1, type: 'Input', props: { name: 'a' } }] },
]

test('however often a new form is sent, there is one; its way through the flow can be made up for', async () => {
  const before = await count()
  const { form, set } = await open(plain())
  const last = () => page.msgs.at(-1)
  const submit = async (text: string, faults: typeof net.faults) => {
    net.faults = faults
    set(1, text)
    // Both calls start before either has an answer, like a double tap, and must not make two
    // forms.
    await Promise.all([form.act('submit'), form.act('submit')])
    net.faults = {}
  }
  // Refused, the form doesn't exist yet and the count stays. Lost, it was created although the
  // page saw an error, so each later round has to change that one: the count remains one more to
  // the end.
  await submit('一', { Add: refused('表单已停用') })
  expect([last(), await count()]).toEqual(['表单已停用', before])
  await submit('二', { Add: 'lost' })
  expect([last(), await count()]).toEqual(['网络超时', before + 1])
  // The form gets saved but its flow is refused. He declines the question, and the buttons remain
  // those of a draft until the fourth round makes the flow.
  page.agrees = false
  await submit('三', { GenerateOrderAuditRecord: refused('服务忙') })
  expect(page.asked).toMatch(/已保存.*没有创建：服务忙/)
  page.agrees = true
  expect(form.buttons.map(({ text }) => text)).toEqual(['暂存', '提交', '删除'])
  await submit('四', {})
  expect([last(), await count()]).toEqual(['审批流创建成功', before + 1])
  expect(form.buttons.map(({ text }) => text)).toEqual(['撤回'])
  expect((await stored(form.record.F_Id!)).FormData_Json).toContain('"value":"四"')
})

test.each(['closed', 'isLoginOpen'] as const)(
  'of a form that nobody finds its maker hears once more where he has left it, and nobody who logs in after him: %s',
  async (state) => {
    const { form } = await open(plain())
    net.faults = {
      // The getter runs when the request for the flow arrives, so the page is closed or covered
      // while the answer is still on its way.
      get GenerateOrderAuditRecord() {
        page[state] = true
        return refused('服务忙')
      },
    }
    page.agrees = false
    toastState.text = ''
    await form.act('submit')
    // With the login page above, it is `shownAgain` that closes the form, as somebody else has
    // logged in; he must not find the message in the toast.
    expect([page.closed, toastState.text.includes(page.asked)]).toEqual([true, state === 'closed'])
  },
)

test.each([true, false])(
  'a flow without an answer is begun once; the server has heard of it: %s',
  async (isHeard) => {
    const { form } = await open(plain())
    await form.act('draft')
    net.sent = []
    // 'lost' lets the server make the flow and drops the answer, so a second request would be one
    // too many; `net.lost` stops the request before the server, and it has to be sent again. Edit
    // comes first in both, as the draft already exists.
    if (isHeard) net.faults = { GenerateOrderAuditRecord: 'lost' }
    else net.lost = ['GenerateOrderAuditRecord', 1]
    await form.act('submit')
    const sent = ['Edit', 'GenerateOrderAuditRecord', 'GenerateOrderAuditRecord']
    expect(net.sent.map(({ action }) => action)).toEqual(sent.slice(0, isHeard ? 2 : 3))
    expect([page.msgs.at(-1), form.buttons.map(({ text }) => text)]).toEqual(['审批流创建成功', ['撤回']])
  },
)

test('a form with several nodes on top is there again once it was stored', async () => {
  const input = { type: 'Input', props: {} }
  const { form, set } = await open([
    { id: 'f', pId: 'root', type: 'Form' },
    { id: 1, pId: 'f', ...input },
    { id: 'g', pId: 'root', type: 'Form' },
    { id: 2, pId: 'g', ...input },
  ])
  set(1, '甲')
  set(2, '乙')
  await form.act('draft')
  const again = await open(form.record.F_Id!)
  expect(again.form.tree).toEqual(form.tree)
  await again.form.act('submit')
  expect(again.form.buttons.map(({ text }) => text)).toEqual(['撤回'])
})

test.each<[string, typeof net.faults]>([
  ['a refused flow', { GetFlowEntityBySearchKey: refused('没有权限') }],
  ['a lost flow', { GetFlowEntityBySearchKey: 'lost' }],
  ['a lost design', { GetEntity: 'lost' }],
  [
    'a broken design',
    { GetEntity: { statusCode: 200, data: { Succeed: true, Data: { DesignForm_Json: '[{' } } } },
  ],
])('after %s nothing is sent, and the page says why', async (_name, faults) => {
  // Set before `open`, because the flow and the design are fetched while the form loads.
  net.faults = faults
  const { form } = await open(plain())
  for (const action of ['draft', 'submit'] as const) {
    page.msgs = []
    await form.act(action)
    expect(page.msgs.join()).toMatch(/失败|超时/)
  }
  expect(net.sent).toEqual([])
})

test('a form that nobody has to approve is approved at once; without its approval records it is for reading', async () => {
  await haveFlow([steps[0]!])
  const { form } = await open(plain())
  await form.act('draft')
  // Hits only the second opening: the form is shown, but with no button at all.
  net.faults = { GetOrderAuditRecordByOrderId: refused('服务忙') }
  const again = await open(form.record.F_Id!)
  expect([again.form.state, again.form.tree.length, again.form.buttons]).toEqual(['ready', 1, []])
  net.faults = {}
  // With the start step alone nobody is left to approve, so submitting leads straight to the
  // status that an agreement brings in the tests below.
  await form.act('submit')
  expect(form.record.FormData_Status).toBe('11500')
})

test('of two phones with the same draft the second asks before it saves, and none saves what was submitted', async () => {
  const { form, set } = await open(plain())
  await form.act('draft')
  const other = await open(form.record.F_Id!)
  const value = async () =>
    JSON.parse((await stored(form.record.F_Id!)).FormData_Json)[0].childrens[0].props.value
  set(1, '甲')
  page.agrees = false
  // The server's form hasn't changed since this phone saved it, so it saves without a question,
  // even though the answer would be no. The other phone is asked, and the no leaves 甲 on the
  // server and 乙 on its own screen.
  await form.act('draft')
  other.set(1, '乙')
  await other.form.act('draft')
  expect([await value(), other.at(1).props!.value]).toEqual(['甲', '乙'])
  page.agrees = true
  await other.form.act('submit')
  expect(await value()).toBe('乙')

  // The first phone still shows a draft. Its save must post nothing and bring the submitted form
  // to the screen instead, with the button to withdraw it.
  net.sent = []
  await form.act('draft')
  expect([net.sent, page.msgs.at(-1)]).toEqual([[], '表单已提交，现已刷新，请核对'])
  expect(form.buttons.map(({ text }) => text)).toEqual(['撤回'])
})

test("an approver's entries are saved before his agreement; a refusal of either stops it", async () => {
  const { form } = await open(plain())
  await form.act('submit')
  await be(approver)
  const own = await open(form.record.F_Id!)
  own.set(1, '补充')
  net.sent = []
  net.faults = { Edit: refused('表单已锁定') }
  await own.form.act('agree')
  expect([page.msgs.at(-1), net.sent.length]).toEqual(['表单已锁定', 1])
  net.faults = { Edit: 'lost' }
  await own.form.act('agree')
  // `splice` counts what came after the first request and takes it away, so the list is down to
  // one again. The server has the entries by now, but without its answer no decision may follow.
  expect([page.msgs.at(-1), net.sent.splice(1).length]).toEqual(['网络超时', 1])
  net.faults = {}
  await own.form.act('agree')
  // The two requests of the last attempt, told apart by their fields: the saved form with its
  // status, then the decision.
  expect(net.sent.slice(1).map(({ data }) => data.FormData_Status ?? data.OrderAudit_ApproverResult)).toEqual(
    ['11100', 1],
  )
  await own.form.act('agree')
  expect([page.msgs.at(-1), net.sent.length]).toEqual(['此单据没有等待您处理的审批', 3])
  const record = await stored(form.record.F_Id!)
  expect([record.FormData_Status, JSON.parse(record.FormData_Json)[0].childrens[0].props.value]).toEqual([
    '11500',
    '补充',
  ])
})

test('a decision whose answer alone was lost is told as taken', async () => {
  const { form } = await open(plain())
  await form.act('submit')
  await be(approver)
  const his = await open(form.record.F_Id!)
  // He entered nothing, so the lost answer is that of the decision, whose path ends in Edit as
  // well. The server has taken it, and the page has to find that out instead of reporting a
  // failure.
  net.faults = { Edit: 'lost' }
  await his.form.act('agree')
  expect([page.msgs.at(-1), his.form.record.FormData_Status]).toEqual(['您已审批成功', '11500'])
})

/** Its maker takes it back and asks for more, or another approver of the same step enters it. */
const changes = {
  // The last login gives the app back to the approver, whose open page goes on after this.
  async maker(id: string) {
    await be()
    await (await open(id)).form.act('withdraw')
    const own = await open(id)
    own.set(1, '86000')
    await own.form.act('submit')
    await be(approver)
  },
  // Goes to the server with a token of its own and leaves the current user alone. The amount is
  // replaced wherever it stands, so both places of the value change together.
  async colleague(id: string, amount = '86000') {
    const { FormData_Json } = await stored(id)
    const body = { F_Id: id, FormData_Json: FormData_Json.replaceAll('8600.50', amount) }
    await erp('Audit/FormData/Edit', await login('13800000003'), body)
  },
  eraser: (id: string) => changes.colleague(id, ''),
  /** The same values in another text. */
  async nobody(id: string) {
    const FormData_Json = JSON.stringify(JSON.parse((await stored(id)).FormData_Json), null, 1)
    await erp('Audit/FormData/Edit', await login(approver), { F_Id: id, FormData_Json })
  },
}
test.each<[who: keyof typeof changes, action: 'agree' | 'refuse', lost: string, place: number, own?: string]>(
  [
    ['maker', 'agree', 'GetEntity', 1],
    ['maker', 'agree', 'GetEntity', 2, '补充'],
    ['maker', 'refuse', 'GetOrderAuditEntity', 2],
    ['colleague', 'agree', 'GetEntity', 2],
    ['colleague', 'refuse', 'GetOrderAuditEntity', 1, '补充'],
    ['eraser', 'agree', '', 0],
    ['nobody', 'agree', '', 0],
    ['nobody', 'refuse', '', 0, '补充'],
  ],
)(
  'what %s changes while an approver writes is on his screen before he can %s; %s %i is lost',
  async (who, action, lost, place, own) => {
    const StepAuthUser = [...steps[1]!.StepAuthUser, { UserId: await be('13800000003') }]
    await haveFlow([steps[0]!, { ...steps[1], StepAuthUser }])
    await be()
    const { form, set } = await open([
      { id: 'f', type: 'Form', childrens: [1, 2].map((id) => ({ id, type: 'Input', props: {} })) },
    ])
    set(1, '8600.50')
    await form.act('submit')
    const id = form.record.F_Id!
    await be(approver)
    const his = await open(id)
    if (own) his.set(2, own)

    // Unset first, so the change happens once and a repeated attempt meets a form at rest. The
    // requests, the loss and the messages are set after it, so that its own requests don't count.
    page.writes = async () => {
      page.writes = undefined
      await changes[who](id)
      Object.assign(net, { sent: [], lost: [lost, place] })
      page.msgs = []
    }
    const decided = () => net.sent.some(({ data }) => 'OrderAudit_ApproverResult' in data)
    const seen = []
    // Each turn notes what the field shows just before he acts, so the last entry is what he had
    // before him when the decision went out. The limit of five ends the loop where he never gets
    // to decide.
    do {
      seen.push(his.at(1).props!.value)
      await his.form.act(action)
    } while (!decided() && seen.length < 5)

    const isSame = who === 'nobody'
    const there = { nobody: '8600.50', eraser: '' }[who as string] ?? '86000'
    expect([seen.at(-1), seen.length > 1]).toEqual([there, !isSame])
    const [{ childrens }] = JSON.parse((await stored(id)).FormData_Json)
    const values = childrens.map(({ props }: FormDesignNode) => props!.value)
    // His own entry is stored only where the values were still the same; otherwise the refreshed
    // form replaces it, and the message has to say so.
    expect(values).toEqual([seen.at(-1), isSame ? own : undefined])
    expect(page.msgs.join().includes('您填写的内容未保留')).toBe(!isSame && !!own)
  },
)

/**
 * 'm' is found by its key and 5 by its value, but the text '5' equals neither the number nor a key
 * and is printed as it is.
 */
const selectData = [
  { key: 'k', value: 5, label: '五' },
  { key: 'm', value: '6', label: '六' },
]
const treeData = [{ key: 'a', title: '甲', children: [{ key: 'b', value: 'B', title: '乙' }] }]
test.each<[EventType: string, value: unknown, printed: unknown, props?: object]>([
  ['InputNumber', 0, 0],
  ['TextArea', undefined, ''],
  ['DateRangePicker', ['2024-05-01', '2024-05-03'], '2024-05-01  ~  2024-05-03'],
  ['RJSelect', 5, '五', { selectData }],
  ['RJSelect', 'm', '六', { selectData }],
  ['RJSelect', '5', '5', { selectData }],
  ['TreeSelect', ['B', 'x', 'a'], '乙 , x , 甲', { treeData }],
  ['TreeSelect', 'b', '乙', { treeData }],
  ['Switch', false, '否', { checkedChildren: '是', unCheckedChildren: '否' }],
  ['Switch', false, false],
  ['RadioGroup', 1, '男', { options: [{ value: 1, label: '男' }] }],
  ['RJImgUploader', [{ name: 'a.png' }, { name: 'b.pdf' }], 'a.png  ,  b.pdf'],
])('%s prints %j as %j', (EventType, value, printed, props) => {
  // The first path breaks off at `missing` and counts as empty, the second has the value, and
  // `type` would be read only if that were empty too.
  const node: FormDesignNode = {
    type: 'Any',
    EventType,
    props: { ...props },
    FieldDecoratorOptions: { initialValue: value },
    printSetting: {
      type: 'span',
      isNative: true,
      dataFromProperty: ['props.missing.deep', 'FieldDecoratorOptions.initialValue', 'type'],
      dataToProperty: 'children',
    },
  }
  // The type has become 'span' before the paths are read, so with `type` left in the list an
  // undefined value would print that instead of ''.
  if (value === undefined) (node.printSetting!.dataFromProperty as string[]).pop()
  ConvertControlDataToPrint(node)
  expect([node.type, node.is_native, node.props!.children]).toEqual(['span', true, printed])
})
