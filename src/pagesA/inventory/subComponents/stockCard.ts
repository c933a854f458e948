import type { Card, Line } from '@/component/info-card/card'
import { valueText } from '@/utils/numbers'
import type { Row } from '@/utils/records'

/** What sets the stock of a material apart, beside place and batch, as the answer of a stock list names it. */
type Columns = { title: string; dataIndex: string }[]

interface Own {
  /** What only this list shows. */
  lines?: Line[]
  /** Decimals of the quantity. */
  digits?: number
  /** Stands before the names of warehouse and place. */
  side?: string
  /** Without the quantity. */
  figure?: false
}

/** How a row of the stock on hand looks, wherever it is listed. `answer` is what came with the rows. */
export function stockCard(answer: () => Row, { lines = [], digits, side = '', figure }: Own = {}): Card {
  const attributes = (row: Row) =>
    ((answer().asyncColumns ?? []) as Columns).map(({ title, dataIndex }) => ({
      OrderExtendAttr_Name: title,
      OrderExtendAttr_Value: row[dataIndex],
    }))
  const quantity = ({ InventoryQuantity: quantity }: Row) =>
    !quantity ? '' : digits === undefined ? valueText(quantity) : Number(quantity).toFixed(digits)
  return {
    title: { field: ['MaterialNick', 'MaterialSpecifications'] },
    lines: [
      [
        { caption: '编码：', field: 'MaterialName' },
        { text: (row) => JSON.stringify(attributes(row)), chips: true },
      ],
      [
        { caption: `${side}仓库：`, field: ['InventoryStockName', 'InventoryStockNick'], ifFilled: true },
        { caption: `${side}仓位：`, field: ['InventoryPlaceName', 'InventoryPlaceNick'], ifFilled: true },
      ],
      { caption: '批号：', field: 'InventoryBatchNo', ifFilled: true },
      ...lines,
    ],
    ...(figure !== false && {
      figure: {
        text: (row) => `${quantity(row)} ${String(row.InventoryUnitNick || row.MaterialUnit || '')}`,
      },
    }),
  }
}
