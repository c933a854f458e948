import type { FieldItem } from '@/component/field-row/fieldItem'
import type { Card } from '@/component/info-card/card'
import { kinds } from '@/document/kinds'
import type { DocumentOptions } from '@/document/useDocumentPage'
import { employeeField } from '@/record/fields'
import { formatNum } from '@/utils/numbers'
import type { Row } from '@/utils/records'

export const countBill: DocumentOptions = {
  kind: kinds.countBill,
  lists: ['userListToSelectList'],
  waiting: { load: '加载中', save: '请稍后' },
}

export const countBillHead: FieldItem[] = [
  { label: '单据编号', fieldName: 'StockBill_Name', type: 'read' },
  {
    label: '单据日期',
    fieldName: 'StockBill_DateTime',
    type: 'date',
    time: ' 00:00:00',
    always: true,
    placeholder: '请选组织单据日期',
  },
  { label: '摘要', fieldName: 'Remark', type: 'longText', placeholder: '请输入摘要' },
]

export const countBillPeople = [
  employeeField('业务员', 'StockBill_Employee', '请选业务员'),
  employeeField('接收人', 'StockBill_Receiver', '请选接收人'),
  employeeField('制单人', 'StockBill_Biller', '请选制单人'),
]

const quantity = (caption: string, field: string) => ({
  caption,
  text: ({ [field]: value, StockBillEntry_UnitNick: unit }: Row) =>
    value ? `${formatNum(value, 8)} ${unit ?? ''}` : '',
})

export const countLineCard: Card = {
  title: ['MaterialDataStr', { field: 'StockBillEntry_AllExtendAttr', chips: true }],
  cells: [
    quantity('实盘数量', 'StockBillEntry_NowQuantity'),
    quantity('盈亏数量', 'StockBillEntry_Quantity'),
    quantity('当前账面数', 'StockBillEntry_Inventory'),
    { caption: '仓库', field: 'Stock_Nick' },
    { caption: '批号', field: 'StockBillEntry_BatchNo' },
    { caption: '备注', field: 'Remark' },
  ],
}

/** What can be changed of a counted line. */
export const countLineFields: FieldItem[] = [
  { label: '批号', fieldName: 'StockBillEntry_BatchNo', placeholder: '请填写批号' },
  { label: '备注', fieldName: 'Remark', placeholder: '请填写备注' },
]
