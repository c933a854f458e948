import dayjs, { type Dayjs } from 'dayjs'
import { id, kept, type Functions } from '../engine'
import { rounded } from './lines'

// The lamps of machines, as a box at its own address reports them: red, yellow and green, "1" for those that are lit.

const [off, runs, waits, fails] = ['000', '001', '010', '100'] as const
/** A time with seconds is kept to; others differ by some minutes from day to day. */
type Step = [time: string, state: string]

const roundTheClock: Step[] = [
  ['02:10', waits],
  ['02:25', runs],
  ['05:50', waits],
  ['06:10', runs],
  ['07:50', off],
  ['08:05', runs],
  ['10:20', waits],
  ['10:35', runs],
  ['13:10', fails],
  ['13:40', runs],
  ['17:30', waits],
  ['18:00', runs],
  ['22:15', waits],
  ['22:30', runs],
]
const oneShift: Step[] = [
  ['07:50', runs],
  ['10:00', waits],
  ['10:15', runs],
  ['12:00', waits],
  ['12:50', runs],
  ['17:20', off],
]

/** Machines with days of their own; `isToday` is the day on which the server has begun. */
const machines: Record<string, (isToday: boolean) => Step[]> = {
  // a lamp that flickers
  '10.0.8.12': () => [...roundTheClock, ['12:00:05', waits], ['12:00:20', fails], ['12:00:50', runs]],
  '10.0.8.13': (isToday) => [['00:00:30', waits], ...(isToday ? [] : roundTheClock)],
  '10.0.8.21': (isToday) => (isToday ? [] : oneShift),
  '10.0.8.22': (isToday) => (isToday ? [['00:03:12', fails]] : roundTheClock),
}
/** Its box has never sent anything. */
const silent = '10.0.8.24'
/** This one sends its changes out of order. */
const jumbled = '10.0.8.14'

const firstDay = kept(() => dayjs().startOf('day'))

/** What happens at a machine on a day, in order. */
function steps(address: string, date: Dayjs): [time: Dayjs, state: string][] {
  const plan = machines[address]?.(date.isSame(firstDay(), 'day')) ?? roundTheClock
  return plan
    .map(([time, state], i): [Dayjs, string] => {
      const some = parseInt(id(address, date.format('YYYY-MM-DD'), i).slice(0, 4), 16) % 600
      return [dayjs(`${date.format('YYYY-MM-DD')} ${time}`).add(time.length > 5 ? 0 : some, 'second'), state]
    })
    .sort(([a], [b]) => a.diff(b))
}

/** How a machine was when that day began. */
function stateBefore(address: string, date: Dayjs): string {
  const before = date.subtract(1, 'day')
  return steps(address, before).at(-1)?.[1] ?? stateBefore(address, before)
}

/** The changes of a day until now. */
function changes(address: string, date: Dayjs) {
  let state = stateBefore(address, date)
  return steps(address, date).flatMap(([time, next]) => {
    if (next === state || time.isAfter(dayjs())) return []
    const change = { time, laststate: state, currentstate: next }
    state = next
    return change
  })
}

/** How the lamps of a machine are; nothing where no box reports them. */
export function lightOf(address: string | undefined): string | undefined {
  if (!address || address === silent) return
  const today = dayjs().startOf('day')
  return changes(address, today).at(-1)?.currentstate ?? stateBefore(address, today)
}

export const functions: Functions = {
  'api/PSIBase/Station/GetLight'({ param }) {
    const address = param('Address')
    const date = dayjs(param('dateTimeFrom')).startOf('day')
    if (!lightOf(address) || !date.isBefore(dayjs())) return null
    const all = changes(address, date)
    const next = date.add(1, 'day')
    const end = next.isAfter(dayjs()) ? dayjs() : next
    const hours: Record<string, number> = { [off]: 0, [runs]: 0, [waits]: 0, [fails]: 0 }
    const add = (state: string, from: Dayjs, to: Dayjs) => (hours[state]! += to.diff(from, 'hour', true))
    all.forEach(({ time, laststate }, i) => add(laststate, all[i - 1]?.time ?? date, time))
    add(all.at(-1)?.currentstate ?? stateBefore(address, date), all.at(-1)?.time ?? date, end)
    const passed = end.diff(date, 'hour', true)
    const each = (value: (own: number) => number) =>
      Object.fromEntries(Object.entries(hours).map(([state, own]) => [state, rounded(value(own), 4)]))
    const Details = all.map(({ time, ...states }) => ({
      date: time.format('YYYY-MM-DD HH:mm:ss'),
      ...states,
    }))
    return {
      Summary: each((own) => own),
      SummaryRate: each((own) => (own / passed) * 100 || 0),
      Details: address === jumbled ? [...Details.slice(3), ...Details.slice(0, 3).reverse()] : Details,
    }
  },
}
