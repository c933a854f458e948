/*
 * Describes bills for goods delivered to a customer and for those he returns, as settings and
 * callbacks for the common stock bill. Rows of orders are first completed from the stored orders;
 * then `head` fills the bill and `adds` the links of each line. Those links are what later steps
 * live on: the choice of more rows, the reversal, and returns that trace goods back to their
 * order. Before a delivery is sent, `confirmDelivery` compares the bill with its orders, may
 * change its prices and address, and can stop it.
 */
import { departmentOf } from '@/api/names'
import { newPrices, ordersOf } from '@/document/agreedPrices'
import { kinds } from '@/document/kinds'
import type { TradeBillKind } from '@/document/stockBill'
import { storedLines } from '@/document/storedLines'
import type { Confirmed, DocumentRecord } from '@/document/useDocumentPage'
import { askEither } from '@/host'
import { salesOutstore as line, salesReturn } from '@/lines/kinds/salesOutstore'
import type { LineKind } from '@/lines/lineKind'
import { filled } from '@/lines/renameRow'
import { choose } from '@/selection/pick'

/** What a bill for goods that go to a customer, or come back from him, says to `stockBill`. */
export const salesOutstore: TradeBillKind = {
  kind: kinds.salesOutstore,
  direction: -1,
  time: ' 00:00',
  partner: ['StockBill_Receiver', '不能同时选择不同客户的订单'],
  needed: { StockBill_Receiver: '请选择客户', StockBill_Employee: '请选择业务员' },
  line,
  shows: (line) => ({
    SalesOrderName: line.SalesOrderName || line.SourceOrderName,
    StockBillName: line.StockBillName || line.StockBillOrderName,
    // what is left of the order is told in this unit, whatever the line is counted in later
    SalesOrderEntryUnitNick: line.MaterialUnit,
  }),
  cards: { made: 'sales/manage/outstore/creat', stored: 'sales/manage/outstore' },
  picking: 'StockBill_HasPick_Sales',
  // The employee starts empty though he is needed: he comes from the order by `head`, or the user
  // must choose him.
  create: ({ UserId }) => ({ StockBill_Sender: UserId, StockBill_Employee: '', StockBill_Address: '' }),
  from: {
    handOff: 'dingdan',
    prefix: 'SalesOrderEntry',
    open: ['WaitOutPutQuantity', 'WaitOutPutMQuantity'],
    link: 'StockBillEntry_TrackSalesOrderEntry',
    // the order knows where its goods lie, and whose they are
    async completes(rows) {
      // One result for each row, in the same order, as the index below pairs them.
      const stored = await storedLines(kinds.salesOrder, rows)
      return rows.map((row, i) => {
        const { document: order, line } = stored[i]!
        const SalesOrderDepartment = row.SalesOrderDepartment || order?.SalesOrder_Department
        // The department is written after the filling, so that of the row wins, and that of the
        // order's header stands in for an empty one.
        return { ...filled(row, line), SalesOrderDepartment }
      })
    },
    head: (row) => ({
      StockBill_Receiver: row.SalesOrderCustomer,
      ReceiverNick: row.SalesOrderCustomerNick,
      StockBill_Address: row.SalesOrder_Delivery,
      StockBill_Employee: row.SalesOrderEmployeeId,
      StockBill_Department: departmentOf(row.SalesOrderDepartment, row.Department_Nick),
    }),
    // The order's ids are written twice, as the source of the line and as the order to track. In a
    // return the source is the delivery bill instead, and only the tracking ids still lead to the
    // order.
    adds: (row) => ({
      StockBillEntry_Order: row.SalesOrderId,
      StockBillEntry_OrderEntry: row.SalesOrderEntryId,
      StockBillEntry_TrackSalesOrder: row.SalesOrderId,
      StockBillEntry_TrackSalesOrderEntry: row.SalesOrderEntryId,
      rowId: row.rowId,
      SalesOrderName: row.SalesOrderName,
      SourceOrderName: row.SalesOrderName,
      SalesOrderEntryWaitStockOut: row.SalesOrderEntryWaitOutPutQuantity,
      SalesOrderEntryQuantity: row.SalesOrderEntryQuantity,
      SalesOrderEntryMQuantity: row.SalesOrderEntryMQuantity,
      SalesOrderEntryUnit: row.SalesOrderEntryMaterialUnit,
    }),
    // Lines and rows that the bill has already are passed on; those without an id are dropped
    // first.
    choose: ({ ReceiverNick: customer, Details }) =>
      choose('salesOrderLines', {
        customer: customer as string,
        lines: Details?.map((line) => line.StockBillEntry_TrackSalesOrderEntry).filter(Boolean),
        rows: Details?.map((line) => line.rowId).filter(Boolean),
      }),
    confirm: confirmDelivery,
  },
  returns: {
    title: '销售退货单',
    line: salesReturn,
    cards: 'sales/manage/outstore/back',
    handOff: 'dingdan',
    prefix: 'StockBillEntry',
    link: 'StockBillEntry_SourceStockBillEntry',
    head: (row) => ({
      StockBill_Receiver: row.StockBillReceiver,
      ReceiverNick: row.Customer_Nick || row.StockBill_ReceiverNick || row.StockBillReceiverNick,
      StockBill_Employee: row.StockBill_Employee,
      StockBill_Department: departmentOf(row.StockBillDepartment, row.StockBillDepartmentNick),
    }),
    // A delivery line that tracks no sales order falls back to the order it was made from.
    adds: (row) => ({
      StockBillEntry_SourceStockBill: row.StockBillId,
      StockBillEntry_SourceStockBillEntry: row.StockBillEntryId,
      StockBillEntry_TrackSalesOrder: row.StockBillEntryTrackSalesOrder || row.StockBillEntryOrder,
      StockBillEntry_TrackSalesOrderEntry:
        row.StockBillEntryTrackSalesOrderEntry || row.StockBillEntryOrderEntry,
      StockBillName: row.StockBillName,
      StockBillOrderName: row.StockBillName,
    }),
    choose: ({ ReceiverNick: customer }) => choose('salesOutLines', { customer: customer as string }),
  },
  // Makes one text of pairs, such as "e1:3,e2:0". Lines without an order line are left out, and a
  // quantity that is empty or no number counts as 0.
  reversal: ({ Details }) => ({
    OrderEntryIds: Details?.filter((line) => line.StockBillEntry_OrderEntry)
      .map((line) => `${line.StockBillEntry_OrderEntry}:${Number(line.StockBillEntry_Quantity) || 0}`)
      .join(','),
  }),
}

