/*
 * Checks how a work report and a transfer to or from a supplier are opened, edited, checked and
 * turned into the record that is sent. Most tests start from one process, `turning`, overridden
 * field by field, and pass it through a begin function, then edits, then a fault check or the
 * record. Quantities are compared as a triple of made, good and defective. The clock stands still
 * at 07:00 on 2027-01-05 until a test moves it, and the proposed times depend on that. The later
 * tests shrink what is left, as when others report meanwhile, and see which numbers follow.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { prefixed, type Row } from '@/utils/records'
import { fallenBelow } from './lessLeft'
import { limitsOf, renew, takenBy } from './reportLeft'
import { buttonsOf, joinProcesses, type Place, type Process } from './process'
import { beginTransfer, continueTransfer, editTransfer, transferFault, transferRecord } from './transfer'
import {
  balance,
  beginReport,
  continueReport,
  countIn,
  editReport,
  proposeTimes,
  reportFault,
  reportRecord,
  type WorkReport,
} from './workReport'

const user = { UserId: 'u1', UserNick: '孙大勇', UserName: 'sdy' }
const phone: Place = { user }
/**
 * A `station` in the place is what makes it a tablet here; the phone has none. The machine's id
 * 'm1' is also the material id in `turning`, so a match on 'm1' alone doesn't tell which field was
 * copied.
 */
const tablet: Place = { user, station: { AssignCraft_Station: 'm1', Station_Nick: '冲床' } }

/** Of 60 planned pieces none has come yet. */
const turning: Process = {
  rowId: 'p2',
  CanOperate: true,
  AssignId: 'o1',
  AssignName: 'SC-1',
  AssignProductId: 'a1',
  AssignProductName: 'SC-1-1',
  AssignProductRun: '11300',
  AssignProductQuantity: 60,
  AssignProductMaterialId: 'm1',
  AssignProductMaterialUnit: 'piece',
  AssignProductCraftId: 'p2',
  AssignProductCraftProcess: 'turning',
  AssignProductCraftProcessName: 'G02',
  AssignProductCraftProcessNick: '车削',
  AssignProductCraftPlanQuantity: 60,
  AssignProductCraftReceive: 0,
  AssignProductCraftHold: 60,
  AssignCraft_PlanQuantity: 60,
  AssignCraft_Receive: 0,
  AssignCraft_Quantity: 0,
  AssignCraft_Unit: 'piece',
  AssignCraft_UnitNick: '件',
}
const process = (own: Row): Process => ({ ...turning, ...own })
/**
 * Starts from an empty earlier report, so nothing is carried over. With the defaults it proposes
 * the whole plan, 60 made and 60 good, with start and end both at the current fake time.
 */
const begun = (place = phone, own: Row = {}) => beginReport({}, process(own), place)
/**
 * The text has no offset, so it is read as local time and the expected hours hold in whatever zone
 * the tests run.
 */
const at = (time: string) => vi.setSystemTime(`2027-01-05T${time}`)

beforeEach(() => {
  // Only `Date` is faked; real timers and promises go on as usual. The time is set anew before
  // each test because several tests move it.
  vi.useFakeTimers({ toFake: ['Date'] })
  at('07:00:00')
})
afterEach(() => void vi.useRealTimers())

type Quantities = [made: number, good: number, defective: number]
/**
 * The order must match `Quantities`, since the results are compared as plain arrays.
 */
