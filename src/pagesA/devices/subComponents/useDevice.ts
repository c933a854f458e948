import { shallowReactive } from 'vue'
import { readErp, readList } from '@/api/askErp'
import { latestAnswer } from '@/api/latestAnswer'
import { gone } from '@/api/othersChanges'
import { failureText } from '@/api/send'
import { ask, onPageShow, usePage } from '@/host'
import { sendChange } from '@/record/changes'
import { addDays, today } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { scannedId } from '@/utils/text'
import type { LightChange } from './lights'

interface Device extends Row {
  F_Id?: string
  Station_Name?: string
  Station_Nick?: string
  /** The address under which the server keeps how the lamps of the device were. */
  Station_Address?: string
  Station_TypeNick?: string
  Attachment?: { FileInput_Path?: string }[] | null
}

/** A day of a device: hours and percentages by the code of its lamps. */
interface Day {
  Summary?: Record<string, unknown>
  SummaryRate?: Record<string, unknown>
  Details?: LightChange[]
}

const entity = 'api/PSIBase/Station'

/** One device and its days: found by its id, or by a scanned address, to which a device can be tied that has none. */
export function useDevice() {
  const page = usePage()
  page.msgTime = 1500
  const { q = '', id } = page.query
  const address = scannedId(q)

  const state = shallowReactive({
    state: 'loading' as 'loading' | 'ready' | 'failed',
    failure: '',
    record: undefined as Device | undefined,
    /** The scanned address, which belongs to none. */
    address,
    /** The devices without an address; only while the scanned one is known to be free. */
    free: undefined as Device[] | undefined,
    date: today(),
    day: latestAnswer(readDay),
    load,
    changeDate,
    bind,
  })
  void load()
  onPageShow(() => void (state.record && state.state !== 'loading' && load()))
  return state

  async function load() {
    state.state = 'loading'
    try {
      const record = await find()
      if (!record && !address) throw '没有找到设备'
      state.free = record ? undefined : await findFree()
      state.record = record ?? undefined
      state.state = 'ready'
      if (record) void state.day.ask(state.date)
    } catch (error) {
      state.free = undefined
      state.failure = failureText(error)
      state.state = 'failed'
    }
  }

  function find() {
    const keyValue = state.record?.F_Id ?? (address ? undefined : id)
    if (keyValue) return readErp<Device | null>(`${entity}/GetEntity`, { keyValue })
    // without an address the server might give any device that has none
    return address ? readErp<Device | null>(`${entity}/GetEntityByAddress`, { keyValue: address }) : undefined
  }

  function findFree() {
    const query = { keyword: { HasAddress: false }, 'pagi.pageSize': 9999 }
    return readList<Device>(`${entity}/GetList`, query)
  }

  async function readDay(date: string): Promise<Day> {
    const Address = state.record?.Station_Address
    return Address
      ? ((await readErp<Day | null>(`${entity}/GetLight`, {
          Address,
          dateTimeFrom: date,
          dateTimeTo: date,
        })) ?? {})
      : {}
  }

  /** No day is later than today. */
  function changeDate(days: 1 | -1) {
    const date = addDays(state.date, days)
    if (date > today()) page.showMsg('不可请求')
    else state.date = date
    void state.day.ask(state.date)
  }

  /** Gives a device the scanned address. */
  async function bind(device: Device) {
    const title = `确定要绑定${device.Station_Name ?? ''} ${device.Station_Nick ?? ''}吗？`
    await ask({
      title,
      async onOk() {
        try {
          // as it is now, so that nothing is taken back that a colleague has changed
          const now = await readErp<Device | null>(`${entity}/GetEntity`, { keyValue: device.F_Id })
          if (!now || now.Station_Address) throw now ? '该设备已绑定其他地址' : gone
          const data = { ...now, Station_Address: address }
          const saved = await sendChange<Device>(page, `${entity}/Edit`, data, { ownText: '绑定失败' })
          if (saved) state.record = { ...data, ...saved }
        } catch (error) {
          page.showMsg(failureText(error))
        }
        // after a lost answer the server may have it; after a refusal the address may belong to another one by now
        void load()
      },
    })
  }
}
