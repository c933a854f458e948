import Tool from '@/common/tool'
import type { Query } from '@/host'
import type { Path } from '@/routes'
import { handOver, takeHandOff, type HandedOver, type HandOff } from '@/selection/handOff'
import type { Row } from '@/utils/records'
import type { DocumentKind } from './kinds'

/** Goes to a page, by `toPage` or in another way. */
export type OpenPage = (page: Path, query?: Query) => Promise<boolean>

/** What a page finds as it opens. */
export type Found = { [Key in HandOff]?: HandedOver<Key> }

/** The field that names a document in the rows of lists. */
export const idField = ({ prefix, namedBy }: DocumentKind) => namedBy ?? `${prefix}Id`

/**
 * Opens the page of a document by a row that names it, as a list or an approval has it; `open` may go there in
 * another way. Without a row it is a new one.
 */
export function openDocument(kind: DocumentKind, row?: Row, open: OpenPage = Tool.toPage) {
  const { page, query, prefix, idIn, handOff } = kind
  const field = idField(kind)
  const ownName = `${prefix}_Id`
  // a row may stand for one line: then its own id isn't the document's
  const id = row && (row[field] ?? row[ownName] ?? row.F_Id ?? row.rowId)
  const named = handOff?.eitherName && row?.[ownName] ? row : { ...row, [field]: id }
  handOverAll(kind, row && handOff ? { [handOff.key]: handOff.list ? { arr: [named] } : named } : {})
  return open(page, idIn && id ? { ...query, [idIn]: String(id) } : query)
}

/** For the page that has opened: the stored document that its query names, or else the one that was handed over. */
export function openedId(kind: DocumentKind, query: Query): string | undefined {
  const { prefix, idIn, handOff } = kind
  const found = handOff && (takeHandOff(handOff.key) as (Row & { arr?: Row[] }) | undefined)
  const row = handOff?.list ? found?.arr?.[0] : found
  const id = (idIn && query[idIn]) || (row?.[idField(kind)] ?? row?.[`${prefix}_Id`])
  return id ? String(id) : undefined
}

/** For the same page: what it says when there is no such document. */
export const absence = (text: string) => (takeHandOff('fromMessage') ? `${text}，可能属于您的其他企业` : text)

/** For the same page, as it is made: what a new document begins with. Later it could be meant for another. */
export const takeFound = ({ madeFrom = [] }: DocumentKind): Found =>
  Object.fromEntries(madeFrom.map((key) => [key, takeHandOff(key)]))

/** Opens the page of a new document that is made from what is handed over, as from rows of a list. */
export function makeDocument(kind: DocumentKind, found: Found, open: OpenPage = Tool.toPage) {
  handOverAll(kind, found)
  return open(kind.page, kind.query)
}

/** Nothing that an earlier page has left may reach this one. */
function handOverAll({ handOff, madeFrom = [] }: DocumentKind, found: Found) {
  for (const key of [handOff?.key ?? [], madeFrom, 'fromMessage' as const].flat()) takeHandOff(key)
  for (const [key, value] of Object.entries(found)) handOver(key as HandOff, value as never)
}
