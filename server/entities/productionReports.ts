import { books } from '../accounts'
import { day, find, id, page, rows, type Entity, type Functions, type Row } from '../engine'
import { neededMaterials, tasks } from './assigns'
import { billLines } from './billLines'
import { material } from './materials'
import { department } from './staff'

// What the production reports tell: lines of production orders with what was made, issued and put into stock.

const steps = ['下料', '数控车', '铣削', 'CNC 加工中心（四轴 & 五轴）', '去毛刺', '100% 全检']
const machines = ['数控车床 1#', '加工中心 VMC850', '冲床 110T', '装配线 A']
const workers = ['孙大勇', '刘春花', '阿布都热合曼·买买提', '罗秀英']

/** So many rows, each with its task; a row's place chooses what else it holds. */
const spread = (book: string, count: number, make: (task: Row, i: number, book: string) => Row) =>
  book === books.parts ? Array.from({ length: count }, (_, i) => make(tasks[i % tasks.length]!, i, book)) : []

const pick = <T>(list: T[], i: number) => list[i % list.length]!
const product = (task: Row, book: string) => find(book, 'Material', material(task.Task_Product)) ?? {}
const byNick = (book: string, name: string, nick: string) =>
  rows(book, name).find((row) => row[`${name}_Nick`] === nick) ?? {}
const unitOf = (row: Row) => String(row.MaterialUnitList?.[0]?.Nick ?? '件')

export const entities: Entity[] = [
  {
    name: 'AssignHour',
    modules: ['Manufacture'],
    seed: (book) =>
      spread(book, 43, (task, i) => {
        const process = byNick(book, 'Process', pick(steps, i))
        const station = i % 9 === 4 ? {} : byNick(book, 'Station', pick(machines, i))
        return {
          AssignProduct_Name: `${task.Task_Order}-1`,
          Assign_DateTime: day(task.Task_Day),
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
          ProductMaterial_Specifications: product(task, book).Material_Specifications,
        }
      }),
    actions: { QryDetail: { as: 'page' } },
  },
]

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

  'api/Dashboard/Dashboard/QryAssignProductInStock': (ask) =>
    page(
      ask,
      spread(ask.book, 25, (task, i) => {
        const made = product(task, ask.book)
        return {
          F_Id: id('product in', i),
          StockBill_Name: `CPRK2405-${String(60 - i).padStart(3, '0')}`,
          StockBill_DateTime: day(-i, '15:20:00'),
          AssignProduct_Name: i % 8 === 7 ? undefined : `${task.Task_Order}-1`,
          AssignProduct_Department: department(task.Task_Workshop),
          AssignId: id('Assign', task.Task_Order),
          AssignStatus: '11500',
          Material_Name: made.Material_Name,
          Material_Nick: made.Material_Nick,
          Material_Specifications: made.Material_Specifications,
          Assign_DateTime: i % 6 === 5 ? null : day(task.Task_Day),
          Department_Nick: task.Task_Workshop,
          StockBillEntry_MQuantity: pick([80, 12.5, 1200, 0.125], i),
          Dictionary_Nick: unitOf(made),
          MaterialType_Nick: i % 2 ? '泵阀零件' : '汽车 & 电梯配件',
          Stock_Nick: '成品仓',
          StockBillEntry_BatchNo: task.Task_Batch,
          User_Nick: pick(workers, i),
        }
      }),
    ),

  'api/Manufacture/CostAllocation/GetAnalysisCostEntryList': (ask) => page(ask, issuedMaterials(ask.book)),

  'api/SystemManager/Print/GetAssign': (ask) =>
    page(
      ask,
      spread(ask.book, 33, (task, i) => {
        const made = product(task, ask.book)
        return {
          F_Id: id('printed', i),
          AssignProductCustomerNick: task.Task_Customer,
          AssignProductSalesOrderName: task.Task_Sales,
          AssignName:
            i < tasks.length ? task.Task_Order : `${task.Task_Order}-${Math.floor(i / tasks.length)}`,
          AssignDate: day(task.Task_Day - i).replace(' ', 'T'),
          AssignDateTime: day(task.Task_Day - i),
          AssignProductMaterialName: made.Material_Name,
          AssignProductMaterialNick: made.Material_Nick,
          AssignProductMaterialSpecifications: made.Material_Specifications,
          AssignProductSalesOrderEntryQuantity: task.Task_Sold,
          AssignProductQuantity: task.Task_Quantity,
          AssignProductFinishQuantity: task.Task_Finished,
          AssignProductMaterialUnit: unitOf(made),
          AssignProductBatchNo: task.Task_Batch,
        }
      }),
      {
        search: [
          'AssignName',
          'AssignProductSalesOrderName',
          'AssignProductCustomerNick',
          'AssignProductMaterialName',
          'AssignProductMaterialNick',
          'AssignProductMaterialSpecifications',
        ],
      },
    ),
}