const quantitiesOf = ({ ReportEntry_Quantity, ReportEntry_Qualified, ReportEntry_Scrap }: Row) => [
  ReportEntry_Quantity,
  ReportEntry_Qualified,
  ReportEntry_Scrap,
]
// The number just typed is kept, unless it is below zero, and the others give way. Typing 12
// defective for 10 made and 9 good can't fit, so made rises to 9 + 12 = 21. Making only 3 where 3
// were defective drops the defective ones to 0 rather than leaving no good ones. The decimals case
// needs exact arithmetic: plain 0.3 - 0.1 is not 0.2 in floating point. With `isSum`, 3 defective
// are added to 10 good, giving 13, where otherwise 10 made would stay and good would fall to 7.
test.each<[string, Quantities, 'Quantity' | 'Qualified' | 'Scrap', unknown, Quantities, isSum?: boolean]>([
  ['defective ones are taken off the good', [60, 60, 0], 'Scrap', 3, [60, 57, 3]],
  ['the rest of the good is defective', [10, 7, 3], 'Qualified', 9, [10, 9, 1]],
  ['more defective than made', [10, 9, 1], 'Scrap', 12, [21, 9, 12]],
  ['more good than made', [10, 9, 1], 'Qualified', 12, [13, 12, 1]],
  ['less made', [60, 57, 3], 'Quantity', 50, [50, 47, 3]],
  ['as many made as are defective', [10, 7, 3], 'Quantity', 3, [3, 3, 0]],
  ['fewer', [10, 7, 3], 'Quantity', 2, [2, 2, 0]],
  ['emptied', [10, 7, 3], 'Scrap', '', [10, 10, 0]],
  ['decimals', [0.3, 0.3, 0], 'Scrap', 0.1, [0.3, 0.2, 0.1]],
  ['below nothing', [10, 7, 3], 'Qualified', -4, [10, 0, 10]],
  ['what was made is their sum where it has no row', [10, 10, 0], 'Scrap', 3, [13, 10, 3], true],
])('quantities: %s', (_name, [made, good, defective], typed, value, after, isSum = false) => {
  const line = { ReportEntry_Quantity: made, ReportEntry_Qualified: good, ReportEntry_Scrap: defective }
  expect(quantitiesOf(balance(`ReportEntry_${typed}`, value, line, isSum))).toEqual(after)
})

const stopped = { AssignProductRun: '11200' }
const full = { AssignCraft_Receive: 60, AssignProductCraftReceive: 60 }
/**
 * 50 of the 60 planned pieces are received and 10 are still held, so both transfer buttons have
 * something to act on.
 */
const out = { AssignCraft_Receive: 50, AssignProductCraftReceive: 50, AssignProductCraftHold: 10 }
/** Those that act, and those that look so but don't, or the other way round, in brackets. */
test.each<[string, Row, phone: string, tablet: string]>([
  ['nothing done', {}, 'report run transferOut', 'report run transferOut'],
  ['somebody else’s', { CanOperate: false, ...out }, '', ''],
  ['not begun', stopped, '(report) (run)', '(run) transferOut'],
  ['all received', { ...full, AssignProductCraftHold: 0 }, '(report) (run) transferIn', '(run) transferIn'],
  ['all made', { ...full, AssignCraft_Quantity: 60, AssignProductCraftSend: 60 }, '', 'transferOut'],
  ['some sent out', out, 'report run transferOut transferIn', 'report run transferOut transferIn'],
  [
    'as many sent out as came',
    { ...out, earlierGood: 50 },
    'report run transferIn',
    'report run transferOut transferIn',
  ],
])('buttons of a process: %s', (_name, own, ...expected) => {
  // A button that neither looks active nor acts is left out, and one where the two differ is put
  // in brackets. The names are joined in the order in which `buttonsOf` returns them, so
  // reordering its keys breaks these expectations.
  const shown = (host: 'phone' | 'tablet') =>
    Object.entries(buttonsOf(process(own), host))
      .filter(([, { looksActive, acts }]) => looksActive || acts)
      .map(([name, { looksActive, acts }]) => (looksActive === acts ? name : `(${name})`))
      .join(' ')
  expect([shown('phone'), shown('tablet')]).toEqual(expected)
})

test('a process that comes twice in a route knows what came before each time', () => {
  const steps = ['a', 'b', 'c'].map((F_Id) => ({
    F_Id,
    AssignCraft_PlanQuantity: 10,
    AssignCraft_Quantity: 4,
  }))
  // Rows 'a' and 'c' share the process 'wash', so only `rowId`, matched to the `F_Id` of a step,
  // tells them apart. Looking up what came before by process name would mix up the two.
  const route = [
    { rowId: 'a', AssignProductCraftProcess: 'wash', AssignCraft_Qualified: 4, CanOperate: true },
    { rowId: 'b', AssignProductCraftProcess: 'turn', AssignCraft_Qualified: 0, CanOperate: true },
    { rowId: 'c', AssignProductCraftProcess: 'wash', CanOperate: true },
  ]
  const joined = joinProcesses({ AssignProductRun: '11300' }, steps, route, true)
  // The first step has nothing before it, which is `undefined` and not 0: that difference decides
  // whether the plan or the earlier pieces set the limit. 'b' gets the 4 good ones of 'a', and 'c'
  // gets the 0 of 'b'.
  expect(joined.map(({ earlierGood }) => earlierGood)).toEqual([undefined, 4, 0])
  expect(buttonsOf(joined[2]!, 'phone').transferOut.acts).toBe(false)
  expect(joined[0]).toMatchObject({ AssignCraft_Run: '11300', AssignCraft_Scrap: 0 })
  // Without a route row the step still comes out, but it can't be operated, and without a run on
  // the product it gets a default one.
  expect(joinProcesses({}, steps, [], false)[0]).toMatchObject({
    CanOperate: false,
    AssignCraft_Run: '10000',
  })
})

