/*
 * Turns the entries of a page's table into the description of a card, which names the fields to
 * read and holds no values of a row. The look of the page decides between two layouts: one picks
 * entries by their type, the other keeps the table's order and makes a line of each entry that has
 * something to show. Both share the helpers for state tags, currencies and differences. The result
 * is kept for each array of entries, so the work is done once and not for each row.
 */
import { getCardLook, type CardLook, type CardPosition, type ListCardField } from '@/config/cards'
import type { ListKey } from '@/config/lookup'
import { runState } from '@/utils/status'
import { statusTag, type Card, type Cell } from '@/component/info-card/card'

/**
 * The key is the array itself, not its content: an equal copy gets a card of its own, and a card
 * can go once its array is no longer used. Page key and link count only in the call that builds
 * the card.
 */
const cards = new WeakMap<ListCardField[], Card>()

/** The card that a page's table describes, with a link in its first line. All rows share it. */
export function tableCard(entries: ListCardField[], pageKey?: ListKey, link?: string): Card {
  let card = cards.get(entries)
  if (!card) {
    if (!entries.length) throw new Error(`No card for the rows of ${pageKey}: give the list one`)
    const look = getCardLook(pageKey)
    card = look.typed ? typedCard(entries, look) : orderedCard(entries, look)
    const [first = [], ...lines] = card.lines ?? []
    // The link joins the first line, or makes one where the card has none. It is added before the
    // card is stored, so later calls don't add it again.
    if (link) card.lines = [[first, { text: () => link, link }].flat(), ...lines]
    cards.set(entries, card)
  }
  return card
}

/** Number, title, date and state by the type of their entries, then the figures. */
function typedCard(entries: ListCardField[], look: CardLook): Card {
  const fieldOf = (type: ListCardField['type']) => first(entries, type)?.value as string | undefined
  const state = stateOf(entries, look)
  const figures = first(entries, 'inputarr')
  const date = fieldOf('date')
  // a due date is none of the document's own
  const dateCaption = /Deadline$/.test(date ?? '')
    ? `${String(first(entries, 'date')!.label)}：`
    : '单据日期：'
  // The state stands in one place only: beside the date when the look says so, otherwise in the
  // head after the number.
  return {
    head: [{ field: fieldOf('orderNumber'), copy: 'whole' }, ...(look.status === 'date' ? [] : state)],
    title: [{ field: fieldOf('title') }, { field: fieldOf('attr'), chips: true }],
    lines: [
      [
        {
          field: date,
          day: true,
          ...(look.caption ? { caption: dateCaption } : { icon: 'calendar-o' }),
        },
        ...(look.status === 'date' ? state : []),
      ],
    ],
    cells: [figures?.label ?? []].flat().map((caption, i) => {
      // A figure is a single position or a pair of field and unit; flattening gives both the same
      // shape. Where the field counts in the main unit, as SalesOrderEntryWaitOutPutMQuantity
      // does, the unit SalesOrderEntryMaterialUnitNick becomes a list with
      // SalesOrderEntryMaterialMUnitNick before it.
      const [field, unit] = [figures!.value[i]].flat() as (CardPosition | undefined)[]
      return {
        ...valueAt(field),
        unit: unit && unitOf(String(field), String(unit)),
        caption,
        currency: currencyAt(figures!, i),
        empty: String(figures!.default?.[i] ?? ''),
      }
    }),
  }
}

/** What is counted in the main unit of a material has that unit's name, although its line may have another. */
const unitOf = (field: string, unit: string) =>
  /(M|Inventory)Quantity$/.test(field) ? [unit.replace(/UnitNick$/, 'MUnitNick'), unit] : unit

function currencyAt({ moneyIcon }: ListCardField, i: number) {
  const currencies = [moneyIcon].flat()
  // The last currency serves all figures beyond the list: with two currencies and four figures,
  // the first has its own and the other three share the second.
  return currencies[i] ?? currencies.at(-1)
}

/** A head line with the state, then a line for each entry in the table's order. */
function orderedCard(entries: ListCardField[], look: CardLook): Card {
  const lines: Cell[][] = []
  entries.forEach((entry, i) => {
    const line = entry.type === look.skip ? [] : lineOf(entry, entries, look)
    // A date without a label right after another date is the end of a range, so it joins the line
    // of the beginning instead of starting one.
    const endsRange = entry.type === 'date' && !entry.label && entries[i - 1]?.type === 'date'
    if (endsRange) lines.at(-1)?.push({ ...line[0], caption: '～' })
    else if (entry.type === 'status' && lines.length) lines.at(-1)!.push(...line)
    else if (line.length) lines.push(line)
  })
  const [head] = entries
  if (!head || look.noHead) return { lines }

  const run = first(entries, 'run')
  return {
    topIsIdle: true,
    title: [
      {
        field: head.value as string,
        copy: head.btn && true,
        caption: look.caption && `${String(head.label)}：`,
      },
      ...(run ? [{ field: run.value as string, tag: runState, color: '#1890ff' }] : []),
      ...(look.status ? [] : stateOf(entries, look)),
    ],
    lines,
  }
}

