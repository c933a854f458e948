import { computed, shallowReactive, shallowRef } from 'vue'
import { failureText } from '@/api/send'
import { startFilters, type Filter, type FilterValues } from '@/component/search-box'
import { getListConfig } from '@/config/cards'
import { getConditions } from '@/config/conditions'
import { listOfTab } from '@/config/lookup'
import { getSortConfig, type SortField } from '@/config/sortFields'
import { hideLoading, onPageShow, onReachBottom, showLoading, useBus, usePage } from '@/host'
import { storage } from '@/platform'
import { cache } from '@/session/cache'
import { cleanSortList, editUserView } from '@/session/userViews'
import type { Row } from '@/utils/records'
import type { Card } from '@/component/info-card/card'
import { pagedRows } from './pagedRows'
import { readPage, sortKey, type Source, type Values } from './source'

/** What a tab says; a mode of a tab says the same things. What holds for all may stand beside `tabs`. */
export interface ListTab<R extends object = Row> extends Source<R> {
  /** The filters at the start, beside those that the conditions themselves preset. A function, for today's dates. */
  preset?: () => Values
  /** Goes with every request, whatever the user searches. */
  fixed?: Values
  /** The name of the saved schemes and field views. */
  view?: string
  /** The list can be sorted, by the fields that `view` or `fields` has. */
  sort?: {
    fields?: readonly SortField[]
    /** Where the user's last sorting is kept; `save: false` only reads it. */
    identity?: string
    save?: false
    /** Fields without a mode are sent, too. */
    all?: true
  }
  /** Filters of its own, instead of those that the table has for the page key. */
  conditions?: readonly Filter[]
  /** The row's own id; `rowId` or else `F_Id` when missing. */
  id?: string
  /** How its rows look, where it is neither the table's card nor a slot. */
  card?: Card
  /**
   * What is read again after a change: the page that holds the row opened last (when missing), page 1 in place of
   * all rows, or that with the other tabs forgotten.
   */
  reload?: 'start' | 'allTabs'
  /** The rows go when the tab is left. */
  forget?: true
  /** The number on the tab, asked for with each of its requests. */
  badge?: () => Promise<number>
}

export interface ListOptions<R extends object = Row> extends Partial<ListTab<R>> {
  /** The key of its filters and cards in the tables. */
  pageKey?: string
  /** Without tabs the list is one, told by the options themselves. */
  tabs?: readonly (Partial<ListTab<R>> & {
    title?: string
    hidden?: boolean
    modes?: readonly (Partial<ListTab<R>> & { text: string })[]
  })[]
  /** The tab to begin with. */
  start?: number
  /** The line above the rows; "总计 n 条" when missing. */
  total?: false | ((total: number, scheme: string) => string)
  searchBox?: false
  /** Without a scan button, or with a look at the scanned text first: true when the page has dealt with it. */
  scan?: false | ((text: string) => boolean)
  /** What shows while further rows are on their way: a line below them, or an overlay. */
  waiting?: 'overlay'
  /** How long messages stay, in ms. */
  messageTime?: number
  /** What tells the end of the list; a message when missing. */
  end?: false | ((total: number) => void)
  /** When it reloads as it shows: after a change when missing, after every document that closed, or always. */
  reloadAfter?: 'document' | 'every show'
}

