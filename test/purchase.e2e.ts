/*
 * Takes one purchase from application to stock: two materials are applied for, approved, ordered
 * in part, announced and received. The buyer and the manager each keep one page open throughout,
 * and the numbers read from new documents lead from one list to the next. What isn't ordered at
 * first is offered again and then closed. At the end the server is asked for the batch, whose name
 * was given when the order was written.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, card, choose, decide, fromMenu, listed, row, stamp, tap } from './document'
import { loggedIn, next, rows } from './session'

/** Applies for so much of a material in somebody's name. */
async function apply(page: Page, material: string, quantity: string, applicant: string) {
  await tap(page, '搜索并添加产品')
  // Waits for the unfiltered list first, so that the search starts on a loaded page.
  await page.getByRole('button', { name: '选择', exact: true }).first().waitFor()
  await page.getByPlaceholder('搜索物料').fill(material)
  await page.keyboard.press('Enter')
  const found = page.locator('.info-card', { hasText: material })
  await found.getByRole('button', { name: '选择', exact: true }).first().click()
  await page.getByLabel('数量', { exact: true }).fill(quantity)
  await choose(page, '申请人', applicant)
  await choose(page, '部门', '采购部')
  await tap(page, '确定')
  // The card on the application shows that the line was taken over before the next one is added.
  await card(page).filter({ hasText: material }).getByText(`数量:${quantity}`).first().waitFor()
}

/** Fills in how much of an ordered line is bought, where that isn't all, and the batch to come. */
async function buy(page: Page, ordered: string, quantity: string, batch: string) {
  // The line is found by its quantity alone, as a substring: 12 would also match 120. Quantities
  // on one order must therefore differ clearly, as 12 and 40 do.
  await card(page)
    .filter({ hasText: `数量:${ordered}` })
    .getByLabel('修改')
    .click()
  await page.getByLabel('采购数量').fill(quantity)
  await page.getByLabel('显示更多').click()
  await row(page, '申请部门').getByText('采购部').waitFor()
  await page.getByLabel('预入批号').fill(batch)
  await tap(page, '确定')
  // The card below carries the new values once the editor is gone.
  await page.locator('.line-editor').waitFor({ state: 'detached' })
}

