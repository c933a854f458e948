/*
 * Runs `actionsEnded` on fake time against the real `underWay` and `surely`, with the host mocked
 * so that a test can choose the top page. The action of the second case never settles, so it is
 * still pending when the last test runs.
 */
import { expect, test, vi } from 'vitest'
import { topPage, type HostPage } from '@/host'
import { surely, underWay } from '@/utils/underWay'
import { actionsEnded } from './actionsEnded'

vi.mock('@/host', () => ({ showLoading: () => () => {}, topPage: vi.fn() }))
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
  // Both looks lie 200 ms from the expected end, wider than the 100 ms between two polls. In the
  // second case that end is 4000, a second after the last `surely`, although the action itself
  // never settles.
  await vi.advanceTimersByTimeAsync(ms - 200)
  expect(isFree).toBe(false)
  await vi.advanceTimersByTimeAsync(400)
  expect(isFree).toBe(true)
})

test('who leaves the page where he waits can go on from another one, which waits, too', async () => {
  const ends: unknown[] = []
  const wait = (page: Partial<HostPage>) => {
    vi.mocked(topPage).mockReturnValueOnce(page as HostPage)
    void actionsEnded().then((isFree) => ends.push(isFree))
  }
  void underWay(() => surely(after(3000)))
  wait({ closed: true })
  await vi.advanceTimersByTimeAsync(2950)
  // The polling that the first wait began still runs at 2950, so this one joins the same promise
  // and goes on after it.
  wait({ closed: false })
  expect(ends).toEqual([])
  // the user above is still elsewhere
  await vi.advanceTimersByTimeAsync(1200)
  expect(ends).toEqual([false, true])
})
