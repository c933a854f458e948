/*
 * Checks how a report is divided among its workers, from filling in the form to the record that is
 * sent. Most cases chain small steps, functions from one report to the next made by `field` and
 * `worker`, so they can be put in any order. `beginReport` starts the chain and `sent` reads its
 * end, which also proves that the report has no fault. The clock stands still at 18:00, the time
 * that shows wherever a case tells none.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { prefixed, type Row } from '@/utils/records'
import {
  editShare,
  inProportion,
  newShare,
  openShares,
  shareAmong,
  sharesFault,
  sharesOf,
  splitEvenly,
  storedShares,
  type Share,
} from './reportShares'
import type { Place, Process } from './process'
import {
  beginReport,
  editReport,
  leaveReport,
  reportFault,
  reportRecord,
  type WorkReport,
} from './workReport'

const phone: Place = { user: { UserId: 'u1', UserNick: '孙大勇', UserName: 'sdy' } }
const tablet: Place = { ...phone, station: { Station_Id: 'm1' } }
const hosts = { phone, tablet }
/**
 * The planned 60 pieces are what a report holds until a case gives another quantity.
 */
const turning: Process = { rowId: 'p2', AssignProductRun: '11300', AssignCraft_PlanQuantity: 60 }

beforeEach(() => {
  // Faking `Date` alone leaves timers running as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  vi.setSystemTime('2027-01-05T18:00:00')
})
afterEach(() => void vi.useRealTimers())

const at = (time: string) => `2027-01-05 ${time}:00`
const field = (name: string, value: unknown) => (report: WorkReport) =>
  editReport(report, { [`ReportEntry_${name}`]: value })
/** Opens the popup of the workers, and changes one of them. */
const worker = (place: number, changes: Row) => (report: WorkReport) => {
  // `openShares` returns a new object, so the loop below may change it in place without touching
  // the report of the step before.
  const opened = openShares(report)
  while (opened.ReportEntry_Users.length <= place) addWorker(opened)
  const changed = editShare(opened, place, prefixed('ReportEntryUser', changes))
  // `editShare` answers with a text when it refuses; throwing it keeps a refused step from passing
  // as a report.
  if (typeof changed === 'string') throw Error(changed)
  return changed
}
const addWorker = (report: WorkReport) =>
  Object.assign(report, shareAmong(report, [...sharesOf(report), { ...newShare(), ...second }]))
const second = { ReportEntryUser_Employee: 'u2', ReportEntryUser_Nick: '刘春花' }

/**
 * All orders of the steps: each one in turn goes first, followed by the orders of the others.
 * Three steps give 6 orders, six give 720. `toSpliced` copies, so `steps` stays whole for the next
 * turn.
 */
const orders = <T>(steps: T[]): T[][] =>
  steps.length > 1
    ? steps.flatMap((first, i) => orders(steps.toSpliced(i, 1)).map((rest) => [first, ...rest]))
    : [steps]

type Sent = [percent: unknown, good: number, defective: number, start: string, end: string, hours: string]
/**
 * Characters 11 to 15 of a time such as 2027-01-05 08:00:00 are 08:00.
 */
const sent = (report: WorkReport, place: Place): Sent[] => {
  expect(reportFault(report, place)).toBeUndefined()
  const [line] = reportRecord(report, turning, place).Details as Row[]
  return (line!.Users as Row[]).map((share) => [
    share.ReportEntryUser_Proportion,
    share.ReportEntryUser_Qualified as number,
    share.ReportEntryUser_Scrap as number,
    String(share.ReportEntryUser_StartTime).slice(11, 16),
    String(share.ReportEntryUser_Deadline).slice(11, 16),
    share.ReportEntryUser_Hours as string,
  ])
}

const [begun, ended] = [field('StartTime', at('08:00')), field('Deadline', at('17:00'))]
const [made, good, defective] = [field('Quantity', 20), field('Qualified', 18), field('Scrap', 2)]
/**
 * The split is made on whatever quantity the report has at that moment, so later steps must carry
 * it over: 18 good and 2 defective pieces end as 9 and 1 for each, even if 60 were split first.
 */
