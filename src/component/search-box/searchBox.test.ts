// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import type { SearchCondition } from '@/config/conditions'
import type { Picked } from '../pick'
import { PICK } from '../pick'
import { cache } from '@/session/cache'
import { searchBox, startFilters, TotalText, type Filter } from '.'

/**
 * `active` has to be true, since a trip to a selection page is given up when its page is no longer
 * active. `showMsg` records what the user is told.
 */
const page = vi.hoisted(() => ({ active: true, showMsg: vi.fn() }))
vi.mock('@/host', async (original) => ({ ...(await original<object>()), usePage: () => page }))

/**
 * Records what would be saved and writes nothing itself, so the views in the cache stay as `save`
 * has put them.
 */
const saveView = vi.hoisted(() => vi.fn())
vi.mock('@/session/userViews', async (original) => ({ ...(await original<object>()), saveView }))

/**
 * One filter for each way a start value is treated: hidden with a preset, without a value, a range
 * with times, a range nobody has touched, one that goes by a name, and a `false` that must not be
 * taken for unset.
 */
const conditions: SearchCondition[] = [
  { label: '状态', type: 'radio', fieldName: 'Run', hidden: true, value: '11300', array: [] },
  { label: '订单号', type: 'input', fieldName: 'Name', placeholder: '搜索订单号' },
  {
    label: '单据日期',
    type: 'date',
    fieldName: 'Date',
    value: ['2024-05-01 08:00:00', '2024-05-02 09:30:00'],
  },
  { label: '截止日期', type: 'date', fieldName: 'Deadline' },
  { label: '工序', type: 'inputProcess', fieldName: 'Process', isNick: 'label' },
  {
    label: '启用',
    type: 'radio',
    fieldName: 'Enabled',
    value: false,
    array: [{ label: '否', value: false }],
  },
]
/**
 * What `arrange` makes of the values above: the days lose their times, as '2024-05-01 08:00:00' is
 * cut to ten characters, the untouched range stays undefined, and `false` stays `false`.
 */
const preset = { Run: '11300', Date: ['2024-05-01', '2024-05-02'], Deadline: undefined, Enabled: false }

/**
 * `currentLoginPerson` is one of the known words, so `setBy` returns before it looks at `source`.
 * The item without a matching filter is passed over, because `applyScheme` goes through the
 * filters and not through the items.
 */
const scheme = {
  F_Id: 's1',
  viewName: '急单',
  filterFormItems: [
    { fieldName: 'Name', initialValue: 'SO-1' },
    { fieldName: 'Process', initialValue: 'currentLoginPerson', source: '/api/x' },
    { fieldName: 'no such filter', initialValue: 1 },
  ],
  sorterConfig: { UserView_Config: '{"Date":"DESC"}' },
}
/**
 * Each view lies under its name with its content as JSON text, the form in which the search box
 * finds it in the cache.
 */
const save = (views: Record<string, unknown>) =>
  cache.set(
    'userSearchSettings',
    Object.fromEntries(
      Object.entries(views).map(([name, view]) => [name, { id: name, config: JSON.stringify(view) }]),
    ),
  )
/**
 * Own mode and default differ, so a result tells where it came from: '' is no mode, 'ASC' the
 * default, 'DESC' the scheme's.
 */
const sorts = (['Date', 'Name'] as const).map((fieldValue) => ({
  fieldValue,
  fieldLabel: fieldValue,
  sortMode: '' as const,
  defaultSortMode: 'ASC' as const,
}))

// Without this, the schemes saved by one test would still be there for the next.
beforeEach(() => cache.remove('userSearchSettings'))

