// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import selectCraftSort from './selectCraftSort.vue'

/**
 * Vitest moves the mock factories above the imports, where ordinary constants don't exist yet, so
 * the state they share with the cases has to be hoisted too.
 */
const { given, picked, answer } = vi.hoisted(() => ({
  given: { rows: [] as object[] },
  picked: { names: [] as string[] },
  answer: vi.fn(),
}))
vi.mock('@/selection', () => ({
  usePickerInput: () => given,
  answer,
  // Answers at once with the names a step has set. No `Sort` comes along, so the page numbers on
  // from its last row: after 3 come '4' and '5', as strings.
  pick: async () => ({
    outcome: 'chosen',
    choice: picked.names.map((name) => ({ value: name, data: { Process_Name: name, Process_Nick: name } })),
  }),
}))
Element.prototype.setPointerCapture = () => {}

type Page = ReturnType<typeof mount>
type Step = (page: Page) => Promise<unknown>
const press = (page: Page, text: string) =>
  page
    .findAll('button')
    .find((button) => button.text() === text)!
    .trigger('click')

/** Drags from one height on the screen to another, as a finger does: in small moves. */
const drag =
  (from: number, to: number): Step =>
  async (page) => {
    const strip = page.get('.strip')
    const touch = (event: string, clientY: number) => strip.trigger(event, { clientY, isPrimary: true })
    await touch('pointerdown', from)
    // Awaiting each event lets the page render in between. From 30 to 100 the moves are 30, 40 and
    // so on to 80; the loop ends within 10 of the goal, and the move after it lands there exactly.
    for (let y = from; Math.abs(y - to) > 10; y += Math.sign(to - from) * 10) await touch('pointermove', y)
    await touch('pointermove', to)
    await touch('pointerup', to)
  }
/**
 * Takes the first match in the DOM, which needn't be the top row on the screen. In the twins case
 * the drag leaves the new a with 1, the old a with 2 and b with 3; the old one goes, so 1 and 3
 * remain.
 */
const remove =
  (name: string): Step =>
  (page) =>
    page
      .findAll('.row')
      .find((row) => row.text().includes(name))!
      .get('[aria-label="删除"]')
      .trigger('click')
const add =
  (...names: string[]): Step =>
  async (page) => {
    picked.names = names
    await press(page, '+ 添加工序')
    // The click is awaited only until the next render; this timeout lets the promise of `pick`
    // settle before the next step.
    await new Promise((resolve) => setTimeout(resolve))
  }

// prettier-ignore
it.each<[string, (string | number)[], Step[], (string | number)[][]]>([
  ['one down', [1, 2, 3], [drag(30, 100)], [['b', 1], ['a', 2], ['c', 3]]],
  ['the last to the top', ['10', '20', '30'], [drag(170, 20)], [['c', 10], ['a', 20], ['b', 30]]],
  ['two drags', [1, 2, 3], [drag(30, 170), drag(30, 100)], [['c', 1], ['b', 2], ['a', 3]]],
  ['back to where it was', [1, 2, 3], [drag(30, 60)], [['a', 1], ['b', 2], ['c', 3]]],
  ['from the border of two rows', [1, 2, 3], [drag(70, 200)], [['a', 1], ['b', 2], ['c', 3]]],
  ['from below the rows', [1, 2, 3], [drag(215, 20)], [['a', 1], ['b', 2], ['c', 3]]],
  ['one removed after a drag', [1, 2, 3], [drag(30, 170), remove('c')], [['b', 1], ['a', 3]]],
  ['two added', [1, 2, 3], [add('d', 'a')], [['a', 1], ['b', 2], ['c', 3], ['d', '4'], ['a', '5']]],
  ['two added to none', [], [add('x', 'y')], [['x', '1'], ['y', '2']]],
  // the twin that came later stands first when the other one is removed
  ['one of twins removed', [1, 2], [add('a'), drag(170, 20), remove('a'), drag(30, 100)], [['b', 1], ['a', 3]]],
])('hands over the order on the screen: %s', async (_, numbers, steps, order) => {
  given.rows = numbers.map((Sort, i) => ({ ProcessNick: 'abc'[i], Sort }))
  // Compared at the end: renumbering must not reach the rows that were handed in.
  const before = structuredClone(given.rows)
  const page = mount(selectCraftSort, { global: { stubs: { Popup: true } } })
  for (const step of steps) await step(page)
  await press(page, '保存工序')
  // The mock is shared and its calls add up over the cases, so only the last belongs to this one.
  const rows = answer.mock.lastCall![0] as Record<string, string>[]
  expect(rows.map(({ ProcessNick, Sort }) => [ProcessNick, Sort])).toEqual(order)
  expect(given.rows).toEqual(before)
})
