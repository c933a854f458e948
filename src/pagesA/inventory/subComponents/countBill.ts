import type { FieldItem } from '@/component/field-row/fieldItem'
import type { Card } from '@/component/info-card/card'
import { kinds } from '@/document/kinds'
import type { DocumentOptions } from '@/document/useDocumentPage'
import { formatNum } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { overlays } from './bill'

/** They say how much more was found than the books have. */
export const countedLine = { prefix: 'StockBillEntry', mayBeNone: true, isSigned: true } as const

export const countBill: DocumentOptions = {
  kind: kinds.countBill,
  line: countedLine,
  lists: ['userListToSelectList'],
  waiting: overlays,
}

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
