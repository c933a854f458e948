/*
 * Makes check plans for each station and, out of the approved ones, the checks that were carried
 * out. plans crosses the two kinds of check with the book's stations, and checks reads the stored
 * plans back and copies their items into dated documents. Both become documents that are seeded in
 * the parts book alone. New checks get their number from one function that answers at two paths.
 */
import { books } from '../accounts'
import { day, id, rows, type Entity, type Functions, type Row } from '../engine'
import { asDocument } from '../logic/approval'
import { nextNumber } from '../logic/numbers'
import { staff } from './staff'

// What is to be checked on each machine, and the checks that were made by these plans.

type Item = [nick: string, standard: string, remark?: string]
/**
 * After type and interval, the rest of each entry is its list of items. An item without a remark
 * gets an empty one when the plan is made.
 */
const kinds: [type: string, interval: string, ...Item[]][] = [
  [
    '日点检',
    '每班',
    ['液压油位', '油标中线以上'],
    ['急停按钮', '按下即停，复位正常'],
    ['气压', '0.5–0.7 MPa'],
    ['主轴 & 电机', '空转 1 分钟无异响', '夜班也要检查'],
  ],
  [
    '周保养',
    '每周一',
    ['导轨润滑', '油膜均匀，无铁屑'],
    ['冷却液浓度', '5%–8%'],
    ['防护门 & 光栅', '遮挡即停'],
  ],
]
const statuses = '11500 11500 10000 11500 11500 11100'.split(' ')

/**
 * Plan 0 stands alone, and the others follow station by station within each kind. The ids contain
 * this running index, so a change in the order or count of stations moves the later ids.
 */
function plans(book: string): Row[] {
  // Holds what the plans have in common. The own fields are spread last, so they replace the
  // status and the empty Details given here.
  const plan = (nick: string, i: number, own: Row): Row => ({
    F_Id: id('CheckPlan', book, i),
    CheckPlan_Nick: nick,
    CheckPlan_Status: '11500',
    Create_User: staff(i % 3 ? '王强' : '周伟'),
    Create_Time: day(-3 - i * 5, '09:30:00'),
    IsClosed: false,
    Remark: i % 6 ? '' : '新员工由班长陪同点检',
    Details: [],
    ...own,
  })
  const machines = rows(book, 'Station')
  // The first plan has no items and isn't approved. checks passes over it by its status, and has
  // to, because it reads the first item of each plan it takes.
  return [
    plan('空压机 & 储气罐点检（待编写）', 0, { CheckPlan_Type: '日点检', CheckPlan_Status: '10000' }),
    ...kinds.flatMap(([type, interval, ...items], k) =>
      machines.map((machine, m) => {
        // With 10 stations the first kind takes 1 to 10 and the second 11 to 20, so kind 1 with
        // station 2 gets 13.
        const i = 1 + k * machines.length + m
        // Plan 3 takes status (3 - 1) % 6 = 2, which is 10000. The duty goes round three people by
        // station, so a station has the same one in both kinds, and Sort is the position of the
        // item.
        return plan(`${machine.Station_Nick} ${type}`, i, {
          CheckPlan_Type: type,
          CheckPlan_Status: statuses[(i - 1) % statuses.length],
          Details: items.map(([nick, standard, Remark = ''], Sort) => ({
            CheckPlanEntry_Nick: nick,
            CheckPlanEntry_Standard: standard,
            CheckPlanEntry_Interval: interval,
            CheckPlanEntry_Duty: staff(['孙大勇', '王强', '罗秀英'][m % 3]!),
            Remark,
            Sort,
          })),
        })
      }),
    ),
  ]
}

/** The latest checks; one is a draft with an item that still waits. */
const checks = (book: string): Row[] =>
  rows(book, 'CheckPlan')
    .filter((plan) => plan.CheckPlan_Status === '11500')
    .map((plan, i): Row => {
      // Three checks fall on each day, going back in time: check 0 is at 08:20 on day -1, check 2
      // at 06:20 on the same day, and check 3 at 08:20 on day -2.
      const date = day(-1 - Math.floor(i / 3), `0${8 - (i % 3)}:20:00`)
      // Checks 0, 5, 10 and so on are drafts. In these the first item is confirmed and the ones
      // after it wait.
      const isDraft = i % 5 === 0
      // The plan stores no station, so it is found by the nick that the plan's own nick begins
      // with; plans must keep the station's nick in front. The name ends in 9 and the position in
      // three digits, so check 4 ends in 9005.
      return {
        F_Id: id('Check', plan.F_Id),
        Check_Name: `DJ${date.slice(2, 10).replaceAll('-', '')}9${String(i + 1).padStart(3, '0')}`,
        Check_DateTime: date,
        Check_Templet: plan.CheckPlan_Nick,
        Check_Type: plan.CheckPlan_Type,
        Check_Station: rows(book, 'Station').find((row) => plan.CheckPlan_Nick.startsWith(row.Station_Nick))
          ?.Station_Name,
        Check_Biller: plan.Details[0].CheckPlanEntry_Duty,
        Check_Status: isDraft ? '10000' : '11500',
        Create_User: staff('孙大勇'),
        Create_Time: date,
        IsClosed: false,
        Remark: i % 4 ? '' : '已通知设备科补油',
        Details: plan.Details.map((line: Row, Sort: number) => ({
          CheckEntry_Nick: line.CheckPlanEntry_Nick,
          CheckEntry_Standard: line.CheckPlanEntry_Standard,
          CheckEntry_CheckPlan: line.F_Id,
          CheckEntry_Status: isDraft && Sort ? '待确认' : '已确认',
          Remark: line.Remark,
          Sort,
        })),
      }
    })

/**
 * Wraps a seed as a document and leaves it empty in the other books. The seed called inside is the
 * parameter, not the property that is being defined.
 */
const document = (name: string, title: string, seed: (book: string) => Row[], keeps?: string[]) =>
  asDocument(
    {
      name,
      modules: ['PSIBase', 'Manufacture'],
      keeps,
      seed: (book) => (book === books.parts ? seed(book) : []),
    },
    { title },
  )

export const entities: Entity[] = [
  // its day can be chosen
  document('CheckPlan', '点检计划', plans, ['Create_Time']),
  document('Check', '点检单', checks),
]

/**
 * The prefix has to stay the one with which checks begins its names.
 */
const nextCheck: Functions[string] = ({ book }) => nextNumber(book, 'DJ')

export const functions: Functions = {
  'api/PSIBase/Check/GetCheckName': nextCheck,
  'api/Manufacture/Check/GetCheckName': nextCheck,
}
