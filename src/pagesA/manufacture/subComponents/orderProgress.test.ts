/*
 * Checks that columns gathered from two answers give each process once, in route order and with
 * its progress.
 */
import { expect, test } from 'vitest'
import { attributesIn, knownColumns, stepsIn } from './orderProgress'

const step = (title: string, SORT: number) => ({ dataIndex: `${title}${SORT}`, title, SORT })
const colour = { dataIndex: 'colour', title: '颜色', LOCATION: 1 }

test('each row has its processes in the order of its route, whichever answer told of them first', () => {
  const columns = knownColumns(
    knownColumns([], [step('清洗', 3), colour, step('下料', 1), step('下料', 1), step('清洗', 2)]),
    [step('下料', 1), step('铣削', 2), colour],
  )
  const told = (row: object) =>
    stepsIn({ AssignProductQuantity: 3, ...row }, columns).map(({ title, state }) => `${title} ${state}`)
  // Of 3 planned, 3 done is a tick, 2 is 67% and 1 is 33%; 清洗2 is null, so that step is left out.
  expect(told({ 清洗3: 1, 铣削2: 2, 下料1: 3, 清洗2: null })).toEqual(['下料 ✓', '铣削 67%', '清洗 33%'])
  // 0 is a value, so its step stays, and 4 of 3 is still a tick.
  expect(told({ 清洗2: 0, 下料1: 4, colour: '' })).toEqual(['下料 ✓', '清洗 0%'])
  expect(attributesIn({ colour: '' }, columns)).toHaveLength(1)
})
