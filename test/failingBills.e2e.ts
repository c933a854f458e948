/*
 * Puts two bookings of the sales side, goods going out and money coming in, through the walks of
 * `failEach`, which repeat each one with a different request failing.
 */
import { button, card, choose, listed, tap } from './document'
import { failEach } from './failEach'

failEach({
  销售出库: {
    phone: { address: '/pagesA/sales/manage/list' },
    async prepare(page) {
      await tap(page, '待出库')
      await listed(page).first().locator('.tick').click()
      await tap(page, '出库')
      // `failEach` counts requests from the moment this returns, so the form has to be there.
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
})
