import { yuan } from '@/api/currencies'
import { baseList } from '@/api/lists'
import { tellFailure } from '@/api/tellFailure'
import { chosenOption } from '@/component/data-select/choice'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { usePage } from '@/host'
import type { LineKind } from '@/lines/lineKind'
import { repriceLines } from '@/lines/repriceLines'
import { choose } from '@/selection/pick'
import { applyCustomer } from './applyCustomer'
import { applySupplier } from './applySupplier'
import { currencyTerms, type Takes } from './currencyTerms'
import { storedPrices } from './storedPrices'
import type { useDocumentPage } from './useDocumentPage'

// Fields of a document's head from which the prices of its lines follow. For setup().

type Document = ReturnType<typeof useDocumentPage>

/** Asked before a chosen partner is taken: nothing changes without a yes. */
export type IsMeant = (partner: { id: string; nick: string }) => Promise<boolean>

/** The customer, who brings his terms with him. */
export function customerField(
  doc: Document,
  lines?: LineKind,
  takes?: Exclude<Takes, 'period'>,
  isMeant?: IsMeant,
): FieldItem {
  const { prefix } = doc.kind
  const settle = settling(doc)
  return {
    label: '客户名称',
    fieldName: `${prefix}_Customer`,
    required: true,
    placeholder: '选择客户',
    type: 'choose',
    text: ({ CustomerNick }) => String(CustomerNick ?? ''),
    async choose(record) {
      const customer = await choose('customer')
      if (customer && (await isMeant?.({ id: customer.F_Id, nick: customer.Customer_Nick })) === false) return
      return settle(customer && applyCustomer(record, customer, prefix, lines, takes))
    },
  }
}

/** The supplier with his currency, and what else the document takes of him. */
export function supplierField(doc: Document, lines?: LineKind, takes?: Takes, isMeant?: IsMeant): FieldItem {
  const { prefix } = doc.kind
  const settle = settling(doc)
  return {
    label: '供应商',
    fieldName: `${prefix}_Supplier`,
    required: true,
    placeholder: '选择供应商',
    type: 'choose',
    text: ({ SupplierNick }) => String(SupplierNick ?? ''),
    async choose(record) {
      const supplier = await choose('supplier')
      if (supplier && (await isMeant?.({ id: supplier.rowId, nick: supplier.Nick })) === false) return
      return settle(supplier && applySupplier(record, supplier, prefix, lines, takes))
    },
  }
}

/** Lets the document wait for what a partner brings, and tells why he wasn't taken. */
function settling(doc: Document) {
  const tell = tellFailure(usePage())
  return async (terms?: Promise<void>) => {
    if (terms) await doc.settle(terms).catch(tell)
    return undefined
  }
}

/**
 * The currency with its rate, which the prices of the lines follow.
 * `keepsDigits`: the document counts in the decimals of the base currency.
 */
export function currencyField(doc: Document, lines: LineKind, keepsDigits?: boolean): FieldItem {
  const { prefix } = doc.kind
  const currencies = baseList('currencyList')
  const entry = (id: unknown) => chosenOption(currencies.value, id)
  return {
    label: '币别',
    fieldName: `${prefix}_Currency`,
    type: 'select',
    placeholder: '请选择',
    options: () => currencies.value,
    load: currencies.load,
    text({ [`${prefix}_Currency`]: id, [`${prefix}_ExRate`]: rate, CurrencyNick }) {
      // not every user may see the list
      const label = entry(id)?.label ?? (id === yuan.value ? yuan.label : String(CurrencyNick ?? ''))
      return label && rate ? `${label} (${rate})` : label
    },
    async follow(id, record) {
      const terms = currencyTerms(prefix, entry(id), keepsDigits)
      const Details = await storedPrices(lines, record, terms)
      return !!Details && { ...terms, Details: repriceLines(lines, { ...record, Details }, terms) }
    },
  }
}
