import type { Page } from 'playwright-core'

// How a user works on the page of a document.

export const tap = (page: Page, text: string) => page.getByText(text, { exact: true }).last().click()
export const back = (page: Page) => page.getByLabel('返回').click()
export const stamp = (page: Page, text: string) => page.locator('.stamp', { hasText: text }).waitFor()
export const row = (page: Page, label: string) =>
  page.locator('.field-row', { has: page.locator('.van-cell__title', { hasText: RegExp(`^${label}\\*?$`) }) })
export const card = (page: Page) => page.locator('.document-page .info-card')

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
