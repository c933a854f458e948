// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { Row } from '@/utils/records'
import { storedReport } from './storedReport'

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
