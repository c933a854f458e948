import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, choose, fromMenu, row, stamp, tap } from './document'
import { loggedIn } from './session'

// An order from the workbench to the warehouse, as its people walk it. All figures are read from pages.

const cards = (page: Page) => page.locator('.info-card:visible')
const shown = (page: Page, text: string) => cards(page).filter({ hasText: text })

const type = async (field: Locator, text: string) => {
  await field.click()
  await field.fill(text)
  await field.press('Tab')
}
const amount = (page: Page, label: string) => row(page, label).getByRole('textbox')
const number = (page: Page, label: string) => row(page, label).locator('.value').innerText()

/** The number that a pattern finds in each of some rows, once all are drawn. */
async function numbers(rows: Locator, pattern: RegExp) {
  let found: (string | undefined)[] = []
  const read = async () => (found = (await rows.allInnerTexts()).map((text) => pattern.exec(text)?.[1]))
  await expect.poll(async () => (await read()).length && found.every(Boolean)).toBe(true)
  return found.map(Number)
}

/** An entry of the workbench, from wherever the user is. */
async function open(page: Page, entry: string) {
  const workbench = page.locator('.work')
  while (!(await workbench.isVisible())) {
    const address = page.url()
    await back(page)
    await page.waitForURL((url) => url.href !== address)
  }
  await workbench.getByText(entry, { exact: true }).last().click()
}

async function search(page: Page, text: string) {
  const answer = page.waitForResponse((response) => decodeURIComponent(response.url()).includes(text))
  await page.locator('.search-bar input:visible').fill(text)
  await page.keyboard.press('Enter')
  await answer
}

/** The rows with a text in one of the workbench's lists. */
async function find(page: Page, entry: string, tab: string, text: string) {
  await open(page, entry)
  if (tab) await tap(page, tab)
  await search(page, text)
  return shown(page, text)
}

/** Where pages tell the same: an entry, its tab, what it is searched by, and what stands before the number there. */
const places = {
  issued: [
    ['领料出库', '待发料', 'order', '已领量'],
    ['生产订单', '材料计划', 'order', '已领数'],
  ],
  needed: [
    ['领料出库', '待发料', 'order', '未领量'],
    ['生产订单', '待发料', 'order', '未领数量'],
  ],
  stored: [
    ['产品入库', '待入库', 'order', '已入库数量'],
    ['完工汇报', '', 'product', '已入库'],
  ],
  waiting: [
    ['产品入库', '待入库', 'order', '待入库数量'],
    ['完工汇报', '', 'product', '待入库'],
  ],
} as const

