import { isBlank } from '@/component/data-select/choice'
import type { Row } from '@/utils/records'

/** What a material has for a basic attribute of its family. */
export interface Property extends Row {
  Property_Id: string
  /** A number as text, a choice as the JSON text of its value and label. */
  Property_Value?: unknown
}

/** The values of the form, by attribute. */
export const valuesOf = (properties: readonly Property[] | null = []): Row =>
  Object.fromEntries(
    (properties ?? []).map(({ Property_Id, Property_Value }) => [Property_Id, Property_Value]),
  )

/** What is stored of them: the rows that were there, and one for each further attribute with a value. */
export function propertiesOf(
  stored: readonly Property[] | null | undefined,
  attributes: readonly string[],
  values: Row,
): Property[] {
  const known = stored ?? []
  const added = attributes.filter(
    (id) => !isBlank(values[id]) && !known.some(({ Property_Id }) => Property_Id === id),
  )
  return [...known, ...added.map((Property_Id) => ({ Property_Id }))].map((row) => ({
    ...row,
    Property_Value: kept(values[row.Property_Id]),
  }))
}

const kept = (value: unknown) => {
  if (isBlank(value)) return value === undefined ? undefined : ''
  return value && typeof value !== 'string' ? JSON.stringify(value) : value
}
