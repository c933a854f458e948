/*
 * Checks what a user sees and what the server keeps when sessions begin, end, expire or change in
 * the middle of work. The tests act through the page and then ask the server directly with a
 * token, so that what is shown can be compared with what is stored. Failures and delays are
 * arranged with next or page.route, which has to happen before the tap that runs into them. The
 * page keeps its session in localStorage under keys beginning with varnolt:, and the tests read,
 * plant and alter these.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { App } from 'vue'
import { base, openApp } from './app'
import { back, card, choose, listed, row, stamp, tap } from './document'
import { ask, loggedIn, logIn, loginForm, next, rows } from './session'

/**
 * Expects the list of companies to be open, and returns once the menu stands again, so a caller
 * can go on at once.
 */
async function enterOther(page: Page) {
  await page.getByText('深圳市蓝岸').click()
  await page.getByText('确定切换').click()
  await approvals(page).waitFor()
}
/**
 * A key that is absent reads as an empty string and not as null, which is what a check for cleared
 * data compares with.
 */
const stored = (page: Page, key: string) =>
  page.evaluate((key) => JSON.parse(localStorage.getItem(`varnolt:${key}`) ?? '""'), key)
const menu = (page: Page) => page.locator('.work')
const tabs = (page: Page) => page.locator('.host-tabs')
const approvals = (page: Page) => menu(page).getByRole('button', { name: '审批中心' })
/** The numbers on the messages tab and on the approval center, each '' when it isn't there. */
const badges = (page: Page) =>
  page.evaluate(() =>
    ['.host-tabs', '.work'].map((part) => document.querySelector(`${part} .van-badge`)?.textContent ?? ''),
  )
/** The same as the server knows them. */
async function numbersOf(user: string) {
  const { uToken: token } = await loggedIn(user)
  const { Data: talks } = await ask('dc/user/server/api/Talk/GetAll', { token })
  const { Data: count } = await ask('erp/main/api/api/Audit/OrderAudit/GetWorkCount', { token })
  const unread = talks.filter((talk: { Talk_Done: boolean }) => !talk.Talk_Done).length
  // Zero turns into an empty text, because badges gives the same for a badge that isn't there; 3
  // turns into '3'.
  return [unread, count].map((number) => (number ? String(number) : ''))
}
/** A sales order, ready to be submitted; gives its number. */
async function write(page: Page, customer: string) {
  // Leaves the page on the unsaved order, with one product in a quantity of 3. The number is
  // already in the form at that point, so a test can look for the order on the server whether or
  // not a submit went through.
  await menu(page).getByRole('button', { name: '销售订单', exact: true }).click()
  await tap(page, '新增')
  await choose(page, '客户名称', customer)
  await tap(page, '搜索并添加产品')
  await page.getByRole('button', { name: '选择', exact: true }).first().click()
  await page.getByLabel('数量', { exact: true }).fill('3')
  await tap(page, '确定')
  await card(page).waitFor()
  return row(page, '订单编号').locator('input').inputValue()
}
/** What the server has of it: who made it, and how many are asked to approve it. */
async function orderOf(token: string, SalesOrder_Name: string) {
  // The default in the destructuring below takes F_Id as the order's id where a row brings no
  // SalesOrder_Id.
  const found = await rows('PSISales/SalesOrder/GetList', { SalesOrder_Name }, token)
  const records = (id: unknown) =>
    ask(`erp/main/api/api/Audit/OrderAudit/GetOrderAuditRecordByOrderId?OrderId=${id}`, { token })
  // Gives one entry for each order found under the number, so an order stored twice gives two and
  // fails a comparison with a list of one.
  return Promise.all(
    found.map(async ({ F_Id, SalesOrder_Id = F_Id, CustomerNick, SalesOrder_BillerNick: maker }) => ({
      CustomerNick,
      maker,
      approvers: (await records(SalesOrder_Id)).Data.length,
    })),
  )
}
/**
 * Logins are counted where they arrive, so one that the page sent without showing anything is
 * counted too.
 */
const logins = async () =>
  ((await ask('stand-in/log')) as { address: string }[]).filter(({ address }) => /User\/Login$/.test(address))

