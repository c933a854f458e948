/*
 * Sets up the page of a purchase application: how an empty one starts, how a stored one is
 * completed after loading, what is checked and what is sent. Loading adds units to the lines and
 * fills in names of people and departments, while sending copies the lines and leaves the record
 * itself as it was.
 */
import { baseList } from '@/api/lists'
import { departmentOf } from '@/api/names'
import type { Part } from '@/api/part'
import { gapIn } from '@/document/gaps'
import { kinds } from '@/document/kinds'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import { attachUnits } from '@/lines/attachUnits'
import { purchaseApply as line } from '@/lines/kinds/purchaseApply'
import { currentUser } from '@/session/currentUser'
import { today } from '@/utils/dates'
import type { Row } from '@/utils/records'

/** What a purchase application says to `useDocumentPage`. */
export const purchaseApply: DocumentOptions = {
  kind: kinds.purchaseApply,
  lists: ['userListToSelectList', 'departmentList'],
  create,
  loaded,
  line,
  check: (record) => gapIn(record, { PurchaseApply_Reason: '请填写申请原有' }),
  // Each line repeats its `F_Id` as `rowId` in the copy that is sent.
  body: (record) => ({ ...record, Details: record.Details?.map((own) => ({ ...own, rowId: own.F_Id })) }),
}

function create(): DocumentRecord {
  const { UserId = '' } = currentUser()
  return {
    F_Id: '',
    PurchaseApply_Name: '',
    PurchaseApply_DateTime: today(),
    PurchaseApply_Deadline: today(),
    PurchaseApply_Employee: UserId,
    PurchaseApply_Biller: UserId,
    PurchaseApply_Department: '',
    PurchaseApply_Reason: '',
    PurchaseApply_Status: '',
    Remark: '',
    Details: [],
  }
}

async function loaded(record: DocumentRecord, _before: DocumentRecord, part: Part): Promise<DocumentRecord> {
  // The three requests run side by side. A list that fails to load becomes an empty one, so only a
  // failure of the units can fail the whole loading.
  const [lines, people] = await Promise.all([
    attachUnits(line, record.Details ?? [], { part }),
    // for names alone
    baseList('userListToSelectList').then(undefined, () => []),
    baseList('departmentList').then(undefined, () => []),
  ])
  // Gives undefined for somebody who isn't in the list, or when the list failed, and the line then
  // keeps the name it was stored with.
  const nick = (id: unknown) => people.find(({ value }) => value === id)?.label
  return {
    ...record,
    Details: lines.map((own) => ({
      ...own,
      // without its material a line keeps the names that it came with
      ...((own.units as Row[] | undefined)?.length && line.confirmed!(own)),
      PurchaseApplyEntry_EmployeeNick:
        nick(own.PurchaseApplyEntry_Employee) ?? own.PurchaseApplyEntry_EmployeeNick,
      PurchaseApplyEntry_Department:
        departmentOf(own.PurchaseApplyEntry_Department, own.PurchaseApplyEntry_DepartmentNick) ?? '',
    })),
  }
}