test('what sales lack is made: pages agree on every figure, also when steps are taken back', async () => {
  const [maker, manager, worker] = await Promise.all(
    ['13800000001', '13800000002', '13800000005'].map(async (name, i) =>
      openApp({ storage: await loggedIn(name), ...(i === 2 && { width: 1024, height: 768 }) }),
    ),
  )
  const page = maker!
  const [product, steel] = ['CP-1002', 'YL-0002'] as const
  let order = ''

  /** What pages say of a figure: one number where they agree. */
  async function figure(name: keyof typeof places) {
    const said = new Set<number>()
    for (const [entry, tab, by, caption] of places[name]) {
      const rows = await find(page, entry, tab, by === 'order' ? order : product)
      const own = name === 'issued' || name === 'needed' ? rows.filter({ hasText: steel }) : rows
      said.add((await numbers(own.first(), RegExp(`${caption}\\s*：?\\s*(-?[\\d.]+)`)))[0]!)
    }
    return [...said]
  }
  /** How much of a material lies in stock, in all places together. */
  async function stock(code: string) {
    const rows = await find(page, '即时库存', '', code)
    return (await numbers(rows, /(-?[\d.]+) (?:个|千克)\s*$/)).reduce((sum, one) => sum + one, 0)
  }
  /** The manager finds what waits for him by its message, and agrees. */
  async function agree(document: string) {
    await open(manager!, '审批中心')
    await shown(manager!, document).first().click()
    await tap(manager!, '同意')
    await tap(manager!, '确定')
    await stamp(manager!, '已审核')
  }
  async function takeBack(entry: string, tab: string, document: string) {
    const found = (await find(page, entry, tab, order)).filter({ hasText: document })
    const more = found.getByLabel('更多')
    await ((await more.count()) ? more : found).click()
    await stamp(page, '已审核')
    await fromMenu(page, '反审核')
    await tap(page, '确定')
    await stamp(page, '已暂存')
  }
  async function submit() {
    await tap(page, '提交')
    await stamp(page, '审核中')
  }

  const before = { product: await stock(product), steel: await stock(steel) }

  await open(page, '生产订单')
  await tap(page, '新增生产工单')
  order = await number(page, '生产订单号')
  await tap(page, '搜索并添加产品')
  await search(page, product)
  await expect.poll(() => cards(page).count()).toBe(1)
  await tap(page, '选择')
  await type(amount(page, '计划数量'), '10')
  await tap(page, '保存')
  await tap(page, '提交')
  await row(page, '生产订单号').waitFor()
  await submit()
  await agree(order)
  const made = await find(page, '生产订单', '', order)
  for (const step of ['下达', '开工']) {
    await made.getByLabel('更多').click()
    await tap(page, step)
    await page.getByText('操作成功').waitFor()
  }

  // the steel comes in two lots; what somebody is to approve can't be issued once more
  async function issue(quantity: string) {
    await (await find(page, '领料出库', '待发料', order)).filter({ hasText: steel }).locator('.tick').click()
    await tap(page, '发料')
    await shown(page, steel).getByLabel('修改').click()
    await type(amount(page, '实发数量'), quantity)
    await tap(page, '完成修改')
    await choose(page, '领料部门', '机加工车间')
  }
  const planned = (await figure('needed'))[0]!
  await issue('100')
  const requisition = await number(page, '单据编号')
  await submit()
  await issue(String(planned))
  await tap(page, '提交')
  await page.getByText(`${requisition} 审核中`).waitFor()
  await agree(requisition)
  expect(await figure('issued')).toEqual([100])
  expect(await figure('needed')).toEqual([expect.closeTo(planned - 100, 3)])
  expect(await stock(steel)).toBeCloseTo(before.steel - 100, 3)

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
  await type(page.locator('.line-table').getByLabel('合格数量', { exact: true }), '8')
  await tap(page, '提交')
  await stamp(page, '已审核')

  await (await find(page, '生产订单', '', order)).getByLabel('更多').click()
  await tap(page, '完工汇报')
  for (const [label, quantity] of Object.entries({ 实做数: '9', 合格数: '8', 报废数量: '1', 批号: 'P-1' }))
    await type(amount(page, label), quantity)
  await tap(page, '确定')
  await page.getByText('操作成功').waitFor()
  expect(await figure('waiting')).toEqual([8])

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
  await agree(receipt)
  expect([await figure('stored'), await figure('waiting')]).toEqual([[6], [2]])
  expect(await stock(product)).toBe(before.product + 6)

  await (await find(page, '产品入库', '已入库', order)).locator('.tick').click()
  await tap(page, '快速退货')
  await shown(page, '源单号').getByLabel('修改').click()
  await type(amount(page, '实入数量'), '1')
  await tap(page, '完成修改')
  const returned = await number(page, '单据编号')
  await submit()
  await agree(returned)
  expect([await figure('stored'), await figure('waiting')]).toEqual([[5], [3]])
  expect(await stock(product)).toBe(before.product + 5)
  await takeBack('产品入库', '已入库', returned)
  expect([await figure('stored'), await figure('waiting')]).toEqual([[6], [2]])
  expect(await stock(product)).toBe(before.product + 6)

  // more steel than was planned, once somebody has granted it
  await open(page, '超领申请')
  await tap(page, '新增')
  await tap(page, '搜索源单')
  await search(page, order)
  const listed = page.getByText(steel, { exact: true }).filter({ visible: true })
  await expect.poll(() => listed.count()).toBe(1)
  await listed.click()
  await tap(page, '确定')
  await type(page.locator('.line-table').getByLabel('产品数量'), '5')
  await choose(page, '申请部门', '机加工车间')
  const request = await number(page, '单据编号')
  await submit()
  await agree(request)
  expect(await figure('needed')).toEqual([expect.closeTo(planned - 95, 3)])
  await takeBack('超领申请', '', request)
  expect(await figure('needed')).toEqual([expect.closeTo(planned - 100, 3)])
})
