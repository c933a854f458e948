/*
 * Joins the lines of stock bills with the orders they came from and serves them as two searchable
 * lists. billLines indexes sales, purchase, production and outsourcing lines by id, then walks the
 * bill lines once, working out open amounts, costs and names and adding the fields of the linked
 * order. Both endpoints page over that result with the same search, the second keeping only
 * approved lines that are not fully billed. Field names must match between the two halves, because
 * the filters read what billLines writes.
 */
import { derived, find, listed, page, plainNames, textIn } from '../engine'
import type { Functions, Row, Search } from '../engine'
import { billType } from '../logic/billTypes'
import { costPrice } from '../logic/costs'
import { lots } from '../logic/lots'
import { materialNames, nickOf, rounded } from '../logic/lines'
import { mainQuantity, taken } from '../logic/links'
import { neededMaterials, products } from './assignLines'
import { neededOutside } from './outsourcingIssues'
import { purchaseLines } from './purchaseOrders'
import { orderLines } from './sales'
import { placeNick } from './stockBills'

/** The lines of all stock bills, with the names, the order and the open amounts that belong to them. */
export const billLines = derived((book): Row[] => {
  // These maps are built once, before the walk, so each bill line finds its order by key instead
  // of searching whole lists again.
  const sold = new Map(orderLines(book).map((line) => [line.SalesOrderEntryId, line]))
  const bought = new Map(purchaseLines(book).map((line) => [line.PurchaseOrderEntry_Id, line]))
  const needed = new Map(neededMaterials(book).map((line) => [line.rowId, line]))
  // A material and its batch are joined into one key, and lots with nothing left drop out as empty
  // lists. The lookup further down must build the key in the same way, with 无 for a line without a
  // batch number; otherwise such lines would all seem used up.
  const left = new Set(lots(book).flatMap((lot) => (lot.quantity > 0 ? `${lot.material} ${lot.batch}` : [])))
  // Needed materials and finished products are both looked up by the line's
  // StockBillEntry_TrackAssignEntry. Which map holds the id decides whether the line is shown as
  // an issue or as a receipt from production.
  const made = new Map(products(book).map((product) => [product.rowId, product]))
  const outside = new Map(neededOutside(book).map((line) => [line.rowId, line]))
  // Billed quantities by bill line, in main units. The walk asks the first map and turns to the
  // second only when the first has no entry, so a charged quantity of 0 still counts as an answer.
  const charged = taken(book, 'charged')
  const owed = taken(book, 'owed')
  return listed(book, 'StockBill', { lines: true }).map((row) => {
    const names = materialNames(book, 'StockBillEntry', row)
    const material = find(book, 'Material', row.StockBillEntry_Material)
    const quantity = row.StockBillEntry_Quantity ?? 0
    const main = mainQuantity(row, 'StockBillEntry')
    // Brings the billed quantity from main units into the unit of the line: for 5 units that make
    // 50 in main units, 20 billed becomes 2, which leaves 3 open. A line with no quantity would
    // divide 0 by 0, and the fallback turns that into 0.
    const billed =
      (charged.get(row.StockBillEntry_Id) ?? owed.get(row.StockBillEntry_Id) ?? 0) * (quantity / main || 0)
    // Rounded because unbilled tests this figure for being nonzero; a tiny remainder of floating
    // point arithmetic would keep a fully billed line on the list. The open amount takes its price
    // from amount over quantity, so with 100 for 3 and 2 still open it is 66.67.
    const open = rounded(quantity - billed, 4)
    const cost = costPrice(book, row)
    const stock = find(book, 'Stock', row.StockBillEntry_Stock)
    const project = find(book, 'Project', row.StockBillEntry_Project)
    // the second line of a transfer is where its goods arrive
    const arrives = row.StockBillEntry_TransferMode === 'IN'
    // Shelf names are looked up within the line's stock. A line without shelves gives an empty
    // list, which leaves both place fields blank.
    const places = (row.PlaceDetails ?? []).map((place: Row) => placeNick(book, stock?.F_Id, place))
    // What passes through plainNames is read below without underscores, as StockBillEntryIsLeft,
    // while the fields beside it keep theirs. Later spreads win, so the linked order sets
    // StockBillEntryTrackName, and a product made in house replaces Customer_Nick. A line without
    // a link spreads undefined, which adds nothing. For the arriving half of a transfer the sign
    // is turned round, in quantity and cost alike: -20 is counted as 20 coming in.
    return {
      ...plainNames({
        ...row,
        ...names,
        StockBill_DepartmentId: row.StockBill_Department,
        StockBill_Organization: find(book, 'User', row.StockBill_Biller)?.User_Department,
        StockBillEntry_MaterialBatchNo: row.StockBillEntry_BatchNo ?? '',
        StockBillEntry_MaterialPriceScale: material?.Material_PriceScale,
        StockBillEntry_CurrencyNick: nickOf(book, 'Currency', row.StockBillEntry_Currency),
        StockBillEntry_DecimalDigits: 2,
        ...amounts(row),
        StockBillEntry_InvoiceQuantity: rounded(billed, 4),
        StockBillEntry_UnInvoiceQuantity: open,
        // the price is rounded on the bill
        StockBillEntry_UnInvoiceAmount: rounded(open * (row.StockBillEntry_Amount / quantity || 0)),
        StockBillEntry_UnInvoiceTotal: rounded(open * (row.StockBillEntry_TaxPrice ?? 0)),
        StockBillEntry_IsLeft: left.has(
          `${row.StockBillEntry_Material} ${row.StockBillEntry_BatchNo || '无'}`,
        ),
        StockBillEntry_InQuantity: arrives ? -main : billType(row).moves === 'in' ? main : 0,
        StockBill_Direction: arrives ? 1 : row.StockBill_Direction,
        StockBillEntry_ActualWarehousCostPrice: cost,
        StockBillEntry_ActualWarehousCostAmount: rounded(cost * (arrives ? -quantity : quantity)),
        StockBillEntry_ProjectName: project?.Project_Name ?? '',
        StockBillEntry_ProjectNick: project?.Project_Nick ?? '',
      }),
      StockBill_ReceiverNick: row.StockBill_ReceiverNick,
      StockBill_SenderNick: row.StockBill_SenderNick,
      StockBill_Employee: row.StockBill_Employee,
      StockBillEntry_AllExtendAttr: row.StockBillEntry_AllExtendAttr,
      StockBillEntry_Stock: row.StockBillEntry_Stock,
      Customer_Nick: nickOf(book, 'Customer', row.StockBill_Receiver),
      Supplier_Nick:
        nickOf(book, 'Supplier', row.StockBill_Sender) || nickOf(book, 'Supplier', row.StockBill_Receiver),
      Material_Name: material?.Material_Name ?? '',
      Material_Nick: material?.Material_Nick ?? '',
      Material_Specifications: material?.Material_Specifications ?? '',
      Stock_Name: stock?.Stock_Name ?? '',
      Stock_Nick: stock?.Stock_Nick ?? '',
      Place_Name: places.join(','),
      Place_Nick: places.length ? '货架' : '',
      MaterialType: material?.Material_FullCategory,
      ...soldAs(sold.get(row.StockBillEntry_TrackSalesOrderEntry)),
      ...boughtAs(bought.get(row.StockBillEntry_TrackPurchaseOrderEntry), row),
      ...issuedAs(needed.get(row.StockBillEntry_TrackAssignEntry)),
      ...madeAs(made.get(row.StockBillEntry_TrackAssignEntry), row, book),
      ...sentAs(outside.get(row.StockBillEntry_OutSourceRaw)),
    }
  })
})

