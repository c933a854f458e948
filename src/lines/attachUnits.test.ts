// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/platform'
import { resetState } from '@/store'
import { prefixed, type Row } from '@/utils/records'
import { attachUnits } from './attachUnits'
import { editLine } from './editLine'
import { purchaseOrder } from './kinds/purchaseOrder'
import { rowsOf } from './lineKind'

/**
 * vi.hoisted runs this before the imports above are evaluated, so a module that reads
 * window.platform while it loads finds the request in place. The request ignores its arguments and
 * answers with whatever the running test left in server.materials.
 */
const server = vi.hoisted(() => {
  const server = { materials: [] as unknown[] }
  const request = async () => ({
    statusCode: 200,
    data: { Succeed: true, Data: { list: server.materials } },
  })
  window.platform = { http: { request: request as never } }
  return server
})
beforeEach(() => {
  // An empty list stands for a material that is left out. The token is set after the clear, which
  // would remove it.
  server.materials = []
  storage.clear()
  storage.set('uToken', 'erp')
  resetState()
})

const tons = { Unit: 't', UnitNick: '吨', MUnit: 'kg', MUnitNick: '千克', Quantity: 1, MQuantity: 1000 }
/**
 * The non-empty F_Id matters: unitsOf lets a line tell its own units only when it is stored.
 */
const line = (own: Row): Row => ({
  F_Id: 'l1',
  ...prefixed('PurchaseOrderEntry', { Material: 'm1', ...tons, ...own }),
})

const rows = (line: Row) => rowsOf(purchaseOrder, line, 'page', true)
const quantityOf = (line: Row) =>
  rows(line).find(({ fieldName }) => fieldName === 'PurchaseOrderEntry_Quantity')!

const kilos = { value: 'm1', MaterialUnitList: [{ Id: 'kg', Nick: '千克', IsMain: true, Conversion: 1 }] }
// Three are typed at the end, so a ton counts as 3 * 1000 = 3000. Without a main quantity or main
// unit the line tells nothing: no units are offered, and 3 stay 3.
test.each<[string, own: Row, units: string[], main: number, material?: Row]>([
  ['in another unit', {}, ['千克', '吨(=1000 千克)'], 3000],
  ['in its main unit', { Unit: 'kg', MQuantity: 1 }, ['千克'], 3],
  ['that never had a main quantity', { MQuantity: 0 }, [], 3],
  ['that names no main unit', { MUnit: '' }, [], 3],
  ['whose material lost its unit', {}, ['千克', '吨(=1000 千克)'], 3000, kilos],
])(
  'a stored line counts in its own unit where its material is left out: %s',
  async (_name, own, units, main, material) => {
    if (material) server.materials = [material]
    const [stored] = await attachUnits(purchaseOrder, [line(own)])
    const { line: edited, edit, settled } = editLine(stored!, { kind: purchaseOrder })
    await settled()
    expect(rows(edited).find(({ ofUnits }) => ofUnits)!.options).toMatchObject(
      units.map((label) => ({ label })),
    )
    edit({ PurchaseOrderEntry_Quantity: 3 }, quantityOf(edited))
    await settled()
    expect(edited.PurchaseOrderEntry_MQuantity).toBe(main)
  },
)

// Either quote equals one of the line's own prices, as 10 * 1.13 = 11.3. Compared with the wrong
// one, 10 against 11.3 would look like a discount.
test.each([
  ['with the tax', 11.3],
  ['without it', 10],
])(
  'a stored line whose material is left out has no discount that nobody gave: quoted %s',
  async (_, quote) => {
    const prices = { TaxRate: 13, Price: 10, TaxPrice: 11.3, DctTaxPrice: quote, DctRate: 100 }
    const [stored] = await attachUnits(purchaseOrder, [line(prices)])
    const { line: edited, edit, settled } = editLine(stored!, { kind: purchaseOrder })
    edit({ PurchaseOrderEntry_Quantity: 3 }, quantityOf(edited))
    await settled()
    expect(edited).toMatchObject({ PurchaseOrderEntry_DctAmount: 0, PurchaseOrderEntry_DctTotal: 0 })
  },
)
