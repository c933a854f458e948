/*
 * Flattens production orders into the rows that the production lists show. Each order yields one
 * row per product, and each product of an approved order yields one row per material, which
 * carries the product's fields along. Both lists, and the purchase sums they draw on, are held by
 * `derived`, so they stay the same objects until `changed` is called; code that alters stored rows
 * has to call it, and code that wants extra fields has to copy the rows. A request picks its list
 * by tab and hands it to `page` together with the search rules.
 */
import { derived, find, page, readFilter, rows, textIn } from '../engine'
import { drawings } from './fileLinks'
import type { Functions, Row, Search } from '../engine'
import { onHand } from '../logic/lots'
import { materialNames, nickOf } from '../logic/lines'
import { progress, taken } from '../logic/links'
import { inUnit, issuing, saleFor, typeNick } from './assigns'
import { waitingProducts } from './closures'
import { stepsOf } from './crafts'
import { fedOf } from './feeds'

// The lists of production orders: their products, and the materials that these need.

const attributes = (text: unknown): Row[] => JSON.parse(String(text || '[]'))

/** One row for each product, with what was made of it and what lies in stock. */
export const products = derived((book): Row[] => {
  // Read once for the whole book and then looked up by product id. A product that has no entry in
  // `made` or `good` counts as 0.
  const [made, good, stored] = [taken(book, 'made'), taken(book, 'good'), taken(book, 'stored')]
  return rows(book, 'Assign').flatMap((assign) =>
    assign.Children.map((product: Row): Row => {
      const customer = find(book, 'Customer', product.AssignProduct_Customer)
      const project = find(book, 'Project', product.AssignProduct_Project)
      // Not every product comes from a sales order. Without one the employee is an empty text,
      // while the ordered quantity stays undefined rather than 0.
      const { sale, line: sold } = saleFor(book, product)
      const names = materialNames(book, 'AssignProduct', product)
      const department = nickOf(book, 'Department', product.AssignProduct_Department)
      // Fills five fields below, which differ only in name; a change to the source has to reach
      // them all.
      const source = product.AssignProduct_AssignSourceName ?? ''
      // Gives two figures for what was put into stock: `done` goes to the plain quantity and
      // `doneMain` to the MQuantity field. The same helper, applied to the material's inventory
      // further down, supplies only `done`.
      const inStock = progress(product, 'AssignProduct', stored.get(product.F_Id))
      return {
        rowId: product.F_Id,
        F_Id: product.F_Id,
        AssignId: assign.F_Id,
        AssignName: assign.Assign_Name,
        AssignStatus: assign.Assign_Status,
        AssignDateTime: assign.Assign_DateTime,
        AssignType: typeNick(assign.Assign_Type),
        AssignTypeId: assign.Assign_Type,
        AssignDepartment: assign.Assign_Department,
        AssignDepartmentId: assign.Assign_Department,
        AssignBiller: assign.Assign_Biller,
        AssignDuty: assign.Assign_Biller,
        AssignEmployee: sale?.SalesOrder_Employee ?? '',
        AssignRemark: assign.Remark ?? '',
        AssignCustomerNick: customer?.Customer_Nick ?? '',
        IsClosed: !!assign.IsClosed,
        AssignRun: product.AssignProduct_Run,
        AssignProductRun: product.AssignProduct_Run,
        AssignProductId: product.F_Id,
        AssignProductName: product.AssignProduct_Name,
        AssignProductMaterialId: product.AssignProduct_Material,
        AssignProductMaterialName: names.AssignProduct_MaterialName,
        AssignProductMaterialNick: names.AssignProduct_MaterialNick,
        AssignProductMaterialSpecifications: names.AssignProduct_MaterialSpecifications,
        AssignProductMaterialUnit: product.AssignProduct_Unit,
        AssignProductMaterialUnitNick: names.AssignProduct_UnitNick,
        AssignProductMaterialMUnit: product.AssignProduct_MUnit,
        AssignProductMaterialMUnitNick: names.AssignProduct_MUnitNick,
        AssignProductQuantity: product.AssignProduct_Quantity,
        AssignProductMQuantity: product.AssignProduct_MQuantity,
        AssignProductMaterialClosureQuantity: made.get(product.F_Id) ?? 0,
        AssignProductMaterialQualifiedQuantity: good.get(product.F_Id) ?? 0,
        AssignProductMaterialInPutQuantity: inStock.done,
        AssignMaterialInPutMQuantity: inStock.doneMain,
        AssignProductMaterialInventoryQuantity: progress(
          product,
          'AssignProduct',
          names.AssignProduct_MaterialInventoryQuantity,
        ).done,
        AssignProductStartTime: product.AssignProduct_StartTime,
        AssignProductDeadline: product.AssignProduct_Deadline,
        // what lists are sorted by
        AssignProductSalseOrderDeadline: product.AssignProduct_DeliveryDate ?? '',
        AssignProductCustomerId: product.AssignProduct_Customer ?? '',
        AssignProductCustomerNick: customer?.Customer_Nick ?? '',
        AssignProductCustomerShort: customer?.Customer_Short ?? '',
        AssignProductDepartment: product.AssignProduct_Department,
        AssignProductDepartmentId: product.AssignProduct_Department,
        AssignProductDepartmentNick: department,
        AssignProductProject: product.AssignProduct_Project ?? '',
        AssignProductProjectName: project?.Project_Name ?? '',
        AssignProductStock: product.AssignProduct_Stock,
        AssignProductBatchNo: product.AssignProduct_BatchNo ?? '',
        AssignProduct_AssignSourceName: source,
        AssignProductSalesOrder: source,
        AssignProductSalesOrderName: source,
        AssignProductSalseOrderName: source,
        SalesOrderName: source,
        AssignProductSalesOrderEntry: product.AssignProduct_SalesOrderEntry ?? '',
        AssignOrderQuantity: sold?.SalesOrderEntry_Quantity,
        AssignProductRemark: product.Remark ?? '',
        AssignProduct_AllExtendAttr: product.AssignProduct_AllExtendAttr,
        AssignProductAllExtendAttr: product.AssignProduct_AllExtendAttr,
        ExtendAttr: attributes(product.AssignProduct_AllExtendAttr),
        AssignProduct_AttachmentCount: drawings(book, {
          material: product.AssignProduct_Material,
          product: product.F_Id,
        }).length,
        MaterialName: names.AssignProduct_MaterialName,
        MaterialNick: names.AssignProduct_MaterialNick,
        MaterialSpecifications: names.AssignProduct_MaterialSpecifications,
      }
    }),
  )
})

