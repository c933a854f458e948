/*
 * Takes a line through choosing a plan, measuring, changing the number of samples, storing and
 * loading, and checks which value ends up at which item. The helpers each return a new line, so a
 * case reads as nested steps from the inside out, and `told` turns the outcome into one string.
 * Further tests cover missing rows, very large numbers of samples, the copies in the first sample,
 * and how values are judged and timed.
 */
import { expect, test } from 'vitest'
import type { Row } from '@/utils/records'
import {
  finder,
  judged,
  lastUnjudged,
  measured,
  planned,
  resampled,
  restored,
  rowsUntil,
  sampleOf,
  verdict,
  withCopies,
} from './measurements'

const entry = (F_Id: string, step: string, limits: object = {}) => ({
  F_Id,
  PlanEntry_Step: step,
  PlanEntry_Item: '±0.05',
  PlanEntry_Lower: 9,
  PlanEntry_Upper: 11,
  Remark: '',
  ...limits,
})
/** Both ends are measured by the same words. */
const plan = {
  Plan_Name: 'SIP-1',
  Details: [entry('a', 'diameter'), entry('b', 'diameter'), entry('c', 'look')],
}
/**
 * Without a count, `planned` fills in 1. It leaves `Actuals` empty; the rows come from
 * `rowsUntil`.
 */
const chosen = (count?: unknown): Row => {
  const line = { F_Id: 'line', InspectionEntry_SerialCount: count }
  return { ...line, ...planned(plan, line) }
}
/**
 * The count must be set here as well: `resampled` returns only the two lists of rows, while
 * `rowsUntil` reads the number from the line.
 */
const withCount = (count: unknown, line: Row): Row => ({
  ...line,
  InspectionEntry_SerialCount: count,
  ...resampled(count, line),
})
/** Measures everything: sample 2 of item b has the value "2b". */
const measuredLine = (line: Row): Row => ({
  ...line,
  Actuals: withCopies(
    rowsUntil(line).map((row) => ({
      ...row,
      PlanActual_Value: String(row.PlanActual_Id).replace('_', ''),
      PlanActual_Result: 1,
    })),
  ),
})
/** What the server keeps of it: the rows, with ids of its own. */
const stored = (line: Row): Row => ({
  ...line,
  ActualsTemplate: undefined,
  ActualsAside: undefined,
  Actuals: (line.Actuals as Row[]).map((row, at) => ({ ...row, F_Id: `row ${at}` })),
})
const told = (line: Row) =>
  rowsUntil(line)
    .map((row) => `${String(row.PlanActual_Id)}=${String(row.PlanActual_Value)}`)
    .join(' ')

/**
 * Rows stand sample by sample, and within each in the order of the plan's items.
 */
const two = '1_a=1a 1_b=1b 1_c=1c 2_a=2a 2_b=2b 2_c=2c'
// In the cases that store after a reduction, `stored` drops `ActualsAside`, so the values come
// back only because `restored` takes the rows beyond the number from the line as it was before.
test.each<[string, Row, string]>([
  ['a plan without a number of samples', chosen(), '1_a= 1_b= 1_c='],
  ['all stands at its item, also after two loads', reload(reload(measuredLine(chosen(2)))), two],
  ['a third sample is empty', withCount(3, measuredLine(chosen(2))), `${two} 3_a= 3_b= 3_c=`],
  ['… also of a stored line', withCount('3', reload(measuredLine(chosen(2)))), `${two} 3_a= 3_b= 3_c=`],
  ['samples taken away', withCount(1, measuredLine(chosen(2))), '1_a=1a 1_b=1b 1_c=1c'],
  ['… come back', withCount(2, withCount(1, measuredLine(chosen(2)))), two],
  ['… also when all were', withCount(2, withCount(0, reload(measuredLine(chosen(2))))), two],
  ['… also once the others were stored', withCount(2, reload(withCount(1, measuredLine(chosen(2))))), two],
  ['… and when none was', withCount(2, reload(withCount(0, measuredLine(chosen(2))))), two],
  ['the same plan again', withCount(2, by('SIP-1', withCount(1, measuredLine(chosen(2))))), two],
  [
    'another plan',
    withCount(2, by('SIP-2', withCount(1, measuredLine(chosen(2))))),
    '1_a= 1_b= 1_c= 2_a= 2_b= 2_c=',
  ],
  ['a plan without items', { ...chosen(2), ...planned({ Plan_Name: 'SIP-2' }, chosen(2)) }, ''],
])('%s', (_name, line, rows) => expect(told(line)).toBe(rows))

/**
 * With the plan's old name on a measured line `planned` returns undefined, and spreading that
 * changes nothing; rows set aside count as measured, too. Another name empties both lists.
 */
