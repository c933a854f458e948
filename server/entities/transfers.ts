/*
 * Keeps the two lines of a warehouse move in step and presents them as one. The arriving line is
 * always computed from the leaving one, both when bills are seeded and when a page saves them, and
 * a shared StockBillEntry_TransferRowId ties the pair together. Whatever is shown to a page starts
 * from the leaving lines, which also carry the target warehouse.
 */
import { day, find, id, newId, page, refuse, rows, type Functions, type Row } from '../engine'
import { onHand, opening } from '../logic/lots'
import { materialLine, materialNames, nickOf, rounded } from '../logic/lines'
import { stock } from './production'
import { staff } from './staff'

// A move to another warehouse is kept as two lines: goods leave with a positive quantity and arrive with a negative one.

const negative = (value: unknown) => (typeof value === 'number' ? -value : value)

/** The line by which the goods of a move arrive. */
function arrival(line: Row, F_Id: string): Row {
  // Only names that end in one of these words right after an underscore change sign:
  // StockBillEntry_MQuantity 10 becomes -10, while StockBillEntry_Price and StockBillEntry_TaxRate
  // stay. Values that aren't numbers pass unchanged.
  const quantities = Object.entries(line).map(([name, value]) => [
    name,
    /_(M?Quantity|Amount|Total|Tax|OriAmount|OriTotal|OriTax)$/.test(name) ? negative(value) : value,
  ])
  // The copied fields come first so that id, warehouse, mode and places of the arriving side
  // replace them. The move's key is copied along and must already be set on the line.
  return {
    ...Object.fromEntries(quantities),
    F_Id,
    StockBillEntry_Stock: line.TransferInStock,
    StockBillEntry_TransferMode: 'IN',
    PlaceDetails: (line.TransferInPlaceDetails ?? []).map((place: Row) => ({
      StockBillEntryPlaceDetail_PlaceId: place.TransferInPlaceDetail_PlaceId,
      StockBillEntryPlaceDetail_Quantity: negative(place.TransferInPlaceDetail_Quantity),
      StockBillEntryPlaceDetail_MQuantity: negative(place.TransferInPlaceDetail_MQuantity),
    })),
  }
}

/**
 * A line without a mode counts as leaving, so new lines from a page need no mark.
 */
const leaves = (line: Row) => line.StockBillEntry_TransferMode !== 'IN'

/** Both lines of every move, however a page sends them: the arriving ones follow from the others. */
export function withArrivals(lines: Row[], stored: Row[] = []): Row[] {
  // Arriving lines that were sent are dropped and built anew, so they can't disagree with the
  // leaving ones.
  return lines.filter(leaves).flatMap((line) => {
    if (!line.TransferInStock) refuse('请选择调入仓库')
    const move = line.StockBillEntry_TransferRowId || newId()
    // The arriving line keeps its id when a bill is saved again: if the move's stored arrival has
    // id A, the rebuilt one gets A too. Stored lines are searched before sent ones, and a move
    // without either gets a new id.
    const known = [...stored, ...lines].find(
      (one) => !leaves(one) && one.F_Id && one.StockBillEntry_TransferRowId === move,
    )
    const leaving = { ...line, StockBillEntry_TransferMode: 'OUT', StockBillEntry_TransferRowId: move }
    return [leaving, arrival(leaving, known?.F_Id ?? newId())]
  })
}

/** The part of a transfer that its pages show: what leaves, with the stock of the warehouse that it leaves, in its unit. */
export function leavingLines(lines: Row[], book: string): Row[] {
  return lines.filter(leaves).map((line) => {
    // Stock is kept by material and warehouse, in the main unit; a pair that is missing counts as
    // 0.
    const stock = onHand(book).get(`${line.StockBillEntry_Material},${line.StockBillEntry_Stock}`) ?? 0
    // Units for one main unit: 2 boxes for 100 pieces give 0.02, so 300 pieces in stock show as 6
    // boxes. A quantity of 0 or a missing one falls back to 1.
    const perMain = line.StockBillEntry_Quantity / line.StockBillEntry_MQuantity || 1
    return { ...line, StockBillEntry_Inventory: rounded(stock * perMain) }
  })
}

/**
 * Used in turn by position, so a code listed more often turns up on more bills.
 */
const statuses = '11500 10000 11100 11500 11500 11400 11500 11500'.split(' ')
const routes = [
  ['原材料仓', '五金辅料仓'],
  ['成品仓', '不良品仓'],
  ['原材料仓', '委外仓（电镀 & 热处理）'],
]

/**
 * Seeds 23 transfers, three days apart and starting from yesterday. As no two share a day, each
 * can end its name in 0001.
 */
