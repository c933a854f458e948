import { store } from '@/store'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import type { LineRow } from './lineKind'
import { allIn, placedQuantities, placesText } from './stockLine'

// The fields that the kinds of lines share. Numbers have up to 8 decimals, money 2.

export const number = (label: string, fieldName: string, more: Partial<LineRow> = {}): LineRow => ({
  label,
  fieldName,
  type: 'number',
  ...more,
})
export const money = (label: string, fieldName: string, more: Partial<LineRow> = {}) =>
  number(label, fieldName, { ...more, inputProps: { digits: 2, ...more.inputProps } })

/** A rule: the number must be above 0. */
export const positive = (message: string) => [
  (value: unknown) => (readNumber(value) > 0 ? undefined : message),
]

export const unit: LineRow = {
  label: '单位',
  fieldName: '_Unit',
  type: 'select',
  ofUnits: true,
  answer: { MaterialUnit: 'Nick' },
}
export const mainQuantity: LineRow = {
  label: '主单位数量',
  fieldName: '_MQuantity',
  type: 'units',
  units: '_MUnit',
}
export const price = number('单价', '_Price', { prices: true })
export const taxRate = number('税率(%)', '_TaxRate', { prices: true })
export const taxPrice = number('含税单价', '_TaxPrice', { prices: true })
export const total = money('价税合计', '_Total', { prices: true })
export const amount = money('未税金额', '_Amount', { prices: true })
export const tax = money('税额', '_Tax')
export const deadline: LineRow = { label: '交货日期', fieldName: '_Deadline', type: 'date' }
export const remark: LineRow = { label: '备注', fieldName: 'Remark' }
export const ownColumns = [1, 2, 3, 4, 5].map((n): LineRow => ({
  label: `自定义列${n}`,
  fieldName: `_Ext${n}`,
}))

/** Rows that only the full list has. */
export const full = (...rows: LineRow[]) => rows.map((row): LineRow => ({ ...row, in: 'full' }))

const quote = number('报价', '_DctTaxPrice', { prices: true })

const mainUnit: LineRow = { label: '基本单位', fieldName: '_MUnit', type: 'select', ofUnits: true }

/** How much is sold of a material. */
export const soldQuantity: LineRow[] = [
  number('数量', '_Quantity', { prices: true, required: true, rules: positive('请填写有效的数量') }),
  ...full(number('当前库存', 'MaterialQuantity', { at: 'picker', inputProps: { disabled: true } })),
  unit,
  ...full({ ...mainUnit, at: 'picker', inputProps: { disabled: true } }, { ...mainUnit, at: 'page' }),
]

/** The terms on which a line is sold. A quotation shows the quote in its short list, too. */
export function salesTerms({ withQuote = false, dated = true as LineRow['required'] } = {}): LineRow[] {
  return [
    ...full(quote, money('折扣(%)', '_DctRate', { prices: true })),
    price,
    ...(withQuote ? [{ ...quote, in: 'short' } as LineRow] : []),
    taxRate,
    taxPrice,
    total,
    amount,
    tax,
    ...full(money('折扣额', '_DctTotal', { inputProps: { disabled: true } })),
    { ...deadline, required: dated },
    { label: '业务部门', fieldName: '_Department', type: 'department' },
    ...full(
      {
        label: '仓库',
        fieldName: 'Stock_Nick',
        type: 'storehouse',
        // the batch that came with the stock row lies in its warehouse alone
        answer: ({ StockId }) => ({ _Stock: StockId, _BatchNo: '', MaterialQuantity: undefined }),
      },
      remark,
      { label: '关联报价单', fieldName: '_QuoteOrderEntry' },
      ...ownColumns,
    ),
  ]
}

const warehouse = (id: unknown, nick: unknown): Row => ({
  StockBillEntry_Stock: id,
  StockBillEntry_StockNick: nick,
  Stock_Nick: nick,
})

/** A line of a stock bill has no prices: how much is moved, where it lies, and of which batch. */
export const stockRows = (quantity: string, batch: Partial<LineRow> = {}): LineRow[] => [
  number(quantity, '_Quantity', {
    type: 'units',
    prices: true,
    required: true,
    rules: positive('请填写有效的数量'),
    beside: { ...unit, answer: { MaterialUnit: 'Nick', _UnitNick: 'Nick', _MaterialUnitNick: 'Nick' } },
  }),
  ...full({ ...mainQuantity, prices: true }),
  {
    label: '仓库',
    fieldName: 'Stock_Nick',
    type: 'storehouse',
    number: 'MaterialQuantity',
    required: true,
    asks: true,
    located: batch.located,
    answer: (chosen) => ({
      ...warehouse(chosen.StockId, chosen.StockNick),
      StockPlaceCategoryNick: placesText([], chosen),
    }),
  },
  {
    label: '仓位',
    fieldName: 'StockPlaceCategoryNick',
    type: 'stockplace',
    answer(places, { StockBillEntry_Quantity: quantity, StockBillEntry_MQuantity: main }) {
      const perMain = readNumber(quantity) / readNumber(main) || 1
      return { PlaceDetails: placedQuantities(places as unknown as Row[], readNumber(quantity), perMain) }
    },
    shown: (line) => !!line.StockPlaceCategoryNick,
  },
  { label: '批号', fieldName: '_BatchNo', asks: true, ...batch },
  ...full({ label: '业务部门', fieldName: 'Department_Id', type: 'department' }, remark, ...ownColumns),
]

/** The place in which a batch lies, as its line names it. */
function located(lot: Row = {}, line: Row): Row {
  const { InventoryPlaceId: id, InventoryPlaceName, InventoryPlaceNick } = lot
  const label = [InventoryPlaceName, InventoryPlaceNick].join('')
  const places = allIn(id, line).map((place) => ({ ...place, label, value: id }))
  const warehouse = store.stockList.find(({ value }) => value === line.StockBillEntry_Stock)
  return { StockPlaceCategoryNick: placesText(places, warehouse), PlaceDetails: places }
}

/** Goods that leave: their place follows when batch or warehouse change. */
export const leavingBatch: Partial<LineRow> = { located }

/** A batch of the stock, which brings its warehouse and place. */
export const storedBatch: Partial<LineRow> = {
  type: 'disable',
  answer(batch, line) {
    const place = warehouse(batch.InventoryStockId, batch.InventoryStockNick)
    return {
      ...place,
      ...located(batch, { ...line, ...place }),
      _BatchNo: batch.InventoryBatchNo || '无',
    }
  },
}
