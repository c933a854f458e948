/*
 * Checks that documents move the right quantities at the right moment: materials issued and
 * returned, materials for a supplier's orders, products received, and requests beyond the plan.
 * Each test measures on the server, takes a step on the page and measures again. Where approval is
 * needed, a submit alone leaves stock and open quantities as they were, and they change once a
 * second user has agreed in a page of his own. Reversing a document takes its effect back, or is
 * refused.
 */
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, card, choose, decide, fromMenu, listed, row, stamp, tap } from './document'
import { loggedIn, numberOf, rows } from './session'

/** Opens the latest document of that type from its message, and agrees to it. */
async function agree(type: string) {
  // The approver gets a page and a session of his own, so the submitter's page stays where it is.
  // The function returns when the approval shows, and quantities can be read right after it.
  const approver = await openApp({ storage: await loggedIn('13800000002'), address: '/pages/message/list' })
  await approver.locator('.group', { hasText: '陈雨' }).click()
  await approver.locator('.talk', { hasText: type }).first().locator('p').click()
  await stamp(approver, '审核中')
  await decide(approver, '同意', '')
  await stamp(approver, '已审核')
}

test('materials are issued, one in part from a chosen batch, agreed to, and some come back', async () => {
  const storage = await loggedIn()
  // Gives what is still to be issued of the material and what lies in the batch. Both rows must
  // exist at every call, or the destructuring fails, so the quantities used here may not empty
  // either of them.
  const has = async () => {
    const [waiting, stock] = await Promise.all([
      rows('Manufacture/Assign/GetListContainsMaterial', { CurrentTab: 'WaitStoreIssue' }, storage.uToken),
      rows('PSIInventory/Inventory/GetSummary', { Material: 'BC-0101' }, storage.uToken),
    ])
    const { AssignEntryResidueQuantity } = waiting.find((one) => one.AssignEntryMaterialName === 'BC-0101')!
    const { InventoryQuantity } = stock.find((lot) => lot.InventoryBatchNo === 'P24143')!
    return [AssignEntryResidueQuantity, InventoryQuantity] as [number, number]
  }
  const [waits, lies] = await has()

  const page = await openApp({ storage, address: '/pagesA/inventory/materialOut/list' })
  for (const i of [0, 1]) await listed(page).nth(i).click()
  await tap(page, '发料')
  await row(page, '领料部门').getByText('机加工车间').waitFor()
  await card(page).first().getByLabel('修改').click()
  await choose(page, '批号', 'P24143')
  await row(page, '实发数量').getByRole('textbox').fill('25')
  await tap(page, '完成修改')
  await card(page).first().getByText('实发数量:25 个').waitFor()
  await tap(page, '提交')
  await stamp(page, '审核中')
  const number = (await row(page, '单据编号').locator('.value').textContent())!
  // Submitting moves nothing yet. The approval then takes 25 from both figures, the open quantity
  // and the batch.
  expect(await has()).toEqual([waits, lies])
  await agree('领料单')
  expect(await has()).toEqual([waits - 25, lies - 25])

  await back(page)
  // Going back must bring the new remainder into the list without a reload by hand.
  await listed(page)
    .first()
    .getByText(`${waits - 25} 个`)
    .waitFor()
  await tap(page, '已发料')
  // A locator is looked up anew at each use, so this one also serves after the return to the list
  // further down.
  const issued = listed(page).filter({ hasText: number })
  await issued.filter({ hasText: 'BC-0101' }).click()
  // of another workshop, and what has come back itself
  await listed(page).filter({ hasText: '冲压车间' }).first().click()
  await page.getByText('不能同时选择不同部门的领料单').waitFor()
  await listed(page).filter({ hasText: '-3 个' }).click()
  // Both taps after the first were turned down, so one row is still selected.
  await page.getByText('已选择 1 项').waitFor()
  await tap(page, '退料')
  await page.locator('.host-title', { hasText: '退料单' }).waitFor()
  await card(page).getByText('实发数量:25 个').waitFor()
  await fromMenu(page, '暂存')
  await stamp(page, '已暂存')
  // The reload brings the draft from the server, so the change from 25 to 10 is made on what was
  // really stored.
  await page.reload()
  await card(page).getByLabel('修改').click()
  await row(page, '实发数量').getByRole('textbox').fill('10')
  await tap(page, '完成修改')
  await fromMenu(page, '暂存')
  await page.getByText('操作成功').waitFor()
  await tap(page, '提交')
  await stamp(page, '审核中')
  await card(page).getByText('实发数量:10 个').waitFor()
  expect(await has()).toEqual([waits - 25, lies - 25])
  await agree('领料单')
  // Of the 25 pieces issued 10 have come back, which leaves both figures 15 below the start.
  expect(await has()).toEqual([waits - 15, lies - 15])

  // what was returned in part stays issued
  await back(page)
  await tap(page, '已发料')
  await issued.first().getByLabel('更多').click()
  await stamp(page, '已审核')
  await fromMenu(page, '反审核')
  await tap(page, '确定')
  await page.getByText('不能反审核').waitFor()
  expect(await has()).toEqual([waits - 15, lies - 15])
})

