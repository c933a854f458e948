/*
 * Checks the category tree by flattening it to one string, in which brackets hold the children of
 * the node before them.
 */
import { expect, it } from 'vitest'
import { treeOfCategories, type CategoryNode } from './categories'

/**
 * `CategoryParent` lists the ancestors from the top down, so its first entry is the root; without
 * parents both are empty.
 */
const category = (CategoryId: string, CategoryName: string, CategoryParent = '') => ({
  CategoryId,
  CategoryName,
  CategoryNick: `${CategoryId}类`,
  CategoryParent,
  CategoryRoot: CategoryParent.split(',')[0]!,
  CategoryFamily: '',
})
const outline = ({ Id, children }: CategoryNode): string =>
  Id + (children.length ? `(${children.map(outline).join(' ')})` : '')

it('puts each category under the last of its parents, every level in the order of its codes', () => {
  const tree = treeOfCategories([
    category('rod', '010202', 'raw,metal'),
    category('pack', '10'),
    category('metal', '0102', 'raw'),
    category('bar', '010201', 'raw,metal'),
    category('goods', '02'),
    category('raw', '01'),
    category('wood', '0101', 'raw'),
    category('lost', '0301', 'gone'),
  ])
  // The root's Id is empty, so the string starts with a bracket. The parent of 'lost' isn't in the
  // list, and the row is left out.
  expect(outline(tree)).toBe('(raw(wood metal(bar rod)) goods pack)')
  expect(tree).toMatchObject({ Id: '', name: '全部分类', children: [{ name: '01  raw类' }, {}, {}] })
})
