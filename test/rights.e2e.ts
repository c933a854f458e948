/*
 * Has the server refuse certain lists, then walks through sales, purchase and payment to see that
 * documents can still be made and that stored names still show. Each test starts with openWithout,
 * which puts the refusals in place and opens the app at one list. From there make turns a row of
 * that list into a new document, or the test opens a stored one, and the fields of the document
 * are read by their labels.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, button, card, choose, listed, row, search, stamp, tab, tap } from './document'
import { ask, loggedIn, logIn, next, rows } from './session'

// Not every user may read every list. What only names something, or proposes it, is no reason to keep him from his work.

/** A phone whose user may not see these, nor may anybody else. */
async function openWithout(paths: readonly string[], address: string) {
  // The refusals come after the reset and before openApp, so that the first request of the page
  // meets them already. A million times outlasts the test, however often a list is asked for.
  await ask('stand-in/reset')
  for (const path of paths) await next(path, 'refuse', { message: '您没有查看权限', times: 1_000_000 })
  return openApp({ storage: await loggedIn(), address })
}

/** Makes a document of the first row of a list that has a text. */
async function make(page: Page, list: string, text: string | RegExp, action: string) {
  // An empty name leaves the page on the tab it opened with.
  if (list) await tab(page, list)
  await listed(page, text).first().waitFor()
  await listed(page, text).first().locator('.tick').click()
  await button(page, action)
  await card(page).first().waitFor()
}

test('without the currencies all is in yuan, and nothing else', async () => {
  const page = await openWithout(
    ['GetCurrencyListToSelectList', 'Currency/GetEntity'],
    '/pagesA/sales/manage/list',
  )
  const inYuan = () => row(page, '币别').getByText('人民币').waitFor()
  for (const [list, action] of [
    ['未对账', '对账'],
    ['待出库', '出库'],
  ] as const) {
    await make(page, list, '东海泵业', action)
    await inYuan()
    await tap(page, '提交')
    await stamp(page, '审核中')
    // The next round picks its tab in the list, so the document has to be left first.
    await back(page)
  }

  await tab(page, '全部订单')
  await button(page, '新增')
  await inYuan()
  await row(page, '客户名称').click()
  await page.getByText('德国KUHLMANN').last().click()
  // The second half of this message is the one that openWithout gave to the server. The customer
  // isn't taken over, so another one is chosen before products are added.
  await page.getByText('未更换客户：您没有查看权限').waitFor()
  await choose(page, '客户名称', '上海宏力')
  await tap(page, '搜索并添加产品')
  await page.getByRole('button', { name: '选择', exact: true }).first().click()
  await page.getByLabel('数量', { exact: true }).fill('2')
  await tap(page, '确定')
  await card(page).first().waitFor()
  await inYuan()
})

test('without customers and suppliers a dollar debt is paid in dollars, and its approver sees to whom', async () => {
  const page = await openWithout(['Customer/GetList', 'Supplier/GetList'], '/pagesA/finance/payment/list')
  const supplier = 'OSTERVALD Anodizing Ltd.'
  await search(page, supplier)
  await listed(page).first().locator('.title').click()
  await button(page, '付款')
  await choose(page, '付款账户', '工商银行')
  await tap(page, '提交')
  await stamp(page, '审核中')

  const approver = '13800000002'
  const storage = await loggedIn(approver)
  // The number is read from the maker's page, and the approver's token then finds the id that his
  // address needs.
  const name = await page.getByLabel('单据编号').inputValue()
  const [payment] = await rows('PSISales/Payment/GetList', { Payment_Name: name }, storage.uToken)
  expect(payment!.Payment_ExRate).toBe(7.1385)
  // his session has ended since
  const other = await openApp({
    storage: { ...storage, uToken: 'ended' },
    address: `/pagesA/finance/payment/detail?id=${payment!.F_Id}`,
  })
  await other.getByText('已阅读并同意').click()
  // His token was replaced by 'ended', so he logs in on the way and must still arrive at the
  // payment of the address.
  await logIn(other, approver)
  await row(other, '往来单位').getByText(supplier).waitFor()
})

test.each([
  ['/pagesA/sales/quotation/list', '', '客户名称', '上海宏力'],
  ['/pagesA/sales/manage/list', '已出库', '部门', '外贸组'],
  ['/pagesA/purchase/manage/list', '已入库', '部门', '采购'],
])('what is stored in %s %s shows its %s to who may not list them', async (list, of, label, name) => {
  const page = await openWithout(['Customer/GetList', 'Department/GetList'], list)
  if (of) await tab(page, of)
  const first = listed(page).first()
  // A row of 已入库 opens by a tap on itself, the others by their button 更多.
  await (of === '已入库' ? first : first.getByLabel('更多')).click()
  await row(page, label).getByText(name).waitFor()
})
