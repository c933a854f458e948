// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import type { Row } from '@/utils/records'
import { storage } from '@/platform'
import { cache } from '@/session/cache'
import { lastDays } from '@/utils/dates'
import { useListPage, useRowTicks, type ListOptions } from '.'

/**
 * Hoisted code runs before the imports, so the platform is in place when the modules load, and the
 * mock of the host below can use these objects.
 */
const { page, run, server } = vi.hoisted(() => {
  const server = {
    rows: [] as Row[],
    asked: [] as { path: string; filter: Row; page: number; query: URLSearchParams; data?: Row }[],
    /** What each request waits for before it looks at the rows. */
    waits: [] as (Promise<unknown> | undefined)[],
    fails: '' as '' | 'refused' | 'unreachable',
    /** Answers without a total, and takes its paging under short names. */
    plain: false,
  }
  window.platform = {
    http: {
      async request({ url, data }: { url: string; data?: Row }) {
        const { pathname, searchParams: query } = new URL(url, 'http://erp')
        const path = pathname.split('/').at(-1)!
        // Paging is read from the address alone, and a missing number counts as 1. A plain server
        // looks for pageIndex, the other for pagi.pageIndex.
        const [index, size] = ['pageIndex', 'pageSize'].map((name) =>
          Number(query.get(server.plain ? name : `pagi.${name}`) ?? 1),
        )
        // A filter that is missing or empty is read as one without conditions. One that travels
        // under another parameter isn't seen here, so such a test looks at the query itself.
        const filter = JSON.parse(query.get('keyword') || '{}') as Row
        // Noted before any waiting, so a request that is still open or fails later is in the log
        // too.
        server.asked.push({ path, filter, page: index!, query, data })
        // Failure is settled when the request arrives, but the rows are looked up after the wait.
        // A test can thus clear the failure without changing a request that is on its way.
        const { fails } = server
        await server.waits.shift()
        if (fails === 'unreachable') return { errMsg: 'offline' }
        if (fails) return { statusCode: 200, data: { Succeed: false, Message: '查询超时，请缩小范围' } }
        const found = server.rows.filter(({ name }) => !filter.name || name === filter.name)
        const list = found.slice((index! - 1) * size!, index! * size!)
        const pagination = { PageIndex: index, PageSize: size, Total: found.length }
        // An empty page comes as null instead of a list, which the reading code has to bear.
        const answer = { list: list.length ? list : null, pagination }
        return { statusCode: 200, data: { Succeed: true, Data: server.plain ? list : answer } }
      },
    } as never,
  }
  // Holds the handlers that the list registers, so that a test can play the page's events. Only
  // the last one registered for each event is kept: opening a second list replaces those of the
  // first.
  const run = { show: async () => {}, bottom: () => {}, bus: {} as Record<string, () => void> }
  const page = { active: true, query: {}, showMsg: vi.fn() }
  return { page, run, server }
})
vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  usePage: () => page,
  onPageShow: (handler: () => Promise<void>) => (run.show = handler),
  onReachBottom: (handler: () => void) => (run.bottom = handler),
  useBus: (event: string, handler: () => void) => (run.bus[event] = handler),
}))

const rows = (count: number) => Array.from({ length: count }, (_, i): Row => ({ rowId: i + 1 }))
/**
 * A timer runs after the promise callbacks that are already due, so the whole chain of an
 * immediate answer is done by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))
/** A request that is answered only when the returned function is called. */
function slow() {
  let answer = () => {}
  // Waits are handed out in the order of the requests: this one belongs to the next request made,
  // and those after it are answered at once.
  server.waits.push(new Promise<void>((resolve) => (answer = resolve)))
  return async () => {
    answer()
    await settled()
  }
}

async function open(options: ListOptions = {}) {
  const list = useListPage({ path: 'api/List', size: 5, ...options })
  await settled()
  // Creating the list and showing the page together ask for page 1 just once, which tests rely on
  // when they look at the log.
  await run.show()
  return list
}
const reachBottom = async () => {
  run.bottom()
  await settled()
}
/** A document lay above the list, and closes. */
async function lookAtDocument() {
  // The word of a change arrives while the page is hidden, and the page is shown only afterwards.
  // The order matters, as the tests are about what is put off until the return.
  page.active = false
  run.bus.refreshList!()
  page.active = true
  await run.show()
}
/**
 * Empties the log as it reads it, so each call gives only the requests since the last one. A bare
 * call drops what a test has no interest in.
 */
