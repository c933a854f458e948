export { default as PickerPage } from './PickerPage.vue'
export { answer, pick, usePickerInput, type PickedOf } from './pick'
export type { ChoiceOf, InputOf, Kind } from './pickers'
