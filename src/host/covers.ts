const covers: (() => void)[] = []

/**
 * For what lies over all pages, as a scanner does: the back key calls `close` before it closes a page. What has
 * closed calls the function that it gets; until then it may stay where it is.
 */
export function cover(close: () => void) {
  covers.push(close)
  return function uncover() {
    if (covers.includes(close)) covers.splice(covers.indexOf(close), 1)
  }
}

/** True when there was something to close. */
export function closeCover() {
  const close = covers.at(-1)
  close?.()
  return !!close
}