const pages = () => server.asked.splice(0).map(({ page }) => page)

beforeEach(() => {
  storage.clear()
  cache.set('uToken', 'token')
  // The object is changed in place because the handlers above hold on to it; a new one would not
  // reach them.
  Object.assign(server, { rows: rows(12), asked: [], waits: [], fails: '', plain: false })
  Object.assign(page, { active: true, query: {} })
  page.showMsg.mockClear()
})

it('loads page by page to the last row', async () => {
  const list = await open()
  // Not awaited, so the next reach comes while page 2 is still loading and must not ask again. The
  // third reach then brings page 3 with rows 11 and 12.
  run.bottom()
  await reachBottom()
  await reachBottom()
  expect(pages()).toEqual([1, 2, 3])
  expect(list.rows).toEqual(rows(12))
  expect(page.showMsg).not.toBeCalled()
  // The rows are complete, so this reach asks for nothing and gives the message, which must not
  // have come any earlier.
  await reachBottom()
  expect(pages()).toEqual([])
  expect(page.showMsg).toBeCalledWith('已加载全部', 'success')
})

it('reads on past pages of which no row is shown', async () => {
  // Hides rows 6 to 10, the whole of page 2. One reach of the bottom must therefore go on to page
  // 3, or the reader would see nothing happen.
  const isHidden = ({ rowId }: Row) => Number(rowId) > 5 && Number(rowId) < 11
  const list = await open({ hides: isHidden, isPicker: true })
  expect(pages()).toEqual([1])
  await reachBottom()
  expect(pages()).toEqual([2, 3])
  expect(list.rows.map(({ rowId }) => rowId)).toEqual([1, 2, 3, 4, 5, 11, 12])
})

const day = { label: '日期', type: 'date', fieldName: 'day' } as const
it.each([
  ['that a filter shows', [day]],
  ['of a control of the page', []],
])(
  'moves a preset range %s on with the days, without an end, until the user chooses it',
  async (_, filters) => {
    // Only the date is faked. With faked timers too, the wait for an answer would never end.
    const toFake = ['Date' as const]
    vi.useFakeTimers({ toFake, now: new Date('2027-01-01T20:00') })
    const due = ['2026-12-01', '2026-12-31']
    const list = await open({
      preset: () => ({ day: lastDays(1), due }),
      chosen: { due },
      conditions: filters,
    })
    vi.setSystemTime(new Date('2027-01-02T08:00'))
    await list.reload()
    const shown = list.current.asked.filters.map(({ value }) => value)
    expect(shown).toEqual(filters.map(() => ['2027-01-01', '2027-01-02']))
    expect(list.current.chosen()).toEqual({ due })
    // This is the same range as the preset gives today, but now the user has chosen it. From here
    // on it stays as it is and is sent with its own end, even a day later.
    await list.narrow({ day: lastDays(1) })
    vi.setSystemTime(new Date('2027-01-03T08:00'))
    await list.reload()
    expect(list.current.chosen()).toEqual({ day: ['2027-01-01', '2027-01-02'], due })
    await list.search([], { day: ['2026-12-30', '2027-01-01'] })
    // The five requests are those of opening, reload, narrowing, reload and search. The first two
    // have moved with the day and end in 2099; the others carry the range as chosen, and the
    // second range never moves because it was chosen from the start.
    expect(server.asked.map(({ filter }) => filter)).toEqual([
      { day: ['2026-12-31', '2099-12-31'], due },
      { day: ['2027-01-01', '2099-12-31'], due },
      { day: ['2027-01-01', '2027-01-02'], due },
      { day: ['2027-01-01', '2027-01-02'], due },
      { day: ['2026-12-30', '2027-01-01'], due },
    ])
    vi.useRealTimers()
  },
)

it.each<[what: string, change: (all: Row[]) => Row[], id?: string]>([
  ['skips no row when others delete some while the user reads on', (all) => all.slice(2)],
  ['lists no row twice that has no id, and none that is gone', (all) => all.slice(2), 'none'],
  ['lists no row twice that has no id when others are added', (all) => [{ rowId: 0 }, ...all], 'none'],
])('%s', async (_, change, id) => {
  // No row has a field called none, so with that setting rows have no id and can't be matched
  // between two answers.
  const list = await open({ id })
  server.rows = change(rows(12))
  for (let i = 0; i < 3; i++) await reachBottom()
  // With ids the two deleted rows stay, as they were on page 1 already. After the deletion page 2
  // holds 8 to 12, so 6 and 7 have moved up to page 1, which must be read again. Without ids such
  // a merge is impossible, and the list is read anew to equal the server's.
  expect(list.rows).toEqual(id ? server.rows : rows(12))
})