/** One list, told at once: filters, saved schemes, sorting, paging, tabs and the reload on return. */
export function useListPage<R extends object = Row>(options: ListOptions<R>) {
  const page = usePage()
  if (options.messageTime) page.msgTime = options.messageTime
  const { pageKey = '' } = options
  const conditions = getConditions(pageKey)
  const cards = getListConfig(pageKey)

  const declared = options.tabs ?? [{}]
  const tabs = declared.map(({ title = '', hidden = false }) => shallowReactive({ title, hidden, number: 0 }))
  const lists = declared.map((tab, i) =>
    (tab.modes ?? [{}]).map((mode, k) => makeList({ ...options, ...tab, ...mode } as ListTab<R>, i, k)),
  )
  const at = shallowReactive({ tab: options.start ?? 0, modes: declared.map(() => 0) })
  const current = computed(() => lists[at.tab]![at.modes[at.tab]!]!)

  /** What belongs to one tab and mode. */
  function makeList(tab: ListTab<R>, i: number, mode: number) {
    const { view = '', sort, id, badge } = tab
    const preset = tab.preset?.() ?? {}
    const own = tab.conditions ?? listOfTab(conditions, i, mode)
    const start = startFilters(
      own.map(
        (filter) =>
          (filter.fieldName in preset ? { ...filter, value: preset[filter.fieldName] } : filter) as Filter,
      ),
      view,
      !sort
        ? []
        : (sort.fields ??
            (sort.identity
              ? cleanSortList(`QueryScheme-${view}`, sort.identity)
              : getSortConfig(`QueryScheme-${view}`))),
    )
    const asked = shallowReactive({
      filters: start.filters,
      values: { ...preset, ...(start.scheme?.F_Id ? start.values : setOnly(start.values)) } as FilterValues,
      sorts: start.sorts,
      scheme: start.scheme?.viewName ?? '',
      /** All that came with the rows last. */
      answer: {} as Row,
    })
    const idOf = (row: R) => (id ? (row as Row)[id] : ((row as Row).rowId ?? (row as Row).F_Id)) ?? row
    const rows = pagedRows<R>({
      size: tab.size ?? 10,
      idOf,
      async ask(n) {
        void badge?.().then(
          (number) => (tabs[i]!.number = number),
          () => {},
        )
        const overlay = options.waiting && rows.state.rows.length > 0 && page.active
        if (overlay) showLoading('加载中', { mask: true })
        try {
          const answer = await readPage(
            tab,
            { ...asked.values, ...tab.fixed },
            sortKey(asked.sorts, sort?.all),
            n,
          )
          asked.answer = answer.answer
          return answer
        } finally {
          if (overlay) hideLoading()
        }
      },
      failed: (error) => page.showMsg(failureText(error)),
    })
    return { tab, asked, idOf, ...rows, entries: listOfTab(cards, i, mode) }
  }

  const box = shallowRef<{ pageShow(): Promise<boolean> }>()
  /** Counts what makes ticks void: a search, another tab or mode, a reload. */
  const turn = shallowRef(0)
  let opened: unknown
  let documentClosed = false

  async function more() {
    if (!(await current.value.more())) return
    if (options.end) options.end(current.value.state.total)
    else if (options.end !== false) page.showMsg('已加载全部', 'success')
  }

  /** Lays the values over what the list asks with, and asks for page 1. */
  function search(filters?: readonly Filter[], values: Values = {}) {
    const { asked } = current.value
    if (filters) asked.filters = [...filters]
    asked.values = { ...asked.values, ...values } as FilterValues
    turn.value++
    return current.value.restart()
  }

  function changeTab(i: number) {
    if (current.value.tab.forget && i !== at.tab) void current.value.forget()
    at.tab = i
    turn.value++
    if (!current.value.state.rows.length) void more()
  }

  function changeMode(mode: number) {
    at.modes = at.modes.with(at.tab, mode)
    turn.value++
    if (!current.value.state.answered) void more()
  }

  function changeSorts(sorts: readonly SortField[]) {
    const { asked, tab } = current.value
    asked.sorts = [...sorts]
    const { identity = '', save } = tab.sort ?? {}
    if (!identity || save === false) return
    void editUserView(
      {
        F_Id: cache.get('userSorterConfig')?.[identity]?.id ?? '',
        UserView_Config: JSON.stringify(sortKey(sorts, true)),
        UserView_Identity: identity,
        UserView_Type: 'sorterConfig',
        UserView_User: cache.get('erpUserInfo')?.UserInfo.UserId ?? null,
      },
      'userSorterConfig',
    )
  }

  /** Reads again what a change may have touched. */
  function reload() {
    turn.value++
    const { tab, reload, restart } = current.value
    if (tab.reload === 'allTabs') for (const list of lists.flat()) if (list !== current.value) list.forget()
    const row = opened
    opened = undefined
    return tab.reload ? restart({ keep: true }) : reload(row)
  }

  useBus('refreshList', () => (documentClosed = !page.active))
  let shownBefore = false
  onPageShow(async () => {
    const { reloadAfter } = options
    const isDue =
      !!storage.get('changeOrder') ||
      (reloadAfter === 'document' && documentClosed) ||
      reloadAfter === 'every show'
    storage.remove('changeOrder')
    documentClosed = false
    const isFirst = !shownBefore
    shownBefore = true
    // the search that a return from a selection page starts brings the changes, too
    if (!(await box.value?.pageShow()) && isDue && !isFirst) await reload()
  })
  onReachBottom(() => {
    if (current.value.state.rows.length) void more()
  })

  void more()

  return {
    options,
    tabs,
    box,
    get turn() {
      return turn.value
    },
    idOf: (row: R) => current.value.idOf(row),
    get modes() {
      return declared[at.tab]!.modes?.map(({ text }, value) => ({ text, value })) ?? []
    },
    get tab() {
      return at.tab
    },
    get mode() {
      return at.modes[at.tab]!
    },
    /** The list of the tab and mode that is shown. */
    get current() {
      return current.value
    },
    get rows() {
      return current.value.state.rows
    },
    search,
    more,
    reload,
    changeTab,
    changeMode,
    changeSorts,
    /** Remembers the row whose page a reload is to read; without one, page 1. */
    open(row?: R) {
      opened = row && current.value.idOf(row)
    },
  }
}

export type List<R extends object = Row> = ReturnType<typeof useListPage<R>>

const setOnly = (values: Values) =>
  Object.fromEntries(
    Object.entries(values).filter(
      ([, value]) => value != null && value !== '' && !(Array.isArray(value) && !value.length),
    ),
  )
