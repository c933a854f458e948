import { askErp } from '@/api/askErp'
import type { Values } from '@/api/send'

/** An approval flow that the user may start. */
export interface Flow {
  F_Id?: string
  rowId?: string
  DesignFlow_Nick?: string
  DesignFlow_Name?: string
  DesignFlow_Type?: unknown
  DesignFlow_Category?: string | null
  /** 2: a form that the company designed. Any other value: a document of the ERP. */
  DesignFlow_FormMode?: unknown
  /** The way to the form through its tree, with "," between the levels. */
  DesignFlow_FormId?: string | null
}

interface Choice {
  Value: unknown
  Label: string
}
interface Branch {
  value: string
  label: string
  children?: Branch[] | null
  Data?: { DictionaryValue?: string } | null
}

/** What a flow's fields mean. What could not be had is missing, and its field stays as it is. */
export interface Meanings {
  categories?: { F_Id: string; Dictionary_Nick: string }[]
  /** Documents of the ERP, or the types of designed forms. */
  forms?: Branch[]
  designed?: (Choice & { CategoryId?: string })[]
  modes?: Choice[]
  types?: Choice[]
}

export const isDesigned = (flow: Flow) => flow.DesignFlow_FormMode === 2

/** A flow in words with its steps, which are missing when they couldn't be had. */
export interface FlowWords {
  flow: Flow
  steps?: { StepNick?: string }[]
}

export async function readFlowSheet(flow: Flow): Promise<FlowWords> {
  const own = isDesigned(flow)
  const [categories, forms, designed, modes, types, steps] = await Promise.all([
    flow.DesignFlow_Category && dictionaryTree('{"DictionaryName":"AuditFlowCategory"}'),
    // the server knows these two texts as they stand
    dictionaryTree(
      own ? "{DictionaryName:'AuditForm_Type'}" : "{DictionaryName:'AuditDesignFlow_SystemForm'}",
    ),
    own && read('DesignForm/GetCustomizationFormToSelectList'),
    read('DesignFlow/GetFlowConfigEnumByType', { EnumType: 'FormMode', ValueNeedConvert: true }),
    read('DesignFlow/GetFlowConfigEnumByType', { EnumType: 'FlowType', ValueNeedConvert: true }),
    flow.F_Id ? read('DesignFlowStep/GetDesignFlowStepListByDesignFlowId', { DesignFlowId: flow.F_Id }) : [],
  ])
  return {
    flow: inWords(flow, { categories, forms, designed, modes, types } as Meanings),
    steps: steps as FlowWords['steps'],
  }
}

const read = (path: string, query?: Values) => answerOf(`api/Audit/${path}`, query)
const dictionaryTree = (keyword: string) =>
  answerOf('api/SystemManager/Dictionary/GetDictionaryToCascaderList', { keyword })

async function answerOf(path: string, query?: Values) {
  const outcome = await askErp<unknown[] | null>({ path, query })
  return outcome.end === 'answered' ? (outcome.data ?? []) : undefined
}

export function inWords(flow: Flow, { categories, forms, designed, modes, types }: Meanings): Flow {
  const words = { ...flow }
  const [formId, category] = [flow.DesignFlow_FormId ?? '', flow.DesignFlow_Category ?? '']
  if (flow.DesignFlow_FormMode && forms && (designed || !isDesigned(flow)))
    words.DesignFlow_FormId = wayTo(formId.split(','), designed ? withForms(forms, designed) : forms)
  if (modes) words.DesignFlow_FormMode = labelOf(modes, flow.DesignFlow_FormMode)
  if (types) words.DesignFlow_Type = labelOf(types, flow.DesignFlow_Type)
  if (categories)
    words.DesignFlow_Category = category
      .split(',')
      .flatMap((id) => categories.find(({ F_Id }) => F_Id === id)?.Dictionary_Nick ?? [])
      .join('/')
  return words
}

const labelOf = (choices: Choice[], wanted: unknown) =>
  choices.find(({ Value }) => Value === wanted)?.Label ?? ''

/** Designed forms stand below their type, before what lies there already. */
const withForms = (types: Branch[], designed: NonNullable<Meanings['designed']>): Branch[] =>
  types.map((type) => ({
    ...type,
    children: [
      ...designed
        .filter(({ CategoryId }) => CategoryId?.split(',').at(-1) === type.value)
        .map(({ Value, Label }) => ({ value: String(Value), label: Label })),
      ...(type.children ?? []),
    ],
  }))

/** The labels along a way through the tree; a part that isn't found adds none. */
function wayTo(parts: string[], tree: Branch[]): string {
  const labels: string[] = []
  let level = tree
  for (const part of parts) {
    const found = level.find(({ value, Data }) => value === part || Data?.DictionaryValue === part)
    if (!found) continue
    labels.push(found.label)
    if (found.children?.length) level = found.children
  }
  return labels.join('/')
}
