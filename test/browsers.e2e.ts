import { expect, test } from 'vitest'
import { openApp } from './app'
import { listed, stamp, tap } from './document'
import { loggedIn, logIn, next } from './session'

/** Takes away what the oldest browsers lack on which the app runs. */
const beOld = () => {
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
  await next('SalesOrder/Edit', 'delay', { ms: 1500 })
  await tap(page, '提交')
  await page.locator('.body[inert]').waitFor()
  expect(await number.evaluate((field) => (field.focus(), document.activeElement === field))).toBe(false)
  await stamp(page, '审核中')
  await page.locator('.body[inert]').waitFor({ state: 'detached' })
})

test('scripts that a text brings along never run', async () => {
  const page = await openApp({ storage: await loggedIn() })
  const refused = page.evaluate(
    () =>
      new Promise((resolve) => {
        addEventListener('securitypolicyviolation', (event) => resolve(event.effectiveDirective))
        document.body.insertAdjacentHTML('beforeend', '<img src="data:," onerror="window.ran = true">')
      }),
  )
  expect(await refused).toBe('script-src-attr')
  expect(await page.evaluate(() => 'ran' in window)).toBe(false)
})
