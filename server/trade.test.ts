// @vitest-environment node
import { expect, it } from 'vitest'
import type { Row } from './engine'
import { beginAfresh, erp, list, token } from './testing'

// Follows documents through the ERP: orders, notices, stock bills, transfers, invoices and
// applications are posted, changed and reversed, and the figures that depend on them are read
// again. Most of the longer tests pick a suitable line from the demo data, define small builders
// for request bodies and a reader for the open quantity, then compare it with its starting value
// after a step. Steps within a test share the server's state, so their order matters; between
// tests `beginAfresh` resets it. Refusals come back as `Succeed: false` with a message, not as
// exceptions, so they have to be checked explicitly.
beginAfresh()

/** What waits for a bill: where it is listed, by which fields, and how a line of the bill names it. */
const sides = {
  sale: {
    path: 'PSISales/SalesOrder/GetWaitOutPut',
    code: 'SalesOrderEntryMaterialName',
    waits: 'SalesOrderEntryWaitOutPutMQuantity',
    link: 'StockBillEntry_TrackSalesOrderEntry',
    type: '100100',
  },
  purchase: {
    path: 'PSIPurchase/PurchaseOrder/GetListContainsMaterial',
    code: 'PurchaseOrderEntryMaterialName',
    waits: 'PurchaseOrderEntryWaitInPutMQuantity',
    link: 'StockBillEntry_TrackPurchaseOrderEntry',
    type: '200200',
  },
  requisition: {
    path: 'Manufacture/Assign/GetListContainsMaterial',
    code: 'AssignEntryMaterialName',
    waits: 'AssignEntryWaitPickingMQuantity',
    link: 'StockBillEntry_TrackAssignEntry',
    type: '400100',
  },
  dispatch: {
    path: 'PSIPurchase/PurchaseOrder/QryOutSourceWaitStoreIssue',
    code: 'OutSourceRawMaterialName',
    waits: 'OutSourceRawWaitOutPutMQuantity',
    link: 'rowId',
    type: '200100',
  },
}

