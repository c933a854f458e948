// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { markRaw } from 'vue'
import Tool from '@/common/tool'
import { scanner, telephone } from '@/platform'
import type { Row } from '@/utils/records'
import DateTimeField from '../data-form/DateTimeField.vue'
import type { FieldItem } from './fieldItem'
import FieldRow from './FieldRow.vue'

/**
 * Mounts the row over a record whose single field is `f`, so a change of it is keyed `f`. What
 * `item` brings overrides the label and name given here. Teleport and transition are stubbed, so
 * that a popup is drawn inside the wrapper, where `row.get` finds it.
 */
const show = (item: Partial<FieldItem>, value: unknown, editable = true) =>
  mount(FieldRow, {
    props: { item: { label: '字段', fieldName: 'f', ...item }, record: { f: value }, editable },
    global: { stubs: { teleport: true, transition: true } },
  })

// The second column lists the changes expected: none for a date that is confirmed untouched, even
// in the year 1 or 2063. Only the empty date changes, to a day of a year 20xx with the item's
// `time` behind it.
test.each([
  ['1987-03-31 08:30:00', []],
  ['2063-12-01', []],
  ['0001-01-01T00:00:00', []],
  ['', [{ f: expect.stringMatching(/^20\d\d-\d\d-\d\d 00:00:00$/) }]],
])('the date %j, confirmed as it is on its wheels', async (date, changes: Row[]) => {
  const row = show({ type: 'date', time: ' 00:00:00' }, date)
  await row.get('.field-row').trigger('click')
  await flushPromises()
  await row.get('.van-picker__confirm').trigger('click')
  expect((row.emitted('change') ?? []).flat()).toEqual(changes)
})

test('a moment that is written with a T shows its time, and keeps it when that is confirmed', async () => {
  const row = show({ type: 'control', control: markRaw(DateTimeField) }, '2027-01-05T08:30:00')
  const time = row.findAll('.date-time button')[1]!
  expect(time.text()).toBe('08:30:00')
  await time.trigger('click')
  await flushPromises()
  await row.get('.van-picker__confirm').trigger('click')
  expect(row.emitted('change')).toEqual([[{ f: '2027-01-05 08:30:00' }]])
})

const options = [
  { value: '', label: '请选择' },
  { value: '5', label: '五' },
  { value: '6', label: '六' },
]
// None of these is strictly equal to an option: 5 is a number beside '5', '7' isn't offered, and
// null stands beside ''. Confirming must still not put an option in their place.
test.each([
  ['as the server sends it', 5],
  ['that is gone from them', '7'],
  ['that is empty', null],
])('a value %s stays when its options are confirmed, which come late', async (_, value) => {
  let give!: () => void
  // The first load fails, the second waits for `give`. Each call takes one off, so `options` is
  // empty until the second call and full from then on, though that promise is still open.
  const coming = [Promise.reject({ errMsg: 'told' }), new Promise<void>((resolve) => (give = resolve))]
  const load = vi.fn(() => coming.shift())
  const row = show({ type: 'select', options: () => (coming.length ? [] : options), load }, value)
  const tap = async (part: string) => {
    await row.get(part).trigger('click')
    await flushPromises()
  }
  await tap('.field-row')
  expect(row.find('.van-picker').exists()).toBe(false)
  await tap('.field-row')
  // Confirmed while the second load is pending, the picker has to stay open: the same button is
  // tapped again after `give`, and `get` throws where it is gone.
  await tap('.van-picker__confirm')
  give()
  await flushPromises()
  await tap('.van-picker__confirm')
  expect(row.find('.van-picker').exists()).toBe(false)
  expect([load.mock.calls.length, row.emitted('change')]).toEqual([2, undefined])
})

test('a value that is read can be called, copied and more; a chosen one can be emptied, unless it is fixed', async () => {
  const call = vi.spyOn(telephone, 'call').mockReturnValue()
  const copy = vi.spyOn(Tool, 'copyText').mockResolvedValue()
  const act = vi.fn()
  const item = { actions: ['call', 'copy', { text: '查看', act }] as const }
  const read = show(item, '0574-8800', false)
  // Taps the value and then its buttons. `call` is expected twice, since a tap on the value calls
  // just as its button does.
  for (const part of await read.findAll('.value, button')) await part.trigger('click')
  expect(call.mock.calls).toEqual([['0574-8800'], ['0574-8800']])
  expect(copy).toHaveBeenCalledExactlyOnceWith('0574-8800')
  expect(act).toHaveBeenCalledExactlyOnceWith({ f: '0574-8800' })
  expect(show(item, '', false).findAll('button')).toEqual([])

  const chosen = show({ type: 'choose', clearable: true, choose: vi.fn() }, 'EMS')
  await chosen.get('button').trigger('click')
  expect(chosen.emitted('change')).toEqual([[{ f: '' }]])
  expect(show({ type: 'read', clearable: true }, 'EMS').findAll('button')).toEqual([])
})

test.each([
  ['a batch', 'Entry_BatchNo', ['P1', 'P2']],
  ['a batch that is fed in', 'batchNo', ['P1', 'P2']],
  ['another text', 'Remark', ['oldP1', 'oldP1P2']],
])('"P1" and then "P2" are scanned into %s that holds "old"', async (_, fieldName, becomes) => {
  const row = mount(FieldRow, {
    props: { item: { label: '字段', fieldName }, record: { [fieldName]: 'old' }, editable: true },
    attachTo: document.body,
  })
  const field = row.get('input').element
  // The caret is put behind "old" before the focus comes. In a batch the text must be selected
  // after focus and after Enter, so that P1 replaces "old" and P2 replaces P1; elsewhere the caret
  // stays and the labels add up to "oldP1P2".
  field.setSelectionRange(3, 3)
  field.focus()
  const held = []
  for (const label of ['P1', 'P2']) {
    field.setRangeText(label, field.selectionStart!, field.selectionEnd!, 'end')
    held.push(field.value)
    await row.get('input').trigger('keydown', { key: 'Enter' })
  }
  expect(held).toEqual(becomes)
  row.unmount()
})

// With `true` the text read goes into the field itself; a function gives the fields to change
// instead, or undefined for no change.
test.each([
  ['fills it', true, 'P1', [{ f: 'P1' }]],
  ['is left', true, undefined, []],
  ['fills others', async (text: string) => ({ batch: text, count: 5 }), 'P1', [{ batch: 'P1', count: 5 }]],
  ['reads what nobody knows', async () => undefined, 'P1', []],
] as const)('the camera beside a text %s', async (_, scan, read, changes) => {
  vi.spyOn(scanner, 'scan').mockResolvedValue(read)
  const row = show({ scan }, 'old')
  await row.get('button').trigger('click')
  await flushPromises()
  expect((row.emitted('change') ?? []).flat()).toEqual(changes)
})
