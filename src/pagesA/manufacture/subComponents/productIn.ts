/*
 * Tells the common stock bill what is particular to products that come from production, and to
 * their way back. `from` turns rows of production into a new bill, and `returns` does so with
 * lines that were booked before; in both, `head` gives the fields of the bill and `adds` those of
 * a line. Where a row knows a warehouse or department only by name, the lists in the store give
 * its id.
 */
import { kinds } from '@/document/kinds'
import type { StockBillKind } from '@/document/stockBill'
import { product as line } from '@/lines/kinds/otherBill'
import { unpriced } from '@/document/stockFields'
import { choose } from '@/selection/pick'
import { store } from '@/store'
import { placeNames } from '@/utils/places'
import type { Row } from '@/utils/records'

const cards = 'manufacture/manage/productIn/detail'

/** Some reports know their warehouse by its name alone. */
const warehouseOf = ({ Closure_Stock: id, Closure_StockFullName: name }: Row) =>
  id || (name && store.stockList.find(({ label }) => label === name)?.value) || ''

/** What a bill for products that come into stock, or go back to the workshop, says to `stockBill`. */
export const productIn: StockBillKind = {
  kind: kinds.productIn,
  direction: 1,
  line,
  // `adds` below sets `SourceOrderName` but no `AssignName`, so a new line gets the name of its
  // order from there.
  shows: (line) => ({
    AssignName: line.AssignName || line.SourceOrderName,
    StockBillEntry_PlaceNick: placeNames(line.PlaceDetails as Row[]),
  }),
  create: ({ UserId }) => ({
    SenderType: 'Department',
    StockBill_Employee: UserId,
    StockBill_Receiver: UserId,
  }),
  from: {
    handOff: 'productInStock',
    prefix: 'AssignProduct',
    link: 'rowId',
    // The remark of the order goes to the head of the bill; `adds` starts each line with an empty
    // one.
    head: (row) => ({ Remark: row.AssignRemark }),
    // `unpriced` is spread first, so that the fields after it win. The quantity starts as all that
    // still waits, and `AssignWaitStockIn` holds the same number: 40 waiting give 40 in both.
    adds: (row) => ({
      ...unpriced,
      StockBillEntry_Quantity: row.AssignMaterialWaitInPutQuantity,
      StockBillEntry_MQuantity: row.AssignMaterialWaitInPutMQuantity,
      // the row names the main unit, whatever it counts in
      StockBillEntry_UnitNick: '',
      StockBillEntry_MUnit: '',
      StockBillEntry_MUnitNick: '',
      StockBillEntry_BatchNo: row.Closure_BatchNo ?? '',
      StockBillEntry_Stock: warehouseOf(row),
      StockBillEntry_Customer: row.AssignProductCustomerId,
      StockBillEntry_SalesOrderEntryId: row.AssignId,
      StockBillEntry_TrackAssign: row.AssignId,
      StockBillEntry_TrackAssignEntry: row.AssignProductId,
      StockBillEntry_Closure: row.Closure_Id,
      StockBillEntry_InspectionEntry: row.InspectionEntry_Id,
      rowId: row.rowId,
      SourceOrderName: row.AssignName,
      AssignWaitStockIn: row.AssignMaterialWaitInPutQuantity,
      Remark: '',
      PlaceDetails: [],
    }),
    choose: ({ Details }) => choose('productionProducts', { lines: Details ?? [] }),
  },
  returns: {
    title: '产品退货单',
    line,
    cards,
    sends: { StockBill_Deficit: 1 },
    handOff: 'productOutStock',
    prefix: 'StockBillEntry',
    link: 'StockBillEntry_SourceStockBillEntry',
    // The sender is found by its name in the list of departments. Failing that, the sender's id in
    // the row counts, and last the row's department, but only if it bears the same name: for
    // sender A and department B the result is undefined, not the id of B.
    head: ({ AssignRemark, StockBill_SenderNick: nick, ...row }) => ({
      Remark: AssignRemark,
      SenderNick: nick,
      StockBill_Sender:
        store.departmentList.find(({ DepartmentNick }) => DepartmentNick === nick)?.DepartmentId ??
        // who may not list the departments takes that of the bill which booked them
        (row.StockBillSender || (row.StockBillDepartmentNick === nick ? row.StockBillDepartment : undefined)),
    }),
    // The ids of the booked bill and of its line become the source of the new line; `link` above
    // names the latter. `AssignWaitStockIn` is here the quantity that was booked.
    adds: (row) => ({
      ...unpriced,
      StockBillEntry_SalesOrderEntryId: row.StockBillEntry_SalesOrderEntryId,
      StockBillEntry_TrackAssign: row.StockBillEntryOrder,
      StockBillEntry_TrackAssignEntry: row.StockBillEntryOrderEntry,
      StockBillEntry_InspectionEntry: row.InspectionEntry_Id,
      StockBillEntry_Closure: undefined,
      StockBillEntry_SourceStockBill: row.StockBillId,
      StockBillEntry_SourceStockBillEntry: row.StockBillEntryId,
      StockBillOrderName: row.AssignProductName,
      SourceOrderName: row.Assign_Name,
      AssignWaitStockIn: row.StockBillEntryQuantity,
      Remark: '',
    }),
  },
}
