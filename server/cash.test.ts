// @vitest-environment node
import { expect, it } from 'vitest'
import { day, id, type Row } from './engine'
import { material } from './entities/materials'
import { beginAfresh, erp, token } from './testing'

beginAfresh()

const today = day(0).slice(0, 10)
/**
 * Answers the `list` and `summary` of one page of the journal; the keyword travels as JSON within
 * the query.
 */
const journal = async (keyword: Row, size = 99): Promise<Row> => {
  const query = `keyword=${encodeURIComponent(JSON.stringify(keyword))}&pagi.pageSize=${size}&pagi.pageIndex=1`
  return (await erp(`PSIFinance/Cash/GetList?${query}`, token)).Data
}
const post = (action: string, body: Row) => erp(`PSIBase/Cash/${action}`, token, body)
/** 差旅费 and 办公用品, directions as a page has them after a choice. */
const expense = {
  Cash_Name: 'SZ-TEST',
  Cash_Status: '11500',
  Cash_Direction: '-1',
  Cash_DateTime: today,
  Details: [
    { CashEntry_Direction: 1, CashEntry_FeeType: 'F01', CashEntry_Nick: '差旅费', CashEntry_Amount: 120.1 },
    { CashEntry_Direction: 1, CashEntry_FeeType: 'F03', CashEntry_Nick: '办公用品', CashEntry_Amount: 30.2 },
    { CashEntry_Direction: '-1', CashEntry_PayType: 'A01', CashEntry_Nick: '现金', CashEntry_Amount: 150.3 },
  ],
}

it('an expense is in the journal and the profit while it stands, and changes only as a draft', async () => {
  // Three figures in a fixed order: the journal's outgoings, then the month's and the year's
  // spending from the profit report. `grown` relies on that order.
  const sums = async () => {
    const { summary } = await journal({})
    const { Data } = await erp(`SystemManager/Print/GetProfit?keyValue=${today.slice(0, 7)}`, token)
    const spent = Data.find((row: Row) => row.项目 === '支出')
    return [summary.OutAmount, spent.本月金额, spent.本年累计]
  }
  const before = await sums()
  // Compares with the figures from before, since the journal may hold other entries already. Two
  // decimals are enough, as sums of amounts like 120.1 and 30.2 are not exact.
  const grown = (...by: number[]) => before.map((sum, i) => expect.closeTo(sum + by[i]!, 2))
  expect(await post('Add', expense)).toMatchObject({ Succeed: true, Data: null })
  // The same name a second time is refused, and the message has to tell which name it was.
  expect(await post('Add', expense)).toMatchObject({
    Succeed: false,
    Message: expect.stringContaining('SZ-TEST'),
  })
  // The items make 120.1 + 30.2 = 150.3 and the account line repeats that sum. Growth by 150.3
  // shows that only one side counts, and that the refused copy added nothing.
  expect(await sums()).toEqual(grown(150.3, 150.3, 150.3))

  const { list, summary } = await journal({ Cash_Name: 'SZ-TEST' })
  // The document's direction is -1. Both items have 1 and differ from it, while the account line
  // has -1 and agrees.
  expect(list.map((row: Row) => row.CashEntry_Direction === row.Cash_Direction)).toEqual([false, false, true])
  expect(summary).toEqual({ InAmount: 0, OutAmount: 150.3 })
  // an item brings the account of its document along, which counts for nothing
  const travels = await journal({ Cash_Name: 'SZ-TEST', FeePay_Nick: '差旅' })
  // The filter matches one item, yet two rows come back; the sum stays at that item's 120.1
  // instead of adding the account's 150.3.
  expect(travels.list.map((row: Row) => row.FeeType_Nick || row.FeePay_Nick)).toEqual(['差旅费', '现金'])
  expect(travels.summary.OutAmount).toBe(120.1)

  const F_Id = list[0].Cash_Id
  // While the document stands, neither action may touch it; the action's name is handed to
  // `expect` so that a failure tells which one got through.
  for (const action of ['Edit', 'Remove'])
    expect(await post(action, { F_Id }), action).toMatchObject({ Succeed: false })
  await post('RollbackAudit', { F_Id })
  // Back as a draft, the expense leaves both profit figures but is still in the journal's sum.
  // Only its removal takes it out there.
  expect(await sums()).toEqual(grown(150.3, 0, 0))
  await post('Remove', { F_Id })
  expect(await sums()).toEqual(before)
})

