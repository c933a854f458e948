// @vitest-environment node
import { expect, it } from 'vitest'
import type { Row } from './engine'
import { beginAfresh, erp, list, token } from './testing'

beginAfresh()

const tab = (CurrentTab: string, more: Row = {}) =>
  list('Manufacture/Assign/GetListContainsMaterial', { CurrentTab, ...more })
const post = (path: string, body: unknown) => erp(path, token, body)
/**
 * Matches the message by pattern, so a test can insist on the reason of a refusal and not just on
 * the failure.
 */
const refused = (text: RegExp) => ({ Succeed: false, Message: expect.stringMatching(text) })

/** An approved order for 100 pieces of two products, made as its page sends it. */
async function order(): Promise<Row> {
  const { Data: name } = await erp('Manufacture/Assign/GetAssignOrderNumber', token)
  const [model] = await tab('All', { AssignName: 'SC-001' })
  const { Data: source } = await erp(`Manufacture/Assign/GetAssignData?AssignId=${model!.AssignId}`, token)
  // Products, steps and material lines get random ids in place of those copied from the model
  // order. The planned quantity of the steps is sent as 0; the first test expects to read 100
  // there, so the server has to fill it in.
  const Children = source.Children.slice(0, 2).map((product: Row) => ({
    ...product,
    F_Id: Math.random(),
    AssignProduct_MQuantity: 100,
    AssignProduct_Quantity: 100,
    Crafts: product.Crafts.map((step: Row) => ({
      ...step,
      F_Id: Math.random(),
      AssignCraft_PlanQuantity: 0,
    })),
    Children: product.Children.map((line: Row) => ({ ...line, F_Id: Math.random() })),
  }))
  const draft = { Assign_Name: name.AssignOrderName, Assign_Status: '10000', Children }
  const { Data: saved } = await post('Manufacture/Assign/Add', draft)
  await post('Manufacture/Assign/Edit', { ...saved, Assign_Status: '11500' })
  // Read again after approval, so that the tests work with the ids and quantities that were
  // stored.
  return (await erp(`Manufacture/Assign/GetAssignData?AssignId=${saved.F_Id}`, token)).Data
}

const step = ({ F_Id, Assign_Name }: Row, product: Row, AssignProductRun: string) => ({
  AssignId: F_Id,
  AssignName: Assign_Name,
  AssignProductId: product.F_Id,
  AssignProductRun,
})

it('products go forward one step at a time, back at once, and hold their order', async () => {
  const made = await order()
  const [first, second] = made.Children
  // Products, steps and material lines together: an id may not occur twice even across these
  // kinds.
  const ids = [first, second].flatMap((one) => [one, ...one.Crafts, ...one.Children]).map((one) => one.F_Id)
  expect(new Set(ids).size).toBe(ids.length)
  expect(first).toMatchObject({ AssignProduct_Name: `${made.Assign_Name}-1`, AssignProduct_Run: '10000' })
  expect(first.Crafts[0].AssignCraft_PlanQuantity).toBe(100)

  const runs = async () =>
    (await tab('All', { AssignName: made.Assign_Name })).map((row) => row.AssignProductRun)
  // The cases build on each other, so their sequence matters. The first skips 11200 and is
  // refused. The second holds one valid and one invalid move, and neither is carried out: a batch
  // goes through as a whole or not at all. Later the first product moves alone, and the last case
  // takes it from 11500 straight back to 10000.
  const cases: [states: string[], after: string[], text?: RegExp][] = [
    [['11300'], ['10000', '10000'], /状态/],
    [['11200', '11300'], ['10000', '10000'], /状态/],
    [
      ['11200', '11200'],
      ['11200', '11200'],
    ],
    [['11300'], ['11300', '11200']],
    [['11500'], ['11500', '11200']],
    [['10000'], ['10000', '11200']],
  ]
  for (const [states, after, text] of cases) {
    // States are paired with products by position, so a case with one state moves just the first
    // product.
    const entries = states.map((state, i) => step(made, made.Children[i], state))
    const answer = await post('Manufacture/Assign/EditProductRunBatch', entries)
    expect(answer, states.join()).toMatchObject(text ? refused(text) : { Succeed: true })
    expect(await runs()).toEqual(after)
  }
  const reverse = () => post('Manufacture/Assign/RollbackAudit', { F_Id: made.F_Id })
  // The second product still stands at 11200, and that is enough to keep the order from being
  // reversed. Once it is back at 10000 the reversal goes through, and after that no product of the
  // order can be moved forward.
  expect(await reverse()).toMatchObject(refused(/下达/))
  await post('Manufacture/Assign/EditProductRun', step(made, second, '10000'))
  expect(await reverse()).toMatchObject({ Succeed: true })
  expect(await post('Manufacture/Assign/EditProductRun', step(made, first, '11200'))).toMatchObject(
    refused(/未审核/),
  )
})

