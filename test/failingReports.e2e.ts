/*
 * Puts a stock transfer, a completion report and a work report through the walks of `failEach`.
 * Each `prepare` stops short of the tap that books, because requests are recorded and made to fail
 * from there on.
 */
import { listed, row, search, tap } from './document'
import { failEach } from './failEach'

failEach({
  移库: {
    phone: { address: '/pagesA/inventory/stocktaking/operation' },
    async prepare(page) {
      await listed(page).first().getByText('操作').click()
      await tap(page, '移库')
      await page.getByLabel('调入数量').fill('5')
      await row(page, '调入仓库').click()
      await tap(page, '半成品仓')
      // Still part of the preparation: the transfer is booked by the two taps in `books`, the
      // button and then its question.
      await tap(page, '确定')
    },
    books: ['生成调拨单', '确定'],
    path: 'StockBill/Add',
    done: '生成调拨单成功',
  },
  完工汇报: {
    phone: { address: '/pagesA/manufacture/manage/list' },
    async prepare(page) {
      // Leaves rows with this number alone, so the first one is a right one.
      await search(page, 'SC-005')
      await listed(page).first().getByLabel('更多').click()
      await tap(page, '完工汇报')
      await row(page, '开工时间').getByText('请选择').click()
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
      await page.locator('.my-popup .station', { hasText: '数控车床 1#' }).click()
      await page.getByRole('button', { name: '报工', exact: true }).first().click()
      await page.getByLabel('实做数', { exact: true }).fill('1')
    },
    books: ['提交'],
    path: 'Report/Add',
    done: '添加成功',
  },
})
