import { computed, shallowReactive, shallowRef, type Component } from 'vue'
import type { Path, Route } from '@/routes'
import type { Query } from './address'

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
  /** The message line at the top of the page. */
  msg: string
  msgType: 'error' | 'success' | 'warn'
  /** How long the line stays, in ms. */
  msgTime: number
  showMsg(text: string, type?: HostPage['msgType']): void
}

/** A page as the host itself sees it. */
export interface LivePage extends HostPage {
  active: boolean
  closed: boolean
  readonly route: Route
  readonly view: Component
  /** Pages below it; a tab page has none. */
  depth: number
  /** Counts the messages, so that the same text again starts its time anew. */
  msgCount: number
  readonly hooks: Hooks
  /** Moves the page in from the right, in 300 ms. */
  slide?: () => void
}

// a set of its own entries each: they run in the order in which they were registered
export interface Hooks {
  show: Set<{ run: () => void }>
  hide: Set<{ run: () => void }>
  unload: Set<{ run: () => void }>
  pullDown: Set<{ run: () => unknown }>
  bottom: Set<{ run: () => void }>
  button: Set<{ run: (text: string) => void }>
}

/** Every live page, by creation: moving one in the document would lose its scroll places. */
export const pages = shallowReactive<LivePage[]>([])
export const top = shallowRef<LivePage>()
/** Stays visible while the top page slides in over it. */
export const under = shallowRef<LivePage>()

/** The page really on top. */
export const topPage = (): HostPage | undefined => top.value

export function makePage(id: number, path: Path, query: Query, route: Route, view: Component) {
  const page: LivePage = shallowReactive({
    id,
    path,
    query,
    route,
    view,
    title: route.title,
    hideTitleBar: false,
    active: false,
    closed: false,
    depth: 0,
    msg: '',
    msgType: 'error',
    msgTime: 1500,
    msgCount: 0,
    showMsg(text, type = 'error') {
      page.msg = text
      page.msgType = type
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

const badges = shallowReactive<Record<number, string>>({})
const tabBarHidden = shallowRef(false)

export const tabBar = { badges, shown: computed(() => !!top.value?.route.tab && !tabBarHidden.value) }

/** Tabs count from 0, from the left. */
export function setBadge(tab: number, text: string) {
  badges[tab] = text
}

export function removeBadge(tab: number) {
  delete badges[tab]
}

export function showTabBar() {
  tabBarHidden.value = false
}

export function hideTabBar() {
  tabBarHidden.value = true
}
