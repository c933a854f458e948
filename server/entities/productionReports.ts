/*
 * Answers three report requests by joining rows of other entities anew for each request. Two of
 * them start from the lines of stock bills and find the production line behind each through
 * `StockBillEntryTrackAssignEntry`; the third starts from the products and adds their steps.
 * `page` then cuts each result to what was asked for.
 */
import { find, page, type Functions, type Row } from '../engine'
import { textOf } from '../logic/attributes'
import { neededMaterials, products } from './assignLines'
import { billLines } from './billLines'
import { stepsOf } from './crafts'

// What the production reports tell: lines of production orders with what was made, issued and put into stock.

/** What was put into stock of the products of production orders. */
const storedProducts = (book: string): Row[] => {
  // Keyed by `rowId`, the value that a stock line stores as its tracked entry. `issuedMaterials`
  // reads the same field against the needed materials, so the key alone decides in which report a
  // line appears.
  const made = new Map(products(book).map((row) => [row.rowId, row]))
  return billLines(book).flatMap((line) => {
    const product = made.get(line.StockBillEntryTrackAssignEntry)
    // An empty array makes `flatMap` drop the line: it tracks no product, or its bill isn't
    // approved. `String` lets a status stored as a number match as well.
    if (!product || String(line.StockBillStatus) !== '11500') return []
    // Needed only for the category; without a material or a type the name falls back to an empty
    // string.
    const material = find(book, 'Material', product.AssignProductMaterialId)
    return {
      F_Id: line.StockBillEntryId,
      StockBill_Name: line.StockBillName,
      StockBill_DateTime: line.StockBillDateTime,
      AssignProduct_Name: product.AssignProductName,
      AssignProduct_Department: product.AssignProductDepartment,
      AssignId: product.AssignId,
      AssignStatus: product.AssignStatus,
      Material_Name: product.AssignProductMaterialName,
      Material_Nick: product.AssignProductMaterialNick,
      Material_Specifications: product.AssignProductMaterialSpecifications,
      Assign_DateTime: product.AssignDateTime,
      Department_Nick: product.AssignProductDepartmentNick,
      StockBillEntry_MQuantity: line.StockBillEntryMQuantity,
      Dictionary_Nick: product.AssignProductMaterialMUnitNick,
      MaterialType_Nick: find(book, 'MaterialType', material?.Material_Category)?.MaterialType_Nick ?? '',
      Stock_Nick: line.Stock_Nick,
      StockBillEntry_BatchNo: line.StockBillEntryBatchNo,
      User_Nick: line.StockBillBillerNick,
    }
  })
}

/** Products with their attributes and the pieces that each step has done, in columns that the answer describes. */
const progressOf = (book: string) =>
  products(book)
    .filter((row) => String(row.AssignStatus) === '11500')
    .map((row) => {
      // Each column stays paired with its value, so that filtering and the split into fields and
      // descriptions below can't get them out of step.
      const attributes = (row.ExtendAttr as Row[]).map((one): [column: Row, value: unknown] => [
        { dataIndex: `Attr_${one.OrderExtendAttr_PId}`, title: one.OrderExtendAttr_Name, LOCATION: '1' },
        textOf(one.OrderExtendAttr_Value),
      ])
      // a process has another place in each route, and may have two in one
      const done = stepsOf(book, row.rowId).map((step, i): [column: Row, value: unknown] => [
        {
          dataIndex: `Process_${step.AssignCraft_Process}_${i + 1}`,
          title: step.Process_Nick,
          SORT: i + 1,
        },
        step.AssignCraft_Qualified,
      ])
      // Attributes without a text lose both value and column. Steps are all kept, since a count of
      // 0 is also falsy and would otherwise hide a step that hasn't begun.
      const columns = [...attributes.filter(([, value]) => value), ...done]
      // The spread comes first because later fields replace some of its own, such as
      // `AssignProductQuantity`, which becomes the quantity in the main unit. The values become
      // fields named by their `dataIndex`, so a process at places 2 and 5 of a route fills two
      // fields, ending in _2 and _5. `columns` carries the descriptions along for 'GetAssign'.
      return {
        ...row,
        AssignDate: row.AssignDateTime.replace(' ', 'T'),
        AssignProductSalesOrderEntryQuantity: row.AssignOrderQuantity,
        AssignProductFinishQuantity: row.AssignProductMaterialQualifiedQuantity,
        AssignProductQuantity: row.AssignProductMQuantity,
        AssignProductMaterialUnit: row.AssignProductMaterialMUnitNick,
        ...Object.fromEntries(columns.map(([{ dataIndex }, value]) => [dataIndex, value])),
        columns: columns.map(([column]) => column),
      }
    })

/** The lines of approved requisitions, with the order and the product that they are for. */
const issuedMaterials = (book: string): Row[] => {
  // One needed material may be issued by several bills, so the map goes from the need to its row
  // and the loop below runs over the stock lines.
  const needed = new Map(neededMaterials(book).map((row) => [row.rowId, row]))
  return billLines(book).flatMap((line) => {
    const row = needed.get(line.StockBillEntryTrackAssignEntry)
    if (!row || String(line.StockBillStatus) !== '11500') return []
    // `F_Id` is that of the stock line and has to follow the spread: two issues of the same
    // material would otherwise share what they take from `row`.
    return {
      ...row,
      F_Id: line.StockBillEntryId,
      SalesOrderName: row.AssignProductSalesOrderName,
      MaterialFile_Name: row.AssignProductMaterialNick,
      // here it is shown
      AssignProductDepartment: row.AssignProductDepartmentNick,
      AssignProduct_DepartmentNick: row.AssignProductDepartmentNick,
      AssignEntryMaterialUnit: line.StockBillEntryMaterialUnitNick,
      StockBillId: line.StockBillId,
      StockBillName: line.StockBillName,
      StockBillDateTime: line.StockBillDateTime,
      StockBillEntryOrder: line.StockBillEntryOrder,
      StockBillEntryQuantity: line.StockBillEntryQuantity,
      StockBillEntryStockNick: line.Stock_Nick,
      StockBillEntryBatchNo: line.StockBillEntryBatchNo,
      StockBillEntryActualWarehousCostAmount: line.StockBillEntryActualWarehousCostAmount,
      Remark: line.StockBillRemark,
    }
  })
}

export const functions: Functions = {
  'api/Dashboard/Dashboard/QryAssignProductInStock': (ask) => page(ask, storedProducts(ask.book)),

  'api/Manufacture/CostAllocation/GetAnalysisCostEntryList': (ask) => page(ask, issuedMaterials(ask.book)),

  // each page describes the columns that its own rows have, once for each row
  'api/SystemManager/Print/GetAssign'(ask) {
    // Paging comes before the columns are gathered, so products on other pages add none.
    const { list, pagination } = page(ask, progressOf(ask.book), {
      search: [
        'AssignName',
        'AssignProductSalesOrderName',
        'AssignProductCustomerNick',
        'AssignProductMaterialName',
        'AssignProductMaterialNick',
        'AssignProductMaterialSpecifications',
      ],
    })
    // Joins the arrays that `progressOf` left on the rows: two rows with 3 and 4 columns give 7
    // descriptions.
    return { list, pagination, asyncColumns: list.flatMap((row) => row.columns) }
  },
}
