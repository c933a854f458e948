import { books } from '../accounts'
import { day, find, id, page, rows, table, type Entity, type Functions, type Row } from '../engine'
import { material } from './materials'
import { department } from './staff'

// What the production reports tell: lines of production orders with what was made, issued and put into stock.
const tasks = table(
  'Task',
  '_Order _Product _Workshop _Customer _Sales _Quantity _Finished _Sold _Day _Batch',
  [
    [
      'SC2405-001',
      'CP-1001',
      '机加工车间',
      '杭州萧山东海泵业有限公司',
      'XS2405-003',
      120,
      80,
      100,
      -2,
      'P240501',
    ],
    ['SC2405-002', 'CP-1002', '机加工车间', 'A&B 机电（中国）有限公司', 'XS2405-007#2', 18, 12.5, 18, -3],
    [
      'SC2405-003',
      'CP-2001',
      '冲压车间',
      '中国船舶重工集团第七一五研究所海洋工程装备精密结构件事业部（杭州富阳分部）',
      'XS2405-011',
      2400,
      0,
      2400,
      -5,
      'P2405-A+B 100%',
    ],
    [
      'SC2405-004',
      'CP-1010',
      '机加工车间',
      '德国KUHLMANN GmbH & Co. KG',
      undefined,
      1460,
      1460,
      undefined,
      -8,
      'P240504',
    ],
    ['SC2405-005', 'CP-2003', '装配车间', 'C++ 机器人 #2 工厂', 'XS2405-015', 60, 20, 55, -9],
    [
      'SC2405-006',
      'CP-2002',
      '表面处理与包装车间（三号楼一层）',
      '台州黄岩精模塑胶有限公司',
      'XS2404-092',
      52000,
      48000,
      50000,
      -15,
      'P240404',
    ],
    ['SC2404-031', 'CP-1020', '机加工车间', undefined, undefined, 96, 96, undefined, -34, 'P240331'],
  ],
)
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

  'api/Manufacture/CostAllocation/GetAnalysisCostEntryList': (ask) =>
    page(
      ask,
      spread(ask.book, 20, (task, i) => {
        const made = product(task, ask.book)
        const issued = pick(
          rows(ask.book, 'Material').filter(({ Material_Name }) => !/^CP/.test(Material_Name)),
          i,
        )
        return {
          F_Id: id('issued', i),
          SalesOrderName: task.Task_Sales,
          AssignName: task.Task_Order,
          AssignId: id('Assign', task.Task_Order),
          AssignStatus: '11500',
          MaterialFile_Name: made.Material_Nick,
          AssignProductMaterialName: made.Material_Name,
          AssignProductMaterialNick: made.Material_Nick,
          AssignProductMaterialSpecifications: made.Material_Specifications,
          AssignProductQuantity: task.Task_Quantity,
          AssignEntryMaterialName: issued.Material_Name,
          AssignEntryMaterialNick: issued.Material_Nick,
          AssignEntryMaterialSpecifications: issued.Material_Specifications,
          AssignEntryMaterialUnit: unitOf(issued),
          StockBillEntryQuantity: pick([3, 0, 120.5, 48], i),
          StockBillName: `LL2405-${String(40 - i).padStart(3, '0')}`,
          StockBillDateTime: day(-i, '09:05:00'),
          StockBillId: id('requisition', i),
          StockBillEntryOrder: id('Assign', task.Task_Order),
          StockBillEntryStockNick: '原材料仓',
          AssignProduct_DepartmentNick: task.Task_Workshop,
          AssignProductDepartment: task.Task_Workshop,
          StockBillEntryBatchNo: i % 3 ? `Y24${i}` : undefined,
          StockBillEntryActualWarehousCostAmount: pick([10, 86.4, undefined, 1204.8], i),
          Remark: i % 5 === 1 ? '补领：首件报废 2 件 & 试切 1 件' : undefined,
        }
      }),
    ),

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
