import { h, type VNode } from 'vue'
import type { DrawnLine, Piece } from './card'

type Maybe = VNode | string | 0 | false | undefined

/**
 * What repeats on a card. Not in a template, since that leaves a mark in the page for each thing that a line could
 * have and hasn't: a list has hundreds of cards.
 */

/** A line with its texts, chips and tags, and what the card adds around them. */
export const lineNode = (
  { kind, texts, chips, tags }: DrawnLine & { kind: string },
  { tap, start, end = [] }: { tap?: string; start?: Maybe; end?: Maybe[] } = {},
) =>
  h('div', { class: kind, 'data-tap': tap }, [
    ...some(start),
    h('div', { class: 'text' }, [
      ...texts.flatMap((piece, i) => [...some(i && gapBefore(piece)), textNode(piece)]),
      ...chips.map(({ name, text }) => h('span', { class: 'attr-chip' }, `${name} ${text}`)),
    ]),
    ...tags.map(({ cell, text, color }) =>
      h(
        'span',
        { class: 'tag', style: { color }, ...(cell.copy && { 'data-tap': 'copy', 'data-text': text }) },
        text,
      ),
    ),
    ...some(...end),
  ])

/** A space, which vanishes where the line ends. */
const gapBefore = ({ cell }: Piece) => (cell.caption ? h('span', { class: 'gap' }, ' ') : ' ')

function textNode(piece: Piece) {
  const { cell, text, color } = piece
  const { caption, captionColor, link, copy } = cell
  return h(
    'span',
    {
      class: some(caption && 'captioned', link && 'link'),
      style: color && { color },
      'data-tap': link ? 'link' : copy === 'whole' ? 'copy' : copy === 'open' ? 'copy-open' : undefined,
      'data-text': link ?? (copy && text),
    },
    content(piece, caption && h('span', { class: 'before', style: { color: captionColor } }, caption)),
  )
}

/** A caption with its value below. */
export function cellNode(piece: Piece) {
  const { cell, text, color } = piece
  const { caption, required, link, copy } = cell
  // the icon needs room, too
  const size = sizeOf(text) ?? (copy && 'double')
  return h('div', { class: size, 'data-tap': link && 'link', 'data-text': link }, [
    h('div', { class: 'caption' }, some(caption, required && h('i', { class: 'star' }, '*'))),
    h('div', { class: some('value', link && 'link'), style: color && { color } }, content(piece)),
  ])
}

const content = ({ cell: { icon, copy }, text }: Piece, caption?: Maybe) =>
  some(
    icon && h('i', { class: `van-icon van-icon-${icon}` }),
    caption,
    text,
    copy &&
      text &&
      h('i', { class: 'copy-icon', 'aria-label': '复制', 'data-tap': 'copy', 'data-text': text }),
  )

/** Long texts take two columns, or the whole width; so does a number that would break in one. */
function sizeOf(text: string) {
  const { length } = text.replace(/[^\0-\xff]/g, 'xx')
  return length > 56 ? 'whole' : length > 26 || /[A-Z\d]{12}|[!-~]{13}/.test(text) ? 'double' : undefined
}

const some = (...all: Maybe[]) => all.filter((one): one is VNode | string => !!one)
