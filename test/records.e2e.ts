/*
 * Works through record pages in a browser, each test with a session of its own, and compares what
 * the page shows with what the server has stored or logged. `next` and `loseAnswer` set up how a
 * coming request will fail or lag, so they stand before the tap that sends it. `ask` and `rows`
 * then read the server directly, past anything the page may remember. Within a test the order of
 * steps matters, as later ones use the records and open pages that earlier ones left.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, choose, fromMenu, row, search, stamp, tap } from './document'
import { ask, loggedIn, loseAnswer, next, rows } from './session'

test('a settlement term is added, changed and removed where it is chosen', async () => {
  const page = await openApp({
    storage: await loggedIn(),
    address: '/pagesA/select/selectPeriod/selectPeriod',
  })
  // Matches part of a row's text, so T45 finds the term before and after its name is changed.
  const term = (text: string) => page.locator('.picker-row', { hasText: text })
  await page.getByText('+ 新增').click()
  // The page itself stops the empty form: the log below has two Add requests, the refused one and
  // the accepted one, so this tap sends none.
  await page.getByText('提交').click()
  await page.getByText('名称不能为空').waitFor()
  await page.getByLabel('编号').fill('T45')
  // Quotes, &, #, + and % are the characters that get lost or altered when a text is put into an
  // address unescaped; the log has to show the name unchanged.
  await page.getByLabel('名称').fill('45 天 & "承兑" #1 +5%')
  await next('Interval/Add', 'refuse', { message: '编号重复' })
  await page.getByText('提交').click()
  await page.getByText('编号重复').waitFor()
  await page.getByText('提交').click()

  await term('45 天 & "承兑" #1 +5%').getByLabel('修改').click()
  await page.getByLabel('名称').waitFor()
  // A reload drops what the list handed over in memory, so the form has to fetch the term by
  // itself before it can be saved.
  await page.reload()
  await page.getByLabel('名称').fill('45 天')
  await page.getByText('提交').click()

  await term('T45 - 45 天').getByText('删除').click()
  await page.getByRole('button', { name: '取消' }).click()
  await term('T45').getByText('删除').click()
  // the cancelled question may still be closing
  await page.getByRole('button', { name: '确定' }).last().click()
  await term('T45').waitFor({ state: 'detached' })

  const log: { address: string; body: Record<string, unknown> }[] = await ask('stand-in/log')
  // The last part of the address names the action. A single Remove shows that the cancelled
  // question sent nothing, and `undefined` that the removal carries no name.
  const changes = log.filter(({ address }) => /Interval\/(Add|Edit|Remove)$/.test(address))
  expect(changes.map(({ address, body }) => [address.split('/').at(-1), body.Interval_Nick])).toEqual([
    ['Add', '45 天 & "承兑" #1 +5%'],
    ['Add', '45 天 & "承兑" #1 +5%'],
    ['Edit', '45 天'],
    ['Remove', undefined],
  ])
})

test('photos that are taken together make one transport record, which the form then completes', async () => {
  const address = '/pagesA/basicdata/transport/list'
  const page = await openApp({ storage: await loggedIn(), address })
  await page.getByText('新增运输单').click()
  // One upload is held back for half a second; the three photos must still end in one record,
  // which 回单：3 checks further down.
  await next('FileInput/SetFile', 'delay', { ms: 500 })
  // The content is just the digit, so the files differ in name and bytes though none is a real
  // picture.
  const photo = (i: number) => ({ name: `${i}.png`, mimeType: 'image/png', buffer: Buffer.from(`${i}`) })
  async function take(page: Page, ...photos: number[]) {
    // The wait begins before the click, since a chooser that opened earlier would be missed. It is
    // awaited only after the click has been made.
    const chooser = page.waitForEvent('filechooser')
    await page.getByLabel('添加附件').click()
    await (await chooser).setFiles(photos.map(photo))
  }
  await take(page, 1, 2, 3)
  await page.getByText('添加成功').waitFor()

  await page.getByText('提交').click()
  await page.getByText('请填写送货单号和送货单位').waitFor()
  await page.getByPlaceholder('请填写送货单号').fill('CK-2719')
  await page.getByPlaceholder('请填写送货单位').fill('临江机床')
  // A blank message gives the user nothing to read, so the page has to show its own 提交失败.
  await next('Truck/Edit', 'refuse', { message: ' ' })
  await page.getByText('提交').click()
  await page.getByText('提交失败').waitFor()
  await tap(page, '提交')
  await page.getByRole('button', { name: '修改' }).waitFor()

  await page.goBack()
  // a search finds it whatever the switch says, and the switch takes the filter's place
  await search(page, 'CK-2719')
  await page.getByText('回单：3').waitFor()
  await page.getByLabel('筛选').click()
  await page.getByLabel('是否有回单', { exact: true }).click()
  await page.locator('.picker-page').getByText('是', { exact: true }).click()
  await page.getByRole('button', { name: '取消' }).click()
  await page.getByText('无回单').click()
  await page.getByText('暂无数据').waitFor()
  // The button's text is the search word and the x that removes it. A second entry would mean that
  // the filter 是 is still in force beside the switch.
  expect(await page.locator('.total-text button').allTextContents()).toEqual(['CK-2719x'])
  await tap(page, '有回单')
  await page.getByText('回单：3').waitFor()

  // who leaves while one is on its way keeps it, and so does a colleague who has added one meanwhile
  const colleague = await openApp({ storage: await loggedIn('13800000002'), address })
  await colleague.getByText('有回单').click()
  // Both open the record while it has 3 photos, so neither page knows of the other's addition. The
  // end must be 3 + 1 + 1 = 5; a page that saved its own list over the other's would leave 4.
  for (const one of [page, colleague]) await one.getByText('回单：3').click()
  await page.getByLabel('添加附件').waitFor()
  await take(colleague, 4)
  await colleague.getByText('添加成功').waitFor()
  // Keeps the upload running long enough for `goBack` to come before its answer.
  await next('FileInput/SetFile', 'delay', { ms: 500 })
  await take(page, 5)
  await page.goBack()
  await page.getByText('回单：5').waitFor()
})

test('a process follows the finger, and the page stays where it is', async () => {
  const page = await openApp({
    storage: await loggedIn(),
    address: '/pagesA/select/selectCraftSort/selectCraftSort',
    height: 400,
  })
  // The rows are 70 pixels apart, so six of them take 420, more than the window's height of 400.
  // The page could therefore scroll under the finger, which it must not do.
  const names = ['下料', '数控车', '铣削', '钻孔攻丝', '冲压', '折弯']
  await page.getByText('+ 添加工序').click()
  for (const name of names) await page.getByText(name, { exact: true }).click()
  await page.getByText('确定').click()
  await page.getByText('折弯').waitFor()

  // The touches go through the browser's own protocol, so that it treats them as a finger and
  // would scroll the page for them.
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 355, y }] : [] })
  // The position is measured from the top of the window, so scrolling the page would shift it as
  // much as moving the row.
  const top = async (name: string) => (await page.locator('.row', { hasText: name }).boundingBox())!.y
  const first = await top('下料')
  await touch('touchStart', first + 30)
  // The finger lands 30 below the row's top and ends 195 below it, so it travels 165, and the row
  // has to be drawn exactly that far down.
  for (let y = 30; y <= 195; y += 15) await touch('touchMove', first + y)
  await expect.poll(() => top('下料')).toBe(first + 165)
  // The neighbour moves up into the free place while the finger is still down.
  await expect.poll(() => top('数控车')).toBe(first)
  await touch('touchEnd')
  // Let go, the row settles in a whole place: 165 is nearest to 2 × 70 = 140. That makes it third,
  // and the fourth row stays at 3 × 70 = 210.
  await expect.poll(() => top('下料')).toBe(first + 140)
  await expect.poll(() => top('钻孔攻丝')).toBe(first + 210)
})

test('a colleague is added once, and keeps the roles that nobody took from him', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/basicdata/userPermissions/list' })
  const type = (label: string, text: string) => row(page, label).getByRole('textbox').fill(text)
  await tap(page, '新增用户')
  await type('职员姓名', '白雪')
  await type('手机号码', '13800000002')
  await tap(page, '提交')
  await page.getByText('手机号码 13800000002 已被 周伟 使用').waitFor()
  await type('手机号码', '13900001234')

  // the server has her, but nobody knows
  await loseAnswer(page, 'User/Add')
  await tap(page, '提交')
  await page.getByText('网络超时').waitFor()
  // Sending again after a timeout could add her twice, so the page has to ask first; the test
  // declines and looks for her in the list.
  await tap(page, '提交')
  await page.getByText('可能已经保存').waitFor()
  await tap(page, '取消')
  await back(page)
  await page.getByText('白雪').click()
  await page.reload()
  await tap(page, '修改')
  await type('邮箱', 'bai@example.com')
  await tap(page, '提交')
  await page.getByText('提交成功').waitFor()
  const found = await rows('SystemManager/User/GetList', { UserNick: '白雪' }, storage.uToken)
  // Comparing the whole list also proves that there is one 白雪 and not two.
  expect(found.map((user) => user.UserMail)).toEqual(['bai@example.com'])
  await back(page)

  await page.getByText('董建军').click()
  // Waits for the message before asking the server, which would otherwise still give the old
  // roles.
  const roles = async () => {
    await page.getByText('提交成功').waitFor()
    const [user] = await rows('SystemManager/User/GetList', { UserNick: '董建军' }, storage.uToken)
    return user!.UserRoleNick
  }
  await tap(page, '修改')
  await choose(page, '角色权限组', '审批人')
  await tap(page, '提交')
  expect(await roles()).toBe('审批人，车间工人')
  await tap(page, '修改')
  // Takes back 审批人, the role that was chosen here. 车间工人, which he had before, must outlast both
  // the choice and the clearing.
  await page.getByLabel('清除角色权限组').click()
  await tap(page, '提交')
  await row(page, '角色权限组').getByText('车间工人').waitFor()
  expect(await roles()).toBe('车间工人')
})

test('a task is planned, done and removed; no day shows the tasks of another', async () => {
  const page = await openApp({ storage: await loggedIn(), address: '/pagesA/basicdata/schedule/list' })
  // Index 14 is the 15th, since the cells start with day 1. The locator looks anew at each use, so
  // after 下一月 it means the day of the next month.
  const day = page.locator('.day').nth(14)
  await page.getByLabel('下一月').click()
  await day.click()
  await tap(page, '新建日程')
  await row(page, '事项').getByRole('textbox').fill('体系审核')

  // the server has it, but nobody knows
  await loseAnswer(page, 'Calendar/Add')
  await tap(page, '提交')
  await page.getByText('网络超时').waitFor()
  // The form is closed instead of sent again, so the task can only appear if the calendar asks the
  // server anew. The 1 after the 15 is the day's number of tasks.
  await page.getByLabel('关闭').click()
  await page.getByText('体系审核').waitFor()
  expect(await day.textContent()).toMatch(/15\s*1/)

  // The other day's list fails to load, which must empty the view and not leave the tasks of the
  // 15th under the first. The message is awaited before counting, as `count` takes the page as it
  // is.
  await next('Calendar/GetList', 'refuse', { message: '服务繁忙' })
  await page.locator('.day').first().click()
  await page.getByText('服务繁忙').waitFor()
  expect(await page.getByText('体系审核').count()).toBe(0)

  await day.click()
  // Without `exact`, 已完成 would match as well.
  await page.getByLabel('完成', { exact: true }).click()
  await day.getByLabel('已完成').waitFor()
  await page.getByLabel('删除').click()
  await tap(page, '确定')
  await page.getByText('体系审核').waitFor({ state: 'detached' })
  await expect.poll(() => day.getByLabel('已完成').count()).toBe(0)
})

test('a customer with his contacts is written and changed, and from his page a project that is his', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/sales/customer/list' })
  const customer = page.locator('.record')
  // Pages below stay in the document, and the customer and the contact share the hint 请输入客户名称; the
  // last field belongs to the page on top.
  const write = (hint: string, text: string) => page.getByPlaceholder(hint).last().fill(text)
  const confirm = () => page.getByRole('button', { name: '确定' }).last().click()
  /** A page takes taps once it is there as a whole. */
  async function arrive(title: string) {
    await page.locator('.host-title h1').getByText(title, { exact: true }).waitFor()
    await page.locator('.host-progress').waitFor({ state: 'detached' })
  }
  // The title is that of the page which back leads to, not of the one that is left.
  async function leave(title: string) {
    await back(page)
    await arrive(title)
  }
  async function open(text: string, title: string) {
    await tap(page, text)
    await arrive(title)
  }
  async function saveContact(hint: string, text: string) {
    await write(hint, text)
    await tap(page, '保存')
    // The form offers 删除 once the contact is saved, so this also waits for the answer.
    await page.getByText('删除', { exact: true }).last().waitFor()
  }
  async function addContact(name: string) {
    await open('新增', '联系人详情')
    await saveContact('请输入客户名称', name)
    await leave('联系人列表')
  }
  /** Saves him with each title. */
  async function changeContact(name: string, ...titles: string[]) {
    await open(name, '联系人详情')
    // His page stays open afterwards, so the caller has to leave it or remove him there.
    for (const title of titles) {
      await tap(page, '修改')
      await saveContact('请输入职务', title)
    }
  }
  async function removeContact() {
    await tap(page, '删除')
    await confirm()
    await arrive('联系人列表')
  }
  const stored = async (Customer_Nick: string) => {
    // The search takes part of a name and the first hit counts; without a hit the destructuring
    // throws. The list only supplies the id with which the whole record, contacts included, is
    // fetched.
    const [{ F_Id }] = (await rows('PSIBase/Customer/GetList', { Customer_Nick }, storage.uToken)) as [
      Record<string, string>,
    ]
    const path = `erp/main/api/api/PSIBase/Customer/GetEntity?keyValue=${F_Id}`
    return (await ask(path, { token: storage.uToken })).Data
  }

  await open('+新增', '客户详情')
  await write('请输入客户名称', '临江机床 & 配件')
  await open('更多联系人', '联系人列表')
  // The contacts are added, changed and removed before the customer himself has been saved; his
  // record must then hold 郑二 alone.
  await addContact('吴一')
  await addContact('郑二')
  await changeContact('郑二', '采购')
  await leave('联系人列表')
  await open('吴一', '联系人详情')
  await removeContact()
  await leave('客户详情')
  await tap(page, '保存')
  await customer.filter({ hasText: '临江机床 & 配件' }).waitFor()
  expect((await stored('临江机床')).Contact).toEqual([
    { F_Id: expect.any(String), Contact_Nick: '郑二', Contact_Title: '采购' },
  ])

  // Kept for comparison: saving contacts or the name must leave the short name, address and
  // finance data as they were.
  const before = await stored('东海泵业')
  await customer.filter({ hasText: '东海泵业' }).click()
  await tap(page, '修改')
  await write('请输入客户简称', '东海')
  await open('更多联系人', '联系人列表')
  await open('新增', '联系人详情')
  // Saving a contact sends an edit of the whole customer, so refusing that edit hits the contact's
  // page. What was typed there must be good for a second try.
  await next('Customer/Edit', 'refuse', { message: '客户已锁定' })
  await write('请输入客户名称', '王三')
  await tap(page, '保存')
  await page.getByText('客户已锁定').waitFor()
  await saveContact('请输入客户名称', '王三')
  await leave('联系人列表')
  await changeContact('小潘', '采购', '主管')
  await removeContact()
  await changeContact('王三', '采购', '仓库')
  await tap(page, '修改')
  // Left without saving, so the title has to remain 仓库.
  await write('请输入职务', '没有保存')
  await leave('联系人列表')
  await leave('客户详情')
  // 小潘 went and 王三 came, so there are three as before.
  await row(page, '更多联系人').getByText('3').waitFor()
  // what is typed on his page isn't theirs
  expect((await stored('东海泵业')).Customer_Short).toBe(before.Customer_Short)
  await write('请输入客户名称', '杭州东海泵业集团')
  await tap(page, '保存')
  await page.locator('.page-msg', { hasText: '修改成功' }).waitFor()
  // The old name is part of the new one, so the same search still finds him.
  const contacts = (await stored('东海泵业')).Contact as Record<string, string>[]
  expect(contacts.map((one) => one.Contact_Nick)).toEqual(['沈丽华', '倪国强', '王三'])
  expect(contacts[2]!.Contact_Title).toBe('仓库')

  await open('商机', '商机列表')
  // Restricted to visible cards, because the lists of pages below would be counted too.
  const cards = page.locator('.info-card:visible')
  await cards.first().waitFor()
  expect(await cards.count()).toBe(3)
  await open('项目/合同', '项目列表')
  await cards.first().waitFor()
  expect(await cards.count()).toBe(2)
  await open('新增', '项目详情')
  await write('请填写项目/合同名称', '备件合同')
  await row(page, '往来单位').getByText('KH0003 杭州东海泵业集团').waitFor()
  await tap(page, '提交')
  await cards.filter({ hasText: '备件合同' }).getByText('KH0003 杭州东海泵业集团').waitFor()
  // One step back reaches the customer, so the projects took the place of the 商机 list and didn't
  // open on top of it.
  await leave('客户详情')
  await leave('客户')
  await customer.filter({ hasText: '杭州东海泵业集团' }).waitFor()

  const { Contact, Address, Finance } = await stored('东海')
  expect({ Address, Finance }).toEqual({ Address: before.Address, Finance: before.Finance })
  expect(Contact.map((one: Record<string, string>) => [one.Contact_Nick, one.Contact_Title])).toEqual([
    ['沈丽华', '采购'],
    ['倪国强', '质量部 & 来料检验'],
    ['王三', '仓库'],
  ])

  await customer.filter({ hasText: '临江机床 & 配件' }).click()
  await page.getByLabel('更多').click()
  await tap(page, '删除')
  await confirm()
  await customer.filter({ hasText: '临江机床 & 配件' }).waitFor({ state: 'detached' })
})

