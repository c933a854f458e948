/*
 * Checks that the store keeps values by identity and that a reset renews both fields and epoch;
 * the tests share one store, so what one writes stays until a reset.
 */
import { computed } from 'vue'
import { expect, test } from 'vitest'
import { changeVuex, resetState, store, storeEpoch } from '.'

test('a field holds the very value, and a record written back reaches its readers', () => {
  const line = { quantity: 1, total: () => 5 }
  changeVuex({ name: 'editData', data: line })
  const quantity = computed(() => store.editData.quantity)
  expect(quantity.value).toBe(1)
  expect(store.editData).toBe(line)

  line.quantity = 2
  // The same object again: its ref sees no new value, so only `triggerRef` makes the computed drop
  // its cached 1.
  changeVuex({ name: 'editData', data: line })
  expect(quantity.value).toBe(2)
})

test('a reset leaves nothing behind and tells late answers from new ones', () => {
  const before = storeEpoch()
  const customers = store.customerList
  // Changes the store's own array in place, which a reset that reused its initial lists would
  // bring back.
  customers.push({ F_Id: '1', Customer_Nick: 'left over' })
  changeVuex({ name: 'FieldPowers', data: {} })
  changeVuex({ name: 'chooseRadio', data: null })
  resetState()
  expect(store.customerList).toEqual([])
  expect([store.FieldPowers, store.chooseRadio, store.isCloseModal]).toEqual([null, {}, null])
  expect(storeEpoch()).not.toBe(before)
})
