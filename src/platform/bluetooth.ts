import { notAvailable } from './notAvailable'
import { serialBluetooth, type Serial } from './serialPort'

export type AdapterState = 'off' | 'turningOn' | 'on' | 'turningOff'
/** Devices may come without a name. */
export interface BluetoothDevice {
  name: string | null
  address: string
}

/** Classic Bluetooth with the serial port profile. All but the state may answer later. */
export interface Bluetooth {
  /** The adapter's state now; undefined on a device without an adapter. */
  state(): AdapterState | undefined
  /** Reports every change of the state; returns what ends it. */
  onState(handler: (state: AdapterState) => void): () => void
  /** Asks the user to switch Bluetooth on; rejects when refused. */
  switchOn(): Promise<void>
  switchOff(): Promise<void>
  /** Gets the adapter ready for a search; rejects while it is off or without permission. */
  openAdapter(): Promise<void>
  /** Starts the exact location updates without which a phone finds no devices. */
  updateLocation(): Promise<void>
  /** Starts a search. Devices are reported as they are found, some twice; `ended` comes also after `stopSearch`. */
  search(found: (device: BluetoothDevice) => void, ended: () => void): Promise<void>
  stopSearch(): Promise<void>
  pairedDevices(): Promise<BluetoothDevice[]>
  /** Rejects with an error whose `step` tells what failed: "socket", "connect" or "streams". */
  connect(address: string): Promise<BluetoothLink>
}

/** An open link to a device. Reading and writing reject once it is closed or the device has gone. */
export interface BluetoothLink {
  /** How many bytes can be read without waiting. */
  available(): Promise<number>
  /** One byte, 0 to 255. */
  read(): Promise<number>
  write(bytes: number[]): Promise<void>
  close(): Promise<void>
}

const { serial } = navigator as { serial?: Serial }

export const browserBluetooth: Bluetooth = serial
  ? serialBluetooth(serial)
  : {
      state: () => undefined,
      onState: () => () => {},
      switchOn: notAvailable,
      switchOff: notAvailable,
      openAdapter: notAvailable,
      updateLocation: notAvailable,
      search: notAvailable,
      stopSearch: notAvailable,
      pairedDevices: notAvailable,
      connect: notAvailable,
    }
