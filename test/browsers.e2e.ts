/*
 * Runs the app in Chromium made to behave like other browsers, and checks that its content policy
 * holds. Each function that bends the browser is handed to openApp as `before`, so it runs in the
 * page ahead of the app's own scripts. The journeys then look at what differs there: missing
 * methods, focus and history entries.
 */
import { expect, test } from 'vitest'
import { openApp } from './app'
import { back, button, card, listed, stamp, tap } from './document'
import { loggedIn, logIn, next } from './session'

/** Takes away what the oldest browsers lack on which the app runs. */
const beOld = () => {
  // The function is carried into the page as text, so all that it uses has to stand inside it.
  const lacks: [object, string[]][] = [
    [Object, ['hasOwn']],
    [Array.prototype, ['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with']],
    [String.prototype, ['at']],
    [HTMLElement.prototype, ['inert']],
    [window, ['structuredClone', 'reportError']],
  ]
  for (const [owner, names] of lacks) for (const name of names) Reflect.deleteProperty(owner, name)
}

test('an older browser logs in and submits an order, which takes no input meanwhile', async () => {
  const page = await openApp({ before: beOld })
  await logIn(page)
  await tap(page, '销售订单')
  await listed(page).first().click()
  const number = page.getByLabel('订单编号', { exact: true })
  await number.click()
  // The answer is held back for 1.5 seconds, which leaves time to try the field while the order is
  // under way.
  await next('SalesOrder/Edit', 'delay', { ms: 1500 })
  await tap(page, '提交')
  await page.locator('.body[inert]').waitFor()
  // Nothing inside an inert element takes focus, so focus() leaves another element active.
  expect(await number.evaluate((field) => (field.focus(), document.activeElement === field))).toBe(false)
  await stamp(page, '审核中')
  await page.locator('.body[inert]').waitFor({ state: 'detached' })
})

/** Does what the browsers of iPhones do otherwise. */
const beIPhone = () => {
  // steps of a web view count, and after them the state is that of another entry until one is written
  Reflect.deleteProperty(window, 'navigation')
  let written = history.state
  for (const how of ['pushState', 'replaceState'] as const) {
    // Unbound, the browser's own method would throw when called.
    const write = history[how].bind(history)
    history[how] = (state, ...where) => write((written = state), ...where)
  }
  // An own property hides the getter of the prototype: after a step back from a second entry to a
  // first, the state read is still the second's.
  Object.defineProperty(history, 'state', { get: () => written })
  // a tapped button takes no focus: what lies round it does, if it can
  addEventListener('mousedown', (event) => {
    const button = (event.target as Element).closest('button')
    if (!button || event.defaultPrevented) return
    // This keeps the browser from moving the focus to the button itself.
    event.preventDefault()
    const around = button.parentElement!.closest<HTMLElement>('[tabindex], [contenteditable], a[href]')
    if (around) around.focus({ preventScroll: true })
    else (document.activeElement as HTMLElement).blur()
  })
  // a field that is taken off the page says nothing of its lost focus
  const silence = (event: Event) => event.stopImmediatePropagation()
  const remove = Node.prototype.removeChild
  Node.prototype.removeChild = function <Child extends Node>(child: Child) {
    // Blur doesn't bubble, so it is caught on its way down from the window, before it reaches the
    // field; outside the removal it passes as usual.
    addEventListener('blur', silence, true)
    remove.call(this, child)
    removeEventListener('blur', silence, true)
    return child
  }
}

test('on an iPhone the way back keeps what was typed, and one tap closes a web view, whatever it visited', async () => {
  const address = '/pagesA/finance/receipt/list'
  const page = await openApp({ storage: await loggedIn(), address, before: beIPhone })
  await listed(page, '销售对账单').first().click()
  await button(page, '勾选收款')
  await card(page).getByLabel('修改').click()
  const paid = page.getByLabel('结算实收金额')
  // what is no number is told before anything is taken over
  await paid.fill('111 元')
  await page.getByText('提交', { exact: true }).last().tap()
  await page.getByText('“111 元”不是数字，未录入').waitFor()
  await paid.fill('111')
  await page.goBack()
  const amount = card(page).getByText('结算实收金额:￥111')
  await amount.waitFor()

  const place = () => page.evaluate(() => history.state)
  const receipt = await place()
  // Each page links to the one after it: `?0` to `?1`, `?1` to `?2`.
  const body = `<a>next</a><script>
    document.querySelector('a').href = '?' + (Number(location.search.slice(1)) + 1)</script>`
  await page.context().route(/files\.example/, (route) => route.fulfill({ contentType: 'text/html', body }))
  for (const steps of [1, 2]) {
    await page.evaluate(() => {
      location.hash = '#/pagesA/systemsettings/webview/webview?name=http%3A%2F%2Ffiles.example%2F%3F0'
    })
    // For two steps three pages are awaited and two links tapped; the last round only waits.
    for (let step = 0; step <= steps; step++) {
      await expect.poll(() => page.frames()[1]?.url()).toBe(`http://files.example/?${step}`)
      if (step < steps) await page.frames()[1]!.getByText('next').click()
    }
    await page.locator('.web-frame .van-loading').waitFor({ state: 'hidden' })
    await back(page)
    await amount.waitFor()
    // One way back lands on the receipt's own entry, after one visited page as after two.
    expect(await place()).toEqual(receipt)
  }
})

test('scripts that a text brings along never run', async () => {
  const page = await openApp({ storage: await loggedIn() })
  const refused = page.evaluate(
    () =>
      new Promise((resolve) => {
        addEventListener('securitypolicyviolation', (event) => resolve(event.effectiveDirective))
        // The image can't be decoded, so its onerror would set `window.ran` if inline handlers
        // were allowed.
        document.body.insertAdjacentHTML('beforeend', '<img src="data:," onerror="window.ran = true">')
      }),
  )
  expect(await refused).toBe('script-src-attr')
  expect(await page.evaluate(() => 'ran' in window)).toBe(false)
})
