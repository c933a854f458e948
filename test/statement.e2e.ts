/*
 * Charges sales deliveries on statements through the app: in part, at a price of zero, with an
 * approver, and from two phones at once. A delivery is known by the uncharged quantity on its
 * card, by which `charge` finds it, ticks it and waits for the new statement. `figure` reads
 * amounts off that statement, and the lists are looked at again afterwards. What is charged and
 * what is still listed must add up to what was delivered.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, card, decide, fromMenu, listed, row, stamp, tab, tap } from './document'
import { loggedIn, loseAnswer } from './session'

const show = async (page: Page, name: string) => {
  await tab(page, name)
  await listed(page).first().waitFor()
}
/** A card shows so much after that caption. */
const figure = async (shown: Page, caption: string, at = 0) =>
  Number(
    new RegExp(`${caption}(-?[\\d.,]+)`)
      .exec((await card(shown).nth(at).textContent())!)![1]!
      .replace(',', ''),
  )

/** The delivery with that text, however far down it is listed. */
async function delivery(page: Page, text: string) {
  // Looked up anew at each use, so each round of the poll counts what is listed by then.
  const found = listed(page).filter({ hasText: text })
  await expect
    .poll(async () => {
      // Going to the last card lets a long list show more. The poll ends only at exactly one
      // match, so a text that fits two deliveries fails.
      await listed(page).last().scrollIntoViewIfNeeded()
      return found.count()
    })
    .toBe(1)
  return found
}

/** Ticks deliveries and makes a statement of them. */
async function charge(page: Page, ...texts: string[]) {
  await show(page, '未对账')
  for (const text of texts) await (await delivery(page, text)).locator('.tick').click()
  // Exact, since the names of the tabs contain this word too.
  await page.getByRole('button', { name: '对账', exact: true }).click()
  // A statement has one card per delivery, so for two texts the second card has to appear.
  await card(page)
    .nth(texts.length - 1)
    .waitFor()
}

test('what was delivered is charged once, by two statements, as the approver agrees', async () => {
  const maker = await openApp({ storage: await loggedIn(), address: '/pagesA/sales/manage/list' })
  // Opens both lists before the statement exists, so that finding it there later shows that they
  // were brought up to date.
  for (const name of ['待收款', '已对账']) await show(maker, name)

  // of 48 pieces at 66 half are charged, and of 1200 others none is left after this
  await charge(maker, '未对账数量24 件', '未对账数量1200 个')
  await row(maker, '客户名称').getByText('沈阳北方重型机床厂').waitFor()
  const number = (await row(maker, '单据编号').locator('.value').textContent())!
  // Another customer is picked and then refused at the question, which must leave the first one in
  // place.
  await row(maker, '客户名称').click()
  await tap(maker, '合肥美岭家电配套厂')
  await maker.getByText(/沈阳北方重型机床厂.+合肥美岭家电配套厂/).waitFor()
  await tap(maker, '取消')
  await row(maker, '客户名称').getByText('沈阳北方重型机床厂').waitFor()
  expect(await figure(maker, '价税合计')).toBe(24 * 66)
  // Charges 10 of the 24 pieces, so 14 stay open and are looked for below.
  await card(maker).first().getByLabel('修改').click()
  await maker.getByLabel('本次对账数量', { exact: true }).fill('10')
  await tap(maker, '确定')
  // the others are given away
  await card(maker).nth(1).getByLabel('修改').click()
  await maker.getByLabel('未税单价', { exact: true }).fill('0')
  await tap(maker, '确定')
  await expect.poll(() => figure(maker, '价税合计', 1)).toBe(0)
  await tap(maker, '提交')
  await stamp(maker, '审核中')

  const approver = await openApp({
    storage: await loggedIn('13800000002'),
    address: '/pagesA/flowcenter/mywork/list',
  })
  await approver.locator('.info-card', { hasText: number }).click()
  await decide(approver, '同意', '数量已核对')
  await stamp(approver, '已审核')
  const first = await figure(approver, '价税合计')

  await back(maker)
  // Kept as a locator, and asked again once the draft exists.
  const rest = listed(maker).filter({ hasText: '未对账数量14 件' })
  await rest.waitFor()
  expect(await listed(maker).filter({ hasText: '未对账数量1200 个' }).count()).toBe(0)
  for (const name of ['已对账', '待收款']) {
    await tab(maker, name)
    await listed(maker).filter({ hasText: number }).waitFor()
  }

  await charge(maker, '未对账数量14 件')
  // Both parts together make 24 * 66 = 1584 again, so splitting the delivery loses nothing.
  expect(first + (await figure(maker, '价税合计'))).toBe(24 * 66)
  await fromMenu(maker, '暂存')
  await stamp(maker, '已暂存')
  await back(maker)
  // A draft already holds its quantity: the 14 pieces are gone from the list without being
  // submitted.
  await expect.poll(() => rest.count()).toBe(0)

  await tab(maker, '已对账')
  await listed(maker).filter({ hasText: '已暂存' }).first().getByLabel('更多').click()
  await stamp(maker, '已暂存')
  await fromMenu(maker, '删除')
  await tap(maker, '确定')
  // The document closes after its deletion; the tab below it can only be tapped then.
  await maker.locator('.document-page').waitFor({ state: 'detached' })
  await tab(maker, '未对账')
  // This is the check itself: it fails unless the 14 pieces are listed again.
  await delivery(maker, '未对账数量14 件')
})

test('a delivery that two phones charge, one of them twice after its network was lost, is charged once', async () => {
  const storage = await loggedIn()
  const open = () => openApp({ storage, address: '/pagesA/sales/manage/list' })
  const [one, other] = [await open(), await open()]
  // Both statements are open before either is submitted, so each still counts on all 250. The
  // remark typed here shows later whether the form survived the refusal.
  for (const page of [one, other]) {
    await charge(page, '未对账数量250 套')
    await tap(page, '更多')
    await row(page, '摘要').click()
    await page.getByRole('textbox').last().fill('回传盖章件')
    await tap(page, '确定')
  }

  // the answer is lost, the statement isn't
  await loseAnswer(one, 'SalesInvoice/Add')
  await tap(one, '提交')
  await one.getByText('网络超时').waitFor()
  // Only one answer gets lost, so this second attempt reaches the server and hears back. By then
  // the first has used up the quantity, and 0 is left.
  await tap(one, '提交')
  await tap(one, '再次保存')
  await one.getByText(/只剩 0/).waitFor()

  await tap(other, '提交')
  await other.getByText(/只剩 0/).waitFor()
  // A refused statement stays open as it was: remark kept, still to be submitted, no stamp.
  for (const page of [one, other]) {
    await row(page, '摘要').getByText('回传盖章件').waitFor()
    expect(await page.getByRole('button', { name: '提交' }).count()).toBe(1)
    expect(await page.locator('.stamp').count()).toBe(0)
  }
})
