/*
 * Checks the sales list from two sides: what it asks of the server for each tab, and what it hands
 * to the page that it opens. The first test taps through the tabs and after each compares the new
 * entries of the server's log, which asked reads from where it stopped before. The second copies
 * what is written to the storage, because the next page takes it away, and reads the copies once
 * that page was left.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { ask, loggedIn } from './session'

/**
 * The Swedish format writes a day as year-month-day. The time zone is fixed, so the day doesn't
 * depend on where the test runs.
 */
const day = (back: number) =>
  new Date(Date.now() - back * 86_400_000).toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' })
const lastDays = [day(30), day(0)]
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
const cards = (page: Page) => page.locator('.info-card')

/**
 * The length of the log when it was last read. Both asked and its callers rely on it growing only
 * at its end.
 */
let seen = 0
/** What the lists have asked since the last time: action, parameter, filter and sorting. */
async function asked() {
  const log: { address: string; body?: unknown }[] = await ask('stand-in/log')
  // Requests for a first page of five rows count as lists, and others in the log are passed over.
  const lists = log.slice(seen).filter(({ address }) => address.includes('pagi.pageSize=5&pagi.pageIndex=1'))
  // The whole length is kept, not that of the filtered part, or old entries would be read again.
  seen = log.length
  return lists.map(({ address, body }) => {
    // The log has addresses without a host, which URL doesn't parse alone. The one given here is
    // dropped again.
    const { pathname, searchParams: query } = new URL(address, 'http://host')
    // Taking the query apart gives its first pair, so the filter has to be the first parameter,
    // whatever its name is.
    const [[parameter, filter]] = query as unknown as [[string, string]]
    if (body) expect(body).toEqual({ keyword: filter, pagi: {} })
    return [pathname.split('/').at(-1), parameter, JSON.parse(filter), query.get('SortKey')]
  })
}

/** A scheme in use: the lines of one customer, the latest ones first. */
const scheme = {
  F_Id: 's1',
  viewName: '急单',
  filterFormItems: [{ fieldName: 'SalesOrderCustomer', initialValue: 'A&B', type: 'input' }],
  sorterConfig: { UserView_Config: '{"SalesOrderEntryExceedDays":"DESC"}' },
}
/**
 * The scheme is text within text: it is stringified here and once more with the settings around
 * it.
 */
const config = JSON.stringify(scheme)
const userSearchSettings = JSON.stringify({
  'QueryScheme-WaitOutPut': { id: 'v1', config },
  'QuerySchemeInUse-WaitOutPut': { id: 'v2', config },
})

test('each tab and mode of the sales orders opens with one request of its own', async () => {
  const page = await openApp({ storage: { ...(await loggedIn()), userSearchSettings } })
  // What was asked while the app opened is read and dropped, so that the next call tells of the
  // tab alone.
  await asked()
  await tap(page, '销售订单')
  // The fifth card shows that the page of five rows has been drawn, and so that its request is in
  // the log.
  await cards(page).nth(4).waitFor()
  expect(await asked()).toEqual([['QryList', 'keyword', { SalesOrder_DateTime: lastDays }, null]])

  const lists: [choice: string, action: string, filter: object, sorts?: string, parameter?: string][] = [
    ['产品', 'GetListContainsMaterial', { SalesOrderDateTime: lastDays, CurrentTab: 'All' }],
    [
      '待出库',
      'GetWaitOutPut',
      expect.objectContaining({ SalesOrderCustomer: 'A&B', HasInventory: false, CurrentTab: 'WaitOutPut' }),
      '{"SalesOrderEntryExceedDays":"DESC"}',
    ],
    [
      '已出库',
      'GetListContainsMaterial',
      { StockBill_Type: '100100', StockBill_DateTime: lastDays, hideServiceOriented: true },
    ],
    ['未对账', 'GetUnInvoiceListContainsMaterial', { StockBill_Type: '100100', StockBill_Status: 11500 }],
    ['已对账', 'GetInvoiceList', {}],
    ['待收款', 'GetReceivableVouchersList', { OrderName: '', PartnerNick: '' }, undefined, 'keyWord'],
    ['按订单', 'QryReceipt', {}],
    [
      '已收款',
      'GetReceiptListContainsDetails',
      { ReceiptName: '', ReceiptEntryOrderName: '', ReceiptCustomer: '' },
    ],
  ]
  // A list without sorting has null here, as query.get gives for a missing parameter. 待收款 passes
  // undefined for it to reach the parameter's name behind, and the default makes that null as
  // well.
  for (const [choice, action, filter, sorts = null, parameter = 'keyword'] of lists) {
    await page.getByText(choice, { exact: true }).first().click()
    await cards(page).nth(4).waitFor()
    expect(await asked(), choice).toEqual([[action, parameter, filter, sorts]])
  }

  // what was opened before is still there
  await page.getByRole('tab', { name: '已出库' }).click()
  await cards(page).nth(4).waitFor()
  // An empty list means that the tab was shown again without a new request.
  expect(await asked()).toEqual([])
})

