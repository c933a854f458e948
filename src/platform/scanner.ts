import { createApp } from 'vue'
import ScannerView from './ScannerView.vue'

export interface Scanner {
  /** The text of one QR or bar code, read or typed; undefined when the user leaves. */
  scan(): Promise<string | undefined>
}

export const browserScanner: Scanner = {
  scan: () =>
    new Promise((resolve) => {
      const place = document.body.appendChild(document.createElement('div'))
      const view = createApp(ScannerView, {
        onDone(code?: string) {
          view.unmount()
          place.remove()
          resolve(code)
        },
      })
      view.mount(place)
    }),
}
