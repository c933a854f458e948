/*
 * Runs `timeline` over one day's lamp changes and compares its entries, joined as "time text",
 * with one string.
 */
import { expect, test } from 'vitest'
import { timeline, type LightChange } from './lights'

const day = '2026-03-05'
const change = (time: string, laststate: string, currentstate: string): LightChange => ({
  date: `${day} ${time}`,
  laststate,
  currentstate,
})
/**
 * The last two share the minute 12:00, so once sorted only yellow is shown there, and 24:00 takes
 * the last change's `laststate`, yellow again.
 */
const morning = [
  change('07:59:10', '000', '001'),
  change('12:00:05', '001', '010'),
  change('12:00:50', '010', '100'),
]

// Without a date for today nothing is sorted or grey: the reversed list opens with 010, and its
// 24:00 comes from the 000 before 07:59.
test.each<[string, LightChange[] | null, today: string | undefined, string]>([
  ['a past day', morning, '2026-03-06', '00:00 关机, 07:59 绿色, 12:00 黄色, 24:00 黄色'],
  ['today', morning, day, '00:00 关机, 07:59 灰色, 12:00 灰色, 24:00 灰色'],
  ['today on the board', morning, undefined, '00:00 关机, 07:59 绿色, 12:00 黄色, 24:00 黄色'],
  ['out of order', morning.toReversed(), '2026-03-06', '00:00 关机, 07:59 绿色, 12:00 黄色, 24:00 黄色'],
  ['as they came', morning.toReversed(), undefined, '00:00 黄色, 12:00 红色, 07:59 绿色, 24:00 关机'],
  ['a change at midnight', [change('00:00:30', '010', '001')], '2026-03-06', '00:00 黄色, 24:00 黄色'],
  ['lamps that nobody knows', [change('08:00:00', '111', '001')], '2026-03-06', '00:00 , 08:00 绿色, 24:00 '],
  ['nothing happened', [], day, ''],
  ['nothing is known', null, day, ''],
])('%s', (_name, changes, today, entries) =>
  expect(
    timeline(changes, today)
      .map(({ time, text }) => `${time} ${text}`)
      .join(', '),
  ).toBe(entries),
)
