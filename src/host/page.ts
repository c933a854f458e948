import { nextTick, shallowReactive, shallowRef, watch, type Component } from 'vue'
import type { Path, Route } from '@/routes'
import { leaveField } from '@/utils/taps'
import type { Query } from './address'
import { attempt } from './bus'

/** One page on the stack. Its fields are reactive: set them to change what is shown. */
export interface HostPage {
  readonly id: number
  readonly path: Path
  readonly query: Query
  title: string
  hideTitleBar: boolean
  /** On top, and the app in the foreground. */
  readonly active: boolean
  /** Unloaded: nothing that comes late concerns it any more. */
  readonly closed: boolean
  /** The message line at the top of the page; empty once its time is over. */
  msg: string
  msgType: 'error' | 'success' | 'warn'
  /** How long a short one stays, in ms. */
  msgTime: number
  /** What has been done stays told: while a success shows, what fails after it stands below it. */
  showMsg(text: string, type?: HostPage['msgType']): void
  /** A success shows, perhaps with faults below it. */
  readonly tellsSuccess: boolean
}

/** A page as the host itself sees it. */
export interface LivePage extends HostPage {
  query: Query
  active: boolean
  closed: boolean
  readonly route: Route
  readonly view: Component
  /** The user only chooses something here. */
  readonly aside: boolean
  /** How many pages lie below it; below a tab page there are none. */
  depth: number
  /** Counts the messages, so that the same text again starts its time anew. */
  msgCount: number
  readonly hooks: Hooks
}

/** A page's handlers. They run in the order in which they were registered. */
export interface Hooks {
  show: Handlers
  hide: Handlers
  unload: Handlers
  pullDown: Handlers
  bottom: Handlers
  button: Handlers<[text: string]>
}
type Handlers<Data extends unknown[] = []> = Set<{ run: (...data: Data) => unknown }>

/** Every live page, by creation: moving one in the document would lose its scroll places. */
export const pages = shallowReactive<LivePage[]>([])
export const top = shallowRef<LivePage>()
/** Stays visible while the top page slides in over it. */
export const under = shallowRef<LivePage>()

/** The page really on top. */
export const topPage = (): HostPage | undefined => top.value

/** Whether such a page lies anywhere on the stack. */
export const isOpen = (path: Path) => pages.some((page) => page.path === path)

/** Settles once a page that others cover shows again, or is gone. */
export function shownAgain(page: HostPage) {
  return new Promise<void>((resolve) => {
    const stop = watch(
      () => page.active || page.closed,
      (over) => {
        if (!over) return
        resolve()
        queueMicrotask(() => stop())
      },
      { immediate: true },
    )
  })
}

export function makePage(id: number, path: Path, query: Query, route: Route, view: Component, aside = false) {
  let isOfSuccess = false
  const page: LivePage = shallowReactive({
    id,
    path,
    query,
    route,
    view,
    aside,
    title: route.title,
    hideTitleBar: false,
    active: false,
    closed: false,
    depth: 0,
    msg: '',
    msgType: 'error',
    msgTime: 1500,
    msgCount: 0,
    get tellsSuccess() {
      return isOfSuccess && !!page.msg
    },
    showMsg(text, type = 'error') {
      const isBelow = page.tellsSuccess && type !== 'success'
      isOfSuccess = isBelow || type === 'success'
      page.msg = isBelow ? putBelow(page.msg, text) : text
      page.msgType = isBelow ? 'warn' : type
      page.msgCount++
    },
    hooks: {
      show: new Set(),
      hide: new Set(),
      unload: new Set(),
      pullDown: new Set(),
      bottom: new Set(),
      button: shallowReactive(new Set()),
    },
  })
  return page
}

/** A success, and the last two faults after it: each has a line of its own. */
function putBelow(msg: string, fault: string) {
  const [success, ...faults] = msg.split('\n')
  return [success, ...faults.filter((one) => one !== fault).slice(-1), fault].join('\n')
}

/** Puts a page on top and closes others. The lower page is shown once what the upper ones did last is done. */
export async function bringUp(page: LivePage, closing: LivePage[], slide = false) {
  const old = top.value
  if (old && old !== page && !closing.includes(old)) hide(old)
  for (const other of closing) close(other)
  if (!pages.includes(page)) pages.push(page)
  if (slide) under.value = old
  top.value = page
  await nextTick()
  show(page)
  if (slide) await new Promise((resolve) => setTimeout(resolve, 300))
  under.value = undefined
}

/** Closes all pages; settles once nothing of them is left. */
export function closeAll() {
  for (const page of pages.toReversed()) close(page)
  top.value = undefined
  return nextTick()
}

export function show(page: LivePage) {
  if (page.active || document.hidden) return
  page.active = true
  runAll(page.hooks.show)
}

export function hide(page: LivePage) {
  if (!page.active) return
  page.active = false
  runAll(page.hooks.hide)
}

function close(page: LivePage) {
  // what is typed counts once its field is left, and iPhones don't tell of that when the field goes with its page
  leaveField()
  runAll(page.hooks.unload)
  page.active = false
  page.closed = true
  pages.splice(pages.indexOf(page), 1)
}

export const runAll = <Data extends unknown[]>(handlers: Handlers<Data>, ...data: Data) =>
  [...handlers].map(({ run }) => attempt(() => run(...data)))
