/*
 * Two kinds of waiting goods are gathered here: sales lines to deliver and production materials to
 * pick. Each kind is first worked out line by line, then folded into one row per document for the
 * list. The entry functions start from the same lines and keep those of the chosen document, so a
 * list and its details follow the same rules. Nothing is stored; every request works it all out
 * again.
 */
import { find, page, rows, type Ask, type Functions, type Row } from '../engine'
import { materialNames, nickOf } from '../logic/lines'
import { isApproved, progress, taken } from '../logic/links'
import { nextNumber } from '../logic/numbers'
import { openMaterials } from './assignLines'
import { isEnded, ordersToAnnounce } from './notices'
import { soldLines } from './sales'

// What a storekeeper can issue by scanning: notices and orders of customers, and production orders.

/** The lines of approved notices with what has left against them. */
function noticedLines(book: string): Row[] {
  // `handled` is looked up by the notice line's id, `sold` by the id of the order line that the
  // notice line names. Both are built once, ahead of the loops.
  const handled = taken(book, 'handled')
  const sold = new Map(soldLines(book).map((line) => [line.SalesOrderEntry_Id, line]))
  return rows(book, 'StockNotice')
    .filter((row) => isApproved(row, 'StockNotice') && String(row.StockNotice_Type) === '100100')
    .flatMap((notice) =>
      (notice.Details as Row[]).flatMap((line) => {
        const { done, waiting } = progress(line, 'StockNoticeEntry', handled.get(line.F_Id))
        const order = sold.get(line.StockNoticeEntry_OrderEntry)
        // A line is left out when nothing of it waits, when its order line isn't among the sold
        // lines, or when it counts as ended.
        if (!waiting || !order || isEnded(book, notice, line)) return []
        // The order line is spread first, so the fields of the notice win where both have one.
        // StockNotice_Id must be set, as `keyOf` tells by it that the line belongs under a notice.
        return {
          ...order,
          StockNotice_Id: notice.F_Id,
          StockNotice_Name: notice.StockNotice_Name,
          StockNotice_DateTime: notice.StockNotice_DateTime,
          StockNoticeEntry_Id: line.F_Id,
          StockNoticeEntry_Quantity: line.StockNoticeEntry_Quantity,
          StockNoticeEntry_StockBillQuantity: done,
          StockNoticeEntry_SKU: '',
          StockNoticeEntry_BatchNo: line.StockNoticeEntry_BatchNo ?? '',
          StockNoticeEntry_Stock: line.StockNoticeEntry_Stock,
          StockNoticeEntry_Unit: line.StockNoticeEntry_Unit,
          StockNoticeEntry_MUnit: line.StockNoticeEntry_MUnit,
          StockNoticeEntry_UnitNick: materialNames(book, 'StockNoticeEntry', line).StockNoticeEntry_UnitNick,
        }
      }),
    )
}

/** What waits to be delivered: announced lines under their notice, others under their order. */
const deliverable = (book: string): Row[] =>
  [
    ...noticedLines(book),
    ...ordersToAnnounce(book).map((line) => ({
      ...line,
      StockNoticeEntry_Quantity: undefined,
      // what others have announced isn't left either
      SalesOrderEntry_StockBillQuantity: line.SalesOrderEntry_Quantity - line.StockNoticeEntry_QuantityDemand,
    })),
  ].map((line: Row) => {
    const material = find(book, 'Material', line.SalesOrderEntry_Material)
    // The first field is only a default, which is why it stands before the spread. Lines without a
    // notice bring their own figure: of 100 ordered with 30 still to announce, 100 − 30 = 70 count
    // as gone. The fields after the spread replace whatever the line had.
    return {
      SalesOrderEntry_StockBillQuantity: line.SalesOrderEntry_AlreadyOutPutQuantity,
      ...line,
      SalesOrderEntry_SKU: '',
      Material_Name: material?.Material_Name ?? '',
      Material_Nick: material?.Material_Nick ?? '',
      Material_Specifications: material?.Material_Specifications ?? '',
      Closure_Id: '',
    }
  })

/**
 * The notice has to be asked first, because announced lines carry the fields of their order as
 * well.
 */
const keyOf = (line: Row): string => line.StockNotice_Id ?? line.SalesOrder_Id

/** One row for each of so many lines, by the document that they belong to. */
const documentsOf = (lines: Row[], key: (line: Row) => string, make: (line: Row) => Row): Row[] => [
  ...new Map(lines.map((line) => [key(line), make(line)])).values(),
]

/**
 * Lines with the same key become one row, which stands where the first of them stood but is made
 * from the last. Lines of N1, N1 and O7 give two rows; if N1 covers several orders, its row shows
 * the order of its last line. The rowId is the key by which the entry function finds the lines
 * again.
 */
