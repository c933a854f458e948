/*
 * Checks one user's message list in the browser against what the server returns from Talk/GetAll.
 * The counts are taken before the page opens; then one message is read through its link and one is
 * deleted, so the badge on the tab has to end two lower. The steps work on the same messages and
 * depend on their order.
 */
import { expect, test } from 'vitest'
import { openApp } from './app'
import { ask, loggedIn, next } from './session'

test('a message opens its document; what was read and deleted is gone from the tab', async () => {
  const storage = await loggedIn('13800000002')
  const talks = async () =>
    (await ask('dc/user/server/api/Talk/GetAll', { token: storage.uToken })).Data as { Talk_Done: boolean }[]
  const unread = async () => (await talks()).filter((talk) => !talk.Talk_Done).length
  const [count, total] = [await unread(), (await talks()).length]

  const page = await openApp({ storage, address: '/pages/message/list' })
  const group = page.locator('.group', { hasText: '陈雨' })
  const badge = page.locator('.host-tabs .van-badge')
  const back = () => page.getByLabel('返回').click()
  await expect.poll(() => badge.textContent()).toBe(String(count))
  await group.click()

  const orders = page.locator('.talk', { hasText: '销售订单' })
  await orders.first().locator('p').click()
  await page.waitForURL(/sales\/manage\/detail\?id=[\w-]{36}$/)
  await back()
  await expect.poll(() => orders.first().getByLabel('未读').count()).toBe(0)

  // a long press leads to the deletion of several; back ends that first, and the first try is refused
  await page.reload()
  const pressLong = async () => {
    const { x, y } = (await orders.last().boundingBox())!
    await page.mouse.move(x + 100, y + 30)
    await page.mouse.down()
    // The button stays down until the deletion mode shows, because an earlier release would be a
    // plain click.
    await page.getByText('批量删除').waitFor()
    await page.mouse.up()
  }
  await orders.last().waitFor()
  await pressLong()
  await page.goBack()
  await page.getByText('批量删除').waitFor({ state: 'detached' })
  await pressLong()
  await orders.last().locator('p').click()
  await next('Talk/RemoveBatch', 'refuse', { message: '消息正在归档' })
  // The refused round must leave the deletion mode open for a second try. The empty text stands
  // for the round that succeeds and closes it.
  for (const text of ['消息正在归档', '']) {
    await page.getByText('批量删除').click()
    await page.getByText('确定', { exact: true }).last().click()
    if (text) await page.getByText(text).waitFor()
    else await page.getByText('批量删除').waitFor({ state: 'detached' })
  }
  expect([await orders.count(), (await talks()).length]).toEqual([1, total - 1])

  await back()
  await expect.poll(() => badge.textContent()).toBe(String(await unread()))
  // One unread message was opened and another deleted: with 5 unread at the start, 3 are left.
  expect(await unread()).toBe(count - 2)
})
