import { askErp } from '@/api/askErp'
import type { Row } from '@/utils/records'
import { addressOf, type DocumentKind } from './kinds'

/** Asks for a stored document of this kind. */
export function readDocument<Document extends Row>(kind: DocumentKind, id: unknown) {
  const [action, parameter] = kind.read
  return askErp<Document | null>({ path: addressOf(kind, action), query: { [parameter]: id } })
}
