import { nextTick, watch, type Ref } from 'vue'

/** Rows that come or go above the screen leave what the user looks at where it is. `parts` are the rows as drawn. */
export function keepPlace<Row>(
  root: Readonly<Ref<Element | null>>,
  parts: () => readonly (readonly Row[])[],
  idOf: (row: Row) => unknown,
) {
  /** The upper edges of the rows that are drawn. */
  function edges(parts: readonly (readonly Row[])[]) {
    const drawn = root.value!.querySelectorAll('.list-part')
    const rows = parts.flatMap((rows, i) =>
      [...(drawn[i]?.children ?? [])].map(
        (row, k) => [idOf(rows[k]!), row.getBoundingClientRect().top] as const,
      ),
    )
    return new Map(rows)
  }

  watch(parts, async (now, before) => {
    const scroller = root.value?.closest('.page-scroll')
    const rows = now.flat()
    const isMoved = before.flat().some((row, i) => !rows[i] || idOf(row) !== idOf(rows[i]))
    if (!isMoved || !scroller?.scrollTop) return
    const { top, bottom } = scroller.getBoundingClientRect()
    const seen = [...edges(before)].filter(([, edge]) => edge > top && edge < bottom)
    await nextTick()
    const drawn = edges(now)
    const moved = ([id, edge]: (typeof seen)[number]) => Math.abs(drawn.get(id)! - edge)
    // the row that the user has changed may have gone elsewhere by itself
    const [kept] = seen.filter(([id]) => drawn.has(id)).sort((a, b) => moved(a) - moved(b))
    // cards have their whole height only some frames after they were drawn
    for (let frame = 0; kept && frame < 4; frame++) {
      scroller.scrollTop += (edges(parts()).get(kept[0]) ?? kept[1]) - kept[1]
      await new Promise(requestAnimationFrame)
    }
  })
}
