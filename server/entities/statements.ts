/*
 * Charges the lines of stock bills to customers and suppliers and shows how far the statements are
 * paid. Sales and purchase share the code: a Side holds the names, bill types and links in which
 * they differ, and field names are put together from it. The seed makes statements from approved
 * stock bills, document turns a side into an entity with its checks, and list serves the overview.
 * When read, the lines are joined with the stock bill lines by id, so bill and order names come
 * from there and not from the statement.
 */
import dayjs from 'dayjs'
import { derived, find, id, page, rows } from '../engine'
import type { Ask, Entity, Functions, Row } from '../engine'
import { asDocument, formWithFlow } from '../logic/approval'
import { namedLine, nickOf, priced, rounded } from '../logic/lines'
import { isApproved, refuseExcess, type LinkName } from '../logic/links'
import { refusePaid, settledOf, type MoneyDocument } from '../logic/settlement'
import { billLines } from './billLines'
import { staff } from './staff'

// Statements: what was delivered to a customer, or received from a supplier, is charged by them.

interface Side {
  /**
   * Also the prefix of the stored fields: the head uses SalesInvoice_, the lines
   * SalesInvoiceEntry_.
   */
  name: 'SalesInvoice' | 'PurchaseInvoice'
  module: string
  title: string
  form: string
  /** the stock bills whose lines it charges, and the link by which it does */
  bills: string[]
  /**
   * Names the relation in which an added or edited statement is checked for excess.
   */
  link: LinkName
  partner: 'Customer' | 'Supplier'
  /** fields of a stock bill: who the partner is, and which order a line belongs to */
  party: 'StockBill_Receiver' | 'StockBill_Sender'
  /**
   * With Entry added it also names the field for the line of the order, so both fields have to
   * exist on a stock bill's line.
   */
  order: 'StockBillEntry_TrackSalesOrder' | 'StockBillEntry_TrackPurchaseOrder'
  letters: string
  /** the documents by which it is paid */
  money: MoneyDocument
}

/**
 * The name and the partner go into computed field names, so changing one of them changes the
 * stored fields as well.
 */
export const salesSide: Side = {
  name: 'SalesInvoice',
  module: 'PSISales',
  title: '销售发票',
  form: formWithFlow('2ddaa04d-a907-42aa-b231-5a3c31b8857e', '销售对账单', ['财务审批', '周伟']),
  bills: ['100100'],
  link: 'charged',
  partner: 'Customer',
  party: 'StockBill_Receiver',
  order: 'StockBillEntry_TrackSalesOrder',
  letters: 'XD',
  money: 'Receipt',
}
/**
 * Three types of stock bill are charged here. The order in which they are listed has no effect, as
 * it is only asked whether a type is among them.
 */
const purchaseSide: Side = {
  name: 'PurchaseInvoice',
  module: 'PSIPurchase',
  title: '采购发票',
  form: 'e632b463-f3d5-4b38-84a4-1e69993b3336',
  bills: ['200200', '500200', '500300'],
  link: 'owed',
  partner: 'Supplier',
  party: 'StockBill_Sender',
  order: 'StockBillEntry_TrackPurchaseOrder',
  letters: 'CD',
  money: 'Payment',
}

/**
 * Takes numbers and numeric texts alike; empty, missing or unreadable values count as 0. Rounding
 * comes once, after adding.
 */
export const sum = (lines: Row[], field: string) =>
  rounded(lines.reduce((total, line) => total + (Number(line[field]) || 0), 0))

/**
 * The older bills are charged, one with what came back of it, and of the latest every third by half. The oldest return
 * is paid back by itself.
 */
