/*
 * Builds the column descriptions for a table whose lines are measurements, items or samples. One
 * kind of value column serves the three: where a line is a measurement it works on that line,
 * otherwise `of` asks `find` for the row behind the cell. A typed value passes through `measured`
 * and a chosen result through `judged`; both get the preceding row and the present time, and
 * return just the fields that change. The dictionary words arrive later, so texts and headings
 * look them up when they are made.
 */
import { baseList } from '@/api/lists'
import type { LineColumn } from '@/document/LineTable.vue'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { isBounded, judged, measured, resultOf, verdict, type Result } from './measurements'
import { planWords, typedColumn, wordOf } from './plans'

interface Rows {
  /** The row that precedes one. */
  before(row: Row): Row | undefined
  /** Gives all measurements a result. */
  judgeAll(result: Result): void
  /** The row of an item in a sample, which may lack it. */
  find(item: Row, sample: number): Row | undefined
}

/** For setup(): the columns of the three layouts in which measurements are shown. */
export function measurementColumns({ before, judgeAll, find }: Rows) {
  const [items, tools, processes] = [planWords('items'), planWords('tools'), baseList('processList')]

  const read = (label: string, name: string, own?: Partial<LineColumn>): LineColumn => ({
    label,
    fieldName: `PlanActual_${name}`,
    type: 'read',
    ...own,
  })
  const number = (label: string, name: string) =>
    read(label, name, { text: (row) => String(row[`PlanActual_${name}`] || 0) })
  const subject = [
    read('检验项目', 'Step', { text: (row) => wordOf(items.value, row.PlanActual_Step), width: 110 }),
    read('检验项目验收标准', 'Item', { width: 130 }),
    read('检验工具或方法', 'Tool', { text: (row) => wordOf(tools.value, row.PlanActual_Tool), width: 120 }),
  ]
  // a limit that is missing isn't 0
  const limits = [number('基准', 'Standard'), read('上公差', 'Upper'), read('下公差', 'Lower')]
  const place = [
    read('工序', 'Process', {
      text: (row) => processes.value.find((process) => process.value === row.PlanActual_Process)?.label,
      width: 110,
    }),
    read('顺序', 'Sort', { width: 60 }),
    read('球标', 'Remark', { width: 60 }),
  ]
  /** The measured values. Where a line isn't a measurement, `of` finds its own, and a mark judges it. */
  const values = (label: string, of?: LineColumn['of']) =>
    typedColumn(label, 'PlanActual_Value', {
      of,
      // Only a row with a limit asks for a number; without one, a word may be typed.
      controlProps: (row) => ({
        label,
        isNumber: isBounded(row),
        mark: of && verdict(row.PlanActual_Value, row),
      }),
      // Replaces the `follow` of `typedColumn`, which would store 0 for an erased value: here
      // value, result and times go blank together.
      follow: (value, row) => measured(value as string, row, before(row), getShijian()),
      width: 140,
    })
  const result: LineColumn = {
    label: '判定结果',
    fieldName: 'PlanActual_Result',
    type: 'select',
    required: true,
    placeholder: '请选择',
    options: [
      { value: 1, label: 'YES' },
      { value: 2, label: 'NG' },
    ],
    text: (row) => ({ 1: 'YES', 2: 'NG' })[resultOf(row)!],
    // Result 1 is at place 0, 'good', and 2 at place 1, 'bad'; without a result the index is NaN,
    // which finds no tone.
    tone: (row) => (['good', 'bad'] as const)[resultOf(row)! - 1],
    follow: (result, row) => judged(result as Result, before(row), getShijian()),
    all: ({ PlanActual_Result: result }) => judgeAll(result as Result),
    width: 120,
  }

  function headOf(item: Row) {
    const [lower, upper] = [item.PlanActual_Lower, item.PlanActual_Upper]
    // A range needs both limits: 9 and 11 give "( 9 - 11 )", and where one is null the heading has
    // no such line.
    const range = lower == null || upper == null ? '' : `( ${String(lower || '')} - ${String(upper || '')} )`
    return [wordOf(items.value, item.PlanActual_Step), item.PlanActual_Item, range].filter(Boolean).join('\n')
  }

  return {
    /** A line is a measurement. */
    cards: [
      ...subject,
      result,
      values('实测值'),
      typedColumn('检测时长', 'PlanActual_Duration'),
      read('检测时间', 'DateTime', { width: 116 }),
      number('产品序号', 'Serial'),
      ...limits,
      number('检验频次', 'Times'),
      ...place,
      typedColumn('备注', 'Remark', {
        // This is the row's own `Remark`, not the plan's `PlanActual_Remark` in `place`. Only the
        // props are replaced: the `follow` of `typedColumn` still turns an emptied remark into 0.
        controlProps: () => ({ label: '备注', placeholder: '请填写备注', blank: '0' }),
        width: 150,
      }),
    ],
    /** A line is an item. */
    ofSamples: (samples: readonly Row[]): LineColumn[] => [
      ...subject,
      ...samples.map(({ serial }) =>
        values(`实测值${String(serial)}`, (item) => find(item, serial as number)),
      ),
      ...limits,
      ...place,
    ],
    /** A line is a sample. */
    ofItems: (items: readonly Row[]): LineColumn[] => [
      { label: '序号', fieldName: 'serial', type: 'read', width: 50 },
      ...items.map((item) => values(headOf(item), ({ serial }) => find(item, serial as number))),
    ],
  }
}
