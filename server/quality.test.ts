// @vitest-environment node
import { expect, it } from 'vitest'
import { day, type Row } from './engine'
import { beginAfresh, erp, list, token } from './testing'

beginAfresh()

const post = (action: string, body: Row) => erp(`PSIInventory/Inspection/${action}`, token, body)

/** What another list says is left and done of the same source. */
const elsewhere: Record<string, (source: Row) => Promise<number[]>> = {
  // This list gives the noticed and the inspected quantity, so what is left has to be worked out:
  // 100 noticed with 30 done gives [70, 30]. The order, left before done, must match the pair that
  // facts builds.
  async StockNotice({ rowId }) {
    const plan = await list('PSIInventory/StockNotice/GetList', { StockNotice_Type: '200200' })
    const line = plan.find((row) => row.rowId === rowId)!
    const done = line.StockNoticeEntryInspectionQuantity
    return [line.StockNoticeEntryQuantity - done, done]
  },
  // Here the list carries the waiting quantity itself, so nothing is subtracted.
  async Closure({ rowId }) {
    const reports = await list('Manufacture/Closure/GetListBySearchKey')
    const line = reports.find((row) => row.ClosureId === rowId)!
    return [line.ClosureWaitMQuantity, line.ClosureInspectionQuantity]
  },
}

it.each([
  ['StockNotice', 'PSIInventory/StockNotice'],
  ['Report', 'Manufacture/Report'],
  ['Closure', 'Manufacture/Closure'],
  ['Call_2', ''],
])(
  'an approved inspection of a %s takes its quantity off what waits, until it is reversed',
  async (kind, path) => {
    const waiting = () => list('PSIInventory/Inspection/GetWaitInspectionList', { StockNotice_Source: kind })
    // the first notice counts boxes of twelve
    const source = (await waiting()).find((row) => row.StockNoticeEntry_InspectionLeft > 4)!
    // Taken before anything is inspected, since all later expectations are reckoned from this
    // starting quantity. The search for more than 4 leaves room to split it: of 5, an inspection
    // takes 2 and 3 remain.
    const { StockNoticeEntry_InspectionLeft: whole, StockNoticeEntry_MQuantity: main } = source
    // Gives [left, done] as the waiting list has it now. A source with nothing left drops off that
    // list, so a missing row is read as 0 left and the whole done.
    const facts = async () => {
      const row = (await waiting()).find((one) => one.rowId === source.rowId)
      const own = [
        row?.StockNoticeEntry_InspectionLeft ?? 0,
        row?.StockNoticeEntry_InspectionQuantity ?? whole,
      ]
      // Kinds without an entry in elsewhere fall back to own and are compared with themselves;
      // StockNotice and Closure must agree with their second list.
      expect((await elsewhere[kind]?.(source)) ?? own).toEqual(own)
      return own
    }
    // Approved unless told otherwise. The quantity in the main unit is scaled from the source: if
    // 10 boxes are 120 pieces, 2 boxes make 24.
    const inspection = (quantity: number, status = '11500') => ({
      Inspection_Status: status,
      Details: [
        {
          InspectionEntry_ApplyEntryId: source.StockNoticeEntry_Id,
          InspectionEntry_Material: source.StockNoticeEntry_Material,
          InspectionEntry_Unit: source.StockNoticeEntry_Unit,
          InspectionEntry_Quantity: quantity,
          InspectionEntry_MQuantity: (quantity * main) / whole,
        },
      ],
    })
    // The draft asks for the whole quantity but must hold nothing back: after the approved part of
    // 2, exactly whole - 2 is left.
    const { Data: draft } = await post('Add', inspection(whole, '10000'))
    const { Data: part } = await post('Add', inspection(2))
    expect(await facts()).toEqual([whole - 2, 2])
    const refused = {
      Succeed: false,
      Message: expect.stringContaining(`只剩 ${whole - 2} ${source.StockNoticeEntry_UnitNick}待检`),
    }
    // Approval by Edit sends no lines, so the draft's stored ones have to be weighed. They ask for
    // the whole when 2 of it are gone.
    expect(await post('Edit', { F_Id: draft.F_Id, Inspection_Status: '11500' })).toMatchObject(refused)
    // Two lines draw on one source here. With 5 at the start and 3 left, each line of 2 would fit
    // alone, but their sum of 4 doesn't, so lines must be added up before the check.
    const twice = inspection(whole - 3)
    expect(
      await post('Add', { ...twice, Details: [...twice.Details, ...inspection(2).Details] }),
    ).toMatchObject(refused)
    // A source can't be reversed while an approved inspection rests on it, and the refusal names
    // that inspection.
    if (path)
      expect(await erp(`${path}/RollbackAudit`, token, { F_Id: source.StockNotice_Id })).toMatchObject({
        Succeed: false,
        Message: expect.stringContaining(part.Inspection_Name),
      })
    // Takes exactly what is left, the largest quantity that must still be accepted.
    const { Data: rest } = await post('Add', inspection(whole - 2))
    expect(await facts()).toEqual([0, whole])
    for (const { F_Id } of [part, rest]) await post('RollbackAudit', { F_Id })
    expect(await facts()).toEqual([whole, 0])
  },
)

