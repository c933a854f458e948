import { computed } from 'vue'
import { otherList } from '@/api/lists'
import { $api } from '@/api/modules'
import { toTree, type Row } from '@/utils/records'

export interface TreeNode {
  value: string
  label: string
  children?: TreeNode[]
}

interface Source {
  load: () => Promise<object[] | null>
  id: string
  label: string
  parent: string
  /** All ids from the root down are kept, joined by ",", instead of the last one. */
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

/** For setup(): the nodes of a kind, none until they have arrived, and what a tap waits for. */
export function useTree(kind?: TreeKind) {
  if (!kind) return { nodes: undefined, load: () => undefined }
  const source: Source = trees[kind]
  const rows = otherList(kind, source.load, true)
  return { nodes: computed(() => nodesOf(rows.value, source)), load: rows.load }
}

const nodesOf = (list: object[], { id, label, parent }: Source) =>
  leafless(
    toTree({
      array: list as Row[],
      idField: id,
      parentIdField: parent,
      each: (row): TreeNode => ({
        value: String(row[id]),
        label: String(row[label] ?? ''),
      }),
    }),
  )

/** The control takes a node with a list of children, be it empty, for one that leads on. */
const leafless = (nodes: TreeNode[]): TreeNode[] =>
  nodes.map(({ children = [], ...node }) =>
    children.length ? { ...node, children: leafless(children) } : node,
  )
