import { defineComponent, h, shallowRef, type PropType, type VNodeArrayChildren } from 'vue'
import type { nearParts } from './nearParts'

export type DrawRow = (props: { row: never }) => VNodeArrayChildren

/** A few rows in a component of their own: a change redraws those that it touches, however long the list is. */
export default defineComponent({
  props: {
    rows: { type: Array as PropType<readonly object[]>, required: true },
    idOf: { type: Function as PropType<(row: never) => unknown>, required: true },
    draw: { type: Function as PropType<DrawRow>, required: true },
    near: { type: Function as PropType<ReturnType<typeof nearParts>>, required: true },
  },
  setup(props) {
    const root = shallowRef<HTMLElement | null>(null)
    const part = props.near(root)

    return () =>
      part.drawn
        ? h(
            'div',
            { ref: root, class: 'list-part' },
            props.rows.map((row) =>
              h('div', { key: props.idOf(row as never) as string }, props.draw({ row: row as never })),
            ),
          )
        : h('div', { ref: root, class: 'list-part', style: { height: `${part.height}px` } })
  },
})

export const partSize = 5

/** Cuts rows into parts; a part whose rows are the same as before stays the same list. */
export const parts = <Row>(
  rows: readonly Row[],
  before: readonly (readonly Row[])[] = [],
  size = partSize,
): (readonly Row[])[] =>
  Array.from({ length: Math.ceil(rows.length / size) }, (_, i) => {
    const part = rows.slice(i * size, (i + 1) * size)
    const old = before[i]
    return old?.length === part.length && old.every((row, k) => row === part[k]) ? old : part
  })