// The sign says which way the stock goes when the bill is approved: a purchase adds goods, the
// other three take them out. What the order waits for shrinks in all four cases.
it.each([
  ['sale', -1],
  ['purchase', 1],
  ['requisition', -1],
  ['dispatch', -1],
] as const)(
  'a %s moves the stock and what its order waits for, as often as it is approved',
  async (name, sign) => {
    const { path, code, waits, link, type } = sides[name]
    // The first bill below moves 36 pieces, so a line with less waiting could not take it.
    const open = (await list(path, { CurrentTab: 'UnReceived' })).filter((row) => row[waits] >= 36)
    // in boxes, where something is
    const line = open.find((row) => row[waits] === row[waits.replace('MQ', 'Q')] * 12) ?? open[0]!
    const materials = await list('PSIBase/Material/GetList')
    // Waiting lines are matched to a material by its code, but the bill and the stock filter need
    // its id.
    const material = materials.find((row) => row.Material_Name === line[code])!.F_Id
    // Gives what the order still waits for, the material's whole stock, and the part in batch T-1.
    // The list is read without the tab filter, and a line no longer listed counts as waiting for
    // 0.
    const facts = async () => {
      const order = (await list(path)).find((row) => row.rowId === line.rowId)
      const stock = await list('PSIInventory/Inventory/GetSummary', { Inventory_Material: material })
      const sum = (rows: Row[]) => rows.reduce((total, row) => total + row.InventoryQuantity, 0)
      return [order?.[waits] ?? 0, sum(stock), sum(stock.filter((row) => row.InventoryBatchNo === 'T-1'))]
    }
    const [waiting, stock] = (await facts()) as [number, number]
    // `quantity` is in the unit of the line and `main` in the main unit. `more` adds fields to the
    // bill and `own` to its line, where it is spread last and so wins.
    const bill = (quantity: number, main: number, more: Row = {}, own: Row = {}) => ({
      StockBill_Type: type,
      StockBill_Status: '11500',
      ...more,
      Details: [
        {
          StockBillEntry_Material: material,
          StockBillEntry_BatchNo: 'T-1',
          StockBillEntry_Quantity: quantity,
          StockBillEntry_MQuantity: main,
          [link]: line.rowId,
          ...own,
        },
      ],
    })
    const post = async (action: string, body: Row) => erp(`PSIInventory/StockBill/${action}`, token, body)
    // The expected facts after a net movement of `pieces`. The leading `0 +` matters: -1 * 0 is
    // -0, which `toEqual` tells apart from 0, and the addition turns it into 0.
    const moved = (pieces: number) => [waiting - pieces, stock + sign * pieces, 0 + sign * pieces]

    // Saved as a draft, 3 units and 36 pieces, which must not touch the stock yet; the check below
    // still expects `moved(0)`.
    const { Data: draft } = await post('Add', bill(3, 36, { StockBill_Status: '10000' }))
    // A return names the bill line it takes goods back from, which lets the server limit it to
    // what that line delivered.
    const source = { StockBillEntry_SourceStockBillEntry: draft.Details[0].F_Id }
    const isReturn = { StockBill_Returns: true }
    // what never moved can't come back
    const { Message } = await post('Add', bill(-5, -5, isReturn, source))
    expect([Message, await facts()]).toEqual([expect.stringMatching(/未审核/), moved(0)])
    // Saving the draft with the approved status is what moves the goods.
    await post('Edit', { ...draft, StockBill_Status: '11500' })
    expect(await facts()).toEqual(moved(36))

    // goods come back in pieces
    const { Data: back } = await post('Add', bill(-5, -5, isReturn, source))
    // 36 went and 5 came back, so 31 count as moved, and the order waits for those 5 again.
    expect(await facts()).toEqual(moved(31))

    // Four requests that must fail for different reasons. With 31 moved, `waiting - 31` is left,
    // so `waiting - 30` is one too many; a return of 32 exceeds the 31 still out. An approved bill
    // can't be edited, and the delivery can't be reversed while the return refers to it.
    const refused: [string, Row, RegExp][] = [
      ['Add', bill(waiting - 30, waiting - 30), /只剩/],
      ['Add', bill(-32, -32, isReturn, source), /只剩 31/],
      ['Edit', { ...back, ...bill(-37, -37, isReturn, source), F_Id: back.F_Id }, /状态/],
      ['RollbackAudit', { F_Id: draft.F_Id }, /引用/],
    ]
    for (const [action, body, Message] of refused)
      expect(await post(action, body), action).toMatchObject({
        Succeed: false,
        Message: expect.stringMatching(Message),
      })
    // The refused requests must have left no partial booking behind.
    expect(await facts()).toEqual(moved(31))

    // The return goes first, reversed and then removed, because the delivery's own reversal was
    // refused while the return referred to it.
    await post('RollbackAudit', { F_Id: back.F_Id })
    expect(await facts()).toEqual(moved(36))
    await post('Remove', { F_Id: back.F_Id })
    await post('RollbackAudit', { F_Id: draft.F_Id })
    expect(await facts()).toEqual(moved(0))
  },
)

it('takes no more than is left, apart from the rounding of what it proposes, and says so in the unit of the line', async () => {
  const { path, type, link } = sides.requisition
  const line = (await list(path, { ShowNotDone: true })).find(
    (row) => row.AssignEntryMaterialUnitNick === '张',
  )!
  // a sheet is about 49 kg
  const issue = (excess: number, quantity = line.AssignEntryWaitPickingQuantity) =>
    erp('PSIInventory/StockBill/Add', token, {
      StockBill_Type: type,
      StockBill_Status: '11500',
      Details: [
        {
          StockBillEntry_Material: line.AssignEntryMaterialId,
          StockBillEntry_Unit: line.AssignEntryMaterialUnit,
          StockBillEntry_Quantity: quantity,
          StockBillEntry_MQuantity: line.AssignEntryWaitPickingMQuantity + excess,
          [link]: line.rowId,
        },
      ],
    })
  // Both attempts are refused and so use up nothing. The second sends a quantity of 0, which shows
  // that the main quantity is what counts, yet the message still speaks of sheets.
  for (const answer of [await issue(0.03), await issue(0.03, 0)])
    expect(answer.Message).toMatch(/只剩 [\d.]+ 张/)
  // This has to come last, since it takes all that was waiting. 0.02 over is accepted where 0.03
  // was not.
  expect(await issue(0.02)).toMatchObject({ Succeed: true })
})

