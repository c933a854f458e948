import { computed, inject, type InjectionKey } from 'vue'
import type { Row } from '@/utils/records'
import { initAfterNodeContent } from './ControlEventTable'
import { cellOf, childrenOf, propsOf, setValue, valueOf, type FormDesignNode } from './formTree'
import type { OptionLists } from './optionLists'

interface FieldNames {
  FieldName: string
}
/** What a step of a form's flow lets its approver do. */
export interface FieldPowers {
  AllowWriteField?: FieldNames[]
  RequiredField?: FieldNames[]
}

/** What the controls of a form need to know, and where their edits go. */
export interface FormContext {
  lists: OptionLists
  /** The user may change it now. */
  isOpen(node: FormDesignNode): boolean
  isRequired(node: FormDesignNode): boolean
  read(node: FormDesignNode): unknown
  write(node: FormDesignNode, value: unknown): void
  /** Called after each edit. */
  edited(): void
  /** Lets the form's actions wait for files on their way. */
  hold(work: Promise<unknown>): void
  /** Opens a row of a table for editing; rows are known by their place. */
  showRow(table: FormDesignNode, place: number): void
  addRow(table: FormDesignNode): void
  removeRow(table: FormDesignNode, place: number): void
}
export const FORM: InjectionKey<FormContext> = Symbol('form')

interface Given extends Pick<FormContext, 'lists' | 'showRow' | 'edited' | 'hold'> {
  powers(): FieldPowers
  /** Nobody may change anything now. */
  isClosed(): boolean
}

export function formContext({ powers, isClosed, ...given }: Given): FormContext {
  const { lists, edited } = given
  const named = (fields: FieldNames[] = []) => new Set(fields.map(({ FieldName }) => FieldName))
  const open = computed(() => named(isClosed() ? [] : powers().AllowWriteField))
  const required = computed(() => named(powers().RequiredField))
  const isIn = (names: Set<string>, node?: FormDesignNode) =>
    !!node?.props?.name && names.has(node.props.name)
  return {
    ...given,
    // a table is open where one of its columns is
    isOpen: (node) => [node, ...(node.props?.columns ?? []).map(cellOf)].some((one) => isIn(open.value, one)),
    // the label may stand before a block that holds the field
    isRequired: (node) => isIn(required.value, node) || isIn(required.value, childrenOf(node)[0]),
    read: valueOf,
    write(node, value) {
      setValue(node, value)
      initAfterNodeContent(node)
      lists.takeAlong(node)
      edited()
    },
    addRow(table) {
      const rows = table.props?.dataSource ?? []
      ;(table.props ??= {}).dataSource = [...rows, { key: rows.length }]
      edited()
    },
    removeRow(table, place) {
      table.props?.dataSource?.splice(place, 1)
      edited()
    },
  }
}

/** The context of a table's row, in place of the form's own: there the controls of the columns edit that row. */
export const rowContext = (form: FormContext, row: Row): FormContext => ({
  ...form,
  read: ({ dataIndex = '' }) => row[dataIndex] ?? '',
  write(cell, value) {
    row[cell.dataIndex ?? ''] = value
    form.lists.takeAlong(cell)
    form.edited()
  },
})

/** For the component of a control: its properties, and its value, which changes only while it is open. */
export function useControl<Value = unknown>(node: () => FormDesignNode) {
  const form = inject(FORM)!
  return {
    form,
    props: computed(() => propsOf(node())),
    isOpen: computed(() => form.isOpen(node())),
    value: computed<Value | undefined>({
      get: () => form.read(node()) as Value | undefined,
      set: (value) => form.write(node(), value),
    }),
  }
}
