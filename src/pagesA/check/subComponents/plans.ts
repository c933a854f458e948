import { shallowRef } from 'vue'
import { readErp } from '@/api/askErp'
import { baseList, listFetchers } from '@/api/lists'
import { $api } from '@/api/modules'
import { getDictionaryRoot } from '@/api/proposals'
import { tellFailure } from '@/api/tellFailure'
import type { LineColumn } from '@/document/LineTable.vue'
import type { useDocumentPage } from '@/document/useDocumentPage'
import { ask, usePage } from '@/host'
import { choose } from '@/selection'
import type { Row } from '@/utils/records'
import { isReplaced } from './measurements'
import TextCell from './TextCell.vue'

// What pages read of the plans of inspections, and how they show what is measured.

/** A plan with its items in `Details`; rejects with the reason. */
async function readPlan(id: string): Promise<Row> {
  const plan = await readErp<Row | null>('api/PSIInventory/Plan/GetEntity', { keyValue: id })
  if (!plan) throw '方案不存在'
  return plan
}

/**
 * For setup(): lets the user choose a plan for lines of a document; gives it with its items. He is asked first where that
 * deletes what was measured.
 */
export function planChoice({ settle }: Pick<ReturnType<typeof useDocumentPage>, 'settle'>) {
  const tell = tellFailure(usePage())
  return async (applyType: string, lines: readonly Row[]) => {
    const chosen = await choose('inspectionPlan', { applyType })
    if (!chosen) return undefined
    if (lines.some((line) => isReplaced(chosen, line)) && !(await ask(question))) return undefined
    return settle(readPlan(chosen.Plan_Id)).catch((error) => void tell(error))
  }
}

const question = { title: '确定更换检验方案吗？', text: '按原方案测量的结果将被清除。' }

/** The files of a plan, of which a line has only the name. */
export async function filesOfPlan(name: unknown) {
  const isIt = ({ Plan_Name, Plan_Nick }: Row) => [Plan_Name, Plan_Nick].includes(name)
  if (!name) return []
  // the list may be older than the plan
  const plan = (await baseList('sipList')).find(isIt) ?? (await listFetchers.getSipList()).find(isIt)
  return plan ? $api.file.getFileList(plan.Plan_Id, 'SystemManager') : []
}

const roots = {
  /** The dictionary of what can be measured. */
  items: 'F69D9E76-81E2-491B-AB6D-C1D1328D8FC0',
  /** The dictionary of the tools by which it is measured. */
  tools: '26D879A0-7528-42C7-AA4C-9F2D6710AA34',
}

/** For setup(): the entries; empty until they arrive, and where they don't. */
export function planWords(kind: keyof typeof roots) {
  const entries = shallowRef<Row[]>([])
  getDictionaryRoot(`{"DictionaryRoot": "${roots[kind]}",HasAll:false}`).then(
    ({ list }) => (entries.value = list),
    () => {},
  )
  return entries
}

export const wordOf = (entries: readonly Row[], id: unknown) =>
  String(entries.find(({ F_Id }) => F_Id === id)?.Dictionary_Nick ?? '')

/** A column of texts. The server has 0 for one that was left empty. */
export const typedColumn = (label: string, fieldName: string, own?: Partial<LineColumn>): LineColumn => ({
  label,
  fieldName,
  type: 'control',
  control: TextCell,
  controlProps: () => ({ label }),
  follow: (text) => (text === '' ? { [fieldName]: 0 } : undefined),
  ...own,
})
