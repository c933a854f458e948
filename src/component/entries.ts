import { ref, watch, type Ref } from 'vue'
import { tellFailure } from '@/api/tellFailure'
import { topPage, whileCovered } from '@/host'

// The entries of a field may still be on their way, or could not be had so far. `load` of the field asks for them, and gives
// nothing where they are there.

type Entries = PromiseLike<unknown> | undefined

/** For a choice on a page of its own: covers this one until the entries are there. Without them it says so and gives false. */
export const haveCome = async (entries: Entries) =>
  !entries || whileCovered('加载中', () => areThere(entries))

/** For the setup() of a sheet: whether it waits for its entries. Without them it says so and closes. */
export function useWaiting(shown: Ref<boolean | undefined>, load: () => Entries) {
  const isWaiting = ref(false)
  watch(
    shown,
    async (isShown) => {
      const entries = isShown ? load() : undefined
      isWaiting.value = !!entries
      if (!entries) return
      if (await areThere(entries)) isWaiting.value = false
      else shown.value = false
    },
    { immediate: true },
  )
  return isWaiting
}

async function areThere(entries: Entries) {
  try {
    await entries
    return true
  } catch (error) {
    tellFailure(topPage()!)(error)
    return false
  }
}