test('what two people apply for is agreed to, ordered in part, agreed to, and the rest is ordered next', async () => {
  const buyer = await openApp({ storage: await loggedIn(), address: '/pagesA/purchase/apply/list' })
  // A locator is looked up anew at each use, so it stays valid across reloads and changes of tab.
  const applied = listed(buyer)
  await applied.first().waitFor()
  await tap(buyer, '新增申请单')
  await row(buyer, '申请原因').click()
  await buyer.getByRole('textbox').last().fill('新产线备料')
  await tap(buyer, '确定')
  await choose(buyer, '组织部门', '采购部')
  await apply(buyer, 'YL-0005', '12', '何志强')
  await apply(buyer, 'FL-0003', '40', '董建军')
  await fromMenu(buyer, '暂存')
  await stamp(buyer, '已暂存')
  // The line added last stands first: this is FL-0003 with its 40.
  const edited = card(buyer).first()
  await edited.getByLabel('修改').click()
  await row(buyer, '部门').getByText('采购部').waitFor()
  // Waits until the option is gone, so that the next step back or tap meets the form and not the
  // open choice.
  const countIn = async (unit: RegExp) => {
    await row(buyer, '单位').click()
    const option = buyer.getByRole('option', { name: unit })
    await option.click()
    await option.waitFor({ state: 'detached' })
  }
  // what was chosen counts without 确定, too, and the card says so
  await countIn(/^千克/)
  await buyer.goBack()
  await edited.getByText('40 千克').waitFor()
  await edited.getByLabel('修改').click()
  await countIn(/^个/)
  await tap(buyer, '确定')
  await tap(buyer, '提交')
  await stamp(buyer, '审核中')
  const number = (await row(buyer, '申请单编号').locator('.value').textContent())!
  await back(buyer)
  // Each line of an application is a row of its own; that is why the second one, nth(1), stands
  // for the whole being there.
  const own = applied.filter({ hasText: number })
  await tap(buyer, '全部申请单')
  await own.nth(1).getByText('审核中').waitFor()
  await tap(buyer, '待处理申请')
  // Some row has to be loaded before counting, since a list still empty would give 0 as well.
  await applied.first().waitFor()
  expect(await own.count()).toBe(0)

  const manager = await openApp({
    storage: await loggedIn('13800000002'),
    address: '/pagesA/flowcenter/mywork/list',
  })
  const waiting = manager.locator('.list-page .info-card')
  await waiting.filter({ hasText: number }).click()
  await row(manager, '申请原因').getByText('新产线备料').waitFor()
  await decide(manager, '同意', '')
  await stamp(manager, '已审核')
  await back(manager)

  // whoever has looked at another one finds it in the list, too
  await applied.first().click()
  await card(buyer).first().waitFor()
  await back(buyer)
  await own.nth(1).waitFor()
  // all() takes the rows present at this moment and doesn't wait, so the second one had to appear
  // first.
  for (const line of await own.all()) await line.locator('.tick').click()
  await tap(buyer, '生成采购订单')
  await card(buyer).nth(1).waitFor()
  // at the price of the material, until there is a supplier who sells for less
  await card(buyer).getByText('含税单价:4850', { exact: true }).waitFor()
  await choose(buyer, '供应商', '甬港宁波钢材配送中心')
  await card(buyer).getByText('含税单价:4365', { exact: true }).waitFor()
  await choose(buyer, '申请人', '何志强')
  // 5 of the 12 are ordered, which at 4365 makes 21825. The other line keeps its full 40.
  await buy(buyer, '12', '5', 'NEW-1')
  await card(buyer).getByText('税价合计:21825', { exact: true }).waitFor()
  await tap(buyer, '提交')
  await stamp(buyer, '审核中')
  const order = (await row(buyer, '单据编号').locator('.value').textContent())!
  await back(buyer)
  // what others are to approve isn't ordered again meanwhile
  await own.getByText('已采购数量：5').waitFor()
  // The line ordered in full has left the list; the one with 7 still open remains.
  expect(await own.count()).toBe(1)

  await manager.reload()
  await waiting.filter({ hasText: order }).click()
  await decide(manager, '同意', '')
  await stamp(manager, '已审核')

  await buyer.reload()
  await own.getByText('已采购数量：5').waitFor()
  // Approval mustn't count the 5 a second time, so the row reads the same as before.
  expect(await own.count()).toBe(1)
  await own.locator('.tick').click()
  await tap(buyer, '生成采购订单')
  // 12 - 5 = 7 is proposed. The order isn't submitted, so these 7 stay open for what follows.
  await card(buyer)
    .getByText(/^数量:7 \S/)
    .waitFor()
  await back(buyer)

  // it isn't needed any more: after a refusal it is still ticked
  await own.locator('.tick').click()
  await buyer.getByLabel('展开操作').click()
  await tap(buyer, '关闭行')
  // Set after the question has opened and before 确定, so that the refusal hits the closing of the
  // line.
  await next('PurchaseApply/CloseEntry', 'refuse', { message: '服务忙' })
  await tap(buyer, '确定')
  await buyer.getByText('服务忙').waitFor()
  await tap(buyer, '取消')
  // Since the tick is still there, closing can be tried again without choosing the row once more.
  await own.locator('.tick.on').waitFor()
  await tap(buyer, '关闭行')
  await tap(buyer, '确定')
  await own.waitFor({ state: 'detached' })

  // the goods arrive in the batch that was announced
  const storage = await loggedIn()
  const planner = await openApp({ storage, address: '/pagesA/purchase/receivePlan/list' })
  await listed(planner, order).filter({ hasText: 'YL-0005' }).click()
  await tap(planner, '新增入库通知')
  await card(planner).getByText('NEW-1').waitFor()
  await tap(planner, '提交')
  await stamp(planner, '审核中')
  const notice = (await row(planner, '单据编号').locator('.value').textContent())!
  // The manager's page still shows the approved order and has to return to the list to find the
  // notice.
  await back(manager)
  await waiting.filter({ hasText: notice }).click()
  await decide(manager, '同意', '')
  await stamp(manager, '已审核')

  const keeper = await openApp({ storage, address: '/pagesA/purchase/manage/list' })
  await tap(keeper, '待入库')
  await listed(keeper, order).filter({ hasText: 'YL-0005' }).locator('.tick').click()
  await tap(keeper, '勾选入库')
  await card(keeper).getByText('批号:NEW-1').waitFor()
  await tap(keeper, '提交')
  await stamp(keeper, '已审核')
  // Read from the server by material. What was ordered as 5 is kept as 5000 in stock, so the unit
  // is converted on the way in.
  const lots = await rows('PSIInventory/Inventory/GetSummary', { Material: 'YL-0005' }, storage.uToken)
  // five tonnes
  expect(lots.find((lot) => lot.InventoryBatchNo === 'NEW-1')!.InventoryQuantity).toBe(5000)
})
