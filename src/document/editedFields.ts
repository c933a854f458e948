import type { Edited } from '@/api/othersChanges'
import type { DocumentKind } from './kinds'

/** What stands among the fields of a document and its lines, though the server works it out at each reading. */
const workedOut = new RegExp(
  [
    // what other records are called; the document's own number ends in "_Name"
    /[a-z](Nick|Name|Specifications)$/,
    // the stock, and what it has cost
    /Inventory|Cost/,
    // what is still to be delivered, inspected or paid
    /Wait|Demand/,
    // what has been delivered; not all of them spell it right
    /Al(re|r)ady/,
    // what bills and inspections have taken of a line, and what they have left
    /(StockBill|Inspection)(Quantity|Left)$/,
    // what was ordered of a line that somebody applied for, and what an order was paid
    /_(Purchase|Receipt)$/,
    // pieces that lie ready for the next process
    /Hold/,
    // what a process is to make, which follows from its order
    /^(ReportEntry|AssignCraft)_PlanQuantity$/,
    // the number and the state that an order gives its new products
    /^AssignProduct_(Name|Run)$/,
    // sums of the lines
    /(TotalAmount|SumTotal)$/,
    // how many files there are, and how often it was printed
    /(File|Attachment|Print)Count$/,
  ]
    .map(({ source }) => source)
    .join('|'),
)

/** Fields that can be edited though they lack the prefix of the document, and those that hold lines. */
const common =
  /^(Remark|Attachment|Details|Children|Crafts|PlaceDetails|Users|Faults|Actuals|TransferInStock)$/

/** For `othersChanges`: what can be edited of a document of this kind. */
export function editedFields({ prefix, parts = [] }: DocumentKind): Edited {
  const own = new RegExp(`^(${[prefix, ...parts].join('|')})[A-Za-z]*_`)
  return (field) => common.test(field) || (own.test(field) && !workedOut.test(field))
}
