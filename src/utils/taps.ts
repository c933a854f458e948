/**
 * One tap, one action: gives what runs an action unless the last one still runs, and lets go on every outcome. Who shows
 * that one runs hands in the ref that says so.
 */
export function oneAtATime(busy = { value: false }) {
  return async <T>(action: () => T): Promise<Awaited<T> | undefined> => {
    if (busy.value) return
    busy.value = true
    try {
      return await action()
    } finally {
      busy.value = false
    }
  }
}

/**
 * For what a tap removes at once, while something else moves up under the finger: gives whether nearly half a second
 * has passed since the last one that counted.
 */
export function unhurried() {
  let last = -Infinity
  return () => {
    const isNew = performance.now() - last > 400
    if (isNew) last = performance.now()
    return isNew
  }
}

/**
 * For messages that the next try overrides: what was told just now nobody has read yet, and the second of two taps isn't
 * the next try.
 */
export function toldJustNow() {
  let [text, at] = ['', -Infinity]
  return {
    justTold: () => (performance.now() - at < 1000 ? text : undefined),
    /** Something else is open: of that nothing was told. */
    forget: () => void (at = -Infinity),
    tell(message: string) {
      at = performance.now()
      return (text = message)
    },
  }
}

/**
 * For what takes a field away without a tap: what was typed is taken over as its field is left, and only a tapped button
 * makes a phone leave it by itself.
 */
export const leaveField = () => (document.activeElement as HTMLElement | null)?.blur()

/** The tap for which a field was left doesn't reach a button that sends or confirms what the page holds. */
export function dropTap(button: EventTarget | null) {
  if (!(button instanceof Element && button.matches('.van-button--primary'))) return
  const drop = (event: Event) => event.stopImmediatePropagation()
  button.addEventListener('click', drop, { capture: true, once: true })
  // the finger may have left it
  setTimeout(() => button.removeEventListener('click', drop, true), 1000)
}
