// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import Tool from '@/common/tool'
import { changeVuex } from '@/store'
import type { Row } from '@/utils/records'
import { drawCell, type Cell } from './card'
import InfoCard from './InfoCard.vue'

test('a tap does one thing', async () => {
  const copy = vi.spyOn(Tool, 'copyText').mockResolvedValue()
  const card = {
    head: [{ field: 'no', copy: true } as const, { field: 'order', link: 'order' }],
    lines: [{ field: 'bill', copy: 'open', icon: 'bill' } as const],
    title: 'name',
  }
  const happened: string[] = []
  const told = (name: string) => () => happened.push(name)
  const on = { onClick: told('click'), onMore: told('more'), onLink: told('link') }
  const props = { row: { no: 'A1', order: 'B1', name: '轴', bill: 'C1' }, card, ticked: () => false }

  const drawn = mount(InfoCard, { props: { ...props, ...on } })
  // Five taps, but four events: the copy icon only copies A1 and must not open the row as well.
  // The circle counts as a tap on the card here, because nobody listens to `tick`.
  for (const part of ['.title', '.tick', '.copy-icon', '[aria-label=更多]', '.link'])
    await drawn.find(part).trigger('click')
  expect(happened).toEqual(['click', 'click', 'more', 'link'])
  expect(copy).toHaveBeenCalledExactlyOnceWith('A1')
  // The icon has no `data-tap` of its own. The span around it carries `copy-open` with the text
  // C1, so one tap both copies the bill and opens the row.
  await drawn.find('.van-icon-bill').trigger('click')
  expect(happened.pop()).toBe('click')
  expect(copy).toHaveBeenLastCalledWith('C1')

  // a page that listens to the circle has it apart from the card
  happened.length = 0
  await mount(InfoCard, { props: { ...props, ...on, onTick: told('tick') } })
    .find('.tick')
    .trigger('click')
  expect(happened).toEqual(['tick'])
})

// Each case is a cell, a row and the text drawn; undefined means that the cell is left out, while
// '' is a cell without text. 5 minus 5 shows '0', since a difference is already a text when it is
// checked for being empty, whereas a plain 0 counts as empty and loses its suffix, too. An empty
// `d` leaves 3.456 unrounded.
test.each<[Cell, Row, string | undefined]>([
  [{ field: ['a', 'b'], unit: 'u' }, { a: 'x', u: '件' }, 'x 件'],
  [{ field: 'a', or: 'b' }, { a: '', b: 'y' }, 'y'],
  [{ field: 'a', empty: '0' }, { a: null }, '0'],
  [{ field: 'a', ifFilled: true }, { a: 0 }, undefined],
  [{ field: 'a', minus: 'b' }, { a: 5, b: 5 }, '0'],
  [{ field: 'a', minus: 'b' }, { a: '1,005', b: 5 }, '1000'],
  [{ field: 'a' }, { a: 0.1 + 0.2 }, '0.3'],
  [{ text: () => 10 / 3 }, {}, '3.3333'],
  [{ text: () => 0.0065432 / 10 }, {}, '0.0006543'],
  [{ field: 'a', yesNo: true }, {}, '否'],
  [{ field: 'a', digits: 2 }, { a: 1234.567 }, '1,234.57'],
  [{ field: 'a', digits: 'd' }, { a: 3.456, d: '' }, '3.456'],
  [{ field: 'a', suffix: '%' }, { a: 0 }, ''],
  [{ field: 'a' }, { a: '2026-01-05T08:30:00' }, '2026-01-05 08:30:00'],
  [{ field: 'a', nameIn: 'userListToSelectList' }, { a: 7 }, '王芳'],
  [{ field: 'a', nameIn: 'userListToSelectList' }, { a: '8' }, ''],
  [{ field: 'a', nameIn: 'userListToSelectList', orId: true }, { a: '李四' }, '李四'],
  [{ field: 'a', nameIn: ['departmentList', 'DepartmentId', 'DepartmentNick'] }, { a: 'd' }, '车间'],
])('%o of %o', (cell, row, text) => {
  // Names are looked up in the store at the time of drawing, so the lists must be there first. Ids
  // are compared as texts: the row's 7 finds '7'.
  changeVuex({ name: 'userListToSelectList', data: [{ value: '7', label: '王芳' }] })
  changeVuex({ name: 'departmentList', data: [{ DepartmentId: 'd', DepartmentNick: '车间' }] })
  expect(drawCell(cell, row)?.text).toBe(text)
})
