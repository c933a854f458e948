/** The three lamps of a device, red, yellow and green, by their code: lit is 1. */
interface Light {
  /** How the device is doing. */
  word: string
  /** How it was, in the timeline. */
  past: string
  color: string
}
const lights: Record<string, Light> = {
  '000': { word: '关机', past: '关机', color: 'gray' },
  '001': { word: '绿灯', past: '绿色', color: '#aaf78c' },
  '010': { word: '黄灯', past: '黄色', color: '#f5f78c' },
  100: { word: '红灯', past: '红色', color: '#ce4c4d' },
}
export const lightOf = (code: unknown): Light | undefined => lights[String(code)]

/** The lamps changed at that moment. */
export interface LightChange {
  date: string
  laststate: string
  currentstate: string
}

/** From this time on, as "HH:MM", a device was in a state; the last one is 24:00. */
export interface TimelineEntry {
  time: string
  text: string
  color?: string
}

/**
 * A day of a device. Of several changes in one minute the first is shown. With the date of today the changes are put
 * in their order, and those of today are grey.
 */
export function timeline(changes?: readonly LightChange[] | null, today?: string): TimelineEntry[] {
  const all = changes ?? []
  const known = today ? all.toSorted((a, b) => Number(a.date > b.date) - Number(a.date < b.date)) : all
  const [first] = known
  if (!first) return []
  const entry = (time: string, state: string, { date }: Partial<LightChange> = {}): TimelineEntry =>
    date && date.split(' ')[0] === today
      ? { time, text: '灰色', color: 'gray' }
      : { time, text: lightOf(state)?.past ?? '', color: lightOf(state)?.color }
  const entries = [
    entry('00:00', first.laststate),
    ...known.map((change) =>
      entry(change.date.split(' ')[1]?.slice(0, 5) ?? '', change.currentstate, change),
    ),
    entry('24:00', known.at(-1)!.laststate, first),
  ]
  return entries.filter(({ time }, i) => entries.findIndex((other) => other.time === time) === i)
}
