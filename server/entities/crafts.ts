/*
 * Puts together one row for each step of each product in production orders. Quantities come from
 * sums over other documents, kept by step id, and the order's data from the products. Steps depend
 * on their neighbours: what the one before made well is what this one can receive. The rows are
 * the same for everybody; only operable adds what depends on the user, and the lists are served
 * from there.
 */
import { derived, find, page, rows, type Ask, type Functions, type Row } from '../engine'
import { materialNames, nickOf, rounded } from '../logic/lines'
import { taken } from '../logic/links'
import { products } from './assignLines'

// The steps of production orders: what has come to each of them, what was made there and what can go on.

/** The latest start or pause of each step, by its id. */
const busy = derived((book) => {
  // Rows come newest first, so the first one met for a step is its latest and later ones are
  // passed over.
  const latest = new Map<string, Row>()
  for (const hour of rows(book, 'AssignHour'))
    if (!latest.has(hour.AssignHour_AssignCraft)) latest.set(hour.AssignHour_AssignCraft, hour)
  return latest
})

/** One row for each step, under the names of all lists that tell of it. */
export const crafts = derived((book): Row[] => {
  // Keyed by product id, so that each step finds its order's data without a search.
  const made = new Map(products(book).map((row) => [row.rowId, row]))
  const [received, done, good, scrap] = [
    taken(book, 'stepReceived'),
    taken(book, 'stepDone'),
    taken(book, 'stepGood'),
    taken(book, 'stepScrap'),
  ]
  // the first start is the last of the rows
  const begun = new Map(rows(book, 'AssignHour').map((hour) => [hour.AssignHour_AssignCraft, hour]))
  // The index is the place within the product's own steps, not within the whole list; neighbours
  // are found by it.
  const steps = rows(book, 'Assign').flatMap((assign) =>
    (assign.Children as Row[]).flatMap((product) =>
      (product.Crafts as Row[]).map((step, i) => ({ product, step, i })),
    ),
  )
  return steps.map(({ product, step, i }) => {
    // Reads a sum for this step or, with a place, for another step of the same product. Before the
    // first and after the last step there is none, which gives 0.
    const of = (sums: Map<string, number>, place = i) => sums.get(product.Crafts[place]?.F_Id) ?? 0
    const own = made.get(product.F_Id)!
    const plan = step.AssignCraft_PlanQuantity || 0
    const quantity = of(done)
    // What could come to this step but hasn't yet. The first step draws on the plan, the others on
    // the good pieces of the step before: 50 good there and 30 received here leave 20. Receiving
    // more than that gives 0, not a negative number.
    const held = rounded(Math.max((i ? of(good, i - 1) : plan) - of(received), 0), 4)
    const process = find(book, 'Process', step.AssignCraft_Process)
    const nick = (place: number) => nickOf(book, 'Process', product.Crafts[place]?.AssignCraft_Process)
    // The second condition keeps a step without a plan from counting as done before anything was
    // made.
    const isDone = quantity >= plan && quantity > 0
    const last = busy(book).get(step.F_Id)
    // A step without a unit of its own is counted in the main unit of the product.
    const unit = materialNames(book, 'Step', {
      Step_Material: product.AssignProduct_Material,
      Step_Unit: step.AssignCraft_Unit || product.AssignProduct_MUnit,
    })
    const supplier = nickOf(book, 'Supplier', step.AssignCraft_Supplier)
    // The stored step is spread first so that the computed values replace its fields of the same
    // name. Many values appear twice, under AssignCraft and AssignProductCraft, and must be
    // changed together. Busy is held to 2 at most for an unfinished step, which leaves 3 to mean
    // done. Run becomes 11300 as soon as something was received or made, even without a recorded
    // start.
    return {
      ...step,
      rowId: step.F_Id,
      Process_Name: process?.Process_Name ?? step.AssignCraft_Name,
      Process_Nick: process?.Process_Nick ?? step.AssignCraft_Nick,
      AssignCraft_Id: step.F_Id,
      AssignCraft_PlanQuantity: plan,
      AssignCraft_Receive: of(received),
      AssignCraft_Quantity: quantity,
      AssignCraft_Qualified: of(good),
      AssignCraft_Scrap: of(scrap),
      AssignCraft_Send: quantity,
      AssignCraft_Hold: held,
      // it goes on once its last report is taken back
      AssignCraft_Busy: isDone ? 3 : Math.min(last?.AssignHour_Busy ?? 0, 2),
      AssignCraft_Run: isDone ? '11500' : quantity || of(received) ? '11300' : '10000',
      AssignCraft_HasInspection: /检/.test(process?.Process_Nick ?? ''),
      AssignCraft_Station: last?.AssignHour_Station ?? '',
      AssignCraft_Department: product.AssignProduct_Department,
      AssignCraft_Unit: step.AssignCraft_Unit || product.AssignProduct_MUnit,
      AssignCraft_UnitNick: unit.Step_UnitNick,

      AssignProductCraftId: step.F_Id,
      AssignProductCraftProcess: step.AssignCraft_Process,
      AssignProductCraftProcessName: process?.Process_Name ?? '',
      AssignProductCraftProcessNick: process?.Process_Nick ?? '',
      AssignProductCraftPlanQuantity: plan,
      AssignProductCraftActualQuantity: quantity,
      AssignProductCraftReceive: of(received),
      AssignProductCraftSend: quantity,
      AssignProductCraftHold: held,
      AssignProductCraftIsOts: !!step.AssignCraft_IsOts,
      AssignProductCraftSupplier: step.AssignCraft_Supplier ?? '',
      AssignProductCraftSupplierNick: supplier,
      AssignProductCraftPrevProcessNick: nick(i - 1),
      AssignProductCraftPrevProcessQuantity: i ? of(good, i - 1) : 0,
      AssignProductCraftNextProcessNick: nick(i + 1),
      AssignProductCraftNextProcessQuantity: of(done, i + 1),
      AssignProductCraftRemark: step.Remark ?? '',

      AssignProductCraftStime: step.AssignCraft_Stime,
      AssignProductCraftActualStartTime: begun.get(step.F_Id)?.AssignHour_Time ?? '',

      AssignId: own.AssignId,
      AssignName: own.AssignName,
      AssignDate: own.AssignDateTime,
      AssignBiller: own.AssignBiller,
      AssignType: own.AssignType,
      AssignTypeId: own.AssignTypeId,
      AssignCustomerNick: own.AssignCustomerNick,
      AssignProductId: own.AssignProductId,
      AssignProductName: own.AssignProductName,
      AssignProductRun: own.AssignProductRun,
      AssignProductMaterialId: own.AssignProductMaterialId,
      AssignProductMaterialName: own.AssignProductMaterialName,
      AssignProductMaterialNick: own.AssignProductMaterialNick,
      AssignProductMaterialSpecifications: own.AssignProductMaterialSpecifications,
      AssignProductMaterialMeasure: own.AssignProductMaterialMUnitNick,
      AssignProduct_Unit: own.AssignProductMaterialMUnit,
      AssignProductSalesOrder: own.AssignProductSalesOrder,
      SalesOrder_Name: own.AssignProductSalesOrder,
      AssignProductCustomerNick: own.AssignProductCustomerNick,
      AssignProductDepartment: own.AssignProductDepartment,
      AssignCraft_DepartmentNick: own.AssignProductDepartmentNick,
      AssignProductBatchNo: own.AssignProductBatchNo,
      AssignProductDeliveryDate: own.AssignProductSalseOrderDeadline,
      AssignProduct_AllExtendAttr: own.AssignProduct_AllExtendAttr,
      ProductRemark: own.AssignProductRemark,
    }
  })
})

