import { table } from './cardTable'
import { lookup, type ListKey, type PerTab } from './lookup'

/** A field, the fields that stand together (a quantity and its unit), or the difference of two. */
export type CardPosition = string | string[] | { from: string; minus: string }

/** How an entry of a card is drawn; one without a type isn't. */
type CardFieldType =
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
  /** The field of the row that holds the currency. Of several each is for one position, and the last for the rest. */
  moneyIcon?: string | string[]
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
export const getListConfig = (pageKey?: ListKey): PerTab<ListCardField> => lookup(table, pageKey, entry)

const entry = ([type, label, value, more]: CardRow): ListCardField => ({
  ...(type && { type }),
  label,
  value,
  ...more,
})

/** How the cards of a page differ from the plain form: a head line with the state, then the entries in order. */
export interface CardLook {
  /** Drawn by the type of the entries: number, title, date, then the captions with their values below. */
  typed?: true
  /** Where the state stands, if not behind the first line: behind the date, or where the table has it. */
  status?: 'date' | 'place'
  /** What stands before the first line (or before the date of a typed card): its caption; nothing. */
  caption?: true
  /** No head line: the title is one of the lines. */
  noHead?: true
  /** Positions show their texts as they come, dates without a time. */
  plain?: true
  /** The entries that keep their caption without a value. */
  keep?: CardFieldType[]
  skip?: CardFieldType
  /** Own colours and texts of states, by code. */
  colors?: Record<string, string>
  texts?: Record<string, string>
  /** The field that says whether the row is closed, which follows the state. */
  closed?: string
  /** How much of a purchased line has come in follows the state. */
  stockIn?: true
}

const looks: Partial<Record<ListKey, CardLook>> = {
  'sales/manage/list': { typed: true, status: 'date', caption: true },
  'manufacture/processreportbatch/list': { typed: true },
  'finance/receipt/list': { colors: { 10000: '#89c389' } },
  'finance/payment/list': { keep: ['inputarr', 'input'], colors: { 10000: '#89c389' } },
  'finance/receipt/salelist': { status: 'place' },
  'purchase/manage/list': { plain: true, keep: ['inputarr', 'date'], skip: 'arr', stockIn: true },
  'purchase/apply/list': {
    caption: true,
    status: 'place',
    closed: 'PurchaseApplyEntryIsClosed',
    plain: true,
    keep: ['inputarr', 'date'],
    skip: 'arr',
    stockIn: true,
  },
  'cloud/warehouse/list': { status: 'place', plain: true, keep: ['inputarr', 'date'], skip: 'arr' },
  'manufacture/productionorderreport/list': {
    caption: true,
    status: 'place',
    plain: true,
    keep: ['inputarr'],
    skip: 'arr',
  },
  'flowcenter/mywork': {
    noHead: true,
    status: 'place',
    plain: true,
    keep: ['inputarr', 'title', 'input', 'date'],
    colors: { 11300: '#010714', 11400: '#86bf86' },
    texts: { 11300: '已退回' },
  },
}
export const getCardLook = (pageKey?: ListKey): CardLook => (pageKey && looks[pageKey]) ?? {}