it('what is reported as made waits for the warehouse until it is there, and again when it comes back', async () => {
  const made = await order()
  const [product] = made.Children
  const report = (Closure_Name: string, quantity: number, good: number) =>
    post('PSIBase/Closure/Add', {
      Closure_Name,
      Closure_Status: '11500',
      Closure_AssignProduct: product.F_Id,
      Closure_MQuantity: quantity,
      Closure_MQualified: good,
    })
  // Gives the total reported as made, followed by what waits for the warehouse, one number per
  // report. The later report comes first, as the expectations below show.
  const facts = async () => {
    const [row] = await tab('All', { AssignName: made.Assign_Name })
    const waiting = await tab('WaitInPut', { AssignName: made.Assign_Name })
    return [
      row!.AssignProductMaterialClosureQuantity,
      ...waiting.map((one) => one.AssignMaterialWaitInPutMQuantity),
    ]
  }
  // The product has not been started yet. It takes both moves below, one after the other, before a
  // report is accepted.
  expect(await report('T1', 60, 58)).toMatchObject(refused(/不在生产中/))
  for (const run of ['11200', '11300'])
    await post('Manufacture/Assign/EditProductRun', step(made, product, run))
  const { Data: first } = await report('T1', 60, 58)
  // The name is already taken by the first report, and the refusal has to say which one.
  expect(await report('T1', 40, 40)).toMatchObject(refused(/T1/))
  // Quantities are sent as text here, and the totals below must still be sums of numbers. As a
  // draft the report counts neither as made nor as waiting, so the facts stay at 60 and 58.
  const draft = { Closure_AssignProduct: product.F_Id, Closure_MQuantity: '40', Closure_MQualified: '40' }
  const { Data: second } = await post('Manufacture/Closure/MultiAdd', [{ ...draft, Closure_Status: '10000' }])
  expect(await facts()).toEqual([60, 58])
  await post('Manufacture/Closure/MultiEdit', [{ ...second, Closure_Status: '11500' }])
  // Approval adds the 40 to the 60 made. The 58 good pieces of the first report wait on their own
  // line.
  expect(await facts()).toEqual([100, 40, 58])
  // The inspection is given in boxes: 20 pieces in 2 boxes make 10 per box. One rejected box takes
  // 10 off the 40 that wait and leaves 30; the half box under concession takes nothing off.
  await post('PSIInventory/Inspection/Add', {
    Inspection_Status: '11500',
    Details: [
      {
        InspectionEntry_ApplyEntryId: second.F_Id,
        // boxes of ten, one rejected and half a box accepted under concession
        ...{ InspectionEntry_Quantity: 2, InspectionEntry_MQuantity: 20 },
        ...{ InspectionEntry_Unqualified: 1, InspectionEntry_Reluctant: 0.5 },
      },
    ],
  })
  expect(await facts()).toEqual([100, 30, 58])

  // The fields in `own` go into the line, not into the head, since it is the line that names the
  // report or the earlier line it belongs to.
  const bill = (quantity: number, own: Row) => ({
    StockBill_Name: 'CR-T',
    StockBill_Type: '400200',
    StockBill_Status: '11500',
    Details: [
      {
        StockBillEntry_Material: product.AssignProduct_Material,
        StockBillEntry_Quantity: quantity,
        StockBillEntry_MQuantity: quantity,
        StockBillEntry_TrackAssignEntry: product.F_Id,
        ...own,
      },
    ],
  })
  const { Data: stored } = await post(
    'PSIInventory/StockBill/Add',
    bill(50, { StockBillEntry_Closure: first.F_Id, StockBillEntry_OriPrice: 12.5 }),
  )
  const [line] = await list('PSIInventory/StockBill/GetListContainsMaterial', { StockBill_Name: 'CR-T' })
  expect(line!.StockBillEntryActualWarehousCostAmount).toBe(50 * 12.5)
  // 50 of the 58 pieces have arrived, so 8 still wait; the second report is untouched.
  expect(await facts()).toEqual([100, 30, 8])
  // 31 would fit into the 38 that wait altogether, but the limit holds for each report, and the
  // second has 30.
  const rejected = bill(31, { StockBillEntry_Closure: second.F_Id })
  expect(await post('PSIInventory/StockBill/Add', rejected)).toMatchObject(refused(/只剩 30/))
  expect(await post('Manufacture/Closure/RollbackAudit', { F_Id: first.F_Id })).toMatchObject(refused(/CR-T/))
  // The return names the stored line it takes back, not the report. Its 5 pieces must still find
  // their way to the first report, whose 8 become 13.
  const source = { StockBillEntry_SourceStockBillEntry: stored.Details[0].F_Id }
  await post('PSIInventory/StockBill/Add', { ...bill(-5, source), StockBill_Returns: true })
  expect(await facts()).toEqual([100, 30, 13])
})

