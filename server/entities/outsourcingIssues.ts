/*
 * Works out which materials suppliers need for outsourcing orders, how much of them was sent and
 * what still waits, and makes sample bills that send them. materialsOf splits an order line into
 * the parts of its product and gives each a key made from the line and the material. Bill lines
 * carry that key in StockBillEntry_OutSourceRaw; neededOutside looks up sent amounts by it, and
 * refuseSent uses it to find bills that stand in the way.
 */
import dayjs from 'dayjs'
import { derived, find, id, page, refuse, rows, textIn, type Functions, type Row } from '../engine'
import { rounded } from '../logic/lines'
import { isApproved, isSubmitted, mainQuantity, progress, taken } from '../logic/links'
import { partsOf } from './boms'
import { outsourcing, purchaseLines } from './purchaseOrders'
import { staff } from './staff'

// Materials that suppliers need for outsourcing orders.

/** What a line of an outsourcing order needs, by the key under which it waits. */
const materialsOf = (book: string, line: Row) =>
  partsOf(book, find(book, 'Material', line.PurchaseOrderEntry_Material)).map(({ own, dosage, unit }) => {
    // The need is counted in main units first and then converted: 200 products at a dosage of 0.15
    // need 30, which is 1.2 in a unit with a conversion of 25.
    const main = rounded(mainQuantity(line, 'PurchaseOrderEntry') * dosage, 3)
    // Lines from purchaseLines have their id in PurchaseOrderEntry_Id, lines straight from an
    // order's Details in F_Id. Both must lead to the same key, or sample bills wouldn't match the
    // waiting rows.
    return {
      rowId: id(line.PurchaseOrderEntry_Id ?? line.F_Id, own.F_Id),
      own,
      unit,
      Raw_Quantity: rounded(main / unit.Unit_Conversion, 3),
      Raw_MQuantity: main,
    }
  })

/** One row for each material of approved outsourcing orders, with what was sent out and what still waits. */
export const neededOutside = derived((book): Row[] => {
  const sent = taken(book, 'sentOut')
  return purchaseLines(book)
    .filter((row) => row.PurchaseOrder_Type === outsourcing && isApproved(row, 'PurchaseOrder'))
    .flatMap((row) =>
      materialsOf(book, row).map(({ rowId, own, unit, ...raw }) => {
        // The prefix Raw is why materialsOf names its quantities Raw_Quantity and Raw_MQuantity. A
        // material of which nothing was sent has no entry in the map.
        const { doneMain, waiting, waitingMain } = progress(raw, 'Raw', sent.get(rowId))
        const product = find(book, 'Material', row.PurchaseOrderEntry_Material)
        // Closed orders stay in, marked by IsClosed, because refuseSent reads these rows too; the
        // list of waiting materials drops them itself.
        return {
          rowId,
          OutSourceId: row.PurchaseOrder_Id,
          OutSourceName: row.PurchaseOrder_Name,
          OutSourceStatus: row.PurchaseOrder_Status,
          OutSourceDateTime: row.PurchaseOrder_DateTime,
          OutSourceSupplier: row.PurchaseOrder_Supplier,
          OutSourceSupplierNick: row.Supplier_Nick,
          OutSourceBiller: row.PurchaseOrder_BillerNick,
          IsClosed: !!row.IsClosed,
          OutSourceEntryId: row.PurchaseOrderEntry_Id,
          OutSourceEntryMaterial: row.PurchaseOrderEntry_Material,
          OutSourceEntryMaterialName: product?.Material_Name,
          OutSourceEntryMaterialNick: product?.Material_Nick,
          OutSourceEntryMaterialSpecifications: product?.Material_Specifications,
          OutSourceEntryMaterialUnit: row.PurchaseOrderEntry_Unit,
          OutSourceEntryMaterialMUnit: row.PurchaseOrderEntry_MUnit,
          // stands beside the quantities of the material
          OutSourceEntryMaterialMUnitNick: own.MaterialUnits[0].Unit_Nick,
          OutSourceEntryQuantity: row.PurchaseOrderEntry_Quantity,
          OutSourceEntryMQuantity: row.PurchaseOrderEntry_MQuantity,
          OutSourceEntryTaxPrice: row.PurchaseOrderEntry_TaxPrice,
          OutSourceEntryPriceDigits: row.PurchaseOrderEntry_PriceDigits,
          OutSourceEntryAllExtendAttr: row.PurchaseOrderEntry_AllExtendAttr,
          OutSourceEntryDeadline: row.PurchaseOrderEntry_Deadline,
          OutSourceEntryRawRemark: row.Remark,
          OutSourceRawMaterial: own.F_Id,
          OutSourceRawMaterialName: own.Material_Name,
          OutSourceRawMaterialNick: own.Material_Nick,
          OutSourceRawMaterialSpecifications: own.Material_Specifications,
          OutSourceRawMaterialUnit: unit.Unit_Id,
          OutSourceRawQuantity: raw.Raw_Quantity,
          OutSourceRawMQuantity: raw.Raw_MQuantity,
          OutSourceRawTotal: raw.Raw_MQuantity,
          OutSourceRawWaitOutPutQuantity: waiting,
          OutSourceRawWaitOutPutMQuantity: waitingMain,
          OutSourceRawAlreadyOutPutMQuantity: doneMain,
          OutSourceRawStock: own.Material_Stock,
          OutSourceRawAllExtendAttr: '',
          OutSourceRawQuantityDigits: own.Material_QuantityScale,
        }
      }),
    )
})

