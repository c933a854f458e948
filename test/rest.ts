import type { Locator, Page, Request } from 'playwright-core'

// Journeys tap only what is at rest, as users do, who look first: while a page opens or an answer is awaited the app
// drops taps on purpose, and on a busy machine that lasts. Who taps all the same does so by `force`, or by the
// `touchscreen` or the `mouse` of the page, for which `atRest` waits where one of them is to be heard.

type Act = (this: Locator, ...given: (string | { force?: boolean } | undefined)[]) => Promise<void>
const acts = ['click', 'dblclick', 'tap', 'fill'] as const

/** When each page has asked for what it hasn't heard yet. */
const asked = new WeakMap<Page, Map<Request, number>>()
/** Who has waited so long for an answer goes on without it, in ms. */
const patience = 3000
/** The next answers that a journey delays: it taps meanwhile on purpose. */
export const delayed: { path: string; times: number }[] = []

/** What is done with a page that is at rest, before it is tapped. */
const looks = new WeakMap<Page, (page: Page) => Promise<void>>()

/** From now on each tap on the page waits until it is at rest, and was looked at. */
export function tapAtRest(page: Page, look: (page: Page) => Promise<void>) {
  looks.set(page, look)
  const open = new Map<Request, number>()
  asked.set(page, open)
  page.on('request', (request) => {
    if (/fetch|xhr|script/.test(request.resourceType()) && !isDelayed(request)) open.set(request, Date.now())
  })
  page.on('requestfinished', (request) => open.delete(request))
  page.on('requestfailed', (request) => open.delete(request))
  teach(Object.getPrototypeOf(page.locator('html')))
}

function isDelayed(request: Request) {
  const { pathname } = new URL(request.url())
  const found = delayed.find(({ path, times }) => times > 0 && pathname.endsWith(path))
  if (found) found.times--
  return !!found
}

let isTaught = false
/** All locators share these functions, and Playwright has no other place that all taps come by. */
function teach(locators: Record<(typeof acts)[number], Act>) {
  if (isTaught) return
  isTaught = true
  for (const name of acts) {
    const act = locators[name]
    locators[name] = async function (...given) {
      const options = given.at(-1)
      if (!(typeof options === 'object' && options.force)) await atRest(this)
      return act.apply(this, given)
    }
  }
}

/** Waits until something is there, and its page takes a tap on it. */
export async function atRest(locator: Locator) {
  const page = locator.page()
  const open = asked.get(page)
  if (!open) return
  await locator.waitFor()
  const isAsking = () => [...open.values()].some((since) => Date.now() - since < patience)
  do await page.evaluate(standStill)
  while (isAsking())
  await looks.get(page)!(page)
}

/** Runs in the browser: ends once nothing has moved or opened for two frames. What only blinks doesn't move. */
async function standStill() {
  const isMoving = (animation: Animation) =>
    animation.constructor !== Animation &&
    animation.playState === 'running' &&
    animation.effect!.getComputedTiming().endTime !== Infinity
  for (let frames = 0; frames < 2; frames++) {
    await new Promise(requestAnimationFrame)
    if (document.querySelector('.host-progress') || document.getAnimations().some(isMoving)) frames = -1
  }
}

/** Runs in the browser: whatever would slide or fade is there at once, and who waits for its end hears of it. */
export function endMotion() {
  const still = new CSSStyleSheet()
  still.replaceSync(`*, ::before, ::after {
    transition-duration: 0.01ms !important;
    transition-delay: 0s !important;
    animation-duration: 0.01ms !important;
    animation-delay: 0s !important;
    animation-iteration-count: 1 !important;
  }`)
  document.adoptedStyleSheets.push(still)
}
