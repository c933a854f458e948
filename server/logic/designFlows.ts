/*
 * Lists approval flows and their steps, and supplies the trees and choices with which a page shows
 * them. A flow stores just the id of its form, so the documents table is searched for those that
 * use it, and each becomes a row of its own. The way to a document in such a row must equal the
 * values in the tree, hence both are built by the same helpers from the same labels. Unknown flows
 * and enumerations are refused.
 */
import { find, id, refuse, rows, type Functions, type Row } from '../engine'
import { dictionary } from '../engine/dictionary'
import { readFilter } from '../engine/filter'
import type { Dictionaries } from '../engine'
import { travelForm } from './approval'
import { menuId } from './menu'

// What the new-work page asks about approval flows: which there are, on which form each stands, its steps.

export const dictionaries: Dictionaries = { AuditFlowCategory: ['业务单据', '行政 & 人事'] }

interface Branch {
  value: string
  label: string
  children?: Branch[]
  Data?: { DictionaryValue: string }
}

/**
 * The value follows from name and label alone, so the same id can be computed elsewhere without
 * searching the tree. Renaming an area changes it.
 */
const branch = (name: string, label: string, more: Partial<Branch>): Branch => ({
  value: id(name, label),
  label,
  ...more,
})
/** Documents that flows are designed for, by their area: each with its form, and its entry in the menu. */
const documents: Record<string, [label: string, form: string, menu: string][]> = {
  销售管理: [
    ['销售订单', '32fd0b12-85e0-4f63-999e-2f00884c1f2c', '/sales/manage'],
    ['出库通知单', '93d199b2-7d64-4676-8ed6-0e23374d400d', '/sales/sendnotice'],
  ],
  库存管理: [
    ['其他入库', '2bbccf64-0f0c-439a-b25c-265911a8c296', '/inventory/otherin'],
    ['领料单', '8ceda7b4-4e93-4f96-8fea-c2d2f9ac87c5', '/inventory/materialrequisition'],
    ['产品入库', '10ddfc1c-8001-4e1d-8a18-5722828bebbe', '/inventory/productin'],
    ['调拨单', '1149edc9-f51c-4359-8657-82c7923b40a3', '/inventory/transfer'],
    ['委外入库', '1149edc9-f51c-4359-8657-82c7923b40a3', '/inventory/outsourcingin'],
    ['盘点', '5d45e5b0-8524-413a-b2c4-fc7577d50c36', '/inventory/stocktaking'],
  ],
  财务管理: [
    ['付款单', '35604467-e362-423d-8a17-6e20f59afffe', '/arap/payment'],
    ['收款单', '2375a8ae-e330-48ab-a695-d2f2c393a562', '/arap/receipt'],
  ],
}
/** The menu knows a document by the id behind the "&". */
const formOf = (menu: string) => `${menu.split('/').at(-1)}&${menuId(menu)}`
/**
 * A leaf carries its form and menu id in Data, and it is this, not the leaf's own value, that ends
 * the way to a document.
 */
const systemForms = Object.entries(documents).map(([area, forms]) =>
  branch('SystemForm', area, {
    children: forms.map(([label, , menu]) =>
      branch('SystemForm', label, { Data: { DictionaryValue: formOf(menu) } }),
    ),
  }),
)
/**
 * The first of these is where the travel form and all custom forms are placed, so the order
 * matters.
 */
const formTypes = ['行政类', '人事类'].map((label) => branch('AuditForm_Type', label, {}))
const trees: Record<string, Branch[]> = {
  AuditDesignFlow_SystemForm: systemForms,
  AuditForm_Type: formTypes,
}

/**
 * Positions are the values, counted from 1. The flow list relies on this: it reports mode 2 for
 * the travel form and 1 for the others.
 */
const enumerations: Record<string, string[]> = {
  FormMode: ['系统表单', '自定义表单'],
  FlowType: ['固定流程', '自由流程'],
}

/** The forms that a flow serves, as its designer chose them: each with the way to it through the tree. */
const formsOf = ({ FormId, FlowNick }: Row): [label: string, way: string][] =>
  FormId === travelForm
    ? [[FlowNick, `${formTypes[0]!.value},${FormId}`]]
    : Object.entries(documents).flatMap(([area, forms]) =>
        forms
          .filter(([, form]) => form === FormId)
          .map(([label, , menu]): [string, string] => [label, `${id('SystemForm', area)},${formOf(menu)}`]),
      )

export const functions: Functions = {
  'api/Audit/DesignFlow/GetDesignFlowListByUserId': (ask) =>
    rows(ask.book, 'DesignFlow').flatMap((flow, i) => {
      // One form can serve several documents: transfers and outsourcing receipts share one, so its
      // flow gives two rows. They have the same F_Id and number, and rowId tells them apart. The
      // number follows the flow's place in the list, the third being LC003. A flow whose form no
      // document uses gives no row.
      const isOwnForm = flow.FormId === travelForm
      return formsOf(flow).map(([DesignFlow_Nick, DesignFlow_FormId]) => ({
        F_Id: flow.F_Id,
        rowId: id(flow.F_Id, DesignFlow_FormId),
        DesignFlow_Nick,
        DesignFlow_Name: `LC${String(i + 1).padStart(3, '0')}`,
        DesignFlow_Type: 1,
        DesignFlow_Category: dictionary('AuditFlowCategory')[isOwnForm ? 1 : 0]!.F_Id,
        DesignFlow_FormMode: isOwnForm ? 2 : 1,
        DesignFlow_FormId,
      }))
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
    // The fixed trees come first; any other name is read as a plain dictionary, whose entries form
    // a single level.
    const { DictionaryName: name } = readFilter(ask.param('keyword'))
    return (
      trees[name] ??
      dictionary(name).map((entry) => ({ ...entry, value: entry.F_Id, label: entry.Dictionary_Nick }))
    )
  },
}
