import type { Bluetooth, BluetoothLink } from './bluetooth'

/** What this module uses of the browser's serial ports. */
export interface SerialPort {
  readable: ReadableStream<Uint8Array> | null
  writable: WritableStream<Uint8Array> | null
  getInfo(): { bluetoothServiceClassId?: number | string }
  open(options: { baudRate: number }): Promise<void>
  close(): Promise<void>
}
export interface Serial {
  getPorts(): Promise<SerialPort[]>
  requestPort(options: {
    allowedBluetoothServiceClassIds: string[]
    filters: { bluetoothServiceClassId: string }[]
  }): Promise<SerialPort>
}

/** The serial port profile. */
const service = '00001101-0000-1000-8000-00805f9b34fb'

/**
 * Bluetooth where a browser reaches paired devices as serial ports. A search is the browser's own dialogue, so it has
 * to begin with a tap; what the browser can't do, such as switching the adapter, does nothing.
 */
export function serialBluetooth(serial: Serial): Bluetooth {
  // ports have neither name nor address: their place in this list stands for it
  const known: SerialPort[] = []
  const links = new WeakMap<SerialPort, Promise<BluetoothLink>>()
  const nothing = async () => {}
  const deviceOf = (port: SerialPort) => {
    if (!known.includes(port)) known.push(port)
    return { name: '蓝牙打印机', address: `${known.indexOf(port) + 1}` }
  }
  const pairedDevices = async () =>
    (await serial.getPorts()).filter((port) => port.getInfo().bluetoothServiceClassId).map(deviceOf)

  return {
    state: () => 'on',
    onState: () => () => {},
    switchOn: nothing,
    switchOff: nothing,
    openAdapter: nothing,
    updateLocation: nothing,
    stopSearch: nothing,
    pairedDevices,
    async search(found, ended) {
      const asked = serial.requestPort({
        allowedBluetoothServiceClassIds: [service],
        filters: [{ bluetoothServiceClassId: service }],
      })
      // a closed dialogue has found none
      const port = await asked.catch(() => undefined)
      // those of an earlier visit keep their places
      await pairedDevices().catch(nothing)
      if (port) found(deviceOf(port))
      ended()
    },
    async connect(address) {
      await pairedDevices()
      const port = known[Number(address) - 1]
      if (!port) throw failure('socket')
      const earlier = links.get(port)
      const link = (async () => {
        // a port opens only once
        await earlier?.then((link) => link.close()).catch(nothing)
        await port.open({ baudRate: 9600 }).catch(() => Promise.reject(failure('connect')))
        return openLink(port)
      })()
      links.set(port, link)
      return link
    },
  }
}

const failure = (step: string) => Object.assign(new Error('no connection'), { step })

function openLink(port: SerialPort): BluetoothLink {
  const reader = port.readable!.getReader()
  const writer = port.writable!.getWriter()
  const arrived: number[] = []
  let closing: Promise<void> | undefined
  const alive = () => {
    if (closing) throw failure('connect')
  }
  const close = () => (closing ??= end())
  async function end() {
    // what was written still goes out, unless the device takes nothing more; both fail where it has gone
    const waited = new Promise((resolve) => setTimeout(resolve, 1000))
    await Promise.allSettled([reader.cancel(), Promise.race([writer.close(), waited])])
    await writer.abort().catch(() => {})
    reader.releaseLock()
    writer.releaseLock()
    await port.close().catch(() => {})
  }
  async function listen() {
    try {
      for (;;) {
        const { done, value } = await reader.read()
        if (done) break
        arrived.push(...value)
      }
    } catch {
      // the device has gone
    }
    await close()
  }
  void listen()

  return {
    async available() {
      alive()
      return arrived.length
    },
    async read() {
      alive()
      return arrived.shift()!
    },
    async write(bytes) {
      alive()
      await writer.write(Uint8Array.from(bytes))
    },
    close,
  }
}
