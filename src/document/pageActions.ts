import { pendingWork } from '@/api/pendingWork'
import { emit, goBack, onPageShow, onPageUnload, topPage, type HostPage } from '@/host'
import { leaveField } from '@/utils/taps'
import { underWay } from '@/utils/underWay'
import type { Action } from './kinds'

/**
 * For setup(), what the pages of documents and of designed forms do alike:
 *
 *   act(action, run)  one action at a time for the whole page, after the work that it waits for
 *   leave(ms)         there is nothing more to do here: goes back, at once or after a message
 *
 * Lists hear of each page that has closed.
 */
export function pageActions(page: HostPage, shown: { state: string; running?: Action }) {
  const { isSettled } = pendingWork(page)
  let leaving = 0
  onPageShow(() => shown.state === 'left' && goBackFromHere())
  onPageUnload(() => {
    clearTimeout(leaving)
    emit('refreshList')
  })
  return { act, leave }

  /** The lock opens on every outcome. */
  async function act(action: Action, run: () => unknown) {
    if (shown.running || shown.state === 'left') return
    // not every click comes with a tap, and the browser leaves a field of a page at work only with its next frame
    leaveField()
    shown.running = action
    try {
      const isSave = action === 'draft' || action === 'submit'
      await underWay(async () => {
        if (await isSettled(isSave ? '单据未保存' : undefined)) await run()
      })
    } finally {
      shown.running = undefined
    }
  }

  function leave(ms = 0) {
    shown.state = 'left'
    leaving = window.setTimeout(goBackFromHere, ms)
  }

  /** A page that lies above when the time has come isn't closed in place of this one. */
  function goBackFromHere() {
    clearTimeout(leaving)
    if (topPage() === page) void goBack()
  }
}