test('a login by name: refused, unanswered, then accepted; the next one finds nothing of it', async () => {
  const page = await openApp()
  const console: string[] = []
  page.on('console', (message) => console.push(message.text()))
  const { name, password, submit } = loginForm(page)
  expect(await tabs(page).isVisible()).toBe(false)

  await name.fill('13800000002')
  await password.fill('wrong')
  await submit.click()
  await page.getByText('用户名不存在或密码错误！').waitFor()
  expect([await name.inputValue(), await password.inputValue()]).toEqual(['13800000002', 'wrong'])

  await password.fill('abc123')
  await page.context().setOffline(true)
  await submit.click()
  await page.getByText('登录失败').waitFor()
  await page.context().setOffline(false)
  // a menu that can't be read leaves nobody half logged in
  await next('GetUserMenus', 'refuse', { message: '服务忙' })
  // The login itself is accepted this time and the menu after it is refused, so the form must
  // still be there.
  await submit.click()
  await page.getByText('服务忙').waitFor()
  expect(await submit.isVisible()).toBe(true)
  // whoever tries next may belong to another data centre
  expect(await page.evaluate(() => localStorage.getItem('varnolt:chooseHost'))).toBe('{}')

  // This goes through loggedIn, so it stands before the logins are counted; otherwise a login of
  // its own could spoil the comparison. Neither number may be empty, or the badges would prove
  // nothing.
  const numbers = await numbersOf('13800000002')
  expect(numbers).not.toContain('')
  const before = (await logins()).length
  // Both clicks happen in one call inside the page, with no time for it to redraw in between. The
  // count below must still rise by one and not by two.
  await submit.evaluate((button: HTMLElement) => [button.click(), button.click()])
  await approvals(page).waitFor()
  await expect.poll(() => badges(page)).toEqual(numbers)
  expect((await logins()).length).toBe(before + 1)
  const traces = await page.evaluate(() => JSON.stringify(localStorage))
  const addresses = ((await ask('stand-in/log')) as { address: string }[]).map(({ address }) => address)
  const { Password } = ((await logins()).at(-1) as never as { body: { Private: { Password: string } } }).body
    .Private
  // The typed password and the Password field as it was sent are both looked for, in storage, in
  // the addresses that reached the server and in the console.
  for (const text of [traces, ...addresses, ...console])
    expect([text.includes('abc123'), text.includes(Password)]).toEqual([false, false])

  for (const [user, shown] of [
    ['13800000004', '请选择企业'],
    ['13800000001', '审批中心'],
  ] as const) {
    // A change of the hash doesn't reload the page, so anything kept in memory from the user
    // before would show up in the menu or the badges of the next one.
    await page.evaluate(() => void (location.hash = '#/pages/login/index'))
    await page.getByText('已阅读并同意').click()
    await logIn(page, user)
    await tabs(page).getByText('工作').click()
    await menu(page).getByText(shown).waitFor()
    // Whoever still has to choose a company has no badges, so both texts are expected to be empty.
    const own = shown === '审批中心' ? await numbersOf(user) : ['', '']
    await expect.poll(() => badges(page)).toEqual(own)
  }
})

test('who is shut out of his default company chooses his other one', async () => {
  const page = await openApp()
  await next('GetUserInfo', 'refuse', { message: '账套已过期' })
  await logIn(page, '13800000001')
  await page.getByText('账套已过期').waitFor()
  await page.getByText('企业', { exact: true }).click()
  await enterOther(page)
  // there nobody's menu has the users, and no address opens them
  await page.evaluate(() => history.replaceState(null, '', '#/pagesA/basicdata/userPermissions/detail'))
  // replaceState fires no navigation event, so the address is first acted on by this reload, as if
  // the app had been started with it. The menu must come up in its place.
  await page.reload()
  await approvals(page).waitFor()
})

