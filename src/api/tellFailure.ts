import type { HostPage } from '@/host'
import { failureText } from './send'

/** Shows on a page why a request failed. Where `erp` has lost the network, it has said so already; others give the outcome. */
export const tellFailure = (page: HostPage) => (error?: unknown) => {
  const { errMsg, end } = (error ?? {}) as { errMsg?: string; end?: string }
  if (!errMsg || end) page.showMsg(failureText(error))
}
