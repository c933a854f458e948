/*
 * Drives the sales, purchase and production lists in a browser and checks what they show, what
 * they request and which rows they pass on. Tables of expected requests are walked in click order,
 * and asked reads the server's log from where the last call stopped. That position is shared by
 * the tests, so a test calls asked once to drop older entries before it compares. Ticked rows are
 * followed through localStorage to the page that takes them over.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { base, openApp } from './app'
import { button, listed, search } from './document'
import type { Row } from '../src/utils/records'
import { ask, loggedIn, rows } from './session'

/**
 * The sv locale writes year-month-day. The zone is fixed because at 17:00 UTC the Shanghai date is
 * already the next one, and a runner elsewhere would expect another day.
 */
const day = (back: number) =>
  new Date(Date.now() - back * 86_400_000).toLocaleDateString('sv', { timeZone: 'Asia/Shanghai' })
/** Also those that are dated ahead. */
const lastDays = [day(30), '2099-12-31']
const cards = (page: Page) => page.locator('.info-card')

let seen = 0
/** What the lists have asked since the last time: action, parameter, filter and sorting. */
async function asked() {
  const log: { address: string; body?: Record<string, string> }[] = await ask('stand-in/log')
  const isFirstPage = /pageSize"?[=:](5|10)\D+pageIndex"?[=:]1/i
  // Takes a page size of 5 or 10 followed by page index 1, as pageSize=10&pageIndex=1 or as JSON.
  // A size of 50 fails, since \D+ allows no further digit there.
  const lists = log
    .slice(seen)
    .filter(({ address, body }) => isFirstPage.test(address + JSON.stringify(body)))
  // Moves past the whole log, also past requests filtered out above, so they cannot turn up in a
  // later call.
  seen = log.length
  return lists.map(({ address, body }) => {
    const { pathname, searchParams: query } = new URL(address, 'http://host')
    // The filter is the first entry of the query, or of the body when the query is empty, and must
    // be JSON text.
    const [[parameter, filter]] = [...query, ...Object.entries(body ?? {})] as [[string, string]]
    if (body && query.size) expect(body).toEqual({ [parameter]: filter, pagi: {} })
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
 * Serialised here and again within the settings, so it takes two parses to read. The ampersand in
 * A&B would cut the filter short in an address without encoding, and asked could not parse the
 * rest.
 */
const config = JSON.stringify(scheme)
const userSearchSettings = JSON.stringify({
  'QueryScheme-WaitOutPut': { id: 'v1', config },
  'QuerySchemeInUse-WaitOutPut': { id: 'v2', config },
})

/**
 * Rows go by position, so one that names its parameter but no sorting needs an undefined in
 * between. Left out, they mean no SortKey and the parameter keyword.
 */
type Lists = [choice: string, action: string, filter: object, sorts?: string, parameter?: string][]
/**
 * The order is that of the clicks, beginning with what the menu opens. Filters are compared in
 * full except for 待出库, where objectContaining leaves room for further fields. Types count too: the
 * status is the number 11500 here, but text for the purchases.
 */
const sales: Lists = [
  ['订单', 'QryList', { SalesOrder_DateTime: lastDays }],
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
const purchases: Lists = [
  [
    '全部订单',
    'GetListContainsMaterial',
    { PurchaseOrderDateTime: ['2023-01-01', '2099-12-31'], CurrentTab: 'All' },
  ],
  [
    '待入库',
    'GetListContainsMaterial',
    { PurchaseOrderType: '586B22C1-24DF-4557-BD4E-31AC6A7C0C44', CurrentTab: 'UnReceived' },
  ],
  ['已入库', 'GetListContainsMaterial', { StockBill_Type: '200200' }],
  [
    '未对账',
    'GetUnInvoiceListContainsMaterial',
    { StockBill_Type: ['500200', '200200', '500300'], StockBill_Status: '11500' },
    undefined,
    'keyWord',
  ],
  ['已对账', 'GetInvoiceList', { hideSettledRows: true }],
]
/**
 * Compared as text, so the order of the keys and the empty entries matter.
 */
const byDateAndNumber =
  '{"Assign_DateTime":"DESC","Assign_Name":"DESC","AssignProduct_Deadline":"","AssignProductSalseOrder_Deadline":""}'
const production: Lists = [
  ['全部订单', 'GetListContainsMaterial', { CurrentTab: 'All' }, byDateAndNumber],
  [
    '材料计划',
    'GetListContainsMaterial',
    { CurrentTab: 'PlanStoreIssue', ExcludeInventory: false, ExcludeReqQty: false },
  ],
  [
    '待发料',
    'GetListContainsMaterial',
    { CurrentTab: 'WaitStoreIssue', ShowNotDone: true, HasPlanDate: false },
  ],
  ['已发料', 'GetListContainsMaterial', { StockBill_Type: '400100' }, undefined, 'keyWord'],
  ['待入库', 'GetListContainsMaterial', { CurrentTab: 'WaitInPut' }],
  [
    '已入库',
    'GetListContainsMaterial',
    { StockBill_Type: '400200', hideServiceOriented: true },
    undefined,
    'keyWord',
  ],
]

test.each([
  ['销售订单', sales],
  ['采购订单', purchases],
  ['生产订单', production],
])('each tab and mode of %s opens with one request of its own', async (menu, lists) => {
  const page = await openApp({ storage: { ...(await loggedIn()), userSearchSettings } })
  await asked()
  await button(page, menu)
  for (const [i, [choice, action, filter, sorts = null, parameter = 'keyword']] of lists.entries()) {
    if (i) await page.getByText(choice, { exact: true }).first().click()
    // The fifth card shows that the list has loaded before the log is read. Comparing with an
    // array of one also fails when a tab asks twice.
    await cards(page).nth(4).waitFor()
    expect(await asked(), choice).toEqual([[action, parameter, filter, sorts]])
  }

  // what was opened before is still there
  await page.getByRole('tab').nth(2).click()
  await cards(page).nth(4).waitFor()
  expect(await asked()).toEqual([])
})

test('whoever takes a filter off still sees the orders that come later', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/purchase/manage/list' })
  await search(page, 'YL-0003')
  await asked()
  await page.locator('.total-text button', { hasText: 'YL-0003' }).click()
  await listed(page, 'YL-0001').first().waitFor()
  // Exactly one request may follow, with the default range up to 2099-12-31. A range ending today
  // would hide orders dated later.
  expect((await asked()).map(([, , filter]) => filter)).toEqual([purchases[0]![2]])
})

type Step = [tab: string, button: string, handsOver: string[]]
/**
 * ticked and other are card positions from 0: ticked are two rows that may go together, other
 * belongs to another partner. ticked runs downwards, so the result shows whether rows follow the
 * list or the clicks. Without conflict, mixing partners is not tried.
 */
const hubs = [
  {
    title: '销售出库',
    address: '/pagesA/sales/manage/list?type=1',
    tabs: ['待出库', '已出库'],
    ticked: [1, 0],
    other: 4,
    conflict: '不能同时选择不同客户的订单',
    steps: [
      ['待出库', '出库', ['dingdan']],
      ['已出库', '退货', ['current', 'dingdan']],
    ] as Step[],
    open: (card: Locator) => card.getByLabel('更多').click(),
    order: 'SalesOrder',
  },
  {
    title: '采购入库',
    address: '/pagesA/purchase/manage/list?type=1',
    tabs: ['全部订单', '待入库', '已入库', '未对账', '已对账'],
    ticked: [2, 1],
    other: 0,
    conflict: '不能同时选择不同供应商的订单',
    steps: [
      ['待入库', '勾选入库', ['dingdan']],
      ['已入库', '勾选退货', ['current', 'dingdan']],
      ['未对账', '勾选对账', ['unInvoiceList']],
    ] as Step[],
    open: (card: Locator) => card.getByText('物料名称').click(),
    order: 'PurchaseOrder',
  },
  {
    title: '产品入库',
    address: '/pagesA/manufacture/manage/list?type=1',
    tabs: ['待入库', '已入库'],
    ticked: [2, 0],
    steps: [
      ['待入库', '勾选入库', ['productInStock']],
      ['已入库', '快速退货', ['productOutStock']],
    ] as Step[],
    open: (card: Locator) => card.getByLabel('更多').click(),
    order: 'Assign',
    key: 'manageOrder',
    material: 'AssignProductMaterialName',
  },
]

test.each(hubs)(
  '$title: ticked rows of one partner start the next document, and a row opens its own',
  async ({
    title,
    address,
    tabs,
    ticked,
    other,
    conflict,
    steps,
    open,
    order,
    key = 'dingdan',
    material = `${order}EntryMaterialName`,
  }) => {
    const page = await openApp({ storage: await loggedIn(), address })
    await page.locator('.host-title h1').getByText(title).waitFor()
    expect(await page.getByRole('tab').filter({ visible: true }).allTextContents()).toEqual(tabs)
    await cards(page).nth(4).waitFor()
    // Read before the ticking, to know which material belongs to which position.
    const materials = (await cards(page).allTextContents()).map((text) => /[A-Z]{2}-\d{4}/.exec(text)![0])

    // the pages behind the list take away what they find
    await page.evaluate(() => {
      // The original is still called, so the app stores as usual, while a copy goes to the body's
      // data attributes, where removal from storage does not reach it. Both last as long as the
      // document, so the test must not reload from here on.
      const { setItem } = localStorage
      Storage.prototype.setItem = function (key, value) {
        document.body.dataset[key.replace('varnolt:', '')] = value
        setItem.call(this, key, value)
      }
    })
    /** What the page that has opened found; it is left then. */
    const handedOver = async () => {
      await page.waitForURL(/(store|detail)\b/)
      await page.locator('.sliding').waitFor({ state: 'detached' })
      // Copies the notes and deletes them in one step, so the next call finds just its own.
      const written = await page.evaluate(() => {
        const written = { ...document.body.dataset }
        for (const key in written) delete document.body.dataset[key]
        const handOffs = /^(dingdan|current|unInvoiceList|manageOrder|product(In|Out)Stock)$/
        return Object.entries(written).filter(([key]) => handOffs.test(key))
      })
      const address = page.url()
      await page.getByLabel('返回').click()
      await page.locator('.host-title h1').getByText(title, { exact: true }).waitFor()
      const found = Object.fromEntries(written.map(([key, text]) => [key, JSON.parse(text!)]))
      // The rows are JSON within JSON, so after one parse their value is still text; other entries
      // are skipped. What comes out is an array, an object with the rows in arr, or the single row
      // of an opened card.
      const row = JSON.parse(Object.values(found).find((value) => typeof value === 'string')!)
      return { address, keys: Object.keys(found), row, rows: row.arr ?? row }
    }
    const tick = (i: number) => cards(page).nth(i).locator('.tick').click()

    for (const i of ticked) await tick(i)
    if (conflict) {
      await tick(other)
      await page.getByText(conflict).waitFor()
    }
    await page.getByText('已选择 2 项').waitFor()
    for (const [i, [tab, action, keys]] of steps.entries()) {
      await page.getByRole('tab', { name: tab }).click()
      // With nothing ticked, a click on the counter must meet the same refusal and leave nothing
      // selected, because the single tick that follows has to hand over exactly one row.
      if (i && conflict) {
        await page.getByText('已选择 0 项').click()
        await page.getByText(conflict).waitFor()
      }
      if (i) await tick(0)
      await button(page, action)
      const found = await handedOver()
      expect([found.keys, found.rows.length]).toEqual([keys, i ? 1 : 2])
      // Rows come in list order: ticking 2, then 1 must yield the materials of cards 1 and 2.
      if (!i)
        expect(found.rows.map((row: Row) => row[material])).toEqual(
          ticked.toSorted().map((i) => materials[i]),
        )
      await page.getByText('已选择 0 项').waitFor()
    }

    // Opening a row writes key alone, whereas a selection on this tab of sales or purchases also
    // wrote current.
    await page.getByRole('tab', { name: steps[1]![0] }).click()
    await open(cards(page).first())
    expect((await handedOver()).keys).toEqual([key])
    await page.getByRole('tab', { name: steps[0]![0] }).click()
    await open(cards(page).first())
    const { address: opened, row } = await handedOver()
    expect(opened).toContain(`/manage/detail?id=${row[`${order}Id`]}`)
  },
)

test('only goods that were booked can be ticked to be returned, in every hub', async () => {
  const storage = await loggedIn()
  const token = storage.uToken
  const page = await openApp({ storage })
  for (const [address, tab, StockBill_Type] of [
    ['/pagesA/sales/manage/list?type=1', '已出库', '100100'],
    ['/pagesA/purchase/manage/list?type=1', '已入库', '200200'],
    ['/pagesA/inventory/materialOut/list', '已发料', '400100'],
    ['/pagesA/manufacture/manage/list?type=1', '已入库', '400200'],
  ] as const) {
    const approved = { StockBill_Type, StockBill_Status: '11500', StockBill_Returns: false }
    const [booked] = await rows('PSIInventory/StockBill/GetListContainsMaterial', approved, token)
    const bill = await ask(
      `erp/main/api/api/PSIInventory/StockBill/GetStockBillOrderData?StockBillId=${booked!.StockBillId}`,
      { token },
    )
    // The copy gives up its id and name and takes status 10000, so it differs from the booked bill
    // in being a draft. The name in the answer is used to find it.
    const draft = { ...bill.Data, F_Id: '', StockBill_Name: '', StockBill_Status: '10000' }
    const { Data } = await ask('erp/main/api/api/PSIInventory/StockBill/Add', { token, body: draft })
    await page.goto(`${base}#${address}`)
    await page.getByRole('tab', { name: tab }).click()
    // The draft is clicked first, then the booked bill. If both were accepted, the counter would
    // say 2.
    for (const bill of [Data.StockBill_Name, booked!.StockBillName])
      await listed(page, bill).first().locator('.tick').click()
    await page.getByText('已选择 1 项').filter({ visible: true }).waitFor()
  }
})
