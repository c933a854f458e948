import { readErp } from '@/api/askErp'
import { isBlank } from '@/component/data-select/choice'
import type { FieldItem } from '@/component/field-row/fieldItem'
import type { Cell } from '@/component/info-card/card'
import { inWarehouse } from '@/lines/stockOnHand'
import { choose, takeHandOff } from '@/selection'
import { showNumber, valueText } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { placeIn, type lineEdit } from './lineEdit'
import { labelUnit, unitName, type Amount } from './scanLines'

// What the pages have in common on which goods leave for an order.

/**
 * The order that was chosen in the list, also after the page was loaded anew, and what a bill for it says to
 * `useScanBill`. `ids` are the fields that may name the order; `path` gives its waiting lines.
 */
export function chosenOrder(
  handOff: 'scanSaleData' | 'scanAssignData',
  ids: readonly string[],
  path: string,
) {
  const order = takeHandOff(handOff) ?? {}
  const keyValue = ids.map((id) => order[id]).find(Boolean)
  return {
    order,
    /** Fields of the bill that it brings. */
    head: Object.fromEntries(
      Object.entries(order).filter(([name]) => name === 'Remark' || name.startsWith('StockBill_')),
    ),
    issue: {
      direction: -1,
      labels: 'SalesOutStock',
      sources: async () =>
        keyValue ? ((await readErp<{ list?: Row[] } | null>(path, { keyValue }))?.list ?? []) : [],
      completes: async ({ StockBillEntry_Stock: warehouse, StockBillEntry_Material: material }: Row) => ({
        Inventory_Quantity: await inWarehouse(warehouse, material),
      }),
    } as const,
  }
}

/** What the order says, in the head of its bill. */
export const orderField = (label: string, value: unknown): FieldItem => ({
  label,
  fieldName: '',
  type: 'read',
  text: () => String(value ?? ''),
})
export const orderFields = (number: unknown, time: unknown) => [
  orderField('源单编号', number),
  orderField('源单日期', String(time ?? '').slice(0, 10)),
]

const named = (number: string, unit: unknown) => [number, unit].filter(Boolean).join(' ')

/** How many an order waits for, on a card. Without a label the row itself names the unit, in one of these fields. */
export const restCell = (rest: (row: Row) => Amount, names: string[]): Cell => ({
  text(row) {
    const { quantity, unit } = rest(row)
    return named(
      showNumber(quantity, 2, 'plain'),
      unitName(row, unit || labelUnit(row) || row.StockBillEntry_MUnit) ??
        names.map((field) => row[field]).find(Boolean),
    )
  },
})

/** What the card of a line counts. */
export const issuedCounts = (rest: Cell): Cell[] => [
  {
    caption: '当前库存',
    shown: (line) => !isBlank(line.Inventory_Quantity),
    text: (line) => named(valueText(line.Inventory_Quantity), unitName(line, line.StockBillEntry_MUnit)),
  },
  { caption: '实出数', field: 'StockBillEntry_Quantity', zero: true, unit: 'Unit' },
  { caption: '源单剩余数', ...rest },
]

/** A batch is typed, or chosen from the stock: then the goods come from where it lies. */
export const stockedBatch = ({ fields, found }: ReturnType<typeof lineEdit>, sku: string): FieldItem => ({
  ...fields.batch,
  async choose(line) {
    const chosen = await choose('scannedBatch', {
      material: String(line.Material || line.Material_Name || ''),
      attribute: String(line[sku] || ''),
    })
    if (!chosen) return undefined
    found()
    const stored = { StockBillEntry_Stock: chosen.InventoryStockId }
    return { StockBillEntry_BatchNo: chosen.InventoryBatchNo, ...stored, ...placeIn(stored, chosen) }
  },
})
