/*
 * Reports work on production processes and checks that pieces, hours, pauses and materials are
 * counted once, even with double taps, lost answers and several devices. The helpers above the
 * tests read a process card and fill in a report; most tests then compare the cards' figures with
 * rows asked from the server. Two failures are kept apart throughout: a refusal, after which the
 * form can be sent again, and a missing answer, after which the form asks first because the server
 * may have saved it. The tests read and change running totals, so their numbers hold only in the
 * order given.
 */
import dayjs from 'dayjs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, choose, fromMenu, row, search, stamp, tap } from './document'
import { ask, loggedIn, loseAnswer, next, rows } from './session'

/**
 * The row at index 1 is taken, since the header comes first; columns count from 0.
 */
const cell = (page: Page, column: number) =>
  page.locator('.line-table [role=row]').nth(1).locator('.cell').nth(column)

/** From the list of reports to one of them, which is taken back. */
async function takeBack(page: Page, number: string) {
  // Stops right after the confirmation, because callers expect different outcomes: a refusal for a
  // report that others build on, or the stamp of a draft.
  await page.locator('.info-card:visible', { hasText: number }).click()
  await stamp(page, '已审核')
  await fromMenu(page, '反审核')
  await tap(page, '确定')
}

async function submit(page: Page) {
  // Begins on an open report and ends back on the list.
  await tap(page, '提交')
  await stamp(page, '已审核')
  await back(page)
}

/**
 * The ratio text narrows the match to process cards, as other visible cards may hold the same
 * name.
 */
const process = (page: Page, name: string) =>
  page.locator('.info-card:visible', { hasText: name }).filter({ hasText: '配比数' })

/** Of a process: what was planned, is good and defective, its pieces for each product, what was made and received. */
const figures = async (page: Page, name: string) =>
  (await process(page, name).locator('.cells').textContent())!.match(/\d+/g)!.map(Number)

/**
 * The match is exact because 良品数 is also part of 不良品数.
 */
const field = (page: Page, label: string) => page.getByRole('textbox', { name: label, exact: true })

/** Reports that take on the pieces of the latest report of the process before. */
async function takeOn(page: Page, name: string, earlier: string) {
  await process(page, name).getByText('报工').click()
  // The earlier process is chosen by its name, and the first visible match is its latest report.
  await row(page, '上道工序').click()
  await page.getByText(earlier).filter({ visible: true }).first().click()
}

