/*
 * Describes to the document page what a new inspection plan starts with and which fields each of
 * its rows must have.
 */
import { kinds } from '@/document/kinds'
import type { DocumentOptions } from '@/document/useDocumentPage'

/** What is measured of a product, and within which limits. */
export const inspectionPlan: DocumentOptions = {
  kind: kinds.inspectionPlan,
  create: () => ({ Details: [{}], Attachment: [] }),
  filesApart: 'SystemManager',
  messageTime: 1500,
  check({ Details }) {
    if (!Details?.length) return '请填写检验详情'
    // Of several gaps the last one is told: a lone empty row gets the message about its tool.
    return Details.flatMap((item, i) => [
      item.PlanEntry_Step == null && `请填写第${i + 1}行检验项目`,
      item.PlanEntry_Item == null && `请填写第${i + 1}行检验项目验收标准`,
      item.PlanEntry_Tool == null && `请选择第${i + 1}行检验工具/方法`,
    ]).findLast((fault) => typeof fault === 'string')
  },
}
