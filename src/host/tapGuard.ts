import { opening } from './nav'

interface Touch {
  time: number
  x: number
  y: number
  on: EventTarget | null
}
const touchOf = ({ timeStamp, clientX, clientY, target }: MouseEvent): Touch => ({
  time: timeStamp,
  x: clientX,
  y: clientY,
  on: target,
})

/** Where the finger was at the last tap that was let through, and where the present one began. */
let tapped: Touch | undefined
let down: Touch | undefined
let byFinger = false

/** Before anybody else hears of a tap, wherever in the document a popup or a question has its place. */
export function guardTaps() {
  const begin = (event: PointerEvent) => {
    down = touchOf(event)
    byFinger = event.pointerType !== 'mouse'
  }
  addEventListener('pointerdown', begin, true)
  // a field takes the focus, and calls the keyboard, before its click
  addEventListener('mousedown', guard, true)
  addEventListener('click', guard, true)
}

/**
 * A tap never acts on what wasn't there, or was covered, when the same spot was touched a moment before: the second
 * half of a double tap isn't meant for what the first has brought up. And until a page has opened, the one below takes
 * no taps; only the ways out stay alive.
 */
function guard(event: MouseEvent) {
  const target = event.target as Element
  const isBelow = opening() && target.closest('.host') && !target.closest('.host-back, .host-tabs')
  if (isBelow || isOvertaken(event, tapped) || isOvertaken(event, down)) {
    event.stopPropagation()
    event.preventDefault()
  } else if (event.type === 'click' && down) tapped = { ...down, time: event.timeStamp }
}

function isOvertaken(event: MouseEvent, before?: Touch) {
  if (!before || before.on === event.target) return false
  const { time, x, y } = touchOf(event)
  const isAgain = byFinger
    ? event.detail > 0 && time - before.time < 700 && Math.hypot(x - before.x, y - before.y) < 30
    : event.detail > 1
  // what still lies where it was touched covers nothing new beside it
  return isAgain && document.elementFromPoint(before.x, before.y) !== before.on
}
