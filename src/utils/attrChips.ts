import type { Row } from './records'
import { dataparse } from './text'

export interface AttrChip {
  name: string
  text: string
}

/** The extended attributes that have a name and a value, from the JSON text in which a row holds them. */
export function attrChips(text: unknown): AttrChip[] {
  const rows = text ? dataparse(text) : []
  if (!Array.isArray(rows)) return []
  return (rows as (Row | null)[]).flatMap((row) => {
    const { OrderExtendAttr_Name: name, OrderExtendAttr_Value: value } = row ?? {}
    if (!name || !value || value === '{}' || value === '[]') return []
    return { name: String(name), text: attrText(value) }
  })
}

/** A value as people read it: that of a drop-down is the JSON text of the chosen option. */
export const attrText = (value: unknown) => String((dataparse(value ?? '') as Row).label || (value ?? ''))
