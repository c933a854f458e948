import { books } from '../accounts'
import { day, find, id, rows, type Entity, type Row } from '../engine'
import { asDocument } from '../logic/approval'
import { lineAttributes } from './materials'
import { stock } from './production'
import { staff } from './staff'
import { purchaseInBills, salesOutBills } from './tradeBills'

/** Stock bills share one entity: by their code they have a name and an approval form. */
const types: Record<string, { title: string; form?: string; madeByClient?: true }> = {
  100100: { title: '销售出库单', form: '6ba40be7-d6a2-4381-9c6b-86545e4eede3' },
  200100: { title: '委外发料单', form: '92da10e1-bddd-4560-93c4-843961e3946d' },
  200200: { title: '采购入库单' },
  300100: { title: '其他出库', form: '92da10e1-bddd-4560-93c4-843961e3946d', madeByClient: true },
  300200: { title: '其他入库', form: '2bbccf64-0f0c-439a-b25c-265911a8c296', madeByClient: true },
  400100: { title: '领料单', form: '8ceda7b4-4e93-4f96-8fea-c2d2f9ac87c5' },
  400200: { title: '产品入库', form: '10ddfc1c-8001-4e1d-8a18-5722828bebbe', madeByClient: true },
  500200: { title: '委外入库单', form: '1149edc9-f51c-4359-8657-82c7923b40a3' },
  600200: { title: '库存盘点', form: '1149edc9-f51c-4359-8657-82c7923b40a3' },
  700100: { title: '调拨单', form: '1149edc9-f51c-4359-8657-82c7923b40a3' },
}
const typeOf = (row: Row) => types[row.StockBill_Type] ?? { title: '库存单据' }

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

/** The names that belong to a bill's ids. */
function named(row: Row, book: string): Row {
  const nick = (name: string, key: unknown, field = `${name}_Nick`) => find(book, name, key)?.[field] ?? ''
  // either side is a partner or one of the staff
  const party = (key: unknown) => nick('Customer', key) || nick('Supplier', key) || nick('User', key)
  return {
    StockBill_ReceiverNick: party(row.StockBill_Receiver),
    StockBill_SenderNick: party(row.StockBill_Sender),
    StockBill_EmployeeNick: nick('User', row.StockBill_Employee),
    StockBill_BillerNick: nick('User', row.StockBill_Biller),
    StockBill_OrganizationNick: nick('Department', find(book, 'User', row.StockBill_Biller)?.User_Department),
    ...(row.Details && { Details: row.Details.map((line: Row) => ({ ...line, ...lineNames(line, book) })) }),
  }
}

function lineNames(line: Row, book: string): Row {
  const material = find(book, 'Material', line.StockBillEntry_Material)
  const names = [material?.Material_Name, material?.Material_Nick, material?.Material_Specifications]
  return {
    rowId: line.F_Id,
    MaterialDataStr: names.filter(Boolean).join(' '),
    Stock_Nick: find(book, 'Stock', line.StockBillEntry_Stock)?.Stock_Nick ?? '',
  }
}

export const entities: Entity[] = [
  asDocument(
    {
      name: 'StockBill',
      modules: ['PSIInventory'],
      seed: (book) => [
        ...(book === books.parts ? countBills.map((bill, i) => countBill(book, bill, i)) : []),
        ...salesOutBills(book),
        ...purchaseInBills(book),
      ],
      actions: { GetStockBillOrderData: { as: 'one' } },
      view: named,
    },
    {
      title: (row) => typeOf(row).title,
      form: (row) => typeOf(row).form,
      madeByClient: (row) => !!typeOf(row).madeByClient,
    },
  ),
]
