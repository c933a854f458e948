import { expect, test } from 'vitest'
import { openApp } from './app'

test('opens on the middle tab', async () => {
  const page = await openApp()
  expect(await page.title()).toBe('工作台')
})
