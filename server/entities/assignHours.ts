/*
 * Keeps a log of work on production steps and adds up the minutes spent. An entry stores only ids
 * and figures; `view` looks up the names, and `before` works out the minutes when an entry is new,
 * from the step's latest start. `endWork` adds the closing entry itself once a report completes a
 * step. The list at the end sums the viewed rows, so it groups by the names that `view` supplies.
 */
import dayjs from 'dayjs'
import { books } from '../accounts'
import { act, day, find, listed, now, page, refuse, rows } from '../engine'
import type { Ask, Entity, Functions, Row } from '../engine'
import { piecesOf } from '../logic/links'
import { crafts } from './crafts'
import { staff } from './staff'

// When work on a step began (1), paused (2) and ended (3), and at which machine.

const machines = ['数控车床 1#', '加工中心 VMC850', '冲床 110T', '装配线 A']
const workers = ['孙大勇', '刘春花', '阿布都热合曼·买买提', '罗秀英']
/**
 * Wraps around: with four entries, index 5 gives the second. The list must not be empty.
 */
const pick = <T>(list: T[], i: number) => list[i % list.length]!

/**
 * Four entries fall on each day: index 0 is yesterday at 17:10:05, index 3 yesterday at 11:13:05,
 * index 4 the day before at 17:14:05. The minute is 10 + i, so more than 50 rows would run past
 * 59.
 */
function seed(book: string): Row[] {
  // first steps are done soon
  const steps = rows(book, 'Assign').flatMap((assign) =>
    (assign.Children as Row[]).flatMap((product) =>
      product.AssignProduct_Run >= '11300' ? product.Crafts : [],
    ),
  ) as Row[]
  // newest first; today nothing has begun yet
  return Array.from({ length: 43 }, (_, i) => ({
    AssignHour_AssignCraft: pick(steps.slice(0, 12), i).F_Id,
    AssignHour_Station:
      i % 9 === 4 ? '' : rows(book, 'Station').find((row) => row.Station_Nick === pick(machines, i))?.F_Id,
    AssignHour_Time: day(-1 - Math.floor(i / 4), `${String(17 - 2 * (i % 4)).padStart(2, '0')}:${10 + i}:05`),
    AssignHour_Busy: pick([1, 1, 2, 1], i),
    AssignHour_Biller: staff(pick(workers, i)),
    AssignHour_Minute: pick([95, 240, 0, 12], i),
  }))
}

export const entities: Entity[] = [
  {
    name: 'AssignHour',
    modules: ['Manufacture'],
    seed: (book) => (book === books.parts ? seed(book) : []),
    actions: { QryDetail: { as: 'page' } },
    // A step or user that is not found leaves empty texts, whereas an entry without a station gets
    // undefined station names.
    view(row, book) {
      const step = crafts(book).find((one) => one.rowId === row.AssignHour_AssignCraft)
      const station = find(book, 'Station', row.AssignHour_Station)
      return {
        AssignProduct_Name: step?.AssignProductName ?? '',
        Assign_DateTime: step?.AssignDate ?? '',
        AssignHour_ProcessName: step?.Process_Name ?? '',
        AssignHour_ProcessNick: step?.Process_Nick ?? '',
        AssignHour_StationName: station?.Station_Name,
        AssignHour_StationNick: station?.Station_Nick,
        AssignHour_BillerNick: find(book, 'User', row.AssignHour_Biller)?.User_Nick ?? '',
        ProductMaterial_Specifications: step?.AssignProductMaterialSpecifications ?? '',
      }
    },
    // Minutes are fixed when the entry is made; a later edit returns at once and keeps them.
    before(_action, row, stored, ask) {
      if (stored) return
      const step = crafts(ask.book).find((one) => one.rowId === row.AssignHour_AssignCraft)
      if (!step) return refuse('工序不存在或已被删除')
      row.AssignHour_Time ||= now()
      row.AssignHour_Biller = ask.user
      // whatever ends it, counts from where it began last
      const begun = rows(ask.book, 'AssignHour').find((one) => one.AssignHour_AssignCraft === step.rowId)
      // `find` takes the first match, so the rows must stand newest first. Begun 08:00 and paused
      // 09:35 gives 95 minutes; an end at 10:00 then gives 0, because the latest entry is the
      // pause.
      const isEnd = row.AssignHour_Busy !== 1 && begun?.AssignHour_Busy === 1
      const minutes = isEnd ? dayjs(row.AssignHour_Time).diff(begun.AssignHour_Time, 'minute') : 0
      // An end dated before its start would count negative, so it becomes 0.
      row.AssignHour_Minute = Math.max(minutes, 0)
    },
  },
]

/** Work on a step ends with its last piece: by a report that is about to count. */
export function endWork(ask: Ask, report: Row) {
  for (const step of crafts(ask.book).filter((one) => one.AssignCraft_Busy === 1)) {
    const lines = (report.Details as Row[]).filter((line) => line.ReportEntry_AssignCraft === step.rowId)
    const made = lines.reduce((sum, line) => sum + piecesOf(line, line.ReportEntry_Quantity, ask.book), 0)
    // The step's own quantity must not include this report yet. With 100 planned and 80 done, a
    // report of 20 ends the work and one of 19 does not. Steps the report leaves out make 0 and
    // are skipped, so `lines` has a last entry below.
    if (!made || step.AssignCraft_Quantity + made < step.AssignCraft_PlanQuantity) continue
    act(ask, 'AssignHour', 'Add', {
      AssignHour_AssignCraft: step.rowId,
      AssignHour_Station: step.AssignCraft_Station,
      AssignHour_Time: lines.at(-1)!.ReportEntry_Deadline,
      AssignHour_Busy: 3,
    })
  }
}

export const functions: Functions = {
  // minutes by task, process and station
  'api/Manufacture/AssignHour/QryList'(ask) {
    const sums = new Map<string, Row>()
    for (const row of listed(ask.book, 'AssignHour')) {
      const key = [row.AssignProduct_Name, row.AssignHour_ProcessName, row.AssignHour_StationName].join()
      const minutes = (sums.get(key)?.AssignHour_Minute ?? 0) + row.AssignHour_Minute
      // The first row of a group supplies its other fields, and later ones only add minutes: 95
      // and 12 become 107.
      sums.set(key, { ...row, ...sums.get(key), AssignHour_Minute: minutes })
    }
    return page(ask, [...sums.values()])
  },
}