it.each([
  ['PSISales', 'SalesOrder', '100100', 'StockBillEntry_TrackSalesOrderEntry'],
  ['PSIPurchase', 'PurchaseOrder', '200200', 'StockBillEntry_TrackPurchaseOrderEntry'],
])(
  'lines of a %s %s are announced once, and what moved against a notice holds it',
  async (module, order, type, track) => {
    const plan = () => list(`${module}/${order}/QryDetail`)
    // The line needs room for the notices and movements below, and nothing announced so far, so
    // that `whole` is its full demand.
    const line = (await plan()).find(
      (row) => row.StockNoticeEntry_MQuantityDemand >= 20 && !row.StockNoticeEntry_MQuantity,
    )!
    const orderLine = line[`${order}Entry_Id`]
    const whole = line.StockNoticeEntry_MQuantityDemand
    // What may still be announced; a line missing from the plan has nothing left.
    const left = async () =>
      (await plan()).find((row) => row[`${order}Entry_Id`] === orderLine)?.StockNoticeEntry_MQuantityDemand ??
      0
    const notice = (pieces: number) => ({
      StockNotice_Type: type,
      StockNotice_Status: '11500',
      Details: [
        {
          StockNoticeEntry_Quantity: pieces,
          StockNoticeEntry_MQuantity: pieces,
          StockNoticeEntry_Order: line[`${order}_Id`],
          StockNoticeEntry_OrderEntry: orderLine,
        },
      ],
    })
    // Without a notice line the field is undefined and `JSON.stringify` leaves it out, so the
    // goods move for the order alone.
    const move = (pieces: number, line?: string) => ({
      StockBill_Type: type,
      StockBill_Status: '11500',
      Details: [
        {
          StockBillEntry_Material: 'any',
          StockBillEntry_Quantity: pieces,
          StockBillEntry_MQuantity: pieces,
          StockBillEntry_StockNoticeEntry: line,
          [track]: orderLine,
        },
      ],
    })
    const post = (path: string, body: Row) => erp(`PSIInventory/${path}`, token, body)

    const { Data: first } = await post('StockNotice/Add', notice(12))
    expect(await left()).toBe(whole - 12)
    // After 12 are announced, `whole - 12` is left, so this is one piece too many.
    expect(await post('StockNotice/Add', notice(whole - 11))).toMatchObject({ Succeed: false })

    const { Data: bill } = await post('StockBill/Add', move(5, first.Details[0].F_Id))
    const { Data: free } = await post('StockBill/Add', move(2))
    // The 5 moved against the notice are part of its 12, but the 2 moved freely come on top: 12 +
    // 2 = 14.
    expect(await left()).toBe(whole - 14)
    expect(await post('StockNotice/Add', notice(whole - 13))).toMatchObject({ Succeed: false })
    // A notice can't be reversed while goods have moved against it.
    expect(await post('StockNotice/RollbackAudit', { F_Id: first.F_Id })).toMatchObject({ Succeed: false })

    // closed, it holds what has moved alone
    await post('StockNotice/Close', { F_Id: first.F_Id })
    // The closed notice holds 5 instead of 12, and with the 2 moved freely that makes 7.
    expect(await left()).toBe(whole - 7)
    // A draft takes the whole remainder. Reopening the first notice would claim 7 more pieces that
    // are no longer there, so it must wait until the draft is removed.
    const draft = { ...notice(whole - 7), StockNotice_Status: '10000' }
    const { Data: next } = await post('StockNotice/Add', draft)
    const reopen = () => post('StockNotice/RollbackClose', { F_Id: first.F_Id })
    expect(await reopen()).toMatchObject({ Succeed: false })
    await post('StockNotice/Remove', { F_Id: next.F_Id })
    expect(await reopen()).toMatchObject({ Succeed: true })

    // nothing moves for a closed order, whoever has announced it
    const announced = async () =>
      (await list('PSIInventory/StockNotice/GetList')).find((row) => row.StockNoticeId === first.F_Id)!
        .StockNoticeEntryWaitQuantity
    const change = (action: string) =>
      erp(`${module}/${order}/${action}`, token, { F_Id: line[`${order}_Id`] })
    // Of the 12 announced, 5 have moved.
    expect(await announced()).toBe(7)
    await change('Close')
    expect(await announced()).toBe(0)
    // The notice itself is open again here; the closed order alone makes the movement fail.
    expect(await post('StockBill/Add', move(1, first.Details[0].F_Id))).toMatchObject({ Succeed: false })
    await change('RollbackClose')

    // Taken back in reverse order: the bills first, since the notice can't be reversed while they
    // count, and then the notice before its removal.
    for (const { F_Id } of [bill, free]) await post('StockBill/RollbackAudit', { F_Id })
    await post('StockNotice/RollbackAudit', { F_Id: first.F_Id })
    await post('StockNotice/Remove', { F_Id: first.F_Id })
    expect(await left()).toBe(whole)

    // The order loses its approval, after which neither a notice nor a movement for it is
    // accepted.
    await change('RollbackAudit')
    for (const answer of [await post('StockNotice/Add', notice(1)), await post('StockBill/Add', move(1))])
      expect(answer).toMatchObject({ Succeed: false, Message: expect.stringMatching(/未审核/) })
  },
)

