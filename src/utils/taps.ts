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

/** Before what was typed is used: a value is taken over as its field is left, and not every button makes a phone leave it. */
export const leaveField = () => (document.activeElement as HTMLElement | null)?.blur()
