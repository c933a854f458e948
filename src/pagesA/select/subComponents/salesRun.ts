/*
 * Turns the records around one sales order line into texts and steps for display. `drawRun` takes
 * the records apart and passes quantities through `step`, which gives a list of one step or none,
 * so that spreading it leaves out what hasn't begun. Quantities that are zero, missing or not
 * numbers give no step, while negative ones do. Processes are filtered by their planned quantity
 * instead, and the deadline is counted in whole days from today.
 */
import type { LineStep } from '@/component/StepLine.vue'
import { getDiffDay, today } from '@/utils/dates'
import { floatSub, showNumber, valueText } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/** One line of a sales order with all that was bought, made and shipped for it; what hasn't begun is missing. */
export interface SalesRun {
  SalesOrder: Row
  PurchaseApply?: Row | null
  PurchaseOrder?: Row | null
  PurchaseOrderStockBill?: Row | null
  Assign?: Row | null
  /**
   * Read only when `AssignStockBill` is there too, as the quantity waiting for stock is the
   * difference of the two.
   */
  AssignClosure?: Row | null
  AssignStockBill?: Row | null
  AssignReport?: Row[] | null
  SalesOrderStockBill?: Row | null
}

/**
 * Keyed by `AssignProduct_Run` as a string; a code that isn't listed gives an empty state.
 */
const runs: Record<string, string> = {
  10000: '已审核未下达',
  11200: '已下达未开工',
  11300: '已开工生产中',
  11400: '已暂停',
  11500: '已完工',
}

/**
 * The first ten characters are the date whether a space or a T follows them; null and undefined
 * give an empty string.
 */
const day = (time: unknown) => String(time ?? '').slice(0, 10)
/**
 * Empty texts are dropped before joining, so a missing unit or name leaves no double or trailing
 * space.
 */
const joined = (...values: unknown[]) => values.map(valueText).filter(Boolean).join(' ')

/** A step, once there is a quantity. */
const step = (
  title: string,
  quantity: unknown,
  unit: unknown,
  more?: Omit<LineStep, 'title' | 'quantity'>,
): LineStep[] => (Number(quantity) ? [{ title, quantity: joined(quantity, unit), ...more }] : [])

/** What the page shows of a line. */
export function drawRun({ SalesOrder: order, ...run }: SalesRun) {
  const { PurchaseApply: applied, PurchaseOrder: ordered, PurchaseOrderStockBill: received } = run
  const { Assign: assigned, AssignClosure: closed, AssignStockBill: stored } = run
  const { SalesOrderStockBill: shipped } = run
  // The quantity waiting for stock is shown in this unit as well, since no unit is read from the
  // closure.
  const unit = stored?.StockBillEntry_Unit
  return {
    order: [
      ['订单号', valueText(order.SalesOrder_Name)],
      ['产品', joined(order.Material_Name, order.Material_Nick, order.Material_Specifications)],
      ['数量', joined(order.SalesOrderEntry_Quantity, order.SalesOrderEntry_Unit)],
      ...(order.SalesOrder_Deadline ? [['交货日期', deadline(order.SalesOrder_Deadline)]] : []),
    ],
    purchase: [
      ...step('采购申请', applied?.PurchaseApplyEntry_Quantity, applied?.PurchaseApplyEntry_Unit, {
        note: day(applied?.PurchaseApply_DateTime),
      }),
      ...step('采购订单', ordered?.PurchaseOrderEntry_Quantity, ordered?.PurchaseOrderEntry_Unit, {
        note: `最近订单日期：${day(ordered?.PurchaseOrder_DateTime)}`,
      }),
      ...step('采购入库', received?.StockBillEntry_Quantity, received?.StockBillEntry_Unit, {
        note: `最近入库日期：${day(received?.StockBill_DateTime)}`,
      }),
    ],
    production: [
      ...step('已生成生产工单', assigned?.AssignProduct_Quantity, assigned?.AssignProduct_Unit, {
        note: day(assigned?.Assign_DateTime),
        state: runs[String(assigned?.AssignProduct_Run)] ?? '',
      }),
      ...(stored
        ? [
            ...step(
              '完工待入库数量',
              floatSub(closed?.Closure_Qualified, stored.StockBillEntry_Quantity),
              unit,
            ),
            ...step('已入库数量', stored.StockBillEntry_Quantity, unit),
          ]
        : []),
    ],
    processes: (run.AssignReport ?? [])
      .filter(({ AssignCraft_PlanQuantity: planned }) => Number(planned))
      .map((row) => ({
        title: joined(row.Process_Name, row.Process_Nick),
        note: `${valueText(row.ReportEntry_Qualified || 0)}/${valueText(row.AssignCraft_PlanQuantity)}`,
        rate: `${showNumber(row.ReportEntry_QualifiedRate || 0, 2, 'plain')}%`,
      })),
    sales: step('已出库数', shipped?.StockBillEntry_Quantity, shipped?.StockBillEntry_Unit, {
      note: day(shipped?.StockBill_DateTime),
    }),
  }
}

/** The day, with the days that are left from today on. */
function deadline(time: unknown) {
  // Both sides are plain days, so the hour plays no part. On 2026-03-10 a deadline of 2026-03-11
  // gives 1 and one of 2026-03-07 gives -3.
  const days = getDiffDay(today(), day(time))
  // The word carries the sign, so -3 reads as 3 days overdue; 0 still counts as days left.
  return `${day(time)} ${days < 0 ? '超期' : '剩余'}天数：${Math.abs(days)}`
}
