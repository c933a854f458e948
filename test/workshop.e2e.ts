/*
 * Reports finished goods against work orders and checks that the quantity still open stays right
 * through lost answers, double clicks and a colleague's reports. The first test takes one order
 * from 40 down to nothing and then looks at what waits for the warehouse; its steps depend on
 * their order. The others buy what a plan lacks and fill a requisition, where chosen lines must
 * survive a failure and not be taken twice.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Row } from '../src/utils/records'
import { openApp } from './app'
import { row, search, tap } from './document'
import { ask, loggedIn, logIn, loseAnswer, next } from './session'

const first = (page: Page) => page.locator('.info-card:visible').first()

async function choose(page: Page, action: string) {
  // Acts on the top card, so the callers first search for the order they mean.
  await first(page).getByLabel('更多').click()
  await page.locator('.van-popup').getByRole('button', { name: action, exact: true }).click()
}

test('what was made is reported once, and waits for the warehouse; a finished product goes back', async () => {
  const page = await openApp({
    storage: await loggedIn(),
    address: '/pagesA/manufacture/manage/list',
  })
  async function type(label: string, text: string) {
    const field = row(page, label).getByRole('textbox')
    await field.click()
    await field.fill(text)
  }
  const made = row(page, '实做数').getByRole('textbox')
  await search(page, 'SC-005')

  // nobody has planned when it begins
  await choose(page, '完工汇报')
  // The form proposes what is still open, at first the whole 40.
  expect(await made.inputValue()).toBe('40')
  await tap(page, '确定')
  await page.getByText('请选择开工时间').waitFor()
  await row(page, '开工时间').getByText('请选择').click()
  await page.locator('.van-picker__confirm:visible').click()
  await type('实做数', '25')
  await type('合格数', '24')
  await type('批号', 'P-7/A')
  // Worked out by the form: 25 made less 24 good leaves 1.
  expect(await row(page, '报废数量').getByRole('textbox').inputValue()).toBe('1')

  // the server has it, but nobody knows
  await loseAnswer(page, 'Closure/Add')
  await page.getByRole('button', { name: '确定', exact: true }).dblclick()
  await page.getByText('网络超时').waitFor()
  expect(await made.inputValue()).toBe('25')
  await tap(page, '确定')
  await page.getByText('可能已经保存').waitFor()
  // it has taken what is missing now
  await tap(page, '再次保存')
  // The lost report did arrive, so 40 - 25 = 15 are left and another 25 don't fit. What was typed
  // stays in the form.
  await page.getByText('只剩 15 套').waitFor()
  await page.getByText('只剩 15 套').waitFor({ state: 'hidden' })
  expect(await made.inputValue()).toBe('25')
  await tap(page, '确定')
  await page.getByText('可能已经保存').last().waitFor()
  await tap(page, '取消')
  await page.getByLabel('关闭').click()

  await choose(page, '完工汇报')
  await expect.poll(() => made.inputValue()).toBe('15')
  expect(await row(page, '批号').getByRole('textbox').inputValue()).toBe('P-7/A')
  await row(page, '开工时间').getByText('请选择').click()
  await page.locator('.van-picker__confirm:visible').click()
  // read before the report is sent, and after
  await next('GetListContainsMaterial', 'delay', { ms: 2000, times: 2 })
  await tap(page, '确定')
  await page.getByText('操作成功').waitFor()
  // the list has yet to reload
  await choose(page, '完工汇报')
  // 40 - 25 - 15 leaves nothing to propose. The form has to know this although the delayed list
  // may still show the old figures.
  expect(await made.inputValue()).toBe('')
  await page.getByLabel('关闭').click()
  const reports = (await ask('stand-in/log')).filter(({ address }: Row) =>
    /Closure.Add/.test(String(address)),
  )
  // Exactly two reports were sent. Neither the double click nor the repeated saving of the 25 has
  // led to a further one.
  expect(
    reports.map(({ body }: { body: Row }) => [body.Closure_MQuantity, body.Closure_AssignTitle]),
  ).toEqual([
    [25, 'SC-005 CP-2003 C++ 教具小车底盘 '],
    [15, 'SC-005 CP-2003 C++ 教具小车底盘 '],
  ])
  expect(reports[0].body.Closure_Name).not.toBe(reports[1].body.Closure_Name)

  await choose(page, '完工结案')
  await tap(page, '确定')
  await first(page).getByText('已完结').waitFor()
  await choose(page, '撤回')
  await tap(page, '确定')
  await first(page).getByText('生产中').waitFor()

  await tap(page, '待入库')
  const waiting = page.locator('.info-card .cells > :first-child .value')
  await search(page, 'SC-005')
  // The first two come from the reports above: all 15 of the second, and the 24 good ones out of
  // 25 of the first.
  await expect.poll(() => waiting.allTextContents()).toEqual(['15 套', '24 套', '10 套'])
  // planned in boxes, and counted by the piece
  await search(page, 'SC-004')
  await expect.poll(() => waiting.first().textContent()).toBe('96 件')
})

test('what a colleague has reported meanwhile isn’t reported and stored twice', async () => {
  const list = await openApp({ storage: await loggedIn(), address: '/pagesA/manufacture/manage/list' })
  const form = await openApp({
    storage: await loggedIn('13800000002'),
    address: '/pagesA/manufacture/assignclosure/detail',
  })
  const made = (page: Page) => page.getByRole('textbox', { name: '实做数', exact: true })
  await row(form, '工单编号').click()
  await form.locator('.info-card:visible', { hasText: 'SC-001' }).first().click()
  await form.getByLabel('工序工时').fill('2')
  // Read before the colleague reports 15 from the list, so this form goes on holding 40 while 25
  // are left.
  expect(await made(form).inputValue()).toBe('40')

  await search(list, 'SC-001')
  await choose(list, '完工汇报')
  expect(await row(list, '批号').getByRole('textbox').inputValue()).toBe('P240501')
  await made(list).fill('15')
  await list.getByRole('button', { name: '确定', exact: true }).tap()
  await list.getByText('操作成功').waitFor()
  await list.getByText('当前剩余未完工').waitFor({ state: 'hidden' })
  await choose(list, '完工汇报')
  await expect.poll(() => made(list).inputValue()).toBe('25')

  await tap(form, '提交')
  await form.getByText('只剩 25 个').waitFor()
  // The refusal also corrects the field, from 40 to 25, and the next attempt goes through.
  await expect.poll(() => made(form).inputValue()).toBe('25')
  await form.getByText('只剩 25 个').waitFor({ state: 'hidden' })
  await tap(form, '提交')
  await form.getByText('已审核').waitFor()

  // This form was opened when 25 were left, and the other user has reported them since. It has to
  // be refused, with 0 left, and emptied.
  await list.getByRole('button', { name: '确定', exact: true }).dblclick()
  await list.getByText('只剩 0 个').waitFor()
  await expect.poll(() => made(list).inputValue()).toBe('')
})

test('materials that a plan lacks are bought once', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/manufacture/manage/list' })
  await tap(page, '材料计划')
  await page.getByText('FL-0001').first().waitFor()
  for (const code of ['BC-0101', 'YL-0005']) await page.getByText(code).first().click()
  await next('GeneratePurchaseApply', 'refuse', { message: '没有权限' })
  const apply = async (meanwhile?: () => Promise<unknown>) => {
    await tap(page, '生成采购申请单')
    // the last question may still be fading
    await page.getByText('确定要生成采购申请单吗？').last().waitFor()
    // Runs while the question is open, so that a session ended here is found out only when 确定
    // sends the request.
    await meanwhile?.()
    await tap(page, '确定')
  }
  await apply()
  await page.getByText('没有权限').waitFor()
  // The refusal must not clear the choice, or the user would have to tick both materials again.
  // After a success it goes back to 0.
  await page.getByText('已选择 2 项').waitFor()

  // a session that ends leaves them ticked, too
  await apply(() => ask(`dc/user/server/api/User/Logout?token=${storage.uToken}`, { token: storage.uToken }))
  await page.getByText('已阅读并同意').click()
  await logIn(page)
  await page.getByText('已选择 2 项').waitFor()
  await apply()
  await page.getByText('生单成功! 单号为 SQ').waitFor()
  await page.getByText('已选择 0 项').waitFor()
  await first(page).getByText('已采购申请数0').waitFor({ state: 'detached' })
})

test('a requisition takes what orders wait for, each once; a typed process code opens its report', async () => {
  const page = await openApp({
    storage: await loggedIn(),
    address: '/pagesA/inventory/materialOut/materialrequisition',
  })
  const ticks = page.locator('.info-card:visible .tick')
  await tap(page, '搜索源单')
  await ticks.nth(1).click()
  await tap(page, '勾选发料')
  await page.getByText('实发数量').waitFor()
  await tap(page, '搜索源单')
  // The line at index 1 was taken over in the first round and can't be ticked again. Of these two
  // clicks one counts, hence 1 chosen.
  await ticks.nth(2).click()
  await ticks.nth(1).click()
  await page.getByText('已选择 1 项').waitFor()

  // Just the id may be taken from the typed text: the pattern below ends right after 7-A, so a
  // kind carried along would fail.
  await page.locator('.search-bar input:visible').fill('https://host/label?id=7-A&kind=2')
  await page.keyboard.press('Enter')
  await page.waitForURL(/processreport\/detail\?id=7-A$/)
})
