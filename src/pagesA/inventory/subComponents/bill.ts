import type { FieldItem } from '@/component/field-row/fieldItem'
import type { Card, Cell } from '@/component/info-card/card'
import { stockBill, type StockBillKind } from '@/document/stockBill'
import { billNumber, person, summary } from '@/document/stockFields'
import type { DocumentOptions } from '@/document/useDocumentPage'
import { otherBill } from '@/lines/kinds/otherBill'

// What the pages of stock bills have in common, where their lines don't follow from trade.

export const overlays: DocumentOptions['waiting'] = { load: '加载中', save: '请稍后' }

/** Such a bill, as `useDocumentPage` takes it. */
export const ownBill = (own: Omit<StockBillKind, 'line'>): DocumentOptions => ({
  ...stockBill({ ...own, line: otherBill }),
  waiting: overlays,
})

export const billDate: FieldItem = {
  label: '单据日期',
  fieldName: 'StockBill_DateTime',
  type: 'date',
  time: ' 00:00:00',
  always: true,
  placeholder: '请选组织单据日期',
}
export const billHead = [billNumber, billDate, summary]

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
