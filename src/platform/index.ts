/*
 * Gathers the browser implementations of the platform's interfaces into one set of constants that
 * the rest of the app can import from here. The choice is made once, while this module is
 * evaluated: what `window.platform` holds at that moment wins over the browser's own. An interface
 * named there is replaced as a whole, whereas `system` is merged fact by fact.
 */
import type { AppPackage, WeChat } from './apps'
import type { Bluetooth } from './bluetooth'
import type { Clipboard } from './clipboard'
import type { Files } from './files'
import type { Http } from './http'
import type { Scanner } from './scanner'
import type { Sound } from './sound'
import type { Storage } from './storage'
import type { System } from './system'
import type { Telephone } from './telephone'
import type { WebFrame } from './webFrame'
import { browserAppPackage, browserWeChat } from './apps'
import { browserBluetooth } from './bluetooth'
import { browserClipboard } from './clipboard'
import { browserFiles } from './files'
import { browserHttp } from './http'
import { browserScanner } from './scanner'
import { browserSound } from './sound'
import { browserStorage } from './storage'
import { browserSystem } from './system'
import { browserTelephone } from './telephone'
import { browserWebFrame } from './webFrame'

/** What a phone offers. */
export interface Platform {
  storage: Storage
  http: Http
  files: Files
  scanner: Scanner
  clipboard: Clipboard
  telephone: Telephone
  sound: Sound
  system: System
  webFrame: WebFrame
  appPackage: AppPackage
  weChat: WeChat
  bluetooth: Bluetooth
}

/**
 * A module has to extend the global `Window` through `declare global`; an interface declared
 * plainly here would be local to it.
 */
declare global {
  interface Window {
    /** Replaces the interfaces that it names, and single facts of the system; it is there before the app starts. */
    platform?: Partial<Omit<Platform, 'system'>> & { system?: Partial<System> }
  }
}

/**
 * The order of the literal matters: a later key wins, so `system` has to follow the spread, or a
 * partial one would take its place. With `{ system: { installed: true } }`, `installed` is true
 * while `platform` stays 'web' and `window` stays the reactive object. A key present with the
 * value undefined still replaces the browser's implementation.
 */
export const {
  storage,
  http,
  files,
  scanner,
  clipboard,
  telephone,
  sound,
  system,
  webFrame,
  appPackage,
  weChat,
  bluetooth,
}: Platform = {
  storage: browserStorage,
  http: browserHttp,
  files: browserFiles,
  scanner: browserScanner,
  clipboard: browserClipboard,
  telephone: browserTelephone,
  sound: browserSound,
  webFrame: browserWebFrame,
  appPackage: browserAppPackage,
  weChat: browserWeChat,
  bluetooth: browserBluetooth,
  ...window.platform,
  system: { ...browserSystem, ...window.platform?.system },
}

export { NotAvailable } from './notAvailable'
export { withQuery } from './http'
export type { HttpAnswer, HttpRequest } from './http'
export type { PickedFile } from './files'
export type { AdapterState, BluetoothDevice, BluetoothLink } from './bluetooth'
export type {
  AppPackage,
  Bluetooth,
  Clipboard,
  Files,
  Http,
  Scanner,
  Sound,
  Storage,
  System,
  Telephone,
  WebFrame,
  WeChat,
}