test('good pieces go on to the next process once, whoever reports them and however often he taps', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/manufacture/processreport/list' })
  await page.locator('.search-bar input').fill('SC-050')
  await page.keyboard.press('Enter')
  await page.getByText('总计 1 条工单').waitFor()
  const strip = page.locator('.info-card', { hasText: 'SC-050-1' }).getByLabel('工序汇报')
  // 40 of the 60 planned pieces are made, which is 67%; the form therefore offers the other 20.
  await strip.getByText('67%').waitFor()
  // the list of types is so late that the report waits for it
  let types: { value: string; label: string }[] = []
  await page.route(/PSIReportCraft_Type/, async (route) => {
    // The answer is held back until the page shows that it is waiting, so the report is submitted
    // before the types are known.
    await page.getByText('请稍后').waitFor({ timeout: 60_000 })
    const response = await route.fetch()
    types = (await response.json()).Data
    await route.fulfill({ response })
  })
  await strip.click()

  await process(page, '数控车').getByText('报工').click()
  await expect.poll(() => field(page, '实做数').inputValue()).toBe('20')
  // what is scanned there is no number of pieces
  for (const [label, told] of [
    ['20270101-A', '不是数字'],
    ['FL-0003+P24175-A', '不是数字'],
    ['6901234567892', '像是条码'],
  ] as const) {
    // A hand scanner types into the focused field and ends with Enter. The last label is all
    // digits and would pass as a number, so it has to be recognised as a barcode.
    await field(page, '实做数').focus()
    await page.keyboard.type(label)
    await page.keyboard.press('Enter')
    await page.getByText(`“${label}”${told}，未录入`).waitFor()
  }
  await field(page, '不良品数').fill('3')
  await field(page, '本道批号').fill('B-77')
  // 20 made less 3 defective gives 17 good, without anyone typing it.
  expect(await field(page, '良品数').inputValue()).toBe('17')
  // a colleague shares it, before anybody has told the hours
  await row(page, '操作人').click()
  await tap(page, '新增')
  await page.locator('.line-table').getByText('请选择').click()
  await page.getByText('刘春花').filter({ visible: true }).last().click()
  await tap(page, '平均比例')
  await tap(page, '确定')
  await row(page, '操作人').getByText('陈雨,刘春花').waitFor()
  await field(page, '工时(h)').fill('4')
  // nor is anything sent before its user has seen what it holds instead
  await field(page, '实做数').fill('12 个')
  await page.getByText('提交', { exact: true }).tap()
  await page.getByText('“12 个”不是数字，未录入').waitFor()
  // The unreadable text is replaced by the last valid number, and the tap on submit sends nothing.
  expect(await field(page, '实做数').inputValue()).toBe('20')
  // the figures that follow can't be read at first
  await page.route(
    '**/Report/Add',
    async (route) => {
      // Set up only once the report is on its way, so the save succeeds and the next reading of
      // the processes fails. The message has to tell the two apart.
      await page.route('**/AssignCraft/GetList?*', (route) => route.abort(), { times: 1 })
      await route.continue()
    },
    { times: 1 },
  )
  await page.getByText('提交', { exact: true }).dblclick()
  await page.getByText(/添加成功\s+工序读取失败：网络超时/).waitFor()
  await tap(page, '重新加载')
  // The 40 good pieces from before and these 17 make 57, with 3 defective and 60 made. A second
  // save from the double tap would push the figures past that.
  await expect.poll(() => figures(page, '数控车')).toEqual([60, 57, 3, 1, 60, 60])
  const reports = (filter: object) => rows('Manufacture/ReportEntry/GetList', filter, storage.uToken)
  // There is exactly one entry, and its type comes from the list that arrived late.
  expect(await reports({ ReportEntry_BatchNo: 'B-77' })).toEqual([
    expect.objectContaining({ ReportEntry_Type: types.find(({ label }) => label === '正常')!.value }),
  ])
  const wages = await rows('systemManager/Print/HourlyWages', { Assign_Name: 'SC-050' }, storage.uToken)
  // The 17 good pieces are shared equally, 8.5 for each of the two, while each keeps the full 4
  // hours. The third row is an older report.
  expect(wages.slice(0, 3).map((one) => [one.ReportEntry_Qualified, one.ReportEntry_Hours])).toEqual([
    [8.5, 4],
    [8.5, 4],
    [20, 3.5],
  ])

  const address = page.url().split('#')[1]
  const other = await openApp({ storage: await loggedIn('13800000002'), address })
  // Both open the form before either sends it, so both offer the same 17 pieces.
  for (const phone of [page, other]) {
    await takeOn(phone, '铣削', 'P020-数控车')
    await expect.poll(() => field(phone, '良品数').inputValue()).toBe('17')
    expect(await field(phone, '本道批号').inputValue()).toBe('B-77')
  }
  await field(other, '备注').fill('夜班')
  await tap(page, '提交')
  // 20 good pieces were there before and 17 are added, so 37 are good. The other phone then has
  // none left to report, but keeps its remark.
  await expect.poll(() => figures(page, '铣削')).toEqual([60, 37, 0, 1, 37, 37])
  await tap(other, '提交')
  await other.getByText(/只剩 0/).waitFor()
  expect(await field(other, '备注').inputValue()).toBe('夜班')
  await other.goBack()

  // the server has it, but nobody knows
  await loseAnswer(other, 'Report/Add')
  await process(other, '去毛刺').getByText('报工').click()
  await field(other, '实做数').fill('5')
  await field(other, '工时(h)').fill('2')
  await tap(other, '提交')
  await other.getByText('网络超时').waitFor()
  expect(await field(other, '实做数').inputValue()).toBe('5')
  // The first try was saved without an answer, so a second one asks before it sends. Cancelling
  // leaves the figures at 5 pieces, not 10.
  await tap(other, '提交')
  await other.getByText('可能已经保存').waitFor()
  await tap(other, '取消')
  await other.goBack()
  await expect.poll(() => figures(other, '去毛刺')).toEqual([60, 5, 0, 1, 5, 5])
  // the next pieces have hours of their own
  await process(other, '去毛刺').getByText('报工').click()
  expect(await field(other, '工时(h)').inputValue()).toBe('')

  await page.goBack()
  await strip.getByText('100%').nth(1).waitFor()
})

