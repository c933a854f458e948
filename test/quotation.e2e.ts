/*
 * Drives the quotation pages in a browser, from a new quotation to an order made of quoted lines
 * and its approval. The test keeps to one page, so each stage starts from what the stage before
 * left on the screen. The approvals are requests sent to the server under two other accounts, and
 * the list is asked afterwards whether it shows their effect.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, card, choose, row, stamp, tap } from './document'
import { ask, loggedIn } from './session'

const audit = 'erp/main/api/api/Audit/OrderAudit'

/** Adds the n-th material that is offered, which leads back to the document; gives its code. */
async function add(page: Page, n: number, quantity: string) {
  await tap(page, '搜索并添加产品')
  const offered = page.getByRole('button', { name: '选择', exact: true }).nth(n)
  await offered.waitFor()
  await offered.click()
  await page.getByLabel('数量', { exact: true }).fill(quantity)
  // Read before 确定, which leaves the editor. The code is the part up to the first space, and a
  // card has to show it before the function ends.
  const title = await page.locator('.line-editor h3').textContent()
  await tap(page, '确定')
  await card(page).getByText(title!.split(' ')[0]!).first().waitFor()
  return title!.split(' ')[0]
}

/** Has the list show the lines that were ordered, or those that weren't. */
async function showDeals(page: Page, deal: '成功' | '失败') {
  await page.getByLabel('筛选').click()
  await page.getByLabel('成交状态', { exact: true }).click()
  await page.locator('.picker-page').getByText(deal).click()
  await page.getByRole('button', { name: '取消' }).click()
}

test('a quotation on the terms of its customer; quoted lines become an order that costs what was quoted', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/sales/quotation/list' })
  const listed = page.locator('.list-page .info-card')
  await listed.first().waitFor()

  await tap(page, '新增报价单')
  await choose(page, '客户名称', '上海宏力自动化设备有限公司')
  const codes = [await add(page, 0, '14'), await add(page, 5, '3')]
  const lines = await card(page).allTextContents()
  // The texts of neighbouring elements run together, so CP-1001轴 has to give CP-1001; other codes
  // end at the first white space.
  expect(lines.map((text) => /^CP-\d+|^\S+/.exec(text)?.[0])).toEqual(codes)
  expect(lines.filter((text) => text.includes('折扣率85%'))).toHaveLength(2)
  await card(page).last().getByLabel('修改').click()
  // An emptied quantity must not keep the quotation from being approved.
  await page.getByLabel('数量', { exact: true }).fill('')
  await tap(page, '确定')
  await tap(page, '提交')
  await stamp(page, '已审核')
  const number = await row(page, '订单编号').locator('.value').textContent()
  await back(page)
  await listed.first().getByText(number!).waitFor()

  await listed.first().click()
  await listed.filter({ hasText: '东海泵业' }).first().click()
  await tap(page, '生成销售订单')
  await page.getByText('请勿选择不同客户的报价单').waitFor()
  await page.getByText('已选择 2 项').waitFor()

  // of 30 pieces 9 are planned now, and of 14 another time 5
  await page.locator('.search-bar input').fill('东海泵业')
  await page.keyboard.press('Enter')
  // Locators look anew at each use, so these two also count the lines in the filtered lists at the
  // end.
  const planned = ['9 件', '5 根'].map((text) => listed.filter({ hasText: text }))
  for (const line of planned) await line.click()
  await tap(page, '生成销售订单')
  await row(page, '客户名称').getByText('东海泵业').waitFor()
  await card(page).last().waitFor()
  // `slice(1)` drops the whole match: 数量9件税率13%合计316.8 leaves 9件 and 316.8, which is 35.2 apiece.
  const costs = (await card(page).allTextContents()).map((text) =>
    /数量(.+)税率.+合计(.+)$/.exec(text)!.slice(1),
  )
  expect(costs).toEqual([
    ['9件', '316.8'],
    ['5根', '360'],
  ])
  await tap(page, '提交')
  await stamp(page, '审核中')

  const order = await row(page, '订单编号').locator('.value').textContent()
  for (const approver of ['13800000002', '13800000003']) {
    const { uToken: token } = await loggedIn(approver)
    // The accounts take turns: the second asks for its open work once the first approval has been
    // answered.
    const { Data } = await ask(`${audit}/GetList?keyWord={"AuditStatus":"TodoWork"}`, { token })
    const work = Data.list.find((row: { OrderAuditOrderName: string }) => row.OrderAuditOrderName === order)
    await ask(`${audit}/Edit`, { token, body: { F_Id: work.rowId, OrderAudit_ApproverResult: 1 } })
  }
  await back(page)
  await showDeals(page, '成功')
  // `count` doesn't wait for the list to load, hence the polling.
  await expect.poll(() => Promise.all(planned.map((line) => line.count()))).toEqual([1, 1])
  await showDeals(page, '失败')
  await expect.poll(() => Promise.all(planned.map((line) => line.count()))).toEqual([0, 0])
})