it.each([
  ['PurchaseApply', 'PurchaseApplyQuantity'],
  ['PurchaseOrder', 'PurchaseOrderQuantity'],
])('a %s for planned materials covers their need once', async (name, field) => {
  // Read before anything is generated: it supplies the demand to ask for, and the old quantities
  // that the new ones are compared with.
  const plan = await tab('PlanStoreIssue')
  // in sheets and in kilograms, bought by the ton
  const chosen = plan.filter((row) => /YL/.test(row.AssignEntryMaterialName) && row.Demand)
  const entries = chosen.map((row) => ({ ApplySourceEntryId: row.rowId, MaterialQuantity: row.Demand }))
  const generate = () => post(`PSIPurchase/${name}/Generate${name}`, entries)
  const { Data: number } = await generate()
  const after = await tab('PlanStoreIssue')
  for (const { rowId, Demand, [field]: before } of chosen) {
    const row = after.find((one) => one.rowId === rowId)!
    expect(row.Demand).toBe(0)
    // Compared to three decimals only, because the quantity passes through other units on its way.
    expect(row[field]).toBeCloseTo(before + Demand, 3)
  }
  // The same entries again: their demand is now 0, so nothing may be ordered twice.
  expect(await generate()).toMatchObject(refused(/只需再购 0/))
  // The number in the answer must lead to a stored document, so it is looked up by name.
  const { Data: found } = await erp(
    `PSIPurchase/${name}/GetList?keyword=${encodeURIComponent(JSON.stringify({ [`${name}_Name`]: number }))}`,
    token,
  )
  expect(found.list.length).toBeGreaterThan(0)
})

