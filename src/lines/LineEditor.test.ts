// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { PICK } from '@/component/pick'
import { toastState } from '@/host/messages'
import type { Row } from '@/utils/records'
import { purchaseReturn } from './kinds/purchaseInstore'
import { purchaseOrder } from './kinds/purchaseOrder'
import LineEditor from './LineEditor.vue'
import { rowsOf } from './lineKind'

// Vitest hoists these mocks above the imports. All of the host stays real but `usePage`, since no
// page is mounted here.
vi.mock('@/host', async (original) => ({ ...(await original<object>()), usePage: () => ({}) }))
vi.mock('@/api/askErp', () => ({
  // One stock row, whatever is asked. Its nick is null, so the 'B-01' expected below can only come
  // from the name.
  readList: async () => [
    {
      ...{ InventoryBatchNo: 'R1', InventoryQuantity: 9 },
      ...{ InventoryPlaceId: 'b', InventoryPlaceName: 'B-01', InventoryPlaceNick: null },
    },
  ],
}))

test('the place of a typed batch reaches its document though the editor is closed at once', async () => {
  // Draws nothing; it stands in for the form so that the test can emit `change` by hand.
  const DataForm = defineComponent({ name: 'DataForm', emits: ['change'], render: () => null })
  const editor = mount(LineEditor, {
    props: { kind: purchaseReturn },
    global: { stubs: { DataForm, myPopup: { template: '<div><slot /></div>' } } },
  })
  const line: Row = { StockBillEntry_Stock: 'w1', StockBillEntry_BatchNo: 'R0', StockBillEntry_Quantity: 5 }
  await editor.vm.open(line)
  const batch = rowsOf(purchaseReturn, line, 'page', true).find(({ label }) => label === '批号')
  // Nothing is awaited between this and the click, so the lookup of R1's place is still pending
  // when the editor closes.
  editor.findComponent(DataForm).vm.$emit('change', { StockBillEntry_BatchNo: 'R1' }, batch)
  await editor.get('[aria-label=关闭]').trigger('click')
  await flushPromises()
  const edits = editor.emitted<[Row]>('edit')!.map(([changes]) => changes)
  // The edits are laid over the line in the order they came, so a late one that brings the place
  // counts as well as the first.
  expect(Object.assign(line, ...edits)).toMatchObject({
    StockBillEntry_BatchNo: 'R1',
    StockPlaceCategoryNick: 'B-01',
    PlaceDetails: [{ StockBillEntryPlaceDetail_PlaceId: 'b' }],
  })
})

// The cases differ only in the attribute's value: empty asks for the length, '3' gets past that to
// the unit.
test.each([
  ['an attribute that its formula may ask for', '', '请输入长度'],
  ['another unit, before the price that waits for it', '3', '该单位无法换算，请选择其他单位'],
])('a line that nobody can convert asks for %s', async (_, length, text) => {
  const editor = mount(LineEditor, {
    props: { kind: purchaseOrder },
    global: {
      provide: { [PICK as symbol]: undefined },
      stubs: { myPopup: { template: '<div><slot /></div>' } },
    },
  })
  const attribute = {
    OrderExtendAttr_PId: 'length',
    OrderExtendAttr_Name: '长度',
    OrderExtendAttr_Type: 2,
    OrderExtendAttr_CalcInventory: true,
    OrderExtendAttr_Value: length,
  }
  // Quantity 10 stands against an `MQuantity` of 0, and the price is 0 too: with the length filled
  // in, the message must be about the unit, not the price.
  await editor.vm.open({
    units: [{ Id: 'roll', Nick: '卷' }],
    PurchaseOrderEntry_Unit: 'roll',
    PurchaseOrderEntry_Quantity: 10,
    PurchaseOrderEntry_MQuantity: 0,
    PurchaseOrderEntry_Price: 0,
    PurchaseOrderEntry_AllExtendAttr: JSON.stringify([attribute]),
  })
  await editor.get('footer button').trigger('click')
  await flushPromises()
  expect(toastState.text).toBe(text)
})
