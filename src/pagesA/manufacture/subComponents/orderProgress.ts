import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/** Something that answers tell of their rows: an attribute of the product, a process with its pieces, or both. */
export interface Column {
  dataIndex: string
  title: string
  LOCATION?: unknown
  /** The place of a process in its route. */
  SORT?: unknown
}

/** The columns of all answers, each once: a row can have one that came with a later answer. */
export const knownColumns = (known: readonly Column[], more: readonly Column[]) =>
  [...known, ...more].filter(
    ({ dataIndex }, i, all) => all.findIndex((column) => column.dataIndex === dataIndex) === i,
  )

const columnsOf = (row: Row, columns: readonly Column[]) =>
  columns.filter(({ dataIndex }) => (row[dataIndex] ?? null) !== null)

export const attributesIn = (row: Row, columns: readonly Column[]) =>
  columnsOf(row, columns)
    .filter(({ LOCATION }) => String(LOCATION) === '1')
    .map(({ title, dataIndex }) => ({
      OrderExtendAttr_Name: title,
      // shows without a value, too
      OrderExtendAttr_Value: String(row[dataIndex]) || ' ',
    }))

/** How far each process of a row is, as `StepLine` draws it. */
export function stepsIn(row: Row, columns: readonly Column[]) {
  const planned = readNumber(row.AssignProductQuantity)
  return columnsOf(row, columns)
    .filter(({ SORT }) => SORT)
    .sort((a, b) => readNumber(a.SORT) - readNumber(b.SORT))
    .map(({ title, dataIndex }) => {
      const done = readNumber(row[dataIndex])
      return {
        title,
        note: `完成数量:${String(row[dataIndex])}/${planned}`,
        state: done >= planned ? '✓' : `${Math.round((done / planned) * 100)}%`,
      }
    })
}
