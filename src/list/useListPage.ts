import { computed, shallowReactive, shallowRef } from 'vue'
import type { Filter } from '@/component/search-box'
import { getListConfig } from '@/config/cards'
import { getConditions } from '@/config/conditions'
import { listOfTab, type ListKey } from '@/config/lookup'
import { onPageShow, onReachBottom, useBus, usePage } from '@/host'
import { watchChanges } from '@/session/changes'
import type { Row } from '@/utils/records'
import { oneList, type ListTab } from './oneList'
import type { Values } from './source'
import type { TickedList } from './useRowTicks'

type Part<R extends object, Own> = Partial<ListTab<R>> & Partial<NoInfer<Own>>
type Tab<R extends object, Own> = Part<R, Own> & {
  title: string
  /** Two forms of one tab, between which the user chooses; each is a list of its own. */
  modes?: readonly (Part<R, Own> & { text: string })[]
}

/**
 * What holds for all tabs may stand beside `tabs`; a list without tabs says it there. `Own` is what a page adds to its
 * tabs, or to their modes, and finds again in `list.current.tab`.
 */
export interface ListOptions<R extends object = Row, Own = unknown> extends Partial<ListTab<R>> {
  /** The name of the page in the tables of conditions and cards. */
  pageKey?: ListKey
  tabs?: readonly Tab<R, Own>[]
  /** The page shows these tabs alone, the first one first, and may have another title then. */
  only?: { tabs: readonly number[]; title?: string }
  /** The tab to begin with. */
  start?: number
  /** Every tab takes the filters and the card that the tables have for this one. */
  tableTab?: number
  /** The line above the rows; missing: "总计 n 条". */
  total?: false | ((total: number, scheme: string) => string)
  searchBox?: false
  /** Values of the page's query that its first tab asks with; where one is given, there is no search box. */
  given?: readonly string[]
  /**
   * No scan button; or a look at each text before it is searched, which is true when the page has dealt with it. A
   * hand scanner types what it reads, so typed texts pass it, too.
   */
  scan?: false | ((text: string) => boolean)
  /** One text is scanned after the other: the search bar keeps the focus, and the next text takes the place of the last. */
  forScanner?: true
  /**
   * The list leads to one row that is looked for: a search with a single hit opens it, and the list is empty then; one
   * without a hit says so, and the rows stay.
   */
  hits?: { open: (row: R) => Promise<boolean>; none: string }
  /** An overlay covers the page while further rows are on their way, or with every request. */
  overlay?: 'more' | 'always'
  /** How long messages stay, in ms; 1500 when missing. */
  messageTime?: number
  /** Tells that all rows are there; missing: a message does. */
  end?: false | ((total: number) => void)
  /** Going back to a tab without rows tells that, too. */
  tellsEmpty?: true
  /** What the user searches holds for all tabs. They forget their rows when they are left. */
  oneSearch?: true
  /** A change moves rows between the tabs: with each reload the others are forgotten, and load when they are opened. */
  linked?: true
  /** Rows are ticked on this tab alone, and stay so while another one is shown, whose buttons are for them, too. */
  ticksOf?: number
  /** When it reloads as it shows; missing: after something changed. What was only looked at leaves the ticks. */
  reloadAfter?: 'every document' | 'every show'
  /** A selection page keeps its rows and ticks until a search has brought others. */
  isPicker?: true
  /** A signal of the page's own, read whenever it shows: what it is to reload. */
  changed?: () => ListTab['reload']
}

