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
export { ask, askText, hideLoading, pauseLoading, showLoading, tell, toast, whileCovered } from './messages'
export {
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
export { shownAgain, topPage, type HostPage } from './page'
export { setQuery } from './setQuery'
export type { HostSetup, Tab } from './setup'
export { hideTabBar, removeBadge, setBadge, showTabBar } from './tabBar'
export { default as PageHost } from './PageHost.vue'
