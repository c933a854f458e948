// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import type { Row } from '@/utils/records'
import { purchaseReturn } from './kinds/purchaseInstore'
import LineEditor from './LineEditor.vue'
import { rowsOf } from './lineKind'

vi.mock('@/host', async (original) => ({ ...(await original<object>()), usePage: () => ({}) }))
vi.mock('@/api/askErp', () => ({
  readList: async () => [{ InventoryBatchNo: 'R1', InventoryPlaceId: 'b', InventoryQuantity: 9 }],
}))

test('the place of a typed batch reaches its document though the editor is closed at once', async () => {
  const DataForm = defineComponent({ name: 'DataForm', emits: ['change'], render: () => null })
  const editor = mount(LineEditor, {
    props: { kind: purchaseReturn },
    global: { stubs: { DataForm, myPopup: { template: '<div><slot /></div>' } } },
  })
  const line: Row = { StockBillEntry_Stock: 'w1', StockBillEntry_BatchNo: 'R0', StockBillEntry_Quantity: 5 }
  await editor.vm.open(line)
  const batch = rowsOf(purchaseReturn, line, 'page', true).find(({ label }) => label === '批号')
  editor.findComponent(DataForm).vm.$emit('change', { StockBillEntry_BatchNo: 'R1' }, batch)
  await editor.get('[aria-label=关闭]').trigger('click')
  await flushPromises()
  const edits = editor.emitted<[Row]>('edit')!.map(([changes]) => changes)
  expect(Object.assign(line, ...edits)).toMatchObject({
    StockBillEntry_BatchNo: 'R1',
    PlaceDetails: [{ StockBillEntryPlaceDetail_PlaceId: 'b' }],
  })
})
