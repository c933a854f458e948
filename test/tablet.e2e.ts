/*
 * Works the production page of a tablet beside a machine, together with other tablets and phones
 * that act on the same orders. Each test opens a page per user and lets one change what another
 * still shows, then checks that the next action goes by the state on the server. Requests are
 * delayed, refused or cut off at chosen moments to see what the page does without an answer. The
 * last test sets the clock of its pages by hand and ends by adding up the hours and wages, so its
 * times and their order make up the expected figures.
 */
import dayjs from 'dayjs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Row } from '../src/utils/records'
import { openApp } from './app'
import { back, row, search, tap } from './document'
import { open } from './road'
import { ask, loggedIn, logIn, loseAnswer, next, rows } from './session'

/**
 * Spread into openApp, so that the tablets get the same page and the same size of screen.
 */
const tablet = { address: '/pagesA/manufacture/productionReporting/list', width: 1024, height: 768 }
const state = (page: Page) => page.locator('.bar .station-state')
const chooseStation = (page: Page, name: string) =>
  page.locator('.my-popup .station', { hasText: name }).click()

/** The card of a process of an order, wherever it stands in the list. */
async function card(page: Page, order: string, process: string) {
  const found = page.locator('.info-card', { hasText: order }).filter({ hasText: `工序：${process}` })
  // Cards further down appear in the page only after scrolling. The loop has no limit of its own:
  // for a card that never comes, it is the test's timeout that ends it.
  while (!(await found.count())) {
    await page.mouse.wheel(0, 500)
    await page.waitForTimeout(100)
  }
  await found.evaluate((card) => card.scrollIntoView({ block: 'center' }))
  // The locator looks the card up anew at each use, so it and its act still work after the list
  // has been drawn again.
  return Object.assign(found, { act: (name: string) => found.getByRole('button', { name }).click() })
}

test('a tablet works beside its machine while others report; who is called comes and helps', async () => {
  const page = await openApp({ storage: await loggedIn('13800000005'), ...tablet })
  // those of his own workshop
  await expect.poll(() => page.locator('.my-popup .station').count()).toBe(4)
  await chooseStation(page, '数控车床 1#')
  await state(page).getByText('空闲').waitFor()

  // a card of the second page changes where it stands
  const turning = await card(page, 'SC-050-1', '数控车')
  await turning.act('报工')
  await page.getByLabel('实做数', { exact: true }).fill('5')
  const place = (await turning.boundingBox())!.y
  // read before the report is sent, and after
  await next('GetAssignCraft11300', 'delay', { ms: 2000, times: 2 })
  await tap(page, '提交')
  // what is left isn't known yet: no form opens that would report it twice
  await expect.poll(() => page.locator('.van-overlay:visible').count()).toBe(0)
  await turning.act('报工')
  await turning.getByText('45/60').waitFor()
  // Reloading the figures must not move the card under the user's finger, even though it belongs
  // to the second page of the list.
  expect((await turning.boundingBox())!.y).toBe(place)

  const phone = await openApp({ storage: await loggedIn(), address: tablet.address })
  await phone.getByText('请选择机台').waitFor()
  await chooseStation(phone, '数控车床 2#')
  await phone.getByText('总计 60 条数据').waitFor()
  await (await card(phone, 'SC-002-1', '数控车')).act('报工')
  // The proposed quantity is sent as it is. It finishes the process, which therefore leaves the
  // list: 60 becomes 59.
  await tap(phone, '提交')
  await phone.getByText('总计 59 条数据').waitFor()

  // The tablet isn't told of the phone's report and still shows 60. Its own start below brings the
  // list up to date.
  await page.getByText('总计 60 条数据').waitFor()
  await turning.act('开始')
  await state(page).getByText('运行').waitFor()
  await page.getByText('总计 59 条数据').waitFor()
  await turning.act('暂停')
  await state(page).getByText('暂停').waitFor()

  await page.getByRole('button', { name: '呼叫' }).click()
  await page.getByRole('radio', { name: '设备故障' }).click()
  await row(page, '提醒人').getByText('周伟,王强').waitFor()
  // The & must survive the way through the request and the message; the helper's card is looked up
  // by the full text.
  await row(page, '异常原因').getByRole('textbox').fill('主轴异响 & 漏油')
  await tap(page, '确定')
  await state(page).getByText('异常').waitFor()

  const helper = await openApp({ storage: await loggedIn('13800000002'), address: '/pages/message/list' })
  await helper.locator('.group', { hasText: '主轴异响' }).click()
  await helper.locator('.talk p', { hasText: '主轴异响' }).click()
  const call = helper.locator('.info-card', { hasText: '主轴异响 & 漏油' })
  await call.getByRole('button', { name: '应答' }).click()
  await tap(helper, '确定')
  await call.waitFor({ state: 'detached' })
  await tap(helper, '待处理')
  await call.getByRole('button', { name: '完成' }).click()
  await row(helper, '问题类型').click()
  await tap(helper, '机械故障')
  await tap(helper, '提交')
  await helper.getByText('维修成功').waitFor()
  await call.waitFor({ state: 'detached' })

  // After the repair the machine is back in the state it had before the call. The station isn't
  // chosen again, so the tablet must have remembered it.
  await page.reload()
  await state(page).getByText('暂停').waitFor()
})

