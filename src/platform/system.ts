import { reactive, readonly } from 'vue'

export interface System {
  readonly platform: 'web' | 'android' | 'ios'
  /** The installed app, or a browser. */
  readonly installed: boolean
  /** Reactive: follows the device when it turns. Wide from 601 px, as tablets are. */
  readonly window: { readonly width: number; readonly height: number; readonly wide: boolean }
}

const size = reactive({ width: 0, height: 0, wide: false })
function measure() {
  size.width = window.innerWidth
  size.height = window.innerHeight
  size.wide = size.width > 600
}
measure()
window.addEventListener('resize', measure)

export const browserSystem: System = { platform: 'web', installed: false, window: readonly(size) }
