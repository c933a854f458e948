/*
 * Runs `serialBluetooth` against a played port made of real web streams, so that locks, pending
 * reads and stream errors behave as they do in a browser. One test takes a link through a double
 * connect, traffic, loss and reconnection; the other covers the search dialogue and the numbering
 * of ports.
 */
import { expect, test, vi } from 'vitest'
import { serialBluetooth, type Serial, type SerialPort } from './serialPort'

/** A paired device as the browser gives it: each opening has streams of its own, until it is closed. */
function playedPort() {
  const sent: number[] = []
  let input: ReadableStreamDefaultController<Uint8Array>
  let output: WritableStreamDefaultController
  const port: SerialPort = {
    readable: null,
    writable: null,
    // Any truthy class id lets a port through the filter of `pairedDevices`.
    getInfo: () => ({ bluetoothServiceClassId: 0x1101 }),
    async open() {
      if (port.readable) throw new Error('already open')
      port.readable = new ReadableStream({ start: (controller) => void (input = controller) })
      port.writable = new WritableStream({
        start: (controller) => void (output = controller),
        write: (bytes) => void sent.push(...bytes),
      })
    },
    async close() {
      // `openLink` swallows a failing close, so a lock left behind shows only in `readable` never
      // becoming null.
      if (port.readable!.locked || port.writable!.locked) throw new Error('locked')
      port.readable = port.writable = null
    },
  }
  const goAway = () => [input, output].forEach((stream) => stream.error(new Error('lost')))
  return { port, sent, goAway, say: (...bytes: number[]) => input.enqueue(Uint8Array.from(bytes)) }
}

test('a printer that has gone leaves nothing locked, and can be connected again', async () => {
  const { port, sent, goAway, say } = playedPort()
  // Has no class id, so it is filtered out and takes no address.
  const usb = { ...playedPort().port, getInfo: () => ({}) }
  const bluetooth = serialBluetooth({ getPorts: async () => [usb, port], requestPort: vi.fn() } as Serial)
  const devices = await bluetooth.pairedDevices()
  expect(devices.length).toBe(1)
  const { address } = devices[0]!
  // a second tap while the first one connects
  const [before, link] = await Promise.all([bluetooth.connect(address), bluetooth.connect(address)])
  // The second connect closed the first link before it opened the port again, which is why the
  // older link refuses to write.
  await expect(before.write([9])).rejects.toThrow()
  say(5, 6)
  await link.write([1, 2])
  // The link collects bytes in a loop of its own, so they may not be there right after `say`.
  await vi.waitFor(async () => expect(await link.available()).toBe(2))
  expect([await link.read(), await link.read(), sent]).toEqual([5, 6, [1, 2]])

  goAway()
  // The error ends the pending read, and the link then closes itself without being asked.
  await vi.waitFor(() => expect(port.readable).toBe(null))
  await expect(link.available()).rejects.toThrow()
  // Opening makes new streams, but `sent` belongs to the port and keeps growing.
  await (await bluetooth.connect(address)).write([3])
  expect(sent).toEqual([1, 2, 3])
})

test("the browser's dialogue finds the chosen printer, or none; each keeps its address", async () => {
  const [old, chosen] = [playedPort().port, playedPort().port]
  const requestPort = vi.fn().mockRejectedValueOnce(new Error('closed')).mockResolvedValue(chosen)
  const bluetooth = serialBluetooth({ getPorts: async () => [old, chosen], requestPort } as Serial)
  const found: string[] = []
  const search = () =>
    bluetooth.search(
      ({ address }) => found.push(address),
      () => found.push('end'),
    )
  // The rejected request ends the search without a find, yet the paired ports get their numbers:
  // `old` is 1 and `chosen` is 2.
  await search()
  await search()
  expect(found).toEqual(['end', '2', 'end'])
})
