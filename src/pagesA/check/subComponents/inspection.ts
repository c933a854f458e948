import type { Part } from '@/api/part'
import { kinds } from '@/document/kinds'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import { attachUnits } from '@/lines/attachUnits'
import { currentUser } from '@/session/currentUser'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { countedLine, inspectionOf, rateOf, slipIn } from './inspectionLine'
import { lastUnjudged, restored } from './measurements'

/** A line whose units are unknown counts in proportion to what it came with. */
const withUnits = (lines: readonly Row[], part?: Part) =>
  attachUnits({ prefix: 'InspectionEntry' }, lines, { part, mayLack: true })

/** What an inspection says to `useDocumentPage`. */
export const inspection: DocumentOptions = {
  kind: kinds.inspection,
  lists: ['stockList'],
  messageTime: 1500,
  async create(_query, { InspectionList: rows }) {
    const { Details, ...head } = rows ? inspectionOf(rows) : { Details: [] }
    return {
      Inspection_DateTime: getShijian(),
      // of one that is made from rows the server knows who saves it
      Inspection_Biller: rows ? '' : currentUser().UserId,
      ...head,
      Details: (await withUnits(Details)).map(countedLine),
    }
  },
  loaded: async (record, before, part) => ({
    ...record,
    Details: (await withUnits(record.Details ?? [], part)).map((line, i) =>
      stored(line, before.Details?.[i]),
    ),
  }),
  check: faultIn,
  // what a slip has set aside may be large, and only this page can bring it back
  body: ({ Details, ...record }) => ({
    ...record,
    Details: Details?.map((line) => ({ ...line, slip: undefined, ActualsAside: undefined })),
  }),
}

function stored(line: Row, before: Row = {}): Row {
  const { InspectionEntry_Quantity: sent, InspectionEntry_MQuantity: inMainUnits } = line
  return {
    ...restored(line, before),
    slip: slipIn(line, before),
    conversionRate: rateOf(inMainUnits, sent),
    ...(sent === line.InspectionEntry_WaitQuantity && { restInMain: inMainUnits }),
  }
}

const needed = {
  InspectionEntry_Qualified: ['填写', '合格数量'],
  InspectionEntry_Unqualified: ['填写', '不合格数量'],
  InspectionEntry_Result: ['选择', '检验结果'],
  InspectionEntry_MethodNick: ['选择', '检验方式'],
}

/** Of several faults the last is told. */
function faultIn({ Details: lines }: DocumentRecord) {
  if (!lines?.length) return '请填写检验详情'
  const faults = lines.map((line, i) => {
    const unjudged = lastUnjudged(line)
    if (unjudged) return `请选择第${i + 1}行，第${unjudged}项的判定结果`
    const gap = Object.entries(needed).findLast(([field]) => line[field] == null)
    return gap && `请${gap[1][0]}第${i + 1}行${gap[1][1]}`
  })
  return faults.findLast(Boolean)
}
