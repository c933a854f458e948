/*
 * Tells the document page how a sales order is created, loaded, checked, sent and printed. A new
 * order starts from the common sales header and, if quotations were handed over, takes customer,
 * terms and currency from them. Their lines pass through several steps in a fixed order: they are
 * filled from the stored quotation and renamed, get units, then main quantities, and at last
 * prices for the planned quantity in the order's currency. The header's currency must be settled
 * before the lines are priced, because each line is compared with it.
 */
import { currenciesWith } from '@/api/currencies'
import { dictionary, findListed } from '@/api/lists'
import Tool from '@/common/tool'
import { customerTerms } from '@/document/applyCustomer'
import { gapIn } from '@/document/gaps'
import { kinds } from '@/document/kinds'
import type { Found } from '@/document/openDocument'
import { storedLines } from '@/document/storedLines'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import type { Query } from '@/host'
import { attachUnits } from '@/lines/attachUnits'
import { attributeValues } from '@/lines/attributes'
import { quotation as quotedLine } from '@/lines/kinds/quotation'
import { salesOrder as line } from '@/lines/kinds/salesOrder'
import { unitFields } from '@/lines/lineKind'
import { linePrice } from '@/lines/linePrice'
import { filled, ownFields, renameRow } from '@/lines/renameRow'
import { repriceLines, taxRuleKnown } from '@/lines/repriceLines'
import { placedQuantities } from '@/lines/stockLine'
import { inNamedUnit, withMainQuantity } from '@/lines/unitValues'
import { orderInCents } from '@/lines/wholeCents'
import { currentUser } from '@/session/currentUser'
import type { Currency } from '@/store'
import { readNumber } from '@/utils/numbers'
import { partOf } from '@/utils/places'
import type { Row } from '@/utils/records'
import { salesHeader, storedSales } from './salesHeader'

const names = unitFields(line)

/** What a sales order says to `useDocumentPage`. */
export const salesOrder: DocumentOptions = {
  kind: kinds.salesOrder,
  lists: ['userListToSelectList', 'departmentList', 'currencyList'],
  create,
  // A stored order without a date shows the first ten characters of its creation time.
  loaded: (record, _before, part) => storedSales(record, line, part),
  line,
  check: (record) =>
    gapIn(record, { SalesOrder_Customer: '请选择客户', SalesOrder_Employee: '请选择业务员' }),
  // Sums are rounded only in what is sent; the unit price goes out with all its decimals.
  body: (record) => orderInCents(line, record),
  more: {
    print: {
      // Compared as text, so the status may come as a number or as a string.
      shown: ({ SalesOrder_Status }) => String(SalesOrder_Status) === '11500',
      run: ({ F_Id = '' }) =>
        Tool.toPage('/pagesA/select/selectprint/selectprint', {
          type: 'SalesOrder',
          id: F_Id,
          curBookName: currentUser().UserBook ?? '',
        }),
    },
  },
}

async function create(_query: Query, { quotationData }: Found): Promise<DocumentRecord> {
  // Both lists are asked for at once. Neither can make the creation fail, as `firstEntry` turns a
  // failure into undefined.
  const [type, payment] = await Promise.all(['PSISalesOrder_Type', 'PSIFinance_Payment'].map(firstEntry))
  const order = await fromQuotation(salesHeader(line.header), quotationData)
  // The two defaults work in opposite ways: the first listed type replaces that of the header,
  // while the first listed payment only fills an empty one, so that terms found on the way here
  // stay.
  return {
    ...order,
    SalesOrder_Type: type ?? order.SalesOrder_Type,
    SalesOrder_Payment: order.SalesOrder_Payment || payment || '',
  }
}

/** A new document can do without it. */
const firstEntry = (name: string) =>
  dictionary(name).then(
    ([first]) => first?.value,
    () => undefined,
  )

/**
 * With the customer, the currency and the lines of quotations, if some were handed over. The address and the salesman are
 * those of the first one, or else the customer's.
 */
