import { nextTick, ref } from 'vue'
import { toast, usePage } from '@/host'
import { isHalfNumber, isNumeric } from '@/utils/numbers'
import { labelsOf } from './labels'
import { selectText } from './selectText'

/**
 * For setup() of a field for numbers: what is typed in it. Whatever isn't wholly a number leaves the field as it was:
 * `refuse`, for when the field is left, drops it and gives whether it did; `enter` is for the Enter key. It is a label
 * where the page takes those.
 */
export function useTypedNumber(restore = () => {}) {
  const page = usePage()
  const typed = ref<string>()
  return { typed, refuse, enter }

  function refuse(isLeft = true) {
    const text = typed.value?.trim()
    if (!text || isNumeric(text)) return false
    typed.value = undefined
    restore()
    if (isHalfNumber(text)) return true
    const labels = labelsOf(page)
    if (labels.takers.length) labels.enter(text)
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
