// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { getDiffSeconds, getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { balance, completionReport, leftFault, plannedReport, startedReport } from './completionReport'

/**
 * The order in which every case lists its numbers, before and after the change.
 */
type Quantities = [made: unknown, good: unknown, scrap: unknown]
// The first five cases form a chain, each starting from the result of the one before. Scrap and
// good add up to what was made, so 5 scrap of 100 leaves 95 good. If less is made than there was
// scrap, as 50 against 120, the scrap returns to 0 and all 50 are good.
test.each<[string, Quantities, Parameters<typeof balance>[0], unknown, Quantities]>([
  ['scrap is taken off the good', [100, 100, 0], 'MScrap', 5, [100, 95, 5]],
  ['the rest of the good is scrap', [100, 95, 5], 'MQualified', 98, [100, 98, 2]],
  ['scrap stays while there is less made', [100, 98, 2], 'MQuantity', 90, [90, 88, 2]],
  ['more scrap than was made', [90, 88, 2], 'MScrap', 120, [120, 0, 120]],
  ['less made than there was scrap', [120, 0, 120], 'MQuantity', 50, [50, 50, 0]],
  ['more good than was made', [10, 10, 0], 'MQualified', 12, [12, 12, 0]],
  ['decimals, and a quantity that came as text', ['0.3', '0.3', 0], 'MScrap', 0.1, ['0.3', 0.2, 0.1]],
  ['no scrap any more', [10, 8, 2], 'MScrap', '', [10, 10, '']],
  ['a first quantity', [undefined, undefined, undefined], 'MQualified', 7, [7, 7, 0]],
])('%s', (_name, [made, good, scrap], typed, value, after) => {
  const report = { Closure_MQuantity: made, Closure_MQualified: good, Closure_MScrap: scrap }
  // The order is that of an edit: the old report, then the typed value, then what `balance` adds.
  // It may correct other fields, and a field it doesn't return stays as it was, as the text '0.3'
  // does.
  const changed: Row = { ...report, [`Closure_${typed}`]: value, ...balance(typed, value, report) }
  expect([changed.Closure_MQuantity, changed.Closure_MQualified, changed.Closure_MScrap]).toEqual(after)
})

// The quantity made is AssignProductMQuantity where there is one, so 120 and not 10. What was
// reported is taken off: 60 - 20 leaves 40, while 60 - 61 gives an empty field and not -1.
test.each<[string, Row, unknown]>([
  ['pieces of what was planned in boxes', { AssignProductQuantity: 10, AssignProductMQuantity: 120 }, 120],
  ['what is left', { AssignProductMQuantity: 60, AssignProductMaterialClosureQuantity: 20 }, 40],
  [
    'nothing once all is reported',
    { AssignProductMQuantity: 60, AssignProductMaterialClosureQuantity: 61 },
    '',
  ],
  [
    'what isn’t in stock, of a row that knows no more',
    { AssignProductQuantity: 60, AssignProductMaterialInPutQuantity: 20 },
    40,
  ],
])('a report proposes %s', (_, product, left) => {
  // The whole rest is proposed as good, with a scrap of 0 even where nothing is left.
  const proposed = { Closure_MQuantity: left, Closure_MQualified: left, Closure_MScrap: 0 }
  expect(plannedReport(product)).toMatchObject(proposed)
  expect(startedReport(product)).toMatchObject(proposed)
})

test('what is made before its planned start has begun by now', () => {
  const startOf = (planned: string) =>
    String(startedReport({ AssignProductStartTime: planned }).Closure_StartDateTime)
  // A start in the past is kept, and an empty one stays empty.
  expect(startOf('2020-01-02 08:00:00')).toBe('2020-01-02 08:00:00')
  expect(startOf('')).toBe('')
  // A planned start in the future gives way to the present time; the 5 seconds allow for the clock
  // moving on between the two calls.
  expect(getDiffSeconds(startOf('2999-01-02 08:00:00'), getShijian())).toBeLessThan(5)
})

test('an emptied number is missing, and 0 is not', () => {
  const report = { Closure_MQuantity: 120, Closure_MQualified: 120 }
  // `own` is spread last, so a case can add a field or replace one of the report.
  const fault = (own: object) => completionReport.check!({ ...report, ...own }, true)
  expect([fault({}), fault({ Closure_WorkHours: 0 })]).toEqual(['请填写工序工时', undefined])
  // Work hours of 0 pass the check, so what comes back concerns the quantities.
  const count = (quantity: unknown, own: object) =>
    fault({ Closure_WorkHours: 0, Closure_MQuantity: quantity, ...own })
  // For the quantity made, 0 counts as missing just like an empty field. For the good, 0 is
  // accepted: 5 made and 5 scrap is a complete report.
  expect([count('', {}), count(0, {}), count(5, { Closure_MQualified: 0, Closure_MScrap: 5 })]).toEqual([
    '请填写实作数',
    '请填写实作数',
    undefined,
  ])
  // Negative numbers get messages of their own, not the one for a missing quantity.
  expect([count(-5, {}), count(5, { Closure_MScrap: -5 })]).toEqual(['实做数不能小于0', '不良品数不能小于0'])
})

test('a draft that others have overtaken is told what is left once, and keeps what it says', async () => {
  const draft = { Closure_MQuantity: 60, Closure_MQualified: 58, Closure_MScrap: 2 }
  const report = await completionReport.loaded!(draft, {}, async (_name, asked) => asked)
  // 60 planned less 40 reported leaves 20, which the 60 of the draft exceed.
  const product = { AssignProductMQuantity: 60, AssignProductMaterialClosureQuantity: 40 }
  expect(leftFault(report, product)).toContain('只剩 20')
  expect(report).toMatchObject(draft)
  // The same rest isn't told a second time, so the user can go on with the draft as it is.
  expect(leftFault(report, product)).toBeUndefined()
  // With 50 reported only 10 are left: a changed rest is told again.
  expect(leftFault(report, { ...product, AssignProductMaterialClosureQuantity: 50 })).toContain('只剩 10')
})
