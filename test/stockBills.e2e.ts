import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, card, choose, fromMenu, listed, row, search, stamp, tap } from './document'
import { ask, loggedIn, rows } from './session'

/**
 * Takes out all white space, so "实发数量 100 件" on two lines of a card reads "实发数量100件". Patterns for
 * it are written without spaces.
 */
const said = async (cards: Locator) => (await cards.allInnerTexts()).map((text) => text.replace(/\s/g, ''))

/**
 * Opens the bill in a second app, as another user. It returns only after the stamp has appeared,
 * so figures read from the server afterwards include the decision.
 */
async function agree(address: string) {
  const approver = await openApp({ storage: await loggedIn('13800000002'), address })
  await tap(approver, '同意')
  await tap(approver, '确定')
  await stamp(approver, '已审核')
}
/** Changes the quantity of the first line. */
async function count(page: Page, label: string, quantity: string) {
  await card(page).first().getByLabel('修改').click()
  await row(page, label).locator('input').fill(quantity)
  await tap(page, '确定')
  // While the popup is closing it could still catch the next tap.
  await page.locator('.my-popup').waitFor({ state: 'detached' })
}
/** Says how much of the open line lies in which place. */
async function place(page: Page, ...quantities: [place: string, quantity: string][]) {
  await row(page, '仓位').click()
  for (const [name, quantity] of quantities) {
    await tap(page, name)
    const field = page.getByLabel(`${name}的数量`)
    // Leaving the field settles the quantity. The text that follows in the same field is no
    // number, and must not replace it: the sums that the tests expect count on the quantity alone.
    await field.fill(quantity)
    await field.blur()
    await field.fill('304-60+B1')
    await field.press('Enter')
  }
  // Closes the choice of places, not the bill. The line then has to name the last place given, so
  // at least one is needed.
  await tap(page, '提交')
  await row(page, '仓位').getByText(quantities.at(-1)![0]).waitFor()
}
/**
 * The app's route stands behind the "#"; without that sign it is an address as `openApp` takes it,
 * so another user can open the same bill.
 */
const address = (page: Page) => new URL(page.url()).hash.slice(1)

test('two lines are shipped, one in part and by the piece; some of it comes back', async () => {
  const storage = await loggedIn()
  const waits = async () => {
    const [first] = await rows('PSISales/SalesOrder/GetWaitOutPut', {}, storage.uToken)
    return first!.SalesOrderEntryWaitOutPutMQuantity
  }
  const lies = async () => {
    // Asks for one material and picks one batch of it. The batch must still be listed at each
    // call, also after goods have left.
    const stock = await rows('PSIInventory/Inventory/GetSummary', { Material: 'CP-1010' }, storage.uToken)
    return stock.find((lot) => lot.InventoryBatchNo === 'P24109-A')!.InventoryQuantity as number
  }
  // The stock is compared with this reading later, so its size doesn't matter; the order has to
  // start at 1440.
  const [waited, lay] = [await waits(), await lies()]
  expect(waited).toBe(1440)

  const page = await openApp({ storage, address: '/pagesA/sales/manage/list' })
  await tap(page, '待出库')
  for (const i of [0, 1]) await page.locator('.tick').nth(i).click()
  await tap(page, '出库')
  // Nobody has typed anything yet: the head of the bill comes from the ticked lines.
  await row(page, '客户名称').getByText('A&B 机电').waitFor()
  await row(page, '业务员').getByText('陈雨').waitFor()
  await row(page, '部门').getByText('国内销售组').waitFor()
  await row(page, '单据编号').getByText('CK').waitFor()

  await card(page).first().getByLabel('修改').click()
  await row(page, '批号').getByLabel('选择').click()
  await page.getByText('P24109-A').click()
  await row(page, '实发数量').getByRole('button').click()
  // else the phone's keyboard would cover the units
  expect(await page.locator('input:focus').count()).toBe(0)
  await tap(page, '件')
  await tap(page, '确定')
  // The line is opened anew, now that its unit is the piece, so 100 means pieces and not boxes.
  await count(page, '实发数量', '100')
  await tap(page, '提交')
  await stamp(page, '审核中')
  // at the price of the order: 285.6 for a box of twelve
  expect((await said(card(page)))[0]).toMatch(/实发数量100件/)
  await page.reload()
  // 285.6 / 12 is 23.8 a piece, and 100 pieces make 2,380. Read after a reload, it is what the
  // server has saved.
  await card(page).first().getByText('2,380').waitFor()
  // Submitted but not agreed to, the bill hasn't touched the stock.
  expect(await lies()).toBe(lay)
  await agree(address(page))
  // Agreed to, 100 pieces leave the stock, and the order waits for 1440 - 100.
  expect([await waits(), await lies()]).toEqual([1340, lay - 100])

  await page.goBack()
  await tap(page, '已出库')
  await page.locator('.info-card', { hasText: '100 件' }).locator('.tick').click()
  await tap(page, '退货')
  await page.locator('.host-title', { hasText: '销售退货单' }).waitFor()
  // A return starts with all that was delivered; the part is typed later, in the saved draft.
  expect((await said(card(page)))[0]).toMatch(/实退数量100件/)
  await fromMenu(page, '暂存')
  await stamp(page, '已暂存')
  await page.reload()
  await count(page, '实退数量', '40')
  await tap(page, '提交')
  await stamp(page, '审核中')
  // The whole list is compared, so the return has exactly one card, which still names the batch.
  await expect.poll(() => said(card(page))).toEqual([expect.stringMatching(/实退数量40件.*P24109-A/)])
  await agree(address(page))
  // The 40 pieces are waited for again, 1340 + 40, and the stock is short of 60 instead of 100.
  expect([await waits(), await lies()]).toEqual([1380, lay - 60])
})

