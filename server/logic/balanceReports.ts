/*
 * Answers the receivable and payable reports by turning charges and settlements into entries,
 * gathering these into accounts of one partner and one currency, and laying the accounts out as
 * rows. A summary has one row per account, while a detail report lists the entries with the
 * balance after each. Both start from the same accounts, so opening balances are worked out alike.
 * The accounts are built anew for a request, and each route hands over the names of the filter
 * fields it reads.
 */
import { cut, find, id, readFilter, type Ask, type Functions, type Row } from '../engine'
import { charged, headOf, minus, plus, settled, unbilled } from './balances'
import type { Money, Movement } from './balances'
import { partnerNick } from './lines'
import type { MoneyDocument } from './settlement'

// The reports on what customers owe and suppliers are owed: summaries and details, of the same accounts.

/** Where a report's filter says whom, of which source and of which days. */
type Names = [partner: string, source: string, range: string | [from: string, to: string]]

/** Something that happened within the days of a report. */
interface Entry extends Movement {
  /**
   * A charge fills only this one; a settlement leaves it at zero and fills `paid`, `prepaid` or
   * both.
   */
  owed: Money
  paid: Money
  prepaid: Money
}

/** A partner's account in one currency. */
interface Account {
  key: string
  nick: string
  currency: Row
  before: Money
  entries: Entry[]
}

/**
 * Shared by many entries and accounts, so amounts are replaced by new sums and not changed in
 * place.
 */
const nothing: Money = [0, 0]

/** Everything that counts for a report, lines of one receipt or payment taken together. */
function entriesOf(book: string, money: MoneyDocument, filter: Row, byOrder: boolean): Entry[] {
  const owed = [
    ...charged(book, money, byOrder),
    ...(filter.ShowStockBill && money === 'Receipt' && !byOrder ? unbilled(book) : []),
  ]
  const paid = new Map<string, Entry>()
  for (const line of settled[money](book)) {
    // Partner and currency belong to the key because they decide the account: a document whose
    // lines name two partners gives two entries. The first line of a key supplies the other
    // fields, and later ones only add their amounts.
    const key = [line.document.F_Id, line.partner, line.currency].join()
    const entry = paid.get(key) ?? { ...line, owed: nothing, paid: nothing, prepaid: nothing }
    const kind = line.isAdvance ? 'prepaid' : 'paid'
    paid.set(key, { ...entry, [kind]: plus(entry[kind], line.amount) })
  }
  return [
    ...owed.map((one) => ({ ...one, owed: one.amount, paid: nothing, prepaid: nothing })),
    ...paid.values(),
  ]
}

/**
 * A document without a creation time sorts before the others of its day.
 */
const timeOf = ({ document }: Entry) => String(document.Create_Time ?? '')

const effect = ({ owed, paid, prepaid }: Entry): Money => plus(owed, minus(paid), minus(prepaid))

function accounts(ask: Ask, money: MoneyDocument, [partner, source, range]: Names): Account[] {
  const { book } = ask
  const filter = readFilter(ask.param('keyword'))
  // A range is either two filter fields or one that holds both days. A missing day becomes an
  // empty text: without `from` nothing counts towards the opening balance, and without `to` there
  // is no upper limit.
  const days: string[] = Array.isArray(range) ? range.map((name) => filter[name]) : (filter[range] ?? [])
  const [from = '', to = ''] = days.map((day) => String(day ?? '').slice(0, 10))
  const found = new Map<string, Account>()
  // Only the upper day cuts entries off here; earlier ones must stay, as the opening balance is
  // made of them. `Show11500` lets in those not approved.
  const entries = entriesOf(book, money, filter, filter[source] === 'Order')
    .filter((one) => (one.isApproved || filter.Show11500) && (!to || one.date <= to))
    .filter((one) => !filter.DepartmentId || one.document[`${one.name}_Department`] === filter.DepartmentId)
    // stored are the newest first, and a balance runs the other way
    .reverse()
    .sort((a, b) => a.date.localeCompare(b.date) || timeOf(a).localeCompare(timeOf(b)))
  for (const entry of entries) {
    const key = id('account', entry.partner, entry.currency)
    const account = found.get(key) ?? {
      key,
      nick: partnerNick(book, entry.partner),
      currency: find(book, 'Currency', entry.currency) ?? {},
      before: nothing,
      entries: [],
    }
    found.set(key, account)
    // An entry dated on `from` itself is listed; an earlier one only moves the opening balance.
    if (entry.date < from) account.before = plus(account.before, effect(entry))
    else account.entries.push(entry)
  }
  // Only the opening amount in the account's own currency is looked at. An account whose listed
  // entries cancel out to zero is not idle.
  const isIdle = ({ before, entries }: Account) => !entries.length && !before[0]
  const hidesIdle = filter.BalanceZeroHide || filter.HideIfEmpty?.length
  return [...found.values()]
    .filter((one) => one.nick.toLowerCase().includes(String(filter[partner] ?? '').toLowerCase()))
    .filter((one) => String(one.currency.Currency_Nick).includes(filter.CurrencyNick ?? ''))
    .filter((one) => !hidesIdle || !isIdle(one))
    .sort((a, b) => a.nick.localeCompare(b.nick, 'zh') || a.key.localeCompare(b.key))
}

/** Fields for an amount in both currencies; that in the base currency has "Ori" in its name. */
const both = (prefix: string, name: string, [own, base]: Money): Row => ({
  [`${prefix}_${name}`]: own,
  [`${prefix}_Ori${name}`]: base,
})

