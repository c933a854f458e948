/*
 * Seeds, checks and lists receipts and payments with one set of functions, steered by a Side that
 * supplies the field names. Seeding gathers statements, orders and other receivables or payables
 * as Paid records, drops those with nothing paid and writes one document with a single line for
 * each. Listing goes the other way: it flattens stored documents to lines, finds the source of
 * each and works out what is still open. The source documents have to exist before this seed runs.
 */
import dayjs from 'dayjs'
import { find, id, page, rows, type Ask, type Entity, type Functions, type Row } from '../engine'
import { asDocument, formWithFlow } from '../logic/approval'
import { nickOf, partnerNick, rounded } from '../logic/lines'
import { isApproved } from '../logic/links'
import { leftOf, paidOf, refuseOverpaid, totalOf } from '../logic/settlement'
import { staff } from './staff'

// Receipts from customers and payments to suppliers; their lines write off statements, or orders in advance.

interface Side {
  /**
   * Also the prefix of the stored fields, as in Receipt_Status and ReceiptEntry_Amount.
   */
  name: 'Receipt' | 'Payment'
  modules: string[]
  title: string
  form: string
  letters: string
  /**
   * Completes the field that holds the other party, Receipt_Customer or Payment_Supplier.
   */
  partner: 'Customer' | 'Supplier'
  /**
   * Where the list looks up the partner's own order number.
   */
  order: 'SalesOrder' | 'PurchaseOrder'
}

const receipts: Side = {
  name: 'Receipt',
  modules: ['PSISales', 'PSIFinance'],
  title: '收款单',
  form: '2375a8ae-e330-48ab-a695-d2f2c393a562',
  letters: 'SK',
  partner: 'Customer',
  order: 'SalesOrder',
}
const payments: Side = {
  name: 'Payment',
  modules: ['PSISales', 'PSIPurchase'],
  title: '付款单',
  form: formWithFlow('35604467-e362-423d-8a17-6e20f59afffe', '付款单', ['财务审批', '周伟']),
  letters: 'FK',
  partner: 'Supplier',
  order: 'PurchaseOrder',
}

/** Something that was paid at first, and how much of it. */
interface Paid {
  id: string
  number: string
  nick: string
  total: number
  /**
   * Zero is allowed here; seed leaves such records out.
   */
  amount: number
  /** the order behind it; an advance is paid for the order itself */
  order: string
  /**
   * True when the source is itself the order, which changes the date, type and references of the
   * document made from it.
   */
  isAdvance: boolean
  partner: string
  date: string
  /** currency, rate, department and employee under the names of any document */
  of: (field: string) => unknown
}

/**
 * Reads documents of different kinds through their prefix. Partner and date sit under different
 * names in them, so the first one present is taken. Callers mark an advance by passing the row's
 * own id as the order; without an order it isn't one.
 */
const paidOn = (name: string, nick: string, row: Row, amount: number, order = ''): Paid => ({
  id: row.F_Id,
  number: row[`${name}_Name`],
  nick,
  total: totalOf(row, name),
  amount,
  order,
  isAdvance: order === row.F_Id,
  partner: row[`${name}_Customer`] ?? row[`${name}_Supplier`] ?? row[`${name}_Partner`],
  date: row[`${name}_DateTime`] ?? row[`${name}_Date`],
  of: (field) => row[`${name}_${field}`],
})