test('a delivery is billed at what its orders say as it is submitted, and goes to nobody else', async () => {
  const storage = await loggedIn()
  const waiting = await rows('PSISales/SalesOrder/GetWaitOutPut', {}, storage.uToken)
  // This customer needs at least two waiting lines: the first and the last give the two orders
  // that go on one bill.
  const [first, ...others] = waiting.filter((line) => String(line.SalesOrderCustomerNick).includes('吉澜'))
  const number = String(first!.SalesOrderName)
  const second = String(others.at(-1)!.SalesOrderName)
  /** A colleague takes the order back, and corrects it. */
  async function correct(TaxPrice: number, order: object) {
    const erp = (path: string, body?: object) =>
      ask(`erp/main/api/api/${path}`, { token: storage.uToken, body })
    const F_Id = first!.SalesOrderId
    const { Data } = await erp(`PSISales/SalesOrder/GetSalesOrderData?SalesOrderId=${String(F_Id)}`)
    // Every line gets the new price. The order is read first, then taken back, and only then
    // saved.
    const Details = Data.Details.map((line: object) => ({ ...line, SalesOrderEntry_TaxPrice: TaxPrice }))
    await erp('PSISales/SalesOrder/RollbackAudit', { F_Id })
    // `order` comes last, so what a caller passes wins over the fields before it.
    const corrected = { F_Id, Details, SalesOrder_Status: '11500', ...order }
    expect(await erp('PSIBase/SalesOrder/Edit', corrected)).toMatchObject({ Succeed: true })
  }

  const page = await openApp({ storage, address: '/pagesA/sales/manage/list' })
  await tap(page, '待出库')
  await search(page, '吉澜')
  for (const order of [number, second]) await listed(page, order).first().locator('.tick').click()
  await tap(page, '出库')
  await card(page).nth(1).waitFor()
  const told = async (text: string) => {
    // This tap only brings up the message and the bill stays open; to send it, the test has to
    // submit once more.
    await tap(page, '提交')
    await page.locator('.page-msg', { hasText: text }).waitFor()
    // until then nobody has read it
    await page.waitForTimeout(1000)
  }

  // while it is open, and once it was taken back
  await correct(250, { SalesOrder_Delivery: '三号门' })
  // The bill covers two orders whose addresses now differ. It can name both, but there is no
  // single one to take over.
  await told(`${number} 含税单价 285.6 → 250；订单的收货地址不同：「三号门」「宁波杭州湾新区滨海四路」`)
  await tap(page, '提交')
  await stamp(page, '审核中')
  await fromMenu(page, '撤回')
  await stamp(page, '已暂存')
  await correct(240, {})
  await page.reload()
  await card(page).nth(1).waitFor()
  // Leaves one order on the bill, so that its address can be offered as the new one below.
  await card(page).nth(1).getByLabel('删除').click()
  await tap(page, '确定')
  await told(`${number} 含税单价 250 → 240`)
  await tap(page, '提交')
  // its only order has moved since
  await page.getByText(/订单：三号门\s+本单：宁波杭州湾新区滨海四路/).waitFor()
  await tap(page, '更改并提交')
  await stamp(page, '审核中')
  await tap(page, '更多')
  await row(page, '收货地址').getByText('三号门').waitFor()
  const bills = await rows(
    'PSIInventory/StockBill/GetListContainsMaterial',
    { StockBill_Status: '11100' },
    storage.uToken,
  )
  // One line at 240: neither the first price nor the one in between is left, and submitting again
  // added no second line.
  expect(
    bills.filter((line) => line.SalesOrderName === number).map((line) => line.StockBillEntryTaxPrice),
  ).toEqual([240])

  await fromMenu(page, '撤回')
  await stamp(page, '已暂存')
  await correct(240, { SalesOrder_Customer: waiting[0]!.SalesOrderCustomer })
  // A new price is told and the bill can then go out; a new customer keeps it a draft.
  await told(`${number} 的客户已改为「A&B 机电（中国）有限公司」`)
  await stamp(page, '已暂存')
})

