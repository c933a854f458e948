import { watchSession } from '@/session/toLogin'
import { sessionRefused } from './client'
import { send, type Outcome, type Question } from './send'

/** Asks the ERP server and gives the outcome itself; a refused session leads to the login page. */
export async function askErp<T = unknown>(question: Omit<Question, 'base'>): Promise<Outcome<T>> {
  const refuseSession = watchSession()
  const outcome = await send<T>({ ...question, base: 'erp' })
  if (outcome.end === 'refused' && sessionRefused(outcome)) refuseSession()
  return outcome
}
