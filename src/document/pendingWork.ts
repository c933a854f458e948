import { toast, type HostPage } from '@/host'

/** Work that belongs to the record of a page, such as files on their way: its actions wait for it. */
export function pendingWork(page: HostPage) {
  let pending: Promise<unknown> | undefined
  let failures = 0
  return { hold, isSettled }

  /** Work fails by rejecting, or by giving false. */
  function hold(work: Promise<unknown>) {
    const failed = work.then(
      (result) => result === false,
      () => true,
    )
    pending = Promise.all([pending, failed.then((isSo) => isSo && failures++)])
  }

  /** Waits; gives whether an action may go on: not without what has failed meanwhile, nor when the page was left. */
  async function isSettled() {
    const before = failures
    await pending
    if (page.closed) toast('已离开页面，操作未执行')
    return failures === before && !page.closed
  }
}