test('a part of an order is received, one box goes back; reversed, everything is as before', async () => {
  const storage = await loggedIn()
  /** What the order waits for, and how much has come, by place. */
  const has = async () => {
    const [lines, stock] = await Promise.all([
      rows('PSIPurchase/PurchaseOrder/GetListContainsMaterial', { CurrentTab: 'UnReceived' }, storage.uToken),
      rows('PSIInventory/Inventory/GetSummary', { Material: 'FL-0006' }, storage.uToken),
    ])
    // First what is waited for, then the places by name, as in [7, 'A-01: 12', 'A-02: 24']. Empty
    // lots are left out, so a receipt that was reversed leaves no trace here.
    return [
      lines.find((line) => line.PurchaseOrderEntryMaterialName === 'FL-0006')!
        .PurchaseOrderEntryWaitInPutQuantity,
      ...stock
        .filter((lot) => lot.InventoryBatchNo === 'R-77' && lot.InventoryQuantity)
        .map((lot) => `${lot.InventoryPlaceName as string}: ${lot.InventoryQuantity as number}`)
        .sort(),
    ]
  }
  expect(await has()).toEqual([10])

  const page = await openApp({ storage, address: '/pagesA/purchase/manage/list' })
  // Stands for the imported `listed` within this test. Pages below the top one stay in the DOM, so
  // only the visible one is searched.
  const listed = page.locator('.page:visible .info-card', { hasText: 'FL-0006' }).first()
  // These bills are approved as they are submitted, without a second user. The row's text is
  // caption and number, of which the last word is returned.
  const approved = async () => {
    await tap(page, '提交')
    await stamp(page, '已审核')
    return (await row(page, '单据编号').innerText()).split(/\s+/).at(-1)!
  }
  // Doesn't wait for an outcome, since the callers expect different ones: a refusal or a draft.
  const reverse = async (bill: string) => {
    await page.getByText(bill).click()
    await stamp(page, '已审核')
    await fromMenu(page, '反审核')
    await tap(page, '确定')
  }
  await tap(page, '待入库')
  await listed.locator('.tick').click()
  await tap(page, '勾选入库')
  await row(page, '供应商').getByText('甬港宁波').waitFor()
  await card(page).getByLabel('修改').click()
  await row(page, '批号').locator('input').fill('R-77')
  await row(page, '实入数量').locator('input').fill('3')
  // One box in A-01 and none in A-02 make 1 of 3, so the line can't be confirmed yet.
  await place(page, ['A-01', '1'], ['A-02', ''])
  await tap(page, '确定')
  await page.getByText('仓位数量合计 1，与数量 3 不符').waitFor()
  await place(page, ['A-02', '2'])
  // the warehouse where they are already
  await row(page, '仓库').click()
  // Choosing the same warehouse again must not clear the places, which the stock below depends on.
  await page.locator('.picker-page:visible').getByText('原材料仓').click()
  await tap(page, '确定')
  const receipt = await approved()
  // Three of ten boxes have come, at twelve pieces a box: 1 box is 12 and 2 are 24.
  expect(await has()).toEqual([7, 'A-01: 12', 'A-02: 24'])
  const journal = await openApp({ storage, address: '/pagesA/inventory/outorin/list' })
  // In the pattern below, 36 * 3.01 would be 108.36. The amount is the exact figure: 108.32 / 36
  // is about 3.0089, which is shown as 3.01.
  await journal.getByText(receipt).waitFor()
  // by the piece, as its quantity
  expect((await said(journal.locator('.info-card', { hasText: receipt })))[0]).toMatch(
    /入库数36个.*成本单价3.01成本金额108.32/,
  )

  await page.goBack()
  await tap(page, '已入库')
  await listed.locator('.tick').click()
  await tap(page, '勾选退货')
  await page.locator('.host-title', { hasText: '采购退货单' }).waitFor()
  await card(page).getByLabel('修改').click()
  await row(page, '实退数量').locator('input').fill('1')
  await page.getByLabel('关闭').click()
  // what was typed counts, and takes nothing from two places
  await tap(page, '提交')
  await page.getByText('仓位数量合计 3，与数量 1 不符').waitFor()
  await card(page).getByLabel('修改').click()
  await row(page, '仓位').click()
  // Only the box in A-01 stays on the return, so its 12 pieces leave and the 24 in A-02 remain.
  await tap(page, '删除')
  // This one closes the places, as in `place`; the bill itself is submitted by `approved`.
  await tap(page, '提交')
  await tap(page, '确定')
  const returned = await approved()
  expect(await has()).toEqual([8, 'A-02: 24'])

  // a bill of which something went back stays
  await page.goBack()
  await reverse(receipt)
  await page.getByText('不能反审核').waitFor()
  await stamp(page, '已审核')
  await page.goBack()
  // The return is undone first. Its box lies in A-01 again, and the order waits for 7 instead of
  // 8.
  await reverse(returned)
  await stamp(page, '已暂存')
  expect(await has()).toEqual([7, 'A-01: 12', 'A-02: 24'])
  await fromMenu(page, '删除')
  await tap(page, '确定')
  // Deleting the draft closes it; the receipt is then opened from the list.
  await page.locator('.host-title', { hasText: '采购订单' }).waitFor()
  await reverse(receipt)
  await stamp(page, '已暂存')
  expect(await has()).toEqual([10])
})

