/*
 * Makes sample stocktaking bills from the materials of a book. Each bill takes its lines from a
 * running index, from which material, difference, batch and remark follow, so the same index gives
 * the same line as long as the materials are the same.
 */
import { day, id, rows, type Row } from '../engine'
import { lineAttributes } from './materials'
import { stock } from './production'
import { staff } from './staff'

/** A counted material: what the books say, what was found, and the difference. */
function countLine(book: string, i: number): Row {
  const materials = rows(book, 'Material')
  const material = materials[i % materials.length]!
  // Materials repeat once the index passes their number, and each round adds 5. With 10 materials,
  // index 23 takes the fourth one and adds 10. A missing or zero stock counts as 40.
  const inventory = (material.MaterialInventoryQuantity || 40) + Math.floor(i / materials.length) * 5
  const difference = [0, -2.5, 4, 0, -1, 12][i % 6]!
  const price = material.Material_PurchasePrice ?? material.Material_SalesPrice ?? 0
  // Quantity holds the difference and NowQuantity what was found: 40 in the books and -2.5 give
  // 37.5. The amount has the sign of the difference, so a loss at a price of 3.2 is -8.
  return {
    StockBillEntry_Material: material.F_Id,
    StockBillEntry_Inventory: inventory,
    StockBillEntry_Quantity: difference,
    StockBillEntry_NowQuantity: inventory + difference,
    StockBillEntry_Unit: material.Material_MeasureId,
    StockBillEntry_MUnit: material.Material_MeasureId,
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

/**
 * Bills start four indexes apart. The earlier ones have at most 3 lines, so no two bills share an
 * index; the long one must stay last.
 */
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
const counts: CountBill[] = [
  ['11500', 3, { Remark: '月度盘点：成品仓 A 区' }],
  ['10000', 2],
  ['11100', 2, { Remark: '叶轮 & 法兰抽盘' }],
  ['11400', 1, { Remark: '数量与现场不符，请复盘' }],
  ['11300', 1],
  ['11500', 2, { IsClosed: true, Remark: '年中盘点（已结案）' }],
  ['11500', 200, { Remark: '年度全盘' }],
]

export const countBills = (book: string): Row[] => counts.map((bill, i) => countBill(book, bill, i))
