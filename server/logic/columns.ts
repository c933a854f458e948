import type { Entity, Row } from '../engine'

const common = [
  'F_Id',
  'Sort',
  'Remark',
  'Details',
  'Attachment',
  'PlaceDetails',
  'ExtendAttr',
  'OrderExtendAttr',
]

/**
 * Leaves a document and its lines what the server stores: fields with their prefixes and those that all documents
 * have. Pages send names along for the screen; here these follow from the ids.
 */
export function keepColumns(
  row: Row,
  { name, prefix = name, linePrefix = `${prefix}Entry`, keeps = [] }: Entity,
) {
  const kept = new Set([...common, ...keeps])
  const strip = (record: Row, own: string) => {
    for (const field in record) if (!field.startsWith(`${own}_`) && !kept.has(field)) delete record[field]
  }
  strip(row, prefix)
  for (const line of row.Details ?? []) strip(line, linePrefix)
}