test('work done outside is received in part, agreed to from its message, and the rest waits', async () => {
  const storage = await loggedIn()
  const order = { CurrentTab: 'UnReceived', PurchaseOrderSupplierNick: 'OSTERVALD' }
  const lines = () => rows('PSIPurchase/PurchaseOrder/GetListContainsMaterial', order, storage.uToken)
  const waits = async () =>
    (await lines()).map((line) => [line.PurchaseOrderEntryId, line.PurchaseOrderEntryWaitInPutQuantity])
  // Expects exactly two open lines: the first will be received in part, the second as a whole.
  const [[one, left], [, rest]] = (await waits()) as [[string, number], [string, number]]
  // Read before anything is received, since a line that is complete leaves the list.
  const prices = (await lines()).map((line) => line.PurchaseOrderEntryTaxPrice as number)

  const page = await openApp({ storage, address: '/pagesA/inventory/outsourcingIn/list' })
  await page.getByPlaceholder('订单号、物料、批号、客户').fill('OSTERVALD')
  await page.keyboard.press('Enter')
  const waiting = page.locator('.list-page .info-card', { hasText: 'OSTERVALD' })
  // Ticked from the bottom up, yet the first card of the bill has to be the first line of the
  // order: it gets the 10, and `one` is what remains open.
  for (const i of [1, 0]) await waiting.nth(i).locator('.title').click()
  await tap(page, '勾选入库')
  await card(page).first().getByLabel('修改').click()
  await row(page, '数量').locator('input').fill('10')
  // Differs from the order's price on purpose, which brings up the question further down.
  await row(page, '单价').locator('input').fill('0.5')
  await tap(page, '确定')
  // nobody else is owed for it unasked
  await choose(page, '供应商', '甬港宁波')
  await tap(page, '提交')
  await page.getByText(/明细是「OSTERVALD.*」的货物，将与「甬港宁波.*」结算/).waitFor()
  await tap(page, '取消')
  await choose(page, '供应商', 'OSTERVALD')
  // nor is another price than that of the order, and who goes back has decided nothing
  const priced = page.getByText('按订单更改价格吗？')
  await tap(page, '提交')
  await priced.waitFor()
  // Going back closes the question and not the bill. The next attempt has to ask again.
  await page.goBack()
  await priced.waitFor({ state: 'hidden' })
  await tap(page, '提交')
  await tap(page, '更改并提交')
  await stamp(page, '审核中')
  const number = (await row(page, '单据编号').innerText()).split(/\s+/).at(-1)!

  const approver = await openApp({ storage: await loggedIn('13800000002'), address: '/pages/message/list' })
  await approver.getByText(number).click()
  await approver.locator('.host-title', { hasText: '消息详情' }).waitFor()
  await approver.getByText(number).last().click()
  await tap(approver, '同意')
  await tap(approver, '确定')
  await stamp(approver, '已审核')
  // The second line is gone as it came in whole, and the first waits for ten less.
  expect(await waits()).toEqual([[one, left - 10]])
  // at the price of the order, in its currency, to the cent
  const path = 'PSIInventory/StockBill/GetListContainsMaterial'
  const bill = await rows(path, { StockBill_Name: number }, storage.uToken)
  // Ten at the first price and all of the rest at the second, each rounded to two places. The 0.5
  // that was typed must not show up.
  expect(bill.map((line) => [line.StockBillEntryTotalAmount, line.StockBillEntryCurrencyNick])).toEqual([
    [Number((prices[0]! * 10).toFixed(2)), '美元'],
    [Number((prices[1]! * rest).toFixed(2)), '美元'],
  ])
})

