/** Named values that outlive the app. Every value comes back with its type, as a copy. */
export interface Storage {
  /** The value of a key; "" when absent. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each key has a form of its own
  get(key: string): any
  set(key: string, value: unknown): void
  remove(key: string): void
  /** Removes all keys of the app and no others. */
  clear(): void
  /** Calls back after the write. */
  setLater(key: string, value: unknown, done?: () => void): void
  keys(): string[]
}

const prefix = 'varnolt:'

export const browserStorage: Storage = {
  get(key) {
    const text = localStorage.getItem(prefix + key)
    if (text === null) return ''
    try {
      return JSON.parse(text)
    } catch {
      return ''
    }
  },
  set(key, value) {
    const text = JSON.stringify(value)
    if (text === undefined) browserStorage.remove(key)
    else localStorage.setItem(prefix + key, text)
  },
  remove(key) {
    localStorage.removeItem(prefix + key)
  },
  clear() {
    browserStorage.keys().forEach((key) => this.remove(key))
  },
  // written at once, so that later writes and a closed app can't overtake it; only the call back comes later
  setLater(key, value, done) {
    browserStorage.set(key, value)
    if (done) setTimeout(done)
  },
  keys() {
    return Object.keys(localStorage)
      .filter((name) => name.startsWith(prefix))
      .map((name) => name.slice(prefix.length))
  },
}
