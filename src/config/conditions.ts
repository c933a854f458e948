import { table } from './conditionTable'
import { lookup, type ListKey, type PerTab } from './lookup'

/**
 * What a filter asks for: a text, a choice, days (`date` is a range, `datepicker` one), a switch, or a record picked on a
 * page of its own.
 */
export type ConditionType =
  | 'input'
  | 'radio'
  | 'date'
  | 'datepicker'
  | 'checkBox'
  | 'inputBiller'
  | 'inputCustomer'
  | 'inputDepartment'
  | 'inputDictionary'
  | 'inputEmployee'
  | 'inputExpress'
  | 'inputInBoundType'
  | 'inputInventory'
  | 'inputLevel'
  | 'inputMaterialType'
  | 'inputOutBoundType'
  | 'inputPlace'
  | 'inputProcess'
  | 'inputStation'
  | 'inputStationType'
  | 'inputSupplies'
  | 'inputWorkshop'

export type ConditionValue = string | number | boolean | null | string[]

interface ConditionOption {
  label: string
  value: ConditionValue
}

/** One filter of a list page. */
export interface SearchCondition {
  label: string
  type: ConditionType
  /** The server's name of the filter, and its identity in saved views and schemes. */
  fieldName: string
  placeholder?: string
  /** The choices of a radio. */
  array?: ConditionOption[]
  value?: ConditionValue
  /** The text shown for the value. */
  valueNick?: string | null
  /** The chip of a radio also tells what the page preset. */
  tellsPreset?: true
  /** Left out of the drawer, but still part of every search. */
  hidden?: boolean
  /** Each query scheme that is chosen sets it back to the page's own value, whatever the scheme has for it. */
  staysOwn?: true
  /** The field of a picked record that becomes the value, instead of its id. */
  isNick?: string
  /** The dictionary whose items are offered. */
  DictionaryText?: string
}

export type OptionRow = [label: string, value: ConditionValue]

/** A filter as the table writes it. Its placeholder is "搜索" and the label, unless it names another or "". */
export type ConditionRow = [
  label: string,
  fieldName: string,
  type: ConditionType,
  more?: Partial<Omit<SearchCondition, 'array'>> & { array?: OptionRow[] },
]

/** The filters of a list page: one list, or one for each tab. */
export const getConditions = (pageKey?: ListKey): PerTab<SearchCondition> => lookup(table, pageKey, condition)

/** Filters of a page that the table lacks, written as it writes them. */
export const conditionsOf = (...rows: ConditionRow[]): SearchCondition[] => rows.map(condition)

function condition([label, fieldName, type, { array, ...more } = {}]: ConditionRow): SearchCondition {
  return {
    label,
    type,
    fieldName,
    ...(type !== 'checkBox' && { placeholder: `搜索${label}` }),
    ...(array && { array: array.map(([label, value]) => ({ label, value })) }),
    ...more,
  }
}
