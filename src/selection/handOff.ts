import { storage } from '@/platform'
import { cache, write } from '@/session/cache'
import { changeVuex, store, type FieldName } from '@/store'
import { initialFields } from '@/store/fields'
import type { Row } from '@/utils/records'
import { isJsonStr } from '@/utils/text'

interface Key<T> {
  /** Stored as JSON text. */
  text?: true
  /** Stays until it is written again, for the account book that it was written in. */
  stays?: true
  /** The shared field in which it lies instead of the storage; it goes back to its first value. */
  field?: FieldName
  type?: T
}
// a key without a type of its own holds a record, whatever the table below would allow
const plain = <T = Row>(): Key<NoInfer<T>> => ({})
const text = <T = Row>(): Key<NoInfer<T>> => ({ text: true })
const staying = <T = Row>(): Key<NoInfer<T>> => ({ stays: true })
const shared = <T = Row>(field: FieldName): Key<NoInfer<T>> => ({ field })

/** What a page finds that opens with more than its address can say. */
const keys = {
  /** The document is one that a message names: those come from all companies of the user. */
  fromMessage: plain<boolean>(),
  /** One order; or, in `arr`, the rows from which a bill is built. */
  dingdan: text<Row & { arr?: Row[] }>(),
  /** 2: the bill is a return. */
  current: plain<number>(),
  invoice: text<{ arr: Row[] }>(),
  receipt: text<{ arr: Row[] }>(),
  unInvoiceList: text<Row[]>(),
  orderData: text<Row[]>(),
  /** Whose balance a report is to explain, by the filters of the one before. */
  reportFilter: shared<Row>('editData'),
  receiptDataList: shared<Row[]>('receiptDataList'),
  payDataList: shared<Row[]>('payDataList'),
  orderPayDataList: shared<Row[]>('orderPayDataList'),
  InspectionList: shared<Row[]>('InspectionList'),
  chooseOutSourceInList: shared<Row[]>('chooseOutSourceInList'),
  noticeData: plain<Row[]>(),
  quotationData: plain<Row[]>(),
  QuoteOrder: plain(),
  applyOrder: plain<Row[]>(),
  manageOrder: text(),
  reqData: plain<Row[]>(),
  outData: plain<Row[]>(),
  chooseOutStoreIssueList: shared<Row[]>('chooseOutStoreIssueList'),
  productInStock: text<Row[]>(),
  productOutStock: text<Row[]>(),
  /** The lines that the calling bill has already. */
  filterArr: plain<Row[]>(),
  checkSelfData: plain(),
  scanAssignData: staying(),
  scanSaleData: staying(),
  /** A drawing or another file, or its link to a material. */
  imgData: plain(),
  materialclassification: plain(),
  employeeList: { text: true, stays: true } as Key<Row[]>,
  printData: staying(),
  /** The row of a master record, for the page that shows or changes it. */
  shuju: text(),
  selectPeriod: plain(),
  selectFeeType: plain(),
  transportData: shared('transportData'),
  /** An entry of the customer below, not a copy. */
  chooseCustomer: shared('chooseCustomer'),
  /** The opportunity whose page is open, also for the pages of its follow-ups. */
  opportunityDetail: { field: 'opportunityDetail', stays: true } as Key<Row>,
  clueDetail: shared('clueDetail'),
  crmProjectDetail: shared('crmProjectDetail'),
} satisfies Record<string, Key<unknown>>

export type HandOff = keyof typeof keys
export type HandedOver<K extends HandOff> = (typeof keys)[K] extends Key<infer T> ? T : never

const book = () => cache.get('userInfo')?.UserBook ?? ''

/** For the page that opens another one, just before. */
export function handOver<K extends HandOff>(key: K, value: HandedOver<K>) {
  const { text, field, stays } = keys[key] as Key<unknown>
  if (field) return changeVuex({ name: field, data: value as never })
  // where a full storage takes no new value, the page must not find an older one
  storage.remove(key)
  write(key, text ? JSON.stringify(value) : value)
  if (stays) write(`${key}Book`, book())
}

/** For the page that was opened, once: what was handed over, and it is gone from where it lay. */
export function takeHandOff<K extends HandOff>(key: K): HandedOver<K> | undefined {
  const { stays, field } = keys[key] as Key<unknown>
  const value = field ? store[field] : storage.get(key)
  if (stays) {
    if (!field && storage.get(`${key}Book`) !== book()) return undefined
  } else if (field) changeVuex({ name: field, data: initialFields()[field] as never })
  else storage.remove(key)
  if (value === '' || (field && !Object.keys(value ?? {}).length)) return undefined
  return isJsonStr(value) ? JSON.parse(value) : value
}
