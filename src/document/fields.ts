import { tellFailure } from '@/api/tellFailure'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { usePage } from '@/host'
import type { LineKind } from '@/lines/lineKind'
import { repriceLines } from '@/lines/repriceLines'
import { choose } from '@/selection/pick'
import { store } from '@/store'
import { applyCustomer } from './applyCustomer'
import type { useDocumentPage } from './useDocumentPage'

// Fields of a document's head from which the prices of its lines follow. For setup().

type Document = ReturnType<typeof useDocumentPage>

/** The customer, who brings his terms with him. */
export function customerField(doc: Document, lines?: LineKind): FieldItem {
  const { prefix } = doc.kind
  const tell = tellFailure(usePage())
  return {
    label: '客户名称',
    fieldName: `${prefix}_Customer`,
    required: true,
    placeholder: '选择客户',
    type: 'choose',
    text: ({ CustomerNick }) => String(CustomerNick ?? ''),
    async choose(record) {
      const customer = await choose('customer')
      if (customer) await doc.settle(applyCustomer(record, customer, prefix, lines)).catch(tell)
      return undefined
    },
  }
}

/** The currency with its rate. Where the document can't be changed it is only looked at, and no price follows. */
export function currencyField(doc: Document, lines: LineKind): FieldItem {
  const { prefix } = doc.kind
  const entry = (id: unknown) => store.currencyList.find(({ value }) => value === id)
  return {
    label: '币别',
    fieldName: `${prefix}_Currency`,
    type: 'select',
    always: true,
    options: () => store.currencyList,
    text({ [`${prefix}_Currency`]: id, [`${prefix}_ExRate`]: rate }) {
      const { label } = entry(id) ?? {}
      return label && rate ? `${label} (${rate})` : label
    },
    follow(id, record) {
      const { label, ExRate } = entry(id)!
      const terms = { [`${prefix}_Currency`]: id, CurrencyNick: label, [`${prefix}_ExRate`]: ExRate }
      return doc.editable ? { ...terms, Details: repriceLines(lines, record, terms) } : terms
    },
  }
}
