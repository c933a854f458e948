// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { kinds } from '@/document/kinds'
import { purchaseOrder } from '@/document/purchaseOrder'
import { changeVuex } from '@/store'
import { prefixed } from '@/utils/records'
import { quotation } from './quotation'
import { salesOrder } from './salesOrder'

// The two currencies differ in their decimals, none for yen and two for yuan; the sums sent must
// follow them.
beforeEach(() =>
  changeVuex({
    name: 'currencyList',
    data: [
      { value: 'cny', label: '人民币', ExRate: 1, StandardCoin: true, Symbol: '￥', DecimalDigits: 2 },
      { value: 'jpy', label: '日元', ExRate: 0.05, StandardCoin: false, Symbol: '¥', DecimalDigits: 0 },
    ],
  }),
)

test.each([salesOrder, quotation, purchaseOrder(kinds.purchaseOrder), purchaseOrder(kinds.outsourcingOrder)])(
  'an order is sent in whole cents, or what its currency has for them: %#',
  ({ kind: { prefix }, body }) => {
    // The base sums are those of the document at 0.05: 1234.567 × 0.05 = 61.72835.
    const line = { Price: 1234.567, Amount: 1234.567, Total: 1395.06071, Tax: 160.49 }
    const base = { OriAmount: 61.72835, OriTotal: 69.7530355, OriTax: 8.0246855 }
    const sent = (Currency: string, ExRate?: number) =>
      body!({
        ...prefixed(prefix, { Currency }),
        Details: [prefixed(`${prefix}Entry`, { ...line, ...base, ExRate })],
      })
    // Base sums keep two decimals even for an order in yen: 61.72835 becomes 61.73.
    const inBase = { OriAmount: 61.73, OriTotal: 69.75, OriTax: 8.02 }
    // Yen lose all decimals, 1234.567 to 1235, and still add up: 1235 + 160 = 1395. The price is
    // expected unrounded throughout.
    for (const [currency, sums] of [
      ['jpy', { Amount: 1235, Total: 1395, Tax: 160 }],
      ['cny', { Amount: 1234.57, Total: 1395.06, Tax: 160.49 }],
      // the list of currencies may be late
      ['unknown', { Amount: 1234.57, Total: 1395.06, Tax: 160.49 }],
    ] as const)
      expect(sent(currency)).toMatchObject({
        Details: [prefixed(`${prefix}Entry`, { Price: 1234.567, ...sums, ...inBase })],
      })
    // At a rate of 1 the base sums must equal the document's own, so 1234.57 is expected although
    // 61.72835 was passed in.
    const same = { OriAmount: 1234.57, OriTotal: 1395.06, OriTax: 160.49 }
    expect(sent('cny', 1)).toMatchObject({ Details: [prefixed(`${prefix}Entry`, same)] })
  },
)
