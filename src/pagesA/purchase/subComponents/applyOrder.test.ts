// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { kinds } from '@/document/kinds'
import { purchaseOrder } from '@/document/purchaseOrder'
import { storage, type HttpRequest } from '@/platform'
import type { Row } from '@/utils/records'
import { beginAfresh, erp, list, token } from '../../../../server/testing'
import { applyOrder } from './applyOrder'

/** How the server answers who asks for an application. */
const { server } = vi.hoisted(() => {
  // While `answer` is unset, the shared test server replies. An `errMsg` makes the request one
  // that got no reply, a `statusCode` with `data` one that was answered.
  const server: { answer?: { errMsg: string } | { statusCode: number; data: object } } = {}
  // Only the reading of a single application is intercepted; lists, units and saving still reach
  // the shared test server. That module is imported inside the call because this hoisted block
  // runs before the file's own imports are there.
  const request = async (question: HttpRequest) =>
    (question.url.includes('PurchaseApply/GetEntity') && server.answer) ||
    (await import('../../../../server/testing')).answerApp(question)
  // Set in the hoisted block so that the platform is in place before the imported modules are
  // evaluated.
  window.platform = { http: { request } }
  return { server }
})
beginAfresh()
// The property is deleted and the object kept, since the request function above holds on to that
// very object. An answer left by one case would otherwise reach the next.
beforeEach(() => void delete server.answer)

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

// With 5 of 20 boxes bought, 15 are left, and 960 / 20 × 15 = 720 pieces. Overbuying gives 0 and
// not -1, null gives 0 and not NaN. The fractions guard against rounding: a plain 0.3 - 0.1 would
// be 0.19999999999999998.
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
  // Frozen, so that any write to the caller's row throws instead of passing unnoticed.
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

/**
 * Shaped like an id: in the second case it stands where a name belongs and has to come out as the
 * department all the same.
 */
const department = '00000000-aaaa-bbbb-cccc-00000000000d'
test.each([
  ['with its name', { PurchaseApplyEntryDepartment: department, PurchaseApplyEntryDepartmentNick: '采购部' }],
  ['in the field of its name', { PurchaseApplyEntryDepartmentNick: department }],
])('the department of an applied line goes along: %s', (_name, row) => {
  expect(applyOrder([{ ...applied, ...row }])[0]).toMatchObject({ PurchaseOrderEntry_Department: department })
})

/** 12 tons, all of which colleagues have ordered by now. */
const weighed = {
  PurchaseApplyEntry_Quantity: 12,
  PurchaseApplyEntry_MQuantity: 12_360,
  PurchaseApplyEntry_Purchase: 12,
  PurchaseApplyEntry_AllExtendAttr: '[{"OrderExtendAttr_Value":"红"}]',
  PurchaseApplyEntry_DepartmentNick: department,
}
/**
 * The row tells of 3 bought, the application of 12, so the result shows which one counts: 12,360 /
 * 12 × (12 - 3) = 9,270. Going by the application's 12, nothing would be left.
 */
