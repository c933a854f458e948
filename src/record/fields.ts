import { store } from '@/store'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { pick } from '@/selection/pick'

/** A member of the staff, kept by id; one whom the list lacks shows by it. */
export const employeeField = (label: string, fieldName: string, placeholder: string): FieldItem => ({
  label,
  fieldName,
  placeholder,
  type: 'choose',
  text: ({ [fieldName]: id }) =>
    store.userListToSelectList.find((user) => user.value === id)?.label ?? String(id ?? ''),
  async choose() {
    const picked = await pick('employee')
    return picked.outcome === 'chosen' ? { [fieldName]: picked.value } : undefined
  },
})
