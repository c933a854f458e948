/*
 * Follows one sales order through its life on the pages of three users: the maker writes, stores,
 * sends, withdraws and sends it again, the manager agrees, finance refuses, and after another
 * sending both agree. The order's number finds it in the lists, and its address is handed from the
 * manager's page to that of finance. Each step waits for the stamp or text that the last one
 * brings, as the next button depends on that state.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, card, choose, decide, fromMenu, row, stamp, tap } from './document'
import { loggedIn, next } from './session'

test('an order on the terms of its customer, written, withdrawn, refused by one approver and agreed by all', async () => {
  const maker = await openApp({ storage: await loggedIn(), address: '/pagesA/sales/manage/list' })
  const listed = maker.locator('.info-card')
  await listed.nth(4).waitFor()
  // The texts of the rows are kept, to see later that the new order has changed none of them.
  const before = await listed.allTextContents()
  await tap(maker, '新增')
  await row(maker, '业务员').getByText('陈雨').waitFor()
  await row(maker, '付款方式').getByText('月结').waitFor()
  const numbered = row(maker, '订单编号').locator('input')
  // The number comes into its field later than the page, so it is polled for before it is kept.
  await expect.poll(() => numbered.inputValue()).toMatch(/^XS/)
  const number = await numbered.inputValue()

  await tap(maker, '搜索并添加产品')
  const material = maker.getByRole('button', { name: '选择', exact: true }).first()
  await material.waitFor()
  await material.click()
  await maker.getByLabel('数量', { exact: true }).fill('3')
  await tap(maker, '确定')
  await card(maker).waitFor()
  const shownTotal = async () => Number((await card(maker).textContent())!.match(/税价合计([\d.,]+)/)![1])
  const total = await shownTotal()

  await choose(maker, '客户名称', '德国KUHLMANN')
  await row(maker, '币别').getByText('美元 (7.1385)').waitFor()
  await row(maker, '业务员').getByText('许佳宁').waitFor()
  // he pays less, and his level has a discount
  const own = total * 0.9 * 0.85
  // A total of 1000 becomes 765 by the two factors, which is 107.17 dollars at 7.1385. The euros
  // below come from the same 765 and make 98.76.
  expect(await shownTotal()).toBeCloseTo(own / 7.1385, 1)
  await row(maker, '币别').click()
  await tap(maker, '欧元')
  await tap(maker, '确认')
  await row(maker, '币别').getByText('欧元 (7.7462)').waitFor()
  expect(await shownTotal()).toBeCloseTo(own / 7.7462, 1)

  // each department where it was chosen
  await card(maker).getByLabel('修改').click()
  await choose(maker, '业务部门', '国内销售组')
  // The editor is closed without 确定, and yet the department must be kept when the order gets
  // another one.
  await maker.getByLabel('关闭').click()
  await choose(maker, '组织部门', '财务部')
  await card(maker).getByLabel('修改').click()
  await row(maker, '业务部门').getByText('国内销售组').waitFor()
  await tap(maker, '确定')

  const yesterday = dayjs().subtract(1, 'day').format('YYYY-MM-DD')
  await row(maker, '单据日期').click()
  // Year, month and day are the columns 0, 1 and 2. The event is sent to the option itself, so it
  // needn't be in view.
  for (const [i, part] of yesterday.split('-').entries())
    await maker.locator('.van-picker-column').nth(i).getByText(part).dispatchEvent('click')
  await tap(maker, '确认')
  await fromMenu(maker, '暂存')
  await stamp(maker, '已暂存')
  // a reload finds it
  expect(maker.url()).toMatch(/manage\/detail\?id=\w/)
  await back(maker)
  await listed.first().getByText(number).waitFor()
  // as far as they are drawn
  const others = (await listed.allTextContents()).slice(1)
  // The new order is left out of the comparison. At least three others must be drawn: with two,
  // three would be expected and the test would fail.
  expect(others).toEqual(before.slice(0, Math.max(others.length, 3)))

  await listed.first().click()
  await row(maker, '单据日期').getByText(yesterday).waitFor()
  // left before the answer has come
  await next('SalesOrder/Edit', 'delay', { ms: 700 })
  await tap(maker, '提交')
  await back(maker)
  // The answer arrives when the maker is back in the list, and has to be told there.
  await maker.getByText('销售订单：订单保存成功').waitFor()
  await listed.first().getByText('审核中').waitFor()
  await listed.first().click()
  await stamp(maker, '审核中')
  await fromMenu(maker, '撤回')
  await stamp(maker, '已暂存')
  await row(maker, '备注').click()
  // The remark has signs with a meaning in addresses, & and %, and must reach the manager
  // unchanged.
  await maker.getByRole('textbox').last().fill('报关资料随货 & 100% 全检')
  await tap(maker, '确定')
  await tap(maker, '提交')
  await stamp(maker, '审核中')

  const manager = await openApp({
    storage: await loggedIn('13800000002'),
    address: '/pagesA/sales/manage/list',
  })
  await manager.locator('.info-card', { hasText: number }).click()
  await row(manager, '备注').getByText('报关资料随货 & 100% 全检').waitFor()
  expect(await manager.getByLabel('删除').count()).toBe(0)
  // Without a role the row is no button, so an approver can't change the currency.
  expect(await row(manager, '币别').getAttribute('role')).toBeNull()
  await card(manager).getByLabel('更多').click()
  await row(manager, '业务部门').getByText('国内销售组').waitFor()
  await manager.getByLabel('关闭').click()
  await decide(manager, '同意', '价格可以')
  await manager.getByRole('button', { name: '同意' }).waitFor({ state: 'detached' })
  await stamp(manager, '审核中')

  // The part behind # is the address within the app, which openApp takes.
  const address = new URL(manager.url()).hash.slice(1)
  const finance = await openApp({ storage: await loggedIn('13800000003'), address })
  await decide(finance, '拒绝', '先付款')
  await stamp(finance, '已拒绝')
  await back(maker)
  await listed.first().getByText('已拒绝').waitFor()

  await listed.first().click()
  await maker.getByText('审批意见：先付款').waitFor()
  await tap(maker, '提交')
  await stamp(maker, '审核中')
  // The refusal has ended the first round, so the manager has to agree again, and before finance.
  // Both pages still show the old round until they are reloaded.
  for (const approver of [manager, finance]) {
    await approver.reload()
    await decide(approver, '同意', '')
  }
  await stamp(finance, '已审核')
})
