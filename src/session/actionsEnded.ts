import { showLoading, topPage } from '@/host'
import { isUnderWay } from '@/utils/underWay'

let ending: Promise<boolean> | undefined

/**
 * For whatever replaces the login or the company, before it does: what is under way ends in the company and under the
 * name in which it began. Until then the page is covered; gives false when the user would rather leave it.
 */
export const actionsEnded = () => (ending ??= end().finally(() => (ending = undefined)))

async function end() {
  if (!isUnderWay()) return true
  const page = topPage()
  const uncover = showLoading('等待操作完成', { mask: true })
  while (isUnderWay()) await new Promise((resolve) => setTimeout(resolve, 100))
  uncover()
  return !page?.closed
}
