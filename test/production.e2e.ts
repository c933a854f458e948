/*
 * Drives the manufacturing pages in a browser and checks an order's way to release, its steps
 * back, a workshop's report and a request for extra material. Each test opens the app with a
 * stored session, works by the visible captions and waits for a stamp or text before it goes on,
 * since the server's answer decides what a page offers next. The tests start from records that
 * must already exist, such as SC-001 with its three states. Numbers of new documents are read from
 * the page, and a second account uses them to find and approve these.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, card, decide, fromMenu, row, stamp, tap } from './document'
import { loggedIn, loseAnswer, next, rows } from './session'

/**
 * Hidden cards can stay in the document with the same text, so a match has to be visible.
 */
const shown = (page: Page, text: string) => page.locator('.info-card:visible', { hasText: text })
const type = (page: Page, label: string, text: string) => row(page, label).getByRole('textbox').fill(text)

/** Chooses a product in the list of materials; its own page opens with its form. */
async function addProduct(page: Page, code: string, quantity: string) {
  // The form is left open and unsaved, so that callers can fill in further rows before they tap 保存
  // themselves.
  await tap(page, '搜索并添加产品')
  await page.locator('.search-bar input').last().fill(code)
  await page.keyboard.press('Enter')
  // The key press returns before the results are there, hence the polling. One visible card with
  // the code is enough; others beside it don't matter.
  await expect
    .poll(() => page.locator('.info-card:visible').allTextContents())
    .toEqual(expect.arrayContaining([expect.stringContaining(code)]))
  await page.getByRole('button', { name: '选择', exact: true }).first().click()
  await type(page, '计划数量', quantity)
}

test('an order is written, changed, agreed to and released', async () => {
  const planner = await openApp({
    storage: await loggedIn(),
    address: '/pagesA/manufacture/manage/detail',
  })
  await row(planner, '订单类型').getByText('普通生产').waitFor()
  await row(planner, '制单人').getByText('陈雨').waitFor()
  // Read while the order is open, because the approver finds it in another session by this number
  // alone.
  const number = (await row(planner, '生产订单号').locator('.value').textContent())!

  // sheets of steel, whose main unit is a weight; 2 % of them become scrap
  await addProduct(planner, 'CP-2001', '100')
  await row(planner, '工艺路线').click()
  await planner.getByText('铸铁叶轮').click()
  await tap(planner, '确定')
  await row(planner, '工艺路线').getByText('铸铁叶轮').waitFor()
  // drawings that are still on their way are chosen, too
  await row(planner, '图纸').click()
  // Waiting starts before the tap that opens the chooser. It isn't awaited here, as that would
  // block until a tap that comes afterwards.
  const chooser = planner.waitForEvent('filechooser')
  await planner.getByLabel('添加附件').click()
  // The delay is set before the files are handed over, as their upload is what it is meant for. 确定
  // is then tapped with uploads still running, and the row must nevertheless come to 2.
  await next('FileInput/SetFile', 'delay', { ms: 1000 })
  const drawing = (name: string) => ({ name, mimeType: 'image/png', buffer: Buffer.from(name) })
  await (await chooser).setFiles(['1.png', '2.png'].map(drawing))
  await tap(planner, '确定')
  await row(planner, '图纸').getByText('2', { exact: true }).waitFor()
  await tap(planner, '保存')
  const steel = shown(planner, 'YL-0003')
  await steel.getByText('260 千克').waitFor()
  await steel.getByText('5.405592').waitFor()
  // what was saved stays, what wasn't doesn't
  await steel.getByLabel('修改').click()
  await type(planner, '需用数量', '7')
  await planner.goBack()
  await row(planner, '需用数量').waitFor({ state: 'detached' })
  await back(planner)
  await card(planner).getByText('100 件').first().waitFor()
  await addProduct(planner, 'CP-1012', '40')
  await tap(planner, '保存')
  // a double tap doesn't leave the order, too
  await planner.locator('.bottom-bar:visible button', { hasText: '提交' }).last().dblclick()
  await fromMenu(planner, '暂存')
  await stamp(planner, '已暂存')

  await card(planner).first().getByLabel('修改').click()
  // The figure from before shows that the 7 typed and abandoned above hasn't slipped into the
  // saved order.
  await steel.getByText('5.405592').waitFor()
  await steel.getByLabel('修改').click()
  await row(planner, '单位').click()
  // The text 千克 also stands on the steel card, so the card has to be gone before the unit is
  // clicked by that text.
  await steel.waitFor({ state: 'detached' })
  await planner.getByText('千克').filter({ visible: true }).click()
  await type(planner, '需用数量', '300')
  await tap(planner, '保存')
  await steel.getByText('300 千克').waitFor()
  await shown(planner, 'CP-2001').getByLabel('修改').click()
  await row(planner, '工艺详情').click()
  await planner.getByText('保存工序').waitFor()
  // The first operation is removed; 铣削-去毛刺-包装, expected after the reload, is what remains of the
  // route.
  await planner.getByLabel('删除').filter({ visible: true }).first().click()
  await tap(planner, '保存工序')
  // the server deletes a drawing at once, whichever way its page is left
  await row(planner, '图纸').click()
  await planner.getByLabel('删除附件').first().click()
  // Set before 确定, so that the page is left while the deletion is still unanswered. The row must
  // come to 1 of the 2 drawings all the same.
  await next('FileInput/Remove', 'delay', { ms: 2000 })
  await tap(planner, '确定')
  await back(planner)
  await row(planner, '图纸').getByText('1', { exact: true }).waitFor()
  await tap(planner, '保存')
  await tap(planner, '提交')
  await fromMenu(planner, '暂存')
  await planner.getByText('订单暂存成功').waitFor()
  // A reload drops what the page held in memory, so the weight, the route and the drawings checked
  // next come from what was saved.
  await planner.reload()
  await card(planner).first().getByLabel('修改').click()
  await steel.getByText('300 千克').waitFor()
  await planner.getByLabel('展开').click()
  await planner.getByText('铣削-去毛刺-包装').waitFor()
  // The pattern wants a 1 at the start with a space behind it, so 11 or 21 drawings wouldn't pass.
  await shown(planner, 'CP-2001')
    .getByText(/^1\s+查看/)
    .waitFor()
  await tap(planner, '提交')
  await tap(planner, '提交')
  await stamp(planner, '审核中')

  const approver = await openApp({
    storage: await loggedIn('13800000002'),
    address: '/pagesA/flowcenter/mywork/list',
  })
  await shown(approver, number).click()
  await decide(approver, '同意', '')
  await stamp(approver, '已审核')

  // Approval happened in the other session; this page has to load the order again before it offers
  // 下达.
  await planner.reload()
  await tap(planner, '下达')
  await planner.getByText('工单已处于下达状态').waitFor()
  await expect.poll(() => card(planner).locator('.tag').allTextContents()).toEqual(['未开工', '未开工'])
})

