// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { cover } from './covers'
import { toast, toastState } from './messages'
import Messages from './Messages.vue'

test('how something has ended that the user has left stands above what follows', () => {
  const shown = (text: string, isOutcome?: true) => {
    toast(text, { isOutcome })
    return toastState.text
  }
  // A plain failure sets no outcome, so the next toast replaces it whole.
  expect(shown('加载失败')).toBe('加载失败')
  expect(shown('订单：可能已经保存', true)).toBe('订单：可能已经保存')
  // Only the outcome is kept, not what was put below it, so the second pass gives two lines again,
  // not three.
  for (const next of ['登录失败', '登录失败']) expect(shown(next)).toBe(`订单：可能已经保存\n${next}`)
})

test('a message that keeps taps out lets them in again, whatever opens and is told meanwhile', async () => {
  mount(Messages)
  const isLocked = () => document.body.classList.contains('van-toast--unclickable')
  toast('结束时间不得小于开始时间', { mask: true })
  await expect.poll(isLocked).toBe(true)
  // The cover raises `lastCover`, but while a masked toast shows, the next one takes over its
  // `over`.
  cover(() => {})
  toast('加载失败', { ms: 20 })
  await expect.poll(isLocked).toBe(false)
})
