import { books } from '../accounts'
import { day, find, id, rows, type Entity, type Row } from '../engine'
import { asDocument } from '../logic/approval'
import { billType } from '../logic/billTypes'
import { countIn } from '../logic/inventory'
import { namedLine, nickOf, rounded } from '../logic/lines'
import { mainQuantity, refuseExcess, refuseFollowed } from '../logic/links'
import { lineAttributes } from './materials'
import { stock } from './production'
import { purchaseLines } from './purchaseOrders'
import { orderLines } from './sales'
import { staff } from './staff'
import { purchaseInBills, salesOutBills } from './tradeBills'

/** A counted material: what the books say, what was found, and the difference. */
function countLine(book: string, i: number): Row {
  const materials = rows(book, 'Material')
  const material = materials[i % materials.length]!
  const inventory = (material.MaterialInventoryQuantity || 40) + Math.floor(i / materials.length) * 5
  const difference = [0, -2.5, 4, 0, -1, 12][i % 6]!
  const price = material.Material_PurchasePrice ?? material.Material_SalesPrice ?? 0
  return {
    StockBillEntry_Material: material.F_Id,
    StockBillEntry_Inventory: inventory,
    StockBillEntry_Quantity: difference,
    StockBillEntry_NowQuantity: inventory + difference,
    StockBillEntry_Unit: material.Material_MeasureId,
    StockBillEntry_UnitNick: material.MaterialUnits[0].Unit_Nick,
    StockBillEntry_Stock: material.Material_Stock,
    StockBillEntry_BatchNo: i % 3 ? `P24${String(100 + i)}` : '',
    StockBillEntry_Price: price,
    StockBillEntry_OriTotalAmount: Math.round(price * difference * 100) / 100,
    StockBillEntry_AllExtendAttr: lineAttributes(material),
    Remark: i % 5 ? '' : '外箱破损 2 件，已拍照 & 通知仓库主管',
    Sort: i,
  }
}

const countBill = (book: string, [Status, lines, more]: CountBill, i: number): Row => ({
  F_Id: id('count', book, i),
  StockBill_Name: `PD${day(-i * 3)
    .slice(2, 10)
    .replaceAll('-', '')}0001`,
  StockBill_Type: '600200',
  StockBill_Status: Status,
  StockBill_DateTime: day(-i * 3),
  StockBill_Direction: 1,
  StockBill_Employee: staff('董建军'),
  StockBill_Receiver: staff('叶青'),
  StockBill_Biller: staff('陈雨'),
  StockBill_Stock: stock('成品仓'),
  IsClosed: false,
  Details: Array.from({ length: lines }, (_, k) => countLine(book, i * 4 + k)),
  ...more,
})

type CountBill = [status: string, lines: number, more?: Row]
const countBills: CountBill[] = [
  ['11500', 3, { Remark: '月度盘点：成品仓 A 区' }],
  ['10000', 2],
  ['11100', 2, { Remark: '叶轮 & 法兰抽盘' }],
  ['11400', 1, { Remark: '数量与现场不符，请复盘' }],
  ['11300', 1],
  ['11500', 2, { IsClosed: true, Remark: '年中盘点（已结案）' }],
  ['11500', 200, { Remark: '年度全盘' }],
]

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
  if (!row.Details) return names
  return {
    ...names,
    ReceiverNick: names.StockBill_ReceiverNick,
    SenderNick: names.StockBill_SenderNick,
    StockBillDepartmentNick: names.StockBill_DepartmentNick,
    Details: row.Details.map((line: Row) => namedBillLine(line, book)),
  }
}

function namedBillLine(line: Row, book: string): Row {
  const sold = orderLines(book).find(
    ({ SalesOrderEntryId }) => SalesOrderEntryId === line.StockBillEntry_TrackSalesOrderEntry,
  )
  const bought = purchaseLines(book).find(
    ({ PurchaseOrderEntry_Id }) => PurchaseOrderEntry_Id === line.StockBillEntry_TrackPurchaseOrderEntry,
  )
  // the order may count in another unit
  const inUnit = (main: number) =>
    rounded((main * line.StockBillEntry_Quantity) / mainQuantity(line, 'StockBillEntry') || 0, 4)
  return {
    ...namedLine(book, 'StockBillEntry', line),
    rowId: line.F_Id,
    SalesOrderName: sold?.SalesOrderName ?? '',
    SourceOrderName: sold?.SalesOrderName ?? bought?.PurchaseOrder_Name ?? '',
    SalesOrderEntryWaitStockOut: sold && inUnit(sold.SalesOrderEntryWaitOutPutMQuantity),
    PurchaseOrderEntryWaitStockIn: bought && inUnit(bought.PurchaseOrderEntry_WaitInPutMQuantity),
    StockBillOrderName: find(book, 'StockBill', line.StockBillEntry_SourceStockBill)?.StockBill_Name ?? '',
    PlaceDetails: (line.PlaceDetails ?? []).map((place: Row) => ({
      ...place,
      StockBillEntryPlaceDetail_Nick: placeNick(book, line.StockBillEntry_Stock, place),
    })),
  }
}

/** The name of a storage place of a warehouse. */
export const placeNick = (book: string, stock: unknown, place: Row): string =>
  find(book, 'Stock', stock)?.PlaceList.find(
    ({ value }: Row) => value === place.StockBillEntryPlaceDetail_PlaceId,
  )?.label ?? ''

export const entities: Entity[] = [
  asDocument(
    {
      name: 'StockBill',
      modules: ['PSIInventory'],
      seed: (book) =>
        countIn(book, [
          ...(book === books.parts ? countBills.map((bill, i) => countBill(book, bill, i)) : []),
          ...salesOutBills(book),
          ...purchaseInBills(book),
        ]),
      actions: { GetStockBillOrderData: { as: 'one' } },
      view: named,
      before(action, row, stored, ask) {
        if (action === 'RollbackAudit') refuseFollowed(ask.book, stored!, 'returned', 'charged', 'owed')
        if (action === 'Add' || action === 'Edit') refuseExcess(ask.book, 'returned', { ...stored, ...row })
      },
    },
    {
      title: (row) => billType(row).title,
      form: (row) => billType(row).form,
      madeByClient: (row) => !!billType(row).madeByClient,
    },
  ),
]
