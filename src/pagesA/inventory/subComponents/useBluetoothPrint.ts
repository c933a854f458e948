import { onScopeDispose, ref, shallowReactive } from 'vue'
import { tellOutcome } from '@/api/tellOutcome'
import { showLoading, toast, usePage } from '@/host'
import { bluetooth, NotAvailable, type BluetoothDevice } from '@/platform'
import { handOver, takeHandOff } from '@/selection/handOff'
import { cache } from '@/session/cache'
import type { Row } from '@/utils/records'
import { BluetoothTool } from '../libs/BluetoothTool'
import { stockLabel } from '../libs/stockLabel'

/** The connection that was begun last: a label waits for it. */
let connecting: Promise<unknown> | undefined
/** Labels of stock rows, the first of which is being printed. The others wait, also when their page has gone. */
const labels: { rowId: unknown; bytes: number[] }[] = []

/**
 * The label printer of a page: it is connected again as soon as Bluetooth is on, and prints the label of a stock row.
 * `searchBle` fills `devices`, `onConn` connects one of them.
 */
export function useBluetoothPrint() {
  const page = usePage()
  const { tellFault } = tellOutcome(page)
  const devices = shallowReactive<{ name: string; address: string }[]>([])
  const selectedDeviceId = ref('')

  let told = ''
  /** Tells the user a text, but not twice in a row. */
  function setMsg(text: string) {
    if (text !== told) toast(text)
    told = text
  }

  const end = BluetoothTool.init({
    listenBTStatusCallback: (state) => void (state === 'STATE_ON' && reconnect()),
    discoveryDeviceCallback: onDevice,
    discoveryFinishedCallback: () => setMsg('搜索完成'),
    connExceptionCallback(error) {
      console.error('Bluetooth:', error)
      setMsg('设备连接失败')
    },
  })
  onScopeDispose(end)
  return { devices, selectedDeviceId, searchBle, onConn, senBleLabel }

  async function reconnect() {
    const last = cache.get('lastBleAddress')
    if (!last) return
    const hide = showLoading('正在连接...')
    connecting = BluetoothTool.connDevice(last, (isOpen) => toast(isOpen ? '连接成功！' : '连接失败...'))
    await connecting
    hide()
  }

  async function searchBle() {
    try {
      await bluetooth.openAdapter()
    } catch (error) {
      // while Bluetooth is off nothing happens
      if (error instanceof NotAvailable) page.showMsg(error.message)
      return
    }
    // a phone finds no devices without it
    bluetooth.updateLocation().catch((error) => console.error('location:', error))
    devices.length = 0
    await BluetoothTool.discoveryNewDevice().catch((error) => console.error('Bluetooth:', error))
  }

  function onDevice({ name, address }: BluetoothDevice) {
    if (!name || name === 'null' || devices.some((device) => device.address === address)) return
    devices.push({ name: name + address, address })
  }

  async function onConn({ address }: { address: string }) {
    selectedDeviceId.value = address
    const opened = (connecting = BluetoothTool.connDevice(address))
    if (await opened) cache.set('lastBleAddress', address)
  }

  /** Prints the label of a row, else the last one again, after those that wait. */
  async function senBleLabel(row?: Row) {
    if (row) handOver('printData', row)
    const printed = row ?? takeHandOff('printData')
    if (!printed) return page.showMsg('没有可打印的标签')
    const { rowId } = printed
    if (labels.some((label) => label.rowId === rowId)) return
    labels.push({ rowId, bytes: stockLabel(printed) })
    if (labels.length > 1) return

    const hide = showLoading('打印中...')
    for (; labels[0]; labels.shift())
      // whatever goes wrong with one, the others have their turn
      if (!(await print(labels[0].bytes).catch(() => false))) tellFault('打印失败')
    hide()
  }

  async function print(bytes: number[]) {
    // another connection may begin meanwhile
    for (let begun; begun !== connecting;) await (begun = connecting)
    return BluetoothTool.sendByteData(bytes)
  }
}
