/**
 * The stack of pages, as the browser's history has it, and what lies over them.
 *
 * - Ways: `openPage` puts one on top, `redirectPage` takes its place, `goBack` closes it, `closeFrom` all from one on;
 *   `switchTab` and `relaunch` close the others. All are queued, and those that open a page give whether it has come. Pages
 *   themselves go by `Tool.toPage`.
 * - In setup(): `usePage` is the page that one is on, with its query, title and message line; the `onPage…` hooks tell
 *   what happens to it, `useCover` has the back key close what lies over it, `useBus` hears of events.
 * - Over all pages: `toast`, `tell`, `ask`, `askEither`, `askText`, and `whileCovered` for work that nothing may disturb.
 */
export type { Path } from '@/routes'
export type { Query } from './address'
export { emit, listen, useBus } from './bus'
export { fetchCode } from './code'
export { cover, isFree } from './covers'
export {
  onPageHide,
  onPageLoad,
  onPageShow,
  onPageUnload,
  onPullDownRefresh,
  onReachBottom,
  onTitleButton,
  useCover,
  usePage,
} from './hooks'
export { ask, askEither, askText, showLoading, tell, toast, whileCovered } from './messages'
export {
  closeFrom,
  goBack,
  launch,
  openPage,
  opening,
  parseRoute,
  redirectPage,
  relaunch,
  startHost,
  switchTab,
} from './nav'
export { isOpen, shownAgain, topPage, type HostPage } from './page'
export { setQuery } from './setQuery'
export type { HostSetup, Tab } from './setup'
export { hideTabBar, removeBadge, setBadge, showTabBar } from './tabBar'
export { default as PageHost } from './PageHost.vue'