/** What is bought for the materials of production orders: applied for, ordered, and ordered without an application. */
const purchases = derived((book) => {
  // Three sums by material line of a production order, except `bought`, which goes by application
  // line and so has to be carried over to the material line in the loop.
  const applied = taken(book, 'appliedFor')
  const direct = taken(book, 'orderedFor')
  const bought = taken(book, 'bought')
  // A copy, because the loop adds to it while `direct` is still returned on its own.
  const ordered = new Map(direct)
  for (const line of rows(book, 'PurchaseApply').flatMap((row) => row.Details as Row[])) {
    const key = line.PurchaseApplyEntry_AssignEntry
    // Application lines that were not made for a production order have no key and are left out.
    // With 10 ordered directly and 20 bought on an application for the same material line,
    // `ordered` is 30 and `direct` stays 10.
    if (key) ordered.set(key, (ordered.get(key) ?? 0) + (bought.get(line.F_Id) ?? 0))
  }
  return { applied, direct, ordered }
})

/** One row for each material of approved production orders, with what was issued and what still waits. */
export const neededMaterials = derived((book): Row[] => {
  const stock = onHand(book)
  const { applied, direct, ordered } = purchases(book)
  // Material lines by product id, since the flat product rows do not carry them. Both come from
  // the same Assign rows, so the lookup below finds a list for every product.
  const lines = new Map<string, Row[]>(
    rows(book, 'Assign').flatMap(({ Children }) => Children.map((one: Row) => [one.F_Id, one.Children])),
  )
  // The status is compared as text, so a number and its text form both pass. Orders in another
  // status contribute no materials, though their products are still listed by `products`.
  return products(book)
    .filter((row) => String(row.AssignStatus) === '11500')
    .flatMap((product) =>
      lines.get(product.rowId)!.map((line): Row => {
        const names = materialNames(book, 'AssignEntry', line)
        // Figures ending in Main are in the main unit, like the stock. They are compared in that
        // unit, and `inUnit` converts amounts to the line's own unit only for display.
        const { done, doneMain, waiting, waitingMain, granted, isExceeded } = issuing(book, line)
        // Each line is held against the whole stock of its material, whatever other lines wait
        // for. With 80 in stock, a line waiting for 100 is LOCK and one waiting for 80 is NORMAL;
        // an exceeded line is ABNORMAL before stock is looked at.
        const inStock = stock.get(line.AssignEntry_Material) ?? 0
        // Uses `direct` rather than `ordered`, as orders that follow an application are already
        // covered by what was applied for. With 100 waiting, 30 applied for and 10 ordered
        // directly, Demand is 60 in the main unit; once 100 or more are asked for, it is 0.
        const asked = (applied.get(line.F_Id) ?? 0) + (direct.get(line.F_Id) ?? 0)
        // The product's fields come first so that the line's own can replace them: rowId and F_Id
        // must be those of the material line, or the materials of one product would share an id.
        return {
          ...product,
          rowId: line.F_Id,
          F_Id: line.F_Id,
          AssignEntryId: line.F_Id,
          AssignEntryMaterialId: line.AssignEntry_Material,
          AssignEntryMaterialName: names.AssignEntry_MaterialName,
          AssignEntryMaterialNick: names.AssignEntry_MaterialNick,
          AssignEntryMaterialSpecifications: names.AssignEntry_MaterialSpecifications,
          AssignEntryMaterialUnit: line.AssignEntry_Unit,
          AssignEntryMaterialUnitNick: names.AssignEntry_UnitNick,
          AssignEntryMaterialMUnit: line.AssignEntry_MUnit,
          AssignEntryMaterialMUnitNick: names.AssignEntry_MUnitNick,
          AssignEntryMaterialInventoryQuantity: inUnit(line, inStock),
          AssignEntryMaterialSupplier: '',
          AssignEntryQuantity: line.AssignEntry_Total,
          AssignEntryMQuantity: line.AssignEntry_MTotal,
          AssignEntryPickingQuantity: done,
          AssignEntryPickingMQuantity: doneMain,
          AssignEntryWaitPickingQuantity: waiting,
          AssignEntryWaitPickingMQuantity: waitingMain,
          AssignEntryResidueQuantity: waiting,
          ReportEntry_SNCount: fedOf(book, line.F_Id),
          AssignEntryOveruseQuantity: inUnit(line, granted),
          AssignEntryPickingStatus: isExceeded ? 'ABNORMAL' : waitingMain > inStock ? 'LOCK' : 'NORMAL',
          PurchaseApplyQuantity: inUnit(line, applied.get(line.F_Id) ?? 0),
          PurchaseOrderQuantity: inUnit(line, ordered.get(line.F_Id) ?? 0),
          OutsourceOrderQuantity: 0,
          Demand: inUnit(line, Math.max(waitingMain - asked, 0)),
          AssignEntry_PlanDate: line.AssignEntry_PlanDate,
          AssignEntry_SKU: '',
          AssignEntryBatchNo: line.AssignEntry_BatchNo,
          AssignEntryProcess: line.AssignEntry_Process,
          AssignEntryProcessNick: nickOf(book, 'Process', line.AssignEntry_Process),
          AssignEntry_AllExtendAttr: line.AssignEntry_AllExtendAttr,
          AssignEntryAllExtendAttr: line.AssignEntry_AllExtendAttr,
          ExtendAttr: attributes(line.AssignEntry_AllExtendAttr),
          ExtendAttrStr: '',
          // what the list is sorted by
          MaterialName: names.AssignEntry_MaterialName,
        }
      }),
    )
})

