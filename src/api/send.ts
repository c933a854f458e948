import { files, http, withQuery, type HttpAnswer, type PickedFile } from '@/platform'
import { cache } from '@/session/cache'
import { foreignText, isForeign } from '@/session/ownLogin'
import { dataparse } from '@/utils/text'
import { surely, underWay } from '@/utils/underWay'
import { baseAddress, type Base } from './addresses'

/** The body of every answer of both servers. */
export interface Envelope<T = unknown> {
  Succeed?: boolean
  Data?: T
  /** Why it failed. */
  Message?: string
  Status?: number | string
}

/** The `Data` of a list that is read page by page. */
export interface PagedList<T> {
  list: T[]
  pagination: { PageIndex: number; PageSize: number; Total: number }
}

/** The rows of a list, which some answers bare, and as null where there are none. */
export const rowsIn = <T>(answer: T[] | { list?: T[] | null } | null | undefined): T[] =>
  (Array.isArray(answer) ? answer : answer?.list) ?? []

/** A page of a list, which has rows or none. */
export const withRows = <T>(answer: PagedList<T> | null): PagedList<T> =>
  ({ ...answer, list: rowsIn(answer) }) as PagedList<T>

export type Values = Record<string, unknown>
export type Headers = Record<string, string | number>

export interface Question {
  /** Missing: the path is a whole address. */
  base?: Base
  path: string
  /** Each value is encoded once. */
  query?: Values
  method?: 'GET' | 'POST'
  /** More of the query of a GET, the body of a POST. */
  data?: unknown
  /** In place of the session's. */
  headers?: Headers
}

/** How a request ends; a refusal has no envelope when the body was something else, such as an error page. */
export type Outcome<T> =
  | { end: 'answered'; status: number; envelope: Envelope<T>; data: T }
  | { end: 'refused'; status: number; envelope?: Envelope }
  | { end: 'unreachable'; errMsg: string }

/**
 * Only a refusal in the server's own words, or of the session, says that nothing was done: any other answer may have been
 * lost.
 */
export const mayBeDone = (outcome: Outcome<unknown>) =>
  outcome.end !== 'refused' || (!outcome.envelope && outcome.status !== 401)

export const sessionHeaders = (): Headers => ({
  Authorization: cache.get('uToken') ?? '',
  Requestorigin: 2,
})

/** Asks one of the servers. Never throws. */
export const send = <T = unknown>(question: Question): Promise<Outcome<T>> =>
  inOwnBook(question, () => exchange<T>(question))

async function exchange<T>(question: Question): Promise<Outcome<T>> {
  const { method = 'GET', data, headers = sessionHeaders() } = question
  const request = { method, url: addressOf(question), data, headers }
  return outcomeOf(await http.request(request).catch(clientFailed))
}

/** Sends a picked file, in the field `file` unless told otherwise. Never throws. */
export const sendFile = <T = unknown>(
  question: Pick<Question, 'base' | 'path' | 'query'>,
  file: PickedFile,
  field?: string,
): Promise<Outcome<T>> =>
  inOwnBook({ ...question, method: 'POST' }, async () => {
    const request = { url: addressOf(question), file, field, headers: sessionHeaders() }
    const answer = await files.upload(request).catch(clientFailed)
    return outcomeOf(answer.errMsg === undefined ? { ...answer, data: dataparse(answer.data) } : answer)
  })

// The ERP server keeps by itself on which account book a token works. A change to another one that fails may leave it
// there, and the next document would land in the wrong company. The windows of a browser share the token: what one of
// them writes and a change that another one makes wait for each other.
/** The change that runs here: its own requests have these headers, and all others wait until it is done, or not. */
let move: { headers: Headers; done: Promise<boolean> } | undefined
let returning: Promise<Outcome<never> | undefined> | undefined

/** Older browsers, and addresses without https, have no locks between windows. */
const locked = <T>(mode: LockMode, run: () => Promise<T>): Promise<T> =>
  (navigator.locks as LockManager | undefined)?.request('varnolt:book', { mode }, run) ?? run()

/** Asks the ERP server where it works on the account book that this window shows; else tells why it isn't asked. */
const inOwnBook = <T>(question: Question, run: () => Promise<Outcome<T>>) => surely(askInBook(question, run))

async function askInBook<T>(
  { base, method, headers }: Question,
  run: () => Promise<Outcome<T>>,
): Promise<Outcome<T>> {
  if (base !== 'erp' || (move && headers === move.headers)) return run()
  // what was asked in the last company isn't meant for the next one
  if (move && (await move.done)) return refusal('企业已更换，操作未执行')
  const ask = async () => (isForeign() ? refusal(foreignText) : run())
  if (method !== 'POST' && !isAway()) return ask()
  return underWay(() => locked('shared', async () => (isAway() && (await returnToBook())) || ask()))
}

const refusal = (Message: string): Outcome<never> => ({
  end: 'refused',
  status: 0,
  envelope: { Succeed: false, Message },
})

/**
 * Runs a change to another account book, which gives whether the new one is stored. If not, the server goes back to
 * the old one before it is asked anything else, even when the network is lost now or the app gets closed.
 */
export async function leaveBook(change: (headers: Headers) => Promise<boolean>) {
  if (move) return false
  const headers = sessionHeaders()
  const done = locked('exclusive', async () => {
    await returning
    cache.set('leftBook', cache.get('uToken') ?? '')
    const done = await change(headers)
    if (done) cache.remove('leftBook')
    else await returnToBook()
    return done
  })
  move = { headers, done: done.catch(() => false) }
  return surely(done).finally(() => (move = undefined))
}

function isAway() {
  const left = cache.get('leftBook')
  return !!left && left === cache.get('uToken')
}

/** Gives why the server doesn't go back; nothing when it has. */
const returnToBook = () => (returning ??= enterStoredBook().finally(() => (returning = undefined)))

async function enterStoredBook() {
  const { UserBook } = cache.get('userInfo') ?? {}
  const path = 'api/SystemManager/User/GetUserInfo'
  const outcome = UserBook ? await exchange<never>({ base: 'erp', path, query: { UserBook } }) : undefined
  if (outcome && outcome.end !== 'answered') return outcome
  cache.remove('leftBook')
}

const addressOf = ({ base, path, query }: Question) =>
  withQuery(base ? baseAddress(base) + path : path, query)

function outcomeOf<T>(answer: HttpAnswer): Outcome<T> {
  if (answer.errMsg !== undefined) return { end: 'unreachable', errMsg: answer.errMsg }
  const { statusCode: status, data: body } = answer
  const envelope: Envelope<T> | undefined = typeof body === 'object' && body ? body : undefined
  return envelope?.Succeed === true
    ? { end: 'answered', status, envelope, data: envelope.Data as T }
    : { end: 'refused', status, envelope }
}

const clientFailed = (error: unknown) => ({ errMsg: String(error) }) satisfies HttpAnswer

/** The text to show for any failure that an operation reports: the server's words, else the page's own. */
export function failureText(failure?: unknown, ownText = ''): string {
  return wordsOf(failure) || ownText || '网络超时'
}

export function wordsOf(failure: unknown): string {
  if (typeof failure === 'string') return failure.trim()
  if (typeof failure !== 'object' || !failure) return ''
  const { Message, Data, data, envelope } = failure as Envelope & { data?: unknown; envelope?: unknown }
  // some answers carry their envelope inside, some their words in `Data`
  return wordsOf(Message) || (typeof Data === 'string' ? Data.trim() : '') || wordsOf(data ?? envelope)
}
