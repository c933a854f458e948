/*
 * Adds a material to a draft sales order in the browser and edits the new line, checking that
 * unit, price and total keep agreeing. The draft is picked through the API by its customer's
 * level, whose 85 must appear as the discount. It is one sequence on one page: the total read
 * before the first confirmation is what the later change of unit is measured against.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { button } from './document'
import { ask, loggedIn, next, rows } from './session'

const erp = 'erp/main/api/api/'
const field = (page: Page, label: string) => page.getByLabel(label, { exact: true })
const row = (page: Page, label: string) => page.locator('.line-editor .field-row', { hasText: label })
const inputs = (page: Page) =>
  page
    .locator('.line-editor input')
    .evaluateAll((all) => all.map((input) => (input as HTMLInputElement).value))

/** A draft, as the server has it, of a customer who pays 85 %. */
async function draft(token: string) {
  // The three lists do not depend on one another, so they are fetched together. The test fails
  // here if no draft has a customer of that level.
  const all = ['Level', 'Customer', 'SalesOrder'].map((name) => rows(`PSIBase/${name}/GetList`, {}, token))
  const [levels, customers, orders] = await Promise.all(all)
  const level = levels!.find(({ Level_Discount }) => Level_Discount === 85)!.F_Id
  const found = orders!.find(
    (order) =>
      order.SalesOrder_Status === '10000' &&
      customers!.find(({ F_Id }) => F_Id === order.SalesOrder_Customer)!.Customer_Level === level,
  )!
  const path = `${erp}PSISales/SalesOrder/GetSalesOrderData?SalesOrderId=${found.F_Id}`
  return (await ask(path, { token })).Data
}

test('a material becomes a line with its price and attributes; edits keep the line in step', async () => {
  const storage = await loggedIn()
  const order = await draft(storage.uToken)
  const page = await openApp({ storage, address: `/pagesA/sales/manage/detail?id=${order.F_Id}` })
  const cards = page.locator('.info-card')
  await page.getByText('搜索并添加产品').click()
  await page.getByRole('button', { name: '选择' }).first().waitFor()
  await page.getByPlaceholder('搜索物料').fill('T89/B 左右对称件')
  await page.keyboard.press('Enter')
  // The pattern takes a single digit, so a longer list, say 总计 12 条, does not pass for the search
  // result.
  await page.getByText(/^总计 \d 条/).waitFor()

  // no price, no line: the list works on
  await next('Material/GetSalesPrice', 'refuse', { message: '价格服务忙' })
  await page.getByRole('button', { name: '选择' }).first().click()
  await page.getByText('价格服务忙').waitFor()
  await page.locator('.line-editor').waitFor({ state: 'detached' })

  await page.getByRole('button', { name: '选择' }).first().click()
  // Missing entries are reported one at a time: the quantity, then the colour.
  await button(page, '确定')
  await page.getByText('请选择数量').waitFor()
  await field(page, '数量').fill('3')
  await button(page, '确定')
  await page.getByText('请选择颜色').waitFor()
  await row(page, '颜色').click()
  await page.getByText('RAL 7035 & 哑光').click()
  await row(page, '颜色').getByText('RAL 7035 & 哑光').waitFor()
  await row(page, '单位').getByText('套(=6 件)').waitFor()
  const total = await field(page, '价税合计').inputValue()
  await button(page, '确定')

  // back on the order, before the lines that were there
  const card = cards.first()
  await card.getByText('RAL 7035 & 哑光').waitFor()
  expect(await cards.count()).toBe(order.Details.length + 1)
  expect(await card.textContent()).toContain(total)

  await card.getByLabel('修改').click()
  await page.getByRole('switch').click()
  await row(page, '折扣额').waitFor()
  expect(await field(page, '折扣(%)').inputValue()).toBe('85')
  // Focusing a field, and so leaving the one before, must not round or recalculate anything.
  const before = await inputs(page)
  for (const input of await page.locator('.line-editor input').all()) await input.focus()
  expect(await inputs(page)).toEqual(before)

  // The quantity stays 3 while 3 sets, which were 6 pieces, become 3 pieces, so the total has to
  // halve.
  await row(page, '单位').first().click()
  await page.getByText('件', { exact: true }).last().click()
  await row(page, '单位').first().getByText('件', { exact: true }).waitFor()
  // a set has two, and costs as much
  await expect.poll(async () => Number(await field(page, '价税合计').inputValue())).toBe(Number(total) / 2)
  // A typed total sets the price: 600 / 3 = 200.
  await field(page, '价税合计').fill('600')
  await field(page, '备注').fill('加急')
  expect(await field(page, '含税单价').inputValue()).toBe('200')
  await button(page, '确定')
  expect(await card.textContent()).toMatch(/3件.*200.*600/)
  await card.getByLabel('修改').click()
  expect(await field(page, '备注').inputValue()).toBe('加急')
})
