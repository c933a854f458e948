/*
 * Turns materials that production orders still lack into a purchase application or a purchase
 * order. The request body lists the chosen rows with their quantities; one shared helper checks
 * them against the current demand and converts the units, and each handler then maps the result to
 * document lines. The lines keep the id of the production row they came from.
 */
import { act, day, find, refuse, type Ask, type Functions, type Row } from '../engine'
import { neededMaterials } from '../entities/assignLines'
import { currencies } from '../entities/finance'
import { ordinary } from '../entities/purchaseOrders'
import { materialLine, rounded, tradeLine, unitFor } from './lines'

// Purchase documents for materials that production orders need.

/** The chosen materials that are still to be bought, with so much of each in its purchase unit. */
function wanted(ask: Ask) {
  // Chosen rows are looked up in the demand as it stands now, so an id that is no longer listed
  // there is refused.
  const needed = new Map(neededMaterials(ask.book).map((row) => [row.rowId, row]))
  // A body that isn't an array counts as an empty choice and is refused.
  const entries = Array.isArray(ask.body) ? (ask.body as Row[]) : []
  if (!entries.length) refuse('没有选择材料')
  return entries.map((entry) => {
    const row = needed.get(entry.ApplySourceEntryId) ?? refuse('工单材料不存在或工单未审核')
    // Text that is no number becomes 0 here, which the next check refuses together with negative
    // amounts and amounts above the open demand.
    const quantity = Number(entry.MaterialQuantity) || 0
    if (quantity <= 0 || quantity > row.Demand)
      refuse(`${row.AssignName} 的 ${row.AssignEntryMaterialNick} 只需再购 ${row.Demand}`)
    const material = find(ask.book, 'Material', row.AssignEntryMaterialId)!
    // Scales by the row's own ratio of main to entered quantity, then divides by the size of the
    // purchase unit. Wanting 5 from a row of 10 that equals 20 in main units gives 10; with a
    // conversion of 4 that is 2.5 purchase units.
    const main = rounded((quantity * row.AssignEntryMQuantity) / row.AssignEntryQuantity, 4)
    const inUnit = rounded(main / unitFor(material, 'Unit_Purchase').Unit_Conversion, 6)
    return { row, material, main, inUnit, supplier: entry.MaterialSupplier ?? '' }
  })
}

/**
 * In both handlers `wanted` runs before `act` is called, so one refused entry stops the request
 * before a document is added.
 */
export const functions: Functions = {
  'api/PSIPurchase/PurchaseApply/GeneratePurchaseApply': (ask) =>
    act(ask, 'PurchaseApply', 'Add', {
      PurchaseApply_Status: '10000',
      PurchaseApply_DateTime: day(0),
      PurchaseApply_Deadline: day(7),
      PurchaseApply_Employee: ask.user,
      PurchaseApply_Department: find(ask.book, 'User', ask.user)?.User_Department ?? '',
      PurchaseApply_Reason: '生产备料',
      Details: wanted(ask).map(({ row, material, main, inUnit, supplier }, Sort) => ({
        ...materialLine('PurchaseApplyEntry', material, inUnit, 'Unit_Purchase'),
        PurchaseApplyEntry_MQuantity: main,
        PurchaseApplyEntry_Deadline: row.AssignEntry_PlanDate || day(7),
        PurchaseApplyEntry_Employee: ask.user,
        PurchaseApplyEntry_Supplier: supplier,
        PurchaseApplyEntry_AssignEntry: row.rowId,
        Remark: row.AssignProductRemark,
        Sort,
      })),
    }).PurchaseApply_Name,

  'api/PSIPurchase/PurchaseOrder/GeneratePurchaseOrder'(ask) {
    const chosen = wanted(ask)
    // An order has a single supplier: the first chosen entry that names one decides for all lines.
    // If none is found, the supplier stays empty and the tax rate falls back to 13.
    const supplier = find(ask.book, 'Supplier', chosen.find((one) => one.supplier)?.supplier)
    // The header and the lines read the same terms, so tax rate, currency and exchange rate agree
    // between them. `as const` keeps `use` a literal type instead of a plain string.
    const terms = {
      use: 'Unit_Purchase',
      taxRate: supplier?.Supplier_TaxRate ?? 13,
      currency: currencies.cny,
      exRate: 1,
    } as const
    return act(ask, 'PurchaseOrder', 'Add', {
      PurchaseOrder_Status: '10000',
      PurchaseOrder_Type: ordinary,
      PurchaseOrder_DateTime: day(0),
      PurchaseOrder_Supplier: supplier?.F_Id ?? '',
      PurchaseOrder_Currency: terms.currency,
      PurchaseOrder_ExRate: terms.exRate,
      PurchaseOrder_DecimalDigits: 2,
      PurchaseOrder_TaxRate: terms.taxRate,
      PurchaseOrder_Employee: ask.user,
      PurchaseOrder_Department: find(ask.book, 'User', ask.user)?.User_Department ?? '',
      Details: chosen.map(({ row, material, main, inUnit }, Sort) => ({
        ...tradeLine('PurchaseOrderEntry', material, inUnit, {
          ...terms,
          price: material.Material_PurchasePrice ?? 0,
        }),
        PurchaseOrderEntry_MQuantity: main,
        PurchaseOrderEntry_Deadline: row.AssignEntry_PlanDate || day(7),
        PurchaseOrderEntry_AsignName: row.AssignName,
        PurchaseOrderEntry_AssignEntry: row.rowId,
        Remark: row.AssignProductRemark,
        Sort,
      })),
    }).PurchaseOrder_Name
  },
}
