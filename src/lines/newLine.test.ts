// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/platform'
import { resetState } from '@/store'
import type { Row } from '@/utils/records'
import { purchaseApply } from './kinds/purchaseApply'
import { purchaseOrder } from './kinds/purchaseOrder'
import { quotation } from './kinds/quotation'
import { salesOrder } from './kinds/salesOrder'
import { newLine } from './newLine'

/**
 * Hoisted above the imports, because the imported modules may look for `window.platform` as soon
 * as they load. The tests steer the replies through `answers` and read from `asked` what was
 * requested.
 */
const { net } = vi.hoisted(() => {
  const net = { answers: {} as Record<string, unknown>, asked: [] as string[] }
  const request = async ({ url, data }: { url: string; data?: unknown }) => {
    // The last two parts of the path are the key, such as "Material/GetSalesPrice", so the host
    // and any leading path don't matter.
    const action = new URL(url).pathname.split('/').slice(-2).join('/')
    // Noted before the answer is chosen, so refused requests are listed too.
    net.asked.push(`${action} ${JSON.stringify(data ?? '')}`)
    const answer = net.answers[action]
    // An `Error` as the answer plays a refusal by the server: the status stays 200, but `Succeed`
    // is false and the text goes into `Message`. An action without an answer succeeds with
    // undefined data.
    const refused = answer instanceof Error
    return { statusCode: 200, data: { Succeed: !refused, Data: answer, Message: refused && answer.message } }
  }
  window.platform = { http: { request: request as never } }
  return { net }
})

/**
 * The value splits into material m1, warehouse w1, place p1, batch B7 and an empty last part,
 * which `lotOf` drops. The main unit and the default units of the two trades all differ, so a
 * mix-up of them shows.
 */
const material = {
  value: 'm1_w1_p1_B7_',
  MaterialName: 'CP-1',
  MaterialNick: '法兰',
  MaterialDefaultSalesPrice: 100,
  MaterialDefaultPurchasePrice: 113,
  MaterialTaxRate: 13,
  MaterialQuantity: 40,
  MaterialDefaultStock: 'w0',
  MaterialUnitList: [
    { Id: 'piece', Nick: '件', IsMain: true, Conversion: 1 },
    { Id: 'box', Nick: '箱', SalesDefault: true, Conversion: 12 },
    { Id: 'pallet', Nick: '托', PurchaseDefault: true, Conversion: 480 },
  ],
}

// Cases overwrite answers, so these are set anew for each test. `net` itself must stay the same
// object, since the request function holds on to it.
beforeEach(() => {
  storage.clear()
  storage.set('uToken', 'erp')
  resetState()
  net.asked = []
  net.answers = {
    'Material/GetSalesPrice': { m1: 200 },
    'Material/GetPurchasePrice': { m1: 226 },
    'Level/GetEntity': { Level_Discount: 90 },
    'Stock/GetStockListToSelectList': [{ value: 'w1', label: '成品仓' }],
  }
})

const customer = { SalesOrder_Customer: 'c1' }
const level = { CustomerLevel: 'l1' }
// Expected numbers follow from the quote: at level discount 90, 0.01 * 90 * 200 = 180, and with
// 13% tax 203.4. Without a partner's price the material's own 100 is divided by the exchange rate:
// 100 / 8 = 12.5, with tax 14.125.
test.each<
  [string, Row, object, [discount: number, taxRate: number, price: number, taxPrice: number], object?]
>([
  ['no customer', {}, {}, [100, 13, 100, 113]],
  [
    'a price with tax',
    {},
    { MaterialSalesPriceHasTax: true, MaterialDefaultSalesPrice: 113 },
    [100, 13, 100, 113],
  ],
  ['another currency', { SalesOrder_ExRate: 8 }, {}, [100, 13, 12.5, 14.125]],
  ['a customer without a level', customer, {}, [100, 13, 200, 226]],
  ['a customer with a level', { ...customer, ...level }, {}, [90, 13, 180, 203.4]],
  [
    'a customer with a level, whom a stored order names alone',
    customer,
    {},
    [90, 13, 180, 203.4],
    { 'Customer/GetList': [{ F_Id: 'c1', Customer_Level: 'l1' }] },
  ],
  [
    'a user who may not see the customers',
    customer,
    {},
    [100, 13, 200, 226],
    { 'Customer/GetList': new Error('您没有查看权限') },
  ],
  [
    'the discount of a level for who may not list the customers',
    { ...customer, CustomerLevel: null },
    {},
    [90, 13, 180, 203.4],
    { 'Customer/GetList': new Error('您没有查看权限'), 'Customer/GetEntity': { Customer_Level: 'l1' } },
  ],
  [
    'a level that is hidden from him, too',
    customer,
    {},
    [100, 13, 200, 226],
    {
      'Customer/GetList': new Error('您没有查看权限'),
      'Customer/GetEntity': { Customer_Level: 'l1' },
      'Level/GetEntity': new Error('您没有查看权限'),
    },
  ],
  ['a level that is gone', { ...customer, ...level }, {}, [100, 13, 200, 226], { 'Level/GetEntity': null }],
  ['no price for the customer', customer, {}, [100, 13, 100, 113], { 'Material/GetSalesPrice': null }],
  ["the customer's tax rate", { SalesOrder_TaxRate: 6 }, { rate: 'Customer' }, [100, 6, 100, 106]],
  ['a customer without a tax rate', {}, { rate: 'Customer' }, [100, 0, 100, 100]],
  ['no tax rate at all', {}, { MaterialTaxRate: null }, [100, 0, 100, 100]],
])(
  'the price of a sales line: %s',
  async (_name, header, { rate, ...own }: { rate?: string }, prices, answers) => {
    // The case's answers go over the defaults; those it doesn't name stay.
    Object.assign(net.answers, answers)
    // the parameters may come later than the line is asked for
    net.answers['Parameter/GetList'] = [{ Parameter_Name: 'SalesTaxRate', Parameter_Value: rate ?? '13' }]
    const line = await newLine(salesOrder, { ...material, ...own }, header)
    const found = ['DctRate', 'TaxRate', 'Price', 'TaxPrice'].map((name) => line[`SalesOrderEntry_${name}`])
    // Compared to six decimals, as the prices are unrounded products and quotients.
    expect(found).toEqual(prices.map((value) => expect.closeTo(value, 6)))
  },
)

