import Tool from '@/common/tool'
import type { Query } from '@/host'
import { storage } from '@/platform'
import type { Path } from '@/routes'
import type { Row } from '@/store'
import type { DocumentKind } from './kinds'

/** Goes to a page, by `toPage` or in another way. */
export type OpenPage = (page: Path, query?: Query) => Promise<boolean>

/** The field that names a document in the rows of lists. */
export const idField = ({ prefix, namedBy }: DocumentKind) => namedBy ?? `${prefix}Id`

/**
 * Opens the page of a document by a row that names it, as a list or an approval has it; `open` may go there in
 * another way. Without a row it is a new one.
 */
export function openDocument(kind: DocumentKind, row?: Row, open: OpenPage = Tool.toPage) {
  const { page, prefix, idIn, handOff } = kind
  const field = idField(kind)
  // a row may stand for one line: then its own id isn't the document's
  const id = row && (row[field] ?? row[`${prefix}_Id`] ?? row.F_Id ?? row.rowId)
  if (handOff) {
    const named = { ...row, [field]: id }
    if (row) storage.set(handOff.key, JSON.stringify(handOff.list ? { arr: [named] } : named))
    else storage.remove(handOff.key)
  }
  return open(page, idIn && id ? { [idIn]: String(id) } : undefined)
}
