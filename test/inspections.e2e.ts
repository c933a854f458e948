/*
 * Plays whole inspections through the app in a browser, from choosing the goods to the submitted
 * document. In the first test two phones begin on the same delivery, so the second submits when
 * the first has used up the quantity. The second test makes a plan, changes its limits and
 * measures by it on a tablet. Fields are found by label and columns by heading, so the steps do
 * not depend on column order. Connections are broken both before and after the server has taken a
 * document.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, fromMenu, stamp, tap } from './document'
import { ask, loggedIn, loseAnswer, numberOf } from './session'

/**
 * The label must match exactly, or 实测值 would also find 实测值2. Matching fields are counted from 0.
 */
const field = (page: Page, label: string, line = 0) =>
  page.locator('.line-table').getByRole('textbox', { name: label, exact: true }).nth(line)
const valuesOf = async (fields: Locator) =>
  (await Promise.all((await fields.all()).map((field) => field.inputValue()))).join(' | ')
/** The cell of a line, or the header without one. */
async function cell(page: Page, title: string, line?: number) {
  const titles = await page.getByRole('columnheader').allInnerTexts()
  const at = titles.findIndex((text) => text.startsWith(title))
  const row = page.getByRole('row').nth(line === undefined ? 0 : line + 1)
  return row.locator('.cell').nth(at)
}

/** Of all samples; then the table is left. */
async function judgeAll(page: Page) {
  await (await cell(page, '判定结果')).click()
  await page.locator('.van-picker__confirm:visible').click()
  await tap(page, '确定')
}

/** Ticks what waits of a document, and begins its inspection. */
async function inspect(page: Page, source: string, count: number) {
  // The total is awaited before the cards are gathered, because all() does not wait and would take
  // cards of the unfiltered list.
  await page.locator('.search-bar input:visible').fill(source)
  await page.keyboard.press('Enter')
  await page.getByText(`总计(${count})`).waitFor()
  for (const card of await page.locator('.info-card:visible').all()) await card.click()
  await tap(page, '勾选检验')
  await field(page, '合格数量').waitFor()
}

