import type { Edited } from '@/api/othersChanges'
import type { DocumentKind } from './kinds'

/**
 * What the server works out at each reading, though it stands among the fields of the document: names of other records,
 * stock and costs, what is still open of a source or was taken of the line already, and sums. What it counts: files and
 * prints. And what it gives a new product of an order: its number, its state, and the plan of its steps.
 */
const workedOut =
  /[a-z](Nick|Name|Specifications)$|Inventory|Cost|Wait|Al(re|r)ady|Demand|Hold|(StockBill|Inspection)(Quantity|Left)$|(File|Attachment|Print)Count$|(TotalAmount|SumTotal)$|_(Purchase|Receipt)$|^(ReportEntry|AssignCraft)_PlanQuantity$|^AssignProduct_(Name|Run)$/

/** Without the prefix of the document, or with lines. */
const common =
  /^(Remark|Attachment|Details|Children|Crafts|PlaceDetails|Users|Faults|Actuals|TransferInStock)$/

/** For `othersChanges`: what can be edited of a document of this kind. */
export function editedFields({ prefix, parts = [] }: DocumentKind): Edited {
  const own = new RegExp(`^(${[prefix, ...parts].join('|')})[A-Za-z]*_`)
  return (field) => common.test(field) || (own.test(field) && !workedOut.test(field))
}