/** The box on a list that keeps what it gets, as every list does. */
function open(pick: () => Promise<Picked> = async () => ({ outcome: 'left', opened: true }), pageName = '') {
  // The stub renders teleported content in place, where `box.get` finds it. The handlers hand the
  // filters back as props, so a second step in a test starts from the result of the first.
  const box = mount(searchBox, {
    props: {
      filterConditions: startFilters(conditions, pageName).filters,
      pageName,
      searchSortList: sorts,
      'onUpdate:searchSortList': (searchSortList) => void box.setProps({ searchSortList }),
      onSearch: (filterConditions: Filter[]) => void box.setProps({ filterConditions }),
      onFormSubmit: (filterConditions: Filter[]) => void box.setProps({ filterConditions }),
    },
    global: { provide: { [PICK as symbol]: pick }, stubs: { teleport: true } },
  })
  // The arguments of the latest event: filters, values and scheme. Undefined when there was no
  // such event, which is not the same as an event without values.
  const last = (event: 'search' | 'formSubmit' = 'search') =>
    box.emitted(event)?.at(-1) as unknown[] | undefined
  return { box, last }
}

it('starts a list with its presets, or with the scheme in use', () => {
  expect(startFilters(conditions).values).toEqual({ ...preset, Name: undefined, Process: undefined })
  // Both views are needed: `schemeInUse` ignores the one in use when the list has no schemes. A
  // single scheme may be saved without an array around it.
  save({ 'QueryScheme-Orders': scheme, 'QuerySchemeInUse-Orders': scheme })
  // `Date` loses its preset because the scheme doesn't name it. `Name` is missing from the
  // scheme's sort modes and gets '', not its default 'ASC', which counts only when a scheme brings
  // no modes at all.
  expect(startFilters(conditions, 'Orders', sorts)).toMatchObject({
    // the hidden filter keeps what makes this list the list that it is
    values: {
      Run: '11300',
      Name: 'SO-1',
      Date: [],
      Deadline: [],
      Process: 'currentLoginPerson',
      Enabled: null,
    },
    sorts: [{ sortMode: 'DESC' }, { sortMode: '' }],
    scheme: { viewName: '急单' },
  })
  const enabled = conditions.at(-1)!
  // The same scheme turned `Enabled` into null above; with `staysOwn` it goes back to its preset
  // `false`.
  expect(startFilters([{ ...enabled, staysOwn: true }], 'Orders').values).toEqual({ Enabled: false })
})

it('sends every filter with a search, each date with a range of its own', async () => {
  const { box, last } = open()
  await box.get('.search-bar input').setValue(' A&B #1 +% ')
  await box.get('.search-bar').trigger('submit')
  // The blanks around the text are gone and the special characters are sent as typed. The last
  // argument is null because this list has no schemes.
  expect(last()).toMatchObject([{}, { ...preset, Name: 'A&B #1 +%' }, null])

  await box.get('[aria-label="筛选"]').trigger('click')
  const deadline = box.findAll('.filter-row').find((row) => row.text().startsWith('截止日期'))!
  await deadline.get('.text').trigger('click')
  await deadline
    .findAll('li')
    .find((option) => option.text() === '今日')!
    .trigger('click')
  await box.get('form.rows').trigger('submit')
  const [filters, values] = last('formSubmit') as [Filter[], Record<string, string[]>]
  // `Date` has a value as well, but a preset one; the mark is for the range that the user picked.
  expect(filters.filter(({ isChosen }) => isChosen).map(({ fieldName }) => fieldName)).toEqual(['Deadline'])
  expect(values.Date).toEqual(preset.Date)
  // The day depends on when the test runs, so its form is checked and not its value.
  expect(values.Deadline![0]).toMatch(/^\d{4}-\d\d-\d\d$/)
})

