import { shallowRef, watch, type App } from 'vue'
import type { Path } from '@/routes'
import { readAddress, type Query } from './address'
import { fetchView } from './code'
import { closeCover, isCovered, isTopCovered } from './covers'
import { entry, go, ground, push, replace, settle, watchMoves } from './entries'
import { toast } from './messages'
import { bringUp, closeAll, hide, makePage, pages, show, top, type LivePage } from './page'
import type { HostSetup } from './setup'
import { showTabBar } from './tabBar'
import { guardTaps } from './tapGuard'

/** What the app handed in. */
export let setup: HostSetup

const started = { path: '', query: {} as Query }
/** What the app was started with. */
export const launch: { readonly path: string; readonly query: Query } = started

/** "/pages/a/b?x=1" as path and decoded query; nothing when no such page opens for the user. */
export function parseRoute(address: string): { path: Path; query: Query } | undefined {
  const { path, query } = readAddress(address)
  return setup && mayOpen(path) ? { path, query } : undefined
}

const mayOpen = (path: string): path is Path =>
  Object.hasOwn(setup.routes, path) && setup.permits?.(setup.routes[path as Path]!) !== false

const isTab = (path: Path) => !!setup.routes[path]?.tab

/** Puts a page on top. True once it has loaded, drawn and shown; false when refused. */
export const openPage = (path: Path, query?: Query, manner?: Manner) =>
  arrive(path, isTab(path), () => push(path, query), manner)

/** The same, in place of the top page; a tab page stays below. */
export const redirectPage = (path: Path, query?: Query) =>
  arrive(path, isTab(path), () => (entry().depth ? replace : push)(path, query))

/** Closes every page above the tab pages, which stay alive. */
export const switchTab = (path: Path) =>
  arrive(path, !isTab(path), async () => {
    await go(-entry().depth)
    ground(path)
  })

/** A tap on the tab bar: the last one wins, whatever is still on its way. */
export function leaveFor(path: Path) {
  giveUp()
  return switchTab(path)
}

/** Closes all pages, tab pages too, and opens one. In between, when none is left, `meanwhile` runs. */
export const relaunch = (path: Path, query?: Query, meanwhile?: () => void) =>
  arrive(path, false, async () => {
    await go(-entry().depth)
    await closeAll()
    meanwhile?.()
    layFirst(path, query)
    showTabBar()
  })

/** Closes n pages, never the lowest. A page that is no tab and has nothing below it leads to the workbench. */
export const goBack = (n = 1) =>
  run(async () => {
    const { depth, floor } = entry()
    if (!depth) return
    await go(-(Math.min(n, depth - floor) || 1))
    await follow()
  })

/**
 * Closes the lowest page of that path with all that lies above it, and below it what was only opened `aside`, unless the
 * user is at work in a popup there.
 */
export const closeFrom = (path: Path) =>
  run(async () => {
    const stack = pages.filter(({ route }) => !route.tab).sort((one, other) => one.depth - other.depth)
    let lowest = stack.findIndex((page) => page.path === path)
    if (lowest < 0) return
    const isAside = (page?: LivePage) => page?.aside && !isCovered(page)
    while (isAside(stack[lowest - 1])) lowest--
    await go(stack[lowest]!.depth - 1 - entry().depth)
    await follow()
  })

/**
 * A page that is no tab lies above the workbench, which opens when one comes back to it. In the web view of an app
 * nothing lies below: the way back leads out of it.
 */
function layFirst(path: Path, query?: Query) {
  if (isTab(path) || query?.isWebView === '1') return ground(path, query)
  ground(setup.home)
  push(path, query, 1)
}

// Each move waits for the one before: goBack(); openPage(…) works.
let queue: Promise<unknown> = Promise.resolve()
function run<T>(step: () => Promise<T>) {
  const done = queue.then(step)
  queue = done.catch(() => {})
  return done
}

const onWay = shallowRef<{ path: Path }>()
/** The path on its way to the top, if any. Until it is there, the page below takes no taps. */
export const opening = () => onWay.value?.path

interface Manner {
  slide?: boolean
  /** The user only chooses something there: it needn't stay when he is interrupted. */
  aside?: boolean
}
let giveUp = () => {}
const tellFailure = () => toast('页面加载失败，请检查网络后重试')

/** Fetches the page's code first: nothing moves before it is there. */
function arrive(path: Path, refused: boolean, move: () => unknown, manner?: Manner) {
  if (refused || !mayOpen(path)) return Promise.resolve(false)
  const mine = (onWay.value = { path })
  return run(async () => {
    try {
      const left = new Promise<'left'>((resolve) => (giveUp = () => resolve('left')))
      const view = await Promise.race([fetchView(path, setup), left])
      if (!view) tellFailure()
      if (!view || view === 'left') return false
      await move()
      return await follow(manner)
    } finally {
      if (onWay.value === mine) onWay.value = undefined
    }
  })
}

/** Makes the live pages agree with the browser's current entry; false when its page can't be had. */
async function follow({ slide, aside }: Manner = {}) {
  const { id, depth } = entry()
  const to = parseRoute(location.hash.slice(1))
  let page = pages.find((page) => (page.route.tab ? page.path === to?.path : page.id === id))
  if (!page) {
    const view = to && (await fetchView(to.path, setup))
    if (!view) {
      if (to) tellFailure()
      if (top.value) await go(top.value.depth - depth)
      return false
    }
    page = makePage(id, to.path, to.query, setup.routes[to.path]!, view, aside)
  }
  page.depth = depth
  const closing = pages.filter((other) => other !== page && !other.route.tab && other.depth >= depth)
  await bringUp(page, closing.reverse(), slide)
  return true
}

/** The user has gone back or forward, or typed an address. */
function moved() {
  giveUp()
  void run(async () => {
    if (!entry()) {
      const typed = parseRoute(location.hash.slice(1))
      await go(-1)
      if (typed) void (isTab(typed.path) ? switchTab(typed.path) : openPage(typed.path, typed.query))
    } else if (top.value && entry().depth < top.value.depth && closeCover()) {
      const left = entry()
      await go(top.value.depth - left.depth)
      // another way back has crossed this one
      if (entry() !== left && entry()?.depth !== top.value.depth) moved()
    } else {
      await settle()
      await follow()
    }
  })
}

/**
 * Below a tab page there is nothing to go back to. While something lies over it, it has one more entry, so that the back
 * key closes that instead of leaving the app.
 */
async function backCovers() {
  const page = top.value
  if (!page?.route.tab) return
  const missing = Number(isTopCovered()) - entry().depth
  if (missing > 0) push(page.path, page.query)
  else await go(missing)
  page.depth = entry().depth
}

/** Mounts the app and opens its first page; the start screen stays until that has drawn. */
export async function startHost(app: App, given: HostSetup) {
  setup = given
  // a component that fails is reported like any uncaught error, and leaves the others alone
  app.config.errorHandler = (error) => reportError(error)

  watchMoves(moved)
  const address = location.hash.slice(1)
  Object.assign(started, address ? readAddress(address) : { path: setup.home })
  const known = parseRoute(address)
  if (!known || !entry()) layFirst(known?.path ?? setup.home, known?.query)

  watch([top, isTopCovered], () => run(backCovers))
  document.addEventListener('visibilitychange', () => {
    if (top.value) (document.hidden ? hide : show)(top.value)
  })
  guardTaps()
  app.mount('#app')
  if (!(await run(follow))) throw new Error('the first page has no code')
  document.getElementById('start')?.remove()
}
