import { currenciesWith } from '@/api/currencies'
import type { FieldItem } from '@/component/field-row/fieldItem'
import type { DetailKey } from '@/config/details'
import type { LineKind } from '@/lines/lineKind'
import { statementLine, statementTotals, withOwnUnit } from '@/lines/statementLine'
import { currentUser } from '@/session/currentUser'
import { getShijian, today } from '@/utils/dates'
import { readNumber } from '@/utils/numbers'
import { prefixed, type Row } from '@/utils/records'
import { ownCurrencyTerms, currencyTerms } from './currencyTerms'
import type { IsMeant } from './fields'
import { gapIn } from './gaps'
import { isMeantFor } from './isMeantFor'
import type { DocumentKind } from './kinds'
import type { DocumentOptions, DocumentRecord, useDocumentPage } from './useDocumentPage'

/**
 * What statements of customers and of suppliers differ by. `StatementPage` is the page of both:
 * `pagesA/sales/orderreport/detail.vue` gives it a side.
 */
export interface StatementSide {
  kind: DocumentKind
  line: LineKind
  /** The key of its cards. */
  cards: DetailKey
  /**
   * Who pays or is paid: the fields of the statement, and that of a stock bill, which has his name, too. `fault`: what
   * is said of the goods of another one.
   */
  partner: { id: string; nick: string; of: 'StockBillReceiver' | 'StockBillSender'; fault: string }
  partnerField(statement: ReturnType<typeof useDocumentPage>, isMeant: IsMeant): FieldItem
  /** What is known of a partner who comes with the first rows. */
  terms?(id: string): Promise<Row>
  /** Lets the user choose rows of stock bills. */
  choose(statement: DocumentRecord): Promise<Row[] | undefined>
  /** What the lines of this side have besides. */
  adds(row: Row, line: Row, statement: DocumentRecord): Row
  /** Goes with a reversal. */
  reversal?(statement: DocumentRecord): Row
}

/** What a statement says to `useDocumentPage`. */
export const statement = (side: StatementSide): DocumentOptions => ({
  kind: side.kind,
  lists: ['userListToSelectList', 'departmentList', 'currencyList'],
  create: (_query, { unInvoiceList }) => create(side, unInvoiceList),
  loaded: (record) => ({ ...record, Details: record.Details?.map((line) => withOwnUnit(side.line, line)) }),
  line: side.line,
  check: (record) => gapIn(record, { [side.partner.id]: '请选择客户' }),
  body(record) {
    const lines = (record.Details ?? []).map((line) => ({ ...line, ...side.line.settles?.(line) }))
    return { ...record, Details: lines, ...statementTotals(side.line, lines) }
  },
  reversal: side.reversal,
})

async function create(side: StatementSide, rows: readonly Row[] = []): Promise<DocumentRecord> {
  const { prefix } = side.kind
  const own = {
    Name: '',
    DateTime: today(),
    Deadline: getShijian(),
    SettlementPeriod: '',
    Department: '',
    TaxRate: 0,
    Biller: currentUser().UserId ?? '',
    ActDate: '',
    ActAmount: '',
    ActNumber: '',
  }
  const made: DocumentRecord = {
    F_Id: '',
    ...prefixed(prefix, own),
    ...(await ownCurrencyTerms(prefix)),
    [side.partner.id]: '',
    Remark: '',
    Details: [],
  }
  made.Details = await newLines(side, made, rows)
  return made
}

/**
 * The lines that a statement gets for rows of stock bills: for those of its partner that it lacks. What it doesn't say
 * yet the first row does.
 */
export async function newLines(
  { kind, line, partner, terms, adds }: StatementSide,
  made: DocumentRecord,
  rows: readonly Row[],
): Promise<Row[]> {
  const isFirst = !made[partner.id]
  const id = made[partner.id] || rows[0]?.[partner.of]
  const own = rows.filter((row) => row[partner.of] === id)
  const [first] = own
  if (!first) return []
  const [currencies, known] = await Promise.all([
    currenciesWith(...own.map((row) => row.StockBillEntryCurrency)),
    isFirst ? terms?.(String(id)) : undefined,
  ])
  const header = {
    [partner.id]: id,
    [partner.nick]: first[`${partner.of}Nick`],
    [`${kind.prefix}_Department`]: first.StockBillDepartmentId,
    ...known,
  }
  for (const [name, value] of Object.entries(header)) made[name] ||= value

  const value = String(first.StockBillEntryCurrency ?? '')
  const present = made[`${kind.prefix}_Currency`]
  // one that the partner has brought stays
  if (value && !made.Details?.length && (isFirst || !present || present === value)) {
    const currency = currencies.find((currency) => currency.value === value)
    const ExRate = readNumber(first.StockBillEntryExRate) || currency?.ExRate
    Object.assign(made, currencyTerms(kind.prefix, { ...currency, value, ExRate }, true))
  }

  const charged = made.Details?.map((old) => old[`${line.prefix}_StockBillEntry`]) ?? []
  return own
    .filter((row) => !charged.includes(row.rowId))
    .map((row) => {
      const added = statementLine(row, line, made, currencies)
      return {
        ...added,
        ...goodsOf(partner, { id, nick: row[`${partner.of}Nick`] }),
        ...adds(row, added, made),
      }
    })
}

type Partner = StatementSide['partner']

/** Whose goods a line charges, under the names that its stock bill has for him. */
const goodsOf = ({ of }: Partner, { id, nick }: { id: unknown; nick: unknown }): Row => ({
  [of]: id,
  [`${of}Nick`]: nick,
})

/** Whether another partner is to be charged with the goods on the lines: when they aren't his, the user is asked. */
export async function isMeant(
  { partner }: StatementSide,
  made: DocumentRecord,
  chosen: Parameters<IsMeant>[0],
): Promise<boolean> {
  // a line that doesn't say it has the goods of the partner until now
  const present = goodsOf(partner, { id: made[partner.id], nick: made[partner.nick] })
  const lines = (made.Details ?? []).map((line) => (line[partner.of] ? line : { ...line, ...present }))
  const others = lines.filter((line) => line[partner.of] !== chosen.id)
  if (!others.length) return true
  const owners = others.map((line) => line[`${partner.of}Nick`])
  if (!(await isMeantFor(chosen.nick, owners, '确定更换吗？'))) return false
  made.Details = lines
  return true
}