/**
 * What is left (40) and what was made (57) differ on purpose of the checks below: a proposal of 57
 * would show that the wrong field was read.
 */
const earlier = {
  F_Id: 'e1',
  ReportEntry_Id: 'e1',
  ReportEntry_Hold: 40,
  ReportEntry_Quantity: 57,
  ReportEntry_BatchNo: 'P1',
  Process_Name: 'G01',
  Process_Nick: '下料',
}

test('a report that was closed stays for its process, and another one gets nothing of it', () => {
  const closed = editReport(continueReport(begun(), earlier), {
    Remark: '夜班',
    Faults: [{ InspectionDetail_Fault: 'f1' }],
    ReportEntry_StartTime: '2027-01-05 06:00:00',
    ReportEntry_Users: [{ ReportEntryUser_Employee: 'u2' }],
  })
  // The entries survive reopening, but `typed` is emptied, so the numbers no longer count as typed
  // by the user. For 'p3' below, the result must equal a report that was begun from nothing.
  expect(beginReport(closed, turning, phone)).toMatchObject({ ...closed, typed: [] })
  const next = { AssignProductCraftId: 'p3' }
  expect(beginReport(closed, process(next), phone)).toEqual(begun(phone, next))
})

test('what an earlier report has left is proposed for as long as it is named', () => {
  const report = continueReport(begun(), { ...earlier, ReportEntry_Hold: 20 })
  // The 20 left of the earlier report replace the 60 of the plan, also after reopening. Another
  // process drops the earlier report, and the proposal is 60 again.
  expect(quantitiesOf(beginReport(report, turning, phone))).toEqual([20, 20, 0])
  expect(quantitiesOf(beginReport(report, process({ AssignProductCraftId: 'p3' }), phone))).toEqual([
    60, 60, 0,
  ])
})

test('each of several changes counts', () => {
  const edited = (changes: Row) => quantitiesOf(editReport(begun(), changes))
  // Applied one by one to 60 made, 8 good would turn the other 52 into defective ones. Given
  // together, both numbers are kept and made becomes their sum, 10. Where made itself is among the
  // changes, as in the next case, good is what remains: 20 - 2 = 18.
  expect(edited({ ReportEntry_Scrap: 2, ReportEntry_Qualified: 8 })).toEqual([10, 8, 2])
  expect(edited({ ReportEntry_Scrap: 2, ReportEntry_Quantity: 20 })).toEqual([20, 18, 2])
  expect(
    editReport(begun(), {
      Remark: '夜班',
      ReportEntry_Scrap: 3,
      ReportEntry_StartTime: '2027-01-05 06:00:00',
    }),
  ).toMatchObject({ Remark: '夜班', ReportEntry_Qualified: 57, ReportEntry_Stime: 1 })
})