it('the hours of each machine follow from its changes, the same whenever they are asked for', async () => {
  const machines = (await list('PSIBase/Station/GetStatus')).filter((row) => row.Status)
  // With one or two states among the machines the checks below would prove little.
  expect(new Set(machines.map((row) => row.Status)).size).toBeGreaterThan(2)
  for (const { Station_Address: address, Status } of machines)
    for (const age of [0, 1, 9]) {
      const date = day(-age).slice(0, 10)
      const path = `PSIBase/Station/GetLight?Address=${address}&dateTimeFrom=${date}&dateTimeTo=${date}`
      const { Data } = await erp(path, token)
      // A sorted copy, because Data must keep its own order for the comparison with a second
      // answer further down.
      const changes: Row[] = Data.Details.toSorted((a: Row, b: Row) => a.date.localeCompare(b.date))
      changes.forEach((change, i) => {
        expect(change.date.slice(0, 10)).toBe(date)
        // The changes form a chain: a machine leaves the state that the change before brought it
        // to. The first of the day has none before it to compare with.
        if (i) expect(change.laststate, `${address} ${change.date}`).toBe(changes[i - 1]!.currentstate)
      })
      const sum = (of: Row) => Object.values<number>(of).reduce((all, one) => all + one, 0)
      expect(sum(Data.SummaryRate)).toBeCloseTo(100, 1)
      // A past day is complete, so its hours add up to 24 and a second request must answer the
      // same. Today is still running; there the last change has to lead to the status in the
      // machine list.
      if (age) {
        expect(sum(Data.Summary)).toBeCloseTo(24, 1)
        expect((await erp(path, token)).Data).toEqual(Data)
      } else if (changes.length) expect(changes.at(-1)!.currentstate).toBe(Status)
    }
})

it('a scanned address is bound to one device; a deleted picture is gone from its record', async () => {
  const byAddress = async (address: string) =>
    (await erp(`PSIBase/Station/GetEntityByAddress?keyValue=${address}`, token)).Data
  expect(await byAddress('A1')).toBeNull()
  const [first, second] = await list('PSIBase/Station/GetList', { HasAddress: false })
  // The address comes after the spread so that it replaces the one the station had.
  const bind = (station: Row) => erp('PSIBase/Station/Edit', token, { ...station, Station_Address: 'A1' })
  await bind(first!)
  expect(await bind(second!)).toMatchObject({
    Succeed: false,
    Message: expect.stringContaining(first!.Station_Nick),
  })
  const bound = await byAddress('A1')
  // Still the first device, so the refused attempt changed nothing. The pattern [{}] asks for
  // exactly one attachment, whatever is in it.
  expect(bound).toMatchObject({ F_Id: first!.F_Id, Attachment: [{}] })
  await erp('SystemManager/FileInput/Remove', token, { F_Id: bound.Attachment[0].F_Id })
  expect((await byAddress('A1')).Attachment).toEqual([])
})

it('a plan for checks keeps the day that was picked, a check of it is dated when it is made', async () => {
  const save = async (name: string) =>
    (await erp(`Manufacture/${name}/Add`, token, { Create_Time: '2024-02-03', Details: [] })).Data.Create_Time
  expect(await save('CheckPlan')).toBe('2024-02-03 00:00:00')
  // Both saves send the same past date, yet the check gets today's. The time of day can't be
  // foreseen, so the dates alone are compared.
  expect((await save('Check')).slice(0, 10)).toBe(day(0).slice(0, 10))
})
