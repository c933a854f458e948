import { shallowReactive } from 'vue'
import { tellFailure } from '@/api/tellFailure'
import { onPageLoad, onPageShow, useBus, usePage } from '@/host'

/**
 * For the setup() of a picker's page: rows that come in one answer, read once, or each time the page shows and
 * after each change. Those that are there stay until others have come, the answer to an older question is dropped, and
 * a failure is told, unless `load` is told otherwise.
 */
export function useRows<Row extends object>(
  ask: () => Promise<readonly Row[] | null | undefined>,
  { every }: { every?: 'show' } = {},
) {
  const page = usePage()
  const source = shallowReactive({ rows: undefined as readonly Row[] | undefined, failed: false, load })
  let question = 0
  if (every) {
    onPageShow(load)
    useBus('changed', () => page.active && void load())
  } else onPageLoad(load)
  return source

  async function load({ tellsFailure = true } = {}) {
    const own = ++question
    source.failed = false
    try {
      const rows = await ask()
      if (own === question) source.rows = rows ?? []
    } catch (error) {
      if (own !== question) return
      source.failed = true
      if (tellsFailure) tellFailure(page)(error)
    }
  }
}
