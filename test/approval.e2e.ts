/*
 * Takes one count bill through its whole approval on two phones with separate logins, the maker's
 * and the approver's. The order of steps matters: each stamp that is awaited is the state from
 * which the next tap starts, and the maker's page is still stale when the approver has refused. At
 * the end the notices of both users are read straight from the server.
 */
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, row, stamp, tap } from './document'
import { ask, loggedIn, next } from './session'

test('an approved count bill is reversed, changed and submitted; the second user refuses, then agrees', async () => {
  const maker = await openApp({ storage: await loggedIn(), address: '/pagesA/inventory/stocktaking/list' })
  const card = maker.locator('.info-card').first()
  await card.getByText('已审核').waitFor()
  await card.click()
  await stamp(maker, '已审核')
  // The hash without its `#` is what openApp takes as an address, so the second phone opens the
  // same bill.
  const address = new URL(maker.url()).hash.slice(1)
  await maker.getByLabel('更多操作').click()
  await tap(maker, '反审核')
  await tap(maker, '确定')
  await stamp(maker, '已暂存')

  await tap(maker, '摘要')
  await maker.getByRole('textbox').fill('复盘 & 100%')
  await tap(maker, '确定')
  // Only the first submission is refused; the second tap sends the bill again.
  await next('StockBill/Edit', 'refuse', { message: '库存正在结账' })
  await tap(maker, '提交')
  await maker.getByText('库存正在结账').waitFor()
  await tap(maker, '提交')
  await stamp(maker, '审核中')
  // The label and the number share the row's text; the last piece after white space is the number.
  const number = (await row(maker, '单据编号').innerText()).split(/\s+/).at(-1)!
  await maker.getByText('2.仓库主管审批: 周伟').waitFor()
  await maker.getByRole('button', { name: '撤回' }).waitFor()

  const approver = await openApp({ storage: await loggedIn('13800000002'), address })
  await approver.getByText('复盘 & 100%').waitFor()
  await approver.getByLabel('更多操作').click()
  await tap(approver, '拒绝')
  await approver.getByRole('textbox').fill('数量不对')
  await tap(approver, '确定')
  await stamp(approver, '已拒绝')

  // the maker's page still shows the old state: the server has the last word
  await tap(maker, '撤回')
  await maker.getByText('单据不在审批中，不能撤回').waitFor()
  await back(maker)
  const reads = async () => {
    const log: { address: string }[] = await ask('stand-in/log')
    return log.filter((entry) => entry.address.includes('GetListContainsMaterial')).length
  }
  await card.getByText('已拒绝').waitFor()
  // All such entries in the log count, so a step added above that sends another changes the two.
  expect(await reads()).toBe(2)
  await card.click()
  await stamp(maker, '已拒绝')
  await tap(maker, '提交')
  await stamp(maker, '审核中')

  await approver.reload()
  await tap(approver, '同意')
  await tap(approver, '确定')
  await stamp(approver, '已审核')
  expect(await approver.getByRole('button', { name: '同意' }).count()).toBe(0)

  // the maker hears of both decisions, and nothing about the bill waits for the second user any more
  const unread = async (name?: string) => {
    const { uToken: token } = await loggedIn(name)
    const { Data } = await ask('dc/user/server/api/Talk/GetAll', { token })
    const talks: { Talk_Done: boolean; Talk_Context: string }[] = Data
    // Talk_Context is JSON text, so it can be searched for the bill's number without being parsed.
    return talks.filter((talk) => !talk.Talk_Done && talk.Talk_Context.includes(number))
  }
  expect((await unread()).map((talk) => JSON.parse(talk.Talk_Context).code)).toEqual([11, 16])
  expect(await unread('13800000002')).toEqual([])
})
