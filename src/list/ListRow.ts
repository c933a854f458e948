import { h, type FunctionalComponent } from 'vue'

export type DrawRow = (props: { row: never }) => unknown

/** A row in a component of its own, so that a change redraws the rows that it touches and no others. */
const ListRow: FunctionalComponent<{ row: object; draw: DrawRow }> = ({ row, draw }) =>
  h('div', { class: 'list-row' }, draw({ row: row as never }) as never)
ListRow.props = ['row', 'draw']

export default ListRow
