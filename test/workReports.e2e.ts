/*
 * Passes pieces of one work order through three processes, reported by two users on two open
 * pages. The steps build on each other: the batch and the 17 good pieces of the first report are
 * what both users then try to take on. Double clicks, a rival report and a lost answer must not
 * book anything twice.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { row, tap } from './document'
import { loggedIn, rows } from './session'

/**
 * Other cards can carry the name of the process as well; 配比数 singles out the cards wanted here.
 */
const process = (page: Page, name: string) =>
  page.locator('.info-card:visible', { hasText: name }).filter({ hasText: '配比数' })
const field = (page: Page, label: string) => page.getByRole('textbox', { name: label, exact: true })
/** 接收数 is the last of its figures. */
const received = (page: Page, name: string, count: string) =>
  expect
    .poll(async () => (await process(page, name).locator('.cells').innerText()).endsWith(count))
    .toBe(true)

/** Reports that take on the pieces of the latest report of the process before. */
async function takeOn(page: Page, name: string, earlier: string) {
  await process(page, name).getByText('报工').click()
  await row(page, '上道工序').click()
  await page.getByText(earlier).filter({ visible: true }).first().click()
}

test('good pieces go on to the next process once, whoever reports them and however often he taps', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/manufacture/processreport/list' })
  await page.locator('.search-bar input').fill('SC2404-050')
  await page.keyboard.press('Enter')
  await page.getByText('总计 1 条工单').waitFor()
  const strip = page.locator('.info-card', { hasText: 'SC2404-050-1' }).getByLabel('工序汇报')
  await strip.getByText('67%').waitFor()
  await strip.click()

  await process(page, '数控车').getByText('报工').click()
  await expect.poll(() => field(page, '实做数').inputValue()).toBe('20')
  await field(page, '不良品数').fill('3')
  await field(page, '本道批号').fill('B-77')
  // The form offered 20 pieces, and 3 of them are bad: 20 - 3 = 17.
  expect(await field(page, '良品数').inputValue()).toBe('17')
  await page.getByText('提交', { exact: true }).dblclick()
  await received(page, '数控车', '60')
  const reports = (filter: object) => rows('Manufacture/ReportEntry/GetList', filter, storage.uToken)
  expect(await reports({ ReportEntry_BatchNo: 'B-77' })).toHaveLength(1)

  const address = page.url().split('#')[1]
  const other = await openApp({ storage: await loggedIn('13800000002'), address })
  // Both forms are filled before either is sent, so both offer the same 17 pieces. The first to
  // submit gets them; the other is refused with 0 left and keeps its note.
  for (const phone of [page, other]) {
    await takeOn(phone, '铣削', 'P020-数控车')
    await expect.poll(() => field(phone, '良品数').inputValue()).toBe('17')
    expect(await field(phone, '本道批号').inputValue()).toBe('B-77')
  }
  await field(other, '备注').fill('夜班')
  await tap(page, '提交')
  await received(page, '铣削', '37')
  await tap(other, '提交')
  await other.getByText('只剩 0，不能超出').waitFor()
  expect(await field(other, '备注').inputValue()).toBe('夜班')
  await other.goBack()

  // the server has it, but nobody knows
  await other.route(
    '**/Report/Add',
    async (route) => {
      // The request reaches the server and is carried out before the page sees it fail. Aborting
      // without this fetch would lose the report itself.
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  await process(other, '去毛刺').getByText('报工').click()
  await field(other, '实做数').fill('5')
  await tap(other, '提交')
  await other.getByText('网络超时').waitFor()
  expect(await field(other, '实做数').inputValue()).toBe('5')
  await tap(other, '提交')
  await other.getByText('可能已经保存').waitFor()
  await tap(other, '取消')
  await other.goBack()
  // The 5 pieces are booked once: the question was answered with 取消, so the second attempt added
  // nothing.
  await received(other, '去毛刺', '5')

  await page.goBack()
  await strip.getByText('100%').nth(1).waitFor()
})