const ofThem = {
  PurchaseApplyEntryQuantity: 12,
  PurchaseApplyEntryPurchase: 3,
  PurchaseApplyEntryAllExtendAttr: null,
}
// `expected` holds the unit, the quantity in the main unit, the extended attributes and the
// department of the finished order line. A unit that can't be found leaves the quantity at 0,
// while the line keeps the unit's name.
test.each<[name: string, code: string, own: Row, expected: unknown[], application?: Row]>([
  ['by its units', 'FL-0006', {}, ['箱', 2400, '[]', '']],
  ['as it was weighed', 'YL-0005', { PurchaseApplyEntryMQuantity: 1013 }, ['吨', 1013, '[]', '']],
  ['not at all in a unit that is gone', 'FL-0006', { PurchaseApplyEntryUnitNick: '托' }, ['托', 0, '[]', '']],
  [
    'as its application was weighed, less what the row says is bought',
    'YL-0005',
    ofThem,
    ['吨', 9270, weighed.PurchaseApplyEntry_AllExtendAttr, department],
    weighed,
  ],
])(
  'an applied line that only names its unit is counted %s',
  async (_name, PurchaseApplyEntryMaterialName, own, expected, application) => {
    storage.set('uToken', token)
    const filter = { CurrentTab: 'UnPurchase', PurchaseApplyEntryMaterialName }
    const [row] = await list('PSIPurchase/PurchaseApply/GetList', filter)
    // The application's line bears the id of the listed row, so that both tell of the same applied
    // line. Without `application` this is built but never served.
    const Data = { Details: [{ ...application, F_Id: row!.PurchaseApplyEntryId }] }
    if (application) server.answer = { statusCode: 200, data: { Succeed: true, Data } }
    // `own` changes what the list told, not what the server has stored.
    const found = { applyOrder: applyOrder([{ ...row, ...own }]) }
    // The rows go through the order's own `create`, so the finished line is checked and not merely
    // what `applyOrder` returns.
    const [line] = (await purchaseOrder(kinds.purchaseOrder).create!({}, found)).Details!
    const told = ['MQuantity', 'AllExtendAttr', 'Department'].map(
      (ending) => line![`PurchaseOrderEntry_${ending}`],
    )
    expect([line!.MaterialUnit, ...told]).toEqual(expected)
  },
)

const less = '采购申请已有变化：YL-0006 球墨铸铁件 QT450-10 只剩 15 千克，请核对后再次保存'
const lost = '采购申请读取失败，单据未保存：网络超时'
// By default the second order takes 25, more than the 15 that are left, and is told so; one that
// takes 15 passes. Being refused a look at the application doesn't stop the order, but a lost
// answer does.
test.each<
  [name: string, answer: typeof server.answer, expected: string | undefined, F_Id?: string, takes?: number]
>([
  ['told what is left', undefined, less],
  ['whose order was a draft first', undefined, less, 'draft'],
  ['whose order takes what is left by now', undefined, undefined, 'refused', 15],
  [
    'who may not see the application',
    { statusCode: 200, data: { Succeed: false, Message: '无权查看' } },
    undefined,
  ],
  ['without an answer', { errMsg: '断网' }, lost],
])(
  'the second of two colleagues who order what was applied for once: %s',
  async (_name, answer, expected, F_Id = '', takes = 25) => {
    storage.set('uToken', token)
    // 25 of 50 are left
    const [row] = await list('PSIPurchase/PurchaseApply/GetList', { CurrentTab: 'UnPurchase' })
    const order = async () => {
      const options = purchaseOrder(kinds.purchaseOrder)
      const record = await options.create!({}, { applyOrder: applyOrder([row!]) })
      return { options, record: { ...record, PurchaseOrder_Supplier: 's', PurchaseOrder_Employee: 'e' } }
    }
    // Both orders are made before either is stored, so each still counts on the full 25.
    const [first, second] = [await order(), await order()]
    second.record.F_Id = F_Id
    second.record.Details![0]!.PurchaseOrderEntry_MQuantity = takes
    const [line] = first.record.Details!
    // The first colleague buys 10 of the 25, which leaves the 15 that the message names.
    const Details = [{ ...line, PurchaseOrderEntry_Quantity: 10, PurchaseOrderEntry_MQuantity: 10 }]
    await erp('PSIBase/PurchaseOrder/Add', token, { ...first.record, PurchaseOrder_Status: '11500', Details })

    // Set only now, so that both orders are made and the first is stored with the shared server's
    // answers; just the check of the second meets this one.
    server.answer = answer
    const told = second.options.overtaken!(second.record, true)
    // A rejection is turned into its reason, so a message counts the same whether the check
    // resolves or rejects with it.
    expect(await told.catch((reason) => reason)).toBe(expected)
  },
)
