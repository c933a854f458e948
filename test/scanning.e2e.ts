/*
 * Plays a hand scanner against the pages for receiving, delivering and assigning goods, and checks
 * that no label is lost, doubled or put in the wrong place. scan types labels without waiting for
 * an answer, while the server is made slow, refuses or can't be reached. The tests then poll the
 * cards until the waiting labels have been worked off. Quantities on the server are read before
 * and after, to see what was really booked.
 */
import dayjs from 'dayjs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { row, tap } from './document'
import { ask, loggedIn, next, rows } from './session'

// Each label is typed as a hand scanner does: in a moment, wherever the focus is.
const scan = async (page: Page, ...labels: string[]) => {
  // Enter ends a label. The next one follows at once, whether or not the page has dealt with the
  // last.
  for (const label of labels) {
    await page.keyboard.type(label)
    await page.keyboard.press('Enter')
  }
}
/**
 * Pages below the open one may still be in the document, so cards are looked for in the visible
 * one.
 */
const cards = (page: Page) => page.locator('.page:visible .info-card')
/** The boxes on the bill, in their order. */
const boxes = (page: Page) => async () =>
  (await cards(page).allTextContents()).map((text) => Number(/箱号(\d+)/.exec(text)?.[1]))
/**
 * The request that is delayed below, so that labels pile up while the first is being looked up.
 */
const decode = 'PSIBase/Decode/DecodeSource'

test('labels are scanned faster than the server answers, through a lost network and all that the page asks', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/scanCode/purchase/list' })
  const onBill = boxes(page)
  const box = (number: number) => `FL-0006+R9+${number}`
  const toast = (text: string) => page.locator('.van-toast', { hasText: text }).waitFor()
  await page.getByPlaceholder('搜索采购单据号').waitFor()

  // a box twice, nothing that the server knows, and goods of another supplier
  await next(decode, 'delay', { ms: 300, times: 8 })
  // Of these eight labels three are turned down: the second box 2, the unknown one and the other
  // supplier's. The boxes 1 to 5 remain, in the order they were scanned.
  await scan(page, box(1), box(2), box(2), '?', 'FL-0003+R9', box(3), box(4), box(5))
  for (const reason of ['已有相同箱号2,不可重复扫码', '暂无数据', '请入库相同供应商的物料'])
    await toast(reason)
  await expect.poll(onBill).toEqual([1, 2, 3, 4, 5])

  // Without a network the labels are kept, and the bill can't be handed in until they are dealt
  // with. A retry then takes them in their order.
  await page.context().setOffline(true)
  await scan(page, box(6), box(7), box(8))
  await page.getByText('3 个标签未处理').waitFor()
  await tap(page, '提交入库')
  await page.getByText('还有 3 个标签未处理').waitFor()
  await page.context().setOffline(false)
  await page.getByText('点击重试').click()
  await expect.poll(onBill).toEqual([1, 2, 3, 4, 5, 6, 7, 8])

  // whatever was tapped last, the next label counts, and no scan presses a button
  const left: (() => Promise<unknown>)[] = [
    async () => {
      await page.getByLabel('修改').first().click()
      // what is typed by hand is no label
      const remark = page.getByLabel('备注')
      // The pause between the keys tells typing from scanning. The same text as a label's must
      // stay in the field here, and Enter mustn't send it to the bill.
      await remark.pressSequentially(box(9), { delay: 80 })
      await remark.press('Enter')
      await page.getByLabel('数量').tap()
      await page.keyboard.type('1,5', { delay: 80 })
      await page.keyboard.press('Enter')
      await toast('“1,5”不是数字，未录入')
      await page.getByLabel('数量').fill('2')
      expect(await remark.inputValue()).toBe(box(9))
      // what was emptied doesn't come back
      await remark.fill('')
      await page.waitForTimeout(600)
      // The same text now comes at a scanner's pace: it goes to the bill as box 9, and the emptied
      // field stays empty.
      await scan(page, box(9))
      await expect.poll(() => remark.inputValue()).toBe('')
      await tap(page, '确定')
    },
    async () => {
      // This takes away box 10, which the round before has added, so 10 is missing from the list
      // at the end.
      await page.getByLabel('删除').last().click()
      await tap(page, '确定')
    },
    async () => {
      await page.getByLabel('设置').click()
      await tap(page, '提交设置')
    },
    async () => {
      await tap(page, '部门')
      await tap(page, '06 仓储部')
      await page.getByPlaceholder('搜索采购单据号').waitFor()
    },
    async () => {
      await page.getByLabel('扫码').click()
      await page.getByRole('dialog', { name: '扫码' }).getByLabel('返回').click()
    },
    async () => {
      await tap(page, '提交入库')
      await page.getByText('确定要提交吗？').waitFor()
      // The question is open while the label comes. Enter must not answer it, and box 20 still
      // goes to the bill, ahead of the 15 that this round scans.
      await scan(page, box(20))
      await tap(page, '取消')
    },
    async () => {
      await page.getByText('原材料仓').first().click()
      // a part of its name doesn't do
      await scan(page, '辅料')
      await toast('请选择正确的仓库')
      await scan(page, '五金辅料仓')
      await cards(page).first().getByText('五金辅料仓').waitFor()
    },
  ]
  for (const [i, leave] of left.entries()) {
    await leave()
    await scan(page, box(10 + i))
    // The rounds scan 10, 11, 12 and so on, and each waits for its own box as the last on the bill
    // before the next begins.
    await expect.poll(async () => (await onBill()).at(-1)).toBe(10 + i)
  }
  // Nine comes from the typed field's round, 10 was deleted, and 20 stands before 15 because it
  // was scanned while the question was open.
  expect(await onBill()).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 11, 12, 13, 14, 20, 15, 16])
})

