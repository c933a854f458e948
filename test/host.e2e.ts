/*
 * Drives the page host in a browser: the stack of open pages with their hooks, the tab bar,
 * messages, covers and the browser history beneath. The tests act by taps and keys or by calling
 * `window.host`, and read the outcome from the screen, from what the calls return, or from
 * `window.trace`, where the hooks leave their names. `trace` empties that record after each look,
 * so what happens between two looks has to be expected in full and in order. All but the last test
 * start with `fixture` set; the last one looks at the start itself.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { routes, type Path } from '../src/routes'
import { errors, openApp } from './app'

const open = (address = '') => openApp({ fixture: true, address })
/**
 * Pages below the top one stay in the document, hidden, so a bare selector could match several of
 * them.
 */
const shown = (page: Page, selector: string) => page.locator(`.page:visible ${selector}`)
const title = (page: Page) => page.locator('.host-title h1').textContent()
const scroll = (page: Page, top: number) =>
  shown(page, '.page-scroll').evaluate((el, top) => el.scrollTo(0, top), top)
const back = (page: Page) => page.locator('.host-back').click()

/** The hooks called since the last look; those of the tab page and of components only where asked for. */
async function trace(page: Page, ...expected: string[]) {
  // With nothing expected this passes at the first look; where a hook might still come late, the
  // caller has to wait beforehand.
  await expect.poll(() => page.evaluate(() => window.trace)).toEqual(expected)
  await page.evaluate(() => void window.trace.splice(0))
}

/** Whether a tap reaches what is on the page. */
const isFree = (page: Page) =>
  page.evaluate(() => !!document.elementFromPoint(60, 60)?.closest('.page-scroll'))

test('text, popup and scroll place survive three pages on top, the same one twice', async () => {
  const page = await open('/pagesA/sales/manage/list')
  await shown(page, '.text').fill('typed')
  await scroll(page, 500)
  // Clicks inside the browser, since Playwright's own click may first scroll the button into view
  // and lose the 500.
  await shown(page, '.open-popup').evaluate((button: HTMLElement) => button.click())
  await shown(page, '.in-popup').fill('in the popup')
  await shown(page, '.from-popup').click()
  await page.waitForURL(/id=99/)
  // The popup belongs to the page below and has to be hidden along with it.
  expect(await page.locator('.in-popup:visible').count()).toBe(0)
  // Row 3 is tapped on page 99 and row 4 on page 3, so `before 3` stays behind on 99 and `before
  // 4` on 3. Each new page starts with an empty field, though it shows the same component.
  for (const id of ['3', '4']) {
    await shown(page, '.text').fill(`before ${id}`)
    await page.getByText(`row ${id}`, { exact: true }).locator('visible=true').click()
    await page.waitForURL(new RegExp(`id=${id}`))
    expect(await shown(page, '.text').inputValue()).toBe('')
  }
  // From page 4 to 3 by the browser, to 99 by the button, and by the browser again to the first
  // page: both ways have to uncover the same stack.
  await page.goBack()
  await back(page)
  expect(await shown(page, '.text').inputValue()).toBe('before 3')
  await page.goBack()
  expect(await shown(page, '.text').inputValue()).toBe('typed')
  expect(await shown(page, '.in-popup').inputValue()).toBe('in the popup')
  expect(await shown(page, '.page-scroll').evaluate((el) => el.scrollTop)).toBe(500)
})

