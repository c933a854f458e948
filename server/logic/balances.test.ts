// @vitest-environment node
import { expect, it } from 'vitest'
import { currencies } from '../entities/finance'
import { day, type Row } from '../engine'
import { beginAfresh, erp, list, token } from '../testing'

beginAfresh()

/**
 * The first and last calendar day of the reports' range, thirty days ago and today. The tests
 * below date their documents with the second, so these fall inside the range.
 */
const days = [day(-30).slice(0, 10), day(0).slice(0, 10)]
/**
 * The two sides report the same facts under different field names. Here both are brought to one
 * shape, so that a test can run for either: a card becomes eight numbers (opening, owed, paid and
 * balance, each in the document's currency and then in the base currency), and a line of details
 * has the same amounts as pairs.
 */
const sides = {
  Receipt: {
    partner: 'Customer',
    // The order of the letters fixes the order of the eight numbers that the tests unpack. The
    // field with "Ori" is the amount in the base currency: a debt of 1000 dollars at a rate of 7
    // gives 1000 and then 7000.
    card: (row: Row) =>
      ['B', 'I', 'O', 'S'].flatMap((name) => [
        row[`Receivable_${name}mount`],
        row[`Receivable_Ori${name}mount`],
      ]),
    cards: ({ source, nick, ...more }: Row) =>
      list('PSIfinance/receipt/GetReceiptTotalReport', {
        ...{ ReceiptSource: source, ReceiptSourceDateRange: days, CustomerNick: nick },
        ...more,
      }),
    details: async ({ source, nick, ...more }: Row) =>
      (
        await list('PSISales/Receipt/GetReceiptDetailsReport', {
          ...{ Receivable_Nature: source, ReceiptSourceDateRange: days, Customer_Nick: nick },
          ...more,
        })
      ).map((row) => ({
        nick: row.Customer_Nick,
        isFirst: row.Receivable_Name === '期初',
        owed: [row.Receivable_Imount, row.Receivable_OriImount],
        paid: [row.Receivable_POmount, row.Receivable_OriPOmount],
        balance: [row.Receivable_Smount, row.Receivable_OriSmount],
      })),
  },
  Payment: {
    partner: 'Supplier',
    // This report keeps what is paid and what is prepaid in separate columns. They are summed
    // here, or opening plus owed less paid would miss the balance by the prepaid part.
    card: (row: Row) => {
      const of = (name: string) => [row[`Payable_${name}mount`], row[`Payable_Ori${name}mount`]]
      const [paid, prepaid] = [of('O'), of('P')]
      return [...of('B'), ...of('I'), paid[0] + prepaid[0], paid[1] + prepaid[1], ...of('S')]
    },
    cards: ({ source, nick, ...more }: Row) =>
      list('PSIPurchase/Payment/GetPaymentTotalReport', {
        ...{ PaymentSource: source, PaymentSourceDateRange: days, SupplierNick: nick },
        ...more,
      }),
    // Unlike its counterpart for receipts, this drops the rest of the filter: "split" reaches the
    // cards but not the details.
    details: async ({ source, nick }: Row) =>
      (
        await list('Psipurchase/Payment/GetPaymentDetailReport', {
          ...{ PaymentSource: source, startTime: days[0], endTime: days[1], HideIfEmpty: [] },
          SupplierNick: nick,
        })
      ).map((row) => ({
        nick: row.SupplierNick,
        isFirst: row.BillName === '期初余额',
        owed: [row.Payable1, row.Payable2],
        paid: [row.RealPayTotal1, row.RealPayTotal2],
        balance: [row.Balance1, row.Balance2],
      })),
  },
}

