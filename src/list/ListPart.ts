import { h, type FunctionalComponent, type VNodeArrayChildren } from 'vue'

export type DrawRow = (props: { row: never }) => VNodeArrayChildren

interface Props {
  rows: readonly object[]
  idOf: (row: never) => unknown
  draw: DrawRow
  /** Hears of every tap on a row, before the row does. */
  tapped: (row: never) => void
}

/** A few rows in a component of their own: a change redraws those that it touches, however long the list is. */
const ListPart: FunctionalComponent<Props> = ({ rows, idOf, draw, tapped }) =>
  h(
    'div',
    {
      class: 'list-part',
      onClickCapture({ target, currentTarget }: MouseEvent) {
        const index = [...(currentTarget as Element).children].findIndex((row) =>
          row.contains(target as Node),
        )
        if (index >= 0) tapped(rows[index] as never)
      },
    },
    rows.map((row) => h('div', { key: idOf(row as never) as string }, draw({ row: row as never }))),
  )
ListPart.props = ['rows', 'idOf', 'draw', 'tapped']

export default ListPart

export const partSize = 5

/** Cuts rows into parts; a part whose rows are the same as before stays the same list. */
export const parts = <Row>(rows: readonly Row[], before: readonly (readonly Row[])[] = []) =>
  Array.from({ length: Math.ceil(rows.length / partSize) }, (_, i) => {
    const part = rows.slice(i * partSize, (i + 1) * partSize)
    const old = before[i]
    return old?.length === part.length && old.every((row, k) => row === part[k]) ? old : part
  })
