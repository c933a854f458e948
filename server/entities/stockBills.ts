/*
 * Defines the one document that covers deliveries, receipts, transfers and the other stock
 * movements, told apart by StockBill_Type. Seed bills come from the generators of the neighbouring
 * modules and are put in order of date before lots are counted. On reading, ids are joined with
 * orders, assignments and warehouses to give names and the quantities still waiting. On saving,
 * lines are first completed from their sources, then checked against what they were taken from,
 * and transfers get their arriving lines last.
 */
import { books } from '../accounts'
import { find, type Entity, type Functions, type Row } from '../engine'
import { asDocument } from '../logic/approval'
import { billType } from '../logic/billTypes'
import { countIn } from '../logic/lots'
import { namedLine, nickOf, rounded } from '../logic/lines'
import { refuseTwice } from '../logic/openGoods'
import {
  isApproved,
  isSubmitted,
  lineOf,
  mainQuantity,
  refuseExcess,
  refuseFollowed,
  taken,
} from '../logic/links'
import { completeScanned } from '../logic/scannedBills'
import { neededMaterials, products } from './assignLines'
import { waitingOf } from './closures'
import { countBills } from './countBills'
import { otherBills } from './otherBills'
import { neededOutside, outsourcingIssues } from './outsourcingIssues'
import { productBills } from './productBills'
import { purchaseLines } from './purchaseOrders'
import { requisitions } from './requisitions'
import { orderLines } from './sales'
import { purchaseInBills, salesOutBills } from './tradeBills'
import { leavingLines, transfers, withArrivals } from './transfers'

/** Either side of a bill is a partner, a department or one of the staff. */
const partyNick = (book: string, key: unknown) =>
  ['Customer', 'Supplier', 'User', 'Department'].map((name) => nickOf(book, name, key)).find(Boolean) ?? ''

/** A bill with the names that belong to its ids. */
function named(row: Row, book: string): Row {
  const names = {
    StockBill_ReceiverNick: partyNick(book, row.StockBill_Receiver),
    StockBill_SenderNick: partyNick(book, row.StockBill_Sender),
    StockBill_EmployeeNick: nickOf(book, 'User', row.StockBill_Employee),
    StockBill_BillerNick: nickOf(book, 'User', row.StockBill_Biller),
    StockBill_DepartmentNick: nickOf(book, 'Department', row.StockBill_Department),
    StockBill_OrganizationNick: nickOf(
      book,
      'Department',
      find(book, 'User', row.StockBill_Biller)?.User_Department,
    ),
  }
  // A row without lines gets the header names alone, which skips the lookups for each line.
  if (!row.Details) return names
  return {
    ...names,
    ReceiverNick: names.StockBill_ReceiverNick,
    SenderNick: names.StockBill_SenderNick,
    StockBillDepartmentNick: names.StockBill_DepartmentNick,
    Details: row.Details.map((line: Row) => namedBillLine(line, book, !isApproved(row, 'StockBill'))),
  }
}

/**
 * Joins a line with whatever it was made from, through the tracking keys it carries. A key that
 * matches nothing leaves its source undefined, and the fields below then fall back to empty text
 * or stay undefined.
 */
function namedBillLine(line: Row, book: string, isOpen: boolean): Row {
  const sold = orderLines(book).find(
    ({ SalesOrderEntryId }) => SalesOrderEntryId === line.StockBillEntry_TrackSalesOrderEntry,
  )
  const bought = purchaseLines(book).find(
    ({ PurchaseOrderEntry_Id }) => PurchaseOrderEntry_Id === line.StockBillEntry_TrackPurchaseOrderEntry,
  )
  // The same key is looked up among the needed materials here and among the products below; where
  // a name is wanted, the material goes first.
  const needed = neededMaterials(book).find(({ rowId }) => rowId === line.StockBillEntry_TrackAssignEntry)
  const made = products(book).find(({ rowId }) => rowId === line.StockBillEntry_TrackAssignEntry)
  const sent = neededOutside(book).find(({ rowId }) => rowId === line.StockBillEntry_OutSourceRaw)
  // the order may count in another unit
  const inUnit = (main: number) =>
    rounded((main * line.StockBillEntry_Quantity) / mainQuantity(line, 'StockBillEntry') || 0, 4)
  // For a line taken from another bill, what can still come back replaces the waiting quantity of
  // the order. For other lines this is undefined and the order's own figure counts.
  const rest = returnable(line, book, isOpen)
  // Undefined passes through, so a line shows no waiting quantity for a kind of order that it
  // doesn't follow. Otherwise the main quantity is turned into the line's unit: with 2 boxes for
  // 100 pieces, 50 pieces waiting become 50 * 2 / 100 = 1 box.
  const left = (main?: number) => (main === undefined ? undefined : inUnit(rest ?? main))
  return {
    ...namedLine(book, 'StockBillEntry', line),
    // what was sent out keeps the key of the row that it was chosen from
    rowId: line.StockBillEntry_OutSourceRaw || line.F_Id,
    SalesOrderName: sold?.SalesOrderName ?? '',
    AssignName: (needed ?? made)?.AssignName,
    SourceOrderName:
      sold?.SalesOrderName ??
      bought?.PurchaseOrder_Name ??
      (needed ?? made)?.AssignName ??
      sent?.OutSourceName ??
      '',
    SalesOrderEntryWaitStockOut: left(sold?.SalesOrderEntryWaitOutPutMQuantity),
    PurchaseOrderEntryWaitStockIn: left(bought?.PurchaseOrderEntry_WaitInPutMQuantity),
    AssignWaitStockIn: left(made && waitingOf(book, find(book, 'Closure', line.StockBillEntry_Closure))),
    AssignProductEntryWaitStockOut: left(needed?.AssignEntryWaitPickingMQuantity),
    StockBillOrderName: find(book, 'StockBill', line.StockBillEntry_SourceStockBill)?.StockBill_Name ?? '',
    PlaceDetails: (line.PlaceDetails ?? []).map((place: Row) => ({
      ...place,
      StockBillEntryPlaceDetail_Nick: placeNick(book, line.StockBillEntry_Stock, place),
    })),
  }
}