it('takes one scanned text after the other', async () => {
  const props = { filterConditions: conditions, forScanner: true }
  const global = { provide: { [PICK as symbol]: undefined } }
  // An element can have the focus only when it is in the document, hence `attachTo`.
  const box = mount(searchBox, { props, global, attachTo: document.body })
  const field = box.get<HTMLInputElement>('.search-bar input').element
  const next = () => [document.activeElement === field, field.selectionStart, field.selectionEnd]
  await box.get('.search-bar input').setValue('MO-1')
  await box.get('.search-bar').trigger('submit')
  await flushPromises()
  // The whole of 'MO-1' is selected, from 0 to 4, so the next scan replaces it instead of being
  // added behind it.
  expect(next()).toEqual([true, 0, 4])
  // some scanners end with Tab
  await box.get('.search-bar input').setValue('MO-12')
  await box.get('.search-bar input').trigger('keydown', { key: 'Tab' })
  await flushPromises()
  expect([...next(), box.emitted('search')?.length]).toEqual([true, 0, 5, 2])
  // as the camera brings it
  await box.setProps({ filterConditions: [{ ...conditions[1]!, value: 'MO-123' } as Filter] })
  await flushPromises()
  // A text that came through the props, without typing or a search, is selected as well.
  expect(next()).toEqual([true, 0, 6])
  // The box was attached to the body and would otherwise stay there for the tests that follow.
  box.unmount()
})

// Each row ends with the value and the text expected afterwards. `Process` has `isNick: 'label'`,
// so a choice gives the record's label '车削' as the value and not its id 'p1'.
it.each<[string, Picked, unknown, string | null | undefined]>([
  ['a choice', { outcome: 'chosen', choice: { label: '车削' }, value: 'p1', text: '车削' }, '车削', '车削'],
  ['no choice', { outcome: 'left', opened: true }, 'old', '旧'],
  ['the choice of none', { outcome: 'none' }, '', ''],
])('comes back from a selection page with %s and searches once', async (_, picked, value, valueNick) => {
  const { box, last } = open(async () => picked)
  // Starts with a value and a text, so that keeping them and emptying them give different results.
  const filterConditions = box
    .props('filterConditions')!
    .map((filter) => (filter.fieldName === 'Process' ? { ...filter, value: 'old', valueNick: '旧' } : filter))
  await box.setProps({ filterConditions })
  await box.get('[aria-label="筛选"]').trigger('click')
  await box.get('.inputProcess .value').trigger('click')
  expect(await box.vm.pageShow()).toBe(true)
  // The end of a trip is told once: `ended` sets `last` back to false, so showing the page again
  // doesn't count as a return.
  expect(await box.vm.pageShow()).toBe(false)
  expect(box.emitted('search')).toHaveLength(1)
  const [filters, values] = last() as [Filter[], object]
  expect(values).toEqual({ ...preset, Process: value })
  expect(filters.find(({ fieldName }) => fieldName === 'Process')!.valueNick).toBe(valueNick)
  expect(box.get('form.rows').isVisible()).toBe(true)
})

it('leaves no trip behind when the page did not open', async () => {
  const { box } = open(async () => ({ outcome: 'left', opened: false }))
  // A place needs a warehouse first. No filter here is of type `inputInventory`, so the trip's
  // `input` throws its message before a picker is opened.
  const place: Filter = { label: '仓位', type: 'inputPlace', fieldName: 'Place' }
  await box.setProps({ filterConditions: [...conditions, place] })
  await box.get('[aria-label="筛选"]').trigger('click')
  await box.get('.inputPlace .value').trigger('click')
  await flushPromises()
  expect(page.showMsg).toHaveBeenCalledExactlyOnceWith('请先选择仓库')
  // The failed trip has cleared `away`, so another one can start. This picker answers with
  // `opened: false`, and `travel` ends without calling `back`.
  await box.get('.inputProcess .value').trigger('click')
  // False tells the page that nothing was searched on its behalf, so it has to reload by itself.
  expect(await box.vm.pageShow()).toBe(false)
  expect(box.emitted('search')).toBeUndefined()
})

