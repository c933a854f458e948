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

/** What was written last or reached: after steps of a web view, `history.state` is out of date on iPhones. */
let current: Entry

/** The browser's current entry; an address that was typed has none yet. */
export const entry = () => current

let lastId = Date.now()
function write(
  how: 'pushState' | 'replaceState',
  path: Path,
  query: Query | undefined,
  depth: number,
  floor: number,
) {
  wanted = undefined
  current = { id: ++lastId, depth, floor }
  history[how](current, '', `#${writeAddress(path, query)}`)
}

export const push = (path: Path, query?: Query, floor = entry().floor) =>
  write('pushState', path, query, entry().depth + 1, floor)

export const replace = (path: Path, query?: Query) =>
  write('replaceState', path, query, entry().depth, entry().floor)

/** Makes the current entry the lowest one. */
export const ground = (path: Path, query?: Query) => write('replaceState', path, query, 0, 0)

/** Like history.go(), but it steps over what a web view inside a page has visited. */
export function travel(delta: number) {
  const navigation = window.navigation as Navigation | undefined // iPhones and older browsers lack it
  const place = navigation?.entries()[navigation.currentEntry!.index + delta]
  if (place) return void navigation!.traverseTo(place.key)
  const depth = entry() ? entry().depth + delta : undefined
  // a second tap asks for the same, and steps that cross each other leave some browsers between two entries
  if (depth !== undefined && depth === wanted && sinceStep() < 1000) return
  wanted = depth
  step(delta)
}

/** The depth that `travel` is on its way to while the browser counts the steps of a web view, too. */
let wanted: number | undefined
let steppedAt = 0
const sinceStep = () => performance.now() - steppedAt

function step(delta: number) {
  steppedAt = performance.now()
  history.go(delta)
}

/** How far it still is. Who does something else later, such as following a link, wants to see that. */
const rest = () => (wanted !== undefined && entry() && sinceStep() < 3000 ? wanted - entry().depth : 0)

let landed: (() => void) | undefined

/** Moves along the history, which answers later. */
export async function go(delta: number) {
  await move(delta)
  await settle()
}

/**
 * For whoever stays where a move has led that wasn't made by `go`. An iPhone that has left a web view would write into
 * its entry, and reload that, until one comes back to the present one from another.
 */
export async function settle() {
  if (!current || current.id === history.state?.id) return
  current = { ...current, depth: current.depth + 1 }
  history.pushState(current, '')
  await move(-1)
}

const move = (delta: number) =>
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
export function watchMoves(moved: () => void) {
  current = history.state
  addEventListener('popstate', ({ state }) => {
    current = state
    if (rest() < 0) return step(rest())
    wanted = undefined
    if (landed) landed()
    else moved()
  })
  document.addEventListener('load', frameLoaded, true)
}

/** A step back inside a web view brings no `popstate`, but its frame loads again. */
async function frameLoaded({ target }: Event) {
  if (!(target instanceof HTMLIFrameElement)) return
  // no step leads to a frame's first page: that one was still on its way
  const isStep = rest() !== 0 && loadedOnce.has(target)
  loadedOnce.add(target)
  if (!isStep) return
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
  if (rest()) step(rest())
}
const loadedOnce = new WeakSet<HTMLIFrameElement>()
