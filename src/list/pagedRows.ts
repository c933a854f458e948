import { shallowReactive } from 'vue'
import { appendRows, mergeRows, type IdOf } from './mergeRows'

/** One page as a server gives it. Without a total the list ends at a page that isn't full. */
export interface Page<Row> {
  rows: Row[]
  total?: number
  /** How many rows the server counts to a page, where it decides. */
  size?: number
}

/**
 * Rows that are read page by page: the answer to an older question is dropped, one further page is asked for at a
 * time, and no row is listed twice. A failure leaves the rows as they are; `failed` tells it.
 */
export function pagedRows<Row extends object>({
  ask,
  size = 0,
  idOf,
  failed,
}: {
  /** Rejects when there is no answer. */
  ask: (page: number) => Promise<Page<Row>>
  /** 0: the server decides. */
  size?: number
  idOf: IdOf<Row>
  failed: (error: unknown) => void
}) {
  const state = shallowReactive({
    rows: [] as Row[],
    total: 0,
    /** The latest question for page 1 was answered. */
    answered: false,
    loading: false,
    /** The last question had no answer. */
    failed: false,
  })
  let question = 0
  let perPage = size
  /** The last page brought nothing new, so what is missing isn't further down. */
  let atEnd = false
  let moreWanted = false

  /** Gives whether the answer was taken: only the latest one is. */
  async function load(page: number, take: (answer: Page<Row>, fell: number) => void) {
    const own = ++question
    state.loading = true
    state.failed = false
    try {
      const answer = await ask(page)
      if (own !== question) return false
      perPage = answer.size || perPage || answer.rows.length
      take(answer, state.total - (answer.total ?? state.total))
      state.total = answer.total ?? state.rows.length + (answer.rows.length < perPage ? 0 : 1)
      return true
    } catch (error) {
      if (own !== question) return false
      state.failed = true
      failed(error)
      return false
    } finally {
      if (own === question) state.loading = false
    }
  }

  function forget() {
    question++
    Object.assign(state, { rows: [], total: 0, answered: false, loading: false, failed: false })
  }

  /** Page 1 in place of all rows, which stay until then if they still hold. */
  function restart({ keep = false } = {}) {
    if (!keep) forget()
    return load(1, ({ rows }) => {
      state.rows = rows
      state.answered = true
      atEnd = false
    })
  }

  /** The next page; true when there is none. */
  async function more(): Promise<boolean> {
    if (state.loading) {
      moreWanted = true
      return false
    }
    if (!state.answered) {
      await restart()
      return false
    }
    if (atEnd || state.rows.length >= state.total) return true
    // rows may have moved down since: then this page holds only known ones, and the next is asked for
    for (let page = Math.floor(state.rows.length / perPage) + 1; ; page++) {
      const before = state.rows.length
      const taken = await load(page, ({ rows }) => (state.rows = appendRows(state.rows, rows, idOf)))
      if (!taken || state.rows.length > before) return false
      if (page * perPage >= state.total) return (atEnd = true)
    }
  }

  /** Reads the page again that holds a row; without one, page 1. All other rows stay. */
  async function reload(opened?: unknown) {
    if (!state.answered) return restart()
    const index = Math.max(
      state.rows.findIndex((row) => idOf(row) === opened),
      0,
    )
    const start = perPage ? index - (index % perPage) : 0
    moreWanted = state.loading
    const taken = await load(start / (perPage || 1) + 1, ({ rows }, fell) => {
      state.rows = mergeRows(state.rows, rows, { start, size: perPage, fell, opened, idOf })
      atEnd = false
    })
    // it was on its way before, or asked for meanwhile
    if (taken && moreWanted) void more()
    return taken
  }

  return { state, forget, restart, more, reload }
}
