import { table } from './detailTable'
import { listOfTab, lookup } from './lookup'

type DetailFieldType =
  | 'title'
  | 'orderNumber'
  | 'date'
  | 'dateArr'
  | 'inputarr'
  | 'input'
  | 'inputarray'
  | 'digits'
  | 'store'
  | 'boolean'

/** One entry of the card of a document's line. */
export interface DetailLineField {
  type?: DetailFieldType
  label: string | string[]
  value: string | string[]
  /** The most decimals, or the field of the line that holds them. */
  digits?: string | number
  /** The field of the currency, whose symbol stands before each value. */
  moneyIcon?: string
  /** The field whose text follows the values. */
  unit?: string
  /** Stands between two values. */
  separator?: string
  /** Follows the last value. */
  rateIcon?: string
  /** Stands in place of a missing last value. */
  empty?: string
  /** A field that isn't shown, nor is its unit behind it, where the line doesn't have it. */
  ifKnown?: string
  /** The field that holds the line's attributes. */
  icon?: string
  btn?: '复制'
  light?: true
  color?: string
  /** The field that holds a run state. */
  status?: string
}

/** An entry as the table writes it. */
export type DetailRow = [
  type: DetailFieldType | '',
  label: DetailLineField['label'],
  value: DetailLineField['value'],
  more?: Omit<DetailLineField, 'type' | 'label' | 'value'>,
]

export type DetailKey = keyof typeof table

/** The entries of a kind of document line, in the order in which they are drawn. */
export const getDetail = (pageKey?: DetailKey): DetailLineField[] =>
  listOfTab(lookup(table, pageKey, entry), 0)

const entry = ([type, label, value, more]: DetailRow): DetailLineField => ({
  ...(type && { type }),
  label,
  value,
  ...more,
})

/** How the card of a line is drawn. */
export interface DetailLook {
  /** Captions with their values below, instead of lines of captions and values. */
  grid?: true
  /** The entries whose captions stay without a value: all, all but places and batches, or quantities alone. */
  keep?: 'all' | 'not store' | 'digits'
  plainNumbers?: true
  /** Numbers that came as text are written like numbers, too. */
  textNumbers?: true
}

const grid: DetailLook = { grid: true }
const purchase: DetailLook = { keep: 'all', plainNumbers: true }
const finance: DetailLook = { keep: 'not store', textNumbers: true }

const looks: Record<DetailKey, DetailLook> = {
  'sales/manage/detail': grid,
  'sales/quotation/detail': grid,
  'sales/issuePlan/detail': grid,
  'purchase/receivePlan/detail': grid,
  'sales/manage/outstore': grid,
  'sales/manage/outstore/back': grid,
  'sales/manage/outstore/creat': grid,
  'sales/orderreport/detail': grid,
  'purchase/orderreport/detail': purchase,
  'purchase/manage/detail': purchase,
  'purchase/apply/detail': purchase,
  'purchase/manage/instore/creat': purchase,
  'purchase/manage/instore': purchase,
  'manufacture/manage/detail': {},
  'manufacture/manage/productIn/detail': {},
  'inventory/materialOut/materialrequisition': { keep: 'digits' },
  'flowcenter/newwork/list': {},
  'finance/expenses/detail': finance,
  'finance/receipt/detail': finance,
}
export const getDetailLook = (pageKey?: DetailKey): DetailLook => (pageKey ? looks[pageKey] : {})
