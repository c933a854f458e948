// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { inWords, type Flow, type Meanings } from './flowSheet'

/**
 * Mode 1 isn't 2, so the form is looked up in `forms` alone, without `designed`.
 */
const document: Flow = {
  DesignFlow_FormMode: 1,
  DesignFlow_FormId: 'sales,SalesOrder&m1',
  DesignFlow_Type: 2,
}
/**
 * The words keep this order of ids, not that of the known categories: "c2,gone,c1" gives "行政/业务".
 */
const own: Flow = {
  DesignFlow_FormMode: 2,
  DesignFlow_FormId: 'office,f2',
  DesignFlow_Category: 'c2,gone,c1',
}

const known: Meanings = {
  categories: [
    { F_Id: 'c1', Dictionary_Nick: '业务' },
    { F_Id: 'c2', Dictionary_Nick: '行政' },
  ],
  modes: [
    { Value: 1, Label: '系统表单' },
    { Value: 2, Label: '自定义表单' },
  ],
  types: [{ Value: 1, Label: '固定流程' }],
}
/**
 * The leaf is found by its `DictionaryValue`, as its `value` "d1" differs from the second part of
 * the form's id.
 */
const documents: Meanings = {
  ...known,
  forms: [
    {
      value: 'sales',
      label: '销售',
      children: [{ value: 'd1', label: '销售订单', Data: { DictionaryValue: 'SalesOrder&m1' } }],
    },
  ],
}
/**
 * The last part of `CategoryId` decides, so both forms land below "office" and "f2" has to be
 * picked by its value.
 */
const designed: Meanings = {
  ...known,
  forms: [{ value: 'office', label: '行政类' }],
  designed: [
    { Value: 'f1', Label: '请假', CategoryId: 'all,office' },
    { Value: 'f2', Label: '出差', CategoryId: 'office' },
  ],
}

// In the last case `designed` is missing, so even the known type "office" isn't put into words.
it.each<[string, Flow, Meanings, Flow]>([
  [
    'a document by its place in the tree; what has no meaning is empty',
    document,
    documents,
    {
      DesignFlow_FormMode: '系统表单',
      DesignFlow_FormId: '销售/销售订单',
      DesignFlow_Type: '',
      DesignFlow_Category: '',
    },
  ],
  [
    'a designed form below its type; an unknown category adds nothing',
    own,
    designed,
    {
      DesignFlow_FormMode: '自定义表单',
      DesignFlow_FormId: '行政类/出差',
      DesignFlow_Type: '',
      DesignFlow_Category: '行政/业务',
    },
  ],
  ['a form of which nothing is known stays as it is', own, { forms: designed.forms }, own],
])('%s', (_, flow, meanings, words) => {
  // `inWords` returns a copy, so only the contents can be equal.
  expect(inWords(flow, meanings)).toEqual(words)
})
