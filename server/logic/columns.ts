import { linesOf, type Entity, type Lines, type Row } from '../engine'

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

/** What a list omits that tells these fields alone, by the endings of their names: the rest is in the documents. */
export function allBut(prefix: string, ...endings: string[]) {
  const told = new Set(
    endings
      .join(' ')
      .split(' ')
      .map((ending) => prefix + ending),
  )
  return [...common, (field: string) => field.startsWith(prefix) && !told.has(field)]
}

/**
 * Leaves a document and its lines what the server stores: fields with their prefixes and those that all documents
 * have. Pages send names along for the screen; here these follow from the ids.
 */
export function keepColumns(row: Row, entity: Entity) {
  const { name, prefix = name, keeps, lines } = entity
  const records: [Row, Lines][] = [[row, { prefix, keeps, lines }], ...linesOf(row, name)]
  for (const [record, { prefix, keeps = [], lines = {} }] of records) {
    const kept = new Set([...common, ...keeps, ...Object.keys(lines)])
    for (const field in record) if (!field.startsWith(`${prefix}_`) && !kept.has(field)) delete record[field]
  }
}