it.each([
  ['Receipt', { source: 'Invoice' }],
  ['Receipt', { source: 'Invoice', ShowStockBill: true, Show11500: true }],
  ['Receipt', { source: 'Order' }],
  ['Payment', { source: 'Invoice', split: true }],
  ['Payment', { source: 'Order' }],
] as const)(
  'each card of the %ss %j adds up, and its details lead from one end to the other',
  async (money, filter) => {
    const { card, cards, details, partner } = sides[money]
    const accounts: Row[][] = []
    // The details of all partners come as one flat list, in which an opening row starts the next
    // account. push returns the new length, so one less is the index of the list just added. The
    // very first row has to be an opening one, as there is no list yet for another to join.
    for (const row of await details(filter))
      (row.isFirst ? accounts[accounts.push([]) - 1] : accounts.at(-1))!.push(row)
    const found = await cards(filter)
    // Without this an empty report would pass, since the loop below would check nothing.
    expect(found.length).toBeGreaterThan(5)
    expect(accounts).toHaveLength(found.length)
    // Cards and accounts are paired by position, so both reports must list the partners in the
    // same order; the comparison of names below fails if they don't.
    found.forEach((row, i) => {
      const nick = row[`${partner}_Nick`]
      const [opening, openingBase, owed, owedBase, paid, paidBase, balance, balanceBase] = card(row)
      expect(opening + owed - paid, nick).toBeCloseTo(balance, 2)
      expect(openingBase + owedBase - paidBase, nick).toBeCloseTo(balanceBase, 2)
      let running = [opening, openingBase]
      for (const one of accounts[i]!) {
        expect(one.nick).toBe(nick)
        // The opening row goes through this sum as well, so its own amounts must leave the card's
        // opening figure at the balance that the row shows.
        running = running.map((sum, k) => sum + one.owed[k] - one.paid[k])
        running.forEach((sum, k) => expect(sum, nick).toBeCloseTo(one.balance[k], 2))
      }
      expect(running[0], nick).toBeCloseTo(balance, 2)
    })
  },
)

// The last column holds what a kind needs besides the common fields: type 0 makes an Expense a
// receivable, type 1 a payable.
it.each([
  ['Receipt', 'PSISales/SalesInvoice', 'SalesInvoice', {}],
  ['Receipt', 'PSIBase/Expense', 'Expense', { Expense_Type: 0 }],
  ['Payment', 'PSIPurchase/PurchaseInvoice', 'PurchaseInvoice', {}],
  ['Payment', 'PSIBase/Expense', 'Expense', { Expense_Type: 1 }],
] as const)(
  'a %s takes what it writes off of a %s from the balance, while both are approved',
  async (money, path, name, own) => {
    const { partner, cards, details } = sides[money]
    const Nick = `美元往来 ${money}`
    const { Data: owner } = await erp(`PSIBase/${partner}/Add`, token, { [`${partner}_Nick`]: Nick })
    // Reads the balance from the partner's card and checks that the last line of the details
    // agrees. A partner without movements has no card, which gives two undefined values. With
    // Show11500 the details are left out of the check, because those of payments don't pass that
    // filter on.
    const facts = async (more: Row = {}) => {
      const filter = { source: 'Invoice', nick: Nick, ...more }
      const [row = {}] = await cards(filter)
      const prefix = money === 'Receipt' ? 'Receivable' : 'Payable'
      const balance = [row[`${prefix}_Smount`], row[`${prefix}_OriSmount`]]
      if (!more.Show11500)
        expect((await details(filter)).at(-1)?.balance ?? [undefined, undefined]).toEqual(balance)
      return balance
    }
    const of = (prefix: string, fields: Row) =>
      Object.fromEntries(Object.entries(fields).map(([field, value]) => [`${prefix}_${field}`, value]))
    const terms = { Currency: currencies.usd, ExRate: 7, DateTime: days[1], Date: days[1] }
    // The partner is given under both names, so one draft serves statements and expenses alike.
    const draft = {
      ...of(name, { ...terms, Status: '10000', Partner: owner.F_Id, [partner]: owner.F_Id }),
      ...own,
      Details: [of(`${name}Entry`, { Total: 1000 })],
    }
    const { Data: charged } = await erp(`${path}/Add`, token, draft)
    // A draft doesn't count by default; with Show11500 it does, as 1000 and 1000 × 7 = 7000.
    expect(await facts()).toEqual([undefined, undefined])
    expect(await facts({ Show11500: true })).toEqual([1000, 7000])
    // The new status stands behind the spread draft, whose own 10000 would win otherwise.
    await erp(`${path}/Edit`, token, { ...draft, F_Id: charged.F_Id, [`${name}_Status`]: '11500' })
    expect(await facts()).toEqual([1000, 7000])

    // The discount is written off along with the money: 390 + 10 = 400 leaves 600. The document
    // names no rate, so the debt's own applies: 600 × 7 = 4200.
    const line = { Invoice: charged.F_Id, ReceiveAmount: 390, DctAmount: 10, VerifyAmount: 400 }
    const { Data: paid } = await erp(`PSISales/${money}/Add`, token, {
      ...of(money, { Status: '11500', DateTime: days[1], [partner]: owner.F_Id }),
      Details: [of(`${money}Entry`, line)],
    })
    expect(await facts()).toEqual([600, 4200])
    await erp(`PSISales/${money}/RollbackAudit`, token, { F_Id: paid.F_Id })
    expect(await facts()).toEqual([1000, 7000])
  },
)

