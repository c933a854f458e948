import { mayCome } from '@/api/lists'
import { baseCurrency } from '@/config/currencies'
import { store, type FieldName } from '@/store'
import { attrChips, type AttrChip } from '@/utils/attrChips'
import { floatSub, neededDigits, shownDigits, showNumber, valueText, type NumberStyle } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { documentStatus, statusColors } from '@/utils/status'

/** What stands on a card. A text alone names a field; in a line, tags stand at the right end. */
export interface Card {
  /** The small line of numbers and states on top. */
  head?: Line
  title?: Line
  lines?: Line[]
  /** Captions with their values below. */
  cells?: Cell[]
  /** A large value at the right, or several below each other. */
  figure?: Cell | Cell[]
  /** A tap on the top line doesn't open the row. */
  topIsIdle?: true
  /** All that stands above the cells ticks, as the top line does. */
  topIsWide?: true
}
export type Line = string | Cell | (string | Cell)[]

/** A value of a row and how it is shown. 0 counts as empty, as nearly everywhere on cards. */
export interface Cell {
  /** In a line it stands just before the value and brings its own colon. */
  caption?: string
  /** A star behind the caption of a cell: nothing is saved without its value. */
  required?: true
  /** Several fields are joined by blanks. */
  field?: string | string[]
  /** The field shown while the first is empty. */
  or?: string
  /** The field whose number is taken off. */
  minus?: string
  /** Worked out of the row, instead of a field. A number gets no more digits than people write. */
  text?: (row: Row) => string | number
  /** The decimals, or the field that holds them. */
  digits?: number | string
  numbers?: NumberStyle
  /** A date without its time. */
  day?: true
  yesNo?: true
  /** The shared list that has the name of an id, with its two fields where they aren't `value` and `label`. */
  nameIn?: FieldName | [list: FieldName, id: string, name: string]
  /** An id without a name shows as it is: it may be a name already. */
  orId?: true
  /** The text while there is no value. */
  empty?: string
  /** 0 is a value. */
  zero?: true
  /** Left out while there is no value. */
  ifFilled?: true
  shown?: (row: Row) => boolean
  /** The field of the currency, whose symbol stands before the value. */
  currency?: string
  /** The field of the unit, which follows a value after a blank; of several the first that is filled. */
  unit?: string | string[]
  suffix?: string
  /**
   * A copy icon follows. With "whole" a tap on the value copies, too; with "open" that is a tap on the card as well. A
   * tag has no icon: a tap on it copies.
   */
  copy?: true | 'whole' | 'open'
  /** Drawn as a link; a tap tells the page this name. */
  link?: string
  /** A Vant icon before the value. */
  icon?: string
  color?: string | ((row: Row) => string | undefined)
  captionColor?: string
  /** Drawn as a tag, with its texts by code, or true for the value itself. */
  tag?: true | Record<string, string>
  colors?: Record<string, string>
  /** The field holds extended attributes: a chip for each. */
  chips?: true
}

/** The fields that name a material: its code, name and specification, behind what they begin with. */
export const materialNames = (prefix: string) =>
  ['Name', 'Nick', 'Specifications'].map((ending) => prefix + ending)

/** The tag of a document's approval state. A page may have colours and texts of its own, by code. */
export const statusTag = (
  field: string,
  colors?: 'red' | 'green' | Record<string, string>,
  texts?: Record<string, string>,
): Cell => ({
  field,
  tag: { ...documentStatus, ...texts },
  colors: typeof colors === 'string' ? statusColors[colors] : { ...statusColors.red, ...colors },
})

/** A cell with what it shows of a row. */
export interface Piece {
  cell: Cell
  text: string
  color?: string
}
export interface DrawnLine {
  texts: Piece[]
  chips: AttrChip[]
  tags: Piece[]
}