it('a granted over-use of two materials lets so much more be issued, until it is taken back', async () => {
  const needed = await tab('ForOveruse')
  // one in sheets, and one that was issued in full
  const chosen = [
    needed.find((row) => row.AssignEntryMaterialUnitNick === '张'),
    needed.find((row) => row.AssignEntryPickingQuantity && !row.AssignEntryWaitPickingQuantity),
  ] as Row[]
  // In the main unit, unlike the request below. Both rows have to be in this list from the start,
  // even the one with nothing left to issue, or the lookup would fail.
  const waiting = async () => {
    const rows = await tab('WaitStoreIssue')
    return chosen.map(({ rowId }) => rows.find((row) => row.rowId === rowId)!.AssignEntryWaitPickingMQuantity)
  }
  const [sheets, done] = (await waiting()) as [number, number]
  const { Data: request } = await post('Manufacture/Overuse/Add', {
    Overuse_Status: '10000',
    Details: chosen.map((row) => ({
      OveruseEntry_AssignEntry: row.AssignEntryId,
      OveruseEntry_Material: row.AssignEntryMaterialId,
      OveruseEntry_Unit: row.AssignEntryMaterialUnit,
      OveruseEntry_Quantity: '200',
    })),
  })
  // A draft grants nothing yet.
  expect(await waiting()).toEqual([sheets, done])
  await post('Manufacture/Overuse/Edit', { ...request, Overuse_Status: '11500' })
  const granted = await waiting()
  // The 200 are sheets and are converted at 49.06 each, so 9812 more may be issued in the main
  // unit.
  expect(granted[0]).toBeCloseTo(sheets + 200 * 49.06, 2)
  expect(granted[1]).toBeGreaterThan(0)
  const reverse = () => post('Manufacture/Overuse/RollbackAudit', { F_Id: request.F_Id })
  // Issues one unit of the material that was already issued in full, which only the grant makes
  // possible. While this bill stands, the grant can't be taken back, and the refusal names the
  // bill.
  const { Data: bill } = await post('PSIInventory/StockBill/Add', {
    ...{ StockBill_Name: 'LL-T', StockBill_Type: '400100', StockBill_Status: '11500' },
    Details: [
      {
        StockBillEntry_Material: chosen[1]!.AssignEntryMaterialId,
        StockBillEntry_Quantity: 1,
        StockBillEntry_TrackAssignEntry: chosen[1]!.AssignEntryId,
      },
    ],
  })
  expect(await reverse()).toMatchObject(refused(/LL-T/))
  await post('PSIInventory/StockBill/RollbackAudit', { F_Id: bill.F_Id })
  await reverse()
  expect(await waiting()).toEqual([sheets, done])
})

it('pieces go from step to step, out to a supplier and back, each of them once', async () => {
  const made = await order()
  const [product] = made.Children
  for (const run of ['11200', '11300'])
    await post('Manufacture/Assign/EditProductRun', step(made, product, run))
  const [first, second] = product.Crafts
  // The last number is what the step can still take on: for the first step the planned pieces not
  // yet received, for the second the good pieces passed on to it.
  const facts = async (craft: Row) => {
    const keyword = encodeURIComponent(JSON.stringify({ AssignProductId: product.F_Id }))
    const { Data } = await erp(`Manufacture/AssignCraft/GetAssignCraftList?keyword=${keyword}`, token)
    const row = Data.list.find(({ rowId }: Row) => rowId === craft.F_Id)
    return ['Receive', 'Quantity', 'Qualified', 'Scrap', 'Hold'].map((field) => row[`AssignCraft_${field}`])
  }
  const report = (craft: Row, quantities: Row, more: Row = {}) => {
    const values = Object.entries(quantities).map(([field, value]) => [`ReportEntry_${field}`, value])
    const ids = { ReportEntry_AssignProduct: product.F_Id, ReportEntry_AssignCraft: craft.F_Id }
    const Details = [{ ...ids, ...Object.fromEntries(values) }]
    return post('Manufacture/Report/Add', { Report_Status: '11500', ...more, Details })
  }

  // Of 100 planned pieces 60 are received, so 40 remain at the first step. The 57 good ones move
  // on to the second, while the 3 scrapped go no further. Some quantities are text on purpose; the
  // facts must come back as numbers.
  const { Data: made60 } = await report(first, { Receive: 60, Quantity: '60', Qualified: 57, Scrap: '3' })
  expect([await facts(first), await facts(second)]).toEqual([
    [60, 60, 57, 3, 40],
    [0, 0, 0, 0, 57],
  ])
  const ParentId = made60.Details[0].F_Id
  const draft = { Report_Status: '10000' }
  // A draft for all 57 pieces, which must not use them up: the next report still sends 50 of them
  // out.
  await report(second, { ParentId, Receive: 57, Quantity: 57, Qualified: 57 }, draft)
  // Type 2 takes pieces in without reporting any as made, which leaves 57 - 50 = 7. They are
  // completed by the type 3 report below, which receives 0 so that the 50 aren't counted a second
  // time.
  const { Data: sent } = await report(second, { ParentId, Receive: 50 }, { Report_Type: 2 })
  expect(await facts(second)).toEqual([50, 0, 0, 0, 7])
  await report(second, { Receive: 0, Quantity: 50, Qualified: 45, Scrap: 5 }, { Report_Type: 3 })
  expect(await facts(second)).toEqual([50, 50, 45, 5, 7])

  expect(await report(second, { ParentId, Receive: 8, Quantity: 8, Qualified: 8 })).toMatchObject(
    refused(/只剩 7/),
  )
  const reverse = ({ F_Id }: Row) => post('Manufacture/Report/RollbackAudit', { F_Id })
  // The report sent out names a line of this one as its parent and blocks the reversal. Once it is
  // reversed the way is free, although the draft with the same parent still exists.
  expect(await reverse(made60)).toMatchObject(refused(new RegExp(sent.Report_Name)))
  await reverse(sent)
  expect(await reverse(made60)).toMatchObject({ Succeed: true })
  expect(await facts(first)).toEqual([0, 0, 0, 0, 100])
})

