/**
 * To let the user choose: `const picked = await pick('customer')`. What there is to choose, what it takes and what it
 * gives stands in `pickers`; no page reads or writes the places by which both pages hand it over.
 *
 * A page on which something is chosen is one of these over its rows, and calls `answer` with the choice, or `handIn`
 * where it stays open:
 *
 *   PickerPage   rows that are there at once: the caller's (`usePickerInput`), or what one request gives (`useRows`)
 *   PickerList   rows that come page by page (`usePickerList`)
 *
 * Documents are opened with `handOver`, and their pages find it with `takeHandOff`.
 */
export { default as PickerList } from './PickerList.vue'
export { default as PickerPage } from './PickerPage.vue'
export { openWithChannel, useChannel } from './channel'
export { handOver, takeHandOff } from './handOff'
export { answer, choose, handIn, pick, usePickerInput, type PickedOf } from './pick'
export type { ChoiceOf, InputOf, Kind } from './pickers'
export { useGrowing } from './useGrowing'
export { usePickerList } from './usePickerList'
export { useRows } from './useRows'
