import { computed, shallowReactive, shallowRef } from 'vue'
import { failureText } from '@/api/send'
import { presetFilter, startFilters, type Filter, type FilterValues } from '@/component/search-box'
import type { Card } from '@/component/info-card/card'
import type { ListCardField } from '@/config/cards'
import { getSortConfig, type SortField, type SortMode } from '@/config/sortFields'
import { showLoading, topPage, type HostPage } from '@/host'
import { readView, saveView } from '@/session/userViews'
import type { Row } from '@/utils/records'
import { pagedRows } from './pagedRows'
import { presetRanges } from './presetRanges'
import { readPage, type Source, type Values } from './source'

/** What a tab says, or a mode of a tab. */
export interface ListTab<R extends object = Row> extends Source<R> {
  /**
   * What is asked for at the start. Filters show it and change it. Its ranges of document dates are those of the day of
   * each request, until the user chooses others: `presetRanges`.
   */
  preset?: () => Values
  /** Asked for until the first search, which may lift it: no filter shows it. */
  begins?: Values
  /** What the user has chosen on another page: comes before the preset, and is sent as it is. */
  chosen?: Values
  /** Goes with every request, whatever the user searches. */
  fixed?: Values
  /** The name under which the user's query schemes and his choice of filters are saved. */
  view?: string
  /** The list can be sorted. */
  sort?: {
    /** Missing: the fields that the table has for `view`. */
    fields?: readonly SortField[]
    /** The name under which the user's sorting is saved; with `save: false` it is only read. */
    identity?: string
    save?: false
    /** It also holds under a query scheme that has none of its own. */
    stays?: true
    /** Fields without a mode are sent, too. */
    all?: true
  }
  /** Filters that the table of conditions doesn't have; [] for none. */
  conditions?: readonly Filter[]
  /** The field of the row's own id; missing: `rowId`, or else `F_Id`. */
  id?: string
  /** Rows that aren't shown, although the server lists them. */
  hides?: (row: R) => boolean
  /** How its rows look, where that isn't in the table of cards. */
  card?: Card
  /** The address of a picture beside the texts of a card. */
  picture?: (row: R) => string
  /** The text of a link on the cards of the table. */
  link?: string
  /**
   * What is read again after a change. Missing: all rows that are shown, and the user stays where he is; else page 1
   * in their place, and with "all tabs" the others are forgotten.
   */
  reload?: 'page 1' | 'all tabs'
  /** The rows go when the tab is left. */
  forget?: true
  /** The number on the tab, asked for with each of its requests. */
  badge?: () => Promise<number>
}

interface Surroundings {
  page: HostPage
  conditions: readonly Filter[]
  entries: ListCardField[]
  overlay?: 'always' | 'more'
  isPicker?: true
  given: Values
  showBadge: (number: number) => void
}

