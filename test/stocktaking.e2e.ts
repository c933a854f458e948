/*
 * Drives the app in a browser to count stock, book the differences as a bill, correct, refuse or
 * approve it, and print labels of the stock. The pages are worked as a user would, while the
 * booked figures are mostly read back through the API with the same login, so what a page says can
 * be told from what was booked. Cards and rows are addressed by position, which makes the order of
 * the server's answers part of what the tests rely on. Quantities carry over from step to step, so
 * the steps of a test can't be swapped.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { fakeBluetooth } from './bluetooth'
import { back, card, choose, decide, fromMenu, row, stamp, tap } from './document'
import { ask, loggedIn, next, rows } from './session'

/** The stock of one material, by batch and colour, as everybody sees it. */
async function lots(token: string, Material: string) {
  // The keyword finds a batch as well as a material code: the last test asks for P24110.
  // Quantities keep the order of the answer, since callers compare them by position.
  const found = await rows('PSIInventory/Inventory/GetSummary', { Material }, token)
  return found.map((row) => row.InventoryQuantity)
}

async function search(page: Page, text: string) {
  await page.getByPlaceholder('物料代码').fill(text)
  await page.keyboard.press('Enter')
  // Both waits are for the answer to this search. Callers go on by position, so without them a
  // click could land on a card of the search before.
  await page.locator('.total-text button', { hasText: text }).waitFor()
  await page.locator('.info-card', { hasText: text }).first().waitFor()
}

/**
 * The position counts from 0 among the cards of the page that is showing; cards of hidden pages
 * don't shift it.
 */
async function act(page: Page, at: number, action: string) {
  await page.locator('.page:visible .info-card').nth(at).getByText('操作').click()
  await tap(page, action)
}

async function count(page: Page, at: number, quantity: string) {
  await act(page, at, '盘点')
  await page.getByLabel('实盘数量').fill(quantity)
  await tap(page, '确定')
  // The sheet must be gone before the next action, or it could still cover the cards.
  await page.locator('.stock-sheet').waitFor({ state: 'hidden' })
}

test('what was counted is one bill; reversed and submitted, it waits until somebody agrees', async () => {
  const storage = await loggedIn()
  const stock = () => Promise.all(['CP-1001', 'CP-1003'].map((code) => lots(storage.uToken, code)))
  const before = [
    [160, 64, 64, 32],
    [750, 375, 125],
  ]
  const counted = [
    [158.5, 70, 64, 32],
    [750, 375, 0],
  ]
  // Checked first, so that a different starting stock fails here and not as a wrong difference
  // later on.
  expect(await stock()).toEqual(before)

  const page = await openApp({ storage, address: '/pagesA/inventory/stocktaking/operation' })
  await search(page, 'CP-1001')
  await count(page, 0, '158.5')
  await count(page, 1, '70')
  await search(page, 'CP-1003')
  await count(page, 2, '0')
  // The differences are counted less booked: 158.5 - 160 = -1.5, 70 - 64 = +6 and 0 - 125 = -125.
  // Counts of two searches stand together here, so a new search must not drop those of the last.
  await tap(page, '查看')
  await page.getByText('实盘数量：158.5，调整：-1.5').waitFor()
  await page.getByText('实盘数量：70，调整：+6').waitFor()
  await page.getByText('实盘数量：0，调整：-125').last().waitFor()
  await page.goBack()
  await tap(page, '生成盘点单')
  await tap(page, '确定')
  await page.getByText('生成盘点调整单成功').waitFor()
  // The new bill changes the stock at once, without anybody's consent. That is needed only after
  // it has been reversed and submitted again, below.
  expect(await stock()).toEqual(counted)

  const bills = await openApp({ storage, address: '/pagesA/inventory/stocktaking/list' })
  const cards = bills.locator('.list-page .info-card')
  await cards.first().waitFor()
  // The latest bill comes first, one card to a counted lot. White space is removed because the
  // line breaks between the fields depend on the layout.
  const said = (await cards.allInnerTexts()).slice(0, 3).map((text) => text.replace(/\s/g, ''))
  expect(said).toEqual([
    expect.stringMatching(/158.50个.*账面数160盈亏数-1.5/),
    expect.stringMatching(/70.00个.*账面数64盈亏数6/),
    expect.stringMatching(/0.00个.*账面数125盈亏数-125/),
  ])
  await cards.first().click()
  await stamp(bills, '已审核')
  await fromMenu(bills, '反审核')
  await tap(bills, '确定')
  await stamp(bills, '已暂存')
  expect(await stock()).toEqual(before)
  await tap(bills, '提交')
  await stamp(bills, '审核中')
  expect(await stock()).toEqual(before)

  // Listed before the approval, while the third lot still has its 125. The card therefore stays on
  // this page after the stock has become 0, and a count of 5 must then give +5, not -120.
  await search(page, 'CP-1003')
  // The route is in the hash of the address; without its # it opens the same bill for the
  // approver.
  const address = new URL(bills.url()).hash.slice(1)
  const approver = await openApp({ storage: await loggedIn('13800000002'), address })
  await decide(approver, '同意', '')
  await stamp(approver, '已审核')
  expect(await stock()).toEqual(counted)

  // of what has gone since it was listed some is found after all; that count is taken back
  await count(page, 2, '5')
  await tap(page, '实盘数量：5，调整：+5')
  await tap(page, '取消')
  await page.getByText('共有 0 条数据').waitFor()
})

