// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { pendingWork } from '@/api/pendingWork'
import type { Row } from '@/utils/records'
import LineCards from './LineCards.vue'

/**
 * Hoisted, because vi.mock is moved above the imports and ordinary constants of the module don't
 * exist yet when its factory runs.
 */
const page = vi.hoisted(() => ({ showMsg: vi.fn() }))
vi.mock('@/host', async (original) => ({ ...(await original<object>()), usePage: () => page }))

/** A document with the lines 1, 2 and 3, whose page gives these functions. */
function show(props: object) {
  // Reactive, as the record of a real document is, and the place where the tests read the outcome.
  const bill: { Details: Row[] | null } = reactive({ Details: [1, 2, 3].map((no) => ({ no })) })
  const cards = mount(LineCards, {
    props: {
      card: { title: 'no' },
      editable: true,
      edit: () => undefined,
      modelValue: bill.Details,
      'onUpdate:modelValue': (lines) => {
        // Plays the parent's half of v-model: without handing the new lines back as a prop, the
        // cards would go on showing the old ones.
        bill.Details = lines!
        void cards.setProps({ modelValue: bill.Details })
      },
      ...props,
    },
  })
  // Adding is found by its class, the other buttons by their label, where `at` counts the buttons
  // of that label from 0.
  const tap = async (name: string, at = 0) => {
    await cards.findAll(name === 'add' ? '.add-line button' : `[aria-label=${name}]`)[at]!.trigger('click')
    await flushPromises()
  }
  return { tap, cards, numbers: () => bill.Details!.map(({ no }) => no).join() }
}

// Each row gives a name, the props that differ from the defaults, the button to tap and the
// numbers left afterwards. Functions that answer at once and those that answer later are both
// covered, and undefined means that nothing changes.
test.each<[string, object, [string, number?], string]>([
  ['a new line comes first', { add: async () => ({ no: 4 }) }, ['add'], '4,1,2,3'],
  ['several, last', { add: () => [{ no: 4 }, { no: 5 }], last: true }, ['add'], '1,2,3,4,5'],
  ['none was made', { add: async () => undefined }, ['add'], '1,2,3'],
  ['an edited line', { edit: async ({ no }: Row) => ({ no: Number(no) * 10 }) }, ['修改', 1], '1,20,3'],
  ['left without a change', { edit: async () => undefined }, ['修改', 1], '1,2,3'],
  ['a locked line', { editable: false, read: () => ({ no: 9 }) }, ['更多', 2], '1,2,9'],
  ['a deleted line', { delAtOnce: true }, ['删除', 1], '1,3'],
])('%s', async (_, props, [button, at], lines) => {
  const { tap, numbers } = show(props)
  await tap(button, at)
  expect(numbers()).toBe(lines)
})

test('while a line is changed the others keep their places; a failure is told, and the next change works', async () => {
  let fail: (reason: unknown) => void
  // The promise stays open until the test calls `fail`, which holds the cards in the middle of an
  // edit.
  const edit = vi.fn(() => new Promise<Row>((_, reject) => (fail = reject)))
  const { tap, numbers } = show({ edit, delAtOnce: true })
  await tap('修改', 2)
  await tap('修改', 0)
  await tap('删除', 0)
  // The second edit and the deletion were both tapped while the first edit was open, and neither
  // got through.
  expect([edit.mock.calls.length, numbers()]).toEqual([1, '1,2,3'])
  fail!('物料读取失败')
  await flushPromises()
  expect(page.showMsg).toHaveBeenCalledExactlyOnceWith('物料读取失败')
  await tap('删除', 0)
  // of a double tap the second one meets the next line
  await tap('删除', 0)
  expect(numbers()).toBe('2,3')
})

test('nothing is saved before chosen lines are in', async () => {
  let make: (line: Row) => void
  const { tap, numbers } = show({ add: () => new Promise<Row>((resolve) => (make = resolve)) })
  await tap('add')
  // Asked while the new line is still being made. The numbers are read as soon as the work counts
  // as settled, so settling too early would give 1,2,3.
  const saved = pendingWork(page as never)
    .isSettled()
    .then(numbers)
  make!({ no: 4 })
  expect(await saved).toBe('4,1,2,3')
})
