/*
 * Checks the money side against its own sums: figures are read from a list or report first, a bill
 * is saved, paid or reversed, and the figures are read again and compared with what the change
 * should have made of them. The expected values are relative, so the tests depend on no fixed
 * opening balance. Figures that follow a change are polled, since a page may need a moment to show
 * them.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, card, choose, fromMenu, listed, row, stamp, tap } from './document'
import { loggedIn, loseAnswer, numberOf } from './session'

/**
 * Changing the hash moves on within the running app, without loading the page anew.
 */
const goTo = (page: Page, address: string) => page.evaluate((to) => (location.hash = `#${to}`), address)

test('what was spent is in the journal once, also when the answer to its first save was lost', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/finance/expenses/list' })
  const spent = async () => {
    await listed(page).first().waitFor()
    return Number(/支出¥([\d.]+)/.exec((await page.locator('.sums').textContent())!)![1])
  }
  const before = await spent()

  await goTo(page, '/pagesA/finance/expenses/detail')
  await page.getByRole('radio', { name: '支出' }).click()
  const item = async (place: number, name: string, amount: string) => {
    // The lines of the bill share their labels, so `place` picks the line, counted from 0.
    await row(page, '支出类型').nth(place).click()
    await page.getByText(name).filter({ visible: true }).click()
    await page.getByLabel('支出金额(￥)').nth(place).fill(amount)
  }
  await item(0, '差旅费', '120.1')
  await tap(page, '+增加一条明细')
  await item(1, '办公用品', '30.2')
  await choose(page, '支出账户', '现金')
  // a slip costs nothing that was typed
  await page.getByRole('radio', { name: '收入' }).click()
  await tap(page, '取消')
  // 120.1 and 30.2 are still there after the change to income was cancelled.
  await page.getByText('支出金额合计： 150.30').waitFor()

  await loseAnswer(page, 'Cash/Add')
  await fromMenu(page, '暂存')
  await page.getByText('网络超时').waitFor()
  await fromMenu(page, '暂存')
  await tap(page, '再次保存')
  // The first save had reached the server, so its number is taken when the bill is saved again.
  await page.getByText(/单据编号 .* 已存在/).waitFor()
  await page.getByText('支出金额合计： 150.30').waitFor()

  await back(page)
  // One bill adds 150.3; a second copy would make it 300.6.
  await expect.poll(spent).toBeCloseTo(before + 150.3)
  await listed(page, /差旅费.*现金.*已暂存-120.1/).click()
  // some phones stay in a field while a button is tapped
  await page.getByLabel('支出金额(￥)').first().fill('100')
  // A bare click event moves no focus, so the 100 has to be taken over while its field is still
  // active.
  await page.getByRole('button', { name: '提交', exact: true }).dispatchEvent('click')
  await stamp(page, '已审核')
  await back(page)
  await listed(page, /差旅费.*现金.*已审核-100/).click()
  await fromMenu(page, '反审核')
  await tap(page, '确定')
  await stamp(page, '已暂存')
  await fromMenu(page, '删除')
  await tap(page, '确定')
  await page.locator('.document-page').waitFor({ state: 'detached' })
  await expect.poll(spent).toBeCloseTo(before)
})

test('the balance of a partner is the same in all reports, and follows each receipt and payment', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/arap/receiptreport/summary' })
  const customer = '100%五金工具商行'
  // Number() gives NaN for a text with thousands commas, so they go first: `1,234.50` becomes
  // 1234.5.
  const figure = async (text: string) =>
    Number((await listed(page, text).first().locator('.figure').textContent())!.replace(/,/g, ''))
  await listed(page, customer).waitFor()
  const owed = await figure(customer)

  const money = await openApp({ storage, address: '/pagesA/finance/receipt/list' })
  await listed(money, numberOf('XD', 11, 2)).click()
  await money.getByRole('button', { name: '勾选收款' }).click()
  await card(money).getByLabel('修改').click()
  await money.getByLabel('结算实收金额').fill('400')
  await tap(money, '提交')
  await choose(money, '收款账户', '工商银行')
  await tap(money, '提交')
  await stamp(money, '已审核')

  // The receipt was made on the other phone; this one reads the report again.
  await page.reload()
  await expect.poll(() => figure(customer)).toBeCloseTo(owed - 400)
  await listed(page, customer).click()
  await listed(page, '收款单').getByText('-400').waitFor()
  await listed(page, '收款单')
    .getByText((owed - 400).toFixed(2))
    .first()
    .waitFor()
  await goTo(page, '/pagesA/finance/Receivable')
  await page.getByPlaceholder('请输入客户名称').waitFor()
  await listed(page, customer)
    .getByText(`${owed - 400}`)
    .waitFor()

  // a payment is reversed from the report that shows it
  await goTo(page, '/pagesA/arap/paymentreport/summary')
  const supplier = 'NORDHARD'
  await page.getByPlaceholder('搜索供应商名称').fill(supplier)
  await page.keyboard.press('Enter')
  await listed(page, supplier).waitFor()
  const due = await figure(supplier)
  await listed(page, supplier).click()
  const payment = listed(page, '付款单')
  // The report shows the payment as a negative figure; the match keeps what follows the minus.
  const paid = Number(/-([\d.]+)/.exec((await payment.locator('.figure').textContent())!)![1])
  await payment.click()
  await stamp(page, '已审核')
  await fromMenu(page, '反审核')
  await tap(page, '确定')
  await stamp(page, '已暂存')
  await back(page)
  await expect.poll(() => payment.count()).toBe(0)
  await back(page)
  // The payment had lowered the debt, so without it the supplier is owed that much more.
  await expect.poll(() => figure(supplier)).toBeCloseTo(due + paid)
})
