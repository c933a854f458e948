/*
 * Builds sample work reports from production orders that are approved and have products under way.
 * lotsOf splits a product's plan into three lots and leads each through the steps, handing the
 * good pieces and the last line on to the next step. workReports then sorts all reports, reshapes
 * a few into special cases and numbers them last, since merging removes one.
 */
import dayjs from 'dayjs'
import { day, id, rows, type Row } from '../engine'
import { isApproved } from '../logic/links'
import { staff } from './staff'
import { faultsOf } from './workshop'

const workers = ['孙大勇', '刘春花', '罗秀英', '王强']
/**
 * Quantities of 0 mark a share as not worked out yet: sharesOf in the reports module then computes
 * them from the proportion.
 */
const share = (nick: string, proportion: number): Row => ({
  ReportEntryUser_Employee: staff(nick),
  ReportEntryUser_Name: '',
  ReportEntryUser_Nick: nick,
  ReportEntryUser_Proportion: proportion,
  // follow from the share
  ReportEntryUser_Quantity: 0,
  ReportEntryUser_Qualified: 0,
  ReportEntryUser_Scrap: 0,
})

/** Products go through their steps in three lots; what is finished has passed all of them. */
export function workReports(book: string): Row[] {
  // The run codes are compared as text, which orders them rightly as long as they have the same
  // number of digits.
  const reports = rows(book, 'Assign')
    .filter((assign) => isApproved(assign, 'Assign'))
    .flatMap((assign) =>
      (assign.Children as Row[])
        .filter((product) => product.AssignProduct_Run >= '11300')
        .flatMap((product) => lotsOf(book, assign, product)),
    )
    .sort((a, b) => b.Report_DateTime.localeCompare(a.Report_DateTime))
  // Takes the two newest reports without a type, so both lines come from in-house steps. At least
  // two of these must exist, and the fifth report overall must still have a line.
  const [first, second] = reports.filter((one) => !one.Report_Type)
  // two steps on one sheet, and one that two workers share
  first!.Details.push(...second!.Details)
  second!.Details = []
  reports[4]!.Details[0].Users = [share('孙大勇', 60), share('刘春花', 40)]
  // The emptied report has to go before the numbering, or its number would be missing. The newest
  // gets the highest: HB245999, then HB245998.
  return reports
    .filter(({ Details }) => Details.length)
    .map((one, i): Row => ({ ...one, Report_Name: `HB24${5999 - i}` }))
}