/** Customers have paid what their orders say: statements first, and the rest in advance. */
function receivedAtFirst(book: string): Paid[] {
  // What is left of each order's receipt, used up while statements are mapped. The advances read
  // the remainder, so they must be computed afterwards.
  const left = new Map<string, number>(
    rows(book, 'SalesOrder').map((row) => [row.F_Id, row.SalesOrder_Receipt ?? 0]),
  )
  const statements = rows(book, 'SalesInvoice')
    .filter((row) => isApproved(row, 'SalesInvoice'))
    .map((row) => {
      // The first line's order stands for the whole statement, which therefore needs at least one
      // line.
      const order = row.Details[0].SalesInvoiceEntry_Order
      // what came back hasn't been refunded yet
      const amount = Math.max(0, Math.min(totalOf(row, 'SalesInvoice'), left.get(order) ?? 0))
      // With 1000 received and statements of 600 and 700, the first takes 600, the second the
      // remaining 400, and the order's advance is 0.
      left.set(order, rounded((left.get(order) ?? 0) - amount))
      return paidOn('SalesInvoice', '销售对账单', row, amount, order)
    })
  const advances = rows(book, 'SalesOrder')
    .filter((row) => isApproved(row, 'SalesOrder'))
    .map((row) => paidOn('SalesOrder', '销售订单', row, left.get(row.F_Id)!, row.F_Id))
  return [...statements, ...advances, ...otherPaid(book, 0)]
}

/** Every other supplier was paid, some in part, and some before they have sent anything. */
const sentAtFirst = (book: string): Paid[] => [
  ...rows(book, 'PurchaseInvoice')
    .filter((row) => isApproved(row, 'PurchaseInvoice'))
    .map((row, i) => {
      // Odd positions are paid in full, 0, 8, 16 and so on at 40 percent, and the other even ones
      // not at all.
      const share = i % 2 ? 1 : i % 8 ? 0 : 0.4
      const amount = rounded(totalOf(row, 'PurchaseInvoice') * share)
      return paidOn('PurchaseInvoice', '采购对账单', row, amount)
    }),
  ...rows(book, 'PurchaseOrder')
    .filter((row) => isApproved(row, 'PurchaseOrder'))
    .slice(0, 8)
    .map((row, i) => {
      // Of the eight orders taken, those at 0, 3 and 6 have 30 percent paid in advance: 300 of
      // 1000.
      const amount = i % 3 ? 0 : rounded(totalOf(row, 'PurchaseOrder') * 0.3)
      return paidOn('PurchaseOrder', '采购订单', row, amount, row.F_Id)
    }),
  ...otherPaid(book, 1),
]

/** Of the oldest other receivables and payables one is settled, and one in part. */
const otherPaid = (book: string, type: number): Paid[] =>
  rows(book, 'Expense')
    .filter((row) => row.Expense_Type === type && isApproved(row, 'Expense'))
    .slice(-2)
    .map((row, i) =>
      paidOn(
        'Expense',
        type ? '其他应付单' : '其他应收单',
        row,
        rounded(totalOf(row, 'Expense') * (i || 0.5)),
      ),
    )

/**
 * Keyed by position among the seeded documents of a side; those not listed get 11500, apart from
 * the second payment.
 */
const statuses: Partial<Record<number, string>> = { 2: '10000', 5: '11400' }

function seed(side: Side, book: string): Row[] {
  const { name, letters, partner } = side
  // Filtering comes before numbering, so positions count just what was paid. Changing a share
  // above can shift numbers, accounts, statuses and discounts of the documents that follow.
  const paid = (name === 'Receipt' ? receivedAtFirst(book) : sentAtFirst(book)).filter(({ amount }) => amount)
  const accounts = rows(book, 'PayType')
  return paid
    .map((source, i): Row => {
      const { isAdvance, of } = source
      const date = dayjs(source.date).add(isAdvance ? 1 : 12, 'day')
      // Needs three payment types in the book as soon as three documents are seeded; a missing one
      // would throw on the next reads.
      const account = accounts[i % 3]!
      const status = i === 1 && name === 'Payment' ? '11100' : statuses[i]
      // The id derives from the source's, giving one document for each source. The text dates
      // start with the year, so comparing them as text at the end sorts newest first.
      return {
        F_Id: id(name, source.id),
        [`${name}_Name`]: `${letters}${date.format('YYMMDD')}${String(i + 1).padStart(4, '0')}`,
        [`${name}_Type`]: isAdvance ? -1 : 1,
        ...(name === 'Payment' && { Payment_HasVoucher: isAdvance }),
        [`${name}_Status`]: status ?? '11500',
        [`${name}_DateTime`]: date.format('YYYY-MM-DD 00:00:00'),
        [`${name}_${partner}`]: source.partner,
        [`${name}_Currency`]: of('Currency'),
        [`${name}_ExRate`]: of('ExRate'),
        [`${name}_DecimalDigits`]: 2,
        [`${name}_PayType`]: account.F_Id,
        [`${name}_Account`]: account.PayType_Account,
        [`${name}_Department`]: of('Department'),
        [`${name}_Employee`]: of('Employee'),
        [`${name}_Biller`]: staff('林海燕'),
        [`${name}_InoutName`]: i % 2 ? '' : `记-${120 + i}`,
        IsClosed: false,
        Create_Time: date.format('YYYY-MM-DD 10:05:00'),
        Remark: i % 6 ? '' : '银行回单已核对 & 归档',
        Details: [lineOf(name, source, i)],
      }
    })
    .sort((a, b) => b[`${name}_DateTime`].localeCompare(a[`${name}_DateTime`]))
}