test('a mold goes through its steps, and only the machine that it was put on has it', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, ...tablet })
  const step = async (name: string) => {
    await page.locator('.steps').getByText(name).click()
    await page.getByText('操作成功').waitFor()
  }
  // Doesn't wait for the outcome, since the first attempt is meant to be refused.
  const mount = async (mold: string) => {
    await page.locator('.steps').getByText('上模').click()
    await row(page, '模具').click()
    await tap(page, mold)
    await tap(page, '确定')
  }
  const goTo = async (station: string) => {
    await page.locator('.bar .station').click()
    await chooseStation(page, station)
    await page.getByRole('button', { name: '上下模' }).click()
  }
  await chooseStation(page, '冲床 110T')
  await page.getByRole('button', { name: '上下模' }).click()
  await next('MoldHour/Add', 'refuse', { message: '模具正在保养' })
  await mount('座椅滑轨折弯模 右')
  await page.getByText('模具正在保养').waitFor()
  await mount('座椅滑轨折弯模 右')
  await page.getByText('操作成功').waitFor()
  // The log has refused requests too, so the first two entries are both attempts at the same mold.
  // Entries are used by position, which needs a log without earlier ones of this kind.
  const logged = async () => {
    const log: { address: string; body: Row }[] = await ask('stand-in/log')
    return log.filter(({ address }) => address.includes('MoldHour/Add')).map(({ body }) => body)
  }
  // a colleague changes it
  const { MoldHour_Station } = (await logged())[0]!
  // Sent past the page, which still believes that its own mold is on. The steps taken there later
  // must carry the colleague's mold.
  for (const step of [{ MoldHour_Type: 5 }, { MoldHour_Type: 1, MoldHour_Mold: 'his' }])
    await ask('erp/main/api/api/PSIBase/MoldHour/Add', {
      token: storage.uToken,
      body: { ...step, MoldHour_Station },
    })

  await goTo('数控折弯机')
  await mount('座椅滑轨折弯模 左')
  await step('调机开始')
  // The other machine has its own mold with one step done. Back here, neither that mold nor that
  // step may show.
  await goTo('冲床 110T')
  for (const name of ['调机开始', '调机完成', '调机首检', '下模']) await step(name)
  await page.locator('.steps').getByText('上模').waitFor()

  const steps = await logged()
  // Entries 2 and 3 are the colleague's, so the mold of the second machine is first found at entry
  // 4.
  const [right, left] = [steps[0]!.MoldHour_Mold, steps[4]!.MoldHour_Mold]
  expect(steps.map((one) => [one.MoldHour_Type, one.MoldHour_Mold])).toEqual([
    [1, right],
    [1, right],
    [5, undefined],
    [1, 'his'],
    [1, left],
    [2, left],
    [2, 'his'],
    [3, 'his'],
    [4, 'his'],
    [5, ''],
  ])
})

