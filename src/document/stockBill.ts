import { baseList } from '@/api/lists'
import type { Card } from '@/component/info-card/card'
import type { DetailKey } from '@/config/details'
import type { Query } from '@/host'
import type { LineKind } from '@/lines/lineKind'
import { withSign, type LineSource } from '@/lines/stockLine'
import { takeHandOff, type HandOff } from '@/selection/handOff'
import { currentUser } from '@/session/currentUser'
import { today } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { gapIn } from './gaps'
import type { DocumentKind } from './kinds'
import { openedId } from './openDocument'
import { completeLines, currencyOf, newLines, wholeRows } from './stockBillLines'
import type { Confirmed, DocumentOptions, DocumentRecord } from './useDocumentPage'

/** The rows from which a bill is made. */
export interface BillSource extends LineSource {
  /** Where they lie as the page opens. */
  handOff: HandOff
  /** Adds what the rows may lack, before anything is made of them. */
  completes?(rows: readonly Row[]): Promise<Row[]>
  /** What the first of them says about the bill. */
  head(row: Row): Row
  /** Lets the user choose more of them. */
  choose?(bill: DocumentRecord): Promise<Row[] | undefined>
  /** The field of a line that names its row: none stands on a bill twice. */
  link: string
  /** Fields of the bill that rows chosen later change, too; the others they only fill. */
  leads?: readonly string[]
  /**
   * Holds a bill of such rows against their orders as they are now, before it is submitted: tells the user what differs,
   * or asks him.
   */
  confirm?(bill: DocumentRecord, line: LineKind): Promise<Confirmed>
  /** What follows from the quantity of a new line, once its units are known. */
  counts?(line: Row): Promise<Row>
}

export interface StockBillKind {
  kind: DocumentKind
  /** Goods come in, or go out; also on a return, whose quantities are negative instead. A bill that is never new has it. */
  direction?: 1 | -1
  /** Follows the day of the bill as it is sent. Without this the date goes as it is. */
  time?: string
  /** Fields that need a value, with what the page says without one. A bill with them needs lines, too. */
  needed?: Record<string, string>
  /** The field of the partner, where all lines have the same one, and what the page says of another. */
  partner?: [field: string, fault?: string]
  line: LineKind
  /** Fields of lines that else don't leave the page. */
  keeps?: readonly string[]
  /** What its cards show of a line under further names. */
  shows?(line: Row): Row
  /** Fields of a new bill beside those that all have. Without this it is never new. */
  create?(user: ReturnType<typeof currentUser>): Row | Promise<Row>
  from?: BillSource
  /** Its return, made of rows of its own: those that lie in the same place are marked by `current`. */
  returns?: BillSource & { title: string; line: LineKind; cards: LineLook; sends?: Row }
  /** What its return is called, where none begins here. */
  returnTitle?: string
  /** The kind whose approval a bill goes through, where that isn't always its own. */
  approvedAs?(bill: DocumentRecord): DocumentKind
  /** Goes with a reversal. */
  reversal?(bill: DocumentRecord): Row
}

/** The card of a line, or its key in the table of details. */
type LineLook = Card | DetailKey

/** A bill whose lines follow from the orders of one partner: `StockLines` shows them. */
export interface TradeBillKind extends StockBillKind {
  /** The cards of its lines while it is new, and later. */
  cards: { made: LineLook; stored: LineLook }
  /** The system parameter that can turn the marks for picked lines off. */
  picking?: string
}

/**
 * What a stock bill of any kind says to `useDocumentPage`: opens or makes it, completes, checks and sends it.
 *
 * A row becomes a line once, as it arrives; from then on the line is edited, sent and read under its own names. On the
 * page all numbers are positive, and returns are sent with negative ones. A small kind:
 *
 *   const bill = useDocumentPage(
 *     stockBill({
 *       kind: kinds.outsourcingIn,
 *       direction: 1,
 *       line: otherBill,
 *       create: ({ UserId }) => ({ StockBill_Receiver: UserId }),
 *       from: orderedGoods('chooseOutSourceInList'),
 *     }),
 *   )
 */