function seed({ name, bills, partner, party, order, letters }: Side, book: string): Row[] {
  const entry = `${name}Entry`
  // Keeps the order of the stock bills, and on that order the positions used below depend.
  const approved = rows(book, 'StockBill').filter(
    (bill) => isApproved(bill, 'StockBill') && bills.includes(bill.StockBill_Type),
  )
  // The last return in the list gets a statement of its own. If there is none, alone is undefined
  // and equals no bill, so the filter below drops nothing but returns.
  const alone = approved.findLast((bill) => bill.StockBill_Returns)
  return approved
    .filter((bill) => !bill.StockBill_Returns || bill === alone)
    .flatMap((bill, i) => {
      // Of the first eight bills those at 1, 4 and 7 are charged. The position is counted before
      // skipping, so the numbers have gaps: 0002, 0005, 0008 and then 0009.
      if (i < 8 && i % 3 !== 1) return []
      const share = i < 8 ? 0.5 : 1
      // Positions 11 and 12 are tried, and a return joins if its first line came from that bill.
      // The return with its own statement is left out here, as it would otherwise be charged
      // twice.
      const returned = approved.filter(
        (one) =>
          one !== alone &&
          (i === 11 || i === 12) &&
          one.Details[0].StockBillEntry_SourceStockBill === bill.F_Id,
      )
      const date = dayjs(bill.StockBill_DateTime).add(3, 'day')
      const owner = find(book, partner, bill[party])
      // A few positions get another status; elsewhere this is undefined and becomes 11500 below.
      // Position 10 depends on the side: 11100 for a customer, 11500 for a supplier.
      const status = (
        { 10: partner === 'Customer' ? '11100' : '11500', 13: '10000', 15: '11400', 17: '11300' } as Row
      )[i]
      // The lines of the bill come first and those of its returns after them, each keeping the id
      // of the bill it really came from.
      const Details = [bill, ...returned].flatMap((source) =>
        source.Details.map((line: Row) => {
          const of = (field: string) => line[`StockBillEntry_${field}`]
          const exact = of('Quantity') * share
          // Half of a whole number is rounded up, so that pieces aren't split: 5 gives 3, and 1
          // stays 1. A fractional quantity is halved exactly, so 12.5 gives 6.25.
          const quantity = share < 1 && Number.isInteger(of('Quantity')) ? Math.ceil(exact) : exact
          // The quantity in the second unit follows in proportion: if 3 of 5 are charged and the
          // line had 10, it becomes 3 * 10 / 5 = 6. The line's quantity therefore can't be 0.
          // Prices and rates are those of the stock bill.
          return {
            [`${entry}_Material`]: of('Material'),
            [`${entry}_Unit`]: of('Unit'),
            [`${entry}_MUnit`]: of('MUnit'),
            [`${entry}_Quantity`]: quantity,
            [`${entry}_MQuantity`]: rounded((quantity * of('MQuantity')) / of('Quantity'), 4),
            ...priced(entry, of('TaxPrice'), quantity, of('TaxRate'), of('ExRate')),
            [`${entry}_InvoiceAmount`]: rounded(of('TaxPrice') * quantity),
            [`${entry}_TaxRate`]: of('TaxRate'),
            [`${entry}_Currency`]: of('Currency'),
            [`${entry}_ExRate`]: of('ExRate'),
            [`${entry}_QuantityDigits`]: of('QuantityDigits'),
            [`${entry}_DecimalDigits`]: 2,
            [`${entry}_OriDecimalDigits`]: 2,
            [`${entry}_AllExtendAttr`]: of('AllExtendAttr'),
            [`${entry}_StockBill`]: source.F_Id,
            [`${entry}_StockBillEntry`]: line.F_Id,
            [`${entry}_Order`]: line[order],
            [`${entry}_OrderEntry`]: line[`${order}Entry`],
          }
        }),
      )
      // Taken from the finished lines, so that the head agrees with them. It is used again below
      // as the invoiced amount, there as text.
      const total = sum(Details, `${entry}_Total`)
      // The id comes from the stock bill, so a bill leads to one statement. Positions not
      // divisible by 3 have an invoice over the full total, dated six days later, and the others
      // have empty invoice fields. The tax rate is that of the last line, so a statement needs at
      // least one.
      return {
        F_Id: id(name, bill.F_Id),
        [`${name}_Name`]: `${letters}${date.format('YYMMDD')}${String(i + 1).padStart(4, '0')}`,
        [`${name}_Status`]: status ?? '11500',
        [`${name}_${partner}`]: bill[party],
        [`${name}_Department`]: bill.StockBill_Department,
        [`${name}_Employee`]: bill.StockBill_Employee,
        [`${name}_DateTime`]: date.format('YYYY-MM-DD 00:00:00'),
        [`${name}_Deadline`]: date.add(30, 'day').format('YYYY-MM-DD 00:00:00'),
        [`${name}_SettlementPeriod`]: owner?.[`${partner}_Interval`] ?? '',
        [`${name}_Currency`]: bill.StockBill_Currency,
        [`${name}_ExRate`]: bill.StockBill_ExRate,
        [`${name}_DecimalDigits`]: 2,
        [`${name}_TaxRate`]: Details.at(-1)![`${entry}_TaxRate`],
        [`${name}_Total`]: total,
        [`${name}_OriTotal`]: sum(Details, `${entry}_OriTotal`),
        [`${name}_ActDate`]: i % 3 ? date.add(6, 'day').format('YYYY-MM-DD 00:00:00') : '',
        [`${name}_ActAmount`]: i % 3 ? String(total) : '',
        [`${name}_ActNumber`]: i % 3 ? `0441${String(20_731 + i * 17)}` : '',
        [`${name}_Biller`]: staff('林海燕'),
        [`${name}_HasVoucher`]: i % 2 === 0,
        IsClosed: false,
        Create_Time: date.format('YYYY-MM-DD 11:20:00'),
        Remark: i % 5 ? '' : '请于月底前核对 & 回传盖章件',
        Details,
      }
    })
}