test('a supplier gets materials for his own orders, each once; reversed, everything is as before', async () => {
  const storage = await loggedIn()
  const order = numberOf('WW', 78, 2)
  // Rounded to a whole number, since sums of fractions need not compare as equal.
  const sum = (rows: Record<string, unknown>[], field: string) =>
    Math.round(rows.reduce((sum, row) => sum + (row[field] as number), 0))
  const lies = async (Material: string) =>
    sum(await rows('PSIInventory/Inventory/GetSummary', { Material }, storage.uToken), 'InventoryQuantity')
  // Three figures: what the order still waits for, the stock of that material, and the stock of
  // CP-2001, which has to stay the same throughout.
  const has = async () => {
    const filter = { OutSourceName: order, OutSourceRawMaterialFuzzy: 'YL-0003' }
    const path = 'PSIPurchase/PurchaseOrder/QryOutSourceWaitStoreIssue'
    const waiting = await rows(path, filter, storage.uToken)
    return [sum(waiting, 'OutSourceRawWaitOutPutMQuantity'), await lies('YL-0003'), await lies('CP-2001')]
  }
  const before = await has()

  const page = await openApp({ storage, address: '/pagesA/inventory/outsourcingStoreIssue/list' })
  const search = async (text: string) => {
    // The last search bar is taken so that the helper also works on the page for choosing a
    // source, opened later over the bill.
    await page.locator('.search-bar input').last().fill(text)
    await page.keyboard.press('Enter')
    // Rows are picked right after a search, so the loading sign must be gone first, or an old row
    // could be tapped.
    await page.getByText('加载中').waitFor({ state: 'hidden' })
  }
  const own = listed(page).filter({ hasText: order })
  const others = listed(page).filter({ hasText: '永康喷塑加工点 #3' })
  await search('YL-0003')
  await own.first().click()
  await others.first().click()
  await page.getByText('不能同时选择不同供应商的订单').waitFor()
  await own.last().click()
  await tap(page, '勾选发料')
  await row(page, '供应商').getByText('永康喷塑加工点', { exact: true }).waitFor()
  await card(page).first().getByLabel('修改').click()
  await row(page, '数量').getByRole('textbox').fill('10')
  await tap(page, '确定')
  await choose(page, '发料人', '何志强')
  await page.getByText('提交', { exact: true }).dblclick()
  await stamp(page, '已审核')
  // The submit was a double click; an issue booked twice would take the 3991 twice.
  expect(await has()).toEqual([before[0]! - 3991, before[1]! - 3991, before[2]])
  await fromMenu(page, '反审核')
  await tap(page, '确定')
  await stamp(page, '已暂存')
  expect(await has()).toEqual(before)

  // whom or what the lists lack, or are refused for, has the name that the bill brings
  const lists = /Supplier\/GetList|GetUserListToSelectList|GetStockListToSelectList/
  // One entry with the fields of both kinds of list, so the same answer fits the suppliers and the
  // select lists.
  const another = { F_Id: 'x', Supplier_Nick: '别家', value: 'x', label: '别的' }
  for (const json of [
    { Succeed: true, Data: [another] },
    { Succeed: false, Message: '您没有查看权限' },
  ]) {
    // Of several routes that match, Playwright tries the one added last first, so the refusal
    // takes over in the second round.
    await page.route(lists, (route) => route.fulfill({ json }))
    // Loading anew leaves no names in the page's memory, so they have to come with the bill.
    await page.reload()
    await row(page, '供应商').getByText('永康喷塑加工点', { exact: true }).waitFor()
    await row(page, '发料人').getByText('何志强').waitFor()
    await card(page).getByText('原材料仓').first().waitFor()
  }

  // the first ones while he is refused the lists
  for (const material of ['YL-0003', 'FL-0001']) {
    await tap(page, '选择源单')
    await search(material)
    await own.first().click()
    // The bill has its supplier by now, so rows of others aren't even offered.
    expect(await others.count()).toBe(0)
    await tap(page, '勾选发料')
    // Without a handler this removes both routes of the pattern. The second material is therefore
    // chosen with the real lists.
    await page.unroute(lists)
  }
  // Two rows were ticked at first and two chosen since, yet three lines are expected, as a row
  // that is already on the bill isn't added again. Choosing the same supplier keeps them; choosing
  // another one empties the bill.
  for (const [code, name, lines] of [
    ['GYS016', '永康喷塑加工点', 3],
    ['GYS004', '余姚热处理厂', 0],
  ] as const) {
    await row(page, '供应商').click()
    await page.getByPlaceholder('供应商编码、姓名').fill(code)
    await page.keyboard.press('Enter')
    await tap(page, code)
    await row(page, '供应商').getByText(name).waitFor()
    await expect.poll(() => card(page).count()).toBe(lines)
  }
})

