import { currenciesWith } from '@/api/currencies'
import { baseList, listed, readAgain } from '@/api/lists'
import { findName } from '@/api/names'
import { ifPermitted } from '@/api/part'
import { failureText } from '@/api/send'
import { applyCustomer } from '@/document/applyCustomer'
import { applySupplier } from '@/document/applySupplier'
import { ownCurrencyTerms } from '@/document/currencyTerms'
import { kinds, type DocumentKind } from '@/document/kinds'
import type { Found } from '@/document/openDocument'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import type { Query } from '@/host'
import { choose } from '@/selection/pick'
import { currentUser } from '@/session/currentUser'
import { getShijian, today } from '@/utils/dates'
import { prefixed, type Row } from '@/utils/records'
import { newLines, type LineSide, type Source } from './writeOffLine'

// Payments and receipts: what is owed is written off by what is paid. They are one document but for this table.

export interface WriteOffSide extends LineSide {
  kind: DocumentKind
  /** How its texts call the paying, what was paid, what is paid in advance, and what is owed. */
  words: { pays: string; paid: string; advance: string; owed: string }
  /** The fields of its type, for an advance and for all else. */
  types: { advance: Row; usual: Row }
  partner: {
    label: string
    placeholder: string
    id: string
    nick: string
    /** Lets the user choose one, and tells how he is taken into the document. */
    choose(record: Row): Promise<{ id: unknown; take(): Promise<void> } | undefined>
  }
  voucher: Source
  order: Source
  /** Lets the user choose sources of a partner. */
  choose: Record<'voucher' | 'order', (partner: string) => Promise<Row[] | undefined>>
  /** What a new one is made from. */
  madeFrom: { voucher: 'payDataList' | 'receiptDataList'; order: 'orderPayDataList' | 'orderData' }
  /** The type of a new one that is made from nothing. */
  type?(query: Query): Row
  /** Where the files aren't in the record. */
  filesApart?: DocumentOptions['filesApart']
  /** The symbol of a currency that the list lacks. */
  symbol: string
}

const voucher = {
  id: 'OrderId',
  name: 'OrderName',
  type: 'OrderType',
  total: 'OrderTotal',
  digits: 'OrderDecimalDigits',
  currency: 'OrderCurrency',
  rate: 'OrderExRate',
  partner: ['OrderPartnerId', 'OrderPartnerNick'],
  links: ['Invoice', 'Expense'],
} satisfies Partial<Source>

export const payment: WriteOffSide = {
  kind: kinds.payment,
  entry: 'PaymentEntry',
  wait: 'OrderWaitPaymentAmount',
  words: { pays: '付款', paid: '实付', advance: '预付', owed: '应付' },
  types: {
    advance: { Payment_HasVoucher: true, Payment_Type: -1 },
    usual: { Payment_HasVoucher: false, Payment_Type: 1 },
  },
  partner: {
    label: '往来单位',
    placeholder: '选择往来单位',
    id: 'Payment_Supplier',
    nick: 'SupplierNick',
    async choose(record) {
      const supplier = await choose('supplier')
      const take = () => applySupplier(record, supplier!, 'Payment', undefined, 'currency')
      return supplier && { id: supplier.rowId, take }
    },
  },
  voucher: {
    ...voucher,
    paid: 'OrderPaymentTotal',
    remark: 'OrderRemark',
    fault: '不能同时选择不同供应商的对账单',
  },
  order: {
    id: 'PurchaseOrderId',
    name: 'PurchaseOrderName',
    type: 'PurchaseOrderTypeNick',
    total: 'PurchaseOrderTotalAmount',
    paid: 'PurchaseOrderAlreadyPaymentTotalAmount',
    digits: 'PurchaseOrderDecimalDigits',
    currency: 'PurchaseOrderCurrency',
    rate: 'PurchaseOrderExRate',
    remark: 'PurchaseOrderRemark',
    partner: ['PurchaseOrderSupplier', 'PurchaseOrderSupplierNick'],
    links: ['Order'],
    fault: '不能同时选择不同供应商的采购单',
  },
  choose: {
    voucher: (partner) => choose('payableVouchers', { partner }),
    order: (partner) => choose('payableOrders', { partner }),
  },
  madeFrom: { voucher: 'payDataList', order: 'orderPayDataList' },
  type: ({ HasVoucher }) => (HasVoucher && HasVoucher !== 'false' ? payment.types.advance : {}),
  filesApart: 'SystemManager',
  symbol: '',
}

