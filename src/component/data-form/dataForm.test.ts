// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { chosenOption, keptChoice } from '../data-select/choice'
import dataSelect from '../data-select/dataSelect.vue'
import inputNumber from '../inputNumber.vue'
import { faultOf } from './formItem'

test.each<[typed: string | undefined, value: unknown, props: object, shown: string, told: unknown[]]>([
  [undefined, 44.24778761061947, { digits: 2 }, '44.25', []],
  [undefined, '12.5', {}, '12.5', []],
  ['44.25', 44.24778761061947, { digits: 2 }, '44.25', []],
  ['12.5', '12.5', {}, '12.5', [12.5]],
  ['12,345.5 kg', undefined, {}, '12345.5', [12345.5]],
  ['', undefined, {}, '', []],
  ['1.50', 1.5, {}, '1.5', []],
  ['1.005', 5, { digits: 2 }, '1', [1]],
  ['2.345', 5, { digits: 2 }, '2.35', [2.35]],
  ['2.5', 5, { digits: 0 }, '3', [3]],
  ['0', 5, {}, '', ['']],
  ['0', 5, { keepZero: true }, '0', [0]],
  ['', 5, {}, '', ['']],
  ['abc', 5, { keepZero: true }, '', ['']],
  ['FL-0006+R9', 5, { keepZero: true }, '', ['']],
  ['3', 5, { digits: 2, isParseFloat: false }, '3.00', ['3.00']],
  ['0.00000001', 5, {}, '0.00000001', [1e-8]],
])('the number field after typing %j over %j with %j', async (typed, value, props, shown, told) => {
  const field = mount(inputNumber, {
    props: {
      ...props,
      modelValue: value,
      'onUpdate:modelValue': (modelValue: unknown) => field.setProps({ modelValue }),
    },
  })
  const input = field.get('input')
  await input.trigger('focus')
  if (typed !== undefined) await input.setValue(typed)
  expect(field.emitted('change')).toBeUndefined()
  await input.trigger('blur')
  expect([input.element.value, (field.emitted('change') ?? []).flat()]).toEqual([shown, told])
  expect(field.emitted('blur')).toHaveLength(1)
})

test('the keyboard has a minus for a number that is below 0', () => {
  const keys = [-0.5, '-3', 0, 5, undefined].map((modelValue) =>
    mount(inputNumber, { props: { modelValue } }).get('input').attributes('inputmode'),
  )
  expect(keys).toEqual(['text', 'text', 'decimal', 'decimal', 'decimal'])
})

test('a label that is scanned into a number leaves it as it is', async () => {
  const stray = vi.fn()
  const field = mount(inputNumber, { props: { modelValue: 12, stray } })
  const input = field.get('input')
  for (const [typed, key] of Object.entries({ '0006 100+R9': 'Enter', '1E5': 'Tab', '1,234.5': 'Enter' })) {
    await input.setValue(typed)
    await input.trigger('keydown', { key })
    await input.trigger('blur')
  }
  expect(stray.mock.calls).toEqual([['0006 100+R9'], ['1E5']])
  expect(field.emitted('change')).toEqual([[1234.5]])
})

test('what is typed takes the place of a number that has changed since the field was entered', async () => {
  const field = mount(inputNumber, { props: { modelValue: 90 }, attachTo: document.body })
  const input = field.get('input').element
  input.focus()
  await field.setProps({ modelValue: 84.48 })
  expect([input.value, input.selectionStart, input.selectionEnd]).toEqual(['84.48', 0, 5])
  field.unmount()
})

test('the unit of a line stays when the empty entry is tapped', async () => {
  const chosen = async (keeps: boolean) => {
    const unit = [{ value: 'box', label: '箱' }]
    const field = mount(dataSelect, { props: { modelValue: 'box', options: unit, keeps } })
    await field.get('button').trigger('click')
    await field.get('li').trigger('click')
    return field.emitted('update:modelValue')
  }
  expect([await chosen(true), await chosen(false)]).toEqual([undefined, [['']]])
})

const options = [
  { value: 5, label: '五' },
  { value: 'a"b', label: '引号' },
]
test.each([
  [{}, 5, 'a"b', undefined],
  [{ labelInValue: true }, { value: 5, label: '五' }, { value: 'a"b', label: '引号' }, {}],
  [
    { labelInValue: true, stringifyValue: true },
    '{"value":5,"label":"五"}',
    '{"value":"a\\"b","label":"引号"}',
    '{}',
  ],
  [{ stringifyValue: true }, '5', 'a"b', undefined],
])('a choice kept with %j', (form, five, quoted, none) => {
  expect([...options, undefined].map((option) => keptChoice(option, form))).toEqual([five, quoted, none])
  expect([five, quoted, none].map((kept) => chosenOption(options, kept))).toEqual([...options, undefined])
})

test.each([
  [undefined, '请选择单价'],
  ['', '请选择单价'],
  ['{}', '请选择单价'],
  [{ value: undefined }, '请选择单价'],
  [0, '太少'],
  [2, undefined],
])('a required number that is %j', (value, fault) => {
  const rules = [(value: unknown) => (Number(value) > 0 ? undefined : '太少')]
  const item = { label: '单价', fieldName: 'p', type: 'Number', rules }
  expect(faultOf({ ...item, required: true }, { p: value })).toBe(fault)
  expect(faultOf(item, { p: value })).toBe(value === 0 ? fault : undefined)
  expect(faultOf({ fieldName: 'x', required: true }, {})).toBe('请输入')
})
