// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toastState } from '@/host/messages'
import type { Bluetooth, BluetoothLink } from '@/platform'
import { fakeBluetooth } from '../../../../test/bluetooth'

/**
 * The hoisted block runs before the static imports, so `window.platform` is set by the time the
 * tool is loaded. `phone` stays the same object throughout; later code changes its methods instead
 * of replacing it.
 */
const { BluetoothTool, phone } = await vi.hoisted(async () => {
  const phone = {} as Bluetooth
  window.platform = { bluetooth: phone }
  return { phone, ...(await import('./BluetoothTool')) }
})

let fake: ReturnType<typeof fakeBluetooth>
const heard: unknown[] = []
const callbacks = {
  listenBTStatusCallback: (state: string) => heard.push(state),
  discoveryDeviceCallback: ({ address }: { address: string }) => heard.push(address),
  discoveryFinishedCallback: () => heard.push('end'),
  readDataCallback: (bytes: number[]) => heard.push(bytes),
  connExceptionCallback: () => heard.push('gone'),
}
beforeEach(() => {
  vi.useFakeTimers()
  fake = fakeBluetooth([
    { name: 'A', address: 'a' },
    { name: 'B', address: 'b' },
  ])
  // Copying the fake's methods over `phone` also undoes a `connect` or `search` that an earlier
  // test put there.
  Object.assign(phone, fake)
  BluetoothTool.init(callbacks)
  // `init` reports STATE_ON at once when the adapter is on, so the list is emptied after it, not
  // before.
  heard.length = 0
})
afterEach(() => BluetoothTool.closeBtSocket())

test('the link is checked every 800 ms; a printer that has gone is noticed once, and writing to it fails', async () => {
  expect(await BluetoothTool.connDevice('a')).toBe(true)
  // Ticks come every 40 ms and the 20th writes a 0, so 19 ticks by 799 ms send nothing and the one
  // at 800 ms does.
  await vi.advanceTimersByTimeAsync(799)
  expect(fake.sent).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(fake.sent).toEqual([0])

  fake.answer.push(1, 2, 3)
  await vi.advanceTimersByTimeAsync(40)
  fake.goAway()
  // The first failing tick closes the socket, which clears the interval. The remaining time
  // therefore adds no second 'gone'.
  await vi.advanceTimersByTimeAsync(2000)
  expect(heard).toEqual([[1, 2, 3], 'gone'])
  expect(BluetoothTool.state.readThreadState).toBe(false)
  // The closed link is kept, so this is a failed write and gives false; without any link it would
  // be undefined.
  expect(await BluetoothTool.sendData('标签')).toBe(false)
  expect(await BluetoothTool.connDevice('a')).toBe(false)
  expect(toastState.text).toBe('连接失败')
})

test('of two connections the last one counts, whichever comes first; the other one is closed', async () => {
  const opened: Record<string, (link: BluetoothLink) => void> = {}
  phone.connect = (address) => new Promise((resolve) => (opened[address] = resolve))
  const linkTo = (address: string) => {
    const link = {
      available: async () => 0,
      read: async () => 0,
      write: vi.fn(async () => {}),
      close: vi.fn(async () => {}),
    }
    opened[address]!(link)
    return link
  }
  const results: string[] = []
  // Both calls reach `connect` before either promise settles, so the second already holds the
  // newest attempt number. When a's link opens late it is closed, and its callback isn't called.
  const first = BluetoothTool.connDevice('a', (isOpen) => results.push(`a ${isOpen}`))
  const last = BluetoothTool.connDevice('b', (isOpen) => results.push(`b ${isOpen}`))
  const b = linkTo('b')
  await last
  const a = linkTo('a')
  expect([await first, await last, results]).toEqual([false, true, ['b true']])
  expect(a.close).toHaveBeenCalled()
  await BluetoothTool.sendByteData([7])
  // The clock stands still here, so b gets no check byte and [7] is its only write.
  expect([a.write.mock.calls, b.write.mock.calls]).toEqual([[], [[[7]]]])
})

test('a search that begins anew hears nothing more of the one before, not even its end', async () => {
  const searches: Parameters<Bluetooth['search']>[] = []
  phone.search = async (...handlers) => void searches.push(handlers)
  await BluetoothTool.discoveryNewDevice()
  await BluetoothTool.discoveryNewDevice()
  const [[foundBefore, endBefore], [found, end]] = searches as [(typeof searches)[0], (typeof searches)[0]]
  // The old handlers still hold the first search's object, which no longer matches, so neither the
  // flag nor `heard` changes.
  endBefore()
  foundBefore({ name: 'A', address: 'a' })
  expect(BluetoothTool.state.discoveryDeviceState).toBe(true)
  found({ name: 'B', address: 'b' })
  end()
  expect(heard).toEqual(['b', 'end'])
})

test("a page's callbacks end with it, unless another page has given its own", () => {
  const listen = vi.fn()
  const end = BluetoothTool.init({ listenBTStatusCallback: listen })
  expect(listen.mock.calls).toEqual([['STATE_ON']])
  BluetoothTool.init(callbacks)
  end()
  void fake.switchOff()
  // `listen` keeps its single call from its own `init`. `end` leaves the later callback in place
  // because it is no longer the one that was given.
  expect([heard, listen.mock.calls.length]).toEqual([['STATE_ON', 'STATE_OFF'], 1])
})
