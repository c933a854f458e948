import { cache } from '@/session/cache'
import { watchSession } from '@/session/toLogin'
import type { Base } from './addresses'
import { askServer, tellsOver } from './askErp'
import { send, sessionHeaders, type Envelope, type Headers, type Outcome } from './send'

// The operations of the tool class: each is a row that says where it asks and what its caller gets.

interface Row {
  base: Base
  method?: 'GET' | 'POST'
  headers?: () => Headers
}

/** A failure is a text, a record or nothing: `failureText` turns any of them into words. */
type Failed = (failure?: unknown, envelope?: Envelope) => void

interface CallbackRow extends Row {
  /** What the failure callback gets when the server refused. */
  refused: (refusal: Extract<Outcome<unknown>, { end: 'refused' }>) => Parameters<Failed>
  /** The failure callback also learns why there was no answer. */
  tellsReason?: true
  /** A refused session is no matter here. */
  endsSession?: true
}

function withCallbacks(row: CallbackRow) {
  const { base, method, headers = sessionHeaders, refused } = row
  return async <T = unknown>(
    path: string,
    data?: unknown,
    success?: (data: T) => void,
    failure?: Failed,
    ownHeaders = headers(),
  ) => {
    const outcome = await (row.endsSession ? send : askServer)<T>({
      base,
      path,
      method,
      data,
      headers: ownHeaders,
    })
    if (outcome.end === 'answered') success?.(outcome.data)
    else if (outcome.end === 'unreachable') failure?.(row.tellsReason && { errMsg: outcome.errMsg })
    else failure?.(...refused(outcome))
  }
}

interface PromiseRow extends Row {
  /** It isn't the ERP's session that is refused, but that of the user center; only its words say so. */
  session?: 'loginToken'
  /** Rejects with the envelope when the server refused; else gives `Data`, whatever the server says. */
  rejects?: true
}

function withPromise({ base, method, headers = sessionHeaders, session, rejects }: PromiseRow) {
  return async <T = unknown>(path: string, data?: unknown, ownHeaders = headers()): Promise<T> => {
    const refuseSession = session && watchSession(session)
    const outcome = await (session ? send : askServer)<T>({ base, path, method, data, headers: ownHeaders })
    if (outcome.end === 'unreachable') throw { message: '网络超时' }
    if (outcome.end === 'refused') {
      if (refuseSession && tellsOver(outcome)) refuseSession()
      if (rejects) throw outcome.envelope
    }
    return outcome.envelope?.Data as T
  }
}

const token = (key: 'uToken' | 'loginToken') => cache.get(key) ?? ''

/** The headers of a request that the user center answers only to a user of its own. */
export const centerHeaders = (): Headers => ({
  Authorization: token('loginToken'),
  Requestorigin: 2,
  Token: token('loginToken'),
})

const logOut = withCallbacks({ base: 'server', refused: ({ envelope }) => [envelope], endsSession: true })

const centerRow: PromiseRow = { base: 'center', headers: centerHeaders, session: 'loginToken' }

/** `getuCenter`, but it rejects with the envelope when the server refused. */
export const askCenter = withPromise({ ...centerRow, rejects: true })

export const operations = {
  getd: withCallbacks({ base: 'erp', refused: ({ envelope }) => [envelope?.Data || envelope] }),
  postApi: withCallbacks({
    base: 'erp',
    method: 'POST',
    refused: ({ envelope }) => [envelope?.Message, envelope],
  }),
  getServer: withCallbacks({ base: 'server', refused: ({ envelope }) => [envelope?.Message, envelope] }),
  post: withCallbacks({ base: 'server', method: 'POST', refused: ({ envelope }) => [envelope?.Message] }),
  getNew: withCallbacks({
    base: 'server',
    headers: () => ({ ...sessionHeaders(), Token: token('uToken') }),
    refused: ({ envelope }) => [envelope],
  }),
  getCenter: withCallbacks({
    base: 'uCenter',
    headers: () => ({}),
    refused: ({ status, envelope }) => [{ statusCode: status, data: envelope }],
    tellsReason: true,
  }),
  loginOut: (success?: (done: true) => void, failure?: Failed, headers?: Headers) =>
    logOut('api/User/Logout', { token: token('uToken') }, () => success?.(true), failure, headers),

  getdAsync: withPromise({ base: 'erp' }),
  getduHost: withPromise({ base: 'uHost' }),
  postAsync: withPromise({ base: 'erp', method: 'POST' }),
  getuCenter: withPromise(centerRow),
  postuCenter: withPromise({
    base: 'center',
    method: 'POST',
    headers: () => ({ Requestorigin: 2 }),
    session: 'loginToken',
    rejects: true,
  }),

  /** Gives [why there was no answer, or nothing; the answer], which its caller reads itself. */
  async serverRequest<T = unknown>(path: string, method?: string, data: unknown = {}) {
    const outcome = await send<T>({ base: 'server', path, method: method?.toUpperCase() as 'GET', data })
    if (outcome.end === 'unreachable') return [{ errMsg: outcome.errMsg }, undefined] as const
    return [undefined, { statusCode: outcome.status, data: outcome.envelope }] as const
  },
}