test('a delivery is inspected and measured, as a draft and by two phones at once', async () => {
  const storage = await loggedIn()
  const address = '/pagesA/check/checklist/list'
  const page = await openApp({ storage, address })
  // This phone must open the delivery before the first one submits, so that both start from the
  // same open quantity.
  const other = await openApp({ storage: await loggedIn('13800000002'), address })
  // not everybody may read the materials
  const refuseMaterials = (phone: Page) =>
    phone.route('**/Material/GetListBykeyword*', (route) =>
      route.fulfill({ json: { Succeed: false, Message: '您没有查看权限' } }),
    )
  await refuseMaterials(other)
  await Promise.all([page, other].map((phone) => inspect(phone, numberOf('ST', 85, 37), 2)))

  // of 25 pieces 2 are bad, and 1 more is accepted all the same
  await field(page, '不合格数量').fill('2')
  // The good pieces are worked out from this: 25 - 2 - 1 = 22. Changing the method afterwards must
  // not alter them.
  await field(page, '让步接收数').fill('1')
  // all pieces are inspected anyway
  for (const line of [0, undefined]) {
    await (await cell(page, '检验方式', line)).tap()
    await page.getByText('免检').waitFor()
    await tap(page, '全检')
    await field(page, '送检数量', 1).focus()
  }
  expect(await valuesOf(page.getByRole('row').nth(1).getByRole('textbox'))).toMatch(/^25 \| 22 \| 2 \| 1 \|/)

  // measured in one layout, seen in the others, and kept when the system's back key leaves
  await field(page, '抽检数量').fill('1000000')
  await field(page, '备注').focus()
  await page.getByText('抽检数量不能超过2000').waitFor()
  await field(page, '抽检数量').fill('3')
  await (await cell(page, 'SIP抽检方案', 0)).click()
  await page.getByText('SIP-005').click()
  await page.getByLabel('测量').click()
  await field(page, '实测值', 1).fill('24')
  await field(page, '实测值', 2).fill('40.5')
  // Typing into a tapped field has to replace its content: 24 over 24 stays 24 and does not become
  // 2424.
  await field(page, '实测值', 1).tap()
  await page.keyboard.type('24')
  // This is no number, so the 40.5 from before has to remain; it is read again after going back.
  await field(page, '实测值', 2).fill('304-60+B1')
  // a look has no limits
  await field(page, '实测值', 0).fill('无划痕')
  await tap(page, '纵向式')
  await page.getByRole('row', { name: '外径' }).getByText('NG').waitFor()
  // Here rows are items and 实测值2 is the second sample. In the next layout rows are samples, so the
  // same 21 stands in the second row, second column.
  await field(page, '实测值2', 1).fill('21')
  await tap(page, '横向式')
  expect(await page.getByRole('row').nth(2).getByRole('textbox').nth(1).inputValue()).toBe('21')
  await page.goBack()
  await page.getByLabel('测量').click()
  expect(await field(page, '实测值', 2).inputValue()).toBe('40.5')
  await judgeAll(page)
  // neither a slip nor the same plan takes anything of it, and another one asks first
  for (const number of ['送检数量', '抽检数量']) await field(page, number).fill('1')
  for (const [plan, line] of [['SIP-005', 0], ['SIP-007']] as const) {
    await (await cell(page, 'SIP抽检方案', line)).click({ position: { x: 20, y: 20 } })
    await page.getByText(RegExp(`${plan}\\s*版本号`)).click()
  }
  await page.getByText('测量的结果将被清除').waitFor()
  await tap(page, '取消')

  // the network is lost before the server has it
  await page.route('**/Inspection/Add', (route) => route.abort(), { times: 1 })
  // After the aborted attempt the app cannot know whether the server has the document, so the
  // second attempt must ask before it sends again.
  await fromMenu(page, '暂存')
  await page.getByText('网络').first().waitFor()
  await fromMenu(page, '暂存')
  await page.getByText('可能已经保存').waitFor()
  await tap(page, '再次保存')
  await page.getByText('暂存成功').waitFor()
  // Once this message is gone, it cannot satisfy the wait after the next save.
  await page.getByText('暂存成功').waitFor({ state: 'detached' })
  const log: { address: string; body: { Details: object[] } }[] = await ask('stand-in/log')
  const sent = log.findLast(({ address }) => address.includes('Inspection/Add'))!
  for (const name of ['ActualsAside', 'slip']) expect(sent.body.Details[0]).not.toHaveProperty(name)
  // the slips are seen only now
  await field(page, '送检数量').fill('25')
  // The count of 1 covered just the first sample, but the 21 belongs to the second. It has to
  // survive that save and is looked for after the reload.
  await field(page, '抽检数量').fill('3')
  await fromMenu(page, '暂存')
  await page.getByText('暂存成功').waitFor()

  await refuseMaterials(page)
  await page.reload()
  // A fourth sample adds three readings without a result, 4 x 3 = 12 in all, so submitting is
  // refused until judgeAll has run.
  await field(page, '抽检数量').fill('4')
  await tap(page, '提交')
  await page.getByText('请选择第1行，第12项的判定结果').waitFor()
  await page.getByLabel('测量').click()
  await tap(page, '横向式')
  expect(await valuesOf(page.getByRole('row').getByRole('textbox'))).toBe(
    '无划痕 | 24 | 40.5 |  | 21 |  |  |  |  |  |  | ',
  )
  await tap(page, '卡片式')
  await judgeAll(page)
  await page.getByText('提交', { exact: true }).dblclick()
  await stamp(page, '已审核')
  await page.getByLabel('测量').click()
  await page.getByText('40.5').waitFor()
  // count() does not wait, so the reading is awaited as text first. An approved document has no
  // fields left.
  expect(await page.getByRole('textbox').count()).toBe(0)
  await back(page)

  // the other one comes too late, and keeps what he has
  await field(other, '备注', 1).fill('夜班')
  await field(other, '不合格数量').fill('99')
  await tap(other, '提交')
  await other.getByText('不能小于送检数，单据未保存').waitFor()
  // This attempt reaches the check of what is left, which is 0 because the first phone has
  // inspected all 25.
  await tap(other, '提交')
  await other.getByText('只剩 0').waitFor()
  expect(await field(other, '备注', 1).inputValue()).toBe('夜班')

  await back(page)
  await page.getByText('总计(44)').waitFor()
  await tap(page, '已处理')
  const inspected = page.locator('.info-card:visible', { hasText: '泵轴半成品' }).first()
  // Exact text is needed, as 2 根 is also contained in 22 根.
  for (const figure of ['25 根', '22 根', '2 根', '1 根'])
    await inspected.getByText(figure, { exact: true }).waitFor()
})