test('two tablets and a phone share a shift, and its hours and wages are what happened', async () => {
  // what was reported by the clock on the wall may be later than this shift
  await ask('stand-in/reset', { body: {} })
  const storage = await loggedIn()
  const [one, two, phone] = await Promise.all([
    openApp({ storage: await loggedIn('13800000005'), ...tablet }),
    openApp({ storage: await loggedIn('13800000002'), ...tablet }),
    openApp({ storage, address: '/pagesA/manufacture/processreport/list' }),
  ])
  await chooseStation(one, '数控车床 1#')
  await chooseStation(two, '数控车床 2#')
  for (const page of [one, two, phone]) await search(page, 'SC-040')
  await phone.getByLabel('工序汇报').click()
  // The tablet and the phone write the process differently on their cards, and the pattern takes
  // either form.
  const button = (page: Page, action: string, process = '数控车') =>
    page
      .locator('.info-card:visible', { hasText: RegExp(`工序：${process}|\\d ${process}`) })
      .getByRole('button', { name: action })
  await button(phone, '开始').waitFor()

  const day = dayjs().format('YYYY-MM-DD')
  const at = async (time: string) => {
    // Date stands still at this time while timers go on running, so waiting and messages still
    // work. All three pages are set together, or they would disagree about the hour.
    for (const page of [one, two, phone]) await page.clock.setFixedTime(`${day}T${time}:00+08:00`)
  }
  const press = async (page: Page, action: '开始' | '暂停', told: string, process?: string) => {
    await button(page, action, process).click()
    await page.getByRole('alert').getByText(told).waitFor()
  }
  /** Not in the last form, which may still be closing. */
  const report = async (process?: string) => {
    await row(one, '开工时间').waitFor({ state: 'hidden' })
    await button(one, '报工', process).click()
  }
  // Checks the hour that the form proposes before changing it. If began is given, that hour is
  // picked instead.
  const submit = async (made: string, proposed: string, began = '', told = '添加成功') => {
    await one.getByLabel('实做数', { exact: true }).fill(made)
    const start = row(one, '开工时间').getByRole('button').last()
    expect(await start.innerText()).toBe(`${proposed}:00:00`)
    if (began) {
      await start.click()
      await one.locator('.van-picker-column:visible').first().getByText(began).click()
      await one.locator('.van-picker__confirm:visible').click()
    }
    // what the last one was told says nothing of this one
    await one.getByText(told).waitFor({ state: 'hidden' })
    await tap(one, '提交')
    await one.getByText(told).waitFor()
  }

  await at('08:00')
  await press(one, '开始', '已开始')
  // the others still show what was
  await at('08:30')
  // This list was loaded before the start at 08:00, yet the form has to show that time, and a
  // second start must be turned down.
  await button(two, '报工').click()
  await row(two, '开工时间').getByText('08:00:00').waitFor()
  await two.goBack()
  await press(two, '开始', '工序已在运行')

  await at('09:00')
  await press(one, '开始', '已开始', '去毛刺')

  await at('10:00')
  await report()
  // Left without sending. The remark must not turn up in a later report, which the last check of
  // this test confirms.
  await row(one, '备注').getByRole('textbox').fill('夜班')
  await one.goBack()
  await report('去毛刺')
  await submit('3', '09')
  await report()
  await row(one, '不良原因').click()
  await tap(one, '撞刀')
  // The hour of the report just sent is proposed, 10. The turning went on beside it since 08, so
  // that is picked and gives 2 hours.
  await submit('5', '10', '08')

  // the server has it, but the tablet begins anew before it knows
  await at('11:00')
  await loseAnswer(one, 'Report/Add')
  await report('去毛刺')
  // The report is stored although the tablet was told of a timeout. That is why 11 is proposed at
  // 17:00, even after the reload.
  await submit('2', '10', '', '网络超时')
  await one.reload()
  await search(one, 'SC-040')

  await at('12:00')
  await press(phone, '开始', '工序已在运行')
  // The read that fails comes before the pause itself, so nothing has been stopped yet and the
  // second press succeeds.
  await phone.route('**/AssignCraft/GetList*', (route) => route.abort(), { times: 1 })
  await press(phone, '暂停', '网络超时')
  await press(phone, '暂停', '已暂停')
  await at('12:30')
  await press(two, '暂停', '工序当前未在运行')
  await at('13:00')
  await press(two, '开始', '已开始')
  await at('14:30')
  // Started at the second machine and paused from the first. The 90 minutes still belong to JC-02,
  // where the run began.
  await press(one, '暂停', '已暂停')
  await at('15:00')
  await press(one, '开始', '已开始')
  await at('17:00')
  await report()
  // The process stood still or ran elsewhere after 12:00, so 15 is picked in place of the proposed
  // 11. This report also ends the run, without a pause.
  await submit('15', '11', '15')

  // Changes the user on the same tablet. The station isn't chosen again, so it has to outlast the
  // logout.
  const comes = async (user: string) => {
    await back(one)
    for (const entry of ['我的', '更多', '退出登录', '已阅读并同意']) await tap(one, entry)
    await logIn(one, user)
    await one.locator('.work').waitFor()
    await open(one, '智造平板')
    await search(one, 'SC-040')
  }
  // Looks at the proposed start and leaves the form without sending, so it can be repeated without
  // changing the hours.
  const proposes = async (began: string) => {
    await report('去毛刺')
    await row(one, '开工时间').getByText(`${began}:00`).waitFor()
    await one.goBack()
  }
  // the next shift is paid since it came, but not for what a phone has reported meanwhile
  await at('18:00')
  await comes('13800000002')
  await at('18:30')
  await button(phone, '报工', '去毛刺').click()
  await phone.getByLabel('实做数', { exact: true }).fill('1')
  await tap(phone, '提交')
  await phone.getByText('添加成功').waitFor()
  await at('19:00')
  await proposes('18:30')
  // The newest entry is the phone's. Once it is withdrawn and removed, the proposal must fall back
  // from 18:30 to the arrival at 18:00.
  const [last] = await rows('Manufacture/ReportEntry/GetList', { Assign_Name: 'SC-040' }, storage.uToken)
  const body = { F_Id: last!.ReportEntry_Report, Report_Status: '10000' }
  for (const action of ['RollbackAudit', 'Remove'])
    await ask(`erp/main/api/api/Manufacture/Report/${action}`, { token: storage.uToken, body })
  await proposes('18:00')

  // a colleague was there in between
  await comes('13800000005')
  await proposes('19:00')
  await at('20:00')
  await comes('13800000002')
  // Coming a second time doesn't begin a new shift: the first arrival at 18:00 still counts,
  // though a colleague came at 19:00.
  await proposes('18:00')
  // When the earlier reports are refused, the form still opens and proposes 20:00, the time on the
  // clock. When the connection breaks, there is a message instead. Neither may stick: the next
  // form has 18:00 again.
  await next('ReportEntry/GetList', 'refuse')
  await proposes('20:00')
  await one.route('**/ReportEntry/GetList*', (route) => route.abort(), { times: 1 })
  await report('去毛刺')
  await one.getByText('网络超时').waitFor()
  await proposes('18:00')
  // who reports for that colleague is proposed his hours
  await report('去毛刺')
  await row(one, '操作员').click()
  await one.locator('.line-table').getByText('周伟').click()
  await one.getByText('孙大勇').filter({ visible: true }).last().click()
  await tap(one, '确定')
  await row(one, '开工时间').getByText('19:00:00').waitFor()

  const told = async (path: string, keyword: object, ...fields: string[]) =>
    (await rows(path, keyword, storage.uToken)).map((row) => fields.map((field) => row[field]))
  const hours = ['AssignHour_StationName', 'AssignHour_Minute']
  const task = { AssignProduct_Name: 'SC-040-1' }
  // Newest first. A start has 0 minutes; a pause or the closing report has those since the start:
  // 08:00 to 12:00 is 240, 13:00 to 14:30 is 90 and 15:00 to 17:00 is 120.
  expect(
    await told('Manufacture/AssignHour/QryDetail', task, 'AssignHour_Time', 'AssignHour_Busy', ...hours),
  ).toEqual([
    [`${day} 17:00:00`, 3, 'JC-01', 120],
    [`${day} 15:00:00`, 1, 'JC-01', 0],
    [`${day} 14:30:00`, 2, 'JC-02', 90],
    [`${day} 13:00:00`, 1, 'JC-02', 0],
    [`${day} 12:00:00`, 2, 'JC-01', 240],
    [`${day} 09:00:00`, 1, 'JC-01', 0],
    [`${day} 08:00:00`, 1, 'JC-01', 0],
  ])
  // Added up by process and station: 240 + 120 = 360 for the turning at JC-01. The deburring there
  // was started but never stopped, so it stays at 0.
  expect(await told('Manufacture/AssignHour/QryList', task, ...hours)).toEqual([
    ['JC-01', 360],
    ['JC-02', 90],
    ['JC-01', 0],
  ])
  const wages = ['Process_Nick', 'ReportEntry_BypcsAmount', 'ReportEntry_Hours']
  // The amount goes by pieces, not by hours: 15 turned pieces give 5.25 and 5 give 1.75, both 0.35
  // apiece. The hours run from the chosen start to the report.
  expect(
    (await told('systemManager/Print/HourlyWages', { Assign_Name: 'SC-040' }, ...wages)).slice(0, 4),
  ).toEqual([
    ['数控车', 5.25, 2],
    ['去毛刺', 0.12, 1],
    ['数控车', 1.75, 2],
    ['去毛刺', 0.18, 1],
  ])
  const entries = ['ReportEntry_StationNick', 'FaultStr', 'Remark']
  // The reason for the fault is found at the 5 turned pieces alone, and no entry has the abandoned
  // remark.
  expect((await told('Manufacture/ReportEntry/GetList', task, ...entries)).slice(0, 4)).toEqual([
    ['数控车床 1#', null, null],
    ['数控车床 1#', null, null],
    ['数控车床 1#', '撞刀', null],
    ['数控车床 1#', null, null],
  ])
})
