import { nextTick, ref } from 'vue'
import { toast, usePage } from '@/host'
import { isHalfNumber, isNumeric } from '@/utils/numbers'
import { labelsOf } from './labels'
import { scannedPart } from './scannedPart'
import { selectText } from './selectText'

/**
 * For setup() of a field for numbers: `typed` is what is being typed in it, told by `type`. Whatever isn't wholly a number
 * leaves the field as it was: `refuse`, for when the field is left, drops it and gives whether it did; `enter` is for the
 * Enter key. What was dropped is handed on as a label, where the page takes labels.
 */
export function useTypedNumber(restore = () => {}) {
  const page = usePage()
  const typed = ref<string>()
  const scanned = scannedPart()
  return { typed, type, refuse, enter }

  /** Keeps the text as it is: it may be the beginning of a label. */
  function type(event: Event) {
    scanned.note(event, typed.value ?? '')
    return (typed.value = (event.target as HTMLInputElement).value)
  }

  function refuse(isLeft = true) {
    const text = typed.value?.trim()
    if (!text || isNumeric(text)) return false
    typed.value = undefined
    restore()
    if (isHalfNumber(text)) return true
    const labels = labelsOf(page)
    if (labels.takers.length) labels.enter(scanned.in(text))
    // what was tapped may have something to say, too
    else toast(`“${text}”不是数字，未录入`, { isOutcome: isLeft })
    return true
  }

  async function enter(event: Event) {
    if (!refuse(false)) return
    await nextTick()
    // the next label takes the place of the number, too
    selectText(event)
  }
}
