/*
 * Checks `toTree` with repeated, self-parented and orphaned items in one list.
 */
import { expect, test } from 'vitest'
import { toTree } from './records'

// "b" stands under both "a" and "c", but "b2" is placed once, under the "b" reached first.
test('a tree of departments, each under its last-named parent and once', () => {
  const departments = [
    { id: 'b2', parent: 'x,a,b' },
    { id: 'a', parent: '' },
    { id: 'b', parent: 'x,a' },
    { id: 'c', parent: '' },
    { id: 'b', parent: 'c' },
    { id: 'loop', parent: 'loop' },
    { id: 'lost', parent: 'gone' },
  ]
  const tree = toTree({
    array: departments,
    parentIdField: 'parent',
    childrenArrName: 'items',
    // Nodes carry no id: children are found by the id of the item.
    each: ({ id }, parent?: { path: string }) => ({ path: parent ? `${parent.path},${id}` : id }),
  })
  expect(tree).toEqual([
    { path: 'a', items: [{ path: 'a,b', items: [{ path: 'a,b,b2', items: [] }] }] },
    { path: 'c', items: [{ path: 'c,b', items: [] }] },
  ])
})
