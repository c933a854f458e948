import type { Row } from '../engine'

// Attributes of materials, as lines of documents keep them.

/** An attribute's value is a text, or JSON of a choice with its label. */
export function textOf(value: unknown): string {
  const text = String(value ?? '')
  return /^[{]/.test(text) ? JSON.parse(text).label : text
}

/** What a line says of those attributes by which goods lie apart, by the attribute's id. */
export const setApart = (line: Row, prefix: string): Record<string, string> =>
  Object.fromEntries(
    (JSON.parse(line[`${prefix}_AllExtendAttr`] || 'null') ?? line.ExtendAttr ?? [])
      .filter((row: Row) => row.OrderExtendAttr_CalcInventory)
      .map((row: Row) => [row.OrderExtendAttr_PId, textOf(row.OrderExtendAttr_Value)])
      .filter(([, text]: string[]) => text),
  )