test('products go back as far as somebody wants who may; a refusal changes nothing, a lost answer is looked up', async () => {
  const storage = await loggedIn()
  const planner = await openApp({ storage, address: '/pagesA/manufacture/materialCost/list' })
  await planner.getByText('SC-001').first().click()
  const states = (page: Page) => card(page).locator('.tag').allTextContents()
  // Three products in three different states are the starting point on which the lists below
  // build.
  await expect.poll(() => states(planner)).toEqual(['生产中', '未开工', '未下达'])

  await fromMenu(planner, '反审核')
  await tap(planner, '确定')
  await planner.getByText('工单已下达生产，不能反审核').waitFor()
  await fromMenu(planner, '撤回')
  // The first product goes back from 生产中 to 未开工. The second is there already and the third hasn't
  // got that far, so both stay as they are.
  await planner.getByRole('radio', { name: '未开工' }).click()
  await tap(planner, '确定')
  await expect.poll(() => states(planner)).toEqual(['未开工', '未开工', '未下达'])
  await tap(planner, '下达')
  await expect.poll(() => states(planner)).toEqual(['未开工', '未开工', '未开工'])

  // done, but nobody knows: the next tap looks first
  await loseAnswer(planner, 'EditProductRunBatch')
  await tap(planner, '开工')
  // The first tap has changed the states on the server, though the page heard nothing of it. This
  // one brings the refreshed document and its message, and all three products show 生产中.
  await tap(planner, '开工')
  await planner.getByText('单据已刷新，请核对').waitFor()
  expect(await states(planner)).toEqual(['生产中', '生产中', '生产中'])

  // Working on the JSON text reaches these names at any depth of the menus. The quotes make it
  // match whole strings, so 反审核 is kept and must still be offered below.
  const menus = JSON.stringify(storage.userMenus).replace(/"(下达|开工|完工|撤回)"/g, '""')
  // What follows the # is the route of this order, so the second session opens the same document
  // with fewer rights.
  const reader = await openApp({
    storage: { ...storage, userMenus: JSON.parse(menus) },
    address: planner.url().split('#')[1],
  })
  await stamp(reader, '已审核')
  await reader.getByLabel('更多操作').click()
  await reader.getByText('反审核').waitFor()
  // count() doesn't wait and would also be 0 for a menu not yet drawn. Having waited for 反审核 makes
  // the zero mean something.
  expect(await reader.getByText(/^(下达|开工|撤回)$/).count()).toBe(0)
})

