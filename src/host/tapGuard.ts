import { opening } from './nav'

/** How long what has come up under a finger takes no taps, in ms. */
const newFor = 700
/**
 * The same for a bar that books what its page shows, while it offers what it didn't at the last tap: nobody has read
 * that yet. `data-books` marks such a bar, and names its buttons.
 */
const unreadFor = 2000

interface Place {
  x: number
  y: number
}
interface Seen {
  on: Element | null
  text: string
  bar?: HTMLElement | null
}

/** Where the user tapped last and on what, what lies there now, and until when that takes no taps. */
let spot: (Place & { tapped: Seen; now: Seen; deafUntil: number }) | undefined
/** What the bars of all pages offered at the last tap that was heard, also those that something covered. */
let offered = new Map<HTMLElement, string | undefined>()
/** Where and when the present tap began, and whether it is meant for what lay there before. */
let down: (Place & { on: EventTarget | null; time: number; isLate: boolean }) | undefined
/** The click that counts as a second tap: a mouse is aimed anew unless it clicks double, and a key's click is no tap. */
let again = 1

/** Before anybody else hears of a tap, wherever in the document a popup or a question has its place. */
export function guardTaps() {
  addEventListener('pointerdown', begin, true)
  // the finger scrolls
  addEventListener('pointercancel', () => (spot = undefined), true)
  // a field takes the focus, and calls the keyboard, before its click
  addEventListener('mousedown', guard, true)
  addEventListener('click', guard, true)

  const changes = { subtree: true, childList: true, characterData: true, attributes: true }
  new MutationObserver(lookSoon).observe(document.body, { ...changes, attributeFilter: ['class', 'style'] })
  // things also come to another place while the document stays the same
  for (const event of ['scroll', 'resize', 'transitionend', 'animationend'])
    addEventListener(event, lookSoon, { capture: true, passive: true })
}

function begin({ clientX: x, clientY: y, target, timeStamp: time, pointerType }: PointerEvent) {
  again = pointerType === 'mouse' ? 2 : 1
  const place = { x, y }
  // what has changed in this very frame is new; what nobody saw change has been there for long
  look(framesToLook ? time : undefined)
  if (!spot || !isNear(spot, place)) {
    const now = whatLies(place)
    spot = { ...place, tapped: now, now, deafUntil: -Infinity }
  }
  const isLate = time < spot.deafUntil
  if (!isLate) hear(spot)
  down = { ...place, on: target, time, isLate }
}

function hear(heard: NonNullable<typeof spot>) {
  heard.tapped = heard.now
  brighten()
  offered = new Map(
    [...document.querySelectorAll<HTMLElement>('[data-books]')].map((bar) => [bar, bar.dataset.books]),
  )
}

const isNear = (one: Place, other: Place) => Math.hypot(one.x - other.x, one.y - other.y) < 30
const isSame = (one: Seen, other: Seen) => one.on === other.on && one.text === other.text

function whatLies({ x, y }: Place): Seen {
  const on = document.elementFromPoint(x, y)
  return { on, text: on?.textContent ?? '', bar: on?.closest<HTMLElement>('[data-books]') }
}

/** At the time of a change, if that is known. */
function look(time?: number) {
  if (!spot) return
  const now = whatLies(spot)
  // while the page is covered nothing can be hit, and what lies there waits
  if (now.on === document.body || now.on === document.documentElement || isSame(now, spot.now)) return
  spot.now = now
  if (time === undefined) return
  const { bar } = now
  const isUnread = bar && offered.get(bar) !== bar.dataset.books
  const ms = isSame(now, spot.tapped) ? 0 : isUnread ? unreadFor : newFor
  spot.deafUntil = time + ms
  brighten()
  if (bar && ms && again === 1) dim(bar, ms)
}

/** A bar that takes no taps yet shows it. */
let dimmed: Animation[] = []
const brighten = () => dimmed.splice(0).forEach((animation) => animation.cancel())
function dim(bar: HTMLElement, ms: number) {
  dimmed = [...bar.children].map((child) => child.animate({ opacity: [0.4, 0.4] }, ms))
}

/** Some parts take their places only in the frame after a change, and nothing tells of it. */
let framesToLook = 0
function lookSoon() {
  if (!spot) return
  if (!framesToLook) requestAnimationFrame(lookOn)
  framesToLook = 2
}
function lookOn(time: number) {
  look(time)
  if (--framesToLook) requestAnimationFrame(lookOn)
}

/**
 * A tap on the spot of the last one does nothing while what lies there has just come up by itself, or has another text:
 * a second tap isn't meant for what the first has brought. Nor does a tap act on what came up during it. And until a
 * page has opened, the one below takes no taps; only the ways out stay alive.
 */
function guard(event: MouseEvent) {
  const target = event.target as Element
  const isBelow = opening() && target.closest('.host') && !target.closest('.host-back, .host-tabs')
  if (!isBelow && !(event.detail >= again && (down?.isLate || isOvertaken(event)))) return leaveFor(event)
  event.stopPropagation()
  event.preventDefault()
}

/**
 * A tapped button takes the focus from a field, on iPhones, too: what was typed is taken over, or refused, before the
 * button hears of its tap, and the field knows for which button it was left.
 */
function leaveFor(event: MouseEvent) {
  if (event.type !== 'mousedown' || !document.activeElement?.matches('input, textarea')) return
  const button = (event.target as Element).closest('button')
  if (!button) return
  button.focus({ preventScroll: true })
  // else the browser takes the focus away from it again
  event.preventDefault()
}

function isOvertaken({ target, clientX: x, clientY: y, timeStamp }: MouseEvent) {
  if (!down || down.on === target || timeStamp - down.time > newFor || !isNear(down, { x, y })) return false
  // what still lies where it was touched covers nothing new beside it
  return document.elementFromPoint(down.x, down.y) !== down.on
}
