import Tool from '@/common/tool'
import { storage } from '@/platform'
import type { Row } from '@/store'
import type { DocumentKind } from './kinds'

/**
 * Opens the page of a document by a row that names it, as a list or an approval has it; `open` may go there in
 * another way. Without a row it is a new one.
 */
export function openDocument(kind: DocumentKind, row?: Row, open: typeof Tool.toPage = Tool.toPage) {
  const { page, prefix, idIn, handOff } = kind
  // a row may stand for one line: then its own id isn't the document's
  const id = row && (row[`${prefix}Id`] ?? row[`${prefix}_Id`] ?? row.F_Id ?? row.rowId)
  if (handOff) {
    const named = { ...row, [`${prefix}Id`]: id }
    if (row) storage.set(handOff.key, JSON.stringify(handOff.list ? { arr: [named] } : named))
    else storage.remove(handOff.key)
  }
  return open(page, idIn && id ? { [idIn]: id } : undefined)
}
