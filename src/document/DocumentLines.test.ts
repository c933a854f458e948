// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, reactive } from 'vue'
import { salesOutstore } from '@/lines/kinds/salesOutstore'
import type { Row } from '@/utils/records'
import DocumentLines from './DocumentLines.vue'

// Keeps the rest of the host module real and replaces only the page, which has nothing to offer
// here.
vi.mock('@/host', async (original) => ({ ...(await original<object>()), usePage: () => ({}) }))

test('the line that comes back from its editor takes the place of the old one; a closed editor changes nothing', async () => {
  const record: { Details: Row[] } = reactive({ Details: [{ Remark: '' }, { Remark: '旧' }] })
  // Stands in for the real editor: it exposes an open() that does nothing, and the test emits its
  // events by hand.
  const Editor = defineComponent({
    emits: ['edit', 'confirm', 'close'],
    setup: (_, { expose }) => expose({ open() {} }),
    render: () => null,
  })
  const lines = mount(DocumentLines, {
    props: {
      document: { record, editable: true } as never,
      kind: salesOutstore,
      pageKey: 'sales/manage/outstore',
    },
    global: { stubs: { LineEditor: Editor } },
  })
  const editor = lines.findComponent(Editor)
  // Opens the second line, lets the editor emit the events in the given order and tells the
  // remarks of all lines, so a change to the wrong line shows too.
  const edit = async (...events: [string, Row?][]) => {
    await lines.findAll('[aria-label=修改]')[1]!.trigger('click')
    for (const [name, line] of events) editor.vm.$emit(name as 'close', line)
    await flushPromises()
    return record.Details.map(({ Remark }) => Remark)
  }
  expect(await edit(['close'])).toEqual(['', '旧'])
  // The close that follows a confirm must not bring the old line back.
  expect(await edit(['confirm', { Remark: '新' }], ['close'])).toEqual(['', '新'])
})
