import { isBlank } from '@/component/data-select/choice'
import { getDiffSeconds } from '@/utils/dates'
import { floatAdd, floatMul, floatSub, formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import type { Place } from './process'
import type { WorkReport } from './workReport'

/**
 * The workers who share a report, each with his pieces and his hours. Only what was chosen for one of them is kept; the
 * rest follows from the report, so it doesn't matter what is filled in first:
 *
 *   sharesOf                                  what each of them has now, as their popup shows it
 *   openShares, shareAmong, splitEvenly, editShare     the report, shared out anew
 *   sentShares                                what is sent
 *   inProportion, retimed, hoursFor, storedShares     those of a stored report
 *   sharesFault, workerFault                  why a report can't be shared like this
 */

/** One worker's part of a report. */
export interface Share extends Row {
  ReportEntryUser_Employee?: string
  ReportEntryUser_Nick?: string
  /** Start and end, as the report names them, where they were chosen for him alone. */
  ownTimes?: Row
}

// times

const hoursOf = ({ ReportEntry_StartTime: start, ReportEntry_Deadline: end }: Row) =>
  Math.max(formatNum(getDiffSeconds(start, end) / 3600, 4), 0)

/** A report with times or hours that were told. Hours follow the times unless they were typed. */
export function withTimes(report: WorkReport, changes: Row): WorkReport {
  const next: WorkReport = { ...report, ...changes }
  if ('ReportEntry_Stime' in changes) next.typedHours = changes.ReportEntry_Stime
  return { ...next, ReportEntry_Stime: isBlank(next.typedHours) ? hoursOf(next) : next.typedHours }
}

function timesOf(report: WorkReport, { ownTimes }: Share) {
  const line = { ...report, ...ownTimes }
  const hours = ownTimes || isBlank(report.ReportEntry_Stime) ? hoursOf(line) : report.ReportEntry_Stime
  return {
    ReportEntryUser_StartTime: line.ReportEntry_StartTime,
    ReportEntryUser_Deadline: line.ReportEntry_Deadline,
    ReportEntryUser_Hours: formatNum(hours, 2, 'round', false),
  }
}

// pieces

type Part = (share: Share) => number
const of =
  (end: string): Part =>
  (share) =>
    readNumber(share[`ReportEntryUser_${end}`])
const made: Part = (share) => floatAdd(of('Qualified')(share), of('Scrap')(share))
const sumOf = (users: readonly Share[], part: Part) =>
  users.reduce((sum, share) => floatAdd(sum, part(share)), 0)

function portion(line: Row, end: string, part: number, all = 100) {
  const whole = readNumber(line[`ReportEntry_${end}`])
  return part === all ? whole : formatNum(floatMul(whole, part) / all, 2)
}
const portions = (line: Row, percent: unknown) => ({
  ReportEntryUser_Quantity: portion(line, 'Quantity', readNumber(percent)),
  ReportEntryUser_Qualified: portion(line, 'Qualified', readNumber(percent)),
  ReportEntryUser_Scrap: portion(line, 'Scrap', readNumber(percent)),
})

/**
 * What each has of a line whose quantities are others than `before`, when it was shared out. Each keeps his part of the
 * good pieces and of the defective ones; where there were none, that of all pieces counts, or else his percentage.
 */
export function inProportion(users: readonly Share[], before: Row, line: Row): Share[] {
  const changes = ['Qualified', 'Scrap']
    .filter((end) => readNumber(line[`ReportEntry_${end}`]) !== readNumber(before[`ReportEntry_${end}`]))
    .map((end) => {
      const part = [of(end), made].find((part) => sumOf(users, part) > 0)
      return { end, part: part ?? of('Proportion'), all: part && sumOf(users, part) }
    })
  if (!changes.length) return [...users]
  return users.map((share) => {
    const own: Share = { ...share }
    for (const { end, part, all } of changes)
      own[`ReportEntryUser_${end}`] = portion(line, end, part(share), all)
    return { ...own, ReportEntryUser_Quantity: made(own) }
  })
}

// the shares of a report in work

const noPieces = { ReportEntryUser_Quantity: 0, ReportEntryUser_Qualified: 0, ReportEntryUser_Scrap: 0 }

export const ownShare = ({ user }: Place): Share => ({
  ReportEntryUser_Employee: user.UserId,
  ReportEntryUser_Name: user.UserName,
  ReportEntryUser_Nick: user.UserNick,
  ReportEntryUser_Proportion: 100,
  ...noPieces,
})

/** One more worker; who it is, and his part, is still to be told. */
export const newShare = (): Share => ({ rowid: Math.random(), ...noPieces })

export const sharesOf = (report: WorkReport): Share[] =>
  inProportion(report.ReportEntry_Users, report.sharedOut ?? {}, report).map((share) => ({
    ...share,
    ...timesOf(report, share),
  }))

/** Who works alone has one pair of times, those of the report. */
export function shareAmong(report: WorkReport, users: Share[]): WorkReport {
  const { ReportEntry_Qualified, ReportEntry_Scrap } = report
  const next = { ...report, sharedOut: { ReportEntry_Qualified, ReportEntry_Scrap } }
  const [{ ownTimes, ...own } = {}, ...others] = users
  return !ownTimes || others.length
    ? { ...next, ReportEntry_Users: users }
    : withTimes({ ...next, ReportEntry_Users: [own] }, ownTimes)
}

/** The shares with which the popup begins. */
export const openShares = (report: WorkReport) => shareAmong(report, wholeShares(report))

/** The shares as they are sent: who works alone has made all, whatever he tried in the popup. */
export function wholeShares(report: WorkReport): Share[] {
  const shares = sharesOf(report)
  return shares.length > 1
    ? shares
    : shares.map((own) => ({ ...own, ReportEntryUser_Proportion: 100, ...portions(report, 100) }))
}

export const sentShares = (report: WorkReport): Share[] =>
  wholeShares(report).map((share) => ({ ...share, ownTimes: undefined }))

export function splitEvenly(report: WorkReport): WorkReport {
  const percents = percentages(report.ReportEntry_Users.map(() => 1))
  const even = sharesOf(report).map((share, at) => ({
    ...share,
    ReportEntryUser_Proportion: percents[at],
    ...portions(report, percents[at]),
  }))
  return shareAmong(report, even)
}

/** A share with what was typed or chosen, and what follows from it; a text tells why it can't be. */
export function editShare(report: WorkReport, at: number, changes: Row): WorkReport | string {
  const shares = sharesOf(report)
  const share: Share = { ...shares[at], ...changes }
  if ('ReportEntryUser_Proportion' in changes)
    Object.assign(share, portions(report, changes.ReportEntryUser_Proportion), changes)
  if ('ReportEntryUser_Qualified' in changes || 'ReportEntryUser_Scrap' in changes)
    share.ReportEntryUser_Quantity = made(share)

  const { ReportEntryUser_StartTime: start, ReportEntryUser_Deadline: end } = changes
  if ((start || end) && getDiffSeconds(share.ReportEntryUser_StartTime, share.ReportEntryUser_Deadline) < 0)
    return start ? '开始时间不能大于结束时间' : '结束时间不能小于开始时间'
  if (start) share.ownTimes = { ...share.ownTimes, ReportEntry_StartTime: start }
  if (end) share.ownTimes = { ...share.ownTimes, ReportEntry_Deadline: end }
  shares[at] = share
  return shareAmong(report, shares)
}

/** Percentages with two decimals that are 100 in all: each part of the sum, and what is left for the last one. */
function percentages(parts: number[]) {
  const sum = parts.reduce((sum, part) => sum + part, 0)
  let left = 100
  return parts.map((part, place) => {
    const percent = place === parts.length - 1 ? formatNum(left, 2) : formatNum((part / sum) * 100, 2)
    left -= percent
    return percent
  })
}

/**
 * Hours that were told for times, which are others now: those that were the difference of the times are so again, and
 * typed ones stay.
 */
export const hoursFor = (hours: unknown, before: Row, now: Row) =>
  isBlank(hours) || Math.abs(readNumber(hours) - hoursOf(before)) > 0.005 ? hours : hoursOf(now)

/** Stored shares of a line whose times were others `before`: who had those has the new ones. */
export const retimed = (users: readonly Share[], before: Row, line: Row): Share[] =>
  users.map((share) => {
    const own = {
      ReportEntry_StartTime: share.ReportEntryUser_StartTime,
      ReportEntry_Deadline: share.ReportEntryUser_Deadline,
    }
    const fields = Object.keys(own) as (keyof typeof own)[]
    if (!fields.every((field) => getDiffSeconds(own[field], before[field]) === 0)) return share
    const { ReportEntryUser_Hours: told } = share
    const hours = hoursFor(told, before, line)
    return {
      ...share,
      ReportEntryUser_StartTime: line.ReportEntry_StartTime,
      ReportEntryUser_Deadline: line.ReportEntry_Deadline,
      ReportEntryUser_Hours: hours === told ? told : formatNum(hours, 2, 'round', false),
    }
  })

/** What stored shares show: their part of what was made. */
export function storedShares(users: Share[]): Share[] {
  if (!users[0]?.F_Id || sumOf(users, of('Quantity')) <= 0) return users
  const percents = percentages(users.map(of('Quantity')))
  return users.map((share, at) => ({ ...share, ReportEntryUser_Proportion: percents[at] }))
}

// what is wrong with them

/** Why a worker can't be chosen. */
export const workerFault = (users: readonly Share[], id: unknown) =>
  users.some((share) => share.ReportEntryUser_Employee === id) ? '该人员已存在，请勿重复选择' : undefined

export const badTotal = '分配比例合计应为100%'

/** Why a report can't be shared like this. */
export function sharesFault(users: readonly Share[], line: Row): string | undefined {
  const missing = users.findIndex(({ ReportEntryUser_Employee: worker }) => !worker)
  if (missing >= 0) return `请选择第${missing + 1}个操作人`
  if (users.length && formatNum(sumOf(users, of('Proportion')), 0) !== 100) return badTotal

  const sums = [
    { end: 'Qualified', label: '良品' },
    { end: 'Scrap', label: '不良品' },
  ].map(({ end, label }) => ({
    text: `${label}合计${sumOf(users, of(end))}`,
    all: readNumber(line[`ReportEntry_${end}`]),
    more: floatSub(sumOf(users, of(end)), line[`ReportEntry_${end}`]),
  }))
  // each part is rounded to two decimals, and percentages may lack half a percent
  const doubt = 0.005 * users.length
  const [over, under] = [
    sums.find(({ more }) => more > doubt),
    sums.find(({ more, all }) => users.length && -more > doubt + 0.005 * all),
  ]
  if (over) return `${over.text}，不能大于${over.all}`
  if (under) return `${under.text}，不能小于${under.all}`

  const backwards = users.findIndex(
    ({ ownTimes, ReportEntryUser_StartTime: start, ReportEntryUser_Deadline: end }) =>
      ownTimes && getDiffSeconds(start, end) < 0,
  )
  if (backwards >= 0) return `第${backwards + 1}个操作人的开始时间不能大于结束时间`
}
