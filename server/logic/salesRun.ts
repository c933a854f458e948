/*
 * Follows one sales order line through purchasing, production and stock, and lets the caller step
 * to the line before or after it. A request is first turned into a position in the list of sold
 * lines; the line at that position supplies the id by which the other documents are searched.
 * Nothing is stored between calls, so stepping finds the position anew each time.
 */
import { refuse, rows, type Ask, type Functions, type Row } from '../engine'
import { products } from '../entities/assignLines'
import { stepsOf } from '../entities/crafts'
import { soldLines } from '../entities/sales'
import { materialNames, rounded } from './lines'
import { isApproved } from './links'

// One line of a sales order through all documents that name it.

/** What approved documents of a kind say for a line: the sum, its unit and the latest date. */
function step(book: string, name: string, field: string, lineId: string, isCounted?: (bill: Row) => boolean) {
  const entry = `${name}Entry`
  // Without `isCounted`, each approved document of the kind takes part.
  const documents = rows(book, name).filter((row) => isApproved(row, name) && (isCounted?.(row) ?? true))
  // Each matching line is paired with its document, so a document that names the sales line twice
  // adds both quantities.
  const found = documents.flatMap((row) =>
    (row.Details as Row[]).filter((line) => line[field] === lineId).map((line) => ({ row, line })),
  )
  // With no match the step is undefined, unlike a step whose quantity adds up to 0.
  if (!found.length) return
  // Quantities are added as they stand and the unit comes from the first line found. Dates are
  // sorted as text, which puts the latest last when they are written year first.
  return {
    [`${entry}_Quantity`]: rounded(
      found.reduce((sum, { line }) => sum + (Number(line[`${entry}_Quantity`]) || 0), 0),
      4,
    ),
    [`${entry}_Unit`]: materialNames(book, entry, found[0]!.line)[`${entry}_UnitNick`],
    [`${name}_DateTime`]: found
      .map(({ row }) => String(row[`${name}_DateTime`]))
      .sort()
      .at(-1),
  }
}

/** The production for a line, and what is in stock of it. */
function production(book: string, lineId: string): Row {
  // The first product that names the line is used; further ones for the same line don't show.
  const made = products(book).find((row) => row.AssignProductSalesOrderEntry === lineId)
  // Spreading the empty object leaves the production keys out of the result.
  if (!made) return {}
  const unit = made.AssignProductMaterialMUnitNick
  // The rate is a percentage: 45 qualified of 60 planned gives 75. With 0 of 0 the division is
  // NaN, which `|| 0` turns into 0.
  return {
    Assign: {
      AssignProduct_Quantity: made.AssignProductMQuantity,
      AssignProduct_Unit: unit,
      Assign_DateTime: made.AssignDateTime,
      AssignProduct_Run: made.AssignProductRun,
    },
    AssignClosure: { Closure_Qualified: made.AssignProductMaterialQualifiedQuantity },
    AssignStockBill: {
      StockBillEntry_Quantity: made.AssignMaterialInPutMQuantity,
      StockBillEntry_Unit: unit,
    },
    AssignReport: stepsOf(book, made.rowId).map((step) => ({
      Process_Name: step.AssignCraft_Name,
      Process_Nick: step.Process_Nick,
      ReportEntry_Qualified: step.AssignCraft_Qualified,
      ReportEntry_QualifiedRate: (step.AssignCraft_Qualified / step.AssignCraft_PlanQuantity) * 100 || 0,
      AssignCraft_PlanQuantity: step.AssignCraft_PlanQuantity,
    })),
  }
}

function run(book: string, place: number): Row | null {
  const line = soldLines(book)[place]
  // Positions -1 and one past the end have no line, which is how stepping beyond either end
  // becomes null.
  if (!line) return null
  const lineId = line.SalesOrderEntry_Id
  // Stock bills are read twice, for goods coming in and goods going out: the two steps differ in
  // the field that names the sales line and in the bill types they accept.
  return {
    SalesOrder: {
      SalesOrderEntry_Id: lineId,
      SalesOrder_Name: line.SalesOrder_Name,
      SalesOrder_DateTime: line.SalesOrder_DateTime,
      SalesOrder_Deadline: line.SalesOrderEntry_Deadline,
      Material_Name: line.SalesOrderEntry_MaterialName,
      Material_Nick: line.SalesOrderEntry_MaterialNick,
      Material_Specifications: line.SalesOrderEntry_MaterialSpecifications,
      SalesOrderEntry_Quantity: line.SalesOrderEntry_Quantity,
      SalesOrderEntry_Unit: line.SalesOrderEntry_UnitNick,
    },
    PurchaseApply: step(book, 'PurchaseApply', 'PurchaseApplyEntry_SalesOrderEntryId', lineId),
    PurchaseOrder: step(book, 'PurchaseOrder', 'PurchaseOrderEntry_SalesOrderEntryId', lineId),
    PurchaseOrderStockBill: step(book, 'StockBill', 'StockBillEntry_SalesOrderEntryId', lineId, (row) =>
      /^(200200|500200)$/.test(row.StockBill_Type),
    ),
    ...production(book, lineId),
    SalesOrderStockBill: step(book, 'StockBill', 'StockBillEntry_TrackSalesOrderEntry', lineId, (row) =>
      /^100100$/.test(row.StockBill_Type),
    ),
  }
}

/**
 * An unknown id has to be refused here. Were -1 passed on, the handler for the next line would add
 * 1 and show the first line of the list. Searching by `SalesOrder_Id` gives the first line of that
 * order.
 */
const placeOf = (ask: Ask, field: string) => {
  const place = soldLines(ask.book).findIndex((row) => row[field] === ask.param('Id'))
  return place < 0 ? refuse('数据不存在或已被删除') : place
}

export const functions: Functions = {
  'api/PSISales/SalesOrder/GetSalesRun': (ask) => run(ask.book, placeOf(ask, 'SalesOrderEntry_Id')),
  'api/PSISales/SalesOrder/GetSalesFirstRun': (ask) => run(ask.book, placeOf(ask, 'SalesOrder_Id')),
  // nothing behind the last one, nor before the first
  'api/PSISales/SalesOrder/GetSalesRunNext': (ask) => run(ask.book, placeOf(ask, 'SalesOrderEntry_Id') + 1),
  'api/PSISales/SalesOrder/GetSalesRunPrev': (ask) => run(ask.book, placeOf(ask, 'SalesOrderEntry_Id') - 1),
}
