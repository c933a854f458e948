/*
 * Makes the sample quotations and serves the list of quoted lines. Seeding joins two kinds: those
 * that quotation works out from an index, and those that quotedBefore derives from sales orders,
 * so that an order line's link to a quoted line has something to point at. Customers, materials
 * and sales orders must therefore be readable when the seed runs. For the list, quotedLines takes
 * the documents line by line and adds names, planned quantities and the deal mark before they are
 * paged.
 */
import dayjs from 'dayjs'
import { books } from '../accounts'
import {
  day,
  find,
  id,
  listed,
  page,
  plainNames,
  rows,
  type Entity,
  type Functions,
  type Row,
} from '../engine'
import { asDocument } from '../logic/approval'
import { allBut } from '../logic/columns'
import { materialNames, nickOf, tradeLine } from '../logic/lines'
import { taken } from '../logic/links'
import { currencies } from './finance'
import { staff } from './staff'

/**
 * Picked by index and repeated after ten, so 11500 falls on half of them.
 */
const statuses = '11500 10000 11500 11500 11100 11500 11400 11500 11200 11300'.split(' ')
const quantities = [14, 200, 30, 1000, 5]

/**
 * The result depends on the book, the index and the current day alone. The book needs an enabled
 * customer and an enabled material with a sales price, or the picks below come out undefined and
 * the property reads fail.
 */
function quotation(book: string, i: number): Row {
  const customers = rows(book, 'Customer').filter((row) => row.IsEnabled)
  // some customers ask again
  const customer = customers[(i % 5 ? i : i / 5) % customers.length]!
  // Decides the exchange rate of the head and of the lines alike, so the two have to stay the
  // same.
  const isForeign = customer.Customer_Currency === currencies.usd
  const taxRate = customer.Customer_TaxRate ?? 13
  const date = day(-2 - i * 4)
  const sold = rows(book, 'Material').filter((row) => row.Material_SalesPrice && row.IsEnabled)
  const status = statuses[i % statuses.length]!
  const employee = customer.Customer_Employee ?? staff('陈雨')
  return {
    F_Id: id('QuoteOrder', book, i),
    QuoteOrder_Name: `BJ${date.slice(2, 10).replaceAll('-', '')}0001`,
    QuoteOrder_DateTime: date,
    QuoteOrder_Start: date,
    QuoteOrder_End: day(28 - i * 4),
    QuoteOrder_Customer: customer.F_Id,
    QuoteOrder_Currency: customer.Customer_Currency ?? currencies.cny,
    // the dollar has risen since
    QuoteOrder_ExRate: isForeign ? 7.02 : 1,
    QuoteOrder_DecimalDigits: 2,
    QuoteOrder_TaxRate: taxRate,
    QuoteOrder_Type: '3B8D6654-1475-4A4B-B6FE-DE5B25E73AE3',
    QuoteOrder_Payment: customer.Finance_Payment ?? '',
    QuoteOrder_Delivery: customer.Customer_Address ?? '',
    QuoteOrder_Employee: employee,
    QuoteOrder_Department: find(book, 'User', employee)?.User_Department ?? '',
    QuoteOrder_Biller: staff('陈雨'),
    QuoteOrder_Status: status,
    IsClosed: status === '11500' && i % 8 === 7,
    Create_User: staff('陈雨'),
    Create_Time: date.replace('00:00:00', '10:05:00'),
    Remark: i % 4 ? '' : '含税含运费，样品费另计',
    Details: Array.from({ length: 1 + (i % 3) }, (_, k) => {
      // Steps of two and three spread the goods: i = 2 gives three lines with materials 4, 7 and
      // 10 (wrapped at the end of the list) and quantities 30, 1000 and 5.
      const material = sold[(i * 2 + k * 3) % sold.length]!
      const quantity = quantities[(i + k) % quantities.length]!
      // A false condition spreads to nothing, so the optional fields are absent rather than empty.
      // For i = 10 the first line has quantity 14 and a plan of 5, which is 4.2 rounded up.
      return {
        ...tradeLine('QuoteOrderEntry', material, quantity, {
          use: 'Unit_Sales',
          price: material.Material_SalesPrice,
          taxRate,
          currency: customer.Customer_Currency ?? currencies.cny,
          exRate: isForeign ? 7.02 : 1,
        }),
        // of some goods a part is planned at first, and some prices hold for a range of quantities
        ...(i % 4 === 2 && !k && { QuoteOrderEntry_PlanQuantity: Math.ceil(quantity * 0.3) }),
        ...(i % 3 === 1 && !k && { QuoteOrderEntry_QtyMin: 100, QuoteOrderEntry_QtyMax: 499 }),
        QuoteOrderEntry_Deadline: day(20 - i * 4),
        Remark: '',
        Sort: k + 1,
      }
    }),
  }
}