/** What a line comes to, to the cent; some go by two names. */
function amounts(row: Row): Row {
  // A missing or unreadable amount becomes 0, so the lists have a number in every one of these
  // fields. The order of names on the left must match the list on the right, as they are paired by
  // position.
  const [Amount, OriAmount, Total, OriTotal] = ['Amount', 'OriAmount', 'Total', 'OriTotal'].map((name) =>
    rounded(Number(row[`StockBillEntry_${name}`]) || 0),
  )
  return {
    StockBillEntry_Amount: Amount,
    StockBillEntry_OriAmount: OriAmount,
    StockBillEntry_TotalAmount: Total,
    StockBillEntry_OriTotalAmount: OriTotal,
  }
}

/**
 * Gives undefined when there is no sales line, which the caller can spread without a check. The
 * deadline and the date appear under two spellings each, and the customer's own order number is
 * kept with its underscore because the CustomerOrderName filter reads it so.
 */
const soldAs = (line?: Row) =>
  line && {
    StockBillEntryTrackName: line.SalesOrderName,
    SalesOrderId: line.SalesOrderId,
    SalesOrderName: line.SalesOrderName,
    SalesOrderCustomer: line.SalesOrderCustomer,
    SalesOrderCustomerNick: line.SalesOrderCustomerNick,
    SalesOrderDateTime: line.SalesOrderDateTime,
    SalesOrderBillerNick: line.SalesOrderBillerNick,
    SalesOrderEntryQuantity: line.SalesOrderEntryQuantity,
    SalesOrderEntryDeadline: line.SalesOrderEntryDeadline,
    SalesOrderEntry_Deadline: line.SalesOrderEntryDeadline,
    SalesOrderEntryExceedDays: line.SalesOrderEntryExceedDays,
    SalesOrder_DateTime: line.SalesOrderDateTime,
    SalesOrder_CustomerOrder: line.SalesOrderCustomerOrder,
  }

