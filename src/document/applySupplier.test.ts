// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { $api } from '@/api/modules'
import { purchaseOrder } from '@/lines/kinds/purchaseOrder'
import { storage } from '@/platform'
import { changeVuex } from '@/store'
import { applySupplier } from './applySupplier'
import type { Takes } from './currencyTerms'

// The yuan is the base currency, which a supplier without a currency falls back to.
changeVuex({
  name: 'currencyList',
  data: [
    { value: 'usd', label: '美元', ExRate: 7, DecimalDigits: 3, StandardCoin: false, Symbol: '$' },
    { value: 'cny', label: '人民币', ExRate: 1, DecimalDigits: 2, StandardCoin: true, Symbol: '¥' },
  ],
})
const read = vi.spyOn($api.supplier, 'getEntity')
/**
 * The id and both names differ in use: a document stores the id and shows the names.
 */
const readPeriods = vi
  .spyOn($api.period, 'getAll')
  .mockResolvedValue([{ F_Id: 'T30', Interval_Name: 'T30', Interval_Nick: '票到 30 天' }])

/** 2 pieces for 10 and 13 % tax, which somebody has rounded. */
const line = { Quantity: 2, TaxRate: 13, Price: 10, TaxPrice: 11.3, Amount: 20, Total: 22.6, Tax: 2.5 }
const inYuan = { ...line, Currency: 'cny', ExRate: 1, OriTaxPrice: 11.3, OriTotal: 22.6 }
/**
 * The line's own amounts stay as they are and only the Ori ones follow the rate: 11.3 × 7 = 79.1
 * and 22.6 × 7 = 158.2.
 */
const inDollars = { ...line, Currency: 'usd', ExRate: 7, OriPrice: 70, OriTaxPrice: 79.1, OriTotal: 158.2 }
const named = (prefix: string, fields: object) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [`${prefix}_${name}`, value]))
/**
 * Products such as 11.3 × 7 are not exact in floating point, so numbers are compared to 8 digits
 * and anything else exactly.
 */
const rounded = (fields: object) =>
  Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [
      name,
      typeof value === 'number' ? expect.closeTo(value, 8) : value,
    ]),
  )

// The rounded tax of 2.5 must survive a mere change of currency. Only a new tax rate works it out
// afresh: at 3 % a price of 10 gives 10.3, a total of 20.6 and a tax of 0.6.
test.each<[name: string, currency: string, header: object, line: object, takes?: Takes, taxRate?: string]>([
  ['in dollars', 'usd', { Currency: 'usd', ExRate: 7, DecimalDigits: 3, TaxRate: 0 }, inDollars],
  ['without a currency', '', { Currency: 'cny', ExRate: 1, DecimalDigits: 2 }, inYuan],
  ['whose currency is gone', 'gone', { Currency: '', ExRate: '' }, { ...line, Currency: '', OriTotal: 22.6 }],
  [
    'whose tax rate all lines have',
    'usd',
    { TaxRate: 3 },
    { Quantity: 2, Price: 10, TaxRate: 3, TaxPrice: 10.3, Total: 20.6, Tax: 0.6, OriTotal: 144.2 },
    'terms',
    'Supplier',
  ],
  [
    'on a statement',
    'usd',
    { Currency: 'usd', SettlementPeriod: 'T30', DecimalDigits: 2, TaxRate: 0 },
    inDollars,
    'period',
    'Supplier',
  ],
])('a supplier %s', async (_, Currency, header, line, takes, PurchaseTaxRate = '') => {
  storage.set('paramMap', { PurchaseTaxRate })
  // The supplier has both a tax rate and a term, so each case shows which of them is taken: a
  // statement takes the term and leaves the rate, even where the lines would follow the
  // supplier's.
  read.mockResolvedValue({ Supplier_TaxRate: 3, Supplier_Interval: 'T30' })
  // Starts in a third currency, so that each case, the one in yuan included, has to change
  // something.
  const first = { ...inYuan, Currency: 'jpy', ExRate: 0.05 }
  const document = {
    ...named('PurchaseOrder', { Currency: 'jpy', ExRate: 0.05, DecimalDigits: 2, TaxRate: 0 }),
    Details: [{ F_Id: 'l1', ...named('PurchaseOrderEntry', first) }],
  }
  const supplier = { rowId: 's1', Name: 'GYS1', Nick: 'A & B', Currency }
  await applySupplier(document, supplier, 'PurchaseOrder', purchaseOrder, takes)
  expect(document).toMatchObject({
    SupplierNick: 'A & B',
    ...named('PurchaseOrder', { Supplier: 's1', ...header }),
    Details: [{ F_Id: 'l1', ...rounded(named('PurchaseOrderEntry', line)) }],
  })
})

test("a supplier who can't be read changes nothing", async () => {
  // Not a refusal of permission, which would be passed over, but a failure, which has to stop the
  // change.
  read.mockRejectedValue({ Message: '服务忙' })
  const document = { PurchaseInvoice_Supplier: 's1' }
  const applied = applySupplier(
    document,
    { rowId: 's2', Name: '', Nick: 'B' },
    'PurchaseInvoice',
    undefined,
    'period',
  )
  await expect(applied).rejects.toBe('供应商资料读取失败，未更换供应商：服务忙')
  // Neither the new supplier nor a part of his terms has been written.
  expect(document).toEqual({ PurchaseInvoice_Supplier: 's1' })
})

test.each([
  ['brought', 'T30', ''],
  ['left to be chosen by hand', 'T60', 'T60'],
])('a supplier without a term after one who has %s it', async (_, present, after) => {
  // Answers by id: the last supplier has T30, the new one has no term. T30 on the document thus
  // counts as brought and is emptied, while T60 can only have been chosen by hand.
  read.mockImplementation(async (id) => ({ Supplier_Interval: id === 's1' ? 'T30' : '' }))
  const document = { PurchaseInvoice_Supplier: 's1', PurchaseInvoice_SettlementPeriod: present }
  await applySupplier(document, { rowId: 's2', Name: '', Nick: 'B' }, 'PurchaseInvoice', undefined, 'period')
  expect(document.PurchaseInvoice_SettlementPeriod).toBe(after)
})

// If the supplier is refused, his term is unknown and the present one stays. If only the terms are
// refused, his T30 is taken by its id and the old name is emptied, as it would belong to another
// term.
test.each([
  ['him', read, { PurchaseInvoice_SettlementPeriod: 'T60', IntervalName: 'T60' }],
  ['the terms', readPeriods, { PurchaseInvoice_SettlementPeriod: 'T30', IntervalName: '' }],
])('who may not see %s takes a supplier into a statement all the same', async (_, refused, after) => {
  read.mockResolvedValue({ Supplier_Interval: 'T30' })
  // Has to come after the answer above, which it replaces where the supplier himself is refused.
  refused.mockRejectedValue('您没有查看权限')
  const term = { PurchaseInvoice_SettlementPeriod: 'T60', IntervalName: 'T60' }
  const document = { PurchaseInvoice_Supplier: 's1', ...term }
  await applySupplier(document, { rowId: 's2', Name: '', Nick: 'B' }, 'PurchaseInvoice', undefined, 'period')
  expect(document).toMatchObject({ PurchaseInvoice_Supplier: 's2', ...after })
})
