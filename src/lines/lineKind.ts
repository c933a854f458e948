import type { DataFormItem } from '@/component/data-form/formItem'
import type { Choice } from '@/component/data-select/choice'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { genUnitRow, type UnitFields, type UnitOption } from '@/utils/units'
import type { LineNumbers } from './lineFault'

/** Where a line is edited: a new one in the material picker, others on the page of their document. */
export type Place = 'picker' | 'page'

/** One field of a line. Names that begin with "_" get the kind's prefix. */
export interface LineRow extends Omit<DataFormItem, 'required'> {
  /** In one of the two lists alone: the short one, or the one that "显示更多" opens. */
  in?: 'short' | 'full'
  at?: Place
  /** The field can't be left empty: in both places, or only in that one. */
  required?: boolean | Place
  /** The prices follow an edit of the field. */
  prices?: true
  /** The kind's `asks` is asked again after an edit of it. */
  asks?: true
  /** For goods that leave: what the line says of their place after an edit, by the row of the stock where they lie. */
  located?: (lot: Row | undefined, line: Row) => Row
  /** The field is there only while the line says so. */
  shown?: (line: Row) => boolean
  /** The field of the line that says how many decimals this one has. */
  digits?: string
  /** Its options are the line's units. */
  ofUnits?: true
  /** For "units": the row in which its unit is chosen, which stands beside the number. */
  beside?: LineRow
}

/** One kind of document line, as data. */
export interface LineKind extends LineNumbers {
  /** Fields of the document begin with this word and an underscore. */
  header: string
  rows: readonly LineRow[]
  title?: (line: Row) => string
  /**
   * What reaches the document's own line before 确定: every edit when missing; "followed": choices, and edits from
   * which other fields follow.
   */
  live?: 'followed'
  /** In another currency typed prices stay as they are; else they are converted, and what the line is worth stays. */
  keepsPrices?: boolean
  /** The line says what is invoiced of it: `PriceRules`. */
  invoiced?: true
  /** New lines come behind the others, numbered on. */
  last?: true
  /**
   * What follows from an edit of its quantities and prices, in place of `linePrice`. `worth`: a newly chosen unit
   * holds so many of the old one.
   */
  follows?: (line: Row, worth?: number) => Row
  /** What its amounts come to in the end, after an edit of that field, or on other terms. */
  settles?: (line: Row, edited?: string) => Row
  /** What the server knows about an open line. */
  asks?: (line: Row) => Promise<Row>
  /** Further fields of a new line, by its material. */
  made?: (material: Row) => Row
  /** Further fields of a line that is done. */
  confirmed?: (line: Row) => Row
}

/** One that the material picker makes. A file of `kinds/` that exports one joins by itself. */
export interface TradeKind extends LineKind {
  /** By this name a page asks the picker for it. */
  comp: string
  /** Whose prices and taxes a material brings. */
  trade: 'Sales' | 'Purchase'
}

export const isTraded = (kind: LineKind): kind is TradeKind => 'trade' in kind

export const unitFields = ({ prefix }: Pick<LineKind, 'prefix'>): UnitFields => ({
  unit: `${prefix}_Unit`,
  mUnit: `${prefix}_MUnit`,
  quantity: `${prefix}_Quantity`,
  mQuantity: `${prefix}_MQuantity`,
})

export type FormRow = ReturnType<typeof rowsOf>[number]

/** The form of a line, with whole field names. */
export function rowsOf({ prefix, rows }: LineKind, line: Row, place: Place, isFull: boolean) {
  const whole = (field: string) => (field.startsWith('_') ? prefix + field : field)
  const allWhole = <Value>(fields: Readonly<Record<string, Value>> = {}) =>
    Object.fromEntries(Object.entries(fields).map(([field, value]) => [whole(field), value]))
  const units = (line.units ?? []) as UnitOption[]
  const formRow = ({ answer, ...row }: LineRow): Omit<LineRow, 'required'> & DataFormItem => ({
    ...row,
    fieldName: whole(row.fieldName),
    required: row.required === true || row.required === place,
    answer:
      typeof answer === 'function' ? (choice, line) => allWhole(answer(choice, line)) : allWhole(answer),
    ...(row.ofUnits && {
      inputProps: { ...row.inputProps, keeps: true },
      options: genUnitRow(prefix, units, undefined, undefined).options as readonly Choice[],
    }),
    ...(row.units && { units: whole(row.units), mapData: units }),
    ...(row.digits && {
      inputProps: { ...row.inputProps, digits: readNumber(line[whole(row.digits)] ?? 2) },
    }),
    ...(row.beside && { inputProps: { ...row.inputProps, canChange: formRow(row.beside) } }),
  })
  return rows
    .filter((row) => (row.at ?? place) === place && (!row.in || row.in === (isFull ? 'full' : 'short')))
    .filter((row) => row.shown?.(line) ?? true)
    .map(formRow)
}