it.each([
  ['refused', '查询超时，请缩小范围'],
  ['unreachable', '网络超时'],
] as const)('keeps its rows when a request is %s, and asks again', async (fails, message) => {
  const list = await open()
  server.fails = fails
  await reachBottom()
  expect(page.showMsg.mock.calls).toEqual([[`列表读取失败：${message}`]])
  expect(list.rows).toEqual(rows(5))
  server.fails = ''
  // The failed page counts as not read, so page 2 is asked for twice and page 3 isn't reached.
  await reachBottom()
  expect(pages()).toEqual([1, 2, 2])
  expect(list.rows).toEqual(rows(10))

  // after a change the next page would be of another list
  server.fails = fails
  server.rows = without(3)
  await list.reload()
  expect(list.rows).toEqual(rows(10))
  server.fails = ''
  // The reload failed, so this reach must read from the first row again instead of going on with
  // page 3. The ten rows on show are replaced by 1, 2 and 4 to 11.
  await reachBottom()
  expect(list.rows).toEqual(without(3).slice(0, 10))
})

it('shows the answer to the latest search, and each answer on the tab that asked', async () => {
  server.rows = [{ rowId: 1, name: 'old' }, { rowId: 2, name: 'new' }, { rowId: 3 }]
  const list = await open({ tabs: [{ title: '全部' }, { title: '已完成' }] })
  // The next search waits while the one after it is answered, so the older answer comes last and
  // must be dropped.
  const answerOld = slow()
  void list.search([], { name: 'old' })
  await list.search([], { name: 'new' })
  await answerOld()
  expect(list.rows).toEqual([{ rowId: 2, name: 'new' }])

  // The second tab's request is still open when the first tab is shown again. Its answer must land
  // on the second tab and leave the single row of the first alone.
  const answerTab = slow()
  list.changeTab(1)
  list.changeTab(0)
  await answerTab()
  expect(list.rows).toHaveLength(1)
  // Opening, two searches and the second tab make four requests; going back to the first tab makes
  // none. Nor does the second tab ask again below, as its three rows came while it was hidden.
  expect(pages()).toEqual([1, 1, 1, 1])
  list.changeTab(1)
  expect(list.rows).toHaveLength(3)
  expect(pages()).toEqual([])
})

it('keeps one search for all tabs, and what each of them asks by itself', async () => {
  const tab = (title: string) => ({ title, fixed: { status: title } })
  const list = await open({ oneSearch: true, tabs: [tab('待处理'), tab('已完成')] })
  await list.search([], { name: 'A' })
  list.changeTab(1)
  await settled()
  await list.search([], { name: 'B' })
  list.changeTab(0)
  await settled()
  // The search moves with the user while each tab keeps its fixed status. The first tab asks again
  // at the end because its rows still belong to A, while the search is now B.
  expect(server.asked.map(({ filter }) => `${String(filter.status)} ${String(filter.name)}`)).toEqual([
    '待处理 undefined',
    '待处理 A',
    '已完成 A',
    '已完成 B',
    '待处理 B',
  ])
})

it('shows the answer to another question until it is searched or reloaded', async () => {
  server.rows = [...rows(12), { rowId: 13, name: 'label' }]
  const list = await open({ fixed: { all: true } })
  await reachBottom()
  server.fails = 'unreachable'
  await list.askInstead({ name: 'label' })
  expect(list.rows).toEqual(rows(10))
  server.fails = ''
  // 点击重试
  await list.more()
  await reachBottom()
  expect(list.rows).toEqual([{ rowId: 13, name: 'label' }])
  await list.reload()
  expect(list.rows).toEqual(rows(5))
  // Leaves out the two pages read at first. The other question goes without the fixed values and
  // with a page size of 999; the reload returns to the list's own filter and size.
  const asked = server.asked.slice(2).map(({ filter, query }) => [filter, query.get('pagi.pageSize')])
  expect(asked).toEqual([
    [{ name: 'label' }, '999'],
    [{ name: 'label' }, '999'],
    [{ all: true }, '5'],
  ])
})

/**
 * Reads the server's rows when it is called. The changes in the table below are functions for that
 * reason: while the table is built, the rows of the test aren't set yet.
 */