/** Every fifth line grants a few yuan as a discount. */
function lineOf(name: Side['name'], { amount, isAdvance, of, ...source }: Paid, i: number): Row {
  // At positions 3, 8, 13 and so on, amounts above 100 lose what exceeds a multiple of ten:
  // 1234.56 gives a discount of 4.56 and 1230 received. Both together still make up the amount
  // written off.
  const discount = i % 5 === 3 && amount > 100 ? rounded(amount % 10) : 0
  const received = rounded(amount - discount)
  // An advance to a supplier refers to its order alone; a receipt in advance carries the order's
  // id here as well.
  const voucher = !isAdvance || name === 'Receipt' ? source.id : ''
  const values: Row = {
    Invoice: voucher,
    Expense: voucher,
    Order: isAdvance || name === 'Receipt' ? source.order : '',
    OrderName: source.number,
    OrderType: source.nick,
    OrderTotal: source.total,
    [`OrderWait${name}Amount`]: source.total,
    ReceiveAmount: received,
    DctAmount: discount,
    VerifyAmount: amount,
    OriVerifyAmount: amount,
    OriAmount: amount,
    Amount: received,
    Currency: of('Currency'),
    OriCurrency: of('Currency'),
    ExRate: of('ExRate'),
    OriExRate: of('ExRate'),
    OriExRateDisabled: true,
    DecimalDigits: 2,
    AmountDecimalDigits: 2,
    OrderCurrencyDecimalDigits: 2,
    AllExtendAttr: '',
  }
  return {
    ...Object.fromEntries(Object.entries(values).map(([field, value]) => [`${name}Entry_${field}`, value])),
    Remark: '',
    Sort: 0,
  }
}

const document = (side: Side): Entity => {
  const { name, modules, title, form, letters } = side
  return asDocument(
    {
      name,
      modules,
      seed: (book) => seed(side, book),
      actions: { [`Get${name}Data`]: { as: 'one' } },
      idParam: `${name}Id`,
      // Tolerates rows without Details, and looks up the currency's name on reading instead of
      // storing it.
      view: (row, book) => ({
        Details: row.Details?.map((line: Row) => ({
          ...line,
          rowId: line.F_Id,
          [`${name}Entry_CurrencyNick`]: nickOf(book, 'Currency', line[`${name}Entry_Currency`]),
        })),
      }),
      before(action, row, stored, ask) {
        // An edit may send just some fields, so they are laid over the stored ones before
        // checking. The merge is shallow: lines that are sent replace the stored lines as a whole.
        if (action === 'Add' || action === 'Edit') refuseOverpaid(ask.book, name, { ...stored, ...row })
      },
    },
    { title, letters, form },
  )
}

export const entities: Entity[] = [receipts, payments].map(document)

