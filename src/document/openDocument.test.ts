// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { storage } from '@/platform'
import { changeVuex, store } from '@/store'
import { kinds, type DocumentKind } from './kinds'
import { makeDocument, openDocument, type Found } from './openDocument'

const rows = [{ rowId: 'a' }, { rowId: 'b' }]
const old = [{ rowId: 'old' }]
/** Left behind by pages that never opened. */
const leftovers = {
  dingdan: JSON.stringify({ arr: old }),
  current: 2,
  quotationData: old,
  unInvoiceList: JSON.stringify(old),
  orderData: JSON.stringify(old),
}

// Without `found` a case opens a new document through `openDocument`, otherwise it goes through
// `makeDocument`. `changed` names only the keys that end up different from `leftovers`: a new
// order empties `dingdan` and `quotationData`, while `current` stays 2.
test.each<[what: string, kind: DocumentKind, found: Found | undefined, changed: object, inStore?: object[]]>([
  ['a new order', kinds.salesOrder, undefined, { dingdan: '', quotationData: '' }],
  [
    'a delivery after a return',
    kinds.salesOutstore,
    { dingdan: { arr: rows } },
    { dingdan: JSON.stringify({ arr: rows }), current: '' },
  ],
  [
    'a return',
    kinds.salesOutstore,
    { current: 2, dingdan: { arr: rows } },
    { dingdan: JSON.stringify({ arr: rows }) },
  ],
  ['a statement', kinds.salesInvoice, { unInvoiceList: rows }, { unInvoiceList: JSON.stringify(rows) }],
  ['a receipt for orders', kinds.receipt, { orderData: rows }, { orderData: JSON.stringify(rows) }, []],
  ['a receipt for statements', kinds.receipt, { receiptDataList: rows }, { orderData: '' }, rows],
])('%s finds what it is made from and nothing older', async (_what, kind, found, changed, inStore = old) => {
  for (const [key, value] of Object.entries(leftovers)) storage.set(key, value)
  changeVuex({ name: 'receiptDataList', data: old })
  const opened: string[] = []
  // Stands in for `Tool.toPage`: `push` gives the new length, 1, so the page counts as opened.
  const open = async (page: string) => !!opened.push(page)
  await (found ? makeDocument(kind, found, open) : openDocument(kind, undefined, open))

  expect(opened).toEqual([kind.page])
  const left = Object.keys(leftovers).map((key) => [key, storage.get(key)])
  // Keys that the kind doesn't use must keep their old values, so clearing too much fails here
  // just as clearing too little does.
  expect(Object.fromEntries(left)).toEqual({ ...leftovers, ...changed })
  // `receiptDataList` is kept in the store and not in storage, so it is checked apart; cases that
  // don't concern it expect `old`.
  expect(store.receiptDataList).toEqual(inStore)
})