test('a worker measures by a plan of today, and what is out of its limits makes a bad piece', async () => {
  const storage = await loggedIn()
  const planner = await openApp({ storage, address: '/pagesA/check/sipcheck/list' })
  // With eight plans present, the new one is found later as SIP-009.
  await planner.getByText('总计(8)').waitFor()
  await tap(planner, '新增')
  await planner.getByPlaceholder('请输入产品名称').fill('CP-1001-B')
  await (await cell(planner, '检验项目验收标准', 0)).click()
  await planner.getByRole('textbox', { name: '检验项目验收标准' }).fill('Φ12 以上')
  await tap(planner, '确定')
  await field(planner, '上公差').fill('12.1')
  await field(planner, '下公差').fill('11.9')
  await tap(planner, '提交')
  await planner.getByText('请选择第1行检验工具/方法').waitFor()
  for (const [title, choice] of [
    ['检验项目', '外径'],
    ['检验工具或方法', '游标卡尺'],
    ['检验分类', '自检'],
  ] as const) {
    await (await cell(planner, title, 0)).click()
    await planner.getByRole('button', { name: choice }).click()
    await (await cell(planner, title, 0)).getByText(choice).waitFor()
  }
  await tap(planner, '提交')
  await planner.getByText('提交成功').waitFor()
  await back(planner)
  await planner.locator('.search-bar input').fill('SIP-009')
  await planner.keyboard.press('Enter')
  await planner.getByText('总计(1)').waitFor()
  await tap(planner, 'CP-1001-B')
  // With the upper limit gone, just 11.9 applies: 12.5 passes further down although it exceeds the
  // former 12.1, and 11.8 fails.
  await field(planner, '上公差').fill('')
  await tap(planner, '提交')
  await planner.getByText('提交成功').waitFor()

  const address = '/pagesA/manufacture/productionReporting/list'
  const tablet = await openApp({ storage, address, width: 1024, height: 768 })
  await tablet.locator('.my-popup .station').first().click()
  await tablet.getByRole('button', { name: '操作' }).first().click()
  await tap(tablet, '自检')
  await tap(tablet, '请选择方案')
  await tablet.getByText('SIP-009').click()
  await field(tablet, '实测值').fill('12.5')
  await tap(tablet, '纵向式')
  await tablet.getByText('YES', { exact: true }).waitFor()
  await field(tablet, '实测值1').fill('11.8')

  // the answer is lost after the server has taken it
  await loseAnswer(tablet, 'Inspection/Add')
  await tap(tablet, '确定')
  await tap(tablet, '确定')
  // A lost answer looks like a lost request, so the app asks. Cancelling leaves the one document
  // the server already has.
  await tablet.getByText('可能已经保存').waitFor()
  await tap(tablet, '取消')
  await back(tablet)
  await tablet.getByRole('button', { name: '操作' }).first().waitFor()

  const page = await openApp({ storage, address: '/pagesA/check/checklist/list' })
  await tap(page, '已处理')
  // One bad reading makes the piece bad: 1 inspected, 0 good, 1 bad. textContent fails on several
  // matches, so a document saved twice would show here.
  const piece = page.locator('.info-card:visible', { hasText: '自检' })
  expect(await piece.textContent()).toMatch(/JY\d+.*检验数量1 个合格数量0 个不合格数量1 个/)
})