test('goods that leave for another reason are those of the stock that was tapped', async () => {
  const storage = await loggedIn()
  // Gives an object from place and batch to quantity, such as 'B-02 P24110', so that two readings
  // can be compared as a whole.
  const lies = async () =>
    Object.fromEntries(
      (await rows('PSIInventory/Inventory/GetSummary', { Material: 'CP-1010' }, storage.uToken)).map(
        (lot) => [
          `${String(lot.InventoryPlaceName)} ${String(lot.InventoryBatchNo)}`,
          Number(lot.InventoryQuantity),
        ],
      ),
    )
  const before = await lies()
  const page = await openApp({ storage, address: '/pagesA/inventory/otherout/detail' })
  await page.getByLabel('添加物料').click()
  await row(page, '物料名称').click()
  await search(page, 'CP-1010')
  await listed(page, '批号 P24110').getByText('选择', { exact: true }).click()
  // Goes to another warehouse and back. The place has to be B-02 again, where the tapped stock
  // lies.
  await choose(page, '仓库', '不良品仓')
  await choose(page, '仓库', '成品仓')
  await row(page, '仓位').getByText('B-02').waitFor()
  // what was typed stays in any unit
  await row(page, '数量').locator('input').fill('5')
  for (const unit of ['箱', '件']) await choose(page, '单位', unit)
  await tap(page, '确定')
  // what is scanned leaves from where it lies
  await page.getByPlaceholder('请扫码物料').click()
  // Material and batch, joined by a plus sign and ended by Enter, come in as key strokes.
  await page.keyboard.type('CP-1010+P24111')
  await page.keyboard.press('Enter')
  await card(page).nth(1).getByLabel('修改').click()
  await row(page, '仓位').getByText('地面 #1').waitFor()
  // Leaves the opened line by going back, with no confirmation.
  await back(page)
  await tap(page, '提交')
  await stamp(page, '已审核')
  // Spreading the first reading demands that no other lot has moved. The 10 of the second line
  // were never typed; they came with the scan.
  expect(await lies()).toEqual({
    ...before,
    'B-02 P24110': before['B-02 P24110']! - 5,
    '地面 #1 P24111': before['地面 #1 P24111']! - 10,
  })
})