/** Refuses to take an order back whose materials have left, or are about to, and names the bill. */
export function refuseSent(book: string, order: Row) {
  // Collects the keys of all materials of this order. An order that isn't an approved outsourcing
  // order has none, so no bill can match and nothing is refused.
  const own = new Set(neededOutside(book).flatMap((row) => (row.OutSourceId === order.F_Id ? row.rowId : [])))
  const found = rows(book, 'StockBill').find(
    (bill) =>
      isSubmitted(bill, 'StockBill') &&
      bill.Details.some((line: Row) => own.has(line.StockBillEntry_OutSourceRaw)),
  )
  // Names the first matching bill only; others may still stand in the way once that one is gone.
  if (found) refuse(`已被单据 ${found.StockBill_Name} 引用，不能反审核`)
}

/**
 * Taken in turn, so the bills repeat these after six; it doesn't depend on the share sent.
 */
const statuses = '11500 11500 10000 11500 11400 11500'.split(' ')

/** The older orders have got their materials: every third one all of them, the others half. */
export const outsourcingIssues = (book: string): Row[] =>
  rows(book, 'PurchaseOrder')
    .filter((order) => order.PurchaseOrder_Type === outsourcing && isApproved(order, 'PurchaseOrder'))
    .slice(3)
    .map((order, i) => {
      // The first three approved outsourcing orders get no bill, so their materials wait in full.
      // Here i counts from the fourth order on, and each bill is dated two days after its order.
      const date = dayjs(order.PurchaseOrder_DateTime).add(2, 'day')
      // The id comes from the order, one bill for each. An order whose products have no parts
      // would give a bill without lines, which the last filter removes.
      return {
        F_Id: id('outsourcingIssue', order.F_Id),
        StockBill_Name: `WF${date.format('YYMMDD')}0001`,
        StockBill_Type: '200100',
        StockBill_Status: statuses[i % statuses.length],
        StockBill_Returns: false,
        StockBill_DateTime: date.format('YYYY-MM-DD 00:00:00'),
        StockBill_Direction: 1,
        StockBill_Receiver: order.PurchaseOrder_Supplier,
        StockBill_Sender: staff('董建军'),
        StockBill_Employee: staff('何志强'),
        StockBill_Biller: staff('陈雨'),
        IsClosed: false,
        Create_Time: date.format('YYYY-MM-DD 10:40:00'),
        Remark: '',
        Details: order.Details.flatMap((line: Row) => materialsOf(book, line)).map(
          (
            { rowId, own, unit, Raw_Quantity, Raw_MQuantity }: ReturnType<typeof materialsOf>[number],
            k: number,
          ) => {
            // Positions 1, 4 and 7 send everything, the others half: of 30 needed, 15 go out. Both
            // quantities are multiplied by the same share, so they stay in proportion.
            const share = i % 3 === 1 ? 1 : 0.5
            // The key from materialsOf is what ties this line to its row in neededOutside; the
            // material alone wouldn't do, as several order lines may need the same one.
            return {
              StockBillEntry_OutSourceRaw: rowId,
              StockBillEntry_Material: own.F_Id,
              StockBillEntry_Specifications: own.Material_Specifications,
              StockBillEntry_Unit: unit.Unit_Id,
              StockBillEntry_MUnit: unit.Unit_ToUnit,
              StockBillEntry_Quantity: rounded(Raw_Quantity * share, 3),
              StockBillEntry_MQuantity: rounded(Raw_MQuantity * share, 3),
              StockBillEntry_Stock: own.Material_Stock,
              StockBillEntry_BatchNo: '',
              Remark: '',
              Sort: k,
            }
          },
        ),
      }
    })
    .filter(({ Details }) => Details.length)

/**
 * Shows only what can still be sent: rows of open orders with more than 0 waiting in main units.
 * The fuzzy filter looks in name, nick and specifications of the material to be sent, not of the
 * product ordered.
 */
export const functions: Functions = {
  'api/PSIPurchase/PurchaseOrder/QryOutSourceWaitStoreIssue': (ask) =>
    page(
      ask,
      neededOutside(ask.book).filter((row) => !row.IsClosed && row.OutSourceRawWaitOutPutMQuantity > 0),
      {
        filters: {
          OutSourceRawMaterialFuzzy: textIn(
            'OutSourceRawMaterialName',
            'OutSourceRawMaterialNick',
            'OutSourceRawMaterialSpecifications',
          ),
        },
        omits: ['OutSourceRawMaterial'],
      },
    ),
}