it.each([
  ['SalesInvoice', 'PSISales', '100100'],
  ['PurchaseInvoice', 'PSIPurchase', '200200'],
])('a %s charges each line once, drafts and returned goods included', async (name, module, type) => {
  const unbilled = async () =>
    (
      await erp('PSIInventory/StockBill/GetUnInvoiceListContainsMaterial', token, {
        keyWord: JSON.stringify({ StockBill_Type: type, StockBill_Status: '11500' }),
        pagi: {},
      })
    ).Data.list as Row[]
  const all = await unbilled()
  // delivered in boxes or other large units, and something that came back
  const boxes = all.find(
    (row) =>
      row.StockBillEntryUnInvoiceQuantity >= 4 && row.StockBillEntryMQuantity > row.StockBillEntryQuantity,
  )!
  const returned = all.find((row) => row.StockBillReturns)!
  // A line charged in full drops out of the list, which counts as 0.
  const open = async (line: Row) =>
    (await unbilled()).find((row) => row.rowId === line.rowId)?.StockBillEntryUnInvoiceQuantity ?? 0
  const post = (action: string, body: Row) => erp(`${module}/${name}/${action}`, token, body)
  // The main quantity is scaled from the delivered line: if 4 boxes hold 48 pieces, charging 3
  // gives 3 * 48 / 4 = 36.
  const charge = (line: Row, quantity: number, more: Row = {}) => ({
    [`${name}_Status`]: '10000',
    ...more,
    Details: [
      {
        [`${name}Entry_Quantity`]: quantity,
        [`${name}Entry_MQuantity`]: (quantity * line.StockBillEntryMQuantity) / line.StockBillEntryQuantity,
        [`${name}Entry_StockBillEntry`]: line.rowId,
      },
    ],
  })

  const whole = boxes.StockBillEntryUnInvoiceQuantity
  const { Data: draft } = await post('Add', charge(boxes, 3))
  // The invoice is a draft, yet its 3 are no longer open.
  expect(await open(boxes)).toBe(whole - 3)
  const excess = { Succeed: false, Message: expect.stringContaining(boxes.StockBillName) }
  // With `whole - 3` left, this is one too many, and the message must name the delivery concerned.
  expect(await post('Add', charge(boxes, whole - 2))).toMatchObject(excess)
  // An edit may charge the full amount, because the invoice's own earlier 3 are not counted
  // against it.
  expect(await post('Edit', charge(boxes, whole, { F_Id: draft.F_Id }))).toMatchObject({ Succeed: true })
  expect(await open(boxes)).toBe(0)
  // A delivery can't be reversed while an invoice charges it, even a draft, and the message names
  // that invoice.
  expect(await erp('PSIInventory/StockBill/RollbackAudit', token, { F_Id: boxes.StockBillId })).toMatchObject(
    { Succeed: false, Message: expect.stringContaining(draft[`${name}_Name`]) },
  )
  await post('Remove', { F_Id: draft.F_Id })
  expect(await open(boxes)).toBe(whole)

  // Returned goods are open with a negative quantity. Charging them with a positive sign is
  // refused; the same negative quantity settles the line to 0.
  const back = returned.StockBillEntryUnInvoiceQuantity
  expect(back).toBeLessThan(0)
  expect(await post('Add', charge(returned, -back))).toMatchObject({ Succeed: false })
  expect(await post('Add', charge(returned, back))).toMatchObject({ Succeed: true })
  expect(await open(returned)).toBe(0)

  // An invoice with a payment on it can't be reversed.
  const paid = (await list(`${module}/${name}/GetInvoiceList`)).find((row) => row.InvoicePaymentAmount)!
  expect(await post('RollbackAudit', { F_Id: paid.InvoiceId })).toMatchObject({
    Succeed: false,
    Message: expect.stringContaining('已有收付款'),
  })
})

