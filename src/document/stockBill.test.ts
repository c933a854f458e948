// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { otherBill } from '@/lines/kinds/otherBill'
import { handOver } from '@/selection/handOff'
import type { Row } from '@/utils/records'
import { kinds } from './kinds'
import { stockBill, type StockBillKind } from './stockBill'
import { moreLines } from './stockBillLines'

const rowsOf = (...customers: string[]) => customers.map((customer): Row => ({ customer }))
const source = {
  handOff: 'dingdan' as const,
  prefix: 'SalesOrderEntry',
  link: 'StockBillEntry_TrackSalesOrderEntry',
  head: ({ customer }: Row) => ({ StockBill_Receiver: customer }),
  adds: () => ({}),
}
const delivery = (chosen: Row[] = []): StockBillKind => ({
  kind: kinds.salesOutstore,
  direction: -1,
  partner: ['StockBill_Receiver', '不能同时选择不同客户的订单'],
  line: otherBill,
  create: () => ({}),
  from: { ...source, choose: async () => chosen },
  returns: { ...source, title: '销售退货单', line: otherBill, cards: 'sales/manage/outstore/back' },
})

test.each([
  ['of another customer', { StockBill_Receiver: 'A' }, rowsOf('B')],
  ['of two customers', {}, rowsOf('A', 'B')],
])('goods %s stay off a bill', async (_, bill, rows) => {
  await expect(moreLines(delivery(rows), bill)).rejects.toBe('不能同时选择不同客户的订单')
})

test('a return is opened, and none is made of it', () => {
  const rows = [{ StockBillId: 'r1', StockBillReturns: true }]
  handOver('dingdan', { arr: rows })
  handOver('current', 2)
  expect(stockBill(delivery()).opened!({})).toBe('r1')
})
