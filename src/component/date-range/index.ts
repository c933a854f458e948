export { default as DateFilter } from './DateFilter.vue'
export { default as rangeDatePicker } from './rangeDatePicker.vue'
