import { askErp } from '@/api/askErp'
import type { Outcome } from '@/api/send'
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

/**
 * Saves a form with the values in its tree. A new one is sent with the id that it is to have: when the answer to an
 * earlier attempt was lost, it may be there already, and must not be made twice.
 */
export async function saveRecord(
  record: FormRecord,
  tree: FormDesignNode[],
  { id, isRepeated }: { id: string; isRepeated: boolean },
): Promise<Outcome<FormRecord | null>> {
  let stored = record
  if (!record.F_Id && isRepeated) {
    const found = await readRecord(id)
    if (found.end === 'unreachable') return found
    if (found.end === 'answered' && found.data)
      stored = { ...found.data, FormData_Status: record.FormData_Status }
  }
  const values = {
    FormData_Json: JSON.stringify(tree),
    FormData_Data: JSON.stringify(valueEntries(tree)),
    Attachment: filesOf(tree, record.Attachment),
  }
  if (!stored.F_Id) return post('Add', { F_Id: id, ...stored, ...values })
  return post('Edit', {
    ...stored,
    ...values,
    FormData_DesignForm: stored.F_Id,
    Modify_User: stored.FormData_Biller,
  })
}

/** An id as the servers make them. */
export function newId(): string {
  const bytes = [...crypto.getRandomValues(new Uint8Array(16))]
  const digits = bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')
  return digits.replace(/(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}
