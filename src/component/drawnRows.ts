import { ref } from 'vue'
import { onReachBottom } from '@/host'

/** How many rows of a list that came whole are drawn: a screenful at first, more whenever its end is reached. */
export function useDrawnRows() {
  const count = ref(20)
  onReachBottom(() => (count.value += 50))
  return count
}
