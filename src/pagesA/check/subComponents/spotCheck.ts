import { readErp } from '@/api/askErp'
import { isEditable } from '@/document/buttons'
import { kinds } from '@/document/kinds'
import type { LineColumn } from '@/document/LineTable.vue'
import type { DocumentOptions, DocumentRecord } from '@/document/useDocumentPage'
import { employeeField } from '@/record/fields'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'

// What is to be checked on a machine, and the record of one check, which is made from it.

/** A line that nobody has filled yet; its number tells it from others until the server has given it an id. */
export const blankLine = (): Row => ({ F_Id: Math.random() })

/** Lines that nobody has written anything into aren't sent: somebody would have to confirm them. */
const filled = (lines: readonly Row[] | null | undefined, columns: readonly LineColumn[]) =>
  lines?.filter((line) => columns.some(({ type, fieldName }) => type !== 'read' && line[fieldName])) ?? []

const shared = {
  messageTime: 1500,
  lists: ['userListToSelectList'],
  check: ({ Details }) => (Details?.length ? undefined : '请填写点检计划详情'),
} satisfies Partial<DocumentOptions>

export const plan: DocumentOptions = {
  ...shared,
  kind: kinds.checkPlan,
  create: () => ({ Create_Time: getShijian(), Details: [blankLine()] }),
  loaded(record) {
    const isOpen = isEditable(kinds.checkPlan, { stored: true, status: record.CheckPlan_Status as string })
    return isOpen ? { ...record, Details: [...(record.Details ?? []), blankLine()] } : record
  },
  body: (record) => ({ ...record, Details: filled(record.Details, planColumns) }),
}

export const check: DocumentOptions = {
  ...shared,
  kind: kinds.spotCheck,
  async create({ typeid }) {
    if (!typeid) throw '请从点检计划新增点检单'
    const plan = await readErp<DocumentRecord | null>('api/PSIBase/CheckPlan/GetEntity', { keyValue: typeid })
    if (!plan) throw '点检计划不存在'
    return checkOf(plan)
  },
  // it is sent with all its lines each time
  body: (record) => ({
    ...record,
    Details: filled(record.Details, checkColumns).map((line) => ({ ...line, F_Id: undefined })),
  }),
}

/** The record of a check that is about to be made, with all that the plan says. */
const checkOf = (plan: DocumentRecord): DocumentRecord => ({
  ...plan,
  F_Id: '',
  Check_DateTime: getShijian(),
  Check_Templet: plan.CheckPlan_Nick,
  Check_Type: plan.CheckPlan_Type,
  Details: plan.Details?.map((line) => ({
    ...line,
    CheckEntry_Nick: line.CheckPlanEntry_Nick,
    CheckEntry_Standard: line.CheckPlanEntry_Standard,
    CheckEntry_CheckPlan: line.F_Id,
  })) ?? [blankLine()],
})

const typed = (label: string, fieldName: string, width = 120): LineColumn => ({
  label,
  fieldName,
  placeholder: '请填写',
  text: (line) => String(line[fieldName] || '0'),
  width,
})

export const planColumns: LineColumn[] = [
  typed('项目', 'CheckPlanEntry_Nick'),
  typed('标准', 'CheckPlanEntry_Standard', 150),
  typed('点检频率', 'CheckPlanEntry_Interval', 90),
  { ...employeeField('点检人员', 'CheckPlanEntry_Duty', '请选择'), width: 110 },
  typed('备注', 'Remark'),
]

export const isConfirmed = ({ CheckEntry_Status }: Row) => CheckEntry_Status === '已确认'
export const checkColumns: LineColumn[] = [
  typed('项目', 'CheckEntry_Nick'),
  typed('标准', 'CheckEntry_Standard', 150),
  {
    label: '状态',
    fieldName: 'CheckEntry_Status',
    type: 'read',
    text: ({ CheckEntry_Status }) => String(CheckEntry_Status || '待确认'),
    width: 80,
  },
  typed('备注', 'Remark'),
]