/** A line as a row fills it, without the cells that the row leaves out. */
export function drawLine(line: Line, row: Row): DrawnLine {
  const drawn: DrawnLine = { texts: [], chips: [], tags: [] }
  for (const part of Array.isArray(line) ? line : [line]) {
    const cell = typeof part === 'string' ? { field: part } : part
    if (cell.chips) drawn.chips.push(...attrChips(valueOf(cell, row)))
    else {
      const piece = drawCell(cell, row)
      if (piece && (piece.text || cell.caption)) (cell.tag ? drawn.tags : drawn.texts).push(piece)
    }
  }
  return drawn
}

/** What a cell shows of a row; nothing when it is left out. */
export function drawCell(cell: Cell, row: Row): Piece | undefined {
  if (cell.shown?.(row) === false) return
  const value = valueOf(cell, row)
  if (cell.ifFilled && !value) return
  const text = textOf(value, cell, row)
  const color =
    cell.colors?.[String(value)] ?? (typeof cell.color === 'function' ? cell.color(row) : cell.color)
  return { cell, text, color }
}

function valueOf({ text, field = '', or, minus, digits }: Cell, row: Row): unknown {
  if (text) {
    const found = text(row)
    return typeof found === 'number' && digits === undefined
      ? showNumber(found, neededDigits(found), 'plain')
      : String(found)
  }
  if (minus) return valueText(floatSub(row[field as string], row[minus]))
  const value = typeof field === 'string' ? row[field] : filled(field.map((name) => row[name]))
  return value || !or ? value : row[or]
}

function textOf(value: unknown, cell: Cell, row: Row): string {
  const { tag, currency, unit, suffix = '' } = cell
  if (tag && tag !== true) return tag[String(value)] ?? ''
  const text = plainText(value, cell, row)
  const symbol = currency && text ? symbolOf(row[currency], cell.orId) : ''
  const named = text && [unit ?? []].flat().find((field) => row[field])
  return filled([symbol + text + (text && suffix), named && row[named]])
}

function plainText(value: unknown, cell: Cell, row: Row): string {
  if (cell.yesNo || value === true) return value ? '是' : '否'
  if (!value && !(cell.zero && value === 0)) return cell.empty?.trim() ?? ''
  if (cell.nameIn) return nameOf(value, cell.nameIn) ?? (cell.orId ? String(value) : '')
  if (cell.digits !== undefined && Number.isFinite(Number(value))) {
    const digits = typeof cell.digits === 'string' ? row[cell.digits] : cell.digits
    return showNumber(value, shownDigits(cell.field, value, digits), cell.numbers ?? 'short')
  }
  const text = valueText(value)
  return cell.day ? text.slice(0, 10) : moment(text)
}

/** A time as people write it, and midnight as the day alone. */
const moment = (text: string) =>
  /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d/.test(text)
    ? text.replace('T', ' ').replace(/ 00:00(:00(\.0+)?)?$/, '')
    : text

const filled = (texts: unknown[]) => texts.filter(Boolean).join(' ')

// by list, since a thousand cards look up names in the same few
const names = new WeakMap<object, Map<string, unknown>>()
function nameOf(id: unknown, list: NonNullable<Cell['nameIn']>): string | undefined {
  const [field, idField, nameField] = typeof list === 'string' ? [list, 'value', 'label'] : list
  const rows = store[field]
  if (!Array.isArray(rows)) return
  let found = names.get(rows)
  if (!found)
    names.set(rows, (found = new Map(rows.map((row: Row) => [String(row[idField]), row[nameField]]))))
  const name = found.get(String(id))
  return name ? String(name) : mayCome(field, id) ? '' : undefined
}

const symbols: Record<string, string> = {
  'A4990FAF-5A5B-4692-BAB5-09A356FCA875': '€',
  '5A23BD7F-B8DB-427C-B3B4-0CC7FC78137E': '$',
  [baseCurrency]: '￥',
}
const symbolOf = (id: unknown, orId?: true): string =>
  nameOf(id, ['currencyList', 'value', 'Symbol']) ?? symbols[String(id)] ?? (orId && id ? String(id) : '')