const halves = (report: WorkReport) => splitEvenly(worker(1, {})(report))
// Hours tell the cases apart. Typed ones stay, so 8 remain 8.00 between 08:00 and 17:00. A worker
// with a start of his own gets the difference instead: from 10:30 to 17:00 is 6.50, and his end
// still follows the report.
test.each<[string, steps: ((report: WorkReport) => WorkReport)[], Sent[]]>([
  ['alone', [made, defective, begun, ended, openShares], [[100, 18, 2, '08:00', '17:00', '9.00']]],
  ['alone, who says what is good', [made, good], [[100, 18, 2, '18:00', '18:00', '0.00']]],
  ['and what isn’t', [good, defective], [[100, 18, 2, '18:00', '18:00', '0.00']]],
  ['and all', [good, defective, made], [[100, 18, 2, '18:00', '18:00', '0.00']]],
  [
    'alone, with a time from the popup',
    [made, defective, worker(0, { StartTime: at('08:00') }), ended],
    [[100, 18, 2, '08:00', '17:00', '9.00']],
  ],
  [
    'alone, less a break',
    [field('Stime', 8), begun, ended, openShares],
    [[100, 60, 0, '08:00', '17:00', '8.00']],
  ],
  [
    'two of them',
    [halves, made, defective, begun, ended, field('Stime', 8)],
    [
      [50, 9, 1, '08:00', '17:00', '8.00'],
      [50, 9, 1, '08:00', '17:00', '8.00'],
    ],
  ],
  [
    'one who came later',
    [worker(1, { StartTime: at('10:30') }), made, begun, ended],
    [
      [100, 20, 0, '08:00', '17:00', '9.00'],
      [undefined, 0, 0, '10:30', '17:00', '6.50'],
    ],
  ],
])('what is sent doesn’t depend on what is filled in first: %s', (_name, steps, expected) => {
  for (const order of orders(steps))
    for (const [host, place] of Object.entries(hosts)) {
      const report = order.reduce((report, step) => step(report), beginReport({}, turning, place))
      // The message names the host and the places of the steps, such as `phone 2,0,1`, to find the
      // order that failed.
      expect(sent(report, place), `${host} ${order.map((step) => steps.indexOf(step)).join()}`).toEqual(
        expected,
      )
    }
})

test('pieces follow the line in proportion, and only where it was changed', () => {
  // The quantity is the sum unless `own` sets another. The third case does, with 5 each, to show
  // that parts are measured by good and defective pieces and not by that field.
  const share = (good: number, defective: number, own: Row = {}): Share => ({
    ReportEntryUser_Quantity: good + defective,
    ReportEntryUser_Qualified: good,
    ReportEntryUser_Scrap: defective,
    ...own,
  })
  const line = (good: number, defective: number) => ({
    ReportEntry_Qualified: good,
    ReportEntry_Scrap: defective,
  })
  // In the third case 5 defective pieces are new, so the parts of all pieces count: 5 × 8 / 10 = 4
  // and 5 × 2 / 10 = 1. In the fifth nobody has any, so 60% of 20 gives 12. In the last one worker
  // holds everything and gets 0.666 whole, where rounding would make it 0.67.
  const cases: [shares: Share[], before: Row, line: Row, after: [good: unknown, defective: unknown][]][] = [
    [
      [share(8, 0), share(2, 0)],
      line(10, 0),
      line(20, 0),
      [
        [16, 0],
        [4, 0],
      ],
    ],
    // one piece is nobody's
    [
      [share(8, 0), share(1, 0)],
      line(10, 0),
      line(10, 0),
      [
        [8, 0],
        [1, 0],
      ],
    ],
    // defective ones where there were none
    [
      [share(8, 0, { ReportEntryUser_Quantity: 5 }), share(2, 0, { ReportEntryUser_Quantity: 5 })],
      line(10, 0),
      line(5, 5),
      [
        [4, 4],
        [1, 1],
      ],
    ],
    [
      [share(5, 2), share(5, 0)],
      line(10, 2),
      line(10, 4),
      [
        [5, 4],
        [5, 0],
      ],
    ],
    // never counted
    [
      [share(0, 0, { ReportEntryUser_Proportion: 60 }), share(0, 0, { ReportEntryUser_Proportion: 40 })],
      line(10, 0),
      line(20, 0),
      [
        [12, 0],
        [8, 0],
      ],
    ],
    [[share(0.33, 0)], line(0.333, 0), line(0.666, 0), [[0.666, 0]]],
  ]
  for (const [shares, before, now, after] of cases)
    expect(
      inProportion(shares, before, now).map((one) => [
        one.ReportEntryUser_Qualified,
        one.ReportEntryUser_Scrap,
      ]),
    ).toEqual(after)
})

