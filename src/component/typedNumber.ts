import { nextTick, ref } from 'vue'
import { toast, usePage } from '@/host'
import { isHalfNumber, isNumeric } from '@/utils/numbers'
import { dropTap } from '@/utils/taps'
import { labelsOf } from './labels'
import { scannedPart } from './scannedPart'
import { selectText } from './selectText'

/**
 * For setup() of a field for numbers: `typed` is what is being typed in it, told by `type`. `take` gets it as the field is
 * left, by `leave`, and on the Enter key, by `enter`. Whatever isn't wholly a number, or is a barcode of digits, leaves the
 * field as it was before, and is handed on as a label where the page takes labels.
 */
export function useTypedNumber(take: (text: string) => void, restore = () => {}) {
  const page = usePage()
  const typed = ref<string>()
  const scanned = scannedPart()
  return { typed, type, leave, enter }

  /** Keeps the text as it is: it may be the beginning of a label. */
  function type(event: Event) {
    scanned.note(event, typed.value ?? '')
    return (typed.value = (event.target as HTMLInputElement).value)
  }

  function leave(event: Event) {
    const text = typed.value
    typed.value = undefined
    if (text === undefined) return
    if (!text.trim() || (isNumeric(text) && !scanned.isBarcode())) take(text)
    else refuse(text.trim(), event)
  }

  function refuse(text: string, event: Event) {
    restore()
    if (isHalfNumber(text)) return
    // nobody has seen yet what the field holds instead
    if (event instanceof FocusEvent) dropTap(event.relatedTarget)
    const labels = labelsOf(page)
    if (labels.takers.length) {
      const label = scanned.in(text)
      if (label !== text) toast(`“${text.slice(0, -label.length)}”未录入`, { isOutcome: true })
      return labels.enter(label)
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
