// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { HostPage } from '@/host'
import { chosenOption, keptChoice } from '../data-select/choice'
import dataSelect from '../data-select/dataSelect.vue'
import inputNumber from '../inputNumber.vue'
import { labelsOf } from '../labels'
import { faultOf } from './formItem'

/**
 * vi.mock is lifted above the imports, so what its factory hands out has to be hoisted too. The
 * one `page` object is shared by all tests here: through labelsOf(page) they reach the takers of
 * the page that a mounted field sees.
 */
const { page, toast } = vi.hoisted(() => ({ page: {} as HostPage, toast: vi.fn() }))
// Only usePage and toast are replaced; the rest of the host stays real.
vi.mock('@/host', async (original) => ({ ...(await original<object>()), usePage: () => page, toast }))

// Without `typed` the field is only entered and left. `told` lists the values of its change
// events: 44.25 typed over 44.24778761061947 tells nothing, so the unrounded number survives,
// while the stored text '12.5' is told once more as the number 12.5.
test.each<[typed: string | undefined, value: unknown, props: object, shown: string, told: unknown[]]>([
  [undefined, 44.24778761061947, { digits: 2 }, '44.25', []],
  [undefined, '12.5', {}, '12.5', []],
  ['44.25', 44.24778761061947, { digits: 2 }, '44.25', []],
  ['12.5', '12.5', {}, '12.5', [12.5]],
  ['￥12,345.5 ', undefined, {}, '12345.5', [12345.5]],
  ['－１２。５', 5, {}, '-12.5', [-12.5]],
  ['12..', 5, {}, '12', [12]],
  ['', undefined, {}, '', []],
  ['1.50', 1.5, {}, '1.5', []],
  ['1.005', 5, { digits: 2 }, '1', [1]],
  ['2.345', 5, { digits: 2 }, '2.35', [2.35]],
  ['2.5', 5, { digits: 0 }, '3', [3]],
  ['0', 5, {}, '', ['']],
  ['0', 5, { keepZero: true }, '0', [0]],
  ['', 5, {}, '', ['']],
  ['3', 5, { digits: 2, isParseFloat: false }, '3.00', ['3.00']],
  ['0.00000001', 5, {}, '0.00000001', [1e-8]],
])('the number field after typing %j over %j with %j', async (typed, value, props, shown, told) => {
  // Plays the parent's v-model: each update comes back as a prop, as it would on a page.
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
  // Typing alone must not report a change; that waits until the field is left.
  expect(field.emitted('change')).toBeUndefined()
  await input.trigger('blur')
  expect([input.element.value, (field.emitted('change') ?? []).flat()]).toEqual([shown, told])
  expect(field.emitted('blur')).toHaveLength(1)
})

test('the keyboard has a minus for a number that is below 0', () => {
  // A negative value counts whether it is kept as a number or as text; 0 and a missing value get
  // the decimal keyboard.
  const keys = [-0.5, '-3', 0, 5, undefined].map((modelValue) =>
    mount(inputNumber, { props: { modelValue } }).get('input').attributes('inputmode'),
  )
  expect(keys).toEqual(['text', 'text', 'decimal', 'decimal', 'decimal'])
})