export function stockBill(own: StockBillKind): DocumentOptions {
  const { kind, returnTitle = own.returns?.title } = own
  /** What a new bill is made of. */
  let made: { source?: BillSource; rows: Row[] } = { rows: [] }

  return {
    kind,
    lists: ['userListToSelectList', 'departmentList', 'currencyList'],
    opened(query) {
      const found = openedBill(own, query)
      if (typeof found === 'object') made = found
      return typeof found === 'string' ? found : undefined
    },
    create: own.create && (() => newBill(own, made)),
    loaded: async (bill, before, part) => {
      const lines = await completeLines(own, bill.Details ?? [], { part })
      const picked = before.Details?.filter((line) => line.isPick).map((line) => line.F_Id)
      return {
        ...bill,
        Details: lines.map((line) => ({
          ...(bill.StockBill_Returns ? withSign(line, 1) : line),
          isPick: line.isPick || picked?.includes(line.F_Id),
        })),
      }
    },
    line: own.line,
    check: (bill) => own.needed && gapIn(bill, own.needed),
    // goods come back at the price at which they went
    confirm: async (bill) => (bill.StockBill_Returns ? undefined : own.from?.confirm?.(bill, own.line)),
    body: (bill) => ({
      ...bill,
      ...(own.time && {
        StockBill_DateTime: String(bill.StockBill_DateTime ?? '').slice(0, 10) + own.time,
      }),
      DecimalDigits: bill.StockBill_DecimalDigits ?? bill.DecimalDigits,
      Details: bill.Details?.map((line, Sort) => sentLine(own, line, !!bill.StockBill_Returns, Sort)),
    }),
    approvedAs: own.approvedAs,
    reversal: own.reversal,
    title: returnTitle
      ? ({ StockBill_Returns }) => (StockBill_Returns ? returnTitle : kind.title)
      : undefined,
  }
}

function sentLine({ keeps }: StockBillKind, line: Row, isReturn: boolean, Sort: number): Row {
  const sent: Row = { ...(isReturn ? withSign(line, -1) : line), Sort }
  for (const name of ['isPick', 'rowId']) if (!keeps?.includes(name)) delete sent[name]
  return sent
}

const rowsIn = (key: HandOff): Row[] => {
  const found = takeHandOff(key) as Row[] | { arr?: Row[] } | undefined
  return (Array.isArray(found) ? found : found?.arr) ?? []
}

/** The id of a stored bill, or the rows for a new one. What was handed over is taken in any case. */
function openedBill({ kind, from, returns }: StockBillKind, query: Query) {
  const isMarked = Number(takeHandOff('current')) === 2
  const rows = from ? rowsIn(from.handOff) : []
  const isShared = returns?.handOff === from?.handOff
  const returned = !returns ? [] : isShared ? (isMarked ? rows : []) : rowsIn(returns.handOff)

  const id = openedId(kind, query)
  if (!id && returned.length) return { source: returns, rows: returned }
  return String(id || (rows[0]?.StockBillId ?? '')) || { source: from, rows }
}

async function newBill(own: StockBillKind, made: { source?: BillSource; rows: Row[] }) {
  const { source } = made
  // some rows only name their department or their warehouse
  await Promise.allSettled([baseList('departmentList'), baseList('stockList')])
  const rows = source ? await wholeRows(own, source, made.rows) : []
  const user = currentUser()
  const isReturn = !!rows.length && source === own.returns
  const Details = source ? await newLines(own, source, rows) : []
  return {
    F_Id: '',
    StockBill_Name: '',
    StockBill_Type: own.kind.type,
    StockBill_Direction: own.direction,
    StockBill_Returns: isReturn,
    StockBill_Iszg: false,
    StockBill_DateTime: today(),
    StockBill_Biller: user.UserId,
    StockBill_Department: '',
    Remark: '',
    Attachment: [],
    ...(await currencyOf(Details)),
    ...(await own.create!(user)),
    ...(rows[0] && source!.head(rows[0])),
    ...(isReturn && own.returns!.sends),
    Details,
  }
}