const waitingSales = (book: string) =>
  documentsOf(deliverable(book), keyOf, (line) => ({
    rowId: keyOf(line),
    StockNotice_Id: line.StockNotice_Id,
    StockNotice_Name: line.StockNotice_Name,
    StockNotice_DateTime: line.StockNotice_DateTime,
    SalesOrder_Id: line.SalesOrder_Id,
    SalesOrder_Name: line.SalesOrder_Name,
    SalesOrder_DateTime: line.SalesOrder_DateTime,
    Customer_Id: line.SalesOrder_Customer,
    Customer_Nick: nickOf(book, 'Customer', line.SalesOrder_Customer),
    StockBill_ExRate: line.SalesOrder_ExRate,
    StockBill_DecimalDigits: line.SalesOrder_DecimalDigits,
  }))

/**
 * Shared by the list of production orders and its details, so an order leaves the list once none
 * of its materials waits.
 */
const waitingMaterials = (book: string) =>
  openMaterials(book).filter((row) => row.AssignEntryWaitPickingQuantity > 0)

/**
 * One production order can have several products; the row names the product of its last waiting
 * line.
 */
const waitingAssigns = (book: string) =>
  documentsOf(
    waitingMaterials(book),
    (line) => line.AssignId,
    (line) => ({
      rowId: line.AssignId,
      Assign_Id: line.AssignId,
      Assign_Name: line.AssignName,
      Assign_DateTime: line.AssignDateTime,
      AssignProduct_Id: line.AssignProductId,
      AssignProduct_Name: line.AssignProductName,
      Customer_Nick: line.AssignCustomerNick,
    }),
  )

/** Names no unit: its quantities are in that of the order's line. */
const neededLine = (line: Row): Row => ({
  rowId: line.rowId,
  AssignEntry_Id: line.rowId,
  Assign_Id: line.AssignId,
  AssignProduct_Id: line.AssignProductId,
  Material_Id: line.AssignEntryMaterialId,
  Material_Name: line.AssignEntryMaterialName,
  Material_Nick: line.AssignEntryMaterialNick,
  Material_Specifications: line.AssignEntryMaterialSpecifications,
  AssignEntry_Quantity: line.AssignEntryQuantity,
  OveruseEntry_Quantity: line.AssignEntryOveruseQuantity,
  StockBillEntry_Quantity: line.AssignEntryPickingQuantity,
  AssignEntry_BatchNo: line.AssignEntryBatchNo,
  AssignEntry_SKU: line.AssignEntry_SKU,
  AssignEntry_Process: line.AssignEntryProcess,
  AssignEntry_Project: line.AssignProductProject,
  AssignProduct_Name: line.AssignProductName,
  AssignProduct_SalesOrderName: line.AssignProductSalesOrderName,
  AssignProduct_MaterialName: line.AssignProductMaterialName,
  AssignProduct_MaterialNick: line.AssignProductMaterialNick,
  AssignProduct_MaterialSpecifications: line.AssignProductMaterialSpecifications,
})

/** What some customers call our materials. */
function customerMaterial(ask: Ask) {
  // The customer's position among the stored rows decides: those at even places have names of
  // their own, the others get null. Adding or removing a customer further up therefore shifts the
  // answers.
  const place = rows(ask.book, 'Customer').findIndex((row) => row.F_Id === ask.param('CustomerId'))
  const material = rows(ask.book, 'Material').find((row) => row.Material_Name === ask.param('MaterialName'))
  if (!material || place < 0 || place % 2) return null
  // For the customer at place 2, a material named CP-1001 becomes K2-1001.
  return {
    CustomerMaterial_Name: `K${place}-${material.Material_Name.slice(-4)}`,
    CustomerMaterial_Nick: material.Material_Nick,
    CustomerMaterial_Specifications: material.Material_Specifications,
  }
}

/**
 * Lists are paged and searched, while the details of one document come whole in `list`. For
 * production orders the `keyValue` may be the id of the order or of one of its products, and both
 * find lines.
 */
export const functions: Functions = {
  'api/PSISales/SalesOrder/QryOrderWaitOut': (ask) =>
    page(ask, waitingSales(ask.book), { search: ['SalesOrder_Name', 'StockNotice_Name', 'Customer_Nick'] }),
  'api/PSISales/SalesOrder/QryOrderWaitOutEntry': (ask) => ({
    list: deliverable(ask.book).filter((line) => keyOf(line) === ask.param('keyValue')),
  }),
  'api/Manufacture/Assign/QryAssignWaitOut': (ask) =>
    page(ask, waitingAssigns(ask.book), {
      search: ['Assign_Name', 'AssignProduct_Name', 'Customer_Nick'],
    }),
  'api/Manufacture/Assign/QryAssignWaitOutEntry': (ask) => ({
    list: waitingMaterials(ask.book)
      .filter((line) => [line.AssignId, line.AssignProductId].includes(ask.param('keyValue')))
      .map(neededLine),
  }),
  'api/PSIInventory/StockBill/GetStockBillName': (ask) => nextNumber(ask.book, 'CK'),
  'api/PSIBase/Material/GetCustomerMaterial': customerMaterial,
}
