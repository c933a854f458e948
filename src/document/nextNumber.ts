/*
 * Gets a new document's number in one of two ways: a bare word in the kind goes to
 * `getBatchNumber`, while an object names an action that is called on the document's own entity.
 */
import { askErp } from '@/api/askErp'
import { getBatchNumber } from '@/api/proposals'
import type { Row } from '@/utils/records'
import type { DocumentKind } from './kinds'

/** The number for a new document, '' when its kind has none. Rejects when the server refuses. */
export async function nextNumber(kind: DocumentKind, values?: object): Promise<string> {
  const { number } = kind
  if (!number) return ''
  if (typeof number === 'string') return getBatchNumber(number)
  const outcome = await askErp<string | Row | null>({
    path: `api/${number.module ?? kind.module}/${kind.entity}/${number.action}`,
    ...(number.post && { method: 'POST', data: { ...number.post, ...values } }),
  })
  if (outcome.end !== 'answered') throw outcome
  // Without a `field`, as for sales orders, the answer itself is the number.
  const answer = number.field ? (outcome.data as Row | null)?.[number.field] : outcome.data
  return typeof answer === 'string' ? answer : ''
}
