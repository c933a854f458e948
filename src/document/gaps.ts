import type { DocumentRecord } from './useDocumentPage'

/** What a document lacks to be saved: a field by its message, or else lines. */
export function gapIn(record: DocumentRecord, needed: Record<string, string>) {
  const field = Object.keys(needed).find((name) => !record[name])
  if (field) return needed[field]
  if (!record.Details?.length) return '物料为空'
}