/** How much can still come back of what a returned line was taken from, itself included until that is approved. */
function returnable(line: Row, book: string, isOpen: boolean): number | undefined {
  const source = lineOf(book, 'StockBill', line.StockBillEntry_SourceStockBillEntry)?.[1]
  // Undefined, unlike 0, tells the caller that the line has no source and that the order's figure
  // applies.
  if (!source) return
  // While the bill is open, its own quantity is added to what was taken, and as returns are
  // negative this lifts their own share out again. With 100 on the source line, 30 taken and -10
  // from this line, others is 20 and 80 can still come back.
  const others =
    (taken(book, 'returned').get(source.F_Id) ?? 0) + (isOpen ? mainQuantity(line, 'StockBillEntry') : 0)
  return rounded(mainQuantity(source, 'StockBillEntry') - others, 4)
}

/** The name of a storage place of a warehouse. */
export const placeNick = (book: string, stock: unknown, place: Row): string =>
  find(book, 'Stock', stock)?.PlaceList.find(
    ({ value }: Row) => value === place.StockBillEntryPlaceDetail_PlaceId,
  )?.label ?? ''

/**
 * These generators run for the parts book alone; sales and purchase bills are derived from the
 * orders of whichever book is seeded.
 */
const onlyParts = [countBills, otherBills, transfers, requisitions, productBills, outsourcingIssues]

export const entities: Entity[] = [
  asDocument(
    {
      name: 'StockBill',
      modules: ['PSIInventory'],
      // Newest first. Comparing the dates as text gives the order of time because they are written
      // from year to second, so every generator must set StockBill_DateTime in that form.
      seed: (book) =>
        countIn(
          book,
          [
            ...(book === books.parts ? onlyParts.flatMap((make) => make(book)) : []),
            ...salesOutBills(book),
            ...purchaseInBills(book),
          ].sort((a, b) => b.StockBill_DateTime.localeCompare(a.StockBill_DateTime)),
        ),
      keeps: [
        'SenderType',
        'ReceiverType',
        'TransferInStock',
        'TransferInPlaceDetails',
        'rowId',
        'isPick',
        'StockBillEntryPlaceDetail_PlaceId',
      ],
      actions: { GetStockBillOrderData: { as: 'one' } },
      view: named,
      before(action, row, stored, ask) {
        // Taking back an approval is checked against three kinds of links from later documents;
        // this action needs a stored bill.
        if (action === 'RollbackAudit') refuseFollowed(ask.book, stored!, 'returned', 'charged', 'owed')
        if (action !== 'Add' && action !== 'Edit') return
        // An edit may send only some fields, so the checks read the stored bill with the sent
        // values laid over it. Changes that are to be saved go to row, not to this copy.
        const bill = { ...stored, ...row }
        delete row.rowId
        // Only a new bill is completed this way; an edit has a stored one.
        if (!stored) completeScanned(row, ask.book)
        for (const line of row.Details ?? []) {
          // The view sends the key of the chosen row as rowId. It has to be copied before rowId is
          // deleted below, and a key that is already set stays.
          if (String(bill.StockBill_Type) === '200100') line.StockBillEntry_OutSourceRaw ??= line.rowId
          // returned products wait for the warehouse again, by the report that they came with
          const source = lineOf(ask.book, 'StockBill', line.StockBillEntry_SourceStockBillEntry)?.[1]
          // The source's closure replaces whatever the page sent; a source without one leaves the
          // line as it is.
          if (source?.StockBillEntry_Closure) line.StockBillEntry_Closure = source.StockBillEntry_Closure
          delete line.rowId
          // goods that name no warehouse lie in that of their material
          if (isSubmitted(bill, 'StockBill'))
            line.StockBillEntry_Stock ||= find(
              ask.book,
              'Material',
              line.StockBillEntry_Material,
            )?.Material_Stock
        }
        // Both checks come after the loop, so that they see the lines with their sources and
        // warehouses filled in, and before the arriving lines of a transfer are rebuilt.
        refuseExcess(ask.book, 'returned', bill)
        refuseTwice(ask.book, bill)
        // An edit without Details leaves the stored lines alone. Passing the stored ones lets
        // arriving lines keep their ids.
        if (row.Details && String(bill.StockBill_Type) === '700100')
          row.Details = withArrivals(row.Details, stored?.Details)
      },
    },
    {
      // Title, number letters and form depend on the type of the single bill, so they are asked
      // for row by row.
      title: (row) => billType(row).title,
      letters: (row) => billType(row).letters,
      form: (row) => billType(row).form,
      madeByClient: (row) => !!billType(row).madeByClient,
    },
  ),
]

export const functions: Functions = {
  'api/PSIInventory/StockBill/GetTransferOrderData'(ask) {
    const bill = find(ask.book, 'StockBill', ask.param('TransferId'))
    if (!bill) return null
    // The names come without the bill's other fields, so they are laid over the bill; its lines
    // are thereby replaced by the named ones.
    const whole = { ...bill, ...named(bill, ask.book) } as Row
    return { ...whole, Details: leavingLines(whole.Details, ask.book) }
  },
}