it('a call is answered once, and a mold comes onto its station step by step', async () => {
  const { Data: stations } = await erp('Manufacture/AssignCraft/GetAssignCraftStation?keyWord=', token)
  // A station with neither a mold at work nor an open call, so that what is read later stems from
  // this test alone.
  const { Station_Id } = stations.list.find((row: Row) => !row.Mold_Busy && !row.Call_Status)
  const state = async () => {
    const { Data } = await erp('Manufacture/AssignCraft/GetAssignCraftStation?keyWord=', token)
    return Data.list.find((row: Row) => row.Station_Id === Station_Id)
  }
  const wrong = { Call_Nature: 3, Call_Station: Station_Id }
  await post('Manufacture/Call/Add', wrong)
  // The list is read before the second call is added, because the first entry is taken for the
  // call just made.
  const [call] = (await erp('Manufacture/Call/GetList', token)).Data.list
  await post('Manufacture/Call/Add', { ...wrong, Call_Nature: 1 })
  // what is wrong stays visible, whatever else is called for
  expect(await state()).toMatchObject({ Call_Nature: 3, Call_Status: '10000' })
  // A move without a second value is refused, and the answer then holds no status. The call has to
  // pass through 11000 to reach 11500, can't repeat a state and can't go back.
  const moves: [to: string, status?: string][] = [
    ['11500'],
    ['11000', '11000'],
    ['11000'],
    ['11500', '11500'],
    ['11000'],
  ]
  for (const [to, status] of moves) {
    const { Data } = await post('Manufacture/Call/EditStatus', { F_Id: call.F_Id, Call_Status: to })
    expect(Data.Call_Status, to).toBe(status)
  }
  // With the first call closed, the one made second comes to the fore.
  expect(await state()).toMatchObject({ Call_Nature: 1 })
  // Tried in sequence on one station, where a refused step changes nothing: 2 fails at first and
  // works once 1 is done. After 2, step 4 is refused but 5 is accepted.
  const steps: [type: number, goes: boolean][] = [
    [2, false],
    [1, true],
    [1, false],
    [2, true],
    [4, false],
    [5, true],
  ]
  for (const [MoldHour_Type, Succeed] of steps) {
    const step = { MoldHour_Type, MoldHour_Station: Station_Id, MoldHour_Mold: 'any' }
    expect(await post('PSIBase/MoldHour/Add', step), String(MoldHour_Type)).toMatchObject({ Succeed })
  }
  // The type was posted as a number and is read back as text. After step 5 the station no longer
  // holds a mold.
  expect(await state()).toMatchObject({ Mold_Busy: '5', Station_Mold: null })
})
