/*
 * Makes sample sales orders for an account book and serves them both as whole documents and as
 * flat lists of their lines. The seed calls order once per index, and customer, materials,
 * quantities and status follow from that index by remainders, so the same book rows give the same
 * choices again. On reading, headNames adds nicks, sums and what was received. For the lists,
 * soldLines joins each line with its deliveries, orderLines renames the result and adds notices
 * and delay, and the two list functions page through that, one of them after filtering for lines
 * that still wait.
 */
import dayjs from 'dayjs'
import { books } from '../accounts'
import {
  day,
  derived,
  find,
  id,
  listed,
  page,
  plainNames,
  rows,
  textIn,
  type Entity,
  type Functions,
  type Row,
  type Search,
} from '../engine'
import { asDocument, formWithFlow } from '../logic/approval'
import { allBut } from '../logic/columns'
import { materialNames, namedLine, nickOf, rounded, tradeLine } from '../logic/lines'
import { progress, refuseFollowed, taken } from '../logic/links'
import { nextNumber } from '../logic/numbers'
import { digitsOf, paidOf, refusePaid, settledOf } from '../logic/settlement'
import { currencies } from './finance'
import { openNotices } from './notices'
import { staff } from './staff'

/**
 * An order line takes entry (i + k * 3) % 8. As 3 and 8 share no divisor, the places 0 to 3 of one
 * order get different quantities: order 2 has 6, 12.5, 20 and 48.
 */
const quantities = [20, 120, 6, 48, 500, 12.5, 2400, 1]
/**
 * Three of the six are empty, so about half of the lines carry no remark.
 */
const notes = ['', '', '表面不得有划伤 & 磕碰', '', '按图纸 A/3 版，去毛刺', '分两批交货（50% / 50%）']

/**
 * Makes the line at place k of order i from the finished header, whose tax rate, currency and
 * exchange rate are copied into it, so the header has to be built first. The deadline lies 10, 15,
 * 20 or 25 days after the order's date: for i = 3 and k = 2 the remainder is 1, which gives 15
 * days.
 */
function orderLine(book: string, i: number, k: number, header: Row): Row {
  const sold = rows(book, 'Material').filter((row) => row.Material_SalesPrice && row.IsEnabled)
  // The remainder keeps the index inside the list, so the book needs at least one enabled material
  // with a sales price. Equal i and k give the same material again.
  const material = sold[(i * 3 + k * 5) % sold.length]!
  return {
    ...tradeLine('SalesOrderEntry', material, quantities[(i + k * 3) % quantities.length]!, {
      use: 'Unit_Sales',
      price: material.Material_SalesPrice,
      taxRate: header.SalesOrder_TaxRate,
      currency: header.SalesOrder_Currency,
      exRate: header.SalesOrder_ExRate,
    }),
    SalesOrderEntry_Deadline: dayjs(header.SalesOrder_DateTime)
      .add(10 + ((i + k) % 4) * 5, 'day')
      .format('YYYY-MM-DD 00:00:00'),
    Remark: notes[(i + k) % notes.length],
    Sort: k,
  }
}

// every status lies among the approved; the older ones are done
const statuses = '10000 11500 11500 11100 11500 11500 11400 11500 11500 11300 11200'.split(' ')

/**
 * Adds one amount over the lines and rounds once at the end, so that rounding errors don't pile
 * up. The ending picks the field, and a missing amount counts as 0.
 */
const totalOf = (lines: Row[], ending = 'Total') =>
  rounded(lines.reduce((sum, line) => sum + (line[`SalesOrderEntry_${ending}`] || 0), 0))

/**
 * Makes order i with its header, its lines and the amount that was received for it. The lines need
 * the header, and the received amount needs the lines, hence the order of the steps.
 */