test('times are those of the opening until others are chosen; hours follow until they are typed', () => {
  const times = ({ ReportEntry_StartTime: start, ReportEntry_Deadline: end, ReportEntry_Stime }: Row) => [
    String(start).slice(11, 16),
    String(end).slice(11, 16),
    ReportEntry_Stime,
  ]
  // Opened at 07:00, start and end are both 07:00, and reopening at 16:00 moves both. Once 13:30
  // is chosen as the start, only the end follows the clock: 2.5 hours until 16:00, 3.5 until
  // 17:00. After 3 hours are typed, a new end at 18:00 no longer changes them.
  let report = begun()
  expect(times(report)).toEqual(['07:00', '07:00', undefined])
  at('16:00:00')
  report = beginReport(report, turning, phone)
  expect(times(report)).toEqual(['16:00', '16:00', undefined])
  report = editReport(report, { ReportEntry_StartTime: '2027-01-05 13:30:00' })
  expect(times(report)).toEqual(['13:30', '16:00', 2.5])
  at('17:00:00')
  report = beginReport(report, turning, phone)
  expect(times(report)).toEqual(['13:30', '17:00', 3.5])
  report = editReport(editReport(report, { ReportEntry_Stime: 3 }), {
    ReportEntry_Deadline: '2027-01-05 18:00:00',
  })
  expect(times(report)).toEqual(['13:30', '18:00', 3])

  // past midnight it is still his, the next morning another day's work, though he has looked at it in between
  report.changedAt = '2027-01-05 17:00:00'
  vi.setSystemTime('2027-01-06T00:30')
  // Seven and a half hours after `changedAt` the report is kept. The result is assigned back, so
  // if reopening renewed `changedAt`, the check at 07:00 would still find the old entries instead
  // of a fresh report.
  report = beginReport(report, turning, phone)
  expect(times(report)).toEqual(['13:30', '18:00', 3])
  vi.setSystemTime('2027-01-06T07:00')
  expect(beginReport(report, turning, phone)).toEqual(begun())
})

/**
 * Takes a day and a time of January 2027, so '05 06:30' becomes '2027-01-05 06:30:00'. An empty
 * text stays empty and stands for an unknown time.
 */
const time = (text = '') => text && `2027-01-${text}:00`
/** A stored report of the process; `u1` is the operator. */
const stored = (until: string, own: Row = {}): Row => ({
  ReportEntry_AssignCraft: 'p2',
  ReportEntry_Employee: 'u2',
  ReportEntry_Deadline: time(until),
  ...own,
})
const elsewhere = { ReportEntry_AssignCraft: 'p9' }
const workers = (...Users: Row[]) => ({ Users: Users.map((one) => prefixed('ReportEntryUser', one)) })

// The start is the latest of what is known for today: when the process began, when the operator
// came, when this process was last reported, and when he himself ended elsewhere. With a start at
// 05:00, a report until 05:30 and arrival at 06:30, it is 06:30. An arrival after now is ignored,
// while a report ending after now moves the start up to now. Supplier work doesn't count. Where a
// report lists its workers, that list decides whose time it was, and a worker's own end goes
// before the report's. With `reports` undefined, now is proposed.
test.each<[string, started: string, reports: Row[] | undefined, came: string, began: string]>([
  ['a process that began today', '05 06:30', [], '', '06:30'],
  ['one whose start has a T', '05T06:30', [], '', '06:30'],
  ['one that began yesterday', '04 16:00', [], '05 06:15', '06:15'],
  ['one of which nothing is known today', '04 16:00', [stored('04 17:00')], '04 06:00', '07:00'],
  ['one that ran before he came', '05 05:00', [stored('05 05:30')], '05 06:30', '06:30'],
  ['one that ran while the clock was wrong', '05 06:30', [], '05 12:00', '06:30'],
  ['further pieces of a colleague', '05 05:00', [stored('05 06:45'), stored('05 06:15')], '', '06:45'],
  ['what was reported until later', '05 06:30', [stored('05 08:00')], '', '07:00'],
  ['what was reported until tomorrow', '05 06:30', [stored('06 06:00')], '', '07:00'],
  ['what a supplier worked at', '05 06:30', [stored('05 06:45', { ReportEntry_IsOts: true })], '', '06:30'],
  [
    'what he did after another process',
    '05 06:00',
    [stored('05 06:45', { ...elsewhere, ReportEntry_Employee: 'u1' })],
    '',
    '06:45',
  ],
  [
    'what ran while he reported another process for a colleague',
    '05 06:00',
    [stored('05 06:45', { ...elsewhere, ReportEntry_Employee: 'u1', ...workers({ Employee: 'u2' }) })],
    '',
    '06:00',
  ],
  [
    'what he did after he had left others at another process',
    '05 06:00',
    [
      stored('05 06:45', {
        ...elsewhere,
        ...workers({ Employee: 'u2' }, { Employee: 'u1', Deadline: time('05 06:15') }),
      }),
    ],
    '',
    '06:15',
  ],
  ['what nobody may look up', '05 06:30', undefined, '05 06:15', '07:00'],
])('a tablet proposes the hours of %s', (_name, started, reports, came, began) => {
  const place = { ...tablet, started: time(started), reports, present: { u1: time(came) } }
  const report = beginReport({}, turning, place)
  // A start at 06:15 gives 7 - 6 - 0.25 = 0.75 hours. A start at 07:00 gives 0, which becomes
  // `undefined`, as hours are left empty when no time has passed.
  const hours = 7 - Number(began.slice(0, 2)) - Number(began.slice(3)) / 60 || undefined
  expect([report.ReportEntry_StartTime, report.ReportEntry_Deadline, report.ReportEntry_Stime]).toEqual([
    time(`05 ${began}`),
    time('05 07:00'),
    hours,
  ])
})

