import type { Row } from '../engine'
import { priced, rounded } from './lines'
import { lineOf, mainQuantity, perUnit } from './links'

/** A scanned line names its one storage place itself; that of a transfer is where the goods go. */
function placed(line: Row, bill: Row) {
  const place = line.StockBillEntryPlaceDetail_PlaceId
  delete line.StockBillEntryPlaceDetail_PlaceId
  if (!place || line.PlaceDetails?.length || String(bill.StockBill_Type) === '700100') return
  line.PlaceDetails = [
    {
      StockBillEntryPlaceDetail_PlaceId: place,
      StockBillEntryPlaceDetail_Quantity: line.StockBillEntry_Quantity,
      StockBillEntryPlaceDetail_MQuantity: mainQuantity(line, 'StockBillEntry'),
    },
  ]
}

/** A scanned delivery comes without prices: they are those of its order, for the unit that was scanned. */
function sold(line: Row, bill: Row, book: string) {
  if (line.StockBillEntry_TaxPrice !== undefined) return
  const [order, source] = lineOf(book, 'SalesOrder', line.StockBillEntry_TrackSalesOrderEntry) ?? []
  if (!order || !source) return
  const perPiece =
    (source.SalesOrderEntry_TaxPrice * source.SalesOrderEntry_Quantity) /
    mainQuantity(source, 'SalesOrderEntry')
  const quantity = Number(line.StockBillEntry_Quantity) || 0
  const pieces = perUnit(line, 'StockBillEntry')
  const { SalesOrderEntry_TaxRate: taxRate, SalesOrderEntry_ExRate: exRate } = source
  Object.assign(line, priced('StockBillEntry', rounded(perPiece * pieces, 4), quantity, taxRate, exRate), {
    StockBillEntry_TaxRate: taxRate,
    StockBillEntry_Currency: source.SalesOrderEntry_Currency,
    StockBillEntry_ExRate: exRate,
    StockBillEntry_PriceDigits: source.SalesOrderEntry_PriceDigits,
  })
  bill.StockBill_Currency = order.SalesOrder_Currency
  bill.StockBill_ExRate = order.SalesOrder_ExRate
}

/** Fills in what bills that were built by scanning don't say. */
export function completeScanned(bill: Row, book: string) {
  for (const line of bill.Details ?? []) {
    placed(line, bill)
    if (String(bill.StockBill_Type) === '100100') sold(line, bill, book)
  }
}