function order(book: string, i: number): Row {
  const customers = rows(book, 'Customer').filter((row) => row.IsEnabled)
  // a few customers order most, and one of them in dollars
  const abroad = i % 15 === 8 && customers.find((row) => row.Customer_Currency === currencies.usd)
  // Two of three orders go by i % 7 and so to the first seven customers; those divisible by 3 go
  // by i itself and reach further down the list. Order 10 belongs to customer 3, order 12 to
  // customer 12 if there are so many. Orders 8, 23, 38 and 53 go to the customer in dollars, or by
  // the same rule as the others if there is none.
  const customer = abroad || customers[(i % 3 ? i % 7 : i) % customers.length]!
  // A customer without a known currency is charged in the fallback one, which the book therefore
  // must have.
  const currency =
    find(book, 'Currency', customer.Customer_Currency) ?? find(book, 'Currency', currencies.cny)!
  // The offset falls by at least one with each i, so no two orders share a day: order 0 has -1,
  // order 1 has -2, order 10 has -15. The order names are built from the date and stay distinct by
  // it.
  const date = day(-1 - Math.floor(i * 1.4))
  // The first forty orders run through the eleven statuses again and again, so order 14 has the
  // fourth, 11100.
  const status = i < 40 ? statuses[i % statuses.length]! : '11500'
  // The name takes the date without century and dashes, then a four-digit number from 1 to 3.
  // Create_Time is made by replacing the midnight in the date, so it depends on day giving
  // 00:00:00. Closing asks for status 11500 as well as the remainder: order 12 is closed, while
  // order 25 has the right remainder but status 11100 and stays open.
  const header = {
    F_Id: id('SalesOrder', book, i),
    SalesOrder_Name: `XS${date.slice(2, 10).replaceAll('-', '')}${String((i % 3) + 1).padStart(4, '0')}`,
    SalesOrder_DateTime: date,
    SalesOrder_Customer: customer.F_Id,
    SalesOrder_CustomerOrder: i % 4 ? '' : `PO-${24000 + i}${i % 8 ? '' : ' #2 & 补单'}`,
    SalesOrder_Employee: customer.Customer_Employee ?? staff('陈雨'),
    SalesOrder_Biller: staff(i % 3 ? '陈雨' : '周伟'),
    SalesOrder_Department: find(book, 'User', customer.Customer_Employee)?.User_Department ?? '',
    SalesOrder_Currency: currency.F_Id,
    SalesOrder_ExRate: currency.Currency_ExRate,
    SalesOrder_DecimalDigits: currency.Currency_DecimalDigits,
    SalesOrder_TaxRate: customer.Customer_TaxRate ?? 13,
    SalesOrder_Type:
      i % 9
        ? '3B8D6654-1475-4A4B-B6FE-DE5B25E73AE3'
        : id('PSISalesOrder_Type', i % 2 ? '样品' : '备货 & 寄售'),
    SalesOrder_Payment: customer.Finance_Payment ?? id('PSIFinance_Payment', '月结'),
    SalesOrder_Delivery: customer.Customer_Address ?? '',
    SalesOrder_Contact: customer.Customer_Contact ?? '',
    SalesOrder_Phone: customer.Customer_Phone ?? '',
    SalesOrder_Status: status,
    IsClosed: status === '11500' && i % 13 === 12,
    Create_Time: date.replace('00:00:00', '09:2' + (i % 10) + ':00'),
    Remark: i % 6 ? '' : '急单，请优先安排 100% 全检',
  }
  // one has many lines, and a material twice
  const places = i === 4 ? [0, 1, 2, 3, 4, 0] : [0, 1, 2, 3].slice(0, 1 + (i % 4))
  // The place decides what a line contains, while Sort is set again from the position. In order 4
  // the place 0 comes twice, so its first and last lines agree in everything but Sort. Where the
  // condition is false, spreading it adds no field.
  const Details = places.map((place, k) => ({
    ...orderLine(book, i, place, header),
    Sort: k,
    ...(i % 20 === 5 && { SalesOrderEntry_QuoteOrderEntry: id('quoted', header.F_Id, k) }),
  }))
  // of the older ones a third is paid, and a third in part; the first receipts are made of it
  const share = i < 40 ? 0 : [0, 1, 0.3][i % 3]!
  // Order 40 counts as paid in full, order 41 to 0.3 of its total and order 42 not at all; a total
  // of 1000 in order 41 gives 300. Orders below 40 start with 0.
  return { ...header, SalesOrder_Receipt: rounded(totalOf(Details) * share), Details }
}

/**
 * Adds what a reader of an order needs beside the stored fields. It takes both a whole order and a
 * flattened row, and lacking partners or departments become empty text or whatever nickOf gives
 * for them.
 */
