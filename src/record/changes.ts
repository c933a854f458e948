import { askErp } from '@/api/askErp'
import { failureText } from '@/api/send'
import { ask, type HostPage } from '@/host'
import { tellChange } from '@/session/changes'

/** Sends a change of a record. Gives the answer; or nothing after a refusal, which the page tells. */
export async function sendChange<Answer extends object>(
  page: HostPage,
  path: string,
  data: object,
  ownText?: string,
) {
  const outcome = await askErp<Answer | null>({ path, method: 'POST', data })
  if (outcome.end !== 'answered') {
    page.showMsg(failureText(outcome, ownText))
    return undefined
  }
  tellChange()
  return outcome.data ?? {}
}

/** Asks, then removes a record of the entity at that path; true when it is gone. */
export async function removeRecord(page: HostPage, entity: string, F_Id: unknown) {
  let isGone = false
  await ask({
    title: '确定要删除吗？',
    // the question stays, and takes no second tap, until there is an answer
    async onOk() {
      isGone = !!(await sendChange(page, `${entity}/Remove`, { F_Id }, '删除失败'))
    },
  })
  return isGone
}