test('two phones and a tablet have the same process open, and report each piece once', async () => {
  const address = '/pagesA/manufacture/processreport/list'
  // The phones belong to different users, and each opens the same process before anything is
  // reported.
  const phones = await Promise.all(
    ['13800000001', '13800000002'].map(async (user) => openApp({ storage: await loggedIn(user), address })),
  )
  for (const phone of phones) {
    await search(phone, 'SC-042')
    await phone.locator('.info-card', { hasText: 'SC-042-1' }).getByLabel('工序汇报').click()
    await process(phone, '钻孔攻丝').getByText('报工').click()
  }
  const tablet = await openApp({
    storage: await loggedIn('13800000005'),
    address: '/pagesA/manufacture/productionReporting/list',
    width: 1024,
    height: 768,
  })
  await tablet.locator('.my-popup .station', { hasText: '数控车床 1#' }).click()
  await search(tablet, 'SC-042')
  await tablet
    .locator('.info-card', { hasText: '工序：钻孔攻丝' })
    .getByRole('button', { name: '报工' })
    .click()
  const quantities = (page: Page) =>
    Promise.all(['实做数', '良品数', '不良品数'].map((label) => field(page, label).inputValue()))
  // Within this test the name hides the helper above: it gives the button and neither taps it nor
  // waits for a stamp.
  const submit = (page: Page) => page.getByRole('button', { name: '提交', exact: true })

  const [page, other] = phones as [Page, Page]
  for (const one of [page, other, tablet])
    await expect.poll(() => quantities(one)).toEqual(['162', '162', '0'])
  // A box holds 12 pieces, so 162 pieces read as 13.5 boxes once the unit is changed.
  for (const one of [other, tablet]) {
    await one.getByRole('button', { name: '单位' }).click()
    await one.getByText('箱', { exact: true }).click()
    await expect.poll(() => quantities(one)).toEqual(['13.5', '13.5', '0'])
  }
  await field(other, '实做数').fill('10')
  await submit(other).tap()
  // 78 pieces were made before, 240 planned less the 162 offered. 10 boxes add 120 and make 198.
  await expect.poll(() => figures(other, '钻孔攻丝')).toEqual([240, 198, 0, 1, 198, 198])

  // without an answer nobody knows what is left
  await field(page, '不良品数').fill('2')
  // The reading of the processes fails once, so the phone can't tell how much is left and has to
  // keep the form as it was typed.
  await page.route('**/AssignCraft/GetList*', (route) => route.abort(), { times: 1 })
  await submit(page).tap()
  await page.getByText('网络超时').waitFor()
  expect(await quantities(page)).toEqual(['162', '160', '2'])
  // what was typed stays, and a double tap, quick or slow, sends nothing that nobody has seen
  await submit(page).tap()
  // A slow second tap falls while the message is still up. It is forced, since the usual checks
  // would wait for the button to be free.
  await page.waitForTimeout(600)
  await submit(page).tap({ force: true })
  await page.getByText('只剩 42 件').waitFor()
  // 240 - 198 = 42 are left. The 2 defective pieces stay as typed and the good ones drop to 40.
  await expect.poll(() => quantities(page)).toEqual(['42', '40', '2'])
  await page.getByText('只剩 42 件').waitFor({ state: 'hidden' })
  await submit(page).tap()
  // 198 + 40 good and 2 defective fill the plan of 240 exactly.
  await expect.poll(() => figures(page, '钻孔攻丝')).toEqual([240, 238, 2, 1, 240, 240])
  const { uToken } = await loggedIn()
  const wages = await rows('systemManager/Print/HourlyWages', { Assign_Name: 'SC-042' }, uToken)
  // Newest first: 40 good pieces from this phone and the 10 boxes as 120 pieces, so wages count
  // pieces whatever unit was typed.
  expect(wages.slice(0, 2).map((one) => one.ReportEntry_Qualified)).toEqual([40, 120])

  // The tablet still holds its 13.5 boxes from the start. The refusal has to bring it down to
  // zero.
  await submit(tablet).tap()
  await tablet.getByText('只剩 0 件').waitFor()
  await expect.poll(() => quantities(tablet)).toEqual(['0', '0', '0'])
})

