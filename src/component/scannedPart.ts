/**
 * Tells a hand scanner from hands, for a field in which it may go on behind what was typed. At a scanner's pace came what
 * took less than 60 ms a character since the last pause of half a second. What was inserted at once did if Enter or Tab
 * followed within 0.3 s: hand-held computers press it by themselves, while keyboards insert copied and spoken texts, too.
 */
export function scannedPart() {
  /** What stands on both sides of all that came since the last pause, or since the text was entered. */
  let [before, behind] = ['', '']
  let [steps, first, last] = [0, 0, -Infinity]
  /** How long after the last character Enter or Tab was pressed. */
  let entered: number | undefined
  /** Of the next character, where the browser tells: when its key was pressed, and what will stand on both sides. */
  let pressed: number | undefined
  let sides: [string, string] | undefined

  /** To be bound to the field, ahead of what takes its text on Enter. */
  const heard = {
    onKeydown({ key, timeStamp }: KeyboardEvent) {
      if (key === 'Enter' || key === 'Tab') entered = timeStamp - last
      else if (key.length === 1) pressed = timeStamp
    },
    onBeforeinput({ target }: Event) {
      const { value, selectionStart, selectionEnd } = target as HTMLInputElement
      sides = [value.slice(0, selectionStart!), value.slice(selectionEnd!)]
    },
  }

  /** For each `input`, with what was typed until then. */
  function note({ timeStamp }: Event, typed = '') {
    // a busy page hears of its keys late
    const now = pressed ?? timeStamp
    if (entered !== undefined || now - last > 500) {
      ;[before, behind] = sides ?? [typed, '']
      ;[steps, first, entered] = [0, now, undefined]
    }
    steps++
    last = now
    pressed = sides = undefined
  }

  /** What came at a scanner's pace in the text of the field, and the text without it. */
  function within(text: string) {
    const label = text.slice(before.length, text.length - behind.length)
    const isFast = last - first < 60 * (label.length - 1) && (steps >= label.length || entered! < 300)
    return isFast && before + label + behind === text ? { label, rest: before + behind } : undefined
  }

  return { heard, note, in: within }
}
