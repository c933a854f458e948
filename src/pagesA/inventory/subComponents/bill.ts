import type { FieldItem } from '@/component/field-row/fieldItem'
import type { Card, Cell } from '@/component/info-card/card'
import { stockBill, type StockBillKind } from '@/document/stockBill'
import type { DocumentOptions } from '@/document/useDocumentPage'
import { otherBill } from '@/lines/kinds/otherBill'
import { employeeField } from '@/record/fields'

// What the pages of stock bills have in common, where their lines don't follow from trade.

export const overlays: DocumentOptions['waiting'] = { load: '加载中', save: '请稍后' }

/** Such a bill, as `useDocumentPage` takes it. */
export const ownBill = (own: Omit<StockBillKind, 'line' | 'time'>): DocumentOptions => ({
  ...stockBill({ ...own, line: otherBill, time: null }),
  waiting: overlays,
})

/** Materials are issued at no price: what they cost the server knows. */
export const unpriced = {
  StockBillEntry_Currency: '55C21484-9E61-4EB8-8496-3137C249130B',
  StockBillEntry_ExRate: 1,
  StockBillEntry_TaxRate: 0,
  StockBillEntry_TaxPrice: 0,
  StockBillEntry_CostPrice: 0,
}

export const billNumber: FieldItem = { label: '单据编号', fieldName: 'StockBill_Name', type: 'read' }
export const billDate: FieldItem = {
  label: '单据日期',
  fieldName: 'StockBill_DateTime',
  type: 'date',
  time: ' 00:00:00',
  always: true,
  placeholder: '请选组织单据日期',
}
export const summary: FieldItem = {
  label: '摘要',
  fieldName: 'Remark',
  type: 'longText',
  placeholder: '请输入摘要',
}
export const billHead = [billNumber, billDate, summary]

export const person = (label: string, role: string) =>
  employeeField(label, `StockBill_${role}`, `请选${label}`)
export const billPeople = [
  person('业务员', 'Employee'),
  person('接收人', 'Receiver'),
  person('制单人', 'Biller'),
]

/** The card of a line, with what only this kind of bill shows of it. */
export const lineCard = (...own: Cell[]): Card => ({
  title: ['MaterialDataStr', { field: 'StockBillEntry_AllExtendAttr', chips: true }],
  cells: [...own, { caption: '批号', field: 'StockBillEntry_BatchNo' }, { caption: '备注', field: 'Remark' }],
})
export const counted = (caption: string, field = 'Quantity'): Cell => ({
  caption,
  field: `StockBillEntry_${field}`,
  unit: 'StockBillEntry_UnitNick',
})