async function fromQuotation(order: DocumentRecord, quoted?: readonly Row[]): Promise<DocumentRecord> {
  // Only a missing hand-over ends here; the header then keeps its defaults.
  if (!quoted) return order
  const { QuoteOrderCustomerId, QuoteOrderCustomerNick, QuoteOrderCurrency } = quoted[0] ?? {}
  // Not awaited yet: the promise is used twice below, for the first quotation's header and for the
  // fields that the rows leave out. Its results stand in the order of `quoted`, which the index in
  // `wholeLine(row, stored[i]!.line)` relies on.
  const quotations = storedLines(kinds.quotation, quoted, 'SalesOrderEntry_QuoteOrderEntry')
  // The last promise gives nothing that is used here. It is waited for because `orderedLines`
  // reprices without waiting for anything. A single failure among the five rejects the whole
  // creation.
  const [[first], lines, customer, currencies] = await Promise.all([
    quotations,
    quotations.then((stored) =>
      attachUnits(
        line,
        quoted.map((row, i) => wholeLine(row, stored[i]!.line)),
      ),
    ),
    findListed('customerList', ({ F_Id }) => F_Id === QuoteOrderCustomerId),
    currenciesWith(...quoted.map((row) => row.QuoteOrderCurrency)),
    taxRuleKnown(line),
  ])
  const { QuoteOrder_Delivery, QuoteOrder_Employee } = first?.document ?? {}
  // If the currency isn't listed, the order stays in the base currency at the rate of 1 that its
  // header began with.
  const currency = currencies.find(({ value }) => value === QuoteOrderCurrency)
  // Later spreads win: the customer's terms replace the header's defaults, and the quotation's
  // delivery and employee replace the customer's, but only where they aren't empty. The currency
  // comes last, so a known one of the quotation decides.
  const terms = {
    ...order,
    SalesOrder_Customer: QuoteOrderCustomerId,
    CustomerNick: QuoteOrderCustomerNick,
    ...(customer && customerTerms(customer, line.header)),
    ...(!!QuoteOrder_Delivery && { SalesOrder_Delivery: QuoteOrder_Delivery }),
    ...(!!QuoteOrder_Employee && { SalesOrder_Employee: QuoteOrder_Employee }),
    ...(currency && {
      SalesOrder_Currency: currency.value,
      CurrencyNick: currency.label,
      SalesOrder_ExRate: currency.ExRate,
    }),
  }
  return { ...terms, Details: orderedLines(await Promise.all(lines.map(inUnits)), terms, currencies) }
}

const inUnits = (row: Row) =>
  withMainQuantity(inNamedUnit(row, names), names, attributeValues(row, line.prefix))

/** A quoted line with what its row leaves out. How much of it is planned the row alone tells. */
const wholeLine = (row: Row, stored?: Row): Row => ({
  ...renameRow(filled(row, stored), quotedLine.prefix, line.prefix),
  SalesOrderEntry_Quantity: row.SalesOrderEntry_Quantity,
  SalesOrderEntry_MQuantity: row.SalesOrderEntry_MQuantity,
})

/**
 * Quoted lines as an order takes them: at the quoted prices, with amounts for the planned quantity and the order's
 * rate. What was quoted in another currency is converted.
 */
export function orderedLines(quoted: readonly Row[], order: Row, currencies: readonly Currency[]): Row[] {
  const { SalesOrder_Currency, SalesOrder_ExRate: rate } = order
  const quantity = `${line.prefix}_Quantity`
  return quoted.map((row) => {
    const own = ownFields(row, line.prefix)
    // Asked for each row, since only the first quotation gave the order its currency; the others
    // may have been written in another one.
    const isOther = row.QuoteOrderCurrency !== SalesOrder_Currency
    // for a line that doesn't tell the rate at which it was quoted
    const SalesOrder_ExRate = currencies.find(({ value }) => value === row.QuoteOrderCurrency)?.ExRate
    // The line is passed as the only one of a small document at the old rate, and comes back
    // priced for the order. A line already in the order's currency is left untouched.
    const [priced] = isOther ? repriceLines(line, { SalesOrder_ExRate, Details: [own] }, order) : [own]
    // that of all that was quoted
    const total = { [`${line.prefix}_Total`]: 0 }
    const [planned, main] = [own.SalesOrderEntry_Quantity, own.SalesOrderEntry_MQuantity].map(readNumber)
    const places = partOf((own.PlaceDetails ?? []) as Row[], planned!, main!)
    // The spreads must keep this order: amounts from `linePrice` replace those that came with the
    // quoted line. Places get the ratio of planned to main quantity, so 10 boxes of 120 pieces
    // give 10 / 120; a planned quantity of 0 gives 0 or NaN, and the ratio falls back to 1. The id
    // is emptied, as the line is a new one of the order and not that of the quotation.
    return {
      ...priced,
      ...linePrice({ ...priced, ...total }, quantity, priced![quantity], { ...line, rate }),
      SalesOrderEntry_Currency: SalesOrder_Currency,
      SalesOrderEntry_ExRate: rate,
      PlaceDetails: placedQuantities(places, planned!, planned! / main! || 1),
      F_Id: '',
    }
  })
}
