import { chromium, type Browser, type BrowserContext, type Page } from 'playwright-core'
import { createServer, preview } from 'vite'
import { afterAll, afterEach, beforeAll, expect, inject } from 'vitest'
import { findChromium } from '../scripts/chromium.mjs'
import { endMotion, tapAtRest } from './rest'

// For the journeys: importing this file gives the test file a browser and a server of its own, with data of its own.

const fixturePath = process.env.DEV_SERVER ? 'test/fixture/' : 'fixture/'

// The address bar's pages cost each phone more than the app does. The others are those of Playwright's own list, in
// whose place this one comes, that matter here.
const unused = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'MediaRouter',
  'OptimizationHints',
  'PaintHolding',
].join()

let server: { close(): Promise<void> }
let browser: Browser
/** The app's address, with a slash at the end. */
export let base: string
const contexts: BrowserContext[] = []
/** Uncaught errors of the pages, and values that they show though there are none; a test that leaves one here fails. */
export const errors: string[] = []

beforeAll(async () => {
  const options = { port: 0, host: '127.0.0.1' }
  const started = process.env.DEV_SERVER
    ? await (await createServer({ server: options, logLevel: 'error' })).listen()
    : await preview({ build: { outDir: inject('dist') }, preview: options, logLevel: 'error' })
  server = started
  base = started.resolvedUrls!.local[0]!
  browser = await chromium.launch({ executablePath: findChromium(), args: [`--disable-features=${unused}`] })
}, 60_000)

afterEach(async () => {
  await Promise.all(contexts.flatMap((context) => context.pages()).map(look))
  await Promise.all(contexts.splice(0).map((context) => context.close()))
  expect(errors.splice(0)).toEqual([])
})

afterAll(async () => {
  await browser?.close()
  await server?.close()
})

interface Options {
  /** What the app's storage holds at the start. */
  storage?: Record<string, unknown>
  /** The page to open with its query, "/pagesA/…?id=…"; else the workbench. */
  address?: string
  /** The small pages on which the host is tested, instead of the app. */
  fixture?: boolean
  width?: number
  height?: number
  /** Things slide and fade, as they do for users: for journeys that try what happens meanwhile. */
  moves?: boolean
  /** Runs in the browser before the app does: an arrow function. */
  before?: () => void
}

/** Opens the app on a phone of its own, and waits for its first page. Click with `click()`, as a user taps. */
export async function openApp({
  storage = {},
  address = '',
  fixture = false,
  width = 375,
  height = 667,
  moves = fixture,
  before,
}: Options = {}): Promise<Page> {
  const context = await browser.newContext({
    viewport: { width, height },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
  })
  contexts.push(context)
  context.setDefaultTimeout(10_000)
  // several phones that start at once take their time on a busy machine
  context.setDefaultNavigationTimeout(60_000)
  await context.addInitScript((storage) => {
    // a reload finds what the app has written
    if (window !== window.parent || localStorage.getItem('seeded')) return
    localStorage.setItem('seeded', '1')
    for (const name in storage) localStorage.setItem(`varnolt:${name}`, JSON.stringify(storage[name]))
  }, storage)
  if (!moves) await context.addInitScript(endMotion)
  if (before) await context.addInitScript(before)
  if (!fixture) context.on('page', (page) => tapAtRest(page, look))
  const page = await context.newPage()
  page.on('pageerror', (error) => errors.push(error.stack ?? String(error)))
  await page.goto(base + (fixture ? fixturePath : '') + (address && `#${address}`))
  await page.locator('#start').waitFor({ state: 'detached' })
  return page
}

/** Before each tap, and as a test ends. */
async function look(page: Page) {
  // one that opens another page is looked at there
  const text = await page.evaluate(nothing).catch(() => undefined)
  const error = text && `${page.url()} shows "${text}"`
  if (error && !errors.includes(error)) errors.push(error)
}

/** Runs in the browser: a line on the screen that names what isn't there. Frames and print viewers are pages of others. */
function nothing() {
  if (location.pathname !== '/') return
  const fields = document.querySelectorAll<HTMLInputElement>(
    'input:not([type=radio], [type=checkbox]), textarea',
  )
  const lines = [...document.body.innerText.split('\n'), ...Array.from(fields, ({ value }) => value)]
  return lines.find((line) => /null|undefined|NaN/.test(line))
}
