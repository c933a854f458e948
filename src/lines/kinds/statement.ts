/*
 * Builds the line kinds of both statements from one function, since they differ only in the word
 * their fields begin with. Quantities carry the sign of the source: against -5 a charge of -3
 * passes and 3 is refused, and without a source only numbers above 0 pass.
 */
import { store } from '@/store'
import { readNumber } from '@/utils/numbers'
import type { LineKind, LineRow } from '../lineKind'
import { full, number, price, taxPrice, taxRate } from '../rows'
import { owed } from '../statementLine'

/**
 * Without `digits` no number of decimals is set, as for the source quantity.
 */
const shown = (label: string, fieldName: string, digits?: number): LineRow => ({
  label,
  fieldName,
  type: 'disabletext',
  inputProps: { digits },
})

/** Goods may be free: a typed 0 is their price. */
const mayBeFree = { inputProps: { keepZero: true } }

/**
 * `rowsOf` reads the decimals from the line's own `_DecimalDigits`, and takes 2 where that is
 * missing.
 */
const money = (label: string, fieldName: string) =>
  number(label, fieldName, { prices: true, digits: '_DecimalDigits', ...mayBeFree })

/** Goods that came back are charged with quantities below 0. */
const signed: LineRow['rules'] = [
  (quantity, { StockBillEntryQuantity: source }) =>
    readNumber(quantity) * (Math.sign(readNumber(source)) || 1) > 0 ? undefined : '请填写有效的数量',
]

/** What was delivered or received, as it is charged by a document whose fields begin with `header`. */
const statement = (header: string): LineKind => ({
  prefix: `${header}Entry`,
  header,
  invoiced: true,
  isSigned: true,
  // The currencies are read at each call, so a list that is loaded later still counts.
  settles: (line, edited) => owed(`${header}Entry`, line, store.currencyList, edited),
  rows: [
    shown('源单数量', 'StockBillEntryQuantity'),
    number('本次对账数量', '_Quantity', {
      type: 'units',
      units: '_Unit',
      prices: true,
      required: true,
      rules: signed,
    }),
    { ...price, ...mayBeFree, label: '未税单价', required: true, errorMessage: '请填写有效的单价' },
    ...full(
      taxRate,
      { ...taxPrice, ...mayBeFree },
      money('未税金额', '_Amount'),
      money('税额', '_Tax'),
      money('价税合计', '_Total'),
      money('开票金额', '_InvoiceAmount'),
      shown('价税合计(本位币)', '_OriTotal', 2),
      shown('金额(本位币)', '_OriAmount', 2),
      shown('税额 (本位币)', '_OriTax', 2),
    ),
  ],
})

export const salesStatement = statement('SalesInvoice')
export const purchaseStatement = statement('PurchaseInvoice')
