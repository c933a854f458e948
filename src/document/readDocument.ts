import { askErp, isRefusal } from '@/api/askErp'
import { ownFields } from '@/lines/renameRow'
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

/**
 * Rows of a list say less than the documents that they are lines of. Gives for each its document, and of its stored line
 * what a new one keeps; neither where the server refuses to show them: then the row is used as it is.
 */
export async function storedLines(
  kind: DocumentKind,
  rows: readonly Row[],
  /** The field by which a row names its line. */
  named = `${kind.prefix}EntryId`,
): Promise<{ document?: Row; line?: Row }[]> {
  const idOf = (row: Row) => row[`${kind.prefix}Id`]
  const ids = [...new Set(rows.map(idOf).filter(Boolean))]
  const documents = await Promise.all(ids.map((id) => readSource(kind, id)))
  return rows.map((row) => {
    const document = documents[ids.indexOf(idOf(row))] ?? undefined
    const lines = document?.Details as Row[] | null | undefined
    const line = lines?.find(({ F_Id }) => F_Id === row[named])
    return { document, line: line && ownFields(line, `${kind.prefix}Entry`) }
  })
}
