import { ref } from 'vue'
import type { StockBillKind } from '@/document/stockBill'
import { useDocumentPage, type DocumentRecord } from '@/document/useDocumentPage'
import type { currentUser } from '@/session/currentUser'
import { readNumber } from '@/utils/numbers'
import { ownBill } from './bill'

/** For setup(): a bill for goods that come or go for other reasons than trade. Its lines can be scanned. */
export function useOtherBill(own: Omit<StockBillKind, 'line'>) {
  /** How many labels aren't lines yet. */
  const waiting = ref(0)
  const bill = useDocumentPage({
    ...ownBill(own),
    check: (record) => (waiting.value ? `还有 ${waiting.value} 个标签未处理，单据未保存` : gapIn(record)),
  })
  return { bill, waiting }
}

/** The last line without a warehouse, or else without a quantity. */
function gapIn({ Details }: DocumentRecord) {
  const last = (isFaulty: (line: Record<string, unknown>) => boolean) =>
    (Details ?? []).findLastIndex(isFaulty) + 1
  const unplaced = last((line) => !line.StockBillEntry_Stock)
  const uncounted = last((line) => !readNumber(line.StockBillEntry_Quantity))
  if (unplaced) return `请填写第${unplaced}行仓库`
  if (uncounted) return `请填写第${uncounted}行数量`
}

/** Who makes it is the first to answer for it. */
export const madeBy = ({ UserId, UserDepartmentId, UserDepartment }: ReturnType<typeof currentUser>) => ({
  StockBill_Sender: UserId,
  StockBill_Employee: UserId,
  StockBill_Department: UserDepartmentId,
  StockBillDepartmentNick: UserDepartment,
})