test('hooks run in their order, and a lower page shows after the upper one has written', async () => {
  const page = await open()
  await trace(page, 'work load {}', 'work part load', 'work show', 'work part show')
  await page.getByText('row 2', { exact: true }).click()
  // The tap's handler runs to its end before the page is hidden, and the new page loads after
  // that.
  await trace(
    page,
    'work handler ends',
    'work hide',
    'manage2 load {"id":"2"}',
    'manage2 part load',
    'manage2 show',
    'manage2 part show',
  )
  await back(page)
  // The upper page unloads before the lower one shows, so a show hook can read what was written
  // above; the output checked next proves it.
  await trace(page, 'manage2 unload', 'work show', 'work part show')
  expect(await shown(page, 'output').textContent()).toBe('manage2')

  const background = (hidden: boolean) =>
    page.evaluate((hidden) => {
      // An own property covers the one that `document` inherits. It has to be configurable, or the
      // second call could not change the value.
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, hidden)
  // To the page, leaving the app and returning is a hide and a show, with no second load.
  await background(true)
  await background(false)
  await trace(page, 'work hide', 'work show', 'work part show')
})

test('an unknown page and a pushed tab page change nothing', async () => {
  const page = await open()
  await page.evaluate(() => void window.trace.splice(0))
  // In turn: an unknown path, a tab page pushed, a tab page put in place of another, a switch to a
  // page that is no tab, and a name that plain objects inherit, which a careless lookup in a table
  // of routes would find.
  const refused = await page.evaluate(async () => [
    await window.host.openPage('/pages/kucunpandianList/kucunpandianList' as never),
    await window.host.openPage('/pages/message/list'),
    await window.host.redirectPage('/pages/userCenter/index'),
    await window.host.switchTab('/pagesA/sales/manage/list'),
    await window.host.relaunch('toString' as never),
  ])
  expect(refused).toEqual([false, false, false, false, false])
  // An address typed by hand comes past those calls; an unknown one is turned back to the page
  // that was open, and no hook runs.
  await page.evaluate(() => void (location.hash = '#/no/such/page'))
  await expect.poll(() => page.evaluate(() => location.hash)).toBe('#/pages/work/work')
  await trace(page)
})

test('without the network a page whose code is missing gives a message, and opens once it is back', async () => {
  const page = await open()
  const count = () => page.evaluate(() => window.host.openPage('/pagesA/inventory/count'))
  await shown(page, '.text').fill('typed')
  await page.context().setOffline(true)
  // A failed load gives false and doesn't throw; what was typed on the open page stays.
  expect(await count()).toBe(false)
  await page.getByText('页面加载失败').waitFor()
  expect(await shown(page, '.text').inputValue()).toBe('typed')
  await page.context().setOffline(false)
  // The same call again has to fetch the code anew and not repeat the earlier failure.
  expect(await count()).toBe(true)
  // The page's style has to be in place by the time `openPage` resolves, or it would show unstyled
  // at first.
  expect(await shown(page, '.late').evaluate((el) => getComputedStyle(el).color)).toBe('rgb(1, 2, 3)')
})

test('going back or to a tab while the code of a page is on its way gives that page up', async () => {
  const page = await open('/pagesA/sales/manage/list')
  let release = () => {}
  // Holds the page's script back, so that its opening stays under way for as long as the test
  // needs.
  await page.route(/LatePage.*js/, async (route) => {
    await new Promise<void>((resolve) => (release = resolve))
    // The request may be gone by the time it is let through; that error doesn't matter.
    await route.continue().catch(() => {})
  })
  const leave = async (goOn: () => Promise<void>, to: string) => {
    // Not awaited here, because the promise settles only when the opening is given up.
    const opened = page.evaluate(() => window.host.openPage('/pagesA/inventory/count'))
    await expect.poll(() => page.evaluate(() => window.host.opening())).toBe('/pagesA/inventory/count')
    // A tap on a row meanwhile must open nothing: otherwise the way back would end on the list and
    // not on 工作台.
    await shown(page, '.row').nth(2).click()
    await goOn()
    await expect.poll(() => title(page)).toBe(to)
    expect(await opened).toBe(false)
  }
  await leave(() => back(page), '工作台')
  await leave(() => page.getByRole('button', { name: '我的' }).click(), '我的')
  release()
})

test('pulling down reloads the messages alone; the end of a page is told once for each arrival', async () => {
  const page = await open()
  // Touches are sent through the browser's debugging protocol, since the pull needs a finger that
  // moves in steps.
  const cdp = await page.context().newCDPSession(page)
  const drag = async (from: number, to: number) => {
    const finger = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
      cdp.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 180, y }] })
    await finger('touchStart', from)
    // From 150 to 550 the finger moves 40 pixels at a time.
    for (let step = 1; step <= 10; step++) await finger('touchMove', from + ((to - from) * step) / 10)
    await finger('touchEnd')
  }
  await page.evaluate(() => void window.trace.splice(0))
  // The workbench has nothing to reload, so the same pull leaves no trace there.
  await drag(150, 550)
  await trace(page)
  await page.getByRole('button', { name: '消息' }).click()
  await trace(page, 'work hide', 'message load {}', 'message part load', 'message show', 'message part show')
  await drag(150, 550)
  await page.getByText('加载中').waitFor()
  await trace(page, 'message refresh', 'message refreshed')
  await page.evaluate(() => window.host.openPage('/pagesA/sales/manage/list'))
  await page.evaluate(() => void window.trace.splice(0))

  // The greatest scroll position: the height of the content less that of the window onto it.
  const end = () => shown(page, '.page-scroll').evaluate((el) => el.scrollHeight - el.clientHeight)
  await scroll(page, (await end()) - 60)
  // 60 pixels before the end is still too far. The pause gives a wrong call time to show up, as an
  // empty trace passes at once.
  await page.waitForTimeout(100)
  await trace(page)
  // two steps near the end are one arrival; the page then grows, and its new end is another one
  await shown(page, '.page-scroll').evaluate(async (el) => {
    const end = el.scrollHeight - el.clientHeight
    for (const top of [end - 45, end]) {
      el.scrollTo(0, top)
      // Browsers send at most one scroll event per frame; without these waits the two steps could
      // merge into one and prove nothing.
      await new Promise(requestAnimationFrame)
      await new Promise(requestAnimationFrame)
    }
  })
  const first = await end()
  await trace(page, 'manage bottom')
  // The new end exists only once the page has grown; scrolling earlier would reach the old one
  // again.
  await expect.poll(end).toBeGreaterThan(first)
  await scroll(page, await end())
  await trace(page, 'manage bottom')
})

