import type { FieldItem } from '@/component/field-row/fieldItem'
import { employeeField } from '@/record/fields'

// Rows that the page of every stock bill has.

export const billNumber: FieldItem = { label: '单据编号', fieldName: 'StockBill_Name', type: 'read' }
export const billDay: FieldItem = {
  label: '单据日期',
  fieldName: 'StockBill_DateTime',
  type: 'date',
  always: 'look',
}
export const billMaker: FieldItem = { ...employeeField('制单人', 'StockBill_Biller', ''), type: 'read' }
