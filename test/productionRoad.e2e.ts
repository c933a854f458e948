/*
 * Follows one order for ten pieces through material issue, work reports, inspection, completion
 * and receipt into stock, and checks after the main steps that different pages show the same
 * figures. A maker creates the documents, a manager approves them, and a worker reports at a
 * tablet-sized screen. Stock is compared with what was read at the start, and the order's number,
 * once known, ties the searches together. The steps depend on each other: each builds on
 * quantities the earlier ones left behind.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { choose, fromMenu, row, search, stamp, tap } from './document'
import { agree, find, open, numbers, shown, sum } from './road'
import { loggedIn } from './session'

// An order from the workbench to the warehouse, as its people walk it. All figures are read from pages.

const type = async (field: Locator, text: string) => {
  await field.click()
  await field.fill(text)
  // Leaving the field fires its change and blur events, which fill alone doesn't do.
  await field.press('Tab')
}
const amount = (page: Page, label: string) => row(page, label).getByRole('textbox')
const number = (page: Page, label: string) => row(page, label).locator('.value').innerText()

/** Where pages tell the same: an entry, its tab, and what stands before each number there. */
const places = {
  /** what an order still needs of it, and how much there is */
  steel: [
    ['领料出库', '待发料', '未领量', '库存量'],
    ['生产订单', '待发料', '未领数量', '当前库存'],
  ],
  /** what is in stock of an order, and what waits for it */
  product: [
    ['产品入库', '待入库', '已入库数量', '待入库数量'],
    ['完工汇报', '', '已入库', '待入库'],
  ],
} as const
const codes = { steel: 'YL-0002', product: 'CP-1002' }

