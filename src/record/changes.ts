import { askErp } from '@/api/askErp'
import type { saveTwice } from '@/api/saveTwice'
import { tellOutcome } from '@/api/tellOutcome'
import { ask, type HostPage } from '@/host'

interface Manner {
  /** What the page says when the server refuses without a word. */
  ownText?: string
  /** For a new record: what `saveTwice` gave for it. */
  sendNew?: ReturnType<typeof saveTwice>
}

/** Sends a change of a record. Gives the answer; or nothing after a refusal, which the page tells. */
export async function sendChange<Answer extends object>(
  page: HostPage,
  path: string,
  data: object,
  { ownText, sendNew }: Manner = {},
) {
  const send = () => askErp<Answer | null>({ path, method: 'POST', data })
  const outcome = await (sendNew ? sendNew(send) : send())
  return outcome && tellOutcome(page).isDone(outcome, '', ownText) ? (outcome.data ?? {}) : undefined
}

/** Asks, then removes a record of the entity at that path; true when it is gone. */
export async function removeRecord(page: HostPage, entity: string, F_Id: unknown) {
  let isGone = false
  await ask({
    title: '确定要删除吗？',
    // the question stays, and takes no second tap, until there is an answer
    async onOk() {
      isGone = !!(await sendChange(page, `${entity}/Remove`, { F_Id }, { ownText: '删除失败' }))
    },
  })
  return isGone
}
