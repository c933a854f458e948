/*
 * Sends one event to listeners inside and outside an effect scope, and collects what they hear in
 * one array.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { emit, listen, useBus } from './bus'

test('handlers run inside emit, go with their component, and leave those of others alone', () => {
  const reported = vi.fn()
  vi.stubGlobal('reportError', reported)
  const heard: unknown[] = []
  const handler = (...data: unknown[]) => heard.push(...data)
  const broken = () => {
    throw new Error('broken')
  }

  const page = effectScope()
  page.run(() => {
    // Comes first, so its throw would silence the others if `emit` let it out.
    useBus('refreshList', broken)
    useBus('refreshList', handler)
  })
  // The same function again, but as an entry of its own, so it outlives the scope.
  const off = listen('refreshList', handler)
  emit('refreshList', 1, 2)
  expect(heard).toEqual([1, 2, 1, 2])
  expect(reported).toHaveBeenCalledOnce()

  page.stop()
  emit('refreshList', 3)
  expect(heard).toEqual([1, 2, 1, 2, 3])
  off()
  emit('refreshList', 4)
  expect(heard).toHaveLength(5)
})
