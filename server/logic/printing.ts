/*
 * Supplies document data for printing and renders a simple preview from it. The getters return a
 * stored row merged with its entity's view, and a separate handler counts the prints of a sales
 * order. The viewer doesn't look documents up: it gets the data as JSON text in a parameter and
 * picks out fields by patterns on their names, so one layout serves several kinds of document.
 */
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
  type Row,
} from '../engine'
import { entityOf } from '../engine/entity'
import { rounded } from './lines'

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
  // An unknown entity and a missing row both end in the same refusal.
  const row = (isEntity(entity) && find(ask.book, entity, ask.param('keyValue'))) || refuse('单据不存在')
  // Fields from the view come last and win over stored ones of the same name. An entity without a
  // view adds nothing.
  return { ...row, ...entityOf(entity).view?.(row, ask.book) }
}
const getters = {
  GetSalesOrder: 'SalesOrder',
  GetQuoteOrder: 'QuoteOrder',
  GetPurchaseOrder: 'PurchaseOrder',
  GetPurchaseApply: 'PurchaseApply',
  GetStockBill: 'StockBill',
}

/**
 * Each getter name becomes a path, so `GetStockBill` is served at
 * `api/SystemManager/Print/GetStockBill`.
 */
export const functions: Functions = {
  ...Object.fromEntries(
    Object.entries(getters).map(([getter, entity]) => [
      `api/SystemManager/Print/${getter}`,
      document(entity),
    ]),
  ),
  'api/PSISales/SalesOrder/Print'(ask) {
    const row = find(ask.book, 'SalesOrder', ask.body.F_Id) ?? refuse('单据不存在')
    // An order without a count starts from 0, so its first print returns 1.
    return (row.SalesOrder_PrintCount = (row.SalesOrder_PrintCount ?? 0) + 1)
  },
}

/**
 * Patterns stand in for the prefix that differs by document: `_DateTime$` fits both
 * `SalesOrder_DateTime` and `PurchaseOrder_DateTime`. The order here is the order on the sheet.
 */
const head: [caption: string, field: RegExp][] = [
  ['单据编号', /^[A-Z]\w*_Name$/],
  ['日期', /_DateTime$/],
  ['客户', /CustomerNick$/],
  ['供应商', /SupplierNick$/],
  ['收货方', /_ReceiverNick$/],
  ['发货方', /_SenderNick$/],
  ['币别', /^CurrencyNick$/],
  ['业务员', /_EmployeeNick$/],
  ['制单人', /(_BillerNick|^BillderUserNick)$/],
  ['部门', /DepartmentNick$/],
]
const columns: typeof head = [
  ['物料', /^MaterialDataStr$/],
  ['数量', /Entry_Quantity$/],
  ['单位', /^MaterialUnit$/],
  ['含税单价', /Entry_TaxPrice$/],
  ['价税合计', /Entry_Total$/],
]

/** What a template makes of a document's data: who it is about, and its lines. */
function sheet(json: string): string {
  // Text that doesn't start with a brace gives an empty row and so an empty sheet; broken JSON
  // after a brace throws.
  const row: Row = json.startsWith('{') ? JSON.parse(json) : {}
  const read = (from: Row, field: RegExp) => {
    // Takes the first matching field that has a value, passing over empty strings and zeros. A
    // quantity of 0 therefore prints as an empty cell.
    const value = from[Object.keys(from).find((name) => field.test(name) && from[name]) ?? '']
    // A time of midnight is dropped, so "2024-05-01 00:00:00" prints as "2024-05-01". Escaping
    // happens here because the callers put the result straight into markup.
    return escapeHtml(
      String(typeof value === 'number' ? rounded(value) : (value ?? '')).replace(' 00:00:00', ''),
    )
  }
  const facts = head
    .map(([caption, field]) => [caption, read(row, field)])
    .filter(([, value]) => value)
    .map(([caption, value]) => `<div>${caption}：${value}</div>`)
  // HTML lets the closing tags of cells and rows be left out.
  const cells = (tag: string, texts: string[]) => `<tr>${texts.map((text) => `<${tag}>${text}`).join('')}`
  const lines = ((row.Details ?? []) as Row[]).map((line) =>
    cells(
      'td',
      columns.map(([, field]) => read(line, field)),
    ),
  )
  const titles = columns.map(([caption]) => caption)
  // labels have none
  if (!lines.length) return facts.join('')
  return `${facts.join('')}<table border="1" cellpadding="4" style="border-collapse:collapse;margin:16px 0">${cells('th', titles)}${lines.join('')}</table>`
}

export const open: Functions = {
  '/printserver/home/MobileViewer': ({ param }) =>
    htmlPage(
      '打印预览',
      `<h3>打印预览</h3>${sheet(param('Json'))}<details><summary>模板数据</summary>${[
        'Name',
        'BookName',
        'Json',
      ]
        .map((name) => `<p>${name}</p><pre id="${name}">${escapeHtml(param(name))}</pre>`)
        .join('')}</details>`,
    ),
}