const without = (...ids: number[]) => server.rows.filter(({ rowId }) => !ids.includes(Number(rowId)))
const changed = { rowId: 8, changed: true }
it.each<[string, change: () => Row[]]>([
  ['a row was changed', () => server.rows.with(7, changed)],
  ['a row has gone', () => without(8)],
  ['a row has gone and another has come', () => [{ rowId: 0 }, ...without(8)]],
  ['a row has moved to the top', () => [changed, ...without(8)]],
  ['many have come', () => [...rows(40).map(({ rowId }) => ({ rowId: -Number(rowId) })), ...server.rows]],
  ['a page and more have gone', () => without(2, 6, 7, 8, 9, 10, 15)],
  ['less is left than was shown', () => without(2).slice(0, 11)],
  ['nothing is left', () => []],
])('shows what the server has when %s', async (_, change) => {
  server.rows = rows(23)
  const list = await open()
  await reachBottom()
  await reachBottom()
  // Fifteen rows are on show now, and the log is emptied so that only the requests of the return
  // are counted.
  pages()
  server.rows = change()
  storage.set('changeOrder', true)
  await run.show()
  expect(list.rows).toEqual(server.rows.slice(0, 15))
  // All fifteen rows come with one request for page 1, rather than one for each page that was
  // read.
  expect(pages()).toEqual([1])
  // Enough for the longest case: 63 rows with 15 on show leave 48, which take ten pages of five.
  for (let i = 0; i < 12; i++) await reachBottom()
  expect(list.rows).toEqual(server.rows)
})

it('reloads once for all that tells it of a change', async () => {
  const list = await open({ reloadAfter: 'every document' })
  pages()
  async function comeBack({ changed = false, hasSearched = false }) {
    if (changed) storage.set('changeOrder', true)
    // Stands in for the filter box, whose answer tells the list whether it has searched by itself
    // on the return.
    list.box.value = { pageShow: async () => hasSearched }
    await lookAtDocument()
    return pages()
  }
  // Both the stored mark and the event tell of a change here, and still there is one request. The
  // next line has the event alone.
  expect(await comeBack({ changed: true })).toEqual([1])
  expect(await comeBack({})).toEqual([1])
  // the search of a return from a selection page has brought the changes
  expect(await comeBack({ changed: true, hasSearched: true })).toEqual([])
  // The search has used up the mark, so showing the page once more asks for nothing.
  expect(storage.get('changeOrder')).toBe('')
  await run.show()
  expect(pages()).toEqual([])
  // an answer that comes after its page was left
  storage.set('changeOrder', true)
  run.bus.changed!()
  expect(pages()).toEqual([1])

  // a list above this one doesn't use up the word of a change
  list.box.value = undefined
  // Must be kept before the second list is opened, since that replaces the handler.
  const lower = run.show
  await open({ isPicker: true })
  storage.set('changeOrder', true)
  await run.show()
  expect(pages()).toEqual([1, 1])
  await lower()
  // The first return of the lower list reloads it and uses up the mark; the second must not ask
  // again.
  await lower()
  expect(pages()).toEqual([1])
})

it.each<[ListOptions, filter: Row]>([
  [{}, { none: null, text: '', list: [], off: false, number: 0, name: 'A&B #1 +%' }],
  [{ drop: ['', null] }, { list: [], off: false, number: 0, name: 'A&B #1 +%' }],
  [{ drop: ['', null, [], 'numbers', 'booleans'] }, { name: 'A&B #1 +%' }],
])('asks without the values that a list drops: %j', async (options, filter) => {
  const values = { none: null, text: '', list: [], off: false, number: 0, missing: undefined }
  const list = await open({ ...options, preset: () => values, fixed: { name: 'A&B #1 +%' } })
  // The fixed name wins over the searched one, so both requests carry the same filter. Its
  // characters have a meaning in an address and arrive whole only when they are encoded.
  await list.search([], { name: 'other' })
  expect(server.asked.map(({ filter }) => filter)).toEqual([filter, filter])
})

