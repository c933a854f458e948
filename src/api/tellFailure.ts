import type { HostPage } from '@/host'
import { failureText } from './send'

/** Shows on a page why a request failed. Where the network was lost, `erp` has said so already. */
export const tellFailure = (page: HostPage) => (error?: unknown) => {
  if (!(error as { errMsg?: string } | undefined)?.errMsg) page.showMsg(failureText(error))
}
