/*
 * Checks the arithmetic of an inspection line: how the quantities share what was sent, how they
 * convert to the main unit, and what the rows of a notice say about the type. Lines are made as on
 * the page, by `inspectionOf` and then `countedLine`. Each typed value goes through `divided`,
 * whose changes are merged into the line before the next one, so a case tells a whole sequence of
 * input.
 */
import { expect, test } from 'vitest'
import type { Row } from '@/utils/records'
import { countedLine, divided, inspectionOf, inUnit, type Quantity } from './inspectionLine'

const piece = { Id: 'piece', Nick: '个', IsMain: true, Conversion: 1 }
const box = { Id: 'box', Nick: '箱', Conversion: 12 }
/**
 * The order of the numbers in the cases below: sent, good, rejected, accepted with concession, and
 * sent in main units.
 */
const names = ['Quantity', 'Qualified', 'Unqualified', 'Reluctant', 'MQuantity'] as const
const numbersOf = (line: Row) => names.map((name) => line[`InspectionEntry_${name}`])
/**
 * 12 pieces a box, multiplied before dividing: 10.3 boxes give 1236 / 10, exactly the 123.6 that
 * its case expects, where 12 * 10.3 would be off by a rounding error.
 */
const inPieces = (boxes: number) => (120 * boxes) / 10
/** Boxes that wait, by a row in one of its two forms; the units of their material aren't always known. */
function boxes(quantity: number, units?: object[], isFlat = false): Row {
  // The 99 in the second form is a trap: where a row tells what is left to inspect, that number
  // has to win over the quantity of the notice.
  const row = isFlat
    ? {
        StockNoticeEntryQuantity: quantity,
        StockNoticeEntryMaterialUnit: 'box',
        StockNoticeEntryMQuantity: inPieces(quantity),
      }
    : {
        StockNoticeEntry_InspectionLeft: quantity,
        StockNoticeEntryQuantity: 99,
        StockNoticeEntry_Unit: 'box',
        StockNoticeEntry_MQuantity: inPieces(quantity),
      }
  return countedLine({ ...inspectionOf([row]).Details[0], units })
}

// Each case has the boxes that wait, then what is typed in turn, then the numbers at the end.
test.each<[whole: number, typed: [Quantity, unknown][], numbers: number[]]>([
  [10, [], [10, 10, 0, 0, 120]],
  [0, [], [0, 0, 0, 0, 0]],
  [
    10,
    [
      ['Unqualified', 2],
      ['Reluctant', 1],
    ],
    [10, 7, 2, 1, 120],
  ],
  [
    10,
    [
      ['Unqualified', 3],
      ['Reluctant', 2],
      ['Unqualified', 9],
    ],
    [10, 10, 0, 0, 120],
  ],
  [
    10,
    [
      ['Reluctant', 2],
      ['Qualified', 5],
    ],
    [10, 5, 3, 2, 120],
  ],
  // more good pieces than were sent were sent, too
  [
    10,
    [
      ['Reluctant', 2],
      ['Qualified', 12],
    ],
    [12, 12, 0, 0, 144],
  ],
  [
    10,
    [
      ['Unqualified', 2],
      ['Quantity', 4],
    ],
    [4, 2, 2, 0, 48],
  ],
  // a slip that leaves no room for what was rejected, and its correction
  [
    10,
    [
      ['Unqualified', 3],
      ['Reluctant', 1],
      ['Quantity', 1],
    ],
    [1, 1, 0, 0, 12],
  ],
  [
    10,
    [
      ['Unqualified', 3],
      ['Reluctant', 1],
      ['Quantity', ''],
      ['Quantity', 1],
      ['Quantity', 9],
    ],
    [9, 5, 3, 1, 108],
  ],
  [
    10,
    [
      ['Unqualified', 3],
      ['Qualified', 77],
      ['Qualified', 7],
    ],
    [10, 7, 3, 0, 120],
  ],
  // more have come than were awaited, and then some of them are bad; but nobody gets ten times as many
  [
    10,
    [
      ['Qualified', 12],
      ['Qualified', 9],
    ],
    [12, 9, 3, 0, 144],
  ],
  [
    10,
    [
      ['Qualified', 109],
      ['Qualified', 9],
    ],
    [10, 9, 1, 0, 120],
  ],
  [
    10,
    [
      ['Unqualified', 3],
      ['Qualified', 12],
      ['Qualified', 7],
    ],
    [10, 7, 3, 0, 120],
  ],
  // what was typed since isn't undone
  [
    10,
    [
      ['Unqualified', 3],
      ['Quantity', 2],
      ['Unqualified', 1],
      ['Quantity', 9],
    ],
    [9, 8, 1, 0, 108],
  ],
  [
    10,
    [
      ['Unqualified', 2],
      ['Unqualified', ''],
    ],
    [10, 10, 0, 0, 120],
  ],
  [10.3, [['Qualified', 10]], [10.3, 10, 0.3, 0, 123.6]],
  // what was 0 for a moment still knows its unit
  [
    10,
    [
      ['Quantity', ''],
      ['Quantity', 3],
    ],
    [3, 3, 0, 0, 36],
  ],
])('of %d boxes, after %j', (whole, typed, numbers) => {
  // The same input must end in the same numbers whether the units are unknown, known, or the row
  // is flat. Without units the rate can only come from the row itself, 120 pieces to 10 boxes.
  for (const start of [boxes(whole), boxes(whole, [piece, box]), boxes(whole, undefined, true)]) {
    // The whole result is merged, not just the quantities, because a later step may need the
    // `slip` of an earlier one.
    const line = typed.reduce((line, [name, value]) => ({ ...line, ...divided(name, value, line) }), start)
    expect(numbersOf(line)).toEqual(numbers)
  }
})

