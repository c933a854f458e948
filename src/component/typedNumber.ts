import { nextTick, ref } from 'vue'
import { toast, usePage } from '@/host'
import { isHalfNumber, isNumeric } from '@/utils/numbers'
import { dropTap } from '@/utils/taps'
import { labelsOf } from './labels'
import { scannedPart } from './scannedPart'
import { selectedOnEntry, selectText } from './selectText'

/**
 * For setup() of a field for numbers, to which `entry` is bound: `typed` is what is being typed in it, told by `type`.
 * `take` gets it as the field is left, by `leave`, and on the Enter key, by `enter`. Whatever isn't wholly a number, or is a
 * barcode of digits, leaves the field as it was before. If it was scanned, it is handed on where the page takes labels.
 */
export function useTypedNumber(take: (text: string) => void, restore = () => {}) {
  const page = usePage()
  const typed = ref<string>()
  const scanned = scannedPart()
  return { entry: { ...selectedOnEntry(), ...scanned.heard }, typed, type, leave, enter }

  /** Keeps the text as it is: it may be the beginning of a label. */
  function type(event: Event) {
    scanned.note(event, typed.value)
    return (typed.value = (event.target as HTMLInputElement).value)
  }

  function leave(event: Event) {
    const text = typed.value
    typed.value = undefined
    if (text === undefined) return
    const scan = scanned.in(text)
    if (!text.trim() || (isNumeric(text) && !isBarcode(scan?.label))) take(text)
    else refuse(text.trim(), event, scan)
  }

  function refuse(text: string, event: Event, scan: ReturnType<typeof scanned.in>) {
    restore()
    if (isHalfNumber(text)) return
    // nobody has seen yet what the field holds instead
    if (event instanceof FocusEvent) dropTap(event.relatedTarget)
    const labels = labelsOf(page)
    if (scan && labels.takers.length) {
      if (scan.rest) toast(`“${scan.rest}”未录入`, { isOutcome: true })
      return labels.enter(scan.label)
    }
    const reason = isNumeric(text) ? '像是条码' : '不是数字'
    // what was tapped may have something to say, too
    toast(`“${text}”${reason}，未录入`, { isOutcome: event.type === 'blur' })
  }

  async function enter(event: Event) {
    if (!typed.value?.trim()) return
    leave(event)
    await nextTick()
    // the next number, or label, takes the place of this one
    selectText(event)
  }
}

/** Whether what was scanned is no number, as on bought goods. A key that is held down repeats one. */
const isBarcode = (label = '') => /^\d{7,}$/.test(label) && new Set(label).size > 2
