import { books } from '../accounts'
import { derived, listed, page, refuse, rows, table, type Entity, type Functions, type Row } from '../engine'
import { crafts } from './crafts'

// Molds, the steps by which they come onto a station and leave it, and how each station is doing.

const stationOf = (book: string, nick: string): string =>
  rows(book, 'Station').find((row) => row.Station_Nick === nick)?.F_Id ?? ''

/** Mounted, being adjusted, adjusted, first piece inspected, unmounted: what may follow each of them. */
const next: Record<string, number[]> = { '': [1], 1: [2, 5], 2: [3, 5], 3: [4, 5], 4: [5], 5: [1] }

/** The last step at each station; newest rows come first. */
const lastSteps = derived((book) => {
  const last = new Map<string, Row>()
  for (const step of rows(book, 'MoldHour'))
    if (!last.has(step.MoldHour_Station)) last.set(step.MoldHour_Station, step)
  return last
})

export const entities: Entity[] = [
  {
    name: 'Mold',
    modules: ['PSIBase'],
    seed: (book) =>
      table(
        'Mold',
        '_Name _Nick _Station',
        book === books.parts
          ? [
              ['MJ-001', '刹车片背板冲模 #2', '冲床 110T'],
              ['MJ-002', '导轨压板冲模（连续模）', '冲床 200T'],
              ['MJ-003', '座椅滑轨折弯模 左', '数控折弯机'],
              ['MJ-004', '座椅滑轨折弯模 右', ''],
              ['MJ-005', '密封压盖压铸模 & 镶件', ''],
            ]
          : [],
      ).map((row) => ({ ...row, Mold_Station: stationOf(book, row.Mold_Station) })),
    view: (row) => ({ Mold_Id: row.F_Id, label: row.Mold_Nick }),
  },
  {
    name: 'MoldHour',
    modules: ['PSIBase'],
    seed: (book) => {
      const mold = rows(book, 'Mold')[1]
      return mold
        ? [
            {
              MoldHour_Type: 1,
              MoldHour_Station: mold.Mold_Station,
              MoldHour_Mold: mold.F_Id,
              MoldHour_Time: '',
            },
          ]
        : []
    },
    before(_action, row, stored, ask) {
      if (stored) return
      const last = lastSteps(ask.book).get(row.MoldHour_Station)
      if (!next[last?.MoldHour_Type ?? '']!.includes(Number(row.MoldHour_Type)))
        refuse('上下模步骤与机台当前状态不符，请刷新后重试')
    },
  },
]

/** One row for each station: its running step, the mold on it, and whether somebody was called. */
const states = (book: string): Row[] => {
  const steps = new Map(crafts(book).map((row) => [row.rowId, row]))
  return listed(book, 'Station').map((station) => {
    const hour = rows(book, 'AssignHour').find((row) => row.AssignHour_Station === station.F_Id)
    const found = steps.get(hour?.AssignHour_AssignCraft)
    const isOpen = found?.AssignCraft_Busy !== 3 && found?.AssignProductRun === '11300'
    // it may have gone on at another one
    const step = isOpen && found?.AssignCraft_Station === station.F_Id ? found : undefined
    const mold = lastSteps(book).get(station.F_Id)
    const calls = rows(book, 'Call').filter((row) => row.Call_Station === station.F_Id)
    // what is wrong isn't covered by a later call for material
    const call = calls.find((row) => Number(row.Call_Nature) === 3 && row.Call_Status !== '11500') ?? calls[0]
    return {
      F_Id: station.F_Id,
      rowId: station.F_Id,
      Station_Id: station.F_Id,
      Station_Name: station.Station_Name,
      Station_Nick: station.Station_Nick,
      Station_Department: station.Station_Department,
      Station_DepartmentNick: station.Station_DepartmentNick,
      Station_Type: station.Station_Type,
      Station_Busy: step?.AssignCraft_Busy,
      Attachment: station.Attachment,
      Station_Mold: mold && Number(mold.MoldHour_Type) !== 5 ? mold.MoldHour_Mold : '',
      Mold_Busy: mold ? String(mold.MoldHour_Type) : '',
      AssignCraft_Station: step && station.F_Id,
      AssignCraft_Busy: step?.AssignCraft_Busy,
      AssignCraft_Quantity: step?.AssignCraft_Quantity,
      AssignCraft_Qualified: step?.AssignCraft_Qualified,
      AssignCraft_PlanQuantity: step?.AssignCraft_PlanQuantity,
      Assign_Name: step?.AssignName,
      Call_Status: call?.Call_Status,
      Call_Nature: call?.Call_Nature,
    }
  })
}

export const functions: Functions = {
  'api/Manufacture/AssignCraft/GetAssignCraftStation': (ask) => page(ask, states(ask.book)),
}
