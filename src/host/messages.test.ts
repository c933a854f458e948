import { expect, test } from 'vitest'
import { toast, toastState } from './messages'

test('how something has ended that the user has left stands above what follows', () => {
  const shown = (text: string, isOutcome?: true) => {
    toast(text, { isOutcome })
    return toastState.text
  }
  expect(shown('加载失败')).toBe('加载失败')
  expect(shown('订单：可能已经保存', true)).toBe('订单：可能已经保存')
  for (const next of ['登录失败', '登录失败']) expect(shown(next)).toBe(`订单：可能已经保存\n${next}`)
})
