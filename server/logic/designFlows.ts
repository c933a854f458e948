import { find, id, refuse, rows, type Functions, type Row } from '../engine'
import { dictionary } from '../engine/dictionary'
import { readFilter } from '../engine/filter'
import type { Dictionaries } from '../engine'
import { travelForm } from './approval'

// What the new-work page asks about approval flows: which there are, on which form each stands, its steps.

export const dictionaries: Dictionaries = { AuditFlowCategory: ['业务单据', '行政 & 人事'] }

interface Branch {
  value: string
  label: string
  children?: Branch[]
  Data?: { DictionaryValue: string }
}

const branch = (name: string, label: string, more: Partial<Branch>): Branch => ({
  value: id(name, label),
  label,
  ...more,
})
/** The documents that flows are designed for; the menu knows them by the id behind the "&". */
const systemForms = Object.entries({
  销售管理: { 销售订单: 'SalesOrder&32fd0b12-85e0-4f63-999e-2f00884c1f2c' },
  库存管理: { 其他入库: 'OtherIn&2bbccf64-0f0c-439a-b25c-265911a8c296' },
}).map(([area, forms]) =>
  branch('SystemForm', area, {
    children: Object.entries(forms).map(([label, DictionaryValue]) =>
      branch('SystemForm', label, { Data: { DictionaryValue } }),
    ),
  }),
)
const formTypes = ['行政类', '人事类'].map((label) => branch('AuditForm_Type', label, {}))
const trees: Record<string, Branch[]> = {
  AuditDesignFlow_SystemForm: systemForms,
  AuditForm_Type: formTypes,
}

const enumerations: Record<string, string[]> = {
  FormMode: ['系统表单', '自定义表单'],
  FlowType: ['固定流程', '自由流程'],
}

/** The form that a flow stands on, as its designer chose it: the way to it through the tree. */
function formPath({ FormId }: Row): string | undefined {
  if (FormId === travelForm) return `${formTypes[0]!.value},${FormId}`
  for (const { value, children } of systemForms)
    for (const { Data } of children!)
      if (Data!.DictionaryValue.endsWith(`&${FormId}`)) return `${value},${Data!.DictionaryValue}`
}

export const functions: Functions = {
  'api/Audit/DesignFlow/GetDesignFlowListByUserId': (ask) =>
    rows(ask.book, 'DesignFlow').flatMap((flow, i) => {
      const DesignFlow_FormId = formPath(flow)
      const isOwnForm = flow.FormId === travelForm
      return DesignFlow_FormId
        ? {
            F_Id: flow.F_Id,
            rowId: flow.F_Id,
            DesignFlow_Nick: flow.FlowNick,
            DesignFlow_Name: `LC${String(i + 1).padStart(3, '0')}`,
            DesignFlow_Type: 1,
            DesignFlow_Category: dictionary('AuditFlowCategory')[isOwnForm ? 1 : 0]!.F_Id,
            DesignFlow_FormMode: isOwnForm ? 2 : 1,
            DesignFlow_FormId,
          }
        : []
    }),
  'api/Audit/DesignFlowStep/GetDesignFlowStepListByDesignFlowId': (ask) =>
    (find(ask.book, 'DesignFlow', ask.param('DesignFlowId')) ?? refuse('流程不存在')).FlowSteps,
  'api/Audit/DesignFlow/GetFlowConfigEnumByType': (ask) =>
    (enumerations[ask.param('EnumType')] ?? refuse('枚举不存在')).map((Label, i) => ({
      Value: i + 1,
      Label,
    })),
  'api/Audit/DesignForm/GetCustomizationFormToSelectList': (ask) =>
    rows(ask.book, 'DesignForm').map((form) => ({
      Value: form.F_Id,
      Label: form.DesignForm_Nick,
      CategoryId: formTypes[0]!.value,
    })),

  'api/SystemManager/Dictionary/GetDictionaryToCascaderList': (ask) => {
    const { DictionaryName: name } = readFilter(ask.param('keyword'))
    return (
      trees[name] ??
      dictionary(name).map((entry) => ({ ...entry, value: entry.F_Id, label: entry.Dictionary_Nick }))
    )
  },
}