function lineOf(entry: ListCardField, entries: ListCardField[], look: CardLook): Cell[] {
  const { type, value, label, digitsFromField: digits } = entry
  const kept = look.keep?.includes(type!)
  const cell: Cell = {
    field: value as string | string[],
    caption: `${String(label)}：`,
    captionColor: entry.labelColor,
    ifFilled: kept ? undefined : true,
  }
  switch (type) {
    case 'title':
      return look.noHead ? [cell] : []
    case 'input':
      return [cell]
    case 'arr':
      return [{ ...cell, ifFilled: undefined }]
    case 'date':
      return [{ ...cell, day: true }]
    case 'digits':
      return [{ ...cell, digits, numbers: 'plain' }]
    case 'input-status':
      // The tag's field comes from another entry of the table, which gets no line of its own
      // because its type falls through to the default.
      return [cell, { field: first(entries, 'title-status')?.value as string, tag: true }]
    case 'status':
      // Only this entry is passed, so that a table with several states shows each in its own place
      // rather than the first one again.
      return look.status === 'place' ? stateOf([entry], look) : []
    case 'inputarr':
      return positions(entry, look, kept)
    default:
      return []
  }
}

function positions(entry: ListCardField, look: CardLook, kept?: boolean): Cell[] {
  const labels = [entry.label].flat()
  const digits = look.plain ? undefined : entry.digitsFromField
  const values = entry.value as CardPosition[]
  /** The position is the unit of the one before it, without which it says nothing. */
  const unitAt = (i: number) =>
    i && !labels[i] && /Unit(Nick)?$/.test(String(values[i])) ? String(values[i]) : undefined
  const cells = values.flatMap((value, i): Cell | [] => {
    // A unit is folded into the figure before it: a quantity with a caption and its unit with an
    // empty one give one cell, not two.
    if (unitAt(i)) return []
    const caption = labels[i]
    return {
      ...valueAt(value),
      unit: unitAt(i + 1),
      caption: caption && `${caption}：`,
      copy: entry.btn && true,
      currency: currencyAt(entry, i),
      orId: true,
      zero: look.plain,
      ...(digits ? { digits, empty: caption && '0' } : { ifFilled: kept ? undefined : true }),
      ...(look.plain && caption && /[dD]ate/.test(String(value)) && { day: true }),
    }
  })
  // The entry must have at least one position. The first is never taken for a unit, so with one
  // there is a first and a last cell, which may be the same.
  Object.assign(cells[0]!, { captionColor: entry.labelColor })
  Object.assign(cells.at(-1)!, { suffix: entry.rateIcon })
  return entry.icon ? [...cells, { field: entry.icon, chips: true }] : cells
}

const first = (entries: ListCardField[], type: ListCardField['type']) =>
  entries.find((entry) => entry.type === type)

function stateOf(entries: ListCardField[], { colors, texts, closed, stockIn }: CardLook): Cell[] {
  const status = first(entries, 'status')
  return [
    ...(status ? [statusTag(status.value as string, colors, texts)] : []),
    ...(closed ? [{ field: closed, tag: { true: '已关闭' }, color: '#86909c' }] : []),
    ...(stockIn ? [stockInTag] : []),
  ]
}

/** How much of an order has arrived; nothing on rows that don't tell it. */
const stockInTag: Cell = {
  text: ({ StockInQuantity: received, PurchaseOrderEntryQuantity: ordered }) => {
    if (received == null || ordered == null) return ''
    // Quantities may come as text, and compared as text '3' would count as more than '10'. As
    // numbers, 3 of 10 is a part.
    if (Number(received) >= Number(ordered)) return '已完成入库'
    return Number(received) > 0 ? '已部分入库' : '未入库'
  },
  tag: true,
  colors: { 已完成入库: '#86bf86', 已部分入库: '#ff8318', 未入库: '#8f959e' },
}

/**
 * A position may be the difference of two fields, such as what is owed less what is paid; a
 * missing one becomes an empty field name.
 */
const valueAt = (value: CardPosition = ''): Cell =>
  typeof value === 'object' && 'from' in value ? { field: value.from, minus: value.minus } : { field: value }