test('what sales lack is made: pages agree on every figure, also when steps are taken back', async () => {
  // Sessions open side by side, in the order of the names. Just the third gets a wide screen; for
  // the others the spread of false adds nothing.
  const [maker, manager, worker] = await Promise.all(
    ['13800000001', '13800000002', '13800000005'].map(async (name, i) =>
      openApp({ storage: await loggedIn(name), ...(i === 2 && { width: 1024, height: 768 }) }),
    ),
  )
  const page = maker!
  const { steel, product } = codes
  // The helpers below read this when they are called, so it must be set before their first use.
  let order = ''

  async function expectFigures(of: keyof typeof places, ...expected: number[]) {
    // Captions and expected numbers are matched by position, so both entries of a pair have to
    // list their captions in the same sequence.
    for (const [entry, tab, ...captions] of places[of]) {
      // 完工汇报 is searched by product, the other entries by order.
      const found = await find(page, entry, tab, entry === '完工汇报' ? product : order)
      const texts = found.filter({ hasText: codes[of] }).first()
      const read = async () => {
        const text = await texts.innerText()
        // Takes the number behind a caption, with or without a colon: 未领量：26.48 gives 26.48.
        // Without a match Number(undefined) is NaN, which equals no expected figure, so polling
        // goes on.
        return captions.map((caption) => Number(RegExp(`${caption}\\s*：?\\s*(-?[\\d.]+)`).exec(text)?.[1]))
      }
      // Three decimals are compared, because differences such as 126.48 - 100 needn't be exact in
      // floating point.
      await expect
        .poll(read, { message: `${entry} ${tab}` })
        .toEqual(expected.map((one) => expect.closeTo(one, 3)))
    }
  }
  /** How much of a material lies in all places together. */
  const stock = async (code: string) =>
    sum(await numbers(await find(page, '即时库存', '', code), /(-?[\d.]+) (?:个|千克)\s*$/))
  // Reverses an approved document and ends with it as 已暂存, where its quantities no longer count.
  // Callers check the figures afterwards.
  async function takeBack(entry: string, tab: string, document: string) {
    const found = (await find(page, entry, tab, order)).filter({ hasText: document })
    // where rows can be ticked their menu opens them
    await (tab ? found.getByLabel('更多') : found).click()
    await stamp(page, '已审核')
    await fromMenu(page, '反审核')
    await tap(page, '确定')
    await stamp(page, '已暂存')
  }
  // Waiting for 审核中 makes sure that the document is there for the manager before he looks for it.
  async function submit() {
    await tap(page, '提交')
    await stamp(page, '审核中')
  }

  // Later checks are relative to these values, so they hold whatever the stock was at the start.
  const before = { product: await stock(product), steel: await stock(steel) }

  await open(page, '生产订单')
  await tap(page, '新增生产工单')
  order = await number(page, '生产订单号')
  await tap(page, '搜索并添加产品')
  await search(page, product)
  await tap(page, '选择')
  await type(amount(page, '计划数量'), '10')
  await tap(page, '保存')
  // The first 提交 only leads back to the order; the one inside submit() sends it.
  await tap(page, '提交')
  await row(page, '生产订单号').waitFor()
  await submit()
  await agree(manager!, order)
  const made = await find(page, '生产订单', '', order)
  for (const step of ['下达', '开工']) {
    await made.getByLabel('更多').click()
    await tap(page, step)
    await page.getByText('操作成功').waitFor()
  }

  // of 126.48 kg with scrap the steel comes in lots; what somebody is to approve can't be issued once more
  async function issue(quantity: string) {
    await (await find(page, '领料出库', '待发料', order)).filter({ hasText: steel }).locator('.tick').click()
    await tap(page, '发料')
    await shown(page, steel).getByLabel('修改').click()
    await type(amount(page, '实发数量'), quantity)
    await tap(page, '完成修改')
    await choose(page, '领料部门', '机加工车间')
  }
  await issue('100')
  const requisition = await number(page, '单据编号')
  await submit()
  // The first 100 kg await approval, so a second document for the full need is turned down with
  // the number of the pending one.
  await issue('126.48')
  await tap(page, '提交')
  await page.getByText(`${requisition} 审核中`).waitFor()
  await agree(manager!, requisition)
  const left = await stock(steel)
  // Approval has taken 100 from stock, and 126.48 - 100 = 26.48 is what the order still needs on
  // both pages.
  expect(left).toBeCloseTo(before.steel - 100, 3)
  await expectFigures('steel', 26.48, left)

  // one worker reports on his phone, another one at a machine
  await (await find(page, '工序汇报', '', order)).getByLabel('工序汇报').click()
  await shown(page, '1 下料').getByText('报工').click()
  await type(page.getByRole('textbox', { name: '良品数', exact: true }), '9')
  await tap(page, '提交')
  await shown(page, '1 下料').getByText('100%').waitFor()

  await open(worker!, '智造平板')
  await worker!.locator('.my-popup .station', { hasText: '数控车床 1#' }).click()
  await shown(worker!, '工序：100% 全检')
    .filter({ hasText: order })
    .getByRole('button', { name: '报工' })
    .click()
  await type(worker!.getByRole('textbox', { name: '实做数', exact: true }), '9')
  await tap(worker!, '提交')
  await worker!.getByText('9/10').waitFor()

  await open(page, '检验单')
  await shown(page, '工序汇报单').filter({ hasText: product }).first().locator('.tick').click()
  await tap(page, '勾选检验')
  // One of the nine pieces fails: 8 pass here, and the completion below reports 9 made, 8 good and
  // 1 scrapped.
  await type(page.locator('.line-table').getByLabel('合格数量', { exact: true }), '8')
  await tap(page, '提交')
  await stamp(page, '已审核')

  await (await find(page, '生产订单', '', order)).getByLabel('更多').click()
  await tap(page, '完工汇报')
  // Object.entries keeps the written order, so 实做数 is typed before the figures that divide it up.
  for (const [label, quantity] of Object.entries({ 实做数: '9', 合格数: '8', 报废数量: '1', 批号: 'P-1' }))
    await type(amount(page, label), quantity)
  await tap(page, '确定')
  await page.getByText('操作成功').waitFor()
  await expectFigures('product', 0, 8)

  // some go into stock, and one comes back to the workshop
  await (await find(page, '产品入库', '待入库', order)).locator('.tick').click()
  await tap(page, '勾选入库')
  await choose(page, '交货部门', '机加工车间')
  await shown(page, '源单号').getByLabel('修改').click()
  await choose(page, '仓库', '成品仓')
  await type(amount(page, '实入数量'), '6')
  await tap(page, '完成修改')
  const receipt = await number(page, '单据编号')
  await submit()
  await agree(manager!, receipt)
  // 6 of the 8 good pieces are in stock and 2 still wait.
  await expectFigures('product', 6, 2)
  expect(await stock(product)).toBe(before.product + 6)

  await (await find(page, '产品入库', '已入库', order)).locator('.tick').click()
  await tap(page, '快速退货')
  await shown(page, '源单号').getByLabel('修改').click()
  // The quantity is typed as a positive number although it goes back: 6 - 1 = 5 in stock, 2 + 1 =
  // 3 waiting.
  await type(amount(page, '实入数量'), '1')
  await tap(page, '完成修改')
  const returned = await number(page, '单据编号')
  await submit()
  await agree(manager!, returned)
  await expectFigures('product', 5, 3)
  expect(await stock(product)).toBe(before.product + 5)
  await takeBack('产品入库', '已入库', returned)
  await expectFigures('product', 6, 2)

  // more steel than was planned, once somebody has granted it
  await open(page, '超领申请')
  await tap(page, '新增')
  await tap(page, '搜索源单')
  await page.locator('.search-bar input:visible').fill(order)
  await page.keyboard.press('Enter')
  const listed = page.getByText(steel, { exact: true }).filter({ visible: true })
  // One match means the search has narrowed the list to this order's steel, so the click can't hit
  // another order's line.
  await expect.poll(() => listed.count()).toBe(1)
  await listed.click()
  await tap(page, '确定')
  await type(page.locator('.line-table').getByLabel('产品数量'), '5')
  await choose(page, '申请部门', '机加工车间')
  const request = await number(page, '单据编号')
  await submit()
  await agree(manager!, request)
  // 26.48 + 5 = 31.48 is now to be issued. Stock stays the same, as granting moves nothing; taking
  // the request back removes the 5 again.
  await expectFigures('steel', 31.48, left)
  await takeBack('超领申请', '', request)
  await expectFigures('steel', 26.48, left)
})
