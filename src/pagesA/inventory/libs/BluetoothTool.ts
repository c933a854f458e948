import { toast } from '@/host'
import { bluetooth, type AdapterState, type BluetoothDevice, type BluetoothLink } from '@/platform'
import { encodeGbk } from '@/utils/gbk'

/**
 * The serial link to a label printer, one for the whole app: it outlives the pages. Whoever uses it gives its
 * callbacks to `init`; of several the last one given counts.
 */

const ignore = () => {}
const callbacks = {
  /** The adapter's state has changed, or was on already when this was given. */
  listenBTStatusCallback: ignore as (state: string) => void,
  discoveryDeviceCallback: ignore as (device: BluetoothDevice) => void,
  discoveryFinishedCallback: ignore as () => void,
  readDataCallback: ignore as (bytes: number[]) => void,
  /** The printer doesn't answer any more. */
  connExceptionCallback: ignore as (error: unknown) => void,
}
type Callbacks = typeof callbacks

const stateNames: Record<AdapterState, string> = {
  turningOn: 'STATE_TURNING_ON',
  on: 'STATE_ON',
  turningOff: 'STATE_TURNING_OFF',
  off: 'STATE_OFF',
}
const connectFailures: Record<string, string> = {
  socket: '连接失败，获取Socket失败！',
  streams: '创建输入输出流失败！',
}

let stopListening = ignore
/** The running search, since the end of the one before it comes late. */
let search: object | undefined
let attempts = 0
/** Stays after it was closed, so that sending tells a lost link from none. */
let link: BluetoothLink | undefined
let poll: ReturnType<typeof setInterval>

const logged = (error: unknown) => console.error('Bluetooth:', error)

export const BluetoothTool = {
  state: {
    bluetoothEnable: false,
    bluetoothState: '',
    discoveryDeviceState: false,
    /** A link is open, and is listened to. */
    readThreadState: false,
  },
  options: { ...callbacks },

  /** Takes the callbacks that are given; what it returns ends them, but none that somebody gave later. */
  init(given: Partial<Callbacks>) {
    Object.assign(this.options, given)
    this.state.bluetoothEnable = this.getBluetoothStatus()
    this.listenBluetoothStatus()
    return () => {
      for (const name of Object.keys(given) as (keyof Callbacks)[])
        if (this.options[name] === given[name]) this.options[name] = ignore
    }
  },

  shortToast: (text: string) => toast(text),
  isSupportBluetooth: () => bluetooth.state() !== undefined,
  getBluetoothStatus: () => bluetooth.state() === 'on',

  async turnOnBluetooth() {
    if (!this.isSupportBluetooth()) return this.shortToast('没有蓝牙')
    if (this.getBluetoothStatus()) return this.shortToast('蓝牙已经打开')
    await bluetooth.switchOn().catch(logged)
  },

  async turnOffBluetooth() {
    if (this.getBluetoothStatus()) {
      await bluetooth.switchOff()
      this.shortToast('蓝牙关闭成功')
    } else this.shortToast('蓝牙已经关闭')
    this.state.bluetoothEnable = false
    this.cancelDiscovery()
    this.closeBtSocket()
  },

  async getPairedDevices(): Promise<BluetoothDevice[]> {
    if (this.getBluetoothStatus()) return bluetooth.pairedDevices()
    this.shortToast('蓝牙未开启')
    return []
  },

  listenBluetoothStatus() {
    stopListening()
    stopListening = bluetooth.onState((state) => {
      if (state === 'on' || state === 'off') this.state.bluetoothEnable = state === 'on'
      this.state.bluetoothState = stateNames[state]
      this.options.listenBTStatusCallback(stateNames[state])
    })
    if (this.state.bluetoothEnable) this.options.listenBTStatusCallback(stateNames.on)
  },

  /** Devices are reported as they come, some twice or without a name. */
  async discoveryNewDevice() {
    this.cancelDiscovery()
    const mine = (search = {})
    this.state.discoveryDeviceState = true
    const end = () => {
      if (search !== mine) return false
      search = undefined
      this.state.discoveryDeviceState = false
      return true
    }
    try {
      await bluetooth.search(
        (device) => search === mine && this.options.discoveryDeviceCallback(device),
        () => end() && this.options.discoveryFinishedCallback(),
      )
    } catch (error) {
      end()
      throw error
    }
  },

  cancelDiscovery() {
    if (!search) return
    search = undefined
    this.state.discoveryDeviceState = false
    bluetooth.stopSearch().catch(logged)
  },

  /**
   * Whether the device is connected now. The callback hears it, too, unless somebody has begun another connection
   * meanwhile: the last one counts.
   */
  async connDevice(address: string, callback: (isOpen: boolean) => void = ignore): Promise<boolean> {
    const attempt = ++attempts
    this.cancelDiscovery()
    this.closeBtSocket()
    const opened = await bluetooth.connect(address).catch((error) => {
      logged(error)
      if (attempt === attempts) this.shortToast(connectFailures[error?.step] ?? '连接失败')
    })
    if (attempt !== attempts) {
      opened?.close().catch(logged)
      return false
    }
    link = opened ?? link
    const isOpen = !!opened && this.readData()
    if (isOpen) this.shortToast('连接成功')
    callback(isOpen)
    return isOpen
  },

  /** Begins to listen to the connected device. */
  readData() {
    if (!link) {
      this.shortToast('请先连接蓝牙设备！')
      return false
    }
    this.state.readThreadState = true
    this.read()
    return true
  },

  /** Every 40 ms it takes what has arrived, and with every 20th time it checks that the device is still there. */
  read() {
    clearInterval(poll)
    const from = link!
    let ticks = 0
    let isBusy = false
    const tick = async () => {
      const start = Date.now()
      if (++ticks % 20 === 0) await from.write([0])
      const bytes: number[] = []
      while ((await from.available()) > 0) {
        bytes.push(await from.read())
        if (Date.now() - start > 20) break
      }
      if (bytes.length && from === link) this.options.readDataCallback(bytes)
    }
    const timer = (poll = setInterval(async () => {
      if (isBusy) return
      isBusy = true
      try {
        await tick()
      } catch (error) {
        // closed on purpose, or replaced meanwhile
        if (timer !== poll || !this.state.readThreadState) return
        this.closeBtSocket()
        this.options.connExceptionCallback(error)
      } finally {
        isBusy = false
      }
    }, 40))
  },

  disConnDevice() {
    this.closeBtSocket()
    this.shortToast('断开连接成功')
  },

  closeBtSocket() {
    clearInterval(poll)
    this.state.readThreadState = false
    link?.close().catch(logged)
  },

  /** True when it was written, false when the printer has gone, nothing when there never was one. */
  sendData(text: string) {
    return this.sendByteData(encodeGbk(text))
  },

  async sendByteData(bytes: number[]): Promise<boolean | undefined> {
    if (!link) return void this.shortToast('创建输出流失败！')
    return link.write(bytes).then(
      () => true,
      () => false,
    )
  },
}