/** Those of products that are still to be made. */
export const openMaterials = (book: string): Row[] =>
  neededMaterials(book).filter((row) => !row.IsClosed && String(row.AssignProductRun) !== '11500')

/** What each tab of the production desk lists; others list all materials. */
const tabs: Record<string, (book: string) => Row[]> = {
  // The rows are copied because `products` keeps its own between requests; adding Processes to
  // those would change them for the other lists too.
  All: (book) => products(book).map((row) => ({ ...row, Processes: stepsOf(book, row.rowId) })),
  PlanStoreIssue: openMaterials,
  WaitStoreIssue: openMaterials,
  WaitInPut: waitingProducts,
}

/**
 * One set of rules serves product rows and material rows alike. Product rows lack the AssignEntry
 * fields, and `textIn` reads a missing field as empty, so such a field simply never matches there.
 */
const search: Search = {
  search: [
    'AssignName',
    'AssignProductName',
    'AssignProductMaterialName',
    'AssignProductMaterialNick',
    'AssignProductMaterialSpecifications',
    'AssignEntryMaterialName',
    'AssignEntryMaterialNick',
    'AssignEntryMaterialSpecifications',
    'AssignEntryBatchNo',
    'AssignProductBatchNo',
    'AssignCustomerNick',
    'AssignProductRemark',
    'AssignRemark',
  ],
  filters: {
    // The tab has already chosen the list by the time rows are filtered, so it lets every row
    // through.
    CurrentTab: () => true,
    // orders are looked for by the number of a task, too
    AssignName: textIn('AssignName', 'AssignProductName'),
    // The row's AssignType holds the display name, so the id is compared instead. The comparison
    // is strict: a number does not match an id stored as text.
    AssignType: (row, type) => row.AssignTypeId === type,
    // Switched off, it lets all rows through. Switched on, it also drops rows without that
    // quantity, such as plain products, since undefined is not above 0.
    ShowNotDone: (row, only) => !only || row.AssignEntryWaitPickingQuantity > 0,
    // Off, it passes everything; on, an empty plan date fails. The date rule after it drops
    // undated rows as well, and cuts both sides to ten characters so that the last day counts
    // whatever its time.
    HasPlanDate: (row, only) => !only || !!row.AssignEntry_PlanDate,
    // needed until that day
    AssignEntry_PlanDate: (row, until) =>
      !!row.AssignEntry_PlanDate && row.AssignEntry_PlanDate.slice(0, 10) <= String(until).slice(0, 10),
    AssignAttr: textIn('AssignProduct_AllExtendAttr', 'AssignEntry_AllExtendAttr'),
    AssignEntryMaterial: textIn(
      'AssignProductMaterialName',
      'AssignProductMaterialNick',
      'AssignProductMaterialSpecifications',
    ),
  },
}

/**
 * The first entry lists whatever the tab asks for, the second only products. The second spreads
 * the shared filters into a new object, so its additional AssignMaterial rule does not reach the
 * first.
 */
export const functions: Functions = {
  'api/Manufacture/Assign/GetListContainsMaterial'(ask) {
    // A keyword that is empty, plain text or without a known tab gives no entry here and falls
    // back to all needed materials, including those of closed orders.
    const list = tabs[readFilter(ask.param('keyword')).CurrentTab] ?? neededMaterials
    return page(ask, list(ask.book), search)
  },
  'api/Manufacture/Assign/GetAssignOrderByKeyWord': (ask) =>
    page(ask, products(ask.book), {
      ...search,
      filters: {
        ...search.filters,
        AssignMaterial: textIn(
          'AssignProductMaterialName',
          'AssignProductMaterialNick',
          'AssignProductMaterialSpecifications',
        ),
      },
    }),
}
