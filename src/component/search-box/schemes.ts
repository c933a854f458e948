import { computed, ref } from 'vue'
import { baseList } from '@/api/lists'
import type { ConditionValue } from '@/config/conditions'
import type { SortField } from '@/config/sortFields'
import { dataparse } from '@/utils/text'
import { arrange, emptied, hiddenFields, listOf, rangeOf, same, valuesOf, type Filter } from './filters'
import { savedView, useSaveView } from './views'

/** Values and sort modes for one list, made on the server's side; here one is chosen and stays in use. */
export interface Scheme {
  /** Missing: no scheme, all rows. */
  F_Id?: string
  viewName?: string
  color?: string
  filterFormItems?: SchemeItem[]
  sorterConfig?: { UserView_Config?: string }
}
interface SchemeItem {
  fieldName: string
  initialValue?: ConditionValue
  type?: string
  source?: string | { value: unknown; label: string }[] | null
}

export const noScheme: Readonly<Scheme> = { viewName: '全部' }

function schemesOf(pageName: string): Scheme[] {
  const saved = pageName && savedView<Scheme | Scheme[]>(`QueryScheme-${pageName}`)
  return saved ? [saved].flat() : []
}

const inUseOf = (pageName: string) => `QuerySchemeInUse-${pageName}`
function schemeInUse(pageName: string) {
  const saved = schemesOf(pageName).length ? savedView<Scheme>(inUseOf(pageName)) : undefined
  return saved?.F_Id ? saved : undefined
}

/** The schemes of a list for its search box, and the one in use; null where the list has none. */
export function useSchemes(pageName: () => string) {
  const saveView = useSaveView()
  // beside the saved ones, since the server may still be writing the last choice, or may have refused it
  const picked = ref<Record<string, Scheme>>({})
  const schemes = computed(() => schemesOf(pageName()))
  const scheme = computed(() =>
    schemes.value.length ? (picked.value[pageName()] ?? schemeInUse(pageName()) ?? noScheme) : null,
  )
  function keepScheme(scheme: Scheme) {
    picked.value[pageName()] = scheme
    saveView(inUseOf(pageName()), scheme)
  }
  return { schemes, scheme, keepScheme }
}

/** A filter with the value that its page begins with, which may come without its text. */
export function presetFilter(filter: Filter, value: unknown): Filter {
  const textFrom = value && !filter.valueNick ? listOf(filter) : undefined
  if (textFrom) baseList(textFrom)
  return { ...filter, value: value as ConditionValue, textFrom }
}

/**
 * What a list asks for first: its filters in the user's order, their values and the sort modes, all under the
 * scheme in use when there is one.
 */
export function startFilters(conditions: readonly Filter[], pageName = '', sorts: readonly SortField[] = []) {
  const inUse = schemeInUse(pageName)
  const arranged = arrange(conditions, pageName)
  const filters = inUse ? applyScheme(arranged, inUse, hiddenFields(conditions, pageName)) : arranged
  return {
    filters,
    values: valuesOf(filters),
    sorts: inUse ? sortsUnder(inUse, sorts) : [...sorts],
    scheme: inUse ?? (schemesOf(pageName).length ? noScheme : null),
  }
}

/** Empties all filters and sets those that the scheme names. Some keep what the page needs of them, as hidden ones do. */
export const applyScheme = (
  filters: readonly Filter[],
  { filterFormItems }: Scheme,
  hidden: Readonly<Record<string, boolean>>,
) =>
  filters.map((filter): Filter => {
    const { fieldName, staysOwn } = filter
    const item = filterFormItems?.findLast((item) => item.fieldName === fieldName)
    const before =
      hidden[fieldName] || staysOwn
        ? { ...filter, ...filter.preset, textFrom: undefined, isChosen: undefined }
        : emptied(filter, null)
    return item && !staysOwn ? { ...before, ...setBy(item, filter) } : before
  })

const lists: Record<string, Filter['textFrom']> = {
  workshopselect: 'workshopList',
  '/api/PSIBase/Process/GetProcessToSelectList': 'processList',
  materialtypeselect: 'materialTypeList',
}

/** Values that stand for something of whoever searches. */
const words: Record<string, string> = {
  currentLoginPerson: '当前登录人',
  curSelectedStation: '当前机台',
  curSelectedGroupType: '当前设备组',
  curSelectedProductDepartment: '当前车间',
}

function setBy(
  { initialValue: value = null, type = '', source }: SchemeItem,
  filter: Filter,
): Partial<Filter> {
  if (filter.type === 'input') return { value }
  if (filter.type === 'date') return { value: rangeOf(value), isChosen: true }
  if (filter.type === 'checkBox') return { value, valueNick: value ? filter.label : '' }
  const word = words[String(value)]
  if (word) return { value, valueNick: word }
  const textFrom = lists[type] ?? (typeof source === 'string' ? lists[source] : undefined)
  if (textFrom) {
    baseList(textFrom)
    return { value, textFrom }
  }
  const text =
    source === null || Array.isArray(source)
      ? source?.find((option) => same(option.value, value))?.label
      : String(value ?? '')
  return { value, valueNick: text ?? '' }
}

/** The sort modes that a scheme brings; without any of its own the fields take their default ones. */
export function sortsUnder({ sorterConfig }: Scheme, sorts: readonly SortField[]): SortField[] {
  const modes = sorterConfig?.UserView_Config
    ? ((dataparse(sorterConfig.UserView_Config) || {}) as Record<string, SortField['sortMode']>)
    : undefined
  return sorts.map((field) => ({
    ...field,
    sortMode: (modes ? modes[field.fieldValue] : field.defaultSortMode) ?? '',
  }))
}
