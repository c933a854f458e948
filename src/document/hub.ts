import type { Outcome } from '@/api/send'
import type { Query } from '@/host'
import type { ListOptions, TickRules } from '@/list'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import type { DocumentKind } from './kinds'
import type { Found } from './openDocument'

/** What a tab of a hub adds to its list, or a mode of a tab. */
export interface HubTab {
  /** 新增 makes one of these. */
  makes?: DocumentKind
  /** What the button for a new document says instead of 新增. */
  adds?: string
  /** What the icon for more opens; nothing for a row without a kind. */
  opens?: DocumentKind | ((row: Row) => DocumentKind | undefined)
  /** What the icon for more offers, where it opens no document. */
  menu?: (row: Row) => readonly HubAction[]
  /** What a tap on the card does; missing: its top line ticks. With "only opens" there is no icon. */
  tap?: 'opens' | 'only opens' | 'ticks'
  /** What the link on the card does. */
  follows?: (row: Row) => unknown
  /** Rows can be ticked. */
  ticks?: TickRules<Row>
  /** The buttons for ticked rows. What the list shows may be old: they are read again first. */
  actions?: readonly HubAction[]
}

/** Done with the ticked rows, or with the one whose menu is open: a document is made of them, or other work. */
export interface HubAction {
  text: string
  /** Its button says "•••" until a first tap has shown what it does. */
  folded?: true
  /** Works without a ticked row, too. */
  always?: true
  /** Is asked first, with a line below it where that needs one. */
  question?: string | { title: string; text: string }
  /** Missing: what 新增 makes. */
  makes?: DocumentKind
  /** The query of its page. */
  query?: Query
  /**
   * What it finds there, or what the hub answers as a picker; nothing: it isn't made. The server may be asked first: a
   * failed outcome is thrown.
   */
  gives?: (rows: Row[]) => Found | undefined | Promise<Found | undefined>
  /** Other work. Gives how its request has ended; or, when it has a dialog of its own, whether that did the work. */
  does?: (rows: Row[]) => Promise<Outcome<unknown> | boolean | undefined> | void
  /** The message when that is done; of some work the answer names what was made. */
  done?: string | ((answer: unknown) => string)
  /** The message when the server refuses it without a word. */
  refused?: string
}

/** What holds for all tabs may stand beside them, here, too. */
export interface HubOptions extends ListOptions<Row, HubTab>, HubTab {}

/**
 * All ticked rows have the same partner or department, by the first field that they have:
 * `ofOne('客户的订单', 'SalesOrderCustomer', 'SalesOrderCustomerNick')`.
 */
export const ofOne = (what: string, ...fields: string[]): TickRules<Row> => ({
  share: (row) => fields.map((field) => row[field]).find(Boolean),
  message: `不能同时选择不同${what}`,
})

/** Lines of stock bills that are ticked to be returned: goods that weren't booked never moved, and others came back. */
export const toReturn = (rules: TickRules<Row> = {}): TickRules<Row> => ({
  ...rules,
  refuse: ({ StockBillStatus, StockBillReturns, StockBillEntryQuantity }) =>
    String(StockBillStatus) !== '11500' || !!StockBillReturns || readNumber(StockBillEntryQuantity) <= 0,
})
