import type { FieldItem } from '@/component/field-row/fieldItem'
import type { Card } from '@/component/info-card/card'
import { kinds } from '@/document/kinds'
import type { DocumentOptions } from '@/document/useDocumentPage'
import { titleOf } from '@/lines/lineFault'
import { batchOf, inBooks, goodsKind } from '@/lines/stockOnHand'
import { floatMul, floatSub, formatNum, readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { overlays } from './bill'

/** Lines that say how much more was found than the books have. */
export const countedLine = { prefix: 'StockBillEntry', mayBeNone: true, isSigned: true } as const

export const countBill: DocumentOptions = {
  kind: kinds.countBill,
  line: countedLine,
  lists: ['userListToSelectList'],
  waiting: overlays,
  // what was counted apart stays so: a batch that is kept for different times is several lines, too
  check: ({ Details }) => countedTwice(Details ?? [], hasNewBatch),
  loaded: (bill) => ({ ...bill, Details: bill.Details?.map((line) => ({ ...line, stored: line })) }),
  body: (bill) => ({ ...bill, Details: bill.Details?.map((line) => ({ ...line, stored: undefined })) }),
}

const hasNewBatch = ({ StockBillEntry_BatchNo: batch, stored }: Row) =>
  batchOf(batch) !== batchOf((stored as Row).StockBillEntry_BatchNo)

/**
 * A line that `isWhole` is compared with all that the books have of its goods: if another line has the same ones, what that
 * has would be missing.
 */
export function countedTwice(
  lines: readonly Row[],
  isWhole: (line: Row) => boolean = () => true,
): string | undefined {
  const goodsOf = (line: Row) => {
    const [place] = (line.PlaceDetails ?? []) as Row[]
    return JSON.stringify([
      line.StockBillEntry_Material,
      line.StockBillEntry_Stock,
      batchOf(line.StockBillEntry_BatchNo),
      place?.StockBillEntryPlaceDetail_PlaceId || '',
      goodsKind(line),
    ])
  }
  const goods = lines.map(goodsOf)
  const twice = lines.find(
    (line, i) => isWhole(line) && goods.indexOf(goods[i]!) !== goods.lastIndexOf(goods[i]!),
  )
  return twice && `${titleOf(twice)} 同一批号有多行，请合并为一行，或删除后重新盘点`
}

/** What follows from how much more was found of a line than the books have, at its price. */
export function differing(line: Row, difference: number, price = line.StockBillEntry_Price): Row {
  const amount = floatMul(difference, readNumber(price))
  return {
    StockBillEntry_Quantity: difference,
    StockBillEntry_MQuantity: difference,
    // only stock that was counted by places has one
    PlaceDetails: (line.PlaceDetails as Row[] | undefined)?.map((place) => ({
      ...place,
      StockBillEntryPlaceDetail_Quantity: difference,
      StockBillEntryPlaceDetail_MQuantity: difference,
    })),
    StockBillEntry_Amount: amount,
    StockBillEntry_OriAmount: amount,
    StockBillEntry_OriTotal: amount,
    StockBillEntry_Total: amount,
  }
}

/**
 * What changes of a line whose batch was corrected: what was found stays, and is compared with the books of that one. The
 * batch with which it was stored has the figures of that count again: the books may have changed since.
 */
export async function recounted(line: Row): Promise<Row> {
  const stored = line.stored as Row
  const comparedWith = (inventory: number): Row => ({
    StockBillEntry_Inventory: inventory,
    ...differing(line, floatSub(line.StockBillEntry_NowQuantity, inventory)),
  })
  if (hasNewBatch(line)) return comparedWith(await inBooks(line, stored))
  return Object.fromEntries(Object.keys(comparedWith(0)).map((name) => [name, stored[name]]))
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
