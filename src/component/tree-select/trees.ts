import { onScopeDispose, shallowRef } from 'vue'
import { $api } from '@/api/modules'
import { storeEpoch } from '@/store'
import { toTree, type Row } from '@/utils/records'

export interface TreeNode {
  value: string
  label: string
  /** The ids from the root down to here, joined by ",". */
  path: string
  children?: TreeNode[]
}

interface Source {
  load: () => Promise<object[] | null>
  id: string
  label: string
  parent: string
  /** The path is kept instead of the id. */
  keepsPath?: true
}
const category = { id: 'CategoryId', label: 'CategoryNick', parent: 'CategoryParent' }

export const trees = {
  department: {
    load: $api.department.getAll,
    id: 'DepartmentId',
    label: 'DepartmentNick',
    parent: 'ParentDepartment',
  },
  materialType: { ...category, load: $api.materialType.getAll, keepsPath: true },
  materialFamily: { ...category, load: $api.materialFamily.getAll },
} satisfies Record<string, Source>
export type TreeKind = keyof typeof trees

/** Lists in use, each with how many show it: those that show together share one request. */
const shared = new Map<string, { users: number; list: Promise<object[] | null> }>()

/** For setup(): the nodes of a kind, none until they have arrived. A failure is told by the request itself. */
export function useTree(kind?: TreeKind) {
  const tree = shallowRef<TreeNode[]>([])
  if (!kind) return tree
  const source: Source = trees[kind]
  const key = `${storeEpoch()} ${kind}`
  const use = shared.get(key) ?? { users: 0, list: source.load() }
  shared.set(key, use)
  use.users++
  onScopeDispose(() => {
    if (!--use.users) shared.delete(key)
  })
  use.list.then(
    (list) => (tree.value = nodesOf(list, source)),
    () => {},
  )
  return tree
}

const nodesOf = (list: object[] | null, { id, label, parent }: Source) =>
  leafless(
    toTree({
      array: list as Row[] | null,
      idField: id,
      parentIdField: parent,
      each: (row, above?: { path: string }): TreeNode => ({
        value: String(row[id]),
        label: String(row[label] ?? ''),
        path: above ? `${above.path},${row[id]}` : String(row[id]),
      }),
    }),
  )

/** The control takes a node with a list of children, be it empty, for one that leads on. */
const leafless = (nodes: TreeNode[]): TreeNode[] =>
  nodes.map(({ children = [], ...node }) =>
    children.length ? { ...node, children: leafless(children) } : node,
  )
