/*
 * Pays debts in parts and checks after each step what is still owed, in the lists and partly in
 * the server's own rows. The first test collects a statement with two receipts, the second lets
 * two open forms compete for one debt, and the third pays dollars in yuan at two rates. Later
 * steps use balances left by earlier ones, so the parts of a test can't be swapped. Payments also
 * go through an approver, while the receipts are approved as soon as they are submitted.
 */
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, button, card, choose, decide, listed, row, search, stamp, tab, tap } from './document'
import { ask, loggedIn, next, numberOf, rows } from './session'

test('a statement is collected in two parts, one with a discount, and then by nobody any more', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/finance/receipt/list' })
  const number = numberOf('XD', 11, 2)
  const statement = listed(page, number)
  await statement.getByText('应收余额：￥724.5').waitFor()
  await statement.getByLabel('更多').click()
  await row(page, '单据编号').getByText(number).waitFor()
  await back(page)
  await statement.click()
  // A second debt is ticked along with the statement, so the first receipt covers two sources.
  // This one is paid in full and has to leave the list.
  const receivable = listed(page, numberOf('QS', 10, 1))
  await receivable.click()
  await button(page, '勾选收款')

  await row(page, '客户名称').getByText('100%五金工具商行').waitFor()
  await card(page).filter({ hasText: number }).getByLabel('修改').click()
  await page.getByLabel('结算实收金额').fill('300')
  await page.getByLabel('折让金额').fill('24.5')
  // what was typed counts also without 提交
  await back(page)
  await card(page).getByText('折让金额:￥24.5').waitFor()
  await tap(page, '提交')
  // Without an account nothing is sent; the form stays open and can be submitted after the choice.
  await page.getByText('请选择收款账户').waitFor()
  await choose(page, '收款账户', '工商银行')
  await tap(page, '提交')
  await stamp(page, '已审核')

  await back(page)
  // Money and discount both reduce the debt: 724.5 - 300 - 24.5 = 400.
  await statement.getByText('应收余额：￥400').waitFor()
  expect(await receivable.count()).toBe(0)
  const hub = await openApp({ storage, address: '/pagesA/sales/manage/list' })
  await tab(hub, '待收款')
  // 324.5 is the 300 received plus the discount of 24.5.
  await listed(hub, number).getByText('324.5').waitFor()

  // the rest on a receipt that begins empty: the source is chosen from there, twice
  await button(page, '勾选收款')
  await choose(page, '客户名称', '100%五金工具商行')
  // Choosing the same source a second time must not add it again, so there is one card after each
  // round, with the 400 still open.
  for (const time of [1, 2]) {
    await row(page, '源单号').click()
    await listed(page, number).click()
    await button(page, '勾选收款')
    await card(page).getByText('结算实收金额:￥400').waitFor()
    expect(await card(page).count(), `choice ${time}`).toBe(1)
  }
  await choose(page, '收款账户', '现金')
  await tap(page, '提交')
  await stamp(page, '已审核')
  await back(page)
  await listed(page, '销售对账单').first().waitFor()
  // The second receipt took the remaining 400, so the statement is gone from the list of open
  // debts.
  expect(await statement.count()).toBe(0)
  // its order asks only for what the statement hasn't charged
  await button(page, '勾选收款')
  await row(page, '收款类型').click()
  await tap(page, '预收')
  await tap(page, '确认')
  await row(page, '收款类型').getByText('预收').waitFor()
  await row(page, '源单号').click()
  // The order counts both receipts and the discount as received: 324.5 + 400 = 724.5.
  await listed(page, numberOf('XS', 19, 2))
    .getByText('订单已收款金额：724.5')
    .waitFor()
})

