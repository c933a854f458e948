import type { Card, Cell } from '@/list'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'

// A running process of a production order, as a tablet beside a machine shows it.

/** Two values of one kind; a dash stands where one is missing, else nobody could tell which it is. */
const both = (caption: string, first: (row: Row) => unknown, second: (row: Row) => unknown): Cell => ({
  caption,
  text(row) {
    const values = [first(row), second(row)]
    return values.some(Boolean) ? values.map((value) => value || '-').join(' / ') : ''
  },
})
const of = (field: string) => (row: Row) => row[field]
const day = (field: string) => (row: Row) => String(row[field] ?? '').slice(0, 10)
/** A process beside this one, with how many pieces lie there. */
const neighbour = (field: string) => (row: Row) => {
  const [nick, quantity] = [row[`${field}Nick`], row[`${field}Quantity`]]
  return nick && quantity ? `${String(nick)}(${String(quantity)})` : nick
}
const ifAny = (caption: string, field: string): Cell => ({ caption, field, ifFilled: true })

export const runningCard: Card = {
  head: 'AssignProductMaterialName',
  title: { field: ['AssignProductMaterialNick', 'AssignProductMaterialSpecifications'] },
  lines: [[ifAny('工序：', 'AssignProductCraftProcessNick'), ifAny('图号：', 'AssignProduct_Drawing')]],
  cells: [
    both('工单日期/任务号', day('AssignDate'), of('AssignProductName')),
    both('销售订单号/批号', of('SalesOrder_Name'), of('AssignProductBatchNo')),
    both(
      '上道/下道工序',
      neighbour('AssignProductCraftPrevProcess'),
      neighbour('AssignProductCraftNextProcess'),
    ),
    both('计划开工/完工', of('AssignProductCraftPlanStartTime'), of('AssignProductCraftPlanCompletionTime')),
    {
      caption: '实际/计划数量',
      text: (row) =>
        `${readNumber(row.AssignProductCraftActualQuantity)}/${readNumber(row.AssignProductCraftPlanQuantity)}`,
    },
    { caption: '默认报工权限', field: 'OperateRange' },
    both('排产设备/操作人', of('StationRange'), of('EmployeeRange')),
    { caption: '末道工序', field: 'AssignCraft_IsLast', yesNo: true },
    { caption: '是否委外', field: 'AssignProductCraftIsOts', yesNo: true },
    { ...ifAny('交货日期', 'AssignProductDeliveryDate'), day: true },
    ifAny('备注', 'AssignProductCraftRemark'),
    ifAny('工单产品备注', 'ProductRemark'),
  ],
}

/** How much of its plan a process has done, in whole percent. */
export function percentDone(row: Row): number {
  const done = readNumber(row.AssignProductCraftActualQuantity)
  const share = done / readNumber(row.AssignProductCraftPlanQuantity)
  return Math.min(Math.floor(100 * (share || 0)), 100)
}