/**
 * The batch number comes from the bill line, not from the purchase line, as one purchase line can
 * arrive in several batches.
 */
const boughtAs = (line: Row | undefined, row: Row) =>
  line && {
    StockBillEntryTrackName: line.PurchaseOrder_Name,
    StockBillEntryOrder: line.PurchaseOrder_Id,
    StockBillEntryOrderEntry: line.PurchaseOrderEntry_Id,
    PurchaseOrderId: line.PurchaseOrder_Id,
    PurchaseOrderName: line.PurchaseOrder_Name,
    StockBillEntryAssignNameProductName: line.AssignName,
    PurchaseOrderStockBillEntryBatchNo: row.StockBillEntry_BatchNo ?? '',
  }

/** Materials for a production order, and the product that they are for. */
const issuedAs = (line?: Row) =>
  line && {
    StockBillEntryTrackName: line.AssignName,
    AssignProductRun: line.AssignProductRun,
    AssignProduct_AssignSourceName: line.AssignProduct_AssignSourceName,
    StockBillEntryOrder: line.AssignId,
    StockBillEntryOrderEntry: line.AssignEntryId,
    AssignEntryName: line.AssignName,
    AssignBiller: line.AssignBiller,
    AssignProductCustomerShort: line.AssignProductCustomerShort,
    ProductMaterial_Name: line.AssignProductMaterialName,
    ProductMaterial_Nick: line.AssignProductMaterialNick,
    ProductMaterial_Specifications: line.AssignProductMaterialSpecifications,
  }

/** A product of a production order, and the report by which it came. */
const madeAs = (product: Row | undefined, row: Row, book: string) =>
  product && {
    StockBillEntryTrackName: product.AssignName,
    StockBillEntryOrder: product.AssignId,
    StockBillEntryOrderEntry: product.AssignProductId,
    StockBillEntry_SalesOrderEntryId: row.StockBillEntry_SalesOrderEntryId,
    InspectionEntry_Id: row.StockBillEntry_InspectionEntry ?? '',
    Assign_Name: product.AssignName,
    AssignName: product.AssignName,
    AssignRemark: product.AssignRemark,
    AssignProductName: product.AssignProductName,
    AssignProductRun: product.AssignProductRun,
    AssignProductCustomerNick: product.AssignProductCustomerNick,
    Customer_Nick: product.AssignProductCustomerNick,
    AssignProduct_AssignSourceName: product.AssignProduct_AssignSourceName,
    AssignMaterialInPutMQuantity: product.AssignMaterialInPutMQuantity,
    AssignProductMaterialUnitNick: product.AssignProductMaterialUnitNick,
    AssignProductMaterialMUnitNick: product.AssignProductMaterialMUnitNick,
    Closure_Quantity: Number(find(book, 'Closure', row.StockBillEntry_Closure)?.Closure_MQualified) || 0,
    ExtendAttr: product.ExtendAttr,
  }

/** The same for an outsourcing order. */
const sentAs = (line?: Row) =>
  line && {
    StockBillEntryTrackName: line.OutSourceName,
    StockBillEntryOrder: line.OutSourceId,
    StockBillEntryOrderEntry: line.OutSourceEntryId,
    ProductMaterial_Name: line.OutSourceEntryMaterialName,
    ProductMaterial_Nick: line.OutSourceEntryMaterialNick,
    ProductMaterial_Specifications: line.OutSourceEntryMaterialSpecifications,
  }

