// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { storage, type HttpAnswer, type HttpRequest } from '@/platform'
import type { Row } from '@/utils/records'
import { id } from '../../../../server/engine'
import { beginAfresh, erp, list, token } from '../../../../server/testing'
import { storedReport } from './storedReport'

const faults = vi.hoisted(() => {
  /** Answers in place of the server, by the end of the path. */
  const faults = new Map<string, HttpAnswer>()
  const request = async (question: HttpRequest) =>
    faults.get(new URL(question.url).pathname.split('/').at(-1)!) ??
    (await import('../../../../server/testing')).answerApp(question)
  window.platform = { http: { request } }
  return faults
})
beginAfresh()

const at = (day: number, time: string) => `2027-01-0${day} ${time}:00`
const share = (start: string, end: string, hours?: string) => ({
  ReportEntryUser_StartTime: start && at(5, start),
  ReportEntryUser_Deadline: end && at(5, end),
  ReportEntryUser_Hours: hours,
})
const stored = (hours: unknown, ...Users: Row[]): Row => ({
  ReportEntry_Qualified: 10,
  ReportEntry_StartTime: at(5, '08:00'),
  ReportEntry_Deadline: at(5, '17:00'),
  ReportEntry_Stime: hours,
  Users,
})

test.each<[string, Row, hours: unknown, workers: unknown[][]]>([
  ['all of the line', stored(9, share('08:00', '17:00', '9.00')), 33, [['04 08:00', '33.00']]],
  ['typed for the line', stored(8, share('08:00', '17:00', '8.00')), 8, [['04 08:00', '8.00']]],
  [
    'of one who came later',
    stored(9, share('08:00', '17:00', '9.00'), share('10:30', '17:00', '6.50')),
    33,
    [
      ['04 08:00', '33.00'],
      ['05 10:30', '6.50'],
    ],
  ],
  ['that nobody told', stored(undefined, share('', '')), undefined, [['', undefined]]],
])('a stored report began a day earlier; hours %s', (_name, line, hours, workers) => {
  const changed = { ...line, stored: line, ReportEntry_StartTime: at(4, '08:00') }
  const { Details } = storedReport.body!({ Details: [changed] }) as { Details: Row[] }
  const [sent] = Details
  expect(sent!.ReportEntry_Stime).toBe(hours)
  expect(sent!.ReportEntry_Users).toEqual(sent!.Users)
  expect(
    (sent!.Users as Row[]).map((own) => [
      String(own.ReportEntryUser_StartTime).slice(8, 16),
      own.ReportEntryUser_Hours,
    ]),
  ).toEqual(workers)
})

const made = (quantity: number) => ({ ReportEntry_Quantity: quantity, ReportEntry_Qualified: quantity })
const received = (quantity: number) => ({ ReportEntry_Receive: quantity })
const reported = (quantity: number) => ({ ...made(quantity), ...received(quantity) })
const boxes = (count: number) => (line: Row) => {
  const box = (line.units as Row[]).find(({ Nick }) => Nick === '箱')!
  return [{ ...line, ReportEntry_Unit: box.Id, ...made(count) }]
}
const lots = (line: Row) => [1, 2].map(() => ({ ...line, ...made(20) }))
test.each<[string, number: string, colleague: Row, told?: string, own?: (line: Row) => Row[]]>([
  ['80 pieces while 30 are left', 'HB245913', reported(50), '当前只剩 30 件'],
  ['2 boxes of 12', 'HB245913', reported(50), undefined, boxes(2)],
  ['3 boxes', 'HB245913', reported(50), '当前只剩 30 件', boxes(3)],
  ['two lots of 20', 'HB245913', reported(50), '下料：当前只剩 10 件', lots],
  ['78 of which the process before has 28', 'HB245912', reported(50), '当前只剩 28 件'],
  ['798 that go to a supplier', 'HB245976', received(500), '当前只剩 298 件'],
  ['798 that he sent back', 'HB245975', made(700), '当前只剩 98 件'],
])(
  'a report that was taken back, and overtaken by a colleague: %s',
  async (_name, number, colleague, told, own) => {
    storage.set('uToken', token)
    const [row] = await list('Manufacture/ReportEntry/GetList', { Report_Name: number })
    const { Data } = await erp(`Manufacture/Report/GetEntity?F_Id=${row!.ReportEntry_Report}`, token)
    await erp('Manufacture/Report/RollbackAudit', token, { F_Id: Data.F_Id, Report_Status: '10000' })
    const Details = [{ ...Data.Details[0], F_Id: '', ...colleague }]
    const faster = { ...Data, F_Id: '', Report_Name: '', Details }
    expect((await erp('Manufacture/Report/Add', token, faster)).Succeed).toBe(true)

    const report = await storedReport.loaded!(Data, {}, async (_name, asked) => asked)
    const changed = { ...report, Details: own?.(report.Details![0]!) ?? report.Details }
    expect(await storedReport.overtaken!(changed, true)).toBe(told && `${told}，请核对后再次提交`)
  },
)

test('who may not read materials or processes corrects his report all the same', async () => {
  storage.set('uToken', token)
  const [row] = await list('Manufacture/ReportEntry/GetList', { Report_Name: 'HB245913' })
  const { Data } = await erp(`Manufacture/Report/GetEntity?F_Id=${row!.ReportEntry_Report}`, token)
  const Details = [{ ...Data.Details[0], ReportEntry_Unit: id('PSIMaterial_Unit', '箱'), ...made(999) }]
  const open = () => storedReport.loaded!({ ...Data, Details }, {}, async (_name, asked) => asked)

  const lists = ['GetListBykeyword', 'GetList', 'GetAssignCraftList']
  const fail = (answer: HttpAnswer, ...names: string[]) => names.forEach((name) => faults.set(name, answer))
  let report = await open()
  for (const refused of [lists.slice(0, 1), lists]) {
    fail({ statusCode: 200, data: { Succeed: false, Message: '没有权限' } }, ...refused)
    report = await open()
    expect(report.Details![0]!.ReportEntry_UnitNick).toBe('箱')
    expect(await storedReport.overtaken!(report, true)).toBeUndefined()
  }
  // nobody knows yet
  fail({ errMsg: '断网' }, ...lists)
  await expect(open()).rejects.toBeTruthy()
  await expect(storedReport.overtaken!(report, true)).rejects.toBeTruthy()
  faults.clear()
})
