/*
 * Describes two card layouts as plain data: a head, a title, lines and cells that name the fields
 * of a row. Small helpers build most cells; they all go through `text`, which joins a caption and
 * a field with options, and each helper adds its own option. One cell computes its text from the
 * row instead of naming a field. The two layouts expect rows with different field names, so
 * neither can stand in for the other.
 */
import { materialNames, type Card, type Cell } from '@/list'
import { floatSub } from '@/utils/numbers'

// The steps of production orders that wait for a machine, and what is planned on which.

const text = (caption: string, field: string | string[], own?: Cell): Cell => ({ caption, field, ...own })
const ifAny = (caption: string, field: string) => text(caption, field, { ifFilled: true })
/**
 * The unit is the name of a row field, too, so this suits only rows that carry
 * `AssignProductMaterialMeasure`.
 */
const quantity = (caption: string, field: string) =>
  text(caption, field, { unit: 'AssignProductMaterialMeasure', empty: '0' })
const yesNo = (caption: string, field: string) => text(caption, field, { yesNo: true })
const person = (caption: string, field: string) => text(caption, field, { nameIn: 'userListToSelectList' })
const day = (caption: string, field: string) => text(caption, field, { day: true })

/**
 * Each row is one process of an order's product; the planned, scheduled and unscheduled quantities
 * come ready from the row, and only the unfinished one is worked out here.
 */
export const stepCard: Card = {
  head: 'AssignProductName',
  title: { field: materialNames('AssignProductMaterial') },
  lines: [day('单据日期：', 'AssignDate')],
  cells: [
    text('工序', 'AssignProductCraftProcessNick'),
    quantity('计划数', 'AssignProductCraftPlanQuantity'),
    quantity('已排产数', 'AssignCraftStation_Quantity'),
    quantity('未排产数', 'AssignCraftStation_QuantityDemand'),
    text('工单类型', 'AssignType'),
    ifAny('批号', 'AssignProductBatchNo'),
    ifAny('生产车间', 'AssignCraft_DepartmentNick'),
    ifAny('图号', 'AssignProduct_Drawing'),
    day('交货日期', 'AssignProductDeliveryDate'),
    text('分配机台', 'StationRange'),
    text('分配人员', 'EmployeeRange'),
    text('工序默认权限', 'OperateRange'),
    text('单位标准工时（时）', 'AssignProductCraftStime'),
    yesNo('末道工序', 'AssignCraft_IsLast'),
    yesNo('是否委外', 'AssignProductCraftIsOts'),
    ifAny('委外供应商', 'AssignProductCraftSupplierNick'),
    text('已完工数', 'AssignProductCraftActualQuantity', { empty: '0' }),
    {
      caption: '未完工数',
      // More may be reported than was planned, so the difference stops at zero: plan 100 and done
      // 30 show 70, while done 120 shows 0 and not -20.
      text: ({ AssignProductCraftPlanQuantity: plan, AssignProductCraftActualQuantity: done }) =>
        Math.max(floatSub(plan, done), 0),
    },
    text('计划开工', 'AssignProductCraftPlanStartTime'),
    text('计划完工', 'AssignProductCraftPlanCompletionTime'),
    text('客户', 'AssignProductCustomerNick'),
    person('制单人', 'AssignBiller'),
    text('备注', 'OutSourceEntryRawRemark'),
  ],
}

/**
 * The prefix given to `materialNames` ends in an underscore here, unlike the one in `stepCard`,
 * because these rows name their material fields that way.
 */
export const scheduleCard: Card = {
  head: 'Assign_Name',
  title: { field: materialNames('Material_') },
  lines: [text('工序：', 'Process_Nick'), day('工单日期：', 'Assign_DateTime')],
  cells: [
    text('排产数量', 'AssignCraftStation_Quantity', { color: '#1890ff' }),
    text('分配人员', 'AssignCraftStation_EmployeeRange'),
    text('分配机台', ['Station_Name', 'Station_Nick']),
    yesNo('是否委外', 'AssignCraft_IsOts'),
    text('工序计划行号', 'AssignCraft_Name'),
    text('生产工单号', 'AssignProduct_Name', { empty: '0' }),
    text('计划开工', 'AssignCraftStation_StartTime'),
    text('计划完工', 'AssignCraftStation_Deadline'),
    person('排产人', 'AssignCraftStation_CreateUser'),
    text('单位标准工时（时）', 'AssignCraft_Stime'),
  ],
}
