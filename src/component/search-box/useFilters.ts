import { computed, ref, toRaw, watch } from 'vue'
import { arrange, fieldViewOf, hiddenFields, type Filter } from './filters'
import { useSaveView } from './views'

/**
 * The working copy that the search box edits. The page's own list changes only when the page stores what a search
 * hands it; each change of that list makes the copy anew.
 */
export function useFilters(conditions: () => readonly Filter[], pageName: () => string) {
  const saveView = useSaveView()
  const filters = ref<Filter[]>([])
  const hidden = ref<Record<string, boolean>>({})
  const barField = ref('')
  // what was confirmed in this visit holds at once, also while the server still writes it
  let confirmed: Record<string, boolean> = {}

  watch(pageName, () => (confirmed = {}), { flush: 'sync' })
  watch([conditions, pageName], rebuild, { deep: true, immediate: true })

  function rebuild() {
    filters.value = arrange(conditions(), pageName())
    hidden.value = hiddenFields(conditions(), pageName(), confirmed)
  }

  const inputs = computed(() => filters.value.filter(({ type }) => type === 'input'))
  /** The filter in the bar: the text that the user chose for it, else the first text, else the first filter. */
  const barFilter = computed(
    () =>
      inputs.value.find(({ fieldName }) => fieldName === barField.value) ??
      inputs.value[0] ??
      filters.value[0],
  )

  /** Puts a changed filter into its place; the list may have been made anew since it was read. */
  function change(filter: Filter) {
    const place = filters.value.findIndex(({ fieldName }) => fieldName === filter.fieldName)
    if (place >= 0) filters.value[place] = filter
  }

  /** Keeps which filters are shown, for this user. */
  function keepHidden() {
    confirmed = { ...hidden.value }
    saveView(
      fieldViewOf(pageName()),
      filters.value.map((filter) => ({ ...filter, hidden: hidden.value[filter.fieldName] })),
    )
  }

  /** A copy for the page. What was pasted may have blanks around it. */
  const handOut = () =>
    filters.value.map((filter) => {
      const { value } = filter
      return { ...toRaw(filter), value: typeof value === 'string' ? value.trim() : value }
    })

  return { filters, hidden, inputs, barField, barFilter, rebuild, change, keepHidden, handOut }
}
