/*
 * Describes a purchase line as data, for `rowsOf` to turn into a form and `lineFault` to check. A
 * field whose settings differ between the short and the full list stands in `rows` twice, told
 * apart by `in`.
 */
import type { TradeKind } from '../lineKind'
import {
  amount,
  deadline,
  full,
  mainQuantity,
  money,
  number,
  ownColumns,
  positive,
  price,
  remark,
  tax,
  taxPrice,
  taxRate,
  total,
  unit,
} from '../rows'

/**
 * Shared by the rows of both lists, which add only their own message.
 */
const quantity = number('采购数量', '_Quantity', { prices: true, required: 'picker' })
/**
 * Refuses 0 at a save too: quantity 5 at price 0 gives 请填写有效的单价, unless the lines are checked as a
 * draft.
 */
const positivePrice = { ...price, rules: positive('请填写有效的单价') }

/** Also the lines of an outsourcing order. */
export const purchaseOrder: TradeKind = {
  comp: 'purchaseOrder',
  prefix: 'PurchaseOrderEntry',
  header: 'PurchaseOrder',
  trade: 'Purchase',
  hasUnits: true,
  keepsPrices: true,
  rows: [
    { ...quantity, in: 'short', rules: positive('请填写有效的采购数量') },
    { ...quantity, in: 'full', rules: positive('请填写有效的数量') },
    unit,
    ...full(mainQuantity),
    { ...positivePrice, in: 'short', required: 'picker' },
    { ...positivePrice, in: 'full' },
    { ...taxRate, required: 'picker' },
    { ...taxPrice, required: 'picker', rules: positive('请填写有效的含税单价') },
    amount,
    total,
    tax,
    { ...deadline, required: 'picker' },
    ...full(
      remark,
      { label: '关联报价单', fieldName: '_PurchaseOrderName' },
      { label: '预入批号', fieldName: '_BatchNo' },
      { label: '申请部门', fieldName: '_Department', type: 'department' },
      ...ownColumns,
      money('价税合计(本位币)', '_OriTotal'),
      money('金额(本位币)', '_OriAmount'),
      money('税额 (本位币)', '_OriTax'),
    ),
  ],
}