/** A stored statement as its page reads it. */
function named({ name, partner }: Side, row: Row, book: string): Row {
  // A statement without a known period gets empty texts for it.
  const term = find(book, 'Interval', row[`${name}_SettlementPeriod`])
  // Indexed by id once, so that each line finds its source without searching the list again.
  const sources = new Map(billLines(book).map((line) => [line.StockBillEntryId, line]))
  return {
    [`${partner}Nick`]: nickOf(book, partner, row[`${name}_${partner}`]),
    IntervalName: term?.Interval_Name ?? '',
    IntervalNick: term?.Interval_Nick ?? '',
    Details: row.Details.map((line: Row) => {
      // If the stock line isn't found, the names become empty texts, while the two quantities stay
      // undefined and so aren't mistaken for 0.
      const source = sources.get(line[`${name}Entry_StockBillEntry`])
      return {
        ...namedLine(book, `${name}Entry`, line),
        SalesOrderName: source?.SalesOrderName ?? '',
        PurchaseOrderName: source?.PurchaseOrderName ?? '',
        StockBillName: source?.StockBillName ?? '',
        StockBillDateTime: source?.StockBillDateTime ?? '',
        StockBillEntryQuantity: source?.StockBillEntryQuantity,
        StockBillEntry_Quantity: source?.StockBillEntryQuantity,
        StockBillEntry_OrderEntry: line[`${name}Entry_OrderEntry`],
      }
    }),
  }
}

const document = (side: Side): Entity => {
  const { name, module, title, form, link, letters, money } = side
  return asDocument(
    {
      name,
      modules: [module],
      seed: (book) => seed(side, book),
      actions: { [`Get${name}Data`]: { as: 'one' } },
      idParam: 'InvoiceId',
      // A row without Details gets no additions, so named, which walks the lines, isn't run for
      // it.
      view: (row, book) => (row.Details ? named(side, row, book) : {}),
      // Taking back an approval is refused once money was paid on the statement. Adding and
      // editing are checked for charging too much; the change is laid over the stored statement,
      // so fields that weren't sent still count. For a new one stored is undefined and adds
      // nothing.
      before(action, row, stored, ask) {
        if (action === 'RollbackAudit') refusePaid(ask.book, money, stored!)
        if (action === 'Add' || action === 'Edit') refuseExcess(ask.book, link, { ...stored, ...row })
      },
    },
    { title, letters, form, madeByClient: () => true },
  )
}

export const entities: Entity[] = [salesSide, purchaseSide].map(document)