test('title, title button, tab bar and badge', async () => {
  const page = await open('/pagesA/purchase/manage/list?button=1&name=a%26b%2B+100%&x=%E4%B8%AD')
  // Values are decoded one by one. The lone % at the end makes `name` impossible to decode, so it
  // arrives as written, while `x` becomes 中.
  await trace(
    page,
    'manage load {"button":"1","name":"a%26b%2B+100%","x":"中"}',
    'manage part load',
    'manage show',
    'manage part show',
  )
  await page.getByRole('button', { name: '+' }).click()
  await trace(page, 'manage button +')
  await page.evaluate(() => void (window.host.topPage()!.title = '采购入库'))
  expect(await page.title()).toBe('采购入库')
  // Not awaited at once, because the two pages are visible together only while one slides over the
  // other.
  const sliding = page.evaluate(() => window.host.openPage('/pagesA/sales/manage/list', {}, { slide: true }))
  await page.locator('.page.sliding').waitFor()
  expect(await page.locator('.page:visible').count()).toBe(2)
  await sliding
  expect(await page.locator('.page:visible').count()).toBe(1)
  await back(page)
  // Neither the title set above nor the + button may pass to the page that takes this one's place.
  await page.evaluate(() => window.host.redirectPage('/pagesA/purchase/supplier/list'))
  expect(await page.title()).toBe('供应商')
  expect(await page.getByRole('button', { name: '+' }).count()).toBe(0)

  await back(page)
  await page.evaluate(() => window.host.setBadge(0, '99+'))
  expect(await page.locator('.host-tabs button').first().innerText()).toMatch(/99\+\s*消息/)
  await page.evaluate(() => window.host.hideTabBar())
  expect(await page.locator('.host-tabs').isVisible()).toBe(false)
})

