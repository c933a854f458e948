/*
 * Records calls from stations, tells the people concerned and follows each call until it is
 * settled. A new call gets its first status in the hook on saving, which also sends the messages
 * to those whom InformConfig lists for the exception type. EditStatus then moves it on: an
 * exception goes from 10000 through 11000 to 11500, the other kinds go straight to 11500. Names of
 * stations, types and users are looked up from their ids in the view.
 */
import dayjs from 'dayjs'
import { books } from '../accounts'
import { act, find, id, now, refuse, rows, type Entity, type Functions, type Row } from '../engine'
import { dictionary } from '../engine/dictionary'
import { nickOf } from '../logic/lines'
import { addMessage } from '../logic/messages'
import { staff } from './staff'

// Calls from machines: for material (1), for an inspection (2) or because something is wrong (3).

/** Nature, station, status, minutes ago, and what was said. */
const seeds: [nature: number, station: string, status: string, minutes: number, own?: Row][] = [
  [3, '冲床 200T', '10000', 1, { Call_Reason: '离合器打滑，有异响', Call_Shift: '白班' }],
  [1, '数控车床 2#', '10000', 95],
  [
    2,
    '加工中心 VMC850',
    '10000',
    1500,
    {
      Call_Type: 1,
      Call_Quantity: 1,
      Call_Remark: '首件 & 换刀后',
      ...{ Call_AssignProductName: 'SC-001-1', Call_ProcessNick: '铣削', Call_MaterialName: 'CP-1001' },
    },
  ],
  [3, '数控折弯机', '11000', 1620, { Call_Reason: '后挡料定位不准' }],
  [3, '装配线 A', '11500', 3100, { Call_Reason: '气压不足', Call_Repaire: '更换接头，试机正常' }],
  [1, '装配线 B', '11500', 4400],
  [2, '数控车床 1#', '11500', 5900, { Call_Type: 2 }],
  [2, '冲床 110T', '10000', 6020, { Call_Type: 2, Call_Quantity: 5, Call_MaterialName: 'CP-2002' }],
  [2, '冲床 110T', '10000', 6080, { Call_Type: 3, Call_Name: 'MJ-0417', Call_MaterialName: 'CP-2006' }],
]

/** Who comes for which kind of trouble. */
const informed: Record<string, string[]> = {
  设备故障: ['周伟', '王强'],
  模具异常: ['周伟', '孙大勇'],
  来料不良: ['方敏'],
  '安全 & 环境': ['周伟', '方敏', '林海燕'],
}

/**
 * Indexed by the nature of the call, which starts at 1, so the first place is empty.
 */
const kinds = ['', '缺料', '呼检', '异常']
/**
 * Gives an empty text for an unknown type, so callers fall back with || and not with ??.
 */
const typeNick = (type: unknown): string =>
  dictionary('ExceptionType').find((entry) => entry.F_Id === type)?.Dictionary_Nick ?? ''

/** Where a call may go from each status. */
const follows = (call: Row): string =>
  call.Call_Status === '11000' ? '11500' : Number(call.Call_Nature) === 3 ? '11000' : '11500'

export const entities: Entity[] = [
  {
    name: 'InformConfig',
    modules: ['PSIBase'],
    seed: Object.entries(informed).map(([nick, people]) => ({
      F_Id: id('ExceptionType', nick),
      Belongs: people.map((one) => ({ InformInvolve_To: staff(one), InformInvolve_ToNick: one })),
    })),
  },
  {
    name: 'Call',
    modules: ['Manufacture'],
    // Other books start without calls. The fields of a seed are spread last and win over the
    // general ones, as when one gives its own reason.
    seed: (book) =>
      (book === books.parts ? seeds : []).map(([nature, nick, status, minutes, own]) => {
        const time = dayjs().subtract(minutes, 'minute').format('YYYY-MM-DD HH:mm:ss')
        const station = rows(book, 'Station').find((row) => row.Station_Nick === nick)
        // Only exceptions have the step of being answered. A seeded call for material at 11500
        // therefore carries neither an answer nor a repair.
        const isAnswered = status !== '10000' && nature === 3
        return {
          Call_Nature: nature,
          Call_Station: station?.F_Id,
          Call_StationNick: nick,
          Call_Department: station?.Station_Department,
          Call_Status: status,
          ...(nature === 3 && { Call_ExceptionType: id('ExceptionType', '设备故障') }),
          ...(isAnswered && { Call_AnswerUser: staff('周伟'), Call_AnswerTime: time }),
          ...(isAnswered &&
            status === '11500' && { Call_RepaireUser: staff('王强'), Call_RepaireTime: time }),
          Create_User: staff('孙大勇'),
          Create_Time: time,
          ...own,
        }
      }),
    // A station that can't be found by its id still shows the name that was stored with the call.
    view(row, book) {
      const station = find(book, 'Station', row.Call_Station)
      return {
        Station_Nick: station?.Station_Nick ?? row.Call_StationNick ?? '',
        Station_Name: station?.Station_Name ?? '',
        Call_ExceptionTypeNick: typeNick(row.Call_ExceptionType) || row.Call_ExceptionTypeNick,
        Call_AnswerUserNick: nickOf(book, 'User', row.Call_AnswerUser),
      }
    },
    before(_action, row, stored, ask) {
      // Everything below is for new calls: a later change must neither set the status back nor
      // send the messages again.
      if (stored) return
      row.Call_Status = '10000'
      const nature = Number(row.Call_Nature)
      const station = nickOf(ask.book, 'Station', row.Call_Station) || row.Call_StationNick || ''
      // A type without an entry of its own, or a call without a type, goes to one default person.
      const people: Row[] = find(ask.book, 'InformConfig', row.Call_ExceptionType)?.Belongs ?? [
        { InformInvolve_To: staff('周伟') },
      ]
      const kind = typeNick(row.Call_ExceptionType) || kinds[nature]!
      // The places in this list count, so a missing reason is replaced by the kind and not left
      // out. A call for material without type or reason gives 缺料 in both the second and the last
      // place.
      const context = [
        station,
        kind,
        nickOf(ask.book, 'Department', row.Call_Department),
        nickOf(ask.book, 'User', ask.user),
        row.Call_Reason || kind,
      ]
      for (const { InformInvolve_To } of people) addMessage(InformInvolve_To, 200, context)
    },
  },
]

export const functions: Functions = {
  'api/Manufacture/Call/Add'(ask) {
    act(ask, 'Call', 'Add', ask.body)
    return ''
  },
  // a step that somebody else has taken already changes nothing, and the answer has no status
  'api/Manufacture/Call/EditStatus'(ask) {
    const call = find(ask.book, 'Call', ask.body.F_Id) ?? refuse('呼叫不存在或已被删除')
    const { Call_Status, Call_Repaire, Call_RepaireType } = ask.body
    // Two people may answer the same exception. The first one's 11000 is stored, after which only
    // 11500 may follow, so the second one's 11000 ends here and the first name and time remain.
    if (call.Call_Status === '11500' || String(Call_Status) !== follows(call)) return { F_Id: call.F_Id }
    const step =
      Call_Status === '11000'
        ? { Call_AnswerUser: ask.user, Call_AnswerTime: now() }
        : { Call_RepaireUser: ask.user, Call_RepaireTime: now(), Call_Repaire, Call_RepaireType }
    // Writes straight into the row that was found and doesn't go through act. The answer is the
    // whole call with its new status, by which it differs from the short one above.
    return Object.assign(call, { Call_Status: String(Call_Status) }, step)
  },
}
