/*
 * Checks how a paged list behaves in a running page: which requests it sends, which rows it shows,
 * and what survives a failed load or a visit to another page. Each test attaches a request watcher
 * before the list is first opened, then alternates a user's action with a wait and a comparison of
 * what was asked. Reading the watcher empties it, so a comparison covers just the requests since
 * the one before, and a bare call throws away those that don't matter.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { ask, loggedIn, logIn, next } from './session'

const cards = (page: Page) => page.locator('.info-card:visible')
const toEnd = (page: Page) =>
  page.locator('.page-scroll:visible').evaluate((scroller) => scroller.scrollTo(0, scroller.scrollHeight))

/** The requests of a list since the last look: its filter and the page. */
function watchRequests(page: Page, action: string) {
  const asked: [filter: unknown, page: number][] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    // The slash keeps out a longer action name that merely ends in the same letters.
    if (pathname.endsWith(`/${action}`))
      asked.push([JSON.parse(searchParams.get('keyword')!), Number(searchParams.get('pagi.pageIndex'))])
  })
  // splice(0) hands over what was collected and empties the very array the listener pushes into,
  // so a second call right after gives an empty list.
  return () => asked.splice(0)
}

test('a list is opened, searched, read to its last row, and keeps its rows when the network fails', async () => {
  const page = await openApp({ storage: await loggedIn() })
  const records = watchRequests(page, 'QryDetail')
  const sums = watchRequests(page, 'QryList')
  await page.getByText('上机时间').click()
  await cards(page).first().waitFor()
  expect(records()).toEqual([[{}, 1]])
  await page.getByRole('tab', { name: '工时汇总' }).click()
  await page.getByText('分钟').first().waitFor()
  await page.getByRole('tab', { name: '上下机记录' }).click()
  // Coming back to the first tab asks for nothing, as its rows are kept; the other tab has asked
  // once.
  expect([records(), sums()]).toEqual([[], [[{}, 1]]])

  // the drawer stays open under the selection page
  await page.getByLabel('筛选').click()
  await page.getByLabel('工序名称', { exact: true }).click()
  await page.locator('.picker-page').getByText('CNC 加工中心（四轴 & 五轴）').click()
  await expect.poll(records).toEqual([[{ AssignHour_ProcessNick: 'CNC 加工中心（四轴 & 五轴）' }, 1]])
  await page.getByRole('button', { name: '取消' }).click()
  await page.locator('.total-text button', { hasText: 'CNC 加工中心' }).click()
  await expect.poll(records).toEqual([[{}, 1]])

  // These characters have a meaning of their own in a URL or in JSON, so an exact match shows that
  // the text survives both encodings.
  const typed = `A&B #1+% "引号" '单'`
  await page.locator('.search-bar input').fill(typed)
  await page.keyboard.press('Enter')
  await page.getByText('暂无数据').waitFor()
  expect(records()).toEqual([[{ AssignHour_StationName: typed }, 1]])
  await page.getByLabel('清除', { exact: true }).click()
  await cards(page).first().waitFor()
  records()

  await next('QryDetail', 'refuse', { message: '查询超时，请缩小范围' })
  await toEnd(page)
  await page.getByText('查询超时，请缩小范围').waitFor()
  expect(await cards(page).count()).toBe(10)
  await page.context().setOffline(true)
  await page.getByText('加载失败，点击重试').click()
  await page.getByText('网络超时').waitFor()
  await page.context().setOffline(false)
  await page.getByText('加载失败，点击重试').click()
  // Pages bring ten rows and the last one three. Scrolling waits for the count, so that no page is
  // asked for before the one ahead of it is shown.
  for (const count of [20, 30, 40, 43]) {
    await expect.poll(() => cards(page).count()).toBe(count)
    await toEnd(page)
  }
  await page.getByText('已加载全部').waitFor()
  // Page 2 is asked for three times: refused, lost offline, then answered. A failed load must not
  // move the page number on.
  expect(records().map(([, index]) => index)).toEqual([2, 2, 2, 3, 4, 5])

  // while another page is open, one row goes and two come above what the finger is on
  await cards(page).nth(20).scrollIntoViewIfNeeded()
  const underFinger = () =>
    page.evaluate(() => document.elementFromPoint(180, 350)!.closest('.info-card')!.textContent)
  const text = await underFinger()
  // Later answers lose their first row and gain two with new ids, so 43 rows become 44 and the
  // card being read moves down one place.
  await page.route(/QryDetail/, async (route) => {
    const { Data, ...answer } = await (await route.fetch()).json()
    Data.list.splice(0, 1, { ...Data.list[0], rowId: 'new' }, { ...Data.list[0], rowId: 'newer' })
    await route.fulfill({ json: { ...answer, Data } })
  })
  await page.evaluate(() => {
    localStorage.setItem('varnolt:changeOrder', 'true')
    location.hash = '#/pages/account/settings'
  })
  await page.locator('.host-title h1', { hasText: '设置' }).waitFor()
  await page.goBack()
  await expect.poll(() => cards(page).count()).toBe(44)
  await expect.poll(underFinger).toBe(text)
  expect(records()).toEqual([[{}, 1]])
})

test('a list opens with the scheme in use, and begins anew after a change', async () => {
  const user = '13800000002'
  const { uToken: token } = await loggedIn(user)
  const page = await openApp()
  const asked = watchRequests(page, 'QryAssignProductInStock')
  async function open() {
    await logIn(page, user)
    await page.getByText('生产产出').click()
    await cards(page).first().waitFor()
  }
  await open()
  await page.locator('.total-text', { hasText: '总计(12)机加工车间' }).waitFor()
  expect(asked()).toEqual([[{ AssignProduct_Department: expect.any(String) }, 1]])
  await page.getByLabel('查询方案').click()
  await page.getByText('全部', { exact: true }).click()
  await page.getByText('总计(21)').waitFor()
  expect(asked()).toEqual([[{}, 1]])

  await toEnd(page)
  await expect.poll(() => cards(page).count()).toBe(12)
  asked()
  await cards(page).nth(8).locator('.link').click()
  await page.waitForURL(/manage\/detail/)
  await page.evaluate(() => localStorage.setItem('varnolt:changeOrder', 'true'))
  await page.goBack()
  await expect.poll(asked).toEqual([[{}, 1]])
  // Twelve cards were loaded before; after the change six are back, from page 1 alone.
  await expect.poll(() => cards(page).count()).toBe(6)

  // another device finds the choice
  await expect
    .poll(async () => {
      const { Data } = await ask(`erp/main/api/api/SystemManager/UserView/GetAll`, { token })
      return JSON.stringify(Data).includes('全部')
    })
    .toBe(true)
})
