/*
 * Seeds and serves other receivables and payables, which are one entity told apart by
 * Expense_Type, where 1 means payable. That type decides the title, number letters and form of a
 * document, and which kind of settlement counts against it. Stored rows keep ids and line amounts;
 * `named` adds texts and totals for a page, while `feeLines` flattens documents into one row per
 * line for both list requests. A small second entity, Inout, is seeded here too.
 */
import { day, derived, find, id, page, rows, textIn } from '../engine'
import type { Ask, Entity, Functions, Row } from '../engine'
import { asDocument, formWithFlow } from '../logic/approval'
import { seededFiles } from '../logic/files'
import { nickOf, partnerNick, rounded } from '../logic/lines'
import { refusePaid, settledOf, totalOf } from '../logic/settlement'
import { currencies } from './finance'
import { lineAttributes } from './materials'
import { staff } from './staff'

// What customers and suppliers owe outside of sales, and what the company owes outside of purchases.

const isPayable = (row: Row) => Number(row.Expense_Type) === 1
/**
 * The kind of settlement that counts against a document: money paid out for a payable, money
 * received for a receivable. `feeLines` and the rollback check must both ask with this, or they
 * would look at the wrong side.
 */
const moneyOf = (row: Row) => (isPayable(row) ? 'Payment' : 'Receipt')

/**
 * Taken in turn by position, so five of every eight documents have status 11500.
 */
const statuses = '11500 10000 11500 11500 11400 11500 11300 11500'.split(' ')
const uses = ['展会摊位费分摊', '客户验厂差旅', '模具押金', '废料处理 & 运输', '']

/** Every fourth one is with a partner of the other kind. */
function document(book: string, type: number, i: number): Row {
  // For type 0 the partner is a customer except at positions 3, 7, 11 and so on; for type 1 it is
  // a supplier except at those same positions.
  const isCustomer = (i % 4 === 3) === !!type
  const partner = isCustomer ? 'Customer' : 'Supplier'
  // a small company has fewer partners
  const owners = rows(book, partner).filter((row) => row.IsEnabled)
  // The position runs 0, 3, 6 and repeats, then wraps to the number of partners: with four of them
  // it gives 0, 3, 2. The book needs at least one enabled customer and one enabled supplier.
  const owner = owners[((i * 3) % 9) % owners.length]!
  const isAbroad = owner[`${partner}_Currency`] === currencies.usd
  // Each document of a type lies four days before the previous one, so the fixed ending 0001 still
  // gives distinct numbers within a type. The arrival date is 30 days later: for position 0, from
  // -2 to 28.
  const date = day(-2 - i * 4)
  // The third payable gets 11100, a status the list above doesn't contain.
  const status = type && i === 2 ? '11100' : statuses[i % statuses.length]!
  const F_Id = id('Expense', book, type, i)
  const items = rows(book, 'FeeType')
  const exRate = isAbroad ? find(book, 'Currency', currencies.usd)!.Currency_ExRate : 1
  // The first material with a family lends its attributes to the first line of every fourth
  // payable. If the book has none, the line's attribute text stays empty.
  const attributes = rows(book, 'Material').find((row) => row.Material_Family)
  return {
    F_Id,
    Expense_Name: `${type ? 'QF' : 'QS'}${date.slice(2, 10).replaceAll('-', '')}0001`,
    Expense_Type: type,
    Expense_Status: status,
    Expense_Date: date,
    Expense_ArrivalDate: day(28 - i * 4),
    Expense_Partner: owner.F_Id,
    Expense_PartnerNature: isCustomer ? '客户' : '供应商',
    Expense_Customer: isCustomer ? owner.F_Id : '',
    Expense_Currency: isAbroad ? currencies.usd : currencies.cny,
    Expense_ExRate: exRate,
    Expense_DecimalDigits: 2,
    Expense_Employee: staff('何志强'),
    Expense_Biller: staff('林海燕'),
    Expense_Department: find(book, 'User', staff('林海燕'))?.User_Department ?? '',
    Expense_InvoiceNo: i % 3 ? '' : `0441${20_700 + i}`,
    Expense_HasVoucher: status === '11500' && i % 2 === 1,
    Attachment: type && i % 5 === 0 ? seededFiles(book, F_Id, ['收据 1']) : [],
    IsClosed: false,
    Create_Time: date.replace('00:00:00', '10:40:00'),
    Remark: uses[i % uses.length],
    Details: Array.from({ length: 1 + (i % 3) }, (_, k) => {
      // Fee type, amount and tax rate advance together with i + k, but their lists differ in
      // length, so the combinations vary. Position 1 has two lines, the first with amount 1500 at
      // 6 percent.
      const item = items[(i + k) % items.length]!
      const amount = [320, 1500, 86.5, 12_000][(i + k) % 4]!
      const taxRate = [0, 6, 13][(i + k) % 3]!
      // The tax is rounded before it is added, so that total equals amount plus the tax shown:
      // 1500 at 6 percent gives 90 and 1590.
      const tax = rounded((amount * taxRate) / 100)
      const total = rounded(amount + tax)
      return {
        ExpenseEntry_FeeType: item.F_Id,
        ExpenseEntry_ExpenseItem: item.FeeType_Account,
        ExpenseEntry_TaxRate: taxRate,
        ExpenseEntry_Amount: amount,
        ExpenseEntry_Tax: tax,
        ExpenseEntry_Total: total,
        ExpenseEntry_OriAmount: amount,
        ExpenseEntry_OriTax: tax,
        ExpenseEntry_OriTotal: total,
        ExpenseEntry_Use: uses[(i + k) % uses.length],
        ExpenseEntry_AllExtendAttr: type && attributes && !k && i % 4 === 0 ? lineAttributes(attributes) : '',
        Remark: '',
      }
    }),
  }
}

