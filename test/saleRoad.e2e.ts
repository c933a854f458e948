/*
 * Walks one sale through quotation, order, notice, two deliveries, a return, an advance, a
 * statement and the last receipt, and compares at each stage what different pages say about it.
 * The maker's page does the work, while manager and finance open documents by their numbers and
 * agree. Each document's number is kept, because the next step finds its rows by it. Stock and
 * debt are read before the first step, and later figures are held against them, so the order of
 * the steps can't be changed without new numbers.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { card, choose, fromMenu, row, search, stamp, tap } from './document'
import { agree, find, numbers, open, shown, sum } from './road'
import { loggedIn } from './session'

// A sale in dollars, from its quotation to the last receipt, as its people walk it.

const customer = '德国KUHLMANN'
const flange = 'CP-1010'
const shaft = 'CP-1020'

test('a sale in dollars: pages agree on what was delivered, billed and paid, also when steps are taken back', async () => {
  // Three users have a page each, so an approver can agree while the maker's document stays open.
  const [page, manager, finance] = await Promise.all(
    ['13800000001', '13800000002', '13800000003'].map(async (name) =>
      openApp({ storage: await loggedIn(name) }),
    ),
  )
  const maker = page!

  // This reads the document that the maker has open, so it must be called before he leaves it.
  const number = async (label: string) => (await row(maker, label).locator('.value').innerText()).trim()
  /** How much of a material lies in stock, in all places together. */
  const stock = async (code: string) =>
    sum(await numbers(await find(maker, '即时库存', '', code), /(-?[\d.]+) (?:件|根)\s*$/))
  /** What the customer owes, in dollars. */
  async function owed() {
    // The balance ends the text of a card, hence the anchor. The number may be negative or have
    // commas, which numbers takes out: “-1,234.50” gives -1234.5.
    const balance = async (entry: string) =>
      (await numbers(await find(maker, entry, '', customer), /余额\s+(-?[\d.,]+)\s*$/))[0]!
    return balance('应收款汇总表')
  }
  // It ends once the card of the material is there, so that a second call doesn't search while the
  // first line is still being added.
  async function add(code: string, quantity: string) {
    await tap(maker, '搜索并添加产品')
    await search(maker, code)
    await shown(maker, code).getByText('选择', { exact: true }).first().click()
    await maker.getByLabel('数量', { exact: true }).fill(quantity)
    await tap(maker, '确定')
    await card(maker).filter({ hasText: code }).waitFor()
  }
  /** Makes the next document of ticked rows. */
  async function make(tab: string, action: string, ...texts: string[]) {
    // It starts at the workbench, so it can be called from whatever page the maker is on.
    await open(maker, '销售订单')
    await tap(maker, tab)
    for (const text of texts) await shown(maker, text).first().locator('.tick').click()
    await maker.getByRole('button', { name: action, exact: true }).last().click()
  }
  // Without an approver the document must be agreed as soon as it is sent. With one it waits, and
  // the number is read first because he finds it by that.
  async function send(approver?: Page) {
    await tap(maker, '提交')
    await stamp(maker, approver ? '审核中' : '已审核')
    const own = await number('单据编号')
    if (approver) await agree(approver, own)
    return own
  }
  /** So many of each line. */
  async function count(label: string, ...quantities: string[]) {
    // The first quantity goes to the first card, and so on. The next card is tapped once the
    // editor of the last one has gone.
    for (const [i, quantity] of quantities.entries()) {
      await card(maker).nth(i).getByLabel('修改').click()
      await maker.getByLabel(label, { exact: true }).fill(quantity)
      await tap(maker, '确定')
      await maker.locator('.line-editor').waitFor({ state: 'detached' })
    }
  }
  async function receive() {
    await choose(maker, '收款账户', '工商银行')
    return send()
  }
  async function deliver(...quantities: string[]) {
    // A row is found by the order's number with the material's code right behind it. The constant
    // order is declared further down, so a call before that line would throw.
    await make('待出库', '出库', ...[flange, shaft].map((code) => `${order}${code}`))
    await count('实发数量', ...quantities)
    return send(manager)
  }

  // These are read one after another, since all three drive the same page.
  const before = { flange: await stock(flange), shaft: await stock(shaft), owed: await owed() }

  await open(maker, '报价单')
  await tap(maker, '新增报价单')
  await choose(maker, '客户名称', customer)
  await add(flange, '10')
  await add(shaft, '5')
  await tap(maker, '提交')
  await stamp(maker, '已审核')
  const total = sum(await numbers(card(maker), /价税合计\s+([\d.]+)/))
  const quotation = await number('订单编号')
  await open(maker, '报价单')
  for (const code of [flange, shaft]) await shown(maker, quotation).filter({ hasText: code }).click()
  await tap(maker, '生成销售订单')
  expect(sum(await numbers(card(maker), /税价合计\s+([\d.]+)/))).toBe(total)
  // The second card is the shaft, which was added last. Its price is needed later for the piece
  // that comes back.
  const [, price = 0] = await numbers(card(maker), /含税单价\s+([\d.]+)/)
  await tap(maker, '提交')
  await stamp(maker, '审核中')
  const order = await number('订单编号')
  // The manager's consent leaves the order waiting, and that of finance completes it, so they
  // can't change places.
  await agree(manager!, order, '审核中')
  await agree(finance!, order)

  await open(maker, '发货计划')
  await shown(maker, order).nth(1).waitFor()
  for (const code of [flange, shaft]) await shown(maker, order).filter({ hasText: code }).click()
  await tap(maker, '新增出库通知')
  await card(maker).nth(1).waitFor()
  const notice = await send(manager)

  // what is left, in the lists that offer it: in boxes of twelve by the notice, in pieces by the order
  await deliver('6', '3')
  // Of 10 and 5 ordered, 6 and 3 went out, which leaves 4 and 2.
  expect(await numbers(await find(maker, '发货计划', '已通知发货', notice), /待出库\s+([\d.]+)/)).toEqual([
    4, 2,
  ])
  await open(maker, '销售出库扫码')
  await shown(maker, notice).click()
  await tap(maker, '源单详情')
  expect(await numbers(shown(maker, '待出数量'), /待出数量：([\d.]+)/)).toEqual([4, 2])
  // The order counts flanges in pieces: 4 boxes of 12 are 48. The shaft has the same number in
  // both lists.
  expect(await numbers(await find(maker, '销售订单', '待出库', order), /待出库数量\s+([\d.]+)/)).toEqual([
    48, 2,
  ])
  const second = await deliver('4', '2')
  expect(await find(maker, '销售订单', '待出库', order).then((rows) => rows.count())).toBe(0)

  await make('已出库', '退货', `${second}${shaft}`)
  await count('实退数量', '1')
  await send(manager)
  // Ten boxes of 12 flanges are 120 pieces. Five shafts went out and one came back, which makes 4.
  expect([await stock(flange), await stock(shaft)]).toEqual([before.flange - 120, before.shaft - 4])

  // a part is paid in advance, the rest when all that the customer kept was billed
  await open(maker, '销售订单')
  await tap(maker, '待收款')
  await tap(maker, '按订单')
  await shown(maker, order).locator('.tick').click()
  await tap(maker, '收款')
  await card(maker).getByLabel('修改').click()
  await maker.getByLabel('结算实收金额').fill('100')
  await tap(maker, '提交')
  await receive()

  await find(maker, '销售订单', '未对账', order)
  // A tap on the count ticks what the search has left, so that the deliveries and the return come
  // onto one statement.
  await tap(maker, '已选择 0 项')
  await tap(maker, '对账')
  const billed = sum(await numbers(card(maker), /价税合计\s+(-?[\d.]+)/))
  // The customer owes for all but the one shaft that came back. Lines are rounded singly, so a few
  // cents may lie between.
  expect(billed).toBeCloseTo(total - price, 1)
  const statement = await send(manager)
  expect(await owed()).toBeCloseTo(before.owed + billed - 100, 2)

  await make('待收款', '收款', statement)
  // sum rounds to cents here, since the page is searched for the very text of this amount.
  const rest = sum([billed, -100])
  await card(maker).getByText(`结算实收金额:$${rest}`).waitFor()
  const receipt = await receive()
  // Each list has to give exactly one number, or the comparison of the whole array fails.
  const paid = async () => [
    ...(await numbers(await find(maker, '销售订单', '全部订单', order), /已收款金额\s+([\d.]+)/)),
    ...(await numbers(await find(maker, '销售订单', '已对账', statement), /未收款\s+([\d.]+)/)),
    await owed(),
  ]
  expect(await paid()).toEqual([billed, 0, before.owed])

  await (await find(maker, '销售订单', '已收款', receipt)).getByLabel('更多').click()
  await fromMenu(maker, '反审核')
  await tap(maker, '确定')
  await stamp(maker, '已暂存')
  // With the last receipt taken back only the advance of 100 counts as paid, and the debt has
  // grown by the rest again.
  expect(await paid()).toEqual([100, rest, sum([before.owed, rest])])
})
