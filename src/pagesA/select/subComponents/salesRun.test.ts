/*
 * Runs `drawRun` on sparse records and compares the texts it gives. Each case names only the
 * records it needs, and the parts of the result are flattened into one list of strings, with the
 * processes last. The clock is set because the deadline cases count days from today.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { drawRun, type SalesRun } from './salesRun'

// An evening hour shows that only whole days count: a deadline at midnight of the same day still
// has 0 days left, not -1.
beforeAll(() => void vi.useFakeTimers({ now: new Date('2026-03-10T18:30:00') }))
afterAll(() => void vi.useRealTimers())

/**
 * What waits for stock is the made quantity less the stored one; 0.1 and 0.3 must give -0.2
 * without a floating-point tail.
 */
const stored = (made: number, StockBillEntry_Quantity: number) => ({
  AssignClosure: { Closure_Qualified: made },
  AssignStockBill: { StockBillEntry_Quantity, StockBillEntry_Unit: '件' },
})
const due = (SalesOrder_Deadline: string) => ({ SalesOrder: { SalesOrder_Deadline } })

test.each<[string, Partial<SalesRun>, string[]]>([
  ['nothing has begun', { PurchaseOrder: { PurchaseOrderEntry_Quantity: 0 }, Assign: null }, []],
  ['all is in stock', stored(100, 100), ['已入库数量 100 件']],
  ['nothing is in stock yet', stored(0.3, 0), ['完工待入库数量 0.3 件']],
  ['more in stock than was reported', stored(0.1, 0.3), ['完工待入库数量 -0.2 件', '已入库数量 0.3 件']],
  [
    'a process without a plan, one without a rate',
    {
      AssignReport: [
        { Process_Nick: '下料', AssignCraft_PlanQuantity: 0 },
        { Process_Nick: '铣削', AssignCraft_PlanQuantity: 3 },
        {
          Process_Nick: '钻孔',
          AssignCraft_PlanQuantity: 3,
          ReportEntry_Qualified: 1,
          ReportEntry_QualifiedRate: 33.333,
        },
      ],
    },
    ['铣削 0/3 0%', '钻孔 1/3 33.33%'],
  ],
  ['due today', due('2026-03-10 00:00:00'), ['交货日期 2026-03-10 剩余天数：0']],
  ['due tomorrow', due('2026-03-11'), ['交货日期 2026-03-11 剩余天数：1']],
  ['overdue', due('2026-03-07T00:00:00'), ['交货日期 2026-03-07 超期天数：3']],
])('%s', (_, run, texts) => {
  const { order, purchase, production, processes, sales } = drawRun({ SalesOrder: {}, ...run })
  // The first three lines of `order` are there in every case; only the deadline after them depends
  // on the data.
  expect([
    ...order.slice(3).map((line) => line.join(' ')),
    ...[...purchase, ...production, ...sales].map(({ title, quantity }) => `${title} ${quantity}`),
    ...processes.map(({ title, note, rate }) => `${title} ${note} ${rate}`),
  ]).toEqual(texts)
})