test('a session that ends takes nothing from its user, and leaves nothing to another one', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pages/account/account-set/list' })
  await enterOther(page)
  // Ends the session on the server alone. The page still holds its token and finds out with its
  // next request.
  const endSession = async () => {
    const uToken = await stored(page, 'uToken')
    await ask(`dc/user/server/api/User/Logout?token=${uToken}`, { token: uToken })
  }
  const logInAgain = async (user: string) => {
    await page.getByText('已阅读并同意').click()
    await logIn(page, user)
  }

  const number = await write(page, '香港 R&G')
  await endSession()
  // a picker asks by itself; back on it, only a tap leads to the login page once more
  await row(page, '组织部门').click()
  await loginForm(page).submit.waitFor()
  // The user's data is gone as soon as the login page shows, before anybody logs in again.
  expect(await stored(page, 'userInfo')).toBe('')
  await page.goBack()
  await tap(page, '加载失败，点击重试')
  await logInAgain('13800000001')
  // The same user finds his unsaved order again, with its product, though the login page lay in
  // between.
  await card(page).waitFor()
  // nothing is stored yet, or nobody is asked to approve it yet
  for (const path of ['SalesOrder/Add', 'GenerateOrderAuditRecord?*']) {
    // Each path is refused once. The first submit therefore fails before the order is stored, the
    // second after it is stored but before the approvers are asked.
    await page.route(`**/${path}`, (route) => route.fulfill({ status: 401 }), { times: 1 })
    await tap(page, '提交')
    await logInAgain('13800000001')
  }
  await stamp(page, '审核中')
  const saved = async () => orderOf(await stored(page, 'uToken'), number)
  // The list has to match in length too: three taps' worth of trouble may leave just one order,
  // with the customer that was chosen and at least one approver.
  await expect
    .poll(saved)
    .toMatchObject([
      { CustomerNick: '香港 R&G Components Ltd.', approvers: expect.toSatisfy((count) => count > 0) },
    ])

  await back(page)
  await back(page)
  await write(page, '香港 R&G')
  await endSession()
  await tap(page, '提交')
  await logInAgain('13800000002')
  await approvals(page).waitFor()
  // One page in the stack means that the order and the list of the user before are gone, so going
  // back can't reach them.
  expect(await page.locator('.page').count()).toBe(1)
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('陈雨')
})

// The text fills %s in the title. Each change waits for the new menu at its end, so the switch is
// complete before the server is asked about the order.
test.each<[what: string, change: (page: Page) => Promise<void>]>([
  [
    'company',
    async (page) => {
      await page.getByText('企业', { exact: true }).click()
      await enterOther(page)
    },
  ],
  [
    'user',
    async (page) => {
      await tap(page, '更多')
      await tap(page, '退出登录')
      await page.getByText('已阅读并同意').click()
      await logIn(page, '13800000002')
      await approvals(page).waitFor()
    },
  ],
])('an order on its way ends where it began, though another %s follows', async (_what, change) => {
  const page = await openApp({ storage: await loggedIn() })
  const number = await write(page, '上海宏力')
  // Three steps of the submit are held for two seconds each, so that leaving the order and
  // changing company or user happen while it is under way.
  for (const path of ['GetFlowEntityBySearchKey', 'SalesOrder/Add', 'GenerateOrderAuditRecord'])
    await next(path, 'delay', { ms: 2000 })
  await tap(page, '提交')
  await back(page)
  await listed(page).first().waitFor()
  await back(page)
  await tabs(page).getByText('我的').click()
  await change(page)
  // The order is looked up with a session of the first user, not with the one the page has changed
  // to; the maker shows under whose name it was stored.
  const found = await orderOf((await loggedIn()).uToken, number)
  expect(found).toMatchObject([{ maker: '陈雨', approvers: expect.toSatisfy((count) => count > 0) }])
})

