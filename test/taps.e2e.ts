import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { listed, stamp } from './document'
import { atRest } from './rest'
import { ask, loggedIn, next, rows } from './session'

/** Two taps of a finger on the middle of the same thing, whatever lies there at the second. */
async function tapTwice(page: Page, on: Locator, ms: number) {
  await atRest(on)
  // Measured once, before the first tap, so that the second lands on the same spot even if the
  // element has gone. boundingBox gives null for an invisible element, and the test then fails
  // here.
  const { x, y, width, height } = (await on.boundingBox())!
  // Raw touch events take a timestamp, which touchscreen.tap doesn't accept.
  const cdp = await page.context().newCDPSession(page)
  const tap = async (timestamp: number) => {
    const touchPoints = [{ x: x + width / 2, y: y + height / 2 }]
    await cdp.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp })
    await cdp.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp })
  }
  // The protocol counts in seconds, Date.now() in milliseconds.
  const first = Date.now() / 1000
  await tap(first)
  await page.waitForTimeout(ms)
  // Stamped by calculation: with ms = 600 the events lie 0.6 s apart for the page, even if a busy
  // machine makes the real wait longer.
  await tap(first + ms / 1000)
  // Gives whatever the second tap may have set off time to show before the caller checks.
  await page.waitForTimeout(400)
}

test('a double tap, quick or slow, reaches nothing below; the back key closes what lies on top', async () => {
  const page = await openApp({ storage: await loggedIn(), moves: true, address: '/pagesA/sales/manage/list' })
  // Takes the last visible match, so that a button in a popup wins over one with the same text
  // earlier in the page. It is looked up anew at each use.
  const text = (text: string) => page.getByText(text, { exact: true }).locator('visible=true').last()
  const row = (label: string) => page.locator('.field-row:visible', { hasText: label })
  const card = page.locator('.document-page .info-card')
  const edit = card.getByLabel('修改')
  await page.locator('.info-card').first().waitFor()
  const sent: string[] = []
  page.on('request', (request) => {
    if (/SalesOrder\/(Add|Edit)/.test(request.url())) sent.push(request.url())
  })

  // 提交 of the new page lies where 新增 was
  await tapTwice(page, text('新增'), 600)
  await row('客户名称').tap()
  await page.getByText('德国KUHLMANN').tap()
  await text('搜索并添加产品').tap()
  await page.getByRole('button', { name: '选择', exact: true }).first().tap()
  await page.getByLabel('数量', { exact: true }).fill('3')
  await text('确定').tap()
  // Both rounds change the product and then decline to delete it. Had the second tap on the bin
  // reached the 确定 that comes up there, the card would be gone and the count below 0.
  for (const ms of [150, 600]) {
    await edit.tap()
    await tapTwice(page, text('确定'), ms)
    await page.locator('.my-popup').waitFor({ state: 'detached' })
    // 确定 of the question comes up under the bin
    await tapTwice(page, card.getByLabel('删除'), ms)
    await tapTwice(page, text('取消'), ms)
    expect(await card.count()).toBe(1)
  }
  expect(sent).toEqual([])

  await edit.tap()
  await row('业务部门').last().tap()
  await page.getByText('财务部').waitFor()
  // Two layers are open, the choice of a department over the popup with 数量. The first step back
  // may close just the choice, the second just the popup; the page with its card has to stay.
  for (const open of [page.getByLabel('数量', { exact: true }), edit]) {
    await page.goBack()
    await open.waitFor()
  }
  await page.locator('.my-popup').waitFor({ state: 'detached' })
  await row('备注').tap()
  await page.getByRole('textbox').last().waitFor()
  await page.goBack()
  await text('确定').waitFor({ state: 'detached' })
  expect(await card.count()).toBe(1)

  // the arrow of the page below is another one; a circle that stays takes every tap
  await tapTwice(page, page.getByLabel('返回'), 600)
  await text('待出库').tap()
  const tick = page.locator('.info-card .tick').first()
  await tapTwice(page, tick, 100)
  // The circle doesn't move, so both taps count: on, then off again. The single tap after it
  // leaves one ticked.
  expect(await page.locator('.tick.on').count()).toBe(0)
  await tick.tap()
  expect(await page.locator('.tick.on').count()).toBe(1)

  // a label hands its tap on to the field, whose sheet comes up under it
  await page.evaluate(() => (location.hash = '/pagesA/inventory/transfer'))
  await tapTwice(page, text('业务日期'), 300)
  await text('确认').waitFor()
})

test('a second tap is not meant for what the answer to the first has brought, however late', async () => {
  const storage = await loggedIn()
  // nobody approves what is worked on outside
  const bought = { PurchaseOrder_Name: 'CG', PurchaseOrder_Status: '10000' }
  const [draft] = await rows('PSIPurchase/PurchaseOrder/GetList', bought, storage.uToken)
  const page = await openApp({
    storage,
    moves: true,
    address: `/pagesA/purchase/manage/detail?id=${String(draft!.F_Id)}`,
  })
  const submit = page.getByText('提交', { exact: true })
  await atRest(submit)
  // The answer takes 800 ms, so 撤回 comes up at least that long after the first tap. Judging by the
  // time between the taps alone would let the second one through.
  await next('PurchaseOrder/Edit', 'delay', { ms: 800 })
  const { x, y, width, height } = (await submit.boundingBox())!
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2)
  await tap()
  // 撤回 has come up where 提交 was
  await page.getByText('撤回', { exact: true }).waitFor()
  await tap()
  await atRest(page.getByText('撤回', { exact: true }))
  // A withdrawal set off by mistake would have been answered by now and the stamp would have
  // changed. The third tap, on a button long in view, does withdraw.
  await page.waitForTimeout(2000)
  await stamp(page, '审核中')
  await tap()
  await submit.waitFor()
})

