import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { base, openApp } from './app'
import { back, tap } from './document'
import { ask, loggedIn, loseAnswer, next } from './session'

const center = '/pagesA/flowcenter/mywork/list'
const transfer = '/pagesA/flowcenter/transfer'
const erp = 'erp/main/api/api'

const title = (page: Page, text: string) =>
  page.getByRole('heading', { name: text, exact: true, level: 1 }).waitFor()
/**
 * The hash holds the route and its query, so equal places mean the same page with the same
 * parameters.
 */
const place = (page: Page) => new URL(page.url()).hash
const tab = (page: Page, text: string) => page.getByRole('tab').filter({ hasText: text })

/** Has the maker submit a count bill, and gives its number. */
async function submitBill(): Promise<string> {
  const { uToken: token } = await loggedIn()
  const keyword = encodeURIComponent('{"StockBill_Type":"600200","StockBill_Status":["10000","11300"]}')
  const { Data } = await ask(`${erp}/PSIInventory/StockBill/GetList?keyword=${keyword}`, { token })
  // Takes the first bill that matches; an empty list throws here. The edit below moves it to
  // 11100, which the keyword doesn't ask for, so a later call picks another bill.
  const [{ F_Id, StockBill_Name }] = Data.list
  const body = { F_Id, StockBill_Status: '11100' }
  expect((await ask(`${erp}/PSIInventory/StockBill/Edit`, { token, body })).Succeed).toBe(true)
  return StockBill_Name
}

test('work opens alike from the list, its message and its notification; a broken one lands on the workbench', async () => {
  const number = await submitBill()
  const storage = await loggedIn('13800000002')
  const page = await openApp({ storage, address: center })
  await page.locator('.info-card', { hasText: number }).click()
  await title(page, '库存盘点 - 详情')
  const document = place(page)

  // the message about it, and what a notification would carry
  const { Data: talks } = await ask('dc/user/server/api/Talk/GetAll', { token: storage.uToken })
  const { code, interactiveData } = JSON.parse(talks[0].Talk_Context)
  // Makes sure that the newest talk is about the bill just submitted, since its data serves for
  // the notifications below.
  expect([code, interactiveData.OrderAudit_OrderName]).toEqual([101, number])
  const inMessages = await openApp({ storage, address: '/pages/message/list' })
  await inMessages.locator('.group', { hasText: number }).click()
  await inMessages.locator('.talks p', { hasText: number }).click()
  await title(inMessages, '库存盘点 - 详情')
  expect(place(inMessages)).toBe(document)

  // Encoded, because the quotes and any & in the JSON would otherwise break up the query.
  const notified = (data: string) => `${transfer}?data=${encodeURIComponent(data)}`
  const landed = await openApp({ storage, address: notified(JSON.stringify(interactiveData)) })
  await title(landed, '库存盘点 - 详情')
  expect(place(landed)).toBe(document)
  // This page was opened right at the notification's address, with no page of the app before it.
  // Going back must lead to the workbench all the same.
  await back(landed)
  await landed.getByText('审批中心').waitFor()

  // others arrive while the app runs
  const arrive = (data: string) =>
    landed.evaluate((address) => void (location.hash = address), notified(data))
  await arrive(JSON.stringify({ ...interactiveData, OrderType: 'Call' }))
  await title(landed, '异常处理')
  // Not valid JSON: parsing it fails, and the app has to fall back to the workbench instead of
  // staying where it was.
  await arrive('{')
  await landed.getByText('审批中心').waitFor()
})

test('decided work has left the list, and the number of what waits is right', async () => {
  const number = await submitBill()
  const storage = await loggedIn('13800000002')
  // Read after the bill was submitted, so the number includes it. If it is 5, the tab has to show
  // 5 now and 4 once the bill is approved.
  const { Data: waiting } = await ask(`${erp}/Audit/OrderAudit/GetWorkCount`, { token: storage.uToken })
  const page = await openApp({ storage, address: center })
  const work = page.locator('.info-card', { hasText: number })
  await tab(page, `待办工作${waiting}`).waitFor()
  await work.click()
  await tap(page, '同意')
  await tap(page, '确定')
  await page.locator('.stamp', { hasText: '已审核' }).waitFor()
  await back(page)
  await tab(page, `待办工作${waiting - 1}`).waitFor()
  // The same locator serves for both tabs: the card has to leave this one and turn up under 办结工作.
  await work.waitFor({ state: 'detached' })
  await tab(page, '办结工作').click()
  await work.getByText('已审核').waitFor()

  await tap(page, '新建工作')
  const flow = page.locator('li', { hasText: '领料单' })
  await flow.getByRole('button', { name: '快速新建' }).click()
  await page.getByText('选择领料部门').waitFor()
})

