import type { Page } from 'playwright-core'
import { expect } from 'vitest'

// How a user works with lists and documents. Pages below the open one are hidden.

export const tap = (page: Page, text: string) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).last().click()
export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
export const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click()
export const back = (page: Page) => page.getByLabel('返回').click()
export const stamp = (page: Page, text: string) => page.locator('.stamp', { hasText: text }).waitFor()
export const row = (page: Page, label: string) =>
  page.locator('.field-row:visible', {
    has: page.locator('.van-cell__title', { hasText: RegExp(`^${label}\\*?$`) }),
  })
export const card = (page: Page) => page.locator('.document-page:visible .info-card')

/** The rows of a list, or those with a text. */
export const listed = (page: Page, text: string | RegExp = '') =>
  page.locator('.list-page .info-card', { hasText: text }).filter({ visible: true })

/** Looks for a text in a list, all of whose rows have it then. */
export async function search(page: Page, text: string) {
  await listed(page).first().waitFor()
  await page.locator('.search-bar input:visible').last().fill(text)
  await page.keyboard.press('Enter')
  await expect
    .poll(async () => (await listed(page).allTextContents()).every((row) => row.includes(text)))
    .toBe(true)
}

/** A choice on a page of its own. */
export async function choose(page: Page, label: string, choice: string) {
  await row(page, label).last().click()
  await page.getByText(choice).filter({ visible: true }).last().click()
  await row(page, label).last().getByText(choice).waitFor()
}

export async function fromMenu(page: Page, action: string) {
  await page.getByLabel('更多操作').click()
  await tap(page, action)
}

export async function decide(page: Page, decision: '同意' | '拒绝', opinion: string) {
  await (decision === '同意' ? tap : fromMenu)(page, decision)
  await page.getByRole('textbox').last().fill(opinion)
  await tap(page, '确定')
}