test('a tablet proposes the hours of whoever is chosen, and what the user has chosen stays', () => {
  const place = {
    ...tablet,
    started: time('05 05:00'),
    reports: [],
    present: { u1: time('05 06:00'), u2: time('05 06:30') },
  }
  // The clock moves to 07:10 before the workers are chosen, yet the end is expected to stay at
  // 07:00: choosing workers proposes a new start, and only reopening moves the end.
  const by = (report: WorkReport, ...ids: string[]) => {
    at('07:10:00')
    const ReportEntry_Users = ids.map((id) => ({ ReportEntryUser_Employee: id }))
    return proposeTimes({ ...report, ReportEntry_Users }, turning, place)
  }
  const timesOf = (report: Row) =>
    [report.ReportEntry_StartTime, report.ReportEntry_Deadline].map((text) => String(text).slice(11, 16))
  const own = beginReport({}, turning, place)
  // With two workers the later arrival counts, 06:30 and not 06:00, whatever their order. For 'u3'
  // no arrival is known, so the start goes back to 05:00, when the process began; a start that was
  // only proposed must not stick.
  expect(timesOf(by(own, 'u2', 'u1'))).toEqual(['06:30', '07:00'])
  expect(timesOf(by(by(own, 'u2'), 'u3'))).toEqual(['05:00', '07:00'])
  const ended = editReport(own, { ReportEntry_Deadline: time('05 06:50') })
  expect(timesOf(by(ended, 'u2'))).toEqual(['06:30', '06:50'])
  const begun = editReport(own, { ReportEntry_StartTime: time('05 06:10') })
  expect(timesOf(by(begun, 'u2'))).toEqual(['06:10', '07:00'])

  // it was closed, and is sent later
  const place2 = { ...place, reports: [stored('05 06:55')] }
  // The clock is still at 07:10 from the last call of `by`. The new report until 06:55 moves a
  // proposed start, and the proposed end becomes 07:10, but a start or end that the user has
  // chosen stays in the two cases after this.
  expect(timesOf(beginReport(own, turning, place2))).toEqual(['06:55', '07:10'])
  expect(timesOf(beginReport(ended, turning, place2))).toEqual(['06:55', '06:50'])
  expect(timesOf(beginReport(begun, turning, place2))).toEqual(['06:10', '07:10'])
})

// Equal start and end pass, as a report opens that way. The 9 to 10 o'clock case has to be
// compared as times: as text, '2027-1-5' sorts after '2027-01-05' and the report would seem to run
// backwards. One second is enough to be backwards.
test.each<[string, Row, string | undefined]>([
  ['as it opens', {}, undefined],
  ['nothing made', { ReportEntry_Quantity: 0 }, '请填写实做数量！'],
  ['9.5 good of 9.2', { ReportEntry_Quantity: 9.2, ReportEntry_Qualified: 9.5 }, '良品数量不能大于实做数量'],
  [
    'from 9 to 10 o’clock',
    { ReportEntry_StartTime: '2027-1-5 9:00', ReportEntry_Deadline: '2027-01-05 10:00' },
    undefined,
  ],
  [
    'backwards',
    { ReportEntry_StartTime: '2027-01-05 10:00:01', ReportEntry_Deadline: '2027-01-05 10:00:00' },
    '开工时间不能大于完工时间',
  ],
  ['by nobody', { ReportEntry_Users: [{}] }, '请选择操作人！'],
  ['how many are faulty', { Faults: [{ InspectionDetail_Fault: 'f1' }, {}] }, '请填写缺陷数量'],
])('checks of a report: %s', (_name, own, fault) => {
  expect(reportFault({ ...begun(), ...own }, phone)).toBe(fault)
})

