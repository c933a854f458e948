import { gzipSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { base, openApp } from './app'

/**
 * Tells how long script, styles and layout have kept a page's main thread busy, in ms on a cheap phone, which is a
 * quarter as fast. Time on the processor is counted, and the best of several tries, so that a busy machine changes
 * little.
 */
async function stopwatch(page: Page) {
  const cdp = await page.context().newCDPSession(page)
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' })
  return async () => {
    const { metrics } = await cdp.send('Performance.getMetrics')
    const work = metrics.filter(({ name }) => /^(Script|Layout|RecalcStyle)Duration$/.test(name))
    return work.reduce((sum, { value }) => sum + value * 1000 * 4, 0)
  }
}

test('the first load is small and quick', async () => {
  const first = await openApp()
  const loaded = await first.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name))
  const scripts = loaded.filter((address) => address.endsWith('.js'))
  const texts = await Promise.all(scripts.map(async (address) => (await fetch(address)).text()))
  const size = texts.reduce((sum, text) => sum + gzipSync(text).length, 0) / 1000

  const times: number[] = []
  for (let start = 0; start < 3; start++) {
    const page = await first.context().newPage()
    const spent = await stopwatch(page)
    await page.goto(base)
    await page.locator('#start').waitFor({ state: 'detached' })
    times.push(await spent())
  }
  console.log(`first load: ${size.toFixed()} kB of script, ${Math.min(...times).toFixed()} ms`)
  expect(size).toBeGreaterThan(50)
  expect(size).toBeLessThan(150)
  expect(Math.min(...times)).toBeLessThan(2000)
})

test('a page opens at once, also as the tenth on the stack', async () => {
  const page = await openApp()
  const spent = await stopwatch(page)
  const times: number[] = []
  for (let depth = 1; depth <= 12; depth++) {
    const before = await spent()
    await page.evaluate(async (depth) => {
      location.hash = `#/pages/login/service?id=${depth}`
      while (history.state?.depth !== depth) await new Promise((resolve) => setTimeout(resolve, 10))
    }, depth)
    times.push((await spent()) - before)
  }
  const late = Math.min(...times.slice(8))
  console.log(`opening a page: ${late.toFixed()} ms`)
  expect(late).toBeLessThan(100)
})
