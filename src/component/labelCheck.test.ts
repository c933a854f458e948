// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { defineComponent, h, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import LabelCheck from './LabelCheck.vue'
import ScanBox from './ScanBox.vue'

/**
 * `vi.mock` is moved above the imports, so what its factory uses has to be hoisted with it.
 */
const toast = vi.hoisted(() => vi.fn())
const covers = vi.hoisted(() => ({ count: 0 }))
vi.mock('@/host', async () => {
  const { watch } = await import('vue')
  // One object for all callers: `labelsOf` keeps a queue for each page object, and a new one each
  // time would split the labels.
  const page = { active: true }
  return {
    usePage: () => page,
    isFree: () => !covers.count,
    // Adds 1 when a popup opens and takes 1 off when it closes, but never goes below 0.
    useCover: (shown: () => boolean) =>
      watch(shown, (isShown) => (covers.count += isShown ? 1 : covers.count && -1)),
    useBus() {},
    toast,
  }
})

test('goods and the place of each are scanned in turn, faster than the server answers', async () => {
  const stored: string[] = []
  const shown = ref(false)
  // the first has no name
  const names = [null, 'A-010 高架', 'A-01 低架', 'B 地面']
  const options = names.map((label) => ({ value: `${label}`, label: label as string }))
  const Page = defineComponent(() => () => [
    h(ScanBox, {
      async take(label: string) {
        await new Promise((resolve) => setTimeout(resolve, 20))
        stored.push(label)
        shown.value = true
      },
    }),
    h(LabelCheck, {
      kind: 'place',
      options,
      show: shown.value,
      'onUpdate:show': (value?: boolean) => (shown.value = !!value),
      onChoose: (place) => (stored[stored.length - 1] += ` → ${place.label}`),
    }),
  ])
  mount(Page, { attachTo: document.body })
  // Looks for the focused field anew at each key, as a scanner's keys go wherever the focus is
  // when a popup opens or closes in between.
  const type = async (text: string) => {
    for (const key of text) {
      const field = document.activeElement as HTMLInputElement
      if (key === '\n') field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
      else {
        field.value += key
        field.dispatchEvent(new Event('input'))
      }
      await nextTick()
    }
  }

  // "a-01" has to find A-01 in spite of its case, and not A-010, which comes first in the list.
  // "C" fits no place, so the popup waits for the next label, and "scr" is left half typed.
  await type('bolts\na-01\nnuts\nC\nb 地面\nscr')
  await vi.waitFor(() => expect(stored).toEqual(['bolts → A-01 低架', 'nuts → B 地面']))
  // a popup that opens or closes leaves a half typed label whole
  await type('ews\nA-0')
  await vi.waitFor(() => expect(stored).toHaveLength(3))
  await vi.waitFor(() => expect((document.activeElement as HTMLInputElement).placeholder).toContain('仓位'))
  await type('1\n')
  await vi.waitFor(() => expect(stored[2]).toBe('screws → A-01 低架'))
  // Names the label C, since others came shortly before it. A single line without an icon shows
  // for 2000 ms.
  expect(toast).toHaveBeenCalledExactlyOnceWith('C：请选择正确的仓位', { ms: 2000 })
})