it('what was applied for is ordered once, also while an order waits for its approval', async () => {
  const waiting = () => list('PSIPurchase/PurchaseApply/GetList', { CurrentTab: 'UnPurchase' })
  const line = (await waiting()).find((row) => !row.PurchaseApplyEntryPurchase)!
  // The main quantity is read from the application itself, whose detail has the list row's `rowId`
  // as its `F_Id`.
  const { Data } = await erp(`PSIPurchase/PurchaseApply/GetEntity?keyValue=${line.PurchaseApplyId}`, token)
  const applied = Data.Details.find(({ F_Id }: Row) => F_Id === line.rowId)
  // `share` is the part of the applied quantity that is ordered. By default the order is waiting
  // for approval; a draft must be asked for.
  const order = (share: number, PurchaseOrder_Status = '11100') =>
    erp('PSIPurchase/PurchaseOrder/Add', token, {
      PurchaseOrder_Status,
      Details: [
        {
          PurchaseOrderEntry_Material: line.PurchaseApplyEntryMaterial,
          PurchaseOrderEntry_Quantity: line.PurchaseApplyEntryQuantity * share,
          PurchaseOrderEntry_MQuantity: applied.PurchaseApplyEntry_MQuantity * share,
          PurchaseOrderEntry_PurchaseApplyEntry: line.PurchaseApplyEntryId,
        },
      ],
    })
  const isOpen = async () => (await waiting()).some((row) => row.rowId === line.rowId)
  // The draft claims nothing: though it covers the full quantity, the line is still open after a
  // further half is ordered.
  await order(1, '10000')
  await order(0.5)
  expect(await isOpen()).toBe(true)
  // the rest comes in full boxes
  expect(await order(0.75)).toMatchObject({ Succeed: true })
  expect(await isOpen()).toBe(false)
  expect(await order(0.5)).toMatchObject({
    Succeed: false,
    Message: expect.stringMatching(/已由 CG\d+ 采购/),
  })
  // A draft is accepted even for a line already ordered in full.
  expect(await order(0.5, '10000')).toMatchObject({ Succeed: true })
  const change = (action: string, body: Row) => erp(`PSIPurchase/PurchaseApply/${action}`, token, body)
  // The application can't lose its approval while orders draw on it.
  expect(await change('RollbackAudit', { F_Id: line.PurchaseApplyId })).toMatchObject({ Succeed: false })
  await change('CloseEntry', { EntryIds: [line.rowId] })
  // The line is both ordered in full and closed now, and the answer must give the closing as the
  // reason.
  expect(await order(0.5)).toMatchObject({ Succeed: false, Message: expect.stringMatching(/已关闭/) })
})

it.each([
  [
    'PSISales/SalesOrder',
    'PSISales/SalesOrder/GetListContainsMaterial',
    'SalesOrderEntryAlreadyOutPutQuantity',
  ],
  [
    'PSIPurchase/PurchaseOrder',
    'PSIPurchase/PurchaseOrder/GetListContainsMaterial',
    'PurchaseOrderEntryAlreadyInPutQuantity',
  ],
])('an approved %s stays once goods have moved for it', async (path, lines, moved) => {
  const followed = (await list(lines)).find((row) => row[moved] > 0 && !row.IsClosed)!
  // A row has one id or the other, depending on which of the two lists it came from.
  const body = { F_Id: followed.SalesOrderId ?? followed.PurchaseOrderId }
  expect(await erp(`${path}/RollbackAudit`, token, body)).toMatchObject({
    Succeed: false,
    Message: expect.stringMatching(/已被单据 \w+ 引用/),
  })
})

it('an order is taken back once no delivery for it waits for an approval', async () => {
  const { link, type } = sides.sale
  const { Data: order } = await erp('PSISales/SalesOrder/Add', token, {
    SalesOrder_Status: '11500',
    Details: [{ SalesOrderEntry_Quantity: 5 }],
  })
  const { Data: bill } = await erp('PSIInventory/StockBill/Add', token, {
    StockBill_Type: type,
    StockBill_Status: '11100',
    Details: [{ StockBillEntry_Quantity: 1, [link]: order.Details[0].F_Id }],
  })
  const reverse = () => erp('PSISales/SalesOrder/RollbackAudit', token, { F_Id: order.F_Id })
  // The delivery is not approved and has moved nothing, but waiting for approval is enough to
  // block the order's reversal, and the message names it.
  expect(await reverse()).toMatchObject({
    Succeed: false,
    Message: expect.stringContaining(bill.StockBill_Name),
  })
  const withdrawn = JSON.stringify({ OrderId: bill.F_Id })
  // The empty body makes `ask` send a POST; the entity itself travels in the query.
  await erp(`Audit/OrderAudit/WithdrawOrder?WithdrawOrderEntity=${withdrawn}`, token, {})
  expect(await reverse()).toMatchObject({ Succeed: true })
})

