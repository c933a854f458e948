import { onScopeDispose } from 'vue'

/** Handlers for `v-on`: they call back when a finger rests on the element, and the tap that ends this isn't one. */
export function useLongPress(run: () => void) {
  let timer = 0
  let start = { x: 0, y: 0 }
  let isLong = false
  const end = () => clearTimeout(timer)
  onScopeDispose(end)

  return {
    pointerdown({ x, y }: PointerEvent) {
      end()
      start = { x, y }
      isLong = false
      timer = window.setTimeout(() => {
        isLong = true
        run()
      }, 500)
    },
    pointermove({ x, y }: PointerEvent) {
      if (Math.hypot(x - start.x, y - start.y) > 10) end()
    },
    pointerup: end,
    pointercancel: end,
    contextmenu: (event: Event) => event.preventDefault(),
    clickCapture(event: Event) {
      if (isLong) event.stopPropagation()
      isLong = false
    },
  }
}