it('sorts as the user left it, and keeps filters and sorting of each mode apart', async () => {
  const field = { fieldValue: 'date', fieldLabel: '日期', defaultSortMode: '', sortMode: '' } as const
  const fields = [field, { ...field, fieldValue: 'name' }]
  // The sorting that the user saved under the identity of the first mode; it is expected as the
  // sort key of that mode's requests.
  cache.set('userSorterConfig', { mine: { id: '1', config: '{"date":"DESC"}' } })
  const list = await open({
    tabs: [
      {
        title: '待收款',
        modes: [
          { text: '按对账', sort: { fields, identity: 'mine' }, parameter: 'keyWord' },
          { text: '按订单', post: true, preset: () => ({ name: 'B' }) },
        ],
      },
    ],
  })
  await list.search([], { partner: 'A' })
  list.changeMode(1)
  await settled()
  const [first, second, third] = server.asked.map(({ query, data }) => ({
    ...Object.fromEntries(query),
    data,
  }))
  expect(first).toMatchObject({ keyWord: '{}', SortKey: '{"date":"DESC"}' })
  expect(second).toMatchObject({ keyWord: '{"partner":"A"}' })
  // The second mode begins with its own preset and knows nothing of the partner searched in the
  // first. As a POST it carries the filter in the address and in the body, where the paging stays
  // empty.
  expect(third).toMatchObject({ keyword: '{"name":"B"}', data: { keyword: '{"name":"B"}', pagi: {} } })
  expect(third).not.toHaveProperty('SortKey')
})

it('opens the only hit of a search, and keeps its rows where there is none', async () => {
  server.rows = [...rows(7).map((row) => ({ ...row, name: 'many' })), { rowId: 8, name: 'one' }]
  const openRow = vi.fn(async () => true)
  const list = await open({ hits: { open: openRow, none: '未找到源单' } })
  await list.search([], { name: 'many' })
  await list.search([], { name: 'no such' })
  expect(page.showMsg.mock.calls).toEqual([['未找到源单']])
  expect(list.rows).toHaveLength(5)
  // The search without a hit left no trace: the next page is still that of the search before it,
  // and brings rows 6 and 7.
  await reachBottom()
  expect(list.rows.map(({ rowId }) => rowId)).toEqual([1, 2, 3, 4, 5, 6, 7])

  await list.search([], { name: 'one' })
  // The only hit is opened instead of listed, so the list is empty behind it.
  expect([openRow.mock.calls, list.rows]).toEqual([[[server.rows[7]]], []])
  // what changed on the page that was opened
  server.rows = server.rows.slice(7)
  storage.set('changeOrder', true)
  await run.show()
  // A reload lists the row and doesn't open it again.
  expect(list.rows).toEqual(server.rows)
  await list.search([], { name: '' })
  // A search with an empty name isn't a search for one document, so its single row isn't opened.
  expect(openRow).toBeCalledTimes(1)
})

it('ticks rows of one partner by their ids', async () => {
  const partners = ['A', 'A', 'B', 'A']
  server.rows = partners.map((partner, i) => ({ rowId: i, partner, closed: i === 1 }))
  const list = await open()
  const message = '不能同时选择不同客户的订单'
  const ticks = useRowTicks(list, { share: (row) => row.partner, message, refuse: (row) => !!row.closed })
  const tap = (...ids: number[]) => ids.forEach((id) => ticks.toggle(list.rows[id]!))
  const ids = () => ticks.rows.map(({ rowId }) => rowId)

  tap(3, 0, 1, 2)
  // Row 1 is refused without a word; only row 2, of another partner, gives the message. The ticked
  // rows come in the order of the list, not of the taps.
  expect(page.showMsg.mock.calls).toEqual([[message]])
  expect(ids()).toEqual([0, 3])
  // Null marks a row that can't be ticked at all, false one that merely isn't.
  expect(list.rows.map(ticks.state)).toEqual([true, null, false, true])
  ticks.toggleAll()
  expect([ids(), page.showMsg.mock.calls.length]).toEqual([[0, 3], 2])

  // the list may move under the ticks
  tap(0)
  await reachBottom()
  expect(ids()).toEqual([3])
  await list.search([], {})
  expect(ids()).toEqual([])
})

