/*
 * Takes two documents through the browser from entry to settlement: a receivable that is received
 * in part, and a payable that its approver first refuses and then accepts. Several pages of the
 * app stay open side by side, for the document, for the list of money due and for a second user,
 * and the number read before submission finds the document in the others. Amounts and states carry
 * over from step to step, so their order matters.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, button, card, choose, decide, fromMenu, listed, row, stamp, tap } from './document'
import { loggedIn } from './session'

/** Adds an item to the document that is open. */
async function addItem(page: Page, bar: string, item: string, amount: string, rate = '') {
  await tap(page, bar)
  await choose(page, '项目名称', item)
  // An empty rate leaves the field as the form offers it.
  if (rate) await page.getByLabel('税率(%)', { exact: true }).fill(rate)
  // a tap beside the 0, in whose place the amount comes
  await page.getByLabel('金额', { exact: true }).click()
  await page.keyboard.type(amount)
  await tap(page, '确定')
  // Keeps the caller's next tap from coming before the item is on the document.
  await card(page).getByText(item).waitFor()
}

test('another receivable waits for what is left of it, and stays as it is once something was received', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/arap/otherreceipt/list' })
  await button(page, '新增应收单')
  await choose(page, '往来单位', '小港永进五金厂')
  await addItem(page, '添加应收项目', '差旅费', '100', '13')
  // 100 plus 13 % tax. With the 1,000 added next, for which no rate is given, 1,113 is due.
  await card(page).getByText('113').waitFor()
  // of two items with one subject each goes by its own name
  await addItem(page, '添加应收项目', '业务招待费', '1,000')
  const number = (await row(page, '订单编号').locator('.value').textContent())!
  await tap(page, '提交')
  await stamp(page, '已审核')

  const money = await openApp({ storage, address: '/pagesA/finance/receipt/list' })
  await listed(money, number).getByText('应收余额：￥1,113').waitFor()
  await listed(money, number).click()
  await button(money, '勾选收款')
  await card(money).getByLabel('修改').click()
  // 600 covers the first item's 113 and 487 of the second, and leaves 1,113 - 600 = 513.
  await money.getByLabel('结算实收金额').fill('600')
  await tap(money, '提交')
  await choose(money, '收款账户', '工商银行')
  await tap(money, '提交')
  await stamp(money, '已审核')
  await back(money)
  await listed(money, number).getByText('应收余额：￥513').waitFor()

  await fromMenu(page, '反审核')
  await tap(page, '确定')
  await page.getByText(/已有收付款 SK\d+/).waitFor()
  await stamp(page, '已审核')
  await back(page)
  // filled line by line
  expect(await listed(page, number).allTextContents()).toEqual([
    expect.stringContaining('已结算113'),
    expect.stringContaining('已结算487'),
  ])
})

test('another payable with a picture is paid only once its approver has agreed', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/arap/otherpayment/detail' })
  await choose(page, '往来单位', '余姚热处理厂')
  await addItem(page, '添加应付项目', '办公用品', '88.5')
  // Listens before the tap, or the event could come before anyone waits for it.
  const chooser = page.waitForEvent('filechooser')
  await page.getByLabel('添加').last().click()
  await (await chooser).setFiles({ name: '发票.png', mimeType: 'image/png', buffer: Buffer.from('x') })
  await page.getByText('添加成功').waitFor()
  const number = (await row(page, '订单编号').locator('.value').textContent())!
  await tap(page, '提交')
  await stamp(page, '审核中')

  const money = await openApp({ storage, address: '/pagesA/finance/payment/list' })
  // A first row shows that the list has loaded; without it a count of 0 would prove nothing.
  await listed(money, '单据编号').first().waitFor()
  expect(await listed(money, number).count()).toBe(0)

  const approver = await openApp({
    storage: await loggedIn('13800000002'),
    address: '/pagesA/flowcenter/mywork/list',
  })
  // A locator looks anew at each use, so this one finds the row again after the second submission.
  const waiting = approver.locator('.info-card', { hasText: number }).filter({ visible: true })
  await waiting.click()
  await approver.getByText('1/9').waitFor()
  expect(
    await approver
      .locator('.document-page')
      .getByLabel(/修改|删除|添加/)
      .count(),
  ).toBe(0)
  await decide(approver, '拒绝', '金额不符')
  await stamp(approver, '已拒绝')

  // The approver decided on another page; this one is loaded again to show it.
  await page.reload()
  await stamp(page, '已拒绝')
  await card(page).getByLabel('修改').click()
  // Differs from the first 88.5, so a balance of 85 at the end stems from the corrected document.
  await page.getByLabel('金额', { exact: true }).fill('85')
  await tap(page, '确定')
  await card(page).getByText('85').first().waitFor()
  await tap(page, '提交')
  await stamp(page, '审核中')

  await back(approver)
  await waiting.click()
  await decide(approver, '同意', '发票已核对')
  await stamp(approver, '已审核')
  await money.reload()
  await listed(money, number).getByText('应付余额：￥85').waitFor()
})
