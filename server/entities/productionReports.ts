import { books } from '../accounts'
import { day, find, page, rows, type Entity, type Functions, type Row } from '../engine'
import { neededMaterials, processesOf, products } from './assignLines'
import { billLines } from './billLines'

// What the production reports tell: lines of production orders with what was made, issued and put into stock.

const steps = ['下料', '数控车', '铣削', 'CNC 加工中心（四轴 & 五轴）', '去毛刺', '100% 全检']
const machines = ['数控车床 1#', '加工中心 VMC850', '冲床 110T', '装配线 A']
const workers = ['孙大勇', '刘春花', '阿布都热合曼·买买提', '罗秀英']

const pick = <T>(list: T[], i: number) => list[i % list.length]!
const byNick = (book: string, name: string, nick: string) =>
  rows(book, name).find((row) => row[`${name}_Nick`] === nick) ?? {}

/** The products on which somebody has worked. */
const worked = (book: string) =>
  rows(book, 'Assign').flatMap((assign) =>
    assign.Children.filter((product: Row) => product.AssignProduct_Run >= '11300').map((product: Row) => ({
      assign,
      product,
    })),
  )

export const entities: Entity[] = [
  {
    name: 'AssignHour',
    modules: ['Manufacture'],
    seed: (book) =>
      (book === books.parts ? Array.from({ length: 43 }) : []).map((_, i) => {
        const { assign, product } = pick(worked(book), i)
        const process = byNick(book, 'Process', pick(steps, i))
        const station = i % 9 === 4 ? {} : byNick(book, 'Station', pick(machines, i))
        return {
          AssignProduct_Name: product.AssignProduct_Name,
          Assign_DateTime: assign.Assign_DateTime,
          AssignHour_ProcessName: process.Process_Name,
          AssignHour_ProcessNick: process.Process_Nick,
          AssignHour_StationName: station.Station_Name,
          AssignHour_StationNick: station.Station_Nick,
          AssignHour_Time: day(
            -Math.floor(i / 4),
            `${String(17 - 2 * (i % 4)).padStart(2, '0')}:${10 + i}:05`,
          ),
          AssignHour_Busy: pick([3, 1, 2, 1], i),
          AssignHour_BillerNick: pick(workers, i),
          AssignHour_Minute: pick([95, 240, 0, 12], i),
          ProductMaterial_Specifications: product.AssignProduct_Specifications,
        }
      }),
    actions: { QryDetail: { as: 'page' } },
  },
]

/** What was put into stock of the products of production orders. */
const storedProducts = (book: string): Row[] => {
  const made = new Map(products(book).map((row) => [row.rowId, row]))
  return billLines(book).flatMap((line) => {
    const product = made.get(line.StockBillEntryTrackAssignEntry)
    if (!product || String(line.StockBillStatus) !== '11500') return []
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
      MaterialType_Nick: find(book, 'MaterialType', material?.Material_Category)?.Category_Nick ?? '',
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
      const attributes = (row.ExtendAttr as Row[]).map((one): [column: Row, value: unknown] => [
        { dataIndex: `Attr_${one.OrderExtendAttr_PId}`, title: one.OrderExtendAttr_Name, LOCATION: '1' },
        textOf(one.OrderExtendAttr_Value),
      ])
      const done = processesOf(book, row.rowId).map((step, i, all): [column: Row, value: unknown] => {
        // a route may have a process twice
        const before = all.slice(0, i).filter((one) => one.AssignCraft_Process === step.AssignCraft_Process)
        const dataIndex = `Process_${step.AssignCraft_Process}_${before.length}`
        return [{ dataIndex, title: step.Process_Nick, SORT: i + 1 }, step.AssignCraft_Qualified]
      })
      const columns = [...attributes.filter(([, value]) => value), ...done]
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

/** An attribute's value is a text, or JSON of a choice with its label. */
function textOf(value: unknown): string {
  const text = String(value ?? '')
  return /^[{]/.test(text) ? JSON.parse(text).label : text
}

/** The lines of approved requisitions, with the order and the product that they are for. */
const issuedMaterials = (book: string): Row[] => {
  const needed = new Map(neededMaterials(book).map((row) => [row.rowId, row]))
  return billLines(book).flatMap((line) => {
    const row = needed.get(line.StockBillEntryTrackAssignEntry)
    if (!row || String(line.StockBillStatus) !== '11500') return []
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
  // minutes by task, process and station
  'api/Manufacture/AssignHour/QryList'(ask) {
    const sums = new Map<string, Row>()
    for (const { F_Id, AssignHour_Minute, ...row } of rows(ask.book, 'AssignHour')) {
      const key = [row.AssignProduct_Name, row.AssignHour_ProcessName, row.AssignHour_StationName].join()
      const sum = sums.get(key) ?? { rowId: F_Id, ...row, AssignHour_Minute: 0 }
      sums.set(key, { ...sum, AssignHour_Minute: sum.AssignHour_Minute + AssignHour_Minute })
    }
    return page(ask, [...sums.values()])
  },

  'api/Dashboard/Dashboard/QryAssignProductInStock': (ask) => page(ask, storedProducts(ask.book)),

  'api/Manufacture/CostAllocation/GetAnalysisCostEntryList': (ask) => page(ask, issuedMaterials(ask.book)),

  // each page describes the columns that its own rows have
  'api/SystemManager/Print/GetAssign'(ask) {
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
    const columns = new Map(
      list.flatMap((row) => row.columns).map((column: Row) => [column.dataIndex, column]),
    )
    return { list, pagination, asyncColumns: [...columns.values()] }
  },
}