test('a new material is sold in boxes of twelve, at the price that it has just got', async () => {
  const storage = await loggedIn()
  const [order] = await rows('PSISales/SalesOrder/QryList', { SalesOrder_Status: '10000' }, storage.uToken)
  const address = `/pagesA/sales/manage/detail?id=${order!.SalesOrder_Id}`
  const page = await openApp({ storage, address })
  // The order's page lies below the material's and may have rows with the same label, so the last
  // one is meant.
  const field = (label: string) => row(page, label).last().getByRole('textbox')
  const choice = async (label: string, option: string) => {
    await row(page, label).last().click()
    // The pattern covers the whole text, so 箱 can't hit a longer option. The event is sent
    // straight to the option, which spares scrolling the wheel to it.
    await page.locator('.van-picker-column__item', { hasText: RegExp(`^${option}$`) }).dispatchEvent('click')
    await tap(page, '确认')
    await row(page, label).last().getByText(option).waitFor()
  }
  await page.getByText('搜索并添加产品').click()
  await tap(page, '新增')
  await row(page, '物料分类').getByRole('button').click()
  await tap(page, '辅料 / 包装')
  await row(page, '物料分类').getByText('辅料 / 包装').waitFor()
  await choice('计量单位', '个')
  await field('物料名称').fill('不锈钢卡箍')
  await row(page, '物料种属').last().scrollIntoViewIfNeeded()
  await tap(page, '保存')
  await page.locator('.van-toast', { hasText: '请输入物料代码' }).waitFor()
  await field('物料代码').fill('CP-1001')
  await tap(page, '保存')
  await page.getByText('物料代码 CP-1001 已存在').waitFor()
  await field('物料代码').fill('CP-9001')
  // what no order could take
  const numbers = [
    ['默认税率\\(%\\)', '1300', '0', '税率应在0到100之间'],
    ['单价小数位数', '-1', '2', '小数位数应为0到8的整数'],
    ['数量小数位数', '2.5', '2', '小数位数应为0到8的整数'],
    ['默认销售单价', '-5', '5', '默认销售单价不能小于0'],
  ] as const
  // All four are wrong at once, and a single 保存 must report each fault, in the order of the
  // fields.
  for (const [label, wrong] of numbers) await field(label).fill(wrong)
  await tap(page, '保存')
  await expect
    .poll(() => page.getByRole('alert').allTextContents())
    .toEqual(numbers.map(([, , , fault]) => fault))
  for (const [label, , right] of numbers) await field(label).fill(right)
  // The second click must not create a second material; 总计 1 条 checks that below.
  await page.getByRole('button', { name: '保存' }).dblclick()

  await tap(page, '修改')
  await page.getByLabel('展示更多').click()
  await page.getByLabel('新增单位').click()
  await choice('单位', '箱')
  await choice('换算类型', '固定换算')
  await field('换算率 =').fill('12')
  // Makes the box the unit that an order line starts with.
  await row(page, '销售默认单位').getByRole('switch').click()
  await tap(page, '确定')
  await page.getByText('箱 固定换算 =12个 箱').waitFor()
  await tap(page, '保存')
  await page.getByText('保存成功').waitFor()
  await back(page)

  await page.getByPlaceholder('搜索物料').fill('CP-9001')
  await page.keyboard.press('Enter')
  await page.getByText('总计 1 条').waitFor()
  await page.getByText('不锈钢卡箍').click()
  await tap(page, '修改')
  await field('默认销售单价').fill('6')
  await tap(page, '保存')
  await page.getByText('保存成功').waitFor()
  // The list comes 1.5 seconds late, so 选择 is tried while the row with the old price could still
  // be there.
  await next('Material/GetListBykeyword', 'delay', { ms: 1500 })
  await back(page)
  // the old row is no choice any more
  await page.getByRole('button', { name: '选择' }).click()
  await page.getByLabel('数量', { exact: true }).fill('2')
  // Leaving the field makes the quantity count: 2 boxes of 12 are 24 pieces.
  await page.keyboard.press('Tab')
  await row(page, '单位').getByText('箱(=24 个)').waitFor()
  await tap(page, '确定')
  const line = page.locator('.info-card').first()
  await line.getByText('不锈钢卡箍').waitFor()
  // the customer pays 85 % of 6 for each piece
  expect(await line.textContent()).toMatch(/数量2箱.*61\.2.*122\.4/)
})