/** One row for each line of a stored document. */
const written = ({ name, partner, order }: Side, book: string): Row[] =>
  rows(book, name).flatMap((row) => {
    const of = (field: string) => row[`${name}_${field}`]
    const head = {
      [`${name}Id`]: row.F_Id,
      [`${name}Name`]: of('Name'),
      [`${name}Date`]: of('DateTime'),
      [`${name}${partner}`]: partnerNick(book, of(partner)),
      [`${name}Employee`]: of('Employee'),
      [`${name}Biller`]: of('Biller'),
      [`${name}PayTypeNick`]: nickOf(book, 'PayType', of('PayType')),
      [`${name}Account`]: nickOf(book, 'InoutType', of('Account')),
      [`${name}InoutName`]: of('InoutName') ?? '',
      [`${name}Status`]: of('Status'),
      [`${name}Type`]: of('Type'),
      [`${name}Remark`]: row.Remark ?? '',
      HasVoucher: !!of('InoutName'),
      ExpenseDepartment: of('Department'),
      // under these names the lists filter by them
      StockBillStatus: of('Status'),
      PurchaseOrderStatus: of('Status'),
      PurchaseOrderEmployee: of('Employee') ?? '',
    }
    return (row.Details as Row[]).map((line) => {
      const own = (field: string) => line[`${name}Entry_${field}`]
      // The first filled reference wins. Seeded lines hold the same id under Invoice and Expense,
      // so the field doesn't tell the kind; sourceIn finds that out.
      const key = own('Invoice') || own('Expense') || own('Order')
      const found = sourceIn(book, key)
      // Worked out from all that has been paid on the source, not from this line alone. A line
      // whose source isn't found counts as having nothing left and so shows as settled.
      const left = found ? leftOf(book, ...found, paidOf(book, name, key)) : 0
      // Both are undefined without a source, and the date below falls back to that of the
      // document.
      const [source, kind] = found ?? []
      const entry: Row = {
        OrderName: own('OrderName'),
        OrderType: own('OrderType'),
        OrderDate: source?.[`${kind}_DateTime`] ?? source?.[`${kind}_Date`] ?? of('DateTime'),
        Amount: own('Amount'),
        ReceiveAmount: own('ReceiveAmount'),
        DctAmount: own('DctAmount'),
        VerifyAmount: own('VerifyAmount'),
        SheetWaitPaymentAmount: left,
        ExRate: own('ExRate'),
        Currency: nickOf(book, 'Currency', own('Currency')),
        CurrencyId: own('Currency'),
        OriCurrencyId: own('OriCurrency'),
        DecimalDigits: own('DecimalDigits'),
      }
      // Listed names have no underscore after Entry: ReceiptEntry_Amount is stored,
      // ReceiptEntryAmount is shown.
      return {
        rowId: line.F_Id,
        ...head,
        ...Object.fromEntries(Object.entries(entry).map(([field, value]) => [`${name}Entry${field}`, value])),
        VerificationStatus: !left,
        SalesOrderCustomerOrder: find(book, order, own('Order'))?.[`${order}_CustomerOrder`],
      }
    })
  })

/**
 * Tries the kinds in turn and returns the kind with the row, because its fields can't be read
 * without the prefix. Gives undefined when none has the id.
 */
function sourceIn(book: string, key: unknown): [source: Row, kind: string] | undefined {
  for (const kind of ['SalesInvoice', 'PurchaseInvoice', 'SalesOrder', 'PurchaseOrder', 'Expense']) {
    const found = find(book, kind, key)
    if (found) return [found, kind]
  }
}

/**
 * Searches the flattened rows, where the partner is already a name instead of an id.
 */
const list = (side: Side) => (ask: Ask) =>
  page(ask, written(side, ask.book), {
    search: [`${side.name}Name`, `${side.name}${side.partner}`, `${side.name}EntryOrderName`],
  })

export const functions: Functions = {
  'api/PSISales/Receipt/GetReceiptListContainsDetails': list(receipts),
  'api/PSIPurchase/Payment/GetPaymentListContainsDetails': list(payments),
}
