import {
  escapeHtml,
  find,
  htmlPage,
  isEntity,
  refuse,
  table,
  type Ask,
  type Entity,
  type Functions,
} from '../engine'
import { entityOf } from '../engine/entity'

// Print templates, what is printed of a document, and the viewer of the print server.

export const entities: Entity[] = [
  {
    name: 'Template',
    modules: ['PSIBase'],
    seed: table('Template', '_Name _Nick _BillType', [
      ['DY001', '销售订单 A4 纵向', 'SalesOrder'],
      ['DY002', '销售订单 三联 & 无价格', 'SalesOrder'],
      ['DY003', '采购订单 A4', 'PurchaseOrder'],
      ['DY004', '物料标签 60×40', 'Material'],
    ]),
  },
]

/** A document with the names of what it refers to. */
const document = (entity: string) => (ask: Ask) => {
  const row = (isEntity(entity) && find(ask.book, entity, ask.param('keyValue'))) || refuse('单据不存在')
  return { ...row, ...entityOf(entity).view?.(row, ask.book) }
}
const getters = {
  GetSalesOrder: 'SalesOrder',
  GetQuoteOrder: 'QuoteOrder',
  GetPurchaseOrder: 'PurchaseOrder',
  GetPurchaseApply: 'PurchaseApply',
  GetStockBill: 'StockBill',
}

export const functions: Functions = {
  ...Object.fromEntries(
    Object.entries(getters).map(([getter, entity]) => [
      `api/SystemManager/Print/${getter}`,
      document(entity),
    ]),
  ),
  'api/PSISales/SalesOrder/Print'(ask) {
    const row = find(ask.book, 'SalesOrder', ask.body.F_Id) ?? refuse('单据不存在')
    return (row.SalesOrder_PrintCount = (row.SalesOrder_PrintCount ?? 0) + 1)
  },
}

export const open: Functions = {
  '/printserver/home/MobileViewer': ({ param }) =>
    htmlPage(
      '打印预览',
      `<h3>打印预览</h3>${['Name', 'BookName', 'Json']
        .map((name) => `<p>${name}</p><pre id="${name}">${escapeHtml(param(name))}</pre>`)
        .join('')}`,
    ),
}