test('both hosts send a report of the same process, each in its own way', () => {
  const record = (place: Place, change = (report: ReturnType<typeof begun>) => report) => {
    const report = change(editReport(begun(place), { ReportEntry_Scrap: 3 }))
    const { Details, ...head } = reportRecord(report, turning, place, 'normal')
    return { head, line: (Details as Row[])[0]! }
  }
  const onPhone = record(phone)
  const onTablet = record(tablet)
  expect(onTablet.head).toEqual(onPhone.head)
  expect(onPhone.head).toMatchObject({
    Report_Status: '11500',
    Report_Quantity: 60,
    Report_AssignProduct: 'a1',
  })
  // Keys of both lines are joined, so a field that only one host sends is found too. A missing
  // field and one that is `undefined` count as equal, as neither gives any JSON.
  const differing = Object.keys({ ...onPhone.line, ...onTablet.line }).filter(
    (field) => JSON.stringify(onPhone.line[field]) !== JSON.stringify(onTablet.line[field]),
  )
  expect(differing.sort()).toEqual(['Faults', 'ReportEntry_Station', 'ReportEntry_Type', 'rowId'])
  expect(onPhone.line).toMatchObject({
    rowId: 'p2',
    ReportEntry_AssignCraft: 'p2',
    ReportEntry_Quantity: 60,
    ReportEntry_Qualified: 57,
    ReportEntry_Receive: 60,
    ReportEntry_Employee: 'u1',
    ReportEntry_Type: 'normal',
    ReportEntry_UserNumber: 1,
    Faults: [],
  })
  // `toEqual` pins the full set of fields. The only worker gets the whole share and all
  // quantities, and hours are a text with two decimals, '0.00' here because start and end are the
  // same.
  expect(onPhone.line.Users).toEqual([
    {
      ReportEntryUser_Employee: 'u1',
      ReportEntryUser_Name: 'sdy',
      ReportEntryUser_Nick: '孙大勇',
      ReportEntryUser_Proportion: 100,
      ReportEntryUser_Quantity: 60,
      ReportEntryUser_Qualified: 57,
      ReportEntryUser_Scrap: 3,
      ReportEntryUser_StartTime: '2027-01-05 07:00:00',
      ReportEntryUser_Deadline: '2027-01-05 07:00:00',
      ReportEntryUser_Hours: '0.00',
    },
  ])

  // what an earlier report has left is taken whole
  const taken = record(phone, (report) =>
    editReport(continueReport(report, earlier), { ReportEntry_Quantity: 35 }),
  )
  // 35 are made, but the record receives the full 40 that the earlier report had left.
  expect(taken.line).toMatchObject({
    ReportEntry_Quantity: 35,
    ReportEntry_Receive: 40,
    ReportEntry_BatchNo: 'P1',
  })
})

test('transfers: what is held goes out, what is out comes back', () => {
  const line = process({
    AssignCraft_Receive: 50,
    AssignCraft_Send: 5,
    AssignProductCraftHold: 10,
    AssignCraft_Run: '11300',
  })
  expect(transferRecord('out', beginTransfer('out', line, phone), phone)).toMatchObject({
    Report_Type: 2,
    Details: [
      { ReportEntry_IsOts: true, ReportEntry_Receive: 10, ReportEntry_Quantity: 0, AssignCraft_Run: '11300' },
    ],
  })
  const back = beginTransfer('in', line, phone, 'P1')
  // 50 received less 5 sent back leaves 45 with the supplier, and that is proposed as good. The
  // missing supplier is reported only once the quantity is fine, so with 0 pieces the next check
  // but one asks for the quantity first.
  expect(back).toMatchObject({ ReportEntry_Quantity: 45, ReportEntry_Receive: 0, ReportEntry_BatchNo: 'P1' })
  expect(transferFault('in', back)).toBe('请填写委外供应商')
  expect(transferFault('in', { ...back, ReportEntry_Quantity: 0 })).toBe('请填写实做数')
  const workers = (place: Place) =>
    (transferRecord('in', back, place).Details as Row[])[0]!.ReportEntry_UserNumber
  expect([workers(phone), workers(tablet)]).toEqual([undefined, 1])
})

