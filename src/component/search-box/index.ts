/**
 * How a list uses the search box:
 *
 * 1. `startFilters(conditions, pageName, sorts)` once for each tab gives what its first request needs: filters,
 *    values, sort modes and the scheme in use. The box never searches because it appears or changes its tab.
 * 2. `<searchBox ref="box" :filter-conditions="filters" :page-name="pageName" v-model:search-sort-list="sorts">`.
 *    `search`, `formSubmit` and the `deselectFilter` of `<TotalText>` begin with the same two arguments, filters
 *    and values: one handler keeps the filters as they come and lays the values over what the list asks with.
 * 3. When the page shows: `if (!(await box.pageShow())) reload`. It is true when the return from a selection page
 *    has just searched.
 */
export { default as searchBox } from './searchBox.vue'
export { default as TotalText } from './TotalText.vue'
export { presetFilter, startFilters, useSchemes, type Scheme } from './schemes'
export { emptied, valuesOf, type Filter, type FilterValues } from './filters'
export { savedView, useSaveView } from './views'
