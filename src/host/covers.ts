import { shallowReactive } from 'vue'
import { top, type HostPage } from './page'

const covers = shallowReactive<{ close(): void; page?: HostPage }[]>([])
let opened = 0
/** Changes whenever something new lies over a page. */
export const lastCover = () => opened
const over = (page?: HostPage) => covers.filter((cover) => !cover.page || cover.page === page)

/**
 * For what lies over a page, or over all of them as a scanner does: the back key calls `close` before it closes a
 * page. What has closed calls the function that it gets; until then it may stay where it is. Components have
 * `useCover`.
 */
export function cover(close: () => void, page?: HostPage) {
  opened++
  const mine = { close, page }
  covers.push(mine)
  return function uncover() {
    if (covers.includes(mine)) covers.splice(covers.indexOf(mine), 1)
  }
}

/** True when there was something to close. A popup of a lower page isn't: it waits there. */
export function closeCover() {
  const open = over(top.value).at(-1)
  open?.close()
  return !!open
}

/** Whether the user has opened something on this very page, whatever lies above it. */
export const isCovered = (page: HostPage) => covers.some((cover) => cover.page === page)

/** Whether something lies over the page on top that the back key would close. */
export const isTopCovered = () => over(top.value).length > 0

/** Whether a page takes what the user types: it is on top, and nothing lies over it. */
export const isFree = (page: HostPage) => page.active && !over(page).length