export function transfers(book: string): Row[] {
  const lots = opening(book)
  return Array.from({ length: 23 }, (_, i) => {
    const date = day(-1 - i * 3)
    const [from, to] = routes[i % routes.length]!.map(stock)
    // Only materials that lie in the leaving warehouse and have stock can be moved. At least one
    // must remain for each route, or the choice by remainder below finds nothing.
    const materials = rows(book, 'Material').filter(
      (row) => row.Material_Stock === from && row.MaterialInventoryQuantity,
    )
    const bill = id('transfer', book, i)
    const moves = Array.from({ length: 1 + (i % 2) }, (_, k) => {
      // A second move steps three materials on: with seven materials, bill 1 takes those at 1 and
      // 4, in quantities 10 and 2. Each chosen material needs an opening lot, as its batch is read
      // without a fallback.
      const material = materials[(i + k * 3) % materials.length]!
      return {
        ...materialLine('StockBillEntry', material, [5, 10, 2][(i + k) % 3]!, 'Unit_StockBill'),
        F_Id: id(bill, 'out', k),
        StockBillEntry_BatchNo: lots.find((lot) => lot.material === material.F_Id)!.batch,
        StockBillEntry_Price: 0,
        StockBillEntry_ExRate: 1,
        TransferInStock: to,
        TransferInPlaceDetails: [],
        StockBillEntry_TransferRowId: id(bill, 'move', k),
        Remark: '',
        Sort: k,
      }
    })
    return {
      F_Id: bill,
      StockBill_Name: `DB${date.slice(2, 10).replaceAll('-', '')}0001`,
      StockBill_Type: '700100',
      StockBill_Status: statuses[i % statuses.length],
      StockBill_Returns: false,
      StockBill_DateTime: date,
      StockBill_Direction: -1,
      StockBill_TransferMode: '同价调拨',
      StockBill_Employee: staff('叶青'),
      StockBill_Receiver: staff('董建军'),
      StockBill_Biller: staff('陈雨'),
      IsClosed: false,
      Create_Time: date.replace('00:00:00', '15:45:00'),
      Remark: i % 4 ? '' : '腾空 A 区货架',
      Details: moves.flatMap((line) => {
        // The mode is set before the arrival is derived. Its id comes from that of the leaving
        // line, so seeding again gives the same pair.
        const leaving = { ...line, StockBillEntry_TransferMode: 'OUT' }
        return [leaving, arrival(leaving, id(line.F_Id, 'in'))]
      }),
    }
  })
}

/** One row for each move. */
const moveRows = (book: string): Row[] =>
  rows(book, 'StockBill')
    .filter((bill) => String(bill.StockBill_Type) === '700100')
    .flatMap((bill) =>
      (bill.Details as Row[]).filter(leaves).map((line) => {
        const names = materialNames(book, 'StockBillEntry', line)
        // Both warehouses are read from the leaving line, so its partner isn't needed here. One
        // that can't be found shows as empty text.
        const [from, to] = [line.StockBillEntry_Stock, line.TransferInStock].map((key) =>
          find(book, 'Stock', key),
        )
        return {
          rowId: line.F_Id,
          TransferId: bill.F_Id,
          TransferName: bill.StockBill_Name,
          TransferStatus: bill.StockBill_Status,
          TransferDateTime: bill.StockBill_DateTime,
          TransferMode: bill.StockBill_TransferMode ?? '同价调拨',
          TransferRowMaterialName: names.StockBillEntry_MaterialName,
          TransferRowMaterialNick: names.StockBillEntry_MaterialNick,
          TransferRowSpecifications: names.StockBillEntry_MaterialSpecifications,
          TransferOutStockName: from?.Stock_Name ?? '',
          TransferOutStockNick: from?.Stock_Nick ?? '',
          TransferOutQuantity: line.StockBillEntry_Quantity,
          TransferOutUnitNick: names.StockBillEntry_UnitNick,
          TransferInStockName: to?.Stock_Name ?? '',
          TransferInStockNick: to?.Stock_Nick ?? '',
          StockBillBillerNick: nickOf(book, 'User', bill.StockBill_Biller),
          StockBill_Type: '700100',
          // what they are looked for by
          StockBill_DateTime: bill.StockBill_DateTime,
        }
      }),
    )

export const functions: Functions = {
  'api/PSIInventory/StockBill/GetTransferOrderList': (ask) =>
    page(ask, moveRows(ask.book), {
      search: [
        'TransferName',
        'TransferRowMaterialName',
        'TransferRowMaterialNick',
        'TransferRowSpecifications',
      ],
    }),
}
