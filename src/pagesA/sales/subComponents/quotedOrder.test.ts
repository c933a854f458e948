// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { storage, type HttpRequest } from '@/platform'
import type { Currency } from '@/store'
import type { Row } from '@/utils/records'
import { quotedLines } from './quotation'
import { beginAfresh, list, token } from '../../../../server/testing'
import { orderedLines, salesOrder } from './salesOrder'

/** The quotation as the server has it; none can't be read. */
const { server } = vi.hoisted(() => {
  // `vi.hoisted` runs before the static imports, so the platform is in place when the imported
  // modules load. The tests share this one object and change its `quotation` to choose the next
  // answer.
  const server: { quotation?: object } = {}
  const request = async (question: HttpRequest) => {
    const { quotation: Data } = server
    // Only the quotation q1 is answered here. Everything else, q2 included, goes to the common
    // test server, which is imported on demand because the static imports haven't run yet.
    if (!question.url.includes('GetQuoteOrderData?QuoteId=q1'))
      return (await import('../../../../server/testing')).answerApp(question)
    // An answer without a status code stands for a broken connection; the last test expects it to
    // surface as `unreachable`.
    return Data ? { statusCode: 200, data: { Succeed: true, Data } } : { errMsg: '断网' }
  }
  window.platform = { http: { request } }
  return { server }
})

/**
 * The dollar stands at 8 here but at 7 in `inDollars`, so the results show which of the two rates
 * was used.
 */
const currencies = [
  { value: 'cny', label: '人民币', ExRate: 1 },
  { value: 'usd', label: '美元', ExRate: 8 },
] as Currency[]
const yuan = { SalesOrder_Currency: 'cny', SalesOrder_ExRate: 1 }
const dollar = { SalesOrder_Currency: 'usd', SalesOrder_ExRate: 8 }

const named = (prefix: string, fields: Row) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [prefix + name, value]))

/** 14 pieces were quoted at 100 without and 113 with tax; 4 are planned. */
const quoted = {
  Quantity: 14,
  PlanQuantity: 4,
  PlanMQuantity: 48,
  TaxRate: 13,
  DctRate: 100,
  DctTaxPrice: 113,
  Price: 100,
  TaxPrice: 113,
  Total: 1582,
}
/**
 * The `Ori` prices are those in yuan at the quoted rate: 7 × 100 = 700 and 7 × 113 = 791.
 */
const inDollars = { ...quoted, ExRate: 7, OriPrice: 700, OriTaxPrice: 791 }

beginAfresh()
beforeEach(() => storage.clear())

