import type { MaterialCategory } from '@/store'
import { toTree, type Tree } from '@/utils/records'

export type CategoryNode = Tree<{ Id: string; name: string }>

/** All categories, which come in any order, under one root: every level in the order of its codes. */
export function treeOfCategories(categories: readonly MaterialCategory[]): CategoryNode {
  const byCode = categories.toSorted((a, b) => (a.CategoryName < b.CategoryName ? -1 : 1))
  const children = toTree({
    array: byCode.map((row) => ({ ...row, CategoryParent: row.CategoryRoot ? row.CategoryParent : '' })),
    idField: 'CategoryId',
    parentIdField: 'CategoryParent',
    each: ({ CategoryId, CategoryName, CategoryNick }) => ({
      Id: CategoryId,
      name: [CategoryName, CategoryNick].join('  '),
    }),
  })
  return { Id: '', name: '全部分类', children }
}