test('work covers its page until it has ended, but for what it asks and for other pages', async () => {
  const page = await open('/pagesA/sales/manage/list')
  await page.evaluate(() => {
    const { ask, showLoading, whileCovered } = window.host
    // A cover of someone else is already up when the work begins. It ends inside the work, and
    // must not take the work's own cover along.
    const endOther = showLoading('加载中', { mask: true })
    const work = whileCovered('提交中', async () => {
      endOther()
      // The work waits for window events, so the test decides when it asks and when it ends.
      await new Promise((resolve) => addEventListener('ask', resolve, { once: true }))
      await ask({ title: '再次保存吗？' })
      await new Promise((resolve) => addEventListener('answer', resolve, { once: true }))
    })
    void work.then(() => window.trace.push('ended'))
  })
  const happens = (event: string) => page.evaluate((event) => dispatchEvent(new Event(event)), event)
  const cover = page.getByText('提交中')
  await cover.waitFor()
  expect(await isFree(page)).toBe(false)

  await happens('ask')
  // The cover has to give way to the question, or nobody could answer it; after the answer it
  // returns.
  await cover.waitFor({ state: 'hidden' })
  await page.getByRole('button', { name: '确定' }).click()
  await cover.waitFor()

  // The cover belongs to the page that started the work: a page opened above is free, and going
  // back finds the lower one covered.
  await page.evaluate(() => window.host.openPage('/pagesA/sales/manage/detail'))
  await cover.waitFor({ state: 'hidden' })
  expect(await isFree(page)).toBe(true)
  await back(page)
  await cover.waitFor()
  await happens('answer')
  await cover.waitFor({ state: 'hidden' })
  expect(await isFree(page)).toBe(true)

  // what begins after a wait doesn't cover what has opened meanwhile
  await page.evaluate(async () => {
    const { openPage, topPage, whileCovered } = window.host
    // Taken before the other page opens, so that the cover goes to this page and not to the one on
    // top by then.
    const own = topPage()
    await openPage('/pagesA/sales/manage/detail')
    // This promise is never settled, so the cover is still there after going back.
    void whileCovered('提交中', () => new Promise(() => {}), own)
  })
  expect(await isFree(page)).toBe(true)
  await back(page)
  await cover.waitFor()
})

test('messages: toast and loading stay apart, a question keeps its page and its text', async () => {
  const page = await open('/pagesA/sales/manage/list')
  await page.evaluate(() => {
    const hideLoading = window.host.showLoading('加载中')
    // The toast comes while the loading is up, and ending the loading must leave it alone.
    window.host.toast('已保存')
    hideLoading()
  })
  await page.getByText('加载中').waitFor({ state: 'hidden' })
  expect(await page.getByText('已保存').isVisible()).toBe(true)

  // the back key closes the question, not the page below
  const asked = page.evaluate(() => window.host.ask({ title: '删除', text: '确定删除吗？' }))
  await page.getByText('确定删除吗？').waitFor()
  await page.goBack()
  // Leaving a question counts as a no: the promise resolves to false and isn't left open.
  expect(await asked).toBe(false)
  expect(await title(page)).toBe('销售订单')
  await page.getByText('确定删除吗？').waitFor({ state: 'hidden' })
  // nor does it follow its user to another page
  const left = page.evaluate(() => window.host.ask({ title: '再删除' }))
  await page.getByText('再删除').waitFor()
  await page.evaluate(() => window.host.redirectPage('/pagesA/sales/manage/detail'))
  expect(await left).toBe(false)
  await page.getByText('再删除').waitFor({ state: 'hidden' })

  // once its action runs, the back key hides it, and its page takes no taps until that has ended
  await page.evaluate(() => {
    window.trace = []
    // The action stays under way until the test sends `end`. Its detail is the result: false keeps
    // the question open with its text, true closes it.
    const onOk = () => {
      window.trace.push('sent')
      return new Promise((resolve) =>
        addEventListener('end', (event) => resolve((event as CustomEvent).detail), { once: true }),
      )
    }
    void window.host.askText({ title: '拒绝理由', onOk }).then((text) => window.trace.push(`ended: ${text}`))
  })
  const field = page.locator('textarea')
  // Two clicks in one go, as from a nervous finger. The question is sent twice in this test, so
  // four clicks may leave just two `sent`.
  const send = () =>
    page.getByRole('button', { name: '确定' }).evaluate((ok: HTMLElement) => [ok.click(), ok.click()])
  const end = (detail: boolean) =>
    page.evaluate((detail) => dispatchEvent(new CustomEvent('end', { detail })), detail)
  await field.fill('价格\n不对')
  await send()
  await end(false)
  // The button has stopped loading, so the question takes a new try.
  await page.locator('.van-dialog .van-button--loading').waitFor({ state: 'detached' })
  expect(await field.inputValue()).toBe('价格\n不对')
  await send()
  await page.goBack()
  await field.waitFor({ state: 'detached' })
  expect(await title(page)).toBe('销售订单')
  // The question is out of sight but its action still runs, so taps stay blocked.
  expect(await isFree(page)).toBe(false)
  await trace(page, 'sent', 'sent')
  await end(true)
  await expect.poll(() => isFree(page)).toBe(true)
  // Though hidden meanwhile, the question still hands over its text, line break included.
  await trace(page, 'ended: 价格\n不对')

  // the page's own timers run in their order, however busy the browser is
  const told = await page.evaluate(async () => {
    const top = window.host.topPage()!
    const textAfter = async (ms: number) => {
      await new Promise((resolve) => setTimeout(resolve, ms))
      return document.querySelector<HTMLElement>('[role=alert]:not(.page-msg-leave-active)')?.innerText
    }
    // At 400 ms the success has taken the place of the first message, and three failures follow.
    // At 1,000 ms its own 800 are over, yet it still stands above them, as their time runs to
    // about 1,200. The repeated 网络超时 is shown once.
    top.msgTime = 800
    top.showMsg('请选择客户')
    top.showMsg('保存成功', 'success')
    const success = await textAfter(400)
    for (const text of ['列表读取失败', '网络超时', '网络超时']) top.showMsg(text)
    return [success, await textAfter(600)]
  })
  // what fails after it doesn't hide it, and has its full time, too
  expect(told).toEqual(['保存成功', '保存成功\n列表读取失败\n网络超时'])
  await page.getByRole('alert').waitFor({ state: 'hidden' })

  // whoever is tired of waiting leaves, and takes the overlay along
  await page.evaluate(() => void window.host.showLoading('加载中', { mask: true }))
  await page.getByText('加载中').waitFor()
  // The function that would end this loading was dropped, so leaving has to remove it. The back
  // button must stay in reach despite the mask.
  await back(page)
  await page.getByText('加载中').waitFor({ state: 'hidden' })
  expect(await title(page)).toBe('工作台')
})

