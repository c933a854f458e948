// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { HostPage } from '@/host'
import { emit } from '@/host/bus'
import { labelsOf, notNow } from './labels'
import ScanBox from './ScanBox.vue'

/**
 * The mock factory puts `toast` into its result as soon as it runs, while the imports still load,
 * so `toast` has to be hoisted along. `page` is read inside functions that are called later, so a
 * plain constant does.
 */
const toast = vi.hoisted(() => vi.fn())
const page = { active: true } as HostPage
vi.mock('@/host', async () => ({
  ...(await import('@/host/bus')),
  usePage: () => page,
  isFree: () => page.active,
  ask: async () => true,
  toast,
}))

test('labels are handled one after the other; one is refused, and one without an answer holds the others', async () => {
  const lines: string[] = []
  let loss: object | undefined
  const take = vi.fn(async (label: string) => {
    // `a` takes 20 ms and the others next to none: handled side by side, `b` would get into
    // `lines` ahead of `a`.
    await new Promise((resolve) => setTimeout(resolve, label === 'a' ? 20 : 0))
    if (label === 'void') throw { end: 'refused', envelope: { Message: '标签已作废' } }
    // Read after the wait, so a test can set or clear `loss` between two scans and the next try
    // sees it.
    if (loss) throw loss
    lines.push(label)
  })
  const box = mount(ScanBox, { props: { take }, attachTo: document.body })
  const scan = async (...labels: string[]) => {
    for (const label of labels) {
      await box.get('input').setValue(label)
      // some scanners end with the one, some with the other
      await box.get('input').trigger('keydown', { key: label === 'a' ? 'Tab' : 'Enter' })
    }
  }
  const waiting = () => box.emitted('update:waiting')?.at(-1)

  await scan('void')
  await vi.waitFor(() => expect(waiting()).toEqual([0]))
  await scan('a', 'void', 'b')
  // The count includes the label still being handled, and the field is already empty for the next
  // scan.
  expect([waiting(), box.get('input').element.value]).toEqual([[3], ''])
  await vi.waitFor(() => expect(waiting()).toEqual([0]))
  expect(lines).toEqual(['a', 'b'])
  // alone it needs no name
  expect(toast.mock.calls.map(([text]) => text)).toEqual(['标签已作废', 'void：标签已作废'])

  loss = { end: 'unreachable', errMsg: 'offline' }
  await scan('c', 'd')
  // `c` failed without an answer, so it isn't dropped as `void` was: it waits together with `d`.
  await vi.waitFor(() => expect(box.get('[role=alert]').text()).toContain('2 个标签未处理'))
  loss = undefined
  // whatever has the focus: the next one tries again
  ;(document.activeElement as HTMLElement).blur()
  for (const key of ['e', 'Enter']) dispatchEvent(new KeyboardEvent('keydown', { key }))
  // The keys went to the window, not to the field. They still make up the label `e`, and its
  // arrival has `c` and `d` tried again ahead of it.
  await vi.waitFor(() => expect(lines.join('')).toBe('abcde'))
  await flushPromises()
  expect(box.find('[role=alert]').exists()).toBe(false)
  expect(document.activeElement).toBe(box.get('input').element)

  // Also a refusal, but one of the login and not of the label, so `f` and `g` have to be kept.
  loss = { end: 'refused', status: 200, envelope: { Succeed: false, Data: 'Token过期！' } }
  await scan('f', 'g')
  await vi.waitFor(() => expect(box.get('[role=alert]').text()).toContain('2 个标签未处理'))
  loss = undefined
  // the same user has logged in again
  emit('resumed')
  await vi.waitFor(() => expect(lines.join('')).toBe('abcdefg'))
})

test('labels that their page puts off wait, and the next ones pass them', async () => {
  const lines: string[] = []
  let isEditing = true
  const take = async (label: string) => {
    if (isEditing && label !== 'A-01') throw notNow
    lines.push(label)
  }
  const box = mount(ScanBox, { props: { take } })
  const labels = labelsOf(page)
  for (const label of ['nuts', 'A-01', 'bolts']) labels.enter(label)
  await flushPromises()
  // `A-01` came second and is through, while `nuts` and `bolts` are still counted as waiting.
  expect([lines, box.emitted('update:waiting')?.at(-1)]).toEqual([['A-01'], [2]])
  isEditing = false
  labels.resume()
  await flushPromises()
  // After `resume` the two go in the order in which they came.
  expect([lines, box.emitted('update:waiting')?.at(-1)]).toEqual([['A-01', 'nuts', 'bolts'], [0]])
})
