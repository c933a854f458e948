import {
  inject,
  onBeforeMount,
  onMounted,
  onScopeDispose,
  watch,
  type InjectionKey,
  type WatchSource,
} from 'vue'
import type { Query } from './address'
import { attempt } from './bus'
import { cover } from './covers'
import type { Hooks, HostPage, LivePage } from './page'

// For the setup() of a page, and of any component inside it.

export const PAGE: InjectionKey<LivePage> = Symbol('page')

function current() {
  const page = inject(PAGE, undefined)
  if (!page) throw new Error('only for the setup() of a page or of a component inside one')
  return page
}

function register<Name extends keyof Hooks>(name: Name, run: HandlerOf<Name>) {
  const page = current()
  const handlers = page.hooks[name] as Set<{ run: HandlerOf<Name> }>
  const entry = { run }
  handlers.add(entry)
  onScopeDispose(() => handlers.delete(entry))
  return page
}
type HandlerOf<Name extends keyof Hooks> = Parameters<Hooks[Name]['add']>[0]['run']

export const usePage = (): HostPage => current()

/** Once, before the first drawing. */
export function onPageLoad(run: (query: Query) => void) {
  const page = current()
  onBeforeMount(() => run(page.query))
}

/** After the load, on every return, and when the app comes back to the front. */
export function onPageShow(run: () => void) {
  const page = register('show', run)
  // a component that comes into a page already shown
  onMounted(() => page.active && attempt(run))
}

/** When another page covers this one, or the app goes to the background. */
export function onPageHide(run: () => void) {
  register('hide', run)
}

export function onPageUnload(run: () => void) {
  register('unload', run)
}

/** The back key closes what a component shows above its page, as a popup, before it closes the page. */
export function useCover(shown: WatchSource, close: () => void) {
  const page = inject(PAGE, undefined)
  watch(shown, (isShown, _, onCleanup) => isShown && onCleanup(cover(close, page)), { immediate: true })
}

/** Only where the table of pages allows it. The spinner stays until the promise settles. */
export function onPullDownRefresh(run: () => unknown) {
  register('pullDown', run)
}

/** Once for each arrival within 50 px of the page's end. */
export function onReachBottom(run: () => void) {
  register('bottom', run)
}

/** The button of the title bar is drawn only while somebody listens. */
export function onTitleButton(run: (text: string) => void) {
  register('button', run)
}