export const receipt: WriteOffSide = {
  kind: kinds.receipt,
  entry: 'ReceiptEntry',
  wait: 'OrderWaitReceiptAmount',
  amountIsText: true,
  words: { pays: '收款', paid: '实收', advance: '预收', owed: '应收' },
  types: { advance: { Receipt_Type: -1 }, usual: { Receipt_Type: 1 } },
  partner: {
    label: '客户名称',
    placeholder: '选择客户',
    id: 'Receipt_Customer',
    nick: 'CustomerNick',
    async choose(record) {
      const customer = await choose('customer')
      const take = () => applyCustomer(record, customer!, 'Receipt', undefined, 'currency')
      return customer && { id: customer.F_Id, take }
    },
  },
  voucher: {
    ...voucher,
    paid: 'OrderReceiptTotal',
    more: {
      Order: 'CorrelationSalesOrderId',
      SalesOrderName: 'CorrelationSalesOrderName',
      StockBill: 'CorrelationStockBillId',
      StockBillName: 'CorrelationStockBillName',
    },
    fault: '不能同时选择不同客户的对账单对账单',
  },
  order: {
    id: 'SalesOrder_Id',
    name: 'SalesOrder_Name',
    type: 'SalesOrder_TypeNick',
    total: 'SalesOrder_OriTotalAmount',
    paid: 'SalesOrder_Receipt',
    digits: 'SalesOrder_DecimalDigits',
    currency: 'SalesOrder_Currency',
    rate: 'SalesOrder_ExRate',
    paidRate: 'Currency_ExRate',
    partner: ['SalesOrder_Customer', 'Customer_Nick'],
    links: ['Order', 'Invoice', 'Expense'],
    more: { SalesOrderName: '', StockBill: '', StockBillName: '' },
    fault: '不能同时选择不同客户的订单',
  },
  choose: {
    voucher: (partner) => choose('receivableVouchers', { partner }),
    order: (partner) => choose('receivableOrders', { partner }),
  },
  madeFrom: { voucher: 'receiptDataList', order: 'orderData' },
  symbol: '￥',
}

/** What a payment or a receipt says to `useDocumentPage`. */
export const writeOff = (side: WriteOffSide): DocumentOptions => ({
  kind: side.kind,
  lists: ['userListToSelectList', 'departmentList', 'currencyList', 'customerList', 'supplierList'],
  filesApart: side.filesApart,
  create: (query, found) => create(side, query, found),
  async loaded(record, _before, part) {
    // nobody agrees to it without seeing whom it is about; who can change it sees that he is missing
    await part('往来单位', findPartnerName(side, record), '').catch(() => '')
    return record
  },
  async check({ Details, ...record }) {
    if (!Details?.length) return `${side.words.pays}数据为空`
    try {
      // one that was deleted has no name
      const account = await findName('PayType', record[`${side.kind.prefix}_PayType`])
      return account ? undefined : `请选择${side.words.pays}账户`
    } catch (error) {
      return `${side.words.pays}账户读取失败，单据未保存：${failureText(error)}`
    }
  },
})

