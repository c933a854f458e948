import { computed, shallowReactive, watch } from 'vue'
import { usePage } from '@/host'
import type { Row } from '@/utils/records'

/** The rows that are ticked: `useListPage` gives this, and any other list can. */
export interface TickedList<R> {
  readonly rows: readonly R[]
  readonly idOf: (row: R) => unknown
  /** Reads the rows again. Gives whether there was an answer; else the user knows why. */
  renew(): Promise<boolean>
  /** Changes with whatever makes the ticks void. */
  readonly turn: unknown
}

export interface TickRules<R> {
  /** What all ticked rows must share, such as the customer's id. */
  share?: (row: R) => unknown
  /** What is said when they don't share it. */
  message?: string
  /** Rows are compared only as they are taken, and any can be ticked. */
  late?: true
  /** Why a row can't be ticked, which select-all tells, too; true: no reason is told, and select-all passes it over. */
  refuse?: (row: R) => string | boolean | undefined
  /** What a second tap on select-all does, or one while some are ticked; it only ticks when missing. False: there is none. */
  all?: 'untick all' | 'untick any' | false
  order?: 'ticking'
}

/** What documents take over from a row: its partner and its prices, how much of it is open, and its state. */
const telling = [
  /(Customer|Supplier|Partner|Receiver|Sender)(Id|_?Nick)?$/,
  /(Entry_?|Tax)Price$/,
  /(Entry_?|Wait\w*|Un\w*|Plan|Receipt|Payment|Inspection)(M?Quantity|Amount|Total)$/,
  /(Demand|InspectionLeft|EntryPurchase)$/,
  // whether there is enough of a material is no state of the row
  /^(?!.*Picking).*Status$|IsClosed$/,
]
const isAsSeen = (seen: Row, now?: Row) =>
  !!now &&
  Object.entries(now)
    .filter(([name]) => telling.some((names) => names.test(name)))
    .every(([name, value]) => String(seen[name] ?? '') === String(value ?? ''))

/**
 * Ticks by row id. Select-all follows the same rules as a single tap. `state` goes to the cards as `ticked`; `latest`
 * gives the ticked rows to work with.
 */
export function useRowTicks<R extends object>(
  list: TickedList<R>,
  /** A function where tabs have rules of their own; without rules a tab has no ticks. */
  rules: TickRules<R> | (() => TickRules<R> | undefined) = {},
) {
  const page = usePage()
  /** By their ids, each as the user saw it: the list may be read again meanwhile. */
  const ticked = shallowReactive(new Map<unknown, R>())
  const tick = (row: R) => ticked.set(list.idOf(row), row)
  const current = () => (typeof rules === 'function' ? rules() : rules)
  const isTicked = (row: R) => ticked.has(list.idOf(row))
  const rows = computed(() => list.rows.filter(isTicked))
  watch(
    () => list.turn,
    () => ticked.clear(),
    { flush: 'sync' },
  )

  /** Why the rows can't be ticked together. */
  function conflict(together: readonly R[], isTaking = false) {
    const { share, message = '不能同时选择', late = false } = current() ?? {}
    return share && late === isTaking && new Set(together.map((row) => share(row) ?? '')).size > 1
      ? message
      : undefined
  }

  function toggle(row: R) {
    const rules = current()
    if (!rules) return
    if (ticked.delete(list.idOf(row))) return
    const reason = rules.refuse?.(row) || conflict([...rows.value, row])
    if (!reason) {
      // others have left the list meanwhile
      if (!rows.value.length) ticked.clear()
      tick(row)
    } else if (reason !== true) page.showMsg(reason)
  }

  function toggleAll() {
    const { refuse, all } = current() ?? {}
    const reasons = list.rows.map((row) => refuse?.(row))
    const free = list.rows.filter((_, i) => !reasons[i])
    if (all === 'untick any' ? rows.value.length : all && free.every(isTicked)) return ticked.clear()
    const reason = reasons.find((reason) => typeof reason === 'string') ?? conflict(free)
    if (reason !== undefined) page.showMsg(reason)
    else {
      // in the list's order, whatever was ticked before
      ticked.clear()
      free.forEach(tick)
    }
  }

  return {
    /** For a card: null when the row can't be ticked, undefined where there are no ticks. */
    state(row: R) {
      const rules = current()
      return rules && (rules.refuse?.(row) === true ? null : isTicked(row))
    },
    /** Whether there are ticks here: a tab may have none. */
    get offered() {
      return !!current()
    },
    get hasAll() {
      return current()?.all !== false
    },
    toggle,
    toggleAll,
    /** Ticks rows again, as after work with them that has failed. */
    restore: (rows: readonly R[]) => rows.forEach(tick),
    clear: () => ticked.clear(),
    get count() {
      return rows.value.length
    },
    get rows() {
      return rows.value
    },
    latest,
  }

  /**
   * The ticked rows as the server has them now. Nothing, after a message, when they don't belong together, or when one
   * of them isn't what the user saw: then the list shows what it is, and none is ticked.
   */
  async function latest() {
    const shown = together()
    // all of them may have left the list, while another tab was shown
    if (!shown || !ticked.size) return shown
    if (!(await list.renew())) return
    const now = new Map(rows.value.map((row) => [list.idOf(row), row]))
    if ([...ticked].every(([id, seen]) => isAsSeen(seen as Row, now.get(id) as Row))) return together()
    ticked.clear()
    page.showMsg('所选数据已有变动，列表已刷新，请重新选择')
  }

  /**
   * The ticked rows, in the list's order or in that of ticking. Nothing, after a message, when they don't belong
   * together.
   */
  function together() {
    const reason = conflict(rows.value, true)
    if (reason) return page.showMsg(reason)
    const byId = new Map(rows.value.map((row) => [list.idOf(row), row]))
    return current()?.order ? [...ticked.keys()].flatMap((id) => byId.get(id) ?? []) : rows.value
  }
}

export type Ticks<R extends object> = ReturnType<typeof useRowTicks<R>>
