import { ownFields } from '@/lines/renameRow'
import type { Row } from '@/utils/records'
import type { DocumentKind } from './kinds'
import { readSource } from './readDocument'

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
  const ids = [...new Set(rows.filter((row) => row[named]).map(idOf))]
  const documents = await Promise.all(ids.map((id) => readSource(kind, id)))
  return rows.map((row) => {
    const document = documents[ids.indexOf(idOf(row))] ?? undefined
    const lines = document?.Details as Row[] | null | undefined
    const line = lines?.find(({ F_Id }) => F_Id === row[named])
    return { document, line: line && ownFields(line, `${kind.prefix}Entry`) }
  })
}
