import type { ConditionType, ConditionValue, SearchCondition } from '@/config/conditions'
import { store } from '@/store'
import type { Row } from '@/utils/records'
import type { Picked } from '../pick'
import { savedView } from './views'

/** A filter as the search box hands it back. Whoever keeps it must keep all of it. */
export interface Filter extends SearchCondition {
  /** What the page gave it at first: a hidden filter goes back to it when all are emptied. */
  preset?: Pick<SearchCondition, 'value' | 'valueNick'>
  /** The range is one that the user has chosen: it stays as it is, also when it is that of the preset. */
  isChosen?: true
  /** The place from the user's saved field view. */
  sort?: number
  /** The shared list that has the text of the value, for values that came without one. */
  textFrom?: keyof typeof texts
}

/** What goes into a list's request: the value of every filter, also of hidden and of empty ones. */
export type FilterValues = Record<string, ConditionValue | undefined>

export const valuesOf = (filters: readonly Filter[]): FilterValues =>
  Object.fromEntries(filters.map(({ fieldName, value }) => [fieldName, value]))

/** The page's filters in the user's order, with the values that the box works with. */
export function arrange(conditions: readonly Filter[], pageName: string): Filter[] {
  const saved = fieldView(pageName)
  return conditions
    .map((condition) => ({ ...normal(condition), sort: saved[condition.fieldName]?.sort ?? 0 }))
    .sort((a, b) => a.sort - b.sort)
}

/**
 * Which filters the drawer leaves out. One that the table hides stays hidden whatever the user saved, or has confirmed
 * and is still being saved.
 */
export function hiddenFields(
  conditions: readonly Filter[],
  pageName: string,
  confirmed: Record<string, boolean> = {},
): Record<string, boolean> {
  const saved = fieldView(pageName)
  return Object.fromEntries(
    conditions.map(({ fieldName, hidden }) => [
      fieldName,
      !!(hidden || (confirmed[fieldName] ?? saved[fieldName]?.hidden)),
    ]),
  )
}

export const fieldViewOf = (pageName: string) => `SearchSortAndVisible-${pageName}`
function fieldView(pageName: string): Record<string, Filter | undefined> {
  const saved = savedView<Filter[]>(fieldViewOf(pageName))
  return Array.isArray(saved) ? Object.fromEntries(saved.map((filter) => [filter.fieldName, filter])) : {}
}

function normal(condition: Filter): Filter {
  const { type, value, valueNick } = condition
  const kept =
    type === 'date'
      ? normalRange(condition)
      : type === 'radio' && (value === '' || value === undefined)
        ? null
        : value
  return { ...condition, value: kept, preset: condition.preset ?? { value: kept, valueNick } }
}

/** A range that was emptied is an empty one, and is sent; one that nobody has touched is none. */
const normalRange = ({ value, preset }: Filter) =>
  rangeOf(value).length || (preset && value) ? rangeOf(value) : undefined

/** A range as two days, without a time; empty for none. */
export const rangeOf = (value: unknown): string[] =>
  Array.isArray(value) && value[0] ? value.map((date) => String(date).slice(0, 10)) : []

/** The filter without a value, as a filter of its type has none. */
export const emptied = (filter: Filter, none: '' | null = ''): Filter => ({
  ...filter,
  value: filter.type === 'date' ? [] : none,
  valueNick: filter.valueNick === undefined ? undefined : none,
  textFrom: undefined,
})

/** What a choice on a selection page makes of a filter. Some filters go by the record's name, not by its id. */
export const pickedValue = (
  { choice, value, text }: Extract<Picked, { outcome: 'chosen' }>,
  { isNick }: Filter,
): Partial<Filter> => ({
  value: (isNick ? choice[isNick] : value) as ConditionValue,
  valueNick: text,
  textFrom: undefined,
})

/** "All" and "no" are no value. */
export const isSet = ({ value }: Filter) => (Array.isArray(value) ? value.length > 0 : !!value)

/** A number equals its text, an unset value null; lists are equal by what they hold. */
export const same = (a: unknown, b: unknown) => String(a ?? null) === String(b ?? null)

/** Shared lists by the fields of their ids and texts. */
const texts = {
  workshopList: ['value', 'label'],
  processList: ['value', 'label'],
  userListToSelectList: ['value', 'label'],
  assignTypeList: ['value', 'label'],
  departmentList: ['DepartmentId', 'DepartmentNick'],
  materialTypeList: ['CategoryId', 'CategoryNick'],
} as const

function textIn(list: keyof typeof texts, value: unknown) {
  const [id, text] = texts[list]
  return (store[list] as Row[]).find((row) => same(row[id], value))?.[text]
}

/** The list that has the texts of a filter's values. */
export const listOf = ({ type, DictionaryText }: Filter): Filter['textFrom'] =>
  DictionaryText === 'PSIAssign_Type' ? 'assignTypeList' : lists[type]
const lists: Partial<Record<ConditionType, Filter['textFrom']>> = {
  inputWorkshop: 'workshopList',
  inputProcess: 'processList',
  inputEmployee: 'userListToSelectList',
  inputBiller: 'userListToSelectList',
  inputDepartment: 'departmentList',
  inputMaterialType: 'materialTypeList',
}

/** The text shown for a picked value; '' when there is none, or when the list that has it isn't there yet. */
const shownText = ({ textFrom, value, valueNick }: Filter) =>
  String((textFrom ? textIn(textFrom, value) : valueNick) ?? '')

/** The text of a value in its own field, also of one that the page preset without a text. */
export function textOfChoice(filter: Filter) {
  if (filter.type === 'datepicker') return String(filter.value || '')
  if (filter.type !== 'radio') return shownText(filter)
  return filter.array?.find(({ value }) => same(value, filter.value))?.label ?? ''
}

/** What a chip says of a filter; '' for a filter that isn't set. */
export function chipText(filter: Filter) {
  // one that the page has set hides rows, too
  if (filter.type === 'checkBox') return filter.value ? filter.label : ''
  if (filter.type === 'input') return String(filter.value ?? '')
  if (filter.type === 'date') return rangeOf(filter.value).join('~')
  if (filter.tellsPreset) return textOfChoice(filter)
  return shownText(filter).replace(/\([^)]*\)/, '')
}