/**
 * Shared by two filters whose names suggest an id; both look for the given text in the material's
 * name, nick and specifications.
 */
const materialText = textIn(
  'StockBillEntryMaterialName',
  'StockBillEntryMaterialNick',
  'StockBillEntryMaterialSpecifications',
)

/**
 * Used by both lists. Each field named here has to be spelt as billLines leaves it, without
 * underscores for what went through plainNames and with them for what was added beside it.
 */
const lineSearch: Search = {
  search: [
    'StockBillName',
    'StockBillEntryTrackName',
    'StockBillEntryMaterialName',
    'StockBillEntryMaterialNick',
    'StockBillEntryMaterialSpecifications',
    'StockBillReceiverNick',
    'StockBillSenderNick',
    'StockBillEntryRemark',
  ],
  filters: {
    StockBillEntry_Material: materialText,
    Material_Id: materialText,
    StockBillEntry_ProductMaterial: textIn(
      'ProductMaterial_Name',
      'ProductMaterial_Nick',
      'ProductMaterial_Specifications',
    ),
    // A line matches by its own stock or by that of its bill, so it is found even when just one of
    // the two is filled in.
    StockBill_Stock: (row, stock) => row.StockBillEntryStock === stock || row.StockBillStock === stock,
    // receipts that cost nothing
    HasNoPrice: (row, only) => !only || (row.StockBillEntryInQuantity > 0 && !row.StockBillEntryPrice),
    SalesOrderCustomer: textIn('StockBill_ReceiverNick'),
    // Leaves out the lines whose ids are given; the value must be an array.
    StockBillEntryNotIn_Id: (row, ids) => !(ids as unknown[]).includes(row.StockBillEntryId),
    // Accepted but without effect: every line passes whatever value is sent.
    hideServiceOriented: () => true,
    // whether anything is left of a batch that was put into stock
    HoldForSales: (row, isGone) => !row.StockBillEntryIsLeft === isGone,
    CustomerOrderName: textIn('SalesOrder_CustomerOrder'),
    StockBillAttr: textIn('StockBillEntryAllExtendAttr'),
    MaterialBatchNo: textIn('StockBillEntryMaterialBatchNo'),
    Remark: textIn('StockBillRemark', 'StockBillEntryRemark'),
    // Compared strictly, so the value has to be of the same type as the stored flag; the text
    // "true" would not match a boolean.
    StockBiller_Returns: (row, isReturn) => row.StockBillReturns === isReturn,
    // Any nonempty express entry counts as a truck, and a missing or blank one as none. The value
    // sent must be a real boolean for the comparison to hold.
    StockBillHasTruck: (row, hasTruck) => !!row.StockBillExpress === hasTruck,
  },
}

/** Approved lines of which something is still to be billed. */
const unbilled = (book: string) =>
  billLines(book).filter(
    (row) => row.StockBillEntryUnInvoiceQuantity && String(row.StockBillStatus) === '11500',
  )

/**
 * The first list drops fields from its rows, among them the four tracking ids that flatMap spells
 * out, such as StockBillEntryTrackSalesOrderEntry; the second list sends its rows without that
 * omission. The second is narrowed before paging, so its pages hold unbilled lines alone. Its test
 * is for nonzero, not for above zero, so lines with a negative open quantity stay on it.
 */
export const functions: Functions = {
  'api/PSIInventory/StockBill/GetListContainsMaterial': (ask) =>
    page(ask, billLines(ask.book), {
      ...lineSearch,
      // the bill itself tells them
      omits: [
        'StockBillSender',
        'StockBillSenderNick',
        'StockBillDepartmentId',
        'StockBillEntryStock',
        'StockBillEntry_Stock',
        'PlaceDetails',
        ...['PurchaseOrder', 'SalesOrder'].flatMap((order) => [
          `StockBillEntryTrack${order}`,
          `StockBillEntryTrack${order}Entry`,
        ]),
      ],
    }),
  'api/PSIInventory/StockBill/GetUnInvoiceListContainsMaterial': (ask) =>
    page(ask, unbilled(ask.book), lineSearch),
}
