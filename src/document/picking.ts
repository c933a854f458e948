import { shallowRef } from 'vue'
import { askErp } from '@/api/askErp'
import { getParameter } from '@/api/proposals'
import { failureText } from '@/api/send'
import { usePage } from '@/host'
import { batchOf } from '@/lines/stockOnHand'
import { scanner } from '@/platform'
import type { useDocumentPage } from './useDocumentPage'

/** What the server reads out of a label. */
interface Label {
  /** The material's code. */
  Material?: string | null
  BatchNo?: string | null
  SKU?: string | null
  InDate?: string | null
  Stock?: string | null
}

/**
 * For setup(): the lines of a stock bill are marked as picked by hand, or by scanning the labels of the goods. The
 * system parameter says whether there are marks: at 0 there are none; what the others mean depends on the bill.
 */
export function usePicking(doc: ReturnType<typeof useDocumentPage>, parameter?: string) {
  const page = usePage()
  const setting = shallowRef<number>()
  if (parameter)
    doc.hold(
      getParameter(parameter).then(
        (value) => void (setting.value = value == null ? undefined : Number(value)),
        () => {},
      ),
    )
  return { setting, scan }

  async function scan() {
    const barcode = await scanner.scan()
    if (!barcode) return
    const outcome = await askErp<Label | null>({
      path: 'api/PSIBase/Decode/DecodeSource',
      query: { barcode },
    })
    if (outcome.end !== 'answered') return page.showMsg(failureText(outcome, '拣货失败'))
    const { Material, BatchNo, ...others } = outcome.data ?? {}
    const line = doc.record.Details?.find(
      (line) =>
        (line.MaterialName || line.StockBillEntry_MaterialName) === Material &&
        batchOf(line.StockBillEntry_BatchNo) === batchOf(BatchNo) &&
        (!line.StockBillEntry_SKU || line.StockBillEntry_SKU === others.SKU) &&
        (!line.StockBillEntry_InDate || line.StockBillEntry_InDate === others.InDate) &&
        (!line.Stock_Name || line.Stock_Name === others.Stock),
    )
    if (!line) return page.showMsg('单据中不存在该物料，请重新拣货！')
    page.showMsg(line.isPick ? '已经拣货' : '拣货成功', 'success')
    line.isPick = true
  }
}
