import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, choose, row, tap } from './document'
import { ask, loggedIn, next, rows } from './session'

test('a settlement term is added, changed and removed where it is chosen', async () => {
  const page = await openApp({
    storage: await loggedIn(),
    address: '/pagesA/select/selectPeriod/selectPeriod',
  })
  const term = (text: string) => page.locator('.picker-row', { hasText: text })
  await page.getByText('+ 新增').click()
  await page.getByText('提交').click()
  await page.getByText('名称不能为空').waitFor()
  await page.getByLabel('编号').fill('T45')
  await page.getByLabel('名称').fill('45 天 & "承兑" #1 +5%')
  await next('Interval/Add', 'refuse', { message: '编号重复' })
  await page.getByText('提交').click()
  await page.getByText('编号重复').waitFor()
  await page.getByText('提交').click()

  await term('45 天 & "承兑" #1 +5%').getByLabel('修改').click()
  await page.getByLabel('名称').fill('45 天')
  await page.getByText('提交').click()

  await term('T45 - 45 天').getByText('删除').click()
  await page.getByRole('button', { name: '取消' }).click()
  await term('T45').getByText('删除').click()
  // the cancelled question may still be closing
  await page.getByRole('button', { name: '确定' }).last().click()
  await term('T45').waitFor({ state: 'detached' })

  const log: { address: string; body: Record<string, unknown> }[] = await ask('stand-in/log')
  const changes = log.filter(({ address }) => /Interval\/(Add|Edit|Remove)$/.test(address))
  expect(changes.map(({ address, body }) => [address.split('/').at(-1), body.Interval_Nick])).toEqual([
    ['Add', '45 天 & "承兑" #1 +5%'],
    ['Add', '45 天 & "承兑" #1 +5%'],
    ['Edit', '45 天'],
    ['Remove', undefined],
  ])
})

test('photos that are taken together make one transport record, which the form then completes', async () => {
  const page = await openApp({
    storage: await loggedIn(),
    address: '/pagesA/basicdata/transport/list',
  })
  await page.getByText('新增运输单').click()
  await next('FileInput/SetFile', 'delay', { ms: 500 })
  const photo = (i: number) => ({ name: `${i}.png`, mimeType: 'image/png', buffer: Buffer.from(`${i}`) })
  async function take(...photos: number[]) {
    const chooser = page.waitForEvent('filechooser')
    await page.getByLabel('添加附件').click()
    await (await chooser).setFiles(photos.map(photo))
  }
  await take(1, 2, 3)
  await page.getByText('添加成功').waitFor()

  await page.getByText('提交').click()
  await page.getByText('请填写送货单号和送货单位').waitFor()
  await page.getByPlaceholder('请填写送货单号').fill('CK-2719')
  await page.getByPlaceholder('请填写送货单位').fill('临江机床')
  await page.getByText('提交').click()
  await page.getByRole('button', { name: '修改' }).waitFor()

  await page.goBack()
  await page.getByText('有回单').click()
  await page.getByText('CK-2719').waitFor()
  expect(await page.getByText('回单：3').count()).toBe(1)

  // who leaves while one is on its way keeps it
  await page.getByText('回单：3').click()
  await next('FileInput/SetFile', 'delay', { ms: 500 })
  await take(4)
  await page.goBack()
  await page.getByText('回单：4').waitFor()
})

test('a process follows the finger, and the page stays where it is', async () => {
  const page = await openApp({
    storage: await loggedIn(),
    address: '/pagesA/select/selectCraftSort/selectCraftSort',
    height: 400,
  })
  const names = ['下料', '数控车', '铣削', '钻孔攻丝', '冲压', '折弯']
  await page.getByText('+ 添加工序').click()
  for (const name of names) await page.getByText(name, { exact: true }).click()
  await page.getByText('确定').click()
  await page.getByText('折弯').waitFor()

  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 355, y }] : [] })
  const top = async (name: string) => (await page.locator('.row', { hasText: name }).boundingBox())!.y
  const first = await top('下料')
  await touch('touchStart', first + 30)
  for (let y = 30; y <= 195; y += 15) await touch('touchMove', first + y)
  await expect.poll(() => top('下料')).toBe(first + 165)
  await expect.poll(() => top('数控车')).toBe(first)
  await touch('touchEnd')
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
  await page.route(
    '**/User/Add',
    async (route) => {
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  await tap(page, '提交')
  await page.getByText('网络超时').waitFor()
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
  expect(found.map((user) => user.UserMail)).toEqual(['bai@example.com'])
  await back(page)

  await page.getByText('董建军').click()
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
  await page.getByLabel('清除角色权限组').click()
  await tap(page, '提交')
  await row(page, '角色权限组').getByText('车间工人').waitFor()
  expect(await roles()).toBe('车间工人')
})
