// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { getListConfig } from '@/config/cards'
import { listOfTab, type ListKey } from '@/config/lookup'
import type { Row } from '@/utils/records'
import RowCard from './RowCard.vue'

/** The texts of a card, line by line and figure by figure. */
function drawn(pageKey: ListKey, tab: number, mode: number, row: Row) {
  // The table depends on page key, tab and mode together, so cases of one page can be drawn by
  // different entries: the sales list is used below with tabs 1, 4 and 5.
  const entries = listOfTab(getListConfig(pageKey), tab, mode)
  const card = mount(RowCard, { props: { row, entries, pageKey } })
  // The selector takes the direct children of both blocks in document order, and each of them
  // gives one string. Runs of white space shrink to one space, so that line breaks in the markup
  // don't count; figures that share a line stand in one string.
  return card.findAll('.texts > *, .cells > *').map((line) => line.text().replace(/\s+/g, ' '))
}
/**
 * Ids by which a row names its currency. The cases expect ￥ for this one and $ for the next, while
 * a code that is neither, such as CHF, is expected before the amount as it stands.
 */
const yuan = '55C21484-9E61-4EB8-8496-3137C249130B'
const dollars = '5A23BD7F-B8DB-427C-B3B4-0CC7FC78137E'

// Each case holds a title, the page key, tab and mode, a row and the texts expected of it. The
// key, tab and mode are spread from a constant tuple, without which the key would widen to a plain
// string and no longer fit its type. Rows have few fields, so the cases also fix what an absent
// one leaves, a bare caption or a 0. With 0.1 + 0.2 owed and 0.1 paid, the rest must read 0.2,
// without the tail of binary fractions.
test.each<[string, ListKey, number, number, Row, string[]]>([
  [
    'a state, a quantity with the unit in which it is counted, nothing for 0',
    ...(['sales/manage/list', 1, 0] as const),
    {
      SalesOrderEntryMaterialName: 'M1',
      SalesOrderEntryMaterialNick: '轴',
      SalesOrderDateTime: '2026-01-05T09:00:00',
      SalesOrderStatus: 11100,
      SalesOrderEntryWaitOutPutMQuantity: 120.5,
      SalesOrderEntryMaterialUnitNick: '箱',
      SalesOrderEntryMaterialMUnitNick: '件',
      SalesOrderEntryDeadline: '2026-02-01 00:00:00',
    },
    [
      'M1 轴',
      '单据日期：2026-01-05审核中',
      '客户',
      '待出库数量120.5 件',
      '库存数量0 件',
      '已出库数量0 件',
      '客户订单号',
      '交货日期2026-02-01',
    ],
  ],
  [
    'what is still to be paid',
    ...(['sales/manage/list', 4, 0] as const),
    {
      InvoiceCustomerNick: '甲',
      InvoiceTotalAmount: 0.1 + 0.2,
      ReceiptTotalAmount: 0.1,
      InvoiceStatus: 11200,
    },
    [
      '甲',
      '应收日期：',
      '部门',
      '对账金额(含税)0.3',
      '实际已开票0',
      '已收款0.1',
      '未收款0.2',
      '未对账金额0',
      '未对账税额0',
    ],
  ],
  [
    'dollars that are owed, beside what is none',
    ...(['sales/manage/list', 5, 0] as const),
    {
      OrderPartnerNick: '甲',
      OrderType: '销售对账单',
      InvoiceActAmount: 5,
      OrderTotal: 50,
      OrderCurrency: dollars,
    },
    [
      '甲',
      '应收日期：',
      '单据类型销售对账单',
      '实际已开票5',
      '单位性质',
      '单据金额$50',
      '已收金额$0',
      '备注',
    ],
  ],
  [
    'amounts with currency and the decimals of the row',
    ...(['finance/receipt/list', 0, 0] as const),
    {
      OrderPartnerNick: '甲',
      OrderTotal: 1234.5678,
      ysye: '',
      OrderDecimalDigits: 4,
      OrderCurrency: yuan,
      OrderStatus: '11500',
    },
    ['甲已审核', '单据金额：￥1,234.568 已收金额：￥0 应收余额：￥0'],
  ],
  [
    'a debt in dollars that was paid in yuan',
    ...(['finance/receipt/list', 1, 0] as const),
    {
      ReceiptCustomer: '甲',
      ReceiptEntryAmount: 2041.05,
      ReceiptEntryReceiveAmount: 285.92,
      ReceiptEntryVerifyAmount: 300,
      ReceiptEntryDecimalDigits: 2,
      ReceiptEntryCurrencyId: yuan,
      ReceiptEntryOriCurrencyId: dollars,
    },
    ['甲', '收款金额：￥2,041.05 源单实收：$285.92 折让金额：$0 源单核销金额：$300'],
  ],
  [
    'captions without a value, an unknown currency as it is',
    ...(['finance/payment/list', 1, 0] as const),
    { PurchaseOrderSupplierNick: '乙', PurchaseOrderTotalAmount: 5, PurchaseOrderCurrency: 'CHF' },
    ['乙', '订单号：', '单据类型：', '应付总额：CHF5 未付款金额：CHF0', '备注：'],
  ],
  [
    'how much has come in',
    ...(['purchase/manage/list', 1, 0] as const),
    { PurchaseOrderSupplierNick: '乙', StockInQuantity: '3', PurchaseOrderEntryQuantity: 10 },
    [
      '乙已部分入库',
      '单据编号：',
      '单据日期：',
      '物料名称：',
      '待入数量： 已入数量：',
      '订单数量：10 收料数量：',
      '交货日期：',
    ],
  ],
  [
    'texts as they come, dates as days',
    ...(['manufacture/productionorderreport/list', 0, 0] as const),
    {
      AssignProductCustomerNick: '甲',
      AssignName: 'S1',
      AssignDate: '2026-01-05T08:00:00',
      AssignProductQuantity: 1200.5,
      AssignProductFinishQuantity: 0,
    },
    [
      '客户：甲',
      '销售订单：',
      '生产工单：S1 生产工单日期：2026-01-05',
      '生产工单日期：2026-01-05',
      '产品：',
      '销售订单数： 计划生产数：1200.5 已完工数：0',
      '预入批号：',
    ],
  ],
  [
    'no head line, a state of its own',
    ...(['flowcenter/mywork', 0, 0] as const),
    { OrderAuditOrderName: 'D1', OrderAuditApprovalStartTime: '', OrderAuditOrderStatus: 11300 },
    ['单据编号：D1', '单据类型：', '到达时间：', '发起人：', '经办步骤：已退回'],
  ],
])('%s', (_, pageKey, tab, mode, row, texts) => {
  // The whole array is compared, so an extra, missing or misplaced line fails just as a wrong
  // figure does.
  expect(drawn(pageKey, tab, mode, row)).toEqual(texts)
})
