import type { AdapterState, Bluetooth, BluetoothDevice, BluetoothLink } from '@/platform'

/**
 * Bluetooth with the given devices around it, to lay over `window.platform.bluetooth`. It holds no imports, so that
 * its text also runs inside a page: `(${fakeBluetooth})([…])`.
 */
export function fakeBluetooth(devices: BluetoothDevice[]) {
  let state: AdapterState = 'on'
  let open: BluetoothLink | undefined
  let near = true
  const handlers = new Set<(state: AdapterState) => void>()
  const become = async (next: AdapterState) => {
    state = next
    handlers.forEach((handler) => handler(next))
  }
  const fail = (step?: string) => Object.assign(new Error('Bluetooth'), { step })
  const nothing = async () => {}
  /** What was written to the device, and what it has to say. */
  const sent: number[] = []
  const answer: number[] = []

  const bluetooth: Bluetooth = {
    state: () => state,
    onState(handler) {
      handlers.add(handler)
      return () => handlers.delete(handler)
    },
    switchOn: () => become('on'),
    async switchOff() {
      open = undefined
      await become('off')
    },
    async openAdapter() {
      if (state !== 'on') throw fail()
    },
    updateLocation: nothing,
    async search(found, ended) {
      if (near) devices.forEach(found)
      ended()
    },
    stopSearch: nothing,
    pairedDevices: async () => devices,
    async connect(address) {
      if (state !== 'on' || !near || !devices.some((device) => device.address === address))
        throw fail('connect')
      const alive = () => {
        if (open !== link) throw fail()
      }
      const link: BluetoothLink = {
        async available() {
          alive()
          return answer.length
        },
        async read() {
          alive()
          return answer.shift()!
        },
        async write(bytes) {
          alive()
          sent.push(...bytes)
        },
        async close() {
          if (open === link) open = undefined
        },
      }
      return (open = link)
    },
  }
  /** The devices are switched off; Bluetooth stays on. */
  const goAway = () => {
    near = false
    open = undefined
  }
  return { ...bluetooth, sent, answer, goAway }
}
