import { nextTick, shallowReactive } from 'vue'
import { failureText, type Outcome } from '@/api/send'
import { toast, type HostPage } from '@/host'

/**
 * What becomes of a label. Rejects with the reason, as a text or as the outcome of a request, where it is refused:
 * then it is gone.
 */
export type TakeLabel = (label: string) => unknown

interface Label {
  text: string
  /** Hears whether it was taken. */
  done?: (isTaken: boolean) => void
}

/** Told together while they show: the next label would take the reason of the last one off the screen. */
let told: string[] = []
let shownUntil = 0
function tell(label: string, reason: string) {
  if (Date.now() > shownUntil) told = []
  const line = `${label}：${reason}`
  told = [...told.filter((one) => one !== line).slice(-4), line]
  const ms = 2000 + 500 * (told.length - 1)
  shownUntil = Date.now() + ms
  toast(told.length > 1 ? told.join('\n') : reason, { ms })
}

/** Anything else may be made up for. */
const isRefusal = (reason: unknown) =>
  typeof reason === 'string' ||
  !!(reason as Extract<Outcome<unknown>, { end: 'refused' }> | undefined)?.envelope

function queue() {
  const waiting = shallowReactive<Label[]>([])
  const takers = shallowReactive<TakeLabel[]>([])
  const labels = shallowReactive({
    /** What is typed of the next one. */
    text: '',
    waiting,
    /** The box on the page, and those of the popups over it. The last one takes a label when its turn comes. */
    takers,
    isAtWork: false,
    /** The first one got no answer. */
    isStuck: false,
    enter,
    work,
  })
  return labels

  function enter(text = labels.text, done?: Label['done']) {
    labels.text = ''
    if (text.trim()) waiting.push({ text: text.trim(), done })
    void work()
  }

  async function work() {
    if (labels.isAtWork) return
    labels.isAtWork = true
    labels.isStuck = false
    while (waiting.length && !labels.isStuck) {
      const isTaken = await take(waiting[0]!.text)
      if (!labels.isStuck) waiting.shift()?.done?.(isTaken)
      // a popup that it has opened or closed counts for the next one
      await nextTick()
    }
    labels.isAtWork = false
  }

  async function take(text: string) {
    try {
      await takers.at(-1)?.(text)
      return true
    } catch (reason) {
      tell(text, failureText(reason))
      labels.isStuck = !isRefusal(reason)
      return false
    }
  }
}

const queues = new WeakMap<HostPage, ReturnType<typeof queue>>()

/** The labels of a page, in one queue for all boxes that take them. */
export function labelsOf(page: HostPage) {
  const labels = queues.get(page) ?? queue()
  queues.set(page, labels)
  return labels
}