/**
 * Groups keep the order of crafts, so the steps of a product stay in their sequence.
 */
const byProduct = derived((book) => {
  const groups = new Map<string, Row[]>()
  for (const row of crafts(book))
    groups.set(row.AssignProductId, [...(groups.get(row.AssignProductId) ?? []), row])
  return groups
})

/** The steps of a product of an order. */
export const stepsOf = (book: string, product: string): Row[] => byProduct(book).get(product) ?? []

/** The steps, with what the user who asks may do at them. */
export const operable = (ask: Ask): Row[] =>
  crafts(ask.book).map((row) => {
    // A step that names no employees is open to everybody, and its OperateRange is then empty.
    const people: string[] = row.AssignCraft_Employees ?? []
    return {
      ...row,
      CanOperate: !people.length || people.includes(ask.user),
      OperateRange: people.map((one) => nickOf(ask.book, 'User', one)).join(','),
    }
  })

/**
 * The filter expects a list of product ids and keeps the steps of all of them.
 */
const list = (ask: Ask) =>
  page(ask, operable(ask), {
    filters: { AssignProductIds: (row, ids) => (ids as unknown[]).includes(row.AssignProductId) },
  })

export const functions: Functions = {
  'api/Manufacture/AssignCraft/GetList': list,
  'api/Manufacture/AssignCraft/GetAssignCraftList': list,
}
