import { createApp } from 'vue'
import { cover } from '@/host/covers'
import ScannerView from './ScannerView.vue'

export interface Scanner {
  /** The text of one QR or bar code, read or typed; undefined when the user leaves. */
  scan(): Promise<string | undefined>
}

export const browserScanner: Scanner = {
  scan: () =>
    new Promise((resolve) => {
      const place = document.body.appendChild(document.createElement('div'))
      const done = (code?: string) => {
        uncover()
        view.unmount()
        place.remove()
        resolve(code)
      }
      const uncover = cover(done)
      const view = createApp(ScannerView, { onDone: done })
      view.mount(place)
    }),
}
