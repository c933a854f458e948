/*
 * Checks which differences between a document on the server and the one on the page count as
 * somebody else's change. The tables lay a change over a shared bill or a single line, and
 * isChanged compares the result with the known versions through the field filter that editedFields
 * builds from a kind. The rows cover both sides of that filter: edits of a user count, while
 * values that the server works out don't.
 */
import { expect, test, vi } from 'vitest'
import { isChanged } from '@/api/othersChanges'
import type { Row } from '@/utils/records'
import { editedFields } from './editedFields'
import { kinds } from './kinds'

// The imports reach the host, but nothing here may use it: vitest throws when an export is read
// that the factory doesn't give.
vi.mock('@/host', () => ({}))

const line = { F_Id: 'l1', StockBillEntry_Material: 'm', StockBillEntry_Quantity: 5, MaterialQuantity: 80 }
const bill = {
  StockBill_Status: '10000',
  StockBill_DateTime: '2026-03-01 00:00:00',
  StockBill_Receiver: 'r',
  StockBill_ReceiverNick: '远大',
  Remark: null,
  Attachment: [{ F_Id: 'f1' }],
  Details: [line, { ...line, F_Id: 'l2', StockBillEntry_Quantity: 7 }],
}
/**
 * Changes go by position, and spreading a missing one adds nothing: a single argument leaves the
 * second line as it was.
 */
const lines = (...changes: Row[]) => ({
  Details: bill.Details.map((line, i) => ({ ...line, ...changes[i] })),
})

test.each<[string, now: Row, isChanged: boolean, mine?: Row]>([
  ['a remark', { Remark: '急' }, true],
  ['the same remark here', { Remark: '急' }, false, { Remark: '急 ' }],
  ['the status', { StockBill_Status: '11400' }, true],
  ['an emptied field', { StockBill_Receiver: '' }, true],
  ['a quantity', lines({ StockBillEntry_Quantity: 4 }), true],
  [
    'another line here than there',
    lines({ StockBillEntry_Quantity: 4 }),
    true,
    lines({}, { StockBillEntry_Quantity: 1 }),
  ],
  [
    'quantities that changed places',
    lines({ StockBillEntry_Quantity: 7, StockBillEntry_Material: 'n' }),
    true,
  ],
  ['a further line', { Details: [...bill.Details, line] }, true],
  ['a line less', { Details: [line] }, true],
  ['lines in another order', { Details: bill.Details.toReversed() }, false],
  ['a line that nobody has filled', { Details: [...bill.Details, { F_Id: 'l3' }] }, false],
  ['names', { StockBill_ReceiverNick: '远大泵业', ...lines({ StockBillEntry_StockNick: '成品仓' }) }, false],
  ['a print', { StockBill_PrintCount: 1 }, false],
  ['the stock', lines({ MaterialQuantity: 79, StockBillEntry_InventoryQuantity: 79 }), false],
  [
    'what is still open',
    lines({ SalesOrderEntryWaitStockOut: 1, StockBillEntry_WaitInPutQuantity: 2 }),
    false,
  ],
  [
    'forms of the same values',
    { StockBill_DateTime: '2026-03-01T00:00:00', ...lines({ StockBillEntry_Quantity: '5.00' }) },
    false,
  ],
  [
    'a time as the server writes it',
    { StockBill_DateTime: '2026-03-01T10:30:00' },
    false,
    { StockBill_DateTime: '2026-03-01 10:30:00' },
  ],
  ['a time', { StockBill_DateTime: '2026-03-01T10:30:00' }, true],
  ['a file more', { Attachment: [{ F_Id: 'f1' }, { F_Id: 'f2' }] }, true],
  [
    'a file that was deleted here, where another one waits',
    { Attachment: [] },
    false,
    { Attachment: [{ F_Id: 'f3' }] },
  ],
])('what somebody else has changed: %s', (_, change, expected, mine = {}) => {
  // The bill as it was read, then with the user's own edits on top; without "mine" both are equal.
  const known = [bill, { ...bill, ...mine }]
  expect(isChanged({ ...bill, ...change }, known, editedFields(kinds.otherIn))).toBe(expected)
})

test.each<[string, keyof typeof kinds, before: Row, now: Row, isChanged: boolean]>([
  ['where goods go to', 'transfer', { TransferInStock: 'w1' }, { TransferInStock: 'w2' }, true],
  [
    'what a new product was given',
    'productionOrder',
    { Crafts: [{ AssignCraft_PlanQuantity: 0 }] },
    { AssignProduct_Name: 'SC-011-3', Crafts: [{ AssignCraft_PlanQuantity: 5 }] },
    false,
  ],
])('what somebody else has changed of a line: %s', (_, kind, before, now, expected) => {
  // The server's version comes first. The remark is an editable field, so neither line passes for
  // one that nobody has filled, even where its other fields are worked out.
  const [stored, known] = [now, before].map((line) => ({ Details: [{ Remark: '急', ...line }] }))
  expect(isChanged(stored!, [known!], editedFields(kinds[kind]))).toBe(expected)
})