test.each<[string, Row]>([
  ['that tells it', { StockNoticeEntry_MQuantity: 67 }],
  ['that tells the whole notice', { StockNoticeEntry_MQuantity: 72 }],
  ['in its flat form', { StockNoticeEntryQuantity: 6, StockNoticeEntryMQuantity: 72 }],
])('67 pieces that are left of 6 boxes stay whole, from a row %s', (_, own) => {
  // Of 6 boxes, or 72 pieces, 5 pieces are inspected, which is 0.4167 of a box. The 5.5833 left
  // are rounded: times 12 they make 66.9996, not 67.
  const row = {
    StockNoticeEntry_InspectionLeft: 5.5833,
    StockNoticeEntry_InspectionQuantity: 0.4167,
    StockNoticeEntry_Unit: 'box',
    ...own,
  }
  const line = countedLine({ ...inspectionOf([row]).Details[0], units: [piece, box] })
  const sent = (quantity: number, from = line) => ({ ...from, ...divided('Quantity', quantity, from) })
  // The second line sends 3 boxes, plainly 36 pieces. The third goes back to all that waits and
  // must find the whole 67 again.
  expect([line, sent(3), sent(5.5833, sent(3))].map((one) => one.InspectionEntry_MQuantity)).toEqual([
    67, 36, 67,
  ])
  expect(inUnit(piece, line)).toMatchObject({ InspectionEntry_WaitQuantity: 67 })
})

test('in another unit what waits is told anew, and what was typed counts in it', () => {
  // 5 differs from the 10 that wait, so the test can tell a converted number from one that is
  // kept.
  const line = { ...boxes(10, [piece, box]), InspectionEntry_Quantity: 5 }
  const changed = { ...line, ...inUnit(piece, line) }
  expect(changed).toMatchObject({
    InspectionEntry_UnitNick: '个',
    InspectionEntry_WaitQuantity: 120,
    InspectionEntry_Quantity: 5,
    InspectionEntry_MQuantity: 5,
  })
})

test('the first row says what is inspected, of all lines; one of an unknown source says nothing', () => {
  // The second source differs from the first, and yet its line must get the type of the first row.
  const { Inspection_ApplyTypeNick: type, Details } = inspectionOf([
    { StockNotice_Source: 'Call_2' },
    { StockNotice_Source: 'Report' },
  ])
  expect([type, ...Details.map((line) => line.InspectionEntry_ApplyTypeNick)]).toEqual([
    '巡检',
    '巡检',
    '巡检',
  ])
  // A row without a source must leave the type undefined instead of failing or falling back to
  // some type.
  expect(inspectionOf([{}]).Inspection_ApplyType).toBeUndefined()
})