test('a delivery has date and number of its first label, though its page was open overnight, or the one that was chosen', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/scanCode/purchase/list' })
  await page.getByPlaceholder('搜索采购单据号').waitFor()
  const date = row(page, '单据日期')
  let asked = 0
  // The numbers are given out here, one higher with each request, so RK-2 proves that a second one
  // was asked for.
  await page.route('**/BatchNo/GetNext*', (route) =>
    route.fulfill({ json: { Succeed: true, Data: `RK-${++asked}` } }),
  )
  const scanLater = async (days: number) => {
    const day = dayjs().add(days, 'day').format('YYYY-MM-DD')
    // The page's clock is set to the morning of a later day without a reload, as if it had been
    // left open. The day itself is counted from the test's own clock, which this doesn't touch.
    await page.clock.setFixedTime(`${day}T07:30:00+08:00`)
    await scan(page, 'FL-0006+R9')
    await cards(page).waitFor()
    return day
  }
  const morning = await scanLater(1)
  await row(page, '单据编号').getByText('RK-1').waitFor()
  await date.getByText(morning).click()
  const year = Number(morning.slice(0, 4))
  await page
    .locator('.van-picker-column:visible')
    .first()
    .getByText(String(year - 1))
    .click()
  await page.locator('.van-picker__confirm:visible').click()
  const chosen = date.getByText(String(year - 1))
  await chosen.waitFor()
  // With its one card deleted the bill is empty, so the label that follows is a first one again.
  await page.getByLabel('删除').click()
  await tap(page, '确定')
  await cards(page).waitFor({ state: 'detached' })
  await scanLater(2)
  await row(page, '单据编号').getByText('RK-2').waitFor()
  // The second delivery got a new number, but the date that was chosen by hand isn't replaced by
  // that of the day.
  expect(await chosen.count()).toBe(1)
})

