import { askErp, isRefusal } from '@/api/askErp'
import type { Row } from '@/utils/records'
import { addressOf, type DocumentKind } from './kinds'

/** Asks for a stored document of this kind. */
export function readDocument<Document extends Row>(kind: DocumentKind, id: unknown) {
  const [action, parameter] = kind.read
  return askErp<Document | null>({ path: addressOf(kind, action), query: { [parameter]: id } })
}

/** For what a document is made from: nothing where the server refuses to show it. Throws what is no answer. */
export async function readSource(kind: DocumentKind, id: unknown): Promise<Row | null | undefined> {
  const outcome = await readDocument(kind, id)
  if (outcome.end === 'answered') return outcome.data
  if (isRefusal(outcome)) return undefined
  throw outcome
}
