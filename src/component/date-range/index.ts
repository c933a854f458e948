export { default as dateSelect } from './dateSelect.vue'
export { default as rangeDatePicker } from './rangeDatePicker.vue'
export { listBounds, noRange, shortcutNames, shortcutRange, shortcutRanges } from './shortcuts'
