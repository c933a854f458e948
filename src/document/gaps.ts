import { readNumber } from '@/utils/numbers'
import type { DocumentRecord } from './useDocumentPage'

/** What a document lacks to be saved: a field by its message, then lines, then the quantity of one that is `counted`. */
export function gapIn(record: DocumentRecord, needed: Record<string, string>, counted?: { prefix: string }) {
  const field = Object.keys(needed).find((name) => !record[name])
  if (field) return needed[field]
  if (!record.Details?.length) return '物料为空'
  const line = counted && record.Details.find((line) => !readNumber(line[`${counted.prefix}_Quantity`]))
  return line && `${line.MaterialDataStr ?? ''} 的数量为空`
}