test('products are put into stock, one in part under a typed batch, and some go back', async () => {
  const storage = await loggedIn()
  const waits = () =>
    rows('Manufacture/Assign/GetListContainsMaterial', { CurrentTab: 'WaitInPut' }, storage.uToken)
  // The row is remembered by its id, so the same one is measured even when its quantity or its
  // place in the list changes.
  const first = (await waits())[0]!.rowId
  const has = async () => {
    const [waiting, stock, moved] = await Promise.all([
      waits(),
      rows('PSIInventory/Inventory/GetSummary', { Material: 'CP-1001' }, storage.uToken),
      rows('PSIInventory/StockBill/GetListContainsMaterial', { StockBill_Type: '400200' }, storage.uToken),
    ])
    // A missing row gives undefined and no error, because the batch has no stock before the
    // approval.
    return [
      waiting.find(({ rowId }) => rowId === first)?.AssignMaterialWaitInPutQuantity,
      stock.find((lot) => lot.InventoryBatchNo === 'T-1')?.InventoryQuantity,
      moved.find((line) => line.StockBillEntryMaterialBatchNo === 'T-1')?.StockBillEntryInQuantity,
    ]
  }

  const page = await openApp({ storage, address: '/pagesA/manufacture/manage/list?type=1' })
  for (const i of [0, 1]) await listed(page).nth(i).click()
  await tap(page, '勾选入库')
  await card(page).nth(1).waitFor()
  // Sent without a department on purpose: the form has to ask for it before anything is submitted.
  await tap(page, '提交')
  await page.getByText('请选择交货部门').waitFor()
  await choose(page, '交货部门', '机加工车间')
  await card(page).first().getByLabel('修改').click()
  await row(page, '批号').getByRole('textbox').fill('T-1')
  await row(page, '实入数量').getByRole('textbox').fill('20')
  await tap(page, '完成修改')
  await card(page).first().getByText('实入数量:20 个').waitFor()
  await tap(page, '提交')
  await stamp(page, '审核中')
  const number = (await row(page, '单据编号').locator('.value').textContent())!
  // The bill already has its 20 pieces, but all 28 still wait and the typed batch has no stock.
  expect(await has()).toEqual([28, undefined, 20])
  await agree('产品入库')
  // With the approval 28 - 20 = 8 are left waiting, and the 20 lie in the new batch.
  expect(await has()).toEqual([8, 20, 20])

  await back(page)
  await listed(page).first().getByText('8 个').first().waitFor()
  await tap(page, '已入库')
  // The bill was made from two rows, so the number alone could fit both; the quantity picks the
  // edited one.
  await listed(page).filter({ hasText: number }).filter({ hasText: '20 个' }).click()
  await tap(page, '快速退货')
  await page.locator('.host-title', { hasText: '产品退货单' }).waitFor()
  await row(page, '交货部门').getByText('机加工车间').waitFor()
  await card(page).getByText('实入数量:20 个').waitFor()
  await card(page).getByText('源单剩余数:20 个').waitFor()
  await fromMenu(page, '暂存')
  await stamp(page, '已暂存')
  await page.reload()
  await card(page).getByLabel('修改').click()
  await row(page, '实入数量').getByRole('textbox').fill('5')
  await tap(page, '完成修改')
  await tap(page, '提交')
  await stamp(page, '审核中')
  await card(page).getByText('实入数量:5 个').waitFor()
  await agree('产品入库')
  // Five pieces went back: 8 + 5 = 13 wait again and 20 - 5 = 15 are left in stock. The third
  // figure, from the bills, is left out of the comparison.
  expect((await has()).slice(0, 2)).toEqual([13, 15])
})

