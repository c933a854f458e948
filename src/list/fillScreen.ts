import { onMounted, onUnmounted, type Ref } from 'vue'
import type { List } from './useListPage'

/**
 * Where the rows don't fill the screen, its end can't be reached: the next page is asked for. It goes by the real size
 * of `content`, since rows have theirs only some time after they came.
 */
export function fillScreen<R extends object>(
  list: List<R>,
  content: Readonly<Ref<Element | null>>,
  scroller: string,
) {
  const fill = new ResizeObserver(() => {
    const { clientHeight = 0, scrollHeight = 0 } = content.value?.closest(scroller) ?? {}
    const { rows, total, loading, failed } = list.current.state
    const hasRoom = clientHeight > 0 && scrollHeight <= clientHeight
    if (hasRoom && rows.length && rows.length < total && !loading && !failed) void list.more()
  })
  onMounted(() => fill.observe(content.value!))
  onUnmounted(() => fill.disconnect())
}