test('a count is compared with the stock as it is at that moment, and of the batch that its line names', async () => {
  const storage = await loggedIn()
  const { uToken: token } = storage
  const stock = () =>
    rows('PSIInventory/Inventory/GetSummary', { Material: 'CP-1003', ExpandId: true }, token)
  const [lot, other] = await stock()
  const { MaterialId, InventoryStockId, InventoryPlaceId, InventoryBatchNo } = lot!
  /** A colleague moves some of it. */
  const book = (type: number, quantity: number, PlaceDetails: object[]) => {
    const line = {
      StockBillEntry_Material: MaterialId,
      StockBillEntry_Stock: InventoryStockId,
      StockBillEntry_BatchNo: InventoryBatchNo,
      StockBillEntry_Quantity: quantity,
      StockBillEntry_MQuantity: quantity,
      PlaceDetails,
    }
    const body = { StockBill_Type: String(type), StockBill_Status: '11500', Details: [line] }
    return ask('erp/main/api/api/PSIInventory/StockBill/Add', { token, body })
  }
  const issue = (quantity: number) =>
    book(300100, quantity, [
      {
        StockBillEntryPlaceDetail_PlaceId: InventoryPlaceId,
        StockBillEntryPlaceDetail_MQuantity: quantity,
      },
    ])
  // of the same batch, not put into a place yet
  await book(300200, 40, [])
  const page = await openApp({ storage, address: '/pagesA/inventory/stocktaking/operation' })
  await search(page, 'CP-1003')
  // The page has listed 750 by now. The count of 640 must be compared with the 650 that are left,
  // which gives -10.
  await issue(100)
  await count(page, 0, '640')
  await issue(40)
  // an earlier count stays as it was until another quantity is typed
  await act(page, 0, '盘点')
  const sheet = page.locator('.stock-sheet')
  await sheet.getByText('650 个').waitFor()
  // Another quantity is a new count, so it is compared with the present stock: 650 - 40 = 610.
  await page.getByLabel('实盘数量').fill('600')
  await sheet.getByText('610 个').waitFor()
  // Typing the first quantity again brings back the first count with its 650, as the booked line
  // shows at the end.
  await page.getByLabel('实盘数量').fill('640')
  await tap(page, '确定')
  await sheet.waitFor({ state: 'hidden' })
  // Lots without stock are left out to get the position of the last card, which is the 40 that lie
  // in no place.
  const listed = (await stock()).filter((row) => row.InventoryQuantity)
  await count(page, listed.length - 1, '45')
  await tap(page, '生成盘点单')
  await tap(page, '确定')
  await page.getByText('生成盘点调整单成功').waitFor()
  // The difference is booked, not the counted quantity: 610 - 10 = 600, so the 40 issued after the
  // count aren't lost.
  expect((await stock())[0]!.InventoryQuantity).toBe(600)

  // corrected, it is compared with what lies there of the typed batch now; without an answer it stays as it was, and with
  // its own batch again it has the figures of the count
  const bills = await openApp({ storage, address: '/pagesA/inventory/stocktaking/list' })
  await bills.locator('.list-page .info-card').first().click()
  await fromMenu(bills, '反审核')
  await tap(bills, '确定')
  await stamp(bills, '已暂存')
  const line = card(bills).first()
  const correct = async (batch: unknown, of = line) => {
    await of.getByLabel('修改').click()
    await row(bills, '批号').getByRole('textbox').fill(String(batch))
    await tap(bills, '确定')
  }
  // The first correction gets no figures from the server, so the line must keep its batch. The
  // same correction then goes through.
  await next('Inventory/GetSummary', 'refuse', { message: '服务忙' })
  await correct('?')
  await bills.getByText('服务忙').waitFor()
  await line.getByText(String(InventoryBatchNo)).waitFor()
  await correct('?')
  // Nothing is in stock of a batch named like this, so the difference is the whole count: 640 - 0.
  await line.getByText(/盈亏数量\s*640/).waitFor()
  await correct(InventoryBatchNo)
  const unplaced = card(bills).last()
  // all of that one lies in places
  await correct(other!.InventoryBatchNo, unplaced)
  // Compared with what is unplaced of the other batch, which is nothing: 45 - 0 = 45.
  await unplaced.getByText(/盈亏数量\s*45/).waitFor()
  await correct(InventoryBatchNo, unplaced)
  await tap(bills, '提交')
  await stamp(bills, '审核中')
  const counted = await rows(
    'PSIInventory/StockBill/GetListContainsMaterial',
    { StockBill_Type: 600200 },
    token,
  )
  // Had the line been compared anew when its own batch came back, it would show 610 and 30. It has
  // the 650 and -10 of the count instead.
  expect(counted.slice(0, 2).map((one) => [one.StockBillEntryInventory, one.StockBillEntryQuantity])).toEqual(
    [
      [650, -10],
      [40, 5],
    ],
  )
})

