import { kinds } from '@/document/kinds'
import type { DocumentOptions } from '@/document/useDocumentPage'
import { floatSub, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { correctedShares } from './workReport'

// A stored report, whose quantities are corrected.

/** Pieces that went to a supplier: nothing was made yet. */
export const isSentOut = ({ Report_Type }: Row) => Number(Report_Type) === 2

/** What was made, from what is good and what is defective; pieces of a supplier were received before. */
export function madeOf(line: Row): Row {
  const made = floatSub(readNumber(line.ReportEntry_Qualified), -readNumber(line.ReportEntry_Scrap))
  return { ReportEntry_Quantity: made, ...(!line.ReportEntry_IsOts && { ReportEntry_Receive: made }) }
}

export const storedReport: DocumentOptions = {
  kind: kinds.processReport,
  lists: ['userListToSelectList', 'stationList', 'stockList'],
  messageTime: 2000,
  line: { prefix: 'ReportEntry', mayBeNone: true },
  check: ({ Details, ...report }) =>
    !isSentOut(report) && Details?.some((line) => !madeOf(line).ReportEntry_Quantity)
      ? '请输入合格数或报废数'
      : undefined,
  body: (report) =>
    isSentOut(report)
      ? report
      : { ...report, Details: report.Details?.map((line) => withShares({ ...line, ...madeOf(line) })) },
}

/** The workers are paid for what their line says. */
const withShares = (line: Row): Row => ({
  ...line,
  Users: correctedShares((line.Users ?? []) as Row[], line),
})