// Totals follow the planned 4 pieces, not the quoted 14: 4 × 113 = 452 with tax and 4 × 100 = 400
// without, which leaves 52 of tax. An order in dollars keeps the price of 113 and takes its own
// rate: 113 × 8 = 904. An order in yuan converts the price at the row's rate, 113 × 7 = 791, or,
// if the row has none, at the currency's, 113 × 8 = 904.
test.each<[name: string, row: Row, currency: string, order: Row, line: Row]>([
  [
    'the planned quantity at the quoted price',
    named('QuoteOrderEntry', quoted),
    'cny',
    yuan,
    {
      Quantity: 4,
      MQuantity: 48,
      Price: 100,
      TaxPrice: 113,
      Total: 452,
      Amount: 400,
      Tax: 52,
      DctTotal: 0,
      OriTotal: 452,
    },
  ],
  [
    'the quoted price while no quantity is planned',
    named('QuoteOrderEntry', { ...quoted, PlanQuantity: 0 }),
    'cny',
    yuan,
    { Quantity: 0, TaxPrice: 113, Total: 0 },
  ],
  [
    'names with an underscore, of which an empty one gives way',
    { QuoteOrderEntryPrice: null, ...named('QuoteOrderEntry_', quoted), QuoteOrderEntryTaxPrice: '' },
    'cny',
    yuan,
    { Price: 100, TaxPrice: 113, Total: 452 },
  ],
  [
    'a price of less than a cent',
    named('QuoteOrderEntry', { ...quoted, DctTaxPrice: 0.0065, Price: 0.0065, TaxPrice: 0.0065, TaxRate: 0 }),
    'cny',
    yuan,
    { DctTaxPrice: 0.0065, Price: 0.0065, Total: 0.026 },
  ],
  [
    'a rate that has changed since',
    named('QuoteOrderEntry', inDollars),
    'usd',
    dollar,
    { ExRate: 8, Price: 100, Total: 452, OriTaxPrice: 904, OriTotal: 3616, DctTaxPrice: 113 },
  ],
  [
    'another currency than that of the order',
    named('QuoteOrderEntry', inDollars),
    'usd',
    yuan,
    { Currency: 'cny', ExRate: 1, Price: 700, TaxPrice: 791, DctTaxPrice: 791, Total: 3164, OriTotal: 3164 },
  ],
  [
    'the same of a row that tells no rate',
    named('QuoteOrderEntry', quoted),
    'usd',
    yuan,
    { TaxPrice: 904, DctTaxPrice: 904, Total: 3616 },
  ],
])('a quoted line in an order: %s', (_name, fields, QuoteOrderCurrency, order, line) => {
  const row = { rowId: 'r1', QuoteOrderName: 'BJ1', QuoteOrderStatus: '11500', QuoteOrderCurrency, ...fields }
  // Marks of the quoted line itself. Its state must not pass to the order line, and its id may
  // only appear as the reference back to it.
  const own = {
    QuoteOrderEntryIsClosed: true,
    QuoteOrderEntryStatus: '11000',
    QuoteOrderEntryId: 'q1',
    QuoteOrderEntryMaterialId: 'm1',
    QuoteOrderEntryMaterialName: 'CP-1',
    MaterialSalesPriceHasTax: true,
  }
  // The row is frozen, so code that writes to it instead of to a copy throws.
  const [made] = orderedLines(quotedLines([Object.freeze({ ...row, ...own })]), order, currencies)
  // Each value is compared together with its ending, so a failure names the field. Numbers only
  // need to be close, because products of fractions, such as 4 × 0.0065, need not come out exact.
  for (const [ending, value] of Object.entries(line))
    expect([ending, made![`SalesOrderEntry_${ending}`]]).toEqual([
      ending,
      typeof value === 'number' ? expect.closeTo(value, 8) : value,
    ])
  expect(made).toMatchObject({
    F_Id: '',
    MaterialDataStr: 'CP-1',
    SalesOrderEntry_Material: 'm1',
    SalesOrderEntry_QuoteOrderEntry: 'q1',
  })
  // The `$` belongs to the last group alone: any name that begins with `Quote` is strange, but
  // `SalesOrderEntry_QuoteOrderEntry` is allowed.
  const strange = Object.keys(made!).filter((name) =>
    /^(rowId|Quote|SalesOrderEntry_(Id|IsClosed|Status)$)/.test(name),
  )
  expect(strange).toEqual([])
})

test.each<[name: string, quotation: object | undefined, own: Row]>([
  [
    'what it says',
    { QuoteOrder_Delivery: '二号仓库', QuoteOrder_Employee: 'e2' },
    { SalesOrder_Delivery: '二号仓库', SalesOrder_Employee: 'e2' },
  ],
  ['nothing', { QuoteOrder_Delivery: '', QuoteOrder_Employee: null }, {}],
  ['no answer', undefined, {}],
])(
  'address and salesman of a quotation stand before those of its customer: %s',
  async (_, quotation, own) => {
    storage.set('uToken', token)
    // A customer with a salesman is needed, or the fallback to the customer's own could not be
    // told from an empty field.
    const customer = (await list('PSIBase/Customer/GetList')).find((row) => row.Customer_Employee)!
    // The customer is known from the first row only, and the quotation under test is that of the
    // first row too.
    const rows = [{ QuoteOrderId: 'q1', QuoteOrderCustomerId: customer.F_Id }, { QuoteOrderId: 'q2' }]
    server.quotation = quotation
    const order = await salesOrder.create!({}, { quotationData: rows })
    // `own` is spread last: what the quotation says wins, while its empty or null fields leave the
    // customer's address and salesman standing.
    expect(order).toMatchObject({
      SalesOrder_Delivery: customer.Customer_Address,
      SalesOrder_Employee: customer.Customer_Employee,
      ...own,
    })
  },
)