test("goods leave an order, each with its customer's label, and are booked once through a refusal and a lost network", async () => {
  const storage = await loggedIn()
  const orders = 'PSISales/SalesOrder/QryOrderWaitOut'
  // An order without a notice is wanted, as its goods are booked against the order itself.
  const order = (await rows(orders, { Fuzzy: '小港永进' }, storage.uToken)).find(
    (row) => !row.StockNotice_Id,
  )!
  /** What the order still waits for, and what lies in the warehouse of one batch. */
  async function left() {
    const path = `erp/main/api/api/${orders}Entry?keyValue=${order.SalesOrder_Id as string}`
    const [{ Data }, stock] = await Promise.all([
      ask(path, { token: storage.uToken }),
      rows('PSIInventory/Inventory/GetSummary', { Material: 'CP-2005' }, storage.uToken),
    ])
    // These are the amounts that have gone out, so they begin at 0 and grow with a booking.
    const sent = Data.list.map((line: Record<string, unknown>) => line.SalesOrderEntry_StockBillQuantity)
    return [sent, stock.find((lot) => lot.InventoryBatchNo === 'P24137')!.InventoryQuantity]
  }
  expect(await left()).toEqual([[0, 0, 0, 0, 0, 0], 67])

  const page = await openApp({ storage, address: '/pagesA/scanCode/sale/list' })
  await cards(page).first().waitFor()
  await scan(page, String(order.SalesOrder_Name))
  await page.getByPlaceholder('请扫描物料').waitFor()

  await next(decode, 'delay', { ms: 300, times: 5 })
  await next('PSIBase/Material/GetCustomerMaterial', 'delay', { ms: 300, times: 5 })
  // after the first of five boxes the customer's label is waited for, and the next ones are none
  const box = 'CP-1010+P24109-A+1'
  const goods = ['CP-2005+P24136-A', 'CP-2001+P24124-A', 'CP-2006+P24139-A']
  const more = ['CP-1010+P24109-A+2', ...goods]
  // The first box waits for its customer's label. The four behind it come too early and are named
  // in a message, and K4-1010 then completes the first.
  await scan(page, box, ...more, 'K4-1010')
  for (const label of more) await page.getByText(`${label}：请勿扫描内部标签`).waitFor()
  // The customer's label is made from the digits of the code: CP-2005+P24136-A gives K4-2005.
  for (const label of goods) await scan(page, label, `K4-${label.slice(3, 7)}`)
  const checked = page.locator('.page:visible .info-card .van-icon-checked')
  await expect.poll(() => checked.count()).toBe(4)
  // nor does it come over what was opened meanwhile
  await next(decode, 'delay', { ms: 1000 })
  await scan(page, 'CP-2005+P24137')
  // The place is asked for while the label before is still being looked up. B-01 must go to the
  // place, and K4-2005 to the goods that arrived late.
  await page.getByText('请点击扫码').first().click()
  await expect.poll(() => cards(page).count()).toBe(5)
  await scan(page, 'B-01', 'K4-2005')
  await expect.poll(() => checked.count()).toBe(5)

  // The first card got B-01, so four are without a place. Once filled, a card no longer has this
  // text, and first() moves on to the next.
  for (const place of ['A-01', 'A-03', 'A-02', 'A-02']) {
    await page.getByText('请点击扫码').first().click()
    await scan(page, place)
    await page.getByPlaceholder('请扫描仓位标签').waitFor({ state: 'hidden' })
  }
  // its place follows a batch, first one that is chosen, then one that is typed
  const last = cards(page).last()
  await last.getByLabel('修改').click()
  await page.getByLabel('选择').last().click()
  await cards(page).filter({ hasText: 'P24138' }).click()
  await tap(page, '确定')
  // The last card was put at A-02. Its place changes with the batch P24138 to A-03, and goes back
  // to A-02 with P24137.
  await last.getByText('A-03').waitFor()
  await last.getByLabel('修改').click()
  const batch = page.getByLabel('批号')
  await batch.fill('P24137')
  // a box that is scanned into it waits
  await page.waitForTimeout(600)
  await scan(page, box)
  await expect.poll(() => batch.inputValue()).toBe('P24137')
  await tap(page, '确定')
  await last.getByText('A-02').waitFor()
  // The box was held back while the editor was open. It is dealt with after that, and turned down
  // because it is on the bill already.
  await page.getByText(`${box}：该数据已扫码`).waitFor()

  const submit = async () => {
    await tap(page, '提交出库')
    await tap(page, '确定')
  }
  await next('PSIInventory/StockBill/Add', 'refuse', { message: '仓库正在盘点' })
  await submit()
  await page.getByText('仓库正在盘点').waitFor()
  await page.context().setOffline(true)
  await submit()
  await page.getByText('网络超时').waitFor()
  await page.context().setOffline(false)
  // Neither attempt has booked anything, and the five cards are still there to be sent again.
  expect([await cards(page).count(), ...(await left())]).toEqual([5, [0, 0, 0, 0, 0, 0], 67])

  await next('PSIInventory/StockBill/Add', 'delay', { ms: 2000 })
  await submit()
  // The answer takes two seconds, and the button is tapped twice meanwhile. Booked twice, the
  // batch would fall from 67 to 47 and not to 57.
  await page.getByRole('button', { name: '再次保存' }).dblclick()
  // The bill is on its way, so these labels can't join it. They are listed together for the user,
  // who would otherwise take them for entered.
  await scan(page, box, '?')
  await page.getByText('单据已提交，标签未录入').waitFor()
  await page.getByText(`${box} ?`).waitFor()
  await tap(page, '确定')
  await page.getByPlaceholder('请搜索源单').waitFor()
  // the ordered box waits no more, and ten pieces are five of the ordered sets
  expect(await left()).toEqual([[10, 5, 10, 0, 10], 57])
})

test('materials are held against what their order needs, each number in its own unit', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/scanCode/assignOut/list' })
  await cards(page).first().waitFor()
  await scan(page, 'SC-046')
  await page.getByPlaceholder('请扫描物料').waitFor()
  await tap(page, '源单详情')
  await cards(page)
    .filter({ hasText: /YL-0003.*待出数量：4\.33 张/ })
    .waitFor()
  // The 10 kilograms must not be taken off the 4.33 sheets that are still needed, since the two
  // numbers have different units.
  await scan(page, 'YL-0003+P1')
  await cards(page)
    .filter({ hasText: /实出数\s*10 千克\s*源单剩余数\s*4\.33 张/ })
    .waitFor()
})
