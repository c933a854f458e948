import type { StyleValue } from 'vue'
import type { Attachment } from '@/component/upload-file/attachment'
import type { Row } from '@/utils/records'

// A designed form is a tree of controls, stored as JSON text with the entered values in it. Others than this app
// read it, so what isn't edited here stays as it came.

/** An entry of a list: of a select by `label`, of a tree by `title`. */
export interface Choice extends Row {
  key?: unknown
  value?: unknown
  label?: string
  title?: string
  children?: Choice[] | null
}

export interface TableColumn extends Row {
  title?: string
  /** The control of its cells is the first child's first child. */
  childrens?: { childrens?: FormDesignNode[] }[]
}

export interface ControlProps extends Row {
  /** By this name the steps of a flow open fields and ask for them. */
  name?: string
  value?: unknown
  label?: string
  placeholder?: string
  content?: string
  className?: string
  style?: StyleValue
  disabled?: boolean
  afterNodeVisible?: boolean
  showTime?: unknown
  /** Width of a "Col", of all that stand in its row. */
  span?: number
  routes?: { breadcrumbName?: string }[]
  options?: Choice[]
  selectData?: Choice[] | null
  treeData?: Choice[] | null
  initDynamicDataPath?: string
  checkedChildren?: unknown
  unCheckedChildren?: unknown
  columns?: TableColumn[]
  dataSource?: Row[] | null
}

export interface FormDesignNode extends Row {
  id?: string | number
  type: string
  /** In a flat form: the id of the node above, "root" for those on top. */
  pId?: string | number
  childrens?: FormDesignNode[]
  props?: ControlProps
  /** The family of the control: its row in `ControlEventTable`. */
  EventType?: string
  dynamicData?: {
    initDynamicDataPath?: string
    dynamicChangeProperty?: string
    IsEnabled?: boolean
    InitStart?: boolean
  }
  FieldDecoratorOptions?: { initialValue?: unknown; valuePropName?: string }
  /** The value stands in `FieldDecoratorOptions` alone. */
  needFieldDecorator?: boolean
  /** Shown behind the control. */
  afterNode?: FormDesignNode[]
  title?: string
  childrenSource?: { RJSelect?: { dynamicData?: { initDynamicDataPath?: string } } }
  hasDelete?: boolean
  is_native?: unknown
  wrap?: boolean
  wrap_inner?: boolean
  ComboChild?: boolean
  dynamicChildren?: boolean
  printSetting?: {
    type: string
    isNative?: unknown
    dataFromProperty?: string | string[]
    dataToProperty?: string
  }
  /** In a table's column: the field of the row. */
  dataIndex?: string
}

/** The tree of a stored form; throws when the text can't be read. */
export function readForm(json?: string | null): FormDesignNode[] {
  const stored: unknown = JSON.parse(json || '[]')
  if (!Array.isArray(stored)) return []
  return stored.length > 1 ? toTreeArr(stored) : stored
}

export function toTreeArr(nodes: FormDesignNode[]): FormDesignNode[] {
  const below = new Map<string, FormDesignNode[]>()
  for (const { pId, ...node } of nodes) {
    const siblings = below.get(String(pId))
    if (siblings) siblings.push(node)
    else below.set(String(pId), [node])
  }
  const take = (parent: string): FormDesignNode[] => {
    const found = below.get(parent) ?? []
    // each once, whatever the ids say
    below.delete(parent)
    for (const node of found) {
      const childrens = take(String(node.id))
      if (childrens.length) node.childrens = childrens
    }
    return found
  }
  return take('root')
}

/** A node's properties. One that depends on another property has the value that belongs to it now. */
export function propsOf({ props = {} }: FormDesignNode): ControlProps {
  const resolved: ControlProps = { ...props }
  for (const name in resolved) {
    const value = resolved[name] as {
      type?: unknown
      target?: string
      true?: unknown
      false?: unknown
    } | null
    if (value?.type === 'relative') resolved[name] = props[value.target ?? ''] ? value.true : value.false
  }
  return resolved
}

/** What is drawn inside a node. */
export const childrenOf = (node: FormDesignNode) =>
  node.dynamicChildren || node.wrap_inner || propsOf(node).content ? [] : drawn(node.childrens)

