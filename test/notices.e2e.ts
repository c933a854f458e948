/*
 * Takes order lines through a delivery notice, its approval, a shipment and the way back, with
 * three browser sessions that stay open side by side. The planner writes the notice, the approver
 * agrees to it and later to the shipment, and the seller ships part of what was announced. Each
 * session continues on the page where its last step left it, so the order of the steps counts. At
 * the end the shipment has to be reversed before its notice can be.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, card, choose, decide, fromMenu, listed, row, search, stamp, tap } from './document'
import { loggedIn } from './session'

/**
 * The first word of a title is the material, so the result shows both which cards there are and
 * their order.
 */
const codes = async (page: Page) =>
  (await card(page).locator('.title').allTextContents()).map((title) => title.trim().split(' ')[0])

/** Ticks these materials in the plan that the notice opens, and takes them. */
async function addLines(page: Page, materials: string[], customer = '宏力') {
  await tap(page, '搜索源单')
  await search(page, customer)
  for (const material of materials) await listed(page).filter({ hasText: material }).first().click()
  await tap(page, '确定')
  // The picker lies as a second list page over the first. Going on before it has left could hit
  // rows of the wrong list.
  await page.locator('.list-page').nth(1).waitFor({ state: 'detached' })
}

test('ordered goods are announced in part, agreed to and shipped; what was shipped keeps its notice', async () => {
  const planner = await openApp({ storage: await loggedIn(), address: '/pagesA/sales/issuePlan/list' })
  await search(planner, '宏力')
  for (const material of ['CP-1010', 'CP-2005']) await listed(planner).filter({ hasText: material }).click()
  await tap(planner, '新增出库通知')
  await row(planner, '客户名称').getByText('上海宏力自动化设备有限公司').waitFor()
  await row(planner, '部门').locator('.value').waitFor()
  const number = (await row(planner, '单据编号').locator('.value').textContent())!
  await row(planner, '客户名称').click()
  // The same name can stand in the list below as well, so the last visible one is taken.
  await planner.getByText('东海泵业').filter({ visible: true }).last().click()
  await planner.getByText(/「上海宏力.*」改为「.*东海泵业.*」/).waitFor()
  // A form that has lines asks before it changes the customer, and refusing must leave the old one
  // in place.
  await tap(planner, '取消')
  await row(planner, '客户名称').getByText('上海宏力').waitFor()

  // of 12.5 boxes of 12 only 3, from two places
  const line = card(planner).filter({ hasText: 'CP-1010' })
  await line.getByText('12.5箱').waitFor()
  await line.getByLabel('修改').click()
  await row(planner, '数量').getByRole('textbox').fill('3')
  await row(planner, '批号').getByRole('textbox').fill('H-7')
  await choose(planner, '仓库', '成品仓')
  await row(planner, '仓库')
    .getByText(/当前库存:\d+/)
    .waitFor()
  await row(planner, '仓位').click()
  // The places must add up to the quantity typed above: 1 from A-01 and 2 from A-02 make the 3
  // boxes.
  for (const [place, quantity] of [
    ['A-01', '1'],
    ['A-02', '2'],
  ] as const) {
    await tap(planner, place)
    await planner.getByLabel(`${place}的数量`).fill(quantity)
  }
  await tap(planner, '提交')
  await row(planner, '仓位').getByText('A-01,A-02').waitFor()
  await tap(planner, '完成修改')
  await line.getByText('3箱').waitFor()

  // A row that is ticked and then left with back must not reach the notice; the next list of codes
  // would show it.
  await tap(planner, '搜索源单')
  await listed(planner).first().click()
  await back(planner)
  await addLines(planner, ['CP-1010', 'CP-1021'])
  // CP-1010 is on the notice already and is picked again here, yet it may appear only once.
  await expect.poll(() => codes(planner)).toEqual(['CP-2005', 'CP-1010', 'CP-1021'])
  await fromMenu(planner, '暂存')
  await stamp(planner, '已暂存')
  await addLines(planner, ['CP-1020'], '东海泵业')
  await planner.getByText('不能同时选择不同客户的订单').waitFor()
  await addLines(planner, ['CP-1010', 'CP-2001'])
  await expect.poll(() => codes(planner)).toEqual(['CP-2005', 'CP-1010', 'CP-1021', 'CP-2001'])
  // Picking CP-1010 once more must not overwrite what was edited on its card, so the batch is
  // still H-7.
  await line.getByText('H-7').waitFor()
  await tap(planner, '提交')
  await stamp(planner, '审核中')

  const approver = await openApp({
    storage: await loggedIn('13800000002'),
    address: '/pagesA/flowcenter/mywork/list',
  })
  // Starts from the approver's list and ends on the open document, so he has to go back before the
  // next call.
  const agree = async (number: string) => {
    await listed(approver).filter({ hasText: number }).click()
    await decide(approver, '同意', '')
    await stamp(approver, '已审核')
  }
  await agree(number)
  await back(planner)
  // 12.5 boxes of 12 are 150 pieces; the 3 announced boxes take 36 of them, which leaves 114 to
  // announce.
  await listed(planner).filter({ hasText: 'CP-1010' }).getByText('114 件').waitFor()

  const seller = await openApp({ storage: await loggedIn(), address: '/pagesA/sales/manage/list?type=1' })
  await search(seller, '宏力')
  await listed(seller).filter({ hasText: 'CP-1010' }).first().locator('.tick').click()
  await tap(seller, '出库')
  await card(seller).getByLabel('修改').click()
  // Shipping 2 of the 3 announced boxes leaves 1 open, so the notice can show both figures below.
  await seller.getByLabel('实发数量').fill('2')
  await tap(seller, '确定')
  await tap(seller, '提交')
  await stamp(seller, '审核中')
  await back(approver)
  await agree((await row(seller, '单据编号').locator('.value').textContent())!)

  const reverse = async (page: Page) => {
    await fromMenu(page, '反审核')
    await tap(page, '确定')
  }
  await planner.getByRole('tab', { name: '已通知发货' }).click()
  const announced = listed(planner).filter({ hasText: number }).filter({ hasText: 'CP-1010' })
  await announced.getByText('已审核').waitFor()
  await announced.getByText(/已发货2 箱待出库1 箱/).waitFor()
  await announced.getByLabel('更多').click()
  await reverse(planner)
  // The refusal must leave the notice approved. The same step succeeds further down, once the
  // seller has taken his shipment back.
  await planner.getByText(/不能反审核/).waitFor()
  await stamp(planner, '已审核')
  await seller.reload()
  await reverse(seller)
  await stamp(seller, '已暂存')
  await reverse(planner)
  await stamp(planner, '已暂存')
})
