import { table } from './detailTable'
import { listOfTab, lookup } from './lookup'

export type DetailFieldType =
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
  /** The field of the line that holds the decimals. */
  digits?: string
  /** The field whose text follows the values. */
  unit?: string
  /** Stands between two values. */
  separator?: string
  /** Follows the last value. */
  rateIcon?: string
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

/** The entries of a kind of document line, in the order in which they are drawn. */
export const getDetail = (pageKey = ''): DetailLineField[] => listOfTab(lookup(table, pageKey, entry), 0)

const entry = ([type, label, value, more]: DetailRow): DetailLineField => ({
  ...(type && { type }),
  label,
  value,
  ...more,
})
