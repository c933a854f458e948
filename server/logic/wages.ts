/*
 * Builds the wage list from production reports and serves it page by page. For each request
 * `wages` joins the report lines with their step, which carries the rates for pieces and hours,
 * and with their product, which leads to the sales order, department and seller. `sharesOf` then
 * splits a line among its workers, and each share becomes a row with both amounts. Searching and
 * filtering come last, on the finished rows, so they can use joined fields.
 */
import { find, page, type Functions, type Row } from '../engine'
import { products } from '../entities/assignLines'
import { crafts } from '../entities/crafts'
import { reportEntries } from '../entities/reports'
import { textOf } from './attributes'
import { conversionOf, nickOf, rounded } from './lines'

// What workers have earned by pieces and by hours: a row for each worker's share of what a report says.

/** What is said of a product's attributes, as JSON; nothing where that is nothing. */
function propertyOf(product?: Row): string {
  // A missing product or empty text is read as an empty list, since JSON.parse would throw on
  // either.
  const attributes: Row[] = JSON.parse(product?.AssignProduct_AllExtendAttr || '[]')
  const labels = attributes.map((one) => textOf(one.OrderExtendAttr_Value)).filter(Boolean)
  return labels.length ? JSON.stringify(labels.map((label) => ({ value: label, label }))) : ''
}

/** A line that names no workers was made by the one at its head. Who told no hours has his part of the line's. */
function sharesOf(line: Row): [worker: string, pieces: number, hours: number][] {
  // The divisor for shares without a stated proportion: 30 of 40 good pieces give 0.75, so of 8
  // hours on the line the worker gets 6. If both numbers are 0 the division gives NaN, which the
  // last fallback turns into 0.
  const good = Number(line.ReportEntry_Qualified) || 0
  if (!line.Users.length) return [[line.ReportEntry_Employee, good, line.ReportEntry_Hours]]
  return line.Users.map((share: Row) => {
    const own = Number(share.ReportEntryUser_Qualified) || 0
    const part = Number(share.ReportEntryUser_Proportion) / 100 || own / good || 0
    const hours = Number(share.ReportEntryUser_Hours || line.ReportEntry_Hours * part)
    return [share.ReportEntryUser_Employee, own, hours]
  })
}

function wages(book: string): Row[] {
  const steps = new Map(crafts(book).map((step) => [step.rowId, step]))
  const made = new Map(products(book).map((product) => [product.rowId, product]))
  return reportEntries(book)
    .filter((line) => String(line.Report_Status) === '11500' && line.Report_Type === '1')
    .flatMap((line) => {
      const step = steps.get(line.ReportEntry_AssignCraft)
      const product = made.get(line.ReportEntry_AssignProduct)
      const material = find(book, 'Material', line.ReportEntry_Material)
      // A line whose step isn't found keeps its row, with rates and amounts of 0.
      const [byPiece, byHour] = [step?.AssignCraft_Bypcs ?? 0, step?.AssignCraft_Bytime ?? 0]
      const perUnit = conversionOf(book, line.ReportEntry_Material, line.ReportEntry_Unit)
      return sharesOf(line).map(([worker, quantity, ownHours], i) => {
        // Pieces are paid after conversion: with a factor of 10, 5 reported units count as 50
        // pieces and earn 10 at a rate of 0.2.
        const pieces = rounded(quantity * perUnit, 4)
        // Rounded before it is multiplied, so that the amount follows from the hours the row
        // shows.
        const hours = rounded(ownHours)
        return {
          rowId: `${line.ReportEntry_Id}-${i}`,
          Assign_Name: line.Assign_Name,
          AssignDateTime: line.Assign_DateTime,
          SalesOrder_Name: product?.AssignProductSalesOrderName ?? '',
          MaterialProperty: propertyOf(product),
          Material_Name: line.Material_Name,
          Material_Nick: line.Material_Nick,
          Material_Specifications: material?.Material_Specifications ?? '',
          ClosureCustomerShort: line.Customer_Short,
          Report_DateTime: line.Report_DateTime,
          ReportBiller: line.ReportEntry_Biller || line.Report_Biller || line.Create_User,
          Process_Name: line.Process_Name,
          Process_Nick: line.Process_Nick,
          Process_Bytime: byHour,
          ReportEntry_Qualified: pieces,
          ReportEntry_Bypcs: byPiece,
          ReportEntry_BypcsAmount: rounded(pieces * byPiece),
          ReportEntry_Hours: hours,
          ReportEntry_BytimeAmount: rounded(hours * byHour),
          ReportEntry_StartTime: line.ReportEntry_StartTime,
          ReportEntry_Deadline: line.ReportEntry_Deadline,
          ReportEntry_Employee: worker,
          Department_Nick: product?.AssignProductDepartmentNick ?? '',
          // what else it is searched by
          Seller: nickOf(book, 'User', product?.AssignEmployee),
        }
      })
    })
}

export const functions: Functions = {
  'api/SystemManager/Print/HourlyWages': (ask) =>
    page(ask, wages(ask.book), {
      search: [
        'Assign_Name',
        'SalesOrder_Name',
        'Material_Name',
        'Material_Nick',
        'ClosureCustomerShort',
        'Seller',
      ],
      filters: { Employee_Id: (row, worker) => row.ReportEntry_Employee === worker },
    }),
}
