/*
 * Sets up the lists of receipts and issues that have other reasons than trade. `list` gives both
 * the same request, page size and preset, and takes the bill kind for the filter and for what is
 * made and opened. Each export then adds its own page key, view, button and card.
 */
import type { HubOptions } from '@/document/hub'
import { kinds } from '@/document/kinds'
import { statusTag, type Card } from '@/list'
import { lastDays } from '@/utils/dates'

/**
 * Only the first cell differs between the lists: receipts pass the sender, issues the receiver. A
 * change to another cell shows in both.
 */
const card = (party: string, nick: string): Card => ({
  head: ['StockBillName', statusTag('StockBillStatus')],
  title: [{ field: ['Material_Name', 'Material_Nick', 'Material_Specifications'] }],
  lines: [[{ icon: 'calendar-o', field: 'StockBillDateTime', day: true }]],
  cells: [
    { caption: party, field: nick },
    { caption: '收货仓库', field: 'Stock_Nick' },
    {
      caption: '入库数量',
      field: 'StockBillEntryQuantity',
      empty: '0',
      unit: 'StockBillEntryMaterialUnitNick',
    },
    { caption: '成本单价', field: 'StockBillEntryActualWarehousCostPrice', empty: '0' },
    { caption: '成本金额', field: 'StockBillEntryActualWarehousCostAmount', empty: '0' },
    { caption: '制单人', field: 'StockBillBillerNick' },
    { caption: '摘要', field: 'StockBillRemark' },
  ],
})

/** The lines of bills for goods that came or went for other reasons than trade. */
const list = (kind: typeof kinds.otherIn | typeof kinds.otherOut): HubOptions => ({
  path: 'api/PSIInventory/StockBill/GetListContainsMaterial',
  parameter: 'keyWord',
  size: 15,
  // Worked out on each call, so the 30 days don't stay fixed at the time of loading.
  preset: () => ({ StockBill_Type: kind.type, StockBill_DateTime: lastDays(30) }),
  messageTime: 1000,
  makes: kind,
  opens: kind,
  tap: 'only opens',
})

export const otherReceipts: HubOptions = {
  ...list(kinds.otherIn),
  pageKey: 'inventory/otherin/list',
  view: 'InventoryOtherInOrderList',
  drop: ['', null, []],
  adds: '新增入库单',
  card: card('发货方', 'StockBill_SenderNick'),
}

/**
 * Its `drop` lacks the empty string that receipts have, so the two can't simply share one.
 */
export const otherIssues: HubOptions = {
  ...list(kinds.otherOut),
  pageKey: 'inventory/otherout/list',
  view: 'InventoryOtherOutOrderList',
  drop: [null, []],
  adds: '新增出库单',
  card: card('收货方', 'StockBill_ReceiverNick'),
}
