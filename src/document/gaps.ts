import type { LineKind } from '@/lines/lineKind'
import { readNumber } from '@/utils/numbers'
import type { DocumentRecord } from './useDocumentPage'

/**
 * What a document lacks to be saved: a field by its message, then lines, then the quantity of one that is `counted`.
 * An edit reaches its line before 确定, so the rules of the editor hold here, too.
 */
export function gapIn(record: DocumentRecord, needed: Record<string, string>, counted?: LineKind) {
  const field = Object.keys(needed).find((name) => !record[name])
  if (field) return needed[field]
  if (!record.Details?.length) return '物料为空'
  if (!counted) return
  const { rules = [] } = counted.rows.find(({ fieldName }) => fieldName === '_Quantity') ?? {}
  for (const line of record.Details) {
    const quantity = line[`${counted.prefix}_Quantity`]
    const fault = readNumber(quantity)
      ? rules.map((rule) => rule(quantity, line)).find(Boolean)
      : '的数量为空'
    if (fault) return `${line.MaterialDataStr ?? ''} ${fault}`
  }
}