// Typing 20 defective lowers good to 25, but `goodAtMost` keeps 45, so correcting to 2 gives 43;
// without it good would stay at 25. Once 30 good are typed, that is the ceiling, and 2 defective
// make 32, with 13 still out. Numbers above 45 aren't cut down: 50 good stays 50, and
// `transferFault` refuses it.
test.each<[string, changes: Row[], Quantities, fault?: string]>([
  ['all of them', [], [45, 45, 0]],
  ['defective ones among them', [{ Scrap: 2 }], [45, 43, 2]],
  ['fewer defective ones than typed first', [{ Scrap: 20 }, { Scrap: 2 }], [45, 43, 2]],
  ['a part, of which some are defective', [{ Qualified: 30 }, { Scrap: 2 }], [32, 30, 2]],
  ['the other way round', [{ Scrap: 2 }, { Qualified: 30 }], [32, 30, 2]],
  ['both at once', [{ Scrap: 2, Qualified: 30 }], [32, 30, 2]],
  ['more than are out', [{ Qualified: 50 }], [50, 50, 0], '最多可转入45'],
  ['more defective ones than are out', [{ Scrap: 46 }], [46, 0, 46], '最多可转入45'],
  ['none', [{ Qualified: 0 }], [0, 0, 0], '请填写实做数'],
])('what comes back of 45 pieces: %s', (_name, changes, quantities, fault) => {
  const sent = process({
    AssignCraft_Receive: 50,
    AssignCraft_Send: 5,
    AssignProductCraftSupplierNick: '创元',
  })
  const line = changes.reduce(
    (line, change) => editTransfer(line, prefixed('ReportEntry', change)),
    beginTransfer('in', sent, phone),
  )
  expect(quantitiesOf(line)).toEqual(quantities)
  expect(transferFault('in', line)).toBe(fault)
})

test.each<[string, own: Row, quantity: unknown, fault?: string]>([
  ['all that is held', {}, 10],
  ['more', {}, 10.5, '最多可转出10'],
  ['none', {}, 0, '请填写数量'],
  ['less than none', {}, -5, '请填写数量'],
  ['emptied', {}, '', '请填写数量'],
  ['what an earlier report has left', { ReportEntry_ParentId: 'e1', ReportEntry_ParenHold: 40 }, 40],
  ['more than it has', { ReportEntry_ParentId: 'e1', ReportEntry_ParenHold: 4 }, 5, '最多可转出4'],
  ['what the plan of a first process lacks', { earlierGood: undefined }, 55],
  ['more than it lacks', { earlierGood: undefined }, 56, '最多可转出55'],
])('what goes to a supplier: %s', (_name, own, quantity, fault) => {
  // Three limits can apply: the 10 that are held, what the earlier report has left once a parent
  // is named, even 40 where only 10 are held, and for a first process, with `earlierGood`
  // undefined, what the plan lacks: 60 - 5 = 55.
  const held = process({ AssignCraft_Receive: 5, AssignProductCraftHold: 10, earlierGood: 15 })
  const line = { ...beginTransfer('out', held, phone), ...own, ReportEntry_Receive: quantity }
  expect(transferFault('out', line)).toBe(fault)
})

const box = { Id: 'box', Nick: '箱' }
// Typed numbers stay and the others follow what is left: 15 good of 20 gives 5 defective, while 30
// good stays 30 though only 20 are left. `worth` is the number of pieces in a box, so 18 pieces
// are 1.5 boxes, and one defective box leaves 0.5 good. A worth of 0 means that the unit can't be
// converted, and the quantities become empty instead of dividing by zero.
test.each<[string, changes: Row[], worth: number | undefined, left: number, after: unknown[]]>([
  ['nothing typed', [], undefined, 20, [20, 20, 0]],
  ['nothing left', [], undefined, 0, [0, 0, 0]],
  ['defective ones', [{ Scrap: 3 }], undefined, 20, [20, 17, 3]],
  ['good ones', [{ Qualified: 15 }], undefined, 20, [20, 15, 5]],
  ['more good ones than are left', [{ Qualified: 30 }], undefined, 20, [30, 30, 0]],
  ['all', [{ Quantity: 50 }], undefined, 20, [50, 50, 0]],
  ['good and defective ones', [{ Qualified: 30 }, { Scrap: 3 }], undefined, 20, [33, 30, 3]],
  ['nothing, in boxes', [], 12, 18, [1.5, 1.5, 0]],
  ['defective boxes', [{ Scrap: 1 }], 12, 18, [1.5, 0.5, 1]],
  ['nothing, in a unit that can’t tell', [], 0, 18, ['', '', 0]],
])('less is left than was shown, and %s was typed', (_name, changes, worth, left, after) => {
  const counted = worth === undefined ? begun() : countIn(begun(), box, worth)
  const report = changes.reduce<WorkReport>(
    (report, change) => editReport(report, prefixed('ReportEntry', change)),
    counted,
  )
  // Received is set so that the plan of 60 lacks exactly `left` pieces, which keeps the process
  // and the last argument of `renew` in agreement.
  const now = { process: process({ AssignCraft_Receive: 60 - left }) }
  expect(quantitiesOf(renew('report', report, now, left))).toEqual(after)
})

