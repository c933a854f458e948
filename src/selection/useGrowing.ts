import { computed, onScopeDispose, ref, watch } from 'vue'

/** A long list, drawn piece by piece: a thousand rows at once would hold up a slow phone. */
export function useGrowing<Item>(items: () => readonly Item[], step = 25) {
  const count = ref(step)
  let frame = 0
  // what was added to the same list leaves the rest where it is
  watch(
    items,
    (now, before) => {
      if (now[0] !== before[0] || now.length < before.length) count.value = step
    },
    { flush: 'sync' },
  )
  watch(
    () => count.value < items().length && count.value,
    (isShort) => {
      cancelAnimationFrame(frame)
      if (isShort) frame = requestAnimationFrame(() => (count.value += step))
    },
    { immediate: true, flush: 'post' },
  )
  onScopeDispose(() => cancelAnimationFrame(frame))
  return computed(() => items().slice(0, count.value))
}
