import { getBaseTime, lastDays } from '@/utils/dates'

/** The ranges that are chosen by one tap, as they are today: [start, end], or empty for no range. */
export function shortcutRanges(): { value: string; date: string[] }[] {
  const { nowDate, beignmonth, lastmonth, lastmonthend, curYear } = getBaseTime()
  return [
    { value: '全部', date: [] },
    { value: '今日', date: [nowDate, nowDate] },
    { value: '本月', date: [beignmonth, nowDate] },
    { value: '上月', date: [lastmonth, lastmonthend] },
    { value: '最近7天', date: lastDays(7) },
    { value: '最近30天', date: lastDays(30) },
    { value: '最近60天', date: lastDays(60) },
    { value: '本年', date: [curYear, nowDate] },
  ]
}

/** The shortcuts for a list to choose from; the range is worked out when one is chosen. */
export const shortcutNames = shortcutRanges().map(({ value }) => ({ text: value, value }))
export const shortcutRange = (name: string) =>
  shortcutRanges().find(({ value }) => value === name)?.date ?? []

/** What the range pickers of lists offer: nothing before 2023, no year after this one. */
export const listBounds = () => ({ start: '2023-01-01', end: getBaseTime().nowDate })

export const noRange = '开始时间 ~ 结束时间'