test('the price is asked for by the bare id; warehouse, place and batch are those of the row', async () => {
  const line = await newLine(salesOrder, material, {
    ...customer,
    SalesOrder_ExRate: 7,
    SalesOrder_Currency: 'usd',
  })
  expect(net.asked).toContain('Material/GetSalesPrice {"MaterialId":["m1"],"CustomerId":"c1"}')
  // The text ends in two spaces because the empty specifications are joined as well. 1400 is the
  // agreed 200 times the exchange rate 7.
  expect(line).toMatchObject({
    F_Id: '',
    MaterialDataStr: 'CP-1  法兰  ',
    SalesOrderEntry_Material: 'm1',
    SalesOrderEntry_Stock: 'w1',
    Stock_Nick: '成品仓',
    SalesOrderEntry_BatchNo: 'B7',
    PlaceDetails: [{ StockBillEntryPlaceDetail_PlaceId: 'p1', StockBillEntryPlaceDetail_Quantity: 40 }],
    SalesOrderEntry_Unit: 'box',
    SalesOrderEntry_Quantity: '',
    SalesOrderEntry_MUnit: 'piece',
    SalesOrderEntry_MQuantity: 0,
    SalesOrderEntry_OriPrice: 1400,
    SalesOrderEntry_ExRate: 7,
    SalesOrderEntry_Currency: 'usd',
    SalesOrderEntry_Deadline: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
  })
  // A bare id names no warehouse, so the material's default w0 steps in, and neither batch nor
  // place is set.
  const plain = await newLine(salesOrder, { ...material, value: 'm1' }, {})
  expect([plain.SalesOrderEntry_Stock, plain.SalesOrderEntry_BatchNo, plain.PlaceDetails]).toEqual([
    'w0',
    undefined,
    undefined,
  ])
})

// Purchases ignore the level, hence discount 100, and drop the batch but keep the warehouse. The
// application has no supplier to ask for, so it takes the material's own 113.
test.each([
  [
    quotation,
    { QuoteOrder_Customer: 'c1', ...level },
    { DctRate: 90, Price: 180, Unit: 'box', Quantity: '' },
  ],
  [
    purchaseOrder,
    { PurchaseOrder_Supplier: 's1', ...level },
    { DctRate: 100, Price: 200, TaxPrice: 226, Unit: 'pallet', Quantity: 0, Stock: 'w1', BatchNo: undefined },
  ],
  [
    purchaseApply,
    { PurchaseApply_Employee: 'e1' },
    { Price: 100, TaxPrice: 113, MaterialName: 'CP-1', Quantity: 0 },
  ],
])('$comp', async (kind, header, fields) => {
  // With this flag the purchase quotes include the tax: 226 gives 200 without it, and 113 gives
  // 100. The quotation reads the flag for sales and isn't affected.
  const line = await newLine(kind, { ...material, MaterialPurchasePriceHasTax: true }, header)
  // The name is compared along with the value, so that a failure tells which field is wrong.
  for (const [name, value] of Object.entries(fields))
    expect([name, line[`${kind.prefix}_${name}`]]).toEqual([
      name,
      typeof value === 'number' ? expect.closeTo(value, 6) : value,
    ])
})

test('no line without its price, its discount, its attributes or the rule for its tax', async () => {
  // A level given in the header is asked for directly, without the leniency towards missing
  // permissions, so its failure must reach the caller.
  const header = { ...customer, ...level }
  // The list of warehouses is not among these: `newLine` goes on without it and only the
  // warehouse's name stays empty.
  for (const action of [
    'Parameter/GetList',
    'Material/GetSalesPrice',
    'Level/GetEntity',
    'FamilyEntry/GetFamilyEntryListByFamilyId',
  ]) {
    const { [action]: answer } = net.answers
    net.answers[action] = new Error('服务忙')
    // The rejection is the server's message itself, a plain string and no `Error`.
    await expect(newLine(salesOrder, { ...material, MaterialFamily: 'f1' }, header)).rejects.toBe('服务忙')
    // Put back so that just one action fails in each round.
    net.answers[action] = answer
  }
})
