/*
 * Holds a table of five bookings, of goods, money and production, and makes one test of each
 * entry. An entry says where to begin, which steps lead up to the last tap, which buttons book,
 * and by which request path and message the booking is recognised. Before an entry is used, its
 * user is logged in and the session's storage is added to its `phone`.
 */
import { test } from 'vitest'
import { button, card, choose, listed, row, search, tap } from './document'
import { failEach, type Road } from './failEach'
import { loggedIn } from './session'

const roads: Record<string, Road & { user?: string }> = {
  移库: {
    phone: { address: '/pagesA/inventory/stocktaking/operation' },
    // Ends before 生成调拨单, which is the first of the two taps in `books`.
    async prepare(page) {
      await listed(page).first().getByText('操作').click()
      await tap(page, '移库')
      await page.getByLabel('调入数量').fill('5')
      await row(page, '调入仓库').click()
      await tap(page, '半成品仓')
      await tap(page, '确定')
    },
    books: ['生成调拨单', '确定'],
    path: 'StockBill/Add',
    done: '生成调拨单成功',
  },
  销售出库: {
    phone: { address: '/pagesA/sales/manage/list' },
    async prepare(page) {
      await tap(page, '待出库')
      // The row has to be ticked before 出库 is tapped, as that button acts on the list and not on a
      // row.
      await listed(page).first().locator('.tick').click()
      await tap(page, '出库')
      await card(page).first().waitFor()
    },
    books: ['提交'],
    path: 'StockBill/Add',
    done: '操作成功',
  },
  收款: {
    phone: { address: '/pagesA/finance/receipt/list' },
    async prepare(page) {
      await listed(page, '销售对账单').first().click()
      await button(page, '勾选收款')
      await card(page).first().waitFor()
      await choose(page, '收款账户', '工商银行')
    },
    books: ['提交'],
    path: 'Receipt/Add',
    done: '操作成功',
  },
  完工汇报: {
    phone: { address: '/pagesA/manufacture/manage/list' },
    async prepare(page) {
      await search(page, 'SC-005')
      await listed(page).first().getByLabel('更多').click()
      await tap(page, '完工汇报')
      await row(page, '开工时间').getByText('请选择').click()
      // Confirms the picker without turning it, so the time it offers is taken.
      await page.locator('.van-picker__confirm:visible').click()
    },
    books: ['确定'],
    path: 'Closure/Add',
    done: '操作成功',
  },
  报工: {
    user: '13800000005',
    phone: { address: '/pagesA/manufacture/productionReporting/list', width: 1024, height: 768 },
    async prepare(page) {
      // The station is picked first, in the popup that the page opens with.
      await page.locator('.my-popup .station', { hasText: '数控车床 1#' }).click()
      await page.getByRole('button', { name: '报工', exact: true }).first().click()
      await page.getByLabel('实做数', { exact: true }).fill('1')
    },
    books: ['提交'],
    path: 'Report/Add',
    done: '添加成功',
  },
}

// Entries are pairs of name and road: `%s` shows the name, and the function skips it. A road
// without a user passes undefined to `loggedIn`, which is the same as calling it with no argument.
test.each(Object.entries(roads))(
  'whichever request of it fails, %s tells what was booked, and books once',
  async (_, { user, phone, ...road }) =>
    failEach({ ...road, phone: { ...phone, storage: await loggedIn(user) } }),
  // some dozen walks
  300_000,
)