test('a workshop gets more of two materials than was planned, one of which was issued in full', async () => {
  const storage = await loggedIn()
  const waits = async () => {
    const all = await rows('Manufacture/Assign/GetListContainsMaterial', {}, storage.uToken)
    return ['SC-005 FL-0006', 'SC-003 YL-0003'].map((name) => {
      const row = all.find(
        (row) => `${String(row.AssignName)} ${String(row.AssignEntryMaterialName)}` === name,
      )!
      return Number(row.AssignEntryWaitPickingQuantity)
    })
  }
  const [none, sheets] = (await waits()) as [number, number]
  // Nothing is open for this material at the start, so whatever shows later comes from the
  // request.
  expect(none).toBe(0)

  const page = await openApp({ storage, address: '/pagesA/manufacture/overuse/list' })
  await tap(page, '新增')
  await tap(page, '搜索源单')
  const materials = page.locator('.row-table .row')
  await materials.filter({ hasText: 'SC-003' }).filter({ hasText: 'YL-0003' }).click()
  await materials.filter({ hasText: 'FL-0006' }).click()
  await tap(page, '确定')
  // The first box belongs to YL-0003 and the second to FL-0006, the other way round than in waits.
  // That is why 2 and 10 come out as [10, sheets + 2].
  const quantities = page.getByLabel('产品数量')
  // sheets of steel, whose main unit is a weight
  await quantities.nth(0).fill('2')
  await quantities.nth(1).fill('10')
  await tap(page, '提交')
  await page.getByText('请填写申请部门').waitFor()
  await choose(page, '申请部门', '冲压车间')
  await tap(page, '提交')
  await stamp(page, '审核中')
  const number = (await row(page, '单据编号').locator('.value').textContent())!
  // The request changes nothing until it has been agreed to.
  expect(await waits()).toEqual([0, sheets])
  await agree('超领申请单')
  expect(await waits()).toEqual([10, sheets + 2])

  // a row for each material
  await back(page)
  await expect.poll(() => listed(page).filter({ hasText: number }).count()).toBe(2)
  await listed(page).filter({ hasText: number }).last().click()
  await fromMenu(page, '反审核')
  await tap(page, '确定')
  await stamp(page, '已暂存')
  // One reversal takes back the extra quantity of both materials, though it was started from a
  // single row.
  expect(await waits()).toEqual([0, sheets])
})