test('goods that come in for another reason are worth the amount that was typed, also before their quantity', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/inventory/otherin/detail' })
  await page.getByLabel('添加物料').click()
  await row(page, '物料名称').click()
  await listed(page).first().getByText('选择', { exact: true }).click()
  // The order matters: the price is typed first, then an amount that contradicts it, and the
  // quantity last.
  for (const [label, number] of [
    ['单价', '8'],
    ['金额', '100'],
    ['数量', '5'],
  ] as const)
    await row(page, label).locator('input').fill(number)
  await tap(page, '确定')
  // Opened again after it was confirmed, so the fields show what the line has kept: 100 / 5 = 20,
  // in place of the 8.
  await card(page).getByLabel('修改').click()
  const shown = ['单价', '金额'].map((label) => row(page, label).locator('input').inputValue())
  expect(await Promise.all(shown)).toEqual(['20', '100'])
})

test('a transfer is taken back, and goes to another warehouse once somebody has agreed', async () => {
  const storage = await loggedIn()
  const [move] = await rows('PSIInventory/StockBill/GetTransferOrderList', {}, storage.uToken)
  const { TransferOutStockNick: from, TransferInStockNick: to, TransferOutQuantity: moved } = move!
  const target = '半成品仓'
  // Sums up the lots of each warehouse, always in the order from, to, target. A warehouse without
  // a lot counts as 0.
  const lies = async () => {
    const keyword = { Material: move!.TransferRowMaterialName, ExpandStock: true }
    const lots = await rows('PSIInventory/Inventory/GetSummary', keyword, storage.uToken)
    return [from, to, target].map((stock) =>
      lots.reduce(
        (sum, lot) => sum + (lot.InventoryStockNick === stock ? Number(lot.InventoryQuantity) : 0),
        0,
      ),
    )
  }
  const [source, first, second] = (await lies()) as [number, number, number]
  const quantity = Number(moved)

  const page = await openApp({ storage, address: '/pagesA/inventory/transFer/list' })
  await page.getByText(String(move!.TransferName)).click()
  await stamp(page, '已审核')
  await fromMenu(page, '反审核')
  await tap(page, '确定')
  await stamp(page, '已暂存')
  // Reversing gives the quantity back to where it came from, and takes it from where it went.
  expect(await lies()).toEqual([source + quantity, first - quantity, second])
  await card(page).first().getByLabel('修改').click()
  await row(page, '调入仓库').click()
  await page.getByText(target).click()
  await row(page, '调入仓库').getByText(target).waitFor()
  await tap(page, '确定')
  await tap(page, '提交')
  await stamp(page, '审核中')
  // The new transfer is only submitted, so the figures are still those after the reversal.
  expect(await lies()).toEqual([source + quantity, first - quantity, second])
  await agree(address(page))
  // The source is back at its first figure, as the goods have left it again, this time for the new
  // warehouse.
  expect(await lies()).toEqual([source, first - quantity, second + quantity])
})

