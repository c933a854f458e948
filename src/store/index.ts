import { createPinia, defineStore } from 'pinia'
import { shallowRef, triggerRef, type ShallowRef } from 'vue'
import { initialFields, type FieldName, type Fields } from './fields'

export type * from './baseData'
export type { FieldName, Fields } from './fields'

type Refs = { readonly [Name in FieldName]: ShallowRef<Fields[Name]> }
type Written<T> = T extends unknown[] ? object[] : T extends object ? object : T

const names = Object.keys(initialFields()) as FieldName[]
const refs = Object.fromEntries(names.map((name) => [name, shallowRef()])) as unknown as Refs
let epoch = 0
resetState()

export const pinia = createPinia()

/**
 * The fields that pages share, reactive: base data, questions and answers of the pickers, records on their way
 * to the next page. Read them as `store.customerList`, write them by `changeVuex` alone.
 */
export const store: Readonly<Fields> = defineStore('fields', () => refs)(pinia)

/** Puts this very value into the field, uncopied, and tells all readers, also when it was there already. */
export function changeVuex<Name extends FieldName>({
  name,
  data,
}: {
  name: Name
  data: Written<Fields[Name]>
}) {
  write(name, data)
}

/** Gives every field its initial value. */
export function resetState() {
  epoch += 1
  const initial = initialFields()
  for (const name of names) write(name, initial[name])
}

/** Another number after each reset, by which to tell answers that were asked for before it. */
export const storeEpoch = () => epoch

function write(name: FieldName, value: unknown) {
  const field: ShallowRef<unknown> = refs[name]
  if (field.value === value) triggerRef(field)
  else field.value = value
}