test('another unit counts what was proposed anew, whatever was chosen before', () => {
  // 60 pieces at 12 to a box are 5 boxes. The report in an unknown unit has empty quantities, yet
  // switching back to pieces gives 60, so the proposal must be kept in pieces and not derived from
  // what is shown.
  const [unknown, boxes] = [countIn(begun(), box, 0), countIn(begun(), box, 12)]
  expect(quantitiesOf(boxes)).toEqual([5, 5, 0])
  expect(quantitiesOf(countIn(unknown, { Id: 'piece', Nick: '件' }, 1))).toEqual([60, 60, 0])
  const [line] = reportRecord(continueReport(boxes, { ...earlier, ReportEntry_Hold: 36 }), turning, phone)
    .Details as Row[]
  expect(line).toMatchObject({ ReportEntry_Quantity: 3, ReportEntry_Receive: 3, ReportEntry_Unit: 'box' })
})

// `told` is the new limit when it falls below what the record takes, else `undefined`; `taken` is
// what the record takes after it was renewed. In the second case 40 were proposed, but with 50 of
// 60 received the plan lacks only 10, so both are 10. In the third the plan still lacks 50, and
// the 30 left of the earlier report decide. A typed 9 isn't lowered to 7, though the user is told
// of the 7.
test.each<
  [string, 'report' | 'out' | 'in', changes: Row, now: Row, hold: number, told: unknown, taken: number]
>([
  ['enough for what is reported', 'report', { Quantity: 5 }, { AssignCraft_Receive: 50 }, 40, undefined, 5],
  ['too little of the plan', 'report', {}, { AssignCraft_Receive: 50 }, 40, 10, 10],
  ['too little of the earlier report', 'report', {}, { AssignCraft_Receive: 10 }, 30, 30, 30],
  ['too little to send out', 'out', {}, { AssignProductCraftHold: 40 }, 7, 7, 7],
  ['too little for what was typed', 'out', { Receive: 9 }, { AssignProductCraftHold: 40 }, 7, 7, 9],
  ['too little with the supplier', 'in', { Scrap: 2 }, { AssignCraft_Send: 50 }, 0, 10, 10],
])('%s is left once others have reported', (_name, kind, changes, own, hold, told, taken) => {
  const shown = process(
    kind === 'in' ? { AssignCraft_Receive: 60, AssignCraft_Send: 0 } : { earlierGood: 60 },
  )
  const record =
    kind === 'report'
      ? editReport(continueReport(begun(), earlier), prefixed('ReportEntry', changes))
      : editTransfer(
          kind === 'in'
            ? beginTransfer('in', shown, phone)
            : continueTransfer(beginTransfer('out', shown, phone), earlier),
          prefixed('ReportEntry', changes),
        )
  const now = { process: { ...shown, ...own }, hold }
  // The limits are taken once as the record was shown and once after renewing it with the current
  // process and hold. Both are needed, along with the amount taken, to tell whether the limit has
  // fallen too low. The record itself is renewed with that number only in the last check.
  const limits = [
    limitsOf(kind, record, shown),
    limitsOf(kind, renew(kind, record, now), now.process),
  ] as const
  const left = fallenBelow(...limits, takenBy(kind, record))
  expect(left).toBe(told)
  expect(takenBy(kind, renew(kind, record, now, left))).toBe(taken)
})
