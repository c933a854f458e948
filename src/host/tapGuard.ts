import { opening } from './nav'
import { top } from './page'

/** A tap, as against a click by mouse or keyboard. */
export const isByFinger = (event: Event) =>
  (event as PointerEvent).pointerType !== 'mouse' && (event as PointerEvent).detail > 0

let last = { time: 0, x: 0, y: 0, page: top.value }

/**
 * Until a page has opened, the page below takes no taps; only the arrow stays alive. And the second half of a
 * double tap isn't meant for the page that came up between the two.
 */
export function guardTap(event: MouseEvent) {
  const { clientX: x, clientY: y, timeStamp: time, target } = event
  const second = time - last.time < 300 && Math.hypot(x - last.x, y - last.y) < 30
  const late = isByFinger(event) && second && last.page !== top.value
  last = { time, x, y, page: top.value }
  if (late || (opening() && !(target as Element).closest('.host-back'))) {
    event.stopPropagation()
    event.preventDefault()
  }
}
