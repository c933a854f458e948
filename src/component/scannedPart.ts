/** For a field in which a hand scanner may go on behind what was typed by hand: it types in a moment, and hands pause. */
export function scannedPart() {
  let before = ''
  let lastKey = 0
  /** What came faster than hands type it. */
  let run = ''
  return {
    /** For each `input`, with what the field held until then. */
    note({ timeStamp, target }: Event, held: string) {
      const [pause, text] = [timeStamp - lastKey, (target as HTMLInputElement).value]
      if (pause > 500) before = held
      run = text.length === held.length + 1 ? (pause < 40 ? run : '') + text.at(-1)! : ''
      lastKey = timeStamp
    },
    /** Digits alone may be a barcode, too, as on bought goods. A key that is held down repeats one. */
    isBarcode: () => run.length > 6 && new Set(run).size > 2,
    /** The label in a text that was entered; the whole of it, where nothing was typed before. */
    in(text: string) {
      const isBehind = text.startsWith(before) && text.length > before.length + 3
      return isBehind ? text.slice(before.length) : text
    },
  }
}