test('products are put into stock in part once somebody has agreed; some go back to the workshop, and wait again', async () => {
  const storage = await loggedIn()
  const has = async () => {
    const { uToken } = storage
    const [products, stock] = await Promise.all([
      rows('Manufacture/Assign/GetListContainsMaterial', { CurrentTab: 'WaitInPut' }, uToken),
      rows('PSIInventory/Inventory/GetSummary', { Material: 'CP-1001' }, uToken),
    ])
    // One number for each open product line, then the stock of the batch, or 0 while it doesn't
    // exist. A line that is complete drops out, which makes the list shorter.
    return [
      ...products
        .filter((product) => product.AssignProductMaterialName === 'CP-1001')
        .map((product) => product.AssignMaterialWaitInPutQuantity),
      stock.find((lot) => lot.InventoryBatchNo === 'P-77')?.InventoryQuantity ?? 0,
    ]
  }
  expect(await has()).toEqual([28, 50, 0])

  const page = await openApp({ storage, address: '/pagesA/manufacture/manage/list' })
  const edit = async (fields: Record<string, string>) => {
    await card(page).first().getByLabel('修改').click()
    for (const [label, text] of Object.entries(fields)) await row(page, label).locator('input').fill(text)
    await tap(page, '完成修改')
  }
  await tap(page, '待入库')
  const made = page.locator('.list-page .info-card', { hasText: 'CP-1001' })
  for (const i of [0, 1]) await made.nth(i).locator('.tick').click()
  await tap(page, '勾选入库')
  await edit({ 实入数量: '20', 批号: 'P-77' })
  // Refused until a department is chosen, so nothing has been sent yet.
  await tap(page, '提交')
  await page.getByText('请选择交货部门').waitFor()
  await row(page, '交货部门').click()
  await page.getByText('机加工车间').last().click()
  await tap(page, '提交')
  await stamp(page, '审核中')
  const number = (await row(page, '单据编号').innerText()).split(/\s+/).at(-1)!
  expect(await has()).toEqual([28, 50, 0])

  const approver = await openApp({ storage: await loggedIn('13800000002'), address: '/pages/message/list' })
  await approver.getByText(number).click()
  await approver.locator('.host-title', { hasText: '消息详情' }).waitFor()
  await approver.getByText(number).last().click()
  // only the decision is sent
  await card(approver).first().getByLabel('更多').click()
  await row(approver, '实入数量').getByText('20 个').waitFor()
  expect(await approver.getByText('完成修改').count()).toBe(0)
  await back(approver)
  await tap(approver, '同意')
  await tap(approver, '确定')
  await stamp(approver, '已审核')
  // 28 - 20 leaves 8, and the line of 50 came in whole and is gone. The batch holds only 20, as it
  // was typed for the first card alone.
  expect(await has()).toEqual([8, 20])

  await page.goBack()
  await tap(page, '已入库')
  // Both lines of the bill carry its number, so the quantity is needed to tell them apart.
  await page
    .locator('.list-page .info-card', { hasText: number })
    .filter({ hasText: '20 个' })
    .locator('.tick')
    .click()
  await tap(page, '快速退货')
  await page.locator('.host-title', { hasText: '产品退货单' }).waitFor()
  await row(page, '交货部门').getByText('机加工车间').waitFor()
  await edit({ 实入数量: '5' })
  // a draft that is saved again stays a return of five
  for (let saved = 0; saved < 2; saved++) {
    await fromMenu(page, '暂存')
    await page.getByText('订单暂存成功').waitFor()
    await page.reload()
    await expect.poll(() => said(card(page))).toEqual([expect.stringMatching(/实入数量:5个/)])
  }
  await tap(page, '提交')
  await stamp(page, '审核中')
  await agree(address(page))
  // The five wait again, 8 + 5, and leave the batch with 20 - 5.
  expect(await has()).toEqual([13, 15])
})
