import { ownFields } from '@/lines/renameRow'
import type { Row } from '@/utils/records'
import type { DocumentKind } from './kinds'
import { readSource } from './readDocument'

/**
 * Rows of a list say less than the documents that they are lines of. Gives for each its document, and of its stored line
 * what a new one keeps; neither where the server refuses to show them: then the row is used as it is. Without an answer it
 * rejects, unless no row names a line.
 */
export async function storedLines(
  kind: DocumentKind,
  rows: readonly Row[],
  /** The field by which a row names its line. */
  named = `${kind.prefix}EntryId`,
): Promise<{ document?: Row; line?: Row }[]> {
  const idOf = (row: Row) => row[`${kind.prefix}Id`]
  const ids = [...new Set(rows.map(idOf).filter(Boolean))]
  const isNeeded = (id: unknown) => rows.some((row) => row[named] && idOf(row) === id)
  const read = (id: unknown) =>
    readSource(kind, id).catch((failure) => {
      if (isNeeded(id)) throw failure
      return undefined
    })
  const documents = await Promise.all(ids.map(read))
  return rows.map((row) => {
    const document = documents[ids.indexOf(idOf(row))] ?? undefined
    const lines = document?.Details as Row[] | null | undefined
    const line = lines?.find(({ F_Id }) => F_Id === row[named])
    return { document, line: line && ownFields(line, `${kind.prefix}Entry`) }
  })
}
