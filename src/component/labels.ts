import { nextTick, shallowReactive } from 'vue'
import { isRefusal } from '@/api/askErp'
import { failureText } from '@/api/send'
import { toast, type HostPage } from '@/host'

/**
 * What becomes of a label. Rejects with the reason, as a text or as the outcome of a request, where it is refused:
 * then it is gone. With `notNow` it waits until the page calls `resume`, and those behind it go first.
 */
export type TakeLabel = (label: string) => unknown
export const notNow = Symbol()

interface Label {
  text: string
  /** Hears whether the label was taken. */
  done?: (isTaken: boolean) => void
  isLater?: boolean
  /** Another label came shortly before. */
  follows?: boolean
}

/** Told together while they show: the next label would take what is said of the last one off the screen. */
let told: string[] = []
let shownUntil = 0
/** What has become of a label, by its name where the user can't know which one is meant. */
function tellLabel(label: string, text: string, icon?: 'success' | 'error', isNamed = false) {
  if (Date.now() > shownUntil) told = []
  const line = `${label}：${text}`
  told = [...told.filter((one) => one !== line).slice(1 - mostTold), line]
  const ms = (icon ? 1500 : 2000) + 500 * (told.length - 1)
  shownUntil = Date.now() + ms
  if (isNamed || told.length > 1) toast(told.join('\n'), { ms })
  else toast(text, { ms, ...(icon && { icon }) })
}
/** So many labels are told together: a small screen has no room for more. */
const mostTold = 12

/** Labels that come within so many ms are scanned one after the other. */
const shortly = 3000

function queue() {
  const waiting = shallowReactive<Label[]>([])
  const takers = shallowReactive<TakeLabel[]>([])
  const labels = shallowReactive({
    /** What is typed of the next label. */
    text: '',
    waiting,
    /** The box on the page, and those of the popups over it. The last one takes a label when its turn comes. */
    takers,
    isAtWork: false,
    /** The first label got no answer. */
    isStuck: false,
    enter,
    work,
    resume,
    tell,
  })
  let lastEntry = -Infinity
  let resumed = 0
  let atWork: Label
  return labels

  function enter(text = labels.text, done?: Label['done']) {
    labels.text = ''
    if (text.trim()) {
      waiting.push({ text: text.trim(), done, follows: performance.now() - lastEntry < shortly })
      lastEntry = performance.now()
    }
    void work()
  }

  /** What has become of the label at work. */
  function tell(text: string, icon?: 'success' | 'error') {
    const isOneOfMany = !!atWork.follows || waiting.length > 1
    // one that was put off isn't the last thing that its user has done
    const isNamed = isOneOfMany || atWork.isLater !== undefined
    tellLabel(atWork.text, text, icon, isNamed && icon !== 'success')
  }

  async function work() {
    if (labels.isAtWork) return
    labels.isAtWork = true
    labels.isStuck = false
    for (let label = next(); label && !labels.isStuck; label = next()) {
      const isTaken = await take(label)
      if (isTaken !== undefined && waiting.includes(label)) {
        waiting.splice(waiting.indexOf(label), 1)
        label.done?.(isTaken)
      }
      // a popup that it has opened or closed counts for the next one
      await nextTick()
    }
    labels.isAtWork = false
  }

  function next() {
    return waiting.find(({ isLater }) => !isLater)
  }

  function resume() {
    resumed++
    for (const label of waiting) label.isLater = false
    void work()
  }

  /** Gives whether the label was taken; nothing for one that stays. */
  async function take(label: Label) {
    atWork = label
    const before = resumed
    try {
      await takers.at(-1)?.(label.text)
      return true
    } catch (reason) {
      // its time may have come while it was put off
      if (reason === notNow) return void (label.isLater = before === resumed)
      tell(failureText(reason))
      // anything else may be made up for
      labels.isStuck = !isRefusal(reason)
      return labels.isStuck ? undefined : false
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
