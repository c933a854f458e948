// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { Row } from '@/utils/records'
import { applyOrder } from './applyOrder'

/** 20 boxes of 48 pieces each. */
const applied = {
  rowId: 'l1',
  PurchaseApplyId: 'a1',
  PurchaseApplyName: 'SQ1',
  PurchaseApplyEntryId: 'l1',
  PurchaseApplyEntryMaterial: 'm1',
  PurchaseApplyEntryMaterialName: 'YL-1',
  PurchaseApplyEntryMaterialNick: '圆钢',
  PurchaseApplyEntrySpecifications: null,
  PurchaseApplyEntryUnitNick: '箱',
  PurchaseApplyEntryQuantity: 20,
  PurchaseApplyEntryMQuantity: 960,
}

test.each<[name: string, row: Row, quantity: number, inMainUnit: number]>([
  ['nothing bought yet', {}, 20, 960],
  ['a part bought', { PurchaseApplyEntryPurchase: 5 }, 15, 720],
  ['more bought than applied for', { PurchaseApplyEntryPurchase: 21 }, 0, 0],
  [
    'parts of a unit',
    { PurchaseApplyEntryQuantity: '0.3', PurchaseApplyEntryMQuantity: 0.9, PurchaseApplyEntryPurchase: 0.1 },
    0.2,
    0.6,
  ],
  ['no quantity', { PurchaseApplyEntryQuantity: null, PurchaseApplyEntryMQuantity: null }, 0, 0],
])('an applied line as an order takes it: %s', (_name, row, quantity, inMainUnit) => {
  expect(applyOrder([Object.freeze({ ...applied, ...row })])).toMatchObject([
    {
      rowId: 'l1',
      PurchaseApplyName: 'SQ1',
      MaterialDataStr: 'YL-1 圆钢',
      MaterialUnit: '箱',
      MaterialMUnit: '',
      PurchaseOrderEntry_Material: 'm1',
      PurchaseOrderEntry_Quantity: quantity,
      PurchaseOrderEntry_MQuantity: inMainUnit,
      PurchaseOrderEntry_PurchaseApply: 'a1',
      PurchaseOrderEntry_PurchaseApplyEntry: 'l1',
      PurchaseOrderEntry_PurchaseApplyEntryUnPurchaseQuantity: quantity,
      PurchaseOrderEntry_PurchaseApplyName: 'SQ1',
    },
  ])
})

const department = '00000000-aaaa-bbbb-cccc-00000000000d'
test.each([
  ['with its name', { PurchaseApplyEntryDepartment: department, PurchaseApplyEntryDepartmentNick: '采购部' }],
  ['in the field of its name', { PurchaseApplyEntryDepartmentNick: department }],
])('the department of an applied line goes along: %s', (_name, row) => {
  expect(applyOrder([{ ...applied, ...row }])[0]).toMatchObject({ PurchaseOrderEntry_Department: department })
})
