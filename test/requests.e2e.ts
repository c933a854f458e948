/*
 * Calls the app's request functions from within the page, without clicking through forms. Each
 * test gets hold of Vue's global properties, has requests succeed, be refused or go nowhere, and
 * then looks at the server's log or at the page the user is left with.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { App } from 'vue'
import { openApp } from './app'
import { ask, loggedIn, next } from './session'

/** What templates reach. */
const services = (page: Page) =>
  page.evaluateHandle(
    () =>
      (document.querySelector('#app') as unknown as { __vue_app__: App }).__vue_app__.config.globalProperties,
  )

const path = 'Supplier/GetSupplierListToSelectList'
const station = '/pagesA/select/selectStation/selectStation'

test('the server answers the fetcher of every shared list', async () => {
  const storage = await loggedIn()
  // A handle leaves the object in the page, where its functions can be called; they couldn't be
  // copied out.
  const app = await services(await openApp({ storage }))
  // Requests made while the app started are cut off by this length.
  const before = (await ask('stand-in/log')).length
  const lengths = await app.evaluate(async ({ $api }) => {
    const fetchers = Object.entries($api.user).filter(([name]) => !/Info|Menus|ViewConfig/.test(name))
    const lists = fetchers.map(([, fetch]) => (fetch as () => Promise<unknown[]>)())
    return (await Promise.all(lists)).map((list) => list.length)
  })
  expect(Math.min(...lengths)).toBeGreaterThan(0)
  const log: { unknown?: true; headers: object }[] = (await ask('stand-in/log')).slice(before)
  expect(log.length).toBeGreaterThanOrEqual(lengths.length)
  for (const request of log) {
    expect(request.unknown).toBeUndefined()
    expect(request.headers).toMatchObject({ authorization: storage.uToken, requestorigin: '2' })
  }
})

test('a refused session opens one login page, and none on the workbench', async () => {
  const page = await openApp({ storage: await loggedIn() })
  const app = await services(page)
  const refuse = async (times: number) => {
    await next(path, 'unauthorized', { times })
    // The calls start together and are expected to fail, so `allSettled` waits for them all
    // without throwing. `times` is handed over because page code can't see variables of the test.
    return app.evaluate(
      ({ $api }, times) =>
        Promise.allSettled(Array.from({ length: times }, () => $api.supplier.getDropdownList())),
      times,
    )
  }
  await refuse(2)
  expect(page.url()).toContain('#/pages/work/work')

  await page.evaluate((station) => void (location.hash = station), station)
  await page.locator('.host-title h1', { hasText: '选择机台' }).waitFor()
  await refuse(6)
  await page.locator('.host-title h1', { hasText: '登录' }).waitFor()
  // Six refusals came at once, yet a single step back must reach the station page; a second login
  // page would be in the way.
  await page.goBack()
  await page.locator('.host-title h1', { hasText: '选择机台' }).waitFor()
})

test('without a network a message shows, and the page and its session stay', async () => {
  const page = await openApp({ storage: await loggedIn(), address: station })
  const app = await services(page)
  // Turns the failure into a value, which can be compared before and after the network returns.
  const suppliers = () => app.evaluate(({ $api }) => $api.supplier.getDropdownList().catch(() => 'failed'))
  await page.context().setOffline(true)
  expect(await suppliers()).toBe('failed')
  await page.getByText('请求接口失败!').waitFor()
  await page.context().setOffline(false)
  expect(await suppliers()).not.toBe('failed')
  expect(page.url()).toContain(station)
})