it('changes the scheme, and keeps which filters are shown', async () => {
  save({ 'QueryScheme-Orders': [scheme], 'QuerySchemeInUse-Orders': scheme })
  const { box, last } = open(undefined, 'Orders')
  await box.get('.chips button').trigger('click')
  // "全部" names no values, so `applyScheme` empties the filters. `Run` is hidden and goes back to
  // its preset, while `Date` becomes an empty range and not its preset one.
  expect(last()).toMatchObject([{}, { Run: '11300', Name: null, Date: [] }, { viewName: '全部' }])
  // Without a `sorterConfig` the fields take their default modes.
  expect(box.props('searchSortList')).toMatchObject([{ sortMode: 'ASC' }, { sortMode: 'ASC' }])

  const rows = () => box.findAll('.filter-row label').map((label) => label.text())
  await box.get('[aria-label="筛选"]').trigger('click')
  // `Run` has no row, because the table itself hides it.
  expect(rows()).toEqual(['订单号', '单据日期', '截止日期', '工序', '启用'])
  await box.get('.more').trigger('click')
  await box
    .findAll('.row')
    .find((row) => row.text() === '工序')!
    .trigger('click')
  await box
    .findAll('button')
    .find((button) => button.text() === '确定')!
    .trigger('click')
  await box.get('form.rows').trigger('submit')
  await flushPromises()
  expect(rows()).toEqual(['订单号', '单据日期', '截止日期', '启用'])
  // Hiding a filter takes away its row, not its place in the request.
  expect(last('formSubmit')![1]).toHaveProperty('Process')

  // Two saves in the order of the steps: the scheme, then the field view with all six filters.
  // `Run` is hidden by the table, `Process` by the user.
  expect(saveView.mock.calls.map(([, identity, config]) => [identity, config])).toMatchObject([
    ['QuerySchemeInUse-Orders', { viewName: '全部' }],
    [
      'SearchSortAndVisible-Orders',
      [{ hidden: true }, {}, {}, {}, { fieldName: 'Process', hidden: true }, {}],
    ],
  ])
})

it('shows a chip for each filter that is set, and takes it off', async () => {
  // The status has a value but neither a text nor `tellsPreset`, so it gets no chip. The source
  // has `tellsPreset`, so its text is looked up in `array`.
  const filterConditions: Filter[] = [
    { label: '订单号', type: 'input', fieldName: 'Name', value: 'SO' },
    { label: '日期', type: 'date', fieldName: 'Date', value: ['2024-05-01', '2024-05-02'] },
    { label: '客户', type: 'inputCustomer', fieldName: 'Customer', value: 'c1', valueNick: '华东(001)' },
    { label: '状态', type: 'radio', fieldName: 'Status', value: '11500' },
    {
      ...{ label: '来源', type: 'radio', fieldName: 'Source', value: 'Invoice', tellsPreset: true },
      array: [{ label: '对账单', value: 'Invoice' }],
    },
    { label: '备注', type: 'input', fieldName: 'Remark', value: '' },
    { label: '隐藏服务型物料', type: 'checkBox', fieldName: 'HidesServices', value: true },
    { label: '仅显示未付款', type: 'checkBox', fieldName: 'Unpaid', value: false },
  ]
  const line = mount(TotalText, { props: { title: '总计 2 条', filterConditions, keywordMap: { type: 1 } } })
  // '华东(001)' loses its part in brackets, a checkbox shows its label, and the empty remark and the
  // unticked box are left out. The x belongs to each chip's button.
  expect(line.text()).toBe('总计 2 条SOx2024-05-01~2024-05-02x华东x对账单x隐藏服务型物料x')
  for (const chip of line.findAll('button')) await chip.trigger('click')
  // Each event carries the `keywordMap` and the one filter taken off, emptied after its type: []
  // for a range, '' for the others, also for the checkbox.
  expect(line.emitted('deselectFilter')!.map(([, values]) => values)).toEqual([
    { type: 1, Name: '' },
    { type: 1, Date: [] },
    { type: 1, Customer: '' },
    { type: 1, Source: '' },
    { type: 1, HidesServices: '' },
  ])
})
