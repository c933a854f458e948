import { nextTick, shallowRef, type App } from 'vue'
import type { Path } from '@/routes'
import { readAddress, writeAddress, type HostSetup, type Query } from './address'
import { attempt } from './bus'
import { fetchView } from './code'
import { closeCover } from './covers'
import { makePage, pages, top, under, type LivePage } from './page'

/**
 * The stack of pages lives in the browser's history, one entry a page: so the back key, the edge swipe and a
 * reload work by themselves. The entry at depth 0 belongs to the tab bar; `floor` is the depth of the lowest
 * page: 1 where a page was opened by its address or by `relaunch`, and the tab pages below have yet to open.
 */
interface Entry {
  id: number
  depth: number
  floor: number
}

/** What the app handed in. */
export let setup: HostSetup
const entry = () => history.state as Entry
let lastId = Date.now()

const routeOf = (path: Path) => setup.routes[path]!
const isTab = (path: Path) => !!routeOf(path).tab

/** "/pages/a/b?x=1" as path and decoded query; nothing when the table lacks the path. */
export function parseRoute(address: string): { path: Path; query: Query } | undefined {
  const { path, query } = readAddress(address)
  return setup && Object.hasOwn(setup.routes, path) ? { path: path as Path, query } : undefined
}

const started = { path: '', query: {} as Query }
/** What the app was started with. */
export const launch: { readonly path: string; readonly query: Query } = started

const onWay = shallowRef<{ path: Path }>()
/** The path on its way to the top, if any. Until it is there, the page below takes no taps. */
export const opening = () => onWay.value?.path

// Each move waits for the one before, since history.go() answers later: goBack(); openPage(…) works.
let queue: Promise<unknown> = Promise.resolve()
function run<T>(step: () => Promise<T>) {
  const done = queue.then(step)
  queue = done.catch(() => {})
  return done
}

const write = (
  how: 'pushState' | 'replaceState',
  path: Path,
  query: Query | undefined,
  place: Omit<Entry, 'id'>,
) => history[how]({ id: ++lastId, ...place } satisfies Entry, '', `#${writeAddress(path, query)}`)

const push = (path: Path, query?: Query, floor = entry().floor) =>
  write('pushState', path, query, { depth: entry().depth + 1, floor })

/** Puts a page on top. True once it has loaded, drawn and shown; false when refused. */
export const openPage = (path: Path, query?: Query, { slide = false } = {}) =>
  arrive(path, false, () => push(path, query), { slide })

/** The same, in place of the top page; a tab page stays below. */
export const redirectPage = (path: Path, query?: Query) =>
  arrive(path, false, () => {
    if (entry().depth) write('replaceState', path, query, entry())
    else push(path, query)
  })

/** Closes every page above the tab pages, which stay alive. */
export const switchTab = (path: Path) =>
  arrive(path, true, async () => {
    await go(-entry().depth)
    write('replaceState', path, undefined, { depth: 0, floor: 0 })
  })

/** Closes all pages, tab pages too, and opens one. */
export const relaunch = (path: Path, query?: Query) =>
  arrive(
    path,
    undefined,
    async () => {
      await go(-entry().depth)
      lay(path, query)
    },
    { alone: true },
  )

/** Closes n pages, never the lowest. A page that is no tab and has nothing below leads to the workbench. */
export const goBack = (n = 1) =>
  run(async () => {
    const { depth, floor } = entry()
    if (!depth) return
    await go(-(Math.min(n, depth - floor) || 1))
    await follow()
  })

/** The first entries of a history: a page that is no tab lies above the workbench. */
function lay(path: Path, query?: Query) {
  const tab = isTab(path)
  write('replaceState', tab ? path : setup.home, tab ? query : undefined, { depth: 0, floor: 0 })
  if (!tab) push(path, query, 1)
}

let abandon = () => {}

function arrive(
  path: Path,
  tab: boolean | undefined,
  move: () => unknown,
  how: { slide?: boolean; alone?: boolean } = {},
) {
  if (!parseRoute(path) || (tab !== undefined && isTab(path) !== tab)) return Promise.resolve(false)
  const mine = (onWay.value = { path })
  return run(async () => {
    try {
      const left = new Promise<undefined>((resolve) => (abandon = () => resolve(undefined)))
      const view = await Promise.race([fetchView(path, setup), left])
      if (!view) return false
      await move()
      await follow(how)
      return true
    } finally {
      if (onWay.value === mine) onWay.value = undefined
    }
  })
}

let landed: (() => void) | undefined
const go = (delta: number) =>
  new Promise<void>((resolve) => {
    if (!delta) return resolve()
    landed = () => {
      landed = undefined
      resolve()
    }
    history.go(delta)
  })

/** Makes the live pages agree with the browser's current entry. */
async function follow({ slide = false, alone = false } = {}) {
  const { id, depth } = entry()
  const { path, query } = parseRoute(location.hash.slice(1))!
  const old = top.value
  let page = alone ? undefined : pages.find((page) => (page.route.tab ? page.path === path : page.id === id))
  if (!page) {
    const view = await fetchView(path, setup)
    if (!view) {
      if (old) await go(old.depth - depth)
      return
    }
    page = makePage(id, path, query, routeOf(path), view)
  }
  page.depth = depth

  const closing = pages.filter(
    (other) => other !== page && (alone || (!other.route.tab && other.depth >= depth)),
  )
  if (old && old !== page && !closing.includes(old)) hide(old)
  for (const other of closing.reverse()) close(other)
  if (!pages.includes(page)) pages.push(page)
  if (slide) under.value = old
  top.value = page
  await nextTick()
  show(page)
  if (slide) {
    page.slide?.()
    await new Promise((resolve) => setTimeout(resolve, 300))
    under.value = undefined
  }
}

function show(page: LivePage) {
  if (page.active || document.hidden) return
  page.active = true
  for (const { run } of page.hooks.show) attempt(run)
}

function hide(page: LivePage) {
  if (!page.active) return
  page.active = false
  for (const { run } of page.hooks.hide) attempt(run)
}

function close(page: LivePage) {
  for (const { run } of page.hooks.unload) attempt(run)
  page.active = false
  page.closed = true
  pages.splice(pages.indexOf(page), 1)
}

/** The user went back or forward, or typed an address. */
function moved() {
  abandon()
  void run(async () => {
    if (!entry()?.id) {
      const typed = parseRoute(location.hash.slice(1))
      await go(-1)
      if (typed) void (isTab(typed.path) ? switchTab(typed.path) : openPage(typed.path, typed.query))
    } else if (top.value && entry().depth < top.value.depth && closeCover()) {
      await go(top.value.depth - entry().depth)
    } else await follow()
  })
}

/** Opens the first page and mounts the app once its code is there; ends when it has drawn. */
export async function startHost(app: App, given: HostSetup) {
  setup = given
  // a failing component is reported like any uncaught error, and leaves the others alone
  app.config.errorHandler = (error) => reportError(error)
  const asked = location.hash.slice(1)
  Object.assign(started, asked ? readAddress(asked) : { path: setup.home })
  const known = parseRoute(asked)
  if (!known || !entry()?.id) lay(known?.path ?? setup.home, known?.query)
  addEventListener('popstate', () => (landed ? landed() : moved()))
  document.addEventListener('visibilitychange', () => {
    if (top.value) (document.hidden ? hide : show)(top.value)
  })
  app.mount('#app')
  await run(() => follow())
  document.getElementById('start')?.remove()
}