function headNames(row: Row, book: string): Row {
  const customer = find(book, 'Customer', row.SalesOrder_Customer)
  // Summed from the lines at each call. A row that brings no Details gets a total of 0.
  const total = totalOf(row.Details ?? [])
  // A flattened row holds the order's id in SalesOrder_Id, a stored order in F_Id. The first is
  // asked first, since the payments are looked up by the order and not by the line.
  const own = row.SalesOrder_Id ?? row.F_Id
  // statements in another currency pay fractions of a cent
  const whole = (amount: number) => rounded(amount, digitsOf(book, row, 'SalesOrder'))
  return {
    CustomerNick: customer?.Customer_Nick ?? '',
    Customer_Nick: customer?.Customer_Nick ?? '',
    SalesOrder_CustomerNick: customer?.Customer_Nick ?? '',
    SalesOrder_EmployeeNick: nickOf(book, 'User', row.SalesOrder_Employee),
    SalesOrder_BillerNick: nickOf(book, 'User', row.SalesOrder_Biller),
    BillderUserNick: nickOf(book, 'User', row.SalesOrder_Biller),
    DepartmentNick: nickOf(book, 'Department', row.SalesOrder_Department),
    CurrencyNick: nickOf(book, 'Currency', row.SalesOrder_Currency),
    SalesOrder_SumTotal: total,
    SalesOrder_TotalAmount: total,
    SalesOrder_OriTotalAmount: totalOf(row.Details ?? [], 'OriTotal'),
    SalesOrder_Receipt: whole(paidOf(book, 'Receipt', own)),
    ReceiveAmount: whole(settledOf(book, 'Receipt', own)),
  }
}

/** One row for each order line, with what has been delivered and what is still to come. */
export const soldLines = derived((book): Row[] => {
  // Fetched once for the whole list and then asked by line id. A line without deliveries finds
  // nothing there, and progress gets undefined for it.
  const delivered = taken(book, 'delivered')
  return listed(book, 'SalesOrder', { lines: true }).map((row) => {
    const { done, doneMain, waiting, waitingMain } = progress(
      row,
      'SalesOrderEntry',
      delivered.get(row.SalesOrderEntry_Id),
    )
    return {
      ...row,
      SalesOrderEntry_AlreadyOutPutQuantity: done,
      SalesOrderEntry_AlreadyOutPutMQuantity: doneMain,
      SalesOrderEntry_WaitOutPutQuantity: waiting,
      SalesOrderEntry_WaitOutPutMQuantity: waitingMain,
    }
  })
})

/** The same under the names of the hub's lists, with the notice by which a line is to be delivered. */
export const orderLines = derived((book): Row[] =>
  soldLines(book).map((row) => {
    // Counted from the start of today, so a line due today is 0 days late, one due three days ago
    // 3, and a future one negative. An unreadable deadline gives NaN, which isn't above 0, and so
    // ends as no delay below.
    const late = dayjs().startOf('day').diff(dayjs(row.SalesOrderEntry_Deadline), 'day')
    const waiting = row.SalesOrderEntry_WaitOutPutQuantity
    const customer = find(book, 'Customer', row.SalesOrder_Customer)
    // Later entries win: the notice may replace a renamed field, and the fields written out here
    // replace both. A line without an open notice spreads undefined, which adds nothing. A line
    // that has nothing left to deliver reports 0 days of delay, however old its deadline is.
    return {
      ...plainNames(row),
      ...openNotices(book).get(row.SalesOrderEntry_Id),
      SalesOrderEntryStockStatus: !waiting,
      SalesOrderEntry_AllExtendAttr: row.SalesOrderEntry_AllExtendAttr,
      SalesOrder_Delivery: row.SalesOrder_Delivery,
      SalesOrderEmployeeId: row.SalesOrder_Employee,
      Department_Nick: row.DepartmentNick,
      SalesOrderCustomerName: customer?.Customer_Name ?? '',
      CustomerLevel: customer?.Customer_Level,
      IsAssignProduct: row.SalesOrderEntry_AlreadyOutPutQuantity > 0,
      // what the list is sorted by
      MaterialName: row.SalesOrderEntry_MaterialName,
      SalesOrderEntryExceedDays: waiting && late > 0 ? late : 0,
    }
  }),
)

