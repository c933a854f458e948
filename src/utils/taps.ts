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
