import { whileCovered } from '@/host'
import { cache } from '@/session/cache'
import { getDiffSeconds } from '@/utils/dates'
import { reportsNow } from './latest'
import { latestToday } from './workReport'

/**
 * Which hours a tablet has reported, whoever was logged in there: none of them is proposed once more.
 *
 *   await hoursSoFar()           what a report begins with; the server tells whether the last one has arrived, if nobody knows
 *   sendHours(process, until)    before one is sent
 *   endHours(arePaid)            once it is known whether the server has it
 */
export async function hoursSoFar() {
  const sent = cache.get('unansweredReport')
  if (sent) {
    const reports = await whileCovered('加载中', () => reportsNow({ AssignProductCraftId: sent.process }))
    endHours(reports.some(({ ReportEntry_Deadline: end }) => getDiffSeconds(end, sent.until) === 0))
  }
  return { reportedUntil: cache.get('reportedUntil'), presentSince: cache.get('present')?.since }
}

export const sendHours = (process: string, until: unknown) =>
  cache.set('unansweredReport', { process, until: String(until) })

export function endHours(arePaid: boolean) {
  const until = cache.get('unansweredReport')?.until
  if (arePaid) cache.set('reportedUntil', latestToday(cache.get('reportedUntil'), until) ?? '')
  cache.remove('unansweredReport')
}
