import { isBlank, type ChoiceForm } from '@/component/data-select/choice'
import type { FieldItem } from '@/component/field-row/fieldItem'
import type { Row } from '@/utils/records'

/** One field of a form: its label, its kind and its checks. */
export interface DataFormItem {
  label?: string
  fieldName: string
  /**
   * How it is drawn and edited, whatever the case; a text when missing. "text", "textarea", "number", "switch",
   * "date", "datetime" (the last two only while there is a value), "units" (a number with its unit), "select",
   * "cascader", "materialtype", "materialfamily", "department", "employee", "operator", "storehouse", "stockplace",
   * "disable" (a batch number), "disabletext" (only shown). Any other kind shows its label alone.
   */
  type?: string
  /** A "datetime" has its row while it is empty, too. */
  evenEmpty?: true
  /** Has no row, and nothing of it is checked. */
  hidden?: boolean
  required?: boolean
  /** Says that a required value is missing. */
  errorMessage?: string
  /** What is wrong with a value that is there. */
  rules?: readonly ((value: unknown, record: Row) => string | undefined)[]
  inputProps?: ChoiceForm & {
    placeholder?: string
    /** Most decimals; "disabletext" shows exactly so many. */
    digits?: number
    /** For "number": a typed 0 is a value. */
    keepZero?: boolean
    disabled?: boolean
    readOnly?: boolean
    /** For "select": there is always a choice, and the empty entry changes nothing. */
    keeps?: boolean
    /** For "units": the "select" in which the unit is chosen. */
    canChange?: DataFormItem
  }
  /** Called with the new value, once it stands in the record. */
  inputEvents?: { input?: Handler; change?: Handler; select?: Handler }
  options?: FieldItem['options']
  /** For "select": reads the options, as that of a `FieldItem` does. */
  load?: FieldItem['load']
  /** Further fields that a choice fills, each with one of its own: { Stock_Id: 'StockId' }; or what it makes of them. */
  answer?: Readonly<Record<string, string>> | ((choice: Row, record: Row) => Row)
  /** For "units": the units, and the field that holds the id of the present one. */
  mapData?: readonly { Id?: string; Nick?: string }[]
  units?: string
  /** For "storehouse": the field that holds the stock. */
  number?: string
  /** The form's slots that replace the label or the input. */
  labelSlot?: string
  inputSlot?: string
}
type Handler = (value: unknown) => void

export const kindOf = ({ type }: DataFormItem) => type?.toLowerCase() || 'text'
const isTyped = (item: DataFormItem) => ['text', 'textarea'].includes(kindOf(item))

/** What is wrong with a field of a record. 0 is a value; a field without one is only wrong when it is required. */
export function faultOf(item: DataFormItem, record: Row): string | undefined {
  const value = record[item.fieldName]
  if (!isBlank(value))
    return item.rules?.reduce<string | undefined>((fault, rule) => fault ?? rule(value, record), undefined)
  if (item.required) return item.errorMessage ?? `请${isTyped(item) ? '输入' : '选择'}${item.label ?? ''}`
}
