import { refuse, rows, type Ask, type Functions, type Row } from '../engine'
import { soldLines } from '../entities/sales'
import { materialNames, rounded } from './lines'
import { isApproved } from './links'

// One line of a sales order through all documents that name it.

/** What approved documents of a kind say for a line: the sum, its unit and the latest date. */
function step(book: string, name: string, field: string, lineId: string, isCounted?: (bill: Row) => boolean) {
  const entry = `${name}Entry`
  const documents = rows(book, name).filter((row) => isApproved(row, name) && (isCounted?.(row) ?? true))
  const found = documents.flatMap((row) =>
    (row.Details as Row[]).filter((line) => line[field] === lineId).map((line) => ({ row, line })),
  )
  if (!found.length) return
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

const steps = ['下料', '数控车', '去毛刺', '100% 全检']

/** The production for a line: seeded for every other one of our own products. */
function production(line: Row, place: number): Row {
  if (place % 2 || !/^CP/.test(line.SalesOrderEntry_MaterialName)) return {}
  const planned = Math.ceil(line.SalesOrderEntry_MQuantity)
  const made = Math.floor(planned * (place % 4 ? 1 : 0.6))
  const unit = line.SalesOrderEntry_MUnitNick
  return {
    Assign: {
      AssignProduct_Quantity: planned,
      AssignProduct_Unit: unit,
      Assign_DateTime: line.SalesOrder_DateTime,
      AssignProduct_Run: place % 4 ? '11500' : '11300',
    },
    AssignClosure: { Closure_Qualified: made },
    AssignStockBill: { StockBillEntry_Quantity: Math.floor(made * 0.8), StockBillEntry_Unit: unit },
    AssignReport: steps.map((nick, i) => {
      const done = i ? Math.floor(made * (1 - i * 0.05)) : planned
      return {
        Process_Name: `P0${i + 1}0`,
        Process_Nick: nick,
        ReportEntry_Qualified: done,
        ReportEntry_QualifiedRate: (done / planned) * 100,
        AssignCraft_PlanQuantity: planned,
      }
    }),
  }
}

function run(book: string, place: number): Row | null {
  const line = soldLines(book)[place]
  if (!line) return null
  const lineId = line.SalesOrderEntry_Id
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
    ...production(line, place),
    SalesOrderStockBill: step(book, 'StockBill', 'StockBillEntry_TrackSalesOrderEntry', lineId, (row) =>
      /^100100$/.test(row.StockBill_Type),
    ),
  }
}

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