test('a refused bill keeps what was counted; one whose answer was lost is sent again only when asked', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/inventory/stocktaking/operation' })
  await search(page, 'CP-1002')
  await count(page, 0, '17')
  const book = async () => {
    await tap(page, '生成盘点单')
    await tap(page, '确定')
  }
  await next('api/PSIInventory/StockBill/Add', 'refuse', { message: '仓库已锁定' })
  await book()
  await page.getByText('生成盘点调整单失败：仓库已锁定').waitFor()
  expect(await lots(storage.uToken, 'CP-1002')).toEqual([18])

  let sent = 0
  // The request reaches the server and is booked there, but the page sees a broken connection. The
  // counter tells whether a second one was sent.
  await page.route('**/StockBill/Add', async (route) => {
    sent++
    await route.fetch()
    await route.abort()
  })
  await book()
  // The list already shows the new stock of 17, yet the count keeps its -1 from 18, because the
  // page can't know that it was booked.
  await page.locator('.info-card', { hasText: '17.00' }).getByText('实盘数量：17，调整：-1').waitFor()
  await book()
  await page.getByText('可能已经保存').waitFor()
  await tap(page, '取消')
  expect([sent, await lots(storage.uToken, 'CP-1002')]).toEqual([1, [17]])
})

test('a printer that was chosen once is there for the labels of the stock, until it has gone', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/inventory/bluetooth/list' })
  // Source text and not an object, because it is pasted into the script below. The fake is pasted
  // in the same way, so it can't use anything from outside its own body.
  const printers = "[{ name: 'JP', address: '00:11' }]"
  await page.addInitScript(
    `window.printer = (${fakeBluetooth})(${printers}); window.platform = { bluetooth: window.printer }`,
  )
  await page.reload()
  // Takes the bytes sent so far and empties the list, so that a later check sees just what was
  // printed after it. Without a label the result is null.
  const printed = () =>
    page.evaluate(() => {
      const { sent } = (window as unknown as { printer: ReturnType<typeof fakeBluetooth> }).printer
      return new TextDecoder('gbk').decode(Uint8Array.from(sent.splice(0))).match(/批号：[^"]*/g)
    })
  await tap(page, '搜索蓝牙设备')
  await tap(page, 'JP00:11')
  await page.getByText('连接成功').waitFor()
  await page.reload()
  await page.getByText('连接成功！').waitFor()
  await back(page)
  await tap(page, '移库盘点')
  // while it is being connected again, labels wait, each once
  await page.evaluate(`{
    const { connect } = printer
    const connected = new Promise((resolve) => (printer.comeBack = resolve))
    printer.connect = (address) => connected.then(() => connect(address))
    printer.switchOff().then(printer.switchOn)
  }`)
  // The second lot is asked for twice while the connection is held back, and three requests must
  // give two labels.
  for (const at of [0, 1, 1]) await act(page, at, '打印')
  await page.evaluate('printer.comeBack()')
  await expect.poll(printed).toEqual(['批号：P24100-A', '批号：P24101'])
  await back(page)
  await tap(page, '蓝牙打印')
  await tap(page, '标签打印')
  await expect.poll(printed).toEqual(['批号：P24101'])
  await page.evaluate('printer.goAway()')
  await tap(page, '标签打印')
  await page.getByText('打印失败').waitFor()
})

test('a draft of the older count page is opened again, and books what was counted of another batch', async () => {
  const storage = await loggedIn()
  const bills = () =>
    rows('PSIInventory/StockBill/GetListContainsMaterial', { StockBill_Type: 600200 }, storage.uToken)
  const page = await openApp({ storage, address: '/pagesA/inventory/count' })
  await choose(page, '默认仓库', '成品仓')
  await tap(page, '搜索并添加产品')
  await page.locator('.info-card', { hasText: 'CP-1010' }).getByText('选择').click()
  await page.getByLabel('实盘数量').fill('2.5')
  // nothing is counted in a warehouse that isn't there
  const warehouse = page.getByLabel('仓库', { exact: true })
  // The form has to stay open with its quantity, since just the warehouse is typed again before it
  // is accepted.
  await warehouse.fill('99')
  await tap(page, '确认加入')
  await page.getByText('请选择仓库').waitFor()
  await warehouse.fill('03')
  await tap(page, '确认加入')
  await page.getByText('确定选择').click()
  await fromMenu(page, '暂存')
  await stamp(page, '已暂存')

  const [draft] = await bills()
  const again = await openApp({ storage, address: `/pagesA/inventory/count?id=${draft!.StockBillId}` })
  await again.getByLabel('修改').click()
  await again.getByLabel('批号', { exact: true }).fill('P24110')
  await tap(again, '确认更改')
  await tap(again, '提交')
  await stamp(again, '已审核')
  const [booked] = await bills()
  // The batch typed into the reopened draft has 292 in stock: 2.5 - 292 = -289.5.
  expect(booked).toMatchObject({ StockBillEntryInventory: 292, StockBillEntryQuantity: -289.5 })
  expect(await lots(storage.uToken, 'P24110')).toEqual([2.5])

  // it was counted in all of its warehouse, and so is the batch to which it is corrected
  const bill = await openApp({
    storage,
    address: `/pagesA/inventory/stocktaking/details?StockBillId=${draft!.StockBillId}`,
  })
  await fromMenu(bill, '反审核')
  await tap(bill, '确定')
  await stamp(bill, '已暂存')
  await card(bill).getByLabel('修改').click()
  // The other batch has 730 in this warehouse, so the same count now gives 2.5 - 730 = -727.5.
  await row(bill, '批号').getByRole('textbox').fill('P24109-A')
  await tap(bill, '确定')
  await card(bill)
    .getByText(/盈亏数量\s*-727.5/)
    .waitFor()
})
