import { expect, test, vi } from 'vitest'
import { surely, underWay } from '@/utils/underWay'
import { actionsEnded } from './actionsEnded'

vi.mock('@/host', () => ({ showLoading: () => () => {}, topPage: () => undefined }))
vi.useFakeTimers()

const after = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

test.each([
  [
    'asks twice, with a pause',
    async () => {
      await surely(after(3000))
      await after(500)
      await surely(after(3000))
    },
    6500,
  ],
  [
    'waits for a user who is elsewhere',
    async () => {
      await surely(after(3000))
      await new Promise(() => {})
    },
    4000,
  ],
])('whoever replaces the login waits for an action that %s', async (_, action, ms) => {
  void underWay(action)
  let isFree = false
  void actionsEnded().then(() => (isFree = true))
  await vi.advanceTimersByTimeAsync(ms - 200)
  expect(isFree).toBe(false)
  await vi.advanceTimersByTimeAsync(400)
  expect(isFree).toBe(true)
})