it('a transfer takes goods from one warehouse to the other, whatever its page sends of the arriving lines', async () => {
  const [first] = await list('PSIInventory/StockBill/GetTransferOrderList', { StockBill_Type: '700100' })
  const address = `PSIInventory/StockBill/GetTransferOrderData?TransferId=${first!.TransferId}`
  const { Data: bill } = await erp(address, token)
  // The transfer must be approved at the start, otherwise there would be nothing to reverse below.
  expect(bill.StockBill_Status).toBe('11500')
  const [line] = bill.Details
  // Picks a third warehouse that is neither the source nor the present destination.
  const [{ value: other }] = (await erp('PSIBase/Stock/GetStockListToSelectList', token)).Data.filter(
    ({ value }: Row) => ![line.StockBillEntry_Stock, line.TransferInStock].includes(value),
  )
  const stocks = [line.StockBillEntry_Stock, line.TransferInStock, other]
  // Stock of the first line's material in the three warehouses, read in the order of `stocks`, on
  // which the comparisons below rely.
  const facts = async () => {
    const wanted = stocks.map((Inventory_Stock) => ({
      Material_Id: line.StockBillEntry_Material,
      Inventory_Stock,
    }))
    const { Data } = await erp('PSIInventory/Inventory/GetInventory', token, wanted)
    return Data.map((row: Row) => row.Inventory_Quantity)
  }
  const post = (action: string, body: Row) => erp(`PSIInventory/StockBill/${action}`, token, body)
  const [from, to, third] = await facts()
  const moved = line.StockBillEntry_MQuantity

  await post('RollbackAudit', { F_Id: bill.F_Id })
  // The reversal brings the goods back to the source and takes them from the destination.
  expect(await facts()).toEqual([from + moved, to - moved, third])
  // `TransferInStock` is the one field changed; whatever else the rows say about the arrival is
  // sent as it was read. The goods must still arrive in the new warehouse.
  const Details = bill.Details.map((row: Row) => ({ ...row, TransferInStock: other }))
  await post('Edit', { ...bill, Details, StockBill_Status: '11500' })
  expect(await facts()).toEqual([from, to - moved, third + moved])
  // The edit must replace the bill's lines, not add to them, and arriving lines must not show up
  // as extra ones.
  expect((await erp(address, token)).Data.Details).toHaveLength(bill.Details.length)
})

it('a match shares out the stock batch by batch in main units, and nothing twice', async () => {
  const waiting = await list('Manufacture/Assign/GetListContainsMaterial', { ShowNotDone: true })
  // Sends the requests together and returns, for each, the quantities proposed per batch.
  const match = async (...rows: [line: Row, quantity: number][]): Promise<number[][]> => {
    const body = rows.map(([{ rowId, AssignEntryMaterialId }, Quantity]) => ({
      F_Id: rowId,
      Material: AssignEntryMaterialId,
      Quantity,
    }))
    const { Data } = await erp('PSIInventory/Inventory/GetListByMaterial', token, body)
    return Data.map(({ Details }: Row) => Details.map((lot: Row) => lot.Inventory_Quantity))
  }
  // 60 pieces in three batches
  const scarce = waiting.find((row) => row.AssignEntryMaterialName === 'BC-0103')!
  // The requests draw on one supply in turn. The batches hold 36, 18 and 6: the first takes 36 +
  // 4, the second gets the remaining 14 and 6, which is 20 of its 40, and the third gets nothing.
  expect(await match([scarce, 40], [scarce, 40], [scarce, 1])).toEqual([[36, 4], [14, 6], []])

  const inSheets = waiting.find((row) => row.AssignEntryMaterialUnitNick === '张')!
  const [[mass]] = (await match([inSheets, 2])) as [[number]]
  // Two sheets are asked for and answered in the main unit, converted by the ratio of the line's
  // two quantities. The check against 50 rules out a bare count of sheets.
  expect(mass).toBeCloseTo((2 * inSheets.AssignEntryMQuantity) / inSheets.AssignEntryQuantity, 3)
  expect(mass).toBeGreaterThan(50)
})