/** A list page: filters, query schemes, sorting, paging, tabs, and the reload on return. `ListPage` draws it. */
export function useListPage<R extends object = Row, Own = unknown>(options: ListOptions<R, Own>) {
  const { pageKey, tableTab, only, overlay, messageTime, end, tellsEmpty, ticksOf, reloadAfter, isPicker } =
    options
  const page = usePage()
  const given = (options.given ?? []).flatMap((name) => (page.query[name] ? [[name, page.query[name]]] : []))
  if (messageTime) page.msgTime = messageTime
  if (only?.title) page.title = only.title

  const declared = options.tabs ?? [{ title: '' } as Tab<R, Own>]
  const tabs = declared.map(({ title }, i) =>
    shallowReactive({ title, hidden: only && !only.tabs.includes(i), number: 0 }),
  )
  const conditions = getConditions(pageKey)
  const cards = getListConfig(pageKey)
  // where nothing can be chosen, the user's query scheme would narrow the rows unseen
  const unseen = given.length ? { view: undefined } : {}
  const lists = declared.map(({ modes = [{}], ...tab }, i) =>
    modes.map((mode, k) =>
      oneList<R, Own>({ ...options, ...tab, ...mode, ...unseen } as ListTab<R> & Own, {
        page,
        conditions: listOfTab(conditions, tableTab ?? i, k),
        entries: listOfTab(cards, tableTab ?? i, k),
        overlay,
        isPicker,
        given: i ? {} : Object.fromEntries(given),
        showBadge: (number) => (tabs[i]!.number = number),
      }),
    ),
  )
  const shown = shallowReactive({ tab: options.start ?? only?.tabs[0] ?? 0, modes: declared.map(() => 0) })
  const current = computed(() => lists[shown.tab]![shown.modes[shown.tab]!]!)

  /** The search box, which may bring an answer from a selection page. */
  const box = shallowRef<{ pageShow(): Promise<boolean> }>()
  /** The element in which `ListPage` draws the list. */
  const root = shallowRef<Element | null>(null)

  void more()

  async function more() {
    const { more, state, shown } = current.value
    const isOverdue = !state.answered
    let isEnd: boolean
    let known: number
    let seen: number
    do {
      known = state.rows.length
      seen = shown.value.length
      isEnd = await more()
      // after a page that is hidden as a whole, the list would seem to end
    } while (!isEnd && state.rows.length > known && shown.value.length === seen)
    // the search that has failed is made up for
    if (isPicker && isOverdue && state.answered) current.value.turn.value++
    if (!isEnd) return
    if (end) end(state.total)
    else if (end !== false) page.showMsg('已加载全部', 'success')
  }

  function changeTab(tab: number) {
    if (tab === shown.tab) return
    const { tab: left, forget, asked } = current.value
    if (left.forget || options.oneSearch) forget()
    shown.tab = tab
    if (options.oneSearch) Object.assign(current.value.asked, asked)
    toTop()
    const { answered, rows } = current.value.state
    if (!answered || (tellsEmpty && !rows.length)) void more()
  }

  function changeMode(mode: number) {
    if (mode === shown.modes[shown.tab]) return
    shown.modes = shown.modes.with(shown.tab, mode)
    toTop()
    void current.value.restart()
  }

  async function search(filters: readonly Filter[], values: Values, all = false) {
    if (options.hits) return lookFor(options.hits, filters, values)
    const { asked, restart, turn } = current.value
    asked.filters = [...filters]
    asked.values = { ...asked.values, ...values } as typeof asked.values
    asked.searched = { ...asked.searched, ...values }
    // a selection page keeps its rows and ticks until there are others
    if (!isPicker) {
      turn.value++
      toTop()
    }
    const isAnswered = await restart({ all, keep: isPicker })
    if (!isPicker || !isAnswered) return
    turn.value++
    toTop()
    const { state, shown } = current.value
    if (state.rows.length && !shown.value.length) await more()
  }

  async function lookFor(
    { open, none }: NonNullable<typeof options.hits>,
    filters: readonly Filter[],
    values: Values,
  ) {
    const { seek, reset, state } = current.value
    const hasFound = await seek(filters, values)
    if (hasFound === false) page.showMsg(none)
    if (!hasFound || page.closed) return
    toTop()
    const [row, ...others] = state.rows
    if (others.length || !Object.values(values).some(Boolean)) return
    if (await open(row!)) reset()
  }

  /**
   * For controls of the page's own: adds to what the list is asked by, and a filter of the same field shows it; `all`
   * loads all matches at once.
   */
  function narrow(values: Values, all?: boolean) {
    const filters = current.value.asked.filters.map((filter) =>
      filter.fieldName in values
        ? ({ ...filter, value: values[filter.fieldName], isChosen: true } as Filter)
        : filter,
    )
    return search(filters, values, all)
  }

  /**
   * For a question that no filter can put, such as what lies under a label: its answer takes the place of the rows. The
   * filters stay as they are, and the next search or reload asks by them again.
   */
  async function askInstead(values: Values) {
    if (!(await current.value.askInstead(values))) return
    current.value.turn.value++
    toTop()
  }

  /** After a change; a search may have brought it already to the list that is shown. Without a change ticks stay. */
  async function reload(form = current.value.tab.reload, { isThere = false, keepsTicks = false } = {}) {
    if (form === 'all tabs' || options.linked)
      for (const list of lists.flat()) {
        if (list === current.value) continue
        if (keepsTicks && lists[ticksOf ?? -1]?.includes(list)) void list.renew()
        else {
          list.forget()
          list.turn.value++
          list.showCount()
        }
      }
    if (isThere) return
    if (keepsTicks) return void (await current.value.renew())
    current.value.turn.value++
    if (!form) return current.value.reload()
    await current.value.restart({ keep: true })
    toTop()
  }

  /** For new rows: else the end of a shorter list would be reached at once. */
  const toTop = () => root.value?.closest('.page-scroll')?.scrollTo(0, 0)

  let isNew = true
  let documentClosed = false
  const hasChanged = watchChanges()
  useBus('refreshList', () => (documentClosed = !page.active))
  onPageShow(async () => {
    const form = options.changed?.()
    const isChanged = hasChanged() || !!form || reloadAfter === 'every show'
    const isSeen = reloadAfter === 'every document' && documentClosed
    documentClosed = false
    const isReload = (isChanged || isSeen) && !isNew
    isNew = false
    // the search that a return from a selection page starts brings the changes, too
    const isThere = await box.value?.pageShow()
    if (isReload) await reload(form, { isThere, keepsTicks: !isChanged })
  })
  useBus('changed', () => page.active && hasChanged() && void reload())
  onReachBottom(() => {
    if (current.value.state.rows.length) void more()
  })

  return {
    options,
    tabs,
    box,
    root,
    hasBox: options.searchBox !== false && !given.length,
    /** The list of the tab and mode that are shown. */
    get current() {
      return current.value
    },
    get tab() {
      return shown.tab
    },
    get mode() {
      return shown.modes[shown.tab]!
    },
    get modes() {
      return declared[shown.tab]!.modes?.map(({ text }, value) => ({ text, value })) ?? []
    },
    get rows() {
      return current.value.shown.value
    },
    idOf: (row: R) => current.value.idOf(row),
    renew: () => current.value.renew(),
    /** Changes with what makes ticks void: a search, another tab or mode, a reload. */
    get turn() {
      return `${shown.tab} ${shown.modes[shown.tab]} ${current.value.turn.value}`
    },
    /** The rows of one tab with their ticks, whichever tab is shown. */
    ticksOf: (tab: number): TickedList<R> => {
      const list = () => lists[tab]![shown.modes[tab]!]!
      return {
        get rows() {
          return list().shown.value
        },
        idOf: (row) => list().idOf(row),
        renew: () => list().renew(),
        get turn() {
          return list().turn.value
        },
      }
    },
    more,
    changeTab,
    changeMode,
    /** Takes what the search box hands over, and asks for page 1. */
    search,
    narrow,
    askInstead,
    reload,
  }
}

export type List<R extends object = Row> = ReturnType<typeof useListPage<R>>