// At 7.125 the whole debt of 30.06 is 214.1775, so 214.18 yuan, but each third of 10.02 is
// 71.3925, so 71.39. Three of these make 214.17, and the last payment has to take 71.40.
it.each([
  ['Receipt', 'PSISales', 'Sales'],
  ['Payment', 'PSIPurchase', 'Purchase'],
] as const)(
  'the last %s of a debt in dollars takes what is left of it in yuan, after a deposit, too',
  async (money, module, trade) => {
    const { partner, cards } = sides[money]
    const { Data: owner } = await erp(`PSIBase/${partner}/Add`, token, { [`${partner}_Nick`]: '分期往来' })
    const add = async (path: string, prefix: string, lines: Row): Promise<Row> => {
      const of = (start: string, fields: Row) =>
        Object.fromEntries(Object.entries(fields).map(([field, value]) => [`${start}_${field}`, value]))
      const terms = { Currency: currencies.usd, ExRate: 7.125, DateTime: days[1], [partner]: owner.F_Id }
      return (
        await erp(`${path}/${prefix}/Add`, token, {
          ...of(prefix, { ...terms, Status: '11500' }),
          Details: [of(`${prefix}Entry`, lines)],
        })
      ).Data
    }
    const balance = async () => {
      const [row] = await cards({ source: 'Invoice', nick: '分期往来' })
      return card(row!).slice(-2)
    }
    // The function above already refers to this constant, which works because it is first called
    // further down.
    const { card } = sides[money]
    const order = await add(module, `${trade}Order`, { Total: 30.06, Quantity: 3 })
    const pay = (source: Row) => add('PSISales', money, { ...source, VerifyAmount: 10.02 })
    // The order itself is no charge in this report, so the deposit alone puts the balance below
    // zero.
    await pay({ Order: order.F_Id })
    expect(await balance()).toEqual([-10.02, -71.39])
    // The line names its order, which joins statement and deposit into one debt.
    const statement = await add(module, `${trade}Invoice`, {
      ...{ Order: order.F_Id, OrderEntry: order.Details[0].F_Id, Total: 30.06, Quantity: 3 },
    })
    // another debt stays as it is
    await add(module, `${trade}Invoice`, { Total: 10.02, Quantity: 1 })
    await pay({ Invoice: statement.F_Id, Order: order.F_Id })
    await pay({ Invoice: statement.F_Id, Order: order.F_Id })
    // What remains is the other debt alone. Had the odd cent stayed behind, this would be 71.40.
    expect(await balance()).toEqual([10.02, 71.39])
  },
)

it('documents of one day stand in the order in which they were made', async () => {
  const { Data: owner } = await erp('PSIBase/Supplier/Add', token, { Supplier_Nick: '同日往来' })
  // Made one after another, not at once, since the order of making is what is tested. The running
  // balance proves it: each payment lowers it by 10.
  for (const name of ['一', '二', '三'])
    await erp('PSIPurchase/Payment/Add', token, {
      ...{ Payment_Name: name, Payment_Status: '11500', Payment_DateTime: days[1] },
      ...{ Payment_Supplier: owner.F_Id, Details: [{ PaymentEntry_VerifyAmount: 10 }] },
    })
  const filter = { SupplierNick: '同日往来', startTime: days[0], endTime: days[1] }
  const found = await list('PSIPurchase/Payment/GetPaymentDetailReport', filter)
  expect(found.map((row) => [row.BillNo, row.Balance1])).toEqual([
    [undefined, 0],
    ['一', -10],
    ['二', -20],
    ['三', -30],
  ])
})
