// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { cache } from '@/session/cache'
import { mayRun, movedTo, nextRun, previousRun, productsOf, rowsBeyond, rowsIn } from './runSteps'

// Codes come as text and as number here because the lookups compare them as strings. The last row
// has no code: `String(undefined)` matches no step, so both directions give undefined.
test.each([
  ['10000', '11200', undefined],
  [11200, '11300', '10000'],
  ['11300', '11500', '11200'],
  [11500, undefined, '11300'],
  [undefined, undefined, undefined],
])('from %s on to %s, back to %s', (run, next, previous) => {
  expect([nextRun(run), previousRun(run)]).toEqual([next, previous])
})

/**
 * The ids follow the index, `p0` to `p4`. `p4` has no state: it equals no code, and as NaN it is
 * never greater than one, so no case expects it.
 */
const order = {
  F_Id: 'o',
  Assign_Name: 'SC1',
  // one was added and never saved
  Children: ['10000', 11200, '11300', 11500, undefined].map((AssignProduct_Run, i) => ({
    F_Id: `p${i}`,
    AssignProduct_Run,
  })),
}

test.each([
  ['10000', [0], [1, 2, 3]],
  ['11200', [1], [2, 3]],
  ['11300', [2], [3]],
  ['11500', [3], []],
])('of an order with products in every state some are in %s, others beyond it', (run, inIt, beyond) => {
  const rows = productsOf(order)
  const entries = (numbers: number[], AssignProductRun: unknown) =>
    numbers.map((i) => ({
      AssignId: 'o',
      AssignName: 'SC1',
      AssignProductId: `p${i}`,
      AssignProductRun,
    }))
  // At 11500 `nextRun` gives undefined, so the row for `p3` is expected without a state.
  expect(movedTo(nextRun(run), rowsIn(rows, run))).toEqual(entries(inIt, nextRun(run)))
  // Back to 10000, for instance, takes `p1`, `p2` and `p3`, and each gets the target state, not
  // its own previous one.
  expect(movedTo(run, rowsBeyond(rows, run))).toEqual(entries(beyond, run))
})

test('the steps that the menu grants', () => {
  const entry = (id: string, nick: string) => ({ id, path: '', btns: [{ name: '', nick }] })
  // The granting entry lies inside a group, so the search has to go below the top level. 下达 is
  // granted under another id only, which must not count.
  const routes = [
    { id: 'group', path: '', routes: [entry('f3bd678b-f569-4923-ac8e-0be291660602', '开工')] },
    entry('other', '下达'),
  ]
  cache.set('userMenus', { id: '', path: '', routes })
  expect([mayRun('开工'), mayRun('下达')]).toEqual([true, false])
})