test('the back key closes what lies over a tab page instead of leaving the app', async () => {
  const page = await open()
  const ask = () => page.evaluate(() => void window.host.ask({ title: '删除' }))
  const question = page.getByRole('dialog')
  // Depth counts the history entries above the lowest one; an open question adds one for the back
  // key to use up.
  const depth = (depth: number) => expect.poll(() => page.evaluate(() => history.state.depth)).toBe(depth)
  // Both ways of closing have to give the entry back. If 取消 left it behind, the next press of the
  // back key would seem to do nothing.
  for (const close of [() => page.goBack(), () => page.getByRole('button', { name: '取消' }).click()]) {
    await ask()
    await question.waitFor()
    await depth(1)
    await close()
    await question.waitFor({ state: 'detached' })
    await depth(0)
    expect(await title(page)).toBe('工作台')
  }
  await page.getByRole('button', { name: '我的' }).click()
  await ask()
  await depth(1)
  // The page opens while the question is up. One step back then has to reach depth 0, so the
  // question's entry must not remain beneath the page.
  await page.evaluate(() => window.host.openPage('/pagesA/sales/manage/list'))
  await back(page)
  await depth(0)
  expect(await title(page)).toBe('我的')
})

test('two ways back that cross over a popup leave no page on the screen that the browser has left', async () => {
  const page = await open()
  await page.evaluate(async () => {
    Reflect.deleteProperty(window, 'navigation') // as on iPhones: with it the browser drops the second one
    for (let n = 0; n < 2; n++) await window.host.openPage('/pagesA/sales/manage/list')
    void window.host.ask({ title: '删除' })
    // `history.back` returns before its step is taken, so the second one is asked for before the
    // host has heard of the first.
    history.back()
    history.back()
  })
  await expect.poll(() => title(page)).toBe('工作台')
  // Screen and history are checked apart, since the danger is that they disagree.
  expect(await page.evaluate(() => history.state.depth)).toBe(0)
})