/** What was quoted before it was ordered: the order's own goods and prices, three days earlier. */
function quotedBefore(order: Row): Row {
  // Changes just the start of a name, so SalesOrderEntry_Price becomes QuoteOrderEntry_Price,
  // while Remark and the like stay as they are.
  const named = (row: Row): Row =>
    Object.fromEntries(
      Object.entries(row).map(([name, value]) => [name.replace(/^SalesOrder/, 'QuoteOrder'), value]),
    )
  const date = dayjs(order.SalesOrder_DateTime).subtract(3, 'day')
  // The renamed order comes first so that the fields after it win. Each line takes as its id the
  // one the order line already refers to, which keeps that link whole. The ending 0002 sets the
  // name apart from a generated quotation of the same day.
  return {
    ...named(order),
    F_Id: id('QuoteOrder', order.F_Id),
    QuoteOrder_Name: `BJ${date.format('YYMMDD')}0002`,
    QuoteOrder_DateTime: date.format('YYYY-MM-DD 00:00:00'),
    QuoteOrder_Start: date.format('YYYY-MM-DD 00:00:00'),
    QuoteOrder_End: date.add(30, 'day').format('YYYY-MM-DD 00:00:00'),
    Create_User: order.SalesOrder_Biller,
    Create_Time: date.format('YYYY-MM-DD 10:05:00'),
    Details: order.Details.map((line: Row) => ({
      ...named(line),
      F_Id: line.SalesOrderEntry_QuoteOrderEntry,
    })),
  }
}

export const entities: Entity[] = [
  asDocument(
    {
      name: 'QuoteOrder',
      modules: ['PSISales'],
      // An order counts as quoted if its first line names a quoted line. Comparing dates as text
      // puts the newest first, since they start with the year.
      seed: (book) =>
        [
          ...Array.from({ length: book === books.parts ? 28 : 4 }, (_, i) => quotation(book, i)),
          ...rows(book, 'SalesOrder')
            .filter((order) => order.Details[0].SalesOrderEntry_QuoteOrderEntry)
            .map(quotedBefore),
        ].sort((a, b) => b.QuoteOrder_DateTime.localeCompare(a.QuoteOrder_DateTime)),
      actions: { GetQuoteOrderData: { as: 'one' } },
      idParam: 'QuoteId',
    },
    { title: '报价单', letters: 'BJ' },
  ),
]

/** One row for each quoted line. It is a deal while an approved order names it. */
function quotedLines(book: string): Row[] {
  const ordered = taken(book, 'ordered')
  return listed(book, 'QuoteOrder', { lines: true }).map((row) => {
    const { QuoteOrderEntry_Quantity: quantity, QuoteOrderEntry_MQuantity: whole } = row
    // Without a plan of its own, a line is planned in full. The plan is converted at the line's
    // own ratio: 14 units that make 28 main units turn a plan of 5 into 10. A quantity of zero has
    // no ratio, so the plan is then taken as it is.
    const planned = row.QuoteOrderEntry_PlanQuantity ?? quantity
    return {
      ...row,
      ...materialNames(book, 'QuoteOrderEntry', row),
      QuoteOrderEntry_PlanQuantity: planned,
      QuoteOrderEntry_PlanMQuantity:
        row.QuoteOrderEntry_PlanMQuantity ?? (quantity ? (planned * whole) / quantity : planned),
      QuoteOrderEntry_IsDeal: ordered.has(row.QuoteOrderEntry_Id),
      QuoteOrder_CustomerId: row.QuoteOrder_Customer,
      QuoteOrder_CustomerNick: nickOf(book, 'Customer', row.QuoteOrder_Customer),
    }
  })
}

/**
 * AllExtendAttr is added again under its underscored name after the renaming. The search fields
 * have no underscore because they refer to the renamed rows.
 */
export const functions: Functions = {
  'api/PSISales/QuoteOrder/GetQuoteOrderList': (ask) =>
    page(
      ask,
      quotedLines(ask.book).map((row) => ({
        ...plainNames(row),
        QuoteOrderEntry_AllExtendAttr: row.QuoteOrderEntry_AllExtendAttr,
      })),
      {
        search: [
          'QuoteOrderEntryMaterialName',
          'QuoteOrderEntryMaterialNick',
          'QuoteOrderEntryMaterialSpecifications',
          'QuoteOrderCustomerNick',
        ],
        omits: allBut(
          'QuoteOrder',
          'Id Name DateTime Status CustomerId CustomerNick Currency EntryId EntryMaterialId EntryMaterialName',
          'EntryMaterialNick EntryMaterialSpecifications Entry_AllExtendAttr EntryDctTaxPrice EntryPrice EntryTaxPrice',
          'EntryTaxRate EntryPlanQuantity EntryPlanMQuantity EntryUnitNick',
        ),
      },
    ),
}