function lotsOf(book: string, assign: Row, product: Row): Row[] {
  const steps: Row[] = product.Crafts
  const plan = product.AssignProduct_MQuantity
  // Rounded up, so the last lot takes what remains: a plan of 100 gives 34, 34 and 32.
  const lot = Math.ceil(plan / 3)
  const finished = rows(book, 'Closure')
    .filter((row) => isApproved(row, 'Closure') && row.Closure_AssignProduct === product.F_Id)
    .reduce((sum, row) => sum + row.Closure_MQuantity, 0)
  return [0, 1, 2].flatMap((place) => {
    let pieces = Math.min(lot, plan - lot * place)
    let parent: Row | undefined
    return steps.flatMap((step, k) => {
      // Unfinished lots lie staggered: the first gets through three steps, the second two, the
      // third one. With lots of 34 and 40 finished, the first two lots pass all steps (40 > 0 and
      // 40 > 34), but the third stops after one. Once a step isn't reached, no later one is, so
      // the chain of parents has no gaps.
      const isReached = k + place < 3 || finished > lot * place
      if (!isReached) return []
      // now and then something is lost when it is turned
      const scrap = k === 1 && !place && pieces > 50 ? 2 : 0
      // Two steps fit in a day and each lot starts a day after the one before. Dates are capped at
      // yesterday so that no report lies in the future.
      const planned = dayjs(assign.Assign_DateTime).add(1 + place + Math.floor(k / 2), 'day')
      const yesterday = dayjs(day(-1))
      const date = planned.isBefore(yesterday) ? planned : yesterday
      // Read before parent is replaced below, so it still describes the previous step. The first
      // step has no parent and gets none of these fields.
      const common = {
        ...(parent && {
          ReportEntry_ParentId: parent.F_Id,
          ReportEntry_ParentName: parent.ReportEntry_ProcessName,
          ReportEntry_ParentNick: parent.ReportEntry_ProcessNick,
          ReportEntry_ParentBatchNo: parent.ReportEntry_BatchNo,
        }),
      }
      // The type is part of both ids, because a step that is sent out writes two reports for the
      // same step and lot. The batch number depends on order and lot alone and so stays the same
      // through all steps.
      const write = (type: number | undefined, quantities: Row): Row => {
        const worker = workers[(k + place) % workers.length]!
        const line: Row = {
          F_Id: id('ReportEntry', product.F_Id, k, place, type ?? 1),
          ReportEntry_Assign: assign.F_Id,
          ReportEntry_AssignName: assign.Assign_Name,
          ReportEntry_AssignProduct: product.F_Id,
          ReportEntry_AssignCraft: step.F_Id,
          ReportEntry_Material: product.AssignProduct_Material,
          ReportEntry_Specifications: product.AssignProduct_Specifications,
          ReportEntry_Unit: product.AssignProduct_MUnit,
          ReportEntry_Process: step.AssignCraft_Process,
          ReportEntry_ProcessName: step.AssignCraft_Name,
          ReportEntry_ProcessNick: step.AssignCraft_Nick,
          ...quantities,
          ReportEntry_StartTime: date.format('YYYY-MM-DD 08:00:00'),
          ReportEntry_Deadline: date.format('YYYY-MM-DD 11:30:00'),
          ReportEntry_Stime: 3.5,
          ReportEntry_Employee: staff(worker),
          ReportEntry_Biller: staff('陈雨'),
          ReportEntry_BatchNo: `P${assign.Assign_Name.slice(2, 6)}${String(11 + place)}`,
          ReportEntry_IsEnd: !!step.AssignCraft_IsLast,
          ReportEntry_IsOts: !!type,
          ReportEntry_Supplier: type ? step.AssignCraft_Supplier : '',
          Remark: '',
          Users: [share(worker, 100)],
          Faults: scrap
            ? faultsOf(rows(book, 'Process').find((row) => row.F_Id === step.AssignCraft_Process))
                .slice(0, 1)
                .map(({ value, label }) => ({
                  InspectionDetail_Fault: value,
                  InspectionDetail_FaultNick: label,
                  InspectionDetail_Quantity: scrap,
                }))
            : [],
        }
        return {
          F_Id: id('Report', product.F_Id, k, place, type ?? 1),
          Report_DateTime: date.format('YYYY-MM-DD 11:35:00'),
          Report_Status: '11500',
          ...(type && { Report_Type: type }),
          Report_Assign: assign.F_Id,
          Report_AssignProduct: product.F_Id,
          IsClosed: false,
          Details: [line],
        }
      }
      // Kept before the scrap comes off: a lot of 100 that loses 2 is reported as 100 made and 98
      // good, and the next step starts with 98.
      const taken = pieces
      pieces -= scrap
      const good = { ReportEntry_Quantity: taken, ReportEntry_Qualified: pieces, ReportEntry_Scrap: scrap }
      // A step done outside is written as sent (2) and taken back (3). The first holds what was
      // received from the previous step and the second what was made, so neither is counted twice.
      const written = step.AssignCraft_IsOts
        ? [
            write(2, {
              ...common,
              ReportEntry_Receive: taken,
              ReportEntry_Quantity: 0,
              ReportEntry_Qualified: 0,
            }),
            write(3, { ...good, ReportEntry_Receive: 0 }),
          ]
        : [write(undefined, { ...common, ...good, ReportEntry_Receive: taken })]
      // After an outside step this is the line taken back, the one with the good pieces.
      parent = written.at(-1)!.Details[0]
      return written
    })
  })
}