it.each([
  ['200200', 'PurchaseInStock', 'FL-0006+R1+7', 12],
  ['400200', 'AssignInStock', 'CP-1010+P240504', 10],
  ['100100', 'SalesOutStock', 'CP-1010+P24109-A+3', 12],
])(
  'a %s is booked by its labels: in its place, at the price of its order',
  async (type, Type, text, pieces) => {
    // The plus signs in a label must be encoded, since a bare plus in a query is commonly read as
    // a space.
    const barcode = encodeURIComponent(text)
    const { Data: label } = await erp(`PSIBase/Decode/DecodeSource?barcode=${barcode}&Type=${Type}`, token)
    const orders = await list('PSISales/SalesOrder/QryOrderWaitOut')
    const entries = async (order: Row): Promise<Row[]> => {
      // What waits may be listed through a notice or directly through its order, so the notice's
      // id is preferred where there is one.
      const key = order.StockNotice_Id ?? order.SalesOrder_Id
      return (await erp(`PSISales/SalesOrder/QryOrderWaitOutEntry?keyValue=${key}`, token)).Data.list
    }
    // Order lines matter for the sale alone; otherwise `sold` stays undefined and its field is
    // left out of the request.
    const sources = type === '100100' ? (await Promise.all(orders.map(entries))).flat() : []
    const sold = sources.find((row) => row.SalesOrderEntry_Material === label.Material_Id)
    const places = (await list('PSIBase/Stock/GetList')).find((row) => row.rowId === label.Stock)!.PlaceList
    // The last place of the warehouse named by the label, sent explicitly so that the booking can
    // be looked for there.
    const place = places.at(-1)!
    // Sums the rows of this batch at this place, which may be several or none.
    const quantityAt = async () => {
      const stock = await list('PSIInventory/Inventory/GetSummary', { Inventory_Material: label.Material_Id })
      const found = stock.filter(
        (row) => row.InventoryPlaceId === place.value && row.InventoryBatchNo === label.BatchNo,
      )
      return found.reduce((sum, row) => sum + row.InventoryQuantity, 0)
    }
    const before = await quantityAt()
    const { Data: bill } = await erp('PSIInventory/StockBill/Add', token, {
      F_Id: '',
      StockBill_Type: type,
      StockBill_Status: '11500',
      Details: [
        {
          ...label,
          StockBillEntry_Material: label.Material_Id,
          StockBillEntry_Stock: label.Stock,
          StockBillEntry_BatchNo: label.BatchNo,
          StockBillEntry_Quantity: label.Quantity,
          StockBillEntry_MQuantity: pieces,
          StockBillEntryPlaceDetail_PlaceId: place.value,
          StockBillEntry_TrackSalesOrderEntry: sold?.SalesOrderEntry_Id,
        },
      ],
    })
    expect(bill.StockBill_Name).toMatch(/^[A-Z]{2}\d{10}$/)
    // The quantity is sent as positive for all three types; the type decides whether the stock
    // falls or rises.
    expect(await quantityAt()).toBe(before + (type === '100100' ? -pieces : pieces))
    const [line] = bill.Details
    if (sold)
      expect(line.StockBillEntry_TaxPrice).toBeCloseTo((23.8 * pieces) / sold.SalesOrderEntry_ExRate, 2)
    // A label must resolve to exactly one of these three sources.
    expect(
      [label.PurchaseOrder_Name, label.Assign_Name, label.Inventory_Material].filter(Boolean),
    ).toHaveLength(1)
  },
)

it('an application is found by its number', async () => {
  const path = 'PSIPurchase/PurchaseApply/GetList'
  const { PurchaseApplyName: number } = (await list(path)).at(-1)!
  const found = await list(path, { Fuzzy: number })
  // An application may be listed with several lines, so its number is reduced to a set before
  // comparing.
  expect([...new Set(found.map((row) => row.PurchaseApplyName))]).toEqual([number])
})

it('a material has a proposed price, but for a unit whose size follows from a formula', async () => {
  const path = 'PSIBase/Material/GetListByKeyword'
  const materials = await list(path)
  const priceOf = (name: string) =>
    materials.find((row) => row.MaterialName === name)!.MaterialDefaultPurchasePrice
  // aluminium by the bar, boxes by the piece
  expect([priceOf('YL-0001'), priceOf('FL-0001')]).toEqual([undefined, 2.85])
})