// With `told` false the text is dropped without a word: a lone sign or point is neither a number
// nor a label.
test.each<[typed: string, key: string, told?: boolean]>([
  ['20270101-A', 'Enter'],
  ['FL-0006+R9', 'Tab'],
  ['0006 100+R9', 'Enter'],
  ['-5+A', 'Enter'],
  ['12,345.5 kg', 'Tab'],
  ['0,125', 'Tab'],
  ['1E5', 'Enter'],
  ['-', 'Tab', false],
  ['.', 'Enter', false],
])('%j that is scanned into a number changes nothing', async (typed, key, isTold = true) => {
  // Four passes: with and without live updates, and with and without someone on the page who takes
  // labels.
  for (const live of [false, true])
    for (const takers of [[], [vi.fn()]]) {
      toast.mockClear()
      // The page outlives each pass, so the former taker is replaced here, or just removed when
      // `takers` is empty.
      labelsOf(page).takers.splice(0, 1, ...takers)
      const field = mount(inputNumber, {
        props: {
          modelValue: '12.50',
          live,
          'onUpdate:modelValue': (modelValue: unknown) => field.setProps({ modelValue }),
        },
      })
      const input = field.get('input')
      // Enters growing beginnings, '1', '1E', '1E5', because the first of them is a valid number
      // that a live field could already have passed on.
      for (const text of [...typed].map((_, i) => typed.slice(0, i + 1))) await input.setValue(text)
      // before the field is left, too
      expect(field.props('modelValue')).toBe('12.50')
      await input.trigger('keydown', { key })
      // Enter puts the old number back at once; after Tab that is only expected once the field has
      // been left.
      if (key === 'Enter') expect(input.element.value).toBe('12.5')
      await input.trigger('blur')
      // The model keeps its own text '12.50', though the field shows 12.5: nothing was written
      // back, not even in another form.
      expect([field.props('modelValue'), input.element.value]).toEqual(['12.50', '12.5'])
      const [message] = toast.mock.lastCall ?? []
      expect(message).toBe(isTold && !takers.length ? `“${typed}”不是数字，未录入` : undefined)
      // Exactly one call, although both the key and the blur could have handed the text over.
      if (takers[0]) expect(takers[0].mock.calls).toEqual(isTold ? [[typed]] : [])
    }
})

test.each([
  [[], '12', ['“60”未录入']],
  // what was entered counts
  [['Enter'], '60', []],
])('a label that is scanned behind a typed number and %j is entered without it', async (keys, left, told) => {
  const take = vi.fn()
  toast.mockClear()
  labelsOf(page).takers.splice(0, 1, take)
  const field = mount(inputNumber, { props: { modelValue: 12 } })
  const input = field.get('input')
  // The 60 is typed but not yet entered; the pause that follows, in real time, sets it apart from
  // the scan.
  await input.setValue('60')
  for (const key of keys) await input.trigger('keydown', { key })
  await new Promise((resolve) => setTimeout(resolve, 600))
  // Without Enter the scan lands behind the 60, so the input ends as '60304-60+B1' and the field
  // has to cut the typed part off. After Enter the scan replaces the content.
  const before = keys.length ? '' : '60'
  for (const text of ['3', '304', '304-60+B1']) await input.setValue(before + text)
  await input.trigger('keydown', { key: 'Enter' })
  // The taker gets the bare label in both cases. The 60 that wasn't entered gives way to 12, and a
  // toast says so.
  expect([take.mock.calls, input.element.value]).toEqual([[['304-60+B1']], left])
  expect(toast.mock.calls.map(([text]) => text as string)).toEqual(told)
})

