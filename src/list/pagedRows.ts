import { shallowReactive } from 'vue'
import { mergeRows, type IdOf } from './mergeRows'

/** One page as a server gives it. Without a total the list ends at a page that isn't full. */
export interface Page<Row> {
  rows: Row[]
  total?: number
  /** How many rows the server counts to a page, where it decides. */
  size?: number
}

/**
 * Rows that are read page by page: the answer to an older question is dropped, one page is asked for at a time,
 * and no row is listed twice. A failure leaves the rows as they are, and the next try asks for the same page.
 */
export function pagedRows<Row extends object>({
  ask,
  size,
  idOf,
  failed,
}: {
  /** Rejects when there is no answer. Size 0 leaves it to the server. */
  ask: (page: number, size: number) => Promise<Page<Row>>
  size: number
  idOf: IdOf<Row>
  failed: (error: unknown) => void
}) {
  const state = shallowReactive({
    rows: [] as Row[],
    total: 0,
    /** Page 1 is there, if only without rows. */
    answered: false,
    loading: false,
    failed: false,
  })
  /** How many rows are asked for, and how many the server counts to a page. */
  let asked = size
  let perPage = size
  let question = 0
  /** Nothing new came down to the end: what is missing has moved up. */
  let ended = false
  /** The end was reached while there was no time for it. */
  let moreWanted = false
  let isCounted = false

  /** What was asked for last. */
  let latest: Promise<unknown> | undefined

  /** Waits until nothing is on its way, and gives whether the rows are there. */
  async function settled() {
    for (let seen; seen !== latest; await seen) seen = latest
    return !state.failed
  }

  const load = (...question: Parameters<typeof loadPage>) => {
    const answer = loadPage(...question)
    latest = answer
    return answer
  }

  /** Gives what the answer was; nothing when it failed or a later question took its place. */
  async function loadPage(page: number, take: (rows: Row[], grown: number) => void | false, count = asked) {
    const own = ++question
    state.loading = true
    state.failed = false
    try {
      const { rows, size, ...answer } = await ask(page, count)
      if (own !== question) return
      if (count === asked) perPage = size || asked || perPage || rows.length
      const isLast = rows.length < (count || perPage)
      const total = answer.total ?? (isLast ? (page - 1) * perPage + rows.length : undefined)
      const known = new Set(state.rows.map(idOf))
      const grown = total !== undefined && isCounted ? total - state.total : 0
      const isTaken = take(rows, grown) !== false
      if (isTaken) {
        // there is one more, at least
        state.total = total ?? state.rows.length + 1
        isCounted = total !== undefined
      }
      const hasNew = rows.some((row) => !known.has(idOf(row)))
      return { isTaken, hasFallen: grown < 0, isEmpty: !rows.length, hasNew }
    } catch (error) {
      if (own !== question) return
      state.failed = true
      failed(error)
    } finally {
      if (own === question) state.loading = false
    }
  }

  function forget() {
    question++
    Object.assign(state, { rows: [], total: 0, answered: false, loading: false, failed: false })
  }

  /** Reads from the first row on, in place of all that are shown; a failure leaves those. */
  function begin(count?: number, { unlessEmpty = false, take = (rows: Row[]) => rows } = {}) {
    const { answered } = state
    // rows that stay after a failure may be another question's, or out of date: the next page isn't theirs
    state.answered = false
    return load(
      1,
      (rows) => {
        const stays = unlessEmpty && !rows.length
        state.answered = stays ? answered : true
        if (stays) return false
        state.rows = take(rows)
        ended = false
      },
      count,
    )
  }

  /**
   * Page 1 in place of all rows; those may stay until it is there, or also when it is empty. `all` asks for everything
   * at once. Gives what the answer was, where it counted.
   */
  function restart({ keep = false as boolean | 'unless found', all = false } = {}) {
    if (!keep) forget()
    perPage = asked = all ? 10000 : size
    return begin(undefined, { unlessEmpty: keep === 'unless found' })
  }

  /** The next page; true when there is none. */
  async function more(): Promise<boolean> {
    moreWanted = state.loading
    if (state.loading) return false
    if (!state.answered) {
      await reload()
      return false
    }
    if (ended || state.rows.length >= state.total) return true
    for (let page = Math.floor(state.rows.length / perPage) + 1; ; page++) {
      const answer = await merge(page)
      if (!answer) return false
      if (!answer.isTaken) {
        await reload(1)
        return false
      }
      // rows have gone meanwhile, so others moved up a page, past the reader
      if (answer.hasFallen && page > 1 && !(await merge(page - 1))) return false
      if (answer.hasNew) return false
      // rows have come in above: this page held only known ones
      if (answer.isEmpty || page * perPage >= state.total) return (ended = true)
    }
  }

  const merge = (page: number) =>
    load(page, (rows, grown) => {
      // without ids nobody can tell which of them have only moved
      if (grown && state.rows.some((row) => idOf(row) === row)) return false
      state.rows = mergeRows(state.rows, rows, idOf, (page - 1) * perPage)
    })

  /**
   * All rows that are shown, as they are now; the next page goes on behind them. `further` pages are read with them: new
   * rows push others down. What lies behind those goes again. Gives what the answer was, where it counted.
   */
  async function reload(further = 0) {
    moreWanted = state.loading
    const shown = Math.ceil(state.rows.length / perPage) * perPage
    const known = new Set(state.rows.map(idOf))
    const take = (rows: Row[]) => {
      const last = rows.findLastIndex((row) => known.has(idOf(row)))
      return last < 0 ? rows : rows.slice(0, Math.max(shown, last + 1))
    }
    const answer = await begin(shown ? shown + further * perPage : asked, { take })
    if (answer && moreWanted) void more()
    return answer
  }

  /** One of the rows as it is now, where it stands. */
  const replace = (row: Row) =>
    void (state.rows = state.rows.map((one) => (idOf(one) === idOf(row) ? row : one)))

  return { state, forget, restart, more, reload, replace, settled }
}