function by(Plan_Name: string, line: Row) {
  return { ...line, ...planned({ ...plan, Plan_Name }, line) }
}

function reload(line: Row) {
  return restored(stored(line), line)
}

test('an item that a stored sample lacks has no row there, until the number of samples is typed', () => {
  const whole = measuredLine(chosen(2))
  // Sample 2 still has two rows and so counts as begun: `rowsUntil` adds nothing to it, whereas
  // `resampled` fills the gaps of begun samples.
  const line = reload({
    ...whole,
    Actuals: (whole.Actuals as Row[]).filter((row) => row.PlanActual_Id !== '2_c'),
  })
  const cellOf = finder(rowsUntil(line))
  const items = sampleOf(rowsUntil(line), 1)
  expect(items.map((item) => cellOf(item, 2)?.PlanActual_Value)).toEqual(['2a', '2b', undefined])
  expect(told(withCount(2, line))).toBe(two.replace('=2c', '='))
})

test('a number of samples costs nothing until they are shown, and what is missing is known all the same', () => {
  const line = withCount(1_000_000, measuredLine(chosen(2)))
  expect(rowsUntil(line, 3)).toHaveLength(9)
  // Six rows exist and 999,998 samples of 3 items are missing: 6 + 2,999,994 = 3,000,000.
  expect(lastUnjudged(line)).toBe(3_000_000)
  expect(lastUnjudged(withCount(2, line))).toBe(0)
  const rows = rowsUntil(withCount(2, line)).map((row, at) =>
    at === 4 ? { ...row, PlanActual_Result: '' } : row,
  )
  // The row at index 4 lost its result, and places count from 1.
  expect(lastUnjudged({ ...chosen(2), Actuals: rows })).toBe(5)
})

test('the first sample has the values of all, and none of a sample that is gone', () => {
  // Row 1 is item b in the first sample, the only sample whose rows carry copies.
  const copies = (line: Row) =>
    Object.entries((line.Actuals as Row[])[1]!).filter(([field]) => /Value\d/.test(field))
  const line = reload(measuredLine(chosen(2)))
  expect(copies(line)).toEqual([
    ['PlanActual_Value1', '1b'],
    ['PlanActual_Value2', '2b'],
  ])
  expect(copies(withCount(1, line))).toEqual([['PlanActual_Value1', '1b']])
})

// A missing limit becomes NaN, and comparisons with NaN are false, so it rules nothing out. A case
// without a `result` expects undefined.
test.each<[string, value: unknown, lower: unknown, upper: unknown, result?: 1 | 2]>([
  ['the limits belong to it', '10', 10, '20', 1],
  ['the upper one, too', '20', 10, 20, 1],
  ['just below', '9.99', '10', 20, 2],
  ['just above', '20.01', 10, 20, 2],
  ['as it is pasted', '1,234.5', 1000, 2000, 1],
  ['no number', '-', 0, 20, 2],
  ['0 is a value, and a limit', 0, 0, 0, 1],
  ['only an upper limit', '-5', null, 1.6, 1],
  ['only a lower limit', '1.5', 1.6, '', 2],
  ['no limit', '5', null, undefined],
  ['no value', '', 0, 20],
])('%s', (_name, value, PlanActual_Lower, PlanActual_Upper, result) =>
  expect(verdict(value, { PlanActual_Lower, PlanActual_Upper })).toBe(result),
)

test('a value is judged with its time; one that is erased takes its result with it, a tap on an empty field nothing', () => {
  const [before, row] = [
    judged(1, undefined, '2026-01-05 08:00:00'),
    { PlanActual_Lower: 9, PlanActual_Upper: 11 },
  ]
  // No row precedes this one, so there is no time to count from.
  expect(before.PlanActual_Duration).toBe('')
  const now = '2026-01-05 08:01:30'
  // 12 is above 11, which gives result 2, and 08:00:00 to 08:01:30 makes 90 seconds.
  const bad = measured('12', row, before, now)
  expect(bad).toEqual({
    PlanActual_Value: '12',
    PlanActual_Result: 2,
    PlanActual_DateTime: now,
    PlanActual_Duration: 90,
  })
  expect(Object.values(measured('', { ...row, ...bad }, before, now))).toEqual(['', '', '', ''])
  // This result was chosen without a value; leaving the empty field must not erase it.
  expect(measured('', { ...row, ...judged(1, before, now) }, before, now)).toEqual({})
  // Without limits there is no verdict, so neither result nor time is set.
  expect(measured('12', {}, before, now)).toEqual({ PlanActual_Value: '12' })
})
