import { ask, toast, type HostPage } from '@/host'
import { underWay } from '@/utils/underWay'
import { mayBeDone, type Outcome } from './send'

const question = {
  title: '可能已经保存',
  text: '上次保存没有收到服务器的完整答复。请先到列表中核对，以免重复。仍要再保存一次吗？',
  ok: '再次保存',
}

/**
 * For whatever posts a new record: once an answer was lost, or an addition was accepted without naming the record, the
 * server may have it all the same, and the user is asked before it is sent again. Each new record begins with one of
 * its own:
 *
 *   let post = saveTwice()
 *   const outcome = await post(() => askErp({ … }))  // nothing when the user would rather look first
 *   if (outcome?.end === 'answered') post = saveTwice()  // where the page goes on with the next one
 *
 * Where something is waited for before, its user may have left the `page` by then: nothing is sent, and he is told why.
 */
export function saveTwice(page?: HostPage) {
  let mayExist = false
  /** `send` may find that nothing can be sent, and gives nothing then. */
  return <Sent extends Outcome<unknown>>(send: () => Promise<Sent | undefined>) =>
    underWay(async () => {
      if (mayExist && !(await isMeant())) return
      const outcome = await send()
      mayExist ||= !!outcome && mayBeDone(outcome)
      return outcome
    })

  function isMeant() {
    if (!page?.closed) return ask(question)
    toast(`${page.title}：${question.title}，请到列表中核对`, { isOutcome: true })
    return false
  }
}