/**
 * The key may be of either kind of partner, so customers are tried first and then suppliers; an
 * unknown key gives an empty text.
 */
const partnerCode = (book: string, key: unknown): string =>
  find(book, 'Customer', key)?.Customer_Name ?? find(book, 'Supplier', key)?.Supplier_Name ?? ''

/** A stored document as its page reads it, with the totals of its lines. */
function named(row: Row, book: string): Row {
  // The total comes from the lines each time, so it follows any edit of them. A missing, zero or
  // unreadable rate counts as 1: lines of 1590 at a rate of 7 give 11130, and without a rate 1590.
  const total = totalOf({ Details: row.Details }, 'Expense')
  return {
    Expense_OriTotalAmount: total,
    Expense_TotalAmount: rounded(total * (Number(row.Expense_ExRate) || 1)),
    ExpensePartnerStr: [partnerCode(book, row.Expense_Partner), partnerNick(book, row.Expense_Partner)]
      .filter(Boolean)
      .join(' '),
    CurrencyNick: nickOf(book, 'Currency', row.Expense_Currency),
    Details: row.Details.map((line: Row) => {
      // The expense item is a row of InoutType. If it is not found, the texts are empty instead of
      // showing the word undefined.
      const subject = find(book, 'InoutType', line.ExpenseEntry_ExpenseItem)
      return {
        ...line,
        InoutTypeName: subject?.InoutType_Name ?? '',
        InoutTypeNick: subject?.InoutType_Nick ?? '',
        ExpenseEntryExpenseItemStr: subject ? `${subject.InoutType_Name} ${subject.InoutType_Nick}` : '',
      }
    }),
  }
}

const payableForm = formWithFlow('4dbb6f10-36ee-499d-979c-c76731a32ab7', '其他应付单', ['财务审批', '周伟'])

export const entities: Entity[] = [
  asDocument(
    {
      name: 'Expense',
      modules: ['PSIBase', 'PSISales'],
      // Both types use the same days, so after sorting by date, newest first, a receivable and a
      // payable stand side by side; the sort is stable and keeps the receivable first.
      seed: (book) =>
        [0, 1]
          .flatMap((type) => Array.from({ length: 22 }, (_, i) => document(book, type, i)))
          .sort((a, b) => b.Expense_Date.localeCompare(a.Expense_Date)),
      actions: { GetExpenseData: { as: 'one' } },
      idParam: 'ExpenseId',
      // `named` maps over the lines, so a row that comes without Details gets no added fields.
      view: (row, book) => (row.Details ? named(row, book) : {}),
      // Undoing an approval is checked against the stored document, not the incoming row, so type
      // and id are those that were saved.
      before(action, row, stored, ask) {
        if (action === 'RollbackAudit') refusePaid(ask.book, moneyOf(stored!), stored!)
      },
    },
    {
      // Title, letters and form are chosen per row by the same test; they must agree, and the
      // letters must match those in the seeded names.
      title: (row) => (isPayable(row) ? '其他应付单' : '其他应收单'),
      letters: (row) => (isPayable(row) ? 'QF' : 'QS'),
      form: (row) => (isPayable(row) ? payableForm : 'd0b23d5c-cfb0-4873-9731-71412f282c8b'),
      madeByClient: () => true,
    },
  ),
  {
    name: 'Inout',
    modules: ['PSIBase'],
    // The first row is an outgoing claim, BX-01, with three lines on account 6601; the second is
    // income, SR-02, with one line on 6051. The book must have two payment types and both
    // accounts, or seeding fails.
    seed: (book) =>
      [-1, 1].map((direction, i) => ({
        F_Id: id('Inout', i),
        Inout_Name: `${i ? 'SR' : 'BX'}-0${i + 1}`,
        Inout_Direction: direction,
        Inout_DateTime: day(-6 - i),
        Inout_Finance: rows(book, 'PayType')[i]!.F_Id,
        Inout_Invoice: 1 - i,
        Inout_Biller: staff('何志强'),
        Inout_Department: find(book, 'User', staff('何志强'))?.User_Department ?? '',
        Details: [186.5, 1240, 58].slice(0, i ? 1 : 3).map((amount, k) => ({
          InoutEntry_Account: rows(book, 'InoutType').find(
            (row) => row.InoutType_Name === (i ? '6051' : '6601'),
          )!.F_Id,
          InoutEntry_Amount: amount,
          Remark: ['高铁', '住宿 2 晚', ''][k],
        })),
      })),
  },
]