async function create(side: WriteOffSide, query: Query, found: Found): Promise<DocumentRecord> {
  const { prefix } = side.kind
  const own = {
    Name: '',
    Status: '',
    DateTime: today(),
    Deadline: getShijian(),
    PayType: '',
    Account: '',
    Department: '',
    Biller: currentUser().UserId ?? '',
    TaxRate: 0,
    ...Object.fromEntries(
      ['Total', 'OriTotal', 'SettlementPeriod', 'ActAmount', 'ActDate', 'ActNumber'].map((name) => [
        name,
        '',
      ]),
    ),
  }
  const made: DocumentRecord = {
    F_Id: '',
    ...prefixed(prefix, own),
    ...side.types.usual,
    ...side.type?.(query),
    ...(await ownCurrencyTerms(prefix)),
    [side.partner.id]: '',
    Remark: '',
    Details: [],
  }
  for (const from of ['voucher', 'order'] as const)
    await takeSources(side, made, from, found[side.madeFrom[from]] ?? [])
  return made
}

/**
 * Takes sources into a document, with the partner to whom all of them belong and his currency, and tells what speaks
 * against it: while the document has lines, it is about one partner.
 */
export async function takeSources(
  side: WriteOffSide,
  record: DocumentRecord,
  from: 'voucher' | 'order',
  rows: readonly Row[],
): Promise<string | undefined> {
  const source = side[from]
  const [first] = rows
  if (!first) return
  const [id, nick] = source.partner.map((field) => first[field])
  const lines = record.Details ?? []
  const present = record[side.partner.id]
  const other =
    id && id === present ? undefined : await findPartner((one) => (id ? one.id === id : one.nick === nick))
  const partner = id || other?.id || ''
  if (lines.length && present && partner !== present) return source.fault
  Object.assign(record, {
    [side.partner.id]: partner,
    [side.partner.nick]: nick,
    ...(partner !== present &&
      (await ownCurrencyTerms(side.kind.prefix, other?.currency ?? first[source.currency], true))),
    ...side.types[from === 'order' ? 'advance' : 'usual'],
    ...(!record.F_Id && { Create_Time: getShijian() }),
    Details: [...lines, ...newLines(side, source, rows, lines, await currenciesWith())],
  })
}

/** Customers can be owed money, too, and suppliers can owe it. */
const partnerLists = [
  { list: 'customerList', prefix: 'Customer', names: 'customerNames' },
  { list: 'supplierList', prefix: 'Supplier', names: 'supplierNames' },
] as const

interface Partner {
  id: unknown
  nick: unknown
  /** Missing where only his name is known. */
  currency?: unknown
}

const partners = (): Partner[] =>
  partnerLists.flatMap(({ list, prefix, names }) => [
    ...listed(list).map((row) => ({
      id: row.F_Id,
      nick: row[`${prefix}_Nick`],
      currency: row[`${prefix}_Currency`] ?? '',
    })),
    ...listed(names).map(({ value, label }) => ({ id: value, nick: label })),
  ])

/** Who pays suppliers needn't see the customers, nor the other way round. */
const readPartners = () =>
  Promise.all(
    partnerLists.map(async ({ list, names }) => {
      const isSeen = await ifPermitted(baseList(list), undefined)
      if (!isSeen) await ifPermitted(readAgain(names), undefined)
    }),
  )

async function findPartner(fits: (partner: Partner) => boolean) {
  await readPartners()
  // a colleague may have added him since
  if (!partners().some(fits))
    await Promise.all(partnerLists.map(({ list }) => ifPermitted(readAgain(list), undefined)))
  return partners().find(fits)
}

/** The name of a document's partner, once it is known. */
export const partnerName = ({ partner }: WriteOffSide, { [partner.id]: id, [partner.nick]: nick }: Row) =>
  String(nick || (partners().find((one) => one.id === id)?.nick ?? ''))

/** The name of the partner, for a list of what is only his: "" while there is none; rejects when nobody knows it. */
export async function findPartnerName(side: WriteOffSide, record: Row) {
  const { [side.partner.id]: id } = record
  const nick = partnerName(side, record) || (id && (await findPartner((one) => one.id === id))?.nick)
  if (id && !nick) throw '找不到往来单位'
  return String(nick ?? '')
}
