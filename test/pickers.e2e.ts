/*
 * Tests two pages on which something is chosen for another document. The order lines are ticked
 * across pages, searches and a refused request, and the result is read from local storage, where
 * the page leaves it. The phrase list is checked after an answer that never came: the new phrase
 * has to show up all the same and be free to tap.
 */
import { expect, test } from 'vitest'
import { openApp } from './app'
import { ask, loggedIn, loseAnswer, next } from './session'

test(
  'lines of orders are ticked, looked for, and handed over in the order of the table',
  { timeout: 60_000 },
  async () => {
    const storage = await loggedIn()
    const path = 'erp/main/api/api/PSISales/SalesOrder/GetWaitOutPut?pagi.pageSize=100'
    const { Data } = await ask(path, { token: storage.uToken })
    // The first line is passed in as already used and the second by its row id. The rest should be
    // what the table shows, in the same order, which the check at the end relies on.
    const [sent, hidden, ...free]: { rowId: string; SalesOrderEntryId: string }[] = Data.list
    const page = await openApp({
      // a document that has two lines already, and no customer yet
      storage: {
        ...storage,
        SalesOrderCustomer: '选择客户',
        StockBillEntryNotIn_Id: [sent!.SalesOrderEntryId],
        rowId: [hidden!.rowId],
      },
      address: '/pagesA/select/selectSalesOrder/selectSalesOrder',
    })
    const rows = page.locator('.row[aria-selected]')
    const ticked = (count: number) => page.getByText(`已选择：${count}项`).waitFor()
    const toEnd = () => page.getByRole('table').evaluate((table) => table.scrollTo(0, table.scrollHeight))
    await expect.poll(() => rows.count()).toBe(19)

    // Ticking all covers the rows loaded so far: the next page brings 20 more, and the count stays
    // at 19.
    await page.getByLabel('全选').click()
    await ticked(19)
    await toEnd()
    await expect.poll(() => rows.count()).toBe(39)
    await ticked(19)

    await next('GetWaitOutPut', 'refuse', { message: '正在结账' })
    await page.getByRole('textbox').fill('法兰')
    await page.keyboard.press('Enter')
    await page.getByText('正在结账').waitFor()
    // A refused search leaves the earlier ticks alone. They go once the new rows have really come.
    await ticked(19)
    // the end of the table asks once more, and not for the next page of the search before
    await page.getByText('点击重试').scrollIntoViewIfNeeded()
    await ticked(0)
    await expect.poll(() => rows.filter({ hasNotText: '法兰' }).count()).toBe(0)
    expect(await page.getByLabel('全选').getAttribute('aria-pressed')).toBe('false')

    await page.getByRole('textbox').fill('')
    await page.keyboard.press('Enter')
    await expect.poll(() => rows.count()).toBe(19)
    // The rows are clicked as 5, 0, 2 but handed over as 0, 2, 5, so the order of the clicks
    // doesn't count.
    for (const i of [5, 0, 2]) await rows.nth(i).click()
    await page.getByRole('button', { name: '确定' }).click()
    await page.getByText('选择销售源单').waitFor({ state: 'hidden' })
    // The stored value is a string that holds JSON itself, so it is parsed twice: here and again
    // for its arr.
    const answer = await page.evaluate(() => JSON.parse(localStorage.getItem('varnolt:salesOrder')!))
    const { arr }: { arr: typeof free } = JSON.parse(answer)
    expect(arr.map(({ rowId }) => rowId)).toEqual([0, 2, 5].map((i) => free[i]!.rowId))
  },
)

test('a phrase that the server has is seen, though its answer was lost', async () => {
  const address = '/pagesA/select/addPhrase/addPhrase?name=Call_RepaireType'
  const page = await openApp({ storage: await loggedIn(), address })
  await page.getByText('机械故障').waitFor()
  await loseAnswer(page, 'Phrase/Add')
  await page.getByRole('button', { name: '新增' }).tap()
  await page.getByPlaceholder('请输入').fill('更换皮带')
  await page.getByRole('button', { name: '确定' }).tap()
  await page.getByText('网络超时').waitFor()
  // nothing lies over it
  await page.locator('.picker-page').getByText('更换皮带').tap({ trial: true })
})