test('an even split of what can’t be split, and of a quantity that was emptied meanwhile', () => {
  const three = splitEvenly(worker(2, {})(field('Quantity', 10)(beginReport({}, turning, phone))))
  const parts = (report: WorkReport, name: string) =>
    sharesOf(report).map((one) => one[`ReportEntryUser_${name}`])
  // The last one takes what is left: 100 − 2 × 33.33 = 33.34.
  expect(parts(three, 'Proportion')).toEqual([33.33, 33.33, 33.34])
  // Pieces are rounded one by one, so they add up to 9.99 and not to 10.
  expect(parts(three, 'Qualified')).toEqual([3.33, 3.33, 3.33])
  // Each holds 3.33 of 9.99, a third, so 30 gives 10 each in spite of the rounding and the empty
  // quantity between.
  expect(parts(field('Quantity', 30)(field('Quantity', '')(three)), 'Qualified')).toEqual([10, 10, 10])
  // Without an `F_Id` on the first share they would count as unstored and come back unchanged.
  const stored = [30, 70].map((made) => ({ F_Id: '1', ReportEntryUser_Quantity: made }))
  expect(storedShares(stored).map((one) => one.ReportEntryUser_Proportion)).toEqual([30, 70])
})

test('who is left of two has the whole report, with the times that he had', () => {
  const two = worker(0, { StartTime: at('09:00') })(
    worker(1, { Qualified: 4 })(beginReport({}, turning, phone)),
  )
  // With one worker left, `shareAmong` moves his own start into the report, and the 4 pieces of
  // the other fall back to him.
  const left = shareAmong(two, sharesOf(two).slice(0, 1))
  expect(left.ReportEntry_StartTime).toBe(at('09:00'))
  expect(sent(left, phone)).toEqual([[100, 60, 0, '09:00', '18:00', '9.00']])
  // a tap beside the report: what was told for two isn't his
  const timed = [field('StartTime', at('08:00')), field('Stime', 4)]
  const sentAlone = (report: WorkReport) =>
    sent(
      leaveReport(
        timed.reduce((report, tell) => tell(report), report),
        phone,
      ),
      phone,
    )
  expect(sentAlone(two)).toEqual([[100, 60, 0, '18:00', '18:00', '0.00']])
  // He keeps what was told for him alone: the start at 08:00 and the typed 4 hours, though the
  // times lie 10 hours apart.
  expect(sentAlone(left)).toEqual([[100, 60, 0, '08:00', '18:00', '4.00']])
})

// Two workers may exceed 10 pieces by 0.01 and fall short by 0.01 + 0.05 = 0.06, so 9.95 passes
// and 9 doesn't. Percentages are rounded to whole ones: 99.4 becomes 99 and 100.6 becomes 101. An
// excess is told before a shortage, hence the defective piece and not the missing good one.
test.each<[string, own: Row, other: Row, fault: string | undefined]>([
  ['8 and 2 of 10', { Qualified: 8 }, { Qualified: 2 }, undefined],
  ['8 and 1', { Qualified: 8 }, { Qualified: 1 }, '良品合计9，不能小于10'],
  ['half a percent less', { Qualified: 8 }, { Qualified: 1.95 }, undefined],
  ['10 each', { Qualified: 10 }, { Qualified: 10 }, '良品合计20，不能大于10'],
  ['500', { Qualified: 500 }, {}, '良品合计500，不能大于10'],
  ['a defective one that nobody reported', { Qualified: 9 }, { Scrap: 1 }, '不良品合计1，不能大于0'],
  ['60% and 39.4%', { Proportion: '60.00' }, { Proportion: 39.4 }, '分配比例合计应为100%'],
  ['60% and 40.6%', { Proportion: 60 }, { Proportion: 40.6 }, '分配比例合计应为100%'],
  ['nobody', {}, { Employee: '' }, '请选择第2个操作人'],
])('two share 10 pieces: %s', (_name, own, other, fault) => {
  const begun = field('Quantity', 10)(beginReport({}, turning, phone))
  const report = worker(0, own)(worker(1, other)(begun))
  expect(sharesFault(sharesOf(report), report)).toBe(fault)
  expect(reportFault(report, phone)).toBe(fault)
})

test('a worker’s times end after they begin, also when those of the report are changed later', () => {
  const two = worker(1, { StartTime: at('10:00') })(beginReport({}, turning, phone))
  expect(editShare(two, 1, { ReportEntryUser_Deadline: at('09:59') })).toBe('结束时间不能小于开始时间')
  // Both times are changed at once, since a start at 19:00 alone would lie after the report's end
  // at 18:00 and be refused.
  const both = worker(1, { StartTime: at('19:00'), Deadline: at('20:00'), Qualified: 3 })(two)
  expect(sharesOf(both)[1]).toMatchObject({ ReportEntryUser_Hours: '1.00', ReportEntryUser_Quantity: 3 })
  // His own start at 10:00 stays while his end follows the report to 09:00, which no edit of his
  // share could have caught.
  const early = field('StartTime', at('08:00'))(field('Deadline', at('09:00'))(two))
  expect(reportFault(early, phone)).toBe('第2个操作人的开始时间不能大于结束时间')
})
