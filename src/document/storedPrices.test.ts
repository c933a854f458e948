// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { erp } from '@/api/client'
import { readAgain } from '@/api/lists'
import { $api } from '@/api/modules'
import { closeCover } from '@/host/covers'
import { questions } from '@/host/messages'
import { purchaseOrder } from '@/lines/kinds/purchaseOrder'
import { afterTyping } from '@/lines/pricing'
import { storage } from '@/platform'
import { changeVuex, resetState } from '@/store'
import { prefixed, type Row } from '@/utils/records'
import { applySupplier } from './applySupplier'
import { currencyField } from './fields'

beforeEach(() => {
  resetState()
  changeVuex({
    name: 'currencyList',
    data: [
      { value: 'usd', label: '美元', ExRate: 7.1385, DecimalDigits: 2, StandardCoin: false, Symbol: '$' },
      { value: 'cny', label: '人民币', ExRate: 1, DecimalDigits: 2, StandardCoin: true, Symbol: '¥' },
    ],
  })
  storage.set('paramMap', { PurchaseTaxRate: 'Supplier' })
})
// Lists never arrive here, so a change of currency that waited for the list being read again would
// hang; the question has to use the names already in the store.
vi.spyOn(erp, 'list').mockReturnValue(new Promise(() => {}))
vi.spyOn($api.supplier, 'getEntity').mockResolvedValue({ Supplier_TaxRate: 3 })

/**
 * With a tax rate of 0 both prices are equal, so it doesn't matter which of them the question
 * shows.
 */
const line = (price: number, typed = {}) => ({
  ...prefixed('PurchaseOrderEntry', { Quantity: 2, Price: price, TaxPrice: price, TaxRate: 0, ExRate: 1 }),
  PurchaseOrderEntry_Currency: 'cny',
  ...typed,
})
const ways: Record<string, (order: Row) => unknown> = {
  currency: async (order) => {
    // the exchange rates are read again meanwhile
    void readAgain('currencyList')
    const field = currencyField({ kind: { prefix: 'PurchaseOrder' } } as never, purchaseOrder)
    Object.assign(order, await field.follow!('usd', order))
  },
  supplier: (order) =>
    applySupplier(
      order,
      { rowId: 's2', Name: '', Nick: 'B', Currency: 'usd' },
      'PurchaseOrder',
      purchaseOrder,
    ),
}

// Converting divides by the rate: 8500 / 7.1385 = 1190.726343. Keeping the numbers still changes
// the currency, while going back leaves both as they were.
test.each(
  Object.keys(ways).flatMap(
    (way) =>
      [
        [way, '换算', () => questions.at(-1)!.answer(true), 'usd', 1190.726343],
        [way, '保留数字', () => questions.at(-1)!.answer(false), 'usd', 8500],
        [way, 'the back key', closeCover, 'cny', 8500],
      ] as const,
  ),
)('a stored order gets another %s, and its prices go by %s', async (way, _, answer, currency, price) => {
  // Without `F_Id` the order would count as new, and `storedPrices` would return its lines without
  // asking.
  const order: Row = {
    F_Id: 'o1',
    ...prefixed('PurchaseOrder', { Currency: 'cny', ExRate: 1 }),
    // a typed price is meant as it stands; a tax rate is no price
    Details: [line(500, afterTyping({}, 'Price')), line(8500, afterTyping({}, 'TaxRate')), line(8500)],
  }
  // The list of questions outlives a case, so only those added from here on belong to this one.
  const asked = questions.length
  // Not awaited yet: it can't finish before the question is answered below.
  const done = ways[way]!(order)
  // The example is 8500 although the line of 500 comes first, because a typed price isn't a stored
  // one.
  await vi.waitFor(() =>
    expect(questions.slice(asked)).toMatchObject([{ text: '8500 人民币 → 1190.73 美元' }]),
  )
  void answer()
  await done
  const lines = order.Details as Row[]
  expect(order.PurchaseOrder_Currency).toBe(currency)
  expect(lines.map((own) => own.PurchaseOrderEntry_Currency)).toEqual(Array(3).fill(currency))
  expect(lines.map((own) => own.PurchaseOrderEntry_Price)).toEqual(
    [500, price, price].map((price) => expect.closeTo(price, 5)),
  )
  // his tax rate comes on top of what is converted
  const isTaxed = way === 'supplier' && currency === 'usd'
  // The supplier's rate of 3 makes 1190.726343 × 1.03 ≈ 1226.448 when converted, or 8755 when 8500
  // is kept. It is checked on the last line, where no tax rate was typed.
  expect(lines[2]!.PurchaseOrderEntry_TaxPrice).toBeCloseTo(isTaxed ? price * 1.03 : price, 5)
})
