import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import { back, search, stamp, tap } from './document'

// How the people of a company walk from document to document: from the workbench, by taps. What a page says is read
// from its cards, to be compared with what others say.

export const shown = (page: Page, text: string | RegExp) =>
  page.locator('.info-card:visible', { hasText: text })

/** The number that a pattern finds in each of some rows, once all are drawn. */
export async function numbers(rows: Locator, pattern: RegExp): Promise<number[]> {
  let found: (string | undefined)[] = []
  const read = async () => (found = (await rows.allInnerTexts()).map((text) => pattern.exec(text)?.[1]))
  await expect.poll(async () => (await read()).length && found.every(Boolean)).toBe(true)
  return found.map((text) => Number(text!.replaceAll(',', '')))
}
export const sum = (all: number[]) => Number(all.reduce((total, one) => total + one, 0).toFixed(2))

/** An entry of the workbench, from wherever the user is. */
export async function open(page: Page, entry: string) {
  const workbench = page.locator('.work')
  while (!(await workbench.isVisible())) {
    const address = page.url()
    await back(page)
    await page.waitForURL((url) => url.href !== address)
  }
  await workbench.getByText(entry, { exact: true }).last().click()
}

/** The rows with a text in one of its lists. */
export async function find(page: Page, entry: string, tab: string, text: string) {
  await open(page, entry)
  if (tab) await tap(page, tab)
  await search(page, text)
  return shown(page, text)
}

/** An approver finds a document that waits for him, and agrees. */
export async function agree(approver: Page, document: string, end = '已审核') {
  await open(approver, '审批中心')
  await shown(approver, document).first().click()
  await tap(approver, '同意')
  await tap(approver, '确定')
  await stamp(approver, end)
}
