// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import type { Row } from '@/utils/records'
import LineTable, { type LineColumn } from './LineTable.vue'

/**
 * One object for all calls of usePage, hoisted so that the mock's factory can reach it.
 */
const page = vi.hoisted(() => ({ showMsg: vi.fn() }))
vi.mock('@/host', async (original) => ({
  ...(await original<object>()),
  usePage: () => page,
  useCover: () => undefined,
}))

const columns: LineColumn[] = [
  { label: '人员', fieldName: 'name', type: 'read', sum: (lines) => `${lines.length} 人` },
  {
    label: '比例',
    fieldName: 'share',
    type: 'number',
    // A typed share sets a second field of its line: 5 gives a `good` of 0.5.
    follow: (share) => ({ good: Number(share) / 10 }),
    // A new line has no share yet and counts as 0.
    sum: (lines) => String(lines.reduce((sum, { share }) => sum + Number(share ?? 0), 0)),
  },
  { label: '仓库', fieldName: 'stock', type: 'choose', all: true, choose: async () => ({ stock: 'S1' }) },
]

/** A table of two workers, told as "name share good stock" for each line. */
function show(props: object = {}) {
  const report = reactive<{ lines: readonly Row[] }>({
    lines: [
      { name: 'A', share: 40 },
      { name: 'B', share: 60 },
    ],
  })
  const table = mount(LineTable, {
    props: {
      columns,
      editable: true,
      lines: report.lines,
      'onUpdate:lines': (lines) => {
        // Stores the lines and passes them back in, as a parent with v-model:lines would.
        report.lines = lines
        void table.setProps({ lines: report.lines })
      },
      ...props,
    },
  })
  const tap = async (selector: string, at = 0) => {
    await table.findAll(selector)[at]!.trigger('click')
    await flushPromises()
  }
  // Typing is followed by a blur, as when the user leaves the field. `at` counts the inputs of the
  // whole table, and only the share column has one, so it is also the number of the line.
  const type = async (at: number, share: string) => {
    const input = table.findAll('input')[at]!
    await input.setValue(share)
    await input.trigger('blur')
  }
  // A missing value leaves its place empty, hence the two spaces in "A 40  S1", where `good` is
  // not set.
  const told = () =>
    report.lines.map(({ name, share, good, stock }) => [name, share, good, stock].join(' ').trim()).join(', ')
  return { table, tap, type, told, sums: () => table.get('.sums').text() }
}

test('lines come and go, the first one stays, and the sums follow', async () => {
  const { table, tap, type, told, sums } = show({
    add: () => ({ name: 'C' }),
    removes: (_: Row, at: number) => at > 0,
  })
  await tap('.add')
  await type(2, '5')
  // The sums of both columns run together as text: 3 people, then 40 + 60 + 5 = 105.
  expect([told(), sums()]).toEqual(['A 40, B 60, C 5 0.5', '3 人105'])
  // Three lines but two buttons, since `removes` refuses the line at 0. The first button therefore
  // belongs to B.
  expect(table.findAll('.remove')).toHaveLength(2)
  await tap('.remove')
  await type(1, '50')
  expect([told(), sums()]).toEqual(['A 40, C 50 5', '2 人90'])
})

test('a choice by the header goes into all lines', async () => {
  const { tap, told } = show()
  await tap('.head .field-row')
  expect(told()).toBe('A 40  S1, B 60  S1')
})

test('its page can refuse a change', async () => {
  // Gives false for a share above 100 without touching the line; otherwise it writes the changes
  // itself and gives the line, which counts as a yes.
  const take = (line: Row, changes: Row) => Number(changes.share) <= 100 && Object.assign(line, changes)
  const { type, told } = show({ take })
  await type(0, '400')
  await type(1, '30')
  expect(told()).toBe('A 40, B 30 3')
})

test('of a wide table the columns near the screen are drawn, and keep what was typed in one that goes', async () => {
  // 200 columns of 100px make 20,000px, far more than a screen.
  const samples = Array.from({ length: 200 }, (_, i) => ({ ...columns[1]!, fieldName: `v${i}`, width: 100 }))
  const { table } = show({ columns: samples, lines: [reactive({ v0: 1 })] })
  // An element takes the focus only while it is part of the document.
  document.body.append(table.element)
  const first = table.get<HTMLInputElement>('input')
  first.element.focus()
  // No blur here: the value must reach the line although its input is scrolled away while still
  // focused.
  await first.setValue('7')
  const scroll = table.get('.scroll')
  scroll.element.scrollLeft = 10_000
  await scroll.trigger('scroll')
  expect(table.props('lines')[0]).toMatchObject({ v0: 7 })
  expect(table.findAll('input').length).toBeLessThan(100)
  // The columns left out on the left are replaced by padding, so the rest keep their places:
  // 6000px to 6900px stand for 60 to 69 columns, while the screen begins at column 100.
  expect(table.get('.head').attributes('style')).toMatch(/padding-left: 6\d00px/)
})