/**
 * Goods go to the customer of their order, at its price. One bill goes to one address: nothing tells whether another one
 * than that of its orders was typed, or is theirs of yesterday, so the user is asked.
 */
async function confirmDelivery(bill: DocumentRecord, line: LineKind): Promise<Confirmed> {
  const orders = await ordersOf(kinds.salesOrder, bill)
  // An order without a customer is let through. This comes before prices are taken, so a bill that
  // is refused here hasn't been changed by them.
  const moved = orders.find(({ SalesOrder_Customer: id }) => id && id !== bill.StockBill_Receiver)
  if (moved)
    throw `${textOf(moved.SalesOrder_Name)} 的客户已改为「${textOf(moved.CustomerNick)}」，请删除其明细，另行开单或更换客户后重新选择`

  // New prices are taken before the user hears of them, because the note asks him to check the
  // bill and submit again.
  const changed = await newPrices(kinds.salesOrder, line, bill, orders)
  changed?.take()
  // Addresses are trimmed, empty ones dropped and equal ones merged: "A", "A " and an empty one
  // make a single address.
  const addresses = new Set(orders.map((order) => textOf(order.SalesOrder_Delivery)).filter(Boolean))
  const list = [...addresses].join('」「')
  const own = textOf(bill.StockBill_Address)
  const notes = [
    changed && `订单已更改：${changed.text}`,
    addresses.size > 1 && `订单的收货地址不同：「${list}」，本单为「${own || '空'}」`,
  ].filter(Boolean)
  // With a note the address isn't asked about in this round.
  if (notes.length) return `${notes.join('；')}，请核对后再次提交`

  // More than one address has returned above, so `list` is now that single address, or empty when
  // no order has one. There is nothing to ask if it is empty or the bill has it already.
  if (!list || list === own) return undefined
  const text = `订单：${list}\n本单：${own || '空'}`
  const question = { title: '按订单更改收货地址吗？', text, ok: '更改并提交', cancel: '原址提交' }
  // There are three outcomes: true writes the order's address into the bill, false leaves the
  // typed one, and both go on with undefined. No answer at all gives false.
  const takes = await askEither(question)
  if (takes) bill.StockBill_Address = list
  return takes === undefined ? false : undefined
}

/**
 * Null and undefined become an empty string, so they compare equal to a blank address.
 */
const textOf = (value: unknown) => String(value ?? '').trim()
