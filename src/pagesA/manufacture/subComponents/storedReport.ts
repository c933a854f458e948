import { kinds } from '@/document/kinds'
import type { DocumentOptions } from '@/document/useDocumentPage'
import { floatAdd } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { inProportion, type Share } from './reportShares'

// A stored report, whose quantities are corrected.

/** Pieces that went to a supplier: nothing was made yet. */
export const isSentOut = ({ Report_Type }: Row) => Number(Report_Type) === 2

/** What was made, from what is good and what is defective; pieces of a supplier were received before. */
export function madeOf(line: Row): Row {
  const made = floatAdd(line.ReportEntry_Qualified, line.ReportEntry_Scrap)
  return { ReportEntry_Quantity: made, ...(!line.ReportEntry_IsOts && { ReportEntry_Receive: made }) }
}

/** The workers of a line are paid for what it says now; each keeps his part of what it said when it was `stored`. */
export const workersOf = ({ stored, ...line }: Row): Share[] =>
  inProportion((line.Users ?? []) as Share[], (stored ?? line) as Row, line)

export const storedReport: DocumentOptions = {
  kind: kinds.processReport,
  lists: ['userListToSelectList', 'stationList', 'stockList'],
  messageTime: 2000,
  line: { prefix: 'ReportEntry', mayBeNone: true },
  loaded: (report) => ({ ...report, Details: report.Details?.map((line) => ({ ...line, stored: line })) }),
  check: ({ Details, ...report }) =>
    !isSentOut(report) && Details?.some((line) => !madeOf(line).ReportEntry_Quantity)
      ? '请输入合格数或报废数'
      : undefined,
  body: ({ Details, ...report }) => ({
    ...report,
    Details: Details?.map((line) => ({
      ...line,
      stored: undefined,
      ...(!isSentOut(report) && { ...madeOf(line), Users: workersOf(line) }),
    })),
  }),
}
