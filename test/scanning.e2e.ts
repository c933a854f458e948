import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { loggedIn, next } from './session'

// Each label is typed as a hand scanner does: in a moment, wherever the focus is.
const scan = async (page: Page, ...labels: string[]) => {
  for (const label of labels) {
    await page.keyboard.type(label)
    await page.keyboard.press('Enter')
  }
}
const tap = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).locator('visible=true').last().click()
const cards = (page: Page) => page.locator('.page:visible .info-card')
/** The boxes on the bill, in their order. */
const boxes = (page: Page) => async () =>
  (await cards(page).allTextContents()).map((text) => Number(/箱号(\d+)/.exec(text)?.[1]))
const decode = 'PSIBase/Decode/DecodeSource'

test('labels are scanned faster than the server answers, through a lost network and all that the page asks', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/scanCode/purchase/list' })
  const onBill = boxes(page)
  const box = (number: number) => `FL-0006+R9+${number}`
  const toast = (text: string) => page.locator('.van-toast', { hasText: text }).waitFor()
  await page.getByPlaceholder('搜索采购单据号').waitFor()

  // a box twice, nothing that the server knows, and goods of another supplier
  await next(decode, 'delay', { ms: 300, times: 8 })
  await scan(page, box(1), box(2), box(2), '?', 'FL-0003+R9', box(3), box(4), box(5))
  for (const reason of ['已有相同箱号2,不可重复扫码', '暂无数据', '请入库相同供应商的物料'])
    await toast(reason)
  await expect.poll(onBill).toEqual([1, 2, 3, 4, 5])

  await page.context().setOffline(true)
  await scan(page, box(6), box(7), box(8))
  await page.getByText('3 个标签未处理').waitFor()
  await tap(page, '提交入库')
  await page.getByText('还有 3 个标签未处理').waitFor()
  await page.context().setOffline(false)
  await page.getByText('点击重试').click()
  await expect.poll(onBill).toEqual([1, 2, 3, 4, 5, 6, 7, 8])

  // whatever was tapped last, the next label counts, and no scan presses a button
  const left: (() => Promise<unknown>)[] = [
    async () => {
      await page.getByLabel('修改').first().click()
      await page.getByLabel('数量').fill('2')
      await tap(page, '确定')
    },
    async () => {
      await page.getByLabel('删除').last().click()
      await tap(page, '确定')
    },
    async () => {
      await page.getByLabel('设置').click()
      await tap(page, '提交设置')
    },
    async () => {
      await tap(page, '部门')
      await tap(page, '06 仓储部')
      await page.getByPlaceholder('搜索采购单据号').waitFor()
    },
    async () => {
      await page.getByLabel('扫码').click()
      await page.getByRole('dialog', { name: '扫码' }).getByLabel('返回').click()
    },
    async () => {
      await tap(page, '提交入库')
      await page.getByText('确定要提交吗？').waitFor()
      await scan(page, box(20))
      await tap(page, '取消')
    },
  ]
  for (const [i, leave] of left.entries()) {
    await leave()
    await scan(page, box(10 + i))
    await expect.poll(async () => (await onBill()).at(-1)).toBe(10 + i)
  }
  expect(await onBill()).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 11, 12, 13, 14, 20, 15])
})
