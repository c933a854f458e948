// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import type { Row } from './engine'
import { ask, erp, login } from './testing'

let token: string
beforeEach(async () => {
  await ask('/stand-in/reset', { body: {} })
  token = await login()
})

const list = async (path: string, filter: Row = {}): Promise<Row[]> => {
  const keyword = encodeURIComponent(JSON.stringify(filter))
  return (await erp(`${path}?keyword=${keyword}&pagi.pageIndex=1&pagi.pageSize=999`, token)).Data.list
}
const post = (action: string, body: Row) => erp(`PSIInventory/Inspection/${action}`, token, body)

/** What another list says is left and done of the same source. */
const elsewhere: Record<string, (source: Row) => Promise<number[]>> = {
  async StockNotice({ rowId }) {
    const plan = await list('PSIInventory/StockNotice/GetList', { StockNotice_Type: '200200' })
    const line = plan.find((row) => row.rowId === rowId)!
    const done = line.StockNoticeEntryInspectionQuantity
    return [line.StockNoticeEntryQuantity - done, done]
  },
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
    const { StockNoticeEntry_InspectionLeft: whole, StockNoticeEntry_MQuantity: main } = source
    const facts = async () => {
      const row = (await waiting()).find((one) => one.rowId === source.rowId)
      const own = [
        row?.StockNoticeEntry_InspectionLeft ?? 0,
        row?.StockNoticeEntry_InspectionQuantity ?? whole,
      ]
      expect((await elsewhere[kind]?.(source)) ?? own).toEqual(own)
      return own
    }
    const inspection = (quantity: number, status = '11500') => ({
      Inspection_Status: status,
      Details: [
        {
          InspectionEntry_ApplyEntryId: source.StockNoticeEntry_Id,
          InspectionEntry_Quantity: quantity,
          InspectionEntry_MQuantity: (quantity * main) / whole,
        },
      ],
    })
    const { Data: draft } = await post('Add', inspection(whole, '10000'))
    const { Data: part } = await post('Add', inspection(2))
    expect(await facts()).toEqual([whole - 2, 2])
    const refused = {
      Succeed: false,
      Message: expect.stringContaining(`只剩 ${((whole - 2) * main) / whole}`),
    }
    expect(await post('Edit', { F_Id: draft.F_Id, Inspection_Status: '11500' })).toMatchObject(refused)
    const twice = inspection(whole - 3)
    expect(
      await post('Add', { ...twice, Details: [...twice.Details, ...inspection(2).Details] }),
    ).toMatchObject(refused)
    if (path)
      expect(await erp(`${path}/RollbackAudit`, token, { F_Id: source.StockNotice_Id })).toMatchObject({
        Succeed: false,
        Message: expect.stringContaining(part.Inspection_Name),
      })
    const { Data: rest } = await post('Add', inspection(whole - 2))
    expect(await facts()).toEqual([0, whole])
    for (const { F_Id } of [part, rest]) await post('RollbackAudit', { F_Id })
    expect(await facts()).toEqual([whole, 0])
  },
)
