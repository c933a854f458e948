/** For a field in which a hand scanner may go on behind what was typed by hand: it types in a moment, and hands pause. */
export function scannedPart() {
  let before = ''
  let lastKey = 0
  return {
    /** For each `input`, with what the field held until then. */
    note({ timeStamp }: Event, held: string) {
      if (timeStamp - lastKey > 500) before = held
      lastKey = timeStamp
    },
    /** The label in a text that was entered; the whole of it, where nothing was typed before. */
    in(text: string) {
      const isBehind = text.startsWith(before) && text.length > before.length + 3
      return isBehind ? text.slice(before.length) : text
    },
  }
}
