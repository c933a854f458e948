import { toast, type HostPage } from '@/host'
import { isOver } from './askErp'
import { failureText } from './send'
import { tellOutcome } from './tellOutcome'

const works = new WeakMap<HostPage, ReturnType<typeof workOf>>()

/**
 * Work that belongs to the record of a page, such as files on their way, or lines that are being made: its actions wait
 * for it, and try again first what got no answer. All parts of the page share it.
 */
export function pendingWork(page: HostPage) {
  const work = works.get(page) ?? workOf(page)
  works.set(page, work)
  return work
}

function workOf(page: HostPage) {
  let pending: Promise<unknown> | undefined
  const failures: string[] = []
  const repeats = new Set<() => Promise<unknown>>()
  return { hold, repeat, isSettled }

  /** Work fails by rejecting with the reason. */
  function hold(work: Promise<unknown>) {
    const ended = work.catch((reason: unknown) => failures.push(failureText(reason)))
    pending = Promise.all([pending, ended])
  }

  /** For what may be left to do, such as files that got no answer: each action does it first. Gives what ends that. */
  function repeat(work: () => Promise<unknown>) {
    repeats.add(work)
    return () => void repeats.delete(work)
  }

  /**
   * Waits; gives whether an action may go on: not without what has failed meanwhile, nor when the page was left, unless
   * it `outlives` the page. Else the page says why, and what is `undone`.
   */
  async function isSettled(undone = '操作未执行', outlives = false) {
    const isLeft = () => page.closed && !outlives
    const before = failures.length
    if (!outlives) for (const work of repeats) hold(work())
    await pending
    const failure = failures[before]
    if (isLeft()) toast(`已离开页面，${undone}`, { isOutcome: true })
    else if (failure !== undefined)
      tellOutcome(page).tellFault(`${isOver(failure) ? '登录已失效' : failure}，${undone}`)
    return failure === undefined && !isLeft()
  }
}