test('nobody is paid in the morning since yesterday, though he has looked at his report at night', async () => {
  const address = '/pagesA/manufacture/processreport/list'
  const page = await openApp({ storage: await loggedIn(), address })
  await search(page, 'SC-040')
  await page.locator('.info-card', { hasText: 'SC-040-1' }).getByLabel('工序汇报').click()
  const start = row(page, '开工时间')
  // Sets the page's clock, opens the report and checks which start time it offers. The previous
  // report must be closed first, or its start time could be taken for the new one.
  const opens = async (days: number, time: string, began: string) => {
    await start.waitFor({ state: 'hidden' })
    const day = dayjs().add(days, 'day').format('YYYY-MM-DD')
    await page.clock.setFixedTime(`${day}T${time}:00+08:00`)
    await process(page, '数控车').getByText('报工').click()
    await start.getByText(`${began}:00`).waitFor()
  }
  await opens(0, '16:30', '16:30')
  await start.getByRole('button').last().click()
  // Picking 08 in the first column changes the hour alone, so 16:30 becomes 08:30.
  await page.locator('.van-picker-column:visible').first().getByText('08').first().dispatchEvent('click')
  await page.locator('.van-picker__confirm:visible').click()
  await start.getByText('08:30:00').waitFor()
  await page.goBack()
  // The report was left without being sent, yet the chosen start still counts later on the same
  // day.
  await opens(0, '23:30', '08:30')
  await page.goBack()
  // On the next day the remembered 08:30 is dropped and the current time is offered, otherwise the
  // hours would run on from yesterday.
  await opens(1, '07:00', '07:00')
})

test('a report that the next process builds on is taken back after that one, and corrected', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/manufacture/processreportbatch/list' })
  await page.locator('.search-bar input').fill('SC-003')
  await page.keyboard.press('Enter')
  await page.getByText('总计(7)').waitFor()

  // The second report builds on the first, so it has to be taken back before that one can be.
  const [welded, sent, returned] = ['HB245970', 'HB245976', 'HB245975'] as const
  await takeBack(page, welded)
  await page.getByText(`已被单据 ${sent} 引用，不能反审核`).waitFor()
  await back(page)

  // pieces that come back from a supplier
  await takeBack(page, returned)
  await stamp(page, '已暂存')
  const good = cell(page, 4).getByRole('textbox')
  const pieces = await good.inputValue()
  await good.fill('905')
  await tap(page, '提交')
  // Only 798 pieces can be taken over, so 905 is refused. The old number is put back and the
  // report submitted unchanged.
  await page.getByText('最多可转入798').waitFor()
  await good.fill(pieces)
  await submit(page)
  await takeBack(page, sent)
  await stamp(page, '已暂存')
  expect(await cell(page, 3).innerText()).toBe('798 件')
  await back(page)

  await takeBack(page, welded)
  await stamp(page, '已暂存')
  // A report with neither good nor defective pieces is refused.
  for (const column of [4, 5]) await cell(page, column).getByRole('textbox').fill('0')
  await tap(page, '提交')
  await page.getByText('请输入合格数').waitFor()
  await cell(page, 4).getByRole('textbox').fill('799')
  await cell(page, 5).getByRole('textbox').fill('3')
  await cell(page, 5).getByRole('textbox').blur()
  // The total follows the two fields, 799 + 3 = 802. With the defective ones set to 1 afterwards
  // the report ends at 800.
  expect(await cell(page, 3).innerText()).toBe('802 件')
  await cell(page, 5).getByRole('textbox').fill('1')
  // a year earlier, at the same time of day
  await cell(page, 9).click()
  const year = page.locator('.van-picker-column:visible').first()
  await year.getByText(String(new Date().getFullYear() - 1)).click()
  await page.locator('.van-picker__confirm:visible').click()
  await submit(page)
  // The list holds one row for this report, and the hours must match its own start and end, with
  // 3,600,000 ms to the hour. Choosing another year must not move the time of day from 08:00:00.
  const [{ ReportEntry_StartTime: start, ReportEntry_Deadline: end, ReportEntry_Hours: hours }] = (await rows(
    'Manufacture/ReportEntry/GetList',
    { Report_Name: welded },
    storage.uToken,
  )) as [Record<string, string>]
  expect(start).toMatch(/ 08:00:00$/)
  expect(hours).toBe((Date.parse(end!) - Date.parse(start!)) / 3_600_000)

  await page.locator('.info-card:visible', { hasText: sent }).getByText('已暂存').waitFor()
  // The later report is still a draft and can go out again now that the one it builds on is
  // approved.
  await page.locator('.info-card:visible', { hasText: sent }).click()
  await submit(page)

  const other = await openApp({ storage, address: '/pagesA/manufacture/processreport/list' })
  await other.locator('.info-card', { hasText: 'SC-003-1' }).getByLabel('工序汇报').click()
  // 799 of the 1599 good pieces come from the corrected report, and with its 1 defective piece
  // 1600 were made.
  expect(await figures(other, '焊接')).toEqual([2400, 1599, 1, 1, 1600, 1600])
  expect(await figures(other, '喷塑')).toEqual([2400, 798, 0, 1, 798, 798])
})

