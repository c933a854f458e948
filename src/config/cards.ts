import { table } from './cardTable'
import { lookup, type PerTab } from './lookup'

/** A field, the fields that stand together (a quantity and its unit), or the difference of two. */
export type CardPosition = string | string[] | { from: string; minus: string }

/** How an entry of a card is drawn; one without a type isn't. */
export type CardFieldType =
  | 'title'
  | 'orderNumber'
  | 'date'
  | 'status'
  | 'input'
  | 'inputarr'
  | 'arr'
  | 'digits'
  | 'run'
  | 'attr'
  | 'icon'
  | 'title-status'
  | 'input-status'

/** One entry of a list page's card. */
export interface ListCardField {
  type?: CardFieldType
  /** The caption; of an `inputarr` one for each position. */
  label: string | string[]
  value: string | CardPosition[]
  /** Copy icons follow the values. */
  btn?: '复制'
  /** The field of the row that holds the decimals. */
  digitsFromField?: string
  /** The texts of empty positions. */
  default?: (string | number)[]
  /** The field of the row that holds the currency. */
  moneyIcon?: string
  labelColor?: string
  rateIcon?: '%'
  /** The field of the row that holds its attributes. */
  icon?: string
}

/** An entry as the table writes it. */
export type CardRow = [
  type: CardFieldType | '',
  label: ListCardField['label'],
  value: ListCardField['value'],
  more?: Omit<ListCardField, 'type' | 'label' | 'value'>,
]

/** The cards of a list page: one, or one for each tab. */
export const getListConfig = (pageKey: string): PerTab<ListCardField> => lookup(table, pageKey, entry)

const entry = ([type, label, value, more]: CardRow): ListCardField => ({
  ...(type && { type }),
  label,
  value,
  ...more,
})