/** The rows of one tab and mode, with what they are asked by. */
export function oneList<R extends object, Own>(
  tab: ListTab<R> & Own,
  { page, conditions, entries, overlay, isPicker, given, showBadge }: Surroundings,
) {
  const preset = { ...tab.preset?.(), ...tab.chosen, ...given }
  const ranges = presetRanges(() => tab.preset?.() ?? {}, isChosen)
  const start = startFilters(
    (tab.conditions ?? conditions).map((filter) =>
      filter.fieldName in preset ? presetFilter(filter, preset[filter.fieldName]) : filter,
    ),
    tab.view,
    tab.sort && savedSorts(tab.view, tab.sort),
  )
  // a scheme empties what it doesn't name, and that is sent, too
  const first = {
    ...tab.begins,
    ...preset,
    ...(start.scheme?.F_Id ? start.values : setOnly(start.values)),
  } as FilterValues
  const asked = shallowReactive({
    filters: start.filters,
    values: first,
    /** All that was searched by since the start. */
    searched: {} as Values,
    sorts: start.sorts as readonly SortField[],
    /** The name of the scheme in use. */
    scheme: start.scheme?.F_Id ? start.scheme.viewName : '',
    /** All that came with the rows last. */
    answer: {} as Row,
  })

  /** Whether the user has chosen a range himself, on the page before or here, where no filter may show it. */
  function isChosen(name: string) {
    if (tab.chosen && name in tab.chosen) return true
    const filter = asked.filters.find(({ fieldName }) => fieldName === name)
    return filter ? !!filter.isChosen : name in asked.searched
  }

  /** Counts what makes ticks void: a search, and a reload. */
  const turn = shallowRef(0)

  const idOf = (row: Row) => (tab.id ? row[tab.id] : (row.rowId ?? row.F_Id)) ?? row
  const rows = pagedRows<R>({
    size: tab.size ?? 10,
    idOf: idOf as (row: R) => unknown,
    ask,
    failed: (error) => page.showMsg(`列表读取失败：${failureText(error)}`),
  })

  const shown = computed(() => {
    const { hides } = tab
    return hides ? rows.state.rows.filter((row) => !hides(row)) : rows.state.rows
  })

  /** What is asked in place of the filters. */
  let instead: Values | undefined

  /** The answer to another question takes the place of the rows, and has no further page. */
  function askInstead(values: Values) {
    instead = values
    return rows.restart({ keep: true })
  }

  const byFilters =
    <Args extends unknown[], Result>(load: (...args: Args) => Result) =>
    (...args: Args) => {
      instead = undefined
      return load(...args)
    }
  const restart = byFilters(rows.restart)
  const forget = byFilters(rows.forget)

  /** What the rows that are shown were asked by. */
  let found = first
  /** A search that leaves the rows while there are no others. Gives whether there are; nothing when that isn't known. */
  async function seek(filters: readonly Filter[], values: Values) {
    asked.filters = [...filters]
    asked.values = { ...found, ...values } as FilterValues
    const answer = await restart({ keep: 'unless found' })
    if (answer?.isEmpty) asked.values = found
    if (answer) found = asked.values
    return answer && !answer.isEmpty
  }

  /** Puts the list back to where it was before the first search, without rows. */
  function reset() {
    asked.filters = [...start.filters]
    asked.values = found = first
    forget()
  }

  let uncover = () => {}

  async function ask(index: number, size: number) {
    showCount()
    const covers = topPage() === page && (overlay === 'always' || (overlay && rows.state.rows.length > 0))
    // nobody waits for the answer to an older question
    uncover()
    const answered = (uncover = covers ? showLoading('加载中', { mask: true }) : () => {})
    // a picker's rows are drawn by the time that they can be tapped
    let left = isPicker ? 100 : 0
    try {
      if (instead) {
        const { answer, rows } = await readPage(tab, instead, undefined, undefined, 999)
        asked.answer = answer
        return { rows, total: rows.length }
      }
      const values = { ...asked.values, ...presentRanges(), ...tab.fixed }
      const answer = await readPage(tab, values, sortKey(asked.sorts, tab.sort?.all), index, size)
      asked.answer = answer.answer
      if (isPicker) left = 500
      return answer
    } finally {
      if (covers) setTimeout(answered, left)
    }
  }

  /** The ranges as they are sent; a day later the filters show those of today. */
  function presentRanges() {
    const { moved, sent } = ranges.renew(asked.values)
    if (Object.keys(moved).length) {
      asked.values = { ...asked.values, ...moved }
      asked.filters = asked.filters.map((filter) => {
        const value = moved[filter.fieldName]
        return value ? { ...filter, value, preset: { ...filter.preset, value } } : filter
      })
    }
    return sent
  }

  let counting = 0
  /** A number that can't be had leaves the last one; a late one doesn't take the place of a newer. */
  function showCount() {
    const own = ++counting
    tab.badge?.().then(
      (number) => own === counting && showBadge(number),
      () => {},
    )
  }

  /** What the user has confirmed; a query scheme has a sorting of its own, and leaves his. */
  function saveSorts(sorts: readonly SortField[]) {
    const { identity, save } = tab.sort ?? {}
    if (identity && save !== false) void saveView('userSorterConfig', identity, sortKey(sorts, true))
  }

  return {
    ...rows,
    restart,
    forget,
    reload: byFilters(() => rows.reload()),
    /** The rows as they are now, whatever they were asked by. Gives whether there was an answer. */
    renew: async () => !!(await rows.reload(1)),
    askInstead,
    /** What the user has chosen, for a page that goes on with it as `chosen`. */
    chosen: () => ranges.chosen(asked.values),
    shown,
    turn,
    tab,
    asked,
    entries,
    idOf: idOf as (row: R) => unknown,
    saveSorts,
    showCount,
    seek,
    reset,
  }
}

/** The sort fields as the user left them, else with their own modes. */
function savedSorts(view = '', { fields, identity = '', stays }: NonNullable<ListTab['sort']>): SortField[] {
  const modes = readView<Record<string, SortMode>>('userSorterConfig', identity)
  const own = fields ?? getSortConfig(`QueryScheme-${view}`)
  return own.map((field) => {
    const sortMode = modes ? (modes[field.fieldValue] ?? '') : field.sortMode
    return { ...field, sortMode, ...(stays && { defaultSortMode: sortMode }) }
  })
}

/** The sort modes as the server takes them: of the fields that have one, or of all. */
function sortKey(sorts: readonly SortField[], all?: boolean): Values | undefined {
  const sent = sorts.filter(({ sortMode }) => all || sortMode)
  return sent.length
    ? Object.fromEntries(sent.map(({ fieldValue, sortMode }) => [fieldValue, sortMode]))
    : undefined
}

const setOnly = (values: Values) =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value === false || String(value ?? '')))
