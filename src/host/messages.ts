import { computed, shallowReactive, watch } from 'vue'
import { surely, underWay } from '@/utils/underWay'
import { cover, lastCover } from './covers'
import { top, topPage, type HostPage } from './page'

// What the host shows above all pages. Messages.vue draws it.

export const toastState = shallowReactive({
  show: false,
  text: '',
  icon: 'none' as 'none' | 'success' | 'error',
  mask: false,
  /** Tells what was open as it was told, by `lastCover`: it lies above that. */
  over: 0,
})
let toastEnd: ReturnType<typeof setTimeout>
let outcome = { text: '', until: 0 }

/**
 * A short message; a newer one takes its place, for its whole time also when it says the same. Long texts take longer to
 * read.
 */
export function toast(
  text: string,
  {
    icon = 'none' as (typeof toastState)['icon'],
    ms = Math.min(Math.max(2000, text.length * 100), 8000),
    mask = false,
    /** How something has ended that the user has left: a newer message stands below it. */
    isOutcome = false,
  } = {},
) {
  const left = outcome.until - performance.now()
  if (left > 0 && outcome.text !== text) {
    text = outcome.text.includes(text) ? outcome.text : `${outcome.text}\n${text}`
    icon = 'none'
    if (!mask) ms = Math.max(ms, left)
  }
  if (isOutcome) outcome = { text, until: performance.now() + ms }
  // only the one that has locked the page can unlock it
  const over = toastState.show && toastState.mask ? toastState.over : lastCover()
  Object.assign(toastState, { show: true, text, icon, mask, over })
  clearTimeout(toastEnd)
  toastEnd = setTimeout(() => (toastState.show = false), ms)
}

interface Loading {
  text: string
  mask: boolean
  page?: HostPage
}
const loadings = shallowReactive<Loading[]>([])

/** What is drawn of them: those of the page on top, while nothing is asked. The last text stays as it fades. */
export const loadingState = computed<{ show: boolean; text: string; mask: boolean }>((last) => {
  const shown = questions.some(({ show }) => show) ? [] : loadings.filter(({ page }) => page === top.value)
  const text = shown.at(-1)?.text ?? last?.text ?? ''
  return { show: !!shown.length, text, mask: shown.some(({ mask }) => mask) }
})

/**
 * Tells on the page on top that something is on its way there, until the function that it gives is called: nothing else
 * ends it. With `mask` the page takes no taps meanwhile, but for the ways out.
 */
export function showLoading(text = '', { mask = false, page = topPage() } = {}) {
  const own: Loading = { text, mask, page }
  loadings.push(own)
  return function hideLoading() {
    if (loadings.includes(own)) loadings.splice(loadings.indexOf(own), 1)
  }
}

/**
 * Covers the page with a text until the work has ended, however it ends. What the work asks the user lies free. Who begins
 * after a wait names his page, since another one may be on top by then.
 */
export async function whileCovered<T>(text: string, work: () => T, page = topPage()): Promise<Awaited<T>> {
  const uncover = showLoading(text, { mask: true, page })
  try {
    return await underWay(work)
  } finally {
    uncover()
  }
}

export interface Question {
  id: number
  show: boolean
  title: string
  text: string
  ok: string
  /** '' leaves the second button out. */
  cancel: string
  /** The input field, of questions that have one. */
  field?: { text: string; placeholder: string }
  /** False, or a promise of it, keeps the question open. */
  onOk?: (text: string) => unknown
  /** Without `ok` the user has gone back. */
  answer(ok?: boolean): Promise<void>
}
export const questions = shallowReactive<Question[]>([])
let lastId = 0

/**
 * Ends when `onOk` has: whoever doesn't wait for that hides the question, but what is sent is sent, and the page takes
 * no taps until then, but for the ways out.
 */
function put(question: Omit<Question, 'id' | 'show' | 'answer'>) {
  const page = top.value
  let isBusy = false
  let unlock = () => {}
  const answered = new Promise<boolean | undefined>((resolve) => {
    const open = shallowReactive<Question>({ ...question, id: ++lastId, show: true, answer })
    const uncover = cover(() => void answer())
    // it never lies over another page than the one that asked
    const stop = watch(top, () => void answer(), { flush: 'sync' })
    questions.push(open)

    async function answer(ok?: boolean) {
      // the second half of a double tap
      if (!open.show || (isBusy && ok)) return
      if (isBusy) unlock = showLoading('', { mask: true, page })
      const isDone = ok && (await isTaken())
      if (ok && !isDone && open.show) return
      hide()
      if (!isBusy) resolve(isDone)
    }

    async function isTaken() {
      isBusy = true
      try {
        return (await open.onOk?.(open.field?.text ?? '')) !== false
      } catch (error) {
        reportError(error)
        return false
      } finally {
        isBusy = false
        unlock()
      }
    }

    function hide() {
      uncover()
      stop()
      open.show = false
    }
  })
  return surely(answered)
}

/** A choice between two buttons; true for the OK button, nothing when the user goes back without a choice. */
export const askEither = ({
  title = '',
  text = '',
  ok = '确定',
  cancel = '取消',
  onOk = undefined as Question['onOk'],
}) => put({ title, text, ok, cancel, onOk })

/** A dialog with one or two buttons; true for the OK button. */
export const ask = async (question: Parameters<typeof askEither>[0]) => !!(await askEither(question))

/** A plain alert. */
export const tell = async (text: string, title = '') => {
  await ask({ title, text, cancel: '' })
}

/** A dialog with one multi-line field; gives its text, or nothing when cancelled. */
export async function askText({
  title = '',
  placeholder = '',
  text = '',
  ok = '确定',
  cancel = '取消',
  onOk = undefined as Question['onOk'],
  /** Gets the text also when the question was cancelled. */
  typed = undefined as ((text: string) => void) | undefined,
}) {
  const field = shallowReactive({ text, placeholder })
  const isOk = await put({ title, text: '', ok, cancel, field, onOk })
  typed?.(field.text)
  return isOk ? field.text : undefined
}
