export type Row = Record<string, unknown>

/** Values under their names in a record: `Name` of a "SalesOrder" is `SalesOrder_Name`. */
export const prefixed = <Value>(prefix: string, values: Record<string, Value>): Record<string, Value> =>
  Object.fromEntries(Object.entries(values).map(([ending, value]) => [`${prefix}_${ending}`, value]))

/** A copy of lists and records down to the last level; all other values, such as dates and files, are shared. */
export function deepCopy<Value>(value: Value): Value
export function deepCopy(value: unknown): unknown {
  if (Array.isArray(value)) return value.map((element) => deepCopy(element))
  if (Object.prototype.toString.call(value) !== '[object Object]') return value
  return Object.fromEntries(Object.entries(value as Row).map(([name, field]) => [name, deepCopy(field)]))
}

export type Tree<Node, Children extends string = 'children'> = Node & {
  [Name in Children]: Tree<Node, Children>[]
}

/**
 * Makes a tree of a flat list. Roots are the items whose parent id is ''; of a parent id that lists all ancestors
 * ("a,b") the last counts; what hangs on no root is left out. `each` makes an item's node.
 */
export function toTree<
  Item extends object,
  Node extends object = Item,
  Children extends string = 'children',
>({
  array,
  idField = 'id',
  parentIdField = 'parentId',
  childrenArrName = 'children' as Children,
  each = (item) => item as unknown as Node,
}: {
  array?: readonly Item[] | null
  idField?: string
  parentIdField?: string
  childrenArrName?: Children
  each?: (item: Item, parent?: Tree<Node, Children>) => Node
}): Tree<Node, Children>[] {
  // the last comes first, so that pop gives them in order and no item is placed twice
  const waiting = new Map<unknown, Item[]>()
  for (const item of [...(array ?? [])].reverse()) {
    const path = (item as Row)[parentIdField]
    const parentId = typeof path === 'string' ? path.slice(path.lastIndexOf(',') + 1) : path
    const siblings = waiting.get(parentId)
    if (siblings) siblings.push(item)
    else waiting.set(parentId, [item])
  }

  const place = (id: unknown, nodes: Tree<Node, Children>[], parent?: Tree<Node, Children>) => {
    const items = waiting.get(id || '')
    for (let item = items?.pop(); item; item = items?.pop()) {
      // assigned, not spread: several times as fast with thousands of items
      const node = Object.assign({}, each(item, parent)) as Tree<Node, Children>
      const children: Tree<Node, Children>[] = []
      ;(node as Row)[childrenArrName] = children
      place((item as Row)[idField], children, node)
      nodes.push(node)
    }
    return nodes
  }
  return place('', [])
}