// Each character takes so many ms, and a blank stands for a pause; or all comes at once. Enter follows after so many ms.
test.each<[text: string, ms: number, enter: number | undefined, becomes: number | string]>([
  ['6901234567892', 55, undefined, '6901234567892'],
  ['690123 4567892', 20, 10, '6901234567892'],
  ['6901234567892', 65, 10, 6901234567892],
  ['6901234567892', 0, 250, '6901234567892'],
  ['6901234567892', 0, 350, 6901234567892],
  ['6901234567892', 0, undefined, 6901234567892],
  ['-123.4567', 5, 10, -123.4567],
  ['−12.345', 0, 10, -12.345],
  ['1,250,000', 0, 10, 1250000],
  ['5555555555', 33, 10, 5555555555],
  ['1,5', 110, 10, '“1,5”不是数字，未录入'],
  ['FL-0006+R9', 0, 350, '“FL-0006+R9”不是数字，未录入'],
  // a single digit, behind the number that is there
  ['8', 0, 10, 30005008],
])(
  '%j at %i ms a character, and Enter after %s, is %j where labels are scanned',
  async (text, ms, enter, becomes) => {
    const take = vi.fn()
    toast.mockClear()
    labelsOf(page).takers.splice(0, 1, take)
    const field = mount(inputNumber, { props: { modelValue: 3000500 } })
    const input = field.get('input').element
    // An event's timeStamp can't be set through its constructor, so it is defined on the object;
    // this makes the pace exact without waiting.
    const happens = (type: string, timeStamp: number, key = '') =>
      input.dispatchEvent(
        Object.defineProperty(new KeyboardEvent(type, { key }), 'timeStamp', { value: timeStamp }),
      )
    // A longer text replaces all seven digits of 3000500. A single character goes behind them, so
    // 8 makes 30005008.
    input.setSelectionRange(text.length > 1 ? 0 : 7, 7)
    let now = 1000
    // With 0 ms the whole text arrives as one input, with no keydown before it.
    for (const part of ms ? text : [text]) {
      now += part === ' ' ? 400 : ms
      if (part === ' ') continue
      if (ms) happens('keydown', now, part)
      // a busy page hears of all keys at once
      const heard = ms ? 5000 : now
      happens('beforeinput', heard)
      input.setRangeText(part, input.selectionStart!, input.selectionEnd!, 'end')
      happens('input', heard)
    }
    // For a text that comes at once, Enter 250 ms later still makes it a label, and 350 ms later a
    // number. Without Enter the field is just left.
    if (enter) happens('keydown', now + enter, 'Enter')
    else await field.get('input').trigger('blur')
    const [told] = toast.mock.lastCall ?? []
    // The taker comes first, then a toast, then the last change. A label arrives as text and an
    // entered number as a number, so toBe tells the two ways apart.
    expect(take.mock.lastCall?.[0] ?? told ?? field.emitted('change')?.at(-1)?.[0]).toBe(becomes)
  },
)

test('what is typed takes the place of a number that has changed since the field was entered', async () => {
  // Attached to the document, since an element outside it can't take the focus.
  const field = mount(inputNumber, { props: { modelValue: 90 }, attachTo: document.body })
  const input = field.get('input').element
  input.focus()
  await field.setProps({ modelValue: 84.48 })
  // All five characters of 84.48 are selected, so the next key replaces the new number instead of
  // being added to it.
  expect([input.value, input.selectionStart, input.selectionEnd]).toEqual(['84.48', 0, 5])
  field.unmount()
})

test('the unit of a line stays when the empty entry is tapped', async () => {
  const chosen = async (keeps: boolean) => {
    const unit = [{ value: 'box', label: '箱' }]
    const field = mount(dataSelect, { props: { modelValue: 'box', options: unit, keeps } })
    await field.get('button').trigger('click')
    // The first entry of the list is the empty one: with `keeps` it emits nothing, otherwise ''.
    await field.get('li').trigger('click')
    return field.emitted('update:modelValue')
  }
  expect([await chosen(true), await chosen(false)]).toEqual([undefined, [['']]])
})

/**
 * A number and a text with a quote: the first must come back from '5' as 5, the second must
 * survive JSON and also stand unparsed.
 */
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
  // The way back isn't told the form: chosenOption has to recognise each kept shape by itself, and
  // finds no option for '{}' or undefined.
  expect([five, quoted, none].map((kept) => chosenOption(options, kept))).toEqual([...options, undefined])
})

// An empty choice is as good as none, be it '{}' or an object without a value. 0 is a value and
// goes on to the rules.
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
  // Without `required` a blank value passes and the rules aren't asked; only 0 still fails.
  expect(faultOf(item, { p: value })).toBe(value === 0 ? fault : undefined)
  // An item without a type counts as typed text, hence 请输入, and a missing label adds nothing.
  expect(faultOf({ fieldName: 'x', required: true }, {})).toBe('请输入')
})
