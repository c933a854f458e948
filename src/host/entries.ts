import type { Path } from '@/routes'
import { writeAddress, type Query } from './address'

/**
 * The stack of pages lives in the browser's history, one entry a page: so the back key, the edge swipe and a
 * reload work by themselves. The entry at depth 0 belongs to the tab pages. `floor` is the depth of the lowest
 * page: 1 above a tab page that has yet to open, as after a start with a page's address.
 */
interface Entry {
  id: number
  depth: number
  floor: number
}

/** The browser's current entry; an address that was typed has none yet. */
export const entry = () => history.state as Entry

let lastId = Date.now()
function write(
  how: 'pushState' | 'replaceState',
  path: Path,
  query: Query | undefined,
  depth: number,
  floor: number,
) {
  history[how]({ id: ++lastId, depth, floor } satisfies Entry, '', `#${writeAddress(path, query)}`)
}

export const push = (path: Path, query?: Query, floor = entry().floor) =>
  write('pushState', path, query, entry().depth + 1, floor)

export const replace = (path: Path, query?: Query) =>
  write('replaceState', path, query, entry().depth, entry().floor)

/** Makes the current entry the lowest one. */
export const ground = (path: Path, query?: Query) => write('replaceState', path, query, 0, 0)

/** Like history.go(), but it steps over what a web view inside a page has visited. */
export function travel(delta: number) {
  const navigation = window.navigation as Navigation | undefined // older browsers lack it
  const place = navigation?.entries()[navigation.currentEntry!.index + delta]
  if (place) navigation!.traverseTo(place.key)
  else history.go(delta)
}

let landed: (() => void) | undefined

/** Moves along the history, which answers later. */
export const go = (delta: number) =>
  new Promise<void>((resolve) => {
    if (!delta) return resolve()
    const done = () => {
      if (landed === done) landed = undefined
      resolve()
    }
    landed = done
    travel(delta)
    // an entry that the browser has dropped is never reached: the pages stay, and the next move goes on
    setTimeout(done, 3000)
  })

/** Tells of the moves that weren't made by `go`: the back key, the edge swipe, a typed address. */
export const watchMoves = (moved: () => void) =>
  addEventListener('popstate', () => (landed ? landed() : moved()))
