/*
 * Follows a check plan from draft to approval and on to a check made from it, then a scanned
 * address to the machine it belongs to or gets tied to. Both tests work through the page and
 * afterwards read the server's rows, which shows a document stored twice or a change whose answer
 * was lost. Table rows are added one at a time, so a row is filled before the next is inserted
 * below it.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Row } from '../src/utils/records'
import { openApp } from './app'
import { back, choose, fromMenu, row, stamp, tap } from './document'
import { loggedIn, loseAnswer, next, rows } from './session'

const lines = (page: Page) => page.locator('.list-part [role=row]:visible')
async function typeInto(page: Page, line: number, texts: string[]) {
  // Fills the boxes of a row from the left and leaves the rest alone: a single text goes into the
  // first box.
  for (const [i, text] of texts.entries()) await lines(page).nth(line).getByRole('textbox').nth(i).fill(text)
}

test('what is to be checked on a machine is written down once; each check confirms it', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/check/spotcheck/list' })
  const first = page.locator('.info-card:visible').first()
  await tap(page, '新增点检计划')
  await row(page, '点检计划').getByRole('textbox').fill('磨床周检')
  const items = ['油位', '皮带', '急停']
  for (const [i, item] of items.entries()) {
    await typeInto(page, i, [item, '正常', '每周'])
    await lines(page).nth(i).getByText('请选择').click()
    // Rows filled earlier show the same name, so the last visible one is taken as the picker's.
    // The wait after it makes sure that the choice has reached this row.
    await page.getByText('孙大勇').filter({ visible: true }).last().click()
    await lines(page).nth(i).getByText('孙大勇').waitFor()
    await lines(page).nth(i).getByLabel('插入一行').click()
  }
  await fromMenu(page, '暂存')
  await stamp(page, '已暂存')
  await page.reload()
  await lines(page).nth(3).waitFor()
  // Three filled rows and the empty one from the last insert. A draft keeps the empty row; the
  // submit below drops it.
  expect(await lines(page).count()).toBe(4)
  await tap(page, '提交')
  await stamp(page, '已审核')
  expect(await lines(page).allTextContents()).toEqual(items.map((item) => `${item}正常每周孙大勇0`))
  await back(page)
  await first.getByText('磨床周检').waitFor()
  await first.getByText('已审核').waitFor()

  await first.getByText('+ 点检').click()
  await lines(page).first().waitFor()
  const number = await row(page, '点检编号').getByRole('textbox').inputValue()
  await lines(page).nth(0).getByText('确认', { exact: true }).click()
  await lines(page).nth(1).getByText('确认', { exact: true }).click()
  // Takes back the first of two confirmations. The row inserted next gets index 1 and pushes the
  // confirmed one to index 2, so its mark has to move along with it.
  await lines(page).nth(0).getByText('取消').click()
  await lines(page).nth(0).getByLabel('插入一行').click()
  await typeInto(page, 1, ['冷却液'])
  await choose(page, '点检人', '王强')
  await next('Check/Add', 'refuse', { message: '没有权限' })
  await tap(page, '提交')
  await page.getByText('没有权限').waitFor()
  // The refused submit leaves the form open for another try. This one is a double click, and the
  // server may still have just one check under the number afterwards.
  await page.getByText('提交', { exact: true }).last().dblclick()
  await stamp(page, '已审核')
  expect(await lines(page).allTextContents()).toEqual([
    '油位正常待确认0',
    '冷却液0待确认0',
    '皮带正常已确认0',
    '急停正常待确认0',
  ])
  await back(page)
  await tap(page, '点检单')
  await first.getByText(number).waitFor()
  expect(await rows('Manufacture/Check/GetList', { Check_Name: number }, storage.uToken)).toHaveLength(1)

  await first.click()
  await fromMenu(page, '反审核')
  await tap(page, '确定')
  await stamp(page, '已暂存')
  await row(page, '设备编号').getByRole('textbox').fill('MC-09')
  await fromMenu(page, '暂存')
  await page.getByText('暂存成功').waitFor()
  await fromMenu(page, '删除')
  await tap(page, '确定')
  // The list has to be back first, as a count of 0 would also hold on a page that shows nothing
  // yet.
  await first.waitFor()
  await expect.poll(() => page.getByText(number).count()).toBe(0)
})

test('a scanned address opens its machine, or is tied to one once it is known to be free', async () => {
  const storage = await loggedIn()
  const address = (id: string) =>
    `/pagesA/devices/devicestatusacquisition/detail?q=${encodeURIComponent(`https://host/d?v=2&id=${id}?v=3`)}`
  const known = await openApp({ storage, address: address('10.0.8.12') })
  await known.getByText('JC-02').waitFor()
  const running = known.locator('dl > :first-child dd')
  const today = await running.textContent()
  await known.getByText('上一天').click()
  await expect.poll(() => running.textContent()).not.toBe(today)
  // A different text could still be an empty day, so zero hours are ruled out as well.
  expect(await running.textContent()).not.toBe('0.00h')

  await next('GetEntityByAddress', 'refuse', { message: '服务繁忙' })
  const page = await openApp({ storage, address: address('10.0.9.99') })
  await page.getByText('服务繁忙').waitFor()
  // As long as the lookup has failed, the address may belong to a machine, so no binding is
  // offered.
  expect(await page.getByText('绑定').count()).toBe(0)
  await tap(page, '重新加载')
  await page.getByText('未绑定设备4台').waitFor()
  const bind = page.getByRole('button', { name: '绑定' })
  expect(await bind.isDisabled()).toBe(true)
  await page.getByText('BZ-01').click()

  // the server has it, but nobody knows
  await loseAnswer(page, 'Station/Edit')
  await bind.click()
  await page.getByText('确定要绑定BZ-01 自动打包机吗？').waitFor()
  await tap(page, '确定')
  await page.getByText('运行情况').waitFor()
  // Read without a filter, so a second machine tied to the same address would show up too.
  const bound = await rows('PSIBase/Station/GetList', {}, storage.uToken)
  expect(
    bound
      .filter(({ Station_Address }: Row) => Station_Address === '10.0.9.99')
      .map((row) => row.Station_Name),
  ).toEqual(['BZ-01'])
})
