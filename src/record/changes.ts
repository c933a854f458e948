import { askErp } from '@/api/askErp'
import type { saveTwice } from '@/api/saveTwice'
import { tellOutcome } from '@/api/tellOutcome'
import { ask, type HostPage } from '@/host'
import { underWay } from '@/utils/underWay'

interface Manner {
  /** What the page says when the server refuses without a word. */
  ownText?: string
  /** For a new record: what `saveTwice` gave for it. */
  sendNew?: ReturnType<typeof saveTwice>
  /** Asked last before it is sent: whether it still can be. The page tells why not. */
  isDue?: () => Promise<boolean>
}

/** Sends a change of a record. Gives the answer, empty without one; nothing after a refusal, which the page tells. */
export async function sendChange<Answer extends object>(
  page: HostPage,
  path: string,
  data: object,
  { ownText, sendNew, isDue }: Manner = {},
) {
  const send = async () =>
    !isDue || (await isDue()) ? askErp<Answer | null>({ path, method: 'POST', data }) : undefined
  const outcome = await (sendNew ? sendNew(send) : send())
  if (!outcome || !tellOutcome(page).isDone(outcome, '', ownText)) return undefined
  // some changes are answered by a text or a number, which may be empty
  return typeof outcome.data === 'object' && outcome.data ? outcome.data : {}
}

/** Asks, then removes a record of the entity at that path; true when it is gone. */
export const removeRecord = (page: HostPage, entity: string, F_Id: unknown) =>
  confirmed(undefined, () => sendRemoval(page, entity, F_Id))

/** Removes a record without the question. */
export const sendRemoval = (page: HostPage, entity: string, F_Id: unknown) =>
  sendChange(page, `${entity}/Remove`, { F_Id }, { ownText: '删除失败' })

/** Asks, then makes a change that gives something once it is done; true then. */
export async function confirmed(title = '确定要删除吗？', change: () => Promise<unknown>) {
  let isDone = false
  await ask({
    title,
    // neither the question nor its page takes a second tap until there is an answer
    async onOk() {
      isDone = !!(await underWay(change))
    },
  })
  return isDone
}

/** The record takes what the server made of it; what was changed since it was sent stays. */
export function takeSaved<R extends object>(record: R, sent: R, saved: Partial<R>) {
  for (const name of Object.keys(saved) as (keyof R)[])
    if (record[name] === sent[name]) record[name] = saved[name]!
}