test('what the rows of quoted lines leave out is in their quotation, but for how much is planned', async () => {
  storage.set('uToken', token)
  // Without an id, this is the place as a new order has it: both its own id and the reference to
  // its line are empty.
  const place = (PlaceId: string, Quantity: number, F_Id = '') => ({
    F_Id,
    ...named('StockBillEntryPlaceDetail_', { StockBillEntry: F_Id, PlaceId, Quantity }),
  })
  // A box holds 12 pieces, 168 for 14, which agrees with the 48 pieces for the 4 boxes planned
  // below. The price of 90 differs from the 100 in the rows on purpose, to show which one is kept.
  const stored = {
    ...{ Material: 'm1', Unit: 'box', MUnit: 'piece', Quantity: 14, MQuantity: 168, TaxPrice: 90 },
    ...{ Deadline: '2024-05-01', Stock: 's1', BatchNo: 'P24' },
  }
  // Only l1 and l2 are in the quotation, so l3 finds no line to be completed from.
  server.quotation = {
    Details: ['l1', 'l2'].map((F_Id) => ({
      F_Id,
      ...named('QuoteOrderEntry_', stored),
      PlaceDetails: [place('a', 10, 'p1'), place('b', 4, 'p2')],
      ExtendAttr: null,
    })),
  }
  const red = { OrderExtendAttr_Value: '红' }
  const row = (Id: string, own: Row) => ({
    QuoteOrderId: 'q1',
    ...named('QuoteOrderEntry', {
      Id,
      MaterialId: 'm1',
      UnitNick: '箱',
      TaxPrice: 100,
      Deadline: null,
      ...own,
    }),
  })
  const rows = [
    row('l1', { PlanQuantity: 4, PlanMQuantity: 48, _AllExtendAttr: JSON.stringify([red]) }),
    row('l2', { PlanQuantity: null, PlanMQuantity: null }),
    // gone since, and of a quotation that is
    row('l3', { PlanQuantity: 4 }),
    { ...row('l4', { PlanQuantity: 4 }), QuoteOrderId: 'q2' },
  ]
  // The row's price of 100 stands before the stored 90, but its null `Deadline` gives way to the
  // stored date.
  const whole = named('SalesOrderEntry_', { ...stored, TaxPrice: 100 })
  const bare = { F_Id: '', SalesOrderEntry_TaxPrice: 100, SalesOrderEntry_Quantity: 4, MaterialUnit: '箱' }
  const create = () => salesOrder.create!({}, { quotationData: quotedLines(rows) })
  // The places share the planned 4 in the ratio of their stored 10 and 4: about 2.86 and 1.14, in
  // whole numbers 3 and 1. Where nothing is planned, the quantity stays null and is not filled
  // with the stored 14. Lines not found keep what their rows say.
  expect((await create()).Details).toMatchObject([
    {
      ...whole,
      ...named('SalesOrderEntry_', { Quantity: 4, MQuantity: 48, QuoteOrderEntry: 'l1' }),
      PlaceDetails: [place('a', 3), place('b', 1)],
      ExtendAttr: [red],
    },
    { ...whole, ...named('SalesOrderEntry_', { Quantity: null, MQuantity: null }) },
    bare,
    bare,
  ])

  // With quoted lines to complete, a quotation that can't be read makes `create` fail, whereas the
  // address test above still gets its order without an answer.
  server.quotation = undefined
  await expect(create()).rejects.toMatchObject({ end: 'unreachable' })
})