test('with a stored session the menu stands before any answer has come, and then has the rights of today', async () => {
  const page = await openApp()
  await logIn(page)
  await approvals(page).waitFor()
  // The rights are kept as JSON text inside JSON text: parsing once gives the text
  // ["/sales/manage"], not yet a list. With this single right planted, the approval center has to
  // come back through what the server grants.
  await page.evaluate(() => localStorage.setItem('varnolt:permissionIds', '"[\\"/sales/manage\\"]"'))
  await page.reload()
  await approvals(page).waitFor()
  await page.route('**/GetUserMenus*', (route) => route.fulfill({ json: { Succeed: true, Data: [] } }))
  // The wait is set up before the reload, or the answer could pass unnoticed.
  const answer = page.waitForResponse('**/GetUserMenus*')
  await page.reload()
  // The menu may already stand from storage, so the body of the empty answer must have arrived
  // before the look below says anything about it.
  await (await answer).finished()
  await approvals(page).waitFor()
  // A handler that neither answers nor passes a request on leaves it pending for good, so from
  // here the menu has to stand on storage alone, and its buttons have to work.
  await page.route(/\/(dc|erp)\//, () => {})
  await page.reload()
  await approvals(page).waitFor()
  await menu(page).getByRole('button', { name: '采购入库', exact: true }).click()
  await page.waitForURL(/purchase\/manage\/list\?type=1/)
})

test('after a start with an expired session, its user finds what holds today once he has logged in', async () => {
  const { uToken, ...storage } = await loggedIn()
  // The token is ended on the server first and then handed to the page as if it still held.
  await ask(`dc/user/server/api/User/Logout?token=${uToken}`, { token: uToken })
  const old = { paramMap: { SalesTaxRate: 'Customer' }, permissionIds: '["/sales/lite-crm-group"]' }
  // the menu is there before the server has refused anything
  await next('Parameter/GetList', 'delay', { ms: 1500 })
  // old is spread last, so its outdated values replace those that came with the login.
  const page = await openApp({ storage: { uToken, ...storage, ...old } })
  await menu(page).getByRole('button', { name: '微CRM' }).click()
  await page.getByText('已阅读并同意').click()
  await logIn(page)
  await page.getByText('需求确认').first().waitFor()
  // The page tapped before the login has opened, and the planted 'Customer' must have given way to
  // the '13' of the server.
  await expect.poll(() => stored(page, 'paramMap')).toMatchObject({ SalesTaxRate: '13' })
  await back(page)
  await approvals(page).waitFor()
  await expect.poll(() => badges(page)).toEqual(await numbersOf('13800000001'))
})

test('a window writes nothing into the company that another one has changed to, and begins afresh', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/sales/manage/detail' })
  await page.getByText('客户名称').waitFor()
  const other = await page.context().newPage()
  await other.goto(`${base}#/pages/account/account-set/list`)
  await other.getByText('深圳市蓝岸').click()

  // Calls the app's own API through the Vue instance on its root element, so no form is needed. A
  // failure is turned into text by String and returned, which lets a refused save be compared like
  // a successful one.
  const save = (name: string) =>
    page.evaluate((name) => {
      const { __vue_app__: app } = document.querySelector('#app') as unknown as { __vue_app__: App }
      const { $api } = app.config.globalProperties
      const material = { Material_Name: name, Material_Nick: name, IsEnabled: true }
      return $api.material.saveOrUpdateMaterial(material).then(() => 'saved', String)
    }, name)
  // The token decides in which company is counted. The search for "tried" finds the names with a
  // number behind it as well.
  const find = async (token: string) => {
    const keyword = encodeURIComponent('{"Material_Nick":"tried"}')
    const { Data } = await ask(`erp/main/api/api/PSIBase/Material/GetList?keyword=${keyword}`, { token })
    return Data.pagination.Total
  }
  // what is on its way when the other window changes still lands where it was written
  await next('Material/Add', 'delay', { ms: 1000 })
  const sent = page.waitForRequest('**/Material/Add')
  const early = save('tried 1')
  // The first save must have left the page, and is then held for a second, before the other window
  // changes the company.
  await sent
  await other.getByText('确定切换').click()
  await approvals(other).waitFor()
  // The save under way succeeds, while the later one is stopped in the page with a message about
  // the other window. That is why the old company has one material below and the new one none.
  expect([await early, await save('tried 2')]).toEqual(['saved', expect.stringContaining('其他窗口')])
  // Taken from the window that made the change, so it belongs to the new company.
  const token = await other.evaluate(() => JSON.parse(localStorage.getItem('varnolt:uToken')!))
  expect([await find((await loggedIn()).uToken), await find(token)]).toEqual([1, 0])

  // Confirming the notice starts this window anew in the company now in use, where the third save
  // raises the count from 0 to 1.
  await page.getByText('确定', { exact: true }).click()
  await approvals(page).waitFor()
  expect([await save('tried 3'), await find(token)]).toEqual(['saved', 1])
})

test('back from the login page leads to a tab that asks nothing', async () => {
  const page = await openApp({ storage: await loggedIn() })
  await next('Talk/GetAll', 'unauthorized')
  await tabs(page).getByText('消息').click()
  await loginForm(page).submit.waitFor()
  const asked = async () => ((await ask('stand-in/log')) as unknown[]).length
  // The whole log is counted and not one path, so a request of whatever kind from the two tabs
  // would be noticed.
  const before = await asked()
  await page.goBack()
  await page.getByText('暂无信息').waitFor()
  await tabs(page).getByText('我的').click()
  await page.getByText('修改密码').waitFor()
  expect(await asked()).toBe(before)
})