/** One row for each statement, with what is paid of it. */
const statements = ({ name, partner, money }: Side, book: string): Row[] => {
  // The same index as in named, built once for the whole list.
  const sources = new Map(billLines(book).map((line) => [line.StockBillEntryId, line]))
  return rows(book, name).map((row) => {
    const of = (field: string) => row[`${name}_${field}`]
    // An empty object stands in for a stock line that isn't found, so reading its fields gives
    // undefined instead of failing.
    const own = row.Details.map(
      (line: Row) => sources.get(line[`${name}Entry_StockBillEntry`]) ?? {},
    ) as Row[]
    // Joins the values of all lines into one text for searching. Three lines from the same bill
    // name it once, as the set drops repeats.
    const texts = (...fields: string[]) =>
      [...new Set(own.flatMap((line) => fields.map((field) => line[field] ?? '')))].join(' ')
    const total = of('Total') || 0
    const paid = settledOf(book, money, row.F_Id)
    // The amount is stored as text. An empty one becomes 0, which below means that nothing has
    // been invoiced yet.
    const invoiced = Number(of('ActAmount')) || 0
    // Sums of amount and tax are given while there is no invoice and are 0 afterwards. HasReceipt
    // asks for an invoice that covers the total: 800 of 1000 isn't enough. What still waits is the
    // total less the payments, so 300 paid of 1000 leaves 700, and more paid than charged gives a
    // negative number.
    return {
      rowId: row.F_Id,
      InvoiceId: row.F_Id,
      InvoiceName: of('Name'),
      [`Invoice${partner}Nick`]: nickOf(book, partner, of(partner)),
      [`Invoice${partner}`]: nickOf(book, partner, of(partner)),
      InvoiceDate: of('DateTime'),
      InvoiceDeadline: of('Deadline'),
      InvoiceDepartment: of('Department'),
      InvoiceDepartmentNick: nickOf(book, 'Department', of('Department')),
      InvoiceEmployee: of('Employee') ?? own[0]?.StockBill_Employee,
      InvoiceBiller: of('Biller'),
      InvoiceBillerNick: nickOf(book, 'User', of('Biller')),
      InvoiceStatus: of('Status'),
      InvoiceTotal: total,
      InvoiceTotalAmount: total,
      InvoiceActAmount: invoiced,
      InvoiceActDate: of('ActDate') || null,
      InvoiceActNumber: of('ActNumber') ?? '',
      InvoiceSumAmount: invoiced ? 0 : sum(row.Details, `${name}Entry_Amount`),
      InvoiceSumTax: invoiced ? 0 : sum(row.Details, `${name}Entry_Tax`),
      ReceiptTotalAmount: paid,
      InvoicePaymentAmount: paid,
      InvoiceWaitPaymentAmount: rounded(total - paid),
      InvoiceHasVoucher: !!of('HasVoucher'),
      HasVoucher: !!of('HasVoucher'),
      HasReceipt: !!invoiced && invoiced >= total,
      InvoiceRemark: row.Remark ?? '',
      // what they are looked for by
      StockBillName: texts('StockBillName'),
      OrderName: texts('StockBillEntryTrackName'),
      Material: texts(
        'StockBillEntryMaterialName',
        'StockBillEntryMaterialNick',
        'StockBillEntryMaterialSpecifications',
      ),
    }
  })
}

const list = (side: Side) => {
  // Made once for each side when the functions are set up, and shared by the requests after that.
  // Inside the returned function it would be made anew for each request. The filter for settled
  // rows compares with exactly 0, which works because the waiting amount is rounded; an overpaid
  // statement stays in the list.
  const all = derived((book) => statements(side, book))
  return (ask: Ask) =>
    page(ask, all(ask.book), {
      search: ['InvoiceName', `Invoice${side.partner}`, 'OrderName'],
      filters: { hideSettledRows: (row, only) => !only || row.InvoiceWaitPaymentAmount !== 0 },
    })
}

export const functions: Functions = {
  'api/PSISales/SalesInvoice/GetInvoiceList': list(salesSide),
  'api/PSIPurchase/PurchaseInvoice/GetInvoiceList': list(purchaseSide),
}
