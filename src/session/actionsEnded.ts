import { showLoading, topPage } from '@/host'
import { isUnderWay } from '@/utils/underWay'

/** All who wait go on in the order in which they began: the login page empties the storage before a login fills it. */
let ending: Promise<void> | undefined

/**
 * For whatever replaces the login or the company, before it does: what is under way ends in the company and under the
 * name in which it began. Until then the page is covered; gives false when the user would rather leave it.
 */
export async function actionsEnded() {
  if (!ending && !isUnderWay()) return true
  const page = topPage()
  const uncover = showLoading('等待操作完成', { mask: true })
  await (ending ??= end())
  uncover()
  return !page?.closed
}

async function end() {
  do await new Promise((resolve) => setTimeout(resolve, 100))
  while (isUnderWay())
  ending = undefined
}
