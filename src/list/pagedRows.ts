import { shallowReactive } from 'vue'
import { goneRows, mergeRows, type IdOf } from './mergeRows'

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
  let asked = size
  let perPage = size
  let question = 0
  /** Nothing new came down to the end: what is missing has moved up. */
  let ended = false
  let moreWanted = false
  let isCounted = false

  /** Gives what the answer was; nothing when it failed or a later question took its place. */
  async function load(page: number, take: (rows: Row[], fell: number) => void) {
    const own = ++question
    state.loading = true
    state.failed = false
    try {
      const { rows, size, ...answer } = await ask(page, asked)
      if (own !== question) return
      perPage = size || asked || perPage || rows.length
      const isLast = rows.length < perPage
      const total = answer.total ?? (isLast ? (page - 1) * perPage + rows.length : undefined)
      const known = new Set(state.rows.map(idOf))
      const fell = total !== undefined && isCounted ? state.total - total : 0
      take(rows, fell)
      // there is one more, at least
      state.total = total ?? state.rows.length + 1
      isCounted = total !== undefined
      return { fell, ids: new Set(rows.map(idOf)), hasNew: rows.some((row) => !known.has(idOf(row))) }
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

  /**
   * Page 1 in place of all rows; those may stay until it is there. `all` asks for everything at once. Gives whether
   * the answer was taken.
   */
  async function restart({ keep = false, all = false } = {}) {
    if (!keep) forget()
    // rows that stay after a failure may be another question's: the next page isn't theirs
    state.answered = false
    asked = all ? 10000 : size
    const answer = await load(1, (rows) => {
      state.rows = rows
      state.answered = true
      ended = false
    })
    return !!answer
  }

  /** The next page; true when there is none. */
  async function more(): Promise<boolean> {
    moreWanted = state.loading
    if (state.loading) return false
    if (!state.answered) {
      await restart({ keep: true })
      return false
    }
    if (ended || state.rows.length >= state.total) return true
    for (let page = Math.floor(state.rows.length / perPage) + 1; ; page++) {
      const answer = await load(page, (rows) => {
        state.rows = mergeRows(state.rows, rows, idOf)
      })
      if (!answer) return false
      // rows have gone meanwhile, so others moved up a page, past the reader
      if (answer.fell > 0 && page > 1 && !(await merge(page - 1))) return false
      if (answer.hasNew) return false
      // rows have come in above: this page held only known ones
      if (!answer.ids.size || page * perPage >= state.total) return (ended = true)
    }
  }

  const merge = (page: number, drop: (rows: Row[], fell: number) => readonly Row[] = () => []) =>
    load(page, (rows, fell) => {
      const gone = new Set(drop(rows, fell))
      const kept = state.rows.filter((row) => !gone.has(row))
      state.rows = mergeRows(kept, rows, idOf, (page - 1) * perPage)
      ended = false
    })

  /** Reads the page again that holds a row; without one, page 1. All other rows stay. */
  async function reload(opened?: unknown) {
    // rows without an id of their own can't be found again
    if (!state.answered || state.rows.some((row) => idOf(row) === row)) return restart({ keep: true })
    moreWanted = state.loading
    const index = state.rows.findIndex((row) => idOf(row) === opened)
    const page = Math.floor(Math.max(index, 0) / (perPage || 1)) + 1
    let doubtful: Row[] = []
    const answer = await merge(page, (rows, fell) => {
      const before = state.rows.slice((page - 1) * perPage, page * perPage)
      const found = goneRows(before, rows, idOf, { fell, opened, isFirst: page === 1 })
      doubtful = found.doubtful
      return found.gone
    })
    if (!answer) return
    const missing = (rows: Row[]) => {
      const ids = new Set(rows.map(idOf))
      return doubtful.filter((row) => !ids.has(idOf(row)))
    }
    if (doubtful.length && !(await merge(page - 1, missing))) return
    // a row that was added, or moved by the change, most often stands on top now
    const hasMoved = index >= 0 && answer.fell <= 0 && !answer.ids.has(opened)
    if (page > 1 && (hasMoved || (answer.fell < 0 && !answer.hasNew))) await merge(1)
    if (moreWanted) void more()
  }

  return { state, forget, restart, more, reload }
}