const waiting = (rowId: number, own: Row = {}): Row => ({
  rowId,
  SalesOrderCustomer: 'A',
  SalesOrderStatus: 11500,
  SalesOrderEntryTaxPrice: 8,
  SalesOrderEntryWaitOutPutQuantity: 5,
  SalesOrderEntryMaterialInventoryQuantity: 100,
  ...own,
})
it.each<[what: string, now: Row[], given: boolean]>([
  ['the stock alone has changed', [waiting(3, { SalesOrderEntryMaterialInventoryQuantity: 1 })], true],
  [
    'new rows push it off its page',
    [...rows(6).map(({ rowId }) => waiting(Number(rowId) + 9)), waiting(3)],
    true,
  ],
  ['it has another customer', [waiting(3, { SalesOrderCustomer: 'B' })], false],
  ['it has another price', [waiting(3, { SalesOrderEntryTaxPrice: 9 })], false],
  ['some of it has left', [waiting(3, { SalesOrderEntryWaitOutPutQuantity: 4 })], false],
  ['more of it is planned', [waiting(3, { QuoteOrderEntryPlanQuantity: 6 })], false],
  ['it was taken back', [waiting(3, { SalesOrderStatus: 10000 })], false],
  ['it is gone', [waiting(4)], false],
])('a ticked row is read again: %s', async (_, now, given) => {
  server.rows = [waiting(3)]
  const list = await open()
  const ticks = useRowTicks(list)
  ticks.toggle(list.rows[0]!)
  server.fails = 'unreachable'
  // No answer is no proof of a change: nothing is given, but the tick stays for another try.
  expect([await ticks.latest(), ticks.count]).toEqual([undefined, 1])

  server.fails = ''
  server.rows = now
  page.showMsg.mockClear()
  // What is given is the row as the server has it now, not as it was when ticked. In the second
  // case it is the seventh, beyond the first page of five.
  expect(await ticks.latest()).toEqual(given ? [now.at(-1)] : undefined)
  expect([list.rows, ticks.count, page.showMsg.mock.calls.length]).toEqual([
    now,
    given ? 1 : 0,
    given ? 0 : 1,
  ])
})

/**
 * Negative ids never meet those of the rows that are there already.
 */
const came = (count: number) => rows(count).map(({ rowId }) => ({ rowId: -Number(rowId) }))
it.each<[what: string, now: Row[], shown: number[], given: boolean]>([
  ['another has come', [...came(1), ...rows(12)], [1, 5], true],
  ['so many have come that one is out of sight', [...came(6), ...rows(12)], [1], false],
  ['one was taken back', rows(12).with(4, { rowId: 5, SalesOrderStatus: 10000 }), [1, 5], false],
  ['one is gone', rows(4), [1], false],
  ['both are gone', [...came(1), ...rows(12).slice(5)], [], false],
])('ticks stay while a document is looked at, and %s', async (_, now, shown, given) => {
  const tabs = [{ title: '待入库' }, { title: '已入库' }]
  const list = await open({ tabs, linked: true, ticksOf: 0, reloadAfter: 'every document' })
  // Bound to the first tab, so the ticks stay the same while the other one is shown.
  const ticks = useRowTicks(list.ticksOf(0))
  const ids = () => ticks.rows.map(({ rowId }) => rowId)
  ticks.toggle(list.rows[0]!)
  ticks.toggle(list.rows[4]!)
  server.fails = 'unreachable'
  await lookAtDocument()
  server.fails = ''
  // 点击重试
  await list.more()
  list.changeTab(1)
  await lookAtDocument()
  expect(ids()).toEqual([1, 5])
  list.changeTab(0)
  await lookAtDocument()
  expect([list.rows, ids()]).toEqual([rows(5), [1, 5]])

  server.rows = now
  await lookAtDocument()
  // With one new row, row 5 is sixth and keeps its tick, so more than the first five are read.
  // With six new ones row 1 is seventh and stays, while row 5 is eleventh and is lost.
  expect(ids()).toEqual(shown)
  expect(!!(await ticks.latest())).toBe(given)
  // One lost or changed row spoils the whole choice, and the ticks go with it.
  expect(ids()).toEqual(given ? shown : [])

  // a new choice isn't taken for the one that has gone
  ticks.clear()
  ticks.toggle(list.rows[0]!)
  // Leaves 6 to 12, which in every case lack the row just ticked. Row 7 is ticked after that and
  // must be given alone, without being refused for the lost one.
  server.rows = rows(12).slice(5)
  await lookAtDocument()
  ticks.toggle(list.rows[1]!)
  expect(await ticks.latest()).toEqual([{ rowId: 7 }])
})

it('reads a plain list up to its short page, and misses what has gone from it', async () => {
  server.plain = true
  const list = await open({ plainPages: true })
  for (let i = 0; i < 4; i++) await reachBottom()
  // There is no total, so the end shows only in page 3 with its two rows; the reaches after it ask
  // for nothing.
  expect([list.rows, pages()]).toEqual([rows(12), [1, 2, 3]])
  server.rows = without(11)
  await list.reload()
  // The answer is shorter than what was asked for, which marks the end at eleven rows.
  expect(list.rows).toEqual(without(11))
})
