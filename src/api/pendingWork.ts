import { toast, type HostPage } from '@/host'
import { failureText } from './send'

const works = new WeakMap<HostPage, ReturnType<typeof workOf>>()

/**
 * Work that belongs to the record of a page, such as files on their way, or lines that are being made: its actions wait
 * for it. All parts of the page share it.
 */
export function pendingWork(page: HostPage) {
  const work = works.get(page) ?? workOf(page)
  works.set(page, work)
  return work
}

function workOf(page: HostPage) {
  let pending: Promise<unknown> | undefined
  const failures: string[] = []
  return { hold, isSettled }

  /** Work fails by rejecting with the reason. */
  function hold(work: Promise<unknown>) {
    const ended = work.catch((reason: unknown) => failures.push(failureText(reason)))
    pending = Promise.all([pending, ended])
  }

  /**
   * Waits; gives whether an action may go on: not without what has failed meanwhile, nor when the page was left, unless
   * it `outlives` the page. Else the page says why, and what is `undone`.
   */
  async function isSettled(undone = '操作未执行', outlives = false) {
    const isLeft = () => page.closed && !outlives
    const before = failures.length
    await pending
    const failure = failures[before]
    if (isLeft()) toast(`已离开页面，${undone}`)
    else if (failure !== undefined) page.showMsg(`${failure}，${undone}`)
    return failure === undefined && !isLeft()
  }
}
