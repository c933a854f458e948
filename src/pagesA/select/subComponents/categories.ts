import type { Row } from '@/store'
import { toTree, type Tree } from '@/utils/records'

/** A material category as the server lists it, in any order. */
export interface Category extends Row {
  CategoryId: string
  /** Its code. */
  CategoryName: string
  CategoryNick: string
  /** The ids of those above it, joined by ","; the last one is its parent. */
  CategoryParent: string
  /** Empty at the top level. */
  CategoryRoot: string
}
export type CategoryNode = Tree<{ Id: string; name: string }>

/** All categories under one root, every level in the order of its codes. */
export function treeOfCategories(categories: readonly Category[]): CategoryNode {
  const byCode = categories.toSorted((a, b) => (a.CategoryName < b.CategoryName ? -1 : 1))
  const children = toTree({
    array: byCode.map((row) => ({ ...row, CategoryParent: row.CategoryRoot ? row.CategoryParent : '' })),
    idField: 'CategoryId',
    parentIdField: 'CategoryParent',
    each: ({ CategoryId, CategoryName, CategoryNick }) => ({
      Id: CategoryId,
      name: `${CategoryName}  ${CategoryNick}`,
    }),
  })
  return { Id: '', name: '全部分类', children }
}