/** One row for each line; what was settled fills them from the first on. */
const feeLines = derived((book): Row[] =>
  rows(book, 'Expense').flatMap((row) => {
    // Declared outside the loop over lines because each line takes its share and leaves the rest
    // for the next. The order of Details therefore decides which lines count as settled, and
    // anything beyond the last line's total is not shown.
    let settled = settledOf(book, moneyOf(row), row.F_Id)
    const head = {
      ExpenseId: row.F_Id,
      ExpenseName: row.Expense_Name,
      ExpenseType: row.Expense_Type,
      ExpenseStatus: row.Expense_Status,
      ExpenseDate: row.Expense_Date,
      ExpensePartner: row.Expense_Partner,
      ExpensePartnerName: partnerCode(book, row.Expense_Partner),
      ExpensePartnerNick: partnerNick(book, row.Expense_Partner),
      ExpensePartnerNature: row.Expense_PartnerNature,
      ExpenseDepartment: row.Expense_Department,
      ExpenseBiller: row.Expense_Biller,
      ExpenseBillerNick: nickOf(book, 'User', row.Expense_Biller),
      ExpenseInvoiceNo: row.Expense_InvoiceNo ?? '',
      HasVoucher: !!row.Expense_HasVoucher,
    }
    return (row.Details as Row[]).map((line) => {
      const item = find(book, 'FeeType', line.ExpenseEntry_FeeType)
      const total = Number(line.ExpenseEntry_Total) || 0
      // With 2000 settled and lines of 1590 and 500, the first takes 1590 and the second the
      // remaining 410. Rounding the rest keeps fractions of a cent from building up.
      const own = Math.min(settled, total)
      settled = rounded(settled - own)
      return {
        rowId: line.F_Id,
        ...head,
        ExpenseEntryAmount: line.ExpenseEntry_Amount,
        ExpenseEntryTotal: total,
        ExpenseEntryTax: line.ExpenseEntry_Tax,
        ExpenseEntryTaxRate: line.ExpenseEntry_TaxRate,
        ExpenseEntryUse: line.ExpenseEntry_Use ?? '',
        ExpenseEntryExpenseItemNick: nickOf(book, 'InoutType', line.ExpenseEntry_ExpenseItem),
        ExpenseEntryFeeTypeName: item?.FeeType_Name ?? '',
        ExpenseEntryFeeTypeNick: item?.FeeType_Nick ?? '',
        ExpenseEntryOriSettleAmount: own,
        ExpenseEntry_AllExtendAttr: line.ExpenseEntry_AllExtendAttr ?? '',
      }
    })
  }),
)

/**
 * Paging and searching work on lines, so a document with three lines counts as three rows.
 */
const list = (ask: Ask) =>
  page(ask, feeLines(ask.book), {
    search: ['ExpenseName', 'ExpensePartnerName', 'ExpensePartnerNick'],
    filters: { PartnerNick: textIn('ExpensePartnerNick') },
  })

/**
 * The payment types are those of the whole book, whichever customer the request names.
 */
export const functions: Functions = {
  'api/PSIBase/Expense/GetExpenseList': list,
  'api/PSISales/Expense/GetExpenseList': list,
  'api/PSIBase/Finance/GetFinanceToSelectListByCustomerId': ({ book }) =>
    rows(book, 'PayType').map((row) => ({ value: row.F_Id, label: row.PayType_Nick })),
}
