import { isBlank } from '../data-select/choice'
import type { Card, Cell } from '../info-card/card'
import type { DetailLineField, DetailLook } from '@/config/details'
import { shownDigits, showNumber, valueText } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { lineRunState } from '@/utils/status'

/** Whether the table asks for a mark that is no field to show, such as `isPick`. */
export const asksFor = (table: DetailLineField[], field: string) =>
  table.some(({ value }) => value[0] === field)

/** The run state of a production line. */
export const runTag = (field: string): Cell => ({ field, tag: lineRunState, color: '#1890ff' })

/** The card of a document's line, from the table of its fields. */
export const lineCard = (table: DetailLineField[], look: DetailLook): Card =>
  look.grid ? gridCard(table) : labelCard(table, look)

function gridCard(table: DetailLineField[]): Card {
  const of = (type: DetailLineField['type']) => table.filter((entry) => entry.type === type)
  const number = of('orderNumber').map((entry): Cell => ({
    field: entry.value,
    copy: 'whole',
    ifFilled: true,
  }))
  if (number.length && asksFor(table, 'StockBillEntry_IsChecked'))
    number.push({
      text: () => '已核验',
      shown: (line) => line.StockBillEntry_IsChecked === true && !!line[number[0]!.field as string],
      icon: 'checked',
      color: 'rgb(76, 175, 80)',
      link: 'checked',
    })
  return {
    ...(number.length && { head: number }),
    title: of('title').flatMap(({ value, icon }) => [{ field: value }, { field: icon, chips: true }]),
    lines: of('date').map(({ label, value }) => [
      { icon: 'calendar-o', caption: `${String(label)} : `, field: value, day: true },
      runTag('AssignProduct_Run'),
    ]),
    cells: table.flatMap((entry): Cell | [] => {
      const caption = String(entry.label)
      if (entry.type === 'inputarr')
        return {
          caption,
          currency: entry.moneyIcon,
          text: (line) => figure(entry, line),
          // without an end a range is none
          shown: (line) =>
            isKnown(entry, line) && (!entry.separator || [entry.value].flat().some((field) => line[field])),
        }
      return entry.type === 'input'
        ? { caption, field: entry.value, ifFilled: true, copy: entry.btn && true }
        : []
    }),
  }
}

const isKnown = ({ ifKnown }: DetailLineField, line: Row) => !ifKnown || !isBlank(line[ifKnown])

/** Nothing for an entry that isn't rounded; '' where the line doesn't say how many: `showNumber` knows. */
const decimals = ({ digits }: DetailLineField, field: string, line: Row) =>
  typeof digits === 'string' ? (shownDigits(field, line[field], line[digits]) ?? '') : digits

/** The values of an entry with its unit; a missing first one is 0. */
function figure(entry: DetailLineField, line: Row) {
  const { value, separator = '', unit, rateIcon = '' } = entry
  const texts = [value].flat().map((field, i) => {
    const digits = decimals(entry, field, line)
    if (digits !== undefined) return showNumber(line[field], digits, 'full')
    return valueText(line[field] || (i ? '' : 0))
  })
  return texts.join(separator) + String((unit && line[unit]) || '') + rateIcon
}

function labelCard(table: DetailLineField[], look: DetailLook): Card {
  const lines: Cell[][] = []
  const card: Card = { lines }
  table.forEach((entry, i) => {
    const cells = cellsOf(entry, look)
    if (entry.type === 'orderNumber') card.head = cells
    else if (entry.type === 'title') card.title = cells
    // batch, warehouse and place share a line
    else if (entry.type === 'store' && table[i - 1]?.type === 'store') lines.at(-1)!.push(...cells)
    else lines.push(cells)
  })
  return card
}

function cellsOf(entry: DetailLineField, look: DetailLook): Cell[] {
  const { type, label, value, unit, rateIcon, empty, icon, btn, status } = entry
  if (type === 'boolean') return []
  const fields = [value].flat()
  const color = entry.color ?? (entry.light && '#007aff')
  const isKept =
    look.keep === 'all' ||
    (look.keep === 'not store' && type !== 'store') ||
    (look.keep === 'digits' && type === 'digits')

  const captions = type === 'dateArr' ? [String(label)] : [label].flat()
  const cells = captions.map((caption, i): Cell => {
    const field = fields[i] ?? ''
    // a unit belongs to what stands before it
    const isOptional = (caption ? field : fields[i - 1]) === entry.ifKnown
    return {
      caption: caption && `${caption}:`,
      captionColor: color,
      color,
      currency: entry.moneyIcon,
      shown: (line) => (!isOptional || isKnown(entry, line)) && (isKept || !!line[field]),
      // nothing left is an answer, too
      empty: caption && isOptional ? '0' : undefined,
      text: (line) =>
        type === 'date'
          ? day(line[field])
          : type === 'dateArr'
            ? `${day(line[field])} ~ ${day(line[fields[1]!])}`
            : number(line[field], decimals(entry, field, line), look),
    }
  })
  Object.assign(cells.at(-1)!, { unit, suffix: rateIcon, empty: empty ?? (rateIcon && '0') })
  if (btn) cells[0]!.copy = true
  if (icon) cells.push({ field: icon, chips: true })
  if (status) cells.push(runTag(status))
  return cells
}

const day = (date: unknown) => String(date ?? '').slice(0, 10)

/** A value as the area writes it: only what has decimals of its own is rounded. */
function number(value: unknown, digits: unknown, look: DetailLook): string {
  const isNumber = typeof value === 'number' || (look.textNumbers && Number.isFinite(Number(value)))
  if (digits !== undefined && value && isNumber)
    return showNumber(value, digits, look.plainNumbers ? 'plain' : 'short')
  return valueText(value || (value === 0 && !look.plainNumbers ? 0 : ''))
}