test('ticked rows of one customer start the next document, and a row opens its own', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/sales/manage/list?type=1' })
  const title = page.locator('.host-title h1')
  await title.getByText('销售出库').waitFor()
  expect(await page.getByRole('tab').filter({ visible: true }).allTextContents()).toEqual([
    '待出库',
    '已出库',
  ])

  // the pages behind the list take away what they find
  await page.evaluate(() => {
    // The original is taken before it is replaced, or the new function would call itself without
    // end.
    const { setItem } = localStorage
    Storage.prototype.setItem = function (key, value) {
      document.body.dataset[key.replace('varnolt:', '')] = value
      setItem.call(this, key, value)
    }
  })
  // A copy is deleted as it is read, so a value is told once. What wasn't written since gives
  // null.
  const written = async (key: string) => {
    const text = await page.evaluate((key) => {
      const { [key]: text = 'null' } = document.body.dataset
      delete document.body.dataset[key]
      return text
    }, key)
    const value = JSON.parse(text)
    // Some values are stored as text within text and need a second parse.
    return typeof value === 'string' ? JSON.parse(value) : value
  }
  const back = async () => {
    await page.waitForURL(/manage\/outstore/)
    // The button is tapped once the page has stopped sliding in.
    await page.locator('.sliding').waitFor({ state: 'detached' })
    await page.getByLabel('返回').click()
    await title.getByText('销售出库', { exact: true }).waitFor()
  }
  const tick = (i: number) => cards(page).nth(i).locator('.tick').click()

  await cards(page).nth(4).waitFor()
  const titles = await cards(page).locator('.title').allTextContents()
  // The rows are ticked out of order on purpose. The fifth belongs to another customer and is
  // turned down, which leaves two, and they are handed over in the order of the list: row 0 before
  // row 1.
  await tick(1)
  await tick(0)
  await tick(4)
  await page.getByText('不能同时选择不同客户的订单').waitFor()
  await page.getByText('已选择 2 项').waitFor()
  await tap(page, '出库')
  await back()
  const { arr } = await written('dingdan')
  expect(arr.map((row: { SalesOrderEntryMaterialName: string }) => row.SalesOrderEntryMaterialName)).toEqual(
    titles.slice(0, 2).map((title) => title.trim().split(' ')[0]),
  )
  await page.getByText('已选择 0 项').waitFor()

  await page.getByRole('tab', { name: '已出库' }).click()
  await tick(0)
  await tap(page, '退货')
  await back()
  expect([await written('current'), (await written('dingdan')).arr.length]).toEqual([2, 1])
  await cards(page).first().getByLabel('更多').click()
  await back()
  // This time nothing was written under current. Had the 2 of the return stayed among the copies,
  // it would show up here.
  expect([await written('current'), (await written('dingdan')).arr.length]).toEqual([null, 1])

  await page.getByRole('tab', { name: '待出库' }).click()
  await cards(page).first().getByLabel('更多').click()
  await page.waitForURL(/sales\/manage\/detail\?id=/)
  const order = await written('dingdan')
  expect(page.url()).toContain(`?id=${order.SalesOrderId}`)
})