test('work is paused once, the right material is fed in, and an inspector called with all that was chosen', async () => {
  const storage = await loggedIn()
  // a machine without a name is in nobody's way
  await ask('stand-in/fill', { body: { entity: 'Station', rows: [{ Station_Nick: null }] } })
  const pauses = () =>
    rows(
      'Manufacture/AssignHour/QryDetail',
      { AssignProduct_Name: 'SC-002-1', AssignHour_Busy: 2 },
      storage.uToken,
    )
  // Pauses may exist already, so the test counts how many are added; the double click may add one.
  const before = (await pauses()).length
  const page = await openApp({ storage, address: '/pagesA/manufacture/processreport/list' })
  await page.locator('.info-card', { hasText: 'SC-002-1' }).getByLabel('工序汇报').click()
  const washing = page.locator('.info-card:visible', { hasText: '2 清洗' })
  await washing.getByText('暂停', { exact: true }).dblclick()
  await washing.getByText('已暂停').waitFor()
  expect(await pauses()).toHaveLength(before + 1)

  const chooseMaterial = async () => {
    await washing.getByText('操作').click()
    await tap(page, '投料')
    // The chosen card sets the material that is wanted, against which the scanned label is
    // checked.
    await page.locator('.feeding .info-card', { hasText: 'YL-0002' }).click()
  }
  const feed = async (material: string, batch: string) => {
    // a hand scanner types into whatever has the focus; the last label counts, also when the first answer is late
    await page.getByPlaceholder('请扫描投料码').and(page.locator(':focus')).waitFor()
    // The answer to the first label comes 300 ms late, after the second was scanned. The batch in
    // the form must still be that of the second.
    await next('PSIBase/Decode/DecodeSource', 'delay', { ms: 300 })
    for (const label of [`${material}+P0`, `${material}+${batch}`]) {
      await page.keyboard.type(label)
      await page.keyboard.press('Enter')
    }
    await expect.poll(() => row(page, '批号').getByRole('textbox').inputValue()).toBe(batch)
    await tap(page, '提交')
  }
  await chooseMaterial()
  // The label is for another material than the card chosen, so nothing is stored; the records
  // start at 1 with the next one.
  await feed('FL-0001', 'P1')
  await page.getByText('投料错误').waitFor()
  // the server has it, but nobody knows
  await loseAnswer(page, 'Feed/Add')
  await feed('YL-0002', 'P2')
  await page.getByText('网络超时').waitFor()
  await page.getByText('投料记录(1)').waitFor()
  // The record can be seen in the list, but sending the same form again would store it twice, so
  // the form asks first.
  await tap(page, '提交')
  await page.getByText('可能已经保存').waitFor()
  await tap(page, '取消')
  await page.goBack()
  // A fresh form with a new batch is a new feed and is saved without the question.
  await chooseMaterial()
  await feed('YL-0002', 'P3')
  await page.getByText('投料记录(2)').waitFor()
  // once they are seen to be there, the next ones need no question
  await loseAnswer(page, 'Feed/Add')
  await feed('YL-0002', 'P4')
  await page.getByText('投料记录(3)').waitFor()
  // The old form still asks after the lost answer, but the next label replaces what it holds.
  await tap(page, '提交')
  await tap(page, '取消')
  await feed('YL-0002', 'P5')
  await page.getByText('投料记录(4)').waitFor()
  // nobody knows whether the same label once more is the next box
  const field = (name: string) => row(page, name).getByRole('textbox')
  const scan = async (batch = '') => {
    await page.getByPlaceholder('请扫描投料码').click()
    await page.keyboard.type(`YL-0002+${batch}`)
    await page.keyboard.press('Enter')
    const read = () => Promise.all(['物料', '批号'].map((name) => field(name).inputValue()))
    await expect.poll(read).toEqual(['YL-0002', batch])
  }
  await scan()
  // The pauses between the keys make this typing by hand and not a scanner, so the batch is added
  // to the material already read.
  await field('批号').pressSequentially('P6', { delay: 80 })
  await loseAnswer(page, 'Feed/Add')
  await tap(page, '提交')
  await page.getByText('投料记录(5)').waitFor()
  await scan()
  await tap(page, '提交')
  // The user confirms that this is another box, so a record without a batch is stored as the
  // sixth.
  await tap(page, '再次保存')
  await page.getByText('投料记录(6)').waitFor()
  // after goods that were typed another label is the next box
  for (const [name, text] of [
    ['物料', 'YL-0002'],
    ['批号', 'P7'],
  ] as const)
    await field(name).pressSequentially(text, { delay: 80 })
  await loseAnswer(page, 'Feed/Add')
  await tap(page, '提交')
  await page.getByText('投料记录(7)').waitFor()
  // but not that of the same batch
  await scan('P7')
  await tap(page, '提交')
  await tap(page, '取消')
  await scan('P8')
  await tap(page, '提交')
  await page.getByText('投料记录(8)').waitFor()
  const fed = await rows('Manufacture/Feed/GetList', { Feed_MaterialName: 'YL-0002' }, storage.uToken)
  // Newest first, with the sixth record as the empty batch. None of the cancelled tries is among
  // them.
  expect(fed.map((one) => one.Feed_BatchNo || '')).toEqual(['P8', 'P7', '', 'P6', 'P5', 'P4', 'P3', 'P2'])
  // Each stored feed has its own number, also those sent after a lost answer.
  expect(new Set(fed.map((one) => one.Feed_Name)).size).toBe(8)
  await page.goBack()

  await washing.getByText('操作').click()
  await tap(page, '呼检')
  // one label after the other, and one that no machine has
  const station = page.getByPlaceholder('请扫描设备标签')
  await station.and(page.locator(':focus')).waitFor()
  // The empty entry stands for a label that no machine has: it is typed as 冲床 9 and has to clear
  // the field. The others are typed in small letters and come back as the machine's proper name.
  for (const name of ['冲床 200T', '冲床 110T', '', '冲床 110T']) {
    await page.keyboard.type(name.toLowerCase() || '冲床 9')
    await page.keyboard.press('Enter')
    await expect.poll(() => station.inputValue()).toBe(name)
  }
  // a name that was begun is left for the list, and nothing chosen there
  await station.fill('冲床 1')
  await row(page, '设备').getByLabel('选择').click()
  await page.getByText('请选择机台').waitFor()
  await page.goBack()
  // The list was left without a choice, so the half-typed name gives way to the last machine that
  // was chosen.
  await expect.poll(() => station.inputValue()).toBe('冲床 110T')
  await page.getByLabel('展示更多').click()
  await choose(page, '供应商', '苏州创元')
  await tap(page, '确定')
  await page.getByText('提交成功').waitFor()
  // The call is read back from the server, to show that the supplier behind the extra fields was
  // sent too.
  const [call] = await rows('Manufacture/Call/GetList', { Call_Nature: 2 }, storage.uToken)
  expect(call).toMatchObject({
    Call_StationNick: '冲床 110T',
    Call_ProcessNick: '清洗',
    Call_SupplierNick: expect.stringContaining('苏州创元'),
  })
})