test('a drawing goes to another material: it is found there alone, and nowhere once its link is taken back', async () => {
  const storage = await loggedIn()
  const page = await openApp({ storage, address: '/pagesA/basicdata/imganddocmgt/list' })
  const orders = await openApp({ storage, address: '/pagesA/manufacture/manage/list' })
  const drawings = (material: string) =>
    orders.locator('.info-card', { hasText: material }).first().locator('.value.link')
  const counts = async () => {
    await orders.reload()
    // cards that the browser hasn't drawn yet have no inner text
    return [await drawings('CP-1003').textContent(), await drawings('CP-2004').textContent()]
  }
  expect(await counts()).toEqual(['2', '0'])

  await tap(page, '物料工艺视图')
  await page.getByPlaceholder('模糊搜索').fill('CP-1003')
  await page.keyboard.press('Enter')
  await page.getByText('总计(2)').waitFor()
  await page.getByText('未注公差').click()
  await stamp(page, '已审核')
  // Without its approval the drawing no longer counts for the material, so 2 becomes 1.
  await fromMenu(page, '反审核')
  await stamp(page, '已暂存')
  expect(await counts()).toEqual(['1', '0'])

  await row(page, '物料').click()
  // The blank and the = have to reach the server as they are typed.
  await page.getByPlaceholder('搜索物料').fill('L=420 左')
  await page.keyboard.press('Enter')
  await page.locator('.info-card', { hasText: 'CP-2004' }).getByText('选择').first().click()
  await choose(page, '工序', '折弯')
  await next('FileInputObject/Edit', 'refuse', { message: ' ' })
  await tap(page, '提交')
  await page.getByText('提交失败').waitFor()
  await tap(page, '提交')
  await stamp(page, '已审核')
  expect(await counts()).toEqual(['1', '1'])
  await drawings('CP-2004').click()
  await orders.frameLocator('iframe').getByText('未注公差').waitFor()

  // who has none of the buttons in his menu can only keep what he changes
  const address = page.url().split('#')[1]
  const worker = await openApp({ storage: await loggedIn('13800000005'), address })
  await stamp(worker, '已审核')
  expect(await worker.getByLabel('更多操作').count()).toBe(0)
  await fromMenu(page, '反审核')
  await stamp(page, '已暂存')
  // His page still shows the approved state, and the menu depends on the state that a reload
  // fetches.
  await worker.reload()
  await worker.getByLabel('备注').fill('第 2 版 & 作废')
  await worker.getByLabel('更多操作').click()
  expect(await worker.locator('.float-btns').innerText()).toBe('暂存')
  await tap(worker, '暂存')
  await worker.getByText('修改成功').waitFor()

  await back(page)
  await page.getByText('总计(1)').waitFor()
  await page.getByPlaceholder('模糊搜索').fill('作废')
  await page.keyboard.press('Enter')
  await page.getByText('CP-2004').waitFor()
  // Leaves the opened drawing for the list of orders, whose counts are read again.
  await orders.goBack()
  expect(await counts()).toEqual(['1', '0'])
})
