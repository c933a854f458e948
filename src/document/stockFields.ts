import type { FieldItem } from '@/component/field-row/fieldItem'
import { baseCurrency } from '@/config/currencies'
import { employeeField } from '@/record/fields'
import type { Row } from '@/utils/records'

// What the pages of stock bills have in common, whatever their area.

export const billNumber: FieldItem = { label: '单据编号', fieldName: 'StockBill_Name', type: 'read' }
export const billDay: FieldItem = {
  label: '单据日期',
  fieldName: 'StockBill_DateTime',
  type: 'date',
  always: 'look',
}
export const billMaker: FieldItem = {
  ...employeeField('制单人', 'StockBill_Biller', '', 'BillerNick'),
  type: 'read',
}
export const summary: FieldItem = {
  label: '摘要',
  fieldName: 'Remark',
  type: 'longText',
  placeholder: '请输入摘要',
}
export const person = (label: string, role: string) =>
  employeeField(label, `StockBill_${role}`, `请选${label}`, `${role}Nick`)

/** Whether the goods of a bill leave their warehouse: its type says so by the fourth digit, and a return turns it round. */
export const goodsLeave = ({ StockBill_Type: type, StockBill_Returns: isReturn }: Row) =>
  (String(type)[3] === '1') !== !!isReturn

/** Materials are issued, and products stored, at no price: what they cost the server knows. */
export const unpriced = {
  StockBillEntry_Currency: baseCurrency,
  StockBillEntry_ExRate: 1,
  StockBillEntry_TaxRate: 0,
  StockBillEntry_Price: 0,
  StockBillEntry_TaxPrice: 0,
  StockBillEntry_CostPrice: 0,
}
