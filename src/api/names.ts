import { shallowReactive } from 'vue'
import { storeEpoch } from '@/store'
import { isId } from '@/utils/text'
import { listed, mayCome, readAgain, type ListName } from './lists'

// The names of what records keep by its id.

/** The field by which a list knows its rows, and those that name them. */
const fields = {
  departmentList: ['DepartmentId', 'DepartmentNick'],
  supplierList: ['F_Id', 'Supplier_Nick'],
  customerNames: ['value', 'label'],
  feeTypeList: ['rowId', 'FeeType_Nick'],
  PayType: ['rowId', 'PayType_Name', 'PayType_Nick'],
  InoutType: ['value', 'InoutTypeName', 'InoutTypeNick'],
} as const satisfies Partial<Record<ListName, readonly [id: string, ...name: string[]]>>
type Named = keyof typeof fields

const chosen = shallowReactive(new Map<string, string>())
const keyOf = (list: Named, id: unknown) => `${storeEpoch()} ${list} ${id}`

/** The name of an id, reactive: until a list has what a colleague has added, the one that came with the choice. */
export function nameOf(list: Named, id: unknown): string | undefined {
  const [own, ...names] = fields[list]
  const row = listed(list).find((row) => row[own] === id)
  if (row) return names.map((field) => row[field] ?? '').join(' ')
  mayCome(list, id)
  return chosen.get(keyOf(list, id))
}

/** The same for what can't go on without it: rejects when the list can't be read. */
export async function findName(list: Named, id: unknown) {
  if (id && !nameOf(list, id)) await readAgain(list)
  return nameOf(list, id)
}

/** Keeps the name of a choice, which the list may not have yet, or by another name. */
export function keepName(list: Named, id: unknown, name: string) {
  if (nameOf(list, id) !== name) readAgain(list).catch(() => {})
  chosen.set(keyOf(list, id), name)
}

/** The id of a department: some rows have its name alone, and older ones the id in the field of the name. */
export function departmentOf(id: unknown, nick: unknown): unknown {
  if (id || isId(nick)) return id || nick
  return listed('departmentList').find(({ DepartmentNick }) => !!nick && DepartmentNick === nick)
    ?.DepartmentId
}