test('what two phones pay at once is paid once, as the approver agrees', async () => {
  const storage = await loggedIn()
  const open = () => openApp({ storage, address: '/pagesA/finance/payment/list' })
  const [one, other] = [await open(), await open()]
  // The number is read from the card's text, so the test follows whichever purchase statement
  // comes first.
  const number = (await listed(one, '采购对账单').first().textContent())!.match(/单据编号：(\w+)/)![1]!
  // Both forms are filled before either is sent, so the second one still holds the full debt when
  // the first has already used it up.
  for (const page of [one, other]) {
    await listed(page, number).locator('.title').click()
    await button(page, '付款')
    await card(page).getByText(number).waitFor()
    await choose(page, '付款账户', '工商银行')
  }
  await tap(one, '提交')
  await stamp(one, '审核中')
  const payment = await one.getByLabel('单据编号').inputValue()
  await back(one)
  await listed(one).first().waitFor()
  // The debt leaves the list on submission, before anybody has approved the payment.
  expect(await listed(one, number).count()).toBe(0)

  await tap(other, '提交')
  await other.getByText(/只剩 0/).waitFor()
  // The refused form has no stamp and keeps its card, so nothing was saved and nothing chosen is
  // lost.
  expect(await other.locator('.stamp').count()).toBe(0)
  await card(other).getByText(number).waitFor()

  const approver = await openApp({
    storage: await loggedIn('13800000002'),
    address: '/pagesA/flowcenter/mywork/list',
  })
  await approver.locator('.info-card', { hasText: payment }).click()
  // what he adds would be neither stored nor booked
  await card(approver).getByText(number).waitFor()
  await row(approver, '源单号').click()
  expect(await approver.getByText('添加付款').count()).toBe(0)
  await decide(approver, '同意', '已付')
  await stamp(approver, '已审核')
  await tab(one, '已付款')
  await listed(one, number).first().getByText('已审核').waitFor()
})

test('a dollar debt is paid in yuan in two parts, while the rate changes and the network is slow', async () => {
  const storage = await loggedIn()
  const { uToken: token } = storage
  const supplier = 'OSTERVALD Anodizing Ltd.'
  // The total comes from the server's report, so it is read before the first payment and again
  // after the approvals.
  const balance = async () => {
    const filter = { PaymentSource: 'Invoice', SupplierNick: supplier }
    const [row] = await rows('PSIPurchase/Payment/GetPaymentTotalReport', filter, token)
    return Number(row!.Payable_Smount)
  }
  const before = await balance()
  const page = await openApp({ storage, address: '/pagesA/finance/payment/list' })
  await search(page, supplier)
  const debt = listed(page, '源单$1,176')
  const payments: string[] = []
  // The yuan are the amount times the rate of that round: 500 × 7.1385 = 3569.25 and 676 × 7.2 =
  // 4867.2. Together the amounts make the whole debt of 1,176 dollars.
  for (const [amount, rate, yuan] of [
    [500, 7.1385, 3569.25],
    [676, 7.2, 4867.2],
  ] as const) {
    // The rate is changed on the server between the rounds while the page stays open, so a rate
    // kept from the first round would give a wrong sum in the second.
    const dollar = { F_Id: '5A23BD7F-B8DB-427C-B3B4-0CC7FC78137E', Currency_ExRate: rate }
    await ask('erp/main/api/api/PSIBase/Currency/Edit', { token, body: dollar })
    await next('GetCurrencyListToSelectList', 'delay', { ms: 500 })
    // The open balance is 1,176 in the first round and 676 in the second, which equals the amount
    // paid then.
    await debt.getByText(`应付余额：$${amount === 500 ? '1,176' : amount}`).click()
    await button(page, '付款')
    await card(page).getByLabel('修改').click()
    await page.getByRole('switch').click()
    await row(page, '实收币别').click()
    await tap(page, '人民币')
    // The currency list is half a second late, so the amount is typed once the new rate is seen.
    await row(page, '币别汇率').getByText(`${rate}`).waitFor()
    await page.getByLabel('结算实付金额').fill(`${amount}`)
    // This ends the editing of the card; the payment itself is sent by the second tap, after the
    // account is chosen.
    await tap(page, '提交')
    await choose(page, '付款账户', '工商银行')
    await tap(page, '提交')
    await stamp(page, '审核中')
    payments.push(await page.getByLabel('单据编号').inputValue())
    // The cash entry is looked up by the payment's number and has to hold the yuan, not the
    // dollars.
    const [spent] = await rows('PSIFinance/Cash/GetList', { Cash_Name: payments.at(-1) }, token)
    expect(spent!.CashEntry_Amount).toBe(yuan)
    await back(page)
  }

  const approver = await openApp({
    storage: await loggedIn('13800000002'),
    address: '/pagesA/flowcenter/mywork/list',
  })
  for (const payment of payments) {
    await approver.locator('.info-card', { hasText: payment }).filter({ visible: true }).click()
    await decide(approver, '同意', '')
    await stamp(approver, '已审核')
    await back(approver)
  }
  // The supplier's balance falls by the dollars, whatever the two rates were. Sums of decimals may
  // be off in the last digits, so the comparison is a close one.
  expect(await balance()).toBeCloseTo(before - 1176)
  await expect.poll(() => debt.count()).toBe(0)
})
