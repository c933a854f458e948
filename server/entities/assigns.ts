import { books } from '../accounts'
import { day, derived, find, id, page, rows, table, textIn } from '../engine'
import type { Entity, Functions, Row } from '../engine'
import { asDocument } from '../logic/approval'
import { onHand } from '../logic/inventory'
import { nickOf, rounded } from '../logic/lines'
import { isApproved, progress, taken } from '../logic/links'
import { partsOf } from './boms'
import { lineAttributes, material } from './materials'
import { department, staff } from './staff'

// Production orders: products, each with the materials that it needs.

export const tasks = table(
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

function order(book: string, task: Row): Row {
  const product = find(book, 'Material', material(task.Task_Product))!
  const [unit] = product.MaterialUnits
  const date = day(task.Task_Day)
  const productId = id('AssignProduct', task.Task_Order)
  return {
    F_Id: id('Assign', task.Task_Order),
    Assign_Name: task.Task_Order,
    Assign_Type: id('PSIAssign_Type', '普通生产'),
    Assign_DateTime: date,
    Assign_Department: department('生产中心'),
    Assign_Biller: staff('陈雨'),
    Assign_Status: '11500',
    IsClosed: false,
    Create_Time: date.replace('00:00:00', '08:20:00'),
    Remark: '',
    Children: [
      {
        F_Id: productId,
        AssignProduct_Name: `${task.Task_Order}-1`,
        AssignProduct_Material: product.F_Id,
        AssignProduct_Specifications: product.Material_Specifications,
        AssignProduct_Unit: unit.Unit_Id,
        AssignProduct_MUnit: unit.Unit_Id,
        AssignProduct_Quantity: task.Task_Quantity,
        AssignProduct_MQuantity: task.Task_Quantity,
        AssignProduct_StartTime: day(task.Task_Day + 1),
        AssignProduct_Deadline: day(task.Task_Day + 12),
        AssignProduct_Run: task.Task_Finished >= task.Task_Quantity ? '11500' : '11300',
        AssignProduct_Customer:
          rows(book, 'Customer').find((row) => row.Customer_Nick === task.Task_Customer)?.F_Id ?? '',
        AssignProduct_Department: department(task.Task_Workshop),
        AssignProduct_AssignSourceName: task.Task_Sales ?? '',
        AssignProduct_BatchNo: task.Task_Batch ?? '',
        AssignProduct_Stock: product.Material_Stock,
        AssignProduct_AllExtendAttr: lineAttributes(product),
        Remark: '',
        Crafts: [],
        Children: partsOf(book, product).map(({ own, dosage, unit: planned }, k) => {
          const needed = rounded(task.Task_Quantity * dosage, 3)
          const quantity = rounded(needed / planned.Unit_Conversion, 3)
          return {
            F_Id: id(productId, own.F_Id),
            AssignEntry_Material: own.F_Id,
            AssignEntry_Unit: planned.Unit_Id,
            AssignEntry_MUnit: planned.Unit_ToUnit,
            AssignEntry_Dosage: rounded(dosage / planned.Unit_Conversion, 6),
            AssignEntry_Quantity: quantity,
            AssignEntry_MQuantity: needed,
            AssignEntry_ScrapRate: 0,
            AssignEntry_Total: quantity,
            AssignEntry_MTotal: needed,
            AssignEntry_QuantityDigits: own.Material_QuantityScale,
            AssignEntry_IsMain: !k,
            // of some nobody has said when they are needed
            AssignEntry_PlanDate: k % 2 ? '' : day(task.Task_Day + 2),
            AssignEntry_Process: '',
            AssignEntry_BatchNo: '',
            AssignEntry_AllExtendAttr: lineAttributes(own),
            Remark: '',
          }
        }),
      },
    ],
  }
}

export const entities: Entity[] = [
  asDocument(
    {
      name: 'Assign',
      modules: ['Manufacture'],
      keeps: ['Children'],
      seed: (book) => (book === books.parts ? tasks.map((task) => order(book, task)) : []),
      actions: { GetAssignData: { as: 'one' } },
      idParam: 'AssignId',
    },
    {
      title: () => '生产工单',
      form: () => 'f3bd678b-f569-4923-ac8e-0be291660602',
      madeByClient: () => true,
    },
  ),
]

/** One row for each material of approved production orders, with what was issued and what still waits. */
export const neededMaterials = derived((book): Row[] => {
  const issued = taken(book, 'issued')
  const stock = onHand(book)
  const nicks = (row: Row | undefined, unit: unknown) =>
    row?.MaterialUnits.find((one: Row) => one.Unit_Id === unit)?.Unit_Nick ?? ''
  return rows(book, 'Assign')
    .filter((row) => isApproved(row, 'Assign'))
    .flatMap((assign) =>
      (assign.Children ?? []).flatMap((product: Row) =>
        (product.Children ?? []).map((line: Row) => {
          const own = find(book, 'Material', line.AssignEntry_Material)
          const made = find(book, 'Material', product.AssignProduct_Material)
          const customer = find(book, 'Customer', product.AssignProduct_Customer)
          const project = find(book, 'Project', product.AssignProduct_Project)
          const planned = { Plan_Quantity: line.AssignEntry_Total, Plan_MQuantity: line.AssignEntry_MTotal }
          const gone = issued.get(line.F_Id) ?? 0
          const { done, doneMain, waiting, waitingMain } = progress(planned, 'Plan', gone)
          const inStock = stock.get(line.AssignEntry_Material) ?? 0
          return {
            rowId: line.F_Id,
            AssignId: assign.F_Id,
            AssignName: assign.Assign_Name,
            AssignStatus: assign.Assign_Status,
            AssignDateTime: assign.Assign_DateTime,
            AssignBiller: assign.Assign_Biller,
            IsClosed: !!assign.IsClosed,
            AssignProductId: product.F_Id,
            AssignProductName: product.AssignProduct_Name,
            AssignProductMaterialName: made?.Material_Name ?? '',
            AssignProductMaterialNick: made?.Material_Nick ?? '',
            AssignProductMaterialSpecifications: made?.Material_Specifications ?? '',
            AssignProductQuantity: product.AssignProduct_Quantity,
            AssignProductCustomerShort: customer?.Customer_Short ?? '',
            AssignCustomerNick: customer?.Customer_Nick ?? '',
            AssignProductDepartment: product.AssignProduct_Department,
            AssignProductDepartmentId: product.AssignProduct_Department,
            AssignProductDepartmentNick: nickOf(book, 'Department', product.AssignProduct_Department),
            AssignProductProject: product.AssignProduct_Project ?? '',
            AssignProductProjectName: project?.Project_Name ?? '',
            AssignProductSalesOrderName: product.AssignProduct_AssignSourceName,
            AssignProductRemark: product.Remark ?? '',
            AssignEntryId: line.F_Id,
            AssignEntryMaterialId: line.AssignEntry_Material,
            AssignEntryMaterialName: own?.Material_Name ?? '',
            AssignEntryMaterialNick: own?.Material_Nick ?? '',
            AssignEntryMaterialSpecifications: own?.Material_Specifications ?? '',
            AssignEntryMaterialUnit: line.AssignEntry_Unit,
            AssignEntryMaterialUnitNick: nicks(own, line.AssignEntry_Unit),
            AssignEntryMaterialMUnit: line.AssignEntry_MUnit,
            AssignEntryMaterialMUnitNick: nicks(own, line.AssignEntry_MUnit),
            AssignEntryMaterialInventoryQuantity: rounded(
              (inStock * line.AssignEntry_Total) / line.AssignEntry_MTotal || 0,
              3,
            ),
            AssignEntryQuantity: line.AssignEntry_Total,
            AssignEntryMQuantity: line.AssignEntry_MTotal,
            AssignEntryPickingQuantity: done,
            AssignEntryPickingMQuantity: doneMain,
            AssignEntryWaitPickingQuantity: waiting,
            AssignEntryWaitPickingMQuantity: waitingMain,
            AssignEntryResidueQuantity: waiting,
            AssignEntryPickingStatus:
              gone > line.AssignEntry_MTotal ? 'ABNORMAL' : waitingMain > inStock ? 'LOCK' : 'NORMAL',
            AssignEntry_PlanDate: line.AssignEntry_PlanDate,
            AssignEntry_SKU: '',
            AssignEntryBatchNo: line.AssignEntry_BatchNo,
            AssignEntryProcess: line.AssignEntry_Process,
            AssignEntry_AllExtendAttr: line.AssignEntry_AllExtendAttr,
            ExtendAttr: JSON.parse(line.AssignEntry_AllExtendAttr || '[]'),
            ExtendAttrStr: '',
            // what the list is sorted by
            MaterialName: own?.Material_Name ?? '',
          }
        }),
      ),
    )
})

export const functions: Functions = {
  'api/Manufacture/Assign/GetListContainsMaterial': (ask) =>
    page(ask, neededMaterials(ask.book), {
      search: [
        'AssignName',
        'AssignEntryMaterialName',
        'AssignEntryMaterialNick',
        'AssignEntryMaterialSpecifications',
        'AssignEntryBatchNo',
        'AssignCustomerNick',
        'AssignProductRemark',
      ],
      filters: {
        CurrentTab: (row, tab) => tab !== 'WaitStoreIssue' || !row.IsClosed,
        ShowNotDone: (row, only) => !only || row.AssignEntryWaitPickingQuantity > 0,
        HasPlanDate: (row, only) => !only || !!row.AssignEntry_PlanDate,
        // needed until that day
        AssignEntry_PlanDate: (row, until) =>
          !!row.AssignEntry_PlanDate && row.AssignEntry_PlanDate.slice(0, 10) <= String(until).slice(0, 10),
        AssignAttr: textIn('AssignEntry_AllExtendAttr'),
      },
    }),
}
