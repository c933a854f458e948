import type { PickedFile } from '@/platform'
import { watchSession } from '@/session/toLogin'
import type { Row } from '@/utils/records'
import {
  rowsIn,
  send,
  sendFile,
  type Headers,
  type Outcome,
  type PagedList,
  type Question,
  type Values,
} from './send'

/** The words by which a server says that the session is over. */
export const isOver = (words: unknown) => words === 'Token过期！' || words === '授权失败！'

/** Whether a refusal has these words: they come with any status, and in either field. */
export const tellsOver = ({ envelope }: Extract<Outcome<unknown>, { end: 'refused' }>) =>
  isOver(envelope?.Message) || isOver(envelope?.Data)

/** Whether a refusal means that the session is over. */
export const sessionRefused = (outcome: Outcome<unknown>) =>
  outcome.end === 'refused' && (outcome.status === 401 || tellsOver(outcome))

/**
 * Whether what a request was rejected with, a text or its outcome, is the server's own word on what was asked. No answer is
 * none, nor is a refused session.
 */
export function isRefusal(reason: unknown) {
  if (typeof reason === 'string') return !isOver(reason)
  const outcome = reason as Outcome<unknown> | undefined
  return outcome?.end === 'refused' && !!outcome.envelope && !sessionRefused(outcome)
}

/**
 * Gives the outcome itself; a refused session leads to the login page. What the videos' server refuses says nothing of
 * the login on the others.
 */
export const askServer = <T = unknown>(question: Question) => watched(question.base, () => send<T>(question))

async function watched<T>(base: Question['base'], asked: () => Promise<Outcome<T>>) {
  const refuseSession = watchSession()
  const outcome = await asked()
  if (base !== 'uHost' && sessionRefused(outcome)) refuseSession()
  return outcome
}

export const askErp = <T = unknown>(question: Omit<Question, 'base'>) =>
  askServer<T>({ ...question, base: 'erp' })

/** The same for a picked file. */
export const askWithFile = <T = unknown>(
  question: Parameters<typeof sendFile>[0],
  file: PickedFile,
  field?: string,
) => watched(question.base, () => sendFile<T>(question, file, field))

/** For what is only read: gives `Data`, and throws any other outcome. */
export async function readErp<T = unknown>(path: string, query?: Values, headers?: Headers): Promise<T> {
  const outcome = await askErp<T>({ path, query, headers })
  if (outcome.end !== 'answered') throw outcome
  return outcome.data
}

/** The same for the rows of a list, all of which come at once. */
export const readList = <T = Row>(path: string, query?: Values): Promise<T[]> =>
  readErp<PagedList<T> | T[] | null>(path, query).then(rowsIn<T>)
