import type { Base } from '@/api/addresses'
import { askServer } from '@/api/askErp'
import { rowsIn, type PagedList } from '@/api/send'
import type { Row } from '@/utils/records'
import type { Page } from './pagedRows'

export type Values = Record<string, unknown>

/** Where the rows of a tab come from, and how it is asked. */
export interface Source<R extends object = Row> {
  path: string
  /** The ERP server when missing. */
  base?: Base
  /** What the server calls the filter. */
  parameter?: 'keyword' | 'keyWord' | 'SearchKey' | 'keyValue'
  /**
   * The filter travels in the body of a POST, too; "only" leaves it empty in the address, "whole" is all there is, and
   * with "paged" the paging is there as well and nothing in the address. A "bare" one has no body.
   */
  post?: true | 'only' | 'whole' | 'paged' | 'bare'
  /** Rows a page, 10 when missing; 0 leaves it to the server. */
  size?: number
  /** All rows come at once, and no paging is sent. */
  whole?: true
  /** The paging isn't under `pagi`, and the answer is a plain list that ends at a short page. */
  plainPages?: true
  /** What is left out of the filter. Missing values always are. */
  drop?: readonly (null | '' | readonly [] | 'numbers' | 'booleans')[]
  /** The last touch to the filter, which may be a plain text; with nothing left none is sent. */
  filter?: (values: Values) => Values | string | undefined | Promise<Values>
  /** Fixed parts of the query. */
  query?: Values
  /** Adds to the rows before they are shown, or gives others. `answer` is all that came with them. */
  answered?: (rows: R[], answer: Row) => R[] | void | Promise<R[] | void>
}

type Paging = PagedList<unknown>['pagination']
/** The rows with their paging, which has two names. */
interface Answer<R> {
  list?: R[]
  pagination?: Paging
  pagi?: Paging
}

/** Asks for one page; rejects with what failed. */
export async function readPage<R extends object>(
  source: Source<R>,
  values: Values,
  sorts: Values | undefined,
  index: number | undefined,
  size: number,
): Promise<Page<R> & { answer: Row }> {
  const { base = 'erp', path, parameter = 'keyword', post, whole, plainPages, query, answered } = source
  const kept = withoutDropped(values, source.drop)
  const filter = source.filter ? await source.filter(kept) : kept
  const prefix = plainPages ? '' : 'pagi.'
  const outcome = await askServer<Answer<R> | R[] | null>({
    base,
    path,
    query:
      post === 'paged'
        ? query
        : {
            ...(post !== 'whole' && { [parameter]: post === 'only' ? '' : filter }),
            ...query,
            SortKey: sorts ?? query?.SortKey,
            ...(!whole && { [`${prefix}pageSize`]: size || undefined, [`${prefix}pageIndex`]: index }),
          },
    ...(post && { method: 'POST' }),
    ...(post &&
      post !== 'bare' && {
        data:
          post === 'whole'
            ? filter
            : {
                [parameter]: JSON.stringify(filter),
                pagi: post === 'paged' ? { PageSize: size, pageIndex: index } : {},
              },
      }),
  })
  if (outcome.end !== 'answered') throw outcome
  const { data } = outcome
  const answer: Answer<R> = Array.isArray(data) ? { list: data } : (data ?? {})
  const rows = rowsIn(data)
  const { pagination: paging = answer.pagi } = answer
  return {
    rows: (await answered?.(rows, answer as Row)) ?? rows,
    total: whole ? rows.length : paging?.Total,
    size: paging?.PageSize,
    answer: answer as Row,
  }
}

function withoutDropped(values: Values, drop: Source['drop'] = []) {
  const dropped = (value: unknown) =>
    value === undefined ||
    drop.some(
      (kind) =>
        kind === value ||
        (Array.isArray(kind) && Array.isArray(value) && !value.length) ||
        (kind === 'numbers' && typeof value === 'number') ||
        (kind === 'booleans' && typeof value === 'boolean'),
    )
  return Object.fromEntries(Object.entries(values).filter(([, value]) => !dropped(value)))
}