test('a random walk of all navigation calls agrees with a plain list', async () => {
  // The same SEED gives the same walk again; without one the clock chooses.
  let seed = Number(process.env.SEED ?? Date.now() % 1e6)
  // Each number follows from the one before, and the product stays small enough to be exact. A
  // seed of 1 becomes 48271, and `random(15)` then gives 1.
  const random = (n: number) => (seed = (seed * 48271) % 2147483647) % n
  const pick = <T>(list: T[]) => list[random(list.length)]!
  const tabs: Path[] = ['/pages/work/work', '/pages/message/list', '/pages/userCenter/index']
  const others: Path[] = [
    '/pagesA/sales/manage/list',
    '/pagesA/sales/manage/detail',
    '/pagesA/inventory/query',
  ]

  const page = await open()
  const steps = [`SEED=${seed}`]
  // The plain list: one `path id` for each open page, the top one last, with 0 where there is no
  // id.
  let model = ['/pages/work/work 0']
  /** The lowest page is no tab: above the workbench, which opens on the way back. */
  const atGround = () => model.length === 1 && !tabs.some((tab) => model[0]!.startsWith(tab))

  for (let i = 1; i <= 150; i++) {
    const call = (text: string) => {
      steps.push(text)
      // Waits for the call but drops its result, as the comparison below judges the outcome.
      return page.evaluate(`host.${text}.then(() => {})`)
    }
    const path = pick(others)
    const tab = pick(tabs)
    const n = 1 + random(3)
    const to = `'${path}', { id: '${i}' }`
    // Going back stops at the lowest page: 3 steps from 2 pages leave 1. From a lowest page that
    // is no tab, the workbench takes its place, whatever `n` is.
    const goneBack = (n: number) =>
      atGround() ? ['/pages/work/work 0'] : model.slice(0, Math.max(1, model.length - n))
    const isTab = tabs.some((tab) => model.at(-1)!.startsWith(tab))
    const step = random(15)
    if (step < 5) {
      await call(`openPage(${to})`)
      model.push(`${path} ${i}`)
    } else if (step < 7) {
      await call(`redirectPage(${to})`)
      // A tab page is not replaced but stays below the new one.
      if (!isTab) model.pop()
      model.push(`${path} ${i}`)
    } else if (step < 9) {
      await call(`goBack(${n})`)
      model = goneBack(n)
    } else if (step === 9) {
      await call(`switchTab('${tab}')`)
      model = [`${tab} 0`]
    } else if (step === 10) {
      await call(`relaunch(${to})`)
      model = [`${path} ${i}`]
    } else if (step === 11) {
      steps.push('reload')
      // The list stays as it is, because a reload has to bring the whole stack back. The lower
      // pages show later, when the walk goes back to them.
      await page.reload()
      await page.locator('#start').waitFor({ state: 'detached' })
    } else if (step === 12) {
      // The text becomes two calls joined by a comma: both start at once, and the second is the
      // one waited for. The page has to land on top of what going back leaves.
      await call(`goBack(${n}), host.openPage(${to})`)
      model = [...goneBack(n), `${path} ${i}`]
    } else if (step === 13) {
      steps.push('type an address')
      await page.evaluate(`location.hash = '#${path}?id=${i}'`)
      model.push(`${path} ${i}`)
    } else if (!isTab) {
      steps.push('the back key')
      // Skipped on a tab page, where this key could leave the app; such a round just compares
      // again.
      await page.goBack()
      model = goneBack(1)
    }
    const state = () =>
      page.evaluate(() => {
        const top = window.host.topPage()!
        return [
          `${top.path} ${top.query.id ?? 0}`,
          document.querySelectorAll('.page:not([style*=none])').length,
        ]
      })
    // Polled, since a step may still be settling. Besides the right page on top, exactly one page
    // may be displayed.
    await expect.poll(state, { message: steps.slice(-8).join(', ') }).toEqual([model.at(-1), 1])
  }
  expect(routes[(await page.evaluate(() => window.host.topPage()!.path)) as Path].title).toBe(
    await title(page),
  )
})

test('a start that fails says so', async () => {
  const page = await openApp()
  // The first start went well; blocking the scripts makes the reload fail.
  await page.context().route(/\.js$/, (route) => route.abort())
  await page.reload()
  await page.getByText('启动失败').waitFor()
  // Has to come before the retry, which needs the scripts.
  await page.context().unrouteAll()
  await page.getByRole('button', { name: '重试' }).click()
  await page.locator('#start').waitFor({ state: 'detached' })
  // The blocked scripts may have left expected errors in this shared list. It is emptied in place,
  // as an import can't be assigned to.
  errors.length = 0
})