/** How the lists of lines are searched; partners go by name or by id. */
const lineSearch: Search = {
  search: [
    'SalesOrderName',
    'SalesOrderEntryMaterialName',
    'SalesOrderEntryMaterialNick',
    'SalesOrderEntryMaterialSpecifications',
    'SalesOrderCustomerNick',
    'SalesOrderEmployeeNick',
    'SalesOrderEntryRemark',
  ],
  filters: {
    SalesOrderCustomer: textIn('SalesOrderCustomer', 'SalesOrderCustomerNick'),
    SalesOrderEntryMaterial: textIn(
      'SalesOrderEntryMaterialName',
      'SalesOrderEntryMaterialNick',
      'SalesOrderEntryMaterialSpecifications',
    ),
    SalesOrderAttr: textIn('SalesOrderEntryAllExtendAttr'),
    SalesOrderCustomerLabel: textIn('CustomerLevel'),
    Department: textIn('SalesOrderDepartment'),
    // Leaves out the lines whose ids are handed over. The ids have to come as an array, for in a
    // text includes would also match parts of an id.
    StockBillEntryNotIn_Id: (row, ids) => !(ids as unknown[]).includes(row.SalesOrderEntryId),
    // If the switch is off, each line passes. If it is on, a line without a known stock quantity
    // drops out too, as undefined isn't above 0.
    HasInventory: (row, only) => !only || row.SalesOrderEntryMaterialInventoryQuantity > 0,
    StockInventory: (row, stock) => row.SalesOrderEntryStock === stock,
    // A row without IsClosed counts as open. The comparison is strict, so the value has to be a
    // boolean.
    SalesOrderClosed: (row, closed) => !!row.IsClosed === closed,
  },
  omits: ['CustomerLevel'],
}

export const entities: Entity[] = [
  asDocument(
    {
      name: 'SalesOrder',
      modules: ['PSIBase', 'PSISales'],
      // The smaller book stays below index 40, so there the seed marks no order as paid, and order
      // 12 is the one that is closed.
      seed: (book) => Array.from({ length: book === books.parts ? 64 : 13 }, (_, i) => order(book, i)),
      actions: {
        QryList: { as: 'page' },
        GetSalesOrderData: { as: 'one' },
      },
      idParam: 'SalesOrderId',
      filters: { Customer_Fuzzy: textIn('Customer_Nick') },
      // Three shapes arrive here. One with a line id is an order line and gets material names as
      // well; one with SalesOrder_Id is a head in a list; anything else is a stored order, whose
      // lines are named one by one. The line id must be asked first, since a line row can carry
      // the order's id too.
      view: (row, book) =>
        row.SalesOrderEntry_Id
          ? { ...headNames(row, book), ...materialNames(book, 'SalesOrderEntry', row) }
          : row.SalesOrder_Id
            ? headNames(row, book)
            : {
                ...headNames(row, book),
                Details: row.Details.map((line: Row) => namedLine(book, 'SalesOrderEntry', line)),
              },
      // An approval can't be taken back once issue notices or deliveries follow from the order, or
      // money was received for it. Each check refuses on its own, and both need the stored order.
      before(action, row, stored, ask) {
        if (action === 'RollbackAudit') {
          refuseFollowed(ask.book, stored!, 'toIssue', 'delivered')
          refusePaid(ask.book, 'Receipt', stored!)
        }
      },
    },
    {
      title: '销售订单',
      letters: 'XS',
      form: formWithFlow(
        '32fd0b12-85e0-4f63-999e-2f00884c1f2c',
        '销售订单',
        ['销售经理审批', '周伟'],
        ['财务审批', '林海燕'],
      ),
      madeByClient: () => true,
    },
  ),
]

/**
 * The prefix XS is also written in order and in the document's letters, so a change has to reach
 * all three. The waiting list is filtered before page sees it, so the search works within lines
 * that are approved, open and not fully delivered. The status is compared as text, which lets a
 * number match as well.
 */
export const functions: Functions = {
  'api/PSISales/SalesOrder/GetOrderNumber': (ask) => nextNumber(ask.book, 'XS'),
  'api/PSISales/SalesOrder/GetListContainsMaterial': (ask) => page(ask, orderLines(ask.book), lineSearch),
  'api/PSISales/SalesOrder/GetWaitOutPut': (ask) =>
    page(
      ask,
      orderLines(ask.book).filter(
        (row) =>
          String(row.SalesOrderStatus) === '11500' &&
          !row.IsClosed &&
          row.SalesOrderEntryWaitOutPutQuantity > 0,
      ),
      {
        ...lineSearch,
        omits: [
          ...lineSearch.omits!,
          'SalesOrderDepartment',
          ...allBut(
            'SalesOrderEntry',
            'Id MaterialId MaterialName MaterialNick MaterialSpecifications _AllExtendAttr MaterialUnit MaterialUnitNick',
            'MaterialMUnitNick Quantity MQuantity WaitOutPutQuantity WaitOutPutMQuantity AlreadyOutPutMQuantity',
            'MaterialInventoryQuantity PriceDigits QuantityDigits Price TaxPrice OriPrice OriTaxPrice TaxRate Currency',
            'ExRate BatchNo Project Remark Deadline ExceedDays',
          ),
        ],
      },
    ),
}
