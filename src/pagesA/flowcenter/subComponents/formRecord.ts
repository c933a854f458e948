import { askErp } from '@/api/askErp'
import type { Attachment } from '@/component/upload-file/attachment'
import type { Row } from '@/utils/records'
import { filesOf, valueEntries, type FormDesignNode } from './formTree'

/** A filled form. */
export interface FormRecord extends Row {
  F_Id?: string
  FormData_Json?: string | null
  FormData_Status?: string
  /** The user who made it. */
  FormData_Biller?: string
  /** Name of the form. */
  FormData_Nick?: string
  /** Its number. */
  FormData_Name?: string
  Attachment?: Attachment[] | null
  Create_Time?: string
}

export const readDesign = (keyValue: string) =>
  askErp<{ DesignForm_Json?: string | null; DesignForm_Nick?: string } | null>({
    path: 'api/Audit/DesignForm/GetEntity',
    query: { keyValue },
  })

export const readRecord = (keyValue: string) =>
  askErp<FormRecord | null>({ path: 'api/OA/FormData/GetEntity', query: { keyValue } })

export const post = (action: 'Add' | 'Edit' | 'Remove', data: FormRecord) =>
  askErp<FormRecord | null>({ path: `api/Audit/FormData/${action}`, method: 'POST', data })

/** Saves a form with the values in its tree. A new one is sent with the `id` that it is to have. */
export function saveRecord(record: FormRecord, tree: FormDesignNode[], id: string) {
  // of several top nodes each says that it is one: else they would be read as a flat form without any
  const stored = tree.length > 1 ? tree.map((node) => ({ ...node, pId: 'root' })) : tree
  const values = {
    FormData_Json: JSON.stringify(stored),
    FormData_Data: JSON.stringify(valueEntries(tree)),
    Attachment: filesOf(tree, record.Attachment),
  }
  if (!record.F_Id) return post('Add', { F_Id: id, ...record, ...values })
  return post('Edit', {
    ...record,
    ...values,
    FormData_DesignForm: record.F_Id,
    Modify_User: record.FormData_Biller,
  })
}

/** An id as the servers make them. */
export function newId(): string {
  const bytes = [...crypto.getRandomValues(new Uint8Array(16))]
  const digits = bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')
  return digits.replace(/(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}
