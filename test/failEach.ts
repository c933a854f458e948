import type { Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp } from './app'
import { card } from './document'
import { ask, loggedIn } from './session'

/** A road to the tap that books goods or money. */
interface Road {
  /** Who walks it, where not the first one. */
  user?: string
  /** Where it begins, as `openApp` takes it. */
  phone: Parameters<typeof openApp>[0]
  /** From there to the last tap. */
  prepare(page: Page): Promise<unknown>
  /** The button of the last tap, and of the question that it asks. */
  books: readonly string[]
  /** The end of the path that takes what is booked. */
  path: string
  /** What the page says once it is. */
  done: string
}

const failures = ['dropped', 'answer lost', 'refused'] as const
interface Failure {
  /** The path of the request, and its place among those of the same path. */
  request: string
  how: (typeof failures)[number]
}

/**
 * Tests that walk each road once for each request that follows its last tap, and let that one fail: what books is refused,
 * or dropped on its way, or its answer gets lost; the others are dropped. The page has to tell what was booked, and not
 * only what failed after it; and who does next what it offers has to end with one document.
 */
export const failEach = (roads: Record<string, Road>) =>
  test.each(Object.entries(roads))(
    'whichever request of it fails, %s tells what was booked, and books once',
    async (_, road) => {
      for (const request of await walk(road))
        for (const how of request.includes(road.path) ? failures : failures.slice(0, 1))
          await walk(road, { request, how })
    },
  )

/** Gives the requests that followed the last tap. */
async function walk({ user, phone, prepare, books, path, done }: Road, failure?: Failure) {
  const what = `${failure?.request} ${failure?.how}`
  await ask('stand-in/reset', { body: {} })
  const page = await openApp({ ...phone, storage: await loggedIn(user), before: keepMessages })
  await prepare(page)

  const asked: string[] = []
  let [open, heard, stored, isTold] = [0, 0, 0, false]
  await page.route(/\/(erp|dc)\//, async (route: Route) => {
    const { pathname } = new URL(route.request().url())
    const place = asked.filter((one) => one.startsWith(`${pathname} `)).length + 1
    const how = failure?.request === `${pathname} ${place}` ? failure.how : undefined
    asked.push(`${pathname} ${place}`)
    open++
    if (how === 'refused') await route.fulfill({ json: { Succeed: false, Message: '服务忙' } })
    else if (how === 'dropped') await route.abort()
    else {
      const response = await route.fetch()
      if (pathname.endsWith(path) && (await response.json()).Succeed) {
        stored++
        isTold ||= !how
      }
      await (how ? route.abort() : route.fulfill({ response }))
    }
    open--
    heard = Date.now()
  })

  const seen = (text: string) => page.getByText(text, { exact: true }).filter({ visible: true })
  const told = () => page.evaluate<string[]>('told')
  const doubt = seen('可能已经保存')
  const busy = page.locator('.van-loading:visible, [class*="-leave-active"]')
  /** Taps, and waits until the page has told something and nothing is under way. */
  async function goOn(...taps: readonly string[]) {
    await page.evaluate('told.length = 0')
    for (const text of taps) await seen(text).last().click()
    await expect
      .poll(async () => (await told()).length + (await doubt.count()), { message: what })
      .toBeGreaterThan(0)
    await settle()
  }
  const isQuiet = async () => !open && Date.now() - heard > 300 && !(await busy.count())
  const settle = () =>
    expect
      .poll(async () => (await isQuiet()) || (await doubt.count()) > 0, { interval: 50, message: what })
      .toBe(true)

  await goOn(...books)
  const followed = [...asked]
  const messages = await told()
  const tellsDone = (text = '') => text.includes(done)
  expect([what, messages, messages.some(tellsDone)]).toEqual([what, messages, isTold])
  // it goes when its time is over, and not for what failed meanwhile
  const hiding = messages.filter((text, i) => text && !tellsDone(text) && tellsDone(messages[i - 1]))
  expect(hiding, what).toEqual([])

  const missing = page.locator('.missing:visible')
  if (await missing.count()) {
    await missing.click()
    await missing.waitFor({ state: 'detached' })
    await card(page).first().waitFor()
    await settle()
  }
  if (await seen(books[0]!).count()) {
    await goOn(...books)
    // who has looked into the list knows
    if (await doubt.count())
      await seen(stored ? '取消' : '再次保存')
        .last()
        .click()
  }
  await expect.poll(() => stored, { message: what }).toBe(1)
  await page.unrouteAll({ behavior: 'ignoreErrors' })
  await page.context().close()
  return followed
}

/**
 * Runs in the browser: what the page tells, by its message line or a toast over it, one after the other, with '' where there
 * was nothing between them.
 */
const keepMessages = () => {
  const told: string[] = []
  Object.assign(window, { told })
  setInterval(() => {
    const line =
      document.querySelector<HTMLElement>('.van-toast--text:not([style*="none"])') ??
      document.querySelector<HTMLElement>('.page-msg:not(.page-msg-leave-active)')
    const text = line?.innerText ?? ''
    if (text !== (told.at(-1) ?? '')) told.push(text)
  }, 20)
}