test('a workshop reports what it has made; the good pieces wait for the warehouse until the report is reversed', async () => {
  const page = await openApp({
    storage: await loggedIn(),
    address: '/pagesA/manufacture/assignclosure/list',
  })
  // Labels match by substring unless exact is set, and 良品数 is part of 不良品数.
  const cell = (label: string) => page.locator('.line-table').getByLabel(label, { exact: true })
  await shown(page, 'WG-090').waitFor()
  await tap(page, '新增')
  await row(page, '工单编号').getByText('请选择源单').click()
  await page.getByPlaceholder('搜索物料').fill('CP-1010')
  await page.keyboard.press('Enter')
  // 120 × 12 = 1,440 pieces, less the 1,296 reported, leaves the 144 that the form proposes.
  await shown(page, 'SC-004').click()
  // of 120 boxes of twelve 1,296 pieces are reported
  await expect.poll(() => cell('良品数').inputValue()).toBe('144')
  // nine digits have room, with a unit and without one
  for (const label of ['实做数', '工序工时']) {
    await cell(label).fill('123456789')
    // Text wider than its field makes scrollWidth exceed clientWidth, which would mean cut-off
    // digits.
    expect(await cell(label).evaluate((field) => field.scrollWidth <= field.clientWidth)).toBe(true)
    await cell(label).fill('')
  }
  await cell('实做数').fill('100')
  // the others follow as it is left
  await page.keyboard.press('Tab')
  await expect.poll(() => cell('良品数').inputValue()).toBe('100')
  await cell('良品数').fill('98')
  await tap(page, '提交')
  await page.getByText('请填写工序工时').waitFor()
  // 100 made less 98 good gives 2. The refused 提交 has left the entries alone.
  expect(await cell('不良品数').inputValue()).toBe('2')
  await cell('工序工时').fill('7.5')
  await page.locator('.line-table').getByText('请选择').first().click()
  await page.getByText('03 成品仓').filter({ visible: true }).click()
  await fromMenu(page, '暂存')
  await stamp(page, '已暂存')
  const number = (await row(page, '汇报流水号').locator('.value').textContent())!

  await page.reload()
  await row(page, '产品名称').getByText('CP-1010').waitFor()
  await page.locator('.line-table').getByText('成品仓').waitFor()
  expect(
    await Promise.all(['实做数', '良品数', '工序工时'].map((label) => cell(label).inputValue())),
  ).toEqual(['100', '98', '7.5'])
  // Unlike an order, a report is approved as it is submitted, without a second person, and its
  // fields can't be edited afterwards.
  await tap(page, '提交')
  await stamp(page, '已审核')
  expect(await page.locator('.line-table input').count()).toBe(0)

  await back(page)
  await shown(page, number).getByText('98 件').last().waitFor()
  await shown(page, number).click()
  await fromMenu(page, '反审核')
  await tap(page, '确定')
  await stamp(page, '已暂存')
  await back(page)
  await shown(page, number).getByText('已暂存').waitFor()
  // With the report back in 已暂存 the 98 pieces no longer wait for the warehouse, so the figure
  // stands there once. The wait before this matters, as count() reads at once.
  expect(await shown(page, number).getByText('98 件').count()).toBe(1)
})

test('a workshop asks for more than was planned, also of what it has got in full; once granted, it waits for issue', async () => {
  const storage = await loggedIn()
  // Asks the server directly what is still to be issued for SC-005. A material without a line
  // counts as 0, which suits one received in full.
  const waits = async () => {
    const filter = { CurrentTab: 'WaitStoreIssue', AssignName: 'SC-005' }
    const lines = await rows('Manufacture/Assign/GetListContainsMaterial', filter, storage.uToken)
    return ['FL-0001', 'FL-0006'].map(
      (code) =>
        lines.find((line) => line.AssignEntryMaterialName === code)?.AssignEntryWaitPickingQuantity ?? 0,
    )
  }
  expect(await waits()).toEqual([30, 0])

  const page = await openApp({ storage, address: '/pagesA/manufacture/overuse/list' })
  await tap(page, '新增')
  await tap(page, '搜索源单')
  await page.locator('.search-bar input:visible').fill('SC-005')
  await page.keyboard.press('Enter')
  const listed = (text: string) => page.getByText(text, { exact: true }).filter({ visible: true })
  // SC-001 disappearing shows that the search has taken effect; only then are materials clicked,
  // so they belong to SC-005.
  await expect.poll(() => listed('SC-001').count()).toBe(0)
  // The order of the clicks counts: the first row gets 24 for FL-0006, the last one 6 for FL-0001.
  for (const code of ['FL-0006', 'FL-0001']) await listed(code).click()
  await tap(page, '确定')
  const quantities = page.locator('.line-table').getByLabel('产品数量')
  await expect.poll(() => quantities.count()).toBe(2)
  await quantities.first().fill('24')
  await quantities.last().fill('6')
  await tap(page, '提交')
  await page.getByText('请填写申请部门').waitFor()
  await row(page, '申请部门').click()
  await page.getByText('装配车间').last().click()
  const number = (await row(page, '单据编号').locator('.value').textContent())!
  await tap(page, '提交')
  await stamp(page, '审核中')
  // A request that waits for approval doesn't raise what is to be issued yet.
  expect(await waits()).toEqual([30, 0])

  const approver = await openApp({
    storage: await loggedIn('13800000002'),
    address: '/pagesA/flowcenter/mywork/list',
  })
  await shown(approver, number).click()
  await decide(approver, '同意', '')
  await stamp(approver, '已审核')
  // FL-0001 goes from 30 to 30 + 6 = 36, FL-0006 from 0 to 24.
  expect(await waits()).toEqual([36, 24])

  await back(page)
  // each of its lines is a row
  await expect.poll(() => shown(page, number).getByText('已审核').count()).toBe(2)
})