test('a second tap, a second later, books nothing that the first has only opened', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, moves: true, address: '/pagesA/sales/manage/list' })
  await page.getByRole('tab', { name: '已出库' }).tap()
  await listed(page, '已审核').first().locator('.tick').tap()
  const returns = page.getByText('退货', { exact: true })
  await atRest(returns)
  const { x, y, width, height } = (await returns.boundingBox())!
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2)
  await tap()
  const submit = page.getByText('提交', { exact: true }).filter({ visible: true })
  await submit.waitFor()
  await page.waitForTimeout(900)
  await tap()
  await atRest(submit)
  // Leaves a booking time to reach the server's log; without the pause a count of 0 would prove
  // nothing.
  await page.waitForTimeout(2000)
  const sent = async () =>
    (await ask('stand-in/log')).filter(({ address }: { address: string }) => /StockBill\/Add/.test(address))
      .length
  expect(await sent()).toBe(0)
  await tap()
  // Polled, because the tap returns before its request has arrived.
  await expect.poll(sent).toBe(1)
})

test('a tap that is meant is heard, on the spot of the last one, too', async () => {
  const page = await openApp({ storage: await loggedIn(), moves: true })
  const middle = async (on: Locator) => {
    await atRest(on)
    const { x, y, width, height } = (await on.boundingBox())!
    return [x + width / 2, y + height / 2] as const
  }
  const text = (text: string) => page.getByText(text, { exact: true }).locator('visible=true').last()
  const entry = text('销售订单')
  // touchscreen.tap takes coordinates of the viewport and doesn't scroll by itself, so the entry
  // has to be in view before it is measured.
  await entry.scrollIntoViewIfNeeded()
  // the cards of the list take their places without telling
  const thumb = await middle(entry)
  await page.touchscreen.tap(...thumb)
  await atRest(listed(page).first())
  await page.waitForTimeout(1200)
  await page.touchscreen.tap(...thumb)
  await page.locator('.document-page .info-card').first().waitFor()

  await page.evaluate(() => (location.hash = '/pagesA/sales/manage/detail'))
  await page.locator('.field-row:visible', { hasText: '客户名称' }).tap()
  await text('德国KUHLMANN GmbH & Co. KG').tap()
  await text('搜索并添加产品').tap()
  await page.getByRole('button', { name: '选择', exact: true }).first().tap()
  await page.getByLabel('数量', { exact: true }).fill('3')
  // 提交 was there before, and only covered
  const done = await middle(text('确定'))
  await page.touchscreen.tap(...done)
  await atRest(text('提交'))
  // The same 900 ms are too short in the test above, where the first tap brought 提交 up. Here the
  // button was on the page before the popup covered it, so the tap must book.
  await page.waitForTimeout(900)
  await page.touchscreen.tap(...done)
  await stamp(page, '审核中')

  // only what books waits until it is read: a form opens where one did on the page before
  await page.evaluate(() => (location.hash = '/pagesA/manufacture/processreport/list'))
  await listed(page, 'SC-001-1').getByLabel('工序汇报').tap()
  const report = page.locator('.info-card:visible', { hasText: '配比数' }).getByText('报工').nth(1)
  const form = page.getByRole('textbox', { name: '实做数', exact: true })
  const openForm = async () => {
    await atRest(report)
    await report.scrollIntoViewIfNeeded()
    await page.waitForTimeout(900)
    await page.touchscreen.tap(...(await middle(report)))
    await form.waitFor()
  }
  await openForm()
  // Kept because two steps back follow, one out of the form and one off the page; this hash then
  // leads to the same order again.
  const order = new URL(page.url()).hash
  await page.goBack()
  await form.waitFor({ state: 'hidden' })
  await page.goBack()
  await report.waitFor({ state: 'hidden' })
  await page.evaluate((hash) => (location.hash = hash), order)
  await openForm()
})

test('a tap goes through a message, but closes no popup under it', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/sales/manage/list' })
  const message = page.locator('.page-msg', { hasText: '服务忙' })
  const delivered = page.getByRole('tab', { name: '已出库' })
  // Taps bare coordinates, whatever covers them. Locator.tap would wait until the message no
  // longer lay over the target.
  const finger = async (on: Locator) => {
    const { x, y, width, height } = (await on.boundingBox())!
    await page.touchscreen.tap(x + width / 2, y + height / 2)
  }
  await listed(page).first().waitFor()
  await next('SalesOrder/GetWaitOutPut', 'refuse', { message: `服务忙${'，请稍后再试'.repeat(20)}` })
  await page.getByRole('tab', { name: '待出库' }).tap()
  await message.waitFor()
  await finger(delivered)
  await listed(page, '已审核').first().waitFor()
  await finger(page.getByLabel('筛选'))
  const filter = page.getByText('筛选', { exact: true })
  await filter.waitFor()
  // beside the popup
  await finger(delivered)
  await page.waitForTimeout(500)
  // The message has to be visible still, or the tap wouldn't have met popup and message together.
  expect([await filter.isVisible(), await message.isVisible()]).toEqual([true, true])
})
