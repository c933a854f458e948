/*
 * Describes, as data, how a product and one of its materials are laid out: each cell names a field
 * of the row or has a function that makes its text from the row. The unfolded product card starts
 * from the short one and adds cells to it, so a change to the title or lines of the short one
 * shows in both. Planned, issued and stocked quantities of a material meet in one difference, from
 * which both its shortage and its surplus are told.
 */
import type { Card, Cell } from '@/component/info-card/card'
import { floatSub, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { lineRunState } from '@/utils/status'

// How a product of a production order and its materials look on their page.

const day = (date: unknown) => String(date ?? '').slice(0, 10)
/**
 * Takes the separator first and gives back a function of the row, so that the result can stand as
 * the `text` of a cell. Only the first ten characters of a date are kept: "2024-05-01 00:00:00"
 * becomes "2024-05-01". A missing date leaves its side empty, but the separator stays.
 */
export const plannedDays =
  (separator: string) =>
  ({ AssignProduct_StartTime: start, AssignProduct_Deadline: end }: Row) =>
    `${day(start)} ${separator} ${day(end)}`

const text = (caption: string, field: string, more?: Partial<Cell>): Cell => ({ caption, field, ...more })

/**
 * The state goes to the tag as a string, and an empty one counts as '10000'.
 */
export const productCard: Card = {
  title: [
    'MaterialDataStr',
    { text: (row) => String(row.AssignProduct_Run || '10000'), tag: lineRunState, color: '#1890ff' },
  ],
  lines: [
    { caption: '计划日期：', text: plannedDays('-') },
    text('计划数量：', 'AssignProduct_MQuantity', { unit: 'AssignProductMUnitNick', empty: '0' }),
  ],
}

/** The rest, where the user unfolds it. `steps` names the steps of a product. */
export const wholeProductCard = (steps: (product: Row) => string): Card => ({
  ...productCard,
  cells: [
    text('订单编号', 'AssignProduct_AssignSourceName'),
    text('生产任务号', 'AssignProduct_Name'),
    text('BOM编号', 'BomNick'),
    text('辅单位数量', 'AssignProduct_Quantity', { unit: 'AssignProductUnitNick', empty: '0' }),
    text('销售交货日期', 'AssignProduct_DeliveryDate', { day: true }),
    text('工艺路线', 'CraftNick'),
    { caption: '工艺详情', text: steps },
    { caption: '图纸', text: () => '0', shown: (row) => !drawingsOf(row).length },
    {
      caption: '图纸',
      text: (row) => `${drawingsOf(row).length} 查看`,
      link: 'drawings',
      // The exact opposite of the condition of the cell before with the same caption, so for a
      // given row one of the two holds and never both.
      shown: (row) => !!drawingsOf(row).length,
    },
    text('预入仓库', 'AssignProduct_StockNick'),
    text('预入批号', 'AssignProduct_BatchNo'),
    text('客户简称', 'AssignProductCustomerNick'),
    text('项目', 'AssignProduct_Project', { nameIn: ['projectList', 'F_Id', 'Project_Nick'] }),
    text('备注', 'Remark'),
    text('加工部门', 'AssignProductDepartmentNick'),
    text('销售订单号', 'SalesOrder'),
    text('销售订单数量', 'SalesOrderEntryMQuantity'),
  ],
})

export const drawingsOf = ({ Attachment }: Row) => (Attachment ?? []) as object[]

/** Issued beyond what is planned; below 0 it is still to come. */
const surplus = ({ AssignEntry_Total: planned, AssignEntryStockOutQuantity: issued }: Row) =>
  floatSub(issued, planned)

/**
 * Built when the module loads, and `text: surplus` reads that constant at once, so `surplus` has
 * to be declared above it.
 */
export const materialCard: Card = {
  title: ['no', 'MaterialDataStr'],
  cells: [
    text('单位用量', 'AssignEntry_Dosage', { unit: 'MaterialUnit', empty: '0' }),
    text('需用数量', 'AssignEntry_MQuantity', { unit: 'AssignEntry_MUnitNick', empty: '0' }),
    text('计划数量', 'AssignEntry_Total', {
      digits: 'AssignEntry_QuantityDigits',
      numbers: 'plain',
      empty: '0',
    }),
    text('损耗率%', 'AssignEntry_ScrapRate', { empty: '0' }),
    text('当前可用库存', 'AssignEntry_InventoryQuantity', { empty: '0' }),
    text('已领数量', 'AssignEntryStockOutQuantity', { empty: '0' }),
    text('其中退料数量', 'AssignEntryStockOutReturnStatistic', { empty: '0' }),
    text('未领数量', 'UnclaimedQuantity', { empty: '0' }),
    {
      caption: '领料状态',
      // Short when the stock does not cover what is still to be issued. With 100 planned, 60
      // issued and 30 in stock it is 30 + (60 - 100) = -10, a shortage; with 40 in stock it is 0,
      // which is enough.
      text: (row) => (readNumber(row.AssignEntry_InventoryQuantity) + surplus(row) < 0 ? '缺料' : '正常'),
    },
    { caption: '领料差异', text: surplus },
    text('关键物料', 'AssignEntry_IsMain', { yesNo: true }),
    text('工序', 'AssignEntry_Process', { nameIn: 'processList' }),
    text('批号', 'AssignEntry_BatchNo'),
    text('备注', 'Remark'),
  ],
}
