/*
 * Keeps a personal calendar of tasks, where users see and change only their own. Days are stored
 * as padded text such as 2024-05-09, because the two functions below compare them as plain text.
 * The hook on saving therefore brings every day into that form, and the functions do the same to
 * what the page asks for.
 */
import { day, id, refuse, rows, type Ask, type Entity, type Functions } from '../engine'
import { staff } from './staff'

/** Pages write a day with and without its zeros. */
const padded = (text: unknown) =>
  String(text ?? '')
    .slice(0, 10)
    .split('-')
    .map((part) => part.padStart(2, '0'))
    .join('-')

const tasks: [days: number, content: string, range: string, done?: true][] = [
  [0, '给宁波客户回电话，确认交期', '09:00 - 09:30', true],
  [0, '车间早会：上周返工原因', '08:00 - 08:20'],
  [0, '核对上月对账单 & 开票资料，把外贸组的运费也一起算进去再发给财务', '14:00 - 16:00'],
  [1, '拜访供应商（模具）', '10:00-11:30'],
  [3, '体检', '全天'],
  [-1, '提交周报', '17:00 - 17:30', true],
  [-1, '整理样品柜', '13:00 - 14:00', true],
  [-6, '培训：扫码入库', '15:00 - 16:00'],
]

/** Everybody has his own. */
const own = ({ book, user }: Ask) => rows(book, 'Calendar').filter((task) => task.Create_User === user)

export const entities: Entity[] = [
  {
    name: 'Calendar',
    modules: ['PSIBase'],
    seed: (book) =>
      tasks.map(([days, Calendar_Content, Calendar_Range, done = false], i) => ({
        F_Id: id(book, 'Calendar', i),
        Calendar_Content,
        Calendar_Range,
        Calendar_Day: day(days).slice(0, 10),
        Calendar_Finish: done,
        Create_User: staff('陈雨'),
      })),
    before(action, row, stored, { user }) {
      // Comes before the return for Remove, so nobody can delete another user's task either.
      if (stored && stored.Create_User !== user) refuse('只能修改自己的日程')
      if (action === 'Remove') return
      if (!String(row.Calendar_Content ?? '').trim()) refuse('请填写事项')
      row.Calendar_Day = padded(row.Calendar_Day)
      // Fills in only a missing value; a true or false that was sent stays.
      row.Calendar_Finish ??= false
    },
  },
]

export const functions: Functions = {
  /** How many tasks are left on each day of a month that has any. */
  'api/PSIBase/Calendar/GetCalendarDay'(ask) {
    // A month sent as 2024-5 becomes 2024-05, which is then the beginning of 2024-05-09.
    const month = padded(ask.param('date'))
    const left: Record<string, number> = {}
    for (const { Calendar_Day, Calendar_Finish } of own(ask))
      if (Calendar_Day.startsWith(month))
        left[Calendar_Day] = (left[Calendar_Day] ?? 0) + (Calendar_Finish ? 0 : 1)
    // A day whose tasks are all finished stays in the answer with Undo 0. Day is the number alone:
    // 2024-05-09 gives 9.
    return Object.entries(left).map(([date, Undo]) => ({ Day: Number(date.slice(8)), Undo }))
  },
  'api/PSIBase/Calendar/GetList': (ask) =>
    own(ask)
      .filter((task) => task.Calendar_Day === padded(ask.param('day')))
      .sort((a, b) => String(a.Calendar_Range ?? '').localeCompare(b.Calendar_Range ?? ''))
      .map((task) => ({
        rowId: task.F_Id,
        Content: task.Calendar_Content,
        Range: task.Calendar_Range,
        Finish: task.Calendar_Finish,
      })),
}
