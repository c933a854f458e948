import { baseList, dictionary } from '@/api/lists'
import Tool from '@/common/tool'
import { customerTerms } from '@/document/applyCustomer'
import { gapIn } from '@/document/gaps'
import { kinds } from '@/document/kinds'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import { attachUnits } from '@/lines/attachUnits'
import { salesOrder as line } from '@/lines/kinds/salesOrder'
import { handOver, takeHandOff } from '@/selection/handOff'
import { today } from '@/utils/dates'
import type { Row } from '@/utils/records'

/** What a sales order says to `useDocumentPage`. */
export const salesOrder: DocumentOptions = {
  kind: kinds.salesOrder,
  lists: ['userListToSelectList', 'departmentList', 'currencyList'],
  create,
  loaded: async (record) => ({
    ...record,
    SalesOrder_DateTime: record.SalesOrder_DateTime || String(record.Create_Time ?? '').slice(0, 10),
    Details: await attachUnits(line, record.Details ?? []),
  }),
  check: (record) =>
    gapIn(record, { SalesOrder_Customer: '请选择客户', SalesOrder_Employee: '请选择业务员' }, line),
  more: {
    print: {
      shown: ({ SalesOrder_Status }) => String(SalesOrder_Status) === '11500',
      run: ({ F_Id = '' }) =>
        Tool.toPage('/pagesA/select/selectprint/selectprint', {
          type: 'SalesOrder',
          id: F_Id,
          curBookName: Tool.getUserInfo()?.UserBook ?? '',
        }),
    },
  },
}

async function create(): Promise<DocumentRecord> {
  const [type, payment] = await Promise.all(['PSISalesOrder_Type', 'PSIFinance_Payment'].map(firstEntry))
  const { UserId = '', UserNick = '' } = Tool.getUserInfo() ?? {}
  const order = {
    F_Id: '',
    SalesOrder_Name: '',
    SalesOrder_DateTime: today(),
    SalesOrder_Customer: '',
    CustomerNick: '',
    SalesOrder_Employee: UserId,
    SalesOrder_Biller: UserId,
    BillderUserNick: UserNick,
    SalesOrder_Department: '',
    SalesOrder_Currency: '55C21484-9E61-4EB8-8496-3137C249130B',
    SalesOrder_ExRate: 1,
    SalesOrder_DecimalDigits: 2,
    SalesOrder_TaxRate: 0,
    SalesOrder_Type: type ?? '3B8D6654-1475-4A4B-B6FE-DE5B25E73AE3',
    SalesOrder_Payment: '',
    SalesOrder_SettlementPeriod: '',
    SalesOrder_Delivery: '',
    SalesOrder_Cycle: '',
    SalesOrder_TotalAmount: 0,
    SalesOrder_OriTotalAmount: 0,
    SalesOrder_Receipt: 0,
    Remark: '',
    ...Object.fromEntries([1, 2, 3, 4, 5].map((n) => [`SalesOrder_Ext${n}`, ''])),
    Attachment: [],
    Details: [],
    ...(await fromQuotation()),
  }
  return { ...order, SalesOrder_Payment: order.SalesOrder_Payment || payment || '' }
}

/** A new document can do without it. */
const firstEntry = (name: string) =>
  dictionary(name).then(
    ([first]) => first?.value,
    () => undefined,
  )

/** The lines of a quotation with its customer and currency, in which they are priced already. */
async function fromQuotation(): Promise<Row> {
  const quoted = takeHandOff('quotationData')
  if (!quoted?.length) return {}
  try {
    const [lines, customers, currencies] = await Promise.all([
      attachUnits(line, quoted),
      baseList('customerList'),
      baseList('currencyList'),
    ])
    const { QuoteOrderCustomerId, QuoteOrderCustomerNick, QuoteOrderCurrency } = quoted[0]!
    const customer = customers.find(({ F_Id }) => F_Id === QuoteOrderCustomerId)
    const currency = currencies.find(({ value }) => value === QuoteOrderCurrency)
    return {
      SalesOrder_Customer: QuoteOrderCustomerId,
      CustomerNick: QuoteOrderCustomerNick,
      ...(customer && customerTerms(customer, 'SalesOrder')),
      ...(currency && {
        SalesOrder_Currency: currency.value,
        CurrencyNick: currency.label,
        SalesOrder_ExRate: currency.ExRate,
      }),
      Details: lines.map((line) => ({ ...line, F_Id: '' })),
    }
  } catch (error) {
    // the next try finds them again
    handOver('quotationData', quoted)
    throw error
  }
}