const total = (entries: Entry[], kind: 'owed' | 'paid' | 'prepaid') =>
  plus(...entries.map((entry) => entry[kind]))

const summary = (money: MoneyDocument, names: Names) => (ask: Ask) => {
  const [prefix, partner] = money === 'Receipt' ? ['Receivable', 'Customer'] : ['Payable', 'Supplier']
  const isSplit = readFilter(ask.param('keyword')).split
  const list = accounts(ask, money, names).map(({ key, nick, currency, before, entries }): Row => {
    // An opening 100 with 50 owed, 30 paid and 20 prepaid closes at 100 either way. Split, a
    // payable row shows 30 as `Omount` and 20 as `Pmount`; otherwise it shows 50 and 0.
    const [paid, prepaid] = [total(entries, 'paid'), total(entries, 'prepaid')]
    return {
      rowId: key,
      [`${partner}_Nick`]: nick,
      Currency_Nick: currency.Currency_Nick,
      CurrencyDecimalDigits: currency.Currency_DecimalDigits,
      ...both(prefix, 'Bmount', before),
      ...both(prefix, 'Imount', total(entries, 'owed')),
      ...both(prefix, 'Omount', isSplit ? paid : plus(paid, prepaid)),
      ...(money === 'Payment' && both(prefix, 'Pmount', isSplit ? prepaid : nothing)),
      ...both(prefix, 'Smount', plus(before, ...entries.map(effect))),
    }
  })
  return cut(ask, list)
}

/** The entries of an account with the balance after each of them. */
function running({ before, entries }: Account): [entry: Entry, balance: Money][] {
  // The callback moves `balance` on as it goes, so the entries must already be in order of time:
  // from 100, one owing 50 and then one paying 30 give 150 and 120.
  let balance = before
  return entries.map((entry) => [entry, (balance = plus(balance, effect(entry)))])
}

const receivableRows = (book: string) => (account: Account) => {
  const { key, nick, currency, before } = account
  const row = (rowId: string, balance: Money, owed = nothing, received = nothing): Row => ({
    Receivable_Id: rowId,
    rowId,
    Customer_Nick: nick,
    CurrencyDecimalDigits: currency.Currency_DecimalDigits,
    ...both('Receivable', 'Imount', owed),
    ...both('Receivable', 'POmount', received),
    ...both('Receivable', 'Smount', balance),
  })
  // Kept in a variable because the closing row repeats the last balance, or the opening one if no
  // entry fell within the days.
  const moves = running(account)
  return [
    { ...row(id(key, 'first'), before), Receivable_Name: '期初' },
    ...moves.map(([entry, balance], i) => ({
      ...row(id(key, i), balance, entry.owed, plus(entry.paid, entry.prepaid)),
      Receivable_Name: entry.document[`${entry.name}_Name`],
      Receivable_SourceNick: entry.kind,
      Receivable_DateTime: `${entry.date} 00:00:00`,
      ...headOf(book, entry),
    })),
    { ...row(id(key, 'last'), moves.at(-1)?.[1] ?? before), Receivable_Name: '结存' },
  ]
}

const payableRows = (book: string) => (account: Account) => {
  const { key, nick, currency, before } = account
  const row = (rowId: string, balance: Money, owed = nothing, paid = nothing): Row => ({
    rowId,
    SupplierNick: nick,
    Currency: currency.Currency_Nick,
    CurrencyDecimalDigits: currency.Currency_DecimalDigits,
    ...{ Payable1: owed[0], Payable2: owed[1], RealPayTotal1: paid[0], RealPayTotal2: paid[1] },
    ...{ Balance1: balance[0], Balance2: balance[1] },
  })
  // Unlike the receivables, no closing row follows: the last entry's row carries the final
  // balance, or the opening row if there are no entries.
  return [
    { ...row(id(key, 'first'), before), BillName: '期初余额' },
    ...running(account).map(([entry, balance], i) => ({
      ...row(id(key, i), balance, entry.owed, plus(entry.paid, entry.prepaid)),
      Id: entry.document.F_Id,
      BillNo: entry.document[`${entry.name}_Name`],
      BillName: entry.kind,
      BillDate: `${entry.date} 00:00:00`,
      VoucherId: entry.document[`${entry.name}_InoutName`] ?? '',
      ...headOf(book, entry),
    })),
  ]
}

/**
 * The accounts are flattened before `cut`, which therefore works on report rows and not on whole
 * accounts.
 */
const details =
  (money: MoneyDocument, names: Names, rowsOf: (book: string) => (account: Account) => Row[]) => (ask: Ask) =>
    cut(ask, accounts(ask, money, names).flatMap(rowsOf(ask.book)))

const receivables = summary('Receipt', ['CustomerNick', 'ReceiptSource', 'ReceiptSourceDateRange'])

export const functions: Functions = {
  'api/PSIFinance/Receipt/GetReceiptTotalReport': receivables,
  'api/PSISales/Receipt/GetReceiptTotalReport': receivables,
  'api/PSISales/Receipt/GetReceiptDetailsReport': details(
    'Receipt',
    ['Customer_Nick', 'Receivable_Nature', 'ReceiptSourceDateRange'],
    receivableRows,
  ),
  'api/PSIPurchase/Payment/GetPaymentTotalReport': summary('Payment', [
    'SupplierNick',
    'PaymentSource',
    'PaymentSourceDateRange',
  ]),
  'api/PSIPurchase/Payment/GetPaymentDetailReport': details(
    'Payment',
    ['SupplierNick', 'PaymentSource', ['startTime', 'endTime']],
    payableRows,
  ),
}