it('a receipt comes in and a payment goes out, with the money that was paid', async () => {
  // The sums below need every row, so the page is made large enough to hold the whole journal.
  const { list, summary } = await journal({}, 9999)
  const kinds = [
    ['收款单', 1, 'InAmount'],
    ['付款单', -1, 'OutAmount'],
  ] as const
  for (const [kind, direction, sum] of kinds) {
    const own = list.filter((row: Row) => row.BillType === kind)
    // Without this, the loop over `own` would also pass on an empty list.
    expect(own.length, kind).toBeGreaterThan(5)
    // The line's direction is 1 for receipts and payments alike; the document's direction tells
    // which way the money went.
    for (const row of own) expect([row.Cash_Direction, row.CashEntry_Direction]).toEqual([direction, 1])
    // items and accounts of the others have the same amount
    const others = list.filter((row: Row) => row.BillType === '日常收支' && row.Cash_Direction === direction)
    // A daily entry appears with its items and again with its accounts, so its rows count half:
    // (120.1 + 30.2 + 150.3) / 2 = 150.3. Receipts and payments count in full.
    const total = [...own, ...others].reduce(
      (all, row) => all + row.CashEntry_Amount / (own.includes(row) ? 1 : 2),
      0,
    )
    expect(total, kind).toBeCloseTo(summary[sum], 2)
  }
})

it('workers who share a report earn their parts of it, until it is taken back', async () => {
  // One worker's wage rows, cut down to those of this test by the start time `test` that its
  // report is given.
  const wages = async (Employee_Id: string): Promise<Row[]> => {
    const keyword = encodeURIComponent(JSON.stringify({ Employee_Id }))
    const path = `systemManager/Print/HourlyWages?keyword=${keyword}&pagi.pageSize=999&pagi.pageIndex=1`
    const { list } = (await erp(path, token)).Data
    return list.filter((row: Row) => row.ReportEntry_StartTime === 'test')
  }
  const known = await erp('Manufacture/ReportEntry/GetList?pagi.pageSize=999&pagi.pageIndex=1', token)
  // Takes a known line with two workers as the model, so that process, rates and percentages fit
  // together. `Users` is split off because each worker's quantity and hours are set anew.
  const { Users, ...line } = known.Data.list.find((row: Row) => row.Users.length === 2)
  const { Data: report } = await erp('Manufacture/Report/Add', token, {
    Report_Status: '11500',
    Details: [
      {
        ...line,
        ReportEntry_ParentId: '',
        // in boxes of twelve, and paid by the piece
        ReportEntry_Material: material('CP-1010'),
        ReportEntry_Unit: id('PSIMaterial_Unit', '箱'),
        ReportEntry_StartTime: 'test',
        ReportEntry_Qualified: 50,
        ReportEntry_Stime: 5,
        // what each has made follows from the percentages, and so do hours that nobody told
        Users: Users.map((user: Row, i: number) => ({
          ...user,
          ReportEntryUser_Quantity: 0,
          ReportEntryUser_Hours: i ? '' : '4.50',
        })),
      },
    ],
  })
  const workers = Users.map((user: Row) => user.ReportEntryUser_Employee)
  // 50 boxes of twelve are 600 pieces, shared 360 to 240, that is 60 to 40 percent. The first
  // worker keeps the 4.5 hours he reported; the second reported none and gets 40 percent of the
  // line's 5, which is 2.
  for (const [i, pieces, hours] of [
    [0, 360, 4.5],
    [1, 240, 2],
  ] as const) {
    const [own, ...more] = await wages(workers[i])
    expect(more).toEqual([])
    expect(own).toMatchObject({ ReportEntry_Qualified: pieces, ReportEntry_Hours: hours })
    expect(own!.ReportEntry_BypcsAmount).toBeCloseTo(pieces * own!.ReportEntry_Bypcs, 2)
    expect(own!.ReportEntry_BytimeAmount).toBeCloseTo(hours * own!.Process_Bytime, 2)
    // Were a rate zero, the two checks above could pass with amounts of zero.
    expect(own!.ReportEntry_Bypcs * own!.Process_Bytime).toBeGreaterThan(0)
  }
  // Taking the report back has to remove the wages that came from it, not just mark them.
  await erp('Manufacture/Report/RollbackAudit', token, { F_Id: report.F_Id })
  expect(await wages(workers[0])).toEqual([])
})
