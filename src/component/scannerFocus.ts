import { computed, onMounted, ref, watch, type Ref } from 'vue'
import { isFree, usePage } from '@/host'

/**
 * For setup(): a hand scanner types into whatever has the focus. `field` gets it while nothing lies over its page, and
 * `bound` is to be bound to it. Without a tap on it the keyboard of the screen stays away. `isNext` tells of a field in
 * a popup when it is to have the focus.
 */
export function useScannerFocus(field: Readonly<Ref<HTMLInputElement | null>>, isNext?: () => boolean) {
  const page = usePage()
  const isMine = isNext ?? (() => isFree(page))
  const isTyping = ref(false)
  const focus = () => isMine() && field.value?.focus({ preventScroll: true })
  watch(isMine, focus, { flush: 'post' })
  onMounted(focus)

  function left() {
    isTyping.value = false
    // a tapped button would take the next Enter for a tap
    setTimeout(() => isField(document.activeElement) || focus())
  }
  const bound = computed(() => ({
    inputmode: isTyping.value ? ('text' as const) : ('none' as const),
    onPointerdown: () => (isTyping.value = true),
    onBlur: left,
  }))
  return { focus, bound }
}

export const isField = (element: Element | null) => !!element?.matches('input, textarea')