const drawn = (nodes: FormDesignNode[] = []): FormDesignNode[] =>
  nodes.flatMap((node) => (node.hasDelete ? [] : [node, ...drawn(afterNodesOf(node))]))

export const afterNodesOf = (node: FormDesignNode) =>
  node.needFieldDecorator && propsOf(node).afterNodeVisible ? (node.afterNode ?? []) : []

/** The control in the cells of a column. */
export const cellOf = (column: TableColumn) => column.childrens?.[0]?.childrens?.[0]

export const valueOf = ({ needFieldDecorator, props, FieldDecoratorOptions }: FormDesignNode) =>
  needFieldDecorator
    ? FieldDecoratorOptions?.initialValue
    : (props?.value ?? FieldDecoratorOptions?.initialValue)

const isUploader = (node?: FormDesignNode) => node?.type === 'RJImgUploader'

/** Enters a value in both places where readers of a form look for it. */
export function setValue(node: FormDesignNode, value: unknown) {
  ;(node.props ??= {}).value = value
  const options = (node.FieldDecoratorOptions ??= {})
  options.initialValue = value
  if (isUploader(node)) options.valuePropName = 'defaultValue'
}

/** Start and end of a date range; older forms hold the prompt in place of an unset side. */
export const sidesOf = (range: unknown): [string, string] => {
  const side = (place: number) => {
    const date = Array.isArray(range) ? range[place] : ''
    return date && date !== '请选择日期范围' ? String(date) : ''
  }
  return [side(0), side(1)]
}

/** Every control of a form that isn't deleted, also those that aren't shown now. */
export function* controlsOf(nodes: FormDesignNode[] = []): Generator<FormDesignNode> {
  for (const node of nodes) {
    if (node.hasDelete) continue
    yield node
    yield* controlsOf(node.childrens)
  }
}

/** The values that are sent beside the form: those of its top nodes, and the rows of its tables. */
export function valueEntries(tree: FormDesignNode[]) {
  const isSet = (value: unknown) => value !== undefined && value !== null && value !== ''
  return [...controlsOf(tree)].flatMap((node) => {
    const value = node.FieldDecoratorOptions?.initialValue
    return [
      ...(tree.includes(node) && isSet(value) ? [{ id: node.id, value }] : []),
      ...(node.type === 'Table' ? [{ id: node.id, value: node.props?.dataSource }] : []),
    ]
  })
}

export const fileId = (file: Attachment) => file.F_Id || file.uid

/** The files of all fields together, each once; those of the record where its form has no such field. */
export function filesOf(tree: FormDesignNode[], recorded?: Attachment[] | null): Attachment[] {
  const lists: unknown[] = []
  let hasFields = false
  for (const node of controlsOf(tree)) {
    const cells = (node.props?.columns ?? []).map(cellOf).filter(isUploader)
    if (isUploader(node)) lists.push(valueOf(node))
    for (const row of node.props?.dataSource ?? [])
      lists.push(...cells.map((cell) => row[cell!.dataIndex ?? '']))
    hasFields ||= isUploader(node) || cells.length > 0
  }
  if (!hasFields) return recorded ?? []
  const files = lists.flatMap((list) => (Array.isArray(list) ? (list as Attachment[]) : []))
  return [...new Map(files.map((file) => [fileId(file) ?? file, file])).values()]
}

/**
 * What is entered in a form, by the place of each control: the same, however its text is written. Both places of a value
 * count, as other readers look for it in either.
 */
export function entriesOf(tree: FormDesignNode[], recorded?: Attachment[] | null): Row {
  const entries = [...controlsOf(tree)].map(({ props, FieldDecoratorOptions }, place) => [
    place,
    [props?.value, FieldDecoratorOptions?.initialValue, props?.dataSource],
  ])
  const files = [...filesOf(tree), ...(recorded ?? [])]
  return { ...Object.fromEntries(entries), Attachment: files.map((file) => ({ F_Id: fileId(file) })) }
}

/** Files of a record that no field of its form names show in the first field for files. */
export function adoptFiles(tree: FormDesignNode[], files?: Attachment[] | null) {
  const known = new Set(filesOf(tree).map(fileId))
  const strays = (files ?? []).filter((file) => !known.has(fileId(file)))
  const field = [...controlsOf(tree)].find(isUploader)
  if (field && strays.length) setValue(field, [...((valueOf(field) as Attachment[]) || []), ...strays])
}