test('the app lends its login to the print page; each print is counted before the viewer gets the data', async () => {
  const storage = await loggedIn()
  const keyword = encodeURIComponent('{"SalesOrder_Status":"11500"}')
  const { Data } = await ask(`${erp}/PSISales/SalesOrder/GetList?keyword=${keyword}`, {
    token: storage.uToken,
  })
  const [{ F_Id: id, SalesOrder_Name: number }] = Data.list
  // The %26 is an & inside the name. If it were decoded too early on the way to the viewer, the
  // name would end after 一; the check of #BookName below expects 一&二.
  const address = `/pagesA/select/selectprint/selectprint?type=SalesOrder&id=${id}&curBookName=%E4%B8%80%26%E4%BA%8C`

  // the installed app shows the web client
  const app = await openApp({ storage })
  await app.addInitScript(() => {
    // Init scripts run in frames, too. Without this line the web client inside the iframe would
    // also take itself for the installed app.
    if (window !== window.parent) return
    Object.assign(window, {
      platform: { system: { installed: true } },
      settings: { webApp: 'http://localhost:9/' },
    })
  })
  // An init script takes effect at the next load.
  await app.reload()
  await app.evaluate((address) => (location.hash = address), address)
  const shown = (await app.locator('iframe').getAttribute('src'))!
  expect(shown.startsWith('http://localhost:9/#/')).toBe(true)

  // Opened without a stored login, so what this page can do rests on the login handed over in the
  // address.
  const page = await openApp({ address: shown.split('#')[1] })
  const confirm = page.getByRole('button', { name: '确定' })
  await confirm.waitFor()
  expect(await page.getByRole('heading', { name: '选择打印模板', level: 1 }).count()).toBe(0)
  // The login must not stay behind in the address, the history or the storage once the page has
  // taken it.
  const traces = await page.evaluate(() => location.href + JSON.stringify([history.state, localStorage]))
  expect(traces).not.toContain(storage.uToken)

  await page.getByText('DY001(').click()
  await tap(page, 'DY002(销售订单 三联 & 无价格)')
  await next('SalesOrder/Print', 'refuse', { message: '打印次数已用完' })
  await confirm.click()
  await page.getByText('打印次数已用完').waitFor()
  await loseAnswer(page, 'SalesOrder/Print')
  await confirm.click()
  await page.getByText('网络超时').waitFor()
  // the viewer answers with a file, and the page stays
  const headers = { 'Content-Disposition': 'attachment; filename=order.pdf' }
  await page.route('**/MobileViewer', (route) => route.fulfill({ headers, body: 'pdf' }), { times: 1 })
  // Listens before the click, as the download could otherwise start unnoticed.
  const file = page.waitForEvent('download')
  await confirm.click()
  await file
  await confirm.click()
  await page.getByText('打印预览').waitFor()
  expect(await page.locator('#BookName').textContent()).toBe('一&二')
  const printed = JSON.parse((await page.locator('#Json').textContent())!)
  expect(printed).toMatchObject({ F_Id: id, SalesOrder_Name: number })

  const log: { address: string; body?: { F_Id?: string } }[] = await ask('stand-in/log')
  expect(log.filter((entry) => entry.address.includes(storage.uToken))).toEqual([])
  const { Data: stored } = await ask(`${erp}/PSISales/SalesOrder/GetSalesOrderData?SalesOrderId=${id}`, {
    token: storage.uToken,
  })
  // 确定 was clicked four times: refused, answer lost, file downloaded, preview shown. The stored
  // count has to be 1 nevertheless.
  expect(stored.SalesOrder_PrintCount).toBe(1)
  expect(page.url()).toBe(`${base}erp/main/printserver/home/MobileViewer`)
})
