import type { FieldItem } from '@/component/field-row/fieldItem'
import { dictionaryField, employeeField, employeeName } from '@/record/fields'

// The fields of opportunities, clues, projects and follow-ups.

export const text = (label: string, fieldName: string, placeholder: string): FieldItem => ({
  label,
  fieldName,
  placeholder,
})
export const remark = text('备注', 'Remark', '请填写备注')
export const amount = (...field: Parameters<typeof text>): FieldItem => ({
  ...text(...field),
  type: 'number',
})
export const day = (...field: Parameters<typeof text>): FieldItem => ({
  ...text(...field),
  type: 'date',
  time: ' 00:00:00',
})
export const entry = (placeholder: string, ...field: Parameters<typeof dictionaryField>): FieldItem => ({
  ...dictionaryField(...field),
  placeholder,
  clearable: true,
})
/** One whom the staff list lacks has no name. */
export const person = (...[label, fieldName, placeholder]: Parameters<typeof text>): FieldItem => ({
  ...employeeField(label, fieldName, placeholder),
  clearable: true,
  text: ({ [fieldName]: id }) => employeeName(id),
})

/**
 * Whose record it is; a `closed` one can only be read. `also` names what else the record has of him, which goes with him:
 * his name first, where the field has his id.
 */
export const partner = (closed: boolean, item: FieldItem, ...also: string[]): FieldItem => ({
  ...item,
  type: closed ? 'read' : 'choose',
  clearable: true,
  text: (record) => String(record[also[0] ?? item.fieldName] ?? ''),
  follow: (id) => (id ? undefined : Object.fromEntries(also.map((field) => [field, '']))),
})
