// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { otherBill } from '@/lines/kinds/otherBill'
import type { Row } from '@/utils/records'
import { kinds } from './kinds'
import type { StockBillKind } from './stockBill'
import { moreLines } from './stockBillLines'

const rowsOf = (...customers: string[]) => customers.map((customer): Row => ({ customer }))
/**
 * The `head` of these rows gives the field that `moreLines` compares: each row's customer must
 * equal the bill's receiver, or the first row's where the bill has none.
 */
const delivery = (chosen: Row[]): StockBillKind => ({
  kind: kinds.salesOutstore,
  direction: -1,
  partner: ['StockBill_Receiver', '不能同时选择不同客户的订单'],
  line: otherBill,
  create: () => ({}),
  from: {
    handOff: 'dingdan',
    prefix: 'SalesOrderEntry',
    link: 'StockBillEntry_TrackSalesOrderEntry',
    head: ({ customer }) => ({ StockBill_Receiver: customer }),
    adds: () => ({}),
    choose: async () => chosen,
  },
})

// In the second case the empty bill takes A from the first row, so B is the one that differs.
test.each([
  ['of another customer', { StockBill_Receiver: 'A' }, rowsOf('B')],
  ['of two customers', {}, rowsOf('A', 'B')],
])('goods %s stay off a bill', async (_, bill, rows) => {
  // The fault is thrown as a bare string, hence `toBe`.
  await expect(moreLines(delivery(rows), bill)).rejects.toBe('不能同时选择不同客户的订单')
})
